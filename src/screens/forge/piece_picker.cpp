/*
 * Lets the player tick pieces from the list that a PieceChoice offers, and hands their ids to its
 * `done` function. With groups the page has tabs and a filter for weapons, and without them it is
 * one plain list. PiecePicker owns the offered items and the chosen ids. Its rows ask it how to
 * look and what to write, and send taps back to toggle(), which redraws the list. Choices are kept
 * as ids, so they can be matched again after the bag has changed and the offer is read anew.
 */
#include "screens/forge/piece_picker.h"

#include <algorithm>

#include "base/levels.h"
#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/occupant.h"
#include "screens/kit/tabs.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, orange{20, COLOR_RICH::Orange};

// The rows hold a pointer to the page, and their functions call into it. Their bodies therefore
// stand after the full definition of PiecePicker.
class PiecePicker;

class PieceLine : public Row<ItemRecord> {
 public:
  explicit PieceLine(PiecePicker* picker);
  void draw(const ItemRecord& item) override;

 private:
  PiecePicker* const picker;
  Occupant occupant;
};

class PiecePicker : public Page {
 public:
  // The base class is built first, so `given` still has its groups when the layout is picked, and
  // is moved from only afterwards.
  explicit PiecePicker(PieceChoice given) : Page(given.groups.empty() ? "合成2" : "装备分解1"), choice(std::move(given)) {
    // The tabs must exist before update(), which decides by them what to draw.
    if (!choice.groups.empty()) showGroups();
    // With groups, the close button accepts the choice as well.
    onTap("close", Sound::close, [this] {
      close();
      if (tabs) choice.done(choice.chosen);
    });
    onTap("ok", [this] {
      close();
      // Asks the bag again at the tap, because a single choice may have gone meanwhile. An empty
      // choice passes and reaches `done` as an empty list.
      const bool gone = choice.most == 1 && !choice.chosen.empty() && !PackageInfo.getBagItemBy64id(choice.chosen[0]);
      if (gone) return PushMsg("道具已不存在！");
      choice.done(choice.chosen);
    });
    listen(itemsChanged, [this] { lookAgain(); });
    update();
  }

  void update() override {
    // Works on a copy, as the other groups and chosenItems() still need the whole offer.
    Items shown = offered;
    if (tabs) {
      std::erase_if(shown, [this](const ItemRecord& item) { return !isInGroup(item); });
      showIf(filters(), "weapons only");
      widget<Image>("weapons only box")->wear(weaponsOnly ? "check.on" : "check.off");
    }
    // Pieces that are already taken count as well: two chosen and one taken with five slots give
    // "3/5". With groups, the second number is that of the listed pieces.
    const auto count = [this](std::string_view of, std::size_t whole) {
      return markup(22, COLOR_RICH::White, of) +
             markup(22, COLOR_RICH::BGold,
                    std::to_string(chosenItems().size() + choice.taken.size()) + "/" + std::to_string(whole));
    };
    write("count", tabs ? count(choice.groups[tabs->chosen()].counted, shown.size()) : count("已选装备：", choice.slots));
    showIf(shown.empty(), "nothing");
    list("pieces").renew<PieceLine>(std::move(shown), {.gap = 8}, this);
  }

  void toggle(const ItemRecord& piece) {
    // If nothing was erased, the piece was not chosen and is added. For a single choice the former
    // piece is cleared first, so a tap moves the choice instead of meeting the limit. With a limit
    // of 3, a fourth piece brings the message.
    if (std::erase(choice.chosen, piece.i64ItemID) == 0) {
      if (choice.most == 1) choice.chosen.clear();
      if (std::cmp_greater_equal(choice.chosen.size(), choice.most))
        return PushMsg("最多选择" + std::to_string(choice.most) + "件");
      choice.chosen.push_back(piece.i64ItemID);
    }
    update();
  }
  // Only gear has a power to show. Other items get their count instead when there are groups, and
  // just their level otherwise.
  std::string tellOf(const ItemRecord& piece) const {
    using namespace COLOR_RICH;
    const bool isGear = placeOf(piece.dwBaseID).has_value();
    const std::string power = isGear ? std::to_string(EquipInfo.getEquipAttack(piece)) : "";
    const Cell level = mydb_item_base_tbl[piece.dwBaseID]["等级需求|dwNeedLevel"];
    if (!tabs)
      return markup(20, PaleGold,
                    "装备等级：" + ReincarnationInfo.getShowLv(level).text + (isGear ? "    装备战力：" + power : ""));
    return white("等级:") + orange(isGear ? levelToWear(piece.dwBaseID, level) : std::string(level)) +
           white(isGear ? "    战斗力:" : "    数量:") + orange(isGear ? power : std::to_string(piece.dwCount));
  }
  bool isChosen(const ItemRecord& piece) const { return contains(choice.chosen, piece); }
  bool isTaken(const ItemRecord& piece) const { return contains(choice.taken, piece); }

 private:
  // Creates the tabs of the groups, and opens the group of the chosen pieces. If none are chosen, it is the group of the first
  // piece.
  void showGroups() {
    std::vector<std::string_view> names;
    int first = 0;
    // chosenItems() returns a temporary, so the conditional yields a new list in both cases, and
    // the reference keeps it alive until the end of the function.
    const Items& wanted = choice.chosen.empty() ? offered : chosenItems();
    for (const PieceChoice::Group& group : choice.groups) {
      // The size of `names` is the index of the group about to be added. Without a match the first
      // tab opens.
      if (!wanted.empty() && choice.groupOf(wanted[0]) == group.id) first = static_cast<int>(names.size());
      names.push_back(group.name);
    }
    tabs.emplace(
        *this, Tag("groups"), names,
        [this](int) {
          // Pieces of the former group would no longer be visible, yet would still be handed over,
          // so the choice starts empty.
          choice.chosen.clear();
          list("pieces").clear();
          update();
        },
        first);
    // When pieces were chosen beforehand, only the tab of their group stays enabled, since turning
    // to another one would clear them.
    for (int i = 0; !choice.chosen.empty() && i < std::ssize(names); ++i) tabs->enable(i, i == first);
    onTap("weapons only", [this] {
      weaponsOnly = !weaponsOnly;
      // Drops the chosen pieces that the filter now hides, so that nothing is handed over unseen.
      std::erase_if(choice.chosen, [this](std::int64_t id) {
        const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(id);
        return !item || !isInGroup(*item);
      });
      update();
    });
  }
  // Updates the list. Chosen pieces that are gone are removed, except for a single choice: there the "ok" button tells the
  // player.
  void lookAgain() {
    offered = choice.offer();
    if (tabs)
      std::erase_if(choice.chosen,
                    [this](std::int64_t id) { return std::ranges::find(offered, id, &ItemRecord::i64ItemID) == offered.end(); });
    update();
  }
  // Returns the chosen pieces in the order of the offer, not of the taps. Ids that are no longer
  // offered are left out.
  Items chosenItems() const {
    Items items;
    for (const ItemRecord& item : offered)
      if (contains(choice.chosen, item)) items.push_back(item);
    return items;
  }
  // The box stays ticked on the other tabs but has no effect there.
  bool filters() const { return tabs && tabs->chosen() == 0; }  // the first group is equipment
  // Needs the tabs, so it is called only when there are groups.
  bool isInGroup(const ItemRecord& item) const {
    if (choice.groupOf(item) != choice.groups[tabs->chosen()].id) return false;
    if (!weaponsOnly || !filters()) return true;
    const std::optional<WearPlace> place = placeOf(item.dwBaseID);
    // Suits pass the filter along with weapons. An item without a place to wear equals neither and
    // is left out.
    return place == WearPlace{LocationType::EQUIP, EQUIP_POS_WEAPON} || place == WearPlace{LocationType::EQUIP, EQUIP_POS_SUIT};
  }

  // Returns the condition to wear a piece: a peak level if there is one, or else reincarnations, or else a level.
  static std::string levelToWear(int baseId, const Cell& level) {
    const TableRow gear = mydb_item_equip_tbl[baseId];
    if (const Cell peak = gear["需求巅峰等级"]) return "巅峰" + peak;
    if (const Cell turns = gear["转生需求"]) return turns + "转";
    return level;
  }
  static bool contains(const std::vector<std::int64_t>& ids, const ItemRecord& piece) {
    return std::ranges::find(ids, piece.i64ItemID) != ids.end();
  }
  PieceChoice choice;
  // Must be declared after `choice`, because members are initialised in this order and this one
  // calls it.
  Items offered = choice.offer();
  std::optional<Tabs> tabs;
  bool weaponsOnly = false;
};

PieceLine::PieceLine(PiecePicker* picker) : Row("合成3"), picker(picker) {
  // Asks for the entry at the tap, so the row toggles the piece that it shows at that time.
  onTap("piece", [this] { this->picker->toggle(entry()); });
}
void PieceLine::draw(const ItemRecord& item) {
  occupant.is(item.i64ItemID, root());
  widget<Image>("piece")->wear(picker->isChosen(item) ? "row.on" : "row.off");
  grey("piece", picker->isTaken(item));
  iconIn(widget("icon")).setItemDataByCItem(item);
  // The icon lets taps through to the row, which toggles the piece.
  iconIn(widget("icon")).setTouchable(false);
  write("name", markup(24, itemColour(item), itemName(item)));
  write("about", picker->tellOf(item));
}

Slot<PiecePicker> picker{[] {
  // Stands in when the page is opened without a caller's choice: it lists the normal equipment of
  // the bag, allows three pieces and does nothing with the result.
  return choosePieces({.offer = [] { return PackageInfo.getBagNormalEquipList(); }, .most = 3, .done = [](const auto&) {}});
}};

}  // namespace

NodeRef choosePieces(PieceChoice choice) { return picker.open(std::move(choice)); }
void closePiecePicker() { picker.close(); }
