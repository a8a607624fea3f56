// Gives a piece of equipment an extreme attribute, or replaces the one that it has.
#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/forge.h"
#include "screens/items.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_grid.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/percent.h"
#include "state/at_hand.h"
#include "state/extreme_refine.h"
#include "state/items.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green}, orange{20, COLOR_RICH::Orange},
    red{20, COLOR_RICH::Red};

// The page has room for three costs, and update() hides the lines that aren't needed.
constexpr CostLine costLines[] = {{"cost0", "cost text0"}, {"cost1", "cost text1"}, {"cost2", "cost text2"}};

// What the player has chosen on the page.
struct Chosen {
  std::int64_t item = 0;
  int type = 0;  // the wanted attribute; 0: none
};

struct Option {
  int type;
  std::int64_t cap;
  bool chosen;
};
class OptionRow : public Row<Option> {
 public:
  explicit OptionRow(std::function<void(int type)> choose) : Row("极品精炼属性") {
    onTap("option", [this, choose = std::move(choose)] { choose(entry().type); });
  }
  void draw(const Option& option) override {
    picture("mark", option.chosen ? "res/UIEditor/Ostrel/zhuangbei/gouxuan2.png" : "res/UIEditor/Ostrel/zhuangbei/gouxuan1.png");
    write("words", std::string(AffixexToAttrTypeStr[option.type]) + ":" + green(FormatAttrVal(option.type, option.cap)));
  }
};

// Everything shown follows from the chosen item, the wanted attribute and the switch for directed
// refining. update() derives the price from them and keeps it in `needed`, which refine() checks
// before it sends the request.
class ExtremeRefine_Main : public Page {
 public:
  ExtremeRefine_Main() : Page("极品精炼") {
    onTap("close", [this] { close(); });
    onTap("refine", [this] { refine(); });
    onTap("directed", [this] {
      if (!chosen.item) return PushMsg("请先添加装备");
      directed = !directed;
      update();
    });
    listen(itemsChanged, [this] { update(); });
    update();
  }

  void update() override {
    const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(chosen.item);
    // If the item has left the bag, the wanted attribute is forgotten too.
    if (!item) chosen = {};
    drawPieces();

    CItemIcon& icon = iconIn(widget("chosen"));
    icon.setVisible(item.has_value());
    if (item) icon.setItemDataByCItem(*item);
    const auto [type, value] = item ? extremeAttribute(*item) : std::pair(0, std::int64_t{0});
    // Celebrates if the same item has got another extreme attribute and this one is at its
    // maximum. Selecting a different item changes the first part of the pair, so it isn't taken
    // for a result. A nonzero id here also means that `item` has a value, because `chosen` was
    // reset above otherwise.
    const std::pair now(chosen.item, item ? item->_suit : 0);
    if (now.first && now.first == shownRefine.first && now.second != shownRefine.second && isExtreme(*item))
      celebrateGrowth(icon, 45157);
    // Stored on each update, so that a result is celebrated once.
    shownRefine = now;
    write("attribute", !item   ? "请先添加装备"
                       : !type ? orange("当前极品属性：") + red("未精炼")
                               : orange("当前极品属性：") + white(std::string(AffixexToAttrTypeStr[type]) + " : ") +
                                     green(exactValue(type, value)));

    picture("directed", directed ? "res/UIEditor/Ostrel/zhuangbei/gouxuan2.png" : "res/UIEditor/Ostrel/zhuangbei/gouxuan1.png");
    // The list is empty unless the player refines towards an attribute of his choice.
    std::vector<Option> options;
    if (item && directed)
      for (const auto& [option, cap] : extremeOptions(item->dwBaseID)) options.push_back({option, cap, option == chosen.type});
    list("options").renew<OptionRow>(std::move(options), {.gap = 4}, std::function([this](int wanted) {
                                       chosen.type = wanted;
                                       update();
                                     }));

    needed = item ? extremeRefineCosts(item->dwBaseID, directed) : std::vector<Cost>();
    // The price of directed refining decides how many lines are visible. If it has three parts and
    // the current price two, the third line shows only what the hero has. Without an item this
    // holds for all the lines.
    const std::vector<Cost> all = extremeRefineCosts(item ? item->dwBaseID : 0, true);
    for (std::size_t i = 0; i < std::size(costLines); ++i) {
      show({costLines[i].icon, costLines[i].text}, i < all.size());
      if (i < needed.size()) showCost(*this, costLines[i], needed[i]);
      else if (i < all.size()) showHeld(costLines[i], all[i]);
    }
  }

 private:
  // Shows only how many the hero has, as long as the price isn't known.
  void showHeld(const CostLine& line, const Cost& cost) const {
    const std::int64_t held = heldOf(cost);
    iconIn(widget(line.icon), 0.7f).setItemData(cost.item);
    write(line.text, markup(20, held > 0 ? COLOR_RICH::White : COLOR_RICH::Red, returnNumerStr(static_cast<double>(held))));
  }

  // Offers the pieces that are at hand and have at least one possible extreme attribute, those for
  // the highest level first.
  void drawPieces() {
    Items shown;
    for (const ItemRecord& item : PackageInfo.getBagNormalEquipList())
      if (isAtHand(item) && !extremeOptions(item.dwBaseID).empty()) shown.push_back(item);
    std::ranges::stable_sort(shown, std::greater(), [](const ItemRecord& item) {
      return int(mydb_item_base_tbl[item.dwBaseID]["等级需求|dwNeedLevel"]);
    });
    showItemGrid(
        list("pieces"), shown, chosen.item,
        [this](const ItemRecord& item) {
          // Tapping the chosen piece again mustn't reset the wanted attribute.
          if (item.i64ItemID == chosen.item) return;
          // Leaves the type at 0, since the wanted attribute was picked from the options of the
          // previous piece.
          chosen = {item.i64ItemID};
          update();
        },
        15);
  }

  void refine() {
    if (!chosen.item) return PushMsg("请先添加装备");
    // The first cost that isn't covered leads to the page on how to get that item, even before the
    // player is asked for an attribute.
    const auto lacking = std::ranges::find_if_not(needed, [](const Cost& cost) { return covered(cost); });
    if (lacking != needed.end()) return openGainOf(lacking->item);
    if (directed && !chosen.type) return PushMsg("尚未选择属性");
    // The item and the type are fixed at the tap, so a later confirmation applies to what the
    // player saw then. The type -1 stands for refining without a wanted attribute.
    const auto send = [this, id = chosen.item, type = directed ? chosen.type : -1] {
      send_msg_20_152(id, type);
      grey("refine");  // so that the player sees the result before he rolls again
      after(1, [this] { grey("refine", false); });
    };
    // Asks first, as another roll would replace an attribute that can't get better. Reading the
    // item directly relies on update(), which resets `chosen` when the item leaves the bag.
    if (isExtreme(*PackageInfo.getBagItemBy64id(chosen.item)))
      return PushUI(UI_CommonTipBox("目标装备的极品属性已达最高，是否继续精炼？", {.onOk = whileOpen(send)}));
    send();
  }

  Chosen chosen;
  std::pair<std::int64_t, std::int64_t> shownRefine;  // the item and its extreme attribute
  std::vector<Cost> needed;
  bool directed = false;
};

Slot<ExtremeRefine_Main> page;

}  // namespace

NodeRef UI_ExtremeRefine_Main() { return page.open(); }
