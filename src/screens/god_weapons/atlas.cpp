// Lists all treasures of the game by kinds, with their effects.
#include <algorithm>

#include "base/screen.h"
#include "screens/god_weapons.h"
#include "screens/god_weapons/pages.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/percent.h"
#include "screens/kit/tabs.h"
#include "state/bosses.h"
#include "state/god_weapons.h"

namespace {

// Writes the listed maxima as a range that starts at half the value, rounded down, so 101 becomes
// "50-101". Other types go to exactValue.
std::string valueText(int type, std::int64_t value) {
  constexpr int ranges[] = {ATAT_PHYDC_MAX,  ATAT_MAGICDC_MAX,  ATAT_DAODC_MAX,
                            ATAT_PHYDEF_MAX, ATAT_MAGICDEF_MAX, ATAT_DAODEF_MAX};
  if (std::ranges::count(ranges, type)) return std::to_string(value / 2) + "-" + std::to_string(value);
  return exactValue(type, value);
}

using Attribute = std::pair<int, std::int64_t>;
class AttributeRow : public Row<Attribute> {
 public:
  AttributeRow() : Row("宝物属性") {}
  void draw(const Attribute& attribute) override {
    const auto& [type, value] = attribute;
    // Negative luck appears as a curse without its sign, so luck -3 reads 诅咒 3. The same flag
    // picks both the name and the number, which have to agree.
    const bool curse = type == ATAT_LUCK && value < 0;
    write("name", curse ? "诅咒" : AffixexToAttrTypeStr[type]);
    write("value", markup(20, COLOR_RICH::Green, curse ? std::to_string(-value) : valueText(type, value)));
  }
};

struct Shown {
  int treasure;
  bool chosen;
};
class TreasureRow : public Row<Shown> {
 public:
  explicit TreasureRow(const std::function<void(int)>& choose) : Row("神兵羁绊4.5") {
    onTap("choose", [this, choose] { choose(entry().treasure); });
  }
  void draw(const Shown& shown) override {
    iconIn(widget("icon"), 0.9f).setItemData(shown.treasure);
    iconIn(widget("icon"), 0.9f).setTouchable(false);
    write("name", markup(20, itemColour(shown.treasure), itemName(shown.treasure)));
    const NodeRef mark = widget("chosen");
    mark->setVisible(shown.chosen);
    // A mark drawn before may still be fading, so its action is stopped and its opacity restored
    // first. Without the stop two fades could run together, and without the reset the mark could
    // start half transparent.
    mark->stopActions();
    mark->setOpacity(255);
    if (shown.chosen) mark->run(repeated(sequence({fadeOut(2), fadeIn(2)}), forEver));
  }
};

class InsideMagicTresuer : public Page {
 public:
  InsideMagicTresuer() : Page("神兵羁绊4") {
    onTap("ways", [] {
      send_msg_2_11();
      CloseUI_MagicWeaponMain();
    });
    FUN_Shader_MIZI(widget("model"));
    widget("model")->run(
        repeated(sequence({moveBy(1, {0, 20}).ease(Ease::sineInOut), moveBy(1, {0, -20}).ease(Ease::sineInOut)}), forEver));
    // Members are built before the constructor's body runs, so the tabs and the vector of
    // treasures can be used here.
    chooseKind(0);
  }

 private:
  // Gathers the items for the kind's equipment position and drops those without a row in
  // mydb_shenbingtujian_tbl, because choose reads the name art from there. The list is cleared at
  // once, since an empty kind never gets to choose and would otherwise keep the rows of the former
  // kind.
  void chooseKind(int kind) {
    treasures = PackageInfo.getItemsFromDBEquip(treasureKinds[kind].position);
    std::erase_if(treasures, [](int treasure) { return !mydb_shenbingtujian_tbl.has(treasure); });
    list("treasures").clear();
    show({"treasure", "details"}, !treasures.empty());
    if (!treasures.empty()) choose(treasures.front());
  }

  // Draws the rows again to move the chosen mark, then fills in the details. It expects a treasure
  // that has passed the filter in chooseKind.
  void choose(int treasure) {
    std::vector<Shown> rows;
    for (const int other : treasures) rows.push_back({other, other == treasure});
    list("treasures").renew<TreasureRow>(rows, {.gap = 8}, std::function([this](int tapped) { choose(tapped); }));

    picture("model", treasurePicture(treasure));
    picture("name art", "res/img/zhuangbeipiao/" + mydb_shenbingtujian_tbl[treasure]["宝物美术字ID"] + ".png");
    write("name", markup(26, COLOR_RICH::White, itemName(treasure)));
    // The record holds nothing but the base ID, so the power is that of a plain piece, not of one
    // the hero owns. The attributes below are found the same way.
    write("power", std::to_string(EquipInfo.getEquipAttack({.dwBaseID = treasure})));
    list("effect").write(mydb_item_base_tbl[treasure]["特殊效果描述|specialeffects"]);
    const Attributes gives = EquipInfo.attributesOf({.dwBaseID = treasure});
    list("attributes").show<AttributeRow>(std::vector<Attribute>(gives.begin(), gives.end()), {.gap = 4});
  }

  Tabs kinds{*this, Tag("kinds"), treasureKindNames(), [this](int kind) { chooseKind(kind); }};
  std::vector<int> treasures;  // those of the chosen kind
};

Slot<InsideMagicTresuer> page{inGodWeaponHub(GodWeaponTab::atlas)};

}  // namespace

NodeRef UI_InsideMagicTresuer() { return page.open(); }
void CloseUI_InsideMagicTresuer() { page.close(); }
