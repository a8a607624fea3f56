// Bonds between treasures. Decomposing a treasure lights its slot in the bond, and lit slots unlock bonuses.
#include <algorithm>
#include <array>

#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/flow.h"
#include "screens/forge.h"
#include "screens/god_weapons.h"
#include "screens/god_weapons/pages.h"
#include "screens/items.h"
#include "screens/kit/part.h"
#include "state/god_weapons.h"

namespace {

std::string artOf(const TableRow& bond) { return "res/UIEditor/Ostrel/shenbingtianqi/" + bond["名称图片ID"] + ".png"; }

struct Shown {
  int bond;
  bool chosen;
};
class BondRow : public Row<Shown> {
 public:
  explicit BondRow(const std::function<void(int)>& choose) : Row("神兵羁绊3") {
    onTap("choose", [this, choose] { choose(entry().bond); });
  }
  void draw(const Shown& shown) override {
    const TableRow bond = mydb_shenbingtianqi_tbl[shown.bond];
    write("name", markup(22, "246-208-162-255", bond["羁绊名称"]));
    picture("art", artOf(bond));
    widget<Image>("choose")->wear(shown.chosen ? "row.on" : "row.off");
    showIf(MagicWeapon.IsAddRedTips(shown.bond), "dot");
  }
};

class BondSlot : public Widgets {
 public:
  // Fixes the slot's treasure for the life of the object; choose builds new slots for another
  // bond. A slot without a treasure gets the lock and a note, but no tap handler.
  BondSlot(int bond, int index) : Widgets("神兵羁绊2"), bond(bond), index(index) {
    const std::vector<int> items = MagicWeapon.GetItems(bond);
    // Slots count from 1 and items from 0. With five items, slot 5 takes items[4] and slot 6 gets
    // 0, which means locked.
    treasure = index <= std::ssize(items) ? items[index - 1] : 0;
    show({"lock"}, !treasure);
    hide({"dot"});
    if (!treasure) {
      write("name", markup(20, COLOR_RICH::Gray, "后续版本开启"));
      return;
    }
    picture("model", treasurePicture(treasure));
    // Stays off until fly has brought the slot home, so it can't be tapped on the way.
    widget("model")->setTouchable(false);
    onTap("model", [this] { PushUI(UI_baseEquipMain(treasure)); });
    draw();
  }

  // Refreshes what can change while the bond stays chosen: light, count and dot. Locked slots keep
  // what the constructor wrote.
  void draw() const {
    if (!treasure) return;
    const bool lit = MagicWeapon.GetIsShine(bond, index);
    (lit ? FUN_Shader_MIZI : FUN_Shader_HD)(widget("model"));
    write("name", markup(20, lit ? COLOR_RICH::Yellow : COLOR_RICH::Gray, itemName(treasure)));
    write("number", markup(20, lit ? COLOR_RICH::Green : COLOR_RICH::Gray,
                           std::to_string(MagicWeapon.GetNum(bond, index)) + "/" + std::to_string(MagicWeapon.GetLevel(bond))));
    showIf(MagicWeapon.isWanted(bond, index), "dot");
  }

  // Lets the slot fly to its place, where it then hovers.
  void fly(Vec2 from, Vec2 by) const {
    Node& slot = root();
    // Has to be read before the slot moves to its starting point, or the flight would end there.
    const Vec2 home = slot.position();
    slot.setPosition(from);
    slot.setScale(0.3f);
    slot.run(scaleTo(0.5f, 1).ease(Ease::exponentialInOut));
    // Runs beside the scaling: after 0.5 seconds the slot has its full size and is at the halfway
    // point, and 0.4 seconds later it is home.
    slot.run(sequence(
        {moveTo(0.5f, by).ease(Ease::exponentialInOut), moveTo(0.4f, home).ease(Ease::exponentialInOut), call([this] {
           widget("model")->setTouchable(treasure);
           widget("model")->run(repeated(
               sequence({moveBy(1, {0, 10}).ease(Ease::sineInOut), moveBy(1, {0, -10}).ease(Ease::sineInOut)}), forEver));
         })}));
  }

 private:
  const int bond, index;
  int treasure = 0;  // 0: not available yet
};

class InsideMagicJiban : public Page {
 public:
  InsideMagicJiban() : Page("神兵羁绊1") {
    onTap("decompose", [this] {
      PushUI(UI_DecomposeMain(MagicWeapon.GetCanFJEquip(bond), whileOpen([this] {
                                // Choosing the same bond again builds new slots, so they fly in
                                // once more.
                                if (bond) choose(bond);
                              })));
    });
    for (Event<>* change : {&itemsChanged, &treasuresChanged}) listen(*change, [this] { update(); });
    const std::vector<int> bonds = MagicWeapon.GetAllFetterIds();
    if (!bonds.empty()) choose(bonds.front());
  }

  void update() override {
    // No bond is chosen if GetAllFetterIds gave none, and the lookups below need a real ID.
    if (!bond) return;
    std::vector<Shown> rows;
    for (const int other : MagicWeapon.GetAllFetterIds()) rows.push_back({other, other == bond});
    list("bonds").renew<BondRow>(rows, {.gap = 5}, std::function([this](int tapped) { choose(tapped); }));
    // Draws the slots in place instead of building new ones, so a change of items doesn't start
    // the flight again.
    for (const auto& slot : slots) slot->draw();

    const TableRow row = mydb_shenbingtianqi_tbl[bond];
    const int level = MagicWeapon.GetLevel(bond), lit = MagicWeapon.GetPlannedSpeed(bond);
    write("title", markup(24, COLOR_RICH::Yellow, row["羁绊名称"] + "lv." + std::to_string(level)));
    picture("badge", "res/UIEditor/Ostrel/zuoqi/" + std::to_string(level) + "jie.png");
    picture("name art", artOf(row));
    int line = 0;
    // Writes the highest reached tier in green and those above it in grey. If the tiers were 2, 4
    // and 6 with 4 lit, tier 2 would be skipped, 4 green and 6 grey, which takes two lines. This
    // relies on bondTiers being in rising order.
    for (std::size_t i = 0; i < std::size(bondTiers); ++i) {
      const int pieces = bondTiers[i];
      const bool reached = lit >= pieces;
      if (reached && i + 1 < std::size(bondTiers) && lit >= bondTiers[i + 1]) continue;  // the next tier replaces this one
      char bonus[16];
      std::snprintf(bonus, sizeof bonus, "%.2f", static_cast<double>(bondGives(bond, level, pieces)) / 100);
      // The displayed count grows by six per level: tier 4 at level 3 reads 4 + 6 * 2 = 16. The
      // bonus comes in hundredths of a percent, so 250 reads 2.50%.
      write(nth("tier", line++), markup(22, reached ? COLOR_RICH::Green : COLOR_RICH::Gray,
                                        "羁绊" + std::to_string(pieces + 6 * (level - 1)) + "件属性：" +
                                            std::string(AffixexToAttrTypeStr[row["属性类型|AttrType"]]) + " " + bonus + "%"));
    }
    // Empties lines that an earlier draw may have filled, since fewer tiers are shown as more are
    // reached.
    for (; line < std::ssize(bondTiers); ++line) write(nth("tier", line), "");
    write("description", MagicWeapon.isComplete(bond)
                             ? markup(20, COLOR_RICH::Red, "该阵法在当前版本的羁绊属性已达到上限，敬请期待后续版本")
                             : markup(20, COLOR_RICH::Green, "分解指定宝物可激活对应的属性，全部激活后可进阶。"));
  }

 private:
  // Replaces the slots, lays them out and sends them from the side of the grid through its centre,
  // then draws the rest. The arranging has to come before the flight, because fly takes the
  // current position as home.
  void choose(int chosen) {
    bond = chosen;
    const Ref<Flow> grid = widget<Flow>("slots");
    for (int i = 0; i < std::ssize(slots); ++i) {
      if (slots[i]) slots[i]->root().remove();
      slots[i] = std::make_unique<BondSlot>(bond, i + 1);
      addPart(grid, *slots[i]);
    }
    grid->arrange();
    const Vec2 centre = grid->centre();
    for (const auto& slot : slots) slot->fly({grid->size().width, 0}, centre);
    update();
  }

  int bond = 0;
  std::array<std::unique_ptr<BondSlot>, TreasureBonds::slots> slots;
};

Slot<InsideMagicJiban> page{inGodWeaponHub(GodWeaponTab::bonds)};
// The level test keeps a bond at its highest level from raising this dot.
const RedDot dot{"g_InsideMagicHasRedTips", [] {
                   return std::ranges::any_of(MagicWeapon.GetAllFetterIds(), [](int bond) {
                     return MagicWeapon.GetLevel(bond) < TreasureBonds::highestLevel && MagicWeapon.IsAddRedTips(bond);
                   });
                 }};

}  // namespace

NodeRef UI_InsideMagicJiban() { return page.open(); }
void CloseUI_InsideMagicJiban() { page.close(); }
