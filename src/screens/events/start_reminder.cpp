#include <algorithm>
#include <set>
#include <utility>

#include "base/covered.h"
#include "base/screen.h"
#include "engine/log.h"
#include "engine/picture.h"
#include "screens/events.h"
#include "screens/kit/closing.h"
#include "screens/quests.h"
#include "state/quests.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

constexpr int beneathScreens = -1;        // so that it doesn't disturb what the player is doing
constexpr Rect place{960, 360, 320, 70};  // of the text and the button

int current = -1;  // the event that is on; -1: none
// The characters and the events of which they were reminded. It is cleared when no event is on, but not between two events that
// follow each other, nor by a reconnection.
std::set<std::pair<std::int64_t, int>> done;
// The run time after which `done` is outdated: while the device sleeps, the client doesn't notice that an event ends.
double heldUntil = 0;
std::pair<std::int64_t, int> his(int event) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  return {hero ? hero->dwOnlyID : 0, event};
}

// Events with panels of their own beside the world, which are open while the hero is there.
constexpr std::pair<int, const char*> panels[] = {{kInvalidBeg, "GCZ_FightINFO"},       {OA_BSCITYSIEGE, "GCZ_FightINFO"},
                                                  {OA_NightWar, "NightSiegePanel"},     {OA_MineFight, "MineFightInside"},
                                                  {OA_JiaLanShenDian, "JiaLan_Inside"}, {OA_SPRINGRACE, "Racing_Inside"}};

bool isThere(int kind) {
  return insideEvent->kind == kind || std::ranges::any_of(panels, [kind](const auto& known) {
           const SlotBase* const panel = findScreen(known.second);
           return known.first == kind && panel && *panel;
         });
}

class ActivityPush : public Page {
 public:
  explicit ActivityPush(int kind) : Page("活动开启提醒"), kind(kind) {
    const TableRow event = mydb_huodong_tbl[kind];
    write("name", event["活动名称|name"]);
    picture("icon", eventPicture("huodong", event["活动图片|pic"]));
    list("words").write(markup(16, COLOR_RICH::PaleGold, event["玩法说明|word"]));
    onTap("close", [this] { close(); });
    onTap("join", [this, kind] {
      if (joinEvent(kind)) close();
    });
    ending = closeAfter(30, root(), [this] { close(); });
    listen(heroStoryTold, [this](bool inside) {
      if (inside) close();
    });
    every(0.5, [this, kind] {
      if (isThere(kind)) close();
    });
  }

 private:
  void closed() override { done.insert(his(kind)); }

  const int kind;
  Timer ending;
};

Slot<ActivityPush> reminder{[] { return UI_ActivityPush(OA_EXPDouble); }};  // for pictures: an event without a map

}  // namespace

std::string eventPicture(std::string_view folder, std::string_view name) {
  const std::string theirs = "res/UIEditor/Ostrel/" + std::string(folder) + "/" + std::string(name) + ".png";
  const std::string ours = "skin/icon/" + std::string(name) + ".png";
  if (findPicture(theirs)) return theirs;
  if (findPicture(ours)) return ours;
  static std::set<std::string> missed;
  if (!name.empty() && missed.insert(theirs).second) reportProblem("there is no picture ", theirs);
  return "skin/icon/calendar.png";
}

NodeRef UI_ActivityPush(int kind) {
  const bool busy = Map_GetNowMapData().nSpecialMark == MapMark::canyon || GetUI_HeroStory() || isThere(kind);
  return busy ? NodeRef() : reminder.open(kind);
}

void remindOf(int kind) {
  const TableRow event = mydb_huodong_tbl[kind];
  constexpr double atLeast = 60;  // the length of a cross-server event isn't known
  if (runTime() > std::exchange(heldUntil, runTime() + secondsLeft(kind) + atLeast)) done.clear();
  if (const int before = std::exchange(current, kind); before != -1 && before != kind) reminder.close();
  if (kind == -1) return done.clear();
  if (isThere(kind)) done.insert(his(kind));  // a hero who leaves early isn't reminded
  const HeroRecord& hero = *PlayerPool.getHero();
  const bool lacksPlace = kind == OA_FightDebate && (*ActivityState)[kind]._EnterTime != 1;  // he hasn't signed up in time
  if (!done.contains(his(kind)) && event["是否弹出提示面板"] > 0 && hero.dwLevel >= event["等级需求|needlv"] && hero.alive() &&
      !lacksPlace && !isCovered(place))  // otherwise later, as soon as he is alive and the place is free
    PushUI(UI_ActivityPush(kind), beneathScreens);
}
