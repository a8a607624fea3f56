/*
 * Opens pages of the activity hub by type and menu, taps on them as a player would, and reads the
 * texts, buttons, client state and purse that result. Messages are put into the client with tell
 * or player->reply, and handlers set with player->on stand in for the server's usual answer, so a
 * test can fix what the client knows. After a tap that asks the server for something, time has to
 * pass before the result can be checked. The tests of SlowPages lengthen that gap through
 * SlowLine::seconds to look at the state between question and answer. State such as ActivityInfo,
 * MysteryShops and bundles is read directly to compare it with the page.
 */
#include <utility>

#include "activity_pages.h"
#include "base/request_end.h"
#include "base/server_clock.h"
#include "practice/belongings.h"
#include "proto/activities.pb.h"
#include "proto/festivals.pb.h"
#include "proto/ranking.pb.h"
#include "slow_line.h"
#include "state/activity_ranking.h"
#include "state/merge.h"
#include "state/mystery_shops.h"
#include "state/ranking.h"
#include "world/roles.h"

namespace {

using OpeningPages = ActivityPages;

TEST_F(OpeningPages, RankingsSayWhatTheyAskAndWhereTheHeroStands) {
  const auto hero = PlayerPool.getHero();
  // For each page type, the condition and then the line about the hero himself. These texts are
  // built once, before the loop, from the hero as he is now. For the mount only the label is
  // checked, without a value.
  const std::pair<int, std::pair<std::string, std::string>> kinds[] = {
      {6, {"等级达到80可入榜。", "我的等级：" + std::to_string(hero->dwLevel)}},
      {7, {"龙脉等级达到10可入榜。", "我的龙脉：" + std::to_string(hero->dragonprogress)}},
      {8, {"坐骑等级达到逐影4阶可入榜。", "我的坐骑："}},
      {9, {"战力达到100000可入榜。", "我的战力：" + std::to_string(hero->nFighting)}},
      {10, {"BOSS击杀数量达到20可入榜。", "击杀数量：26"}},
      {11, {"充值达到1000元宝可入榜。", "我的充值：1000"}}};
  for (const auto& [type, texts] : kinds) {
    open(type, ActivityMenu::Open);
    EXPECT_TRUE(reads(texts.first)) << type;
    EXPECT_TRUE(reads(texts.second)) << type;
    // The rank is taken from the client's own state, so the test holds for whatever place the hero
    // has. Zero or less has to be shown as not among the first 20.
    const int rank = ActivityInfo->detail(ActivityInfo->lookedAt)->rank;
    EXPECT_TRUE(reads("我的排名：" + (rank > 0 ? std::to_string(rank) : "未进前20名"))) << type;
    EXPECT_FALSE(reads("第一期"));
    for (const int place : {1, 2, 3}) {
      // Place 1 is in row 0. A name is expected only where the place equals the hero's rank, so
      // with a rank of 0 or above 3 all three notes stay empty.
      const std::string holder = words(row("OpeningRank", place - 1), "note");
      EXPECT_EQ(holder, place == rank ? hero->fullname + "\n暂时领先" : "") << type << ": nobody knows who holds the others";
    }
    if (type == 6) {
      // std::exchange hands back the old level, which is restored below, so that the remaining
      // rankings are opened with the hero unchanged. The open page follows the new level only
      // after heroChanged.
      const int level = std::exchange(hero->dwLevel, 91);  // the hero gains levels while the page is open
      heroChanged();
      EXPECT_TRUE(reads("我的等级：91"));
      hero->dwLevel = level;
    }
    findScreen("Activity_Main")->close();
  }
  open(12, ActivityMenu::Open);  // the siege has rewards to claim instead of a ranking
  EXPECT_TRUE(reads("温馨提示：开服第五天开启王城攻城战。"));
  EXPECT_FALSE(reads("我的排名"));
  EXPECT_TRUE(row("OpeningRank", 0)->find("claim")->visible());
}

TEST_F(OpeningPages, NobodyHasAPlaceWhoDoesntMeetItsCondition) {
  // The condition is level 80, so 79 just misses it and 80 just meets it. Inside the loop, words
  // is the expected text and hides the helper of the same name.
  for (const auto& [level, words] : {std::pair(79, "未进前20名"), {80, "我的排名：6"}}) {
    alter(*player, [level = level](PracticeCharacter& character) { character.level = level; });
    // The level is altered in the character behind the server, and the client needs a moment to
    // hear of it before the page is opened.
    pass(0.1f);
    open(6, ActivityMenu::Open);
    EXPECT_TRUE(reads(words)) << level;
    findScreen("Activity_Main")->close();
  }
}

TEST_F(OpeningPages, TheCarnivalShowsTheDaysThatHaveBegun) {
  open(14, ActivityMenu::Open);
  // The page opens on the day that has come, here the third, not on the first. The numbers are
  // what has been done and what is needed, so 60 of 9 is more than enough.
  EXPECT_EQ(words(row("Carnival", 0, "quests"), "text"), "击败首领 (60/9)");  // a quest of the third day
  Node& carnival = page("Carnival");
  carnival.find("day3")->tap();
  EXPECT_FALSE(isAwaited(commandOf<activities::ActivityDetailRequest>(Direction::toServer))) << "it is shown already";
  EXPECT_FALSE(carnival.find("day3")->find("lock")->visible());
  EXPECT_TRUE(carnival.find("day4")->find("lock")->visible());
  carnival.find("day4")->tap();
  pass(0.1f);
  EXPECT_TRUE(reads("活动未开启"));
  // No time passes between these two taps, so an answer for the first day may still come after the
  // third has been chosen. It mustn't replace the quests of the third day.
  carnival.find("day1")->tap();
  carnival.find("day3")->tap();
  pass(0.2f);
  EXPECT_EQ(words(row("Carnival", 0, "quests"), "text"), "击败首领 (60/9)") << "the last tap counts";
  auto& quests = dynamic_cast<List&>(*carnival.find("quests"));
  // The list is scrolled away from its start first. Without the check that it has really moved, a
  // list too short to scroll would pass the later check that another day begins at the top.
  quests.toEnd();
  EXPECT_FALSE(quests.atStart());
  carnival.find("day1")->tap();
  pass(0.2f);
  EXPECT_TRUE(quests.atStart());
  EXPECT_EQ(words(row("Carnival", 0, "quests"), "text"), "击败首领 (20/3)");
  // An unfinished quest has a button that leads to its screen. The hub only closes if that screen opens.
  activities::ActivityDetail detail;
  // 160 is the first day, which is the one now shown; the days count on from there, so 163 is the
  // fourth. The message holds no progress, which makes the quests unfinished again.
  detail.set_subid(160);
  tell(detail);
  EXPECT_EQ(words(row("Carnival", 0, "quests"), "claim text"), "前 往");
  EXPECT_EQ(words(row("Carnival", 2, "quests"), "claim text"), "领 取");
  // The third quest keeps the caption for claiming although it is unfinished, so its button has to
  // be disabled, while the first quest's button leads somewhere.
  EXPECT_FALSE(row("Carnival", 2, "quests")->find("claim")->touchable());
  row("Carnival", 0, "quests")->find("claim")->tap();
  pass(0.3f);
  EXPECT_TRUE(isOpen("BossMain_Enter")) << "the server has been asked first";
  EXPECT_FALSE(isOpen("Activity_Main"));
  // The next day has come.
  useTestClock(static_cast<double>(server.time()) + 24 * 60 * 60);
  pass(61);
  open(14, ActivityMenu::Open);
  EXPECT_FALSE(page("Carnival").find("day4")->find("lock")->visible());
  detail.set_subid(163);
  tell(detail);
  row("Carnival", 1, "quests")->find("claim")->tap();
  pass(0.3f);
  EXPECT_TRUE(isOpen("EquipEnvoy")) << "the way to the dungeon of the quest";
  EXPECT_FALSE(isOpen("Activity_Main"));
}

TEST_F(OpeningPages, TheVisitorHasDoneAllQuestsOfTheCarnivalOnItsLastDay) {
  // The first day is 160, so the tenth is 160 + 9 = 169.
  constexpr int lastDay = 169;
  // Seven days after the third is the tenth.
  useTestClock(static_cast<double>(server.time()) + 7 * 24 * 60 * 60);
  pass(2);
  open(14, ActivityMenu::Open);
  EXPECT_FALSE(page("Carnival").find("day10")->find("lock")->visible());
  for (const ActivityCellRecord& quest : g_OprateCellData(*ActivityInfo->detail(lastDay))) EXPECT_TRUE(quest.can) << quest.id;
}

TEST_F(OpeningPages, TheCarnivalCountsDownInWordsOfItsOwn) {
  open(14, ActivityMenu::Open);
  constexpr int hour = 60 * 60, day = 24 * hour;
  // A limit belongs to the smaller unit: exactly one day reads as 24 hours, exactly one hour as 60
  // minutes and one minute as 60 seconds. Seconds are dropped once there are hours, so an hour and
  // 61 seconds is 1时1分. A time that is over reads as 0秒, not as a negative number.
  const std::pair<int, const char*> cases[] = {
      {day + hour + 61, "1天1时1分"}, {day, "24时0分"}, {hour + 61, "1时1分"}, {hour, "60分0秒"}, {60, "60秒"}, {-9, "0秒"}};
  for (const auto& [left, words] : cases) {
    activities::ActivityDetail detail;
    detail.set_subid(162);
    detail.set_duretime(1);
    // The activity lasts one day, so its end is begintime + day = server.time() + 1 + left. With
    // left = 60 it ends 61 seconds after the whole second that server.time() gives, and 60 are
    // shown while that second runs.
    detail.set_begintime(server.time() + 1 + left - day);
    tell(detail);
    EXPECT_EQ(text("time left"), std::string("剩余时间：") + words);
  }
}

TEST_F(OpeningPages, AGroupHasItsPrizesBesideItsOffers) {
  open(20, ActivityMenu::Open);
  EXPECT_TRUE(reads("活动描述：累计充值排行"));
  EXPECT_EQ(row("SpecialGroup", 0, "rewards")->find("leader")->visible(), true);
  EXPECT_EQ(words(row("SpecialGroup", 3, "rewards"), "text"), "累计使用光翼符 (200/50)");
  const NodeRef offer = row("SpecialGroup", 0, "offers");
  EXPECT_EQ(words(offer, "text"), "限购：0/5");
  offer->find("claim")->tap();
  pass(0.2f);
  EXPECT_EQ(words(row("SpecialGroup", 0, "offers"), "text"), "限购：1/5");
  EXPECT_EQ(words(row("SpecialGroup", 2, "offers"), "text"), "不限购");
  // The name is read from the page before the ranking is opened over it, and then compared with
  // the first place of activityRanking. Both have to name the same leader.
  const std::string leader = words(row("SpecialGroup", 0, "rewards"), "leader");
  tap("查看排行");
  pass(0.5f);
  EXPECT_EQ(leader, activityRanking->places.at(0).name + "\n暂时领先");
}

TEST_F(OpeningPages, AGroupNamesWhoLeadsOnceSomebodyDoes) {
  open(20, ActivityMenu::Open);
  ranking::RankRecord told;
  told.set__type(byRecharge);
  // Places follow from the order of the entries, so the nameless first entry must be kept. If it
  // were skipped, Li would move up from the second place to the first.
  told.add_info();  // nobody has reached the first place yet
  told.add_info()->set_szname("Li");
  tell(told);
  EXPECT_EQ(words(row("SpecialGroup", 0, "rewards"), "leader"), "虚位以待");
  EXPECT_EQ(words(row("SpecialGroup", 1, "rewards"), "leader"), "Li\n暂时领先");
  EXPECT_TRUE(RankList->players.empty()) << "it is none of the boards";
}

TEST_F(OpeningPages, AGroupBearsItsNameThoughThatActivityIsOver) {
  activities::RunningActivities running;
  // Only 171 and 172 are told as running. The group still has to show the text about recharging,
  // not that of one of its remaining members.
  for (const int mainId : {171, 172}) {
    auto& row = *running.add_rows();
    row.set_subid(mainId);
    row.set_isopen(true);
  }
  // The empty handler leaves the client's request for the list unanswered. Otherwise the server's
  // full list could replace the two rows told here.
  player->on<activities::ActivityListRequest>([](const auto&) {});
  tell(running);
  openActivities(ActivityMenu::Open);
  pass(0.3f);
  EXPECT_TRUE(reads("累计充值排行，前三名可获赤焰之翼！"));
  EXPECT_FALSE(reads("使用光翼符达到指定数量即可领取奖励。"));
}

TEST_F(OpeningPages, ThePhasesOfAContestFollowEachOther) {
  open(107, ActivityMenu::Open2);
  EXPECT_TRUE(reads("消费：1688"));
  activities::ActivityDetail unlisted;
  // The message has to concern the activity of the open page, so its number is looked up by page
  // type 107 instead of being written down.
  for (const int mainId : ActivityInfo->openIn(ActivityMenu::Open2))
    if (pageTypeOf(mainId) == 107) unlisted.set_subid(mainId);
  // Both 0 and -1 stand for a hero without a place.
  for (const int rank : {0, -1}) {
    unlisted.set_rank(rank);
    tell(unlisted);
    EXPECT_TRUE(reads("我的排名：未上榜")) << rank;
  }
  EXPECT_GT(page("RankPrizes").find("phase2")->screenPoint({}).x, page("RankPrizes").find("phase1")->screenPoint({}).x);
  tap("第三期");
  pass(0.1f);
  EXPECT_TRUE(reads("活动未开启"));
  constexpr int week = 7 * 24 * 60 * 60;
  // Each round adds a week to the time reached in the round before. The phases follow as 108, 109
  // and then 107 again, and exactly one of them may be open at a time.
  for (const int next : {108, 109, 107}) {
    useTestClock(static_cast<double>(server.time()) + week);
    pass(61);
    std::vector<int> phases;
    for (const int mainId : ActivityInfo->openIn(ActivityMenu::Open2))
      if (const int type = pageTypeOf(mainId); type >= 107 && type <= 109) phases.push_back(type);
    EXPECT_EQ(phases, std::vector{next});
  }
}

TEST_F(OpeningPages, WhatTheMysteryShopSellsIsGoneUntilItIsRefreshed) {
  open(90, ActivityMenu::Merge);
  const int shop = mysteryShopOf(713);
  // Looks for goods that cost no gold and may be bought once, so that one purchase changes the
  // ingots and also empties the place. Cells count from 1 and rows from 0, hence the subtraction.
  // Row 0 is taken if there are no such goods.
  const auto firstForIngots = [&] {
    for (const MysteryShop::Goods& goods : (*MysteryShops)[shop].infos)
      if (!goods.row()["金币"] && goods.row()["次数"] == 1) return goods.cell - 1;
    return 0;
  };
  const int cell = firstForIngots();
  const std::int64_t before = PlayerPool.getHero()->dwZhuGold;
  // The price is read before the purchase and the refresh, because the refresh fills the shelf
  // with other goods.
  const int price = (*MysteryShops)[shop].infos[cell].row()["元宝"];
  row("MysteryShopPage", cell, "goods")->find("buy")->tap();
  pass(0.2f);
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, before - price);
  EXPECT_FALSE(row("MysteryShopPage", cell, "goods")->find("buy")->visible());
  tap("立即刷新");
  EXPECT_TRUE(reads("确定花费88元宝刷新物品道具？"));
  tap("确 定");
  pass(0.2f);
  // The purse has paid for both: the goods, and the 88 ingots that the question named.
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, before - price - 88);
  for (const MysteryShop::Goods& goods : (*MysteryShops)[shop].infos) EXPECT_EQ(goods.times, 0);
}

// Bases are constructed in the order written and destroyed in reverse, so the slow line is in
// place before the pages' fixture starts and outlives it.
class SlowPages : OnSlowLine, public OpeningPages {};

TEST_F(SlowPages, NobodyBuysFromAShelfThatIsBeingFilledAnew) {
  open(90, ActivityMenu::Merge);
  int bought = 0;
  // The requests are counted where they arrive, and nothing is sold. The test is about whether the
  // client asks at all.
  player->on<festivals::BuyFromMysteryShop>([&bought](const auto&) { ++bought; });
  SlowLine::seconds = 1;
  tap("立即刷新");
  tap("确 定");
  // The first tap comes 0.2 seconds after the refresh, while its answer is still a second away,
  // and must not be sent. The second comes at about 1.9 seconds, when the new goods are there. The
  // 1.5 seconds after each tap let a request reach the server.
  for (const int expected : {0, 1}) {
    pass(0.2f);
    tap(*row("MysteryShopPage", 0, "goods")->find("buy"));
    pass(1.5f);
    EXPECT_EQ(bought, expected);
  }
}

TEST_F(SlowPages, NothingOpensOverTheTabThatHeHasTurnedTo) {
  open(91, ActivityMenu::Merge);
  SlowLine::seconds = 1;
  tap("查看排行");
  // The tab is changed before the ranking can arrive over a line of one second. The 3 seconds that
  // follow are ample for the late answer, which must not open its window.
  pass(0.3f);
  tap("神秘商店");
  pass(3);
  EXPECT_TRUE(isOpen("MysteryShopPage"));
  EXPECT_FALSE(isOpen("RankingOfActivity"));
}

TEST_F(SlowPages, TheChosenDayStaysMarkedWhateverIsTold) {
  open(14, ActivityMenu::Open);
  // The chosen day has a picture of its own, whose path ends in 1.jpg.
  const auto marked = [] { return page("Carnival").find<Image>("day1")->path().ends_with("1.jpg"); };
  ASSERT_FALSE(marked());
  SlowLine::seconds = 1;
  page("Carnival").find("day1")->tap();
  pass(0.2f);
  // The news comes 0.2 seconds after the tap, before the answer for the first day. Drawing the
  // page from the day last received would move the mark back to the third.
  activitiesChanged();
  EXPECT_TRUE(marked());
}

TEST_F(SlowPages, AShelfSellsAgainAfterALongSilence) {
  open(90, ActivityMenu::Merge);
  SlowLine::seconds = 12;
  tap("立即刷新");
  tap("确 定");
  pass(13);  // the client has stopped waiting, and then the answer has arrived
  SlowLine::seconds = 0;
  // More time passes on the quick line, so that nothing still pending from the slow one can hold
  // back the purchase.
  pass(13);
  tap(*row("MysteryShopPage", 0, "goods")->find("buy"));
  pass(0.2f);
  EXPECT_EQ((*MysteryShops)[mysteryShopOf(713)].infos[0].times, 1);
}

TEST_F(OpeningPages, NothingIsSoldThatHeHasntRead) {
  open(90, ActivityMenu::Merge);
  festivals::MysteryShop before;  // the goods have just changed, and the player doesn't know it yet
  before.set_type(mysteryShopOf(713));
  for (const MysteryShop::Goods& goods : (*MysteryShops)[before.type()].infos) {
    auto& other = *before.add_infos();
    // Moves each of the goods one cell on: 1 becomes 2, and 8 becomes 1 again. The goods are the
    // same, but what the client shows in a cell is no longer what the server sells there.
    other.set_cell(goods.cell % 8 + 1);
    other.set_itemid(goods.itemid);
    other.set_count(goods.count);
  }
  tell(before);
  // A tap right after the goods have changed would be ignored by the client, and the purse would
  // then tell nothing about goods that differ from the server's.
  pass(0.5f);
  // The pair copies both currencies, so held keeps the old sums while purse reads the present
  // ones, and a payment in either shows.
  const auto purse = [hero = PlayerPool.getHero()] { return std::pair(hero->dwZhuGold, hero->dwGold); };
  const auto held = purse();
  tap(*row("MysteryShopPage", 0, "goods")->find("buy"));
  pass(0.2f);
  EXPECT_EQ(purse(), held);
}

TEST_F(OpeningPages, OnlyGoodsThatHeHasSeenAreRefreshed) {
  open(90, ActivityMenu::Merge);
  int refreshed = 0;
  player->on<festivals::RefreshMysteryShop>([&refreshed](const auto&) { ++refreshed; });
  tap("立即刷新");
  festivals::MysteryShop shelf;
  shelf.set_type(mysteryShopOf(713));
  shelf.set_time(1'800'100'000);
  tell(shelf);  // the goods have changed, because their time was over
  // The shelf has changed under the open question, so the first confirmation sends nothing and the
  // question is asked again. The second confirms goods that he could see, and one request goes
  // out.
  for (const int times : {0, 1}) {
    EXPECT_TRUE(reads("刷新物品道具？"));
    tap("确 定");
    pass(0.2f);
    EXPECT_EQ(refreshed, times);
  }
}

TEST_F(OpeningPages, NothingIsTakenForAShelfThatHeHasntRead) {
  open(90, ActivityMenu::Merge);
  MysteryShop& known = (*MysteryShops)[mysteryShopOf(713)];
  // The client's shelf is made one second older than the server's, while time keeps the true
  // value. The refresh is then asked for a shelf that no longer exists: it costs nothing, and the
  // answer brings the client up to date.
  const std::int64_t before = PlayerPool.getHero()->dwZhuGold, time = known.time--;  // the goods have just changed
  tap("立即刷新");
  tap("确 定");
  pass(0.2f);
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, before);
  EXPECT_EQ((*MysteryShops)[mysteryShopOf(713)].time, time) << "he sees them";
}

TEST_F(OpeningPages, ThePointsShopHasFourPlaces) {
  open(142, ActivityMenu::Tolvek6thAnn);
  festivals::MysteryShop told;
  told.set_type(mysteryShopOf(ActivityInfo->lookedAt));
  // Six goods are told, two more than the page can show. The surplus has to be left out instead of
  // lengthening the list.
  for (int cell = 1; cell <= 6; ++cell) {
    auto& goods = *told.add_infos();
    goods.set_cell(cell);
    goods.set_itemid(801004);
    goods.set_count(1);
  }
  tell(told);
  EXPECT_EQ(page("PointsShop").find<List>("goods")->count(), 4);
}

TEST_F(OpeningPages, NobodyPaysForOtherGoodsBeforeHeHasSeenAny) {
  // Without an answer the client knows no shelf. That differs from knowing an empty one: the
  // refresh stays disabled, and the page doesn't claim that there are no goods.
  player->on<festivals::QueryMysteryShop>([](const auto&) {});
  for (const auto& [type, menu] :
       {std::pair(PageType::mysteryShop, ActivityMenu::Merge), {PageType::anniversaryShop, ActivityMenu::Tolvek6thAnn}}) {
    open(type, menu);
    EXPECT_FALSE(shown("refresh")->touchable());
    EXPECT_FALSE(reads("暂无商品"));
    // A shelf without goods is an answer all the same. From now on the page may say that it is
    // empty and offer to refresh it.
    festivals::MysteryShop shelf;
    shelf.set_type(mysteryShopOf(type == PageType::mysteryShop ? 713 : 1103));
    shelf.set_time(1'800'100'000);
    tell(shelf);
    EXPECT_TRUE(shown("refresh")->touchable());
    EXPECT_TRUE(reads("暂无商品"));
  }
}

TEST_F(OpeningPages, AMysteryShopThatIsBoughtOutIsRefreshedForNothing) {
  open(90, ActivityMenu::Merge);
  const int shop = mysteryShopOf(713);
  reward(*player, {{701001, 10'000'000}, {701002, 100'000}});
  // Loops over a copy, because the shelf in MysteryShops changes with the purchases made inside
  // the loop. Each of the goods is bought as often as its row permits.
  for (const MysteryShop::Goods goods : std::vector((*MysteryShops)[shop].infos))
    for (int times = goods.row()["次数"]; times > 0; --times) {
      send_msg_2_132(goods.cell, shop);
      pass(0.1f);
    }
  // Noted after the purchases, so that the comparison covers the refresh alone.
  const std::int64_t before = PlayerPool.getHero()->dwZhuGold;
  tap("立即刷新");
  pass(0.2f);
  EXPECT_FALSE(reads("确定花费"));
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, before);
  for (const MysteryShop::Goods& goods : (*MysteryShops)[shop].infos) EXPECT_EQ(goods.times, 0);
}

TEST_F(OpeningPages, ABundleBringsSomethingEveryDay) {
  open(113, ActivityMenu::Merge);
  // Bundles are numbered from 1 and rows from 0, so bundle 2 is in row 1, the row tapped below.
  const auto caption = [&](int bundle) { return words(row("Bundles", bundle - 1, "offers"), "buy text"); };
  EXPECT_EQ(caption(2), "购买");
  EXPECT_FALSE(g_GetRedDot_CostEffect());
  row("Bundles", 1, "offers")->find("buy")->tap();
  pass(0.2f);
  EXPECT_EQ(caption(2), "领取");
  EXPECT_TRUE(g_GetRedDot_CostEffect());
  EXPECT_TRUE(ActivityInfo->hasDot(715));
  row("Bundles", 1, "offers")->find("buy")->tap();
  pass(0.2f);
  EXPECT_FALSE(row("Bundles", 1, "offers")->find("buy")->visible());
  EXPECT_FALSE(bundles->canClaimBonus());
  // One ingot less than the 2896 that are asked, to show that a single missing ingot is enough to
  // refuse. The true sum is kept for the second round.
  const std::int64_t ingots = std::exchange(PlayerPool.getHero()->dwZhuGold, 2895);
  for (const bool canPay : {false, true}) {
    if (canPay) PlayerPool.getHero()->dwZhuGold = ingots;
    tap("一键购买");
    EXPECT_TRUE(reads("是否花费2896元宝购买全部套餐？"));  // without the bundle that the player already has
    tap("确定");
    pass(0.1f);
    EXPECT_EQ(reads("元宝不足"), !canPay);
    // Lets the message about missing ingots fade, or the second round would still find it.
    pass(3);
  }
  pass(0.3f);
  EXPECT_TRUE(bundles->canClaimBonus());
  tap("全购奖励");
  pass(0.2f);
  EXPECT_FALSE(bundles->canClaimBonus());
  festivals::Bundles state;
  // Bit n stands for bundle n: bits 1 to 8 together are 0x1fe, and bit 31 is the bonus.
  state.set_buylog(0x8000'01fe);  // the player has all eight bundles, and has claimed the bonus
  tell(state);
  EXPECT_FALSE(page("Bundles").find("buy all")->touchable()) << "nothing is left";
}

struct LongBundleTable : Client {
  LongBundleTable() {
    // The table is written before the world is entered, so that the game starts with it. Bundle 30
    // still has a bit in the server's number, but bit 31 already stands for the bonus. The price
    // is therefore 68 + 100 = 168, without the 1000 of bundle 31.
    writeTable("juhuasuan", "编号,物品,价格\n0,704202,0\n1,702003,68\n30,702003,100\n31,702003,1000\n");
    enterPracticeWorld();
  }
};

TEST_F(LongBundleTable, ThePriceOfAllLeavesOutWhatTheServerCannotCount) {
  ASSERT_TRUE(g_OpenActivityPanel(ActivityMenu::Merge, PageType::bundleDeals));
  pass(0.3f);
  tap("一键购买");
  EXPECT_TRUE(reads("是否花费168元宝购买全部套餐？"));
}

TEST_F(OpeningPages, NobodyBuysGoodsThatHaveJustTakenThePlaceOfOthers) {
  open(90, ActivityMenu::Merge);
  pass(1);
  const int type = mysteryShopOf(713);
  festivals::MysteryShop shop;
  shop.set_type(type);
  std::vector<TableRow> sold;
  for (const TableRow goods : mydb_mystershop_tbl)
    if (goods["类型"] == type) sold.push_back(goods);
  // Puts a single one of the goods into the first cell and waits just long enough for it to be
  // shown. The message is reused, so its old goods are cleared first.
  const auto stock = [&](const TableRow& goods) {
    shop.clear_infos();
    auto& first = *shop.add_infos();
    first.set_cell(1);
    first.set_itemid(goods["物品ID"]);
    first.set_count(goods["数量"]);
    player->reply(shop);
    pass(0.05f);
  };
  stock(sold.at(0));
  pass(1);
  const NodeRef buy = row("MysteryShopPage", 0, "goods")->find("buy");
  // The place on the screen is kept rather than the button, because the player's finger stays
  // where it is while the goods beneath it change.
  const Vec2 finger = buy->screenPoint(buy->centre());
  stock(sold.at(1));
  touch(finger);
  const auto isBought = [] { return isAwaited(commandOf<festivals::BuyFromMysteryShop>(Direction::toServer)); };
  EXPECT_FALSE(isBought());
  pass(1);
  touch(finger);
  EXPECT_TRUE(isBought()) << "he has seen them by now";
}

TEST_F(OpeningPages, ThePriceOfAllBundlesFollowsWhatHeHas) {
  open(113, ActivityMenu::Merge);
  pass(0.5f);
  tap("一键购买");
  // The sum of the bundles after the first; row 0 is no bundle for sale. The hero gets exactly
  // this sum, so paying the price from before the news would fail for lack of ingots.
  std::int64_t rest = 0;
  for (const TableRow bundle : mydb_juhuasuan_tbl)
    if (bundle.key() > 1) rest += std::int64_t(bundle["价格"]);
  PlayerPool.getHero()->dwZhuGold = rest;  // the player has just paid for the first bundle
  festivals::Bundles state;
  // Bit 1 is the first bundle. The question is already open and has to change its price.
  state.set_buylog(1 << 1);
  tell(state);
  pass(0.5f);
  EXPECT_TRUE(reads("是否花费" + std::to_string(rest) + "元宝购买全部套餐？"));
  tap("确定");
  pass(0.1f);
  EXPECT_FALSE(reads("元宝不足"));
}

TEST_F(OpeningPages, TheSiegeNamesItsHoldersAndPaysTheirMasters) {
  open(84, ActivityMenu::Merge);
  EXPECT_TRUE(reads("九州盟"));
  EXPECT_TRUE(reads("听雪楼"));
  EXPECT_TRUE(reads("虚位以待"));
  // The tiers belong to different guilds, so a reward can be claimed only in the tier that the
  // hero's guild holds.
  const auto canClaim = [](Tag tier) { return page("SiegeRewards").find(tier)->touchable(); };
  EXPECT_TRUE(canClaim("claim1")) << "the hero's guild";
  EXPECT_FALSE(canClaim("claim2"));
  EXPECT_FALSE(canClaim("claim3"));
  findScreen("Activity_Main")->close();
  open(12, ActivityMenu::Open);
  for (const int member : {0, 1, 2})
    EXPECT_EQ(row("OpeningRank", member)->find("claim")->touchable(), member == 0) << "he is the master";
}

}  // namespace
