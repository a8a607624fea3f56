// Cells in which the hero wears further treasures of each kind.
#include <algorithm>

#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/god_weapons.h"
#include "screens/god_weapons/pages.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/tabs.h"
#include "state/bosses.h"
#include "state/god_weapons.h"

namespace {

constexpr CostLine costLine{"cost icon", "cost text"};

struct Shown {
  int cell;
  bool open, chosen;
  // Empty when nothing is worn in the cell.
  std::optional<ItemRecord> worn;
};
class CellSlot : public Row<Shown> {
 public:
  explicit CellSlot(const std::function<void(const Shown&)>& tapped) : Row("宝物提炼格") {
    onTap("choose", [this, tapped] { tapped(entry()); });
  }
  // A locked cell shows the lock, an open and empty one the plus. An icon and a name appear when
  // something is worn.
  void draw(const Shown& shown) override {
    CItemIcon& icon = iconIn(widget("icon"));
    icon.setVisible(shown.worn.has_value());
    if (shown.worn) icon.setItemDataByCItem(*shown.worn);
    write("name", shown.worn ? markup(18, itemColour(*shown.worn), itemName(*shown.worn)) : "");
    showIf(!shown.open, "lock");
    showIf(shown.open && !shown.worn, "plus");
    showIf(shown.chosen, "chosen");
  }
};

class InsideMagicExtract : public Page {
 public:
  InsideMagicExtract() : Page("宝物提炼") {
    onTap("unlock", [this] {
      const auto [item, needed] = InsideMagicExtractInfo.price(position(), chosen);
      // The page doesn't mark the cell as open itself; update asks InsideMagicExtractInfo again
      // when items or treasures change. If too little is held, the player gets a message and the
      // ways to gain the item.
      if (heldOf(item) >= needed) return send_msg_QueryUnlockTreasureCell(position(), chosen);
      PushMsg("解锁道具不足");
      openGainOf(item);
    });
    onTap("ways", [] {
      send_msg_2_11();
      CloseUI_MagicWeaponMain();
    });
    for (Event<>* change : {&itemsChanged, &treasuresChanged}) listen(*change, [this] { update(); });
    chooseFirst();
  }

  void update() override {
    const Items worn = EquipInfo.getWearedTrearureEquip(position());
    std::vector<Shown> cells;
    // Cells count from 1, as btIndex does here, so the loop number can be compared with the worn
    // items directly. A cell without a match gets an empty optional.
    for (int cell = 1; cell <= InsideMagicExtractInfo.count(position()); ++cell) {
      const auto item = std::ranges::find(worn, cell, &ItemRecord::btIndex);
      cells.push_back({cell, InsideMagicExtractInfo.isOpen(position(), cell), cell == chosen,
                       item == worn.end() ? std::nullopt : std::optional(*item)});
    }
    list("cells").renew<CellSlot>(cells, {.gap = 16, .perLine = 5}, std::function([this](const Shown& cell) { tapped(cell); }));
    write("hint",
          markup(20, COLOR_RICH::Yellow, "解锁后可以穿戴【" + std::string(treasureKinds[kinds.chosen()].name) + "】类型的宝物"));
    // The chosen number is 1 even for a kind without cells, so the list is tested before isOpen is
    // asked about it.
    const bool locked = !cells.empty() && !InsideMagicExtractInfo.isOpen(position(), chosen);
    show({"cost", "unlock"}, locked);
    if (!locked) return;
    const auto [item, needed] = InsideMagicExtractInfo.price(position(), chosen);
    showCost(*this, costLine, {item, needed});
  }

 private:
  EquipPos position() const { return treasureKinds[kinds.chosen()].position; }

  // Also runs when the kind changes. The chosen number belongs to the former kind and may not
  // exist in the new one, so it goes back to 1 before update uses it.
  void chooseFirst() {
    chosen = 1;
    list("cells")->toStart();
    update();
  }

  // A tap on a locked cell merely chooses it, which brings up its price and the unlock button. An
  // open cell also leads to the bag, for this position and cell.
  void tapped(const Shown& cell) {
    chosen = cell.cell;
    update();
    if (cell.open) PushUI(UI_ChangeEquipBag({LocationType::EQUIP, position()}, chosen));
  }

  int chosen = 1;
  Tabs kinds{*this, Tag("kinds"), treasureKindNames(), [this](int) { chooseFirst(); }};
};

Slot<InsideMagicExtract> page{inGodWeaponHub(GodWeaponTab::cells)};
const RedDot dot{"g_InsideMagicExtractRedTips", [] { return InsideMagicExtractInfo.canUnlockAny(); }};

}  // namespace

NodeRef UI_InsideMagicExtract() { return page.open(); }
void CloseUI_InsideMagicExtract() { page.close(); }
