// Screens for goals: those of the week, those that reward weapons, and those for players who come back after a long absence.
#include <algorithm>

#include "base/red_dots.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/slots.h"
#include "screens/quests.h"
#include "state/function_gate.h"
#include "state/goals.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
using enum GoalKind;

// The job matters: one goal can give different rewards to heroes of different jobs.
std::string_view rewardsForHero(const TableRow& goal) { return goalRewards(goal, PlayerPool.getHero()->job); }

class GoalRow : public Row<TableRow> {
 public:
  GoalRow() : Row("特惠活动10") {
    onTap("claim", [this] { claimGoal(entry().key()).movesRows(); });
  }
  void draw(const TableRow& goal) override {
    const int wanted = goal["目标"];
    const auto known = goals->reached.find(goal.key());
    // A goal without an entry counts as 0, and progress is capped at the target: 12 of 10 is shown
    // as "10/10".
    const int reached = known == goals->reached.end() ? 0 : std::min(known->second, wanted);
    write("text", markup(24, BGold, goal["说明"]) + markup(22, reached < wanted ? PaleGold : Green,
                                                           "  " + std::to_string(reached) + "/" + std::to_string(wanted)));
    showClaim(*this, {}, goals->can(goal), goals->claimed.contains(goal.key()));
    g_InitItemCell(*this, {.slots = inRow("slot1", 5), .scale = 0.8f}, readRewards(rewardsForHero(goal)));
  }
};

// The subclasses differ in kind, title and rule alone. The constructor calls update() itself, and
// at that point an override in a subclass wouldn't be reached, so update() may use only what
// GoalPage has set up.
class GoalPage : public Page {
 protected:
  GoalPage(GoalKind kind, std::string_view title, std::string_view rule) : Page("目标奖励"), kind(kind) {
    onTap("close", Sound::close, [this] { close(); });
    write("title", title);
    write("hint", rule);
    listen(goalsChanged, [this] { update(); });
    // Some goals depend on the hero's level, and the server doesn't tell their progress by itself.
    listen(functionsChanged, queryGoals);
    queryGoals();
    // Draws what is known now. When the goals change, for instance through the answer to the
    // query, goalsChanged draws them again.
    update();
  }

  // Builds the list anew from the table. The welcome gift is left out, since openWelcomeBack()
  // offers it in a window of its own.
  void update() override {
    std::vector<TableRow> open;
    for (const TableRow goal : mydb_mubiao_tbl)
      if (goal["类型"] == static_cast<int>(kind) && goal.key() != welcomeGift) open.push_back(goal);
    // false sorts before true: goals ready to claim (false, false) come first, then unfinished
    // ones (false, true), then claimed ones. The stable sort keeps the table's order within each
    // group.
    std::ranges::stable_sort(
        open, {}, [](const TableRow& goal) { return std::pair(goals->claimed.contains(goal.key()), !goals->can(goal)); });
    list("goals").renew<GoalRow>(std::move(open), {.gap = 8});
  }

 private:
  const GoalKind kind;
};

struct WeekMission : GoalPage {
  WeekMission() : GoalPage(ofWeek, "每周任务", "每周一零点重置，奖励请及时领取") {}
};
struct StageWeapon : GoalPage {
  StageWeapon() : GoalPage(weapon, "阶段神兵", "每到一个阶段，赠一件神兵") {}
};
struct welcomeGoHome_welfare : GoalPage {
  welcomeGoHome_welfare() : GoalPage(comeback, "欢迎回来", "回归之后，每天都有一份心意") {}
};

Slot<WeekMission> week;
Slot<StageWeapon> weapons;
Slot<welcomeGoHome_welfare> comebackDays;

// The dot for returning players also needs GOHOME_REWARD_STATUS to be unset, the same condition
// under which openWelcomeBack() shows the list of goals.
const IconDot dots[] = {
    IconDot(
        HudIcon::weeklyTasks, [] { return goals->waits(ofWeek); }, goalsChanged),
    IconDot(
        HudIcon::stageWeapon, [] { return goals->waits(weapon); }, goalsChanged),
    IconDot(HudIcon::welcomeBack, [] { return goals->waits(comeback) && !*GOHOME_REWARD_STATUS; }, goalsChanged)};

}  // namespace

NodeRef UI_WeekMission() { return week.open(); }
NodeRef UI_StageWeapon() { return weapons.open(); }

// While GOHOME_REWARD_STATUS is set, the hero gets the window for the welcome gift; otherwise the
// list of comeback goals opens.
NodeRef openWelcomeBack() {
  if (!*GOHOME_REWARD_STATUS) return comebackDays.open();
  const TableRow gift = mydb_mubiao_tbl[welcomeGift];
  // The window gets its rewards with ":" in place of "-", so "101-5" becomes "101:5".
  return UI_Common_GetRewardTips(
      markup(24, PaleGold, gift["说明"]), StringReplace(rewardsForHero(gift), "-", ":"), [] { return *GOHOME_REWARD_STATUS; },
      [] { claimGoal(welcomeGift); });
}
