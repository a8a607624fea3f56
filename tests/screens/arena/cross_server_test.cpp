// The hub for events of several servers, and the arenas in it.
#include "base/colours.h"
#include "base/globals.h"
#include "base/server_clock.h"
#include "client.h"
#include "engine/list.h"
#include "player.h"
#include "proto/contests.pb.h"
#include "proto/fight.pb.h"
#include "screens/arena.h"
#include "screens/arena/tier_badge.h"
#include "screens/start.h"
#include "slow_line.h"
#include "state/contests.h"
#include "state/disordered_realm.h"
#include "state/fighting.h"
#include "state/friends.h"
#include "state/mail.h"
#include "state/resources.h"
#include "state/timed_events.h"
#include "test_server.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag yes = "yes", no = "no";
constexpr int closeQuestion = 27444;
constexpr Tag robots = "robots", buy = "buy", closeHub = "close";

class CrossServer : public Client {
 protected:
  CrossServer() { enterPracticeWorld(); }

  // The assertion leaves only this helper when the hub fails to open; the calling test continues.
  void openHub() {
    PushUI(UI_AcrossServer_Slot());
    pass(0.1f);
    ASSERT_TRUE(isOpen("AcrossServer_Slot"));
  }
  void enterRoom(std::string_view name) {
    openHub();
    tap(name);
    pass(0.7f);
  }
  // Sets the hero's standing, as if the server had sent it.
  void stands(OneVOneRecord standing) {
    *OneVOneInfo = std::move(standing);
    // The record is replaced as a whole, so members that a test doesn't name fall back to their
    // defaults. Screens that are already open follow only after this call.
    contestsChanged();
  }
  // Puts the opening one hour short of the given number of full days: for 3 days it lies 71 hours
  // back.
  void serverIsOpenFor(int days) { server.opened = server.time() - days * 86'400 + 3600; }
};

TEST_F(CrossServer, TheHubOpensOnWhatIsRunning) {
  openHub();
  EXPECT_TRUE(isOpen("OneVOne_Main")) << "an arena is open all day";
  EXPECT_TRUE(reads("荣誉值：" + std::to_string(heldOf(GRT_HONOUR))));
  tap("卧龙山庄");
  EXPECT_TRUE(isOpen("WolongVilla_Main"));
  EXPECT_TRUE(reads("卧龙积分：" + std::to_string(heldOf(GRT_VILLA))) && reads("积分兑换"));
  findScreen("AcrossServer_Slot")->close();
  EXPECT_FALSE(isOpen("WolongVilla_Main") || isOpen("OneVOne_Main"));

  // With the villa named as running, the hub must prefer it to the arena that opened first above.
  ActivityState->crossServer = {BS_AT_WOLONGVILLA};
  openHub();
  EXPECT_TRUE(isOpen("WolongVilla_Main")) << "it closes soon";
  // At exactly this number of days the arenas are still closed for one more day. The refused tap
  // must leave the villa's page in place; one day later the same tap succeeds.
  serverIsOpenFor(globalValue(Global::serverDaysWithoutContests));
  tap("跨服竞技");
  EXPECT_TRUE(reads("距离活动开启还剩1天"));
  EXPECT_FALSE(isOpen("OneVOne_Main"));
  EXPECT_TRUE(reads("积分兑换")) << "the villa is still there";
  serverIsOpenFor(globalValue(Global::serverDaysWithoutContests) + 1);
  tap("跨服竞技");
  EXPECT_TRUE(isOpen("OneVOne_Main"));
}

// Seven steps of a day meet each weekday once. The hub stays open all the while, so the cover has
// to come and go without a new opening.
TEST_F(CrossServer, EachArenaOpensOnItsDaysAlsoBeforeTheEyesOfWhoWaits) {
  openHub();
  for (int day = 0; day < 7; ++day) {
    EXPECT_EQ(shows("cover1"), !contestTakesPlaceToday(OA_ThreeVersus)) << "after " << day << " days";
    server.set(server.clock() + 24 * 60 * 60);
    pass(0.4f);
  }
}

// The clock moves on in quarters of an hour until the calendar calls the villa active, so the test
// doesn't depend on the hour at which it starts. The loop would not end if the calendar never did.
TEST_F(CrossServer, TheVillaIsOpenAtItsHours) {
  openHub();
  tap("卧龙山庄");
  tap("进入山庄");
  EXPECT_TRUE(reads("活动未开启"));
  while (!EventCalendar::activityIsActive(mydb_huodong_tbl[OA_BSWOLONGVILLA])) server.set(server.clock() + 900);
  pass(5.1f);
  tap("进入山庄");
  pass(0.5f);
  EXPECT_EQ(Map_GetNowMapData().MapID, 2101);
  EXPECT_FALSE(isOpen("AcrossServer_Slot"));
}

TEST_F(CrossServer, PointsAreSpentInTheirOwnShops) {
  openHub();
  tap("荣誉兑换");
  EXPECT_FALSE(isOpen("AcrossServer_Slot"));
  EXPECT_TRUE(isOpen("shopMain") && reads("荣誉商城"));
  findScreen("shopMain")->close();
  // Going to a shop has closed the hub, so it has to be opened again for the second shop.
  openHub();
  tap("卧龙山庄");
  tap("积分兑换");
  EXPECT_TRUE(isOpen("shopMain"));
  EXPECT_FALSE(reads("暂无商品"));
}

TEST_F(CrossServer, ASearchGoesOnWithoutTheHub) {
  enterRoom("王者竞技场");
  const Node& start = *shown("start");
  // Taken before the first tap, because that tap changes the caption. The second touch then hits
  // the same spot, where cancelling is offered by now, and must not end the search.
  const Vec2 button = start.screenPoint(start.centre());
  tap(start);
  pass(0.2f);
  touch(button);  // a second tap, before the player can have read the new caption
  pass(0.5f);
  EXPECT_TRUE(reads("正在搜寻对手") && reads("取消匹配"));
  // Moves the beginning 75 seconds back, which has to be read as 01:15 without waiting that long.
  ThreeVersusInfo->searches[soloMatch] = runTime() - 75;
  pass(0.4f);
  EXPECT_TRUE(reads("01:15"));
  tap(robots);
  EXPECT_TRUE(reads("需先取消匹配"));
  tap(closeHub);
  EXPECT_TRUE(reads("最小化不会中断匹配"));
  tap("最小化");
  EXPECT_FALSE(isOpen("AcrossServer_Slot"));
  EXPECT_TRUE(ThreeVersusInfo->searches.contains(soloMatch));
  pass(1);
  EXPECT_TRUE(reads("正在匹配")) << "says the icon of the hub";
  openHub();
  pass(0.4f);
  // The last digit is left open: about two seconds have passed since 01:15, and the search kept
  // its beginning while the hub was closed.
  EXPECT_TRUE(reads("正在搜寻对手") && reads("01:1")) << "it has counted on";
  tap(closeHub);
  tap("退  出");
  EXPECT_TRUE(ThreeVersusInfo->searches.empty());
  // An emptied list on the client isn't enough. Opponents who still came within these seconds
  // would show that the server went on searching.
  pass(8);
  EXPECT_FALSE(isOpen("OneByOne_Enter"));
}

TEST_F(CrossServer, AHeroOnHisWayLeavesTheHubAndItsQuestionOpen) {
  seekOpponents(soloMatch);
  pass(0.1f);
  openHub();
  tap(closeHub);
  // The hero changes the map while the question is open; its answer still has to end the search
  // and close the hub.
  enterMap(1402, {20, 20});
  tap("退  出");
  EXPECT_TRUE(ThreeVersusInfo->searches.empty());
  EXPECT_FALSE(isOpen("AcrossServer_Slot"));
}

TEST_F(CrossServer, AClosingArenaEndsTheSearchOnTheScreen) {
  enterRoom("歧路峡谷");
  tap("单人匹配");
  pass(0.5f);
  ASSERT_TRUE(reads("正在搜寻对手"));
  EXPECT_FALSE(shown("as team")->touchable()) << "he can't look for a team as well";
  const double now = server.clock();
  server.set(now + 4 * 86'400);  // a Tuesday, when the arena for teams of three is closed
  // Makes sure that the moved clock really has reached a closed day, or the expectations below
  // would prove little.
  ASSERT_FALSE(contestIsOpen(OA_ThreeVersus));
  pass(0.4f);
  EXPECT_TRUE(reads("活动已结束") && reads("单人匹配"));
  EXPECT_FALSE(reads("正在搜寻对手"));
  findScreen("AcrossServer_Slot")->close();
  // Removed by hand, so that the reopened hub shows the arenas instead of a search.
  ThreeVersusInfo->searches.clear();
  openHub();
  EXPECT_TRUE(reads("周一、周三、周五至周日")) << "the closed arena says when it is open";
  tap("歧路峡谷");
  pass(0.7f);
  EXPECT_FALSE(reads("单人匹配"));
  // Waits longer than a search usually takes in these tests, to show that the server has dropped
  // it too.
  pass(16);
  EXPECT_FALSE(isOpen("OneByOne_Enter")) << "the server seeks no longer, either";
}

TEST_F(CrossServer, TheEndOfOneSearchLeavesTheOtherAlone) {
  enterRoom("王者竞技场");
  // Begins the solo search first. The one for teams of three then gets its own entry and its own
  // time, and cancelling it must leave this one running.
  tap(Tag("start"));
  pass(0.2f);
  tap(Tag("back"));
  pass(0.7f);
  tap("歧路峡谷");
  pass(0.7f);
  tap("单人匹配");
  pass(0.5f);
  EXPECT_TRUE(reads("00:00")) << "its time begins now";
  tap("取消匹配");
  pass(0.5f);
  EXPECT_TRUE(reads("单人匹配"));
  findScreen("AcrossServer_Slot")->close();
  pass(1);
  EXPECT_TRUE(reads("正在匹配")) << "the other one goes on";
  openHub();
  EXPECT_TRUE(reads("正在搜寻对手") && reads("王者竞技场"));
  tap(closeHub);
  EXPECT_TRUE(reads("最小化不会中断匹配"));
  tap("最小化");
  // Looks once a second for up to six seconds and stops as soon as the opponents are announced.
  for (int seconds = 0; seconds < 6 && !isOpen("OneByOne_Enter"); ++seconds) pass(1);
  EXPECT_TRUE(isOpen("OneByOne_Enter"));
  // Finding opponents ends the search as well, so no entry may stay behind.
  EXPECT_TRUE(ThreeVersusInfo->searches.empty());
}

TEST_F(CrossServer, NobodyIsAskedAboutASearchThatIsOver) {
  seekOpponents(soloMatch);
  pass(0.2f);
  openHub();
  tap(closeHub);
  ASSERT_TRUE(reads("最小化不会中断匹配"));
  // The search ends while he is being asked about it. The question has lost its subject and closes
  // by itself, but the hub stays.
  endSearch(soloMatch);
  pass(0.1f);
  EXPECT_FALSE(isOpen("CommonTipBox"));
  EXPECT_TRUE(isOpen("AcrossServer_Slot"));
}

TEST_F(CrossServer, WhoLeavesTheHubEndsAllHisSearches) {
  seekOpponents(soloMatch);
  seekOpponents(threesMatch);
  pass(0.2f);
  ASSERT_EQ(ThreeVersusInfo->searches.size(), 2u);
  openHub();
  tap(closeHub);
  tap("退  出");
  EXPECT_TRUE(ThreeVersusInfo->searches.empty());
  // Checked each second, because the announcement lasts only a few seconds and could come and go
  // before a single check at the end.
  for (int seconds = 0; seconds < 8; ++seconds, pass(1)) EXPECT_FALSE(isOpen("OneByOne_Enter"));
}

TEST_F(CrossServer, AFighterHasOneTierEverywhere) {
  enterRoom("歧路峡谷");
  tap("排行榜");
  pass(0.7f);
  // The ranking and the team page further down get the tier of the same fighter separately, and
  // both have to arrive at the same words.
  ASSERT_TRUE(rowOf("沐晚晴") && withWords("武圣-3星", *rowOf("沐晚晴")));
  tap("返回");
  pass(0.7f);
  tap("组队匹配");
  pass(0.7f);
  tap("邀请好友");
  pass(0.7f);
  tap("沐晚晴");
  pass(4);
  EXPECT_TRUE(reads("武圣-3星"));
}

TEST_F(CrossServer, OpponentsMayBeRobots) {
  enterRoom("王者竞技场");
  tap(robots);
  EXPECT_TRUE(reads("匹配时间过长"));
  // Declining keeps the robots allowed. Only switching them off needs a confirmation; switching
  // them on again below takes effect at once.
  tap(no);
  EXPECT_TRUE(opponentsWanted->robots[0]);
  tap(robots);
  tap(yes);
  EXPECT_FALSE(opponentsWanted->robots[0]);
  tap(robots);
  EXPECT_TRUE(opponentsWanted->robots[0]) << "without a question";
  tap(robots);
  tap(yes);
  tap(Tag("start"));
  // With robots an opponent is there within ten seconds in the other tests. Without them the
  // search has to last longer than that, but end within the six seconds that follow.
  pass(10);
  EXPECT_FALSE(isOpen("OneByOne_Enter")) << "players are found later, as he has read";
  EXPECT_TRUE(soon(6, [] { return isOpen("OneByOne_Enter"); }));
}

TEST_F(CrossServer, AttemptsRunOutAndAreBought) {
  // Nine purchases are made and ten are the limit, as the missing button at 10 shows below. One is
  // left, so the plus can't raise the number above 1.
  stands({.nTimes = 0, .nBuyTimes = 9});
  enterRoom("王者竞技场");
  EXPECT_TRUE(reads("排位次数：0次"));
  tap(buy);
  EXPECT_TRUE(reads("购买挑战次数：1") && reads("未使用的次数会在0点被重置"));
  tap(Tag("plus"));
  EXPECT_TRUE(reads("购买挑战次数：1")) << "there is but one left";
  findScreen("OneVOne_Buy")->close();
  stands({.nTimes = 1, .nBuyTimes = 10});
  EXPECT_FALSE(shows(buy));

  stands({.nTimes = 1, .nBuyTimes = 2});
  tap(buy);
  tap(Tag("plus"));
  EXPECT_EQ(text("price"), std::to_string(2 * static_cast<int>(globalValue(Global::contestBoutPrice))));
  const std::int64_t ingots = heldOf(GRT_YB);
  tap(Tag("take"));
  pass(0.2f);
  EXPECT_EQ(heldOf(GRT_YB), ingots - 2 * static_cast<int>(globalValue(Global::contestBoutPrice)));
  EXPECT_TRUE(isOpen("OneVOne_Buy"));
  EXPECT_EQ(OneVOneInfo->nBuyTimes, 2);
  // Drawing the page again must not reset the chosen number 2. The next standing leaves a single
  // purchase, and only that brings the number down to 1.
  contestsChanged();  // for example, an invitation has arrived
  EXPECT_TRUE(reads("购买挑战次数：2")) << "what he has chosen stays";
  stands({.nBuyTimes = 9});
  EXPECT_TRUE(reads("购买挑战次数：1")) << "as far as there is as much";
}

TEST_F(CrossServer, TheStreakIsWrittenInChineseNumerals) {
  // Each digit is an image of its own and 10 is one of them: 13 becomes 10 and 3, 20 becomes 2 and
  // 10, 35 becomes 3, 10 and 5. A single victory shows no streak.
  const std::pair<int, std::vector<const char*>> cases[] = {
      {1, {}}, {2, {"2"}}, {10, {"10"}}, {13, {"10", "3"}}, {20, {"2", "10"}}, {35, {"3", "10", "5"}}, {99, {"9", "10", "9"}}};
  for (const auto& [wins, digits] : cases) {
    stands({.nVictory = wins});
    enterRoom("王者竞技场");
    std::vector<std::string> shownDigits;
    for (int place = 0; place < 3; ++place)
      if (const NodeRef image = shown(nth("digit", place))) shownDigits.push_back(dynamic_cast<Image&>(*image).path());
    // Stops here if the counts differ, since the loop below uses one index for both lists.
    ASSERT_EQ(shownDigits.size(), digits.size()) << wins;
    for (std::size_t i = 0; i < digits.size(); ++i)
      EXPECT_TRUE(shownDigits[i].ends_with(std::string("/") + digits[i] + ".png")) << wins;
    // Each round opens the hub anew through enterRoom, so the old one has to go first.
    findScreen("AcrossServer_Slot")->close();
  }
}

TEST_F(CrossServer, ASeasonsRewardWaitsInItsChest) {
  constexpr int hudDot = 28481, claim = 9063;
  EXPECT_TRUE(shows(hudDot));
  enterRoom("王者竞技场");
  // The standing keeps a row of the table, while the chests are numbered by tier, so the row has
  // to be translated first.
  const int tier = mydb_kuafujingji_tbl[OneVOneInfo->nLastIndex]["段位编号"];
  for (int chest = 1; chest <= 6; ++chest) EXPECT_EQ(shows(nth("chest dot", chest)), chest == tier) << chest;
  // The next higher chest can be looked into but not claimed. This needs a practice hero whose
  // last tier isn't the highest.
  tap(nth("chest", tier + 1));
  EXPECT_TRUE(reads("赛季结束即可领取段位奖励"));
  EXPECT_FALSE(shown(claim)->touchable()) << "another tier's";
  findScreen("OneVOne_SeasonReward")->close();
  tap(nth("chest", tier));
  const std::int64_t honour = heldOf(GRT_HONOUR);
  tap(claim);
  pass(0.2f);
  EXPECT_GT(heldOf(GRT_HONOUR), honour);
  EXPECT_FALSE(shows(nth("chest dot", tier)));
  // With the reward claimed, the dot outside the hub has to vanish too.
  findScreen("AcrossServer_Slot")->close();
  EXPECT_FALSE(shows(hudDot));
}

// The row last reached is used to look up the table, so a number five rows beyond its end has to
// be brought back to the last row.
TEST_F(CrossServer, ASeasonAboveTheTableIsPaidAsItsHighest) {
  const int highest = static_cast<int>(mydb_kuafujingji_tbl.size());
  contests::Standing told;
  told.set_nlastindex(highest + 5);
  told.set_bprize(true);
  player->reply(told);
  pass(0.1f);
  EXPECT_EQ(OneVOneInfo->nLastIndex, highest);
}

TEST_F(CrossServer, TheRankingMarksTheHero) {
  enterRoom("王者竞技场");
  tap("排行榜");
  pass(0.2f);
  ASSERT_TRUE(isOpen("OneVOne_Rank"));
  EXPECT_TRUE(reads("武圣-5星") && reads("赛季排位：14场"));
  const std::string own = PlayerPool.getHero()->fullname;
  // Replaces the ranking by a list with the hero alone, so whatever stays from the practice list
  // would be seen.
  seasonRankingTold({{own, 5, 3, 4}});
  EXPECT_TRUE(reads(own) && reads("道士") && reads("豪侠-1星"));
  EXPECT_FALSE(reads("武圣-5星")) << "the new list replaces the old one";
  tap("返回");
  EXPECT_TRUE(shows("start"));
  tap("排行榜");
  // Leaves the arenas right after asking for the ranking. The answer arrives on another tab and
  // must not pull him back.
  tap("卧龙山庄");
  pass(0.3f);
  EXPECT_TRUE(reads("积分兑换")) << "he has gone on before the answer came";
}

TEST_F(CrossServer, OnMondayTheRewardOfTheLastSeasonWaits) {
  // The reward that waits from the beginning is claimed first, or bPrize would be true before the
  // new week starts.
  claimSeasonReward();
  pass(0.2f);
  useTestClock(server.time() + 2 * 24 * 60 * 60);
  pass(2);
  EXPECT_FALSE(OneVOneInfo->bPrize) << "it is Sunday";
  useTestClock(server.time() + 24 * 60 * 60);
  pass(2);
  EXPECT_TRUE(OneVOneInfo->bPrize);
  EXPECT_EQ(OneVOneInfo->nLastIndex, OneVOneInfo->nIndex);
  // A week without a bout: the unclaimed reward keeps waiting, as the check below shows.
  useTestClock(server.time() + 7 * 24 * 60 * 60);
  pass(2);
  EXPECT_TRUE(OneVOneInfo->bPrize) << "he hasn't fought since";
  // One bout is enough to take part in the season, even if he leaves it at once. The Monday after
  // then brings a new reward, and the old unclaimed one is paid out to make room.
  seekOpponents(soloMatch);
  pass(10);
  send(fight::LeaveInstance());
  pass(0.5f);
  const std::int64_t honour = heldOf(GRT_HONOUR);
  useTestClock(server.time() + 7 * 24 * 60 * 60);
  pass(2);
  EXPECT_TRUE(OneVOneInfo->bPrize);
  EXPECT_GT(heldOf(GRT_HONOUR), honour) << "he gets the reward whose place the new one takes";
}

TEST_F(CrossServer, ABoutThatGoesOnPastMidnightBelongsToTheDayBefore) {
  // A copy of the standing before the first bout, as the later values are compared with a day on
  // which nothing was fought.
  const OneVOneRecord fresh = *OneVOneInfo;
  const auto firstBouts = [] { return std::ranges::count(MailInfo->mailList, "首战奖励", &MailRecord::title); };
  seekOpponents(soloMatch);
  pass(10);
  // The clock may move only once he is inside the arena, because the bout has to begin before
  // midnight and end after it.
  ASSERT_EQ(Map_GetNowMapData().MapID, 1321);
  useTestClock(server.time() + 24 * 60 * 60);
  pass(2);
  send(fight::LeaveInstance());
  pass(0.5f);
  EXPECT_EQ(firstBouts(), 1);
  // The attempt was taken from the day before, so the new day still has its full number. Only the
  // second bout lowers it by one and brings the second mail.
  EXPECT_EQ(OneVOneInfo->nTimes, fresh.nTimes);
  EXPECT_EQ(OneVOneInfo->nMultiCount, fresh.nMultiCount);
  seekOpponents(soloMatch);
  pass(10);
  send(fight::LeaveInstance());
  pass(0.5f);
  EXPECT_EQ(firstBouts(), 2);
  EXPECT_EQ(OneVOneInfo->nTimes, fresh.nTimes - 1);
}

TEST_F(CrossServer, AnotherSeasonBeginsBeforeHisEyes) {
  enterRoom("王者竞技场");
  stands({.nIndex = 2, .nRank = 70});
  EXPECT_TRUE(reads("70/120"));
  tap(Tag("season"));
  ASSERT_TRUE(isOpen("OneVOne_Season"));
  // The standing falls from row 2 to row 1 while another page covers the arena. On return both
  // numbers must be new: 20 of 60, not 70 of 120.
  stands({.nIndex = 1, .nRank = 20});
  tap("返回");
  EXPECT_TRUE(reads("20/60"));
}

TEST_F(CrossServer, StarsAndPointsFollowTheLadder) {
  const int last = static_cast<int>(mydb_kuafujingji_tbl.size());
  EXPECT_EQ(pointsProgress(1, 20), "20/60");
  // Above the last row there is no next goal, so a word takes the place of the second number.
  EXPECT_EQ(pointsProgress(last, 1500), "1500/已满");
  const TierBadge badge;
  // Draws the row and writes its visible stars as signs, a lit one as an asterisk and an unlit one
  // as a dash. The length therefore tells how many stars the tier has: row 2 gives two lit stars
  // of three, row 7 one of four.
  const auto lit = [&](int row) {
    badge.draw(row);
    std::string stars;
    for (int star = 0; star < 5; ++star) {
      const Ref<Image> image = badge.widget<Image>(nth("star", star));
      if (image->visible()) stars += image->path().ends_with("star1.png") ? '*' : '-';
    }
    return stars;
  };
  EXPECT_EQ(lit(2), "**-");
  EXPECT_EQ(lit(7), "*---");
  EXPECT_EQ(lit(19), "*****");
  EXPECT_EQ(lit(last), "") << "the highest tier counts them";
  EXPECT_TRUE(badge.widget("highest")->visible());
}

TEST_F(Client, ATierIsCalledWhatTheOperatorCallsIt) {
  // The table is written before the badge is drawn and gives row 2 a name of its own, so a name
  // fixed in the program would be noticed.
  writeTable("kuafujingji", "编号,段位编号,星级,段位,积分\n1,1,1,游侠,0\n2,2,1,侠圣,60\n");
  const TierBadge badge;
  badge.draw(2);
  EXPECT_EQ(badge.widget<Label>("tier name")->text(), "侠圣");
}

TEST_F(CrossServer, ABoutIsFoughtAndPaid) {
  enterRoom("王者竞技场");
  tap("开始匹配");
  soon(8, [&] { return isOpen("OneByOne_Enter"); });
  EXPECT_TRUE(reads("匹配成功") && reads("3s后进入角斗场"));
  pass(2.5f);
  ASSERT_EQ(Map_GetNowMapData().MapID, 1321);
  EXPECT_FALSE(isOpen("AcrossServer_Slot")) << "it would cover the fight";
  // While the fighters still wait for the beginning, no end is known and no time may be shown.
  EXPECT_FALSE(reads("决斗剩余时间"));
  pass(10);
  // The last digit is left open, so any second from 02:40 to 02:49 will do.
  EXPECT_TRUE(reads("决斗剩余时间 02:4"));
  tap("退出");
  EXPECT_TRUE(reads("中途退出会判定为失败,是否确定？"));
  // Read before he confirms, because leaving already takes the attempt away.
  const int attempts = OneVOneInfo->nTimes;
  tap(yes);
  pass(0.5f);
  EXPECT_NE(Map_GetNowMapData().MapID, 1321);
  EXPECT_EQ(OneVOneInfo->nTimes, attempts - 1) << "it counts as lost";
  EXPECT_FALSE(isOpen("OneVOne_Inside"));
}

TEST_F(CrossServer, OpponentsWaitUntilHeHasLeftADungeon) {
  seekOpponents(soloMatch);
  send_msg_19_32(false);
  pass(3);
  ASSERT_TRUE(isOpen("PeakFB_Inside"));
  // Longer than an opponent usually needs, so the search would have taken him out of the dungeon
  // by now if it didn't wait.
  pass(12);
  EXPECT_TRUE(isOpen("PeakFB_Inside"));
  send(fight::LeaveInstance());
  pass(12);
  EXPECT_EQ(Map_GetNowMapData().MapID, 1321);
}

TEST_F(CrossServer, AVictoryBringsPointsAndHonour) {
  const OneVOneRecord before = *OneVOneInfo;
  const std::int64_t honour = heldOf(GRT_HONOUR);
  seekOpponents(threesMatch);
  pass(10);
  ASSERT_EQ(Map_GetNowMapData().MapID, 15002);
  EXPECT_TRUE(reads("敌方剩余3人") && reads("回春符"));
  // On his own the hero would walk and gather runes, and the count below could change for another
  // reason than the walk ordered here.
  setAutoFight(false);
  const std::size_t runes = ThreeVersusInfo->runes.size();  // the hero may have taken a rune by himself
  // The walk goes to the second rune, so there must be at least two.
  ASSERT_GT(runes, 1u);
  const MapCell rune = ThreeVersusInfo->runes[1];
  PlayerPool.getHero()->runByAStar(rune.x, rune.y);
  pass(3);
  EXPECT_EQ(ThreeVersusInfo->runes.size(), runes - 1) << "he has walked onto it";
  setAutoFight(true);
  // The fight has no fixed length; it is watched each second for two minutes at most.
  for (int seconds = 0; seconds < 120 && !isOpen("OneVOne_Reward"); ++seconds) pass(1);
  setAutoFight(false);
  ASSERT_TRUE(reads("获得胜利"));
  EXPECT_GT(OneVOneInfo->nRank, before.nRank);
  EXPECT_GT(heldOf(GRT_HONOUR), honour);
  EXPECT_EQ(OneVOneInfo->nVictory, before.nVictory + 1);
  EXPECT_EQ(MailInfo->mailList.front().title, "首战奖励") << "it was the day's first bout";
  tap("确定");
  pass(0.5f);
  EXPECT_EQ(Map_GetNowMapData().MapID, 1006);
}

TEST_F(CrossServer, TheTimeLeftInABout) {
  constexpr int arena = 1321;
  const auto ends = [](double time) {
    *presentBout = time;
    boutChanged();
  };
  enterMap(arena, {20, 20});
  // An end of 0 means that the time isn't known yet: the page is open but shows no clock.
  ends(0);
  EXPECT_TRUE(isOpen("OneVOne_Inside"));
  EXPECT_FALSE(reads("决斗剩余时间"));
  const struct {
    int left;
    std::string_view colour, words;
  } cases[] = {{32, COLOR_RICH::Green, "00:31"}, {31, COLOR_RICH::Red, "00:30"}, {-5, COLOR_RICH::Red, "00:00"}};
  // The clock reads one second less than the distance set: 32 gives 00:31 in green, 31 gives 00:30
  // in red. An end that has passed stays at 00:00 instead of going below it.
  for (const auto& [left, colour, words] : cases) {
    ends(static_cast<double>(server.time()) + left);
    const NodeRef time = findScreen("OneVOne_Inside")->root()->find("time");
    EXPECT_THAT(dynamic_cast<Label&>(*time).markup(), testing::HasSubstr(markup(24, colour, words))) << left;
  }
}

TEST_F(CrossServer, TheResultMayBeToldBeforeItsPoints) {
  // Unlike the fixture's method of the same name, this one sends the standing as a message, since
  // the order of the messages is what matters here.
  const auto stands = [](int before, int now) {
    contests::Standing standing;
    standing.set_lastrank(before);
    standing.set_nrank(now);
    player->reply(standing);
  };
  stands(470, 508);
  player->reply(contests::Bout());
  contests::BoutOver over;
  over.set_oldindex(9);
  player->reply(over);
  pass(0.1f);
  // The points won aren't told yet, so the result starts from 508, the latest known standing, and
  // not from 470. The next message then carries it on to 530.
  EXPECT_TRUE(reads("508/")) << "nothing of the bout before this one";
  stands(508, 530);
  pass(1);
  EXPECT_TRUE(reads("530/"));
}

TEST_F(CrossServer, TheResultOfABout) {
  // He has climbed from row 1 with 45 points to row 2 with 70. The result has to begin with the
  // old state, 45 of 60, and move on to 70 of 120.
  stands({.nIndex = 2, .nRank = 70, .lastRank = 45, .nMultiCount = 0});
  boutOver({.won = true, .bonuses = {1, 3, 5, 9}, .oldIndex = 1});
  EXPECT_TRUE(reads("获得胜利  +20"));
  EXPECT_TRUE(reads("绝杀  +5")) << "under the first line";
  EXPECT_FALSE(reads("连胜  +5")) << "the second column comes later";
  EXPECT_FALSE(reads("双倍荣誉"));
  EXPECT_TRUE(reads("45/60"));
  pass(1.3f);
  EXPECT_TRUE(reads("连胜  +5") && reads("遭遇强敌  +5"));
  EXPECT_TRUE(reads("70/120")) << "the points lead on to the next star";
  pass(9);
  EXPECT_FALSE(isOpen("OneVOne_Reward"));

  // Here the standing is still the old one when the result opens. The new one comes half a second
  // later, and the moving points must take it up.
  stands({.nIndex = 1, .nRank = 45, .lastRank = 45});
  boutOver({.won = true, .oldIndex = 1});
  pass(0.5f);
  EXPECT_TRUE(reads("45/60"));
  stands({.nIndex = 2, .nRank = 70, .lastRank = 45});
  pass(1.3f);
  EXPECT_TRUE(reads("70/120")) << "the points may be told behind the result";
  // Lets this result close by itself before the defeats are shown.
  pass(9);

  // What a defeat costs depends on the row: row 1 still gains 5 points, row 4 is protected and
  // loses none, and row 8 loses 5.
  const std::pair<int, const char*> losses[] = {{1, "参与奖励  +5"}, {4, "参与奖励  -0  (段位保护)"}, {8, "参与奖励  -5"}};
  for (const auto& [row, words] : losses) {
    boutOver({.oldIndex = row});
    EXPECT_TRUE(reads(words)) << row;
    findScreen("OneVOne_Reward")->close();
  }
}

TEST_F(TestServer, TheLastDoubledBoutIsShownAsSuchAlsoIfTheNewCountComesFirst) {
  contests::Standing standing;
  standing.set_nmulticount(1);
  tell(standing);
  contests::Bout bout;
  bout.set_endtime(server.time() + 100);
  tell(bout);
  // The count has dropped to 0 before the result arrives. Whether the honour is doubled must
  // therefore be remembered from the beginning of the bout.
  standing.set_nmulticount(0);
  tell(standing);
  contests::BoutOver over;
  over.set_bsuc(true);
  over.set_oldindex(1);
  tell(over);
  EXPECT_TRUE(reads("双倍荣誉"));
}

TEST_F(CrossServer, ATeamOfThree) {
  constexpr int requests = 48319;
  enterRoom("歧路峡谷");
  tap("组队匹配");
  pass(0.2f);
  ASSERT_TRUE(isOpen("ThreeVersus_Team"));
  EXPECT_TRUE(ThreeVersusInfo->isleader() && reads("未匹配") && reads("邀请好友"));
  // Gives another player time to ask for a place; the request is then answered from outside the
  // hub.
  pass(2.2f);
  findScreen("AcrossServer_Slot")->close();
  tap(requests);
  EXPECT_TRUE(reads("申请加入您的3v3队伍"));
  tap(yes);
  pass(0.2f);
  EXPECT_EQ(ThreeVersusInfo->members.size(), 2u);
  EXPECT_FALSE(shows(requests));
  ThreeVersusInfo->requests = {"甲", "乙"};
  contestsChanged();
  tap(requests);
  // The order changes while the question about the first name is open. Closing it has to remove
  // that name, not whoever stands first by now.
  ThreeVersusInfo->requests = {"乙", "甲"};
  tap(closeQuestion);
  EXPECT_THAT(ThreeVersusInfo->requests, testing::ElementsAre("乙")) << "who was asked about is turned away";
  pass(0.2f);

  constexpr int hudIcon = 4025666;
  pass(1);
  tap(hudIcon);
  EXPECT_TRUE(isOpen("ThreeVersus_Team")) << "whoever has a team sees it first";
  tap("开始匹配");
  pass(0.2f);
  EXPECT_TRUE(ThreeVersusInfo->searches.contains(teamMatch));
  tap("取消匹配");
  pass(0.2f);
  tap("离开队伍");
  pass(0.2f);
  EXPECT_FALSE(ThreeVersusInfo->isInTeam());
  EXPECT_TRUE(reads("绝地求生")) << "back among the arenas";
}

TEST_F(CrossServer, ATeamSeeksOnItsOwnPageAlone) {
  enterRoom("歧路峡谷");
  tap("组队匹配");
  pass(0.3f);
  tap("开始匹配");
  pass(0.3f);
  tap("返回");
  // The solo page must not offer a search next to the team's, and the caption for a team that
  // isn't searching would be wrong as well.
  EXPECT_FALSE(reads("单人匹配") || reads("未匹配")) << "the team seeks";
  tap("歧路峡谷");
  pass(0.3f);
  EXPECT_TRUE(isOpen("ThreeVersus_Team") && reads("正在搜寻对手"));
}

TEST_F(CrossServer, WhoeverReadsAnotherTabByNowIsLeftThere) {
  enterRoom("歧路峡谷");
  tap("组队匹配");
  // He changes the tab before the server has answered. The team is made all the same, but its page
  // waits until he comes back to the arenas.
  tap("卧龙山庄");
  pass(0.5f);
  ASSERT_TRUE(ThreeVersusInfo->isInTeam());
  EXPECT_TRUE(reads("积分兑换"));
  tap("跨服竞技");
  EXPECT_TRUE(reads("离开队伍"));
}

// The slow line is the first base, so it is set up before CrossServer's constructor enters the
// world.
class FarFromTheServer : OnSlowLine, public CrossServer {};
TEST_F(FarFromTheServer, WhoeverReadsAnotherPageOfTheArenaByNowIsLeftThere) {
  enterRoom("歧路峡谷");
  // The answer takes a second, so both taps below happen before it, and the two seconds passed
  // after them are enough for it to arrive.
  SlowLine::seconds = 1;
  tap("组队匹配");
  tap("排行榜");
  pass(2);
  ASSERT_TRUE(ThreeVersusInfo->isInTeam());
  EXPECT_TRUE(findScreen("OneVOne_Rank")->root()->onScreen());
}

TEST_F(CrossServer, AnyOfManyFriendsCanBeInvited) {
  enterRoom("歧路峡谷");
  tap("组队匹配");
  pass(0.2f);
  FriendRecords& friends = FriendInfo->lists[friendsList];
  // Fifty friends are more than fit on the page, so the list must stay within the screen's height
  // and scroll to the last one. The angle brackets in that name appear in their full-width form,
  // so they can't be taken for markup.
  friends.assign(49, {.szName = "侠客", .btState = 1});
  friends.push_back({.szName = "<最后>", .btState = 1});
  tap("邀请好友");
  const NodeRef words = shown("words");
  ASSERT_TRUE(words);
  EXPECT_LE(words->size().height, designSize.height);
  words->find<List>("words")->toEnd();
  tap("＜最后＞");
  EXPECT_TRUE(reads("已邀请＜最后＞"));
}

TEST_F(CrossServer, AnInvitationWaitsForItsAnswer) {
  // The button that declines elsewhere only puts the answer off here: both invitations stay.
  // Closing the question turns one of them away.
  constexpr int icon = 53375, later = no;
  ThreeVersusInfo->allInviteTeams = {{"沐晚晴", 4}, {"顾长风", 5}};
  contestsChanged();
  tap(icon);
  EXPECT_TRUE(reads("沐晚晴邀请您进行"));
  tap(later);
  EXPECT_EQ(ThreeVersusInfo->allInviteTeams.size(), 2u);
  tap(icon);
  tap(closeQuestion);
  EXPECT_EQ(ThreeVersusInfo->allInviteTeams.size(), 1u);
  tap(icon);
  tap(yes);
  pass(0.2f);
  EXPECT_TRUE(ThreeVersusInfo->isInTeam());
  EXPECT_FALSE(ThreeVersusInfo->isleader());
  EXPECT_TRUE(isOpen("ThreeVersus_Team")) << "where he meets the others";
  findScreen("AcrossServer_Slot")->close();
  EXPECT_FALSE(shows(icon));
}

TEST_F(CrossServer, TheLeaderReadsAtTheFreeSeatWhoAsksForIt) {
  enterRoom("歧路峡谷");
  tap("组队匹配");
  pass(2.5f);
  // Goes from the words of the request up to the seat that holds them, so that the button of this
  // seat is tapped and not that of the other free one.
  tap(*withWords("云中鹤影申请加入", stage())->parent()->find("invite"));
  EXPECT_TRUE(reads("申请加入您的3v3队伍"));
  tap(yes);
  pass(0.2f);
  EXPECT_EQ(ThreeVersusInfo->members.size(), 2u);
  EXPECT_TRUE(reads("邀请好友")) << "the third one is free";
}

TEST_F(CrossServer, WhoHasAcceptedAnInvitationFightsWithHisHosts) {
  seekOpponents(soloMatch);
  ThreeVersusInfo->allInviteTeams = {{"沐晚晴", 4}};
  answerThreeVersusInvitation();
  tap(yes);
  pass(0.2f);
  // Joining a team ends the search he had begun alone, or he could be called to two bouts.
  EXPECT_TRUE(ThreeVersusInfo->searches.empty()) << "no longer alone";
  pass(9);
  EXPECT_TRUE(reads("正在搜寻对手")) << "their leader has begun";
  // The leader's search needs time of its own before the bout for three begins.
  pass(9);
  ASSERT_EQ(Map_GetNowMapData().MapID, 15002);
  tap("退出");
  tap(yes);
  pass(1);
  EXPECT_FALSE(ThreeVersusInfo->isInTeam()) << "they have gone home";
}

TEST_F(CrossServer, WhoLeavesHisTeamNoLongerSeeksWithIt) {
  ThreeVersusInfo->members = {{.name = "沐晚晴"}, {.name = "顾长风"}};
  // Set by hand, as if the team's leader had begun the search; leaving must remove it together
  // with the members.
  ThreeVersusInfo->searches[teamMatch] = runTime();
  ASSERT_FALSE(ThreeVersusInfo->isleader());
  send_msg_2_223(TVOT_LEAVE);
  pass(0.2f);
  EXPECT_FALSE(ThreeVersusInfo->isInTeam());
  EXPECT_TRUE(ThreeVersusInfo->searches.empty());
}

TEST_F(CrossServer, WhoHasLeftHisTeamIsNotTakenToItsBout) {
  enterRoom("歧路峡谷");
  tap("组队匹配");
  pass(0.3f);
  tap("开始匹配");
  pass(0.3f);
  ASSERT_TRUE(ThreeVersusInfo->searches.contains(teamMatch));
  tap("离开队伍");
  // The server has to forget the search too, or he would be called to a bout of a team he no
  // longer belongs to.
  for (int seconds = 0; seconds < 8; ++seconds, pass(1)) EXPECT_FALSE(isOpen("OneByOne_Enter"));
}

TEST_F(CrossServer, NothingOfItOutlivesTheLogin) {
  ThreeVersusInfo->searches[soloMatch] = runTime();
  // Changed from its default, so that the check after the logout shows a reset and not merely an
  // untouched value.
  opponentsWanted->robots[0] = false;
  g_LogOutGame();
  EXPECT_TRUE(ThreeVersusInfo->searches.empty());
  EXPECT_TRUE(opponentsWanted->robots[0]);
  EXPECT_FALSE(OneVOneInfo->bPrize);
}

}  // namespace
