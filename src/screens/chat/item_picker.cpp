// Lets the player choose one of the hero's items, to show it in the chat.
#include <algorithm>

#include "base/screen.h"
#include "engine/change.h"
#include "engine/pages.h"
#include "screens/chat.h"
#include "screens/chat/pickers.h"
#include "screens/kit/item_icon.h"
#include "state/chat.h"

namespace {

struct Source {
  Tag tab, caption;
  const char* name;
  // Called anew at each update, so a page that stays open follows changes in the bag, the worn
  // gear or the warehouse.
  Items (*items)();
};
constexpr Source sources[] = {
    {"bag", "bag text", "背 包", [] { return inBagOrder(PackageInfo.getBagList()); }},
    {"worn", "worn text", "身 上",
     [] {
       Items worn = EquipInfo.getPlayerWearedEquip();
       // Sorts by wear position. An item without a place gets the position of a default WearPlace,
       // and items with equal positions keep their order.
       std::ranges::stable_sort(worn, {},
                                [](const ItemRecord& item) { return placeOf(item.dwBaseID).value_or(WearPlace()).position; });
       return worn;
     }},
    {"warehouse", "warehouse text", "仓 库", [] { return inBagOrder(PackageInfo.getWareHouseList()); }},
};

class Chat_ShowItem : public Page {
 public:
  Chat_ShowItem() : Page("聊天6") {
    onTap("mask", [this] { close(); });
    for (int page = 0; page < pageCount; ++page) {
      const Held<Node> slots = LoadUI("聊天7");
      slots->isRow = true;
      widget<Pages>("items")->append(slots);
    }
    widget<Pages>("items")->onTurn([this](int page) { light(page); });
    for (const Source& source : sources) {
      write(source.caption, source.name);
      onTap(source.tab, [this, &source] { choose(source); });
    }
    // Must come after the pages are appended, since it fills their slots, and before the listener
    // can run update(), which dereferences chosen.
    choose(sources[0]);
    listen(itemsChanged, [this] { update(); });
  }

  void update() override {
    const Ref<Pages> pages = widget<Pages>("items");
    const Items items = chosen->items();
    std::vector<std::int64_t> now;
    for (const ItemRecord& item : items) now.push_back(item.i64ItemID);
    if (!changeTo(shown, now)) return;  // so that nothing moves under the player's finger
    for (int place = 0; place < pageCount * perPage; ++place) {
      // With 24 slots to a page, place 30 is slot 6 of page 1, both counted from 0.
      const NodeRef slot = pages->at(place / perPage)->find(nth("slot", place % perPage));
      // Comes before the check below, so that slots past the last item end up empty when the list
      // has become shorter.
      slot->child(itemIcon)->remove();
      if (place >= std::ssize(items)) continue;
      CItemIcon& icon = iconIn(slot);
      icon.setItemData(items[place].dwBaseID);
      // The record is copied because the local list is gone when the tap comes.
      icon.onTap([this, item = items[place]] {
        InitUI_ChatManager_INPUTBOX(setItemInfoChat(item));
        close();
      });
    }
  }

 private:
  static constexpr int pageCount = 9, perPage = 24, itemIcon = 777;

  void choose(const Source& source) {
    // A tap on the tab already chosen ends here, so the player stays on the page he has turned to.
    if (!changeTo(chosen, &source)) return;
    for (const Source& other : sources) widget<Image>(other.tab)->wear(&other == chosen ? "tab.on" : "tab.off");
    widget<Pages>("items")->turnTo(0, 0);
    light(0);
    update();
  }
  void light(int page) {
    for (int dot = 0; dot < pageCount; ++dot) widget<Image>(nth("page", dot))->wear(dot == page ? "bead.on" : "bead.off");
  }

  const Source* chosen = nullptr;
  // The IDs in the order last drawn, whichever tab they came from. It starts empty, like the
  // slots, so an empty bag needs no drawing at first.
  std::vector<std::int64_t> shown;
};
Slot<Chat_ShowItem> itemPicker;

}  // namespace

NodeRef UI_Chat_ShowItem() { return itemPicker.open(); }
