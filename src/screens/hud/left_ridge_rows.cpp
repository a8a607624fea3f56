/*
 * Fills the tracker's list on the dragon ridge with a row for the altar's energy and, while a ring
 * quest is recorded, a row for that. AimRow draws either kind and passes a tap on to toAltar() or
 * goOnWithRing(). Both read the records again at the tap, so the answer follows the state of that
 * moment, not the one that was drawn.
 */
#include <algorithm>

#include "base/globals.h"
#include "base/row.h"
#include "base/screen_stack.h"
#include "base/server_clock.h"
#include "base/tables.h"
#include "base/widgets.h"
#include "screens/dialogs.h"
#include "screens/hud/left_tracker_rows.h"
#include "screens/kit/glow.h"
#include "state/dragon_ridge.h"
#include "state/npcs.h"
#include "state/travel.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

// Formats minutes after midnight as "9:05".
std::string hour(int minutes) {
  // A rest below 10 needs the extra zero: 545 minutes are 9 hours and 5.
  return std::to_string(minutes / 60) + (minutes % 60 < 10 ? ":0" : ":") + std::to_string(minutes % 60);
}
std::string openingHours() {
  return hour(globalValue(Global::ridgeFirstMinute)) + "-" + hour(globalValue(Global::ridgeLastMinute));
}

// The first reason that applies is told: an open altar wins, then missing energy, then the hour,
// then an altar already used today.
void toAltar() {
  const RidgeEnergyRecord& energy = g_GetMoLongLing_EnergyData();
  // Seconds of the day, so the limits in minutes are multiplied by 60. Both limits still count as
  // open: with a last minute of 1200, second 72000 passes.
  const int now = static_cast<int>(server.ofDay());
  if (energy.bopennow) g_FindNPCandOpenPanel(altarKeeper);
  else if (energy.nCount < globalValue(Global::ridgeFullEnergy)) PushMsg("伏魔能量暂未攒满");
  else if (now < 60 * globalValue(Global::ridgeFirstMinute) || now > 60 * globalValue(Global::ridgeLastMinute))
    PushMsg("祭坛在" + openingHours() + "之间开启");
  else if (energy.bopen) PushMsg("祭坛每日只可开启一次");
}

// Status 0 leads to the NPC who gives the quest, 1 asks for kills, and 2 leads to the NPC who ends
// it. drawRing() goes by the same numbers.
void goOnWithRing() {
  const RidgeMissionRecord& ring = g_GetMoLongLing_MissionData();
  const TableRow row = mydb_kuafu_huanshirenwu_tbl[ring.dwRecordedLevel];
  if (ring.bStatus == 0) g_FindNPCandOpenPanel(row["开始NPC"]);
  if (ring.bStatus == 1) PushMsg("请自行寻找魔物击杀");
  if (ring.bStatus == 2) g_FindNPCandOpenPanel(row["结束NPC"]);
}

// Returns the rules. Text between two stars is shown in green.
std::string rules() {
  // The fourth rule writes full hours short: 540 becomes "9点", while 570 stays "9:30".
  const int first = globalValue(Global::ridgeFirstMinute);
  const auto hours = [](int count) { return std::to_string(count) + "小时"; };
  return "1.伏魔能量攒满后会开启*圣兽祭坛*\n"
         "2.玩家完成*魔龙伏魔、魔龙宝阁、击杀魔龙岭BOSS*会增加*伏魔能量*\n"
         "3.祭坛入口只在每日*" +
         openingHours() +
         "*之间开启\n"
         "4.非入口开启时间，若伏魔能量攒满，则*" +
         (first % 60 ? hour(first) : std::to_string(first / 60) + "点") +
         "*准时开启\n"
         "5.祭坛每天只能开启*1次*\n"
         "6.祭坛持续*" +
         hours(altarHours) + "*，开启后的*前" + hours(altarHours - hoursForAll) + "*，玩家只能选择一个进入，*最后" +
         hours(hoursForAll) +
         "*可以随意进入\n"
         "7.合服后伏魔能量会重置";
}

void showRules() {
  std::string text = markup(22, "255-165-0-255", "规则说明：\n\n");
  // The text starts outside the stars, so the pieces alternate from white. The stars must come in
  // pairs, or the colours of the later pieces swap.
  bool green = false;
  const std::string all = rules();
  for (const Cell piece : Split(all, "*")) {
    text += say(green ? Green : White, piece);
    green = !green;
  }
  PushUI(UI_ActivityPumpkin_Explain(text));
}

void drawEnergy(const Widgets& row) {
  const RidgeEnergyRecord& energy = g_GetMoLongLing_EnergyData();
  row.write("row text", say(Orange, "伏魔能量     ") + (energy.bopennow ? say(Green, "祭坛已开启")
                                                        : energy.bopen  ? say(Red, "今日已开启")
                                                                        : say(Green, "今日未开启")));
  // A full energy below 1 counts as 1, and the share is kept within 0 to 1. With 500 of 1000 the
  // bar is 99.5 wide and the text says 50%.
  const double full = std::clamp(energy.nCount / std::max(globalValue(Global::ridgeFullEnergy).number(), 1.), 0., 1.);
  row.widget<Image>("energy fill")->showLeft(static_cast<float>(199 * full));
  row.write("energy share", say(White, std::to_string(static_cast<int>(full * 100)) + "%"));
  const NodeRef frame = row.widget("energy");
  // The exact comparison works because clamp() gives 1 itself for a count at or over the limit.
  showGlow(frame, full == 1 ? 45110 : 0, {.offset = {0, frame->size().height / 2}});
}

void drawRing(const Widgets& row) {
  const RidgeMissionRecord& ring = g_GetMoLongLing_MissionData();
  const TableRow npcs = mydb_kuafu_huanshirenwu_tbl[ring.dwRecordedLevel];
  const auto npc = [&](std::string_view column) {
    return say(White, "寻找：") + say(Green, mydb_npcgen_tbl[int(npcs[column])]["NpcName"]);
  };
  std::string text = say(Orange, "[环]第" + std::to_string(ring.dwLoops) + "环");
  if (ring.bStatus == 0) text += say(Green, "（可接取）\n") + npc("开始NPC");
  if (ring.bStatus == 1)
    text += say(Green, "（进行中）\n") + say(White, "击杀：") + say(Green, "小怪" + count(ring.dwCount, ring.dwTotalCount));
  if (ring.bStatus == 2) text += say(Green, "（可交付）\n") + npc("结束NPC");
  row.write("row text", text);
}

enum class Aim { energy, ring };
class AimRow : public Row<Aim> {
 public:
  AimRow() : Row("跨服远征2") {
    onTap("row", [this] {
      if (getHeroBeControl() || !isOnDragonRidge()) return;
      if (entry() == Aim::energy) toAltar();
      else goOnWithRing();
    });
    onTap("rules", showRules);
  }
  void draw(const Aim& aim) override {
    show({"energy", "rules"}, aim == Aim::energy);
    if (aim == Aim::energy) drawEnergy(*this);
    else drawRing(*this);
  }
};

}  // namespace

void showRidgeRows(ListView list) {
  std::vector aims{Aim::energy};
  const RidgeMissionRecord& ring = g_GetMoLongLing_MissionData();
  // drawRing() needs the recorded level as its table key, so 0 gives no row. Status 3 has neither
  // a text nor an action here.
  if (ring.dwRecordedLevel && ring.bStatus != 3) aims.push_back(Aim::ring);
  list.renew<AimRow>(std::move(aims), {.gap = 4});
}
