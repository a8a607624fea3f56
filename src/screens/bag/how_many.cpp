// Asks how many items of a stack are used, or moved to a new stack.
#include "base/globals.h"
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/asker.h"
#include "screens/kit/count_chooser.h"
#include "screens/kit/item_actions.h"
#include "state/items.h"

namespace {

constexpr CountForm counts{.nearest = true, .cutFill = true};
constexpr int chests = 10;

// The texts and numbers of one question. In a default value `most` is 0, which means that there is
// nothing to choose from.
struct HowMany {
  std::string question;
  std::string_view button;
  int held = 0, most = 0, usual = 1;
  bool operator==(const HowMany&) const = default;
};

std::string nameOf(const ItemRecord& item) { return markup(20, itemColour(item), itemName(item)); }

// One dialog serves both using and splitting: `ask` describes the choice for the present state of
// the stack, and `act` carries it out. Both are plain function pointers, so the lambdas passed for
// them can't capture anything.
class CountDialog : public Page {
 public:
  using Ask = HowMany (*)(const ItemRecord&);
  using Act = void (*)(const ItemRecord&, int count);

  CountDialog(const ItemRecord& item, Ask ask, Act act) : Page("背包使用"), id(item.i64ItemID), ask(ask) {
    for (const Tag button : {Tag("close"), Tag("no")}) onTap(button, Sound::close, [this] { close(); });
    onTap("yes", Sound::close, [this, act] {
      const Asker::Answer answered(asker);
      // The stack is looked up again by its id, so `act` gets its present state. If it has gone,
      // the dialog closes without doing anything.
      const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(id);
      close();
      if (item) act(*item, count.count());
    });
    listen(itemsChanged, [this] { offer(); });
    offer();
  }
  void update() override { write("count", markup(22, COLOR_RICH::PaleGold, count.count())); }

 private:
  // Keeps the number that the player has chosen, as long as the stack contains that many.
  void offer() {
    const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(id);
    // A stack that has gone gives the default value with `most` 0, so the next line closes the
    // dialog in that case too. After it, `item` is known to hold a record.
    const HowMany now = item ? ask(*item) : HowMany();
    if (now.most < 1) return close();
    // Changes to other items end here. The first call always gets past this, since `offered` still
    // has `most` 0.
    if (now == offered) return;
    // A number that differs from the last suggestion was chosen by the player. Before the first
    // offer there was no suggestion, which `offered.most` tells. This must be worked out before
    // `offered` is replaced. If 20 was suggested and the player picked 7, the 7 is kept; an
    // untouched 20 follows the new suggestion.
    const bool hasChosen = count.count() != offered.usual && offered.most;
    offered = now;
    write("item", nameOf(*item));
    write("question", markup(20, COLOR_RICH::White, "共有" + std::to_string(now.held) + "个") + nameOf(*item) + "\n" +
                          markup(20, COLOR_RICH::White, now.question));
    write("yes text", now.button);
    count.offer(now.most, hasChosen ? count.count() : now.usual);
    update();
  }

  Asker asker{*this};
  const std::int64_t id;
  const Ask ask;
  HowMany offered;
  CountChooser count{*this, counts, [this](int) { update(); }};
};

HowMany askForUse(const ItemRecord& item) {
  const TableRow row = mydb_item_base_tbl[item.dwBaseID];
  // Counted by item id, so other stacks of the same item are included, not just the one that was
  // tapped.
  const int held = PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(item.dwBaseID), stack = row["最大叠加数量|dwMaxCount"];
  const std::optional<int> limit = limitOf(item.dwBaseID);
  const int most = std::min(held, limit.value_or(held));
  // The first case that fits decides: a table value of 1 suggests 1, a limited item suggests all
  // that is allowed, and a chest suggests 1. Anything else suggests up to one full stack: with 150
  // held and a stack size of 99, that is 99.
  const int usual = row["批量使用默认数量1"] == 1       ? 1
                    : limit                             ? most
                    : itemType(item.dwBaseID) == chests ? 1
                                                        : std::min(most, stack);
  return {"请选择使用" + nameOf(item) + markup(20, COLOR_RICH::White, "的数量"), "使用", held, most, usual};
}

// One item has to remain in the old stack, so a stack of 10 offers 1 to 9 and a stack of 1 offers
// nothing. The suggestion is the default 1.
HowMany askForSplit(const ItemRecord& item) { return {"请选择需要拆分开的数量", "确定", item.dwCount, item.dwCount - 1}; }

Slot<CountDialog> dialog{[]() -> NodeRef {
  for (const ItemRecord& item : PackageInfo.getBagGoodsList())
    if (item.dwCount > 1) return UI_BagItem_Use(item.i64ItemID);
  return {};
}};

NodeRef open(std::int64_t id, CountDialog::Ask ask, CountDialog::Act act) {
  const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(id);
  // Nothing is opened while another count dialog is open, or if there is nothing to choose from.
  return item && !dialog && ask(*item).most > 0 ? dialog.open(*item, ask, act) : NodeRef();
}

}  // namespace

// The table has a text like "702001-5|702002-10": items and their limits.
std::optional<int> limitOf(int baseId) {
  // With the text above, item 702002 gives 10. No value means that there is no limit, which
  // differs from a limit of 0: that one makes `most` 0 and keeps the dialog from opening.
  for (const Cell entry : Split(globalText(Global::mostUsedAtOnce), "|"))
    if (const Pieces limit = Split(entry, "-"); limit[0] == baseId) return int(limit[1]);
  return {};
}

NodeRef UI_BagItem_Use(std::int64_t id) {
  return open(id, askForUse, [](const ItemRecord& item, int count) {
    useSome(item, count);
    CloseUI_BagAll();  // so that the player sees an effect in the world
  });
}
NodeRef UI_ItemSplit(std::int64_t id) {
  return open(id, askForSplit, [](const ItemRecord& item, int count) { SendMsg_3_11(item.i64ItemID, count); });
}
