// The dialogs of the luxury sign-in. Its pages stand in the hub of activities.
#pragma once
#include "engine/ref.h"

NodeRef UI_KingSign_Supplement(int day, int mainId);  // makes up for a missed day; of the activity that offers it
NodeRef UI_KingSign_RewardShow(int day);              // what a day's tiers ask for and give
