/*
 * Shows one screen with a row of tabs, each of which holds another screen, and ties it to the
 * function openers and to the dot on the HUD icon. One table describes the tabs, and the position
 * of a row in it serves as the tab number everywhere here. UI_MagicWeaponMain settles on a tab
 * that may be shown, the slot builds the page, and the page opens a tab's content when the tab is
 * first chosen. Tabs and icon get their dots from the same check, so they agree.
 */
#include <algorithm>
#include <array>

#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/sound.h"
#include "screens/forge.h"
#include "screens/god_weapons.h"
#include "screens/god_weapons/pages.h"
#include "screens/items.h"
#include "screens/kit/tabs.h"
#include "screens/shop.h"
#include "state/cards.h"
#include "state/decomposition.h"
#include "state/function_gate.h"
#include "state/god_weapons.h"
#include "world/roles.h"

namespace {

bool hasSpareCards() { return hasSpare(DecomposeKind::card); }
// Registered under the name that the cards row in the table below refers to, so that tab lights up
// for spare cards as well as for the dot of the list inside it.
const RedDot codexDot{"UpdateUI_MagicWeaponMainOstrelCardRed",
                      [] { return hasSpareCards() || hasRedDot("Refresh_OstrelCardLeftListRedHot"); }};

// The order of the rows is the order of the tabs, and `opened` uses the same positions.
constexpr struct {
  GodWeaponTab tab;
  std::string_view name;
  FunctionId function;  // the function that has to be open for it
  const char* redDot;
  NodeRef (*open)();
  void (*close)();
} pages[] = {
    {GodWeaponTab::cards, "Ostrel图鉴", features::cards, "UpdateUI_MagicWeaponMainOstrelCardRed", UI_OstrelCard,
     CloseUI_OstrelCard},
    {GodWeaponTab::refining, "宝物神炼", features::treasureRefining, "g_RefineMainStatus", UI_TreasureUpgrade,
     CloseUI_TreasureUpgrade},
    {GodWeaponTab::bonds, "宝物羁绊", features::treasureRefining, "g_InsideMagicHasRedTips", UI_InsideMagicJiban,
     CloseUI_InsideMagicJiban},
    {GodWeaponTab::gilding, "神兵镀金", features::gilding, "g_GoldweaponState", UI_GoldWeapon, CloseUI_GoldWeapon},
    {GodWeaponTab::atlas, "宝物图鉴", features::none, "", UI_InsideMagicTresuer, CloseUI_InsideMagicTresuer},
    {GodWeaponTab::cells, "宝物提炼", features::none, "g_InsideMagicExtractRedTips", UI_InsideMagicExtract,
     CloseUI_InsideMagicExtract},
};
constexpr int count = std::size(pages);

// A page without a function is open from the start; the gate is asked only about the others.
bool isOpen(int page) { return !pages[page].function || FunctionOpen.GetbOpenByFunctionId(pages[page].function); }
// A page that isn't open shows no dot, so neither its tab nor the icon calls the player to
// something out of reach.
bool hasDot(int page) { return isOpen(page) && hasRedDot(pages[page].redDot); }

std::vector<std::string_view> names() {
  std::vector<std::string_view> names;
  for (const auto& page : pages) names.push_back(page.name);
  return names;
}

class MagicWeaponMain : public Page {
 public:
  explicit MagicWeaponMain(GodWeaponTab first) : Page("神兵羁绊") {
    hideHud();
    onTap("close", [this] { close(); });
    for (const Tag part : {Tag("coin"), Tag("more gold")}) onTap(part, [] { PushUI(UI_BagItem_GainAll(GRT_GOLD)); });
    for (const Tag part : {Tag("ingot"), Tag("more ingots")}) onTap(part, [] { PushUI(UI_payMain()); });
    // Collects the ids and builds the decomposition screen before the hub closes, and pushes it
    // afterwards from a local variable, so nothing after close() needs this page. The callback
    // handed over leads back to the cards tab.
    onTap("decompose", [this] {
      std::vector<std::int64_t> spare;
      for (const ItemRecord& card : autoGetDecomposeEquip(DecomposeKind::card)) spare.push_back(card.i64ItemID);
      const NodeRef screen = UI_DecomposeMain(spare, [] { PushUI(UI_MagicWeaponMain(GodWeaponTab::cards)); });
      close();
      PushUI(screen);
    });
    for (Event<>* change : {&itemsChanged, &heroChanged, &treasuresChanged, &functionsChanged})
      listen(*change, [this] { update(); });
    // This event passes two numbers, so it can't join the loop over the events without arguments.
    listen(hasGrown, [this](int, int) { update(); });
    PlayOnlyOneEffect("res/sound/baowutujian.mp3");
    // Tabs are chosen by position, so the wanted tab is first looked up in the table.
    for (int page = 0; page < count; ++page)
      if (pages[page].tab == first) tabs.choose(page);
    update();
    showPage(tabs.chosen());
  }

  void update() override {
    for (int page = 0; page < count; ++page) {
      tabs.show(page, isOpen(page));
      tabs.dot(page, hasDot(page));
    }
    showIf(hasSpareCards(), "decompose dot");
    write("gold", FormatPayNum(static_cast<double>(PlayerPool.getHero()->dwGold)));
    write("ingots", std::to_string(PlayerPool.getHero()->dwZhuGold));
  }

 private:
  // Opens a page once and keeps it, so returning to a tab only changes what is visible. The page
  // has to be in `opened` before the loop below can show it.
  void showPage(int chosen) {
    if (!opened[chosen]) {
      opened[chosen] = pages[chosen].open();
      widget("page")->add(Held<Node>(&*opened[chosen]));
      opened[chosen]->setCorner(0, 0);
    }
    for (int page = 0; page < count; ++page) opened[page]->setVisible(page == chosen);
    showIf(pages[chosen].tab == GodWeaponTab::cards, "decompose");
  }

  // Runs the close function of every row, also for tabs that were never chosen, so a new page's
  // close function must cope with a page that isn't open.
  void closed() override {
    for (const auto& page : pages) page.close();
  }

  Tabs tabs{*this, Tag("tabs"), names(), [this](int page) { showPage(page); }};
  std::array<NodeRef, count> opened;
};

// Goes through UI_MagicWeaponMain and not straight to the constructor, so the tab is checked here
// too.
Slot<MagicWeaponMain> hub{[] { return UI_MagicWeaponMain(); }};

const FunctionOpener openers[] = {{features::godWeapons, [] { return UI_MagicWeaponMain(); }},
                                  {features::gilding, [] { return UI_MagicWeaponMain(GodWeaponTab::gilding); }},
                                  {features::treasureRefining, [] { return UI_MagicWeaponMain(GodWeaponTab::refining); }},
                                  {features::cards, [] { return UI_MagicWeaponMain(GodWeaponTab::cards); }}};

// One open page with a dot is enough to light the icon.
bool waits() {
  for (int page = 0; page < count; ++page)
    if (hasDot(page)) return true;
  return false;
}
const IconDot dot{HudIcon::godWeapons, waits, itemsChanged, hasGrown, treasuresChanged, functionsChanged};

}  // namespace

// Falls back to the atlas when the tab has no row or its function is closed. The atlas row needs
// no function, so it can be shown at any time. A request for gilding before that function opens
// therefore ends at the atlas.
NodeRef UI_MagicWeaponMain(GodWeaponTab tab) {
  const auto page = std::ranges::find(pages, tab, [](const auto& page) { return page.tab; });
  const bool shown = page != std::end(pages) && isOpen(static_cast<int>(page - pages));
  return hub.open(shown ? tab : GodWeaponTab::atlas);  // a table may ask for a page that isn't open yet
}
void CloseUI_MagicWeaponMain() { hub.close(); }
// Closes the hub before opening it, because only the constructor of the page reads the wanted tab.
std::function<NodeRef()> inGodWeaponHub(GodWeaponTab tab) {
  return [tab] {
    CloseUI_MagicWeaponMain();
    return UI_MagicWeaponMain(tab);
  };
}
