/*
 * Turns the state of quests, the ring quest, daily tasks and VIP experience into the marked-up
 * rows of the tracker. trackerRows() makes one row per quest through describe(), then inserts or
 * appends the special rows whose conditions hold. Nothing is kept between calls, so a caller has
 * to ask again after a change. The texts are joined from coloured pieces, and the line breaks in
 * them are part of the layout.
 */
#include "screens/hud/left_tracker_rows.h"

#include <algorithm>

#include "base/globals.h"
#include "base/levels.h"
#include "base/tables.h"
#include "screens/gains.h"
#include "screens/hud.h"
#include "screens/quests.h"
#include "state/features.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/quests.h"
#include "state/vip.h"

namespace {

using namespace COLOR_RICH;

std::string toNpc(std::string_view what, int npcId) {
  return say(White, what) + say(Green, shownName(mydb_npcgen_tbl[npcId]["NpcName"]));
}

// --- Quests

std::string monsters(const QuestRecord::Target& target) {
  const TableRow monster = mydb_monster_tbl[target.nTarID];
  return say(White, isGathered(monster) ? "采集：" : "击败：") + std::string(shownName(monster["MonsterName"])) +
         say(Red, count(target.nCurCount, target.nTarCount));
}

std::string waysToNextLevel() {
  constexpr std::size_t most = 3;
  std::string text = say(White, "途径：");
  const std::vector<TableRow> ways = waysToExperience();
  // Three ways at most, or fewer if the table has fewer. The second and third start on lines of
  // their own, indented so that they don't begin below the heading. A way gets its count only if
  // its table row asks for it.
  for (std::size_t i = 0; i < std::min(most, ways.size()); ++i) {
    const TableRow& way = ways[i];
    if (i > 0) text += "\n" + std::string(11, ' ');
    text += say(Green, way["功能名称"]);
    const auto [done, target] = FunctionOpen.GetNumsByFunctionID(FunctionId(int(way["功能代号"])));
    if (way["是否显示次数"] == 1) text += count(done, target);
  }
  return text;
}

// Hunting quests get one line per target, with the monster's name and count. Others get the target
// text from the table, then their counts. A quest to reach a level shows that level and the ways
// there if it's in the list; outside the list it takes the common path.
std::string progress(const QuestRecord& quest, const TableRow& row, bool inList) {
  constexpr int alwaysCounted[] = {9, 18};
  const int type = questTargetType(quest.nID);
  if (type == reachLevel && inList)
    return say(Red, "(达到" + ReincarnationInfo.getShowLv(row["任务所需等级|dwLvNeed"]).text + "级)") + "\n" + waysToNextLevel();
  std::string text = say(Green, "(进行中)");
  const bool hunts = type >= firstOfMonsters && type <= lastOfMonsters;
  if (!hunts) text += "\n" + say(White, row["任务目标|questtarget"]);
  // Targets with a needed count of 0 are normally left out, since "(0/0)" tells nothing. The two
  // types above show their counts even then.
  const bool all = std::ranges::count(alwaysCounted, type) > 0;
  const char* before = " ";  // the first count follows the text, the others have a line each
  // Runs from the last target to the first, so the screen shows them in the reverse order of
  // quest.Data.
  for (auto target = quest.Data.rbegin(); target != quest.Data.rend(); ++target) {
    if (hunts) text += "\n" + monsters(*target);
    else if (all || target->nTarCount > 0)
      text += say(Red, std::exchange(before, "\n ") + count(target->nCurCount, target->nTarCount));
  }
  return text;
}

std::string describe(const QuestRecord& quest, bool inList) {
  const TableRow row = mydb_questinfo_tbl[quest.nID];
  const std::string title = say(Orange, questType(quest.nID) == QuestType_MAINLINE ? "[主]" : "[支]") + row["任务名称|questname"];
  switch (quest.nActionType) {
    case QUESTNEW: return title + say(Green, "(可接)\n") + toNpc("寻找：", row["开始npc|szBeginNpcList"]);
    case QUESTDOING: return title + progress(quest, row, inList);
    case QUESTCOMPLETED: return title + say(Green, "(可交付)\n") + toNpc("寻找：", row["结束npc|szEndNpcList"]);
    default: return title;
  }
}

// --- Other rows

std::string describe(const LoopRecord& ring) {
  const TableRow row = mydb_huanshirenwu_tbl[ring.nID];
  const std::string title = say(Orange, "[环]第" + std::to_string(ring.dwLoops) + "环");
  if (ring.bStatus == 0) return title + say(Green, "(可接)\n") + toNpc("拜访：", row["开始NPC"]);
  if (ring.bStatus == 2) return title + say(Green, "(可完成)\n") + toNpc("回复：", row["结束NPC"]);
  if (ring.bStatus == 3) return title + say(Green, "(完成)");
  // The states 0, 2 and 3 have returned by now, so any other value counts as a ring quest in
  // progress.
  const std::string_view prey = ring.type == 1   ? shownName(mydb_monster_tbl[ring.dwMonsterID]["MonsterName"])
                                : ring.type == 2 ? "环任务BOSS"
                                                 : "环任务BOSS?";
  return title + say(Green, "(进行中)\n") + say(White, "击杀:") + std::string(prey) +
         say(Red, count(ring.dwCurCount, ring.dwTotalCount));
}

std::string describeDailyTasks(int done, int open) {
  return say(Orange, "[日]每日任务") + say(Green, "(进行中)\n") + say(White, "进度：") +
         say(Green, std::to_string(done) + "/" + std::to_string(open));
}

std::string describeVipExperience() {
  const int level = PlayerPool.getHero()->VIPLevel;
  // The top level is the one without a successor in the table: at level 7, row 8 would have to be
  // missing.
  const bool isTop = !mydb_vipconfig_tbl.has(level + 1);
  std::string text = say(Orange, "[VIP]");
  if (level > 0) text += say(White, "在线可获得VIP经验");
  else text += say(White, "在线升级成为") + say(Orange, "VIP" + std::to_string(level + 1));
  text += "\n";
  // Comes before the remaining time, which doesn't matter to a hero who can't rise any further.
  if (isTop) return text + say(Green, "VIP已升最高等级");
  const double seconds = secondsOfVipExperience();
  if (seconds <= 0) return text + say(Green, "在线获取经验已达上限");
  return text + say(White, "剩余：") + say(Green, getFormatTime_min(seconds));
}

}  // namespace

std::vector<TrackerRow> trackerRows(bool inList) {
  const int level = PlayerPool.getHero()->dwLevel;

  std::vector<TrackerRow> rows;
  for (const QuestRecord& quest : MissionInfo->GetAllMissionData()) rows.push_back({quest.nID, describe(quest, inList)});
  // Relies on the main quests coming first in the data. Finds the first row that isn't one; if
  // there is none, this is the end, and the special rows go there.
  auto behindMainQuests =
      std::ranges::find_if(rows, [](const TrackerRow& row) { return questType(row.id) != QuestType_MAINLINE; });
  // insert() makes older iterators invalid, so its result replaces behindMainQuests. That result
  // points at the new daily row, and the ring quest, inserted next, therefore lands above it:
  // main, ring, daily, branch.
  if (const auto [done, open] = g_GetDailyMisstionNum();
      done < open && level >= globalValue(Global::dailyTasksLevel) && FunctionOpen.GetbOpenByFunctionId(features::dailyTasks))
    behindMainQuests = rows.insert(behindMainQuests, {dailyTasksRow, describeDailyTasks(done, open)});
  if (MissionInfo->GetbLoopMission()) {
    const LoopRecord& ring = MissionInfo->LoopDataList;
    rows.insert(behindMainQuests, {loopMissionRow(ring.nID), describe(ring)});
  }
  // Appended after the insertions, so it stays below the branch quests.
  if (VipInfo->gainsOnline && level < globalValue(Global::levelWithoutVipRow))
    rows.push_back({vipExperienceRow, describeVipExperience()});
  return rows;
}

// Drops fractions of a second, then rounds up to whole minutes: 60.9 seconds give 1 minute, 61
// give 2. Units of zero are left out, so 3600 seconds give one hour without minutes, and less than
// a second gives an empty text. The clamp keeps the minutes within the range of int.
std::string getFormatTime_min(double seconds) {
  const int minutes = static_cast<int>(std::ceil(std::floor(std::clamp(seconds, 0., 1e9)) / 60));
  return (minutes >= 60 ? std::to_string(minutes / 60) + "时" : "") + (minutes % 60 ? std::to_string(minutes % 60) + "分" : "");
}
