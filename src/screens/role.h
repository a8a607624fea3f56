// The hero himself: his panel, his attributes, his fight power.
#pragma once
#include <cstdint>

#include "engine/ref.h"

NodeRef UI_RoleAttr();  // the role panel

// His fight power has changed: the number rolls, and flies to its place at the left of the HUD.
NodeRef UI_FightValue(std::int64_t from, std::int64_t to);
void CloseUI_FightValueFromeMUI();  // before it has arrived
