// Lets the player choose the potion that the hero drinks automatically.
#include "state/potions.h"

#include <algorithm>
#include <set>

#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/item_icon.h"
#include "screens/settings.h"
#include "state/function_gate.h"
#include "state/items.h"

namespace {

class DrugRow : public Row<int> {
 public:
  explicit DrugRow(std::function<void(int)> chosen) : Row("药品选择1") {
    onTap("potion", [this, chosen = std::move(chosen)] { chosen(entry()); });
  }
  void draw(const int& potion) override {
    iconIn(widget("icon")).setItemData(potion, PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(potion));
    iconIn(widget("icon")).setTouchable(false);
    write("name", markup(20, itemColour(potion), itemName(potion)));
    write("description", mydb_item_base_tbl[potion]["物品下方显示文字|Textbelowtheitem"]);
  }
};

// Offers the drinkable potions of one kind from the bag. A tap on a row stores that potion, and
// the "no" button stores 0 in its place; both then close the page.
class ChoseDrug : public Page {
 public:
  explicit ChoseDrug(PotionKind kind) : Page("药品选择"), kind(kind) {
    onTap("close", Sound::close, [this] { close(); });
    onTap("no", Sound::close, [this] { choose(0); });
    for (Event<>* event : {&itemsChanged, &functionsChanged}) listen(*event, [this] { update(); });  // stock and level may change
    update();
  }

  void update() override {
    // Several stacks of one potion share a base ID, and the set merges them into one row. It also
    // sorts the rows by that ID.
    std::set<int> held;
    for (const ItemRecord& item : PackageInfo.getBagGoodsList())
      if (canDrink(item) && servesAs(kind, item.dwBaseID)) held.insert(item.dwBaseID);
    list("potions").renew<DrugRow>(std::vector(held.begin(), held.end()), {.gap = 8},
                                   std::function([this](int potion) { choose(potion); }));
    showIf(held.empty(), "nothing");
  }

 private:
  void choose(int potion) {
    choosePotion(kind, potion);
    close();
  }
  // Refreshing the settings here rather than in choose() covers closing without a choice too.
  void closed() override { UpdateUI_Seting_AutoDrug(); }

  const PotionKind kind;
};

Slot<ChoseDrug> page{[] { return UI_ChoseDrug(slowLife); }};

}  // namespace

// A number outside the range is moved to the nearer end before the cast, so the page gets a kind
// between slowLife and instantMana.
NodeRef UI_ChoseDrug(int kind) { return page.open(static_cast<PotionKind>(std::clamp<int>(kind, slowLife, instantMana))); }
