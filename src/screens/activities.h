// Activities that the operator runs for a limited time. send_msg_28_17 (state/activities.h) opens their hubs.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/ref.h"

void openActivityRanking(int kind);  // `kind` is the column "排行榜结算类型|RankkprizeType" of huodongzhu
// A ranking that the caller provides, for the same screen.
struct GivenRanking {
  int kind;
  std::vector<std::string> names;  // the best first
  int ownPlace = -1;               // -1: not listed
  std::string ownValue;
};
NodeRef UI_Activity_SpecialHandle_Rank(GivenRanking);
std::int64_t g_Operate2GetCostValue();  // the hero's score in the ranking activity that the player has seen last

NodeRef UI_activityShow();   // lists today's events and lets the hero join them
NodeRef UI_Activity_Tips();  // explains recharge badges and shows how many the hero has
