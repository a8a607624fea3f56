// The panel beside the world during the spring race: the time, the leading players, and the NPC that the hero has to find.
#include <algorithm>

#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/dialogs.h"
#include "screens/kit/big_digits.h"
#include "screens/kit/map_panel.h"
#include "state/help_texts.h"
#include "state/npcs.h"
#include "state/spring_race.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

// Forgetting the target matters too: with -1, update() no longer writes one.
void leaveRace() {
  send_msg_21_7(OA_SPRINGRACE);
  SpringRaceInfo->npcId = -1;
}

class LeaderRow : public Row<std::string> {
 public:
  LeaderRow() : Row("竞速侧边栏1") {}
  void draw(const std::string& name) override {
    const int place = index() + 1;
    constexpr int medals = 3;
    showIf(place <= medals, "medal");
    // The pictures are numbered backwards: place 1 takes icon3 and place 3 takes icon1.
    if (place <= medals) picture("medal", "res/UIEditor/Ostrel/zhucheng/icon" + std::to_string(4 - place) + ".png");
    write("place", place <= medals ? "" : std::to_string(place));
    write("racer", plainText(name), Align::centre);
  }
};

// News of the race redraws the whole panel, while the timer renews only the time once a second.
// Both read the shared SpringRaceInfo anew on each call.
class Racing_Inside : public MapPanel {
 public:
  Racing_Inside()
      : MapPanel({.layout = "竞速侧边栏",
                  .leave = "leave",
                  .question = markup(22, White, "中途退出将无法再参与本次活动,也无法产生名次,是否确认?"),
                  .onLeave = leaveRace}) {
    onTap("go", [] { walk(); });
    // The number is the key of the help text in mydb_shuoming_tbl. Each button keeps its own copy,
    // because the taps come long after the loop has ended.
    for (const auto& [button, help] : {std::pair(Tag("rules"), 1), std::pair(Tag("skills"), 2)})
      onTap(button, [help = help] {
        const TableRow row = mydb_shuoming_tbl[help];
        PushUI(UI_ActivityPumpkin_Explain(row["文本内容"], "res/UIEditor/Ostrel/title/" + row["图片标题"]));
      });
    listen(raceChanged, [this] { update(); });
    every(1, [this] { tellTime(); });
    update();
  }

  void update() override {
    const SpringRace& race = *SpringRaceInfo;
    // A start time of zero means that there is no race to show, and the panel is left as it is.
    if (!race.starttime) return;
    showIf(race.firstthree.empty(), "nobody");
    list("leaders").renew<LeaderRow>(race.firstthree, {.gap = 3});
    if (race.npcId != -1) write("target", "目标：" + markup(20, Green, shownName(mydb_npcgen_tbl[race.npcId]["NpcName"])));
    tellTime();
  }

 private:
  void tellTime() {
    const SpringRace& race = *SpringRaceInfo;
    if (!race.starttime) return;
    // The preparation is counted from the start time. Until it ends, the panel counts down to the
    // beginning, and afterwards to the end of the race.
    const std::int64_t now = server.time(), begins = race.starttime + preparation;
    const bool prepares = now < begins;
    // Never below zero, even if the race's end has passed and the panel is still open.
    const int left = static_cast<int>(std::max<std::int64_t>((prepares ? begins : race.endtime) - now, 0));
    write("time", (prepares ? "准备时间：" : "活动倒计时：") + markup(20, Green, formatTime(left)));
    constexpr int lastSeconds = 5;
    // The big digits start at the seconds that are really left, so a panel opened 3 seconds before
    // the beginning starts at 3. Without the check of running(), each further second would start
    // another countdown.
    if (prepares && left <= lastSeconds && !digits.running())
      digits = countBigDigits(root(), left, {.picture = "res/UIEditor/Ostrel/FB/shuzi", .stays = 0.3f, .last = 0});
  }

  // Lets the hero walk to the NPC from whom the way to the target goes on. Does nothing if he can't set out at once.
  static void walk() {
    // The hero isn't sent to the target itself but to the NPC that the target's row names as its
    // predecessor. If the row names none, he goes to the first NPC of the race.
    const TableRow target = mydb_jingsu_npc_tbl[SpringRaceInfo->npcId];
    const TableRow to = mydb_jingsu_npc_tbl[target["前置npcid"] ? int(target["前置npcid"]) : firstRaceNpc];
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (!hero || !hero->isAbleMove()) return;
    hero->runByAStar(to["坐标x"], to["坐标y"]);
    hero->stepList.removeFirst(1);  // he stops beside the NPC
  }

  // Kept as a member so that the next tick can see whether the countdown is still running.
  Timer digits;
};

Slot<Racing_Inside> panel{[] {
  *SpringRaceInfo = {.starttime = server.time() - 400,
                     .endtime = server.time() + 500,
                     .firstthree = {"沐晚晴", "醉卧长安", "云中鹤", "青丘月"},
                     .npcId = 52613,
                     .missionId = 3};
  return panel.open();
}};

// Opens the panel directly. The slot's own function would first overwrite SpringRaceInfo, and with
// it the data of the race under way.
PanelPlace place{panel, [] { return Map_GetNowMapData().nSpecialMark == MapMark::springRace; }, [] { return panel.open(); }};

}  // namespace
