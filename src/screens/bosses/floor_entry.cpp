/*
 * Asks for confirmation before the hero enters a floor of the illusion realm, and checks his
 * fighting power and vouchers. The demands come from the table row of the floor's first boss, and
 * the dialog redraws them when the hero or his items change. After "yes" the hero enters directly
 * if he has enough vouchers; otherwise a second question offers to pay ingots for the missing
 * ones. Both ways end in enterFloor().
 */
#include "base/screen.h"
#include "screens/bosses.h"
#include "screens/bosses/floors.h"
#include "screens/dialogs.h"
#include "screens/kit/asker.h"
#include "state/amounts.h"
#include "state/boss_travel.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{22, White}, green{22, Green}, red{22, Red};

void enterFloor(int floor) { SendMsg_2_46(floor, illusionBoss); }

class FantasyTips : public Page {
 public:
  explicit FantasyTips(int floor) : Page("BOSS幻境5"), floor(floor) {
    onTap("close", Sound::close, [this] { close(); });
    onTap("no", [this] { close(); });
    onTap("yes", [this] { confirm(); });
    const std::vector<int> bosses = bossesOnFloor(illusionBoss, floor);
    const TableRow row = bosshuanjing_tbl_index(bosses.empty() ? 0 : bosses.front());
    power = row["进入所需战力"];
    // The cost is written as item and count: "301-2" means two pieces of item 301.
    const Pieces cost = Split(row["进入消耗物品"], "-");
    voucher = cost[0];
    needed = cost[1];

    write("needs", white("进入BOSS幻境第" + std::to_string(floor) + "层需要："));
    const Cell tip = row["进入面板提示文字"];
    write("tip", tip ? markup(20, Yellow, tip) : "");
    for (Event<>* change : {&heroChanged, &itemsChanged}) listen(*change, [this] { update(); });
    update();
  }

  void update() override {
    write("power", white("战力:") + markup(22, isStrongEnough() ? Green : Red, power));
    const std::string cost = itemName(voucher) + "x" + std::to_string(needed);
    write("cost", needed ? white("消耗:") + markup(22, missing() > 0 ? Red : Green, cost) : "");
  }

 private:
  bool isStrongEnough() const { return PlayerPool.getHero()->nFighting >= power; }
  // The result is zero or negative if the bag holds enough: 2 needed and 5 there give -3. So
  // callers compare it with 0.
  int missing() const { return needed - PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(voucher); }

  void confirm() {
    const Asker::Answer answered(asker);
    const int lacks = missing(), floor = this->floor;
    close();
    if (!isStrongEnough()) return PushMsg(white("您的战力不足，无法进入幻境"));
    if (lacks <= 0) return enterFloor(floor);
    PushMsg(white("您没有足够的" + itemName(voucher) + "，无法进入幻境。"));
    // Only the lacking vouchers are paid for: with 3 needed and 1 in the bag, the price is for 2.
    const std::int64_t price = inAll(voucherPrice(floor), lacks);
    // The handler runs after this dialog has closed, so it captures copies and not `this`. The
    // ingots are compared with the price only when the player agrees.
    PushUI(UI_CommonTipBox(white("进入第" + std::to_string(floor) + "层还差") +
                               red(itemName(voucher) + "x" + std::to_string(lacks)) + "\n" + white("是否花费") +
                               green(std::to_string(price) + "元宝") + white("代替" + itemName(voucher)),
                           {.onOk =
                                [floor, price, voucher = voucher] {
                                  if (PlayerPool.getHero()->dwZhuGold >= price) return enterFloor(floor);
                                  PushMsg("您没有足够的元宝或" + itemName(voucher) + "，无法进入幻境");
                                },
                            .align = Align::centre}));
  }

  Asker asker{*this};
  const int floor;
  std::int64_t power = 0;
  int voucher = 0, needed = 0;
};

Slot<FantasyTips> page{[] { return UI_FantasyTips(1); }};

}  // namespace

NodeRef UI_FantasyTips(int floor) { return page.open(floor); }
