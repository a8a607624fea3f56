/*
 * Shows the wardrobe, one category of looks at a time, beside a figure of the hero. Each update()
 * rebuilds the rows from the table and from WardrobeInfo, and runs after a change of the wardrobe,
 * of the hero or of the tab. Taps in a row put a look on or off, or open the pages for its suit
 * and for switching looks. Apart from the page, the file keeps a red dot for looks that the bag
 * can add or raise, and tells the player of each look collected.
 */
#include "screens/wardrobe.h"

#include <algorithm>

#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/kit/button_words.h"
#include "screens/kit/hero_figure.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/tabs.h"
#include "state/items.h"
#include "state/wardrobe.h"
#include "world/roles.h"

namespace {

constexpr Ink gray{18, COLOR_RICH::Gray}, green{18, COLOR_RICH::Green};

// In the order of the captions of `tabs`, because the chosen tab is the index here.
constexpr int categories[] = {YG_FASHION, YG_WING, YGT_SHENWU, wholeLooks};

struct Owned {
  TableRow row;
  bool worn;
};

class LookRow : public Row<Owned> {
 public:
  LookRow() : Row("衣柜外观") {
    // One button for both directions: it asks for the opposite of what the row shows, so a worn
    // look comes off.
    onTap("wear", [this] { showLook(item(), !entry().worn); });
    onTap("suit", [this] { PushUI(UI_HeroTitleTips(item())); });
    onTap("change", [this] { PushUI(UI_HeroTitle_ChangeAni(entry().row["分类"], item())); });
  }
  void draw(const Owned& look) override {
    const bool owned = WardrobeInfo->IsHasMountOrWing(item());
    const int tier = WardrobeInfo->tierOf(item());
    iconIn(widget("icon")).setItemData(item());
    widget("icon")->setLook(owned ? Look::plain : Look::grey);
    write("look", markup(22, itemColour(item()), itemName(item())));
    // Three states: not owned, owned with tier 0 and so not activated, or active with its tier.
    // Wearing and changing need at least tier 1.
    write("tier", !owned ? gray("未获得") : tier ? green(std::to_string(tier) + "阶") : gray("未激活"));
    grey("wear", tier == 0);
    writeOnButton(*this, "wear", "wear text", look.worn ? "卸下" : "穿戴");
    const int category = look.row["分类"];
    showIf(tier > 0 && (category == YG_FASHION || category == YGT_SHENWU), "change");
  }

 private:
  int item() const { return entry().row["物品ID"]; }
};

class HeroTitle : public Page {
 public:
  HeroTitle() : Page("衣柜") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    listen(wardrobeChanged, [this] { update(); });
    listen(heroChanged, [this] { update(); });
    update();
  }

  void update() override {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    std::vector<Owned> rows;
    // Filled in step with `rows`, so that an index in `listed` is also the row in the list.
    // choose() relies on that.
    listed.clear();
    for (const TableRow row : mydb_yigui_tbl)
      if (row["分类"] == categories[tabs.chosen()]) {
        const auto worn = WardrobeInfo->worn.find(slotOf(row));
        listed.push_back(row);
        rows.push_back({row, worn != WardrobeInfo->worn.end() && row["物品ID"] == worn->second});
      }
    list("looks").renew<LookRow>(std::move(rows), {.gap = 8});
    write("hero name", plainText(hero->strName));
    standUp(*hero, EquipInfo.getWearedEquipNoTreasure(), widget("figure"));
  }

  // Does nothing for a category that has no tab.
  void choose(int category, int index) {
    const auto found = std::ranges::find(categories, category);
    if (found == std::end(categories)) return;
    tabs.choose(static_cast<int>(found - std::begin(categories)));
    // Has to come before the search, so that `listed` holds the looks of the new category.
    update();
    for (int row = 0; row < std::ssize(listed); ++row)
      if (listed[row]["索引ID"] == index) list("looks")->toRow(row);
  }

 private:
  std::vector<TableRow> listed;
  Tabs tabs{*this, Tag("categories"), {"时装", "光翼", "神武", "幻身"}, [this](int) {
              list("looks")->toStart();
              update();
            }};
};

Slot<HeroTitle> page;

// Shown if a look in the bag can be added to the wardrobe, or can raise the tier of one there.
const RedDot dot{"g_HeroTitleRedState", [] {
                   // Asks for the tier after the present one: a look at tier 0 needs a tier 1, and
                   // one at tier 2 a tier 3. At the highest tier there is none, so spare items in
                   // the bag cause no dot.
                   for (const TableRow look : mydb_yigui_tbl)
                     if (const int item = look["物品ID"];
                         !PackageInfo.getUsable(item).empty() && hasTier(item, WardrobeInfo->tierOf(item) + 1))
                       return true;
                   return false;
                 }};

// Independent of the page, so the message also appears while the wardrobe is closed. Tier 1 means
// a new look, and a higher one that it was raised.
const Listening collected = lookCollected.listen([](int item, int tier) {
  PushMsg(markup(22, itemColour(item), itemName(item)) +
          markup(22, COLOR_RICH::White, tier > 1 ? "在衣柜中升至" + std::to_string(tier) + "阶" : "已收入衣柜"));
});

}  // namespace

NodeRef UI_heroTitle() { return page.open(); }
void showWardrobeLook(int category, int index) {
  if (page) page->choose(category, index);
}
