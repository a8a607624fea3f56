// What is on today, with the ways in: events at their hours, and dungeons that are open all day.
#include <algorithm>

#include "base/function_gate.h"
#include "base/levels.h"
#include "base/red_dots.h"
#include "base/roles.h"
#include "base/screen.h"
#include "screens/activities.h"
#include "screens/events.h"
#include "screens/idle.h"
#include "screens/kit/tabs.h"
#include "state/timed_events.h"

namespace {

bool hasItsOwnIcon(int kind) {
  constexpr int kinds[] = {OA_Contests, OA_OneVOne, OA_ThreeVersus, OA_SPRINGMINE, OA_WUXUMIJING, OA_WANMOPALACE};
  return std::ranges::find(kinds, kind) != std::end(kinds);
}

std::vector<TableRow> today(bool atSetHours) {
  std::vector<TableRow> events;
  for (const TableRow event : mydb_huodong_tbl)
    if (!event["活动时间|times"].empty() == atSetHours && EventCalendar::takesPlaceToday(event) &&
        !hasItsOwnIcon(event.key()))
      events.push_back(event);
  std::ranges::stable_sort(events, {}, [](const TableRow& event) -> int { return event["面板内排序"]; });
  return events;
}

class EventRow : public Row<TableRow> {
 public:
  explicit EventRow(Page* page) : Row("日常活动1") {
    onTap("go", [this, page] {
      if (joinEvent(entry().key())) page->close();
    });
  }
  void draw(const TableRow& event) override {
    using namespace COLOR_RICH;
    const int needed = event["等级需求|needlv"];
    const bool admitted = PlayerPool.getHero()->dwLevel >= needed;
    picture("icon", "skin/icon/" + event["活动图标|icon"] + ".png");
    write("name", event["活动名称|name"]);
    write("times", event["活动时间说明"]);
    write("state", !admitted ? markup(20, Red, ReincarnationInfo.getShowLv(needed).text + "级开启")
                   : EventCalendar::activityIsActive(event) ? markup(20, Green, "进行中")
                                                            : "");
    grey("go", !admitted);
  }
};

class ActivityShow : public Page {
 public:
  ActivityShow() : Page("日常活动") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("idle", [] { PushUI(UI_JiuLongBi(FunctionOpen.GetbOpenByFunctionId(wall))); });
    every(1, [this] { update(); });  // events begin and end, and so do days
    update();
  }
  void update() override {
    const std::vector<TableRow> events = today(tabs.chosen() == 0);
    list("events").renew<EventRow>(events, {.gap = 8}, this);
    showIf(events.empty(), "none");
    showIf(FunctionOpen.GetbOpenByFunctionId(wall) || FunctionOpen.GetbOpenByFunctionId(tree), "idle");
    showIf(hasRedDot("SetMainUI3_ActivityRedTips.3"), "idle dot");
  }

 private:
  static constexpr int wall = 25, tree = 32;  // they work while he is away, and light the calendar's icon
  Tabs tabs{*this, "tabs", {"限时活动", "日常副本"}, [this](int) {
              list("events")->toStart();
              update();
            }};
};
Slot<ActivityShow> page;

}  // namespace

NodeRef UI_activityShow() { return page.open(); }
