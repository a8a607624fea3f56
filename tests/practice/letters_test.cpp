// What pages promise to send by letter comes once, also to players who were away.
#include <algorithm>
#include <regex>

#include "base/server_clock.h"
#include "beginner.h"
#include "practice/editions.h"
#include "practice/recharges.h"
#include "practice/reward_lists.h"
#include "screens/offers.h"
#include "state/activities.h"
#include "state/animal_chess.h"
#include "state/day_packs.h"
#include "state/lucky_star.h"
#include "state/mail.h"
#include "state/shop.h"
#include "state/spirit_mine.h"
#include "state/welfare.h"

namespace {

constexpr int warrior = 0, day = 24 * 60 * 60;
constexpr int byLevel = 150, contestOfServers = 2301, spiritMine = 6001, skyWealth = 3301, luckyStar = 3201;  // activities

// The helpers look at the client's own list of mail, so a letter counts only once it has reached
// him.
struct PromisedLetters : BeginnersClient {
 protected:
  static long count(std::string_view title) { return std::ranges::count(MailInfo->mailList, title, &MailRecord::title); }
  // What came with the letter of this title, as the tables write it.
  static std::vector<std::pair<int, std::int64_t>> broughtBy(std::string_view title) {
    std::vector<std::pair<int, std::int64_t>> things;
    const auto letter = std::ranges::find(MailInfo->mailList, title, &MailRecord::title);
    // Without such a letter the list stays empty, so a comparison with a table entry that names
    // goods fails. Of several letters with one title only the first in the list is looked at,
    // which is why the tests also count them.
    if (letter != MailInfo->mailList.end())
      for (const MailRecord::Attachment& thing : letter->attachments) things.emplace_back(thing.itemId, thing.count);
    return things;
  }
  // Gives the same pairs of item and count as broughtBy, so the two can be compared directly.
  // Vectors are equal only in the same order, so a letter has to bring its goods in the order of
  // the table.
  static std::vector<std::pair<int, std::int64_t>> listed(std::string_view list) {
    std::vector<std::pair<int, std::int64_t>> things;
    for (const Stack& stack : stacksOf(list, ":")) things.emplace_back(stack.item, stack.count);
    return things;
  }
  static void wait(double seconds) {
    // Each wait starts from the present server time, so several in a row add up. The pass
    // afterwards gives the game time to act on the new hour and the letter time to arrive.
    useTestClock(static_cast<double>(server.time()) + seconds);
    pass(2.5f);
  }
  static void waitForNextEdition() {
    const Edition present = editionOf(player->character);
    // What is left of the edition, and a minute more. With 7 days of which 2 are over, that is 5 *
    // 86400 + 60 = 432060 seconds.
    wait(static_cast<double>(present.beginsAt() + present.days * day - server.time()) + 60);
  }
};

TEST_F(PromisedLetters, TellACodeThatPaysOnce) {
  begin(warrior);
  std::smatch code;
  // Takes the first run of capital letters in the first letter as the code. The match holds
  // iterators into that text and no copy of it, so the letter must still be there when the code is
  // typed.
  ASSERT_TRUE(std::regex_search(MailInfo->mailList.front().text, code, std::regex("[A-Z]+")));
  PushUI(UI_welfareManager(welfareType::giftCode));
  type("code", code.str());
  // The same code is sent twice: the first answer names the gain, the second refuses. Gold of 188
  // at the end, and not 376, shows that the refusal paid nothing.
  for (const char* reads : {"获得:元宝×188", "已经领取过了"}) {
    tap("领取");
    EXPECT_TRUE(soon(1, [reads] { return Client::reads(reads); })) << reads;
  }
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, 188);
}

TEST_F(PromisedLetters, BringThePrizesOfRankings) {
  constexpr char title[] = "等级排行名次奖励";
  begin(warrior, 100);
  wait(day);
  EXPECT_EQ(count(title), 0) << "it isn't over";
  waitForNextEdition();
  EXPECT_EQ(broughtBy(title), listed(entriesOf(byLevel)[0]["奖励物品|awardItem"]));
  EXPECT_EQ(count("消费排行名次奖励"), 0) << "he hasn't spent anything";
  // The ranking is settled by now, and another day must not settle it again.
  wait(day);
  EXPECT_EQ(count(title), 1);
}

TEST_F(PromisedLetters, PayForOnePhaseOfAContestAtATime) {
  begin(warrior, 60);
  // All his spending falls on one day, and the rest of the edition passes in one jump. Exactly one
  // letter may come of it, however many phases the contest has.
  spentToday(player->character) = 100'000;
  waitForNextEdition();
  EXPECT_EQ(count("夺宝三连发名次奖励"), 1);
}

TEST_F(PromisedLetters, WaitForWhoWasAway) {
  constexpr char title[] = "等级排行名次奖励";
  begin(warrior, 82);
  leaveGame();
  // No pass follows this jump, unlike in wait, so the ten days have to be dealt with when he comes
  // back.
  useTestClock(static_cast<double>(server.time()) + 10 * day);
  comeBackAt(82);
  EXPECT_EQ(broughtBy(title), listed(entriesOf(byLevel)[3]["奖励物品|awardItem"])) << "for the places from 4 on";
  comeBackAt(82);
  EXPECT_EQ(count(title), 1);
}

TEST_F(PromisedLetters, PayOnlyWhatHisDeedsOfTheContestDeserve) {
  constexpr char title[] = "跨服消费名次奖励";
  begin(warrior, 50);
  // Spending is kept under the number of its day, so this amount belongs to the first edition
  // alone and the second finds nothing to reward.
  player->character.grown["spent by day"][today()] = 10'000;
  waitForNextEdition();
  EXPECT_EQ(broughtBy(title), listed(entriesOf(contestOfServers)[1]["奖励物品|awardItem"]));
  waitForNextEdition();
  EXPECT_EQ(count(title), 1) << "he hasn't spent anything since";
}

TEST_F(PromisedLetters, BringWhatHeWinsInTheDrawsOfTheDay) {
  constexpr int largePayment = 5, hour = 60 * 60;
  begin(warrior, 60);
  doPaySDK(largePayment);
  pass(0.5f);
  send_msg_28_18(skyWealth, 3);
  send_msg_2_158(0);
  pass(0.5f);
  for (const char* draw : {"sky wealth draw", "lucky star draw", "jade hall draw"}) {
    std::map<int, int>& places = player->character.grown[draw];
    // Has to come before the next line, whose operator[] would enter him in a draw that he had not
    // joined.
    ASSERT_TRUE(places.contains(today())) << draw;
    places[today()] = 1;  // the first to be drawn
  }
  // Seven hours must reach the first two draws but not midnight, so this depends on the hour at
  // which the test clock starts.
  wait(7 * hour);
  EXPECT_EQ(broughtBy("天降财富中奖"), listed(entriesOf(skyWealth)[2]["文字1|text1"]));
  EXPECT_EQ(broughtBy("幸运之星中奖"), listed(entriesOf(luckyStar)[0]["文字1|text1"]));
  EXPECT_EQ(count("金玉满堂中奖"), 0) << "the period ends at midnight";
  wait(day);
  for (const char* title : {"天降财富中奖", "幸运之星中奖", "金玉满堂中奖"}) EXPECT_EQ(count(title), 1) << title;
}

TEST_F(PromisedLetters, BringThePackThatHeHasPaidForOnceOthersAreForSale) {
  begin(warrior, 60);
  const int offer = LimitTreasureInfo->dayindex;
  const TableRow pack = *mydb_xianshizhigou_tbl.begin();
  // He pays for two packs and claims one below, so exactly one is left for the letter.
  for (int times = 0; times < 2; ++times) paymentWanted({pack["关联编号"], pack["金额"], pack["充值类型"]});
  send_msg_28_125(pack["档位"]);
  pass(0.5f);
  for (int days = 0; days < 2; ++days) wait(day);
  EXPECT_EQ(count("限时礼包"), 1) << "one has been claimed";
  EXPECT_EQ(LimitTreasureInfo->dayindex, offer);
  // The day index equals that of his purchase, yet his count is back at 0, so an equal index
  // doesn't mean that earlier purchases still count.
  EXPECT_EQ(LimitTreasureInfo->infos[pack["档位"]].buynum, 0);
  wait(day);
  EXPECT_NE(LimitTreasureInfo->dayindex, offer);
}

TEST_F(PromisedLetters, RewardADayInTheSpiritMineAfterMidnight) {
  constexpr char title[] = "灵石矿洞名次奖励";
  begin(warrior, 50);
  // These counters are ints, so at most 147'483'647 can be added to this before it overflows.
  player->character.grown["spirit mine"][1] = 2'000'000'000;  // nobody else has gained as much
  player->character.grown["spirit stones"][today()] = 25'000;
  // The letter is due between two looks: not yet 5 minutes after midnight, but there after 6
  // minutes more.
  wait(server.untilMidnight() + 5 * 60);
  EXPECT_EQ(count(title), 0);
  wait(6 * 60);
  EXPECT_EQ(broughtBy(title), listed(entriesOf(spiritMine)[0]["文字1|text1"]));
  wait(day);
  EXPECT_EQ(count(title), 1);
  EXPECT_GT(MineInfo->minehistory, 0);
  const auto gainsOnTheLastDay = [] {
    const Edition present = editionOf(player->character);
    player->character.grown["spirit mine"][1] = 2'000'000'000;
    // The last day is the first plus the length less one: an event of 7 days that begins on day
    // 100 ends with day 106.
    player->character.grown["spirit stones"][present.begins + present.days - 1] = 25'000;
  };
  gainsOnTheLastDay();
  // This stops a minute after the event has ended. The history is cleared by then but the letter
  // is still to come, so his place has to outlast the clearing.
  waitForNextEdition();
  EXPECT_EQ(MineInfo->minehistory, 0) << "stones of this event unlock its goods";
  EXPECT_EQ(count(title), 1);
  wait(10 * 60);
  EXPECT_EQ(count(title), 2);
  EXPECT_EQ(broughtBy(title), listed(entriesOf(spiritMine)[0]["文字1|text1"])) << "for his place in the last one";
  gainsOnTheLastDay();
  for (int events = 0; events < 2; ++events) waitForNextEdition();
  EXPECT_EQ(count(title), 3);
  EXPECT_EQ(broughtBy(title), listed(entriesOf(spiritMine)[0]["文字1|text1"])) << "also if he comes for it after another one";
}

TEST_F(PromisedLetters, RewardThePiecesThatHeHasTurned) {
  constexpr char title[] = "斗兽暗棋名次奖励";
  begin(warrior, 50);
  player->character.grown["chess pieces"][0] = 450;
  waitForNextEdition();
  EXPECT_EQ(broughtBy(title), listed(mydb_anqipaiming_tbl[4]["奖励"])) << "three have turned more";
  waitForNextEdition();
  EXPECT_EQ(count(title), 1);
}

}  // namespace
