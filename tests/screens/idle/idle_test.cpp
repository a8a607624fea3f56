// What the hero gains by himself: from the wall of nine dragons, the spirit tree, and offline hunting; and his brewery.
#include <regex>

#include "base/connection.h"
#include "base/globals.h"
#include "base/per_login.h"
#include "base/red_dots.h"
#include "client.h"
#include "engine/pause.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/game_server.h"
#include "practice/growing.h"
#include "proto/dungeons.pb.h"
#include "proto/idle.pb.h"
#include "screens/activities.h"
#include "screens/idle.h"
#include "screens/offers.h"
#include "screens/start.h"
#include "slow_line.h"
#include "state/brewing.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/generators.h"
#include "state/goals.h"
#include "state/hang_up.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/session.h"
#include "state/welfare.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Idle's constructor already enters the practice world, before any SetUp runs. A fixture derived
// from it that writes a table in SetUp therefore has to call addUpdates to have the tables read
// anew.
class Idle : public Client {
 protected:
  Idle() { enterPracticeWorld(); }

  // Plays the server's part by sending a full record. All five fields are set in each call, so the
  // defaults also put the tree back to level 1 and the progress to 0, which leaves the next
  // condition unmet. The gold goes through an int, so values must stay below 2,147,483,647. The
  // short pass lets the client handle the record before the test looks. The practice server's own
  // character isn't changed.
  void tell(int wall, std::int64_t gold, int tree = 1, int experience = 0, int progress = 0) {
    dungeons::stNineWallAndTree told;
    told.set_walllev(wall);
    told.set_wallgoldcur(static_cast<int>(gold));
    told.set_treelev(tree);
    told.set_treeexp(experience);
    told.set_conditionvalue(progress);
    player->reply(told);
    pass(0.1f);
  }
};

constexpr Tag figure = "figure0", figureText = "figure level0";

// A level counts single steps over the nine figures. Level 10 is one full round and one step more,
// so the first figure stands at 2 and the ninth still at 1; level 45 is five full rounds, so both
// ends stand at 5.
TEST_F(Idle, LevelsPassOverTheNineFiguresAgainAndAgain) {
  PushUI(UI_JiuLongBi(true));
  pass(0.1f);
  struct Case {
    int level, shown;
    const char *first, *last;
  };
  for (const auto& [level, shown, first, last] : {Case{3, 3, "1级", ""}, Case{10, 9, "2级", "1级"}, Case{45, 9, "5级", "5级"}}) {
    SCOPED_TRACE(level);
    tell(level, 0);
    for (int i = 0; i < 9; ++i) EXPECT_EQ(shows(nth(figure, i)), i < shown) << i;
    EXPECT_EQ(text(figureText), first);
    if (*last) {
      EXPECT_EQ(text(nth(figureText, 8)), last);
    }
  }
  // The loop has left the wall at level 45, where the page names no next yield and hides the
  // button.
  EXPECT_TRUE(reads("下级产量:-"));
  EXPECT_FALSE(shows("raise"));
}

struct ShortWall : Idle {
  void SetUp() override {
    // Kind 0 has rows for levels 1 and 2, kind 1 only for level 1. The wall can thus be raised
    // once and must end at level 2, although the ordinary table goes further.
    writeTable("jiulongbi", "编号,类型,等级\n1,0,1\n2,0,2\n46,1,1\n");
    addUpdates(folder);  // the tables are read again
  }
};
TEST_F(ShortWall, EndsWhereItsTableEnds) {
  PushUI(UI_JiuLongBi(true));
  pass(0.1f);
  tell(1, 0);
  EXPECT_TRUE(shows("raise"));
  tell(2, 0);
  EXPECT_TRUE(reads("下级产量:-"));
  EXPECT_FALSE(shows("raise"));
  EXPECT_FALSE(canRaiseForIngots(nineDragonWall));
}

struct OperatorsWall : Idle {
  void SetUp() override {
    // The header names only the columns that matter and fills the rest with numbers. Row 1 lists
    // three pieces separated by bars, of which this hero must be told the first, 901001. Row 2
    // bears just its number, so that level 1 isn't the last.
    writeTable("jiulongbi",
               "编号,2,3,4,5,6,7,8,9,功能代号,功能进度,12,13,14,15,装备要求\n1,,,,,,,,,7,,1,,,,901001|901101|901201\n2\n");
    addUpdates(folder);
  }
};
TEST_F(OperatorsWall, NamesThePieceToWearByItsPlaceInTheTable) {
  PushUI(UI_JiuLongBi(true));
  pass(0.1f);
  tell(1, 0);
  EXPECT_TRUE(reads("穿戴" + itemName(901001)));
}

TEST_F(Idle, TheStoreIsClaimedAndGreyWhenEmpty) {
  constexpr Tag claim = "claim";
  PushUI(UI_JiuLongBi(true));
  pass(0.2f);
  // Both amounts are read before the cap is reached, since the gold is put back later and the sum
  // is compared with them.
  const std::int64_t store = (*generators)[nineDragonWall].store, gold = PlayerPool.getHero()->dwGold;
  ASSERT_GT(store, 0);
  // The gold is raised in the server's character alone, so it is the server's answer that brings
  // the message about the limit.
  player->character.gold = 2'000'000'000;
  tap(claim);
  pass(0.3f);
  EXPECT_TRUE(reads("金币已达上限"));
  // A raise also pays out the store, as its question says, so it meets the same limit as a claim.
  tap(Tag("raise"));
  tap("确认");
  pass(0.3f);
  EXPECT_TRUE(reads("金币已达上限")) << "this is also why the wall can't be raised";
  player->character.gold = gold;
  tap(claim);
  pass(0.3f);
  EXPECT_EQ(PlayerPool.getHero()->dwGold, gold + store);
  EXPECT_FALSE(shown(claim)->touchable());
}

// There are two ways to raise the wall: free of charge when the condition is met, and for ingots
// otherwise. Both ask first, with different questions, and the test walks through the free one and
// then the paid one.
TEST_F(Idle, ARaiseWithoutTheConditionCostsIngotsAndAsksFirst) {
  PushUI(UI_JiuLongBi(true));
  pass(0.2f);
  const int level = (*generators)[nineDragonWall].level;
  ASSERT_TRUE(canRaiseFree(nineDragonWall));
  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold;
  constexpr Tag raise = "raise";
  tap(raise);
  EXPECT_TRUE(reads("点击确定领取并升级"));
  tap("确认");
  pass(0.3f);
  EXPECT_EQ((*generators)[nineDragonWall].level, level + 1);
  // The free raise must leave the ingots as they were; the same number serves at the end to show
  // that the second raise has cost some.
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots);
  tell(level + 1, 0);  // the hero doesn't meet the next condition
  ASSERT_FALSE(canRaiseFree(nineDragonWall));
  tap(raise);
  EXPECT_TRUE(reads("元宝升级"));
  // The question stays open while two records arrive, first for level + 2 and then for level + 1.
  // It has to name the price of the level told last each time, which is column 9 of that level's
  // row.
  for (const int now : {level + 2, level + 1}) {  // the message about the last raise is late
    tell(now, 0);
    EXPECT_TRUE(reads("花费" + generatorRow(nineDragonWall, now)[9] + "元宝升级")) << now;
  }
  // Only the client was told of level + 2. The server's character still stands at level + 1 after
  // the free raise, so this one brings it to level + 2.
  tap("确认");
  pass(0.3f);
  EXPECT_EQ((*generators)[nineDragonWall].level, level + 2);
  EXPECT_LT(PlayerPool.getHero()->dwZhuGold, ingots);
}

TEST_F(Idle, WhatTheHeroReachesElsewhereMeetsTheCondition) {
  player->character.dragonVeins = 1;
  PushUI(UI_JiuLongBi(false));
  pass(0.2f);
  ASSERT_FALSE(canRaiseFree(spiritTree));
  ASSERT_TRUE(reads("龙脉达到2级"));
  player->character.dragonVeins = 2;
  // No record is told here. The veins have grown in the server's character, and the client has to
  // find out by itself within little more than a second.
  pass(1.2f);
  EXPECT_TRUE(canRaiseFree(spiritTree));
}

// The piece that the table asks for is a minimum: at level 2, 901002 isn't enough, 901003 is just
// enough, and 901005 counts as well.
TEST_F(Idle, ABetterPieceMeetsTheConditionToo) {
  constexpr int asked = 2, ironBlade = 901003, better = 901005;
  player->character.grown["generators"][nineDragonWall] = asked;
  const auto wears = [](int piece) {
    // Gives the piece already worn as a weapon another base number, so that nothing has to be put
    // on or taken off, and then waits until the client has looked at the condition again.
    alter(*player, [piece](PracticeCharacter& character) {
      for (auto& [id, item] : character.items)
        if (item.btLocation == LocationType::EQUIP && placeOf(item.dwBaseID)->position == EQUIP_POS_WEAPON) item.dwBaseID = piece;
    });
    pass(1.2f);
    return canRaiseFree(nineDragonWall);
  };
  EXPECT_FALSE(wears(ironBlade - 1));
  EXPECT_TRUE(wears(ironBlade));
  EXPECT_TRUE(wears(better));
}

TEST_F(Idle, AClockThatIsSetBackEmptiesAStoreAtMost) {
  // Entries 0 and 1 hold the levels, 2 and 3 the times since which the stores fill. Times 16 days
  // ahead look as if the clock had been set back since. Counted plainly, they would give a store
  // below zero.
  const int now = static_cast<int>(systemTime()), ahead = now + 16 * 24 * 3600;
  player->character.grown["generators"] = {{0, 13}, {1, 8}, {2, ahead}, {3, ahead}};
  askForGenerators();
  pass(0.2f);
  EXPECT_EQ((*generators)[nineDragonWall].store, 0);
  // Ten minutes are far less than the 16 days, so there is only something in the store if the
  // filling has begun anew at the present time.
  skipTime(600);
  askForGenerators();
  pass(0.2f);
  EXPECT_GT((*generators)[nineDragonWall].store, 0) << "it fills from now on";
}

TEST_F(Idle, VipLimitsTheLevels) {
  // The limit comes from the row of the hero's own VIP level. A progress of 1000 meets the
  // condition in both records, so that nothing but the limit can make the difference between most
  // - 1 and most. At the limit ingots don't help either.
  const int vip = PlayerPool.getHero()->VIPLevel, most = mydb_vipconfig_tbl[vip]["九龙壁限制"];
  tell(most - 1, 0, 1, 0, 1000);
  EXPECT_TRUE(canRaiseFree(nineDragonWall));
  tell(most, 0, 1, 0, 1000);
  EXPECT_FALSE(canRaiseFree(nineDragonWall));
  EXPECT_FALSE(canRaiseForIngots(nineDragonWall));
}

TEST_F(Idle, WhatARecordLeavesOutStays) {
  tell(5, 10, 1, 0, 1000);
  ASSERT_TRUE(canRaiseFree(nineDragonWall));
  // This record sets just its type and the gold. If the client took the fields that weren't sent
  // for zeros, the level would fall from 5 to 0 and the progress of 1000 would be lost.
  dungeons::stNineWallAndTree told;
  told.set_msgtype(1);
  told.set_wallgoldcur(20);
  player->reply(told);
  pass(0.1f);
  EXPECT_EQ((*generators)[nineDragonWall].store, 20);
  EXPECT_EQ((*generators)[nineDragonWall].level, 5);
  EXPECT_TRUE(canRaiseFree(nineDragonWall));
}

// A full store opens the page by itself at other times; the flag set here has to hold it back.
TEST_F(Idle, AFullStoreWaitsWhileTheHeroIsWelcomedBack) {
  *GOHOME_REWARD_STATUS = true;
  tell(5, capacityOf(nineDragonWall, 5));
  EXPECT_FALSE(isOpen("JiuLongBi"));
}

TEST_F(Idle, AFullStoreDoesntStandBetweenTheHeroAndHisMatch) {
  g_SkipServer(matchHost, 7000);
  // The change of server takes a new login, so the test waits and makes sure that there is a hero
  // before it tells him anything.
  pass(3);
  ASSERT_TRUE(PlayerPool.getHero());
  tell(5, capacityOf(nineDragonWall, 5));
  EXPECT_FALSE(isOpen("JiuLongBi"));

  // The store that was full during the match hasn't used up the greeting, which may still come
  // once he is back.
  g_SkipServer(practiceHost, 7000);
  pass(3);
  tell(5, capacityOf(nineDragonWall, 5));
  EXPECT_TRUE(isOpen("JiuLongBi")) << "he is home again";
}

// The page opens by itself once, while the icon and the red dot stay for as long as the store is
// full.
TEST_F(Idle, AFullStoreCallsThePlayer) {
  constexpr int wallIcon = 11815;
  tell(5, 10);
  EXPECT_FALSE(shows(wallIcon));
  EXPECT_FALSE(isOpen("JiuLongBi"));
  tell(5, capacityOf(nineDragonWall, 5));
  EXPECT_TRUE(isOpen("JiuLongBi")) << "he sees it at his first login";
  findScreen("JiuLongBi")->close();
  tell(5, capacityOf(nineDragonWall, 5));
  EXPECT_FALSE(isOpen("JiuLongBi")) << "once is enough";
  EXPECT_TRUE(shows(wallIcon));
  EXPECT_TRUE(hasRedDot("SetMainUI3_ActivityRedTips.3"));

  tap(wallIcon);
  tap(Tag("claim"));
  // The page is gone when the answer comes, so the icon has to vanish because of the new state and
  // not through anything that the page does.
  findScreen("JiuLongBi")->close();  // before the answer arrives
  pass(0.3f);
  EXPECT_FALSE(shows(wallIcon)) << "he has emptied it";
}

// The mounts' page and automatic fighting each hold the greeting back without using it up, so the
// third record still opens the page.
TEST_F(Idle, AFullStoreGreetsNobodyWhoIsAtSomethingElse) {
  const std::int64_t full = capacityOf(nineDragonWall, 5);
  FunctionOpen.OpenPanelByFunctionId(features::mounts);
  tell(5, full);
  EXPECT_FALSE(isOpen("JiuLongBi")) << "he is at his mounts";
  findScreen("Mounts")->close();
  setAutoFight(true);
  tell(5, full);
  EXPECT_FALSE(isOpen("JiuLongBi")) << "he fights";
  setAutoFight(false);
  tell(5, full);
  EXPECT_TRUE(isOpen("JiuLongBi"));
}

// A line that is restored isn't a new login: what he has been shown before the break counts as
// shown after it. The first return may greet him, the second may not.
TEST_F(Idle, AFullStoreGreetsNobodyAgainWhoseLineHasBroken) {
  player->character.grown["generators"] = {{0, 13}, {1, 8}, {2, 0}, {3, 0}};  // full since long ago
  const auto comeBack = [] {
    connectionLost();
    pass(6);
    ASSERT_TRUE(PlayerPool.getHero());
  };
  comeBack();
  ASSERT_TRUE(isOpen("JiuLongBi")) << "he hasn't seen it yet";
  comeBack();
  EXPECT_FALSE(isOpen("JiuLongBi")) << "he may be in a fight";
  EXPECT_GT((*generators)[nineDragonWall].store, 0);
}

TEST_F(Idle, AStoreThatFillsWhileTheDeviceSleepsCallsThePlayer) {
  constexpr int wallIcon = 11815;
  tell(5, 10);
  ASSERT_FALSE(shows(wallIcon));
  // Skips to ten seconds before the store is full and lets two more pass, so eight are left and
  // the icon must still be hidden. The next ten seconds take it over the edge without any record
  // from the server.
  skipTime(secondsToFull(nineDragonWall) - 10);
  pass(2);
  EXPECT_FALSE(shows(wallIcon));
  skipTime(10);
  pass(1.1f);
  EXPECT_TRUE(shows(wallIcon));
}

TEST_F(Idle, TheDailyActivitiesLeadToTheStoreThatIsFull) {
  // The amount is beyond what either store holds and still fits into the int that tell sends. Only
  // one store is full at a time, and the caption of the claim button shows which of the two pages
  // has been opened.
  constexpr int topLevel = 45, more = 2'000'000'000;
  PushUI(UI_activityShow());
  tell(topLevel, 0, 1, more);
  tap(Tag("idle"));
  EXPECT_EQ(text("claim text"), "领取经验");
  findScreen("JiuLongBi")->close();
  tell(topLevel, more, 1, 0);
  tap(Tag("idle"));
  EXPECT_EQ(text("claim text"), "领取金币");
}

TEST_F(Idle, APageShowsWhatCameInWhileTheDeviceSlept) {
  PushUI(UI_JiuLongBi(true));
  tap(Tag("claim"));
  pass(0.3f);
  const std::int64_t before = (*generators)[nineDragonWall].store;
  // Nobody asks for the generators here, unlike in the test of the clock; the open page must bring
  // the store up to date by itself.
  skipTime(600);
  pass(1.3f);
  EXPECT_GT((*generators)[nineDragonWall].store, before);
}

TEST_F(Idle, AWallThatOpensWhileHePlaysCallsThePlayer) {
  constexpr int wallIcon = 11815;
  alter(*player, [](PracticeCharacter& character) { character.level = 40; });
  pass(0.2f);
  // At level 40 the wall isn't open yet, though its store is full in the server's character. A
  // whole new login follows, not just a broken line, so that the client starts with this state.
  player->character.grown["generators"] = {{0, 13}, {1, 8}, {2, 0}, {3, 0}};  // full since long ago
  leaveGame();
  endLogin();
  MapCls();
  enterPracticeWorld();
  pass(1);
  ASSERT_FALSE(shows(wallIcon));
  alter(*player, [](PracticeCharacter& character) { character.level = 52; });
  pass(1);
  EXPECT_TRUE(shows(wallIcon));
  EXPECT_FALSE(isOpen("JiuLongBi")) << "he may be in a fight";
}

// The same call has two results: before he has learned brewing it only names the teacher, and
// afterwards, once active is 1, it opens the brewery.
TEST_F(Idle, TheBrewerOpensTheBrewery) {
  FunctionOpen.OpenPanelByFunctionId(features::brewing);  // like the use of grain from the bag
  EXPECT_FALSE(isOpen("MakeWine_Main"));
  EXPECT_TRUE(reads("请先向酿酒师 杜康学习酿酒"));
  PushUI(findScreen("MakeWine_Npc")->openSample());
  pass(0.7f);
  tap("确  定");
  pass(0.2f);
  EXPECT_EQ(MakeWineInfo->active, 1);
  FunctionOpen.OpenPanelByFunctionId(features::brewing);
  EXPECT_TRUE(isOpen("MakeWine_Main"));
}

TEST_F(Idle, BrewingTakesItsTimeAndItsMaterials) {
  constexpr Tag brew = "brew";
  constexpr int millet = 802841;
  PushUI(UI_MakeWine_Main());
  pass(0.1f);
  const std::int64_t held = heldOf(millet), needed = brewing.costs(0)[0].needed;
  tap(brew);
  // The first brewing is still running after 2.3 seconds and done after 2.8. The materials are
  // compared with the costs read before, at level 0.
  pass(2.3f);
  EXPECT_EQ(brewing.level(0), 0);
  pass(0.5f);
  EXPECT_EQ(brewing.level(0), 1);
  EXPECT_EQ(heldOf(millet), held - needed);
  // The brewing continues while the other tab is open.
  tap(brew);
  pass(0.5f);
  // The wine that gains the level is the one that was chosen at the start, not the one whose tab
  // is open at the end: 0.5 and 2.4 seconds make 2.9, enough to finish.
  tap("护心酒");
  pass(2.4f);
  EXPECT_EQ(brewing.level(0), 2);
  EXPECT_EQ(brewing.level(1), 0);
  tap("烈焰酒");
  // Closing the page before the end cancels the brewing.
  tap(brew);
  pass(0.5f);
  CloseUI_MakeWine_Main();
  // Three seconds would be enough for a brewing that still ran, so the level staying at 2 shows
  // that it was cancelled.
  pass(3);
  EXPECT_EQ(brewing.level(0), 2);
}

TEST_F(Idle, AnotherWineCanBeUsedAfterAWhile) {
  constexpr Tag use = "use";
  // The first wine is brewed, the second isn't, and none is in use. The entry wineInUse counts
  // from 1, so 1 stands for wine 0 and 2 for wine 1.
  levelsOf(*player, brewing) = {{0, 1}, {1, 0}, {wineInUse, 0}};
  tellGrown(*player, brewing);
  PushUI(UI_MakeWine_Main());
  pass(0.1f);
  tap("护心酒");
  tap(use);
  pass(0.2f);
  EXPECT_FALSE(reads("已使用")) << "he hasn't brewed it yet";
  levelsOf(*player, brewing)[1] = 1;
  tap("烈焰酒");
  tap(use);
  pass(0.2f);
  EXPECT_TRUE(reads("已使用"));
  tap("护心酒");
  tap(use);
  pass(0.1f);
  EXPECT_TRUE(reads("后才能切换")) << "after the first choice as well";
  // The wait after a choice is over by now, so only the blow on the next line can be what stops
  // the change. Some three seconds later he is out of the fight and the same tap succeeds.
  pass(9);
  player->hits(1, 0);
  tap(use);
  pass(0.2f);
  EXPECT_EQ(brewing.level(wineInUse), 1) << "in a fight";
  pass(3);
  tap(use);
  pass(0.2f);
  EXPECT_EQ(brewing.level(wineInUse), 2);
  tap("烈焰酒");
  tap(use);
  pass(0.1f);
  EXPECT_TRUE(reads("后才能切换"));
  EXPECT_EQ(brewing.level(wineInUse), 2);
  pass(9);
  tap(use);
  pass(0.2f);
  EXPECT_EQ(brewing.level(wineInUse), 1);
}

// The practice world's rich hero has already hunted offline before his first login.
TEST_F(Idle, WhatWasHuntedWhileAwayIsClaimedAndTheNextHuntBegins) {
  PushUI(UI_welfareManager(welfareType::offlineHangUp));
  pass(0.2f);
  EXPECT_TRUE(reads("1小时2分5秒"));
  EXPECT_TRUE(reads("挂机奖励："));
  tap(*withWords("查看特权", stage())->children().back());  // the link in this text
  EXPECT_TRUE(reads("SVIP1") && reads("离线挂机经验+15%"));
  findScreen("ActivityPumpkin_Explain")->close();
  const std::int64_t gold = PlayerPool.getHero()->dwGold, stones = held(player->character, items::refiningStone);
  const auto& experience = dynamic_cast<const Label&>(*withWords("万", *shown(nth("reward", 0))));
  // Keeps the number before the decimal point, so 12.34万 would become 12, and looks for a message
  // that begins the same way. A text without a point is taken whole.
  const std::string promised = "获得:经验×" + experience.text().substr(0, experience.text().find('.'));
  const Node& claim = *withWords("领取奖励", stage());
  // The place is kept because the button changes its caption after the claim. The second tap at
  // the same spot would otherwise begin a hunt and bring up the question about leaving the game.
  const Vec2 place = claim.screenPoint(claim.centre());
  tap(claim);
  pass(0.2f);
  touch(place);  // a second tap, before the player can have read the new caption
  pass(0.1f);
  EXPECT_FALSE(reads("自动退出游戏"));
  EXPECT_GT(PlayerPool.getHero()->dwGold, gold);
  EXPECT_TRUE(reads(promised)) << promised;
  EXPECT_EQ(held(player->character, items::refiningStone), stones + 1) << "one of the things that the page has named";
  EXPECT_TRUE(reads("当前没有离线经验可领取"));
  PlayerPool.getHero()->VIPLevel = 11;
  heroChanged();
  EXPECT_TRUE(reads("SVIP经验加成"));
  // Replaces the third column of row 278 with 4 and keeps the two before it. This has to be read
  // before the hunt begins.
  write("tables/quanju.csv", std::regex_replace(readFile("tables/quanju.csv").value(), std::regex("(278,[^,]*),[0-9]+"), "$1,4"));
  addUpdates(folder);  // monsters fall so fast that the player sees a result before he leaves
  tap("开始挂机");
  EXPECT_TRUE(reads("自动退出游戏"));
  tap("确定");
  pass(8);
  EXPECT_TRUE(reads("秒后将自动退出游戏"));
  EXPECT_TRUE(reads("击杀了"));
  // Almost a minute of results makes the log higher than its window, which the next checks need:
  // only then can the view show whether it follows the newest lines.
  pass(48);
  const NodeRef list = findScreen("OfflineHoldon")->root()->find(Tag("text"));
  const Node& log = *withWords("击杀了", *list);
  EXPECT_GT(log.size().height, list->size().height);
  EXPECT_GE(list->ownPoint(log.screenPoint({0, 0})).y, 0) << "the last ones are in view";
  tap("取消挂机");
  pass(0.3f);
  tap("开始挂机");
  tap("确定");
  pass(0.3f);
  connectionLost();
  pass(6);
  PushUI(UI_welfareManager(welfareType::offlineHangUp));
  pass(0.2f);
  EXPECT_TRUE(reads("开始挂机")) << "a few seconds bring nothing that he could claim";
}

// Bases are constructed in the order in which they are named, so the slow line is there before
// Idle's constructor enters the practice world.
class HuntOnASlowLine : OnSlowLine, public Idle {};

TEST_F(HuntOnASlowLine, WhoHasReadThatItFailedPlaysOn) {
  PushUI(UI_welfareManager(welfareType::offlineHangUp));
  pass(0.2f);
  tap("领取奖励");
  pass(0.5f);
  // Seven seconds are longer than the client waits: after 5.5 he has read that there is no answer.
  // The real answer comes later still, when the page is closed, and must not start a countdown.
  SlowLine::seconds = 7;
  tap("开始挂机");
  tap("确定");
  pass(5.5f);
  ASSERT_TRUE(reads("服务器没有回应"));
  tap(Tag("close"));
  pass(70);
  EXPECT_TRUE(isConnected()) << "a countdown has run where he doesn't see it";
}

TEST_F(HuntOnASlowLine, WhoTurnsAwayBeforeItBeginsIsTakenForNoHunter) {
  int asked = 0;
  // Odd requests are answered as a beginning and even ones as an end. Two requests thus mean that
  // the client has begun the hunt and then called it off by itself. The count is reset in each
  // round, which also starts this alternation anew.
  player->on<idle::HangUp>([&asked](const auto&) {
    idle::HangUpSet set;
    set.set_begun(++asked % 2 == 1);
    player->reply(set);
  });
  for (const bool waitsInVain : {true, false}) {
    PushUI(UI_welfareManager(welfareType::offlineHangUp));
    pass(0.2f);
    // There is something to claim in the first round only.
    if (reads("领取奖励")) tap("领取奖励");
    pass(0.5f);
    asked = 0;
    // In the first round he reads that no answer came and turns to another tab; in the second the
    // answer takes 1.5 seconds and he leaves for another map after 0.3. Either way the beginning
    // is confirmed after he has turned away.
    SlowLine::seconds = waitsInVain ? 7 : 1.5;
    tap("开始挂机");
    tap("确定");
    pass(waitsInVain ? 5.5f : 0.3f);
    if (waitsInVain) tap("等级礼包");  // the player has read that there was no answer
    else enterMap(1005, {31, 30});
    pass(20);
    EXPECT_EQ(asked, 2) << "the server still thinks that he hunts";
    SlowLine::seconds = 0;
    CloseUI_welfareManager();
  }
  pass(70);
  EXPECT_TRUE(isConnected());
}

TEST_F(HuntOnASlowLine, WhoCallsItOffInTheLastMomentStays) {
  PushUI(UI_welfareManager(welfareType::offlineHangUp));
  pass(0.2f);
  tap("领取奖励");
  pass(0.5f);
  tap("开始挂机");
  tap("确定");
  // Two seconds of the countdown are left, but the answer to the cancelling takes four. The
  // countdown must therefore stop at the tap and not wait for the answer.
  pass(static_cast<float>(globalValue(Global::secondsToQuitOffline)) - 2);
  SlowLine::seconds = 4;
  tap("取消挂机");
  pass(10);
  EXPECT_TRUE(isConnected());
}

TEST_F(Idle, WhoGoesToAnotherServerHuntsNoLonger) {
  int asked = 0;
  player->on<idle::HangUp>([&asked](const auto&) { ++asked; });
  // Makes the client believe that he hunts, without any request, so that the one counted
  // afterwards can only come from the change of server.
  hangUpTold(true);
  serverChanges();
  pass(0.1f);
  EXPECT_EQ(asked, 1) << "this one can't know where he is";
}

}  // namespace
