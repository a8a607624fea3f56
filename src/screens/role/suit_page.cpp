/*
 * Describes the hero's current best suit: a cell for each piece, then a line for each step of the
 * bonus. Every update fetches the suit anew and returns its count of worn pieces, from which the
 * role panel decides whether to offer this page at all.
 */
#include "screens/role/suit_page.h"

#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "state/equipment_suits.h"

namespace {

struct SuitPiece {
  int item;
  // Set only if this very item is worn; another item in the same place leaves it empty and the
  // cell grey.
  std::optional<ItemRecord> worn;
};
class PieceCell : public Row<SuitPiece> {
 public:
  PieceCell() : Row("角色套装部件") {}
  void draw(const SuitPiece& piece) override {
    CItemIcon& icon = iconIn(widget("icon"));
    if (piece.worn) icon.setItemDataByCItem(*piece.worn);
    else icon.setItemData(piece.item);
    icon.setNumber();
    icon.setLook(piece.worn ? Look::plain : Look::grey);
    write("piece", markup(16, piece.worn ? itemColour(piece.item) : COLOR_RICH::Gray, g_LimitStrLength(itemName(piece.item), 5)));
  }
};

std::string stepText(const EquipmentSuit& suit, int wanted) {
  // Steps are judged one by one: with 4 pieces worn, a step of 2 and one of 4 are coloured, while
  // one of 6 stays grey.
  const bool reached = suit.worn >= wanted;
  std::string text = markup(20, reached ? COLOR_RICH::Green : COLOR_RICH::Gray, std::to_string(wanted) + "件：");
  for (const auto& [type, value] : suitStep(suit.row, wanted))
    text += markup(20, reached ? COLOR_RICH::White : COLOR_RICH::Gray,
                   std::string(AffixexToAttrTypeStr[type]) + "+" + FormatAttrVal(type, value) + "  ");
  return text + "\n";
}

}  // namespace

SuitPage::SuitPage() : Widgets("角色套装") {
  root().isRow = true;  // so that the panel finds its own widgets before those of this page
}

int SuitPage::update() {
  const EquipmentSuit suit = getCurBestSuitList();
  std::vector<SuitPiece> shown;
  for (const int item : suit.pieces) {
    const std::optional<ItemRecord> worn = EquipInfo.wornInPlaceOf(item);
    // The place may hold a piece that isn't part of the suit, so the base ids have to match too.
    shown.push_back({item, worn && worn->dwBaseID == item ? worn : std::nullopt});
  }
  write("suit name",
        markup(26, COLOR_RICH::BOrange, suit.row["套装名称"]) +
            markup(26, COLOR_RICH::Green, " (" + std::to_string(suit.worn) + "/" + std::to_string(shown.size()) + ")"));
  list("pieces").renew<PieceCell>(std::move(shown), {.gap = 8, .perLine = 4});
  std::string text;
  for (const int step : suitSteps) text += stepText(suit, step);
  write("bonuses", text);
  return suit.worn;
}
