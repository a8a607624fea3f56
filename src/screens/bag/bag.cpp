#include <algorithm>

#include "base/function_gate.h"
#include "base/screen.h"
#include "base/roles.h"
#include "screens/bag.h"
#include "screens/bag/item_actions.h"
#include "screens/items.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/choice_menu.h"
#include "screens/kit/tip_box.h"
#include "screens/shop.h"
#include "state/refine.h"
#include "state/shop.h"
#include "state/synthesis.h"

namespace {

constexpr int rows = 7093, sellButton = 30908, expandButton = 17006, warehouseButton = 21970, recommendButton = 4, note = 62156;
constexpr int gold = 701001, warehouse = 74;

struct Tab {
  BagTab tab;
  std::string_view name;
  int button, label;
  bool sells;  // its items can be sold
};
constexpr Tab tabs[] = {
    {allItems, "全部", 17146, 4348, true},      {goods, "道具", 5268, 24664, true},
    {gear, "装备", 25031, 17026, true},    {fragments, "装备碎片", 49951, 37084, false},
    {treasures, "宝物", 1687, 28788, true},     {buyBack, "回购", 34996, 46392, false},
};

struct TreasureKind {
  std::string_view name;
  EquipPos position;
};
constexpr TreasureKind treasureKinds[] = {
    {"特戒", EQUIP_POS_SPERING}, {"神器", EQUIP_POS_GOD},   {"面甲", EQUIP_POS_FACE},
    {"护盾", EQUIP_POS_SHIELD},  {"勋章", EQUIP_POS_MEDAL}, {"玉佩", EQUIP_POS_JADE},
};

struct Entry {
  ItemRecord item;
  bool missing = false;  // a treasure that the player doesn't have yet
  int soldIndex = -1;    // of something that he has sold
  std::int64_t price = 0;
};

constexpr std::string_view incomplete = "未集齐";  // on the button of fragments

bool selling = false, hintShown = false;

// One item: wide, with a button, or compact with icon and name alone.
class BagCell : public Row<Entry> {
 public:
  explicit BagCell(bool wide) : Row(wide ? "通用背包元素1" : "背包三级3"), wide(wide) {
    root().onTap([this] {  // all of it tells about the item
      if (entry().soldIndex < 0) iconIn(widget(49830)).tap();
    });
    root().setPressZoom(0);
    if (wide) onTap(34498, [this] { act(); });
  }

  void draw(const Entry& entry) override {
    const ItemRecord& item = entry.item;
    const Cell level = mydb_item_base_tbl[item.dwBaseID]["等级需求|dwNeedLevel"];
    write(28360, markup(22, entry.missing ? COLOR_RICH::White : itemColour(item), g_LimitStrLength(itemName(item), wide ? 9 : 6)) +
                     (wide && placeOf(item.dwBaseID) ? markup(18, COLOR_RICH::White, "  " + level + "级") : ""));
    CItemIcon& icon = iconIn(widget(49830));
    icon.setItemDataByCItem(item);
    icon.setTouchable(entry.soldIndex < 0);
    if (placeOf(item.dwBaseID) && item.i64ItemID) icon.setFightValueUpOrDownIcon();
    if (entry.missing) FUN_Shader_HD(icon);
    else FUN_Shader_Close(icon);
    if (!wide) return;

    write(957, description(item));
    const bool forSale = selling && canBeSold(item.dwBaseID) && !item.onStall;
    const std::string_view caption = entry.soldIndex >= 0 ? "回  购" : selling ? (forSale ? "出售" : "") : use(item);
    show({34498}, !entry.missing && !caption.empty());
    grey(34498, caption == incomplete);
    write(8972, caption);
    show({22173}, forSale || entry.soldIndex >= 0);
    write(48725, numberText(entry.soldIndex >= 0
                                ? static_cast<double>(entry.price)
                                : mydb_item_base_tbl[item.dwBaseID]["卖出价格|nSellPrice"] * item.dwCount));
  }

 private:
  static std::string_view use(const ItemRecord& item) {
    const int needed = PackageInfo.getItemType(item.dwBaseID) == Package::fragment
                           ? PackageInfo.getComposeNeedCount(item.dwBaseID)
                           : 0;
    if (needed > 0) return item.dwCount >= needed ? "合成" : incomplete;
    return placeOf(item.dwBaseID) ? "" : useCaption(item.dwBaseID);
  }

  static std::string description(const ItemRecord& item) {
    const TableRow row = mydb_item_base_tbl[item.dwBaseID];
    if (PackageInfo.getItemType(item.dwBaseID) == Package::fragment)
    {
      const int needed = PackageInfo.getComposeNeedCount(item.dwBaseID);
      return "数量:" + markup(20, item.dwCount >= needed ? COLOR_RICH::White : COLOR_RICH::Red, item.dwCount) +
             markup(20, COLOR_RICH::White, "/" + std::to_string(needed));
    }
    if (!placeOf(item.dwBaseID)) return row["物品下方显示文字|Textbelowtheitem"];
    const int refined = item.btLocation == LocationType::EQUIP ? RefineInfo->getRefineInfo(placeOf(item.dwBaseID)->position) : 0;
    return "类型:" + std::string(positionName(item.dwBaseID)) +
           (refined > 0 ? markup(20, COLOR_RICH::Green, " +" + std::to_string(refined)) : "") +
           markup(20, COLOR_RICH::Orange,
                  "  战斗力 " + std::to_string(item.i64ItemID ? FightScoreInfo.getFightScoreByItem64ID(item.i64ItemID)
                                                              : EquipInfo.getEquipAttack(item)));
  }

  void act() {
    if (entry().soldIndex >= 0) Send_Msg_4_25(entry().soldIndex);
    else if (selling) sellItem(entry().item.i64ItemID);
    else if (entry().item.i64ItemID) useItem(entry().item.i64ItemID);
    else composeItem(entry().item.dwBaseID);
  }

  const bool wide;
};

class BagAll : public Page {
 public:
  explicit BagAll(int first) : Page("背包") {
    hideHud();
    onTap(14503, Sound::close, [this] { close(); });
    for (const Tab& tab : tabs)
      onTap(tab.button, [this, &tab] {
        if (tab.tab == treasures) chooseTreasures();
        else if (tab.tab != current) choose(tab.tab);
      });
    onTap(sellButton, [this] {
      selling = !selling;
      update();
    });
    onTap(expandButton, [this] {
      FUN_Shader_Close(widget(expandButton));
      PushUI(UI_BagCell_Buy());
    });
    onTap(warehouseButton, [this] {
      PushUI(UI_WareHouse());
      close();
    });
    onTap(recommendButton, [] { PushUI(UI_BagItem_RecommendAll()); });
    onTap(8883, [] { PushUI(UI_payMain()); });
    onTap(24780, [] { PushUI(UI_BagItem_GainAll(gold)); });
    showIf(FunctionOpen.GetbOpenByFunctionId(warehouse), warehouseButton);

    listen(itemsChanged, [this] { update(); });
    listen(heroChanged, [this] { writeMoney(); });
    listen(soldItemsTold, [this](const std::vector<SoldItem>& sold) { showSold(sold); });
    choose(static_cast<BagTab>(std::clamp(first, 1, 6)));
  }

  void update() override {
    writeFrame();
    if (current != buyBack) fill(true);
  }

 private:
  void choose(BagTab tab) {
    current = tab;
    if (!tabs[tab - 1].sells) selling = false;
    writeFrame();
    if (tab == buyBack) {
      list(rows).clear();
      Send_Msg_4_27();
    } else {
      fill(false);
    }
  }

  void chooseTreasures() {
    std::vector<std::string_view> names;
    for (const TreasureKind& kind : treasureKinds) names.push_back(kind.name);
    showChoices(widget(tabs[treasures - 1].button), names, [this](int choice) {
      treasure = &treasureKinds[choice];
      choose(treasures);
    });
  }

  void writeFrame() {
    for (const Tab& tab : tabs) {
      const bool chosen = tab.tab == current;
      widget<Image>(tab.button)->wear(chosen ? "tab.on" : "tab.off");
      const std::string name = chosen && tab.tab == treasures
                                   ? "宝物：" + std::string(treasure->name)
                                   : std::string(tab.name);
      write(tab.label, markup(22, chosen ? COLOR_RICH::Yellow : COLOR_RICH::White, name));
    }
    showIf(canComposeFragments(), 11186);
    showIf(tabs[current - 1].sells, sellButton);
    widget<Image>(sellButton)->wear(selling ? "button.quiet" : "button");
    write(18917, selling ? "取消" : "出售");
    showIf(current == buyBack, note);

    const int used = PackageInfo.getBagUsedGridNum(), open = PackageInfo.getOpenGridNum(PackageType::Bag);
    write(1264, markup(20, used >= open ? COLOR_RICH::Red : COLOR_RICH::Orange,
                       "容量" + std::to_string(used) + "/" + std::to_string(open)));
    const bool canGrow = open < PackageInfo.getTotalGridNum(PackageType::Bag);
    showIf(!selling && canGrow, expandButton);
    if (canGrow && !selling && open - used < 6 && !std::exchange(hintShown, true)) pointAtExpandButton();
    writeMoney();
  }

  void pointAtExpandButton() {
    FUN_Shader_Shine(widget(expandButton));
    showTip(widget(expandButton), markup(24, COLOR_RICH::White, "点击此处，扩充背包"))->setPassing(true);
  }

  void writeMoney() {
    const auto hero = PlayerPool.getHero();
    write(46541, std::to_string(hero->dwZhuGold));
    write(65076, returnNumerStr(static_cast<double>(hero->dwGold)));
  }

  std::vector<Entry> entries() const {
    Items items;
    const auto add = [&](Items more) { items.insert(items.end(), more.begin(), more.end()); };
    if (current == allItems || current == gear) {
      add(PackageInfo.getBagNormalEquipList());
      add(PackageInfo.getBagMountEquipList());
      add(PackageInfo.getBagFightSoulEquipList());
    }
    if (current == allItems || current == goods) add(PackageInfo.getBagGoodsList());
    if (current == allItems) add(PackageInfo.getBagTreasureList());
    if (current == treasures)
      add(selling ? PackageInfo.getBagTreasureList(treasure->position) : PackageInfo.getTreasureList(treasure->position));
    if (current == fragments)
      for (const auto& [baseId, count] : EquipInfo.getFragData())
        if (count > 0) items.push_back({.dwBaseID = baseId, .dwCount = count});
    if (selling && current != allItems)
      std::erase_if(items, [](const ItemRecord& item) { return !canBeSold(item.dwBaseID); });

    const auto order = [this](const ItemRecord& item) {
      const int worn = item.btLocation == LocationType::EQUIP ? 0 : 1;
      const bool wearable = placeOf(item.dwBaseID).has_value();
      switch (current) {
        case allItems: return std::tuple<std::int64_t, std::int64_t, int>(typeOrder(item.dwBaseID), wearable ? worn : 1, item.dwBaseID);
        case goods: return std::tuple<std::int64_t, std::int64_t, int>(itemType(item.dwBaseID), 0, item.dwBaseID);
        case treasures: return std::tuple<std::int64_t, std::int64_t, int>(worn, -FightScoreInfo.getFightScoreByItem64ID(item.i64ItemID), item.dwBaseID);
        default: return std::tuple<std::int64_t, std::int64_t, int>(worn, 0, item.dwBaseID);
      }
    };
    std::vector<std::pair<std::tuple<std::int64_t, std::int64_t, int>, const ItemRecord*>> sorted;
    for (const ItemRecord& item : items) sorted.emplace_back(order(item), &item);
    std::stable_sort(sorted.begin(), sorted.end(), [](const auto& a, const auto& b) { return a.first < b.first; });

    std::vector<Entry> result;
    for (const auto& [place, item] : sorted) result.push_back({*item});
    if (current == treasures && !selling)
      for (const int baseId : PackageInfo.getItemsFromDBEquip(treasure->position))
        if (std::none_of(items.begin(), items.end(), [&](const ItemRecord& item) { return item.dwBaseID == baseId; }))
          result.push_back({.item = {.dwBaseID = baseId}, .missing = true});
    return result;
  }

  // Many items are shown smaller; their buttons are in the item window then.
  void fill(bool keepPlace) {
    std::vector<Entry> shown = entries();
    const bool compact = !selling && shown.size() >= 10 && current != treasures && current != fragments;
    showIf(shown.empty(), 2);
    showRows(std::move(shown), compact, keepPlace && compact == wasCompact);
    wasCompact = compact;
  }

  void showRows(std::vector<Entry> shown, bool compact, bool keepPlace) {
    const ListOptions options{.gap = 8, .perLine = compact ? 3 : 2};
    if (keepPlace) list(rows).renew<BagCell>(std::move(shown), options, !compact);
    else list(rows).show<BagCell>(std::move(shown), options, !compact);
  }

  void showSold(const std::vector<SoldItem>& sold) {
    if (current != buyBack) return;
    std::vector<Entry> shown;
    for (int i = static_cast<int>(sold.size()); i-- > 0;) {
      shown.push_back({.item = sold[i].m_Item, .soldIndex = i, .price = sold[i].salePrice});
      shown.back().item.dwCount = sold[i].nNum;
    }
    showIf(shown.empty(), 2);
    showRows(std::move(shown), false, false);
  }

  void closed() override { selling = false; }

  BagTab current = allItems;
  bool wasCompact = false;
  static inline const TreasureKind* treasure = treasureKinds;
};

Slot<BagAll> page{[] { return UI_BagAll(); }};

}  // namespace

NodeRef UI_BagAll(int tab) { return page.open(tab); }
void CloseUI_BagAll() { page.close(); }
bool GetVisibleUI_BagAll() { return page.visible(); }
bool g_GetBagSellStatus() { return selling; }
bool canComposeFragments() {
  return std::ranges::any_of(EquipInfo.getFragData(), [](const auto& fragment) {
    const int needed = PackageInfo.getComposeNeedCount(fragment.first);
    return needed > 0 && fragment.second >= needed;
  });
}
