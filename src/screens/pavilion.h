// The pavilion defence: players gather in a room and defend the pavilion against waves of monsters.
#pragma once
#include <optional>

#include "engine/ref.h"

// Without a difficulty, the page shows that of the hero's room, or else the first one that he can still clear today.
NodeRef UI_DefendSword(std::optional<int> difficulty = {});
NodeRef UI_DefendSwordTeam();    // invites friends and guild members into the hero's room
NodeRef openDefendInvitation();  // asks about the oldest invitation; returns nothing if there is none
