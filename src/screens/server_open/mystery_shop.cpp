// Shops with goods that change from time to time. After a merge of servers they cost ingots or gold, at an anniversary points.
#include "state/mystery_shops.h"

#include <algorithm>

#include "base/request_end.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/change.h"
#include "engine/sight.h"
#include "screens/dialogs.h"
#include "screens/forge.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/scroll_arrows.h"
#include "state/anniversary.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green}, red{20, Red};

class GoodsEntry : public Row<MysteryShop::Goods> {
 public:
  explicit GoodsEntry(std::string_view layout) : Row(layout) {
    onTap("buy", [this] { send_msg_2_132(entry().cell, entry().type); });
    hide({"dot"});
    write("buy text", "购 买");
    write("stamp text", "已购买");
  }

 protected:
  void drawGoods(const MysteryShop::Goods& goods, bool soldOut) {
    const std::pair now(goods.itemid, goods.count);
    // Taps are ignored for a moment, since the player may have meant the goods that were here before.
    if (changeTo(seen, now)) comesIntoSight(root());
    iconIn(widget("item")).setItemData(goods.itemid, goods.count);
    write("name", markup(20, itemColour(goods.itemid), itemName(goods.itemid)));
    showIf(goods.row() && !soldOut, "buy");
    showIf(goods.row() && soldOut, "stamp");
  }

 private:
  std::pair<int, int> seen;  // the item that is shown, and its count
};

// The base class of both shops. The server replaces the goods from time to time, or at once if the player pays for it.
class Shelf : public ActivityPage {
 protected:
  explicit Shelf(PerSignIn<bool>& refreshesAtOnce) : ActivityPage("合区活动6"), refreshesAtOnce(refreshesAtOnce) {
    widget<List>("goods")->showBar(false);
    onTap("refresh", [this] { refresh(); });
    listen(mysteryShopChanged, [this](int changed) {
      if (changed == shop) update();
    });
    every(1, [this] { tellTime(); });
  }

  void draw(const ActivityDetailRecord& record) override {
    if (const int found = mysteryShopOf(record.subid); found != shop) send_msg_2_130(shop = found);
    const bool isTold = here().time || !here().infos.empty();
    showIf(isTold, "goods");
    grey("refresh", !isTold);  // the player must see the goods before he can pay for other ones
    tellTime();
  }

  const MysteryShop& here() const { return (*MysteryShops)[shop]; }

  virtual std::string rules() const { return ""; }
  virtual void refresh() { askToRefresh(here().time); }

  // Asks whether to replace the goods. If they have changed before the player's answer, he is asked about the new ones.
  void askToRefresh(std::int64_t seen) {
    constexpr int tooFewIngots = 813001;  // a system message
    if (price() > PlayerPool.getHero()->dwZhuGold) return PushMsg(tooFewIngots);
    const auto replaceSeen = whileOpen([this, seen] {
      if (seen == here().time) renew();
      else refresh();
    });
    askUnless(refreshesAtOnce, white("确定花费") + priceText() + white("刷新物品道具？"), replaceSeen, white("本次登录不再显示"));
  }
  // Replaces the goods. They can't be bought until the answer, since a tap buys at once and might get another item.
  void renew() {
    widget("goods")->setEnabled(false);
    send_msg_2_131(shop).whenEnded(whileOpen([this](RequestEnd end) {
      widget("goods")->setEnabled(true);
      if (end.isSilent()) send_msg_2_130(shop);  // without an answer, the goods may have changed
    }));
  }

  std::int64_t price() const { return mydb_mystershopsetup_tbl[shop]["商品刷新价格"]; }
  std::string priceText() const { return green(std::to_string(price()) + "元宝"); }

  PerSignIn<bool>& refreshesAtOnce;

 private:
  void tellTime() const {
    const std::int64_t next = here().time;  // 0: not known yet
    const std::string left = next ? g_GetActivitFormatTime(static_cast<double>(next) - server.clock()) : "";
    write("hint", white(rules()) + green("下次刷新时间：" + left));
  }

  int shop = 0;
};

// --- After a merge

bool isSoldOut(const MysteryShop::Goods& goods) { return goods.row() && goods.times >= goods.row()["次数"]; }

class PricedRow : public GoodsEntry {
 public:
  PricedRow() : GoodsEntry("合区活动7") { hide({"line3"}); }
  void draw(const MysteryShop::Goods& goods) override {
    drawGoods(goods, isSoldOut(goods));
    const TableRow row = goods.row();
    const bool forGold{row["金币"]};
    show({"icon1", "icon2", "sum1", "sum2"}, static_cast<bool>(row));
    write("line1", row ? "原价" : "");
    write("line2", row ? "现价" : "");
    for (const Tag icon : {Tag("icon1"), Tag("icon2")})
      picture(icon, forGold ? "res/UIEditor/baserule/jinbi.png" : "res/UIEditor/baserule/yuanbao.png");
    write("sum1", row[forGold ? "原价（金币）" : "原价（元宝）"]);
    write("sum2", row[forGold ? "金币" : "元宝"]);
  }
};

PerSignIn<bool> mergeShopAtOnce;

class MysteryShopPage : public Shelf {
 public:
  MysteryShopPage() : Shelf(mergeShopAtOnce) {}

  void draw(const ActivityDetailRecord& record) override {
    Shelf::draw(record);
    list("goods").renew<PricedRow>(here().infos, {.gap = 5});
  }

 private:
  std::string rules() const override { return "每次刷新后，每个物品限购一次，一页物品全部买完可免费刷新一次。"; }
  void refresh() override {
    const bool free = !here().infos.empty() && std::ranges::all_of(here().infos, isSoldOut);
    if (free) renew();
    else Shelf::refresh();
  }
};

HostedPage<MysteryShopPage> mergeShop{{PageType::mysteryShop}};

// --- At an anniversary

class PointsCard : public GoodsEntry {
 public:
  PointsCard() : GoodsEntry("Tolvek6周年4.5") {}
  void draw(const MysteryShop::Goods& goods) override {
    drawGoods(goods, goods.times > 0);
    const TableRow row = goods.row();
    write("line1", row ? "消耗" : "");
    write("line2", row ? markup(22, Yellow, row["积分"] + "积分") : "");
  }
};

PerSignIn<bool> pointsShopAtOnce;

class PointsShop : public Shelf {
 public:
  PointsShop() : Shelf(pointsShopAtOnce) {
    show({"showcase"});
    showScrollArrows(*this, "treasures");
    onTap("price list", [] { PushUI(UI_Melting_CanList(true)); });
    listen(anniversaryPointsChanged, [this] { update(); });
    queryPoints();
  }

  void draw(const ActivityDetailRecord& record) override {
    Shelf::draw(record);
    constexpr std::size_t places = 4;
    std::vector<MysteryShop::Goods> goods = here().infos;
    if (goods.size() > places) goods.resize(places);
    list("goods").renew<PointsCard>(std::move(goods), {.gap = 8, .perLine = 4});
    write("points", white("现有积分：") + green(std::to_string(anniversaryPoints->totalscore)), Align::right);
    const auto treasures = list("treasures");
    if (treasures->count()) return;
    for (const Cell item : Split(valuesOf(record.subid)["文字1|text1"], "|")) {
      Held<Node> slot = make<Node>();
      slot->setSize({CItemIcon::side, CItemIcon::side});
      iconIn(*slot).setItemData(item);
      treasures->append(std::move(slot));
    }
  }

 private:
  void refresh() override {
    const Pieces rare = Split(valuesOf(record().subid)["文字2|text2"], "|");
    const bool losesRareGoods =
        std::ranges::any_of(here().infos, [&](const auto& goods) { return std::ranges::count(rare, goods.itemid) > 0; });
    if (!losesRareGoods || price() > PlayerPool.getHero()->dwZhuGold) return Shelf::refresh();
    const std::string warning = *refreshesAtOnce ? white("已有极其稀有的珍贵道具，是否继续花费")
                                                 : white("已有") + red("极其稀有") + white("的珍贵道具，是否继续花费\n");
    // The buttons are swapped, so that a player who taps without reading keeps the rare goods.
    PushUI(UI_CommonTipBox(warning + priceText() + white("刷新？"),
                           {.onCancel = whileOpen([this, seen = here().time] { askToRefresh(seen); }),
                            .align = Align::centre,
                            .cancelText = "确 定",
                            .okText = "取 消"}));
  }
};

HostedPage<PointsShop> pointsShop{{PageType::anniversaryShop}, {}, {.words = ""}};

}  // namespace
