// The pop-ups of the treasure lottery.
#pragma once
#include <string>

#include "engine/ref.h"

NodeRef UI_Activity_AllLotteryTipBox(int treasure);  // bets on it
void CloseUI_Activity_AllLotteryTipBox();

NodeRef showLotteryRules(const std::string& markup);
void CloseUI_Activity_AllLotteryTips();
