// Lists the story dungeon's stages that drop an item, beside the item's window.
#include <algorithm>

#include "base/screen.h"
#include "screens/dungeons.h"
#include "screens/items.h"
#include "state/dungeons.h"
#include "state/function_gate.h"

namespace {

class GainStageRow : public Row<TableRow> {
 public:
  GainStageRow() : Row("产出途径2.5") {
    onTap("stage", [this] {
      const TableRow& row = entry();
      PushUI(UI_SubFB(row["大章节"], Instances::subIndexOf(row.key()), Instances::stageIndexOf(row.key())));
    });
  }
  void draw(const TableRow& row) override {
    const auto met = InstanceInfo->getConditionOpenStage(row["大章节"], storyLine, Instances::subIndexOf(row.key()),
                                                         Instances::stageIndexOf(row.key()));
    // One unmet condition is enough to grey the row.
    grey("stage", std::ranges::count(met, false) > 0);
    write("stage text", markup(20, COLOR_RICH::PaleGold, row["副本名称"]));
  }
};

class BagItem_GainWay : public Page {
 public:
  explicit BagItem_GainWay(const std::vector<int>& instances) : Page("产出途径2") {
    std::vector<TableRow> stages;
    // An id without a row in the table is skipped, so the list may be shorter than the ids passed
    // in.
    for (const int instance : instances)
      if (const TableRow row = pinsinfo_tbl_index(instance)) stages.push_back(row);
    list("stages").show<GainStageRow>(stages, {.gap = 12});
    // Which stages are listed is settled at opening. Later changes only redraw the rows, because
    // their grey state depends on the story's progress.
    for (Event<>* change : {&stagesChanged, &functionsChanged})
      listen(*change, [this] { list("stages")->refresh(list("stages")->count()); });
    constexpr float way = 115;
    // The page is first put 115 to the left, then slides back by the same distance, so it ends
    // where the layout has it. Both moves are relative and must use the same value.
    root().moveBy(-way, 0);
    root().run(moveBy(0.3f, {way, 0}));
  }
};

Slot<BagItem_GainWay> page{[] { return UI_BagItem_GainWay({1011, 1024, 2013, 3044}); }};

}  // namespace

NodeRef UI_BagItem_GainWay(const std::vector<int>& instances) { return page.open(instances); }
void CloseUI_BagItem_GainWay() { page.close(); }
