// The inscriptions' screen: a board of slots for each page that the hero has reached, and the attributes that they give.
#include <algorithm>

#include "base/levels.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/pages.h"
#include "engine/sight.h"
#include "screens/inscriptions/popups.h"
#include "screens/items.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/part.h"
#include "screens/kit/side_buttons.h"
#include "screens/kit/tabs.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/word_art.h"
#include "state/amounts.h"
#include "state/attribute_kinds.h"
#include "state/bosses.h"
#include "state/function_gate.h"
#include "state/growing.h"
#include "state/inscriptions.h"
#include "state/known_items.h"
#include "state/resources.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, blue{20, COLOR_RICH::Blue}, brightGold{20, COLOR_RICH::BGold},
    green{20, COLOR_RICH::Green}, purple{20, COLOR_RICH::Purple};

constexpr CostLine experienceCost{"experience icon", "experience"}, itemCost{"item icon", "items"};

// The resources that unlock slots. The screen shows how much of them the hero has, and where to get more.
constexpr int stocks[] = {GRT_EXP, items::wolfHairBrush, 817004};

// The number of slots in each row. Every other row has one less and is shifted by half a slot.
constexpr int boardRows[] = {5, 4, 5, 4, 5};

// Decides which tab suits a slot: tapped() turns to the special attributes when a preview has no
// type from this list.
bool isBasic(int type) {
  constexpr int basic[] = {ATAT_MP,         ATAT_HP,           ATAT_PHYDC_MAX,  ATAT_MAGICDC_MAX, ATAT_DAODC_MAX,
                           ATAT_PHYDEF_MAX, ATAT_MAGICDEF_MAX, ATAT_DAODEF_MAX, ATAT_NICE,        ATAT_JUCK,
                           ATAT_BIGHIT,     ATAT_RENXING,      ATAT_LUCK};
  return std::ranges::find(basic, type) != std::end(basic);
}
// The types to list under a tab. Of the attack types, only the one for the hero's job is listed;
// adding the job to ATAT_PHYDC_MAX counts on the attack types following one another in the order
// of the jobs.
std::vector<int> typesInTotal(bool basic) {
  if (!basic)
    return {ATAT_DAMAGEUPMONSTER, ATAT_PK_DAMAGEDOWN, ATAT_PK_DAMAGEUP, ATAT_EXPERIENCE, ATAT_GOLD, ATAT_LOOT,
            ATAT_DAMAGEUP,        ATAT_BIGHITDAMAGE,  ATAT_CRITICALWARD};
  return {ATAT_HP, ATAT_PHYDC_MAX + PlayerPool.getHero()->job, ATAT_PHYDEF_MAX, ATAT_MAGICDEF_MAX, ATAT_DAODEF_MAX};
}

// Page 1 is always reached. Each page for which g_bInstriptionLock returns true leads on to the
// next, and the first false ends the count: true for 1 and 2 and false for 3 gives 3. The result
// never exceeds inscriptionPages(), provided there is at least one page.
int pagesReached() {
  int pages = 1;
  while (pages < inscriptionPages() && g_bInstriptionLock(pages)) ++pages;
  return pages;
}

// Each line begins with its line break, so the result can be put straight after a heading.
std::string attributeLines(const Attributes& attributes) {
  std::string text;
  for (const auto& [type, value] : attributes)
    text += white("\n" + std::string(AffixexToAttrTypeStr[type]) + "　" + FormatAttrVal(type, value));
  return text;
}

// Describes both boosts of a page, each followed by the names of the pieces it asks for, coloured
// by whether their slots meet the condition.
std::string boostText(int page) {
  using namespace COLOR_RICH;
  const PageBoost boost = boostOf(page);
  const auto tier = [](std::string_view name, std::string_view colour, int ratio, bool on) {
    // The ratio is in hundredths of a percent: 1500 is shown as 15%.
    return markup(20, colour, name) + white("：本页铭文属性增幅") + green(numberText(ratio / 100.) + "%") +
           markup(20, on ? Green : Gray, on ? "(已激活)" : "(未激活)") + brightGold("\n镶嵌：");
  };
  std::string ordinary, advanced;
  for (const TableRow& slot : slotsOf(page)) {
    const SlotKind kind = kindOf(slot);
    if (kind.takes != SlotKind::equipment) continue;
    const int held = inscriptionSlot(slot).item.dwBaseID;
    // Any piece in the slot counts for the ordinary boost, but only one other than the ordinary
    // piece counts for the advanced boost. So an advanced piece turns both names green, and an
    // ordinary one just the first.
    ordinary += markup(20, held ? Green : Gray, itemName(kind.ordinary) + "　");
    advanced += markup(20, held && held != kind.ordinary ? Green : Gray, itemName(kind.advanced) + "　");
  }
  return white("本页装备孔位镶嵌满后，即可额外增幅当前页面基础铭文属性，特殊铭文属性无法增幅\n\n") +
         tier("初级增幅", Blue, boost.ordinary, boost.hasOrdinary) + ordinary + "\n\n" +
         tier("高级增幅", Purple, boost.advanced, boost.hasAdvanced) + advanced +
         white("\n\n孔位中镶嵌高级装备时，可向下兼容激活普通装备的效果。\n") + purple("高级增幅") + white("效果激活后将替代") +
         blue("初级增幅") + white("效果");
}

// A slot of the board. A blinking plus shows that an item in the bag fits into it.
class SlotCell : public Widgets {
 public:
  SlotCell() : Widgets("铭文1") { widget("plus")->run(repeated(sequence({fadeTo(0.4f, 55), fadeTo(0.4f, 255)}), forEver)); }

  // Sets every widget of the cell on each call, because a cell is drawn again and again as its
  // slot changes and must not keep traces of an earlier state.
  void draw(const TableRow& row, bool highlighted) const {
    const InscriptionSlot& slot = inscriptionSlot(row);
    const SlotKind kind = kindOf(row);
    const bool filled = slot.item.dwBaseID, usable = kind.takes != SlotKind::nothing;
    // The search through the bag comes last, so it is made only for slots that are unlocked and
    // empty.
    const bool fits = slot.unlock && !filled && !getIncriptionEquips(row).empty();
    const int wanted = row["解锁孔位所需角色等级"];
    CItemIcon& icon = iconIn(widget("item"), 0.9f);
    icon.setTouchable(false);
    picture("slot", "res/UIEditor/Ostrel/mingwen/" + row["铭文格资源"] + ".png");
    // An empty slot shows its ordinary item as a hint of what belongs there. When the bag has
    // something that fits, the hint gives way to the plus.
    icon.setVisible(slot.unlock && usable && !fits);
    if (filled) icon.setItemDataByCItem(slot.item);
    else if (usable) icon.setItemData(kind.ordinary);
    // Grey means locked, or empty with nothing in the bag to fill it. A slot that takes nothing
    // stays plain once it is unlocked.
    widget("slot")->setLook(!slot.unlock || (usable && !filled && !fits) ? Look::grey : Look::plain);
    // The text in this column names the picture, so without a text no picture is loaded.
    const Cell corner = mydb_item_base_tbl[slot.item.dwBaseID]["左上字"];
    const bool marked = corner && kind.takes == SlotKind::equipment;
    showIf(marked, "corner");
    if (marked) picture("corner", "res/UIEditor/Ostrel/iconzi/" + corner + ".png");
    showIf(!slot.unlock, "lock");
    showIf(fits, "plus");
    // The level is written only while it is what holds the hero back; once he has reached it, a
    // locked slot shows just the lock.
    write("level", !slot.unlock && wanted > PlayerPool.getHero()->dwLevel ? ReincarnationInfo.getShowLv(wanted).text : "");
    showIf(filled && canEnhance(slot.item), "dot");
    showIf(highlighted, "chosen");
  }
};

class BoardPage : public Widgets {
 public:
  BoardPage(int page, const std::function<void(int slot)>& tapped) : Widgets("铭文页"), page(page) {
    const NodeRef rows = widget("rows");
    // Counts on across the rows, so it is the slot's index in slotsOf(page): the rows of 5 and 4
    // hold 0 to 8, and the third row starts at 9.
    int slot = 0;
    for (std::size_t row = 0; row < std::size(boardRows); ++row)
      for (int i = 0; i < boardRows[row]; ++i, ++slot) {
        // The cells are held by pointer so that they stay where they are while the vector grows.
        const SlotCell& cell = *cells.emplace_back(std::make_unique<SlotCell>());
        cell.onTap("slot", [tapped, slot] { tapped(slot); });
        addPart(*rows->childAt(row), cell);
      }
    // The buttons read `chosen` when they are tapped, so they act on the slot given to the latest
    // draw().
    onTap("enhance", [this] { PushUI(UI_Inscription_intensify(chosen.key())); });
    onTap("replace", [this] { PushUI(UI_Inscription_Sel(chosen.key())); });
    onTap("take off", [this] { takeOffInscription(chosen.key(), inscriptionSlot(chosen).item.i64ItemID); });
  }

  // Puts the buttons for the chosen slot's item at its foot. Frames the group of the slot, which is unlocked as a whole.
  void draw(const TableRow& chosenSlot, bool framed) {
    chosen = chosenSlot;
    const std::vector<TableRow> slots = slotsOf(page);
    for (std::size_t i = 0; i < cells.size(); ++i) {
      // A page may have fewer slots than the board has cells. The cells left over are hidden,
      // which also keeps tapped() from getting an index beyond the slots.
      cells[i]->root().setVisible(i < slots.size());
      if (i < slots.size()) cells[i]->draw(slots[i], framed && slots[i]["孔位编组"].text() == chosen["孔位编组"].text());
    }
    const ItemRecord& item = inscriptionSlot(chosen).item;
    const bool equipped = item.dwBaseID && kindOf(chosen).takes == SlotKind::equipment;
    // Enhancing is for inscriptions below their top level; replacing and taking off are for
    // equipment. So the two sets of buttons are never shown together.
    showIf(item.dwBaseID && !equipped && !isFullyEnhanced(item), "enhance");
    show({"replace", "take off"}, equipped);
    // Pages beside the current one are drawn without a chosen slot and have no place for the
    // buttons.
    if (!chosen) return;
    const Node& slot = cellOf(chosen);
    const NodeRef buttons = widget("buttons");
    // The slot and the buttons have different parents, so the middle of the slot's lower edge goes
    // through screen coordinates into the page's own.
    const Vec2 foot = root().ownPoint(slot.screenPoint({slot.size().width / 2, 0}));
    buttons->setCorner(foot.x - buttons->size().width / 2, foot.y);
  }
  Node& cellOf(const TableRow& slot) const {
    const std::vector<TableRow> slots = slotsOf(page);
    const auto found = std::ranges::find(slots, slot.key(), &TableRow::key);
    // A row that isn't on this page gives an index past its slots; the limit keeps that within the
    // cells.
    return cells[std::min<std::size_t>(found - slots.begin(), cells.size() - 1)]->root();
  }

 private:
  const int page;
  TableRow chosen;
  std::vector<std::unique_ptr<SlotCell>> cells;
};

// update() is the one place that draws the screen; taps and messages change the state and then
// call it. Page numbers start at 1, while `pages` and the board count from 0.
class InscriptionMain : public Page {
 public:
  InscriptionMain() : Page("铭文") {
    hideHud();
    g_fillRoleAttrBtnList_RoleAttr(list("features"));
    onTap("close", [this] { close(); });
    board->showBar(false);
    board->onTurn([this](int shown) {
      // Goes on only if the page really changed. The choice and its tip belong to the page that
      // was left, so both are dropped before the redraw.
      if (!changeTo(page, shown + 1)) return;
      chosen = {};
      leaveTip();
      update();
    });
    // turnTo() counts from 0: on page 3, "previous" turns to index 1, which is page 2, and "next"
    // to index 3, which is page 4.
    onTap("previous", [this] { board->turnTo(page - 2); });
    onTap("next", [this] { board->turnTo(page); });
    onTap("boost", [this] { showTip(widget("boost"), boostText(page), 480); });
    for (std::size_t i = 0; i < std::size(stocks); ++i) onTap(nth("stock", i), [i] { openGainOf(stocks[i]); });
    onTap("boss", [this] {
      // The first slot's row names the boss for the whole page.
      const int boss = first()["挂接Boss"];
      send_msg_2_11({.kind = bossKind(boss), .boss = boss});
      close();
    });
    onTap("unlock by experience", [this] { unlock(false); });
    onTap("unlock by items", [this] { unlock(true); });

    listen(itemsChanged, [this] { update(); });
    listen(heroChanged, [this] { update(); });
    listen(inscriptionsChanged, [this](InscriptionAct act, int refusal) {
      // Uses the slot remembered by unlock() and the page number in its row, since the player may
      // have chosen another slot or turned the page before the answer came. A refusal other than 0
      // means that nothing was unlocked.
      if (act == InscriptionAct::unlocked && !refusal && unlocking)
        celebrateGrowth(pages[int(unlocking["铭文页编号"]) - 1]->cellOf(unlocking), 45139);
      update();
      // An open tip is built anew, because its text describes the slot as it was before the
      // change.
      if (tip) explain();
    });
    update();
  }

  void update() override {
    const int reached = pagesReached();
    // Pages are created as the hero reaches them and then kept, so a page won during the visit is
    // added to the board without reopening the screen.
    while (std::cmp_less(pages.size(), reached)) {
      const int number = int(pages.size()) + 1;
      const BoardPage& next = *pages.emplace_back(std::make_unique<BoardPage>(number, [this, number](int slot) {
        if (number == page) tapped(slot);  // taps on a page that is still sliding into view don't count
      }));
      board->append(Held<Node>(&next.root()));
    }
    // Draws the neighbours, too, since the player may be dragging one into view.
    for (int near = std::max(1, page - 1); near <= std::min(reached, page + 1); ++near)
      pages[near - 1]->draw(near == page ? chosen : TableRow(), near == page && chosen && isLocked(chosen) == wasLocked);
    showGlow(widget("boost"), boostOf(page).now() > 0 ? 45138 : 0);
    showIf(page > 1, "previous");
    showIf(page < reached, "next");
    // The map, the level limit and the boss apply to the whole page and are read from its first
    // row.
    const TableRow head = first();
    const std::string_view map = shownName(mydb_mapinfo_tbl[head["可解锁地图ID"]]["MapName"]);
    writeDrawn(*this, "map name", std::string(map), {"mingwen/" + head["地图名称美术字"]});
    write("map hint", white("解锁本页所有的铭文格，可解锁") + blue(map) + white("地图"));
    write("level hint", white("解锁本页所有的铭文格后，角色才可继续提升至") +
                            green(ReincarnationInfo.getShowLv(head["可解锁等级卡点"]).text + "级"));
    for (std::size_t i = 0; i < std::size(stocks); ++i)
      write(nth("held", i), FormatPayNum(static_cast<double>(heldOf(stocks[i]))));
    // The price takes the place of the hint: a chosen locked slot shows what its group costs, and
    // otherwise the hint appears as long as some slot of the page is locked.
    const bool unlocks = chosen && isLocked(chosen);
    showIf(unlocks, "unlock");
    showIf(!unlocks && std::ranges::any_of(slots(), isLocked), "how to unlock");
    if (unlocks) drawPrice();
    drawTotals();
  }

 private:
  TableRow first() const {  // its row also has the values of the whole page
    const std::vector<TableRow> rows = slots();
    return rows.empty() ? TableRow() : rows[0];
  }
  std::vector<TableRow> slots() const { return slotsOf(page); }
  static bool isLocked(const TableRow& slot) { return !inscriptionSlot(slot).unlock; }

  // Remembers the slot before the request goes out, for the celebration when the answer arrives.
  // The request names the group, so all of its slots are unlocked together.
  void unlock(bool withItems) {
    unlocking = chosen;
    unlockInscriptions(page, chosen["孔位编组"], withItems);
  }

  void tapped(int slot) {
    const TableRow before = std::exchange(chosen, slots()[slot]);
    // Must be set before update(), which frames the group only while the slot's state equals this
    // one. A group chosen while locked thus loses its frame when it is unlocked.
    wasLocked = isLocked(chosen);
    const InscriptionSlot& held = inscriptionSlot(chosen);
    const Attributes preview = classAttributes(previewed());
    // Turns to the tab where the preview's growth can be seen: tab 1 if none of its types is
    // basic, else tab 0. It comes before update(), which draws the totals for the chosen tab.
    // Without a preview the tab stays as it is.
    if (!preview.empty()) tabs.choose(std::ranges::none_of(preview, [](const auto& entry) { return isBasic(entry.first); }));
    update();
    // The buttons make their entrance only when they move to another slot, not when the same one
    // is tapped again.
    if (!before || before.key() != chosen.key()) comesIntoSight(*pages[page - 1]->widget("buttons"));
    explain();
    // An empty slot that something in the bag fits leads straight to the choice. explain() shows
    // no tip in this case, so the two don't overlap.
    if (held.unlock && !held.item.dwBaseID && !getIncriptionEquips(chosen).empty()) PushUI(UI_Inscription_Sel(chosen.key()));
  }

  // Returns the row with the attributes that the chosen slot would give after the next step; empty: there is none.
  TableRow previewed() const {
    // Locked slots and slots for equipment have no preview, so the totals show no growth for them.
    if (!chosen || !inscriptionSlot(chosen).unlock || kindOf(chosen).takes != SlotKind::inscription) return {};
    const ItemRecord& held = inscriptionSlot(chosen).item;
    if (held.dwBaseID) return inscriptionRow(held, 1);
    // An empty slot previews its ordinary inscription; the fields left out are zero, so this is
    // the one at level 0.
    return inscriptionRow({.dwBaseID = kindOf(chosen).ordinary});
  }

  void drawTotals() const {
    // Compares the present totals with those after the chosen slot's next step. The power shows
    // the gain in green, and nothing more if there is none.
    const Attributes now = inscriptionTotal(), next = inscriptionTotal(chosen, previewed());
    showGrowth(list("totals"), now, next, {.gap = 0, .types = typesInTotal(tabs.chosen() == 0)});
    const std::int64_t strength = calculateAttackByAttrs(now), more = calculateAttackByAttrs(next) - strength;
    write("power", std::to_string(strength) + (more ? markup(22, COLOR_RICH::Green, "  +" + std::to_string(more)) : ""));
  }

  // Shows what the chosen slot holds or can hold, in a tip that stays while the player uses the slot's buttons.
  void explain() {
    // The old tip goes first, so there is at most one, even when the chosen slot has nothing to
    // explain.
    leaveTip();
    const std::string text = aboutChosen();
    if (text.empty()) return;
    tip = showLastingTip(pages[page - 1]->cellOf(chosen), text, 320);
    tip->onTap([this] { leaveTip(); });
    tip->setPressZoom(0);
  }
  void leaveTip() {
    if (!tip) return;
    leavesSight(*tip);
    tip->remove();
  }
  // Returns the tip's text, or an empty one if no tip should appear: for a locked slot, for one
  // that takes nothing, and for an empty one that the bag can fill.
  std::string aboutChosen() const {
    const InscriptionSlot& slot = inscriptionSlot(chosen);
    const SlotKind kind = kindOf(chosen);
    if (!slot.unlock || kind.takes == SlotKind::nothing) return "";
    if (!slot.item.dwBaseID && !getIncriptionEquips(chosen).empty()) return "";  // the player chooses one of them
    if (kind.takes == SlotKind::equipment) {
      const auto named = [](int item) { return markup(20, itemColour(item), itemName(item)); };
      return (slot.item.dwBaseID ? markup(20, itemColour(slot.item), mydb_item_base_tbl[slot.item.dwBaseID]["物品名称|szName"])
                                 : white("可镶嵌：") + named(kind.ordinary) + white("、") + named(kind.advanced)) +
             white("\n装备孔位镶嵌满后，可额外增幅当前页面铭文属性");
    }
    if (!slot.item.dwBaseID)
      return white("可镶嵌") + brightGold("铭文：" + previewed()["铭文通用名称"]) + attributeLines(classAttributes(previewed()));
    // The level follows the name only when it is above 0: level 3 adds （+3）.
    return brightGold("铭文：" + inscriptionRow(slot.item)["铭文通用名称"] +
                      (slot.item._Parm5 ? "（+" + std::to_string(slot.item._Parm5) + "）" : "")) +
           attributeLines(classAttributes(inscriptionRow(slot.item)));
  }

  // Shows the price for unlocking the whole group of the chosen slot.
  void drawPrice() const {
    Cost experience{GRT_EXP}, items;
    for (const TableRow& slot : slots()) {
      // Every slot of the group adds to the price, whichever of them was tapped: three slots at
      // 1000 experience each cost 3000.
      if (slot["孔位编组"].text() != chosen["孔位编组"].text()) continue;
      experience.needed = sumOf(experience.needed, slot["解锁孔位所需经验"]);
      const Cost cost = costOf(slot["解锁孔位所需道具"]);
      // A slot that asks for no item must not erase the one found before. The amounts are summed
      // under a single item, so a group has to ask for the same item throughout.
      if (cost.item) items.item = cost.item;
      items.needed = sumOf(items.needed, cost.needed);
    }
    const bool strongEnough = PlayerPool.getHero()->dwLevel >= chosen["解锁孔位所需角色等级"];
    // Both prices are drawn before the conditions are combined. Calling showCost() inside them
    // would leave a price undrawn when the hero's level is too low.
    const bool hasExperience = showCost(*this, experienceCost, experience), hasItems = showCost(*this, itemCost, items);
    grey("unlock by experience", !strongEnough || !hasExperience);
    grey("unlock by items", !strongEnough || !hasItems);
  }

  const Ref<Pages> board = widget<Pages>("board");
  std::vector<std::unique_ptr<BoardPage>> pages;
  int page = 1;
  TableRow chosen;
  TableRow unlocking;      // the slot that was chosen when the player paid for its group
  bool wasLocked = false;  // when the slot was chosen; its group is framed until it has been unlocked
  NodeRef tip;
  // Only the totals depend on the tab, so changing it redraws nothing else.
  Tabs tabs{*this, Tag("tabs"), {"基础属性", "特殊属性"}, [this](int) { drawTotals(); }};
};

Slot<InscriptionMain> screen;
const FunctionOpener opener{features::inscriptions, [] { return screen.open(); }};

// Lights up if a slot on any page can be acted on: an inscription that can be enhanced, or an
// unlocked empty slot that something in the bag fits. These are the conditions for the dot and the
// plus in SlotCell, and should change together with them.
const RedDot dot{"g_getScriptionStatue", [] {
                   if (!FunctionOpen.GetbOpenByFunctionId(features::inscriptions)) return false;
                   for (const TableRow row : mydb_mingwen_tbl)
                     if (const InscriptionSlot& slot = inscriptionSlot(row);
                         slot.unlock && (slot.item.dwBaseID ? canEnhance(slot.item) : !getIncriptionEquips(row).empty()))
                       return true;
                   return false;
                 }};

}  // namespace
