// Lists today's events and the dungeons that are open all day, with buttons to join.
#include <algorithm>

#include "base/levels.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/activities.h"
#include "screens/events.h"
#include "screens/idle.h"
#include "screens/kit/tabs.h"
#include "state/function_gate.h"
#include "state/timed_events.h"
#include "world/roles.h"

namespace {

bool hasItsOwnIcon(int kind) {
  constexpr int kinds[] = {OA_Contests, OA_OneVOne, OA_ThreeVersus, OA_WANMOPALACE};
  return std::ranges::find(kinds, kind) != std::end(kinds);
}

// Dungeons that are open all day aren't in the table of events but in the table of functions.
constexpr FunctionId allDay[] = {features::storyDungeons, features::streakDungeon, features::arena,
                                 features::tower,         features::pavilion,      features::forbiddenArea};
// Whether this dungeon is already listed as an event. Only the killing-streak dungeon can be one.
bool isAlsoAnEvent(FunctionId feature) {
  const TableRow event = mydb_huodong_tbl[OA_InsKillSerial];
  return feature == features::streakDungeon && event && EventCalendar::takesPlaceToday(event);
}

// An event or a dungeon in the list.
struct Offer {
  std::string icon;
  Cell name;
  std::string times;
  int level;
  bool isOn;                 // an event that is open now
  std::function<bool()> go;  // returns false if the hero can't enter
};

Offer offer(const TableRow& event) {
  return {eventPicture("gongnnegyugao", event["活动图标|icon"]),
          event["活动名称|name"],
          event["活动时间说明"],
          event["等级需求|needlv"],
          EventCalendar::activityIsActive(event),
          [kind = event.key()] { return joinEvent(kind); }};
}

Offer offerFeature(FunctionId id) {
  const TableRow feature = mydb_functionopen_tbl[id];
  return {"res/img/icon/" + feature["左侧ICON|smallIcon"] + ".png",
          feature["说明|explain"],
          "全天开放",
          feature["开启等级|dwOpenLevel"],
          false,
          [id] { return FunctionOpen.OpenPanelByFunctionId(id); }};
}

std::vector<Offer> today(bool atSetHours) {
  std::vector<TableRow> events;
  for (const TableRow event : mydb_huodong_tbl)
    if (!event["活动时间|times"].empty() == atSetHours && EventCalendar::takesPlaceToday(event) && !hasItsOwnIcon(event.key()))
      events.push_back(event);
  std::ranges::stable_sort(events, {}, [](const TableRow& event) -> int { return event["面板内排序"]; });
  std::vector<Offer> offers;
  if (!atSetHours)
    for (const FunctionId feature : allDay)
      if (mydb_functionopen_tbl.has(feature) && !isAlsoAnEvent(feature)) offers.push_back(offerFeature(feature));
  std::ranges::transform(events, std::back_inserter(offers), offer);
  return offers;
}

class OfferRow : public Row<Offer> {
 public:
  explicit OfferRow(Page* page) : Row("日常活动1") {
    onTap("go", [this, page] {
      if (entry().go()) page->close();
    });
  }
  void draw(const Offer& offer) override {
    using namespace COLOR_RICH;
    const bool admitted = PlayerPool.getHero()->dwLevel >= offer.level;
    picture("icon", offer.icon);
    write("name", offer.name);
    write("times", offer.times);
    write("state", !admitted    ? markup(20, Red, ReincarnationInfo.getShowLv(offer.level).text + "级开启")
                   : offer.isOn ? markup(20, Green, "进行中")
                                : "");
    grey("go", !admitted);
  }
};

class ActivityShow : public Page {
 public:
  ActivityShow() : Page("日常活动") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("idle", [] { PushUI(openGenerators()); });
    every(1, [this] { update(); });  // events begin and end, and the day changes
    update();
  }
  void update() override {
    std::vector<Offer> offers = today(tabs.chosen() == 0);
    showIf(offers.empty(), "none");
    list("events").renew<OfferRow>(std::move(offers), {.gap = 8}, this);
    showIf(FunctionOpen.GetbOpenByFunctionId(features::nineDragonWall) || FunctionOpen.GetbOpenByFunctionId(features::spiritTree),
           "idle");
    showIf(hasRedDot("SetMainUI3_ActivityRedTips.3"), "idle dot");
  }

 private:
  Tabs tabs{*this, "tabs", {"限时活动", "日常副本"}, [this](int) {
              list("events")->toStart();
              update();
            }};
};
Slot<ActivityShow> page;

}  // namespace

NodeRef UI_activityShow() { return page.open(); }
