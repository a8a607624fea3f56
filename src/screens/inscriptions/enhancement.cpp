// Enhances an inscription by one level, or as far as its energy lasts.
#include <algorithm>
#include <utility>

#include "base/screen.h"
#include "screens/forge.h"
#include "screens/inscriptions/popups.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"
#include "state/decomposition.h"
#include "state/inscriptions.h"
#include "state/per_sign_in.h"
#include "state/resources.h"

namespace {

PerSignIn<bool> asFarAsItGoes;  // whether the player has chosen to enhance as far as possible

// Keeps the slot's row and the last level seen, but no copy of the inscription: held() reads it
// from the state each time, so a redraw shows the present item.
class Inscription_intensify : public Page {
 public:
  explicit Inscription_intensify(int slotRow) : Page("铭文4"), slot(slotRow) {
    onTap("close", Sound::close, [this] { close(); });
    onTap("enhance", [this] {
      const ItemRecord& item = held();
      // Only the pool counts here, not the energy already gathered in the item. Advanced and
      // ordinary inscriptions draw on separate pools, hence the two messages.
      if (heldOf(energyPool(item)) <= 0) return PushMsg(isAdvanced(item.dwBaseID) ? "高级铭文经验不足" : "普通铭文经验不足");
      send_msg_3_97(slot, *asFarAsItGoes);
    });
    // Each box sets its own value instead of toggling, so tapping the checked one changes nothing.
    for (const auto& [box, all] : {std::pair(Tag("by level"), false), {Tag("as far as it goes"), true}})
      onTap(box, [this, all = all] {
        *asFarAsItGoes = all;
        update();
      });
    onTap("decompose", [this] {
      std::vector<std::int64_t> ids;
      for (const ItemRecord& item : autoGetDecomposeEquip(DecomposeKind::inscription)) ids.push_back(item.i64ItemID);
      PushUI(UI_DecomposeMain(ids));
      close();
    });
    listen(inscriptionsChanged, [this](InscriptionAct, int) {
      update();
      // The exchange stores the new level whether it rose or not. Going from 3 to 4 celebrates
      // once; a further message at level 4 doesn't.
      const int now = held()._Parm5;
      if (now > std::exchange(level, now)) celebrateGrowth(widget("icon"));
    });
    listen(itemsChanged, [this] { update(); });
    update();
  }

  void update() override {
    const ItemRecord& item = held();
    // With the slot empty there is nothing to draw, and the widgets keep what they showed last.
    if (!item.dwBaseID) return;
    const bool atTop = isFullyEnhanced(item);
    iconIn(widget("icon")).setItemDataByCItem(item);
    write("name", markup(24, itemColour(item), itemName(item)));
    showGrowth(list("attributes"), classAttributes(inscriptionRow(item)),
               atTop ? std::nullopt : std::optional(classAttributes(inscriptionRow(item, 1))));
    showIf(atTop, "full");
    show({"enhance", "choices", "next title"}, !atTop);

    // At least 1, since fill() divides by it. With 30 gathered, 100 needed and 50 in the pool, the
    // bars stand at 30% and 80% and the figures read 30/100. With 90 in the pool the sum is 120:
    // the second bar is full and the figures read 120/100 in green.
    const std::int64_t needed = std::max(1, energyNeeded(item)), more = heldOf(energyPool(item)), sum = item._Parm4 + more;
    fill("gathered", item._Parm4, needed);
    fill("with pool fill", sum, needed);
    const bool enough = sum >= needed;
    write("figures", markup(22, enough ? COLOR_RICH::Green : COLOR_RICH::White,
                            std::to_string(enough ? sum : item._Parm4) + "/" + std::to_string(needed)));
    write("pool", (isAdvanced(item.dwBaseID) ? "剩余高级铭文经验:" : "剩余普通铭文经验:") +
                      markup(22, more > 0 ? COLOR_RICH::Green : COLOR_RICH::Red, std::to_string(more)));
    widget<Image>("by level")->wear(*asFarAsItGoes ? "check.off" : "check.on");
    widget<Image>("as far as it goes")->wear(*asFarAsItGoes ? "check.on" : "check.off");
  }

 private:
  const ItemRecord& held() const { return inscriptionSlot(mydb_mingwen_tbl[slot]).item; }
  void fill(Tag bar, std::int64_t value, std::int64_t most) const {
    const Ref<Image> image = widget<Image>(bar);
    const auto share = static_cast<float>(value) / static_cast<float>(most);
    // More energy than needed must not stretch the picture beyond its width, so the share stops at
    // 1.
    image->showLeft(image->size().width * std::min(1.f, share));
  }

  const int slot;
  // Must stay below `slot`: members are initialised in the order of their declaration, and held()
  // reads `slot`.
  int level = held()._Parm5;
};

// When no slot is named, takes the first one on page 1 that holds an inscription. Slots that are
// empty or hold equipment have no inscription type and are passed over; if none is left, no window
// opens.
Slot<Inscription_intensify> popup{[] {
  constexpr int anyPage = 1;
  for (const TableRow& row : slotsOf(anyPage))
    if (inscriptionType(inscriptionSlot(row).item.dwBaseID)) return UI_Inscription_intensify(row.key());
  return NodeRef();
}};

}  // namespace

NodeRef UI_Inscription_intensify(int slotRow) { return popup.open(slotRow); }
