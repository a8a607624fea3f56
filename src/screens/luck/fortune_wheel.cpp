// A wheel of fortune. Every pack that the player buys gives him one turn.
#include "state/fortune_wheel.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/sight.h"
#include "screens/bag.h"
#include "screens/dialogs.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/prize_ring.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/kit/steps.h"
#include "screens/kit/tabs.h"
#include "screens/kit/win_log.h"
#include "state/items.h"
#include "state/per_sign_in.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green};

// places is the number of prizes on the wheel, and noTurnsLeft the number of a message for
// PushMsg.
constexpr int places = 8, noTurnsLeft = 1830003;
// These numbers are compared with the type column of the table, so they must match its values.
enum RowKind { onWheel = 1, inPool };

// Answers to the three questions of this page. A set flag lets askUnless() go ahead without
// asking.
PerSignIn<bool> buysAtOnce, refreshesAtOnce, turnsAutomatically;
// Outlives the window, so that it opens again on the tab that was chosen last.
PerSignIn<int> chosenLog;

// An item in the window that describes the activity and lists the packs that may be on offer.
class PoolCell : public Row<Reward> {
 public:
  PoolCell() : Row("洪福转盘2") {}
  void draw(const Reward& pack) override { g_InitItemCell(*this, {.slots = {Tag("item")}, .names = {Tag("name")}}, {pack}); }
};

// Lists the table's rows of the type inPool; the rows of the wheel itself are left out.
class Activity_Corona_Tips : public Page {
 public:
  explicit Activity_Corona_Tips(const std::string& description) : Page("洪福转盘1") {
    list("description").write(description);
    std::vector<Reward> packs;
    for (const TableRow row : mydb_hongfulunpan_tbl)
      if (row["类型"] == inPool) packs.push_back({row["物品id"], row["物品数量"].number()});
    list("packs").show<PoolCell>(packs, {.gap = 5, .perLine = 4});
    onTap("close", Sound::close, [this] { close(); });
  }
};

Slot<Activity_Corona_Tips> pool{[] { return pool.open("活动说明：\n每购买一个礼包可获得一次抽奖机会"); }};

// Three actions share one request that differs in its operation: buying a pack, refreshing the
// offer and turning the wheel. Their results come back through fortuneWheel and its two events. A
// turn goes from turn() to the ring, and from there to hand(), which writes the log and lets the
// prize fly to the bag. Whatever could betray the prize waits until the light has stopped.
class Activity_Corona : public LoneActivity {
 public:
  Activity_Corona()
      : LoneActivity(
            "洪福转盘",
            {.pageType = PageType::fortuneWheel, .menu = ActivityMenu::Corona, .closing = "close", .timeLeft = "time left"}) {
    // Takes the first eight rows of the wheel. A row's index in prizes is also the number of its
    // slot, and hand() relies on that.
    for (const TableRow row : mydb_hongfulunpan_tbl)
      if (row["类型"] == onWheel && prizes.size() < places) {
        iconIn(widget(nth("slot", static_cast<int>(prizes.size())))).setItemData(row["物品id"], row["物品数量"].number());
        prizes.push_back(row);
      }
    onTap("turn", [this] { turn(); });
    onTap("automatic", [this] { switchAutomatic(); });
    onTap("buy", [] { askToBuy(); });
    onTap("refresh", [this] {
      const std::string question = white("是否花费" + valuesOf(mainId)["关键字2|key2"] + "元宝刷新道具？");
      askUnless(
          refreshesAtOnce,  // the question closes if a late answer brings another pack than the player has seen
          [question, seen = fortuneWheel->itemindex] { return seen == fortuneWheel->itemindex ? question : ""; },
          whileOpen([this] {
            enable({"buy"}, false);  // until the new pack is known
            // The result is ignored, so the buy button comes back even if the refresh fails.
            send_msg_28_113(WheelOperation::refresh).whenEnded(whileOpen([this](bool) { enable({"buy"}); }));
          }));
    });
    onTap("pool", [this] { PushUI(pool.open(white("活动说明：\n" + mydb_huodongzhu_tbl[mainId]["活动内容描述|text1"]))); });
    listen(fortuneWheelChanged, [this] { update(); });
    listen(fortuneWheelTurned, [this](int place) { ring.run(place, [place, this] { hand(place); }); });
    // Drives the automatic turns: every half second it starts one if the ring is free. It needs no
    // end condition of its own, because turn() switches the mode off when no turns are left or a
    // request goes unanswered.
    every(0.5, [this] {
      if (isAutomatic && !ring.busy()) turn();
    });
    update();
  }

  void update() override {
    LoneActivity::update();
    const TableRow pack = offer();
    write("packs left", white("当前可购买") + green(fortuneWheel->buytime) + white("次"));
    write("turns left", white("抽奖次数：") + green(fortuneWheel->rolltime) + white("次"));
    iconIn(widget("pack")).setItemData(pack["物品id"], pack["物品数量"].number());
    write("price", markup(22, PaleGold, pack["需要元宝"]));
    // The price in tenths of the full one, so 8 shows the picture "8zhe.png". Values outside 1 to
    // 9 hide the sign.
    const int tenths = pack["折扣"];
    showIf(tenths >= 1 && tenths <= 9, "discount");
    picture("discount", "res/UIEditor/Ostrel/jingcaihuodong2/" + std::to_string(tenths) + "zhe.png");
    // An update during a turn may already carry the new win, which the log would give away. turn()
    // or hand() writes it later.
    if (!ring.busy()) writeLog();
  }

  void draw(const ActivityDetailRecord&) override {
    write("condition", white("每充值" + valuesOf(mainId)["关键字1|key1"] + "元宝可购买") + green(1) + white("次"));
    write("refresh price", white("消耗") + green(valuesOf(mainId)["关键字2|key2"]) + white("元宝"));
  }

 private:
  static TableRow offer() { return mydb_hongfulunpan_tbl[fortuneWheel->itemindex]; }

  // Keeps the index of the pack that the question names and compares it when the player agrees, so
  // that he doesn't pay for a pack he hasn't seen.
  static void askToBuy() {
    const TableRow pack = offer();
    askUnless(buysAtOnce,
              white("是否花费" + pack["需要元宝"] + "元宝购买") +
                  markup(20, itemColour(pack["物品id"]), itemName(pack["物品id"])) + white("？"),
              [agreed = fortuneWheel->itemindex] {
                if (agreed == fortuneWheel->itemindex) return void(send_msg_28_113(WheelOperation::buy));
                *buysAtOnce = false;  // a late answer has brought another pack, so the player is asked again
                askToBuy();
              });
  }

  // The check for remaining turns comes first, since it is also what ends the automatic mode. The
  // ring's check then keeps a second request from going out while one is under way.
  void turn() {
    if (fortuneWheel->rolltime <= 0) {
      PushMsg(noTurnsLeft);
      return setAutomatic(false);
    }
    if (ring.busy()) return PushMsg("请稍后操作，正在抽奖中！");
    const Sent sent = send_msg_28_113(WheelOperation::turn);
    ring.await(sent);
    // Without a light, hand() won't be called, so the log that update() held back is written here.
    // With a running light, it is left to hand().
    sent.whenEnded(whileOpen([this](bool answered) {
      if (!answered) setAutomatic(false);
      if (!ring.running()) writeLog();
    }));
  }

  // Called for the place where the light stopped, counted from 1: place 8 is prizes[7] in slot 7.
  // A place beyond the filled slots still gets its log, but nothing flies to the bag.
  void hand(int place) const {
    writeLog();
    if (place > std::ssize(prizes)) return;
    const TableRow& prize = prizes[place - 1];
    const NodeRef slot = widget(nth("slot", place - 1));
    const Vec2 from = slot->screenPoint(slot->centre());
    g_ItemFlyToBag({{prize["物品id"], prize["物品数量"].number(), from.x, from.y}});
  }

  void switchAutomatic() {
    if (isAutomatic) return setAutomatic(false);
    askUnless(turnsAutomatically, white("自动转动会自动消耗剩余的抽奖次数，中途无法停止，是否确认？"),
              whileOpen([this] { setAutomatic(true); }));
  }
  // Can be called with the state that it already has. The picture and the turn button are set in
  // any case, but the tick box rests only after a real change.
  void setAutomatic(bool on) {
    // The second tap of a double tap must not switch it back.
    if (changeTo(isAutomatic, on)) restsAfterTap(*widget("automatic"));
    widget<Image>("automatic")->wear(on ? "check.on" : "check.off");
    enable({"turn"}, !on);
  }

  // The first tab, number 0, shows the player's own wins, and the second those of the whole
  // server.
  void writeLog() const {
    const WinLog& log = fortuneWheel->log;
    showWins(list("wins"), tabs.chosen() ? log.all : log.own, "在洪福轮盘中获得", "%Y年%m月%d日%H时%M分%S秒");
  }

  // The window with the packs belongs to this page and goes with it.
  void closed() override { pool.close(); }

  std::vector<TableRow> prizes;  // in the order of their places on the wheel
  Tabs tabs{*this,
            Tag("tabs"),
            {"个人获奖记录", "全服获奖记录"},
            [this](int log) {
              *chosenLog = log;
              if (!ring.running()) writeLog();  // else it is written when the light stops
            },
            *chosenLog};
  PrizeRing ring{*this, inRow("light0", places), {.pace = oneFrame, .wholeRounds = true}};
  bool isAutomatic = false;
};

Slot<Activity_Corona> page;
const ActivityIcon icon{ActivityMenu::Corona, HudIcon::fortuneWheel, [] { return page.open(); }};
// Lit while the player can either buy a pack or use a turn.
const ActivityDot dot{ActivityMenu::Corona, [] { return fortuneWheel->buytime > 0 || fortuneWheel->rolltime > 0; }};

}  // namespace
