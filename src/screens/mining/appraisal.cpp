// Appraises an ore of the bag. The page first shows the possible results with their chances.
#include <algorithm>

#include "base/screen.h"
#include "screens/kit/item_grid.h"
#include "screens/kit/item_icon.h"
#include "screens/mining.h"
#include "state/spring_mine.h"

namespace {

using namespace COLOR_RICH;

class MiningPanel_Cell : public Page {
 public:
  // The page hands over a whole record, not just an id, and closes itself right after the call.
  // The caller therefore has nothing to close.
  explicit MiningPanel_Cell(std::function<void(const ItemRecord&)> choose) : Page("矿石选择") {
    onTap("close", Sound::close, [this] { close(); });
    write("hint", markup(22, Orange, "请选择需要鉴定的矿石"));
    onTap("choose", [this, choose = std::move(choose)] {
      // Only the id is remembered, so the record is looked up again in the bag as it is now. If
      // nothing was chosen, or the chosen ore has gone, the loop ends without a match and the
      // player is asked to choose.
      for (const ItemRecord& ore : getBagMineItem())
        if (ore.i64ItemID == chosen) {
          choose(ore);
          return close();
        }
      PushMsg("请先选中鉴定的矿石");
    });
    update();
  }
  void update() override {
    const Items ores = getBagMineItem();
    showIf(ores.empty(), "none");
    // A tap stores the id and then draws the grid again, because the mark on the chosen ore comes
    // from the value of `chosen` passed here.
    showItemGrid(list("ores"), ores, chosen, [this](const ItemRecord& ore) {
      chosen = ore.i64ItemID;
      update();
    });
  }

 private:
  std::int64_t chosen = 0;
};
// Opened through its slot alone, the picker has nobody waiting for an ore, so it gets a callback
// that does nothing.
Slot<MiningPanel_Cell> picker{[] { return picker.open([](const ItemRecord&) {}); }};

constexpr int shownResults = 5;

class MiningPanel : public Page {
 public:
  MiningPanel() : Page("挖矿1") {
    onTap("close", Sound::close, [this] { close(); });
    // The picker may outlast this page. whileOpen ties the callback to the page, since put() uses
    // its members.
    onTap("put in", [this] { PushUI(picker.open(whileOpen([this](const ItemRecord& ore) { put(ore); }))); });
    // An empty record clears the slot: its id and base id are 0, which update() takes as "no ore".
    onTap("ore", [this] { put({}); });
    onTap("appraise", [this] {
      if (!placed.i64ItemID) return PushMsg("请先放入矿石");
      send_msg_stSpringMineIdentify(placed.i64ItemID);
    });
    write("appraise text", "鉴  定");
    listen(itemsChanged, [this] { update(); });
    update();
  }

  // If the chosen stack is used up, another stack of the same ore replaces it.
  void update() override {
    // The id names one stack and the base id names the kind of ore. If the stack has left the bag,
    // the first stack of the same kind takes its place, and if there is none, the slot becomes
    // empty.
    if (placed.dwBaseID && !PackageInfo.getBagItemBy64id(placed.i64ItemID)) {
      const Items ores = getBagMineItem();
      const auto same = std::ranges::find(ores, placed.dwBaseID, &ItemRecord::dwBaseID);
      placed = same == ores.end() ? ItemRecord() : *same;
    }
    const int ore = placed.dwBaseID;
    showIf(!ore, "put in");
    showIf(ore, "ore");
    widget("put in")->setLook(getBagMineItem().empty() ? Look::plain : Look::sweep);
    // The column holds pairs such as "501-3000|502-10000": an item, and the upper bound of its
    // share of 10000. The bounds add up from left to right, so each chance is the bound minus the
    // one before. Here that gives 30% for 501 and 70% for 502.
    const Pieces results = Split(mydb_item_base_tbl[ore]["矿石鉴定"], "|");
    int before = 0;
    for (int i = 0; i < shownResults; ++i) {
      const Pieces result = i < std::ssize(results) ? Split(results[i], "-") : Pieces();
      const bool there = result.size() == 2;
      // Without an ore, all five places are shown empty. With one, only the places that have a
      // result stay visible.
      show({nth("result", i), nth("chance", i)}, there || !ore);
      CItemIcon& icon = iconIn(widget(nth("result", i)));
      icon.setVisible(there);
      write(nth("chance", i), there ? markup(20, Green, numberText((result[1] - before) / 100) + "%") : "", Align::centre);
      if (!there) continue;
      icon.setItemData(result[0]);
      // Must follow the text above, which still needs the bound of the previous result.
      before = result[1];
    }
    // Ends here without an ore, since the icon and name below need a real item.
    if (!ore) return write("ore name", "");
    CItemIcon& icon = iconIn(widget("ore"));
    icon.setItemData(ore, PackageInfo.getBagItemNumNotInBaiTan(ore));
    icon.setTouchable(false);  // so that a tap reaches the slot and takes the ore out
    write("ore name", markup(24, itemColour(ore), itemName(ore)), Align::centre);
  }

 private:
  void put(const ItemRecord& ore) {
    placed = ore;
    update();
  }
  ItemRecord placed;
};
Slot<MiningPanel> page;

}  // namespace

NodeRef UI_MiningPanel() { return page.open(); }
