// Offers for recharging, and what the operator gives away.
#pragma once
#include "engine/ref.h"

enum class welfareType;

NodeRef UI_FirstRechargeGift();
NodeRef UI_DailyRechrage_2();
NodeRef UI_Activity_Share_2();  // rewards for what all players of the server recharge together
NodeRef UI_ShowGirlQQ();        // the operator's personal contact for super members
NodeRef UI_FeedBack();          // refunds what the player recharged in the closed beta

NodeRef UI_welfareManager();  // the welfare centre, on the first tab with something to claim
NodeRef UI_welfareManager(welfareType tab);
void CloseUI_welfareManager();
