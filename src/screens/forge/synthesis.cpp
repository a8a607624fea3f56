#include "state/synthesis.h"

#include <algorithm>
#include <array>

#include "base/effects.h"
#include "base/function_gate.h"
#include "base/levels.h"
#include "base/red_dots.h"
#include "base/requests.h"
#include "base/roles.h"
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/dialogs.h"
#include "screens/forge.h"
#include "screens/forge/piece_picker.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"

namespace {

constexpr int composing = 56;
constexpr int lines = 2, product = 3, productName = 4, makeButton = 5, extraNote = 6, extraNeed = 7, limitNote = 8,
              goldNote = 9;
constexpr int recipePart = 61, chainPart = 60, chainProducts = 50, chainButton = 62;
constexpr int slots[] = {31, 32, 33, 34}, slotNames[] = {41, 42, 43, 44};

// A button of the row of categories, or of the column of pages.
struct Tab {
  int button, label, dot;
};
constexpr Tab categories[] = {{101, 111, 121}, {102, 112, 122}, {103, 113, 123},
                              {104, 114, 124}, {105, 115, 125}, {106, 116, 126}};
constexpr Tab pages[] = {{201, 211, 221}, {202, 212, 222}, {203, 213, 223},
                         {204, 214, 224}, {205, 215, 225}, {206, 216, 226}};

// The list shows the page's groups; the recipes of one of them stand below it.
struct Line {
  int group = 0;
  std::string caption;
  std::optional<Recipe> recipe = {};
  bool canBeMade = false;
  bool isChain = false;
};

class ComposeNewItem;

class RecipeLine : public Row<Line> {
 public:
  explicit RecipeLine(ComposeNewItem* screen);
  void draw(const Line& line) override;

 private:
  ComposeNewItem* const screen;
};

// What a chain of recipes makes.
struct ChainProduct {
  int item;
  bool expected;
};
class ChainCell : public Row<ChainProduct> {
 public:
  ChainCell() : Row("一键合成") {}
  void draw(const ChainProduct& product) override {
    iconIn(widget(1)).setItemData(product.item);
    iconIn(widget(1)).setNumber();
    write(2, markup(18, itemColour(product.item), itemName(product.item)));
    showIf(product.expected, 3);
  }
};

using Pieces4 = std::array<std::int64_t, 4>;

// --- The screen

class ComposeNewItem : public Page {
 public:
  explicit ComposeNewItem(std::optional<int> item) : Page("合成") {
    hideHud();
    onTap(1, Sound::close, [this] { close(); });
    onTap(makeButton, [this] { make(); });
    onTap(chainButton, [this] { runChain(); });
    for (int i = 0; i < 6; ++i) {
      onTap(categories[i].button, [this, i] { openCategory(i + 1); });
      onTap(pages[i].button, [this, i] { openPage(i + 1); });
    }
    for (int i = 0; i < 4; ++i) onTap(slots[i], [this, i] { choosePiece(i); });
    listen(itemsChanged, [this] { update(); });
    listen(itemComposed, [this](int code) { composed(code); });
    listen(requestRefused, [this](Command, int) {
      waiting.stop();
      update();
    });
    openOn(item);
  }

  void update() override {
    showTabs();
    showLines();
    showIf(category != chainCategory, recipePart);
    showIf(category == chainCategory, chainPart);
    if (category == chainCategory) showChain();
    else if (shown) showRecipe();
  }

  void tapped(const Line& line) {
    if (line.isChain) {
      group = line.group;
      update();
    } else if (line.recipe) {
      if (!isShown(*line.recipe)) choose(*line.recipe);
    } else {
      expanded = line.group != group || !expanded;
      group = line.group;
      showLines();
    }
  }
  bool isShown(const Recipe& recipe) const { return shown && shown->id() == recipe.id(); }
  bool isExpanded(int ofGroup) const { return expanded && group == ofGroup; }

 private:
  void openOn(std::optional<int> item) {
    const std::vector<Recipe> all = allRecipes();
    const auto uses = [&](const Recipe& recipe) {
      return item && std::ranges::any_of(recipe.materials(), [&](const Material& material) {
               return std::ranges::find(material.kinds, *item) != material.kinds.end();
             });
    };
    auto first = std::ranges::find_if(all, uses);
    if (first == all.end()) first = std::ranges::find_if(all, &Recipe::canBeMade);
    if (first == all.end()) first = all.begin();
    if (first == all.end()) return update();
    category = first->row["分类"];
    page = first->row["页签"];
    group = first->row["3级页签"];
    choose(*first);
    int place = 0;
    for (const Line& line : linesNow()) {
      if (line.recipe && isShown(*line.recipe)) list(lines)->toRow(place);
      ++place;
    }
  }

  void openCategory(int wanted) {
    if (wanted == chainCategory && !hasMonthCard()) return PushMsg("开通月卡可使用");
    category = wanted;
    openPage(1);
  }
  void openPage(int wanted) {
    page = wanted;
    group = 1;
    expanded = true;
    if (category == chainCategory) {
      for (const RecipeChain& chain : recipeChains())
        if (chain.page == page && !chain.left().empty()) {
          group = chain.group;
          break;
        }
      update();
    } else if (const std::vector<Recipe> recipes = recipesOf(category, page, group); !recipes.empty()) {
      const auto possible = std::ranges::find_if(recipes, &Recipe::canBeMade);
      choose(possible == recipes.end() ? recipes.front() : *possible);
    } else {
      update();
    }
  }

  void choose(const Recipe& recipe) {
    shown = recipe;
    pieces = {};
    update();
  }

  // --- What there is

  void showTabs() {
    std::array<std::string, 6> categoryNames, pageNames;
    std::array<bool, 6> categoryDots{}, pageDots{};
    for (const Recipe& recipe : allRecipes()) {
      const int itsCategory = recipe.row["分类"], itsPage = recipe.row["页签"];
      if (itsCategory < 1 || itsCategory > 6 || itsPage < 1 || itsPage > 6) continue;
      const bool possible = recipe.canBeMade();
      categoryNames[itsCategory - 1] = recipe.row["分类名称"];
      categoryDots[itsCategory - 1] |= possible;
      if (itsCategory != category) continue;
      pageNames[itsPage - 1] = recipe.row["页签名称"];
      pageDots[itsPage - 1] |= possible;
    }
    for (const RecipeChain& chain : recipeChains()) {
      const bool possible = hasMonthCard() && !chain.left().empty();
      categoryNames[chainCategory - 1] = chain.steps[0].row["分类名称_前端"];
      categoryDots[chainCategory - 1] |= possible;
      if (category != chainCategory || chain.page < 1 || chain.page > 6) continue;
      pageNames[chain.page - 1] = chain.steps[0].row["页签名称"];
      pageDots[chain.page - 1] |= possible;
    }
    const auto draw = [this](const Tab (&tabs)[6], const auto& names, const auto& dots, int chosen, std::string look) {
      for (int i = 0; i < 6; ++i) {
        const bool isChosen = i + 1 == chosen;
        showIf(!names[i].empty(), tabs[i].button);
        widget<Image>(tabs[i].button)->wear(look + (isChosen ? ".on" : ".off"));
        write(tabs[i].label, markup(22, isChosen ? COLOR_RICH::Yellow : COLOR_RICH::White, names[i]));
        showIf(dots[i], tabs[i].dot);
      }
    };
    draw(categories, categoryNames, categoryDots, category, "tab");
    draw(pages, pageNames, pageDots, page, "tab.side");
    widget(categories[chainCategory - 1].button)->setLook(hasMonthCard() ? Look::plain : Look::grey);
  }

  std::vector<Line> linesNow() const {
    std::vector<Line> all;
    if (category == chainCategory) {
      for (const RecipeChain& chain : recipeChains())
        if (chain.page == page) all.push_back({chain.group, chain.name, {}, !chain.left().empty(), true});
      return all;
    }
    for (int each = 1; each <= 20; ++each) {
      const std::vector<Recipe> recipes = recipesOf(category, page, each);
      if (recipes.empty()) continue;
      all.push_back({each, recipes[0].row["3级页签名称"], {}, std::ranges::any_of(recipes, &Recipe::canBeMade)});
      if (isExpanded(each))
        for (const Recipe& recipe : recipes) all.push_back({each, "", recipe, recipe.canBeMade()});
    }
    return all;
  }
  void showLines() { list(lines).renew<RecipeLine>(linesNow(), {.gap = 4}, this); }

  // --- A chain

  std::optional<RecipeChain> chainNow() const {
    for (const RecipeChain& chain : recipeChains())
      if (chain.page == page && chain.group == group) return chain;
    return {};
  }
  void showChain() {
    std::vector<ChainProduct> products;
    if (const std::optional<RecipeChain> chain = chainNow()) {
      const std::vector<int> left = chain->left();
      for (const int product : chain->products)
        products.push_back({product, std::ranges::find(left, product) != left.end()});
    }
    list(chainProducts).renew<ChainCell>(std::move(products), {.gap = 8, .perLine = 5});
    grey(chainButton, waiting.running());
  }
  void runChain() {
    const std::optional<RecipeChain> chain = chainNow();
    if (!chain) return PushMsg("请选择合成的物品");
    const auto send = whileOpen([this, first = chain->steps[0].product()] {
      await();
      update();
      send_msg_stItemSynthesiseQuery(first);
    });
    std::string names;
    for (const int product : chain->left())
      names += (names.empty() ? "" : markup(22, COLOR_RICH::White, "、")) + markup(22, itemColour(product), itemName(product));
    if (names.empty()) return send();
    PushUI(UI_CommonTipBox(markup(22, COLOR_RICH::White, "合成可获得") + names +
                               markup(22, COLOR_RICH::White, "是否继续合成？"),
                           {.onOk = send, .align = Align::centre}));
  }

  // --- The recipe

  void showRecipe() {
    const std::vector<Material> materials = shown->materials();
    if (shown->usesPieces()) fillSlots(materials);
    for (int i = 0; i < 4; ++i) {
      const bool used = i < static_cast<int>(materials.size());
      showIf(used, slots[i]);
      if (!used) continue;
      if (shown->usesPieces()) showPiece(i);
      else showMaterial(i, materials[i]);
    }

    const int made = shown->product(), count = shown->productCount();
    iconIn(widget(product), 1.3f).setItemData(made, count);
    if (count == 1) iconIn(widget(product)).setNumber();
    iconIn(widget(product), 1.3f);
    write(productName, markup(26, itemColour(made), itemName(made)));
    const bool possible = shown->canBeMade() && (!shown->usesPieces() || isFull(materials));
    grey(makeButton, !possible || waiting.running());

    const std::optional<Material> extra = shown->extra();
    show({extraNote, extraNeed}, extra.has_value());
    if (extra)
      write(extraNeed, "需要：" + markup(22, itemColour(extra->kinds[0]),
                                         "</S道具获取途径-" + itemName(extra->kinds[0]) + "-" +
                                             std::to_string(extra->kinds[0]) + "S/>") +
                           markup(22, extra->held() >= extra->count ? COLOR_RICH::Green : COLOR_RICH::Red,
                                  "(" + std::to_string(extra->held()) + "/" + std::to_string(extra->count) + ")"));
    const int left = shown->timesLeft();
    showIf(left >= 0, limitNote);
    if (left >= 0)
      write(limitNote, markup(22, COLOR_RICH::Red, "本物品只能合成" + shown->row["合成次数"] + "次,剩余" + std::to_string(left) + "次"));
    showIf(std::ranges::any_of(pieces, isGold), goldNote);
  }

  static bool isGold(std::int64_t piece) {
    const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(piece);
    return item && CheckISGodWeapon(*item);
  }
  bool isFull(const std::vector<Material>& materials) const {
    return std::all_of(pieces.begin(), pieces.begin() + static_cast<int>(materials.size()),
                       [](std::int64_t piece) { return piece != 0; });
  }

  // Pieces may have left the bag; free slots take the next that nobody misses.
  void fillSlots(const std::vector<Material>& materials) {
    for (std::int64_t& piece : pieces)
      if (piece && !PackageInfo.getBagItemBy64id(piece)) piece = 0;
    if (emptied) return;
    for (std::size_t i = 0; i < materials.size(); ++i) {
      if (pieces[i]) continue;
      for (const ItemRecord& item : g_getOrderCanComposeItemList(materials[i]))
        if (std::ranges::find(pieces, item.i64ItemID) == pieces.end()) {
          pieces[i] = item.i64ItemID;
          break;
        }
    }
  }

  void showPiece(int slot) {
    const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(pieces[slot]);
    CItemIcon& icon = iconIn(widget(slots[slot]));
    icon.setVisible(item.has_value());
    icon.setTouchable(false);  // the slot takes the tap
    if (item) {
      icon.setItemDataByCItem(*item);
      write(slotNames[slot], markup(18, itemColour(*item), itemName(*item)), Align::centre);
    } else {
      constexpr const char* hints[] = {"装备合成未放置材料描述", "装备合成未放置材料描述2", "装备合成未放置材料描述3",
                                       "装备合成未放置材料描述4"};
      write(slotNames[slot], markup(18, COLOR_RICH::Gray, shown->row[hints[slot]]), Align::centre);
    }
  }

  void showMaterial(int slot, const Material& material) {
    const int kind = material.kinds[0], held = material.held();
    CItemIcon& icon = iconIn(widget(slots[slot]));
    icon.setVisible(true);
    icon.setTouchable(true);
    icon.setItemData(kind);
    icon.setNumber(markup(18, held >= material.count ? COLOR_RICH::Green : COLOR_RICH::Red,
                          returnNumerStr(held) + "/" + returnNumerStr(material.count)));
    if (held == 0) FUN_Shader_HD(icon);
    else FUN_Shader_Close(icon);
    write(slotNames[slot], markup(18, itemColour(kind), itemName(kind)), Align::centre);
  }

  void choosePiece(int slot) {
    if (!shown || !shown->usesPieces()) return;
    const std::vector<Material> materials = shown->materials();
    const Items offered = g_getOrderCanComposeItemList(materials[slot]);
    if (offered.empty()) return PushMsg("抱歉，您没有合适的合成材料");
    if (std::ranges::all_of(offered, [this](const ItemRecord& item) {
          return std::ranges::find(pieces, item.i64ItemID) != pieces.end();
        }))
      return PushMsg("抱歉，您没有其他合适的合成材料");
    std::vector<std::int64_t> others;
    for (const std::int64_t piece : pieces)
      if (piece && piece != pieces[slot]) others.push_back(piece);
    PushUI(choosePieces({.offered = offered,
                         .chosen = pieces[slot] ? std::vector{pieces[slot]} : std::vector<std::int64_t>(),
                         .taken = others,
                         .done = whileOpen([this, slot](const std::vector<std::int64_t>& chosen) {
                           pieces[slot] = chosen.empty() ? 0 : chosen[0];
                           emptied = emptied || chosen.empty();
                           update();
                         })}));
  }

  // --- Making it

  void make() {
    if (!shown) return PushMsg("请选择合成的物品");
    if (shown->row["特殊法宝合成"] == 1) return askForSpecial();
    const int needed = shown->row["合成等级要求"];
    if (shown->usesPieces() && needed > PlayerPool.getHero()->dwLevel)
      PushUI(UI_CommonTipBox(ReincarnationInfo.getShowLv(needed).text + "级才可穿戴，是否继续合成？",
                             {.onOk = whileOpen([this] { send(); }), .align = Align::centre}));
    else
      send();
  }

  // Such pieces are hard to come by.
  void askForSpecial() {
    constexpr int materialsMissing = 799002;
    using namespace COLOR_RICH;
    std::string names;
    for (const std::int64_t piece : pieces)
      if (const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(piece))
        names += (names.empty() ? "" : markup(20, White, "和")) + markup(20, itemColour(*item), itemName(*item));
    if (!pieces[0] || !pieces[1]) return PushMsg(materialsMissing);
    PushUI(UI_CommonTipBox(markup(20, White, "确定使用") + names + markup(20, White, "进行合成？"),
                           {.onOk = whileOpen([this] { send(); }), .align = Align::centre}));
  }

  // A refusal or a lost answer gives the buttons back.
  void await() {
    waiting = ::after(5, [this] {
      waiting.stop();
      update();
    });
  }
  void send() {
    await();
    grey(makeButton);
    sendMsg_3_71(shown->usesPieces() ? std::span<const std::int64_t>(pieces) : std::span<const std::int64_t>(),
                 shown->product());
  }

  void composed(int code) {
    waiting.stop();
    if (code == 1 && category == chainCategory) {
      celebrateGrowth(widget(chainProducts));
    } else if (code == 1) {
      std::vector<FlyItemEntry> flying;
      const std::vector<Material> materials = shown->materials();
      for (std::size_t i = 0; i < materials.size(); ++i) {
        const Vec2 from = widget(slots[i])->screenPoint(widget(slots[i])->centre());
        flying.push_back({.nID = materials[i].kinds[0], .nPosX = from.x, .nPosY = from.y});
      }
      g_ItemFlyTarPosEx(flying, widget(product)->screenPoint(widget(product)->centre()), true);
      if (!widget(product)->childNamed("success")) {
        const Held<Node> burst = load_Ani2D("Effect_Action/45095", 0, true);
        burst->name = "success";
        burst->setPosition(widget(product)->centre());
        widget(product)->add(burst, 1);
      }
    }
    emptied = false;
    update();
  }

  void closed() override { closePiecePicker(); }

  int category = 1, page = 1, group = 1;
  bool expanded = true;
  std::optional<Recipe> shown;
  Pieces4 pieces{};      // that go into the slots
  bool emptied = false;  // by the player: no other piece is put there by itself
  Timer waiting;         // for the server's answer
};

RecipeLine::RecipeLine(ComposeNewItem* screen) : Row("合成1"), screen(screen) {
  onTap(1, [this] { this->screen->tapped(entry()); });
}
void RecipeLine::draw(const Line& line) {
  const bool isHeader = !line.recipe;
  const bool isChosen = line.isChain && screen->isExpanded(line.group);
  widget<Image>(1)->wear(isChosen ? "row.on" : isHeader ? "button.quiet" : screen->isShown(*line.recipe) ? "row.on" : "row.off");
  show({2, 3}, isHeader);
  if (line.isChain) hide({3});
  show({4, 5}, !isHeader);
  showIf(line.canBeMade, 6);
  if (isHeader) {
    write(2, markup(22, COLOR_RICH::PaleGold, line.caption));
    widget(3)->setRotation(screen->isExpanded(line.group) ? 90 : 0);
  } else {
    const int made = line.recipe->product();
    iconIn(widget(4), 0.7f).setItemData(made);
    iconIn(widget(4)).setTouchable(false);
    iconIn(widget(4), 0.7f);
    write(5, markup(20, itemColour(made), g_LimitStrLength(itemName(made), 7)));
  }
}

Slot<ComposeNewItem> screen{[] { return UI_ComposeNewItem(); }};

const FunctionOpener opener{composing, [](auto, auto item) { return UI_ComposeNewItem(item); }};
const RedDot dot{"g_bCanCompose", [] {
                   return FunctionOpen.GetbOpenByFunctionId(composing) &&
                          std::ranges::any_of(allRecipes(), &Recipe::canBeMade);
                 }};

}  // namespace

NodeRef UI_ComposeNewItem(std::optional<int> itemId) { return screen.open(itemId); }
void CloseUI_ComposeNewItem() { screen.close(); }
