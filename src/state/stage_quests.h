// Quests that ask for a stage of the story.
#pragma once
#include "base/event.h"

inline constexpr int clearStage = 7;  // their target type; the target is a row of the table pinsinfo
inline Event<int> questLeadsToStage;
