// The pavilion defence: players meet in a room, and hold the pavilion against waves of monsters.
#pragma once
#include <optional>

#include "engine/ref.h"

// Without a difficulty that of the hero's room, or the first that he can clear today.
NodeRef UI_DefendSword(std::optional<int> difficulty = {});
NodeRef UI_DefendSwordTeam();  // whom he can invite into his room
NodeRef openDefendInvitation();  // the oldest one that waits for an answer
