// Plays a new character of the practice world, who only owns what a beginner has.
#pragma once
#include "base/tables.h"
#include "base/text.h"
#include "client.h"
#include "login_events.h"
#include "player.h"
#include "practice/belongings.h"
#include "state/dungeons.h"
#include "state/quests.h"
#include "state/resources.h"
#include "state/session.h"

struct BeginnersClient : Client {
 protected:
  void begin(int job, int level = 1) {
    LOGIN_DATA.address = "practice";
    signIn(typedAccount("侠客"));
    DoLoginGame("侠客", 6);
    pass(0.5f);
    SendMsg_1_9(utf2asc("青衫客"), 0, 6, job);
    pass(0.3f);
    practiceAccounts()["侠客"].characters.begin()->second.newcomer = false;  // his first battle is over
    enterWorld();
    pass(1.5f);
    if (level > 1) alter(*player, [level](PracticeCharacter& character) { character.level = level; });
    pass(0.5f);
  }

  // Lets the hero log in again at this level, with everything that he would have done and received before.
  static void comeBackAt(int level) {
    leaveGame();
    endLogin();
    PracticeCharacter& character = practiceAccounts()["侠客"].characters.begin()->second;
    character.level = level;
    for (const TableRow quest : mydb_questinfo_tbl) {
      if (quest["任务所需等级|dwLvNeed"] >= level || questType(quest.key()) != QuestType_MAINLINE) continue;
      character.quests[quest.key()] = QUESTFINISH;
      for (const auto& [item, count] : questRewards(quest.key(), character.job))
        if (item != GRT_EXP) give(character, {item, static_cast<int>(count)});
    }
    for (const TableRow stage : mydb_pinsinfo_tbl)
      if (stage["副本类型"] == storyLine && stage["挑战等级"] < level) character.stages[stage.key()] = 0;
    signIn(typedAccount("侠客"));
    DoLoginGame("侠客", 6);
    pass(0.5f);
    enterWorld();
    pass(1.5f);
  }
};
