// Goods that cost stones: privileges for players who have gained many stones, and a shop for everybody.
#include <algorithm>

#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/shop.h"
#include "screens/spirit_mine/tabs.h"
#include "state/items.h"
#include "state/spirit_mine.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{18, White}, white20{20, White}, green{18, Green}, yellow{20, Yellow}, yellow18{18, Yellow};
using Goods = MineRecord::Goods;

// Holds what both kinds of goods share: the purchase, the description and the limit. The derived
// rows add their own conditions. A tap sends the index of the entry, which is also its key in the
// shop table.
class GoodsRow : public Row<Goods> {
 protected:
  explicit GoodsRow(std::string_view layout) : Row(layout) {
    onTap("buy", [this] { send_msg_2_147(entry().index, 1); });
  }
  // Shows the item, its name and its price.
  void describe() const {
    const TableRow row = mydb_mineshop_tbl[entry().index];
    const int item = row["物品ID"];
    iconIn(widget("item")).setItemData(item, row["数量"].number());
    write("item name", markup(20, itemColour(item), itemName(item)));
    write("price", yellow(row["矿石"].text()));
  }
  // Uses >= because purchases can exceed a limit that was lowered later: 5 bought of 3 is sold
  // out.
  bool soldOut() const { return entry().buyTimes >= entry().totalTimes; }
};

class Privilege : public GoodsRow {
 public:
  Privilege() : GoodsRow("灵石矿脉7") {}
  void draw(const Goods& goods) override {
    describe();
    write("condition", white("购买条件：活动期间获取灵石数量达到") + green(goods.threshold()));
    write("limit", white("个人限购：") + green(std::to_string(goods.buyTimes) + "/" + std::to_string(goods.totalTimes)));
    write("buy text", soldOut() ? "已购买" : "购买");
    // Compares the threshold with the stones gained in total, not with those held, so spending
    // stones doesn't close a privilege again.
    grey("buy", soldOut() || MineInfo->minehistory < goods.threshold());
  }
};

class ShopCard : public GoodsRow {
 public:
  ShopCard() : GoodsRow("灵石矿脉8") {}
  void draw(const Goods& goods) override {
    describe();
    // With 5 bought of 3, the difference of -2 is shown as 0.
    const int left = std::max(0, goods.totalTimes - goods.buyTimes);  // below 0 if the server has lowered the limit
    write("left", "剩余：" + std::to_string(left) + "/" + std::to_string(goods.totalTimes));
    showIf(soldOut(), "sold out");
    showIf(!soldOut(), "offer");
    grey("buy", soldOut());
  }
};

// One class serves both tabs. The row class and the number of goods per line are fixed by the
// type, while the flag picks the goods, the background and the scroll direction.
template <class Line, int perLine>
class GoodsTab : public MineTab {
 public:
  explicit GoodsTab(bool privileges) : MineTab("灵石矿脉6"), privileges(privileges) {
    if (!privileges) widget<List>("goods")->setDirection(Scroll::Direction::horizontal);
    picture("ground", std::string("res/UIEditor/Ostrel/lingshikuangmai/") + (privileges ? "hang3" : "hang2") + ".png");
    write("about",
          white("活动期间，获得灵石数量达到指定数量，可享受") + yellow18("极品道具") + white("及时") + yellow18("超低折扣。"));
    onTap("recharge", [] { PushUI(UI_payMain()); });
  }
  void update() override {
    // Shows both sums, since the total opens privileges while prices are paid from what is held.
    write("stones", white20("总灵石：") + yellow(MineInfo->minehistory) + white20("  当前灵石：") + yellow(MineInfo->mine));
    std::vector<Goods> shown;
    // The threshold splits the goods between the tabs: one of 500 belongs to the privileges and
    // one of 0 to the shop, so no goods appear in both.
    for (const Goods& goods : MineInfo->goods)
      if ((goods.threshold() > 0) == privileges) shown.push_back(goods);
    list("goods").template renew<Line>(std::move(shown), {.gap = 8, .perLine = perLine});
  }

 private:
  const bool privileges;
};

}  // namespace

// The flag must match the row class, as the compiler doesn't check that privileges are drawn as
// privileges.
std::unique_ptr<MineTab> minePrivilegesTab() { return std::make_unique<GoodsTab<Privilege, 1>>(true); }
std::unique_ptr<MineTab> mineShopTab() { return std::make_unique<GoodsTab<ShopCard, 2>>(false); }
