// Lists the items in the bag that fit into a slot. The player chooses one and embeds it.
#include <algorithm>
#include <utility>

#include "base/screen.h"
#include "screens/inscriptions/popups.h"
#include "screens/kit/item_grid.h"
#include "state/inscriptions.h"

namespace {

std::string attributesOf(const ItemRecord& item) {
  // `between` is a line break for the first attribute and a wide space from then on, so the name
  // has a line to itself and the attributes run on below it.
  std::string text = markup(22, itemColour(item), itemName(item)), between = "\n";
  const bool isInscription = inscriptionType(item.dwBaseID) > 0;
  for (const auto& [type, value] : isInscription ? classAttributes(inscriptionRow(item)) : EquipInfo.attributesOf(item))
    text += markup(20, COLOR_RICH::White,
                   std::exchange(between, "　") + std::string(AffixexToAttrTypeStr[type]) + " " + FormatAttrVal(type, value));
  return text;
}

class Inscription_Sel : public Page {
 public:
  explicit Inscription_Sel(int slotRow) : Page("铭文2"), slot(slotRow) {
    onTap("close", [this] { close(); });
    if (takesEquipment()) onTap("mask", [this] { close(); });
    onTap("embed", [this] {
      // The window closes only when the request was answered; otherwise it stays, and the player
      // can try again.
      embedInscription(slot, chosen).whenEnded(whileOpen([this](bool answered) {
        if (answered) close();
      }));
    });
    listen(itemsChanged, [this] { update(); });
    update();
  }

  void update() override {
    Items items = getIncriptionEquips(mydb_mingwen_tbl[slot]);
    // Inscriptions are ordered by level, then by id. Other items share one key, so the stable sort
    // leaves them in the order in which they came.
    std::ranges::stable_sort(items, {}, [](const ItemRecord& item) {
      return inscriptionType(item.dwBaseID) ? std::pair(item._Parm5, item.i64ItemID) : std::pair(0, std::int64_t());
    });
    // The items are fetched anew, so the chosen one may be gone. An inscription slot then falls
    // back to the first item, the one with the lowest level; an equipment slot has no choice until
    // the player taps a piece.
    auto now = std::ranges::find(items, chosen, &ItemRecord::i64ItemID);
    if (now == items.end() && !takesEquipment()) now = items.begin();  // the player chooses equipment himself
    // 0 means that nothing is chosen. It hides the embed button and keeps `now` from being
    // dereferenced at the end of the list.
    chosen = now == items.end() ? 0 : now->i64ItemID;
    write("attributes", chosen ? attributesOf(*now) : "");
    showIf(items.empty(), "nothing");
    showIf(chosen, "embed");
    showItemGrid(list("pieces"), items, chosen, [this](const ItemRecord& item) {
      chosen = item.i64ItemID;
      update();
    });
  }

 private:
  bool takesEquipment() const { return kindOf(mydb_mingwen_tbl[slot]).takes == SlotKind::equipment; }
  const int slot;
  std::int64_t chosen = 0;
};

Slot<Inscription_Sel> popup{[] { return UI_Inscription_Sel((*mydb_mingwen_tbl.begin()).key()); }};

}  // namespace

NodeRef UI_Inscription_Sel(int slotRow) { return popup.open(slotRow); }
