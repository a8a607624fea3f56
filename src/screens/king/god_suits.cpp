// The hero's god suits. He wears one of them, and raises them with an experience of their own.
#include "state/god_suits.h"

#include <algorithm>

#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/change.h"
#include "screens/items.h"
#include "screens/king.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/occupant.h"
#include "state/function_gate.h"
#include "state/items.h"

namespace {

using namespace COLOR_RICH;

// Compares the index of the single suit and not its _baseId, so a second suit of the same kind
// does not count as worn.
bool isWorn(const GodSuit& suit) { return suit._index == *wornSuit; }
std::int64_t powerOf(const GodSuit& suit) { return calculateAttackByAttrs(classAttributes(suitRow(suit._baseId, suit._level))); }

class GodSuitRow : public Row<GodSuit> {
 public:
  GodSuitRow() : Row("绝世神装1") {
    onTap("suit", [this] { PushUI(UI_BagItem_GainAll(entry())); });
    // Index 0 takes the suit off: the same button wears a suit or, if it is the worn one, sends 0.
    onTap("wear", [this] { wearSuit(isWorn(entry()) ? 0 : entry()._index); });
    onTap("raise", [this] {
      // If the experience falls short, no request is sent; the player gets the message and the
      // window that tells where to gain more.
      if (heldOf(GRT_SUITEXP) >= priceOfNextLevel(entry())) return raiseSuit(entry()._index);
      PushMsg("神装经验不足");
      openGainOf(GRT_SUITEXP);
    });
  }

  void draw(const GodSuit& suit) override {
    occupant.is(suit._index, root());
    CItemIcon& icon = iconIn(widget("icon"));
    icon.setItemData(suit._baseId);
    icon.setTouchable(false);
    const TableRow row = suitRow(suit._baseId, suit._level);
    // A suit that is mere experience has no level, power, price or buttons in its row. It tells
    // instead how much experience its destruction yields.
    const bool mere = isMereExperience(suit), worn = isWorn(suit);
    write("name", markup(24, COLOR_RICH_QUALITY[row["套装品质"]], itemName(suit._baseId)) +
                      markup(22, White, mere ? "" : "　" + row["套装等级"] + "级"));
    write("power", mere ? "" : "战斗力 " + std::to_string(powerOf(suit)));
    std::string gives = mere ? "摧毁后可获得神装经验" + row["基础经验"] : "";
    for (const auto& [type, value] : classAttributes(row))
      gives += (gives.empty() ? "" : "\n") + std::string(AffixexToAttrTypeStr[type]) + " +" + FormatAttrVal(type, value);
    write("gives", gives);
    // 0 means that the suit has reached its highest level: the row then says so, and the raise
    // button is hidden.
    const int price = priceOfNextLevel(suit);
    write("price", mere    ? ""
                   : price ? "升级需神装经验\n" + markup(20, heldOf(GRT_SUITEXP) < price ? Red : Green, std::to_string(price))
                           : "已达到最高等级");
    showIf(!mere && price, "raise");
    showIf(!mere, "wear");
    if (changeTo(wasWorn, worn)) restsAfterTap(*widget("wear"));  // the button now does the opposite
    write("wear text", worn ? "卸下" : "穿戴");
    showIf(worn, "worn");
  }

 private:
  Occupant occupant;
  bool wasWorn = false;
};

// Both the suits and the held experience are read again at each update, so either event redraws
// the whole page. The rows need this too, since the colour of a price depends on the experience
// held.
class Suit_Main : public Page {
 public:
  Suit_Main() : Page("绝世神装") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("exchange", [] { PushUI(UI_GhostSuitExp_Exchange()); });
    listen(suitsForged, [this](int) { update(); });
    listen(itemsChanged, [this] { update(); });
    update();
  }
  void update() override {
    list("suits").renew<GodSuitRow>(*godSuits, {.gap = 8});
    write("held", "神装经验：" + markup(22, Green, std::to_string(heldOf(GRT_SUITEXP))));
  }
};
Slot<Suit_Main> page;

const FunctionOpener opener{features::godSuits, [] { return page.open(); }};

// Shown if the hero has a stronger suit than the one that he wears, or can raise that one.
const RedDot dot{"g_SuitSoul_Status", [] {
                   // Without a worn suit, power and price are both 0. The first test below then
                   // fails, and a suit in the bag with any power at all sets the dot.
                   const auto worn = std::ranges::find_if(*godSuits, isWorn);
                   const std::int64_t power = worn == godSuits->end() ? 0 : powerOf(*worn);
                   const int price = worn == godSuits->end() ? 0 : priceOfNextLevel(*worn);
                   // The test of `price` comes first because a finished suit has price 0, which
                   // the held experience would always cover. The comparison of power is strict, so
                   // the worn suit does not count as stronger than itself: at power 900 worn,
                   // another suit needs at least 901.
                   return (price && heldOf(GRT_SUITEXP) >= price) ||
                          std::ranges::any_of(*godSuits, [power](const GodSuit& suit) { return powerOf(suit) > power; });
                 }};

}  // namespace

NodeRef UI_Suit_Main() { return page.open(); }
void CloseUI_Suit_Main() { page.close(); }
