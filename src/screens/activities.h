// What the operator runs for a time. Its hubs open by send_msg_28_17 (state/activities.h).
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/ref.h"

void openActivityRanking(int kind);  // "排行榜结算类型|RankkprizeType" of huodongzhu
// The same screen with a ranking that somebody else knows.
struct GivenRanking {
  int kind;
  std::vector<std::string> names;  // the best first
  int ownPlace = -1;               // -1: not listed
  std::string ownValue;
};
NodeRef UI_Activity_SpecialHandle_Rank(GivenRanking);
std::int64_t g_Operate2GetCostValue();  // what the hero is ranked by in the ranking that he has seen last

NodeRef UI_activityShow();   // what is on today, with the ways in
NodeRef UI_Activity_Tips();  // recharge badges
