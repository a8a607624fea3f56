// Gilds weapons in the bag, for dragon steel.
#include <algorithm>
#include <cmath>

#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/forge.h"
#include "screens/god_weapons.h"
#include "screens/god_weapons/pages.h"
#include "screens/items.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/percent.h"
#include "state/function_gate.h"
#include "state/god_weapons.h"
#include "world/roles.h"

namespace {

constexpr Ink green{20, COLOR_RICH::Green}, paleGold{20, COLOR_RICH::PaleGold};

// Returns the rows for the hero's job, linked weapons included.
std::vector<TableRow> ofHisClass() {
  std::vector<TableRow> rows;
  for (const TableRow row : mydb_goldweapon_tbl)
    if (row["职业"] == PlayerPool.getHero()->job) rows.push_back(row);
  return rows;
}

// Returns the weapons for the list. Others are linked to one of these and gilded through it.
std::vector<TableRow> goldWeapons() {
  std::vector<TableRow> rows = ofHisClass();
  // Rows with 0 or less in this column are the linked ones, which get no place in the list.
  std::erase_if(rows, [](const TableRow& row) { return row["是否关联"] <= 0; });
  std::ranges::sort(rows, {}, [](const TableRow& row) { return int(row["序列"]); });
  return rows;
}

struct Shown {
  TableRow weapon;
  bool chosen;
};
class WeaponRow : public Row<Shown> {
 public:
  explicit WeaponRow(const std::function<void(const TableRow&)>& choose) : Row("黄金武器1") {
    onTap("choose", [this, choose] { choose(entry().weapon); });
  }
  void draw(const Shown& shown) override {
    iconIn(widget("icon")).setItemDataByCItem({.dwBaseID = shown.weapon.key(), .EatLevel = 1});
    iconIn(widget("icon")).setTouchable(false);
    write("name", markup(22, COLOR_RICH::Yellow, shown.weapon["物品名称"]));
    widget<Image>("choose")->wear(shown.chosen ? "row.on" : "row.off");
    showIf(canGild(shown.weapon), "dot");
  }
};

// Shows the chosen weapon, what gilding makes of it and the price. The constructor, changes of
// items and taps in the list all go through update, which derives the page from the chosen row and
// the bag.
class GoldWeapon : public Page {
 public:
  GoldWeapon() : Page("黄金武器") {
    write("notes", paleGold("土豪金武器保留") + green("套装属性") + paleGold("\n只有") + green("背包中") +
                       paleGold("武器才能镀金\n分解土豪金武器") + green("全额返还") + paleGold(itemName(dragonSteel)));
    write("steel name", itemName(dragonSteel));
    onTap("decompose", [] { PushUI(UI_DecomposeMain()); });
    onTap("more steel", [] { PushUI(UI_BagItem_GainAll(dragonSteel)); });
    // Lets the picture sway around the place it had when the page was built, up to 9 either way,
    // in about 6.3 seconds, the period of the sine. Adding to this fixed place and not to the
    // current one keeps the picture from drifting away.
    every(everyFrame, [this, art = widget("weapon art"), rest = widget("weapon art")->position()](float seconds) {
      shownFor += seconds;
      art->setPosition(rest + Vec2{0, 9 * std::sin(shownFor)});
    });
    listen(itemsChanged, [this] { update(); });
    update();
  }

  void update() override {
    const std::vector<TableRow> weapons = goldWeapons();
    showIf(!weapons.empty(), "growth");
    // Leaves here without weapons, because the code below reads columns of the chosen row.
    if (weapons.empty()) return list("weapons")->clear();
    // The row is empty until the first weapon is found. Later updates keep the player's choice.
    if (!chosen) chosen = weapons[0];
    std::vector<Shown> rows;
    // The rows are fetched anew in each update, so they are compared by key.
    for (const TableRow& weapon : weapons) rows.push_back({weapon, weapon.key() == chosen.key()});
    list("weapons").renew<WeaponRow>(rows, {.gap = 6}, std::function([this](const TableRow& weapon) {
                                       chosen = weapon;
                                       // Starts the sway again from the middle, since the sine of
                                       // 0 is 0.
                                       shownFor = 0;
                                       update();
                                     }));
    write("steel", FormatPayNum(PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(dragonSteel)));
    constexpr std::string_view folder = "res/UIEditor/Ostrel/goldwuqi/";
    picture("name art", folder + chosen["美术字ID"] + ".png");
    picture("weapon art", folder + chosen["美术图ID"] + ".png");

    // Shows the weapon that will be used up: the chosen one, or one that is linked to it.
    const std::optional<ItemRecord> weapon = weaponToGild(chosen);
    // If a linked weapon will be used up, its own ID gives the name and the first cost. With none
    // in the bag the chosen weapon is shown instead, and allowed is false.
    const int used = weapon ? weapon->dwBaseID : int(chosen.key());
    const TableRow result = gildedAs(chosen);
    const Attributes adds = getAttrsByStr(result["属性"]);
    std::string added;
    for (const auto& [type, value] : adds)
      added += markup(22, COLOR_RICH::White, std::string(AffixexToAttrTypeStr[type]) + "\t:\t") +
               markup(22, COLOR_RICH::Green, "+" + exactValue(type, value) + "\n");
    // The power is measured on the record from the bag if there is one, otherwise on a plain
    // record. The gain is what the added attributes are worth by themselves.
    growth.draw({.now = itemName(used),
                 .next = std::string(shownName(result["物品名称"])),
                 .then = adds,
                 .power = EquipInfo.getEquipAttack(weapon.value_or(ItemRecord{.dwBaseID = used})),
                 .gain = calculateAttackByAttrs(adds),
                 .costs = {{used, 1}, {dragonSteel, result["数量"].integer()}},
                 .tells = added,
                 .allowed = weapon.has_value()});
    // Follows growth.draw, as the count below does, so that its drawing can't replace them.
    iconIn(growth.widget("icon2"), 0.7f).setItemData(result["材料"]);
    // Not the number in the bag, because weapons that are gilded already don't count.
    growth.write("cost1", markup(20, weapon ? COLOR_RICH::White : COLOR_RICH::Red, weapon ? "1/1" : "0/1"));
  }

 private:
  // Looks for the weapon again, because the bag may have changed since the panel was drawn. The
  // request names the single item by i64ItemID, not the kind of weapon.
  void gild() {
    const std::optional<ItemRecord> weapon = weaponToGild(chosen);
    if (!weapon) return;
    // Keeps the key from the time of asking, because the answer comes later and the choice may
    // have changed by then.
    SendMsg_20_74(weapon->i64ItemID).whenEnded(whileOpen([this, asked = chosen.key()](bool isGilded) {
      if (isGilded && chosen.key() == asked) celebrateGrowth(widget("weapon art"), 45069);  // unless another is chosen
    }));
  }

  TableRow chosen;
  float shownFor = 0;  // for how many seconds the chosen weapon has been shown
  GrowthPanel growth{*this, "growth", {.act = "镀 金", .hint = "只有背包中武器才能镀金"}, [this] { gild(); }};
};

Slot<GoldWeapon> page{inGodWeaponHub(GodWeaponTab::gilding)};
// Asks about all weapons of the class, not just the listed ones, and about none while the feature
// is closed, since && stops at the first false.
const RedDot dot{"g_GoldweaponState", [] {
                   return FunctionOpen.GetbOpenByFunctionId(features::gilding) && std::ranges::any_of(ofHisClass(), canGild);
                 }};

}  // namespace

NodeRef UI_GoldWeapon() { return page.open(); }
void CloseUI_GoldWeapon() { page.close(); }
