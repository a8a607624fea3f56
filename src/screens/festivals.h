// Festivals and anniversaries. Their hubs open by send_msg_28_17 (state/activities.h).
#pragma once
#include <cstdint>
#include <string>

#include "engine/ref.h"

NodeRef UI_YearFirework();                // sets off fireworks above the world
std::string pumpkinRules();               // what UI_ActivityPumpkin_Explain() says without a text
NodeRef UI_Activity_Tolvek6thAnn_tips();  // how many anniversary points the player has
NodeRef UI_Player_FillInInfo(std::int64_t i64ItemID);  // asks where a prize is to be sent
