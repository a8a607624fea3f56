// Festivals and anniversaries. send_msg_28_17 (state/activities.h) opens their hubs.
#pragma once
#include <cstdint>
#include <string>

#include "engine/ref.h"

NodeRef UI_YearFirework();                             // lets the player set off fireworks above the world
std::string pumpkinRules();                            // the text that UI_ActivityPumpkin_Explain() shows if it is given none
NodeRef UI_Activity_Tolvek6thAnn_tips();               // shows how many anniversary points the player has
NodeRef UI_Player_FillInInfo(std::int64_t i64ItemID);  // asks for the address to which a prize is sent
