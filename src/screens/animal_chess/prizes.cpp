// Lists the prizes in a pool of animal chess.
#include "base/screen.h"
#include "screens/animal_chess/chess.h"
#include "screens/kit/item_icon.h"
#include "state/animal_chess.h"

namespace {

// Also the number of slots that PrizeRow fills or hides in its layout.
constexpr int perRow = 4;

// Only super rewards can be used up. An item that isn't in superInfo counts as not won yet, and
// with an allowance of 2 the second win uses the prize up.
bool isUsedUp(const TableRow& prize) {
  const auto won = animalChess->superInfo.find(prize["物品ID"]);
  return prize["是否超级奖励"] == 1 && won != animalChess->superInfo.end() && won->second >= prize["个人可获得次数"];
}

class Activity_DouShou_ShowReward : public Page {
 public:
  explicit Activity_DouShou_ShowReward(int pool) : Page("斗兽棋5") {
    onTap("close", [this] { close(); });
    // Two passes over the table keep its order within each group. A group without prizes gets no
    // heading either.
    for (const int isSuper : {1, 0}) {  // super rewards first
      std::vector<TableRow> prizes;
      for (const TableRow prize : mydb_doushou_tbl)
        if (prize["奖池类型"] == pool && prize["是否超级奖励"] == isSuper) prizes.push_back(prize);
      if (prizes.empty()) continue;
      const Widgets header("宝箱7");
      header.picture("heading", isSuper ? "res/UIEditor/Ostrel/baoxiang/chaoji.png" : "res/UIEditor/Ostrel/baoxiang/putong.png");
      append(header);
      // Ten prizes give rows of 4, 4 and 2. std::min() keeps the end of the last row inside the
      // vector.
      for (std::size_t i = 0; i < prizes.size(); i += perRow)
        append(rowOf({prizes.begin() + i, prizes.begin() + std::min(i + perRow, prizes.size())}));
    }
    widget<List>("prizes")->showBar(false);
  }

 private:
  // The Widgets objects last no longer than one turn of the loops in the constructor. What stays
  // in the list is the root node.
  void append(const Widgets& row) const { list("prizes")->append(Held<Node>(&row.root())); }
  class PrizeRow : public Widgets {
   public:
    explicit PrizeRow(const std::vector<TableRow>& prizes) : Widgets("宝箱8") {
      for (int i = 0; i < perRow; ++i) {
        const Tag slot = nth("slot", i), soldOut = nth("sold out", i);
        showIf(i < std::ssize(prizes), slot);
        // The test of the index must come first, since the last row may hold fewer prizes than
        // slots.
        showIf(i < std::ssize(prizes) && isUsedUp(prizes[i]), soldOut);
        // The slot and its mark are hidden by now, and there is no prize to read for them.
        if (i >= std::ssize(prizes)) continue;
        const int item = prizes[i]["物品ID"];
        iconIn(widget(slot), 0.8f).setItemData(item, prizes[i]["物品数量"].number());
        write(nth("name", i), markup(20, itemColour(item), itemName(item)));
        picture(soldOut, "res/UIEditor/Ostrel/xinchunhuodong/yishouwan1.png");
      }
    }
  };
  static PrizeRow rowOf(const std::vector<TableRow>& prizes) { return PrizeRow(prizes); }
};

Slot<Activity_DouShou_ShowReward> page{[] { return UI_Activity_DouShou_ShowReward(0); }};

}  // namespace

NodeRef UI_Activity_DouShou_ShowReward(int pool) { return page.open(pool); }
