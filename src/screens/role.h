// Panels about the hero: his equipment, attributes, fight power and buffs.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/ref.h"

NodeRef UI_RoleAttr();      // the role panel
NodeRef UI_InsuredMoney();  // the fund that insures his equipment
// Enhances all positions of equipment at once. It opens with the result of such a step: `positions` are those that have risen.
NodeRef UI_EquipIntensifyAllBody(const std::vector<int>& positions);

// Celebrates a change of fight power: the number rolls to its new value and flies to its place in the left panel of the HUD.
NodeRef UI_FightValue(std::int64_t from, std::int64_t to);
void CloseUI_FightValueFromeMUI();  // stops the celebration

// Lists buffs and ailments with the time that is left. Both return nothing if there are none.
NodeRef UI_BuffDetail();  // those of the hero
NodeRef UI_OtherBuffDetail(int role);
