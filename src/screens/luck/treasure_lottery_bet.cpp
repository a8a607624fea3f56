// The dialog for bets on a treasure. The player chooses their number: up to five, and not more than the round still needs.
#include <algorithm>

#include "base/screen.h"
#include "screens/kit/count_chooser.h"
#include "screens/luck/treasure_lottery.h"
#include "state/amounts.h"
#include "state/treasure_lottery.h"
#include "world/roles.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, green{22, COLOR_RICH::Green};

constexpr CountForm counts{.cutFill = true, .snaps = true};
constexpr int mostAtOnce = 5;

// The limit isn't fixed while the dialog is open: it is worked out again at every change of the
// lottery, and the dialog closes when the round needs no more bets.
class Activity_AllLotteryTipBox : public Page {
 public:
  explicit Activity_AllLotteryTipBox(int treasure) : Page("全民夺宝3"), treasure(treasure), row(mydb_wontreasure_tbl[treasure]) {
    write("price",
          white("需要消耗") + green(row["元宝"] + "元宝") + white("以及") + green(row["消耗次数"] + "张筹码") + white("/次"),
          Align::centre);
    for (const Tag button : {Tag("close"), Tag("cancel")}) onTap(button, Sound::close, [this] { close(); });
    onTap("bet", [this] { place(); });
    listen(treasureLotteryChanged, [this] {  // other players' bets lower the limit
      // Offers the new limit along with the number chosen so far, so that the choice isn't lost
      // when others bet. At least 1 is asked for.
      count.offer(left(), std::max(count.count(), 1));
      update();
      if (left() < 1) close();
    });
    count.offer(left());
    update();
  }

  void update() override {
    write("number", std::to_string(count.count()));
    write("ingots", std::to_string(allIngots()));
    write("chips", std::to_string(allChips()));
  }

 private:
  // If a round needs 100 bets and has 97, the limit is 3; if it has 50, the limit is 5. A full
  // round gives 0.
  int left() const { return std::min(mostAtOnce, int(row["最大次数"]) - treasureLottery->betsOn(treasure)); }
  std::int64_t allIngots() const { return inAll(row["元宝"], count.count()); }
  std::int64_t allChips() const { return inAll(row["消耗次数"], count.count()); }

  void place() {
    // Having exactly the amount is enough. Chips come first, so a player who lacks both is told
    // about the chips.
    if (treasureLottery->chips < allChips()) return PushMsg("筹码不足");
    if (PlayerPool.getHero()->dwZhuGold < allIngots()) return PushMsg("元宝不足");
    send_msg_2_161(treasure, count.count());
    // The dialog stays for another half second; without this, a second tap in that time would send
    // the bet again.
    enable({"bet"}, false);
    after(0.5, [this] { close(); });
  }

  const int treasure;
  const TableRow row;
  // Each change of the number calls update(), which writes the number and both totals again.
  CountChooser count{*this, counts, [this](int) { update(); }};
};

Slot<Activity_AllLotteryTipBox> dialog{[] { return UI_Activity_AllLotteryTipBox(1); }};

}  // namespace

NodeRef UI_Activity_AllLotteryTipBox(int treasure) { return dialog.open(treasure); }
void CloseUI_Activity_AllLotteryTipBox() { dialog.close(); }
