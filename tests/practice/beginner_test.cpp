// A new character begins at level 1, and his main quest leads him to all that opens.
#include "base/function_gate.h"
#include "beginner.h"
#include "practice/quest_targets.h"
#include "state/achievements.h"
#include "state/at_hand.h"
#include "state/battle_pass.h"
#include "state/bosses.h"
#include "state/daily_times.h"
#include "state/generators.h"
#include "state/growing.h"
#include "state/quests.h"
#include "state/shop.h"
#include "state/vip.h"
#include "state/welfare.h"

namespace {

struct Beginner : BeginnersClient {
  Beginner() { begin(1); }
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

TEST_F(Beginner, OwnsWhatABeginnerHas) {
  EXPECT_EQ(player->character.items.size(), 3u) << "a weapon, clothes and potions";
  EXPECT_EQ(WelfareInfo->waiting(welfareType::login), 1) << "it is his first day";
  for (const TableRow row : mydb_chengjiu_tbl) EXPECT_FALSE(achievements->isMet(row)) << row["成就内容"];
  EXPECT_EQ(DragonWarfareInfo->curlevel, 0);
  EXPECT_LT(VipInfo->vipExp, 60) << "what the first VIP level takes";
  askForGenerators();
  pass(0.2f);
  for (const GeneratorRecord& generator : *generators) EXPECT_EQ(generator.level, 1);
}

TEST_F(Beginner, IsToldOfABetterWeaponInHisBag) {
  static constexpr int better = 901102;
  constexpr Tag dot = "bag dot";
  EXPECT_FALSE(shows(dot));
  alter(*player, [](PracticeCharacter& character) {
    character.level = mydb_item_equip_tbl[better]["需求等级|nNeedLev"];
    give(character, {better});
  });
  pass(1.2f);
  EXPECT_TRUE(shows(dot));
  wearBest(EQUIP_POS_WEAPON);
  pass(1.2f);
  EXPECT_FALSE(shows(dot));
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

TEST_F(Beginner, FindsABossOfHisLevelAsSoonAsTheirPageOpens) {
  constexpr int bosses = 38;
  const int level = FunctionOpen.GetFunctionOpenLevel(bosses);
  bool found = false;
  for (const TableRow boss : mydb_boss_tbl) found |= bossLevel(boss.key()) <= level;
  EXPECT_TRUE(found);
}

TEST_F(Beginner, ClimbsTheTowerAnewAsOftenAsItsPagePromises) {
  for (const auto& [vip, resets] : {std::pair(0, 0), std::pair(1, 1), std::pair(5, 1), std::pair(6, 2), std::pair(11, 3)}) {
    alter(*player, [vip](PracticeCharacter& character) { character.vip = vip; });
    player->pays(Payment{});
    pass(0.1f);
    EXPECT_EQ((*VIP_RightTimes)[VIP_RIGHT::VR_TTTCOPY6_TIME].nMaxTimes, resets) << "VIP" << vip;
  }
}

}  // namespace
