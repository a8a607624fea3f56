// A faulty server, or one of another version, may send numbers that make no sense. The client limits them when it receives them.
#include "base/server_clock.h"
#include "proto/activities.pb.h"
#include "proto/contests.pb.h"
#include "proto/draws.pb.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "proto/events.pb.h"
#include "proto/festivals.pb.h"
#include "proto/games.pb.h"
#include "proto/logic.pb.h"
#include "proto/login.pb.h"
#include "proto/lottery.pb.h"
#include "proto/pavilion.pb.h"
#include "proto/quests.pb.h"
#include "state/daily_dungeons.h"
#include "state/dungeons.h"
#include "state/washing.h"
#include "test_server.h"
#include "world/roles.h"

namespace {

// The ends of int, where adding, negating or counting up to a value goes wrong first.
constexpr int most = std::numeric_limits<int>::max(), least = std::numeric_limits<int>::min();

struct Limits : TestServer {
  // Logs in, enters the world and loads a map before the hero's record arrives, so the tests start
  // from a running game with a hero of level 85.
  Limits() {
    login::LoginResult welcome;
    welcome.set_errorcode(0);
    welcome.mutable_character()->set_szname("x");
    tell(welcome);
    enterWorld();
    logic::EnterMap map;
    map.set_mapid(1006);
    tell(map);
    tellLevel(85);
  }
  void tellLevel(int level) {
    logic::HeroRecord hero;
    hero.set_id(1);
    hero.set_dwlevel(level);
    tell(hero);
  }
};

TEST_F(Limits, AnAbsurdLevelDoesntHoldTheClientUp) {
  // The jumps span the whole range of int. A client that handled each level between two values
  // would take billions of steps. The sensible 86 at the end shows that later records are still
  // accepted.
  for (const int level : {most, least, most, 86}) tellLevel(level);
  EXPECT_EQ(PlayerPool.getHero()->dwLevel, 86);

  activities::BattlePass pass;
  pass.set_curlevel(most);
  tell(pass);
  EXPECT_TRUE(PlayerPool.getHero());
}

TEST_F(Limits, AbsurdNumbersInAnyRecordAreOutlived) {
  for (const int number : {most, least}) {
    equipment::Items items;
    for (const int id : {1, 2}) {
      equipment::Item& item = *items.add_items();
      item.set_i64itemid(id);
      item.set_dwbaseid(702001);
      // Two stacks of the same kind hold 2147483647 each. Their sum, 4294967294, doesn't fit into
      // an int, so adding up the bag is tested too.
      item.set_dwcount(most);
      item.set__parm8(number);
    }
    tell(items);
    dungeons::stPlayerGemUpdate gems;
    gems.add_infos()->set_pos(number);
    tell(gems);
    quest::Quests quests;
    quests.add_quests()->set_nid(1);
    quests.mutable_quests(0)->set_nactiontype(number);
    tell(quests);
    logic::FlyResult flight;
    flight.set_errorcode(number);
    tell(flight);
    contests::stSoloMatch match;
    match.set_err(number);
    tell(match);
  }
  EXPECT_TRUE(PlayerPool.getHero());
  problems.clear();  // the log reports these numbers
}

TEST_F(Limits, PricesAndValuesStayWithinReason) {
  // The highest price the client accepts, 10 to the power of 17. It leaves room below the limit of
  // 64 bits, about 92 times as much.
  constexpr std::int64_t highest = 100'000'000'000'000'000;
  std::vector<DailyReward> offered;
  // Collects the offers as they are announced. Reading back() below relies on every reward, even
  // an absurd one, being announced while it is told.
  const Listening waits = dailyRewardWaits.listen([&](const DailyReward& reward) { offered.push_back(reward); });
  for (const std::int64_t number : {std::numeric_limits<std::int64_t>::max(), std::numeric_limits<std::int64_t>::min()}) {
    dungeons::DailyReward reward;
    reward.set_instype(1);
    reward.set_valuetype(GRT_EXP);
    reward.set_yb(number);
    reward.set_discount(9e18);
    tell(reward);
    // The largest number comes down to the highest price, and the most negative becomes 0, since a
    // price can't be below nothing.
    EXPECT_EQ(offered.back().ingotPrice(), number > 0 ? highest : 0);
    equipment::Washed roll;
    (*roll.add_positions()->mutable_rolled())[ATAT_HP] = number;
    tell(roll);
    // The lowest 64-bit number has no positive counterpart, so abs is only defined here because
    // the value was limited on arrival.
    EXPECT_LT(std::abs((*washed)[0].rolled.at(ATAT_HP)), highest);
    dungeons::Stages stages;
    stages.add_cleared()->set_nhard(number > 0 ? most : least);
    tell(stages);
    EXPECT_LT(std::abs(InstanceInfo->clearedDifficulty(0)), 100);
  }
}

// All data arrives before a page opens, so each page has to build itself from absurd numbers. The
// next test does the reverse and sends them to a page that is already open.
TEST_F(Limits, PagesOfEventsOutliveAbsurdNumbers) {
  for (const int number : {most, least}) {
    draws::Eggs eggs;
    eggs.add_tiers()->set_index(1);
    eggs.mutable_tiers(0)->set_openindex(number);
    tell(eggs);
    games::PowerClimb climb;
    climb.set_nday(number);
    tell(climb);
    games::Awakening awakening;
    awakening.add_conditioninfos()->set_type(1);
    awakening.mutable_conditioninfos(0)->set_curindex(number);
    tell(awakening);
    festivals::Prayer prayer;
    prayer.set_onlinetime(number);
    tell(prayer);
    lottery::LotteryStatus lottery;
    lottery.add_info()->set_nindex(1);
    lottery.mutable_info(0)->set_ntimes(number);
    tell(lottery);
    games::KingSign sign;
    // The event begins now, so that its time is plausible and the charge is the one absurd value.
    sign.set_ubegintime(static_cast<std::uint32_t>(server.time()));
    sign.add_days()->set_ncharge(number);
    tell(sign);
    activities::DayPacks packs;
    packs.set_dayindex(1);
    packs.set_prizetype(1);
    packs.add_infos()->set_rank(1);
    packs.mutable_infos(0)->set_buynum(number);
    tell(packs);
    for (const char* name : {"KingSign_RewardShow", "LotteryEgg", "Activity_FightClimb", "Activity_BossAwaken",
                             "Activity_AllLottery", "NewYearPray", "Activity_LimitTreasure_Main"}) {
      PushUI(findScreen(name)->openSample());
      // Lets a moment go by, so that the page also survives its first updates and not just its
      // construction.
      pass(0.1f);
      EXPECT_TRUE(isOpen(name)) << name;
      findScreen(name)->close();
    }
    // This screen isn't in the list above, so the loop hasn't closed it. It has to be gone before
    // the second number is tried.
    findScreen("NewYearActivity")->close();
  }
}

TEST_F(Limits, PagesOfIdleGainsAndSpecialMapsOutliveThem) {
  for (const char* name : {"JiuLongBi", "PeakFB_Main", "DefendMapUI", "RechargeMap_Boss"}) {
    // The screen stays open through both rounds, so it must cope with a jump from the highest
    // number straight to the lowest.
    PushUI(findScreen(name)->openSample());
    for (const int number : {most, least}) {
      dungeons::stNineWallAndTree generators;
      generators.set_walllev(number);
      tell(generators);
      events::DisorderedRealm realm;
      realm.set_fbfloor(number);
      tell(realm);
      pavilion::Defence defence;
      // The player has to be inside with a valid difficulty, so that the wave is the only
      // senseless part.
      defence.set_inside(true);
      defence.set_difficulty(2);
      defence.set_wave(number);
      tell(defence);
      pavilion::RechargeBosses bosses;
      bosses.add_bosses()->set_itemcount(number);
      tell(bosses);
    }
    EXPECT_TRUE(isOpen(name)) << name;
    findScreen(name)->close();
  }
}

// The player sees that something was refused, and a number that he can report.
TEST_F(Limits, AMessageThatTheTablesDontHaveIsToldByItsNumber) {
  // Waits for the loading screen to go before looking for text, but ten seconds at most, so a
  // stuck screen leads to a failed expectation instead of an endless loop.
  for (int second = 0; second < 10 && isOpen("Loading"); ++second) pass(1);
  equipment::Refused refused;
  refused.set_message(987654);
  tell(refused);
  EXPECT_TRUE(reads("987654"));
}

// He may have asked from the bag, at an NPC, or in a window that closes after the tap.
TEST_F(Limits, WhyNothingGrowsIsToldWhereverHeIs) {
  for (int second = 0; second < 10 && isOpen("Loading"); ++second) pass(1);
  int number = 987654;
  // Takes any answer that has an error code. The number rises with each call, from 987655 to
  // 987660, so a message left over from the previous answer can't satisfy the check. The type name
  // tells which answer failed.
  const auto expectTold = [&](auto answer) {
    answer.set_errorcode(++number);
    tell(answer);
    EXPECT_TRUE(reads(std::to_string(number))) << answer.GetTypeName();
  };
  expectTold(equipment::Grown());
  expectTold(equipment::Awakened());
  expectTold(equipment::GodSuits());
  expectTold(equipment::RefineLevels());
  expectTold(equipment::Washed());
  expectTold(equipment::Inscriptions());
}

}  // namespace
