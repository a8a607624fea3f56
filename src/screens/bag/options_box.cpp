// Boxes from which the player chooses one of several items.
#include <algorithm>

#include "base/screen.h"
#include "screens/bag.h"
#include "screens/items.h"
#include "screens/kit/asker.h"
#include "screens/kit/count_chooser.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/reward_row.h"
#include "state/items.h"
#include "state/wardrobe.h"
#include "world/roles.h"

namespace {

// Takes the choices from the column for the hero's job; a job outside 0 to 2 falls back to the
// first column. The table is read again at each call. Elsewhere a choice is known by its place in
// this list, counted from 1.
std::vector<Reward> choicesOf(int box) {
  constexpr const char* columns[] = {"道具奖励_战", "道具奖励_法", "道具奖励_道"};
  const int job = PlayerPool.getHero()->job;
  return readRewards(mydb_optionsbox_tbl[box][columns[job >= 0 && job < 3 ? job : 0]]);
}

bool isTitle(int baseId) { return mydb_item_base_tbl[baseId]["道具类型说明|Proptypedescription"] == std::string_view("称号"); }
// Whether this is a title that the hero already owns, in which case a second one is useless. Titles that were used are in the
// wardrobe.
bool ownsTitle(int baseId) {
  const auto isIn = [baseId](const Items& items) { return std::ranges::count(items, baseId, &ItemRecord::dwBaseID) > 0; };
  return isTitle(baseId) &&
         (isIn(PackageInfo.getBagList()) || isIn(PackageInfo.getWareHouseList()) || WardrobeInfo->IsHasMountOrWing(baseId));
}

// Returns a short name. The names of titles end at another character than those of items.
std::string choiceName(int baseId) {
  // Both separators may be missing: find() then gives npos, and substr() keeps the whole text. The
  // title 甲·乙 becomes 甲.
  const std::string_view whole = mydb_item_base_tbl[baseId]["物品名称|szName"];
  const std::string_view name = isTitle(baseId) ? whole.substr(0, whole.find("·")) : shownName(whole);
  return std::string(name.substr(0, name.find("（")));
}

// --- The question how many boxes are opened for the same choice

constexpr CountForm counts{.nearest = true, .cutFill = true};

// Asks for the number of boxes once the choice is made. A yes closes the page and hands the number
// to `act`, which does the rest. `choice` counts from 1 and must lie within the list, as it serves
// as an index.
class OptionBox2 : public Page {
 public:
  OptionBox2(int box, int choice, std::function<void(int count)> act) : Page("自选礼包1"), box(box) {
    const int item = choicesOf(box)[choice - 1].itemId;
    write("question", "确定获得" + markup(22, itemColour(item), itemName(item)) + markup(22, COLOR_RICH::White, "？"));
    listen(itemsChanged, [this] { offer(count.count()); });
    // Wishes for a fifth of the boxes held, rounded down: 12 held gives 2, and 3 held gives 0.
    offer(PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(box) / 5);
    for (const Tag button : {Tag("close"), Tag("no")}) onTap(button, Sound::close, [this] { close(); });
    onTap("yes", Sound::close, [this, act = std::move(act)] {
      const Asker::Answer answered(asker);
      close();
      act(count.count());
    });
  }
  void update() override { write("count", "数量：" + std::to_string(count.count())); }

 private:
  // Called at the start and whenever items change. With no box left there is nothing to ask, so
  // the page closes before the chooser is offered 0.
  void offer(int wanted) {
    const int held = PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(box);
    if (!held) return close();
    write("held", "拥有礼包数：" + std::to_string(held));
    count.offer(held, wanted);
    update();
  }

  Asker asker{*this};
  const int box;
  CountChooser count{*this, counts, [this](int) { update(); }};
};
// Opens the first box of the table with an act that does nothing. The test for an empty list comes
// first because the constructor reads choice 1.
Slot<OptionBox2> countDialog{[] {
  const int box = (*mydb_optionsbox_tbl.begin()).key();
  return choicesOf(box).empty() ? NodeRef() : countDialog.open(box, 1, [](int) {});
}};

// --- The choice

class OptionBox1;

class ChoiceCell : public Row<Reward> {
 public:
  explicit ChoiceCell(OptionBox1* box);
  void draw(const Reward& reward) override;

 private:
  OptionBox1* const box;
  // The place given by the layout. draw() adds the indent to this, as adding it to the current
  // position would push the cell further at each redraw.
  const Vec2 middle = widget("choice")->position();
};

class OptionBox1 : public Page {
 public:
  explicit OptionBox1(int box) : Page("自选礼包"), box(box) {
    list("choices")->showBar(false);
    onTap("close", Sound::close, [this] { close(); });
    write("hint", markup(24, COLOR_RICH::PaleGold, "请从以上奖励中选择") + markup(24, COLOR_RICH::Green, "1个。"));
    onTap("take", [this] { take(); });
    onTap("details", [this] {
      const int item = choicesOf(this->box)[chosen - 1].itemId;
      PushUI(itemType(item) == ITEM_TYPE_EQUIP ? UI_baseEquipMain(item) : UI_BagItem_GainAll(item));
    });
    listen(itemsChanged, [this] {
      if (PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(this->box) == 0) close();
      else choose(chosen);  // the hero may now own the chosen title
    });
    listen(wardrobeChanged, [this] { choose(chosen); });
    choose(1);
  }

  // Also rebuilds the list, so listeners call it with an unchanged choice. Six choices give 4
  // columns, lastLine 4 and indent (4 + 4 - 6) * 168 / 2 = 168, which centres the two cells of the
  // second line. Three choices give 3 columns and no indent. An empty list would lead to a
  // division by 0; UI_OptionBox1() checks for that before opening.
  void choose(int index) {
    chosen = index;
    const std::vector<Reward> choices = choicesOf(box);
    const int count = static_cast<int>(choices.size()), columns = std::min(4, count);  // fewer than four are centred
    lastLine = (count - 1) / columns * columns;
    indent = static_cast<float>(lastLine + columns - count) * (width + gap) / 2;
    list("choices")->setSize({(width + gap) * static_cast<float>(columns) - gap, list("choices")->size().height});
    list("choices").renew<ChoiceCell>(choices, {.gap = gap, .perLine = columns}, this);
  }
  bool isChosen(int index) const { return index == chosen; }
  float indentOf(int place) const { return place < lastLine ? 0 : indent; }

 private:
  static constexpr float gap = 8, width = 160;
  void take() {
    // Copies box and choice, so that the message names what was chosen at this tap even if the
    // selection changes while the count dialog is open.
    const auto open = [box = box, choice = chosen](int count) { send_msg_3_21(box, choice, count); };
    const int held = PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(box);
    if (held == 1) open(1);
    else if (held > 1) PushUI(countDialog.open(box, chosen, open));
  }

  const int box;
  int chosen = 1;
  int lastLine = 0;  // the index of the first choice in it
  float indent = 0;
};

ChoiceCell::ChoiceCell(OptionBox1* box) : Row("自选礼包2"), box(box) {
  // index() counts from 0, but choices count from 1.
  onTap("choice", [this] { this->box->choose(index() + 1); });
}
void ChoiceCell::draw(const Reward& reward) {
  widget("choice")->setPosition(middle + Vec2{box->indentOf(index()), 0});
  widget<Image>("choice")->wear(box->isChosen(index() + 1) ? "row.on" : "row.off");
  iconIn(widget("icon")).setItemData(reward.itemId, reward.count);
  iconIn(widget("icon")).setTouchable(false);
  showIf(ownsTitle(reward.itemId), "owned");
  write("item", markup(20, itemColour(reward.itemId), g_LimitStrLength(choiceName(reward.itemId), 8)), Align::centre);
}

Slot<OptionBox1> page{[] { return UI_OptionBox1((*mydb_optionsbox_tbl.begin()).key()); }};

}  // namespace

NodeRef UI_OptionBox1(int boxBaseId) { return choicesOf(boxBaseId).empty() ? NodeRef() : page.open(boxBaseId); }
