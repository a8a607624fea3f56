// Each draw costs a dragon ticket and a tiger ticket. The player gets one kind for recharging and the other for spending ingots.
#include <algorithm>
#include <cmath>

#include "base/globals.h"
#include "base/request_end.h"
#include "base/server_clock.h"
#include "screens/bag.h"
#include "screens/dialogs.h"
#include "screens/kit/dates.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/prize_ring.h"
#include "screens/kit/slots.h"
#include "screens/kit/win_log.h"
#include "screens/luck/dragon_tiger.h"
#include "screens/shop.h"
#include "state/dragon_tiger.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green};

// Twelve slots, numbered from 0 in the widget names, while PrizeRing gets places that count from
// 1. noTicketsLeft is the number of a message for PushMsg.
constexpr int places = 12, noTicketsLeft = 1100005;

// One class serves both editions, which differ in their prize table and in the exchange button. A
// draw goes from drawOne(), which sends the request, to drawn(), which runs the light to the
// prize, and then to goOn(), which refreshes the page and starts the next draw if isAutomatic is
// set. What the page shows comes from the shared dragonTiger record, so update() can run at any
// moment, even in the middle of a draw.
class Activity_DragonTiger : public LoneActivity {
 public:
  explicit Activity_DragonTiger(ActivityMenu edition)
      : LoneActivity(
            "龙虎行运",
            {.pageType = PageType::dragonTiger, .menu = edition, .closing = "close", .news = "news", .ask = send_msg_2_190}),
        prizes(edition == ActivityMenu::DragonTiger_Open ? mydb_dragonxtight2_tbl : mydb_dragonxtight_tbl) {
    showIf(edition == ActivityMenu::DragonTiger, "exchange");
    // Without an open exchange activity in this edition, the tap does nothing.
    onTap("exchange", [edition] {
      if (g_getOpenActivityByType(edition, PageType::dragonTigerExchange)) PushUI(UI_Activity_DragonTiger_Exchange());
    });
    onTap("rules", [this] { PushUI(UI_ActivityPumpkin_Explain(mydb_huodongzhu_tbl[mainId]["活动内容描述|text1"])); });
    onTap("recharge", [this] { leave(UI_payMain()); });
    onTap("open now", [] { PushMsg("充值金额未达到，请满足条件后开启"); });
    onTap("draw", [this] { drawOne(); });
    onTap("automatic", [this] { switchAutomatic(); });
    const auto rule = [](const char* begin, Global amount, const char* end) {
      return white(begin) + green(globalValue(amount)) + white(end);
    };
    write("dragon rule", rule("活动期间每日充值", Global::rechargePerDragonTicket, "元宝获得一张龙券"));
    write("tiger rule", rule("活动期间每日消费", Global::spendingPerTigerTicket, "元宝获得一张虎券"));
    listen(dragonTigerChanged, [this] { update(); });
    listen(dragonTigerDrawn, [this](int prize) { drawn(prize); });
    every(0.5, [this] { tellTime(); });
    // Called once by hand so that the clock has a text before the first tick half a second later.
    tellTime();
    update();
  }

  void draw(const ActivityDetailRecord& record) override {
    write("dates", white("活动时间：" + dateText(record.begintime) + "-" + dateText(record.endsAt())));
  }

  void update() override {
    LoneActivity::update();
    const DragonTigerTicketRecord& now = *dragonTiger;
    // With 2 tickets held, 3 gained today and a limit of 5, the green part reads "2(3/5)".
    const auto tickets = [](const char* kind, int held, int gained, Global most) {
      return white("今日") + green(kind) + white("剩余：") +
             green(std::to_string(held) + "(" + std::to_string(gained) + "/" + globalValue(most) + ")");
    };
    write("dragon tickets", tickets("龙券", now.nDragonTicket, now.nDTDayGet, Global::dragonTicketsPerDay));
    write("tiger tickets", tickets("虎券", now.nTigerTicket, now.nTTDayGet, Global::tigerTicketsPerDay));
    grey("draw", isAutomatic || !now.canDraw());
    widget<Image>("automatic")
        ->show(isAutomatic ? "res/UIEditor/Ostrel/zhuangbei/gouxuan2.png" : "res/UIEditor/Ostrel/zhuangbei/gouxuan1.png");
    const int byRecharge = globalValue(Global::dragonTicketsByRecharge);
    showIf(now.nDTDayGet < byRecharge, "missing");
    // The ingots still to be recharged today for all tickets that recharging gives. With 5 tickets
    // at 100 ingots each and 320 recharged, it shows 500 - 320 = 180. The product is taken in
    // floating point, and max keeps the result from going below 0.
    write("missing ingots",
          markup(24, Yellow,
                 std::max(0., byRecharge * globalValue(Global::rechargePerDragonTicket) - static_cast<double>(now.nDayYB))));
    if (!ring.busy()) {  // the prize of a draw that runs belongs to the old pool, and is still a surprise
      // Refills the ring only for another pool, because fillRing() also clears the light. pool
      // starts at 0, so the first update fills the ring if the record names any other pool.
      if (now.nItemType != pool) fillRing();
      showWins(list("own wins"), now.log.own, "通过寻宝获得");
      showWins(list("all wins"), now.log.all, "通过寻宝获得");
    }
  }

 private:
  // Gives the pool's rows to the slots in table order. Rows beyond the twelfth are passed over,
  // and slots without a row are hidden. drawn() finds a prize's slot by counting the same rows, so
  // both must keep the same order.
  void fillRing() {
    pool = dragonTiger->nItemType;
    ring.clear();
    int place = 0;
    for (const TableRow prize : prizes)
      if (prize["类型"] == pool && place < places) {
        const Reward item = prizeOf(prize);
        iconIn(widget(nth("slot", place))).setVisible(true);
        iconIn(widget(nth("slot", place++))).setItemData(item.itemId, item.count);
      }
    for (; place < places; ++place) iconIn(widget(nth("slot", place))).setVisible(false);
  }

  // Shows the time until midnight, when the count for new tickets starts anew.
  void tellTime() const {
    // Rounded up, so the clock doesn't show zero before midnight has come.
    const int left = static_cast<int>(std::ceil(server.untilMidnight()));
    // 3725 seconds become 1 hour, 2 minutes and 5 seconds: 3725 / 3600 = 1, 3725 / 60 % 60 = 2 and
    // 3725 % 60 = 5.
    write("day left", white("今日活动剩余：") + green(std::to_string(left / 3600) + "小时" + std::to_string(left / 60 % 60) +
                                                      "分" + std::to_string(left % 60) + "秒"));
  }

  void drawOne() {
    if (ring.busy()) return PushMsg("正在寻宝中，请稍后！");
    ring.clear();
    // Must be reset before the request goes out, since drawn() sets it and the end of the request
    // reads it.
    hasDrawn = false;
    const Sent sent = send_msg_2_191();
    ring.await(sent);
    // A request that ends without a known prize stops the automatic draws, whatever the reason.
    // This relies on drawn() being called before the request counts as ended.
    sent.whenEnded(whileOpen([this](bool) {
      if (!hasDrawn) stopAutomatic();
    }));
  }

  // Takes the key of a row in the prize table. An unknown key puts out the light and ends the
  // automatic draws, as there is no slot to run to.
  void drawn(int prize) {
    const TableRow row = prizes[prize];
    if (!row) {
      ring.clear();
      return stopAutomatic();
    }
    hasDrawn = true;
    int place = 0;  // the prize's place in its pool
    // Counts the rows of the same pool up to and including the prize. In a pool with the keys 13,
    // 14 and 15, prize 15 gets place 3, which is the slot numbered 2. It agrees with fillRing() as
    // long as the table runs in the order of its keys.
    for (const TableRow other : prizes) place += other["类型"] == row["类型"] && other.key() <= prize;
    ring.run(place, [this, place, item = prizeOf(row)] {
      const Vec2 from = widget(nth("slot", place - 1))->screenPoint({42, 0});
      g_ItemFlyToBag({{item.itemId, item.count, from.x, from.y}});
      // The ring can still be busy when this callback runs, and drawOne() would then refuse the
      // next draw. So goOn() waits for the first frame in which the ring is free; returning false
      // ends the wait.
      every(everyFrame, [this] {
        if (ring.busy()) return true;
        goOn();
        return false;
      });
    });
  }

  // Switching off takes effect at once, while switching on needs the player's consent. If a draw
  // is running when he agrees, drawOne() just reports that, and the automatic draws go on from the
  // end of the running one.
  void switchAutomatic() {
    const auto turn = [this] {
      isAutomatic = !isAutomatic;
      goOn();
    };
    if (isAutomatic) return turn();
    PushUI(UI_CommonTipBox("勾选自动抽奖会自动消耗龙券和虎券，是否继续？", {.onOk = whileOpen(turn), .align = Align::centre}));
  }
  void stopAutomatic() {  // from now on, the player starts each draw himself
    isAutomatic = false;
    update();
  }
  // Runs after each draw and after each switch. The flag is cleared before update(), so the tick
  // box and the draw button already show the new state.
  void goOn() {
    if (!dragonTiger->canDraw()) {
      isAutomatic = false;
      PushMsg(noTicketsLeft);
    }
    update();  // before the next draw, since the pool may have changed
    if (isAutomatic) drawOne();
  }

  const Table& prizes;
  int pool = 0;  // the pool that the ring shows
  PrizeRing ring{*this, inRow("light0", places)};
  bool isAutomatic = false, hasDrawn = false;
};

// Declared ahead of its body because page and open() refer to each other: page needs a way to open
// itself, and open() passes the edition to page.
NodeRef open(ActivityMenu edition);
Slot<Activity_DragonTiger> page{[] { return open(ActivityMenu::DragonTiger); }};
NodeRef open(ActivityMenu edition) { return page.open(edition); }

const ActivityIcon icons[] = {
    {ActivityMenu::DragonTiger, HudIcon::dragonTiger, [] { return open(ActivityMenu::DragonTiger); }},
    {ActivityMenu::DragonTiger_Open, HudIcon::newServersDragonTiger, [] { return open(ActivityMenu::DragonTiger_Open); }}};
// Both editions read the same ticket record, so their dots light up together.
bool canDraw() { return dragonTiger->canDraw(); }
const ActivityDot dots[] = {{ActivityMenu::DragonTiger, canDraw}, {ActivityMenu::DragonTiger_Open, canDraw}};

}  // namespace
