// A new character begins at level 1, and his main quest leads him to all that opens.
#include "base/function_gate.h"
#include "base/text.h"
#include "client.h"
#include "login_events.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/quest_targets.h"
#include "state/growing.h"
#include "state/quests.h"
#include "state/session.h"

namespace {

struct Beginner : Client {
  Beginner() {
    LOGIN_DATA.address = "practice";
    signIn(typedAccount("侠客"));
    DoLoginGame("侠客", 6);
    pass(0.5f);
    SendMsg_1_9(utf2asc("青衫客"), 0, 6, 1);
    pass(0.3f);
    practiceAccounts()["侠客"].characters.begin()->second.newcomer = false;  // his first battle is over
    enterWorld();
    pass(1.5f);
  }
};

TEST_F(Beginner, BeginsEachFeatureWithWhatItsQuestGives) {
  for (const auto& [id, function, count] : questTargets) {
    const TableRow quest = mydb_questinfo_tbl[id];
    if (questTargetType(id) != reachLevel) continue;
    alter(*player, [&](PracticeCharacter& character) {
      character.level = quest["任务所需等级|dwLvNeed"];
      character.gold = 0;
      character.experience = experienceWanted(character) / 2;
      for (const auto& [item, count] : questRewards(quest.key(), character.job))
        if (item != GRT_EXP) give(character, {item, static_cast<int>(count)});
    });
    pass(0.1f);
    EXPECT_TRUE(FunctionOpen.GetbOpenByFunctionId(function)) << quest["任务名称|questname"];
    for (const Growing* feature : everyGrowing()) {
      if (feature->rules.function != function || feature->costs().empty()) continue;
      EXPECT_TRUE(feature->canGrow()) << quest["任务名称|questname"];
    }
  }
}

TEST_F(Beginner, IsLedOnByHisMainQuest) {
  EXPECT_EQ(PlayerPool.getHero()->dwLevel, 1);
  tap(Tag("automatic"));
  for (int minute = 0; minute < 25 && PlayerPool.getHero()->dwLevel < 12; ++minute) {
    pass(60);
    for (const char* page : {"welfareManager", "skillMain", "shopMain"})  // that a quest has opened
      if (isOpen(page)) findScreen(page)->close();
  }
  EXPECT_GE(PlayerPool.getHero()->dwLevel, 12);
}

}  // namespace
