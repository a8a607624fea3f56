/*
 * Answers a shortage of some resource with a small panel that lists the ways to get it and leads
 * the player to the one he taps. Type 1, experience, takes its ways from waysToExperience; other
 * types take theirs from mydb_ziyuanhuoqu_tbl. Both sources become Way records, whose take
 * function hides where they came from. The panel builds them anew when functions, daily times or
 * missions change, and a tap closes the panel before it takes the way.
 */
#include <algorithm>

#include "base/screen.h"
#include "screens/gains.h"
#include "screens/text_actions.h"
#include "screens/world.h"
#include "state/daily_times.h"
#include "state/function_gate.h"
#include "state/quests.h"
#include "world/roles.h"

namespace {

constexpr int experience = 1;
constexpr int hangUp = -1;  // stands in the table in place of a feature

struct Way {
  std::string name;
  int order;
  std::function<void()> take;
};

std::function<void()> actionOf(const TableRow& row) {
  enum Kind { text = 1, ringQuest = 2, hunt = 3 };
  switch (int(row["功能类型"])) {
    case text: return [call = row["功能挂接方法"]] { runTextAction(call); };
    case ringQuest:
      // Looks the quest up at the tap, not when the list is drawn, so the action follows the quest
      // of that moment.
      return [] {
        const QuestLog& quests = *MissionInfo;
        quests.OperateFunctionByMissionID(loopMissionRow(quests.LoopDataList.nID));
      };
    case hunt: return goHunting;
    default: return [] {};
  }
}

std::vector<Way> waysTo(int type) {
  std::vector<Way> ways;
  if (type == experience) {
    for (const TableRow& row : waysToExperience())
      ways.push_back({row["功能名称"], row["功能排序"], [code = int(row["功能代号"])] {
                        if (code == hangUp) goHunting();
                        else FunctionOpen.OpenPanelByFunctionIdEx(FunctionId(code));
                      }});
    return ways;
  }
  // A row needs the right resource and a hero of its level: one with level 40 is left out at 39.
  // The ring quest also needs a loop mission.
  for (const TableRow row : mydb_ziyuanhuoqu_tbl)
    if (row["资源类型"] == type && PlayerPool.getHero()->dwLevel >= row["功能等级"] &&
        (row["功能名称"] != "环式任务" || MissionInfo->GetbLoopMission()))
      ways.push_back({row["功能名称"], row["显示顺序"], actionOf(row)});
  return ways;
}

std::string nameOf(int type) {
  if (type == experience) return "经验";
  for (const TableRow row : mydb_ziyuanhuoqu_tbl)
    if (row["资源类型"] == type) return row["资源名称"];
  return "";
}

class WayRow : public Row<Way> {
 public:
  WayRow() : Row("资源获取提示1") {
    onTap("way", [this] {
      // Copies the function first, because closing the panel may destroy this row together with
      // its entry.
      const std::function<void()> take = entry().take;
      CloseUI_ResourceTips();
      take();
    });
  }
  void draw(const Way& way) override { write("way text", markup(22, COLOR_RICH::PaleGold, way.name)); }
};

class ResourceTips : public Page {
 public:
  ResourceTips(int type, float x) : Page("资源获取提示"), type(type), panel(root().childNamed("tips")) {
    panel->setPosition(x, panel->position().y);
    panel->setScale(0.1f);
    panel->run(scaleTo(0.3f, 1));
    write("question", markup(26, COLOR_RICH::BGold, "缺少" + nameOf(type) + "?"));
    for (Event<>* change : {&functionsChanged, &dailyTimesChanged, &missionsChanged}) listen(*change, [this] { update(); });
    update();
    onTap("mask", [this] {
      // Stops further taps during the 0.3 seconds of shrinking, which would otherwise start the
      // closing again.
      enable({"mask"}, false);
      panel->run(sequence({scaleTo(0.3f, 0.1f), call([this] { close(); })}));
    });
  }

  void update() override {
    std::vector<Way> ways = waysTo(type);
    std::ranges::stable_sort(ways, {}, &Way::order);
    showIf(ways.size() >= 4, "more ways");
    list("ways").renew<WayRow>(std::move(ways), {.gap = 12});
  }

 private:
  const int type;
  const NodeRef panel;
};

Slot<ResourceTips> tips{[] { return UI_ResourceTips(2, 330); }};

}  // namespace

NodeRef UI_ResourceTips(int type, float x) { return tips.open(type, x); }
void CloseUI_ResourceTips() { tips.close(); }

std::vector<TableRow> waysToExperience() {
  std::vector<TableRow> ways;
  for (const TableRow row : mydb_shenjituijian_tbl) {
    const FunctionId function{int(row["功能代号"])};
    const bool leavesWhenDone = row["完成后是否消失"] == 1;
    const auto [uses, target] = FunctionOpen.GetNumsByFunctionID(function);
    // With the flag set, 3 uses of 3 make a row done. A target of 0 never counts as done.
    const bool done = leavesWhenDone && target > 0 && uses >= target;
    // The hang-up row stays whatever the gate says, since its code stands for no feature.
    if (row["功能代号"] == hangUp || (!done && FunctionOpen.GetbOpenByFunctionId(function))) ways.push_back(row);
  }
  std::ranges::stable_sort(ways, {}, [](const TableRow& row) { return row["功能排序"].number(); });
  return ways;
}
