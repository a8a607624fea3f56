// Draws from a ring of prizes, paid with elite tokens.
#include "state/elite_bounty.h"
#include "base/globals.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/items.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/prize_ring.h"
#include "screens/kit/slots.h"
#include "state/known_items.h"

namespace {

constexpr int places = 12;

// A draw passes through two phases: `waiting` lasts from the request until it has ended, and the
// ring then runs to the prize that `eliteDrawn` reports. A new draw is refused in both.
class EliteReward : public ActivityPage {
 public:
  EliteReward() : ActivityPage("精英悬赏"), ring(*this, inRow("light", places)) {
    // The prize table counts from 1, the slots and lights from 0. A place without a row stays
    // without an icon.
    for (int place = 1; place <= places; ++place)
      if (const TableRow prize = mydb_jingyinggold_tbl[place])
        iconIn(widget(nth("slot", place - 1))).setItemData(prize["奖励id"], prize["奖励数量"].number());
    onTap("draw", [this] { drawOne(); });
    listen(eliteBountyChanged, [this] { update(); });
    listen(eliteDrawn, [this](int prize) {
      // The prize is handed over only when the light has come to rest. The update right after the
      // start greys the button for the run.
      ring.run(prize, [this, prize] { hand(prize); });
      update();
    });
  }

  void draw(const ActivityDetailRecord&) override {
    using namespace COLOR_RICH;
    const int tokens = eliteBounty->curTokenNum, draws = eliteBounty->dayDrawTimes;
    write("tokens",
          markup(20, White, "我的" + itemName(items::eliteToken) + "：") + markup(20, tokens > 0 ? Green : Red, tokens));
    write("draws", markup(20, White, "今日已兑换抽取：") +
                       markup(20, draws < limit ? White : Red, std::to_string(draws) + "/" + std::to_string(limit)));
    write("price", markup(20, tokens < cost ? Red : White, std::to_string(tokens) + "/" + std::to_string(cost)));
    // The same four conditions as in `drawOne`, which must check them again because the grey
    // button can still be tapped.
    grey("draw", waiting || ring.running() || draws >= limit || tokens < cost);
    enable({"draw"});  // a tap on the grey button says what is missing
  }

 private:
  // Missing tokens are reported first, together with the ways to get them, then the daily limit,
  // then a draw that is still going on.
  void drawOne() {
    if (eliteBounty->curTokenNum < cost) {
      PushUI(UI_BagItem_GainAll(items::eliteToken));
      return PushMsg(itemName(items::eliteToken) + "不足");
    }
    if (eliteBounty->dayDrawTimes >= limit) return PushMsg("抽奖次数不足");
    if (waiting || ring.running()) return PushMsg("正在抽奖中...");
    // Set before the request goes out, so that a second tap can't send another one.
    waiting = true;
    ring.clear();
    // The end of the request frees the button whatever its result; `whileOpen` ties the callback
    // to the open page, whose members it uses.
    send_msg_28_136().whenEnded(whileOpen([this](bool) {
      waiting = false;
      update();
    }));
    widget("draw")->setWaiting(false);  // a second tap says that the draw is going on
    update();
  }

  // Lets the prize fly to the bag from the slot where the light stopped; the slot is one less than
  // the prize's key.
  void hand(int prize) {
    const TableRow row = mydb_jingyinggold_tbl[prize];
    const Vec2 from = widget(nth("slot", prize - 1))->screenPoint({42, 0});
    g_ItemFlyToBag({{row["奖励id"], row["奖励数量"].number(), from.x, from.y}});
    after(0, [this] { update(); });  // in the next frame: the ring counts as running until this function returns
  }

  const int cost = globalValue(Global::tokensPerBounty), limit = globalValue(Global::bountiesPerDay);
  bool waiting = false;
  PrizeRing ring;
};

HostedPage<EliteReward> page{{PageType::eliteBounty}};

}  // namespace
