// The hero himself: his panel, his attributes, his fight power.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/ref.h"

NodeRef UI_RoleAttr();      // the role panel
NodeRef UI_InsuredMoney();  // the fund that insures what he wears
// What enhancing his whole body has brought at these positions.
NodeRef UI_EquipIntensifyAllBody(const std::vector<int>& positions);

// His fight power has changed: the number rolls, and flies to its place at the left of the HUD.
NodeRef UI_FightValue(std::int64_t from, std::int64_t to);
void CloseUI_FightValueFromeMUI();  // before it has arrived

// Buffs and ailments, with the time that they still last; nothing for a role without any.
NodeRef UI_BuffDetail();  // his own
NodeRef UI_OtherBuffDetail(int role);
