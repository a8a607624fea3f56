// The panel inside a stage of the story, with its goals and the time that is left.
#include "base/screen.h"
#include "screens/kit/big_digits.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/waypoint_fight.h"
#include "state/dungeons.h"
#include "state/fighting.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, green{22, COLOR_RICH::Green};

constexpr Tag leaveButton = "leave", timeLine = "time";
enum Display { fightsByItself = 1, withoutWaves = 4 };

std::string clockText(double seconds) { return markup(22, COLOR_RICH::Red, formatTime(seconds, "[hh]:[mm]:[ss]")); }

class FBInside : public MapPanel {
 public:
  FBInside()
      : MapPanel({.layout = "副本退出",
                  .leave = leaveButton,
                  .question = "退出副本将无法获得任何道具和奖励,您可重复挑战本关卡,直至通关。是否退出？",
                  .fights = true}),
        stage(mydb_pinsinfo_tbl[InstanceInfo->current->onlyId]),
        fight({readWaypoints(mydb_instanceinfo_tbl[stage["挂接副本"]]["路点"]), true}) {
    if (stage["副本显示类型"] == fightsByItself) fight.neverRests();
    const Pieces conditions = Split(stage["显示内容"], "|");
    write("second condition", white(conditions[1]));
    // The wave may have been announced before this panel existed. The listener below hears only
    // later ones, so the last known wave is fetched from waveNews first.
    if (waveNews->wave > 0) fight.goTo(waveNews->wave);
    showWave(waveNews->wave, waveNews->waves);
    announceWaves([this](int seconds) { digits = countBigDigits(root(), seconds); });
    listen(waveComes, [this](int wave, int waves) {
      fight.goTo(wave);
      showWave(wave, waves);
    });
    // Used at once and again whenever the hero enters a stage, because endsAt may differ then. An
    // end 276 seconds ahead reads 00:04:36.
    const auto showTimeLeft = [this] { showTime(timeLine, InstanceInfo->current->endsAt - runTime(), clockText); };
    showTimeLeft();
    listen(inStage, [showTimeLeft](bool inside) {
      if (inside) showTimeLeft();
    });
  }

 private:
  void showWave(int wave, int waves) const {
    std::string text = white(Split(stage["显示内容"], "|")[0]);
    // Wave 2 of 3 adds "2/3" after the condition. Stages displayed without waves, or with a wave
    // count of 0, show the condition alone.
    if (stage["副本显示类型"] != withoutWaves && waves > 0)
      text += white("第") + green(std::to_string(wave) + "/" + std::to_string(waves)) + white("波");
    write("first condition", text);
  }

  // Must stay declared before fight: members are initialised in this order, and fight reads its
  // waypoints through this row.
  const TableRow stage;
  WaypointFight fight;
  Timer digits;
};

// The stage has to be current before the panel opens, since the constructor reads it. The wave is
// announced afterwards and so arrives through the listener.
Slot<FBInside> panel{[] {
  InstanceInfo->current = {.onlyId = Instances::getOnlyIndex(1, storyLine, 1, 1), .endsAt = runTime() + 276};
  const NodeRef root = panel.open();
  waveComes(2, 3);
  return root;
}};

PanelPlace place{panel, [] { return InstanceInfo->current.value_or(Instances::Stage{}).onlyId; }, [] { return panel.open(); },
                 inStage, leaveStage};

}  // namespace
