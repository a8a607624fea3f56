// The panel inside a daily dungeon, with the progress of the run, and the window after a victory. The gold dungeon has a panel of
// its own.
#include <algorithm>

#include "base/screen.h"
#include "engine/change.h"
#include "screens/kit/big_digits.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/result_panel.h"
#include "screens/kit/rolling_number.h"
#include "screens/kit/slots.h"
#include "screens/kit/waypoint_fight.h"
#include "screens/kit/word_art.h"
#include "state/beads.h"
#include "state/daily_dungeons.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/known_items.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

// Follows a run through the shared dailyRun, which both windows read. DayFBTips stays at the side
// during the run, and its update() redraws the waves, rewards and time at each dailyRunChanged.
// DayFBWin is opened by dailyRunWon, not by the panel, and takes the gained amount from the same
// run. The kind of dungeon picks the texts from one table; the wing dungeon alone counts monsters
// instead of waves and fights along waypoints.
constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green}, red{20, COLOR_RICH::Red};

constexpr Tag leaveButton = "leave", timeLine = "time";

struct Dungeon {
  int kind;
  std::string_view brings, name;
};
constexpr Dungeon dungeons[] = {{DTT_NEIGONG, "内功经验", "内功副本（消灭20波怪物）"},
                                {DTT_SOUL, "斗魂丹", "斗魂副本（消灭20波怪物）"},
                                {DTT_EXP, "经验", "经验副本（消灭10波怪物）"},
                                {DTT_GEM, "宝石精魄", " 宝石副本（消灭20波怪物）"},
                                {DTT_COMPANY, "珍果", " "},
                                {DTT_WING, "光翼符", "光翼副本（消灭全部怪物）"}};
// A kind outside the table gets blanks as its texts, so callers needn't check for one. The
// returned copy points at string literals, so it may outlive the call.
Dungeon dungeonOf(int kind) {
  const auto found = std::ranges::find(dungeons, kind, &Dungeon::kind);
  return found == std::end(dungeons) ? Dungeon{kind, " ", " "} : *found;
}

std::string question(int dungeon) {
  return white("退出副本后将") + (dungeon == DTT_WING ? red("不保存副本挑战进度") : green("保存副本挑战进度")) +
         white("，您可以重复挑战，直至今日成功通关" + std::string(dungeonOf(dungeon).name) + "，是否退出？");
}

// Returns the way through the wing dungeon: the waypoints of the instance on its map.
std::vector<MapCell> wingWay() {
  // The first instance linked to a marked map gives the way. A marked map without an instance is
  // passed over, and if none is found the way is empty.
  for (const TableRow map : mydb_mapinfo_tbl)
    if (map["特殊地图标示|nSpecialMark"] == MapMark::wingDungeon)
      for (const TableRow instance : mydb_instanceinfo_tbl)
        if (instance["关联地图ID|RMap"] == map["MapID"]) return readWaypoints(instance["路点"]);
  return {};
}

std::string line(std::string_view caption, std::string_view value) {
  return markup(20, COLOR_RICH::BGold, caption) + green(value);
}

class DayFBTips : public MapPanel {
 public:
  explicit DayFBTips(int dungeon)
      : MapPanel({.layout = "副本侧边通用", .leave = leaveButton, .question = question(dungeon), .fights = true}),
        isWing(dungeon == DTT_WING) {
    if (isWing) {
      fight.emplace(StageWay{wingWay()});
      fight->neverRests();
    }
    show({"gained caption", "gained"}, !isWing);
    listen(dailyRunChanged, [this] { update(); });
    announceWaves([this](int seconds) { digits = countBigDigits(root(), seconds); });
    update();
  }

  void update() override {
    const DailyRun& run = *dailyRun;
    // After the last wave, that wave stays on the panel.
    const int wave = run.maxwave > 0 ? std::min(run.nowwave, run.maxwave - 1) : run.nowwave;
    // wave counts from 0: with 20 waves, nowwave 6 shows as 7/20, while 20 is held at 19 and shows
    // as 20/20. The reward is looked up with the same held number.
    double reward = dayins_tbl_index(run.prizetype, wave)["奖励数值"];
    // Only experience depends on the hero: the table's number is multiplied by the value for the
    // present level.
    if (run.dailyKind == DTT_EXP) reward *= mydb_ball_tbl[PlayerPool.getHero()->dwLevel]["每日副本额外数值"].number();
    if (isWing) write("waves", line("剩余怪物：", std::to_string(run.total - run.killed)));
    else write("waves", line("波数：", std::to_string(wave + 1) + "/" + std::to_string(run.maxwave)));
    const std::string resource(dungeonOf(run.dailyKind).brings);
    write("reward caption", line("可获取" + resource + "：", ""));
    write("reward", inDigits(widget("reward"), returnNumerStr)(reward));
    write("gained caption", line("已获取" + resource + "：", ""));
    const auto number = inDigits(widget("gained"), returnNumerStr);
    // changeTo() overwrites shown, so before keeps the old amount as the start of the roll: when 4
    // becomes 6, shown is already 6 while before is still 4. Without a new amount the number is
    // written only if nothing rolls, or an update would cut the roll short.
    if (changeTo(shown, run.prizeungot)) rolling = rollNumber(widget<Label>("gained"), before, run.prizeungot, {}, number);
    else if (!rolling.running()) write("gained", number(static_cast<double>(shown)));
    before = shown;
    showTime(timeLine, run.lefttime(), [](double left) { return line("剩余时间：", formatTime(left)); });
  }

 private:
  const bool isWing;
  std::optional<WaypointFight> fight;
  std::int64_t shown = 0, before = 0;
  Timer rolling, digits;
};

class DayFBWin : public ResultPanel {
 public:
  DayFBWin() : ResultPanel("斗魂胜利") {
    for (const Tag button : {Tag("close"), Tag("ok")}) leadOn(button, send_msg_7_35);
    listen(dailyRunChanged, [this] { update(); });  // the reward of the last wave may arrive after the victory
    update();
  }
  void update() override {
    // The constructor and each change of the run come through here, so both the victory and a
    // prize type are needed before the slot is filled.
    if (dailyRun->won && dailyRun->prizetype)
      showGains({.slots = inRow("slot", 1), .names = inRow("name", 1), .nameSize = 22},
                {{dailyRun->prizetype, static_cast<double>(dailyRun->prizeungot)}}, ignoreTaps);
  }
};

// Replaces the whole shared run. This has to happen before open(), as both constructors read
// dailyRun.
void sampleRun() {
  *dailyRun = {
      .dailyKind = DTT_SOUL, .prizetype = items::fightSoulPill, .nowwave = 6, .maxwave = 20, .prizeungot = 6, .won = true};
  dailyRun->endsAt = runTime() + 412;
}
Slot<DayFBTips> panel{[] {
  sampleRun();
  return panel.open(DTT_SOUL);
}};
Slot<DayFBWin> win{[] {
  sampleRun();
  return win.open();
}};

// The gold dungeon is reported as 0, the same value that the last function leaves in dailyKind.
PanelPlace place{panel, [] { return dailyRun->dailyKind == DTT_GOLD ? 0 : dailyRun->dailyKind; },
                 [] { return panel.open(dailyRun->dailyKind); }, dailyRunChanged, [] { dailyRun->dailyKind = 0; }};
const Listening won = dailyRunWon.listen([] { PushUI(win.open()); });

}  // namespace
