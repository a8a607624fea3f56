// The practice world remembers the player's day: when he logs in again, after midnight, and after a restart of the client.
#include "base/messages.h"
#include "base/per_login.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "client.h"
#include "player.h"
#include "practice/accounts.h"
#include "practice/belongings.h"
#include "practice/editions.h"
#include "practice/growing.h"
#include "practice/kept.h"
#include "proto/activities.pb.h"
#include "proto/clan.pb.h"
#include "proto/events.pb.h"
#include "proto/games.pb.h"
#include "proto/guild.pb.h"
#include "proto/logic.pb.h"
#include "proto/quests.pb.h"
#include "proto/wheels.pb.h"
#include "screens/activities.h"
#include "state/abyss.h"
#include "state/activities.h"
#include "state/activity_ranking.h"
#include "state/animal_chess.h"
#include "state/anniversary.h"
#include "state/battle_pass.h"
#include "state/chat.h"
#include "state/contests.h"
#include "state/cultivation.h"
#include "state/daily_missions.h"
#include "state/daily_times.h"
#include "state/decomposition.h"
#include "state/diplomacy.h"
#include "state/dragon_appraisal.h"
#include "state/dragon_tiger.h"
#include "state/dungeons.h"
#include "state/elite_bounty.h"
#include "state/entrances.h"
#include "state/escort.h"
#include "state/floor_instances.h"
#include "state/fortune_wheel.h"
#include "state/friends.h"
#include "state/generators.h"
#include "state/god_weapons.h"
#include "state/guild_warehouse.h"
#include "state/hierarch_treasure.h"
#include "state/inscriptions.h"
#include "state/king_break.h"
#include "state/king_sign.h"
#include "state/known_items.h"
#include "state/lucky_star.h"
#include "state/mail.h"
#include "state/merge.h"
#include "state/mystery_shops.h"
#include "state/peak.h"
#include "state/power_climb.h"
#include "state/pumpkins.h"
#include "state/quests.h"
#include "state/resources.h"
#include "state/session.h"
#include "state/shop.h"
#include "state/spend_wheel.h"
#include "state/spirit_mine.h"
#include "state/stamina.h"
#include "state/timed_events.h"
#include "state/treasure_bowl.h"
#include "state/treasure_hunt.h"
#include "state/treasure_lottery.h"
#include "state/welfare.h"
#include "state/wishing_tree.h"
#include "state/world_cup.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// The whisper in lastingDeeds is sent to this name and then looked up in the recent list under it.
// The message carries it through utf2asc, the lookup takes it as it stands here.
constexpr char friendly[] = "顾长风";

// Something that the player does, and a number that shows it. The first ones count for a day.
struct Deed {
  // Goes into the failure message, so that a table of many deeds still tells which one failed.
  const char* name;
  // A plain function pointer: a lambda fits if it captures nothing, and so does an existing
  // function such as send_msg_2_186.
  void (*act)();
  // Reads the client's state, not the reply to a message. Give a deed time with pass before its
  // number is read.
  int (*state)();
};
// playADay acts these in order and the numbers are read after the last one, so a deed added here
// mustn't bring an earlier number back to its first value. After midnight each number has to equal
// what it was before the deed.
const Deed deedsOfADay[] = {
    {"rings", [] { send(quest::FinishRing()); }, [] { return MissionInfo->LoopDataList.dwLoops; }},
    {"the ring that he has taken", [] { send(quest::RingOperation()); }, [] { return MissionInfo->LoopDataList.bStatus; }},
    {"his part in the evening's draw", [] { send_msg_2_158(0); }, [] { return int(luckyStar->bUp); }},
    {"elite draws", [] { send_msg_28_136(); }, [] { return eliteBounty->dayDrawTimes; }},
    {"the tower", [] { send_msg_20_29(IST_SKY); }, [] { return (*VIP_RightTimes)[VIP_RIGHT::VR_TTTCOPY6_TIME].nInsTimes; }},
    {"stamina", [] { send(logic::BuyStamina()); }, [] { return (*VIP_RightTimes)[VIP_RIGHT::VR_SPTIME].nInsTimes; }},
    {"the experience dungeon", [] { send_msg_20_101(DTT_EXP, true); }, [] { return (*sweeps)[DTT_EXP].left; }},
    {"points taken back", [] { send_msg_pbQueryPeakPointReset(EPPT_NORMAL); },
     [] { return PeakInfo->points[EPPT_NORMAL].resetsToday; }},
    {"the hierarch's treasure", send_msg_2_186, [] { return hierarchTreasure->nTimes; }},
    {"a bundle's gift",
     [] {
       send_msg_2_141(1);
       send_msg_2_142(1);
     },
     [] { return int(bundles->claimedToday(1)); }},
    {"the martial contest", send_msg_21_16, [] { return (*ActivityState)[OA_FightDebate]._EnterTime; }},
};
// These count until the event ends.
const Deed deedsOfAnEvent[] = {
    {"packs of the wheel", [] { send_msg_28_113(WheelOperation::buy); }, [] { return fortuneWheel->buytime; }},
    {"turns of the wheel of points", [] { send_msg_28_119(pointsWheel->next()["投入元宝"]); },
     [] { return pointsWheel->rolltime; }},
    {"a reward for lucky cards",
     [] {
       // The cards at places 0 to 3 are turned before the reward is asked for. The table of
       // lasting deeds turns place 5 instead, and the one of a day sends place 0.
       for (int place = 0; place < 4; ++place) send_msg_2_158(place);
       send_msg_2_160();
     },
     [] { return luckyStar->gettimes; }},
    {"appraisals", [] { send_msg_2_204(Appraisal::once); }, [] { return g_HuntDragon_Info->nLuck; }},
    {"a box of the hierarch's treasure", [] { send_msg_2_185(4); }, [] { return int(hierarchTreasure->boxes.size()); }},
    {"a chaos box", [] { send_msg_28_18(551, 1); }, [] { return player->character.activityClaims[55101]; }},
    {"a prayer", [] { send_msg_2_182(false); }, [] { return wishingTree->nPoint; }},
    {"a quest for pumpkins", [] { send_msg_2_152(1); }, [] { return (*pumpkinQuestLog)[1].claimed; }},
    {"turns of the wheel for ingots spent", [] { send_msg_20_118(); }, [] { return spendWheel->nTimes; }},
    {"ingots spent", [] { SendMsg_4_19(1007, 1); }, [] { return int(spendWheel->nCostYB); }},
    {"a reward of the battle pass", [] { send_msg_28_131(1, PassTrack::elite); },
     [] { return int(DragonWarfareInfo->had[0].size()); }},
};
// These numbers must change through the deed and then stay the same through both a new login and a
// midnight.
const Deed lastingDeeds[] = {
    {"the power climb",
     [] {
       // Takes the first quest that is finished and leaves the loop with it. If none is finished,
       // nothing is sent, and the deed has no effect of its own.
       for (const auto& [id, quest] : powerClimb->quests)
         if (quest.nStat == PowerClimb::finished) return send_msg_2_178(id);
     },
     [] { return powerClimb->nPoint; }},
    {"chess tickets", [] { send_msg_28_101(100); }, [] { return animalChess->nTicket.value_or(0); }},
    {"a lucky card turned", [] { send_msg_2_158(5); },
     [] {
       // Adds up item ids and counts a turned card twice, so that one number shows both which
       // cards lie there and which are turned. A card with item 500 gives 500 before and 1000
       // after it is turned.
       int sum = 0;
       for (const auto& card : luckyStar->info) sum += card.itemid * (1 + card.turned);
       return sum;
     }},
    {"a day made up for", [] { send_msg_28_106(3, silverSign); }, [] { return kingSignRecord->day(3).nSignlev; }},
    {"what he has won", [] { send_msg_2_191(); }, [] { return int(dragonTiger->log.own.size()); }},
    {"spirit stones", [] { send_msg_2_145(-1, forIngots); }, [] { return MineInfo->mine; }},
    {"whom he has spoken to",
     [] {
       logic::stCretChat whisper;
       whisper.set_btchattype(chatTypes::whispered);
       whisper.set_sztargetname(utf2asc(friendly));
       whisper.set_szchatmsg(utf2asc("在吗"));
       send(whisper);
     },
     [] { return int(FriendInfo->isIn(recentList, friendly)); }},
    {"a VIP level", [] { paymentWanted({9, 2000}); }, [] { return PlayerPool.getHero()->VIPLevel; }},
};

// Tests on days share one pattern: take numbers, act, move the clock or log in again, and compare.
// The helpers here do the moving and comparing. They expect that enterPracticeWorld has been
// called, because they use the player and the server's clock.
class Days : public Client {
 protected:
  // In seconds, 86,400, the unit of server.time() and useTestClock.
  static constexpr int day = 24 * 60 * 60;

  // Logs out and in again within one process. What the client shows afterwards has to come from
  // what the practice world has kept. OutliveTheClient covers the harder case, in which the
  // process really ends.
  void comeAgain() {
    // Must come before leaveGame, since the log is found by the id of the player who is still
    // logged in.
    remembered<wheels::DragonTigerLog>(player->character.id).Clear();  // as if the client had ended
    leaveGame();
    endLogin();
    MapCls();
    enterPracticeWorld();
    // The recent list is asked for again, because the deed "whom he has spoken to" reads it and
    // would otherwise depend on what the login brings.
    askForFriends();
  }
  void askForFriends() {
    g_sendMsgGetFriends(recentList);
    pass(0.2f);
  }
  // Midnight passes while the player stays in the game.
  void passMidnight() {
    // Counts from the server's present time, so that calls add up: four calls are four days. The
    // hour stays the same, and exactly one midnight lies between. The seconds that pass afterwards
    // let the running game notice the new day.
    useTestClock(static_cast<double>(server.time()) + day);
    pass(6);
  }
  // Takes the table by reference to an array, so that its length is deduced. The result has one
  // number for each deed, in the table's order, which is what expectStates relies on.
  template <std::size_t count>
  static std::vector<int> statesOf(const Deed (&deeds)[count]) {
    std::vector<int> states;
    for (const Deed& deed : deeds) states.push_back(deed.state());
    return states;
  }
  void playADay() {
    // Both items are handed over before the first loop, so that they are already there whichever
    // deed needs them.
    constexpr int finishesRing = 802401, makesUpDays = 802411;
    reward(*player, {{finishesRing}, {makesUpDays}});
    // A pause after each deed lets its answer arrive before the next one is sent, as several deeds
    // touch the same records, such as the lucky cards.
    for (const Deed& deed : deedsOfADay) {
      deed.act();
      pass(0.2f);
    }
    for (const Deed& deed : lastingDeeds) {
      deed.act();
      pass(0.2f);
    }
  }
  // Pairs numbers and deeds by index, so the states must come from statesOf with the same table. A
  // failed comparison doesn't stop the loop, and one run shows every deed that is wrong.
  template <std::size_t count>
  static void expectStates(const Deed (&deeds)[count], const std::vector<int>& states, const char* when) {
    for (std::size_t i = 0; i < count; ++i) EXPECT_EQ(deeds[i].state(), states[i]) << deeds[i].name << ", " << when;
  }
};

TEST_F(Days, EndAtMidnightAndTakeNothingElseAlong) {
  enterPracticeWorld();
  askForFriends();
  // Taken before anything is done. The first list is what a new day must look like, the second
  // serves to show that the lasting deeds had an effect.
  const std::vector<int> fresh = statesOf(deedsOfADay), before = statesOf(lastingDeeds);
  playADay();
  const std::vector<int> done = statesOf(deedsOfADay), reached = statesOf(lastingDeeds);
  // Without these two loops a deed that does nothing would pass the whole test: its number would
  // be the same before, after a login and after midnight.
  for (std::size_t i = 0; i < fresh.size(); ++i) EXPECT_NE(done[i], fresh[i]) << deedsOfADay[i].name;
  for (std::size_t i = 0; i < before.size(); ++i) EXPECT_NE(reached[i], before[i]) << lastingDeeds[i].name;

  comeAgain();
  expectStates(deedsOfADay, done, "when he comes again");
  expectStates(lastingDeeds, reached, "when he comes again");

  passMidnight();
  expectStates(deedsOfADay, fresh, "on the next day");
  // Missions that were completed but not claimed end with the day too, so no row of the table may
  // still offer a reward.
  for (const TableRow task : mydb_dailyactivity_tbl) EXPECT_FALSE(dailyMissions->canClaimTask(task.key())) << task.key();
  expectStates(lastingDeeds, reached, "on the next day");
}

TEST_F(Days, AnEventBeginsAnewAfterItsLastOne) {
  enterPracticeWorld();
  const std::vector<int> fresh = statesOf(deedsOfAnEvent);
  for (const Deed& deed : deedsOfAnEvent) {
    deed.act();
    pass(0.2f);
  }
  const std::vector<int> done = statesOf(deedsOfAnEvent);
  for (std::size_t i = 0; i < fresh.size(); ++i) EXPECT_NE(done[i], fresh[i]) << deedsOfAnEvent[i].name;
  // Four midnights lead from the first day to the fifth, on which the counts must still stand. The
  // fifth midnight begins the next event, and the counts must be as they were at the start.
  for (int days = 4; days > 0; --days) passMidnight();
  expectStates(deedsOfAnEvent, done, "on its last day");
  passMidnight();
  expectStates(deedsOfAnEvent, fresh, "on the next day");
}

TEST_F(Days, TakeAwayWhatPagesSayMustBeSpentInTime) {
  enterPracticeWorld();
  // Boss crystals are given here. Badges and black jade aren't, so the test relies on the
  // character having some of both from the start.
  reward(*player, {{items::bossCrystal, 10}});
  const struct {
    const char* name;
    std::int64_t (*held)();
    // The last number of days after the start on which the currency is still held. Badges with 1
    // are there after one day and gone after two.
    int lasts;  // days
  } currencies[] = {{"badges, until Sunday", [] { return std::int64_t(PlayerPool.getHero()->nowBadge); }, 1},
                    {"boss crystals", [] { return heldOf(items::bossCrystal); }, 4},
                    {"black jade", [] { return heldOf(items::blackJade); }, 4}};
  // Kept once, so that the days in the loop are counted from the same moment. With server.clock()
  // inside the loop, 1, 2, 4 and 5 would add up to 12 days.
  const double start = server.clock();
  // The days lie on both sides of each limit: 1 and 2 around the limit of the badges, 4 and 5
  // around that of the other two.
  for (const int days : {1, 2, 4, 5}) {
    useTestClock(start + days * day);
    pass(2);
    for (const auto& [name, held, lasts] : currencies) EXPECT_EQ(held() > 0, days <= lasts) << name << ", after days: " << days;
  }
}

TEST_F(Days, PlayTheMatchesUntilTheChampionIsRewarded) {
  enterPracticeWorld();
  constexpr int champion = 9;
  // The second argument is a set of teams with one bit for each, counted from 0, while the team
  // itself counts from 1. Team 9 is therefore bit 8, or 256.
  send_msg_28_109(1, 1u << (champion - 1), champion);
  // Four midnights for the stages, and one more after which the reward can be claimed. The
  // midnight after the claim then clears the bets and the log for the next tournament.
  for (int stages = 4; stages > 0; --stages) passMidnight();
  passMidnight();
  ASSERT_TRUE(worldCup->canClaim()) << "he hasn't come to claim it on the first day";
  send_msg_28_111(worldCup->reward() + 4);
  pass(0.2f);
  EXPECT_FALSE(worldCup->canClaim());
  passMidnight();
  EXPECT_EQ(worldCup->uWorldCupBetOnChampion, 0) << "he can bet on the next tournament";
  EXPECT_EQ(worldCup->bets[0], 0u);
  EXPECT_EQ(worldCup->uWorldCupAwardLog, 0u);
}

TEST_F(Days, LeaveAVeteranHisAppraisalsAlsoAfterAnUpdate) {
  enterPracticeWorld();
  // Key 1 holds the luck in both maps. Key 0 is 6 in the first and 30 in the second, yet both must
  // be shown as 30 in total, so 24 are added only to the older form. Key 2, the 70 chances left,
  // exists only in the second.
  const std::map<int, int> saved[] = {{{0, 6}, {1, 40}}, {{0, 30}, {1, 40}, {2, 70}}};  // by two earlier versions
  for (const std::map<int, int>& appraisals : saved) {
    // Written into the character while he is logged in, and followed by a new login, because that
    // is where the saved numbers are read and brought up to date.
    player->character.grown["appraisal"] = appraisals;
    comeAgain();
    EXPECT_EQ(g_HuntDragon_Info->nTotalTime, 24 + 6);
    EXPECT_EQ(g_HuntDragon_Info->nLuck, 40);
  }
  passMidnight();
  // The loop ends with the second map, so its 70 chances are those that midnight must leave as
  // they are.
  EXPECT_EQ(g_HuntDragon_Info->nPlayTime, 70);
}

TEST_F(Days, TakeOnlyWhatWasFree) {
  enterPracticeWorld();
  const struct {
    const char* name;
    int (*left)();
    void (*usesOne)();
    void (*buys)() = [] {};  // without it, a recharge brings more
  } chances[] = {
      {"appraisals", [] { return g_HuntDragon_Info->nPlayTime; }, [] { send_msg_2_204(Appraisal::once); }},
      {"prayers", [] { return wishingTree->nTimes; }, [] { send_msg_2_182(false); }},
      {"hearts", [] { return kingBreak->nTicktNum; }, [] { send_msg_2_200(Tries::one); }},
      {"chess tickets", [] { return animalChess->nTicket.value_or(0); }, [] { send_msg_28_100(1); }},
      {"challenges in the arena", [] { return ArenaInfo->leftTime; },
       [] { sendMsg_7_53(ArenaInfo->rivals[0].nowrank, ArenaInfo->rivals[0].name); }, sendMsg_7_55},
      {"stamina", [] { return PlayerPool.getHero()->nBodyNum; },
       [] { sweepStage(Instances::getOnlyIndex(1, storyLine, 1, 1), 0, 1); }, send_msg_2_102},
  };
  // What each chance must show after midnight: what was left just before it, plus the free part
  // that had been used. With 5 free, 1 used and 3 bought, 7 are left and 8 are due. A plain reset
  // to 5 would take away what he bought, and adding 5 would give too much.
  std::vector<int> due;
  for (const auto& [name, left, usesOne, buys] : chances) {
    const int free = left();
    usesOne();
    pass(0.3f);
    EXPECT_LT(left(), free) << name;
    // Measured rather than taken as 1, since one sweep may cost several points of stamina. It has
    // to be read before buys, which raises the number again.
    due.push_back(free - left());
    buys();
  }
  // Serves the rows that have no purchase of their own. It comes after the loop, so that it
  // doesn't disturb the measuring of what was used.
  paymentWanted({5, 100});
  pass(0.3f);
  // The second half of the sum, read only now that purchases and the recharge have both arrived.
  for (std::size_t i = 0; i < due.size(); ++i) due[i] += chances[i].left();
  passMidnight();
  for (std::size_t i = 0; i < due.size(); ++i) EXPECT_EQ(chances[i].left(), due[i]) << chances[i].name;
}

TEST_F(Days, GiveHimWhatHeHasPaidForWhenItsEventEnds) {
  enterPracticeWorld();
  const auto explore = [] {
    // Nothing else ends this loop: if the message stopped raising nJF, for instance because he
    // can't pay, the test would hang. The ingots given before the first call are meant to last for
    // both rounds.
    while (hierarchTreasure->nJF < 22) {
      send_msg_2_184(false);
      pass(0.1f);
    }
    // Opens four boxes and leaves the last one, which holds the king's soul. The test needs it
    // unclaimed, to see it handed over by itself.
    for (const int box : {4, 9, 13, 18}) {
      send_msg_2_185(box);
      pass(0.1f);
    }
  };
  reward(*player, {{GRT_YB, 100'000}});
  explore();
  const std::int64_t souls = heldOf(items::kingsSoul);
  send_msg_2_186();
  pass(0.2f);
  EXPECT_EQ(heldOf(items::kingsSoul), souls + 1) << "from the last box, when he pays for another round";
  while (editionOf(player->character).present() < 7) passMidnight();
  // A second round, on the last day before the event ends. Its unclaimed box must now come through
  // the end of the event instead of a payment for another round.
  explore();
  for (int times = 0; times < 20; ++times) {
    send_msg_2_150(1, 1);
    pass(0.1f);
  }
  constexpr int packOfTheClimb = 42;
  send_msg_2_180(packOfTheClimb);
  pass(0.2f);
  const struct {
    const char* name;
    int item, count;
    // Filled in while the table is built, after the deeds and before the event ends. It reads
    // item, so it must stay declared after it.
    std::int64_t before = heldOf(item);
  } rewards[] = {{"the last box of the hierarch's treasure", items::kingsSoul, 1},
                 {"a quest for pumpkins", items::dragonSteel, 1},
                 {"a pack of the power climb", items::nineTurnsPotion, 5}};
  // Not passMidnight: no time passes in the game before he leaves it, so he has to get the rewards
  // even if he is away when the event ends.
  useTestClock(static_cast<double>(server.time()) + day);
  comeAgain();
  for (const auto& [name, item, count, before] : rewards) EXPECT_EQ(heldOf(item), before + count) << name;
}

TEST_F(Days, TheForbiddenAreaIsClimbedAnew) {
  enterPracticeWorld();
  // A reference, read again after each midnight. It stays right only while the record is changed
  // in place and not replaced.
  const FloorProgress& area = (*FBClassData)[IST_BOSSFORBID];
  EXPECT_GT(area.nNowFloors, 0);
  passMidnight();
  EXPECT_EQ(area.nNowFloors, 0);
  // He enters a floor, and midnight passes before its boss falls. The kill then belongs to a climb
  // that has ended and mustn't count for the new one.
  send_msg_20_3(IST_BOSSFORBID);
  pass(1);
  passMidnight();
  player->slays(mydb_bossjindi_tbl[1]["BOSSid"]);
  pass(0.2f);
  EXPECT_EQ(area.nNowFloors, 0) << "he had entered that floor the day before";
}

TEST_F(Days, GoOnWhereTheClockOfHisDeviceWasAhead) {
  constexpr int ahead = 5, activity = 401;
  const double now = server.clock();
  // The first login happens five days in the future, so the escort and the points taken back get
  // times that lie ahead once the clock is set right. The next login has to bring such times back
  // to the present.
  useTestClock(now + ahead * day);
  enterPracticeWorld();
  startEscort();
  send_msg_pbQueryPeakPointReset(EPPT_NORMAL);
  pass(0.2f);
  ASSERT_TRUE(escorts->isOnItsWay());
  useTestClock(now);
  comeAgain();
  ASSERT_TRUE(PlayerPool.getHero());
  EXPECT_LE(PeakInfo->points[EPPT_NORMAL].lastReset, server.time()) << "else he can't place his points anew until then";
  askAgain(activity);
  pass(0.2f);
  const ActivityDetailRecord& detail = *ActivityInfo->detail(activity);
  EXPECT_LE(detail.begintime, server.time());
  EXPECT_GT(detail.secondsLeft(), 0);
  EXPECT_LE(CornucopiaInfo->actbegintime, server.time()) << "else his treasure bowl pays nothing until then";
  ASSERT_TRUE(ClanDiplomacyInfo->isAtWar());
  // A war dated by the wrong clock would lie about five days ahead. Less than one day is what the
  // right clock allows.
  for (const ClanDiplomacyEntry& guild : ClanDiplomacyInfo->info) EXPECT_LT(guild.dwTime, server.time() + day);
  // Ten minutes must be enough for the escort to arrive. Counted from its first start it would be
  // on its way for five more days.
  useTestClock(now + 600);
  EXPECT_TRUE(soon(5, [] { return !escorts->isOnItsWay(); }));
}

TEST_F(Days, GoOnBeyondJanuary2038) {
  // Static, because the lambdas below capture nothing and must turn into function pointers, and
  // can still use such a constant where it is bound to a reference.
  static constexpr int shop = 1, treasure = 2, fortune = 10;
  const struct {
    const char* name;
    std::int64_t (*moment)();
  } moments[] = {
      {"his latest letter", [] { return MailInfo->mailList.at(0).sent; }},
      {"points taken back", [] { return PeakInfo->points[EPPT_NORMAL].lastReset; }},
      {"the treasure bowl", [] { return CornucopiaInfo->actbegintime; }},
      {"the abyss", [] { return abyss->referenceTime; }},
      {"the fortune package", [] { return WelfareInfo->fortune.bought; }},
      {"goods of a shop", [] { return (*MysteryShops)[shop].time; }},
      {"his latest bet", [] { return std::ranges::max(treasureLottery->ownBets, {}, &TreasureLottery::Record::dwTime).dwTime; }}};
  enterPracticeWorld();
  for (const double start : {2'147'483'000., 2'240'000'000.}) {  // minutes before 31 bits are too few, and in 2040
    useTestClock(start);
    comeAgain();
    startEscort();
    send_msg_pbQueryPeakPointReset(EPPT_NORMAL);
    paymentWanted({fortune, 100, fortune});
    send_msg_2_161(treasure, 1);
    pass(0.2f);
    ASSERT_TRUE(escorts->isOnItsWay());
    // An hour later the first start has crossed the limit: 2,147,483,000 is 647 seconds before
    // 2,147,483,647, the greatest signed number of 32 bits, and 3600 seconds lead past it. The
    // second start lies beyond it from the beginning.
    useTestClock(start + 3600);
    comeAgain();
    send_msg_2_130(shop);
    // The latest bet is found with std::ranges::max, which needs at least one element, so the bets
    // must be there before the moments are read.
    askForOwnBets();
    EXPECT_TRUE(soon(5, [] { return !escorts->isOnItsWay(); }));
    // A week is a wide margin, yet enough to find the fault in question: a time that wraps around
    // in 32 bits is wrong by 4,294,967,296 seconds, some 136 years.
    for (const auto& [name, moment] : moments) EXPECT_NEAR(static_cast<double>(moment()), start, 7 * day) << name;
  }
}

TEST_F(Days, OutliveTheClient) {
  // Before the child process starts, so that both it and this one log in with the same account.
  typedAccount("visitor");  // both clients are on the same device
  // Runs in the child process that EXPECT_EXIT starts. Its memory is lost to the parent, so the
  // numbers are handed over as saved text. std::_Exit runs no destructors or exit handlers, so
  // whatever is to last must be written by the end of clientEnds.
  const auto play = [this] {
    enterPracticeWorld();
    playADay();
    pass(2);
    std::string states;
    for (const int state : statesOf(deedsOfADay)) states += std::to_string(state) + ",";
    for (const int state : statesOf(lastingDeeds)) states += std::to_string(state) + ",";
    save("states", states);
    clientEnds();
    std::_Exit(0);
  };
  shareWithOthers();
  EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
  // This process has played nothing itself, so what it shows now can only come from what the child
  // left behind.
  enterPracticeWorld();
  askForFriends();
  // Joined in the same order as in the child, deeds of a day first. The place of a difference in
  // the text therefore tells which deed was lost.
  std::string states;
  for (const int state : statesOf(deedsOfADay)) states += std::to_string(state) + ",";
  for (const int state : statesOf(lastingDeeds)) states += std::to_string(state) + ",";
  EXPECT_EQ(states, readSaved("states"));
}

TEST_F(Days, APaymentBringsWhatTheDrawsPromise) {
  enterPracticeWorld();
  constexpr int shop = 2701;  // an activity that counts recharges
  // Opens the activity first, because a row below reads its detail through a pointer without a
  // check.
  send_msg_28_59(menuOf(shop), shop);
  pass(0.2f);
  constexpr struct {
    const char* name;
    std::int64_t (*state)();
    // What one payment of 30 yuan adds. Most amounts follow from 10 ingots to the yuan, which
    // makes 300. The ingots themselves are 600, as the first payment is doubled.
    int more;
  } gains[] = {{"the wheel of points", [] { return pointsWheel->charge; }, 300},
               {"packs of the fortune wheel", [] { return std::int64_t(fortuneWheel->buytime); }, 3},
               {"dragon tickets", [] { return std::int64_t(dragonTiger->nDragonTicket); }, 1},
               {"prayers", [] { return std::int64_t(wishingTree->nTimes); }, 5},
               {"chess tickets", [] { return std::int64_t(animalChess->nTicket.value_or(0)); }, 50},
               {"points of the battle pass", [] { return std::int64_t(DragonWarfareInfo->curpoint); }, 30},
               {"hearts", [] { return std::int64_t(kingBreak->nTicktNum); }, 3},
               {"the activity that he looks at", [] { return ActivityInfo->detail(shop)->dbindexvalue; }, 300},
               {"badges", [] { return std::int64_t(PlayerPool.getHero()->nowBadge); }, 300},
               {"ingots, the first time", [] { return std::int64_t(PlayerPool.getHero()->dwZhuGold); }, 600}};
  std::vector<std::int64_t> before;
  for (const auto& gain : gains) before.push_back(gain.state());
  constexpr int thirtyYuan = 2;
  paymentWanted({thirtyYuan, 30});
  pass(0.2f);
  for (std::size_t i = 0; i < std::size(gains); ++i) EXPECT_EQ(gains[i].state(), before[i] + gains[i].more) << gains[i].name;
  constexpr int oneYuan = 801, firstRecharges = 802, roses = 803;
  for (const int activity : {oneYuan, firstRecharges, roses}) {
    send_msg_28_59(menuOf(activity), activity);
    pass(0.2f);
  }
  EXPECT_EQ(ActivityInfo->detail(roses)->dbindexvalue, ActivityInfo->detail(oneYuan)->dbindexvalue) << "it is the same money";
  EXPECT_EQ(ActivityInfo->detail(firstRecharges)->dbindexvalue, 51) << "people";
  constexpr int thousandYuan = 9;
  // A reference to the living record, so the numbers to compare with are copied before the
  // payments.
  const HeroRecord& hero = *PlayerPool.getHero();
  const std::int64_t ingots = hero.dwZhuGold;
  const int badges = hero.maxBadge, vip = hero.VIPLevel;
  // Two payments of 1000 yuan bring 10,000 ingots each. If either were doubled, he would have at
  // least 30,000 more instead of 20,000.
  for (int i = 0; i < 2; ++i) paymentWanted({thousandYuan, 1000});
  pass(0.2f);
  EXPECT_EQ(hero.dwZhuGold, ingots + 20'000) << "the first payment alone is doubled";
  EXPECT_EQ(hero.maxBadge, badges + 20'000);
  constexpr int badgeExchange = 514;
  send_msg_28_59(menuOf(badgeExchange), badgeExchange);
  pass(0.2f);
  EXPECT_EQ(ActivityInfo->detail(badgeExchange)->dbindexvalue, hero.maxBadge) << "the badges that the player reads above it";
  EXPECT_EQ(hero.VIPLevel, vip + 1);
  const int tigers = dragonTiger->nTigerTicket;
  EXPECT_TRUE(spend(*player, {{701002, 500}}));
  pass(0.2f);
  EXPECT_EQ(dragonTiger->nTigerTicket, tigers + 1) << "for what he spends";
  // The day's payments, without the doubling, come to 300 + 10,000 + 10,000 = 20,300 ingots, or 40
  // times 500 with 300 left over. The 300 of the next day make 600 of that rest, enough for one
  // more appraisal.
  const int appraisals = g_HuntDragon_Info->nPlayTime;
  passMidnight();
  EXPECT_EQ(g_HuntDragon_Info->nPlayTime, appraisals) << "what he has paid for is left";
  paymentWanted({thirtyYuan, 30});
  pass(0.2f);
  EXPECT_EQ(g_HuntDragon_Info->nPlayTime, appraisals + 1) << "each 500 ingots bring one, also those of two days together";
  // With the midnight above these make five, so the next activity has begun, and 1000 yuan bring
  // 20,000 ingots instead of 10,000.
  for (int days = 4; days > 0; --days) passMidnight();
  const std::int64_t held = hero.dwZhuGold;
  paymentWanted({thousandYuan, 1000});
  pass(0.2f);
  EXPECT_EQ(hero.dwZhuGold, held + 20'000) << "the next activity doubles a payment again";
}

TEST_F(Days, WhoRechargesIsSentTheRewardOfHisSignOnTheNextDay) {
  enterPracticeWorld();
  // Hides the fixture's constant of the same name within this test. passMidnight still uses the
  // constant.
  const int day = kingSignRecord->dayOfIt();
  EXPECT_EQ(kingSignRecord->day(day).nSignlev, silverSign);
  paymentWanted({9, 1000});
  pass(0.2f);
  EXPECT_EQ(kingSignRecord->day(day).nSignlev, kingSign);
  // Counted after the payment, so that a letter about the payment itself isn't taken for the
  // reward.
  const std::size_t letters = MailInfo->mailList.size();
  passMidnight();
  EXPECT_EQ(MailInfo->mailList.size(), letters + 1);
  comeAgain();
  EXPECT_EQ(MailInfo->mailList.size(), letters + 1) << "it comes but once";
}

TEST_F(Days, WhoRechargesRisesInTheRanking) {
  enterPracticeWorld();
  static constexpr int contest = 304, thousandYuan = 9;
  // Returns his rank and checks on the way that the activity's page and the ranking agree on rank
  // and score. It closes the screen at the end, so that the next call opens it afresh.
  const auto standing = [] {
    askAgain(contest);
    openActivityRanking(mydb_huodongzhu_tbl[contest]["排行榜结算类型|RankkprizeType"]);
    pass(0.5f);
    EXPECT_EQ(ActivityInfo->detail(contest)->rank, activityRanking->myRank);
    EXPECT_EQ(ActivityInfo->detail(contest)->rankvalue, activityRanking->own.score);
    findScreen("Activity_SpecialHandle_Rank")->close();
    return activityRanking->myRank;
  };
  EXPECT_EQ(standing(), 11) << "he has just reached what the ranking asks for, and ten others have paid more";
  paymentWanted({thousandYuan, 1000});
  pass(0.2f);
  const int rank = standing();
  // First place would leave no room for the second payment to show anything, since a better rank
  // is a smaller number.
  EXPECT_GT(rank, 1);
  paymentWanted({thousandYuan, 1000});
  pass(0.2f);
  EXPECT_LT(standing(), rank);
}

TEST_F(Days, ARewardForSpendingIngotsIsAnnouncedOnceHeHasSpentThem) {
  enterPracticeWorld();
  constexpr int forSpending = 403, elixirs = 1005;
  // Claims whatever is already due, so that no dot is left from before. The dot at the end can
  // then only come from the ingots spent in between.
  for (const TableRow& reward : entriesOf(forSpending)) {
    send_msg_28_18(forSpending, reward["子条目|subId"]);
    pass(0.2f);
  }
  ASSERT_FALSE(ActivityInfo->hasDot(forSpending));
  SendMsg_4_19(elixirs, 600);
  pass(0.2f);
  EXPECT_TRUE(ActivityInfo->hasDot(forSpending));
}

TEST_F(Days, MissionsRaiseTheBattlePass) {
  enterPracticeWorld();
  constexpr int storyDungeons = 3;  // a completed daily task that brings 10 points
  const int points = DragonWarfareInfo->curpoint, level = DragonWarfareInfo->curlevel;
  quest::ClaimDailyTask claim;
  claim.set_nid(storyDungeons);
  send(claim);
  pass(0.2f);
  EXPECT_EQ(DragonWarfareInfo->curpoint, points + 10);
  // 200 yuan in two payments bring 200 points, one to the yuan. They must lift the pass by exactly
  // one level for the sum at the end to hold.
  paymentWanted({5, 100});
  paymentWanted({5, 100});
  pass(0.2f);
  EXPECT_EQ(DragonWarfareInfo->curlevel, level + 1);
  // Points above the price of a level are kept. The price stands in the row of the level reached:
  // with 20 points at first and a price of 150, 20 + 10 + 200 - 150 leaves 80.
  EXPECT_EQ(DragonWarfareInfo->curpoint, points + 10 + 200 - int(mydb_shenlong_tbl[level + 1]["升级点数"]));
}

TEST_F(Days, BringHisStaminaBack) {
  enterPracticeWorld();
  const int rested = player->character.stamina;
  SendMsg_2_91(Instances::getOnlyIndex(1, storyLine, 1, 1));
  pass(1);
  ASSERT_LT(PlayerPool.getHero()->nBodyNum, rested);
  send_msg_7_35();
  pass(1);
  // A login mustn't refill the stamina. It has to be as low as before, and midnight alone brings
  // it back.
  comeAgain();
  EXPECT_LT(PlayerPool.getHero()->nBodyNum, rested);
  passMidnight();
  EXPECT_EQ(PlayerPool.getHero()->nBodyNum, rested);
}

TEST_F(Days, EachMissionCountsWhatItAsksFor) {
  enterPracticeWorld();
  reward(*player, {{GRT_YB, 10'000}});
  // Begins a day on which no mission has been counted yet, as the checks for 0 below require.
  passMidnight();
  constexpr int storyDungeons = 3, decomposition = 5, experienceWaves = 7, donation = 8, treasureHunt = 10, fruits = 12;
  const std::pair<int, std::function<void()>> deeds[] = {
      {storyDungeons, [] { SendMsg_2_91(Instances::getOnlyIndex(1, storyLine, 1, 1)); }},
      {decomposition, [] { decompose({autoGetDecomposeEquip(DecomposeKind::equipment).at(0)}); }},
      {donation, [] { Send_6_55_Msg({getBagGuildContributeList().at(0)}); }},
      {treasureHunt, [] { huntTreasures(1); }},
      {fruits, [] { claimGenerator(spiritTree); }},
      {experienceWaves,
       [] {
         send_msg_20_101(DTT_EXP);
         pass(8);
         // Four monsters together must count as one wave, not as four.
         for (int monsters = 0; monsters < 4; ++monsters) player->slays(0);
       }},
  };
  for (const auto& [mission, act] : deeds) {
    // Checked just before its own deed, so a mission that was also raised by an earlier deed in
    // the list is found here.
    ASSERT_EQ(dailyMissions->timesDone(mission), 0) << mission;
    act();
    pass(1);
    EXPECT_EQ(dailyMissions->timesDone(mission), 1) << mission;
  }
}

TEST_F(Days, AnEmptyTreasureBowlIsFollowedByAnother) {
  enterPracticeWorld();
  constexpr int forVip = 3;
  send_msg_28_133(forVip);
  pass(0.2f);
  ASSERT_TRUE(CornucopiaInfo->activated(forVip));
  const int days = static_cast<int>(std::ssize(bowlDays(forVip)));
  ASSERT_FALSE(CornucopiaInfo->waits(forVip, 3));
  // Jumps to one second after the next midnight. At ten o'clock 36,000 seconds of the day have
  // passed, and 86,400 - 36,000 + 1 = 50,401 are added.
  useTestClock(server.clock() + day - server.ofDay() + 1);
  EXPECT_TRUE(CornucopiaInfo->waits(forVip, 3)) << "its day begins at midnight, like all others";
  // Goes well past the bowl's days without a claim, so that the last of them is still waiting and
  // nothing has lapsed.
  for (int i = 0; i < 8; ++i) passMidnight();
  ASSERT_TRUE(CornucopiaInfo->waits(forVip, days)) << "what he has paid for isn't lost";
  // Days are numbered from 1. Once each is claimed the bowl is empty, and only the midnight after
  // that makes room for another.
  for (int each = 1; each <= days; ++each) {
    send_msg_28_135(forVip, each);
    pass(0.2f);
  }
  EXPECT_FALSE(CornucopiaInfo->waits(forVip));
  passMidnight();
  EXPECT_TRUE(CornucopiaInfo->canActivate(forVip));
  EXPECT_FALSE(CornucopiaInfo->activated(forVip));
}

TEST_F(Days, ALevelBringsItsGiftAndEndsTheQuestForIt) {
  constexpr int experience = 701003, quest = 199, wanted = 86;
  // Placed in the account before the login, so that the player enters as this character, with the
  // quest already under way.
  practiceAccounts()["visitor"].characters.emplace(
      1, PracticeCharacter{.id = 1, .name = "青衫客", .level = 59, .quests = {{quest, QUESTDOING}}});
  enterPracticeWorld();
  const int gifts = WelfareInfo->waiting(welfareType::levelGifts);
  // Stops at the wanted level, and after 20 gifts at the latest, so that a level that no longer
  // rises ends in a failure and not in an endless loop.
  for (int tries = 0; tries < 20 && PlayerPool.getHero()->dwLevel < wanted; ++tries) {
    reward(*player, {{experience, 500'000'000}});
    pass(0.1f);
  }
  pass(1.2f);
  EXPECT_GT(WelfareInfo->waiting(welfareType::levelGifts), gifts);
  const auto told = std::ranges::find(MissionInfo->quests, quest, &QuestRecord::nID);
  // Ends the test here if the quest is gone, because the next line would read past the end of the
  // list.
  ASSERT_NE(told, MissionInfo->quests.end());
  EXPECT_EQ(told->nActionType, QUESTCOMPLETED);
}

TEST_F(Days, ALevelWaitsForAPageOfInscriptions) {
  constexpr int experience = 701003, page = 1, lastGroup = 6, before = 119;
  practiceAccounts()["visitor"].characters.emplace(1, PracticeCharacter{.id = 1, .name = "青衫客", .level = before - 1});
  enterPracticeWorld();
  // Far more experience than one level needs, in parts that still fit a signed 32-bit number. He
  // starts at 118 and must stop at 119 with the rest in hand.
  for (int gifts = 0; gifts < 4; ++gifts) reward(*player, {{experience, 2'000'000'000}});
  pass(1.2f);
  const HeroRecord& hero = *PlayerPool.getHero();
  EXPECT_EQ(hero.dwLevel, before);
  EXPECT_TRUE(reads("后才可继续提升角色等级"));
  unlockInscriptions(page, lastGroup, true);
  pass(1.2f);
  // True stands for a page that is unlocked, whatever the name suggests.
  EXPECT_TRUE(g_bInstriptionLock(page));
  // No experience was given since the page was opened, so the rise comes from what had been held
  // back.
  EXPECT_GT(hero.dwLevel, before);
  EXPECT_FALSE(reads("后才可继续提升角色等级"));
}

TEST_F(Days, WhatPromisesLifeGivesIt) {
  enterPracticeWorld();
  const HeroRecord& hero = *PlayerPool.getHero();
  const int life = hero.dwMaxHP;
  EXPECT_EQ(hero.nNowHp, life);
  constexpr int wound = 1000;
  // A negative amount takes life away. The wound shows later whether new life heals him by
  // mistake.
  player->restore(-wound, 0);
  const std::int64_t promised = innerPower.total()[ATAT_HP];
  SendMsg_2_108();
  pass(0.2f);
  const std::int64_t more = innerPower.total()[ATAT_HP] - promised;
  EXPECT_GT(more, 0);
  const auto [level, lit] = bondIn(player->character.grown[treasureBonds], 1);
  // bondGives counts in ten-thousandths, so 500 is a share of 0.05. If the inner power then
  // promises 200 more, the greatest life must rise by 210, and the tolerance of 1 below allows for
  // rounding.
  const double share = static_cast<double>(bondGives(1, level, lit)) / 10'000;  // the share of his life that the bond adds
  EXPECT_NEAR(hero.dwMaxHP, life + static_cast<double>(more) * (1 + share), 1);
  // Present and greatest life rise by the same amount, so exactly the wound of 1000 is still
  // missing.
  EXPECT_EQ(hero.nNowHp, hero.dwMaxHP - wound);
}

TEST_F(Days, MeritBringsAPromotion) {
  enterPracticeWorld();
  const int rank = officialRank.level();
  reward(*player, {{GRT_MERIT, 5000}});
  send(activities::Promotion());
  pass(0.2f);
  EXPECT_EQ(officialRank.level(), rank + 1);
}

TEST_F(Days, ARefusalHasWords) {
  enterPracticeWorld();
  constexpr struct {
    const char* name;
    void (*ask)();
    const char* words;
  } cases[] = {
      {"a second war",
       [] {
         clan::SetRelation war;
         war.set_nclanid(103);
         war.set_state(2);
         send(war);
       },
       "尚未结束"},
      {"a day that is signed", [] { send_msg_28_106(0, goldSign); }, "已经领取过了"},
      {"goods for more stones than he has",
       [] {
         // Asks for three goods in turn. It is enough that one of them costs more than he has,
         // since the test looks for the words alone.
         for (const int goods : {1, 4, 7}) send_msg_2_147(goods, 1);
       },
       "所需材料不足"},
      {"a second guild boss",
       [] {
         // The first call is meant to succeed, and the second, for another team, to be refused
         // while that boss is still there.
         for (int times = 0; times < 2; ++times) {
           guild::CallGuildBoss call;
           call.set_teamid(1 + times);
           send(call);
         }
       },
       "尚未结束"},
      {"a sweep of the tower's first floors", [] { SendMsg_7_42(IST_SKY); }, "通关镇妖塔20层后方可扫荡"},
  };
  for (const auto& [name, ask, words] : cases) {
    pass(4);  // until earlier messages are gone
    // Two cases expect the same words. Without this check, a message left over from the earlier
    // one could pass for the answer to the later one.
    EXPECT_FALSE(reads(words)) << name;
    ask();
    pass(0.3f);
    EXPECT_TRUE(reads(words)) << name;
  }
}

}  // namespace
