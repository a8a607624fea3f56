// If columns say for which place, step or tab a row is, its key may be any number.
#include "base/levels.h"
#include "client.h"
#include "engine/list.h"
#include "screens/dungeons.h"
#include "screens/forge.h"
#include "state/cultivation.h"
#include "state/dungeons.h"
#include "state/function_gate.h"

namespace {

struct OperatorsRows : Client {
  // The table is written first, so that it is in place when the world is entered.
  void use(const char* table, const char* rows) {
    writeTable(table, rows);
    enterPracticeWorld();
  }
  // Replaces the first place where the text occurs, so `before` has to be long enough to be found
  // nowhere earlier. It starts from the shipped table, not from the result of an earlier call. If
  // the text is missing, the assertion leaves this function and nothing is written.
  void writeConstant(const std::string& before, const std::string& now) {
    std::ifstream shipped(RESOURCES "/tables/quanju.csv");
    std::string constants{std::istreambuf_iterator<char>(shipped), {}};
    ASSERT_NE(constants.find(before), constants.npos);
    write("tables/quanju.csv", constants.replace(constants.find(before), before.size(), now));
  }
};

// The display order 1, 2, 5 gives 1012, 1011, 1013, unlike the keys. The gap before 5 must not end
// the chain, and the label counts positions: the last stage reads "3.", not "5.".
TEST_F(OperatorsRows, StagesStandWhereTheTablePutsThem) {
  use("pinsinfo",
      "编号,大章节,副本类型,子章节,子章节名称,副本显示顺序,副本名称,最大难度,挑战等级\n"
      "1011,1,0,11,竹林,2,乙关,2,1\n1012,1,0,11,竹林,1,甲关,2,1\n1013,1,0,11,竹林,5,丙关,2,1\n");
  EXPECT_EQ(Instances::getNextStageOnlyID(1012), 1011);
  EXPECT_EQ(Instances::getNextStageOnlyID(1011), 1013) << "one has been taken out before it";
  PushUI(UI_SubFB(1, 1));
  pass(0.1f);
  tap("3. 丙关");
  EXPECT_EQ(text("name"), "丙关");
}

// The last column ties elite stage 2021 to part 12, where 1021 is the ordinary stage. So winning
// 2011 isn't enough to go on. An entry in nHard counts as won even with the value 0, so it is the
// key that matters.
TEST_F(OperatorsRows, EliteStagesThatLeadOnWaitForTheirOwnConditions) {
  constexpr int ferry = 1021, first = 2011;
  use("pinsinfo",
      "编号,大章节,副本类型,子章节,副本显示顺序,英雄子章节\n"
      "1011,1,0,11,1,0\n1021,1,0,12,1,0\n2011,1,1,61,1,11\n2021,1,1,62,1,12\n");
  InstanceInfo->nHard.clear();
  InstanceInfo->current = {.onlyId = first};
  stageWon(first, {});
  EXPECT_FALSE(shown("go on")->touchable());
  InstanceInfo->nHard[ferry] = 0;
  // The open page has to hear of the change before its button is checked again.
  stagesChanged();
  EXPECT_TRUE(shown("go on")->touchable());
}

// Five rows open one to five lines, so the list needs five. The 20 in the words comes from the
// last column of the second row, and neither from its key nor its level, which are both 2.
TEST_F(OperatorsRows, TheForgeHasAsManyLinesAsItsTableOpens) {
  use("duanzao",
      "编号,部位,等级,解锁词条数,锻造等级\n"
      "1,0,1,1,10\n2,0,2,2,20\n3,0,3,3,30\n4,0,4,4,40\n5,0,5,5,50\n");
  PushUI(UI_KingForge_Main());
  tap("特殊词缀");
  pass(0.1f);
  EXPECT_EQ(dynamic_cast<List&>(*shown("lines")).count(), 5);
  tap(Tag("next"));
  pass(0.5f);
  EXPECT_TRUE(reads("锻造+20激活"));
}

// A bar divides the costs, and a dash divides kind and amount. Kind 9 goes through the table of
// resource kinds written here; 77 has no row in it and still has to come out as gold. The order of
// the costs is kept.
TEST_F(OperatorsRows, StarsCostGoldAndAKindOfResource) {
  writeTable("ziyuanleixing", "编号,物品ID\n9,701018\n");
  use("shengxing", "编号,部位,等级,消耗材料,消耗资源\n1,0,1,0,77-4600|9-460\n");
  const std::vector<Cost> costs = stars.rules.costs(stars.rules.row(0, 1));
  ASSERT_EQ(costs.size(), 2);
  EXPECT_EQ(std::pair(costs[0].item, costs[0].needed), std::pair(int(GRT_GOLD), std::int64_t{4600}));
  EXPECT_EQ(std::pair(costs[1].item, costs[1].needed), std::pair(int(GRT_GEMRES), std::int64_t{460}));
}

TEST_F(OperatorsRows, PlacesThatTheirTableLacksArentShown) {
  use("gem",
      "行,部位,编号,等级,解锁等级,宝石图标,名称,战士属性,消耗金币,消耗精魄\n"
      "1,0,0,1,1,gem1,赤焰石,4-189,2000,380\n2,0,1,1,1,gem2,破军石,5-20,2000,380\n");
  FunctionOpen.OpenPanelByFunctionId(features::gems);
  pass(0.1f);
  EXPECT_TRUE(reads("赤焰石") && reads("破军石"));
  EXPECT_FALSE(reads("0/0"));
}

// The shipped value names two costs and the new one a single cost of 3. So the first text ends
// with "/3", and the second has to vanish.
TEST_F(OperatorsRows, WashingCostsWhatTheGlobalTableSays) {
  writeConstant("801022-1|701001-20000", "801021-3");
  enterPracticeWorld();
  FunctionOpen.OpenPanelByFunctionId(features::washing);
  pass(0.1f);
  EXPECT_THAT(text("cost text0"), testing::EndsWith("/3"));
  EXPECT_FALSE(shows("cost text1"));
}

// Keys and levels are crossed on purpose: key 7 holds level 85, and key 85 holds level 7. A search
// by key would swap the two results. Level 85 has realm 1 and shown level 5, which reads "1转5";
// with realm 0, the prefix is left out.
TEST_F(OperatorsRows, LevelsReadAsTheirTableSays) {
  writeTable("exp", "编号,等级|nLevel,职业,境界|nRealmLevel,显示等级|DisplaynLevel\n7,85,0,1,5\n8,85,1,1,5\n85,7,0,0,7\n");
  EXPECT_EQ(ReincarnationInfo.getShowLv(85).text, "1转5");
  EXPECT_EQ(ReincarnationInfo.getShowLv(7).text, "7");
}

// The days are 1 and 2000, and the list must have one row for each that is in the table, which
// makes 2, not 2000.
TEST_F(OperatorsRows, AMistypedNumberFillsNoPage) {
  writeConstant("五行战纹最高星级,4,", "五行战纹最高星级,4000,");
  use("panshengquest", "编号,活动日\n1,1\n2,2000\n");
  PushUI(findScreen("FiveLines")->openSample());
  EXPECT_LT(shown("stars")->childNamed("beads")->children().size(), 100u);
  PushUI(findScreen("Activity_FightClimb")->openSample());
  EXPECT_EQ(dynamic_cast<List&>(*shown("days")).count(), 2);
}

TEST_F(OperatorsRows, PagesHaveAsManyChestsAsTheirTables) {
  writeTable("dailyreward", "编号,活跃度|dwVal\n1,4\n2,8\n");
  writeTable("panshengreward", "编号,点数\n1,60\n2,150\n");
  // The first row has no item, so two chests remain. This page counts from box0, which makes box1
  // the second.
  writeTable("jiaozhubaoxiang", "编号,次数,道具\n1,1,0\n2,2,801004:5\n3,3,801004:9\n");
  writeTable("huodongzi",
             "编号,主条目|mainId,子条目|subId,关键字1|key1,奖励物品|awardItem\n"
             "180101,1801,1,10000,702003:5\n180102,1801,2,10000,702003:5\n180103,1801,3,10000,702003:5\n"
             "180104,1801,4,50000,702003:5\n");
  enterPracticeWorld();
  struct {
    const char* screen;
    Tag second, third;
  } pages[] = {{"DailyMission", "box2", "box3"},
               {"Activity_FightClimb", "chest2", "chest3"},
               {"Activity_HierarchTreasure", "box1", "box2"},
               {"Activity_Share_2", "box2", "box3"}};
  for (const auto& page : pages) {
    PushUI(findScreen(page.screen)->openSample());
    pass(0.3f);
    const NodeRef second = shown(page.second);
    ASSERT_TRUE(second) << page.screen;
    // A chest that exists may still lie beyond the edge, so its centre has to be within the width
    // of the design.
    const float place = second->screenPoint(second->centre()).x;
    EXPECT_TRUE(place > 0 && place < designSize.width) << page.screen << ": " << place;
    EXPECT_FALSE(shows(page.third)) << page.screen;
    // Pages share tags: box2 of DailyMission would be taken for the third chest of
    // Activity_HierarchTreasure if it stayed open.
    findScreen(page.screen)->close();
  }
}

// The rows stand in the opposite order of their tab column, so neither key nor row order gives the
// right result. Heights grow upwards, and the first tab has the greater one.
TEST_F(OperatorsRows, TabsOfAchievementsComeInTheirOrder) {
  use("chengjiu",
      "编号,类型,子类型|Index,需求值,页签,类型名称,成就内容\n"
      "1,2,1,1,2,后页,乙\n2,1,1,1,1,前页,甲\n3,100,1,50,0,积分,初级\n");
  FunctionOpen.OpenPanelByFunctionId(features::achievements);
  pass(0.1f);
  ASSERT_TRUE(reads("前页") && reads("后页"));
  const auto height = [](const char* words) { return withWords(words, stage())->screenPoint({}).y; };
  EXPECT_GT(height("前页"), height("后页"));
}

TEST_F(OperatorsRows, SentencesCallThingsWhatTheirTableCallsThem) {
  struct {
    const char *screen, *item, *ours, *his;
  } things[] = {{"BossForbiddenArea", "801013", "打宝令", "甲符"},
                {"AttrTrain", "809806", "血符碎片", "乙符"},
                {"GoldWeapon", "801014", "龙纹钢", "丙符"},
                {"Melting_Main", "701046", "熔炼精华", "丁符"}};
  std::ifstream shipped(RESOURCES "/tables/item_base.csv");
  std::string items{std::istreambuf_iterator<char>(shipped), {}};
  for (const auto& thing : things) {
    // The line break and the comma tie the number to the key column, so it isn't found inside a
    // longer number or in another column.
    const std::string row = std::string("\n") + thing.item + ",", before = row + thing.ours;
    ASSERT_NE(items.find(before), items.npos) << thing.ours;
    items.replace(items.find(before), before.size(), row + thing.his);
  }
  write("tables/item_base.csv", items);
  enterPracticeWorld();
  for (const auto& thing : things) {
    PushUI(findScreen(thing.screen)->openSample());
    pass(0.1f);
    EXPECT_TRUE(reads(thing.his)) << thing.screen;
    // A name that is fixed in a sentence would still show the shipped word here.
    EXPECT_FALSE(reads(thing.ours)) << thing.screen;
    findScreen(thing.screen)->close();
  }
}

}  // namespace
