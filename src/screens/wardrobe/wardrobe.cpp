#include "screens/wardrobe.h"

#include <algorithm>

#include "base/roles.h"
#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/tabs.h"
#include "screens/role/hero_figure.h"
#include "state/items.h"
#include "state/wardrobe.h"

namespace {

constexpr int closeButton = 1, tabColumn = 2, looks = 3, stand = 4, name = 5;
constexpr int categories[] = {YG_FASHION, YG_WING, YGT_SHENWU, 8};

struct Owned {
  TableRow row;
  bool shown;
};

class LookRow : public Row<Owned> {
 public:
  LookRow() : Row("衣柜外观") {
    onTap(4, [this] { showLook(item()); });
    onTap(5, [this] { PushUI(UI_HeroTitleTips(item())); });
    onTap(6, [this] { PushUI(UI_HeroTitle_ChangeAni(entry().row["分类"], item())); });
  }
  void draw(const Owned& look) override {
    const bool owned = WardrobeInfo->IsHasMountOrWing(item());
    const int tier = WardrobeInfo->tierOf(item());
    iconIn(widget(1)).setItemData(item());
    widget(1)->setLook(owned ? Look::plain : Look::grey);
    write(2, markup(22, itemColour(item()), itemName(item())));
    write(3, !owned ? markup(18, COLOR_RICH::Gray, "未获得")
             : tier ? markup(18, COLOR_RICH::Green, std::to_string(tier) + "阶")
                    : markup(18, COLOR_RICH::Gray, "未激活"));
    grey(4, tier == 0);
    write(7, look.shown ? "卸下" : "穿戴");
    const int category = look.row["分类"];
    showIf(tier > 0 && (category == YG_FASHION || category == YGT_SHENWU), 6);
  }

 private:
  int item() const { return entry().row["物品ID"]; }
};

class HeroTitle : public Page {
 public:
  HeroTitle() : Page("衣柜") {
    hideHud();
    onTap(closeButton, Sound::close, [this] { close(); });
    listen(wardrobeChanged, [this] { update(); });
    listen(heroChanged, [this] { update(); });
    update();
  }

  void update() override {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    std::vector<Owned> rows;
    for (const TableRow row : mydb_yigui_tbl)
      if (row["分类"] == categories[tabs.chosen()]) {
        const auto shown = hero->Yigui.find(slotOf(row));
        rows.push_back({row, shown != hero->Yigui.end() && shown->second == row.key()});
      }
    list(looks).renew<LookRow>(std::move(rows), {.gap = 8});
    write(name, plainText(hero->strName));
    if (hero->Yigui == figureShows) return;
    figureShows = hero->Yigui;
    standUp(*hero, EquipInfo.getWearedEquipNoTreasure(), widget(stand));
  }

  void choose(int category) {
    const auto found = std::ranges::find(categories, category);
    if (found == std::end(categories)) return;
    tabs.choose(static_cast<int>(found - std::begin(categories)));
    update();
  }

 private:
  std::map<int, int> figureShows{{-1, 0}};
  Tabs tabs{*this, tabColumn, {"时装", "光翼", "神武", "幻身"}, [this](int) { update(); }};
};

Slot<HeroTitle> page;

}  // namespace

NodeRef UI_heroTitle() { return page.open(); }
void showWardrobeTab(int category) {
  if (page) page->choose(category);
}
