// The panel of a cross-server bout, from the moment at which opponents are found.
#include <algorithm>
#include <cmath>

#include "base/globals.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/kit/big_digits.h"
#include "screens/kit/countdown.h"
#include "screens/kit/map_panel.h"
#include "screens/world.h"
#include "state/contests.h"
#include "state/entrances.h"
#include "state/timed_events.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{24, White}, red{24, Red};

class OneByOne_Enter : public Page {
 public:
  OneByOne_Enter() : Page("跨服1v1匹配") {
    write("found", markup(36, Yellow, "匹配成功"));
    entering = countDown(
        3,
        [this](int left) {
          write("entering", white(std::to_string(left) + "s后进入角斗场"));
          // Only the tick with one second left goes on, so the message is sent once. The page
          // itself stays until the countdown closes it.
          if (left != 1) return;
          send_msg_2_134(BS_AT_CONTEST);
          showNextMap();
        },
        [this] { close(); });
  }

 private:
  Timer entering;
};

Slot<OneByOne_Enter> found;
// Listens for as long as the program runs, not just while a page is open, since this event is what
// opens the page.
const Listening opponents = matchFound.listen([] { PushUI(found.open()); });

class OneVOne_Inside : public MapPanel {
 public:
  OneVOne_Inside()
      : MapPanel({.layout = "跨服1v16",
                  .leave = "leave",
                  .question = white("中途退出会判定为") + red("失败") + white(",是否确定？"),
                  .onLeave = [] { send_msg_2_135(BS_AT_CONTEST); },
                  .fights = true,
                  .againstPlayers = true}) {
    every(1, [this] { update(); });
    listen(boutChanged, [this] { update(); });
    update();
  }

  // During the first ten seconds the opponents only face each other.
  void update() override {
    constexpr int facing = 10, counted = 5, late = 30;
    const double end = presentBout->value_or(0);
    // Without a bout there is no end to count towards, so the panel stays as it is.
    if (!end) return;
    // The bout began at end - length, so this is the time since then, rounded up. With a length of
    // 100, an end at 1100 and the clock at 1004.5 it gives 5, which leaves 5 seconds until the
    // fight. The clamp keeps the value within the range of int however far the clock and the end
    // lie apart.
    const int length = globalValue(Global::contestBoutSeconds),
              elapsed = static_cast<int>(std::ceil(std::clamp(length + server.clock() - end, -1e6, 1e6)));
    const int untilFight = facing - elapsed;
    // The condition holds for several seconds in a row, and update() also runs on events. Without
    // the test of running() the digits would start again each time.
    if (untilFight > 0 && untilFight <= counted && !digits.running())
      digits = countBigDigits(root(), untilFight,
                              {.picture = "res/UIEditor/Ostrel/FB/shuzi", .from = 3, .to = 1, .seconds = 0.1f, .last = 0});
    const int left = std::max(length - elapsed, 0);
    // At exactly ten seconds untilFight is 0 and the widget is still hidden. It appears with the
    // next second.
    showIf(untilFight < 0, "time left");
    write("time", white("决斗剩余时间 ") + markup(24, left > late ? Green : Red, formatTime(left)));
  }

 private:
  Timer digits;
};

Slot<OneVOne_Inside> panel{[] {
  *presentBout = server.clock() + 100;
  return panel.open();
}};
// The last function empties presentBout, after which the first one reports that there is no bout.
PanelPlace place{panel, [] { return presentBout->has_value(); }, [] { return panel.open(); }, boutChanged,
                 [] { presentBout->reset(); }};

}  // namespace
