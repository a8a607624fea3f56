// The dialogs of the luxury sign-in. Its pages are part of an activity hub.
#pragma once
#include "engine/ref.h"

NodeRef UI_KingSign_Supplement(int day, int mainId);  // makes up for a missed day; `mainId`: the activity that offers it
NodeRef UI_KingSign_RewardShow(int day);              // the conditions and rewards of a day's tiers
