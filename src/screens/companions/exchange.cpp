// Exchanges essences for gear of mounts and fight souls. Decomposing such gear yields the essences.
#include <algorithm>

#include "base/screen.h"
#include "screens/companions.h"
#include "screens/kit/item_icon.h"
#include "state/shop.h"
#include "world/roles.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, orange{22, COLOR_RICH::Orange};

// The number of essence types in each family. Their price types are consecutive, so a family is
// the range from its first type to first + 5.
constexpr int essences = 6;

struct Offer {
  // `goods` is the key of the shop's row, which the purchase is sent with; `item` is what the
  // player gets and what the row shows.
  int goods, item, price, priceType;
};

class OfferRow : public Row<Offer> {
 public:
  OfferRow() : Row("坐骑装备兑换1") {
    onTap("buy", [this] { buy(entry()); });
  }
  void draw(const Offer& offer) override {
    iconIn(widget("icon"), 0.9f).setItemData(offer.item);
    write("name", markup(22, itemColour(offer.item), itemName(offer.item)));
    write("price", white("消耗") + orange(std::to_string(offer.price)) + white("个" + itemName(moneyOf(offer.priceType))));
  }

 private:
  static void buy(const Offer& offer) {
    // Stops a purchase that the hero can't pay for before anything is sent. Holding exactly the
    // price is enough.
    if (heldMoney(offer.priceType) < offer.price) return PushMsg("精魄不足");
    SendMsg_4_19(offer.goods, 1);
  }
};

class MountExchange : public Page {
 public:
  explicit MountExchange(int kind) : Page("坐骑装备兑换"), kind(kind) {
    onTap("close", Sound::close, [this] { close(); });
    listen(itemsChanged, [this] { update(); });
    update();
  }

  void update() override {
    const bool ofMounts = kind == ITEM_TYPE_MOUNTEQUIP;
    // Any other kind leaves the page without essences and offers.
    if (!ofMounts && kind != ITEM_TYPE_FIGHTSOUL) return;
    write("about", ofMounts ? "分解1阶至8阶的坐骑装备可获得精魄" : "分解1阶至8阶的斗魂装备可获得精魄");
    const int first = ofMounts ? priceInMountEssence : priceInSoulEssence;
    for (int i = 0; i < essences; ++i) {
      iconIn(widget(nth("essence icon", i)), 0.8f).setItemData(moneyOf(first + i));
      write(nth("essence", i), std::to_string(heldMoney(first + i)));
    }

    constexpr int anyJob = 3;
    std::vector<Offer> offers;
    for (const TableRow row : mydb_shopmall_tbl) {
      const int type = row["货币类型|btPriceType"], job = row["职业限定"];
      // Keeps rows that are paid in this family's essences and that the hero's job may use. A row
      // with job 3 is offered to every hero.
      if (type >= first && type < first + essences && (job == anyJob || job == PlayerPool.getHero()->job))
        offers.push_back({row.key(), row["物品ID|nItemID"], row["商品现价|nCurrCost"], type});
    }
    // Cheapest first, and the goods key decides between equal prices, so the order doesn't depend
    // on the table's. Offers of price 50 with keys 7 and 3 and one of price 20 with key 9 come out
    // as 9, 3, 7.
    std::ranges::sort(offers, {}, [](const Offer& offer) { return std::pair(offer.price, offer.goods); });
    list("goods").renew<OfferRow>(std::move(offers), {.gap = 8});
  }

 private:
  const int kind;
};

Slot<MountExchange> popUp{[] { return UI_MountExchange(ITEM_TYPE_MOUNTEQUIP); }};

}  // namespace

NodeRef UI_MountExchange(int kind) { return popUp.open(kind); }
