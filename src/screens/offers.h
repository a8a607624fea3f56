// What the player can recharge for, and what the operator gives him.
#pragma once
#include "engine/ref.h"

enum class welfareType;

NodeRef UI_FirstRechargeGift();
NodeRef UI_DailyRechrage_2();
NodeRef UI_Activity_Share_2();  // for what the whole server recharges
NodeRef UI_ShowGirlQQ();         // super members and their contact
NodeRef UI_FeedBack();           // what was recharged in the closed beta comes back

NodeRef UI_welfareManager();  // the welfare centre, where something waits
NodeRef UI_welfareManager(welfareType tab);
void CloseUI_welfareManager();
