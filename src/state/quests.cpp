#include "state/quests.h"

#include <algorithm>
#include <optional>

#include "base/covered.h"
#include "base/fighting.h"
#include "base/function_gate.h"
#include "base/map.h"
#include "base/messages.h"
#include "base/request_end.h"
#include "base/requests.h"
#include "base/screen_stack.h"
#include "base/tables.h"
#include "base/text.h"
#include "proto/quests.pb.h"
#include "state/amounts.h"
#include "state/death.h"
#include "state/per_sign_in.h"
#include "state/resources.h"
#include "state/travel.h"

namespace {

constexpr int dailyTasks = 44, shop = 33;  // function ids
constexpr const char* noMainQuest = "主线任务已全部完成";

PerLogin<int> pursued;        // the quest that the player has last gone on with
PerLogin<int> itsRoad;        // and which of his roads that was: a later one has led him elsewhere
PerLogin<Timer> waitsToGoOn;  // with his main quest
PerLogin<Timer> waitsForAnswer;
PerLogin<int> tappedMeanwhile;  // a row of the tracker, while he waits for the answer to what he has told an NPC

template <class Operation>
bool isAnswered() { return !isAwaited(commandOf<Operation>(Direction::toServer)); }
void goOnAfter(const Sent& sent) {
  sent.whenEnded([](bool) {
    *waitsForAnswer = after(0, [] {
      const int row = std::exchange(*tappedMeanwhile, 0);
      if (row < 0 || MissionInfo->GetDataByMissionID(row)) MissionInfo->OperateFunctionByMissionID(row);
    });
  });
}

bool asksForMonsters(int questId) {
  const QuestTargetType type = questTargetType(questId);
  return type >= firstOfMonsters && type <= lastOfMonsters;
}

int beginNpc(int questId) { return mydb_questinfo_tbl[questId]["开始npc|szBeginNpcList"]; }
int endNpc(int questId) { return mydb_questinfo_tbl[questId]["结束npc|szEndNpcList"]; }

void hunt(int monsterId) {
  constexpr int gathered = 9;  // it doesn't fight
  const bool fights = mydb_monster_tbl[monsterId]["Type"] != gathered;
  const Place ground = placeOfMonster(monsterId);
  if (!ground.mapId) return reportProblem("a quest asks for a monster without a place: ", monsterId);
  travel({.to = ground, .arrive = [=] { setAutoFight(fights, monsterId); }});
}

// The monster that the quest still asks for, or 0.
int nextMonster(const QuestRecord& quest) {
  if (quest.nActionType != QUESTDOING || !asksForMonsters(quest.nID)) return 0;
  const auto open = std::ranges::find_if(
      quest.Data, [](const QuestRecord::Target& target) { return target.nCurCount < target.nTarCount; });
  return open == quest.Data.end() ? 0 : open->nTarID;
}

bool concerns(const LoopRecord& ring, int npcId) {
  const TableRow row = mydb_huanshirenwu_tbl[ring.nID];
  return ring.nID && ((ring.bStatus == 0 && row["开始NPC"] == npcId) || (ring.bStatus == 2 && row["结束NPC"] == npcId));
}

void goOnWith(const QuestRecord& quest) {
  *pursued = quest.nID;
  if (questType(quest.nID) == QuestType_MAINLINE) waitsToGoOn->stop();
  if (quest.nActionType == QUESTNEW) return g_FindNPCandOpenPanel(beginNpc(quest.nID));
  if (quest.nActionType == QUESTDOING) {
    if (questTargetType(quest.nID) == reachLevel) return g_RecommendHangUp();
    if (questTargetType(quest.nID) == clearStage && !quest.Data.empty())
      return questLeadsToStage(quest.Data.front().nTarID);
    if (const int monster = nextMonster(quest)) return hunt(monster);
  }
  g_FindNPCandOpenPanel(endNpc(quest.nID));
}

void goOnWith(const LoopRecord& ring) {
  *pursued = loopMissionRow(ring.nID);
  const TableRow row = mydb_huanshirenwu_tbl[ring.nID];
  if (ring.bStatus == 0) g_FindNPCandOpenPanel(row["开始NPC"]);
  if (ring.bStatus == 1) hunt(ring.dwMonsterID);
  if (ring.bStatus == 2) g_FindNPCandOpenPanel(row["结束NPC"]);
  if (ring.bStatus == 3) PushMsg("今日的环任务已全部完成");
}

const QuestRecord* mainQuest() {
  const std::vector<QuestRecord>& quests = MissionInfo->quests;
  return quests.empty() || questType(quests.front().nID) != QuestType_MAINLINE ? nullptr : &quests.front();
}
void goOnWithMainQuest() {
  if (const QuestRecord* quest = mainQuest(); quest && MissionInfo->goesOnByItself)
    MissionInfo->OperateFunctionByMissionID(quest->nID);
}

bool followsMainQuest() { return *itsRoad == *roadsTaken && questType(*pursued) == QuestType_MAINLINE; }

// By himself he goes on with it once he has come to where the player has sent him, and heard out whom he has met there. He
// leaves no place for it to which no way leads back, such as an instance, but one where it has him hunt.
bool isSentSomewhere() { return roadAhead() || (!autoFight->on && !PlayerPool.getHero()->stepList.empty()); }
bool wouldLoseHisPlace() { return !autoFight->quarry && !gateTowards(Map_GetNowMapData().MapID); }
// Only a driver takes him home from the dragon ridge, when the player wants to.
bool isFarFrom(const QuestRecord& quest) {
  const int monster = nextMonster(quest), npc = quest.nActionType == QUESTNEW ? beginNpc(quest.nID) : endNpc(quest.nID);
  const int there = (monster ? placeOfMonster(monster) : placeOfNpc(npc)).mapId;
  return there && there != Map_GetNowMapData().MapID && !gateTowards(there);
}
// A stage is chosen on a page, which would open over the one that the player reads.
bool wouldDisturb(const QuestRecord& quest) {
  return quest.nActionType == QUESTDOING && questTargetType(quest.nID) == clearStage && isWorldCovered();
}
void goOnByHimself() {
  const bool hearsSomebodyOut = *talksOfQuest || runTime() < *readsUntil;
  const QuestRecord* quest = mainQuest();
  const bool hasOtherBusiness = MissionInfo->isBusy && !followsMainQuest();
  if (isSentSomewhere() || hearsSomebodyOut || hasOtherBusiness || !PlayerPool.getHero()->alive() || wouldLoseHisPlace() ||
      (quest && (isFarFrom(*quest) || wouldDisturb(*quest))))
    *waitsToGoOn = after(0.5, goOnByHimself);
  else
    goOnWithMainQuest();
}

QuestRecord recordOf(const quest::Quest& told) {
  QuestRecord quest{told.nid(), static_cast<QUESTSTATUS>(std::clamp<int>(told.nactiontype(), 0, QUESTFINISH))};
  for (const auto& target : told.data())
    quest.Data.push_back({target.ntarid(), target.ncurcount(), target.ntarcount()});
  return quest;
}

const OnRecord<quest::Quests> questsTold{[](const quest::Quests&, const quest::Quests& told) {
  std::vector<QuestRecord>& quests = MissionInfo->quests;
  bool mainAdvances = false;
  for (const quest::Quest& change : told.quests()) {
    const QuestRecord quest = recordOf(change);
    if (!mydb_questinfo_tbl.has(quest.nID) || quest.nActionType < QUESTNEW) {
      reportProblem("no such quest: ", quest.nID, " in state ", change.nactiontype());
      continue;
    }
    const auto known = std::ranges::find(quests, quest.nID, &QuestRecord::nID);
    const bool advanced = known == quests.end() || known->nActionType != quest.nActionType;
    if (known != quests.end() && advanced && (quest.nActionType == QUESTDOING || quest.nActionType >= QUESTFINISH))
      questAdvanced(quest.nID, quest.nActionType);
    mainAdvances |= advanced && questType(quest.nID) == QuestType_MAINLINE;  // the next one may have come before
    if (quest.nActionType >= QUESTFINISH) {
      if (known != quests.end()) quests.erase(known);
      continue;
    }
    if (known == quests.end())
      quests.push_back(quest);
    else
      *known = quest;
  }
  std::ranges::stable_partition(
      quests, [](const QuestRecord& quest) { return questType(quest.nID) == QuestType_MAINLINE; });
  missionsChanged();
  if (mainAdvances && MissionInfo->goesOnByItself) return goOnByHimself();
  const QuestRecord* hunted = autoFight->quarry ? MissionInfo->GetDataByMissionID(*pursued) : nullptr;
  const int monster = hunted ? nextMonster(*hunted) : 0;
  if (monster && monster != autoFight->quarry) MissionInfo->OperateFunctionByMissionID(hunted->nID);
}};

// Whoever has died over his main quest goes on with it once he lives again; not who was led elsewhere by the player.
const Listening died = heroDied.listen([](const DeathRecord&, int) {
  const bool wasBusy = roadAhead() || *talksOfQuest || autoFight->on || autoFight->quarry;
  if (wasBusy && followsMainQuest()) *waitsToGoOn = after(0.5, goOnByHimself);  // his own record may come behind the news
});

// What the player has sent him to is over once he has stood there for a while: then he goes on with his main quest. What the
// player has closed since then stays closed.
struct Rest {
  MapCell at;
  int blowsStruck = 0;
  double since = 0, gathersUntil = 0;  // in run time
  bool hasMoved = true;
  Timer watch;
};
PerLogin<Rest> rest;
void endErrand() {
  constexpr double longEnough = 15;
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const bool moves = std::exchange(rest->at, hero->logicPos) != hero->logicPos ||
                     std::exchange(rest->blowsStruck, hero->blowsStruck) != hero->blowsStruck;
  const bool isAtWork = autoFight->on || roadAhead() || MissionInfo->isBusy || runTime() < rest->gathersUntil;
  rest->hasMoved |= moves || isAtWork;
  if (moves || isAtWork || !MissionInfo->goesOnByItself || *talksOfQuest || isWorldCovered() || !hero->alive() ||
      wouldLoseHisPlace())
    rest->since = runTime();
  if (runTime() - rest->since < longEnough) return;
  if (!mainQuest()) {
    MissionInfo->goesOnByItself = false;
    PushMsg(noMainQuest);
    missionsChanged();
  } else if (std::exchange(rest->hasMoved, false)) {
    goOnByHimself();
  }
}
const Listening gathers = gatheringTold.listen([](double seconds) { rest->gathersUntil = runTime() + seconds; });
const Listening arrived = worldEntered.listen([] { rest->watch = every(1, endErrand); });

// Over a broken line, and from one server to another, he stays switched on. Back again, he goes on at once if he was about it.
struct Interrupted {
  std::int64_t character = 0;
  int quest = 0;  // 0: he was about something else
};
PerSignIn<std::optional<Interrupted>> interrupted;
void leaves() {
  if (MissionInfo->goesOnByItself) *interrupted = {PlayerPool.getHero()->dwOnlyID, followsMainQuest() ? *pursued : 0};
}
const Listening lost = connectionLost.listen(leaves), elsewhere = serverChanges.listen(leaves);
const Listening back = worldEntered.listen([] {
  const auto before = std::exchange(*interrupted, std::nullopt);
  if (!before || before->character != PlayerPool.getHero()->dwOnlyID) return;
  MissionInfo->goesOnByItself = true;
  missionsChanged();
  if (!before->quest) return;
  *pursued = before->quest;  // the boss of the map where he hunts for it is no other business
  MissionInfo->RefreshAutoMission();
});

const OnRecord<quest::LoopMission> ringTold{[](const quest::LoopMission& told) {
  MissionInfo->LoopDataList = {countOf(told.nid()), told.bstatus(),    told.dwloops(),     told.type(),
                               told.dwmonsterid(),  told.dwcurcount(), told.dwtotalcount()};
  missionsChanged();
}};

const On<quest::RingInstance> instanceTold{[](const quest::RingInstance& told) {
  *ringInstance = static_cast<RingInstance>(std::clamp(told.state(), 0, 2));
  ringInstanceChanged();
}};
const On<quest::HeroStory> storyTold{[](const quest::HeroStory& told) { heroStoryTold(told.inside()); }};
const On<quest::Gathering> gatheringBegins{
    [](const quest::Gathering& told) { gatheringTold(std::clamp(told.seconds(), 0.f, 3600.f)); }};

template <class Request>
Request atNpc(const Role& npc) {
  const MapCell place = placeOfNpc(npc.crettypeid).cell;
  Request request;
  request.set_npc(npc.id);
  request.set_x(place.x);
  request.set_y(place.y);
  return request;
}

}  // namespace

QUEST_TYPE questType(int questId) {
  return mydb_questinfo_tbl[questId]["任务类型|byQuestType"] == QuestType_MAINLINE ? QuestType_MAINLINE
                                                                                   : QuestType_BRANCHLINE;
}
QuestTargetType questTargetType(int questId) {
  return static_cast<QuestTargetType>(int(mydb_questinfo_tbl[questId]["目标类型|byQuestTargetType"]));
}

const QuestRecord* QuestLog::GetDataByMissionID(int id) const {
  const auto quest = std::ranges::find(quests, id, &QuestRecord::nID);
  return quest == quests.end() ? nullptr : &*quest;
}

void QuestLog::OperateFunctionByMissionID(int id) const {
  if (id == vipExperienceRow)
    FunctionOpen.OpenPanelByFunctionId(shop);
  else if (id == dailyTasksRow)
    FunctionOpen.OpenPanelByFunctionId(dailyTasks);
  else if (!(id < 0 ? isAnswered<quest::RingOperation>() : isAnswered<quest::QuestOperation>()))
    *tappedMeanwhile = id;
  else if (id < 0)
    goOnWith(LoopDataList);
  else if (const QuestRecord* quest = GetDataByMissionID(id)) {
    goOnWith(*quest);
    *itsRoad = *roadsTaken;
    const std::shared_ptr<const Road> road = roadAhead();
    if (road && road->to.mapId != Map_GetNowMapData().MapID) questLeadsFar();
  } else if (mydb_questinfo_tbl.has(id))
    g_FindNPCandOpenPanel(beginNpc(id));
}

bool QuestLog::Switch_AutoMission_MainLine() {
  if (!goesOnByItself && !mainQuest()) return PushMsg(noMainQuest), false;
  goesOnByItself = !goesOnByItself;
  goOnWithMainQuest();
  return goesOnByItself;
}

void QuestLog::RefreshAutoMission() const {
  if (goesOnByItself) *waitsToGoOn = after(0.5, goOnByHimself);  // news of his quest may be on the way
}

bool isRingOfNpc(int npcId) { return concerns(MissionInfo->LoopDataList, npcId); }

const QuestRecord* questOfNpc(int npcId) {
  const bool cameForRing = *pursued == loopMissionRow(MissionInfo->LoopDataList.nID);
  if (cameForRing && isRingOfNpc(npcId)) return nullptr;
  const auto concernsHim = [npcId](const QuestRecord& quest) {
    const bool handsIn = quest.nActionType == QUESTCOMPLETED ||
                         (quest.nActionType == QUESTDOING && questTargetType(quest.nID) == talkToNpc);
    return quest.nActionType == QUESTNEW ? beginNpc(quest.nID) == npcId : handsIn && endNpc(quest.nID) == npcId;
  };
  const QuestRecord* cameFor = MissionInfo->GetDataByMissionID(*pursued);
  if (cameFor && concernsHim(*cameFor)) return cameFor;
  const auto first = std::ranges::find_if(MissionInfo->quests, concernsHim);
  return first == MissionInfo->quests.end() ? nullptr : &*first;
}

void sendMsg_9_5(int questId, QUESTOPERTA action, const Role& npc) {
  auto operation = atNpc<quest::QuestOperation>(npc);
  operation.set_questid(questId);
  operation.set_action(action);
  goOnAfter(send(operation));
}

void send_msg_9_22(int kind, const Role& npc, int times) {
  auto operation = atNpc<quest::RingOperation>(npc);
  operation.set_kind(kind);
  operation.set_times(times);
  goOnAfter(send(operation));
}
int tripleClaimPrice(int ringId, bool monthCard) {
  const int full = mydb_huanshirenwu_tbl[ringId]["三倍消耗元宝"];
  return monthCard ? (full * 4 + 4) / 5 : full;  // a fifth off, rounded up
}
void send_msg_9_42() { send(quest::FinishRing()); }
void send_msg_9_43(const Role& npc, int times) {
  auto operation = atNpc<quest::RidgeRingOperation>(npc);
  if (times) operation.set_times(times);
  send(operation);
}
void send_msg_9_45() { send(quest::FinishRidgeRing()); }

std::vector<QuestReward> questRewards(int questId, int job) {
  constexpr int anyJob = 3;
  const TableRow row = mydb_questinfo_tbl[questId];
  std::vector<QuestReward> rewards;
  for (const auto& [column, item] : {std::pair("任务奖励元宝数量|nYuanBao", GRT_YB),
                                     std::pair("任务奖励经验值|nexpnum", GRT_EXP),
                                     std::pair("任务奖励金钱数量|ngoldnum", GRT_GOLD)})
    if (row[column] > 0) rewards.push_back({item, row[column].integer()});
  for (const char* column : {"任务奖励物品1|szRewardsItem1", "任务奖励物品2|szRewardsItem2",
                             "任务奖励物品3|szRewardsItem3", "任务奖励物品4|szRewardsItem4"})
    // "{702001|5|0}{702002|5|3}": an item, its count, and the class that it is for. The first one that fits counts.
    for (const Cell group : Split(row[column], "}")) {
      const Pieces parts = Split(group.substr(std::min(group.size(), group.find('{') + 1)), "|");
      if (!parts[0] || (parts[2] != anyJob && parts[2] != job)) continue;
      rewards.push_back({parts[0], parts[1].integer()});
      break;
    }
  return rewards;
}
