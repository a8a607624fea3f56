// A wheel on which the player exchanges ingots for anniversary points. The wheel draws the factor that multiplies them.

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/dates.h"
#include "screens/kit/prize_ring.h"
#include "screens/kit/slots.h"
#include "screens/kit/win_log.h"
#include "state/anniversary.h"
#include "world/roles.h"

namespace {

// Everything shown is read from pointsWheel, and the page itself keeps only the ring. A tap asks
// for confirmation and sends the stake. The result comes back as an event that starts the ring,
// not as a reply to the tap.
class LuckyCorona : public ActivityPage {
 public:
  LuckyCorona() : ActivityPage("财源滚滚") {
    picture("ground", "res/UIEditor/Ostrel/tolvek6zhounin/di6.png");
    // The table counts the factors from 1 and the cells are counted from 0, so key 1 fills the
    // first cell and key 8 the last. Rows with other keys have no cell and are skipped.
    for (const TableRow cell : mydb_caiyuangungun_tbl)
      if (cell.key() >= 1 && cell.key() <= 8)
        write(nth("cell1", int(cell.key()) - 1), markup(24, COLOR_RICH::Yellow, cell["显示倍数"]));
    onTap("turn", [] { ask(); });
    listen(pointsWheelChanged, [this] { update(); });
    // The logs are written only when the ring has stopped at the cell, because draw() leaves them
    // out while it is running.
    listen(pointsWheelTurned, [this](int cell) { ring.run(cell, [this] { writeLogs(); }); });
  }

  void draw(const ActivityDetailRecord&) override {
    using namespace COLOR_RICH;
    const std::int64_t wanted = pointsWheel->next()["充值元宝"], charge = pointsWheel->charge;
    write("condition",
          markup(20, White, "累充" + std::to_string(wanted) + "元宝可激活") +
              markup(20, charge >= wanted ? Green : Red, "(" + std::to_string(charge) + "/" + std::to_string(wanted) + ")"));
    write("stake", "投入" + pointsWheel->next()["投入元宝"] + "元宝");
    show({"condition", "turn"}, !pointsWheel->finished());
    showIf(pointsWheel->finished(), "finished");
    // An update can arrive while the ring is running. Writing the logs then would give away the
    // factor before the ring stops.
    if (!ring.running()) writeLogs();
  }

 private:
  static std::int64_t stake() { return pointsWheel->next()["投入元宝"]; }
  static void ask() {
    if (PlayerPool.getHero()->dwZhuGold < stake()) return PushMsg("元宝不足");
    // The text is made by a function, so it uses the stake that is valid when the function is
    // called. It is empty once the wheel is finished.
    const auto question = [] {
      if (pointsWheel->finished()) return std::string();
      // Two points are promised for an ingot before the factor applies: a stake of 500 is
      // announced as 1000 points.
      return markup(22, COLOR_RICH::Red,
                    "本次投入" + std::to_string(stake()) + "元宝转换为" + std::to_string(2 * stake()) +
                        "积分，且获得积分受到转盘倍率加成。");
    };
    PushUI(UI_CommonTipBox(question, {.onOk = [] { send_msg_28_119(stake()); }, .align = Align::centre}));
  }

  void writeLogs() const {
    writeLog("own log", pointsWheel->own, true);
    writeLog("common log", pointsWheel->all, false);
  }
  void writeLog(Tag tag, const std::vector<LuckyCoronaStateRecord::Turn>& turns, bool own) const {
    std::string text;
    for (const LuckyCoronaStateRecord::Turn& turn : turns) {
      text += markup(18, COLOR_RICH::Green, dateText(turn.time, "%Y年%m月%d日%H时%M分%S秒")) +
              markup(18, COLOR_RICH::White,
                     (own ? "您" : plainText(turn.name)) + "在积分转盘活动中，抽中" + numberText(turn.times) + "倍率，获得了" +
                         std::to_string(turn.points) + "积分\n");
    }
    showLog(list(tag), text);
  }

  PrizeRing ring{*this, inRow("light1", 8)};
};

HostedPage<LuckyCorona> page{{PageType::pointsWheel}, {}, {.words = "活动说明："}};

}  // namespace
