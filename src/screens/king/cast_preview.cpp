// A preview of what casting a piece of the king's equipment gives and costs. Its button leads to the slot's page for casting.
#include <algorithm>

#include "base/globals.h"
#include "base/screen.h"
#include "screens/king.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_grid.h"
#include "screens/kit/item_icon.h"
#include "state/king_equipment.h"

namespace {

constexpr CostLine cost{"cost icon", "cost"};

// The bounds belong to the lower colour: 60 is still green and 30 still red, while 61 to 99 are
// yellow.
std::string_view colourOf(int percent) {
  using namespace COLOR_RICH;
  if (percent == 100) return Orange;
  return percent > 60 ? Yellow : percent > 30 ? Green : Red;
}

class KingCastPreview : public Page {
 public:
  KingCastPreview() : Page("铸造") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("charm", [this] {
      charm = {};
      update();
    });
    onTap("start", [this] {
      if (!piece) return PushMsg("请添加需要铸造的王者装备");
      // slot() reads the chosen piece, so the casting page is opened before this one closes.
      PushUI(UI_RoleKingCast(slot()));
      close();
    });
    listen(itemsChanged, [this] { update(); });
    update();
  }

  void update() override {
    const Items items = getCastingEquips();
    // Compares ids, so a choice is dropped when its item has left the list, and an empty choice
    // never counts as gone.
    const auto gone = [&items](const std::optional<ItemRecord>& item) {
      return item && std::ranges::find(items, item->i64ItemID, &ItemRecord::i64ItemID) == items.end();
    };
    if (gone(piece)) piece = {};
    if (gone(charm)) charm = {};
    showItemGrid(list("pieces"), items, piece ? piece->i64ItemID : 0, [this](const ItemRecord& item) { choose(item); });

    showIf(items.empty(), "nothing");
    // The level belongs to the slot, not to the piece, so two pieces for the same slot show the
    // same level.
    const int level = piece ? kingCasting.level(slot()) : 0;
    draw("source", piece, "+" + std::to_string(level));
    draw("result", piece, "+" + std::to_string(level + 1));
    draw("charm", charm, "");
    show({"level", cost.icon, cost.text}, piece.has_value());
    if (piece) {
      write("level", "铸造等级：" + std::to_string(level));
      showCost(*this, cost, kingCasting.costs(slot())[0]);
    }
    // The global value is in hundredths of a percent and the division drops the rest: 4550 gives
    // 45, and a charm with a bonus of 20 makes it 65. The sum is capped at 100.
    const int percent = std::min(100, int(globalValue(Global::kingCastChance)) / 100 + (charm ? charmBonus(charm->dwBaseID) : 0));
    write("chance", "成功率：" + markup(20, colourOf(percent), std::to_string(percent) + "%"));
  }

 private:
  // Must be called only while a piece is chosen.
  int slot() const { return placeOf(piece->dwBaseID)->position; }

  void choose(const ItemRecord& item) {
    // Pieces and charms share one list, and a positive bonus tells a charm. It is accepted only
    // after a piece; a new choice replaces the earlier one of its kind.
    const bool isCharm = charmBonus(item.dwBaseID) > 0;
    if (isCharm && !piece) return PushMsg("请添加需要铸造的装备");
    (isCharm ? charm : piece) = item;
    update();
  }

  void draw(Tag place, const std::optional<ItemRecord>& item, std::string_view number) const {
    CItemIcon& icon = iconIn(widget(place));
    icon.setVisible(item.has_value());
    icon.setTouchable(false);
    if (!item) return;
    icon.setItemData(item->dwBaseID);
    icon.setNumber(markup(20, COLOR_RICH::Blue, number));
  }

  std::optional<ItemRecord> piece, charm;
};

Slot<KingCastPreview> page;

}  // namespace

NodeRef UI_KingCastPreview() { return page.open(); }
