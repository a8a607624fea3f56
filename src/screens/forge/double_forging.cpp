// Forges two god suits into one with the attributes of both.
#include <algorithm>
#include <array>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/forge.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/tip_box.h"
#include "state/god_suits.h"
#include "state/growing.h"
#include "state/items.h"

namespace {

// A suit in the picker: one of the hero's, or the product of a recipe.
struct Offer {
  // Products of recipes are offered at level 1, suits of the hero at their own level.
  int baseId = 0, level = 1;
  // The picker hands this back, and the caller looks up its own list with it, so it must match the
  // position there.
  int at = 0;  // its index in the picker
  bool chosen = false;
};

class SuitCell : public Row<Offer> {
 public:
  explicit SuitCell(std::function<void(int)> choose) : Row("套装13") {
    onTap("suit", [this, choose = std::move(choose)] { choose(entry().at); });
  }
  void draw(const Offer& offer) override {
    CItemIcon& icon = iconIn(widget("icon"));
    icon.setItemData(offer.baseId);
    icon.setTouchable(false);
    const TableRow suit = suitRow(offer.baseId, offer.level);
    // Suits marked as experience items show no level.
    write("level", suit["是否经验道具"] == 0 ? suit["套装等级"] + "级" : "");
    write("kind", suit["道具属性类型"]);
    showIf(offer.chosen, "chosen");
  }
};

// Lets the player mark one offer and confirm it. Marking only redraws the list; `done` gets the
// index of the offer on confirmation, and isn't called if the page is closed otherwise.
class DoubleForge_SuitCell : public Page {
 public:
  DoubleForge_SuitCell(std::vector<Offer> offered, std::function<void(int)> done) : Page("套装4"), offers(std::move(offered)) {
    onTap("close", [this] { close(); });
    onTap("choose", [this, done = std::move(done)] {
      // At most one offer is marked, because each tap sets the flags of all offers anew.
      const auto chosen = std::ranges::find(offers, true, &Offer::chosen);
      if (chosen == offers.end()) return PushMsg("请先选择铸造融合的道具");
      close();
      done(chosen->at);
    });
    update();
  }
  void update() override {
    list("suits").renew<SuitCell>(offers, {.gap = 8, .perLine = 4}, std::function([this](int at) {
                                    for (Offer& offer : offers) offer.chosen = offer.at == at;
                                    update();
                                  }));
  }

 private:
  std::vector<Offer> offers;
};
// Opened without a caller, the picker shows just the product of the first recipe, and choosing it
// has no effect.
Slot<DoubleForge_SuitCell> picker{
    [] { return picker.open(std::vector<Offer>{{(*mydb_duanzaohecheng_tbl.begin())["合成道具"]}}, [](int) {}); }};

// The index is the side, as in `materials`: a suit on side 0 has to match the first column of the
// recipe.
constexpr const char* materialColumns[] = {"合成材料1", "合成材料2"};

// The page is described by a recipe and up to two suits for it. Whether the player starts from a
// material or from a product, choose() sets both together and fills the free sides. A forging that
// uses up a suit resets the page.
class DoubleForge_Main : public Page {
 public:
  DoubleForge_Main() : Page("锻造融合") {
    onTap("close", [this] { close(); });
    for (int side = 0; side < 2; ++side)
      for (const Tag tag : {nth("material", side), nth("plus", side)}) onTap(tag, [this, side] { pickMaterial(side); });
    for (const Tag tag : {Tag("choose"), Tag("change")}) onTap(tag, [this] { pickProduct(); });
    onTap("product", [this] { preview(); });
    onTap("forge", [this] { forge(); });
    listen(itemsChanged, [this] { update(); });
    listen(suitsForged, [this](int refusal) {
      if (!refusal) picker.close();  // the list in the picker may be outdated
      // findAgain() brings the suits up to date, then choose() tries to fill a side that is still
      // free. If a suit is gone, as after a successful forging, the page goes back to no recipe.
      if (recipe && findAgain(materials)) return choose(recipe, materials);
      recipe = {};
      update();
    });
    update();
  }

  void update() override {
    for (int i = 0; i < 2; ++i) {
      const std::optional<GodSuit>& suit = materials[i];
      // Both are checked because `materials` may still hold suits after the recipe has been
      // dropped.
      const bool present = recipe && suit;
      CItemIcon& icon = iconIn(widget(nth("material", i)));
      icon.setVisible(present);
      icon.setTouchable(false);
      showIf(!present, nth("plus", i));
      if (present) {
        icon.setItemData(suit->_baseId);
        icon.setNumber(std::to_string(suit->_level) + "级");
      }
      const int wanted = recipe[materialColumns[i]];
      write(nth("material name", i), recipe ? markup(22, COLOR_RICH_QUALITY[suitRow(wanted)["套装品质"]], itemName(wanted)) : "");
    }
    // The number 0 stands for no glow, so it goes out when a material is missing.
    showGlow(widget("product"), isComplete() ? 45129 : 0);
    for (const int side : {0, 1}) showGlow(widget(nth("material", side)), isComplete() ? 45128 : 0);
    showIf(!recipe, "choose");
    showIf(static_cast<bool>(recipe), "change");
    CItemIcon& made = iconIn(widget("product"));
    made.setVisible(static_cast<bool>(recipe));
    made.setTouchable(false);
    // Cleared before the early return, or the price of a dropped recipe would stay on the page.
    write("cost", "");
    if (!recipe) return;

    // The product inherits the experience of both suits. If its first upgrade takes 100, suits
    // with 60 and 50 make 110, and the level reached is shown; with 40 and 50 the number stays
    // blank.
    const int baseId = recipe["合成道具"], exp = experience();
    made.setItemData(baseId);
    made.setNumber(
        isComplete() && exp >= suitRow(baseId)["升级经验"] ? std::to_string(GetFinalLevelByExpUp(baseId, 1, exp)) + "级" : "");
    const Cost cost = specialMaterial();
    write("cost", markup(22, COLOR_RICH::White, "消耗：") + markup(22, itemColour(cost.item), itemName(cost.item)) +
                      markup(22, covered(cost) ? COLOR_RICH::White : COLOR_RICH::Red,
                             " " + std::to_string(heldOf(cost)) + "/" + std::to_string(cost.needed)));
  }

 private:
  using Materials = std::array<std::optional<GodSuit>, 2>;

  bool isComplete() const { return recipe && materials[0] && materials[1]; }
  Cost specialMaterial() const { return costOf(recipe["特殊材料"]); }
  // A free side counts as 0, so the preview also works with one suit or none.
  int experience() const { return (materials[0] ? materials[0]->_exp : 0) + (materials[1] ? materials[1]->_exp : 0); }

  // Shows the attributes of the product.
  void preview() const {
    if (!recipe) return;
    const int baseId = recipe["合成道具"], level = GetFinalLevelByExpUp(baseId, 1, experience());
    const TableRow suit = suitRow(baseId, level);
    std::string text = markup(24, COLOR_RICH_QUALITY[suit["套装品质"]], itemName(baseId) + " " + std::to_string(level) + "级");
    for (const auto& [type, value] : classAttributes(suit))
      text += markup(20, COLOR_RICH::White, "\n" + std::string(AffixexToAttrTypeStr[type]) + "：") +
              markup(20, COLOR_RICH::Green, FormatAttrVal(type, value));
    showTip(widget("product"), text);
  }

  // Returns the last recipe in the table that takes this suit on this side.
  static TableRow recipeWith(int baseId, int side) {
    // Stays empty, and so tests as false, if no recipe matches. Callers use this to ask whether a
    // suit fits a side at all.
    TableRow found;
    for (const TableRow row : mydb_duanzaohecheng_tbl)
      if (row[materialColumns[side]] == baseId) found = row;
    return found;
  }
  // Filters a copy of the hero's suits: a suit stays if some recipe takes it on either side.
  static std::vector<GodSuit> candidates() {
    std::vector<GodSuit> suits = *godSuits;
    std::erase_if(suits, [](const GodSuit& suit) { return !recipeWith(suit._baseId, 0) && !recipeWith(suit._baseId, 1); });
    return suits;
  }

  // A suit is recognised by `_index` together with `_sType`. This ignores what the suit is, so
  // findAgain() also compares the base id.
  static bool isSame(const std::optional<GodSuit>& taken, const GodSuit& suit) {
    return taken && taken->_index == suit._index && taken->_sType == suit._sType;
  }

  // Updates the chosen suits, which may have grown. Returns false if one of them is gone.
  static bool findAgain(Materials& chosen) {
    // Free sides are skipped, so two free sides count as found. The suits are overwritten one by
    // one: after a false result the first may already be updated.
    for (std::optional<GodSuit>& taken : chosen) {
      if (!taken) continue;
      const auto now = std::ranges::find_if(
          *godSuits, [&](const GodSuit& suit) { return isSame(taken, suit) && suit._baseId == taken->_baseId; });
      if (now == godSuits->end()) return false;
      taken = *now;
    }
    return true;
  }

  // Given suits keep their sides, and each free side gets the first candidate that fits. The
  // comparison with the other side keeps one suit from being used twice: if a recipe wants two of
  // the same and the hero has one, the second side stays free.
  void choose(const TableRow& chosen, Materials given = {}) {
    recipe = chosen;
    materials = std::move(given);
    for (int i = 0; i < 2; ++i)
      for (const GodSuit& suit : candidates())
        if (!materials[i] && recipe[materialColumns[i]] == suit._baseId && !isSame(materials[1 - i], suit)) materials[i] = suit;
    update();
  }

  void pickMaterial(int side) {
    const std::vector<GodSuit> suits = candidates();
    // With a recipe, a side is only free if choose() found no suit for it, so there is nothing to
    // offer.
    if (suits.empty() || (recipe && !materials[side])) return PushMsg("抱歉，您没有合适的合成材料");
    std::vector<Offer> offers;
    // The size before the insertion is the index of the new offer: 0, 1, 2 and so on.
    for (const GodSuit& suit : suits) offers.push_back({suit._baseId, suit._level, static_cast<int>(offers.size())});
    // The callback keeps its own copy of the list, so the index stays right even if the hero's
    // suits change while the picker is open.
    PushUI(picker.open(offers, whileOpen([this, suits](int at) {
                         const GodSuit& suit = suits[at];
                         // The suit goes to the side where a recipe takes it, the first side being
                         // preferred, whichever side was tapped. The recipe may change with it.
                         if (const TableRow row = recipeWith(suit._baseId, 0)) choose(row, {suit, {}});
                         else choose(recipeWith(suit._baseId, 1), {std::nullopt, suit});
                       })));
  }

  void pickProduct() {
    std::vector<TableRow> recipes;
    for (const TableRow row : mydb_duanzaohecheng_tbl) recipes.push_back(row);
    // Best quality first, then highest level; equal ones keep the order of the table. The callback
    // below needs this sorted list, as the index refers to it.
    std::ranges::stable_sort(recipes, std::greater(), [](const TableRow& row) {
      const TableRow suit = suitRow(row["合成道具"]);
      return std::pair(int(suit["套装品质"]), int(suit["套装等级"]));
    });
    std::vector<Offer> offers;
    for (const TableRow& row : recipes) offers.push_back({row["合成道具"], 1, static_cast<int>(offers.size())});
    PushUI(picker.open(offers, whileOpen([this, recipes](int at) { choose(recipes[at]); })));
  }

  void forge() {
    if (!isComplete()) return PushMsg("合成材料不足！");
    if (!covered(specialMaterial())) return openGainOf(specialMaterial().item);
    PushUI(UI_CommonTipBox(markup(22, COLOR_RICH::Red, "穿戴双属性神装后，无法同时穿戴对应属性的神装"),
                           {.onOk = whileOpen([this] {
                              // Checked again because a suit may have gone while the question was
                              // open.
                              if (!isComplete()) return;
                              send_msg_3_106(recipe["合成道具"], *materials[0], *materials[1])
                                  .whenEnded(whileOpen([this, given = materials](bool answered) {
                                    Materials left = given;
                                    // An answer alone doesn't prove success. The forging counts as
                                    // done if at least one of the suits can't be found any more.
                                    // The copy `left` is there for findAgain(), which writes to
                                    // its argument.
                                    if (answered && !findAgain(left)) celebrateGrowth(widget("product"), 45121);
                                  }));
                            }),
                            .align = Align::centre}));
  }

  TableRow recipe;
  Materials materials;
};

Slot<DoubleForge_Main> page;

}  // namespace

NodeRef UI_DoubleForge_Main() { return page.open(); }
