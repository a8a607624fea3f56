// The panel beside the world on the map of an event.
#include "base/globals.h"
#include "base/screen.h"
#include "base/text.h"
#include "screens/kit/map_panel.h"
#include "state/dungeons.h"
#include "state/entrances.h"
#include "state/timed_events.h"

namespace {

using namespace COLOR_RICH;

// Lines are counted from 0, so number 0 is this one and number 3 the fourth.
constexpr Tag firstLine = "line1";

// Whether the server sends the progress of this event. Of others it only tells that the hero is there.
bool hasNews(int kind) { return kind == tEquipEnvoy || kind == OA_GenuineAndShamBoss; }

// Kinds with a DayInsType are dungeons that keep their progress, and the question says so. The
// others get a plain question.
std::string questionFor(int kind) {
  if (kind == tEquipEnvoy) return "</F01,22,255-255-255-255,noneF/>确定退出重装使者活动地图？";
  if (!Act_Day_Type(kind)) return "是否确定退出活动地图？";
  const std::string kept = "退出副本后将" + markup(20, Green, "保存副本挑战进度");
  return kept + markup(20, White,
                       kind == OA_NeiGong ? "，您可以重复挑战，直至今日成功通关内功副本（消灭20波怪物），是否退出？"
                                          : "，您可以重复挑战，是否退出？");
}

// Shows the progress of the event that the hero is in, beside its rules. The kind is fixed when
// the panel opens; later news arrives through insideEvent, and update() rewrites the lines from
// it.
class EquipEnvoy_Inside : public MapPanel {
 public:
  explicit EquipEnvoy_Inside(int kind)
      : MapPanel({.layout = "重装使者",
                  .leave = "leave",
                  .question = questionFor(kind),
                  .onLeave =
                      [kind] {
                        // This uses the captured parameter, because the member kind isn't
                        // initialised until the base class is complete.
                        if (hasNews(kind)) send_msg_21_7(kind);
                        else send_msg_7_35();
                      },
                  .fold = "fold",
                  .folds = "panel",
                  .tabs = {{Tag("info tab"), Tag("info")}, {Tag("rules tab"), Tag("rules")}},
                  .fights = true}),
        kind(kind) {
    picture("header", std::string("res/UIEditor/Ostrel/zhongzhuang/") + (Act_Day_Type(kind) ? "fuben" : "huodong") + ".png");
    list("rules").write(mydb_huodong_tbl[kind]["规则介绍"]);
    if (!hasNews(kind)) {
      hide({"info tab"});
      // Tab 1 is the rules, as the info tab counts as 0. For these kinds update() would write
      // nothing into the info.
      choose(1);
    }
    listen(insideEventChanged, [this] { update(); });
    update();
  }

  void update() override {
    const InsideEvent& event = *insideEvent;
    // insideEvent is shared and may already describe another event while this panel is still open.
    if (event.kind != kind) return;
    const double since = runTime() - event.toldAt;  // the map may have loaded for a while since the message
    if (kind == tEquipEnvoy) {
      line(0, "波        数：", counted(event.waves, event.totalwaves));
      line(1, "剩余怪物：", counted(event.monsters, event.totalmonsters));
      showTime(nth(firstLine, 3), event.lefttime - since,
               [](double left) { return say("活动入口关闭：", markup(20, Red, left > 0 ? formatTime(left) : "已关闭")); });
    } else if (kind == OA_GenuineAndShamBoss) {
      // The countdown runs to the end of the event, and the time to the next king is derived from
      // it. With endleft = 1000 and next = 300, afterKing is 700; after 100 seconds left is 900
      // and the text shows 200 seconds.
      showTime(firstLine, event.endleft - since, [afterKing = event.endleft - event.next](double left) {
        return say("尸王刷新时间：",
                   left <= globalValue(Global::lastSecondsWithoutStoneKing) ? "已刷完" : formatTime(left - afterKing));
      });
      // Both lines are written even if there are fewer owners, so that the name of a former owner
      // doesn't stay.
      for (std::size_t i = 0; i < 2; ++i)
        line(1 + static_cast<int>(i), "星尘拥有者：", i < event.owner.size() ? plainText(event.owner[i]) : " ");
      showTime(nth(firstLine, 3), event.endleft - since,
               [](double left) { return say("剩余时间：", markup(20, Red, formatTime(left))); });
    }
  }

 private:
  static std::string counted(int now, int all) { return std::to_string(now) + "/" + std::to_string(all); }
  static std::string say(const std::string& label, const std::string& value) {
    return markup(20, BGold, label) + markup(20, White, value);
  }
  void line(int number, const std::string& label, const std::string& value) const {
    write(nth(firstLine, number), say(label, value));
  }

  const int kind;
};

// The event is filled in before the panel opens, because the constructor calls update(), which
// skips an event of another kind.
Slot<EquipEnvoy_Inside> panel{[] {
  *insideEvent = {tEquipEnvoy, 3, 10, 7, 12, 1500};
  return panel.open(tEquipEnvoy);
}};

PanelPlace place{panel,
                 [] {
                   // The two kinds with a panel of their own yield 0, so that this place treats
                   // them as no event.
                   const int kind = insideEvent->kind;
                   const bool hasItsOwn = kind == OA_FightDebate || kind == OA_KillingFields;
                   return hasItsOwn ? 0 : kind;
                 },
                 [] { return panel.open(insideEvent->kind); }, insideEventChanged, leaveEvent};

}  // namespace
