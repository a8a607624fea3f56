// Bosses: the hub that lists them, and windows with information about each.
#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "engine/ref.h"

class Node;

// The hub, on the page of a kind of boss (state/bosses.h) and with one boss selected. To open it, call send_msg_2_11(): the hub
// appears when the server has answered with the states of the bosses.
NodeRef UI_BossMain_Enter(int kind = 0, int boss = 0);
void CloseUI_BossMain_Enter();

NodeRef UI_BossTips(int boss);                     // name, level, life and skills
NodeRef UI_BossSkillTips(int boss, Node& button);  // shows the skills in a panel that slides out of the button

// Lets the player choose the bosses that he gets notices about.
NodeRef UI_BOSSNoticeConfig_Main();
bool g_bossType_BOSSNoticeConfig_Main(int boss);  // whether the player wants notices about this boss

// Lists the bosses on a floor of the illusion realm or of the dark hall; `kind` is illusionBoss or darkHallBoss.
NodeRef UI_FantasyBossInfo(int kind, int floor);
std::string darkHallNote(int floor);  // markup: when the floor opens, or a hint about its loot
NodeRef UI_FantasyTips(int floor);    // shows what a floor of the illusion realm costs, and lets the hero enter

NodeRef UI_DrunkDreamLand_Boss();  // lists the bosses of the dream land by floors

NodeRef UI_CallBoss(std::int64_t token, int itemBaseId);  // the wheel that draws the boss of a summoning token

// The boss forbidden area, which the hero clears floor by floor.
NodeRef UI_BossForbiddenArea();
// Asks whether the player wants to pay for the next floor, or says why the hero can't enter it. `enter` is called after a yes.
void g_EnterBossForbiddenArea(const std::function<void()>& enter);
