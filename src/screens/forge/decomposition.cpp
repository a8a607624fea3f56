/*
 * Lets the player gather up to sixteen bag pieces of one kind, previews what they turn into and
 * has them decomposed. The selection lives in `chosen`, and update() redraws the whole page from
 * it after refreshing it from the bag, so code that changes the selection has to end in update().
 * When a decomposition succeeds, the pieces move on as `leaving`: their icons fly from the slots
 * to the yields, which stay on show while the buttons are grey. Other pages enter through
 * UI_DecomposeMain() and may leave a callback for the player's return.
 */
#include "state/decomposition.h"

#include <algorithm>

#include "base/globals.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/sound.h"
#include "screens/bag.h"
#include "screens/dialogs.h"
#include "screens/forge.h"
#include "screens/forge/piece_picker.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/tip_box.h"
#include "state/function_gate.h"
#include "state/help_texts.h"

namespace {

// Two lines of eight slots. It also limits what the picker lets the player choose.
constexpr std::size_t slotsInAll = 16;

struct AddButton {
  Tag button;
  DecomposeKind kind;
};
// Treasures have no button here, so they get into the selection through the picker or the pieces
// given at the opening.
constexpr AddButton addButtons[] = {{"add gold weapons", DecomposeKind::goldWeapon},
                                    {"add equipment", DecomposeKind::equipment},
                                    {"add items", DecomposeKind::item},
                                    {"add mount gear", DecomposeKind::mountGear},
                                    {"add soul gear", DecomposeKind::soulGear},
                                    {"add cards", DecomposeKind::card},
                                    {"add inscriptions", DecomposeKind::inscription}};

class DecomposeMain;

class PieceSlot : public Row<std::optional<ItemRecord>> {
 public:
  explicit PieceSlot(DecomposeMain* screen);
  void draw(const std::optional<ItemRecord>& piece) override;

 private:
  DecomposeMain* const screen;
};

// A negative count marks a yield that comes only by chance; its absolute value is the number.
struct Earning {
  int item, count;
};
class EarningCell : public Row<Earning> {
 public:
  EarningCell() : Row("分解收益") {}
  void draw(const Earning& earning) override {
    const bool sure = earning.count > 0;
    iconIn(widget("icon")).setItemData(earning.item, std::abs(earning.count));
    // Has to follow setItemData(), which is given a number that the question marks replace.
    if (!sure) iconIn(widget("icon")).setNumber("???");
    showIf(!sure, "by chance");
  }
};

class DecomposeMain : public Page {
 public:
  DecomposeMain(const std::vector<std::int64_t>& first, std::function<void()> onClose)
      : Page("装备分解"), onClose(std::move(onClose)) {
    hideHud();
    onTap("close", Sound::close, [this] { goBack(); });
    onTap("start", [this] { start(); });
    for (const auto& [button, kind] : addButtons)
      onTap(button, [this, kind = kind] {
        chosen = autoGetDecomposeEquip(kind);
        update();
      });
    listen(itemsChanged, [this] { update(); });
    onTap("cap", [this] { showTip(widget("cap"), capText(), 560, markup(22, COLOR_RICH::BGold, "说明")); });
    listen(patternMaterialsChanged, [this] { update(); });
    // Also draws the page for the first time, since take() ends in update() even if no piece is
    // given.
    take(first);
    PlayOnlyOneEffect("res/sound/fenjie.mp3");
  }

  void update() override {
    // Pieces that have left the bag drop out of the selection here, and the others keep their
    // order.
    std::erase_if(chosen, [](ItemRecord& item) {  // the number of an item may have changed
      const std::optional<ItemRecord> now = PackageInfo.getBagItemBy64id(item.i64ItemID);
      if (now) item = *now;
      return !now;
    });
    // A button may select more pieces than fit: of 20, the first 16 stay. Cutting comes before
    // openSlots(), which then never returns less than the number of chosen pieces.
    if (chosen.size() > slotsInAll) chosen.resize(slotsInAll);
    std::vector<std::optional<ItemRecord>> shown(chosen.begin(), chosen.end());
    // Pads with empty entries, which become free slots with a plus sign.
    shown.resize(openSlots());
    list("slots").renew<PieceSlot>(std::move(shown), {.gap = 8, .perLine = 8}, this);

    for (const auto& [button, kind] : addButtons) {
      showIf(hasSpare(kind), button);
      grey(button, !leaving.empty());
    }
    grey("start", !leaving.empty());
    // Once the decomposed pieces are gone from the bag, `chosen` is empty, and the yields of the
    // flying ones are shown instead.
    const Items& pieces = chosen.empty() ? leaving : chosen;
    std::vector<Earning> gains;
    for (const auto& [item, count] : calculateDecomposeEarnings(pieces))
      if (count) gains.push_back({item, count});
    // Largest first. Yields by chance end up last because their counts are negative: 5, -2, 12
    // becomes 12, 5, -2.
    std::ranges::stable_sort(gains, std::greater(), &Earning::count);
    list("earnings").renew<EarningCell>(std::move(gains), {.gap = 16});
    showIf(!pieces.empty(), "yields");
    // Without a selection there is no start button, so start() needn't check for an empty one.
    showIf(!chosen.empty(), "start");
    showIf(patternMaterials->bEnoughFive(), "cap reached");
  }

  // Closes the page and returns to where the player came from. If the page closes because the hero goes somewhere, this isn't
  // called.
  void goBack() {
    close();
    if (onClose) onClose();
  }

  // Removes the tapped piece, or lets the player choose pieces if the slot is free.
  void tapped(const std::optional<ItemRecord>& piece) {
    if (piece) {
      std::erase(chosen, *piece);
      return update();
    }
    // Serves both the check for an empty offer and the picker.
    const auto offer = [] { return handGetDecomposeEquip(DecomposeKind::none); };
    if (offer().empty()) return PushMsg("当前无可分解道具");
    std::vector<std::int64_t> ids;
    for (const ItemRecord& item : chosen) ids.push_back(item.i64ItemID);
    // The picker's answer replaces the selection through take(), so pieces of another kind than
    // the first are dropped, whatever groups they were chosen from.
    PushUI(choosePieces({.offer = offer,
                         .chosen = ids,
                         .most = slotsInAll,
                         .done = whileOpen([this](const std::vector<std::int64_t>& pieces) { take(pieces); }),
                         .groups = {{"装备", "已选装备:", int(DecomposeKind::equipment)},
                                    {"宝物", "已选宝物:", int(DecomposeKind::treasure)},
                                    {"道具", "已选道具:", int(DecomposeKind::item)},
                                    {"坐骑", "已选坐骑装备:", int(DecomposeKind::mountGear)},
                                    {"黄金武器", "已选黄金武器:", int(DecomposeKind::goldWeapon)},
                                    {"斗魂", "已选斗魂装备:", int(DecomposeKind::soulGear)},
                                    {"图鉴", "已选图鉴:", int(DecomposeKind::card)},
                                    {"铭文", "已选铭文:", int(DecomposeKind::inscription)}},
                         .groupOf = [](const ItemRecord& item) { return int(decomposeKind(item)); }}));
  }

 private:
  // Returns the number of slots to show. All chosen pieces have to be of the same kind.
  std::size_t openSlots() const {
    // With 3 chosen and 5 on offer of their kind there are 5 slots, two of them free; with 40 on
    // offer there are 16. The number of chosen pieces is the lower bound, in case the offer is
    // shorter than the selection.
    if (chosen.empty()) return slotsInAll;
    return std::min(std::max(handGetDecomposeEquip(decomposeKind(chosen[0])).size(), chosen.size()), slotsInAll);
  }

  // Returns the text about the daily limit of pattern materials, which depends on the number of reincarnations, and today's
  // amount.
  static std::string capText() {
    std::string text = mydb_shuoming_tbl[4]["文本内容"];
    // Replaces the first placeholder that is left. find() returns npos, the largest value, for a
    // missing one, so the minimum picks whichever comes first, and a text without placeholders
    // stays as it is.
    const auto fill = [&text](const std::string& value) {
      const std::size_t at = std::min(text.find("%s"), text.find("%d"));
      if (at != text.npos) text.replace(at, 2, value);
    };
    // The caps fill the placeholders in order, starting from index 1, and today's amount takes the
    // one after them. The text in the table has to keep this order.
    for (std::size_t turns = 1; turns < std::size(patternCaps); ++turns) fill(globalValue(patternCaps[turns]));
    fill(std::to_string(patternMaterials->today));
    return text;
  }

  // Selects the pieces that are of the same kind as the first one.
  void take(const std::vector<std::int64_t>& pieces) {
    // The first accepted piece sets the kind. Given equipment, a card and equipment, both pieces
    // of equipment are taken. Ids that aren't in the bag are skipped.
    chosen.clear();
    for (const std::int64_t id : pieces)
      if (const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(id);
          item && decomposeKind(*item) != DecomposeKind::none &&
          (chosen.empty() || decomposeKind(*item) == decomposeKind(chosen[0])))
        chosen.push_back(*item);
    update();
  }

  void start() {
    // Reads `chosen` when it runs, not when the question is asked, so pieces that vanish while the
    // box is open aren't sent.
    const auto go = whileOpen([this] {
      // The copy is needed because update() empties `chosen` as the pieces leave the bag, while
      // flyAway() still has to know them.
      decompose(chosen).whenEnded(whileOpen([this, given = chosen](bool done) {
        if (done) flyAway(given);
      }));
    });
    if (std::ranges::any_of(chosen, isRareToDecompose))
      PushUI(UI_CommonTipBox2(markup(20, COLOR_RICH::Red, "待分解物品中含有珍贵物品,分解后不可恢复,是否确定分解?"), go));
    else go();
  }

  void flyAway(const Items& given) {
    std::vector<FlyItemEntry> flying;
    // Piece i was drawn in slot i, so its icon starts there. Only the position of the slot
    // matters, not what it shows by now.
    for (std::size_t i = 0; i < given.size(); ++i) {
      const NodeRef place = list("slots")->at(static_cast<int>(i));
      if (!place) continue;
      const Vec2 from = place->screenPoint(place->centre());
      flying.push_back({.nID = given[i].dwBaseID, .nPosX = from.x, .nPosY = from.y});
    }
    // Set before update(), which greys the buttons and keeps the yields visible as long as this
    // isn't empty.
    leaving = given;
    update();
    // The flight returns its duration, after which the buttons work again.
    after(g_ItemFlyTarPosEx(flying, widget("earnings")->screenPoint(widget("earnings")->centre())), [this] {
      leaving.clear();
      update();
    });
  }

  void closed() override {
    closePiecePicker();
    G_MsgLayer().childNamed("flying items")->remove();  // icons that are still flying on this page
  }

  const std::function<void()> onClose;
  // In the order of the slots, and all of one kind, which openSlots() reads from the first piece.
  Items chosen;
  Items leaving;  // pieces whose icons are flying to what they have become
};

PieceSlot::PieceSlot(DecomposeMain* screen) : Row("分解格"), screen(screen) {
  // Plain `screen` would name the constructor's parameter here, which isn't captured. entry() is
  // read at the tap, so a redrawn slot passes on its current piece.
  onTap("slot", [this] { this->screen->tapped(entry()); });
}
void PieceSlot::draw(const std::optional<ItemRecord>& piece) {
  CItemIcon& icon = iconIn(widget("slot"));
  icon.setVisible(piece.has_value());
  icon.setTouchable(false);
  showIf(!piece, "plus");
  write("name", piece ? markup(20, itemColour(*piece), g_LimitStrLength(itemName(*piece), 6)) : "");
  if (piece) icon.setItemDataByCItem(*piece);
}

// Opened this way, the page starts with the equipment that the button for equipment would select;
// the opener below starts it empty.
Slot<DecomposeMain> screen{[] {
  std::vector<std::int64_t> pieces;
  for (const ItemRecord& item : autoGetDecomposeEquip(DecomposeKind::equipment)) pieces.push_back(item.i64ItemID);
  return UI_DecomposeMain(pieces);
}};

const FunctionOpener opener{features::decomposition, [] { return UI_DecomposeMain(); }};

const RedDot dot{"EquipInfo.isCanToDecompose",
                 [] { return FunctionOpen.GetbOpenByFunctionId(features::decomposition) && hasSpare(DecomposeKind::none); }};

}  // namespace

NodeRef UI_DecomposeMain(std::vector<std::int64_t> pieces, std::function<void()> onClose) {
  CloseUI_BagAll();
  return screen.open(pieces, std::move(onClose));
}
void CloseUI_DecomposeMain() {
  // Goes through goBack(), so `onClose` is called as if the player had closed the page. Does
  // nothing if the page isn't open.
  if (screen) screen->goBack();
}
