/*
 * Shows the daily tasks still on offer, and reward boxes that stand along a progress bar. The page
 * builds both from the tables and the shared dailyMissions state, and draws them again when the
 * missions, the battle pass or the hero's level change. Taps send a claim, open a box's reward or
 * lead to the place of a task; the display follows when the state changes. The functions at the
 * end sum up the same state for the rest of the program and don't need the page to be open.
 */
#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <span>

#include "base/levels.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/sound.h"
#include "screens/hud.h"
#include "screens/kit/reward_box.h"
#include "screens/quests.h"
#include "screens/quests/daily_shortcuts.h"
#include "state/battle_pass.h"
#include "state/daily_missions.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "world/roles.h"

namespace {

constexpr Tag bar = "progress fill";

// The ids run from 1 in the order of the array, so the number of boxes in use is also the id of
// the last one, and serves as its key in the table. The two file names are the pictures before and
// after the claim.
struct Box {
  int id;
  Tag button, picture, caption;
  const char *full, *empty;
};
constexpr Box allBoxes[] = {{1, "box1", "chest1", "reward1", "goldmu", "kaimu"},
                            {2, "box2", "chest2", "reward2", "hered", "kaired"},
                            {3, "box3", "chest3", "reward3", "hegold", "kaiopen"}};
// Returns the boxes for which the table has a reward.
std::span<const Box> boxes() { return std::span(allBoxes).first(std::min(std::size(allBoxes), mydb_dailyreward_tbl.size())); }

struct Task {
  int id, order;
  bool complete;
};

class TaskRow : public Row<Task> {
 public:
  TaskRow() : Row("每日任务1") {
    onTap("claim", [this] { send_msg_9_7(entry().id); });
    onTap("go", [this] { OpenFunctionPanelByID(mydb_dailyactivity_tbl[entry().id]["活动类型|dwType"]); });
    write("claim text", markup(24, COLOR_RICH::White, "领取奖励"));
    write("go text", markup(24, COLOR_RICH::White, "前往"));
  }

  void draw(const Task& task) override {
    using namespace COLOR_RICH;
    const TableRow row = mydb_dailyactivity_tbl[task.id];
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    write("task", markup(26, BGold, row["活动描述|des"]));
    write("details", markup(20, PaleGold, row["详情说明|ReadMe"]));
    write("times", markup(22, Green,
                          "（" + std::to_string(dailyMissions->timesDone(task.id)) + "/" + row["活动目标数目|dwDoneVal"] + "）"));
    const Cell experience = exp_table_index(hero->dwLevel, hero->job)["每日任务经验奖励|DailyExp"];
    std::string rewards = markup(22, PaleGold, "奖励：") + markup(22, Green, "经验" + returnNumerStr(experience));
    // Battle pass points are mentioned only while the pass is open and if the task gives some.
    if (DragonWarfareInfo->isOpen && row["战令点"] > 0) rewards += "    战令点" + row["战令点"];
    write("rewards", rewards);
    showIf(task.complete, "claim");
    // Compares the text of the cell, so only a literal 0 hides the button.
    showIf(!task.complete && row["是否显示前往按钮"].text() != "0", "go");
  }
};

// Listens to the missions while it is open, so its button turns grey and changes its caption once
// the box has been claimed.
class DailyMission_Reward : public RewardBox {
 public:
  explicit DailyMission_Reward(int box)
      : RewardBox({.text = mydb_dailyreward_tbl[box]["刻度标题|ScaleTitle"],
                   .rewards = mydb_dailyreward_tbl[box]["活跃度奖励|chRewards"],
                   .joiner = "-"},
                  [box] { send_msg_9_35(box); }),
        box(box) {
    listen(dailyMissionsChanged, [this] { update(); });
    update();
  }
  void update() override {
    write("claim text", dailyMissions->boxes[box] ? "已领取" : "领取奖励");
    grey("claim", !dailyMissions->canClaimBox(box));
  }

 private:
  const int box;
};
Slot<DailyMission_Reward> reward{[] { return reward.open(1); }};

class DailyMission : public Page {
 public:
  // The bar's full length has to be measured before the first update, which sets the width of the
  // same widget to the share that is filled.
  DailyMission() : Page("每日任务"), barLength(widget(bar)->size().width) {
    onTap("close", Sound::close, [this] { close(); });
    write("done hint", "完成数量");
    for (const Box& box : allBoxes) hide({box.button, box.caption});
    const int most = mydb_dailyreward_tbl[boxes().size()]["活跃度|dwVal"];
    // Starts far enough to the left that the first box isn't pushed aside by a neighbour it
    // doesn't have.
    float x = -barLength;
    for (const Box& box : boxes()) {
      const float share = static_cast<float>(mydb_dailyreward_tbl[box.id]["活跃度|dwVal"].number()) / std::max(most, 1);
      // The box stands on the bar at its number of tasks, but not over another box.
      const float room = widget(box.caption)->size().width;
      // The inner max keeps a caption's width from the box before, the outer min leaves room for
      // the boxes after. With a bar of 600, captions of 100 and thresholds 5, 6 and 20, the boxes
      // stand at 150, 250 instead of 180, and 600.
      x = std::min(std::max(barLength * share, x + room), barLength - room * static_cast<float>(boxes().size() - box.id));
      widget(box.button)->setPosition(x, widget(box.button)->position().y);
      widget(box.caption)->setPosition(x - widget(box.caption)->size().width / 2, 32);
      show({box.button, box.caption});
      // The reference leads into the static array allBoxes, so it stays valid after the loop and
      // for as long as the handler exists.
      onTap(box.button, [&box] { PushUI(reward.open(box.id)); });
    }
    for (Event<>* change : {&dailyMissionsChanged, &battlePassChanged}) listen(*change, [this] { update(); });
    listen(heroChanged, [this] {  // the hero's level decides which tasks he has, and a reward may raise it
      // heroChanged may come for other reasons, so the page is drawn again only if the level
      // differs from the one last seen.
      if (changeTo(level, PlayerPool.getHero()->dwLevel)) update();
    });
    every(everyFrame, [this](float seconds) { swing(seconds); });
    PlayOnlyOneEffect("res/sound/meirirenwu.mp3");
    update();
  }

  void update() override {
    using namespace COLOR_RICH;
    const int done = dailyMissions->claimedTasks();
    write("done", std::to_string(done));
    for (const Box& box : boxes()) {
      const TableRow row = mydb_dailyreward_tbl[box.id];
      const bool claimed = dailyMissions->boxes[box.id];
      picture(box.picture, std::string("res/UIEditor/Ostrel/meiritask/") + (claimed ? box.empty : box.full) + ".png");
      write(box.caption, claimed ? markup(20, Green, "已领取") : markup(20, BOrange, "任务数：" + row["活跃度|dwVal"]));
      (dailyMissions->canClaimBox(box.id) ? FUN_Shader_MIZI : FUN_Shader_Close)(widget(box.picture));
    }
    const Ref<Node> fill = widget(bar);
    // The last box marks the full bar. If it needs 20 tasks, 12 fill 0.6 of the length and 25 fill
    // no more than all of it. A threshold of 0 leaves the bar empty instead of dividing by it.
    const float most = mydb_dailyreward_tbl[boxes().size()]["活跃度|dwVal"];
    const float share = most > 0 ? std::min(static_cast<float>(done) / most, 1.f) : 0;
    fill->setVisible(share > 0);
    fill->setSize({barLength * share, fill->size().height});

    std::vector<Task> open;
    for (const TableRow task : mydb_dailyactivity_tbl)
      if (const int id = task.key(); isOffered(task) && !dailyMissions->tasks[id])
        open.push_back({id, task["排序"], dailyMissions->isComplete(id)});
    // false sorts before true, so complete tasks come first, and the table's order decides within
    // each group: a complete task with order 9 stands above an incomplete one with order 1.
    std::ranges::sort(open, {}, [](const Task& task) { return std::pair(!task.complete, task.order); });
    showIf(open.empty(), "none");
    // When the list is empty, the message names the level that brings more tasks, or says that all
    // are done if no such level exists.
    const std::optional<int> next = levelOfNextTask();
    write("none", next ? ReincarnationInfo.getShowLv(*next).text + "级开启更多任务" : "今日任务已全部完成");
    list("tasks").renew<TaskRow>(std::move(open), {.gap = 8});
  }

 private:
  // Shakes the boxes that can be claimed for one second in three.
  void swing(float seconds) {
    constexpr float shaking = 1, round = 3, degrees = 5, timesPerSecond = 5;
    // Keeps the phase within one round of three seconds. At 0.05 seconds the sine is at its peak
    // and the angle is 5 degrees; from second 1 on it is 0.
    phase = std::fmod(phase + seconds, round);
    const float angle = phase < shaking ? degrees * std::sin(2 * std::numbers::pi_v<float> * timesPerSecond * phase) : 0;
    // Boxes that can't be claimed are set to 0 in each frame as well, so one that is claimed in
    // mid-swing stands straight again.
    for (const Box& box : boxes()) widget(box.picture)->setRotation(dailyMissions->canClaimBox(box.id) ? angle : 0);
  }

  const float barLength;
  float phase = 0;
  int level = PlayerPool.getHero()->dwLevel;
};

Slot<DailyMission> page;

const FunctionOpener opener{features::dailyTasks, [] { return UI_DailyMission(); }};

// Adds up boxes and tasks, as both have rewards of their own. The dot below also listens to
// heroChanged, since the hero's level affects which tasks he has.
int rewardsToClaim() {
  return static_cast<int>(
      std::ranges::count_if(boxes(), [](const Box& box) { return dailyMissions->canClaimBox(box.id); }) +
      std::ranges::count_if(dailyMissions->progress, [](const auto& task) { return dailyMissions->canClaimTask(task.first); }));
}
const IconDot dot{HudIcon::dailyTasks, rewardsToClaim, dailyMissionsChanged, heroChanged};
const Listening tracker = dailyMissionsChanged.listen(g_UpdateCurMissionBox);

}  // namespace

NodeRef UI_DailyMission() { return page.open(); }
void CloseUI_DailyMission() { page.close(); }

// Tasks that aren't offered to the hero are left out of both numbers, so done can be compared with
// open.
DailyTasks g_GetDailyMisstionNum() {
  DailyTasks count;
  for (const TableRow task : mydb_dailyactivity_tbl) {
    if (!isOffered(task)) continue;
    ++count.open;
    count.done += dailyMissions->tasks[static_cast<int>(task.key())];
  }
  return count;
}

// Stays true until each offered task is done and each box in the table has been claimed, even if a
// box can't be claimed yet: 8 of 8 tasks with one box left still gives true. While the feature is
// closed the answer is false.
bool g_getDailyMissitionState() {
  if (!FunctionOpen.GetbOpenByFunctionId(features::dailyTasks)) return false;
  const auto [done, open] = g_GetDailyMisstionNum();
  return done < open || std::ranges::any_of(boxes(), [](const Box& box) { return !dailyMissions->boxes[box.id]; });
}
