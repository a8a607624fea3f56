/*
 * Plays the festival pages as a player would and compares what they show with what the practice
 * server said. A test opens a page, feeds it messages with tell() or puts its own handler for a
 * request in place with player->on, lets time run with pass(), and then reads nodes, texts or
 * shared state such as pumpkins, worldCup and newYearPrayer. tell() reaches the client alone, so a
 * test can make client and server disagree on purpose. A handler has to be in place before the tap
 * or opening that sends its request, and answers need some pass() before they can be seen.
 */
#include <bit>

#include "activity_pages.h"
#include "base/requests.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "engine/http.h"
#include "plain_picture.h"
#include "practice/refusals.h"
#include "proto/activities.pb.h"
#include "proto/festivals.pb.h"
#include "screens/festivals.h"
#include "screens/items.h"
#include "state/anniversary.h"
#include "state/items.h"
#include "state/mail.h"
#include "state/prayers.h"
#include "state/pumpkins.h"
#include "state/shop.h"
#include "state/world_cup.h"
#include "world/roles.h"

namespace {

using Festivals = ActivityPages;

TEST_F(Festivals, CarnationsAreClaimedAndExchangedOnOneList) {
  open(103, ActivityMenu::Festval);
  activities::ActivityDetail claims;
  claims.set_subid(803);
  claims.set_dbindexvalue(250);
  claims.set_canawardbit(1);
  claims.add_infos()->set_nawardedtime(1);
  tell(claims);
  EXPECT_EQ(words(row("Carnations", 0), "name"), "玫瑰花(可领取1次)");
  EXPECT_TRUE(row("Carnations", 2)->find("exchange")->visible());
  EXPECT_EQ(words(row("Carnations", 2), "limit"), "限兑5次");

  // Taps that follow each other too fast are refused.
  row("Carnations", 0)->find("claim")->tap();
  // No time passes between the two taps, so the second one falls into the pause after the first. A
  // pass() between them could let it through.
  row("Carnations", 0)->find("claim")->tap();
  pass(0.1f);
  EXPECT_TRUE(reads("请勿操作过快"));
}

TEST_F(Festivals, CarnationsComeInAnyOrder) {
  open(103, ActivityMenu::Festval);
  // Without the details of 803 the list holds no claims, as if the answer about the exchanges had
  // come first. Row 0 is then an exchange, until the claims arrive and push it down.
  ActivityInfo->details.erase(803);
  activities::ActivityDetail exchanges, claims;
  exchanges.set_subid(804);
  tell(exchanges);
  EXPECT_TRUE(row("Carnations", 0)->find("limit")->visible());
  claims.set_subid(803);
  tell(claims);
  EXPECT_TRUE(row("Carnations", 0)->find("gift")->visible());
  EXPECT_FALSE(row("Carnations", 0)->find("limit")->visible()) << "that belongs to the exchange that stood here";
}

TEST_F(Festivals, OnlineTimeIsWorthPoints) {
  open(173, ActivityMenu::Tolvek6thAnn);
  // Minutes online, points already had, caption. The figures fit ten points for each full half
  // hour: 95 minutes make three, so 20 points had leave one exchange and 30 leave none. 20 minutes
  // haven't earned the first.
  const std::tuple<int, int, const char*> days[] = {{95, 20, "兑换(1)"}, {95, 30, "兑换"}, {20, 0, "兑换"}};
  for (const auto& [online, had, caption] : days) {
    festivals::Points points;
    points.set_dayonlinemin(online);
    points.set_dayscore(had);
    tell(points);
    EXPECT_EQ(words(page("PointExchange"), "exchange text"), caption);
    // The dot follows the minutes and not what is left to exchange: it shows in the second case
    // too, where the caption has no number.
    EXPECT_EQ(page("PointExchange").find("dot")->visible(), online >= 30);
  }
}

TEST_F(Festivals, PointsDrawTheEyeOnceAtEachVisit) {
  for (const int pageType : {172, 173}) {  // the first page doesn't show points
    open(pageType, ActivityMenu::Tolvek6thAnn);
    // The first round ends with the hint seen. That it shines in the second shows that a new visit
    // sets it again.
    EXPECT_EQ(*pointsHint == PointsHint::shines, pageType == 173);
    tap("我的积分");
    EXPECT_EQ(*pointsHint, PointsHint::seen);
    findScreen("PointTips")->close();
    findScreen("Activity_Tolvek6thAnn")->close();
  }
}

TEST_F(Festivals, ThePointsWheelAsksBeforeItTakesIngots) {
  open(172, ActivityMenu::Tolvek6thAnn);
  EXPECT_TRUE(reads("暂无记录")) << "he hasn't turned it yet";
  const std::int64_t before = PlayerPool.getHero()->dwZhuGold;
  tap("转 动");
  EXPECT_TRUE(reads("本次投入100元宝转换为200积分"));
  tap("确定");
  // Waits just until the result is in the record, which happens before the light stops. A longer
  // fixed wait could miss the moment in which the page must still keep the result to itself.
  ASSERT_TRUE(soon(1, [] { return !pointsWheel->own.empty(); }));
  EXPECT_FALSE(reads("您在积分转盘活动中")) << "the light is still running";
  pass(1);
  EXPECT_TRUE(reads("您在积分转盘活动中"));
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, before - 100);
  EXPECT_TRUE(reads("累充500元宝可激活(1288/500)"));

  std::int64_t stake = 0;
  // This handler stands in for the server's own and just notes the stake. The second turn checks
  // that the request carries the same amount that the question named.
  player->on<festivals::TurnPointsWheel>([&stake](const auto& request) { stake = request.ingots(); });
  tap("转 动");
  EXPECT_TRUE(reads("本次投入" + std::to_string(pointsWheel->next()["投入元宝"].integer()) + "元宝"));
  tap("确定");
  pass(0.2f);
  EXPECT_EQ(stake, pointsWheel->next()["投入元宝"].integer()) << "what he has read";
}

TEST_F(Festivals, PacksFromTheHerosOwnAnniversaryOnAreFree) {
  open(182, ActivityMenu::NewYear);
  EXPECT_EQ(words(page("NewYearActivity"), "note"), "2023年1月创角\n我是第4周年的玩家");
  EXPECT_EQ(words(row("AnniversaryGift", 2), "claim text"), "购 买");
  // Rows count from 0, so row 3 is the pack of the fourth anniversary, the hero's own, and is
  // free. Row 2 belongs to the one before and costs 288 ingots.
  EXPECT_EQ(words(row("AnniversaryGift", 3), "claim text"), "领 取");
  row("AnniversaryGift", 3)->find("claim")->tap();
  // Has to be checked before the next tap, which does bring up this question.
  EXPECT_FALSE(reads("是否花费"));
  row("AnniversaryGift", 2)->find("claim")->tap();
  EXPECT_TRUE(reads("是否花费288元宝购买礼包？"));

  findScreen("NewYearActivity")->close();
  // The field is set without heroChanged(), so the page was closed first and reads the new time
  // when it opens again.
  PlayerPool.getHero()->rolecreatetime = server.time();
  open(182, ActivityMenu::NewYear);
  EXPECT_EQ(words(page("NewYearActivity"), "note"), "2027年1月创角\n我是第6周年的玩家") << "a hero who has just begun";
}

TEST_F(Festivals, OneTapBuysAllPacksThatAreOpen) {
  constexpr int hundredYuan = 7;
  paymentWanted({hundredYuan, 100});
  open(146, ActivityMenu::NewYear);
  const std::int64_t before = PlayerPool.getHero()->dwZhuGold;
  tap("一键购买");
  EXPECT_TRUE(reads("购买此活动中3个礼包？"));
  tap("确定");
  pass(0.3f);
  // The three packs cost 198 + 388 + 1188 = 1774 ingots together. A pack left out or bought twice
  // would give another difference.
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, before - 198 - 388 - 1188) << "more has to be recharged for the others";
  EXPECT_EQ(words(row("GiftShop", 0, "packs"), "limit"), "今日限购2次");
  EXPECT_EQ(words(row("GiftShop", 2, "packs"), "limit"), "活动期间限购2次");
}

TEST_F(Festivals, APrayerMakesPacksCheaper) {
  open(148, ActivityMenu::NewYear);
  festivals::Prayer prayer;
  prayer.set_npraytimes(1);
  // The discount counts in ten-thousandths of the price: 7500 is shown as 7.5折, and a pack at 888
  // costs 888 * 0.75 = 666.
  prayer.set_ndiscount(7500);
  for (const int pack : {1, 2, 3}) prayer.add_packs(pack);
  tell(prayer);
  EXPECT_TRUE(reads("7.5折"));
  EXPECT_TRUE(reads("666元宝"));
  EXPECT_TRUE(reads("750元宝"));
  prayer.set_nbuytimes(2);
  // One bit for each cell: 3 is binary 11, so the first two packs are bought, which agrees with
  // the two purchases above. The third can still be had.
  prayer.set_nselectcell(3);
  prayer.set_onlinetime(90 * 60);
  tell(prayer);
  Node& shown = page("NewYearPray");
  EXPECT_FALSE(shown.find("buy1")->visible());
  EXPECT_TRUE(shown.find("buy3")->visible());
  EXPECT_FALSE(shown.find("refresh")->visible());
  EXPECT_FALSE(shown.find("faster")->touchable());  // more time online would bring nothing
}

TEST_F(Festivals, HisPrayersAreToldAsSoonAsTheyAreKnown) {
  open(148, ActivityMenu::NewYear);
  ASSERT_TRUE(reads("当前祈福剩余次数：1"));
  findScreen("NewYearActivity")->close();
  // Opened directly, so that the test can watch the frames right after the opening one by one.
  g_OpenActivityPanel(ActivityMenu::NewYear, PageType::prayer);
  // Thirty frames of 1/60 second make half a second. The text is read before each frame passes, so
  // even the state straight after the opening mustn't show a 0 that is merely not known yet.
  for (int frames = 0; frames < 30; ++frames) {
    EXPECT_FALSE(reads("当前祈福剩余次数：0"));
    passFrame(1 / 60.f);
  }
  EXPECT_TRUE(reads("当前祈福剩余次数：1"));
}

TEST_F(Festivals, APackIsBoughtForThePriceThatHeAgreedTo) {
  open(148, ActivityMenu::NewYear);
  int bought = 0;
  player->on<festivals::BuyPrayerPack>([&bought](const auto&) { ++bought; });
  festivals::Prayer prayer;
  // Half price: the question that follows is asked while the pack at 888 costs 444.
  prayer.set_ndiscount(5000);
  for (const int pack : {1, 2, 3}) prayer.add_packs(pack);
  tell(prayer);
  tap(Tag("buy1"));
  newYearPrayer->nDiscount = 10000;  // a new day has begun when the player taps
  shown(Tag("yes"))->tap();
  pass(0.2f);
  // The yes was given to a price that no longer holds. Instead of a request there is a new
  // question with 888, and the purchase goes out after the player has agreed to that one.
  EXPECT_EQ(bought, 0);
  EXPECT_TRUE(reads("888(现价)"));
  tap("确定");
  pass(0.2f);
  EXPECT_EQ(bought, 1);
}

TEST_F(Festivals, AServerThatHasOtherPacksByNowSellsNone) {
  open(148, ActivityMenu::NewYear);
  festivals::Prayer yesterday;
  yesterday.set_ndiscount(5000);
  // The packs are those the page already had, and just the discount is set here. The server isn't
  // told, so the purchase names an offer that it doesn't have.
  for (const int pack : newYearPrayer->packs) yesterday.add_packs(pack);
  tell(yesterday);
  // The server's own handler stays in place, so a sale would really take ingots and show up in
  // this balance.
  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold;
  tap(Tag("buy1"));
  tap("确定");
  pass(0.2f);
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots);
}

TEST_F(Festivals, NoPackIsBoughtBeforeAPrayerIsAnswered) {
  open(148, ActivityMenu::NewYear);
  festivals::Prayer prayer;
  std::function<void()> answer;
  // later() gives back a function that sends the reply when the test calls it, so the time before
  // the answer can be looked at. The prayer is captured by reference: the reply holds the fields
  // that are filled in below.
  player->on<festivals::Pray>([&](const auto&) { answer = player->later([&] { player->reply(prayer); }); });
  prayer.set_npraytimes(1);
  prayer.set_ndiscount(5000);
  for (const int pack : {1, 2, 3}) prayer.add_packs(pack);
  tell(prayer);
  const NodeRef buy = page("NewYearPray").find("buy1");
  EXPECT_TRUE(buy->touchable());
  tap(Tag("pray"));
  pass(0.1f);
  EXPECT_FALSE(buy->touchable());
  // If the tap on "pray" had sent no request, answer would be empty and this call would throw
  // std::bad_function_call.
  answer();
  pass(0.1f);
  EXPECT_TRUE(buy->touchable());
}

TEST_F(Festivals, HalfAnHourOnlineBringsAPrayerAtOnce) {
  open(148, ActivityMenu::NewYear);
  festivals::Prayer prayer;
  // 1798 seconds, two short of the half hour at 1800. The four seconds that pass below cross that
  // mark while the page is open.
  prayer.set_onlinetime(30 * 60 - 2);
  int asked = 0;
  player->on<festivals::QueryPrayer>([&](const auto&) {
    ++asked;
    prayer.set_onlinetime(30 * 60);
    prayer.set_npraytimes(1);
    player->reply(prayer);
  });
  tell(prayer);
  EXPECT_FALSE(page("NewYearPray").find("pray")->touchable());
  pass(4);
  EXPECT_TRUE(page("NewYearPray").find("pray")->touchable());
  // The page counts the time itself and asks the server when the mark is reached, not again and
  // again afterwards. The prayer comes from that answer.
  EXPECT_EQ(asked, 1);
  prayer.set_onlinetime(3 * 60 * 60);
  tell(prayer);
  pass(4);
  EXPECT_EQ(asked, 1) << "more time brings nothing";
}

TEST_F(Festivals, ThePumpkinsThatTouchAreSmashedTogether) {
  send_msg_28_17(ActivityMenu::Pumpkin);
  pass(0.3f);
  ASSERT_TRUE(isOpen("ActivityPumpkin"));
  festivals::Pumpkins board;
  // The board is read row by row, three cells each. The cell in the middle has index 4 and touches
  // index 1 above it, which touches index 0; index 6 has the same kind but meets the middle one
  // diagonally.
  constexpr int kinds[] = {1, 1, 2,  // the lower left pumpkin only touches the others at a corner
                           2, 1, 2, 1, 2, 2};
  for (int i = 0; i < 9; ++i) {
    auto& cell = *board.add_cells();
    cell.set_nrow(i / 3);
    cell.set_ncol(i % 3);
    cell.set_ntype(kinds[i]);
    // The server's board gets the same kinds as the message, so that it smashes the pumpkins which
    // the page has marked.
    player->character.grown["pumpkin board"][i] = kinds[i];
  }
  board.set_bfree(true);
  tell(board);
  Node& shown = page("ActivityPumpkin");
  tap("免 费");
  pass(0.1f);
  EXPECT_TRUE(reads("请选择要消除的南瓜"));
  shown.find("cell5")->tap();
  // nth("cell1", i) counts up from cell1, so index 4 is cell5, the one that was tapped. Marked are
  // 0, 1 and 4.
  for (int i = 0; i < 9; ++i) EXPECT_EQ(shown.find(nth("cell1", i))->find("mark")->visible(), i == 0 || i == 1 || i == 4) << i;
  tap("免 费");
  pass(0.2f);
  EXPECT_EQ(pumpkins->times, 1);
  // The free try is used up, so the button now has other words. This tap comes while the first
  // smash is still being shown and is therefore refused; the prizes follow within the next four
  // seconds.
  tap("消 除");
  pass(0.1f);
  EXPECT_TRUE(reads("操作太过频繁"));
  pass(4);
  EXPECT_TRUE(reads("恭喜获得"));
}

TEST_F(Festivals, PrizesOfPumpkinsMayComeAfterTheNewBoard) {
  player->on<festivals::SmashPumpkins>([](const auto&) {
    // Asks for the board before the prizes are sent, so the page has to keep waiting for them when
    // the board is already there.
    send_msg_2_149();
    festivals::PumpkinRewards won;
    won.add_items()->set_itemid(702002);
    player->reply(won);
  });
  send_msg_28_17(ActivityMenu::Pumpkin);
  pass(0.3f);
  for (int times = 0; times < 2; ++times) {
    page("ActivityPumpkin").find("cell5")->tap();
    page("ActivityPumpkin").find("smash")->tap();
    pass(4);
    EXPECT_TRUE(reads("恭喜获得")) << times;
    constexpr int ofRewards = 33859;
    // Puts the prizes away before the next round. If they stayed, their words would still be found
    // and the second round would prove nothing.
    shown(ofRewards)->tap();
    pass(0.1f);
  }
}

TEST_F(Festivals, ANewBoardOfPumpkinsChangesWhatIsChosen) {
  send_msg_28_17(ActivityMenu::Pumpkin);
  pass(0.3f);
  Node& shown = page("ActivityPumpkin");
  const auto tellBoard = [&](int kindOfFirstRow, int smashed) {
    festivals::Pumpkins board;
    for (int i = 0; i < 9; ++i) {
      auto& cell = *board.add_cells();
      cell.set_nrow(i / 3);
      cell.set_ncol(i % 3);
      cell.set_ntype(i < 3 ? kindOfFirstRow : 2);
    }
    // The log is indexed by kind, starting at 0. With smashed = 2 kind 2 has an entry of 30, which
    // leaves 70 of 100; with smashed = 1 it has none, which leaves 100.
    for (int kind = 0; kind <= smashed; ++kind) board.add_typelog(30);
    tell(board);
  };
  tellBoard(1, 2);
  EXPECT_EQ(words(shown, "pumpkin count"), "70/100");
  shown.find("cell1")->tap();
  EXPECT_FALSE(shown.find("cell9")->find("mark")->visible());
  tellBoard(2, 1);
  // Nothing was tapped since the first board. The choice stays on cell1, but its kind is now 2
  // like the rest of the board, so the marks spread as far as cell9.
  EXPECT_TRUE(shown.find("cell9")->find("mark")->visible());
  EXPECT_EQ(words(shown, "pumpkin count"), "100/100") << "none has been smashed since";
}

TEST_F(Festivals, TheFirstBetOnFootballNamesAChampion) {
  send_msg_28_17(ActivityMenu::WorldCup);
  pass(0.3f);
  tap("竞猜记录");
  EXPECT_TRUE(reads("暂无记录"));
  findScreen("ActivityPumpkin_Explain")->close();
  Node& shown = page("WorldCup");
  // Match m has the slots 2m and 2m + 1. Seven of the eight matches get a team here, one too few
  // for a bet.
  for (int match = 0; match < 7; ++match) shown.find(nth("slot", 2 * match))->tap();
  send_msg_28_108();  // when the server sends the matches again, the player's choice stays
  pass(0.2f);
  tap("投 注");
  pass(0.1f);
  EXPECT_TRUE(reads("所选队伍数量不对"));
  shown.find("slot14")->tap();
  shown.find("slot15")->tap();  // the other team of the same match
  tap("投 注");
  pass(0.1f);
  ASSERT_TRUE(isOpen("WorldCupChampion"));
  tap("提 交");
  EXPECT_TRUE(isOpen("WorldCupChampion"));  // the player hasn't chosen a champion yet
  tap("法国");
  tap("提 交");
  pass(0.2f);
  EXPECT_FALSE(isOpen("WorldCupChampion"));
  EXPECT_EQ(worldCup->uWorldCupBetOnChampion, 9);
  // One bit for each chosen team. Slot 15 took the place of slot 14, since both belong to the last
  // match; if both had counted there would be nine.
  EXPECT_EQ(std::popcount(worldCup->bets[0]), 8);
  EXPECT_FALSE(shown.find("bet")->touchable());
}

TEST_F(Festivals, WhoBetsOnFootballIsRewardedInTheEnd) {
  for (int stage = 1; stage <= 4; ++stage) {
    send_msg_28_17(ActivityMenu::WorldCup);
    pass(0.3f);
    // 16 >> stage gives 8, 4, 2 and 1 matches for the four stages. No message here names a new
    // period: the practice server moves on between the visits.
    for (int match = 0; match < 16 >> stage; ++match) page("WorldCup").find(nth("slot", 2 * match))->tap();
    page("WorldCup").find("bet")->tap();
    pass(0.2f);
    // The champion is asked for with the first bet alone.
    if (stage == 1) {
      page("WorldCupChampion").find("team0")->tap();
      page("WorldCupChampion").find("bet")->tap();
      pass(0.2f);
    }
    EXPECT_TRUE(worldCup->bets[stage - 1]) << stage;
    findScreen("WorldCup")->close();
  }
  send_msg_28_17(ActivityMenu::WorldCup);
  pass(0.3f);
  // reward() names the gift to tap in the next line, so there has to be one.
  ASSERT_TRUE(worldCup->canClaim());
  page("WorldCup").find(nth("reward", worldCup->reward()))->tap();
  pass(0.2f);
  tap("领取");
  pass(0.2f);
  EXPECT_FALSE(worldCup->canClaim());
}

TEST_F(Festivals, NobodyBetsOnFootballOnceTheMatchesHaveBegun) {
  int sent = 0;
  player->on<festivals::BetOnWorldCup>([&sent](const auto&) { ++sent; });
  send_msg_28_17(ActivityMenu::WorldCup);
  pass(0.3f);
  for (int match = 0; match < 8; ++match) page("WorldCup").find(nth("slot", 2 * match))->tap();
  page("WorldCup").find("bet")->tap();
  pass(0.2f);
  page("WorldCupChampion").find("team0")->tap();
  festivals::WorldCupBets next;
  // The first stage takes bets in period 1 and the second in period 3, so 2 lies between them. It
  // arrives while the window for the champion is open, and both "bet" buttons must then send
  // nothing.
  next.set_nperiodtype(2);
  tell(next);
  page("WorldCupChampion").find("bet")->tap();
  findScreen("WorldCupChampion")->close();
  page("WorldCup").find("bet")->tap();
  pass(0.2f);
  EXPECT_FALSE(isOpen("WorldCupChampion"));
  EXPECT_EQ(sent, 0);
  findScreen("WorldCup")->close();
  send_msg_28_17(ActivityMenu::WorldCup);
  // Told again, because the page was opened anew and may have fetched the server's own period.
  tell(next);
  page("WorldCup").find("bet")->tap();
  EXPECT_TRUE(reads("所选队伍数量不对")) << "no team can be chosen";
}

TEST_F(Festivals, EachStageShowsItsMatches) {
  send_msg_28_17(ActivityMenu::WorldCup);
  pass(0.3f);
  for (const auto& [period, matches] : {std::pair(1, 8), {3, 4}, {5, 2}, {7, 1}}) {
    festivals::WorldCupBets bets;
    bets.set_nperiodtype(period);
    tell(bets);
    int shown = 0;
    // Counts all 16 slots and not just those of the stage. The stages shrink, so slots left over
    // from the one before would make the sum too large, such as 16 instead of 8 in period 3.
    for (int slot = 0; slot < 16; ++slot) shown += page("WorldCup").find(nth("slot", slot))->onScreen();
    EXPECT_EQ(shown, 2 * matches) << period;
  }
}

TEST_F(Festivals, AChampionIsRewardedForHowFarHeCame) {
  send_msg_28_17(ActivityMenu::WorldCup);
  pass(0.3f);
  festivals::WorldCupBets bets;
  bets.set_uworldcupbetonchampion(9);
  festivals::WorldCupMatches matches;
  // Levels known, levels in which team 9 plays, reward. The reward is the last level he reached,
  // once a later one is known without him: {3, 2, 2} has him in levels 1 and 2 but not in 3. {1,
  // 1, 0} is still undecided.
  const std::tuple<int, int, int> ends[] = {{1, 1, 0}, {2, 1, 1}, {3, 2, 2}, {5, 4, 4}, {5, 5, 0}, {5, 5, 5}};
  for (const auto& [levels, won, reward] : ends) {
    matches.Clear();
    for (int level = 1; level <= levels; ++level) matches.add_levels()->add_matches()->set_nhometeam(level <= won ? 9 : 13);
    // The last two cases have the same matches and differ in the period alone: in 8 the champion
    // isn't certain yet, in 9 he is and brings reward 5.
    bets.set_nperiodtype(reward == 5 ? 9 : 8);
    tell(bets);
    tell(matches);
    EXPECT_EQ(worldCup->reward(), reward) << levels << ' ' << won;
    // Gifts 1 to 4 have a marker to compare. For the rewards 0 and 5 none of the four may show it.
    for (int gift = 1; gift <= 4; ++gift)
      EXPECT_EQ(page("WorldCup").find(nth("reward", gift))->find("marker")->visible(), gift == reward) << gift;
  }
  EXPECT_TRUE(worldCup->canClaim());
  EXPECT_TRUE(ActivityInfo->hasDot(ActivityMenu::WorldCup)) << "its icon draws the player's eye after a login as well";
  // The champion and the period are still those of the last case, so the entry in this log is what
  // ends both the claim and the dot.
  bets.set_uworldcupawardlog(1u << 9);
  tell(bets);
  EXPECT_FALSE(worldCup->canClaim());
  EXPECT_FALSE(ActivityInfo->hasDot(ActivityMenu::WorldCup));
}

TEST_F(Festivals, TheDragonListSaysWhatIsMissingToThePlaceAbove) {
  send_msg_28_17(ActivityMenu::AnniversaryRank);
  pass(0.5f);
  EXPECT_TRUE(reads("我的排名：8"));
  EXPECT_TRUE(reads("领取当前名次最低元宝为10000元宝，已充值3280元宝，距离上一名还差3210元宝。"));
  EXPECT_TRUE(reads("S2-独孤-问天"));
}

TEST_F(Festivals, TheDragonListCountsForWhomTheServiceDoesntKnow) {
  // Must stand before the page opens and asks for the ranking. Rank 0 with an empty name is the
  // answer for a hero who isn't on the list, so the sum has to come from the goals of 1202
  // instead.
  answerLocally(UtiltityTool.statisticsAddress("GetInfo/AllDragonRet.php"),
                [](const HttpRequest&) { return R"([{"rank": 0, "RoleName": "", "SumYB": 0}])"; });
  send_msg_28_17(ActivityMenu::AnniversaryRank);
  pass(0.5f);
  activities::ActivityDetail goals;
  goals.set_subid(1202);
  for (const int ingots : {500, 1500}) {  // the player recharges while the page is open
    goals.set_dbindexvalue(ingots);
    tell(goals);
    EXPECT_TRUE(reads("已充值" + std::to_string(ingots) + "元宝"));
  }
}

TEST_F(Festivals, TheDragonListStandsWithoutGoals) {
  activities::ActivityList list;
  list.set_menu(static_cast<int>(ActivityMenu::AnniversaryRank));
  auto& ranking = *list.add_rows();
  ranking.set_subid(1201);
  // Just the ranking is open. The goals, 1202 in the test above, are left out of the list.
  ranking.set_isopen(true);
  player->on<activities::ActivityListRequest>([&](const auto&) { player->reply(list); });
  send_msg_28_17(ActivityMenu::AnniversaryRank);
  pass(0.5f);
  tap("参与及达标奖励");
  Node& shown = page("Anniversary");
  EXPECT_FALSE(shown.find("rules")->visible()) << "there are none";
  for (const Tag claim : {Tag("claim1"), Tag("claim2")}) {
    EXPECT_FALSE(shown.find(claim)->onScreen());
    // The buttons are off the screen, but a tap on them must still do no harm when there is no
    // goal behind them.
    shown.find(claim)->tap();
  }
}

TEST_F(Festivals, ARefusedTryShowsNoPrizesOfTheTimeBefore) {
  // The board is asked for but no prizes are sent, which is how a refused try looks to the page.
  player->on<festivals::SmashPumpkins>([](const auto&) { send_msg_2_149(); });
  send_msg_28_17(ActivityMenu::Pumpkin);
  pass(0.3f);
  page("ActivityPumpkin").find("cell5")->tap();
  tap("免 费");
  pass(4);
  EXPECT_FALSE(reads("恭喜获得"));
  page("ActivityPumpkin").find("cell5")->tap();
  tap("免 费");
  // The page must be ready for another try after the first has brought nothing.
  EXPECT_FALSE(reads("操作太过频繁"));
}

TEST_F(Festivals, ALateAnswerStillShowsThePrizes) {
  player->on<festivals::SmashPumpkins>([](const auto&) {});
  send_msg_28_17(ActivityMenu::Pumpkin);
  pass(0.3f);
  page("ActivityPumpkin").find("cell5")->tap();
  tap("免 费");
  // Far longer than the four seconds after which prizes are seen in the other tests, so the page
  // has stopped waiting by itself.
  pass(12);
  festivals::PumpkinRewards won;
  won.add_items()->set_itemid(801004);
  tell(won);
  send_msg_2_149();
  pass(4);
  EXPECT_TRUE(reads("恭喜获得"));
}

TEST_F(Festivals, PrizesOfPumpkinsAreToldAlsoWithoutANewBoard) {
  // The prizes come without a board, so the page may not make them depend on one.
  player->on<festivals::SmashPumpkins>([](const auto&) {
    festivals::PumpkinRewards won;
    won.add_items()->set_itemid(801004);
    player->reply(won);
  });
  send_msg_28_17(ActivityMenu::Pumpkin);
  pass(0.3f);
  page("ActivityPumpkin").find("cell5")->tap();
  tap("免 费");
  pass(4);
  EXPECT_TRUE(reads("恭喜获得"));
}

TEST_F(Festivals, ATryThatIsFreeNoMoreTakesNothing) {
  send_msg_28_17(ActivityMenu::Pumpkin);
  pass(0.3f);
  page("ActivityPumpkin").find("cell5")->tap();
  tap("免 费");
  pass(4);
  constexpr int ofRewards = 33859;
  shown(ofRewards)->tap();
  pass(0.1f);
  pumpkins->free = true;  // the player has read this before the server stopped answering
  // The page shows "免 费" again after this, and the next tap finds the button by these words. The
  // server still knows that the free try is gone, so it must refuse and not charge the price
  // instead.
  pumpkinsChanged();
  const std::int64_t before = PlayerPool.getHero()->dwZhuGold;
  page("ActivityPumpkin").find("cell5")->tap();
  tap("免 费");
  pass(0.3f);
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, before);
  EXPECT_TRUE(reads("消 除")) << "he reads the price";
}

TEST_F(Festivals, PumpkinsTellOfQuestsThatCanBeClaimed) {
  const auto waits = [] { return ActivityInfo->hasDot(ActivityMenu::Pumpkin); };
  pumpkinQuestLog->clear();
  // This flag stays set for the rest of the test. Once quests have been told they decide alone, or
  // the first two cases below would still expect a dot.
  for (const int mainId : ActivityInfo->openIn(ActivityMenu::Pumpkin)) ActivityInfo->running[mainId].hasdot = true;
  EXPECT_TRUE(waits()) << "the server says so, and nothing else is known";
  festivals::PumpkinQuests told;
  auto& quest = *told.add_quests();
  for (const auto& [id, status, expected] : {std::tuple(1, 0, false), {99, 1, false}, {1, 1, true}}) {
    quest.set_nquestid(id);  // the table has no row 99
    quest.set_nstatus(status);
    tell(told);
    EXPECT_EQ(waits(), expected) << id;
  }
}

TEST_F(Festivals, PumpkinsOfAnEarlierVisitBringNothingAgain) {
  send_msg_28_17(ActivityMenu::Pumpkin);
  pass(0.3f);
  page("ActivityPumpkin").find("cell5")->tap();
  tap("免 费");
  pass(0.5f);
  findScreen("ActivityPumpkin")->close();                    // the player closes the page before he sees what he has won
  player->on<festivals::QueryPumpkins>([](const auto&) {});  // the server answers late
  send_msg_28_17(ActivityMenu::Pumpkin);
  pass(0.3f);
  page("ActivityPumpkin").find("cell5")->tap();
  // The late answer, here an empty board. Prizes kept from the closed page would be shown in the
  // four seconds after it.
  tell(festivals::Pumpkins());
  pass(4);
  EXPECT_FALSE(reads("恭喜获得"));
}

TEST_F(Festivals, ARefusalGivesTheBoardBackAtOnce) {
  int tries = 0;
  player->on<festivals::SmashPumpkins>([&](const auto&) {
    ++tries;
    refuse(*player, Refusal::notPossible);
  });
  send_msg_28_17(ActivityMenu::Pumpkin);
  pass(0.3f);
  page("ActivityPumpkin").find("cell5")->tap();
  // The pumpkin is chosen once for both rounds. The second try gets through after 0.3 seconds only
  // if the refusal frees the board and leaves the choice as it was.
  for (int i = 0; i < 2; ++i) {
    tap("免 费");
    pass(0.3f);
  }
  EXPECT_EQ(tries, 2);
}

TEST_F(Festivals, APrizeNeedsAnAddress) {
  PushUI(UI_Player_FillInInfo(7));
  tap("确 定");
  pass(0.1f);
  EXPECT_TRUE(reads("请填写姓名"));
  type("name", "李四");
  // Blanks alone count as no number.
  type("phone", "  ");
  tap("确 定");
  pass(0.1f);
  EXPECT_TRUE(reads("请填写联系号码"));
  type("phone", "１３８００００００００");
  type("contact", "weixin");
  player->on<festivals::PrizeContact>([](const festivals::PrizeContact& sent) {
    // type() adds to what is in the field, so the two blanks from before stand in front of the
    // number. Full-width digits are accepted and sent as they were typed.
    EXPECT_EQ(sent.name() + "," + sent.phone() + "," + sent.contact(), "李四,  １３８００００００００,weixin");
    return Refusal::notThere;  // the player doesn't own this prize
  });
  tap("确 定");
  pass(0.2f);
  ASSERT_TRUE(isOpen("Player_FillInInfo"));
  EXPECT_EQ(text("contact"), "weixin") << "a refusal mustn't cost him what he has typed";
}

TEST_F(Festivals, APrizeVoucherAsksForTheAddress) {
  // Goes through a copy, since taking attachments may change the list of letters during the loop.
  for (const MailRecord& letter : std::vector(MailInfo->mailList)) takeAttachments(letter.id);
  pass(0.2f);
  const auto vouchers = [] {
    Items found = PackageInfo.getBagGoodsList();
    std::erase_if(found, [](const ItemRecord& item) { return item.dwBaseID != 804720; });
    return found;
  };
  // There must be exactly one, for the first is used below and the bag has to be without any at
  // the end.
  ASSERT_EQ(vouchers().size(), 1u);
  PushUI(UI_BagItem_GainAllBysItem(vouchers()[0]));
  pass(0.2f);
  tap("使用");
  pass(0.2f);
  ASSERT_TRUE(isOpen("Player_FillInInfo"));
  type("name", "李四");
  type("phone", "13800000000");
  type("contact", "weixin");
  tap("确 定");
  pass(0.2f);
  EXPECT_THAT(vouchers(), testing::IsEmpty());
}

TEST_F(Festivals, EachPageTellsTheTimeInItsOwnWords) {
  const std::pair<int, const char*> over[] = {
      {PageType::giftShop, "剩余时间：0秒"}, {PageType::luckyBag, "剩余时间：0秒"}, {PageType::nianMonster, "剩余时间：0秒"},
      {PageType::callBoss, "剩余时间：0秒"}, {PageType::prayer, "活动倒计时：0"},   {PageType::anniversaryGift, "剩余时间：0"}};
  for (const auto& [pageType, told] : over) {
    open(pageType, ActivityMenu::NewYear);
    activities::ActivityDetail ended;
    for (const int mainId : ActivityInfo->openIn(ActivityMenu::NewYear))
      if (pageTypeOf(mainId) == pageType) ended.set_subid(mainId);
    ended.set_begintime(1'700'000'000);
    // One second long and begun far in the past of the server's clock, so the countdown stands at
    // zero, which the pages word differently.
    ended.set_duretime(1);
    tell(ended);
    EXPECT_EQ(words(page("NewYearActivity"), "time left"), told) << pageType;
    findScreen("NewYearActivity")->close();
  }
}

TEST_F(Festivals, AQuestionEndsWithItsActivityAlsoWhereOthersGoOn) {
  open(PageType::giftShop, ActivityMenu::NewYear);
  tap(Tag("buy all"));
  pass(0.2f);
  ASSERT_TRUE(isOpen("CommonTipBox"));
  activities::RunningActivities others;
  for (const int mainId : ActivityInfo->openIn(ActivityMenu::NewYear)) {
    // The message lists what is running, so leaving the gift shop out means that it has ended. Its
    // question has to go, while the screen stays for the other activities.
    if (pageTypeOf(mainId) == PageType::giftShop) continue;
    activities::ActivityRow& row = *others.add_rows();
    row.set_subid(mainId);
    row.set_isopen(true);
  }
  tell(others);
  EXPECT_FALSE(isOpen("CommonTipBox"));
  EXPECT_TRUE(isOpen("NewYearActivity"));
}

TEST_F(Festivals, WhoHasRechargedCanBuyAtOnce) {
  open(PageType::prayer, ActivityMenu::NewYear);
  const NodeRef buy = page("NewYearPray").find("buy1");
  const auto have = [](std::int64_t ingots) {
    PlayerPool.getHero()->dwZhuGold = ingots;
    // Tells the open page that the hero has changed. The button is the same node throughout, so it
    // has to follow without a new visit.
    heroChanged();
  };
  have(0);
  EXPECT_FALSE(buy->touchable());
  have(100'000);
  EXPECT_TRUE(buy->touchable());
}

TEST_F(Festivals, GoodsAtOneYuanStandInARow) {
  open(PageType::oneYuan, ActivityMenu::Festval);
  EXPECT_TRUE(reads("原价 280元宝") && reads("现价 10元宝"));
  constexpr char name[] = "Activity_Festval_OneDollar";
  Node& shop = page(name);
  EXPECT_FALSE(shop.find("earlier")->visible());
  EXPECT_TRUE(shop.find("later")->visible());
  row(name, 0, "offers")->find("claim")->tap();
  pass(0.2f);
  EXPECT_FALSE(row(name, 0, "offers")->find("claim")->visible());
  EXPECT_TRUE(row(name, 0, "offers")->find("stamp")->visible());
  // At the start there is nothing earlier to scroll to, at the end nothing later, so the two
  // arrows change places.
  shop.find<List>("offers")->toEnd();
  pass(0.1f);
  EXPECT_TRUE(shop.find("earlier")->visible());
  EXPECT_FALSE(shop.find("later")->visible());
}

TEST_F(Festivals, AnOperatorsStampNeedsNoWords) {
  // Has to be there before the page opens, as the stamp picks between the operator's picture and
  // its own words when it is built.
  write("res/UIEditor/Ostrel/jingcaihuodong2/yigoumai.png", plainPicture(120, 76));
  open(PageType::oneYuan, ActivityMenu::Festval);
  row("Activity_Festval_OneDollar", 0, "offers")->find("claim")->tap();
  pass(0.2f);
  const NodeRef stamp = row("Activity_Festval_OneDollar", 0, "offers")->find("stamp");
  EXPECT_TRUE(stamp->visible() && stamp->childNamed("drawn"));
  EXPECT_FALSE(reads("已购买"));
}

}  // namespace
