/*
 * Writes small tables of events, sets the server clock and checks what is open, for how long, and
 * what comes next. Hours in the table are seconds after midnight, as start/end, with "|" between
 * several openings; an empty week column means that an event takes place daily. The tests share
 * one reference, the midnight that begins Friday, 2027-1-15, in the operator's time zone, and add
 * seconds, minutes, hours or days to it.
 */
#include "state/timed_events.h"

#include "base/server_clock.h"
#include "client.h"
#include "state/peak.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

struct TimedEvents : Client {};

TEST_F(TimedEvents, FollowTheOperatorsClockWhereverThePlayerIs) {
  // Puts the device five hours west of Greenwich. Days and hours must come from the operator's
  // zone and not from this one.
  SDL_setenv("TZ", "NewYork5", 1);
  writeTable("huodong", "编号,活动时间|times,周几开启|week\n4,72000/75600,3|6\n5,72000/75600,\n");
  constexpr int hour = 3600, day = 24 * hour;
  // The number is midnight at Greenwich. East of it the same day begins earlier, so the offset is
  // subtracted.
  const std::int64_t friday = 1'799'971'200 - eastOfGreenwich();  // at midnight
  const struct {
    std::int64_t time;
    int siege, daily;
  } cases[] = {{friday, 1, 0},
               {friday + 22 * hour, 1, 1},
               {friday + day + 19 * hour, 0, 0},
               {friday + day + 20 * hour, 0, 0},  // the event is open
               {friday + day + 21 * hour, 4, 1}};
  // Event 4 opens from 20:00 to 21:00 on Wednesdays and Saturdays. On Friday it is one day away;
  // from Saturday 21:00, when it has just ended, Wednesday is four days away. The daily event
  // moves on to tomorrow in the same way.
  for (const auto& [time, siege, daily] : cases) {
    server.set(static_cast<double>(time));
    EXPECT_EQ(daysUntil(kInvalidBeg), siege) << time - friday;
    EXPECT_EQ(secondsLeft(tEquipEnvoy), time == friday + day + 20 * hour ? hour : 0) << time - friday;
    EXPECT_EQ(daysUntil(tEquipEnvoy), daily) << time - friday;
  }
}

TEST_F(TimedEvents, ASeasonCountsItsDaysAlone) {
  constexpr int day = 24 * 60 * 60;
  const std::int64_t friday = 1'799'971'200 - eastOfGreenwich();  // 2027-1-15 at midnight
  writeTable("huodong", "编号,活动时间|times,周几开启|week,活动开始日期,活动结束日期\n46,3600/7200,1,2027-1-14,2027-1-15\n");
  // The season runs from the first second of the 14th to the last one of the 15th. Its row also
  // names hours and Mondays, but these don't narrow it.
  for (const auto& [time, open] : {std::pair(-day - 1, false), {-day, true}, {0, true}, {day - 1, true}, {day, false}}) {
    server.set(static_cast<double>(friday + time));
    EXPECT_EQ(isPeakSeason(), open) << time;
  }
}

TEST_F(TimedEvents, GoOnPastMidnight) {
  writeTable("huodong",
             "编号,活动时间|times,周几开启|week,面板内排序\n5,82800/86400|0/3600,,1\n6,36000/37800,,1\n"
             "7,82800/86400|0/3600,5,101\n47,0/43200|43200/86400,,101\n");
  constexpr int hour = 3600, day = 24 * hour, half = hour / 2;
  const std::int64_t friday = 1'799'971'200 - eastOfGreenwich();  // at midnight
  const struct {
    int time, left, length, onFridays, rounds, next, start;
  } cases[] = {{half, half, 2 * hour, half, 12 * hour - half, 6, 23 * hour},
               {13 * hour, 0, 2 * hour, 0, 11 * hour, 5, 23 * hour},
               {23 * hour + half, hour + half, 2 * hour, half, half, 6, 23 * hour},
               {day + half, half, 2 * hour, 0, 12 * hour - half, 6, 23 * hour}};
  // 23:00 to 24:00 and 0:00 to 1:00 make one opening of two hours, so at 23:30 an hour and a half
  // is left. Event 7 takes place on Fridays alone: at 23:30 it has half an hour left, and at 0:30
  // on Saturday it is closed. Event 47 isn't joined over midnight.
  for (const auto& [time, left, length, onFridays, rounds, next, start] : cases) {
    SCOPED_TRACE(time);
    server.set(static_cast<double>(friday + time));
    EXPECT_EQ(secondsLeft(tEquipEnvoy), left);
    EXPECT_EQ(openingLength(tEquipEnvoy), length);
    EXPECT_EQ(secondsLeft(7), onFridays);
    EXPECT_EQ(secondsLeft(OA_WANMOPALACE), rounds);
    EXPECT_EQ(EventCalendar::nextActivity(), next);
    EXPECT_EQ(nextStart(tEquipEnvoy), start);
  }
}

TEST_F(TimedEvents, AreAnnouncedWithTheFirstHourOfTheirNextDay) {
  writeTable("huodong", "编号,活动时间|times,周几开启|week,面板内排序\n5,43200/45000|72000/75600,6,1\n");
  constexpr int hour = 3600;
  const std::int64_t friday = 1'799'971'200 - eastOfGreenwich();  // at midnight
  // The hours count from midnight on Friday, and the event takes place on Saturdays at 12 and 20.
  // nextStart gives a time of day without the date: at 22 on Saturday it is 12 again, a week
  // later.
  for (const auto& [now, start] : {std::pair(15, 12), {24 + 11, 12}, {24 + 15, 20}, {24 + 22, 12}}) {
    server.set(static_cast<double>(friday + now * hour));
    EXPECT_EQ(EventCalendar::nextActivity(), 5) << now;
    EXPECT_EQ(nextStart(5), start * hour) << now;
  }
}

TEST_F(TimedEvents, WhatTheHeroCantJoinHidesNothingThatHeCan) {
  writeTable("huodong",
             "编号,活动时间|times,等级需求|needlv,面板内排序\n5,36000/39600,80,1\n22,,65,1\n26,,80,1\n33,36000/39600,60,1\n"
             "6,50400/54000,65,1\n7,57600/61200,60,1\n");
  constexpr int hour = 3600;
  server.set(static_cast<double>(1'799'971'200 - eastOfGreenwich() + 10 * hour));
  PlayerPool.heroId = 1;
  // Events 22 and 26 have no hours in the table; they are open because the server says so.
  ActivityState->crossServer = {BS_AT_JIALAN, BS_AT_MINEWAR};
  // At level 62 he may join 33 now and 7 later, so 22, 26 and 6 are passed over. At level 50 he
  // can join none of them, and then events are named regardless of his level.
  for (const auto& [level, now, next] : {std::tuple(62, 33, 7), {65, 22, 6}, {80, 26, 6}, {50, 26, 6}}) {
    heroAppears(1).dwLevel = level;
    EXPECT_EQ(ActivityState->nowActivity(), now) << level;
    EXPECT_EQ(EventCalendar::nextActivity(), next) << level;
  }
}

TEST_F(TimedEvents, WhatGoesOnOrIsOverHidesNothingThatBegins) {
  writeTable("huodong", "编号,活动时间|times,面板内排序\n6,36000/43200,1\n22,37200/39600,1\n33,39000/41400,1\n");
  constexpr int minute = 60, noneIsOn = -1;
  PlayerPool.heroId = 1;
  heroAppears(1);
  const struct {
    int time, pigs;
    std::vector<int> told;
    int now;
  } cases[] = {{605, 3, {}, OA_GoldPig},
               {605, 0, {}, noneIsOn},
               {605, 3, {BS_AT_MINEWAR}, OA_MineFight},  // earlier than in the table
               {625, 3, {}, OA_MineFight},
               {655, 3, {BS_AT_MINEWAR}, OA_KillingFields},
               {700, 3, {}, OA_GoldPig}};
  // Of several open events the one that began last is named: at 10:55 event 33 goes before 22, and
  // 22 before 6. The pigs count as over once none is left, even within their hours.
  for (const auto& [time, pigs, told, now] : cases) {
    server.set(static_cast<double>(1'799'971'200 - eastOfGreenwich() + time * minute));
    ActivityState->entries[OA_GoldPig].count = pigs;
    ActivityState->crossServer = told;
    EXPECT_EQ(ActivityState->nowActivity(), now) << time << ' ' << pigs;
  }
}

TEST_F(TimedEvents, FollowEachOtherWithoutAGap) {
  writeTable("huodong", "编号,活动时间|times\n4,\n47,0/7200|7200/14400\n33,36000/37800|72000/75600\n");
  const std::int64_t midnight = 1'799'971'200 - eastOfGreenwich();
  const struct {
    int time, hall, fields, length;
    std::string ends;
  } cases[] = {{7199, 1, 0, 3600, "02:00"},
               {7200, 7200, 0, 3600, "04:00"},
               {37'799, 0, 1, 1800, ""},
               {72'000, 0, 3600, 3600, ""},
               {75'600, 0, 0, 3600, ""}};
  // Openings that touch within a day stay separate: at 1:59:59 one second is left, and at 2:00 a
  // new two hours begin. While event 33 is closed its length is 3600, as in the evening, even if
  // the half hour of the morning comes next.
  for (const auto& [time, hall, fields, length, ends] : cases) {
    server.set(static_cast<double>(midnight + time));
    EXPECT_EQ(secondsLeft(OA_WANMOPALACE), hall) << time;
    EXPECT_EQ(secondsLeft(OA_KillingFields), fields) << time;
    EXPECT_EQ(openingLength(OA_KillingFields), length) << time;
    EXPECT_EQ(presentOpening(OA_WANMOPALACE) ? endOf(*presentOpening(OA_WANMOPALACE)) : "", ends) << time;
    EXPECT_FALSE(nextOpening(kInvalidBeg)) << "it has no hours";
  }
}

TEST_F(TimedEvents, HaveTheirDatesAlsoWhereASpreadsheetHasSavedThem) {
  // The second row has slashes and times of day. Both rows must mean the whole of the 16th and the
  // 17th, so neither 10:00 nor 0:00 cuts a day short.
  writeTable("huodong", "编号,活动开始日期,活动结束日期\n5,2027-1-16,2027-1-17\n6,2027/1/16 10:00,2027/1/17 0:00\n");
  constexpr int day = 24 * 3600;
  const std::int64_t friday = 1'799'971'200 - eastOfGreenwich();  // the 15th, at midnight
  for (const int passed : {0, 1, 2, 3}) {
    server.set(static_cast<double>(friday + passed * day));
    for (const int event : {5, 6})
      EXPECT_EQ(EventCalendar::takesPlaceToday(mydb_huodong_tbl[event]), passed == 1 || passed == 2) << event << ' ' << passed;
  }
}

}  // namespace
