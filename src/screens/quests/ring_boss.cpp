// The panel beside the world while the hero fights the boss of a ring quest.
#include "base/effects.h"
#include "base/globals.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/countdown.h"
#include "screens/kit/map_panel.h"
#include "state/dungeons.h"
#include "state/quests.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green};

constexpr Tag leaveButton = "leave";
constexpr int secondsToLoot = 35, secondsToAnswer = 10;

// When the instance is finished, the leave button lights up and the hero has 35 seconds to loot.
// Then a question counts down 10 more, so he is sent out about 45 seconds after the end unless he
// closes the question or leaves earlier.
class LoopMissionBossInside : public MapPanel {
 public:
  LoopMissionBossInside() : MapPanel({.layout = "环式boss副本", .leave = leaveButton, .fights = true}) {
    const TableRow instance = mydb_instanceinfo_tbl[globalValue(Global::ringBossInstance)];
    // The table counts in milliseconds: 600000 gives 600 seconds.
    showTime(Tag("time left"), instance["副本时间|TimeLong"] / 1000,
             [](double left) { return white("副本倒计时:" + g_GetActivitFormatTime(left)); });
    listen(ringInstanceChanged, [this] { update(); });
    update();
  }

  void update() override {
    // The order matters: the exchange runs only once the instance is finished. It lets the first
    // such call through and stops later ones, which would add another light and another timer.
    if (*ringInstance != RingInstance::finished || std::exchange(finished, true)) return;
    const Held<Node> light = load_Ani2D("Effect_Action/45017", -1);
    light->setPosition(widget(leaveButton)->centre());
    widget(leaveButton)->add(light);
    after(secondsToLoot, [this] { sendOut(); });
  }

 private:
  void sendOut() {
    CloseUI_CommonTipBox();
    // If the question is closed in any way, the hero doesn't leave automatically any more.
    const NodeRef question =
        UI_CommonTipBox(words(secondsToAnswer), {.onOk = send_msg_7_35, .align = Align::centre, .okText = "立即传送"});
    PushUI(question);
    // The lambdas hold their own reference to the question and test it each time, because the
    // player can close it before the countdown ends.
    leaving = countDown(
        secondsToAnswer,
        [question](int left) {
          constexpr int message = 60456;
          if (question) question->find<Label>(message)->write(words(left));
        },
        [question] {
          if (question) send_msg_7_35();
        });
  }
  static std::string words(int left) {
    return green(std::to_string(left) + "秒") + white("后将被") + green("传出") + white("环式任务BOSS副本");
  }
  // The question is a separate window, so it has to be closed along with the panel; its button
  // would otherwise still ask to leave.
  void closed() override {
    MapPanel::closed();
    CloseUI_CommonTipBox();
  }

  bool finished = false;
  Timer leaving;
};

Slot<LoopMissionBossInside> panel;

PanelPlace place{panel, [] { return *ringInstance != RingInstance::left; }, [] { return panel.open(); }, ringInstanceChanged,
                 [] { *ringInstance = RingInstance::left; }};

}  // namespace
