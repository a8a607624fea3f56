// The killing-streak dungeon: the entrance, the panel inside, and the result.
#include <algorithm>
#include <cmath>

#include "base/screen.h"
#include "engine/change.h"
#include "screens/dialogs.h"
#include "screens/dungeons.h"
#include "screens/kit/button_words.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/result_panel.h"
#include "screens/kit/slots.h"
#include "screens/kit/word_art.h"
#include "screens/shop.h"
#include "state/daily_times.h"
#include "state/dungeons.h"
#include "state/entrances.h"
#include "state/function_gate.h"
#include "state/resources.h"
#include "state/streak.h"

namespace {

// Takes the hero through a streak dungeon: an entrance page that starts a run or buys more of
// them, a panel during the run, and a result at its end. The entrance and the panel read the
// shared streakRun, whose inside flag is also the condition for the panel's place on the map. The
// result doesn't use it but gets its own record with the streakEnds event. The entrance looks at
// the cooldown twice a second, while the panel follows streakChanged and runs down the time for
// the next kill by itself.
std::string white(std::string_view text) { return markup(20, COLOR_RICH::White, text); }
std::string green(std::string_view text) { return markup(20, COLOR_RICH::Green, text); }

class RewardStep : public Row<int> {
 public:
  RewardStep() : Row("连斩副本1") {}
  void draw(const int& streak) override {
    write("streak", markup(22, COLOR_RICH::PaleGold, std::to_string(streak) + "次"));
    write("souls", markup(22, COLOR_RICH::Green, "魂魄+" + std::to_string(soulsFor(streak))));
  }
};

class FBLianZhan_Enter : public Page {
 public:
  FBLianZhan_Enter() : Page("连斩副本") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("buy", buy);
    onTap("start", [this] {
      send_msg_20_32();
      close();
    });
    std::vector<int> steps;
    // The keys of the interval table are the streak counts at which a step begins, so the list of
    // rewards follows that table.
    for (const TableRow row : mydb_lzinterval_tbl) steps.push_back(row.key());
    list("steps").show<RewardStep>(steps, {.gap = 6});
    every(0.5, [this] { update(); });
    update();
  }

  void update() override {
    // Rounding up keeps the button grey until the cooldown is really over: 0.4 seconds still count
    // as 1.
    const double left = std::ceil(streakRun->cooldown());
    grey("start", left > 0);
    showIf(left > 0, "cooldown");
    write("cooldown", markup(20, COLOR_RICH::Red, "副本冷却:" + formatTime(left, "[mm]:[ss]")));
  }

 private:
  static RightTimes purchases() { return (*VIP_RightTimes)[VIP_RIGHT::VR_LZBUY_TIME]; }
  static void buy() {
    // With no purchases left, the box offers the way to the payment page instead of a price.
    if (purchases().nInsTimes >= purchases().nMaxTimes)
      return PushUI(UI_CommonTipBox2(
          markup(20, COLOR_RICH::Red, "当前魂魄副本的购买次数已用尽\n提升VIP等级可获得更多的次数"), [] { PushUI(UI_payMain()); },
          {}, Align::centre));
    // The question is a function, so the count and price are read when the text is made. With 2 of
    // 5 bought, it names the price of the third purchase and says that 3 are left; once none are
    // left, the text is empty.
    const auto question = [] {
      const auto [bought, most] = purchases();
      if (bought >= most) return std::string();
      const std::int64_t price = purchasePrice(bought + 1, "连斩副本购买价格|nCost");
      return white("是否花费") + markup(20, COLOR_RICH::PaleGold, std::to_string(price) + "元宝") + white("购买魂魄副本次数？") +
             "\n" + green("当前还可购买" + std::to_string(most - bought) + "次");
    };
    PushUI(UI_CommonTipBox2(question, send_msg_20_8, {}, Align::centre));
  }
};

class FBLianZhan_Inside : public MapPanel {
 public:
  FBLianZhan_Inside()
      : MapPanel({.layout = "连斩副本2",
                  .leave = Tag("leave"),
                  .question = white("退出副本后将按") + green("当前最高连斩数结算奖励") + "\n" +
                              white("(连斩数越高,获取的奖励越高),是否退出？"),
                  .fights = true}) {
    constexpr int streakDungeon = 6002;
    // The table's time is divided by 1000 to get seconds, so 600000 gives 600.
    showTime(Tag("time"), mydb_instanceinfo_tbl[streakDungeon]["副本时间|TimeLong"] / 1000,
             [](double left) { return white("剩余时间： ") + green(formatTime(left, "[mm]分[ss]秒")); });
    onTap("toggle", [this] { showRules(!rulesShown); });
    showRules(false);
    listen(streakChanged, [this] { update(); });
    every(everyFrame, [this](float seconds) { runDown(seconds); });
    update();
  }

  void update() override {
    const int streak = streakRun->num;
    write("streak", std::to_string(streak));
    write("souls", inDigits(widget("souls"))(static_cast<double>(soulsFor(streak))));
    // Only a new count refills the time for the next kill; another event with the same count must
    // not restart it. Because shown begins at -1, a streak of 0 also counts as new at the first
    // update.
    if (!changeTo(shown, streak)) return;
    for (const TableRow row : mydb_lzinterval_tbl)
      if (streak >= row["连斩次数|nNum"] && streak < row["连斩下次改变间隔次数|nNextNum"])
        left = interval = static_cast<float>(row["连斩间隔|nInterval"] / 1000);
  }

 private:
  void showRules(bool on) {
    rulesShown = on;
    showIf(on, "rules");
    showIf(!on, "figures");
    writeOnButton(*this, "toggle", "toggle text", markup(24, COLOR_RICH::PaleGold, on ? "查看连斩" : "查看规则"));
  }

  // Updates the bar with the time that is left for the next kill.
  void runDown(float seconds) {
    // The time stops at 0, so the bar never gets a negative height.
    left = std::max(left - seconds, 0.f);
    const Ref<Image> bar = widget<Image>("gauge fill");
    const auto [width, height] = bar->size();
    // With 2 of 8 seconds left, a gauge 200 high shows 50. The interval is 0 until a row of the
    // table has fitted, and the bar is then empty rather than divided by zero.
    bar->showPart({0, 0, width, interval > 0 ? height * left / interval : 0});
  }

  bool rulesShown = false;
  int shown = -1;
  float interval = 0, left = 0;
};

class FBLianZhan_End : public ResultPanel {
 public:
  explicit FBLianZhan_End(const StreakEnd& run) : ResultPanel("连斩副本3") {
    write("streak", markup(23, COLOR_RICH::Green, std::to_string(run.num)));
    showGains({.slots = inRow("slot", 1), .names = inRow("name", 1), .nameSize = 22},
              {{GRT_SOUL, static_cast<double>(run.souls())}}, ignoreTaps);
    // Only a run of kind 0 has a message to send from the button; for other kinds it is given
    // nothing to send.
    if (run.kind == 0) leadOn("ok", send_msg_7_35);
    else leadOn("ok");
  }
};

Slot<FBLianZhan_Enter> entrance;
Slot<FBLianZhan_Inside> panel{[] {
  *streakRun = {.inside = true, .num = 27};
  return panel.open();
}};
Slot<FBLianZhan_End> end{[] { return end.open(StreakEnd{.num = 46, .kind = 1}); }};

const FunctionOpener opener{features::streakDungeon, [] {
                              // Both messages go out before the page opens, and the page doesn't
                              // wait for answers: its regular update shows a changed cooldown.
                              send_msg_9_9();
                              send_msg_20_27();
                              return UI_FBLianZhan_Enter();
                            }};

PanelPlace place{panel, [] { return streakRun->inside; }, [] { return panel.open(); }, streakChanged,
                 [] { streakRun->inside = false; }};
const Listening ended = streakEnds.listen([](const StreakEnd& run) { PushUI(end.open(run)); });

}  // namespace

NodeRef UI_FBLianZhan_Enter() { return entrance.open(); }
