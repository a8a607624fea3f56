/*
 * Tests the calendar of daily events: what it lists at a given time and which screen each entry
 * opens. openAt() sets the clock before it enters the world and shows the calendar, so the first
 * list is already made for that hour. goTo() then finds a row and follows its button, while
 * lists() only reads the calendar's text and needs it to be open. Some tests move the clock again
 * while the calendar stays open, to see that it follows.
 */
#include "client.h"
#include "engine/list.h"
#include "screens/activities.h"
#include "screens/events.h"
#include "state/generators.h"
#include "state/timed_events.h"

namespace {

struct DailyEvents : Client {
  void openAt(int hour) {
    // The base value is 16:00 on that Friday, so hour 12 subtracts 4 * 3600 = 14,400 seconds.
    useTestClock(1'800'000'000 + (hour - 16) * 3600);  // a Friday at this hour
    enterPracticeWorld();
    PushUI(UI_activityShow());
    pass(0.1f);
  }
  // Scrolls to an event and taps its button.
  static void goTo(std::string_view name) {
    const Ref<List> offers = findScreen("ActivityShow")->root()->find<List>("events");
    for (int row = 0; row < offers->count(); ++row) {
      offers->toRow(row);
      pass(0.1f);
      // A row can be missing even after scrolling to it, so it is tested before its text is read.
      if (!offers->at(row) || !reads(name, *offers->at(row))) continue;
      tap(*offers->at(row)->find("go"));
      return pass(0.7f);
    }
    ADD_FAILURE() << name << " isn't listed";
  }
  static bool lists(std::string_view words) { return reads(words, *findScreen("ActivityShow")->root()); }
};

TEST_F(DailyEvents, ListsWhatIsOnTodayAndLeadsThere) {
  openAt(12);
  EXPECT_TRUE(lists("野外首领"));
  EXPECT_TRUE(lists("进行中"));
  EXPECT_FALSE(lists("王城争霸")) << "it is held on other days";
  EXPECT_FALSE(lists("内功副本"));
  // The dungeon is listed under another tab, which is why it was absent just before and goTo() can
  // find it only now.
  tap("日常副本");
  pass(0.1f);
  goTo("内功副本");
  EXPECT_FALSE(isOpen("ActivityShow"));
  EXPECT_TRUE(isOpen("EquipEnvoy"));
}

TEST_F(DailyEvents, ADayWithoutEventsSaysSo) {
  // The only event runs from 43200 to 45000 seconds after midnight, 12:00 to 12:30, on day 6. The
  // table is in place before the world is entered. On Friday at noon the list is therefore empty;
  // 20 hours after the base time it is Saturday noon and the event must appear without reopening
  // the calendar.
  writeTable("huodong", "编号,活动名称|name,活动时间|times,周几开启|week\n2,野外首领,43200/45000,6\n");
  addUpdates(folder);
  openAt(12);
  EXPECT_FALSE(lists("野外首领"));
  EXPECT_TRUE(lists("今日暂无活动"));
  useTestClock(1'800'000'000 + (24 + 12 - 16) * 3600);
  pass(11);
  EXPECT_TRUE(lists("野外首领"));
  EXPECT_FALSE(lists("今日暂无活动"));
}

TEST_F(DailyEvents, FollowTheClock) {
  openAt(23);
  EXPECT_FALSE(lists("王城争霸"));
  useTestClock(1'800'000'000 + (24 + 20 - 16) * 3600);  // Saturday, 20:00
  pass(11);
  EXPECT_TRUE(lists("王城争霸"));
}

TEST_F(DailyEvents, EventsWithScreensOfTheirOwnOpenThem) {
  enterPracticeWorld();
  const std::pair<int, const char*> screens[] = {{OA_OneVOne, "AcrossServer_Slot"},
                                                 {OA_SPRINGMINE, "NewYearMining"},
                                                 {OA_WUXUMIJING, "PeakFB_Main"},
                                                 {OA_WANMOPALACE, "Pandaemonium_Main"}};
  for (const auto& [kind, screen] : screens) {
    g_ActivityOpenPanel(kind);
    pass(0.2f);
    EXPECT_TRUE(isOpen(screen)) << kind;
    findScreen(screen)->close();
  }
}

// These rows stay even if the daily tasks that lead there are done.
TEST_F(DailyEvents, DungeonsWithoutHoursHaveARowToo) {
  enterPracticeWorld();
  const std::pair<const char*, const char*> screens[] = {{"剧情副本", "MainFB"},
                                                         {"竞技场", "arenaMain"},
                                                         {"镇妖塔", "InhibitDemonTower"},
                                                         {"守卫剑阁", "DefendSword"},
                                                         {"BOSS禁地", "BossForbiddenArea"}};
  for (const auto& [name, screen] : screens) {
    PushUI(UI_activityShow());
    // Each button closes the calendar, so every round opens a new one and has to choose the tab
    // again.
    tap("日常副本");
    pass(0.1f);
    goTo(name);
    EXPECT_TRUE(isOpen(screen)) << name;
    EXPECT_FALSE(isOpen("ActivityShow")) << name;
    findScreen(screen)->close();
  }
}

TEST_F(DailyEvents, TheSpringMineIsOpenAllDay) {
  openAt(12);
  goTo("新春挖矿");
  EXPECT_TRUE(isOpen("NewYearMining"));
}

// The dot on the calendar's icon also appears for these features.
TEST_F(DailyEvents, LeadsToWhatWorksWhileHeIsAway) {
  constexpr Tag dot = "idle dot";
  enterPracticeWorld();
  (*generators)[nineDragonWall] = {.level = 1, .store = capacityOf(nineDragonWall, 1)};
  // The store was filled to the capacity of level 1 before the calendar opens, which gives the dot
  // a reason to show.
  PushUI(UI_activityShow());
  pass(0.1f);
  EXPECT_TRUE(shows(dot));
  tap("离线收益");
  pass(0.2f);
  EXPECT_TRUE(isOpen("JiuLongBi"));
}

TEST_F(DailyEvents, NothingIsOnBetweenTheHours) {
  openAt(3);
  // Out of hours the event keeps its row and lacks only the mark that it is running.
  EXPECT_TRUE(lists("野外首领"));
  EXPECT_FALSE(lists("进行中"));
}

}  // namespace
