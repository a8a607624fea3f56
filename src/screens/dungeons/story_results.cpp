// The result of a stage of the story, with the ways to go on.
#include <algorithm>

#include "base/screen.h"
#include "engine/change.h"
#include "screens/dungeons.h"
#include "screens/kit/result_panel.h"
#include "screens/kit/slots.h"
#include "state/daily_times.h"
#include "state/dungeons.h"
#include "state/function_gate.h"
#include "state/quests.h"
#include "state/resources.h"
#include "world/roles.h"

namespace {

// Shows the gains and decides whether the hero moves on or leaves. The decision is made by one
// function, offer, which runs at once and again after each change that could alter it.
class FB_Success : public ResultPanel {
 public:
  FB_Success(int won, const StageGains& gains) : ResultPanel("挑战成功") {
    showGains({.slots = inRow("slot", 3), .names = inRow("name", 3)},
              {{GRT_GOLD, static_cast<double>(gains.gold)},
               {GRT_EXP, static_cast<double>(gains.exp)},
               {GRT_SOUL, static_cast<double>(gains.soul)}},
              ignoreTaps);
    for (const Tag button : {Tag("close"), Tag("leave")}) leadOn(button, send_msg_7_35);

    const std::optional<Instances::Stage> current = InstanceInfo->getCurFBOnlyID();
    // Without a current stage the number is 0, and the row is then expected to be missing. The
    // constructor stops at that point with the button to go on hidden, and no countdown is
    // started.
    const int next = current ? Instances::getNextStageOnlyID(current->onlyId) : 0;
    const TableRow row = mydb_pinsinfo_tbl[next];
    hide({"go on"});
    if (!row) return;  // there is no next stage

    const int difficulty = current->difficulty;
    const auto goOn = orLeave([next, difficulty] { SendMsg_2_91(next, difficulty); });
    leadOn("go on", goOn);
    // Captures copies, because it outlives the constructor as a listener. The hero, the conditions
    // and the quest are read anew at each call.
    const auto offer = [=, this] {
      const RoleRef<HeroRecord> hero = PlayerPool.getHero();
      const auto conditions = InstanceInfo->getConditionOpenStage(row["大章节"], row["副本类型"], Instances::subIndexOf(next),
                                                                  Instances::stageIndexOf(next), difficulty);
      const bool isDone = row["副本类型"] == eliteLine && (*VIP_RightTimes)[VIP_RIGHT::VR_HERO_TIME].usedUp();  // today
      // Going on takes stamina for the next stage and a list of conditions without a single false
      // one. If something is lacking the button turns grey, but it stays visible as long as it is
      // offered.
      const bool able = !isDone && hero->nBodyNum >= row["消耗体力"] && std::ranges::count(conditions, false) == 0;
      // The stage just won says whether there is a way forward, and the next one says which level
      // the hero needs.
      const bool offered = mydb_pinsinfo_tbl[won]["是否可前进"] != "0" && row["挑战等级"] <= hero->dwLevel;
      grey("go on", !able);
      showIf(offered, "go on");
      const bool isWhatHeCameFor = MissionInfo->stageOnHisWay() == won;  // the hero's quest asked for this stage, so he returns
      const bool leads = offered && able && !isWhatHeCameFor;
      // Stops here if the decision is the same as before, so that a stream of changes doesn't
      // start the five seconds over again. leadsOn is empty at first, which makes the first
      // decision count as a change.
      if (!changeTo(leadsOn, leads)) return;
      if (leads) leadOnIn("ending", 5, "秒后自动传送至下一场景", goOn);
      else leadOnIn("ending", 5, "秒后自动离开场景", send_msg_7_35);
    };
    offer();
    // The changes by this victory may arrive after it.
    for (Event<>* change : {&stagesChanged, &heroChanged, &dailyTimesChanged, &missionsChanged}) listen(*change, offer);
  }

 private:
  std::optional<bool> leadsOn;
};

// Features that make the hero stronger.
constexpr FunctionId advice[] = {features::enhancement, features::mounts, features::godSuits, features::refining};

class FB_Failed : public ResultPanel {
 public:
  explicit FB_Failed(int seconds = 10) : ResultPanel("挑战失败") {
    write("words", "大侠，不要气馁，可通过以下途径提升战力！");
    for (int i = 0; i < static_cast<int>(std::size(advice)); ++i) {
      onTap(nth("advice", i), [this, function = advice[i]] {
        // The hero leaves the stage and the page closes before the feature's own panel is opened,
        // so that panel isn't closed along with this one.
        send_msg_7_35();
        close();
        FunctionOpen.OpenPanelByFunctionId(function);  // or says when it will be open
      });
    }
    for (const Tag button : {Tag("close"), Tag("ok")}) leadOn(button, send_msg_7_35);
    leadOnIn("ending", seconds, "秒后自动关闭面板", send_msg_7_35);
    listen(functionsChanged, [this] { update(); });
    update();
  }

  // Only the look changes here. A grey button still answers a tap, as its handler is set once in
  // the constructor.
  void update() override {
    for (int i = 0; i < static_cast<int>(std::size(advice)); ++i)
      widget(nth("advice", i))->setLook(FunctionOpen.GetbOpenByFunctionId(advice[i]) ? Look::plain : Look::grey);
  }
};

// The stage is made current first, because the constructor looks for the next stage from there.
Slot<FB_Success> success{[] {
  const int stage = Instances::getOnlyIndex(1, storyLine, 2, 1);
  InstanceInfo->current = {.onlyId = stage};
  return success.open(stage, StageGains{.gold = 48'000, .exp = 1'260'000, .soul = 195});
}};
Slot<FB_Failed> failure;

const Listening won = stageWon.listen([](int stage, const StageGains& gains) { PushUI(success.open(stage, gains)); });
const Listening lost = stageLost.listen([] { showDefeat(); });

}  // namespace

void showDefeat(int seconds) { PushUI(failure.open(seconds)); }
