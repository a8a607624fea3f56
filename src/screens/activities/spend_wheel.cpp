// A wheel of prizes. The hero gets a turn each time he has spent a certain number of ingots.
#include <algorithm>
#include <cmath>
#include <utility>

#include "base/request_end.h"
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/dates.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/suspense.h"
#include "screens/kit/win_log.h"
#include "state/items.h"
#include "state/spend_wheel.h"
#include "world/roles.h"

namespace {

constexpr Ink brightGold{20, COLOR_RICH::BGold}, green{20, COLOR_RICH::Green};

constexpr int places = 10;
// Place 0 lies at 10 degrees and place 3 at 10 + 3 * 36 = 118.
constexpr float atFirst = 10, step = 360.f / places;  // angles of the arrow in degrees

const TableIndex prizesOfClass{mydb_costtreasure_tbl, {"职业"}};

// The price is at least 1, even without a table entry, because turnsLeft() divides by it.
std::int64_t priceOf(int mainId) {
  const std::vector<TableRow>& entries = entriesOf(mainId);
  return entries.empty() ? 1 : std::max<std::int64_t>(1, entries[0]["关键字3|key3"]);
}
// The division drops the remainder: 250 ingots at a price of 100 earn 2 turns, and after one turn
// 1 is left.
std::int64_t turnsLeft(int mainId) { return spendWheel->nCostYB / priceOf(mainId) - spendWheel->nTimes; }

class ConsumeRotary : public ActivityPage {
 public:
  ConsumeRotary() : ActivityPage("特惠活动13") {
    // The index in `prizes` is also the number of the slot, and target() relies on that to find
    // the angle. Rows beyond the tenth are passed over.
    for (const TableRow& prize : prizesOfClass.all(PlayerPool.getHero()->job))
      if (static_cast<int>(prizes.size()) < places) {
        iconIn(widget(nth("slot", static_cast<int>(prizes.size()))), 0.8f).setItemData(prize["道具ID"], prize["数量"].number());
        prizes.push_back(prize["道具ID"]);
      }
    onTap("turn", [this] { begin(); });
    onTap("skip", [this] {
      skips = !skips;
      widget<Image>("skip")->wear(skips ? "check.on" : "check.off");
    });
    listen(spendWheelChanged, [this] { update(); });
    listen(spendWheelTurned, [this](int item) { answered(item); });
    point(atFirst);
    send_msg_20_116();
  }

  void draw(const ActivityDetailRecord&) override {
    using namespace COLOR_RICH;
    write("price", brightGold("每消耗") + green(std::to_string(price()) + "元宝") + brightGold("可获得一次抽奖机会"));
    write("spent", markup(20, White, "已消费金额：") + brightGold(std::to_string(spendWheel->nCostYB) + "元宝"));
    write("left", markup(20, left() > 0 ? Green : Red, std::to_string(left()) + "次"));
    // The log may already hold the new prize, so while the arrow turns it isn't rewritten;
    // finish() does that.
    if (!turning.running()) writeLog();
  }

  void returned() override { send_msg_20_116(); }  // the hero may have spent more ingots meanwhile

 private:
  std::int64_t price() const { return priceOf(record().subid); }
  std::int64_t left() const { return turnsLeft(record().subid); }

  void point(float degrees) { widget("arrow")->setRotation(angle = degrees); }

  void begin() {
    if (left() <= 0) return PushMsg(818001);
    grey("turn");
    // Zero means that no prize is known yet. The timer below keeps the arrow turning as long as
    // this holds.
    won = 0;
    if (skips) return ask();
    point(atFirst);
    constexpr float speed = 540, spun = 360 + 180;  // degrees per second, and the angle at which the server is asked
    // The arrow starts at 10 degrees and asks at 540, about a second later. It then keeps turning
    // until a prize is known and the arrow is near it. `asked` lives in the lambda, so each turn
    // starts with a fresh one.
    turning = ::every(everyFrame, [this, asked = false](float seconds) mutable {
      point(angle + seconds * speed);
      if (angle >= spun && !std::exchange(asked, true)) ask();
      // The angle grows past 360, hence the remainder. A frame moves the arrow by speed * seconds,
      // 9 degrees at 60 frames a second, so an exact comparison would miss the target; finish()
      // sets the exact angle.
      if (!won || std::abs(std::fmod(angle, 360.f) - target()) > speed * seconds) return true;
      finish();
      return false;
    });
  }
  void ask() {
    // If the request ends and no prize has come, 0 puts the arrow back and frees the button, which
    // would otherwise stay grey.
    send_msg_20_118().whenEnded(whileOpen([this](bool) {
      if (!won) answered(0);
    }));
  }

  // A prize that isn't among the slots is shown at the first place.
  float target() const {
    const auto prize = std::ranges::find(prizes, won);
    return atFirst + step * static_cast<float>(prize == prizes.end() ? 0 : prize - prizes.begin());
  }

  void answered(int item) {
    won = item;
    if (!won) {
      turning.stop();
      point(atFirst);
      return grey("turn", false);
    }
    // While the arrow turns, the timer calls finish() itself once the arrow gets there. Otherwise
    // nothing else would, so it happens here.
    if (skips || !turning.running()) finish();
  }

  void finish() {
    turning.stop();
    point(target());
    // Undoes the sum in target(): (118 - 10) / 36 gives place 3. Rounding absorbs the small errors
    // of float.
    const int place = static_cast<int>(std::lround((target() - atFirst) / step));
    const Vec2 from = widget(nth("slot", place))->screenPoint({});
    g_ItemFlyToBag({{won, {}, from.x, from.y, 0.6f}});
    grey("turn", false);
    writeLog();
    if (left() <= 1) askAgain(record().subid);
  }

  void writeLog() const {
    std::string text;
    for (const SpendWheel::Win& win : spendWheel->log) {
      text += green(dateText(win.time)) + markup(20, COLOR_RICH::PaleGold, plainText(win.name) + "通过消费转转乐获得") +
              markup(20, itemColour(win.item), itemName(win.item)) + "\n";
    }
    showLog(list("log"), text);
    showIf(spendWheel->known, "log");
  }

  std::vector<int> prizes;
  bool skips = false;
  int won = 0;
  float angle = 0;
  Timer turning;
  const Suspense suspense{[this] { return turning.running(); }};
};

HostedPage<ConsumeRotary> page{{PageType::spendWheel}};

std::optional<bool> waits() {
  // Until the server has told the numbers there is no answer, which differs from "no turns left".
  if (!spendWheel->known) return {};
  return std::ranges::any_of(ActivityInfo->running, [](const auto& known) {
    return known.second.isopen && pageTypeOf(known.first) == PageType::spendWheel && turnsLeft(known.first) > 0;
  });
}
const ActivityDot dot{PageType::spendWheel, waits};
const Listening follows = spendWheelChanged.listen([] { activitiesChanged(); });

}  // namespace
