// Bosses to fight: the hub that lists them, and what there is to know about each.
#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "engine/ref.h"

class Node;

// Opens by itself when the server has told the bosses' states; ask for them with send_msg_2_11(). On the page of a
// kind of boss (state/bosses.h), and there on a boss.
NodeRef UI_BossMain_Enter(int kind = 0, int boss = 0);
void CloseUI_BossMain_Enter();

NodeRef UI_BossTips(int boss);                    // name, level, life and skills
NodeRef UI_BossSkillTips(int boss, Node& button);  // its skills, in a panel that slides out of the button

// Which bosses the player wants to hear about.
NodeRef UI_BOSSNoticeConfig_Main();
bool g_bossType_BOSSNoticeConfig_Main(int boss);  // he wants notices about this one

// Bosses on the floors of the illusion realm and of the dark hall.
NodeRef UI_FantasyBossInfo(int kind, int floor);
std::string darkHallNote(int floor);  // when it opens, or what it is worth
NodeRef UI_FantasyTips(int floor);  // what a floor of the illusion realm costs, and the way in

NodeRef UI_DrunkDreamLand_Boss();  // how many bosses each floor of the dream land has

NodeRef UI_CallBoss(std::int64_t token, int itemBaseId);  // the wheel of a summoning token

// The boss forbidden area, climbed floor by floor.
NodeRef UI_BossForbiddenArea();
// Asks whether the hero wants to pay for the next floor, or says why he may not; `enter` sends him there.
void g_EnterBossForbiddenArea(const std::function<void()>& enter);
