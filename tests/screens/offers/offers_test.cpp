/*
 * Plays the pages that sell, give or count something: recharges, cards, funds, passes, packs, the
 * treasure bowl and contests. The practice server answers requests by itself until a test puts in
 * a handler with player->on or sends a message with answer, to reach a state that play wouldn't
 * give. Recharges go through doPaySDK or the event paymentWanted, and the checks then look at
 * icons, dots, captions and the shared state behind the pages. Many rules hang on time, so tests
 * move the server's clock or its opening day to just before or after a limit. The order of
 * registering a handler and asking matters, because a request is answered by the handler that is
 * there when it arrives.
 */
#include <set>

#include "base/hud_icons.h"
#include "base/server_clock.h"
#include "client.h"
#include "engine/http.h"
#include "engine/list.h"
#include "player.h"
#include "practice/accounts.h"
#include "practice/belongings.h"
#include "proto/activities.pb.h"
#include "proto/codes.pb.h"
#include "proto/equipment.pb.h"
#include "proto/ranking.pb.h"
#include "screens/hud.h"
#include "screens/kit/lone_activity.h"
#include "screens/offers.h"
#include "screens/shop.h"
#include "state/battle_pass.h"
#include "state/insurance.h"
#include "state/resources.h"
#include "state/session.h"
#include "state/shop.h"
#include "state/treasure_bowl.h"
#include "state/welfare.h"
#include "world/roles.h"

namespace {

using enum welfareType;
using testing::ElementsAre;
using testing::IsEmpty;

class Offers : public Client {
 protected:
  Offers() { enterPracticeWorld(); }

  void open(NodeRef screen) {
    PushUI(screen);
    pass(0.2f);
  }
  // Asks for the activities of a menu. Its page opens when the answer comes, for which 0.3 seconds
  // are enough in the practice world.
  void ask(ActivityMenu menu) {
    send_msg_28_17(menu);
    pass(0.3f);
  }
  // Sends a message that the client hasn't necessarily asked for, and lets the client take it in.
  template <class Reply>
  void answer(const Reply& reply) {
    player->reply(reply);
    pass(0.1f);
  }
  // Calls the node's own tap, without touching a point of the screen, then waits. The screen must
  // be open. Tests that need two taps without a pause call tap themselves.
  void press(const char* screen, Tag tag) {
    findScreen(screen)->root()->find(tag)->tap();
    pass(0.2f);
  }
  static NodeRef part(const char* screen, Tag tag) { return findScreen(screen)->root()->find(tag); }
  static NodeRef row(const char* screen, int index) { return findScreen(screen)->root()->find<List>(Tag("offers"))->at(index); }
  static std::string words(NodeRef where, Tag tag) { return where->find<Label>(tag)->text(); }
  static bool isThere(int icon) { return g_GetMainUI3_TagNode(icon)->visible(); }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
};

constexpr int firstIcon = HudIcon::firstRecharge, firstDot = 1619, dailyIcon = HudIcon::dailyRecharge;

TEST_F(Offers, TheDailyGiftTakesThePlaceOfTheFirstOne) {
  EXPECT_TRUE(isThere(firstIcon));
  EXPECT_FALSE(isThere(dailyIcon));
  EXPECT_TRUE(g_GetMainUI3_TagNode(firstDot)->visible()) << "the visitor has recharged already";
  // An empty message puts the gift back to its default state, in which the page offers a recharge
  // and nothing to claim.
  answer(activities::FirstRecharge());
  open(UI_FirstRechargeGift());
  constexpr Tag recharge = "recharge", claiming = "claim";
  EXPECT_FALSE(part("FirstRechargeGift", claiming)->visible());
  press("FirstRechargeGift", recharge);
  EXPECT_TRUE(isOpen("payMain"));
  EXPECT_FALSE(isOpen("FirstRechargeGift"));

  doPaySDK(1);
  pass(0.2f);
  // After the payment the same page offers the gift. Once that is claimed, the icon of the daily
  // recharge appears in place of this one.
  EXPECT_TRUE(g_GetMainUI3_TagNode(firstDot)->visible());
  open(UI_FirstRechargeGift());
  press("FirstRechargeGift", claiming);
  EXPECT_FALSE(isOpen("FirstRechargeGift"));
  EXPECT_FALSE(isThere(firstIcon));
  EXPECT_TRUE(isThere(dailyIcon));
}

TEST_F(Offers, TheAdvancedPassBringsItsGiftsAtOnce) {
  constexpr int chest = 703004, ingots = 701002, passKind = 6;
  const std::int64_t chests = heldOf(chest), held = heldOf(ingots);
  const int badges = hero().maxBadge;
  // The second argument tells the kind of purchase. The chests and ingots must arrive without a
  // claim, and maxBadge must stay as it is, unlike after an ordinary recharge.
  doPaySDK(5, passKind);
  pass(0.3f);
  EXPECT_TRUE(DragonWarfareInfo->has(PassTrack::king));
  EXPECT_EQ(heldOf(chest), chests + 2);
  EXPECT_EQ(heldOf(ingots), held + 888);
  EXPECT_EQ(hero().maxBadge, badges) << "its price doesn't count for activities";
}

TEST_F(Offers, ADoubleTapOnARechargePaysOnce) {
  open(UI_payMain());
  const int badges = hero().nowBadge;
  doubleTap(Tag("buy"));
  pass(1);
  // The tier brings 60 once. If both taps had paid, it would be 120.
  EXPECT_EQ(hero().nowBadge, badges + 60);
}

TEST_F(Offers, DailyTiersAreClaimedOneByOne) {
  constexpr Tag action = "act", needed = "needed";
  doPaySDK(3);  // 980 ingots reach three of the four tiers
  send_msg_28_7();
  pass(0.2f);
  open(UI_DailyRechrage_2());
  EXPECT_TRUE(reads("今日已充值980元宝"));
  // Each claim moves the page on to the next tier, so the same button is pressed three times and
  // ends at 3280, which 980 ingots don't reach.
  for (const char* tier : {"60", "300", "980"}) {
    EXPECT_EQ(text(needed), tier);
    press("DailyRechrage_2", action);
  }
  EXPECT_EQ(text(needed), "3280");
  const auto choose = [](int tier) {
    findScreen("DailyRechrage_2")->root()->find<List>("tiers")->at(tier)->find("choose")->tap();
  };
  // The first tier is claimed already, yet the player may look at it. The news that follows
  // redraws the page and must not move him to the tier that is still open.
  choose(0);
  welfareChanged();
  EXPECT_EQ(text(needed), "60") << "news of other gifts leaves him at the tier he looks at";
  choose(3);
  press("DailyRechrage_2", action);
  EXPECT_TRUE(isOpen("payMain"));
  // This payment reaches the last tier. Claiming it leaves nothing for today, which closes the
  // page and hides its icon.
  doPaySDK(6);
  pass(0.2f);
  open(UI_DailyRechrage_2());
  press("DailyRechrage_2", action);
  EXPECT_FALSE(isOpen("DailyRechrage_2")) << "nothing is left today";
  EXPECT_FALSE(isThere(dailyIcon));
}

TEST_F(Offers, WhoClaimsHisLastTierWithADoubleTapStaysThere) {
  doPaySDK(1);
  pass(0.2f);
  send_msg_28_7();
  pass(0.2f);
  open(UI_DailyRechrage_2());
  // One payment of the smallest size reaches just the first tier. After the first tap the same
  // button leads to the recharge page, so the second one must be swallowed, while the later single
  // tap must work.
  doubleTap("act");
  pass(0.3f);
  EXPECT_FALSE(isOpen("payMain"));
  EXPECT_TRUE(isOpen("DailyRechrage_2"));
  tap(Tag("act"));
  EXPECT_TRUE(isOpen("payMain"));
}

// The masks begin with the first tier of the day, whatever its index in the table is. Growth funds have no other rewards in the
// first week.
TEST_F(Offers, TiersOfAnotherTableAreFoundInTheMasks) {
  writeTable("reward",
             "编号,类型,奖励索引|index,时间|Timestamp,需求元宝,物品奖励|Reward,七天物品奖励战\n"
             "1,2,40,1,60,701001-1,701001-7\n2,2,42,1,300,701001-2,701001-8\n3,2,41,1,980,701001-3,701001-9\n"
             "9,5,0,0,0,701001-5,701001-6\n");
  addUpdates(folder);
  // The server is a minute old, so its first week is running and the column for seven days counts.
  server.opened = server.time() - 60;
  activities::FirstRecharge first;
  first.set_state(static_cast<int>(FirstGift::had));
  answer(first);
  activities::Welfare told;
  activities::Welfare::Record& record = *told.add_records();
  record.set_kind(static_cast<int>(dailyRecharge));
  // Index 40 is the lowest and owns bit 0. So 0b010 in dwvalue1 means index 41, the tier of 980
  // ingots that can be claimed, and 0b001 in dwvalue2 marks index 40 as claimed. The order of the
  // rows, 40, 42, 41, plays no part.
  record.set_dwvalue1(0b010);
  record.set_dwvalue2(0b001);
  answer(told);
  open(UI_DailyRechrage_2());
  EXPECT_EQ(text("needed"), "980");
  EXPECT_EQ(rewardsForHero(mydb_reward_tbl[1]), "701001-7");
  // Row 9 has another kind, so it keeps its ordinary reward although the first week is running.
  EXPECT_EQ(rewardsForHero(mydb_reward_tbl[9]), "701001-5");
  // All three bits are set now: nothing is left to claim or to reach, and the page closes.
  record.set_dwvalue2(0b111);
  answer(told);
  EXPECT_FALSE(isOpen("DailyRechrage_2"));
}

TEST_F(Offers, InTheFirstWeekTiersChangeAtTheHourAtWhichTheServerOpened) {
  writeTable("reward", "编号,类型,奖励索引|index,时间|Timestamp,需求元宝\n1,2,0,1,60\n2,2,1,2,300\n");
  addUpdates(folder);
  constexpr int day = 24 * 60 * 60;
  // The server has been open for a day less two seconds. The wait of four seconds below crosses
  // into its second day, and the open page must change from the row of day 1 to that of day 2 by
  // itself.
  server.opened = server.time() - day + 2;
  open(UI_DailyRechrage_2());
  EXPECT_EQ(text("needed"), "60");
  pass(4);
  EXPECT_EQ(text("needed"), "300");
}

// The clock shows 08:00 UTC on Friday, 2027-01-15, which is 16:00 in the operator's time zone.
TEST_F(Offers, RewardsOfTheDayFollowTheOperatorsCalendar) {
  struct Case {
    int serverDay, hoursLater, day;
  };
  // In the first week the day is that of the server, so days 1 and 7 stay as they are. From day 8
  // on it is the weekday, with Friday as 5. Seven hours later it is 23:00 and still Friday, nine
  // hours later 01:00 on Saturday, which gives 6. Sunday is 7, and Monday is 1 again.
  for (const Case& one : {Case{1, 0, 1}, {7, 0, 7}, {8, 0, 5}, {30, 7, 5}, {30, 9, 6}, {30, 2 * 24, 7}, {30, 3 * 24, 1}}) {
    SCOPED_TRACE(std::to_string(one.serverDay) + " " + std::to_string(one.hoursLater));
    useTestClock(1'800'000'000 + one.hoursLater * 3600);
    server.set(1'800'000'000 + one.hoursLater * 3600);
    // The server's age is set to one second less than serverDay whole days, the very end of that
    // day. For day 1 that is 86399 seconds.
    server.opened = server.time() - one.serverDay * 86400 + 1;
    EXPECT_EQ(todaysRecharges()[0]["时间|Timestamp"], one.day);
  }
}

TEST_F(Offers, ACardPaysOnceADayAndCanBeBoughtAgain) {
  constexpr Tag button = "act0", caption = "act0 words";
  open(UI_welfareManager(monthCard));
  EXPECT_EQ(text(caption), "￥45");
  press("Activity_WelfareCard", button);
  EXPECT_EQ(text(caption), "免费领取");
  EXPECT_TRUE(reads("30天"));
  press("Activity_WelfareCard", button);
  EXPECT_EQ(text(caption), "已领取");
  server.set(server.time() + 86400);
  // Nothing is pressed or sent here: the open page has to notice the new day within about a
  // second.
  pass(1.2f);
  EXPECT_EQ(text(caption), "免费领取");
  EXPECT_TRUE(reads("29天"));
  press("Activity_WelfareCard", button);
  EXPECT_EQ(text(caption), "已领取");
  // Today's reward has been claimed, but a card that has run out must show its price and not that
  // it was claimed. Otherwise nobody could buy it again before tomorrow.
  hero().monthcardleftdays = 0;  // the month card ends on the same day
  heroChanged();
  EXPECT_EQ(text(caption), "￥45");
  press("Activity_WelfareCard", button);
  EXPECT_GT(hero().monthcardleftdays, 0);
}

TEST_F(Offers, TheGrowthFundAsksForVipAndPaysByLevel) {
  constexpr Tag buying = "buy";
  open(UI_welfareManager(levelFund));
  EXPECT_FALSE(row("Activity_GrowingFund", 0)->find("claim")->touchable());
  // Level 2 is one below the level that the fund asks for, so the purchase must end with a
  // message.
  hero().VIPLevel = 2;
  press("Activity_GrowingFund", buying);
  EXPECT_TRUE(reads("必须vip等级达到3以上才能购买"));
  hero().VIPLevel = 3;
  press("Activity_GrowingFund", buying);
  tap("确定");
  pass(0.2f);
  EXPECT_FALSE(part("Activity_GrowingFund", buying)->visible());
  EXPECT_EQ(WelfareInfo->waiting(levelFund), 5);  // rewards up to level 80; the hero has level 85
  row("Activity_GrowingFund", 0)->find("claim")->tap();
  pass(0.2f);
  // One of the five waiting rewards has been claimed, and its button is gone.
  EXPECT_EQ(WelfareInfo->waiting(levelFund), 4);
  EXPECT_FALSE(row("Activity_GrowingFund", 0)->find("claim")->visible());
}

TEST_F(Offers, RechargesOfTheBetaComeBackOnce) {
  constexpr int icon = HudIcon::rebate, ingots = 701002;
  EXPECT_TRUE(isThere(icon));
  const std::int64_t held = heldOf(ingots);
  // The VIP level and the sum of all recharges start from nothing, so the level below comes from
  // the rebate alone.
  player->character.vip = 0;
  player->character.grown["recharged in all"].clear();
  open(UI_FeedBack());
  // The second press must bring no more ingots, just the message that they have been claimed.
  for (int time = 0; time < 2; ++time) press("FeedBack", "claim");
  EXPECT_EQ(hero().VIPLevel, 3) << "the level that 1280 ingots take";
  EXPECT_EQ(heldOf(ingots), held + 1920) << "half as much again as the 1280 of the table";
  EXPECT_TRUE(isOpen("FeedBack"));
  EXPECT_TRUE(reads("已经领取过")) << "the letter still offers it";
  EXPECT_FALSE(isThere(icon));

  PracticeCharacter& elsewhere = practiceAccounts()["visitor"].characters[99];
  // The record of the claim moves to another hero of the same account, and this hero's own record
  // is exchanged for that one's. The claim must still be refused, so it has to be looked up across
  // the account.
  std::swap(elsewhere.grown["welfare"], player->character.grown["welfare"]);
  press("FeedBack", "claim");
  EXPECT_EQ(heldOf(ingots), held + 1920) << "his hero on another server has had it";

  // Account names are compared exactly: a capital letter or a blank at the end makes another
  // account, which has no rebate.
  for (const auto& [account, rebate] : {std::pair("侠客", 499), {"Visitor", 0}, {"visitor ", 0}}) {
    signIn({account, "", ""});
    EXPECT_EQ(betaRebate(), rebate) << account;
  }
  // A sum that the server names counts without any row in the table.
  activities::BetaRebate own;
  own.set_ingots(4500);
  answer(own);
  EXPECT_EQ(betaRebate(), 4500) << "the table has no row for him";
}

// This is true however long the activity runs. The page lasts a week, and two weeks on servers that opened later.
TEST_F(Offers, CumulativeRechargesEndWithTheirWeek) {
  constexpr std::int64_t firstWithTwoWeeks = 1'531'238'401;
  for (const auto& [opened, left] : {std::pair(firstWithTwoWeeks - 1, "5天"), {firstWithTwoWeeks, "12天"}}) {
    server.opened = opened;
    activities::ActivityDetail detail;
    ask(ActivityMenu::HeapCharge);
    for (const auto& [mainId, running] : ActivityInfo->running)
      if (menuOf(mainId) == ActivityMenu::HeapCharge) detail.set_subid(mainId);
    // Two days less a minute have gone by. Of seven days, five and a minute are left, and of
    // fourteen, twelve and a minute. The minute keeps the display from falling to the next lower
    // day while the test runs.
    detail.set_begintime(server.time() - 2 * 86400 + 60);
    // These thirty days must not show up in the countdown.
    detail.set_duretime(30);
    answer(detail);
    EXPECT_TRUE(reads(std::string("活动倒计时：") + left));
    findScreen("Activity_HeapRecharge_2")->close();
  }
}

TEST_F(Offers, TheFortunePackageIsBoughtOnceAndPaysWeekByWeek) {
  open(UI_welfareManager(fortunePackage));
  press("Activity_CaiYun", "buy");
  EXPECT_FALSE(part("Activity_CaiYun", "buy")->touchable());
  // The first week's share can be claimed right after the purchase.
  EXPECT_EQ(WelfareInfo->waiting(fortunePackage), 1);
  activities::Fortune fortune;
  // The second share comes after exactly 7 * 86400 seconds. The earlier case stays two seconds
  // away from that, more than the 0.1 seconds that answer lets pass.
  for (const auto& [later, weeks] : {std::pair(7 * 86400 - 2, 1), {7 * 86400, 2}}) {
    fortune.set_starttick(server.time() - later);
    answer(fortune);
    EXPECT_EQ(WelfareInfo->waiting(fortunePackage), weeks) << later;
  }
}

TEST_F(Offers, OnlyCodesOfTheRightLengthAreSent) {
  std::vector<std::string> sent;
  // The handler notes what is really sent, together with the type that the client has chosen, and
  // answers without any items, which the page reads as an invalid code.
  player->on<codes::stCheckActiveCodeRequest>([&](const codes::stCheckActiveCodeRequest& request) {
    sent.push_back(request.m_uccode() + " " + std::to_string(request.m_uccodetype()));
    player->reply(equipment::Items());
  });
  open(UI_welfareManager(giftCode));
  for (const char* code : {"", "ABC123", "ABC1234", "ABCD1234", "好运"}) {
    part("GiftExchange", "code")->find<Edit>(Tag("code"))->write(code);
    press("GiftExchange", "redeem");
  }
  // Six characters make type 1 and eight make type 2. The empty code and the one with seven never
  // leave the client. 好运 is two characters but six bytes in UTF-8, and it goes out as type 1.
  EXPECT_THAT(sent, ElementsAre("ABC123 1", "ABCD1234 2", "好运 1"));
  EXPECT_TRUE(reads("兑换码无效"));
}

TEST_F(Offers, AllRewardsOfThePassAreClaimedOneAfterTheOther) {
  std::vector<std::pair<int, int>> claims;
  // This variable hides the fixture's function of the same name, so waiting is written as
  // this->pass here and in the tests below.
  activities::BattlePass pass;
  pass.set_curlevel(3);
  pass.set_kingorderflag(1);
  pass.add_elite(1);
  // The server adds the claimed reward to what has been told before and sends it all back. That
  // answer is what sets off the next claim, so a single press leads to the whole row of them.
  player->on<activities::BattlePassClaim>([&](const activities::BattlePassClaim& claim) {
    claims.emplace_back(claim.level(), claim.track());
    claim.track() ? pass.add_king(claim.level()) : pass.add_elite(claim.level());
    player->reply(pass);
  });
  ask(ActivityMenu::DragonWarfare);
  answer(pass);
  constexpr Tag claimAll = "claim all";
  press("DragonWarfare_Main", claimAll);
  this->pass(2);
  // The third level has no ordinary reward.
  EXPECT_THAT(claims, ElementsAre(std::pair(1, 1), std::pair(2, 0), std::pair(2, 1), std::pair(3, 1)));
  // Coming to the end of the row is no error. The message is for a press that finds nothing from
  // the start.
  EXPECT_FALSE(reads("没有可以领取的奖励"));
  EXPECT_TRUE(part("DragonWarfare_Main", claimAll)->touchable());
  press("DragonWarfare_Main", claimAll);
  EXPECT_TRUE(reads("没有可以领取的奖励"));
}

TEST_F(Offers, TheClaimsGoOnWhenOtherNewsComesBeforeAnAnswer) {
  activities::BattlePass pass;
  pass.set_curlevel(3);
  // Each claim gets two answers: the first changes just the points, the second contains the
  // reward. The first one must neither stop the row of claims nor make the client claim the same
  // reward again.
  player->on<activities::BattlePassClaim>([&](const activities::BattlePassClaim& claim) {
    pass.set_curpoint(pass.curpoint() + 10);
    player->reply(pass);
    pass.add_elite(claim.level());
    player->reply(pass);
  });
  ask(ActivityMenu::DragonWarfare);
  answer(pass);
  press("DragonWarfare_Main", "claim all");
  this->pass(2);
  // Zero means that no level waits any more.
  EXPECT_EQ(DragonWarfareInfo->firstWaiting(), 0);
  EXPECT_TRUE(part("DragonWarfare_Main", "claim all")->touchable());
}

TEST_F(Offers, ARewardThatIsKeptBackIsClaimedOnce) {
  int claims = 0;
  activities::BattlePass pass;
  pass.set_curlevel(3);
  // The answer never contains the reward, so it seems to wait forever. The client must not claim
  // it over and over: one press sends one claim, and the button comes back for another try.
  player->on<activities::BattlePassClaim>([&](const activities::BattlePassClaim&) {
    ++claims;
    player->reply(pass);
  });
  ask(ActivityMenu::DragonWarfare);
  answer(pass);
  for (const int expected : {1, 2}) {
    press("DragonWarfare_Main", "claim all");
    this->pass(2);
    EXPECT_EQ(claims, expected);
    EXPECT_TRUE(part("DragonWarfare_Main", "claim all")->touchable());
  }
}

TEST_F(Offers, TheLevelThatWaitsStandsFirst) {
  activities::BattlePass pass;
  pass.set_curlevel(12);
  ask(ActivityMenu::DragonWarfare);
  // The first number tells how many levels are claimed, the second which row, counted from 0, must
  // stand at the left edge. After four levels it is row 4, the fifth level. After eight it is row
  // 9, because the ninth level is passed over.
  for (const auto& [claimed, first] : {std::pair(0, 0), {4, 4}, {8, 9}, {12, 12}}) {  // the ninth level has no reward
    // Levels of earlier rounds are added again, so the message holds duplicates, which must make
    // no difference.
    for (int level = 1; level <= claimed; ++level) pass.add_elite(level);
    answer(pass);
    this->pass(0.5f);
    const Ref<List> levels = findScreen("DragonWarfare_Main")->root()->find<List>(Tag("levels"));
    ASSERT_TRUE(levels->at(first)) << claimed;
    // Both left edges are compared on the screen, with one unit of tolerance for the end of the
    // scrolling.
    EXPECT_NEAR(levels->at(first)->screenPoint({0, 0}).x, levels->screenPoint({0, 0}).x, 1) << claimed;
  }
}

TEST_F(Offers, AClaimGoesOutThoughThePageIsClosed) {
  int claims = 0;
  player->on<activities::BattlePassClaim>([&](const activities::BattlePassClaim&) { ++claims; });
  ask(ActivityMenu::DragonWarfare);
  // The tap is made without press, whose wait would let the claim go out while the page is still
  // open.
  part("DragonWarfare_Main", "claim all")->tap();
  findScreen("DragonWarfare_Main")->close();
  pass(1);
  EXPECT_EQ(claims, 1);
}

TEST_F(Offers, AnUnansweredClaimGivesTheButtonBack) {
  std::function<void()> held;
  // As long as held isn't called, the claim stays without an answer. The button is locked
  // meanwhile and must come back after less than six seconds.
  player->on<activities::BattlePassClaim>([&](const activities::BattlePassClaim&) { held = player->later([] {}); });
  ask(ActivityMenu::DragonWarfare);
  press("DragonWarfare_Main", "claim all");
  EXPECT_FALSE(part("DragonWarfare_Main", "claim all")->touchable());
  pass(6);
  EXPECT_TRUE(part("DragonWarfare_Main", "claim all")->touchable());
}

TEST_F(Offers, AnIconThatNobodyAnswersSaysSo) {
  std::function<void()> held;
  player->on<activities::ActivityListRequest>([&](const auto&) { held = player->later([] {}); });
  ask(ActivityMenu::GiftPack);
  pass(5.5f);
  EXPECT_TRUE(reads("服务器没有回应"));
  // The answer comes after the client has already told that there is none, and it still opens the
  // page.
  held();
  pass(0.1f);
  EXPECT_TRUE(isOpen("Activity_Charge_ValuePack")) << "he has still waited for it";
}

TEST_F(Offers, APageSaysThatItWaitsAndAsksAgain) {
  int asked = 0;
  std::function<void()> held;
  for (const ActivityMenu menu : {ActivityMenu::PresellShop, ActivityMenu::HeapCharge, ActivityMenu::GiftPack}) {
    // The handler counts the requests and holds back the answers. It is the same for all three
    // pages, which must therefore wait, give up and ask again in the same way.
    player->on<activities::ActivityDetailRequest>([&](const auto&) { ++asked, held = player->later([] {}); });
    ask(menu);
    pass(0.5f);
    EXPECT_TRUE(reads("正在加载"));
    // Half a second after asking, the page says that it loads. Five seconds later it must have
    // given up.
    pass(5);
    EXPECT_TRUE(reads("服务器没有回应"));
    const int before = asked;
    tap(Tag("again"));
    pass(0.1f);
    // One tap means one more request.
    EXPECT_EQ(asked, before + 1);
    activities::ActivityDetail detail;
    detail.set_subid(runningActivity(0, menu));
    answer(detail);
    EXPECT_FALSE(reads("正在加载") || reads("服务器没有回应"));
    // Everything on the layer of the pages is closed, or the next round could read the words of
    // this one.
    for (SlotBase* screen : screens())
      if (screen->root() && screen->root()->isBelow(G_UILayer())) screen->close();
  }
}

TEST_F(Offers, EarlierDaysStayOnSale) {
  ASSERT_TRUE(g_OpenActivityPanel(ActivityMenu::Open, 4));
  pass(0.3f);
  EXPECT_EQ(words(row("Activity_7DayPurchase", 0), "name"), "附魔晶石");
  EXPECT_EQ(words(row("Activity_7DayPurchase", 1), "text"), "SVIP1以上可以购买");
  press("Activity_7DayPurchase", "day1");
  EXPECT_EQ(words(row("Activity_7DayPurchase", 0), "name"), "精炼石");
  press("Activity_7DayPurchase", "day4");
  EXPECT_TRUE(reads("活动尚未开启"));
  EXPECT_TRUE(reads("活动倒计时：4天7时59分"));

  activities::ActivityDetail nothing;
  nothing.set_subid(102);
  // Level 8 is one short of SVIP1, which the second offer asks for. With level 9 the obstacle is
  // the purse: 300 ingots pay for the first offer but not for the second.
  hero().VIPLevel = 8;
  hero().dwZhuGold = 300;
  answer(nothing);
  EXPECT_EQ(words(row("Activity_7DayPurchase", 0), "claim text"), "购买");
  EXPECT_EQ(words(row("Activity_7DayPurchase", 1), "claim text"), "VIP等级不足");
  hero().VIPLevel = 9;
  heroChanged();
  EXPECT_EQ(words(row("Activity_7DayPurchase", 1), "claim text"), "元宝不足");
}

// The hub asks again when the player has gained something, and the answer comes later.
TEST_F(Offers, TheDayThatHeTurnsToStays) {
  ASSERT_TRUE(g_OpenActivityPanel(ActivityMenu::Open, 4));
  pass(0.3f);
  std::vector<int> asked;
  // The handler only notes the ids and gives no answer, so both requests are open at the same
  // time.
  player->on<activities::ActivityDetailRequest>([&](const auto& request) { asked.push_back(request.mainid()); });
  press("Activity_7DayPurchase", "day1");
  // A change of the purse makes the page ask again. That request must be for the day just chosen,
  // and not for the one that is still on display.
  ++hero().dwGold;
  pass(1);
  ASSERT_THAT(asked, ElementsAre(101, 101)) << "what he gains is a reason to ask again, for what he wants to see";
  // Both late answers arrive one after the other, and neither may turn the page back.
  for (const int mainId : asked) {
    activities::ActivityDetail day;
    day.set_subid(mainId);
    answer(day);
  }
  EXPECT_EQ(words(row("Activity_7DayPurchase", 0), "name"), "精炼石");
}

TEST_F(Offers, TheNextTierOfTheCumulativeRechargeComesFirst) {
  ask(ActivityMenu::HeapCharge);
  constexpr Tag claiming = "claim";
  EXPECT_TRUE(reads("还需要充值0元宝"));
  // Two tiers are within reach of what the player has recharged and are claimed one after the
  // other. The page then moves on to the third.
  for (int tier = 0; tier < 2; ++tier) press("Activity_HeapRecharge_2", claiming);
  EXPECT_TRUE(reads("还需要充值2280元宝"));  // 3280, without the 1000 that the player has already recharged
  EXPECT_FALSE(part("Activity_HeapRecharge_2", claiming)->touchable());
  findScreen("Activity_HeapRecharge_2")->root()->find<List>("tiers")->at(1)->find("choose")->tap();
  // The next tier asks for 6480, and 6480 - 1000 leaves 5480. The payment of 980 below brings that
  // down to 4500.
  EXPECT_TRUE(reads("还需要充值5480元宝"));
  doPaySDK(3);  // 980 ingots, which are paid while the page is open
  pass(1.5f);
  EXPECT_TRUE(reads("还需要充值4500元宝"));

  const Ref<List> tiers = findScreen("Activity_HeapRecharge_2")->root()->find<List>("tiers");
  // Claimed tiers stand at the end of the list. The page asks the server again after a payment,
  // and seven seconds give that news time to arrive without moving him away.
  tiers->at(tiers->count() - 1)->find("choose")->tap();  // a tier that he has already claimed
  EXPECT_TRUE(reads("还需要充值0元宝"));
  doPaySDK(1);
  pass(7);
  EXPECT_TRUE(reads("还需要充值0元宝")) << "he goes on looking at it";
}

TEST_F(Offers, PagesThatCountRechargesFollowAPaymentThatComesLate) {
  for (const auto& [menu, page] : {std::pair(ActivityMenu::ChargeRank, "Activity_ChargeRank"),
                                   {ActivityMenu::Charge, "Activity_Share_2"},
                                   {ActivityMenu::SkyMoney, "ActivitySkyMoney"},
                                   {ActivityMenu::AcrossServerCharge, "AcrossServerCharge"},
                                   {ActivityMenu::AnniversaryRank, "Anniversary"}}) {
    int told = 0;
    // The listener lives as long as this variable, so each page is counted by its own. It adds 1
    // only for details of the menu under test.
    const Listening answers = activityDetailTold.listen([&](int mainId) { told += menuOf(mainId) == menu; });
    ask(menu);
    if (menu == ActivityMenu::Charge) open(findScreen(page)->openSample());
    ASSERT_TRUE(isOpen(page)) << page;
    pass(2.5f);
    // The exchange reads the count and sets it back to zero for the next stretch. Each page must
    // get its details after opening, then keep quiet for 2.5 seconds, and get them again within
    // 1.5 seconds after a payment.
    EXPECT_GT(std::exchange(told, 0), 0) << page;
    pass(2.5f);
    EXPECT_EQ(told, 0) << page << " asks without a reason";
    doPaySDK(1);
    pass(1.5f);
    EXPECT_GT(told, 0) << page;
    findScreen(page)->close();
  }
}

TEST_F(Offers, WhatHePaysAndSpendsCountsWhereThePagesSaySo) {
  using namespace PageType;
  // Asks the server for the activity's details anew and returns the progress that it tells, so the
  // comparison below isn't made with an old value.
  const auto reached = [](int pageType) {
    const int mainId = runningActivity(pageType);
    send_msg_28_59(menuOf(mainId), mainId);
    pass(0.1f);
    return ActivityInfo->detail(mainId)->dbindexvalue;
  };
  // The tuples tell what the same three transactions add to each activity. The 30 yuan count as
  // 300 for the first two, and the 50 spent ingots count for the third alone.
  for (const auto& [pageType, paid, used] : {std::tuple(limitRebate, 300, 0), {dailyWealth, 300, 0}, {spentDaily, 0, 50}}) {
    const std::int64_t before = reached(pageType), quota = InsuredInfo->tradelimit;
    paymentWanted({.payId = 2, .yuan = 30});
    paymentWanted({.payId = 10, .yuan = 28, .kind = 21});  // a pack of the day doesn't count for other activities
    charge(*player, {{GRT_YB, 50}});
    EXPECT_EQ(reached(pageType), before + paid + used) << pageType;
    // The quota grows by both payments, 300 and 280, though the pack of 28 yuan is left out of the
    // activities.
    EXPECT_EQ(InsuredInfo->tradelimit, quota + 580);
  }
}

TEST_F(Offers, ThePackThatIsLeftIsOfferedNext) {
  ask(ActivityMenu::GiftPack);
  constexpr Tag buying = "buy";
  press("Activity_Charge_ValuePack", buying);
  EXPECT_TRUE(reads("确定花费188元宝"));
  tap("确定");
  pass(0.2f);
  EXPECT_TRUE(reads("精锐礼包"));
  // After the first purchase the page shows the next pack, for which 587 ingots are too few. The
  // message then leads to the recharge page, which takes the place of this one.
  hero().dwZhuGold = 587;
  press("Activity_Charge_ValuePack", buying);
  EXPECT_TRUE(reads("很抱歉，您的元宝不足！"));
  tap("点击充值");
  EXPECT_TRUE(isOpen("payMain"));
  EXPECT_FALSE(isOpen("Activity_Charge_ValuePack"));
}

TEST_F(Offers, NewsLeavesThePlayerAtThePackThatHeLooksAt) {
  ask(ActivityMenu::GiftPack);
  part("Activity_Charge_ValuePack", "packs")->find<List>(Tag("packs"))->at(1)->find("choose")->tap();
  ASSERT_TRUE(reads("精锐礼包"));
  const int mainId = ActivityInfo->openIn(ActivityMenu::GiftPack)[0];
  // The same details are asked for again, as any news would cause. The page has to keep the second
  // pack and not go back to the first.
  send_msg_28_59(ActivityMenu::GiftPack, mainId);
  pass(0.3f);
  EXPECT_TRUE(reads("精锐礼包"));
}

// An operator may have more packs and tiers than fit on the page.
TEST_F(Offers, WhatIsOfferedNextIsInSight) {
  std::string entries = "编号,主条目|mainId,子条目|subId,关键字1|key1,次数限制|limitNum,奖励物品|awardItem\n";
  // Each of the two activities gets twelve entries, each of which can be taken once. The id is 100
  // * mainId + entry, as in 190101, so no two rows share one.
  for (const int mainId : {1901, 2401})
    for (int entry = 1; entry <= 12; ++entry)
      entries +=
          std::to_string(100 * mainId + entry) + "," + std::to_string(mainId) + "," + std::to_string(entry) + ",10,1,701001:1\n";
  writeTable("huodongzi", entries);
  addUpdates(folder);
  const struct {
    ActivityMenu menu;
    const char* page;
    Tag rows, taking;
  } pages[] = {{ActivityMenu::HeapCharge, "Activity_HeapRecharge_2", "tiers", "claim"},
               {ActivityMenu::GiftPack, "Activity_Charge_ValuePack", "packs", "buy"}};
  for (const auto& [menu, page, rows, taking] : pages) {
    ask(menu);
    const Ref<List> list = findScreen(page)->root()->find<List>(rows);
    // The list is scrolled to its end and the last entry is taken. What is offered next stands at
    // the beginning, so the page must scroll back by itself.
    list->toEnd();
    pass(0.1f);
    list->at(list->count() - 1)->find("choose")->tap();
    press(page, taking);
    // One of the pages asks before it takes ingots and the other doesn't, so the question is
    // answered only if it is there.
    if (reads("确定花费")) tap("确定");
    pass(0.3f);
    EXPECT_TRUE(list->atStart()) << page;
    findScreen(page)->close();
  }
}

TEST_F(Offers, APackOfTheDayIsPaidAndThenClaimed) {
  ask(ActivityMenu::LimitTreasure_Loop);
  constexpr Tag button = "act", caption = "act text", stamp = "stamp";
  EXPECT_TRUE(reads("剩余时间：7时59分")) << "it is past 16:00 where the operator is";
  const NodeRef pack = row("Activity_LimitTreasure_Main", 1);  // this pack can be bought twice a day
  // Each of the two rounds pays first and claims afterwards with the same button. The number of
  // purchases left falls from 2 to 1, and after the second claim the stamp takes the button's
  // place.
  for (int time = 0; time < 2; ++time) {
    EXPECT_EQ(words(pack, caption), "¥88");
    EXPECT_EQ(words(pack, "left"), time ? "可购买：1次" : "可购买：2次");
    pack->find(button)->tap();
    pass(0.2f);
    EXPECT_EQ(words(pack, caption), "领  取");
    pack->find(button)->tap();
    pass(0.2f);
  }
  EXPECT_TRUE(pack->find(stamp)->visible());
  EXPECT_FALSE(pack->find(button)->visible());
}

TEST_F(Offers, APackTellsThePriceThatIsPaid) {
  writeTable("xianshizhigou",
             "编号,时间,奖励类型,档位,金额,每日宝藏奖励,限购次数,关联编号,充值类型\n1,1,1,1,28,701001-1,1,14,21\n");
  addUpdates(folder);
  ask(ActivityMenu::LimitTreasure_Loop);
  int yuan = 0;
  const Listening paying = paymentWanted.listen([&yuan](const Payment& payment) { yuan = payment.yuan; });
  // The row written above has 28 as its own amount, but the page offers ¥688. The order must ask
  // for the sum that the player has read.
  tap("¥688");
  EXPECT_EQ(yuan, 688);
}

// When a pack has been claimed, the same button sells the next one.
TEST_F(Offers, WhoClaimsAPackWithADoubleTapOrdersNoOther) {
  ask(ActivityMenu::LimitTreasure_Loop);
  tap("¥88");
  pass(1);
  int orders = 0;
  // Counting starts after the first purchase, so any order that is counted comes from the second
  // touch.
  const Listening counting = paymentWanted.listen([&orders](const Payment&) { ++orders; });
  const NodeRef button = row("Activity_LimitTreasure_Main", 1)->find("act");
  tap(*button);
  pass(0.25f);
  EXPECT_EQ(words(row("Activity_LimitTreasure_Main", 1), "act text"), "¥88");
  // A quarter of a second after the claim the button already sells the next pack. This touch must
  // be taken for the second half of a double tap.
  touch(button->screenPoint(button->centre()));
  pass(0.2f);
  EXPECT_EQ(orders, 0);
}

TEST_F(Offers, TheBowlPaysOnEachDayOfAnActivatedOption) {
  activities::TreasureBowl bowl;
  bowl.add_awardinfos()->set_acttype(1);
  // A day begins when more than its whole days before have passed: nothing waits at 0 seconds, the
  // first day waits from second 1, and the second from 86401, while 86400 still belongs to the
  // first.
  for (const auto& [later, day1, day2] :
       {std::tuple(0, false, false), {1, true, false}, {86400, true, false}, {86401, true, true}}) {
    bowl.set_actbegintime(server.time() - later);
    answer(bowl);
    bowl.set_actbegintime(server.time() - later);
    // The answer has let some time pass, so the beginning is set once more, straight in the state.
    // The distance is then exact for the checks below.
    CornucopiaInfo->actbegintime = server.time() - later;
    EXPECT_EQ(CornucopiaInfo->waits(1, 1), day1) << later;
    EXPECT_EQ(CornucopiaInfo->waits(1, 2), day2) << later;
    // The second option was never activated, so its days don't count however much time has passed.
    EXPECT_FALSE(CornucopiaInfo->waits(2, 1));
  }
}

TEST_F(Offers, TheBowlsDotFollowsThePurseAndTheDay) {
  // This is the client's hero and hides the fixture's player, who stands for the server's side.
  const RoleRef<HeroRecord> player = PlayerPool.getHero();
  player->VIPLevel = player->monthcardleftdays = 0;
  activities::TreasureBowl bowl;
  // The second day begins in about eight seconds, after the checks of the purse and before the end
  // of the long wait below.
  bowl.set_actbegintime(server.time() - 86400 + 8);
  activities::TreasureBowl::Option& active = *bowl.add_awardinfos();
  active.set_acttype(2);
  // Bit 1 stands for the first day and bit 0 isn't used, so that day is claimed and nothing waits
  // before the second.
  active.set_awrardgot(0b10);
  bowl.set_curgoldjade(10'000);
  answer(bowl);
  bool waits = false;
  // The value is taken only when activitiesChanged fires. So the test also proves that the dot is
  // told to update, and not just that the rule is right when asked.
  const Listening dots = activitiesChanged.listen([&] { waits = CornucopiaInfo->waits(1) || CornucopiaInfo->waits(2); });
  // With a month card he meets the condition of option 1, which he could then activate. Taking the
  // card away must remove the dot again.
  player->monthcardleftdays = 1;
  heroChanged();
  EXPECT_TRUE(waits) << "he can activate another option";
  player->monthcardleftdays = 0;
  heroChanged();
  EXPECT_FALSE(waits);
  pass(15);
  EXPECT_TRUE(waits) << "the second day has begun";
}

TEST_F(Offers, ADayOfTheBowlCanBeClaimedAsSoonAsItBegins) {
  activities::TreasureBowl bowl;
  bowl.set_actbegintime(server.time() - 86400 + 3);
  bowl.add_awardinfos()->set_acttype(1);  // the first day can be claimed, too
  answer(bowl);
  open(findScreen("Activity_Cornucopia")->openSample());
  pass(0.3f);
  const NodeRef second = part("Activity_Cornucopia", "days")->find<List>(Tag("days"))->at(1)->find("claim");
  // Three seconds before its time the second day's button is grey. It must change while the page
  // stays open, without news from the server.
  EXPECT_EQ(second->look(), Look::grey);
  pass(5);
  EXPECT_EQ(second->look(), Look::plain);
}

TEST_F(Offers, TheBowlOpensWhereSomethingWaits) {
  constexpr int month = 1, vip5 = 3, vip9 = 4;
  // All days are claimed: every bit is set but bit 0, which belongs to no day.
  constexpr std::uint32_t all = ~1u;
  const struct {
    std::vector<std::pair<int, std::uint32_t>> options;  // options with the mask of their claimed days
    const char* condition;                               // nullptr: the shown option is active
  } cases[] = {{{}, "到达VIP5且消耗1288元宝可激活"},
               {{{month, all}, {vip9, 0}}, nullptr},
               {{{vip5, all}}, nullptr},  // its condition would also be met if it weren't active
               {{{month, all}}, "到达VIP5且消耗1288元宝可激活"}};
  // Without options, or with just a used-up month card, the page shows the option for VIP5 with
  // its condition. An active option with something to claim goes before that, as vip9 does in the
  // second case. In the third case vip5 is active and used up, and no condition may appear.
  for (const auto& one : cases) {
    activities::TreasureBowl bowl;
    bowl.set_actbegintime(server.time() - 60);
    for (const auto& [option, days] : one.options) {
      activities::TreasureBowl::Option& active = *bowl.add_awardinfos();
      active.set_acttype(option);
      active.set_awrardgot(days);
    }
    answer(bowl);
    open(findScreen("Activity_Cornucopia")->openSample());
    pass(0.3f);
    EXPECT_EQ(part("Activity_Cornucopia", "activation")->visible(), one.condition != nullptr);
    EXPECT_TRUE(!one.condition || reads(one.condition));
    findScreen("NewYearActivity")->close();
  }
}

TEST_F(Offers, AnotherOptionOfTheBowlShowsItsFirstDays) {
  open(findScreen("Activity_Cornucopia")->openSample());
  pass(0.3f);
  // The list is scrolled until the first day is out of sight. Choosing another option must bring
  // it back to the beginning.
  part("Activity_Cornucopia", "days")->find<List>(Tag("days"))->toEnd();
  pass(0.1f);
  EXPECT_FALSE(reads("第1天"));
  tap("终身卡");
  pass(0.1f);
  EXPECT_TRUE(reads("第1天"));
  press("Activity_Cornucopia", "activate");
  EXPECT_TRUE(part("Activity_Cornucopia", "activation")->visible()) << "he has no such card";
}

// The ranking may end long before the hero's own place.
TEST_F(Offers, AContestNamesThePlaceThatTheServiceTells) {
  const std::string own = hero().fullname;
  // The answer is as untidy as a service may send it: the places are out of order, one record has
  // rank -1 and no name, and the hero's own has its numbers as strings. He must be found by his
  // name.
  answerLocally("GetInfo/AllServerRet.php", [own](const HttpRequest&) {
    return R"([{"rank":-1,"SumYB":500},{"rank":2,"SumYB":900,"RoleName":"乙"},{"rank":1,"SumYB":1000,"RoleName":"甲"},)"
           R"({"rank":"57","SumYB":"500","RoleName":")" +
           own + R"("}])";
  });
  ask(ActivityMenu::AcrossServerCharge);
  EXPECT_TRUE(reads("我的排名：57"));
  EXPECT_TRUE(reads("已充值元宝：500"));
  // The place before his, 56, isn't in the answer, so there is no distance to tell.
  EXPECT_FALSE(reads("距离上一名还差"));
  EXPECT_TRUE(reads("甲"));
}

TEST_F(Offers, AContestTellsTheHourAtWhichItEnds) {
  answerLocally("GetInfo/AllServerRet.php", [](const HttpRequest&) { return "0"; });
  ask(ActivityMenu::AcrossServerCharge);
  activities::ActivityDetail contest;
  contest.set_subid(ActivityInfo->openIn(ActivityMenu::AcrossServerCharge).front());
  contest.set_begintime(1'799'978'400);  // 10:00 in the operator's time zone
  contest.set_duretime(7);
  answer(contest);
  EXPECT_TRUE(reads("10时-")) << text("time");
  // Seven whole days lie between beginning and end, so both have to name the same hour.
  EXPECT_THAT(text("time"), testing::EndsWith("10时"));
}

TEST_F(Offers, ContestsTellTheDistanceToTheNextPlace) {
  ask(ActivityMenu::AcrossServerCharge);
  EXPECT_TRUE(reads("我的排名：3"));
  EXPECT_TRUE(reads("距离上一名还差：3120"));
  constexpr int places = 5, goalOfToday = 1, goals = 4;
  const Ref<List> prizes = findScreen("AcrossServerCharge")->root()->find<List>(Tag("prizes"));
  // The list holds five places, one goal for today and four for the whole contest, ten rows in
  // all.
  EXPECT_EQ(prizes->count(), places + goalOfToday + goals);
  const auto goal = [&] {
    // The goal of the day stands after the places, in row 5. The list is scrolled there first so
    // that the row can be read.
    prizes->toRow(places);
    pass(0.1f);
    return words(prizes->at(places), "text");
  };
  const std::string before = goal();
  server.set(server.time() + 86400);
  pass(1.5f);
  EXPECT_NE(goal(), before) << "each day has its own";
  findScreen("AcrossServerCharge")->close();
  // The answer 0 means that the ranking is empty. He then has no place, and no distance to another
  // one.
  answerLocally("GetInfo/AllServerRet.php", [](const HttpRequest&) { return "0"; });
  ask(ActivityMenu::AcrossServerCharge);
  EXPECT_TRUE(reads("我的排名：未上榜"));
  EXPECT_FALSE(reads("距离上一名还差"));
}

// Some services send records with numbers as keys, and some answers are the page of a proxy.
TEST_F(Offers, AContestKeepsWhatItKnowsWhenTheServiceFails) {
  std::string told =
      R"({"1":{"rank":1,"SumYB":1000,"RoleName":"甲"},"2":{"rank":2,"SumYB":900,"RoleName":")" + hero().fullname + R"("}})";
  // The text is captured by reference, so the assignments below change what the service answers
  // next.
  answerLocally("GetInfo/AllServerRet.php", [&told](const HttpRequest&) { return told; });
  ask(ActivityMenu::AcrossServerCharge);
  EXPECT_TRUE(reads("我的排名：2") && reads("甲"));
  // A page of HTML isn't a ranking. The player is told of the failure, and his place from the last
  // good answer stays on the page.
  told = "<html>502</html>";
  press("AcrossServerCharge", "ranking");
  EXPECT_FALSE(isOpen("Activity_SpecialHandle_Rank"));
  EXPECT_TRUE(reads("排行榜获取失败")) << "he has asked for it";
  EXPECT_TRUE(reads("我的排名：2"));
  told = "0";
  press("AcrossServerCharge", "ranking");
  EXPECT_TRUE(isOpen("Activity_SpecialHandle_Rank"));
  // This time the answer was valid, so his place is gone. The name that was known before can still
  // be read.
  EXPECT_TRUE(reads("我的排名：未上榜") && reads("甲"));
}

TEST_F(Offers, TheRankingTellsTheDistanceToTheNextPlace) {
  ranking::ActivityRank told;
  told.set_kind(15);
  for (const int recharged : {5000, 3200}) told.add_info()->set_dwcombatscore(recharged);
  player->on<ranking::RankRequest>([&](const auto&) { player->reply(told); });
  ask(ActivityMenu::ChargeRank);
  activities::ActivityDetail own;
  own.set_subid(2001);
  // The new message replaces the old details, so his own sum is copied into it and just the rank
  // differs between the rounds.
  own.set_rankvalue(ActivityInfo->detail(2001)->rankvalue);
  // In place 2 he is 5000 - 3200 = 1800 behind. Place 1 has nobody ahead, place 3 lies beyond the
  // two entries told, and 0 is no place at all, so these show a dash.
  for (const auto& [rank, distance] : {std::pair(2, "1800"), {1, "-"}, {3, "-"}, {0, "-"}}) {
    own.set_rank(rank);
    answer(own);
    EXPECT_TRUE(reads(std::string("距离上一名还差：") + distance)) << rank;
  }

  // The player recharges while the page is open.
  player->on<ranking::RankRequest>([&told](const auto&) {
    // His entry in the ranking has grown as well. The page must ask for the ranking again, or it
    // would still tell 1800 instead of 5000 - 4900 = 100.
    told.mutable_info(1)->set_dwcombatscore(4900);
    player->reply(told);
  });
  own.set_rank(2);
  own.set_rankvalue(4900);
  answer(own);
  EXPECT_TRUE(reads("距离上一名还差：100"));
}

TEST_F(Offers, WhateverRunsCanBeOpened) {
  // Several running activities may belong to one menu, and the set opens each menu once. It is
  // also filled before the first request, since answers may change the running activities.
  std::set<ActivityMenu> menus;
  for (const auto& [mainId, running] : ActivityInfo->running)
    if (menuOf(mainId) <= ActivityMenu::DouShou) menus.insert(menuOf(mainId));
  for (const ActivityMenu menu : menus) {
    ask(menu);
    EXPECT_FALSE(reads("该功能暂未开放")) << static_cast<int>(menu);
    // It isn't enough that no refusal appears: some screen must really stand on the layer of the
    // pages.
    EXPECT_TRUE(std::ranges::any_of(screens(), [](const SlotBase* screen) {
      return screen->root() && screen->root()->isBelow(G_UILayer());
    })) << static_cast<int>(menu);
    for (SlotBase* screen : screens())
      if (screen->root() && screen->root()->isBelow(G_UILayer())) screen->close();
  }
}

TEST_F(Offers, AContestsDotTellsOfGoalsThatCanBeClaimed) {
  constexpr int places = 2201, goals = 2202, days = 2203;
  const struct {
    std::uint32_t places, goals, days;
    bool waits;
  } cases[] = {{1, 0, 0, false}, {0, 0, 0b10, false}, {0, 0, 1, true}, {0, 0b100, 0, true}, {0, 0, 0, false}};
  // Prizes for places never light the dot, and any bit of the goals does. Of the daily goals only
  // bit 0 counts here, because the contest began a minute ago and its first day is running.
  for (const auto& one : cases) {
    for (const auto& [mainId, can] : {std::pair(places, one.places), {goals, one.goals}, {days, one.days}}) {
      activities::ActivityDetail detail;
      detail.set_subid(mainId);
      detail.set_canawardbit(can);
      detail.set_begintime(server.time() - 60);
      answer(detail);
    }
    EXPECT_EQ(ActivityInfo->hasDot(ActivityMenu::AcrossServerCharge), one.waits) << one.places << one.goals << one.days;
  }
  for (const bool waits : {true, false}) {  // he has recharged since he looked, and then claims
    // Here just the flag changes, without new details. The dot has to follow it in both
    // directions.
    ActivityInfo->running[days].hasdot = waits;
    EXPECT_EQ(ActivityInfo->hasDot(ActivityMenu::AcrossServerCharge), waits);
  }
}

TEST_F(Offers, WhatIsSoldOnceIsPaidOnce) {
  int payments = 0;
  const Listening counting = paymentWanted.listen([&](const Payment&) { ++payments; });
  open(UI_welfareManager(fortunePackage));
  // Both taps come without a pause, before any answer can have told the client that the package is
  // sold.
  for (int time = 0; time < 2; ++time) part("Activity_CaiYun", "buy")->tap();
  EXPECT_EQ(payments, 1);
}

TEST_F(Offers, NoPassIsSoldWhileNoneRuns) {
  constexpr Tag advance = "advance";
  ask(ActivityMenu::DragonWarfare);
  EXPECT_TRUE(part("DragonWarfare_Main", advance)->visible());
  findScreen("DragonWarfare_Main")->close();
  activities::ActivityList nothing;
  nothing.set_menu(static_cast<int>(ActivityMenu::DragonWarfare));
  // The answer names the menu but no running activity. The page still opens, to show what there
  // is, but without the button that sells the advanced pass.
  player->on<activities::ActivityListRequest>([&](const auto&) { player->reply(nothing); });
  ask(ActivityMenu::DragonWarfare);
  ASSERT_TRUE(isOpen("DragonWarfare_Main"));
  EXPECT_FALSE(part("DragonWarfare_Main", advance)->visible());
}

TEST_F(Offers, ThePassIsNeverSoldWithoutTheTimeThatIsLeft) {
  constexpr int day = 24 * 60 * 60, week = 7;
  // The clock moves on by a day in each round, so seven rounds meet every day of the week,
  // including the one on which a pass ends and the next begins.
  for (int days = 1; days <= week; ++days) {
    useTestClock(server.clock() + day);
    pass(2);
    ask(ActivityMenu::DragonWarfare);
    ASSERT_TRUE(part("DragonWarfare_Main", "advance")->visible());
    EXPECT_TRUE(reads("活动剩余时间：")) << "after days: " << days;
    findScreen("DragonWarfare_Main")->close();
  }
}

TEST_F(Offers, AStageIsChosenOnceTheServersRechargesAreKnown) {
  // Requests for details get no answer in this test, so the page doesn't know yet what the server
  // has recharged.
  player->on<activities::ActivityDetailRequest>([](const auto&) {});
  open(findScreen("Activity_Share_2")->openSample());
  press("Activity_Share_2", "box3");
  EXPECT_FALSE(shows("mark1") || shows("mark3") || shows("dot1")) << "nothing looks reached or chosen yet";
  activities::ActivityDetail detail;
  // If several activities belong to the menu, the last one gives the message its id.
  for (const int mainId : ActivityInfo->openIn(ActivityMenu::Charge)) detail.set_subid(mainId);
  detail.add_infos();
  answer(detail);
  EXPECT_TRUE(shows("mark1"));
  // The same press that did nothing before now moves the mark from the first box to the third.
  press("Activity_Share_2", "box3");
  EXPECT_TRUE(shows("mark3"));
  EXPECT_FALSE(shows("mark1"));
}

TEST_F(Offers, TheMenuOfRechargesDropsFromItsIcon) {
  g_changeBaseIconOrActivity(false);
  pass(1);
  tap(HudIcon::recharge);
  pass(0.6f);
  ASSERT_TRUE(isOpen("ChargeInfo_Enter"));
  tap("有福同享");
  pass(0.3f);
  ASSERT_TRUE(isOpen("Activity_Share_2"));
  // Choosing a page closes the menu that led to it.
  EXPECT_FALSE(isOpen("ChargeInfo_Enter"));
  EXPECT_TRUE(reads("全服充值1000元"));
}

TEST_F(Offers, APassThatIsOverIsSoldNoMore) {
  ask(ActivityMenu::DragonWarfare);
  press("DragonWarfare_Main", "advance");
  ASSERT_TRUE(isOpen("DragonWarfare_up"));
  // The window must stay for as long as the pass runs, so two seconds go by before the activities
  // are taken away. After that it has 1.1 seconds to notice and close by itself.
  pass(2);
  EXPECT_TRUE(isOpen("DragonWarfare_up"));
  ActivityInfo->running.clear();
  pass(1.1f);
  EXPECT_FALSE(isOpen("DragonWarfare_up"));
}

TEST_F(Offers, WhoBuysThePassReadsWhatItBringsAndThatItCostsNothing) {
  ask(ActivityMenu::DragonWarfare);
  press("DragonWarfare_Main", "advance");
  tap(Tag("buy"));
  EXPECT_TRUE(soon(2, [] { return reads("获得:元宝×888"); }));
  pass(1);
  EXPECT_FALSE(isOpen("DragonWarfare_up"));
  // The words are looked for on the layer of messages alone, so the price in the window can't be
  // mistaken for them.
  EXPECT_TRUE(reads("，328元没有扣款", G_MsgLayer()));
}

TEST_F(Offers, WhoeverPaysInThePracticeWorldReadsThatItCostsNothing) {
  ask(ActivityMenu::HeapCharge);
  // These are ids of payments and not sums: the message must name the price that belongs to each,
  // as 45 yuan for id 7.
  constexpr int sixYuan = 1, monthlyCard = 7, dayPack = 10;
  for (const auto& [tier, says] :
       {std::pair(sixYuan, "，6元没有扣款"), {monthlyCard, "，45元没有扣款"}, {dayPack, "，28元没有扣款"}}) {
    doPaySDK(tier);
    EXPECT_TRUE(soon(1, [says] { return reads(says, G_MsgLayer()); })) << says;
    pass(5);
  }
}

}  // namespace
