// Offers items that have just come into the bag and can be used at once.
#include <algorithm>
#include <map>
#include <set>

#include "base/screen.h"
#include "engine/sight.h"
#include "screens/bag.h"
#include "screens/hud.h"
#include "screens/kit/item_actions.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/occupant.h"
#include "state/at_hand.h"
#include "state/gains.h"
#include "state/items.h"
#include "state/per_sign_in.h"
#include "world/map.h"

namespace {

PerSignIn<bool> silenced;

struct News {
  bool told = false;           // the first list after the login was received; its items aren't new
  bool played = false;         // the hero was in the world; what arrives during a reconnection is then ignored
  std::set<std::int64_t> old;  // stacks that aren't new to the player
  std::map<std::int64_t, int> counts;
};
PerSignIn<News> news;

bool canBeUsedAtOnce(const ItemRecord& item) {
  const TableRow row = mydb_item_base_tbl[item.dwBaseID];
  const int type = itemType(item.dwBaseID);
  return isAtHand(item) && row["是否弹出对应面板|Whetherthepopuppanel"] == 1 &&
         (type == ITEM_TYPE_TREASURE || type == ITEM_TYPE_OPTION_BOX || row["是否可一键使用"] == 1);
}

// Items that need a choice by the player, or ingots, when they are used.
bool asksThePlayer(const ItemRecord& item) {
  constexpr int costIngots[] = {701012, 701016, 702205, 702206, 702207, 702208, 702209, 702210, 702218};
  const int type = itemType(item.dwBaseID);
  return type == ITEM_TYPE_CALLBOSS || type == ITEM_TYPE_OPTION_BOX || std::ranges::count(costIngots, item.dwBaseID) != 0;
}

// Leaves out chests, which are opened one by one, and items that ask the player something.
Items withoutChests(Items items) {
  std::erase_if(items,
                [](const ItemRecord& item) { return itemType(item.dwBaseID) == ITEM_TYPE_TREASURE || asksThePlayer(item); });
  return items;
}

Items getBagUseTipsItemList() {
  Items found = PackageInfo.getBagGoodsList();
  std::erase_if(found, [](const ItemRecord& item) { return news->old.contains(item.i64ItemID) || !canBeUsedAtOnce(item); });
  return found;
}

void forget() {
  for (const ItemRecord& item : PackageInfo.getBagGoodsList()) news->old.insert(item.i64ItemID);
  g_UpdateShortcutNum(Shortcut::newItems, 0);
}

class NewItemRow : public Row<ItemRecord> {
 public:
  NewItemRow() : Row("使用提示1") {
    onTap("use", [this] { useItem(entry().i64ItemID); });
  }
  void draw(const ItemRecord& item) override {
    occupant.is(item.i64ItemID, root());
    iconIn(widget("icon")).setItemDataByCItem(item);
    write("item", markup(22, itemColour(item), itemName(item)));
    write("description", mydb_item_base_tbl[item.dwBaseID]["物品下方显示文字|Textbelowtheitem"]);
  }

 private:
  Occupant occupant;
};

class ItemUseTips : public Page {
 public:
  ItemUseTips() : Page("使用提示") {
    onTap("close", [this] { close(); });
    onTap("silence", [this] {
      *silenced = !*silenced;
      restsAfterTap(*widget("silence"));
      update();
    });
    onTap("use all", [this] {
      useAll(withoutChests(getBagUseTipsItemList()));
      close();
    });
    listen(itemsChanged, [this] { update(); });
    update();
  }

  void update() override {
    showIf(*silenced, "ticked");
    showIf(!*silenced, "unticked");
    const Items shown = getBagUseTipsItemList();
    if (shown.empty()) return close();
    list("items").renew<NewItemRow>(shown, {.gap = 8});
    grey("use all", withoutChests(shown).empty());
  }

 private:
  void closed() override { forget(); }
};

Slot<ItemUseTips> page{[] {
  news->old.clear();
  return UI_ItemUseTips();
}};

// A stack that has grown counts as new, too.
const Listening changed = itemsChanged.listen([] {
  const bool inWorld = Map_GetNowMapData().MapID != 0, first = !inWorld || !news->told;
  if (!inWorld && news->played) return;
  news->played = inWorld;
  std::map<std::int64_t, int> counts;
  for (const ItemRecord& item : PackageInfo.getBagGoodsList()) counts[item.i64ItemID] = item.dwCount;
  news->told = *bagTold;  // the bag of a new hero may be empty
  for (const auto& [id, count] : counts) {
    const auto before = news->counts.find(id);
    if (first) news->old.insert(id);
    else if (before != news->counts.end() && count > before->second) news->old.erase(id);
  }
  news->counts = std::move(counts);
  if (!first && !page && !*silenced) g_UpdateShortcutNum(Shortcut::newItems, static_cast<int>(getBagUseTipsItemList().size()));
});

}  // namespace

Items getRecommendItem() {
  Items found = PackageInfo.getBagGoodsList();
  std::erase_if(
      found, [](const ItemRecord& item) { return !canBeUsedAtOnce(item) || asksThePlayer(item) || !whyUseless(item).empty(); });
  return found;
}

void useAll(const Items& items) {
  std::map<int, int> used;  // so far, by item
  for (const ItemRecord& item : items) {
    int& before = used[item.dwBaseID];
    const std::optional<int> limit = limitOf(item.dwBaseID);
    const int count = limit ? std::min(item.dwCount, *limit - before) : item.dwCount;
    if (count > 0) before += useSome(item, count, before);
  }
}

NodeRef UI_ItemUseTips() { return getBagUseTipsItemList().empty() ? NodeRef() : page.open(); }
bool get_bReminder() { return *silenced; }
