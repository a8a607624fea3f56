/*
 * Shows the hero's items in tabs and gives an item at most one button: use, compose, sell or buy
 * back. Choosing a tab, or a change of the items, leads to fill(), which takes the sorted list
 * from entries() and draws it through showRows() as BagCell rows. The tab of sold items works
 * differently: it sends a request, and showSold() fills it when the answer comes. offerFor()
 * decides both the words on a button and what a tap does. Selling mode is shared by the whole file
 * and ends when the window closes.
 */
#include <algorithm>
#include <array>

#include "base/screen.h"
#include "screens/bag.h"
#include "screens/items.h"
#include "screens/kit/button_words.h"
#include "screens/kit/choice_menu.h"
#include "screens/kit/item_actions.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/occupant.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/waiting.h"
#include "screens/kit/word_art.h"
#include "screens/shop.h"
#include "state/function_gate.h"
#include "state/refine.h"
#include "state/shop.h"
#include "state/synthesis.h"
#include "world/roles.h"

namespace {

struct Tab {
  BagTab tab;
  std::string_view name;
  Tag button, label;
  bool sells;  // its items can be sold
};
// The order must follow BagTab, because other code finds a tab as tabs[tab - 1]. For example,
// `goods` is 2 and stands at index 1.
constexpr Tab tabs[] = {
    {allItems, "全部", "all", "all name", true},
    {goods, "道具", "goods", "goods name", true},
    {gear, "装备", "gear", "gear name", true},
    {fragments, "装备碎片", "fragments", "fragments name", false},
    {treasures, "宝物", "treasures", "treasures name", true},
    {buyBack, "回购", "sold", "sold name", false},
};

struct TreasureKind {
  std::string_view name;
  EquipPos position;
};
// The position in this array is also the position in the menu of treasures.
constexpr TreasureKind treasureKinds[] = {
    {"特戒", EQUIP_POS_SPERING}, {"神器", EQUIP_POS_GOD},   {"面甲", EQUIP_POS_FACE},
    {"护盾", EQUIP_POS_SHIELD},  {"勋章", EQUIP_POS_MEDAL}, {"玉佩", EQUIP_POS_JADE},
};

struct Entry {
  ItemRecord item;
  bool missing = false;  // a treasure that the player doesn't have yet
  int soldIndex = -1;    // the number of an item that the player has sold; -1: not sold
  std::int64_t price = 0;
};

// `hintShown` is not reset when the bag closes, so the hint about the expand button doesn't come
// back with the next bag.
bool selling = false, hintShown = false;
// Selling mode pauses on tabs whose items can't be sold.
bool sellsOn(BagTab tab) { return selling && tabs[tab - 1].sells; }

// Returns 0 for anything that isn't a fragment, so callers test for more than 0.
int neededToCompose(const ItemRecord& item) {
  const bool isFragment = PackageInfo.getItemType(item.dwBaseID) == Package::fragment;
  return isFragment ? PackageInfo.getComposeNeedCount(item.dwBaseID) : 0;
}

// What the player can do with an item, on its button.
struct Offer {
  std::string_view words;               // none: there is no button
  void (*act)(const Entry&) = nullptr;  // null: the button is grey
  std::string_view piece = "button";
};
// The first case that fits wins, so the order matters. In selling mode, for example, an item that
// can't be sold gets no button at all instead of the one for using it.
Offer offerFor(const Entry& entry, BagTab tab) {
  constexpr std::string_view trade = "button.trade";
  const ItemRecord& item = entry.item;
  if (entry.missing) return {};
  if (entry.soldIndex >= 0) return {"回  购", [](const Entry& sold) { Send_Msg_4_25(sold.soldIndex); }};
  if (item.onStall) return {};
  if (sellsOn(tab)) {
    if (!canBeSold(item.dwBaseID)) return {};
    return {"出售", [](const Entry& own) { sellItem(own.item.i64ItemID); }, trade};
  }
  if (const int needed = neededToCompose(item); needed > 0) {
    // Words without an action give a grey button, so the player sees why nothing can be composed
    // yet.
    if (item.dwCount < needed) return {"未集齐", nullptr, trade};
    return {"合成", [](const Entry& own) { composeItem(own.item.dwBaseID); }, trade};
  }
  // Equipment has no button outside selling mode. A tap on its cell opens its window instead.
  if (placeOf(item.dwBaseID)) return {};
  const std::string_view caption = useCaption(item.dwBaseID), piece = caption == "合成" ? trade : "button";
  // `act` is a plain function pointer, so its lambda can't capture the tab. That is why each tab
  // has its own lambda. An item without a caption has no button here, but in the goods tab it gets
  // "使用".
  if (tab == allItems) return {caption, [](const Entry& own) { useItem(own.item.i64ItemID, UsedOn::allItems); }, piece};
  return {caption.empty() && tab == goods ? "使用" : caption,
          [](const Entry& own) { useItem(own.item.i64ItemID, UsedOn::goods); }, piece};
}

std::string describe(const Entry& entry) {
  constexpr Ink white{20, COLOR_RICH::White};
  const ItemRecord& item = entry.item;
  // With 3 of 10 fragments this reads 3/10, and the 3 is red until there are enough.
  if (const int needed = neededToCompose(item); needed > 0)
    return white("数量:") + markup(20, item.dwCount >= needed ? COLOR_RICH::White : COLOR_RICH::Red, item.dwCount) +
           white("/" + std::to_string(needed));
  const auto place = placeOf(item.dwBaseID);
  if (!place) return mydb_item_base_tbl[item.dwBaseID]["物品下方显示文字|Textbelowtheitem"];
  // The refinement is looked up by the position and not by the item, so it is shown only for an
  // item worn there.
  const int refined = item.btLocation == LocationType::EQUIP ? RefineInfo->getRefineInfo(place->position) : 0;
  // A treasure that the player doesn't have has no id of its own, so its power is worked out from
  // the record.
  const std::int64_t power =
      item.i64ItemID ? FightScoreInfo.getFightScoreByItem64ID(item.i64ItemID) : EquipInfo.getEquipAttack(item);
  return white("类型:" + std::string(positionName(item.dwBaseID))) +
         (isWorn(item) ? markup(20, COLOR_RICH::Green, " 已穿戴") : "") +
         (refined > 0 ? markup(20, COLOR_RICH::Green, " +" + std::to_string(refined)) : "") +
         markup(20, entry.missing ? COLOR_RICH::White : COLOR_RICH::Orange, "  战斗力 " + std::to_string(power));
}

// One item, in a wide cell with a button, or in a compact one with only an icon and a name.
class BagCell : public Row<Entry> {
 public:
  BagCell(BagTab shown, bool wide) : Row(wide ? "通用背包元素1" : "背包三级3"), tab(shown), wide(wide) {
    root().onTap([this] {  // a tap anywhere on the cell opens the item's window
      if (entry().soldIndex < 0) iconIn(widget("icon")).tap();
    });
    root().setPressZoom(0);
    if (wide)
      onTap("act", [this] {
        // The offer is worked out anew at the tap, by the same rules that drew the button.
        if (const Offer offer = offerFor(entry(), tab); offer.act) offer.act(entry());
      });
  }

  void draw(const Entry& entry) override {
    const ItemRecord& item = entry.item;
    // Fragments and missing treasures have no id of their own, so their base id stands for them.
    occupant.is(item.i64ItemID ? item.i64ItemID : item.dwBaseID, root());
    const TableRow row = mydb_item_base_tbl[item.dwBaseID];
    const std::optional<WearPlace> place = placeOf(item.dwBaseID);
    const bool isWorn = place.has_value(), isSold = entry.soldIndex >= 0;
    const bool hasLevel = !isSold && (isWorn || itemType(item.dwBaseID) == ITEM_TYPE_FRAGMENT);
    write("name", markup(22, entry.missing ? COLOR_RICH::White : itemColour(item), g_LimitStrLength(itemName(item), 9)) +
                      (wide && hasLevel ? markup(18, COLOR_RICH::White, "  " + row["等级需求|dwNeedLevel"] + "级") : ""));
    CItemIcon& icon = iconIn(widget("icon"));
    icon.setItemDataByCItem(item);
    icon.setTouchable(!isSold);
    if (isWorn && item.i64ItemID && !isSold && (wide || place->location != LocationType::FOUR_EQUIP))
      icon.setFightValueUpOrDownIcon();
    // The effect is also switched off explicitly, so that a cell drawn again for an item the
    // player owns doesn't keep it.
    if (entry.missing) FUN_Shader_HD(root());
    else FUN_Shader_Close(root());
    // The widgets below are filled only in the wide cell, which has the button.
    if (!wide) return;

    write("description", describe(entry));
    const Offer offer = offerFor(entry, tab);
    showIf(!offer.words.empty(), "act");
    widget<Image>("act")->wear(offer.piece);
    grey("act", !offer.act);
    write("act text", offer.words);
    // Price and description take turns, and exactly one of them is visible. In selling mode,
    // equipment that can't be sold keeps its description.
    const bool priced = isSold || (sellsOn(tab) && (offer.act || !isWorn));
    showIf(priced, "price");
    showIf(!priced, "description");
    write("price number", std::to_string(isSold ? entry.price : row["卖出价格|nSellPrice"].integer()));
  }

 private:
  const BagTab tab;
  const bool wide;
  Occupant occupant;
};

class BagAll : public Page {
 public:
  explicit BagAll(int first) : Page("背包") {
    list("items")->showBar(false);
    hideHud();
    writeDrawn(*this, "title", "背包", {"beibao/bagtitle"});
    onTap("close", Sound::close, [this] { close(); });
    for (const Tab& tab : tabs)
      onTap(tab.button, [this, &tab] {
        // The treasures button opens its menu even when that tab is already shown, so that another
        // kind can be chosen. The other buttons ignore a tap on the current tab, unless an answer
        // is still awaited. Then the tap sends the request again.
        if (tab.tab == treasures) chooseTreasures();
        else if (tab.tab != current || waiting) choose(tab.tab);
      });
    onTap("sell", [this] {
      selling = !selling;
      update();
    });
    onTap("expand", [this] {
      FUN_Shader_Close(widget("expand"));
      PushUI(UI_BagCell_Buy());
    });
    onTap("warehouse", [this] {
      PushUI(UI_WareHouse());
      close();
    });
    onTap("recommend", [] { PushUI(UI_BagItem_RecommendAll()); });
    onTap("recharge", [] { PushUI(UI_payMain()); });
    onTap("gain gold", [] { PushUI(UI_BagItem_GainAll(GRT_GOLD)); });
    listen(functionsChanged, [this] { writeFrame(); });
    listen(itemsChanged, [this] { update(); });
    listen(heroChanged, [this] { writeMoney(); });
    listen(soldItemsTold, [this](const std::vector<SoldItem>& sold) { showSold(sold); });
    // Comes after the listeners, so that the answer to a request sent from here finds its
    // listener. A number outside the tabs goes to the nearest one: 0 becomes 1, and 9 becomes 6.
    choose(static_cast<BagTab>(std::clamp(first, 1, 6)));
  }

  void update() override {
    writeFrame();
    // Sold items are not in the bag, so this tab keeps the rows that showSold() gave it.
    if (current != buyBack) fill(true);
  }

 private:
  void choose(BagTab tab) {
    current = tab;
    // Selling mode must end before writeFrame() draws the buttons.
    if (tab == buyBack) selling = false;
    else marked = tab == treasures ? treasure : nullptr;
    writeFrame();
    // Ends the wait of the tab that was shown before, whose answer is no longer needed.
    waiting.end();
    if (tab == buyBack) {
      // The rows of the previous tab go at once. The "nothing" note stays hidden until the answer
      // tells whether the list is empty.
      list("items").clear();
      hide({"nothing"});
      waiting.ask([] { Send_Msg_4_27(); });
    } else {
      fill(false);
    }
  }

  void chooseTreasures() {
    std::vector<std::string_view> names;
    for (const TreasureKind& kind : treasureKinds) names.push_back(kind.name);
    const NodeRef menu = showChoices(
        widget(tabs[treasures - 1].button), names,
        [this](int choice) {
          // Must be set before choose(), which reads it for the mark, the tab's name and the
          // items.
          treasure = &treasureKinds[choice];
          choose(treasures);
        },
        marked ? static_cast<int>(marked - treasureKinds) : -1, true);
    menu->setPassing(true);
  }

  void writeFrame() {
    for (const Tab& tab : tabs) {
      const bool chosen = tab.tab == current;
      picture(tab.button, std::string("res/UIEditor/Ostrel/beibao/yeqian") + (chosen ? "1.png" : "2.png"));
      const std::string name = chosen && tab.tab == treasures ? "宝物：" + std::string(treasure->name) : std::string(tab.name);
      write(tab.label, markup(22, chosen ? COLOR_RICH::Yellow : COLOR_RICH::White, name));
    }
    showIf(canComposeFragments(), "fragments dot");
    showIf(tabs[current - 1].sells, "sell");
    widget<Image>("sell")->wear(selling ? "button.quiet" : "button");
    writeOnButton(*this, "sell", "sell text", selling ? "取消" : "出售");
    showIf(current == buyBack, "sold note");
    showIf(FunctionOpen.GetbOpenByFunctionId(features::warehouse), "warehouse");

    const int used = PackageInfo.getBagUsedGridNum(), open = PackageInfo.getOpenGridNum(PackageType::Bag);
    write("room", markup(20, used >= open ? COLOR_RICH::Red : COLOR_RICH::Orange,
                         "容量" + std::to_string(used) + "/" + std::to_string(open)));
    const bool canGrow = open < PackageInfo.getTotalGridNum(PackageType::Bag);
    showIf(!selling && canGrow, "expand");
    // The exchange comes last, so the hint is used up only when it is really shown. With 55 of 60
    // slots used, 5 are left and it appears. With 54 used it doesn't.
    if (canGrow && !selling && open - used < 6 && !std::exchange(hintShown, true)) pointAtExpandButton();
    writeMoney();
  }

  void pointAtExpandButton() {
    FUN_Shader_Shine(widget("expand"));
    showTip(widget("expand"), markup(24, COLOR_RICH::White, "点击此处，扩充背包"))->setPassing(true);
  }

  void writeMoney() {
    const auto hero = PlayerPool.getHero();
    write("ingots", std::to_string(hero->dwZhuGold));
    write("gold", returnNumerStr(static_cast<double>(hero->dwGold)));
  }

  // Gathers the items of the current tab, leaves out what can't be sold there, sorts the rest and
  // adds the missing treasures at the end.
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
    // Fragments are kept as counts for each base id, so a record is made here for every kind with
    // a count above 0.
    if (current == fragments)
      for (const auto& [baseId, count] : EquipInfo.getFragData())
        if (count > 0) items.push_back({.dwBaseID = baseId, .dwCount = count});
    // The tab of all items still lists what can't be sold, only without a button.
    if (sellsOn(current) && current != allItems)
      std::erase_if(items, [](const ItemRecord& item) { return !canBeSold(item.dwBaseID); });

    // What sorts each tab. Worn equipment comes first.
    using Rank = std::array<std::int64_t, 3>;
    // Ranks are compared from left to right, and the smaller one comes first. False sorts before
    // true, which puts worn items ahead of those in the bag. The power is negated so that the
    // stronger treasure leads: -900 comes before -700.
    const auto rank = [this](const ItemRecord& item) -> Rank {
      const int id = item.dwBaseID;
      const bool inBag = !isWorn(item);
      switch (current) {
        case allItems: return {typeOrder(id), !placeOf(id) || inBag, id};
        case goods: return {itemType(id), 0, id};
        case treasures: return {inBag, -FightScoreInfo.getFightScoreByItem64ID(item.i64ItemID), id};
        default: return {inBag, 0, id};
      }
    };
    // The pointers lead into `items`, which must not change from here on. Only the ranks are
    // compared, and items of equal rank keep the order in which they were gathered.
    std::vector<std::pair<Rank, const ItemRecord*>> sorted;
    for (const ItemRecord& item : items) sorted.emplace_back(rank(item), &item);
    std::ranges::stable_sort(sorted, {}, &std::pair<Rank, const ItemRecord*>::first);

    std::vector<Entry> result;
    for (const auto& [place, item] : sorted) result.push_back({*item});
    // A treasure counts as missing when no gathered item has its base id. Selling mode leaves
    // these out, since there is nothing to sell.
    if (current == treasures && !selling)
      for (const int baseId : PackageInfo.getItemsFromDBEquip(treasure->position))
        if (std::none_of(items.begin(), items.end(), [&](const ItemRecord& item) { return item.dwBaseID == baseId; }))
          result.push_back({.item = {.dwBaseID = baseId}, .missing = true});
    return result;
  }

  // Many items are shown in compact cells. Their buttons are then in the item's window.
  void fill(bool keepPlace) {
    std::vector<Entry> shown = entries();
    // Nine items still get wide cells, and ten get compact ones. Selling mode needs the buttons,
    // so it stays wide.
    const bool compact = !selling && shown.size() >= 10 && current != treasures && current != fragments;
    showIf(shown.empty(), "nothing");
    // The place in the list is kept only if the layout is the same, because compact rows hold
    // three cells and wide ones two.
    showRows(std::move(shown), compact, keepPlace && compact == wasCompact);
    wasCompact = compact;
  }

  void showRows(std::vector<Entry> shown, bool compact, bool keepPlace) {
    const ListOptions options{.gap = 8, .perLine = compact ? 3 : 2};
    if (keepPlace) list("items").renew<BagCell>(std::move(shown), options, current, !compact);
    else list("items").show<BagCell>(std::move(shown), options, current, !compact);
  }

  void showSold(const std::vector<SoldItem>& sold) {
    // The answer can come after the player has moved to another tab, whose rows must not be
    // replaced.
    if (current != buyBack) return;
    waiting.end();
    std::vector<Entry> shown;
    // Runs from the last entry to the first, and each entry keeps its original index for the
    // request to buy it back. Three entries give 2, 1 and 0, and an empty list gives none.
    for (int i = static_cast<int>(sold.size()); i-- > 0;) {
      shown.push_back({.item = sold[i].m_Item, .soldIndex = i, .price = sold[i].salePrice});
      // The number sold replaces the count in the item's record.
      shown.back().item.dwCount = sold[i].nNum;
    }
    showIf(shown.empty(), "nothing");
    showRows(std::move(shown), false, true);  // keeps the scroll position for the next purchase
  }

  void closed() override { selling = false; }

  BagTab current = allItems;
  bool wasCompact = false;
  Waiting waiting{*this, "items"};
  // Static, so a bag that is opened again still has the kind that was chosen last.
  static inline const TreasureKind* treasure = treasureKinds;
  static inline const TreasureKind* marked = nullptr;  // in the menu of treasures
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
    // A need of 0 must be ruled out first, because every count would satisfy the second test.
    return needed > 0 && fragment.second >= needed;
  });
}
