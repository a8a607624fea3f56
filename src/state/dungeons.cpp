/*
 * Follows the hero through the stages, from the server's messages to events, and answers questions
 * about chapters, progress and entry conditions. Progress and the present stage live in
 * InstanceInfo, the latest wave in waveNews; handlers update these before they raise the events
 * that depend on them. A stage starts with an InStage message, gets its time of decision from
 * StageEnds, and is forgotten by leaveStage(). The chapter functions turn places counted from 1
 * into row ids of pinsinfo and back, and the conditions build on them. Requests change nothing
 * here by themselves.
 */
#include "state/dungeons.h"

#include <algorithm>

#include "base/levels.h"
#include "base/messages.h"
#include "base/requests.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "engine/from_files.h"
#include "proto/dungeons.pb.h"
#include "proto/fight.pb.h"
#include "proto/logic.pb.h"
#include "state/amounts.h"
#include "state/known_rows.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

const TableIndex stagesOf{mydb_pinsinfo_tbl, {"大章节", "副本类型", "子章节"}};
const TableIndex rewardsOf{mydb_pinsprize_tbl, {"子章节"}};

struct Chapter {
  int main, kind, subId;
};
Chapter chapterOf(const TableRow& row) { return {row["大章节"], row["副本类型"], row["子章节"]}; }

// Gives the place from 1, or 0 if the value isn't in the list. In a list of 7, 9 and 12, 9 has
// place 2.
int placeIn(const std::vector<int>& list, int wanted) {
  const auto found = std::ranges::find(list, wanted);
  return found == list.end() ? 0 : static_cast<int>(found - list.begin()) + 1;
}

StageGains read(const dungeons::Gains& told) {
  StageGains gains{told.subindex(), told.gold(), told.exp(), told.soul(), {}};
  for (const auto& drop : told.items()) gains.items.push_back({drop.itemid(), drop.itemcount()});
  return gains;
}

const On<dungeons::Stages> told{[](const dungeons::Stages& told) {
  constexpr int hardest = 99;  // more than any table has, but few enough for sums
  // Merges into what is known: stages that the message doesn't mention keep their difficulty, and
  // claims are only added. The lower bound, -1, stands for a stage not cleared.
  for (const auto& stage : told.cleared()) InstanceInfo->nHard[stage.onlyid()] = std::clamp(stage.nhard(), -1, hardest);
  for (const auto& reward : told.claimed()) InstanceInfo->claimed.insert({reward.subid(), reward.place()});
  stagesChanged();
}};

// Whether a message is about the present stage. If the hero has been taken into the same stage again after its end, it is another
// one.
bool isStillIn(const dungeons::InStage& told) {
  const std::optional<Instances::Stage>& now = InstanceInfo->current;
  // A stage still counts as the same after its decision as long as no newer map has been told.
  // Decided at 100 with the map told at 60, it is the same; with a map told at 105, it is a new
  // visit. A challenge that still awaits its answer also makes it a new one.
  return now && now->onlyId == told.onlyid() && now->difficulty == told.difficulty() &&
         (!now->decidedAt || mapToldAt <= *now->decidedAt) && !isAwaited(commandOf<logic::ChallengeStage>(Direction::toServer));
}

const On<dungeons::InStage> entered{[](const dungeons::InStage& told) {
  const double endsAt = runTime() + told.seconds();
  // A repeated message only moves the end time. It keeps `decidedAt` and doesn't raise
  // stageBegins, so listeners don't start the stage twice.
  if (isStillIn(told)) {
    InstanceInfo->current->endsAt = endsAt;
    return inStage(true);
  }
  // Going straight from one stage to another raises inStage(false) before inStage(true). This must
  // come before the new stage is stored, because leaveStage() empties `current`. Id 0 means no
  // stage, and is passed on even if none was known.
  if (InstanceInfo->current || told.onlyid() == 0) leaveStage();
  if (told.onlyid() == 0) return;
  knowsRow(mydb_pinsinfo_tbl, "pinsinfo", told.onlyid());  // logs a missing row
  // Stored before the events, whose listeners may read it. The new stage starts without a time of
  // decision.
  InstanceInfo->current = {told.onlyid(), told.difficulty(), endsAt};
  inStage(true);
  stageBegins();
}};

const On<dungeons::stPInsPlayerWaveNotice> waveTold{[](const dungeons::stPInsPlayerWaveNotice& told) {
  waveNews->wave = countOf(told.waveid());
  waveNews->waves = countOf(told.maxwave());
  waveNews->toldAt = runTime();
  waveComes(waveNews->wave, waveNews->waves);
}};
const On<dungeons::WaveCountsDown> countdownTold{[](const dungeons::WaveCountsDown& told) {
  waveNews->toldAt = runTime();
  // The record holds the moment at which the wave comes, so a panel that opens later can still
  // work out the rest. The event passes on the seconds as told.
  waveNews->comesAt = waveNews->toldAt + countOf(told.seconds());
  waveCountsDown(told.seconds());
}};
// Other instances have waves, too, so the news ends with the map. If it came shortly before the new map, it may already belong to
// that.
const Listening travelled = mapChanged.listen([] {
  constexpr double soon = 3;  // seconds
  // With a map told at 50, news from 46 is dropped and news from 48 is kept.
  if (waveNews->toldAt < mapToldAt - soon) *waveNews = {};
});
const On<dungeons::SceneWords> wordsTold{
    [](const dungeons::SceneWords& told) { sceneWords(asc2utf(told.name()), asc2utf(told.words()), told.face()); }};
const On<dungeons::StageEnds> ended{[](const dungeons::StageEnds& told) {
  // The stage is marked, not removed: isStillIn() needs this time to tell a late message about the
  // old stage from a new visit.
  if (InstanceInfo->current) InstanceInfo->current->decidedAt = runTime();
  *waveNews = {};  // the next stage may be on the same map
  if (told.won()) stageWon(told.onlyid(), read(told.gains()));
  else stageLost();
}};
const On<dungeons::Swept> swept{[](const dungeons::Swept& told) {
  std::vector<StageGains> runs;
  for (const dungeons::Gains& run : told.runs()) runs.push_back(read(run));
  stageSwept(runs, told.code());
}};

}  // namespace

void leaveStage() {
  // Emptied before the event, so listeners that read `current` find no stage.
  InstanceInfo->current.reset();
  inStage(false);  // even if the change of the map has ended it already: the hero may now enter the same stage again
}

// --- The chapters in the tables

int Instances::mainChapters() {
  // Counts up to the first chapter without a story line, so a gap hides what follows: chapters 1,
  // 2 and 4 give 2.
  int chapters = 0;
  while (!SubIDList(chapters + 1, storyLine).empty()) ++chapters;
  return chapters;
}

const std::vector<int>& Instances::SubIDList(int main, int kind) {
  static FromFiles lists(+[] {
    std::map<std::pair<int, int>, std::vector<int>> lists;
    for (const TableRow row : mydb_pinsinfo_tbl) {
      const Chapter chapter = chapterOf(row);
      if (stagesOf.all(chapter.main, chapter.kind, chapter.subId).empty()) continue;  // a mistyped cell, such as 1O4
      // Sub-chapters stand in the order in which the table first names them, each once: rows with
      // 3, 3, 5, 3 give 3, 5. Every subIndex is a place in this list, so moving rows in the table
      // can change it.
      std::vector<int>& list = lists[{chapter.main, chapter.kind}];
      if (!placeIn(list, chapter.subId)) list.push_back(chapter.subId);
    }
    return lists;
  });
  // The function returns a reference, so the empty list must outlive the call.
  static const std::vector<int> none;
  const auto found = lists->find({main, kind});
  return found == lists->end() ? none : found->second;
}

std::vector<int> Instances::stages(int main, int kind, int subId) {
  std::vector<TableRow> rows = stagesOf.all(main, kind, subId);
  // Stages with the same display order keep the order in which the index gives them, so their
  // places don't vary between calls.
  std::ranges::stable_sort(rows, {}, [](const TableRow& row) { return int(row["副本显示顺序"]); });
  std::vector<int> stages;
  for (const TableRow& row : rows) stages.push_back(row.key());
  return stages;
}

int Instances::getOnlyIndex(int main, int kind, int subIndex, int stage) {
  const std::vector<int>& subs = SubIDList(main, kind);
  // A place outside the list gives 0 instead of an error. getNextStageOnlyID() relies on this when
  // it asks for one place past the end.
  if (subIndex < 1 || subIndex > std::ssize(subs)) return 0;
  const std::vector<int> ids = stages(main, kind, subs[subIndex - 1]);
  return stage >= 1 && stage <= std::ssize(ids) ? ids[stage - 1] : 0;
}

Cell Instances::getData_pinsinfo(int main, int kind, int subIndex, int stage, std::string_view column) {
  return mydb_pinsinfo_tbl[getOnlyIndex(main, kind, subIndex, stage)][column];
}

int Instances::subIndexOf(int onlyId) {
  const Chapter chapter = chapterOf(mydb_pinsinfo_tbl[onlyId]);
  return placeIn(SubIDList(chapter.main, chapter.kind), chapter.subId);
}

int Instances::stageIndexOf(int onlyId) {
  const Chapter chapter = chapterOf(mydb_pinsinfo_tbl[onlyId]);
  return placeIn(stages(chapter.main, chapter.kind, chapter.subId), onlyId);
}

int Instances::getNextStageOnlyID(int onlyId) {
  if (!mydb_pinsinfo_tbl.has(onlyId)) return 0;
  const Chapter chapter = chapterOf(mydb_pinsinfo_tbl[onlyId]);
  const int subIndex = subIndexOf(onlyId);
  // Tries the next stage, then the first of the next sub-chapter, then the first of the next main
  // chapter, on the same line. After stage 10 of 10 in sub-chapter 2, that is stage 1 of
  // sub-chapter 3, if there is one.
  if (const int next = getOnlyIndex(chapter.main, chapter.kind, subIndex, stageIndexOf(onlyId) + 1)) return next;
  if (const int next = getOnlyIndex(chapter.main, chapter.kind, subIndex + 1, 1)) return next;
  return getOnlyIndex(chapter.main + 1, chapter.kind, 1, 1);
}

// --- The hero's progress, and the stages that are open to him

int Instances::clearedDifficulty(int onlyId) const {
  const auto cleared = nHard.find(onlyId);
  return cleared == nHard.end() ? -1 : cleared->second;
}

std::array<bool, 3> Instances::getConditionOpenStage(int main, int kind, int subIndex, int stage, int difficulty) const {
  return getConditionOpenStage(getOnlyIndex(main, kind, subIndex, stage), difficulty, PlayerPool.getHero()->dwLevel);
}
std::array<bool, 3> Instances::getConditionOpenStage(int onlyId, int difficulty, int heroLevel) const {
  const TableRow row = mydb_pinsinfo_tbl[onlyId];
  if (!row) return {false, false, false};
  // A previous stage that isn't in the table counts as cleared, as for the very first stage. The
  // stage itself must be cleared one difficulty lower: difficulty 2 needs 1, while 0 needs -1,
  // which even a new stage has.
  const int before = row["前置关卡"];
  // The linked sub-chapter is looked up on the story line of the same main chapter, even for an
  // elite stage. If it has no stages, the condition holds, since all_of is true for an empty list.
  const std::vector<int> linked = stages(row["大章节"], storyLine, row["英雄子章节"]);
  const auto isCleared = [this](int id) { return clearedDifficulty(id) >= 0; };
  return {(!mydb_pinsinfo_tbl.has(before) || isCleared(before)) && clearedDifficulty(onlyId) >= difficulty - 1,
          std::ranges::all_of(linked, isCleared), heroLevel >= row["挑战等级"]};
}

bool Instances::getbOpenStage(int main, int kind, int subIndex, int stage, int difficulty, bool tells) const {
  const auto [isNext, isLinked, isGrown] = getConditionOpenStage(main, kind, subIndex, stage, difficulty);
  if (isNext && isLinked && isGrown) return true;
  const TableRow row = mydb_pinsinfo_tbl[getOnlyIndex(main, kind, subIndex, stage)];
  if (!tells || !row) return false;
  const TableRow before = mydb_pinsinfo_tbl[int(row["前置关卡"])];
  // Names only the first condition that fails. If the previous stage is cleared or missing, the
  // lower difficulty must be what is lacking. Taking the first linked stage below is possible
  // because an empty list would have passed the condition.
  if (!isNext) PushMsg(before && clearedDifficulty(before.key()) < 0 ? "请先通关" + before["副本名称"] : "请先通关前一难度");
  else if (!isLinked) PushMsg("请先通关" + mydb_pinsinfo_tbl[stages(main, storyLine, row["英雄子章节"])[0]]["子章节名称"]);
  else PushMsg("需要达到" + ReincarnationInfo.getShowLv(row["挑战等级"]).text + "级");
  return false;
}

int Instances::getLiqingNumByID(int main, int kind, int subId) const {
  int spirits = 0;
  // Difficulties count from 0, so a stage cleared at 2 gives 3 spirits, and one not cleared, at
  // -1, gives none.
  for (const int stage : stages(main, kind, subId)) spirits += clearedDifficulty(stage) + 1;
  return spirits;
}

int Instances::possibleSpirits(int main, int kind, int subId) {
  int spirits = 0;
  for (const int stage : stages(main, kind, subId)) spirits += int(mydb_pinsinfo_tbl[stage]["最大难度"]) + 1;
  return spirits;
}

std::vector<TableRow> Instances::spiritRewards(int subId) { return rewardsOf.all(subId); }

// --- Requests

void SendMsg_2_91(int onlyId, int difficulty) {
  logic::ChallengeStage challenge;
  challenge.set_onlyid(onlyId);
  challenge.set_difficulty(difficulty);
  send(challenge);
}

void SendMsg_2_9() { send(logic::IntroOver()); }
// The reward counts as claimed only when a Stages message lists it.
void SendMsg_2_98(int subId, int place) {
  logic::ClaimSpiritReward claim;
  claim.set_subid(subId);
  claim.set_place(place);
  send(claim);
}

void sweepStage(int onlyId, int difficulty, int times) {
  dungeons::Sweep sweep;
  sweep.set_onlyid(onlyId);
  sweep.set_difficulty(difficulty);
  sweep.set_times(times);
  send(sweep);
}

void SendMsg_20_69() { send(dungeons::BuyEliteChallenge()); }
// Doesn't forget the present stage: that takes an InStage message with id 0 or a call of
// leaveStage().
void send_msg_7_35() { send(fight::LeaveInstance()); }
