// Goods that change: for ingots and gold after a merge, for points at an anniversary.
#include "state/mystery_shops.h"

#include <algorithm>

#include "base/request_end.h"
#include "base/roles.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/dialogs.h"
#include "screens/festivals.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/scroll_arrows.h"
#include "state/anniversary.h"

namespace {

using PageType::mysteryShop, PageType::anniversaryShop;

int limitOf(const MysteryShop::Goods& goods) { return goods.row()["积分"] ? 1 : int(goods.row()["次数"]); }
bool isSoldOut(const MysteryShop::Goods& goods) { return goods.row() && goods.times >= limitOf(goods); }

class GoodsCard : public Row<MysteryShop::Goods> {
 public:
  GoodsCard() : Row("合区活动7") {
    onTap("buy", [this] { send_msg_2_132(entry().cell, entry().type); });
    hide({"dot"});
    write("buy text", "购 买");
    write("stamp text", "已购买");
  }

  void draw(const MysteryShop::Goods& goods) override {
    iconIn(widget("item")).setItemData(goods.itemid, goods.count);
    write("name", markup(20, itemColour(goods.itemid), itemName(goods.itemid)));
    const TableRow row = goods.row();
    const bool forPoints{row["积分"]}, forGold{row["金币"]};
    const bool soldOut = isSoldOut(goods);
    showIf(row && !soldOut, "buy");
    showIf(soldOut, "stamp");
    show({"icon1", "icon2", "sum1", "sum2"}, row && !forPoints);
    write("line1", !row ? "" : forPoints ? "消耗" : "原价");
    write("line2", !row ? "" : forPoints ? markup(22, COLOR_RICH::Yellow, row["积分"] + "积分") : "现价");
    for (const Tag icon : {Tag("icon1"), Tag("icon2")})
      picture(icon, forGold ? "res/UIEditor/baserule/jinbi.png" : "res/UIEditor/baserule/yuanbao.png");
    write("sum1", row[forGold ? "原价（金币）" : "原价（元宝）"]);
    write("sum2", row[forGold ? "金币" : "元宝"]);
  }
};

PerLogin<bool> mergeShopAtOnce, anniversaryShopAtOnce;  // refreshed without a question

class MysteryShopPage : public ActivityPage {
 public:
  MysteryShopPage() : ActivityPage("合区活动6") {
    widget<List>("goods")->showBar(false);
    showScrollArrows(*this, "treasures");
    onTap("refresh", [this] { refresh(); });
    onTap("price list", [] { PushUI(UI_PointsGoods()); });
    listen(mysteryShopChanged, [this](int changed) {
      if (changed == shop) update();
    });
    listen(anniversaryPointsChanged, [this] { update(); });
    every(1, [this] { tellTime(); });
  }

  void draw(const ActivityDetailRecord& record) override {
    if (const int found = mysteryShopOf(record.subid); found != shop) {
      shop = found;
      send_msg_2_130(shop);
      if (record.pageType() == anniversaryShop) queryPoints();
    }
    const bool forPoints = record.pageType() == anniversaryShop;
    list("goods").renew<GoodsCard>(here().infos, {.gap = 8, .perLine = 4});
    showIf(forPoints, "showcase");
    if (forPoints) {
      write("points",
            markup(20, COLOR_RICH::White, "现有积分：") +
                markup(20, COLOR_RICH::Green, std::to_string(anniversaryPoints->totalscore)),
            Align::right);
      const auto shown = list("treasures");
      if (!shown->count())
        for (const Cell item : Split(offer()["文字1|text1"], "|")) {
          Held<Node> slot = make<Node>();
          slot->setSize({CItemIcon::side, CItemIcon::side});
          iconIn(*slot).setItemData(item);
          shown->append(std::move(slot));
        }
    }
    tellTime();
  }

 private:
  const MysteryShop& here() const { return (*MysteryShops)[shop]; }
  TableRow offer() const {
    const std::vector<TableRow>& entries = entriesOf(record().subid);
    return entries.empty() ? TableRow() : entries[0];
  }

  void tellTime() const {
    const std::string rules = record().pageType() == mysteryShop
                                  ? "每次刷新后，每个物品限购一次，一页物品全部买完可免费刷新一次。"
                                  : "";
    write("hint", markup(20, COLOR_RICH::White, rules) +
                      markup(20, COLOR_RICH::Green,
                             "下次刷新时间：" +
                                 g_GetActivitFormatTime(static_cast<double>(here().time) - server.clock())));
  }

  bool hasRareGoods() const {
    const Pieces rare = Split(offer()["文字2|text2"], "|");
    return std::ranges::any_of(here().infos, [&](const auto& sold) { return std::ranges::count(rare, sold.itemid) > 0; });
  }

  // What stands on the shelf is sold without a question, so nobody buys while it changes.
  void renew() {
    send_msg_2_131(shop);
    widget("goods")->setEnabled(false);
    whenEnded(whileOpen([this](bool) { widget("goods")->setEnabled(true); }));
  }

  void refresh() {
    using namespace COLOR_RICH;
    const std::vector<MysteryShop::Goods>& shelf = here().infos;
    const bool free =
        record().pageType() == mysteryShop && !shelf.empty() && std::ranges::all_of(shelf, isSoldOut);
    if (free) return renew();
    const std::int64_t price = mydb_mystershopsetup_tbl[shop]["商品刷新价格"];
    if (price > PlayerPool.getHero()->dwZhuGold) return PushMsg(813001);
    const std::string ingots = markup(20, Green, std::to_string(price) + "元宝");
    PerLogin<bool>& atOnce = record().pageType() == mysteryShop ? mergeShopAtOnce : anniversaryShopAtOnce;
    const auto ask = whileOpen([this, ingots, &atOnce] {
      askUnless(atOnce, markup(20, White, "确定花费") + ingots + markup(20, White, "刷新物品道具？"),
                whileOpen([this] { renew(); }), markup(20, White, "本次登录不再显示"));
    });
    if (!hasRareGoods()) return ask();
    const std::string warning =
        *atOnce ? markup(20, White, "已有极其稀有的珍贵道具，是否继续花费")
                       : markup(20, White, "已有") + markup(20, Red, "极其稀有") +
                             markup(20, White, "的珍贵道具，是否继续花费\n");
    // The other way round than usual: who taps without reading keeps what he has.
    PushUI(UI_CommonTipBox(warning + ingots + markup(20, White, "刷新？"),
                           {.onCancel = ask, .align = Align::centre, .cancelText = "确 定", .okText = "取 消"}));
  }

  int shop = 0;
};

HostedPage<MysteryShopPage> page{{mysteryShop, anniversaryShop}};

}  // namespace
