// Which potion the hero drinks by himself.
#include "state/potions.h"

#include <algorithm>
#include <set>

#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/item_icon.h"
#include "screens/settings.h"
#include "state/items.h"

namespace {

constexpr int rows = 17979, nothing = 1;

class DrugRow : public Row<int> {
 public:
  explicit DrugRow(std::function<void(int)> chosen) : Row("药品选择1") {
    onTap(13558, [this, chosen = std::move(chosen)] { chosen(entry()); });
  }
  void draw(const int& potion) override {
    iconIn(widget(4781)).setItemData(potion, PackageInfo.getBagItemNumNotInBaiTan(potion));
    iconIn(widget(4781)).setTouchable(false);
    write(56467, markup(20, itemColour(potion), itemName(potion)));
    write(46978, mydb_item_base_tbl[potion]["物品下方显示文字|Textbelowtheitem"]);
  }
};

class ChoseDrug : public Page {
 public:
  explicit ChoseDrug(PotionKind kind) : Page("药品选择"), kind(kind) {
    onTap(58774, Sound::close, [this] { close(); });
    onTap(38110, Sound::close, [this] { choose(0); });
    std::set<int> held;
    for (const ItemRecord& item : PackageInfo.getBagGoodsList())
      if (servesAs(kind, item.dwBaseID)) held.insert(item.dwBaseID);
    list(rows).show<DrugRow>(std::vector(held.begin(), held.end()), {.gap = 8},
                             std::function([this](int potion) { choose(potion); }));
    showIf(held.empty(), nothing);
  }

 private:
  void choose(int potion) {
    choosePotion(kind, potion);
    close();
  }
  void closed() override { UpdateUI_Seting_AutoDrug(); }

  const PotionKind kind;
};

Slot<ChoseDrug> page{[] { return UI_ChoseDrug(slowLife); }};

}  // namespace

NodeRef UI_ChoseDrug(int kind) { return page.open(static_cast<PotionKind>(std::clamp<int>(kind, slowLife, instantMana))); }
