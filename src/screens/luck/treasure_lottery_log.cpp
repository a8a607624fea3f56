// A window with the player's bets and wins, the latest first, or with the rules of the lottery.
#include <algorithm>

#include "base/screen.h"
#include "screens/kit/dates.h"
#include "screens/kit/link_action.h"
#include "screens/luck/treasure_lottery.h"
#include "state/amounts.h"
#include "state/items.h"
#include "state/treasure_lottery.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green}, paleGold{20, COLOR_RICH::PaleGold},
    yellow{20, COLOR_RICH::Yellow};

// Makes one line of the log, with its line break. A bet names the hero and the chips for all its
// bets together; a win names the winner from the record and no chips.
std::string lineOf(const TreasureLottery::Record& record) {
  const TableRow treasure = mydb_wontreasure_tbl[record.nIndex];
  const int item = treasure["夺宝物品ID"];
  // A count of zero marks a win, since both kinds share one record type.
  const bool won = record.nTimes == 0;
  return (won ? yellow("[中奖] ") : paleGold("[投注] ")) +
         green(plainText(won ? record.winner : PlayerPool.getHero()->fullname)) + white("在") +
         green(dateText(record.dwTime, "%m月%d日%H时%M分")) +
         (won ? white("抽到了") : white("消耗") + green(inAll(treasure["消耗次数"], record.nTimes)) + white("筹码 投注了")) +
         markup(20, itemColour(item), itemName(item) + "*" + treasure["夺宝物品数量"]) + "\n";
}

// The constructor settles whether the window shows rules or the log. Rules are written once, while
// the log is built again at each event.
class Activity_AllLotteryTips : public Page {
 public:
  // Without `rules`, the window shows the log.
  explicit Activity_AllLotteryTips(const std::optional<std::string>& rules) : Page("全民夺宝2"), showsLog(!rules) {
    for (const Tag tag : {Tag("close"), Tag("mask")}) onTap(tag, Sound::close, [this] { close(); });
    picture("heading",
            showsLog ? "res/UIEditor/Ostrel/quanminduobao/qmduobao4.png" : "res/UIEditor/Ostrel/quanminduobao/bangzhu.png");
    list("text").write(rules.value_or(""));
    // Bets and wins arrive separately: the lottery page stores the wins and then fires
    // treasureLotteryChanged.
    for (Event<>* change : {&ownBetsTold, &treasureLotteryChanged}) listen(*change, [this] { update(); });
    update();
  }

  void update() override {
    // The events reach the window in both uses; without this check they would replace the rules
    // with the log.
    if (showsLog) list("text").write(log());
  }

 private:
  static std::string log() {
    // A copy, so that adding and sorting leave the shared state as it is.
    std::vector<TreasureLottery::Record> records = treasureLottery->ownBets;
    records.insert(records.end(), treasureLottery->wins.begin(), treasureLottery->wins.end());
    // Bets were put in before wins, and the sort is stable, so at equal times the bet stands above
    // the win.
    std::ranges::stable_sort(records, std::greater(), &TreasureLottery::Record::dwTime);
    std::string log;
    for (const TreasureLottery::Record& record : records) log += lineOf(record);
    return log.empty() ? "暂无记录" : log;
  }

  const bool showsLog;
};

// Doesn't wait for the bets it asks for: the window opens with what is known, and ownBetsTold
// fills in the rest.
Slot<Activity_AllLotteryTips> popUp{[] {
  askForOwnBets();
  return popUp.open(std::nullopt);
}};

// The name must stay the same as in the link that the lottery page writes into its "log" text.
const LinkAction ownRecords{"显示个人夺宝记录",
                            [](auto&) { askForOwnBets().thenOpen([] { PushUI(popUp.open(std::nullopt)); }); }};

}  // namespace

// Rules and log share one slot, so the function below closes whichever of them is open.
NodeRef showLotteryRules(const std::string& markup) { return popUp.open(markup); }
void CloseUI_Activity_AllLotteryTips() { popUp.close(); }
