// The windows of the treasure lottery.
#pragma once
#include <string>

#include "engine/ref.h"

NodeRef UI_Activity_AllLotteryTipBox(int treasure);  // asks how often to bet on a treasure
void CloseUI_Activity_AllLotteryTipBox();

NodeRef showLotteryRules(const std::string& markup);
void CloseUI_Activity_AllLotteryTips();
