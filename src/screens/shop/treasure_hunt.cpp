/*
 * Shows the treasure hunt: the first sixteen prizes of a table, three sizes of hunt with their
 * prices, and the hero's ingots and points. A tap compares the ingots with the price and then
 * either asks the player to recharge or starts the hunt. The finds arrive later as an event, and a
 * single one flies into the bag from its slot. The constructor and fly walk the same table in the
 * same order, which ties each slot to its prize.
 */
#include "state/treasure_hunt.h"

#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/item_icon.h"
#include "screens/shop.h"
#include "state/function_gate.h"
#include "state/resources.h"
#include "world/roles.h"

namespace {

constexpr int places = 16;
struct Offer {
  Tag button, price;
  int times;
};
constexpr Offer offers[] = {
    {"once", "once price", 1}, {"ten times", "ten times price", 10}, {"fifty times", "fifty times price", 50}};

class TreasureHunting : public Page {
 public:
  TreasureHunting() : Page("寻宝") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    onTap("mall", [this] {
      close();
      PushUI(UI_shopMain(pointsMall));
    });
    for (const Offer& offer : offers)
      onTap(offer.button, [times = offer.times] {
        // The price is read at the tap and not when the page is built, so it agrees with the text
        // that update wrote last.
        if (heldOf(GRT_YB) < treasureHuntInfo->price(times)) return askToRecharge();
        huntTreasures(times);
      });
    int place = 0;
    for (const TableRow row : mydb_xunbao_tbl) {
      if (place == places) break;
      const int item = row["物品"];
      iconIn(widget(nth("slot1", place)), 1.2f).setItemData(item, row["数量"].number());
      write(nth("name1", place), markup(20, itemColour(item), itemName(item)));
      ++place;
    }
    for (Event<>* change : {&treasureHuntChanged, &itemsChanged, &heroChanged}) listen(*change, [this] { update(); });
    listen(treasuresFound, [this](const std::vector<ChestItem>& found) {
      if (found.size() == 1) fly(found);  // several finds have a window of their own
    });
    update();
  }

  void update() override {
    for (const Offer& offer : offers) write(offer.price, std::to_string(treasureHuntInfo->price(offer.times)) + "元宝");
    write("ingots", std::to_string(heldOf(GRT_YB)));
    write("points", "寻宝积分：" + markup(22, COLOR_RICH::Green, std::to_string(heldOf(huntingPoints))));
  }

 private:
  // Lets the finds fly into the bag, each from its place on the page.
  void fly(const std::vector<ChestItem>& found) const {
    std::vector<FlyItemEntry> flying;
    int place = 0;
    for (const TableRow row : mydb_xunbao_tbl) {
      if (place == places) break;
      const int item = row["物品"];
      int count = 0;
      // Finds of the same item are added up, so entries of 2 and 3 would fly as one stack of 5.
      for (const ChestItem& each : found) count += each.itemid == item ? each.itemnum : 0;
      // `place` has to advance for rows without a find too, or later prizes would start from the
      // wrong slot.
      const NodeRef slot = widget(nth("slot1", place++));
      const Vec2 from = slot->screenPoint(slot->centre());
      if (count) flying.push_back({item, count, from.x, from.y});
    }
    if (!flying.empty()) g_ItemFlyToBag(flying);
  }
};

Slot<TreasureHunting> page;
const FunctionOpener opener{features::treasureHunt, [] { return page.open(); }};

}  // namespace

NodeRef UI_TreasureHunt() { return page.open(); }
