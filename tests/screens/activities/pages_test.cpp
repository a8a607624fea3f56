/*
 * Drives the pages of the activity hubs as a player would and checks what is then on screen. A
 * page is opened by its type, a server message is pushed with tell() or given by a handler on the
 * shared player, pass() lets time run, and the test reads texts, nodes, rotations or the hero's
 * record. A handler set before open() shapes the first view of a page, while one set afterwards
 * changes only later answers. The hero, ActivityInfo and spendWheel are global state, so several
 * tests alter them directly, and loops that reopen a hub close it first.
 */
#include <cmath>
#include <regex>

#include "activity_pages.h"
#include "base/requests.h"
#include "engine/files.h"
#include "engine/pages.h"
#include "practice/belongings.h"
#include "practice/recharges.h"
#include "proto/activities.pb.h"
#include "proto/dungeons.pb.h"
#include "proto/festivals.pb.h"
#include "screens/activities.h"
#include "state/daily_dungeons.h"
#include "state/entrances.h"
#include "state/fighting.h"
#include "state/ranking.h"
#include "state/resources.h"
#include "state/spend_wheel.h"
#include "state/travel.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

using Pages = ActivityPages;

TEST_F(Pages, RankingsSayWhoGetsIn) {
  // Each pair holds a ranking's page type and the exact text of its entry condition.
  constexpr std::pair<int, const char*> conditions[] = {{66, "入榜条件：消费达到1000元宝,且充值达到500元宝可入榜。"},
                                                        {71, "入榜条件：充值达到1000元宝可入榜。"},
                                                        {100, "入榜条件：寻宝达到50次，且本次活动充值金额达到1000元宝可入榜。"}};
  for (const auto& [type, condition] : conditions) {
    open(type);
    EXPECT_TRUE(reads(condition)) << type;
    // Comparing with type == 100 checks both directions: the line with the player's own counts has
    // to appear for 100 and must be absent for 66 and 71.
    EXPECT_EQ(reads("我的名次：未上榜  当前寻宝次数：26  当前充值元宝：1000"), type == 100);
    findScreen("Activity_Operate2")->close();
  }
  EXPECT_EQ(g_Operate2GetCostValue(), 26);
}

// The last column is the highest place that has a prize. Place 4 is therefore hidden for type 62
// and visible for 66, and place 5 is hidden for both. Slots are numbered from 0, so place 4 is the
// slot with index 3.
TEST_F(Pages, TheFirstHubsRankingHasThreePrizesForAPlace) {
  for (const auto& [type, menu, most] : {std::tuple(62, ActivityMenu::Operate, 3), {66, ActivityMenu::Operate2, 4}}) {
    open(type, menu);
    const NodeRef first = row("RankPrizes", 0);
    for (const int place : {3, 4, 5}) EXPECT_EQ(first->find(nth("slot1", place - 1))->visible(), place <= most) << type;
    findScreen(type == 62 ? "Activity_Operate" : "Activity_Operate2")->close();
  }
}

TEST_F(Pages, AnOfferIsBoughtUntilItsLimitIsReached) {
  open(65);
  const std::int64_t before = PlayerPool.getHero()->dwZhuGold;
  // A page of the shop holds eight cards. Card 4 is child 4 of page 0, and card 8 is child 0 of
  // page 1.
  const auto card = [](int place) { return NodeRef(&*row("DiscountShop", place / 8, "pages")->children()[place % 8]); };
  const NodeRef offer = card(4);  // a thunder stone, which each player can buy once
  EXPECT_EQ(words(offer, "text"), "个人限购0/1");
  offer->find("claim")->tap();
  pass(0.2f);
  EXPECT_EQ(words(offer, "text"), "个人限购1/1");
  EXPECT_FALSE(offer->find("claim")->visible());
  // The price is checked on the hero's record, so it also shows that a single tap was charged
  // once.
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, before - 528);
  // The two limits count in opposite directions: a personal limit shows what has been bought and
  // rises from 0/1 to 1/1, while the server-wide one shows what is left and falls from 200 to 199.
  EXPECT_EQ(words(card(2), "text"), "全服限购200个");
  card(2)->find("claim")->tap();
  pass(0.2f);
  EXPECT_EQ(words(card(2), "text"), "全服限购199个");
  Node& shop = page("DiscountShop");
  EXPECT_FALSE(shop.find("previous")->visible());
  EXPECT_TRUE(shop.find("next")->visible());
  // The leading colons are needed because the alias in this namespace makes plain Pages the test
  // fixture. The global Pages is the node that turns the cards.
  shop.find<::Pages>("pages")->turnTo(1);
  pass(0.5f);
  EXPECT_TRUE(shop.find("previous")->visible());
  EXPECT_FALSE(shop.find("next")->visible());
  EXPECT_EQ(words(card(8), "name"), "龙纹钢");
  // Without ingots the next purchase has to be refused, and on the second page, which shows that
  // its cards react to taps as well.
  alter(*player, [](PracticeCharacter& character) { character.ingots = 0; });
  pass(0.1f);
  card(8)->find("claim")->tap();
  pass(0.2f);
  EXPECT_TRUE(reads("元宝不足"));
}

TEST_F(Pages, NothingIsLeftWhenTheOperatorLowersALimit) {
  // The handler has to be in place before open(), so that the page already gets these details on
  // its first request.
  player->on<activities::ActivityDetailRequest>([](const auto& request) {
    activities::ActivityDetail detail;
    detail.set_subid(request.mainid());
    detail.set_awardedbit(~0u);
    for (const TableRow entry : entriesOf(request.mainid())) {
      auto& info = *detail.add_infos();
      info.set_subid(entry["子条目|subId"]);
      // Two more than the limit were taken, so plain subtraction would give -2 for every entry.
      // The page has to show 0 instead.
      info.set_nawardedtime(int(entry["次数限制|limitNum"]) + 2);
    }
    player->reply(detail);
  });
  // The bound name words hides the helper words() inside this loop.
  for (const auto& [type, words] : {std::pair(PageType::collectedWords, "限兑：0次"), {PageType::towerClimb, "限领：0/"}}) {
    open(type);
    EXPECT_TRUE(reads(words)) << type;
  }
}

TEST_F(Pages, WhoComesTooLateForAnOfferSeesThatItIsGone) {
  open(65);
  // The handlers are replaced only after the page is open, so the offer can still be tapped. The
  // claim is then refused, and details asked for from now on carry no entries.
  player->on<activities::ActivityClaim>([](const auto&) { return Refusal::notPossible; });
  player->on<activities::ActivityDetailRequest>([](const auto& request) {
    activities::ActivityDetail detail;
    detail.set_subid(request.mainid());
    player->reply(detail);
  });
  const NodeRef offer(&*row("DiscountShop", 0, "pages")->children()[4]);
  offer->find("claim")->tap();
  pass(0.3f);
  EXPECT_FALSE(offer->find("claim")->touchable());
}

TEST_F(Pages, TheChosenTierIsClaimed) {
  open(67);
  Node& page = *findScreen("Tiers")->root();
  // Reports whether a tier shows the dot of a reward that can be claimed.
  const auto dot = [&](int tier) { return page.find(nth("tier", tier))->find("dot")->visible(); };
  // The rest means nothing unless tiers 0 and 1 are both claimable, so the test ends here if they
  // aren't.
  ASSERT_TRUE(dot(0) && dot(1) && dot(2));
  EXPECT_FALSE(dot(3));
  page.find("tier1")->tap();
  page.find("claim")->tap();
  pass(0.2f);
  // Tier 0 keeping its dot while tier 1 loses it proves that the tapped tier was claimed, not
  // simply the first one available.
  EXPECT_TRUE(dot(0));
  EXPECT_FALSE(dot(1));
  EXPECT_TRUE(reads("已领取"));
}

TEST_F(Pages, DungeonsBringAsMuchAsTheirAnnouncementSays) {
  open(202);
  EXPECT_TRUE(reads("双倍"));
  double plain = 0;
  // Adds up the table's reward for all 20 waves, which is what the dungeon gives without the
  // activity.
  for (int wave = 0; wave < 20; ++wave) plain += dayins_tbl_index(GRT_NEIGONG, wave)["奖励数值"];
  player->character.grown["cleared dungeons"][DTT_NEIGONG] = 1;
  const std::int64_t before = heldOf(GRT_NEIGONG);
  send_msg_20_101(DTT_NEIGONG, true);
  pass(0.2f);
  // The sum is cut to a whole number before it is doubled, so a fraction in the table's values
  // can't add an odd unit to the expected amount.
  EXPECT_EQ(heldOf(GRT_NEIGONG), before + 2 * static_cast<std::int64_t>(plain));
}

TEST_F(Pages, NewsLeadToWhatTheyAreAbout) {
  open(201);
  findScreen("Activity_Operate2_ChargeDouble")->root()->find("go")->tap();
  EXPECT_TRUE(isOpen("payMain"));
  EXPECT_FALSE(isOpen("Activity_Operate2"));
  EXPECT_FALSE(isOpen("Activity_Operate2_ChargeDouble"));
}

TEST_F(Pages, ATreasureHuntThatIsStillClosedSaysSo) {
  open(PageType::cheapTreasureHunts);
  // The level is lowered after the page is open, so the refusal has to come from the tap on the
  // button. The hub stays open because the player goes nowhere.
  PlayerPool.getHero()->dwLevel = 9;
  tap(Tag("go"));
  EXPECT_TRUE(reads("寻宝将在28级开启"));
  EXPECT_TRUE(isOpen("Activity_Operate2"));
}

TEST_F(Pages, AHubThatIsOpenTurnsToTheActivityThatIsWanted) {
  // The hub is deliberately not closed between the two calls: the second one has to switch the tab
  // of a hub that is already on screen.
  open(69);
  open(209);
  EXPECT_TRUE(isOpen("LimitRebate"));
  EXPECT_TRUE(reads("每累计充值"));
}

TEST_F(Pages, GoalsOfAGroupStandTogether) {
  open(122);
  // Stops the test if the list is shorter, since row 3 is dereferenced below.
  ASSERT_TRUE(row("RewardList", 3));
  EXPECT_EQ(words(row("RewardList", 0), "text"), "通关经验副本5次(5/5)");
  EXPECT_EQ(words(row("RewardList", 3), "text"), "通关内功副本1次(1/1)");
}

TEST_F(Pages, TheSpendWheelStopsOnWhatWasWon) {
  open(211);
  festivals::SpendWheel wheel;
  // The ingots spent here pay for two turns, and ntimes counts the turns already taken. With 1
  // taken, one is left and the dot shows; with 2 taken further down, the dot goes and a draw is
  // refused.
  wheel.set_ncostyb(1200);
  wheel.set_ntimes(1);
  tell(wheel);
  EXPECT_TRUE(reads("1次"));
  EXPECT_TRUE(ActivityInfo->hasDot(555));
  tap("抽 奖");
  pass(0.5f);
  Node& page = *findScreen("ConsumeRotary")->root();
  EXPECT_FALSE(page.find("turn")->touchable());
  pass(5);
  const float degrees = page.find("arrow")->rotation();
  // The prizes stand 36 degrees apart, the first at 10. The remainder after taking off 10 is 0 on
  // any prize, for instance 118 - 10 = 3 * 36. Which prize was won isn't fixed here, so only the
  // grid is checked.
  EXPECT_NEAR(std::remainder(degrees - 10, 36), 0, 0.01);
  EXPECT_TRUE(page.find("turn")->touchable());

  festivals::SpendWheelTurned fourth;  // the result of the next turn, while the player chooses to skip the animation
  // Repeats the state with one turn taken, so that a turn is left for the second draw.
  tell(wheel);
  page.find("skip")->tap();
  tap("抽 奖");
  pass(0.2f);
  fourth.set_item(801014);
  tell(fourth);
  // The item is the fourth prize, three steps after the first: 10 + 108 = 118 degrees. With the
  // animation skipped, the arrow stands there as soon as the result is told.
  EXPECT_FLOAT_EQ(page.find("arrow")->rotation(), 10 + 3 * 36);
  wheel.set_ntimes(2);
  tell(wheel);
  EXPECT_FALSE(ActivityInfo->hasDot(555));
  tap("抽 奖");
  pass(0.1f);
  EXPECT_TRUE(reads("剩余次数不足"));

  festivals::SpendWheelLog log;
  // Forty entries are more than the view holds. Being at the end but not at the start therefore
  // shows that the list has really scrolled.
  for (int i = 0; i < 40; ++i) log.add_wins()->set_item(801014);
  tell(log);
  const Ref<List> wins = page.find<List>("log");
  EXPECT_TRUE(wins->atEnd() && !wins->atStart()) << "the last to win are in view";

  *spendWheel = {};
  // The wheel's own state was emptied just before, so the dot can only come from this flag.
  ActivityInfo->running[555].hasdot = true;
  EXPECT_TRUE(ActivityInfo->hasDot(555)) << "the server's list counts until it has told of the wheel";
}

TEST_F(Pages, PrizesStandOnTheSpendWheelInTheOrderOfTheirKeys) {
  const std::string job = std::to_string(PlayerPool.getHero()->job);
  // The rows are written with key 12 before key 11, so an order taken from the file would put the
  // prizes the wrong way round. By key, 702002 is first at 10 degrees and 801014 second at 46.
  // Both rows carry the hero's own job.
  writeTable("costtreasure", "编号,职业,道具ID,数量\n12," + job + ",801014,1\n11," + job + ",702002,1\n");
  open(211);
  festivals::SpendWheelTurned first;
  first.set_item(702002);
  tell(first);
  EXPECT_FLOAT_EQ(page("ConsumeRotary").find("arrow")->rotation(), 10);
  first.set_item(801014);
  tell(first);
  EXPECT_FLOAT_EQ(page("ConsumeRotary").find("arrow")->rotation(), 10 + 36);
}

TEST_F(Pages, WhoLooksAtTheSpendWheelAgainLearnsOfNewTurns) {
  int asked = 0;
  // Counts the queries and never answers, which also keeps the log in the state where it must not
  // yet claim to be empty.
  player->on<festivals::QuerySpendWheel>([&](const auto&) { ++asked; });
  open(211);
  EXPECT_EQ(asked, 1);
  EXPECT_FALSE(reads("暂无记录")) << "nobody has told yet";
  // Leaves for the discount shop and comes back to the wheel by tapping the tabs, as open() would
  // not test that path.
  for (const int type : {65, 211}) {
    const auto row = [&] { return findScreen("Activity_Operate2")->root()->find<List>("tabs"); };
    for (int i = 0; i < row()->count(); ++i) {
      // Scrolls to each tab before reading it, so that one outside the visible part of the row can
      // be found and tapped too.
      row()->toRow(i);
      pass(0.1f);
      if (row()->at(i)->find<Label>("tab name")->text() != (type == 65 ? "折扣商店" : "消费转转乐")) continue;
      row()->at(i)->find("tab")->tap();
      pass(0.2f);
      break;
    }
  }
  // One query came from opening the wheel and one from returning to it. The visit to the other tab
  // adds none.
  EXPECT_EQ(asked, 2);
}

TEST_F(Pages, TheWheelStopsBehindATabThatGoesOnFollowingThePlayer) {
  player->on<festivals::TurnSpendWheel>([](const auto&) {
    festivals::SpendWheelTurned won;
    won.set_item(801014);
    player->reply(won);
  });
  open(211);
  festivals::SpendWheel lastTurn;
  lastTurn.set_ncostyb(1200);
  lastTurn.set_ntimes(1);
  tell(lastTurn);
  tap("抽 奖");
  open(PageType::rechargeGoals);
  // Long enough for the turn to run out while its page is hidden behind the other tab.
  pass(6);
  int asked = 0;
  // Set only now, so that the request made when the tab was opened isn't counted. From here the
  // change in ingots has to cause exactly one request for this page.
  player->on<activities::ActivityDetailRequest>(
      [&](const auto& request) { asked += pageTypeOf(request.mainid()) == PageType::rechargeGoals; });
  PlayerPool.getHero()->dwZhuGold += 5000;
  pass(2);
  EXPECT_EQ(asked, 1) << "what he has recharged may bring him something there";
}

// This is also true if the operator has no drawn names, or doesn't name them in his tables.
TEST_F(Pages, AStageOfBreakSkyBearsTheNameOfItsBoss) {
  // Empties the column that names a drawn picture but keeps both commas, so the columns after it
  // stay in place.
  for (const char* table : {"tables/boss.csv", "tables/chuangtianguan.csv"})
    write(table, std::regex_replace(readFile(table).value(), std::regex(",name[0-9]+,"), ",,"));
  // The changed tables have to be added before the page is opened, or it would still read the old
  // ones.
  addUpdates(folder);
  open(106);
  for (const char* boss : {"黑风寨主", "独眼狼王", "幽冥鬼王"}) EXPECT_TRUE(reads(boss)) << boss;
}

TEST_F(Pages, WhoComesBackIntoAStageOfBreakSkyThatHeHasWonSeesTheWayOutLit) {
  constexpr int outsideTheCity = 1005;
  enterMap(outsideTheCity, {20, 20});
  arrive();
  dungeons::BreakSky told;
  told.set_stage(2);
  told.set_won(true);
  // The state is told after the arrival and no fight takes place, so the glow can only come from
  // the won flag in this message.
  player->reply(told);
  pass(0.2f);
  ASSERT_TRUE(isOpen("BreakSky_Inside"));
  EXPECT_EQ(findScreen("BreakSky_Inside")->root()->find("leave")->look(), Look::glow);
}

TEST_F(Pages, WhoEntersAStageOfBreakSkySeesItAndCanLeave) {
  open(106);
  // A ticket is bought only if the stage can't be entered yet, so the test doesn't depend on
  // whether the player already has one.
  if (!reads("进入副本")) {
    tap("购买门票");
    tap("确定");
    pass(0.3f);
  }
  tap("进入副本");
  pass(3);
  EXPECT_FALSE(isOpen("BreakSkyStages"));
  ASSERT_TRUE(isOpen("BreakSky_Inside"));
  // Inside the stage the list can be opened again, and it must not replace the screen that holds
  // the way out.
  open(106);
  EXPECT_TRUE(isOpen("BreakSkyStages"));
  EXPECT_TRUE(isOpen("BreakSky_Inside"));
}

TEST_F(Pages, ARefusalStopsTheSpendWheel) {
  player->on<festivals::TurnSpendWheel>([](const auto&) { return Refusal::notPossible; });
  open(211);
  Node& wheel = page("ConsumeRotary");
  tap("抽 奖");
  pass(0.5f);
  // The arrow is already turning before the refusal has been dealt with. A second later it has to
  // be back at its starting angle of 10 with the button usable.
  EXPECT_NE(wheel.find("arrow")->rotation(), 10);
  pass(1);
  EXPECT_FLOAT_EQ(wheel.find("arrow")->rotation(), 10);
  EXPECT_TRUE(wheel.find("turn")->touchable());
}

TEST_F(Pages, ALostAnswerLeavesTheDrawsUsable) {
  std::function<void()> held;
  // Keeps what later() returns and never calls it, so the request stays without an answer.
  player->on<festivals::TurnSpendWheel>([&](const auto&) { held = player->later([] {}); });
  player->on<festivals::DrawElite>([&](const auto&) { held = player->later([] {}); });
  open(211);
  Node& wheel = page("ConsumeRotary");
  wheel.find("skip")->tap();  // skips the animation
  tap("抽 奖");
  pass(0.2f);
  EXPECT_FALSE(wheel.find("turn")->touchable());
  // With no answer and the animation skipped, nothing but the passing of time can free the button.
  pass(5);
  EXPECT_TRUE(wheel.find("turn")->touchable());
  findScreen("Activity_Operate2")->close();

  open(208);
  Node& ring = page("EliteReward");
  ring.find("draw")->tap();
  // The second tap comes while the first draw is still open and may only show the notice.
  ring.find("draw")->tap();
  EXPECT_TRUE(reads("正在抽奖中..."));
  pass(5.1f);
  endRequests();  // the request ends much later
  int drawn = 0;
  // The new handler counts draws. One tap has to send exactly one, although the earlier request
  // was never answered and ended after the page had stopped waiting for it.
  player->on<festivals::DrawElite>([&](const auto&) { ++drawn; });
  ring.find("draw")->tap();
  pass(0.1f);
  EXPECT_EQ(drawn, 1);
}

TEST_F(Pages, TheLightStopsOnTheElitePrize) {
  open(208);
  Node& page = *findScreen("EliteReward")->root();
  // Collects the places whose light is on. Places run from 1 to 12 while the nodes are numbered
  // from 0, so prize 5 is the node with index 4.
  const auto lit = [&] {
    std::vector<int> places;
    for (int place = 1; place <= 12; ++place)
      if (page.find(nth("light", place - 1))->visible()) places.push_back(place);
    return places;
  };
  festivals::EliteDrawn drawn;
  drawn.set_prize(5);
  tell(drawn);
  pass(2);
  EXPECT_THAT(lit(), testing::ElementsAre(5));
  // A place outside 1 to 12 must leave the light where it was instead of moving or clearing it.
  drawn.set_prize(13);  // the ring has no such place
  tell(drawn);
  pass(1);
  EXPECT_THAT(lit(), testing::ElementsAre(5));
  player->on<festivals::DrawElite>([](const auto&) {});
  page.find("draw")->tap();
  EXPECT_THAT(lit(), testing::IsEmpty()) << "the next draw hasn't been answered";

  festivals::EliteState state;
  // Four tokens are too few for a draw, so the tap has to end in the notice.
  state.set_curtokennum(4);
  tell(state);
  page.find("draw")->tap();
  pass(0.1f);
  EXPECT_TRUE(reads("精英令牌不足"));
}

TEST_F(Pages, EachStarRaisesTheShareThatComesBack) {
  open(114);
  Node& page = *findScreen("Rebate")->root();
  const auto star = [&](int place) { return page.find(nth("star", place - 1)); };
  activities::ActivityDetail days;
  days.set_subid(562);
  days.set_dbindexvalue(7);
  days.set_canawardbit(0b1111111);
  for (int day = 0; day < 14; ++day) days.add_infos()->set_value(1000);
  tell(days);
  EXPECT_TRUE(reads("当前返回比例：0%"));
  EXPECT_EQ(words(star(3), Tag("day")), "第3天");  // the first day with a share
  // Bits 2 and 5 stand for days 3 and 6, as bit 0 is day 1. Together these days give 15 percent,
  // and the forecast of 150 is that share of the 1000 told for each day.
  days.set_awardedbit(0b0100100);
  tell(days);
  EXPECT_TRUE(reads("当前返回比例：15%"));
  EXPECT_TRUE(reads("预计获得元宝：150"));
  EXPECT_FALSE(page.find("claim")->visible());
  // Thirteen days are claimed and all fourteen can be, so day 14 alone is left and the button
  // appears. Once its bit is set as well, the page counts as finished.
  days.set_awardedbit(0b01'1111'1111'1111);
  days.set_canawardbit(0b11'1111'1111'1111);
  tell(days);
  EXPECT_TRUE(reads("领取奖励"));
  days.set_awardedbit(0b11'1111'1111'1111);
  tell(days);
  EXPECT_TRUE(page.find("finished")->visible());
  EXPECT_FALSE(reads("下一目标点"));
  tap("金币占星");
  EXPECT_TRUE(reads("当前已消费金币：12800"));
}

// The stars are on days of both weeks. A server may mark days without a share as claimed, because there is nothing to get.
TEST_F(Pages, EveryStarCanBeLitInItsTime) {
  constexpr int activity = 562, days = 14;
  std::uint32_t withoutShare = 0, all = (1u << days) - 1;
  int place = 0;
  // Sets the bit of each day whose share in the table is empty or zero.
  for (const TableRow& day : entriesOf(activity)) withoutShare |= std::uint32_t(!day["关键字2|key2"]) << place++;
  // Runs once with nothing marked and once with the shareless days marked in advance. all / 2 is
  // the mask of the first 13 days, so day 14 is never marked and has to be claimed in both runs.
  for (const std::uint32_t marked : {0u, withoutShare & all / 2}) {
    SCOPED_TRACE(marked);
    std::uint32_t had = marked;
    int day = 1;
    // Builds the server's answer from the current day and the claims so far. On day 3 the
    // claimable bits are 0b111, so missed days stay open.
    const auto now = [&] {
      activities::ActivityDetail now;
      now.set_subid(activity);
      now.set_dbindexvalue(day);
      now.set_canawardbit((1u << day) - 1);
      now.set_awardedbit(had);
      return now;
    };
    player->on<activities::ActivityClaim>([&](const auto& claim) {
      had |= 1u << (claim.subid() - 1);
      player->reply(now());
    });
    // Requests are left unanswered, so the page knows only what this test tells it.
    player->on<activities::ActivityDetailRequest>([](const auto&) {});
    open(PageType::ingotRebate);
    for (; day <= days; ++day) {
      tell(now());
      // Several taps a day let the page catch up on more than one open day. On the last day the
      // share is read before the first tap, when 45 percent has been reached.
      for (int taps = 0; taps < 3; ++taps) {
        if (day == days && taps == 0) {
          EXPECT_TRUE(reads("当前返回比例：45%"));
        }
        if (shown(Tag("claim"))) {
          tap(Tag("claim"));
          pass(0.5f);
        }
      }
    }
    // Days without a share may stay unclaimed, so their bits are added before comparing. Every day
    // that does have a share must have been claimed.
    EXPECT_EQ(had | withoutShare, all);
    EXPECT_TRUE(had >> (days - 1)) << "the last day pays";
    findScreen("Activity_Operate2")->close();
  }
}

TEST_F(Pages, TheRebateThatStillRunsIsShown) {
  constexpr int inGold = 563;
  // Generic, because the list that is asked for and the one the server sends unasked are different
  // messages with the same rows.
  const auto tellOnly = [](auto list) {
    auto& row = *list.add_rows();
    row.set_subid(inGold);
    row.set_isopen(true);
    player->reply(list);
  };
  player->on<activities::ActivityListRequest>([&](const auto& request) {
    activities::ActivityList list;
    list.set_menu(request.menu());
    tellOnly(list);
  });
  // Tells at once that only the rebate in gold runs. The handler above gives the same answer when
  // the hub asks again, so the rebate in ingots can't come back.
  tellOnly(activities::RunningActivities());
  pass(0.1f);
  open(PageType::goldRebate);
  EXPECT_TRUE(reads("当前已消费金币"));
  EXPECT_TRUE(shown("star0") || shown("star1"));
}

// Starts from the plain client instead of the Pages fixture, since the table has to be written
// before the practice world is entered.
struct OwnActivities : Client {};
TEST_F(OwnActivities, ARebateWithoutDaysHasThoseOfTheOtherCurrency) {
  constexpr int inIngots = 562;
  std::string days = "编号,主条目|mainId,子条目|subId,关键字2|key2\n";
  // Only the activity in ingots gets rows, seven of them, and only day 3 has a share. The page in
  // gold has none of its own, so showing day 3 there means that it has taken over these days.
  for (int day = 1; day <= 7; ++day)
    days += std::to_string(day) + "," + std::to_string(inIngots) + "," + std::to_string(day) + (day == 3 ? ",1500\n" : ",0\n");
  writeTable("huodongzi", days);
  enterPracticeWorld();
  ASSERT_TRUE(g_OpenActivityPanel(ActivityMenu::Operate2, PageType::ingotRebate));
  pass(0.3f);
  tap("金币占星");
  pass(0.3f);
  EXPECT_TRUE(reads("当前已消费金币：0"));
  EXPECT_TRUE(reads("第3天"));
}

TEST_F(Pages, BoxesAreBoughtAfterAQuestionAndGivenWithoutOne) {
  open(133);
  const std::int64_t before = PlayerPool.getHero()->dwZhuGold;
  tap("购买一次");
  EXPECT_TRUE(reads("是否花费288元宝购买1个龙纹宝箱?"));
  tap("确 定");
  pass(0.2f);
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, before - 288);
  tap("领取一次");
  pass(0.2f);
  // A box that is given has to be claimed without the confirmation that a purchase needs.
  EXPECT_FALSE(isOpen("CommonTipBox4"));
}

TEST_F(Pages, WhoGetsTenBoxesAtOnceHasUsedUpTheirIngots) {
  // Makes 6000 ingots in all. Ten boxes use 5000, and the remaining 1000 are enough for two single
  // boxes at 500 each, so the single claim ends after the second.
  rechargedToday(player->character) = 5000;  // besides 1000 that the hero has recharged before
  open(PageType::treasureBoxGiven);
  const auto canClaim = [](int place) { return page("TreasureBoxes").find(nth("claim", place))->touchable(); };
  ASSERT_TRUE(canClaim(0) && canClaim(1));
  tap("领取十次");
  pass(1);
  EXPECT_TRUE(canClaim(0)) << "1000 ingots are left";
  EXPECT_FALSE(canClaim(1));
  for (int left : {1, 0}) {
    tap("领取一次");
    pass(1);
    EXPECT_EQ(canClaim(0), left > 0) << left;
  }
}

TEST_F(Pages, AClaimLeavesOneLessOfThatReward) {
  open(PageType::rechargedOnce);
  // The label counts what is left of the reward and drops the number altogether at zero.
  for (const char* left : {"领 取(3)", "领 取(2)", "领 取(1)", "领 取"}) {
    EXPECT_EQ(words(row("RewardList", 0), "claim text"), left);
    tap(*row("RewardList", 0)->find("claim"));
    pass(1);
  }
}

TEST_F(Pages, AStepwiseRewardCountsWhatIsLeft) {
  open(209);
  EXPECT_TRUE(reads("至尊超返"));
  tap("新手超返");
  activities::ActivityDetail detail;
  detail.set_subid(553);
  // A recharge of 350 in steps of 100 earns three claims. One has been taken, so two can be had
  // now, while four of the five allowed remain.
  detail.set_dbindexvalue(350);
  detail.set_canawardbit(0b1);
  detail.add_infos()->set_nawardedtime(1);
  tell(detail);
  EXPECT_EQ(words(row("LimitRebate", 0), "text"), "每累计充值100元宝\n剩余次数：4/5次");
  EXPECT_EQ(words(row("LimitRebate", 0), "claim text"), "领 取(2)");
  EXPECT_EQ(words(row("LimitRebate", 1), "claim text"), "领 取(0)");
}

TEST_F(Pages, TodaysRechargeIsSetAgainstEachGoal) {
  open(7, ActivityMenu::Operate);
  activities::ActivityDetail today;
  today.set_subid(409);
  // 300 exceeds the first goal, so its progress is capped at 60/60, while the third shows the true
  // 300/980. The first goal's claimed bit is set, yet its button has to stay usable.
  today.set_dayyb(300);
  today.set_canawardbit(0b11);
  today.set_awardedbit(0b01);
  tell(today);
  EXPECT_EQ(words(row("DailyRecharge", 0), "text"), "今日充值60元宝  60/60");
  EXPECT_EQ(words(row("DailyRecharge", 2), "text"), "今日充值980元宝  300/980");
  EXPECT_TRUE(row("DailyRecharge", 0)->find("claim")->touchable()) << "it can be had once more";
  EXPECT_FALSE(row("DailyRecharge", 2)->find("claim")->touchable());
}

TEST_F(Pages, TheStrongestPlayersAreNamed) {
  open(9, ActivityMenu::Operate);
  ASSERT_FALSE(RankList->players.empty());
  // A copy, because asking for another ranking may change the shared list while the expected name
  // must stay the same.
  const RankedPlayer second = RankList->players[1];
  constexpr int byPower = 3, byLevel = 4;
  for (const int ranking : {byPower, byLevel}) {  // the player looks at another ranking, and then at the first one again
    sendMsg_22_1(ranking);
    pass(0.2f);
    EXPECT_EQ(words(row("StrongestPlayers", 1), "text"), "2   战力第二\n" + second.name + "  " + std::to_string(second.value));
  }
  // Places 4 to 10 share one row, which therefore names no player.
  EXPECT_EQ(words(row("StrongestPlayers", 3), "text"), "4   第4至10名\n");
}

TEST_F(Pages, WhatAGuildSharesHasSixPlaces) {
  open(176);
  EXPECT_TRUE(row("Activity_Operate2_Share2", 2, "offers")->find("slot6")->visible());
  findScreen("Activity_Operate2")->close();
  open(56, ActivityMenu::Operate);
  EXPECT_FALSE(row("RewardList", 0)->find("slot6")->visible());
}

TEST_F(Pages, TheServersWealthFillsItsBoxesOneByOne) {
  open(153);
  activities::ActivityDetail wealth;
  // Both of the first two boxes can be claimed and the first already has been, so box 0 bears the
  // stamp and box 1 the dot.
  wealth.set_subid(558);
  wealth.set_canawardbit(0b11);
  wealth.set_awardedbit(0b1);
  for (int box = 0; box < 5; ++box) wealth.add_infos()->set_oavalue(125'000);
  tell(wealth);
  EXPECT_TRUE(reads("活动期间未充值，不可领取本服财富"));
  EXPECT_TRUE(reads("125000元宝"));
  Node& page = *findScreen("AllWealth")->root();
  EXPECT_TRUE(page.find("place0")->find("stamp")->visible());
  EXPECT_TRUE(page.find("place1")->find("dot")->visible());
  // This box needs 200000 and only 125000 have been reached, so the tap shows its contents. A tap
  // outside the window closes it.
  page.find("box2")->tap();
  EXPECT_TRUE(reads("当前服充值达到200000元宝即可领取以下奖励") && reads("领取奖励"));
  tapAt(Vec2{10, 10});
  EXPECT_FALSE(isOpen("Common_GetRewardTips")) << "beside it";
}

TEST_F(Pages, AnEventOnAMapThatIsTooHardSaysSoAtOnce) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  constexpr std::tuple<int, ActivityMenu, int, const char*> events[] = {
      {PageType::nianMonster, ActivityMenu::NewYear, 40, "进入断魂崖地图等级不足"},  // limited by the column "等级限制"
      {PageType::callBoss, ActivityMenu::NewYear, 80, "进入黑风山地图等级不足"}};    // limited by the column "进入等级"
  for (const auto& [type, menu, level, refusal] : events) {
    open(type, menu);
    // One level below the limit the tap has to be refused without a road being laid. At exactly
    // the limit it has to lead there, so the limit itself is allowed.
    hero->dwLevel = level - 1;
    tap(Tag("go"));
    EXPECT_TRUE(reads(refusal));
    EXPECT_FALSE(roadAhead());
    hero->dwLevel = level;
    pass(0.5f);
    tap(Tag("go"));
    EXPECT_TRUE(roadAhead()) << refusal;
    // Ends the walk, so that the next event's check for no road isn't met by this one.
    halt();
  }
}

TEST_F(Pages, AShopsNewGoodsCallAgainOnTheNextDay) {
  constexpr int shop = 303, besideIt = 302, listed = 404, besideTheList = 403;
  activities::RunningActivities running;
  for (const int mainId : {shop, listed}) {
    activities::ActivityRow& row = *running.add_rows();
    row.set_subid(mainId);
    row.set_isopen(true);
    row.set_hasdot(true);
  }
  // Tells that the activity has a dot, looks at the page seen, tells the same again and returns
  // whether the dot is still there. The server's flag never changes, so a missing dot comes from
  // what the client remembers.
  const auto calls = [&](int mainId, int seen) {
    tell(running);
    EXPECT_TRUE(ActivityInfo->hasDot(mainId));
    send_msg_28_59(menuOf(seen), seen);
    tell(running);
    return ActivityInfo->hasDot(mainId);
  };
  EXPECT_FALSE(calls(shop, besideIt)) << "he has looked into the hub";
  // For this activity a look at its neighbour isn't enough; only opening the activity itself
  // quiets it.
  EXPECT_TRUE(calls(listed, besideTheList));
  EXPECT_FALSE(calls(listed, listed));
  // Moves the clock on by one day, after which the earlier look must no longer count.
  useTestClock(1'800'000'000 + 24 * 60 * 60);
  pass(6);
  activities::ActivityDetail unasked;
  unasked.set_subid(besideIt);
  tell(unasked);
  // The check inside calls() matters most here: the dot has to be back on the new day, even though
  // details of the neighbour arrived without the player looking. Opening the shop then quiets it
  // again.
  EXPECT_FALSE(calls(shop, shop));
}

}  // namespace
