// Makes items out of others. Recipes are in groups, on pages of a category. A tap on a category or a page opens a recipe that the
// hero can make now, if there is one.
//   synthesis_recipe.h   the chosen recipe and its materials
//   synthesis_chain.h    the category that runs several recipes at once
#include <algorithm>
#include <map>
#include <tuple>

#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/picture.h"
#include "screens/forge.h"
#include "screens/forge/piece_picker.h"
#include "screens/forge/synthesis_chain.h"
#include "screens/forge/synthesis_recipe.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/word_art.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "world/roles.h"

namespace {

// The arrays in showTabs() have this size plus one, so a larger number also needs more widgets on
// the page.
constexpr int mostTabs = 6;  // for categories, and for the pages of a category
const std::string art = "res/UIEditor/Ostrel/hecheng/";

// A recipe or a chain of recipes, and its place in the lists.
struct Offer {
  int category, page, group;
  // Worked out when the list is built, so it is only as fresh as the last call of allOffers().
  bool canBeMade;
  Recipe recipe;  // of a chain: its first step
  std::optional<RecipeChain> chain = {};
};

// Puts recipes and chains into one list, so that the tabs, dots and search treat them alike. A
// chain counts as possible only with the month card and with at least one product left to make.
std::vector<Offer> allOffers() {
  std::vector<Offer> offers;
  for (const Recipe& recipe : allRecipes())
    offers.push_back({recipe.row["分类"], recipe.row["页签"], recipe.row["3级页签"], recipe.canBeMade(), recipe});
  for (const RecipeChain& chain : recipeChains())
    offers.push_back({chain.category, chain.page, chain.group, hasMonthCard() && !chain.left().empty(), chain.steps[0], chain});
  // Also keeps the indexes in showTabs() within range: a page 0 or a category 7 is dropped here.
  std::erase_if(offers, [](const Offer& offer) {  // there is no tab for these
    return std::min(offer.category, offer.page) < 1 || std::max(offer.category, offer.page) > mostTabs;
  });
  return offers;
}

// A line of the list, which shows the groups of the page, and the recipes of the open group below it.
struct Line {
  // Without a recipe, the line is the heading of a group, and `chosen` means that the group is
  // open. With one, `chosen` means that the page shows this recipe.
  int group;
  std::string caption = {};
  std::optional<Recipe> recipe = {};
  bool canBeMade = false, chosen = false, isChain = false;
};

class LineRow : public Row<Line> {
 public:
  explicit LineRow(const std::function<void(const Line&)>& tapped) : Row("合成1") {
    onTap("line", [this, tapped] { tapped(entry()); });
  }

  void draw(const Line& line) override {
    const bool isGroup = !line.recipe;
    // Nothing unfolds below a chain, so its heading has no arrow and, when chosen, looks like a
    // chosen recipe.
    widget<Image>("line")->wear(isGroup && !(line.isChain && line.chosen) ? "button.quiet" : line.chosen ? "row.on" : "row.off");
    showIf(isGroup, "group");
    showIf(isGroup && !line.isChain, "arrow");
    show({"icon", "name", "about"}, !isGroup);
    showIf(line.canBeMade, "dot");
    if (isGroup) {
      write("group", markup(22, COLOR_RICH::PaleGold, line.caption));
      widget("arrow")->setRotation(line.chosen ? 90 : 0);
    } else {
      const int made = line.recipe->product();
      CItemIcon& icon = iconIn(widget("icon"), 0.7f);
      icon.setItemData(made);
      // Otherwise the icon could take the taps that are meant for the line.
      icon.setTouchable(false);
      write("name", markup(22, itemColour(made), itemName(made)));
      write("about", line.recipe->row["获得道具描述"]);
    }
  }
};

// A place in the lists is given by category, page and group. Taps on tabs go through lead() to
// open(), which sets the place and the recipe. Then update() rebuilds the offers and draws the
// tabs, the lines and one of the two views. Changes of the bag enter at update() and keep the
// place.
class ComposeNewItem : public Page {
 public:
  explicit ComposeNewItem(std::optional<int> item) : Page("合成") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    for (int i = 1; i <= mostTabs; ++i) {
      onTap(nth("category", i), [this, i] { openCategory(i); });
      onTap(nth("page", i), [this, i] {
        // Tapping the open page again keeps the chosen recipe.
        if (i != page) lead(category, i);
      });
    }
    listen(itemsChanged, [this] { update(); });
    listen(heroChanged, [this] {
      // The hero changes for many reasons, but only the month card matters here. The update comes
      // first, so that lead() ranks chains by the new state of the card.
      if (!changeTo(hadCard, hasMonthCard())) return;
      update();
      if (isOfChains(category) && !hasMonthCard()) lead();
    });
    listen(itemComposed, [this] { update(); });
    openOn(item);
  }

  void update() override {
    offers = allOffers();
    showTabs();
    showLines();
    const bool chains = isOfChains(category);
    // RecipeView::celebrate() reads whether this widget is visible, to tell a recipe from a chain.
    showIf(!chains, "recipe");
    showIf(chains, "chain");
    if (chains) chain.draw(chainNow());
    else recipe.draw();
  }

 private:
  // --- The way to a recipe

  // Opens the first recipe that uses the item, if there is one.
  void openOn(std::optional<int> item) {
    offers = allOffers();
    // Chains are passed over. Without an item nothing matches, and lead() decides.
    const auto uses =
        std::ranges::find_if(offers, [item](const Offer& offer) { return item && !offer.chain && offer.recipe.uses(*item); });
    if (uses != offers.end()) open(*uses);
    else lead();
  }
  void openCategory(int wanted) {
    if (wanted == category) return;
    if (isOfChains(wanted) && !hasMonthCard()) return PushMsg("开通月卡可使用");
    lead(wanted);
  }

  // Opens the first recipe that can be made, or else the first one. 0 stands for any category or page.
  void lead(int toCategory = 0, int toPage = 0) {
    // False sorts before true, so the wanted place counts most, then whether the recipe can be
    // made, then the order of the tabs. With category 2 wanted, an impossible recipe of category 2
    // still comes before a possible one of category 1. If the wanted place has no offers, one from
    // elsewhere is opened.
    const auto order = [&](const Offer& offer) {
      const bool elsewhere = (toCategory && offer.category != toCategory) || (toPage && offer.page != toPage);
      return std::tuple(elsewhere, !offer.canBeMade, offer.category, offer.page, offer.group);
    };
    const auto first = std::ranges::min_element(offers, {}, order);
    if (first != offers.end()) open(*first);
    else update();
  }

  // `offer` may lie in `offers`, which update() replaces, so it must not be used after that call.
  void open(const Offer& offer) {
    std::tie(category, page, group) = std::tuple(offer.category, offer.page, offer.group);
    expanded = true;
    if (!offer.chain) recipe.show(offer.recipe);
    update();
    const std::vector<Line> lines = linesNow();
    // Headings can be chosen too, so the recipe is tested as well. A chain has no such line, and
    // the list isn't scrolled.
    const auto chosen = std::ranges::find_if(lines, [](const Line& line) { return line.recipe && line.chosen; });
    if (chosen != lines.end()) list("lines")->toRow(static_cast<int>(chosen - lines.begin()));
  }

  void tapped(const Line& line) {
    if (line.recipe) {
      if (line.chosen) return;
      recipe.show(*line.recipe);
    } else {
      // Compares with the old group, so it must come before the assignment below. Tapping the open
      // group closes it, and tapping another one opens that.
      expanded = line.group != group || !expanded;
      group = line.group;
    }
    update();
  }

  // --- The lists

  struct Tab {
    std::string name, icon;
    bool dot = false;
  };
  using Tabs = std::array<Tab, mostTabs + 1>;  // counted from 1

  // Tabs take their name and icon from the first offer that belongs to them, while their dots
  // count all their offers. Pages are gathered only for the open category. A tab that got no name
  // is hidden.
  void showTabs() const {
    Tabs categories, pages;
    for (const Offer& offer : offers) {
      const TableRow& row = offer.recipe.row;
      Tab& itsCategory = categories[offer.category];
      if (itsCategory.name.empty()) itsCategory = {row[offer.chain ? "分类名称_前端" : "分类名称"], row["标签资源"]};
      itsCategory.dot |= offer.canBeMade;
      if (offer.category != category) continue;
      Tab& itsPage = pages[offer.page];
      if (itsPage.name.empty()) itsPage = {row["页签名称"], row["页签图标"]};
      itsPage.dot |= offer.canBeMade;
    }
    for (int i = 1; i <= mostTabs; ++i) {
      showTab(categories[i], nth("category", i), nth("category name", i), nth("category dot", i),
              i == category ? "tab.on" : "tab.off");
      // A grey category still takes taps, and openCategory() then tells the player what is needed.
      widget(nth("category", i))->setLook(isOfChains(i) && !hasMonthCard() ? Look::grey : Look::plain);
      showTab(pages[i], nth("page", i), nth("page name", i), nth("page dot", i), i == page ? "tab.side.on" : "tab.side.off");
      const std::string icon = art + pages[i].icon + ".png";
      const bool isDrawn = findPicture(icon);
      showIf(isDrawn, nth("page icon", i));
      if (isDrawn) picture(nth("page icon", i), icon);
    }
    writeDrawn(*this, "title", "合成", {"hecheng/" + categories[category].icon});
  }
  void showTab(const Tab& tab, Tag button, Tag name, Tag dot, std::string_view look) const {
    showIf(!tab.name.empty(), button);
    widget<Image>(button)->wear(look);
    // The colour follows the end of the look's name, so looks for chosen tabs must end in ".on".
    write(name, markup(22, look.ends_with(".on") ? COLOR_RICH::Yellow : COLOR_RICH::White, tab.name));
    showIf(tab.dot, dot);
  }

  std::vector<Line> linesNow() const {
    // The map puts the groups in the order of their numbers. Its pointers lead into `offers`,
    // which must not change while the lines are made.
    std::map<int, std::vector<const Offer*>> groups;
    for (const Offer& offer : offers)
      if (offer.category == category && offer.page == page) groups[offer.group].push_back(&offer);
    std::vector<Line> lines;
    for (const auto& [each, its] : groups) {
      const Offer& first = *its[0];
      // A chosen chain counts as open even when `expanded` is false, because its heading is its
      // only line.
      const bool isOpen = each == group && (expanded || first.chain);
      lines.push_back({.group = each,
                       .caption = first.chain ? first.chain->name : std::string(first.recipe.row["3级页签名称"]),
                       .canBeMade = std::ranges::any_of(its, &Offer::canBeMade),
                       .chosen = isOpen,
                       .isChain = first.chain.has_value()});
      if (!isOpen || first.chain) continue;
      for (const Offer* offer : its)
        lines.push_back(
            {.group = each, .recipe = offer->recipe, .canBeMade = offer->canBeMade, .chosen = recipe.shows(offer->recipe)});
    }
    return lines;
  }
  void showLines() {
    const std::function<void(const Line&)> tap = [this](const Line& line) { tapped(line); };
    list("lines").renew<LineRow>(linesNow(), {.gap = 4}, tap);
  }

  // One chain makes the whole category one of chains, so chains and single recipes shouldn't share
  // a category. The answer depends on `offers` being filled.
  bool isOfChains(int wanted) const {
    return std::ranges::any_of(offers, [wanted](const Offer& offer) { return offer.chain && offer.category == wanted; });
  }
  // Empty if the open group has no chain. ChainView accepts that.
  std::optional<RecipeChain> chainNow() const {
    for (const Offer& offer : offers)
      if (offer.chain && offer.category == category && offer.page == page && offer.group == group) return offer.chain;
    return {};
  }

  // The picker's callback uses the recipe view of this page, so the picker must not outlive it.
  void closed() override { closePiecePicker(); }

  std::vector<Offer> offers;
  // Tabs count from 1, so 0 means that nothing is open yet. It stays so if there are no offers.
  int category = 0, page = 0, group = 0;
  bool expanded = true;  // whether the group is open
  bool hadCard = hasMonthCard();
  RecipeView recipe{*this};
  ChainView chain{*this};
};

Slot<ComposeNewItem> screen{[] { return UI_ComposeNewItem(); }};

const FunctionOpener opener{features::synthesis, [](auto, auto item) { return UI_ComposeNewItem(item); }};
// Chains don't light this dot, though they do light the dots on the page.
const RedDot dot{"g_bCanCompose", [] {
                   return FunctionOpen.GetbOpenByFunctionId(features::synthesis) &&
                          std::ranges::any_of(allRecipes(), &Recipe::canBeMade);
                 }};

}  // namespace

NodeRef UI_ComposeNewItem(std::optional<int> itemId) { return screen.open(itemId); }
void CloseUI_ComposeNewItem() { screen.close(); }
