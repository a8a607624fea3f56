/*
 * Shows what came out of chests and treasure hunts in one window. Two listeners receive the lists:
 * if the window is closed they open it, otherwise they add to it, so that results gather in one
 * place. The window merges equal items, then resizes and refills its grid.
 */
#include <algorithm>

#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/item_icon.h"
#include "state/amounts.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/resources.h"
#include "state/treasure_hunt.h"

namespace {

constexpr int perLine = 5;

class FoundCell : public Row<ChestItem> {
 public:
  FoundCell() : Row("宝箱1.5") {}
  void draw(const ChestItem& found) override {
    write("item", markup(20, itemColour(found.itemid), g_LimitStrLength(itemName(found.itemid), 6)), Align::centre);
    iconIn(widget("icon")).setItemData(found.itemid, found.itemnum);
    if (found.itemnum == 1) iconIn(widget("icon")).setNumber();
  }
};

class ItemUseResultShow : public Page {
 public:
  explicit ItemUseResultShow(std::vector<ChestItem> content, bool fromChest = true) : Page("宝箱1") {
    // The list that opened the window decides whether the bag is opened afterwards. Lists added
    // later don't change this, even if they come from the other source.
    onTap("to bag", Sound::close, [this, fromChest] {
      if (fromChest && !GetVisibleUI_BagAll()) PushUI(UI_BagAll());  // the player may want to open more chests there
      close();
    });
    add(std::move(content));
  }

  // Adds the content of another chest that was opened while this window was open.
  void add(std::vector<ChestItem> more) {
    // Each item is searched among those already taken over, so duplicates within one list are
    // merged too: 5 and then 3 of the same item become one cell with 8.
    for (const ChestItem& item : more) {
      const auto known = std::ranges::find(found, item.itemid, &ChestItem::itemid);
      if (known == found.end()) found.push_back(item);
      else known->itemnum = countOf(known->itemnum + item.itemnum);
    }
    // The list is made just as wide as its columns: 3 different items give 366, while 5 or more
    // give 610 and continue on further lines. The height stays as it was.
    const int columns = std::min<int>(perLine, static_cast<int>(found.size()));
    const Size size = list("found")->size();
    list("found")->setSize({122.f * static_cast<float>(columns), size.height});
    list("found").show<FoundCell>(found, {.perLine = columns});
  }

 private:
  std::vector<ChestItem> found;
};

Slot<ItemUseResultShow> dialog{[] {
  return dialog.open(std::vector<ChestItem>{{items::smallPotion, 5},
                                            {GRT_GOLD, 5000},
                                            {items::roughStone, 10},
                                            {items::refiningStone, 2},
                                            {items::phoenixNecklace},
                                            {items::skillPage, 2}});
}};

const Listening opened = chestOpened.listen([](const std::vector<ChestItem>& content) {
  if (dialog) dialog->add(content);
  else PushUI(dialog.open(content));
});

// A single treasure is shown by the treasure hunt's own page.
const Listening hunted = treasuresFound.listen([](const std::vector<ChestItem>& found) {
  // This also drops an empty list, and a single treasure isn't added to a window that is already
  // open.
  if (found.size() < 2) return;
  if (dialog) dialog->add(found);
  else PushUI(dialog.open(found, false));
});

}  // namespace
