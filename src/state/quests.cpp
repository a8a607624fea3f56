#include "state/quests.h"

#include <algorithm>

#include "base/covered.h"
#include "base/messages.h"
#include "base/request_end.h"
#include "base/requests.h"
#include "base/screen_stack.h"
#include "base/tables.h"
#include "base/text.h"
#include "engine/change.h"
#include "engine/log.h"
#include "proto/quests.pb.h"
#include "state/amounts.h"
#include "state/boss_map.h"
#include "state/dungeons.h"
#include "state/features.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/per_sign_in.h"
#include "state/resources.h"
#include "state/travel.h"
#include "state/welfare.h"
#include "world/map.h"

namespace {

constexpr const char* noMainQuest = "主线任务已全部完成";

PerLogin<Timer> waitsForAnswer;
PerLogin<int> tappedMeanwhile;  // the row of the tracker that was tapped while the answer to a talk with an NPC was awaited

template <class Operation>
bool isAnswered() {
  return !isAwaited(commandOf<Operation>(Direction::toServer));
}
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

void hunt(int monsterId, int quest) {
  const Place ground = placeOfMonster(monsterId);
  if (!ground.mapId) return reportProblem("a quest asks for a monster without a place: ", monsterId);
  travel({.to = ground,
          .arrive = [monsterId] { setAutoFight(!isGathered(mydb_monster_tbl[monsterId]), monsterId); },
          .quest = quest});
}

// The monster that the quest still asks for; 0: none.
int nextMonster(const QuestRecord& quest) {
  if (quest.nActionType != QUESTDOING || !asksForMonsters(quest.nID)) return 0;
  const auto open =
      std::ranges::find_if(quest.Data, [](const QuestRecord::Target& target) { return target.nCurCount < target.nTarCount; });
  return open == quest.Data.end() ? 0 : open->nTarID;
}

// The next stage of the story that the quest asks for. A quest may name several, one after the other.
int nextStage(const QuestRecord& quest) {
  if (quest.Data.empty()) return 0;
  const auto open = std::ranges::find_if(
      quest.Data, [](const QuestRecord::Target& target) { return InstanceInfo->clearedDifficulty(target.nTarID) < 0; });
  return (open == quest.Data.end() ? quest.Data.back() : *open).nTarID;
}

bool concerns(const LoopRecord& ring, int npcId) {
  const TableRow row = mydb_huanshirenwu_tbl[ring.nID];
  return ring.nID && ((ring.bStatus == 0 && row["开始NPC"] == npcId) || (ring.bStatus == 2 && row["结束NPC"] == npcId));
}

// Whether the hero's next step is to choose a stage of the story, on a page.
bool opensPage(const QuestRecord& quest) {
  return quest.nActionType == QUESTDOING && questTargetType(quest.nID) == clearStage && !quest.Data.empty();
}

void goOnWith(const QuestRecord& quest) {
  if (quest.nActionType == QUESTNEW) return g_FindNPCandOpenPanel(beginNpc(quest.nID), quest.nID);
  if (quest.nActionType == QUESTDOING) {
    if (questTargetType(quest.nID) == reachLevel) return g_RecommendHangUp(quest.nID);
    if (opensPage(quest)) {
      *errand = quest.nID;
      return questLeadsToStage(nextStage(quest));
    }
    if (const int monster = nextMonster(quest)) return hunt(monster, quest.nID);
  }
  g_FindNPCandOpenPanel(endNpc(quest.nID), quest.nID);
}

void goOnWith(const LoopRecord& ring) {
  const int id = loopMissionRow(ring.nID);
  const TableRow row = mydb_huanshirenwu_tbl[ring.nID];
  if (ring.bStatus == 0) g_FindNPCandOpenPanel(row["开始NPC"], id);
  if (ring.bStatus == 1) hunt(ring.dwMonsterID, id);
  if (ring.bStatus == 2) g_FindNPCandOpenPanel(row["结束NPC"], id);
  if (ring.bStatus == 3) PushMsg("今日的环任务已全部完成");
}

QuestRecord recordOf(const quest::Quest& told) {
  QuestRecord quest{told.nid(), static_cast<QUESTSTATUS>(std::clamp<int>(told.nactiontype(), 0, QUESTFINISH))};
  for (const auto& target : told.data()) quest.Data.push_back({target.ntarid(), target.ncurcount(), target.ntarcount()});
  return quest;
}

const OnRecord<quest::Quests> questsTold{[](const quest::Quests&, const quest::Quests& told) {
  std::vector<QuestRecord>& quests = MissionInfo->quests;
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
    if (quest.nActionType >= QUESTFINISH) {
      if (known != quests.end()) quests.erase(known);
      continue;
    }
    if (known == quests.end()) quests.push_back(quest);
    else *known = quest;
  }
  std::ranges::stable_sort(quests, {}, [](const QuestRecord& quest) {
    return questType(quest.nID) == QuestType_MAINLINE ? 0 : quest.nActionType == QUESTNEW ? 2 : 1;
  });
  missionsChanged();
}};

// --- The hero continues his main quest automatically

const QuestRecord* mainQuest() {
  const std::vector<QuestRecord>& quests = MissionInfo->quests;
  return quests.empty() || questType(quests.front().nID) != QuestType_MAINLINE ? nullptr : &quests.front();
}

// The progress in a quest. For each such stage, the hero sets out automatically only once. If the player then leads him away, that
// isn't undone until the hero has rested for a while.
struct Stage {
  int quest = 0, status = 0, monster = 0;
  std::string grounds;  // where the hero hunts to grow; they change as he does
  bool operator==(const Stage&) const = default;
};

struct Pursuit {
  std::int64_t character = 0;
  bool goesOnByItself = false;
  Stage stage;                 // for which the hero has set out last
  bool isAboutIt = false;      // the hero is still on it, or was until his death or the end of the login
  bool isInterrupted = false;  // by one of these: he sets out again, unless he still has the order to go there
  // The quest about which an NPC or a page has asked the player last, and its status then. If he closes that, the hero hunts for a
  // while before he asks again, unless the player or the world does something else first.
  std::pair<int, int> asked;
  double asksAgainAt = 0;  // run time
  int itemsAtRefusal = 0;  // slots of the bag that were used when the server refused him the reward; 0: it hasn't

  // The run time at which the hero last acted or set out again, and the values by which an action is recognised.
  double restsSince = 0;
  MapCell at;
  int blowsStruck = 0;

  bool hasMetBoss = false;  // the boss of the present map has been alive
};
PerSignIn<Pursuit> pursuit;  // also kept over a lost connection, and from one server to another
PerLogin<Timer> watching;

bool isLeftOpen(const QuestRecord& quest) {
  return pursuit->asked == std::pair<int, int>(quest.nID, quest.nActionType) && runTime() < pursuit->asksAgainAt;
}
Stage stageOf(const QuestRecord& quest) {
  const bool grows = isLeftOpen(quest) || (quest.nActionType == QUESTDOING && questTargetType(quest.nID) == reachLevel);
  return {quest.nID, quest.nActionType, nextMonster(quest), grows ? groundsForHisLevel() : ""};
}
// The hero is on this stage of his main quest now, and `asks` the player about it.
void begin(const QuestRecord& quest, bool asks) {
  if (&quest != mainQuest()) return;
  constexpr double aWhile = 600;
  pursuit->asksAgainAt = runTime() + aWhile;
  pursuit->itemsAtRefusal = 0;
  pursuit->asked = asks ? std::pair<int, int>(quest.nID, quest.nActionType) : std::pair(0, 0);
  pursuit->stage = stageOf(quest);
}
void beginAnew() {
  pursuit->stage = {};
  pursuit->asked = {};
  pursuit->itemsAtRefusal = 0;
}
void interrupt() {
  beginAnew();
  pursuit->isInterrupted = true;
}
// The server refuses to go on with the quest, mostly since the bag has no room for the reward, and has told the player so. The NPC asks
// again when there is room.
void putOff(const QuestRecord& quest) {
  begin(quest, true);
  pursuit->itemsAtRefusal = PackageInfo.getBagUsedGridNum();
}
const Listening makesRoom = itemsChanged.listen([] {
  if (PackageInfo.getBagUsedGridNum() < pursuit->itemsAtRefusal) beginAnew();
});
PerLogin<Timer> isHeard;
const Listening speaks = npcTouched.listen([](const RoleRef<Role>& npc) {
  *isHeard =
      after(0, [id = npc->crettypeid] {  // not at once: the page of a feature may take the talk's place, and nobody has read it
        const QuestRecord* quest = *talksOfQuest ? questOfNpc(id) : nullptr;
        if (quest) begin(*quest, true);
      });
});

bool isAboutMainQuest() { return questType(*errand) == QuestType_MAINLINE; }

// The quest for whose monsters the hero hunts now; nullptr: none. Monsters that he hunts for another reason don't count.
const QuestRecord* huntedFor() {
  const QuestRecord* quest = MissionInfo->GetDataByMissionID(autoFight->quarry ? *errand : 0);
  return quest && std::ranges::count(quest->Data, autoFight->quarry, &QuestRecord::Target::nTarID) ? quest : nullptr;
}

const BossState* bossHere() { return *bossMap ? bossState((*bossMap)->boss) : nullptr; }
// Whether the boss of the present map is beaten and its loot is picked up, so that nothing is left to do there.
bool hasBeatenBoss() { return pursuit->hasMetBoss && bossHere() && bossHere()->dwTime() > 0 && !G_PickUpItem(); }

// A mighty hero may beat the boss within a moment, so this can't wait for watch().
void lookForBoss() { pursuit->hasMetBoss = bossHere() && (pursuit->hasMetBoss || bossHere()->dwTime() <= 0); }
const Listening bossSeen[] = {bossMapChanged.listen(lookForBoss), bossesChanged.listen(lookForBoss)};

// The hero leaves no loot behind while he fights automatically.
bool hasLootToFetch() { return autoFight->on && G_PickUpItem(); }

// Whether something keeps the hero from his main quest. What the player has ordered comes first: the hero finishes his way,
// listens to NPCs, and stays in places to which no way leads back, such as instances, unless his quest has him hunt there.
bool isHeld() {
  const bool isOnHisWay = roadAhead() || (!autoFight->on && !PlayerPool.getHero()->stepList.empty());
  const bool listens = *talksOfQuest || runTime() < *readsUntil;
  const bool isElsewhere = MissionInfo->isBusy && !isAboutMainQuest() && !hasBeatenBoss();
  const bool wouldLoseHisPlace = !huntedFor() && !gateTowards(Map_GetNowMapData().MapID);
  return isOnHisWay || listens || isElsewhere || wouldLoseHisPlace || hasLootToFetch() || !PlayerPool.getHero()->alive();
}
// Whether the hero can continue without disturbing the player. He can't leave places such as the dragon ridge on foot: the player
// decides when a driver takes him home. And stages are chosen on a page, which mustn't cover another one that the player reads, nor
// a hunt that he has ordered.
bool mayGoOnWith(const QuestRecord& quest) {
  const int monster = nextMonster(quest), npc = quest.nActionType == QUESTNEW ? beginNpc(quest.nID) : endNpc(quest.nID);
  const int there = (monster ? placeOfMonster(monster) : placeOfNpc(npc)).mapId;
  const bool isFar = there && there != Map_GetNowMapData().MapID && !gateTowards(there);
  const bool huntsForThePlayer = autoFight->on && !isAboutMainQuest();
  return !isFar && !(opensPage(quest) && !isLeftOpen(quest) && (isWorldCovered() || huntsForThePlayer));
}

// Notes whether the hero does something, and returns whether he has done nothing for a while. What the player has sent him to is
// over then. While a page covers the world, it isn't: the player may be about to choose something there.
bool noteRest() {
  constexpr double longEnough = 15;
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const bool moves = changeTo(pursuit->at, hero->logicPos) || changeTo(pursuit->blowsStruck, hero->blowsStruck);
  const bool acts = moves || ((autoFight->on || MissionInfo->isBusy) && !hasBeatenBoss()) || *isGathering;
  const bool isIdle = !acts && !isHeld();
  if (!isIdle || isWorldCovered()) pursuit->restsSince = runTime();
  return runTime() > pursuit->restsSince + longEnough;
}

void setOut(const QuestRecord& quest) {
  begin(quest, opensPage(quest));
  goOnWith(quest);
}
// Does the same for the player, who hasn't asked for it.
void setOutByHimself(const QuestRecord& quest) {
  *isSentByPlayer = false;
  if (isLeftOpen(quest)) {
    if (!autoFight->on) pushNews("主线任务先放一放，前往野外挂机");
    pursuit->stage = stageOf(quest);
    g_RecommendHangUp(quest.nID);
  } else {
    if (opensPage(quest)) pageOpensByItself();
    setOut(quest);
  }
  const int goal = roadAhead() ? roadAhead()->to.mapId : 0;
  const Gate* gate = goal == Map_GetNowMapData().MapID ? nullptr : gateTowards(goal);
  if (gate && gate->DstMapID != goal) questLeadsFar();  // to the next map he walks
}

void watch() {
  pursuit->goesOnByItself = MissionInfo->goesOnByItself;
  const bool rests = noteRest();
  // A hero who hunts for a quest turns to the next monsters that it asks for.
  if (const QuestRecord* hunted = huntedFor())
    if (const int monster = nextMonster(*hunted); monster && monster != autoFight->quarry && !hasLootToFetch())
      return setOut(*hunted);
  if (!MissionInfo->goesOnByItself) return;
  const QuestRecord* quest = mainQuest();
  if (!quest && rests) {
    MissionInfo->goesOnByItself = false;
    PushMsg(noMainQuest);
    missionsChanged();
  }
  if (!quest) return;
  const std::shared_ptr<const Road> road = roadAhead();
  if (PlayerPool.getHero()->alive()) {
    const bool isOnHisWay = road && road->quest == quest->nID;
    if (std::exchange(pursuit->isInterrupted, false) && isOnHisWay) pursuit->stage = stageOf(*quest);
    pursuit->isAboutIt = isAboutMainQuest() && (road || *talksOfQuest || autoFight->on);
  } else if (pursuit->isAboutIt) {
    interrupt();
  }
  if (rests) {
    pursuit->stage = {};
    pursuit->restsSince = runTime();
  }
  if (pursuit->stage != stageOf(*quest) && !isHeld() && mayGoOnWith(*quest) && isAnswered<quest::QuestOperation>())
    setOutByHimself(*quest);
}
const Listening entered = worldEntered.listen([] {
  const std::int64_t character = PlayerPool.getHero()->dwOnlyID;
  if (pursuit->character != character) *pursuit = {.character = character};
  if (pursuit->isAboutIt) {
    *errand = pursuit->stage.quest;  // on the map of a boss, his hunt would else count as another task
    interrupt();
  }
  if (pursuit->goesOnByItself) {
    MissionInfo->goesOnByItself = true;
    missionsChanged();
  }
  *watching = every(0.5, watch);
});

const OnRecord<quest::LoopMission> ringTold{[](const quest::LoopMission& told) {
  MissionInfo->LoopDataList = {countOf(told.nid()), told.bstatus(),    countOf(told.dwloops()), told.type(),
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
  return mydb_questinfo_tbl[questId]["任务类型|byQuestType"] == QuestType_MAINLINE ? QuestType_MAINLINE : QuestType_BRANCHLINE;
}
QuestTargetType questTargetType(int questId) {
  return static_cast<QuestTargetType>(int(mydb_questinfo_tbl[questId]["目标类型|byQuestTargetType"]));
}

const QuestRecord* QuestLog::GetDataByMissionID(int id) const {
  const auto quest = std::ranges::find(quests, id, &QuestRecord::nID);
  return quest == quests.end() ? nullptr : &*quest;
}

void QuestLog::OperateFunctionByMissionID(int id) const {
  *isSentByPlayer = true;
  if (id == vipExperienceRow) vipExperienceWanted();
  else if (id == dailyTasksRow) FunctionOpen.OpenPanelByFunctionId(features::dailyTasks);
  else if (!(id < 0 ? isAnswered<quest::RingOperation>() : isAnswered<quest::QuestOperation>())) *tappedMeanwhile = id;
  else if (id < 0 && LoopDataList.bStatus == 3) goOnWith(LoopDataList);  // no way to go: all of today's are done
  else if (const QuestRecord* quest = GetDataByMissionID(id); quest || id < 0) {
    if (quest) setOut(*quest);
    else goOnWith(LoopDataList);
    const std::shared_ptr<const Road> road = roadAhead();
    if (road && road->to.mapId != Map_GetNowMapData().MapID) questLeadsFar();
  } else if (mydb_questinfo_tbl.has(id)) g_FindNPCandOpenPanel(beginNpc(id));
}

bool QuestLog::Switch_AutoMission_MainLine() {
  if (!goesOnByItself && !mainQuest()) {
    PushMsg(noMainQuest);
    return false;
  }
  pursuit->goesOnByItself = goesOnByItself = !goesOnByItself;
  if (goesOnByItself) OperateFunctionByMissionID(mainQuest()->nID);
  return goesOnByItself;
}

void QuestLog::RefreshAutoMission() const { beginAnew(); }

int QuestLog::stageOnHisWay() const {
  const QuestRecord* quest = goesOnByItself ? mainQuest() : nullptr;
  const bool asksForOne = quest && quest->nActionType != QUESTNEW && questTargetType(quest->nID) == clearStage;
  return asksForOne ? nextStage(*quest) : 0;
}

bool isRingOfNpc(int npcId) { return concerns(MissionInfo->LoopDataList, npcId); }

const QuestRecord* questOfNpc(int npcId) {
  const bool cameForRing = *errand == loopMissionRow(MissionInfo->LoopDataList.nID);
  if (cameForRing && isRingOfNpc(npcId)) return nullptr;
  const auto concernsHim = [npcId](const QuestRecord& quest) {
    const bool handsIn =
        quest.nActionType == QUESTCOMPLETED || (quest.nActionType == QUESTDOING && questTargetType(quest.nID) == talkToNpc);
    return quest.nActionType == QUESTNEW ? beginNpc(quest.nID) == npcId : handsIn && endNpc(quest.nID) == npcId;
  };
  const QuestRecord* cameFor = MissionInfo->GetDataByMissionID(*errand);
  if (cameFor && concernsHim(*cameFor)) return cameFor;
  const auto first = std::ranges::find_if(MissionInfo->quests, concernsHim);
  return first == MissionInfo->quests.end() ? nullptr : &*first;
}

void sendMsg_9_5(int questId, QUESTOPERTA action, const Role& npc) {
  auto operation = atNpc<quest::QuestOperation>(npc);
  operation.set_questid(questId);
  operation.set_action(action);
  if (const QuestRecord* quest = MissionInfo->GetDataByMissionID(questId)) begin(*quest, false);
  const Sent sent = send(operation);
  sent.whenEnded([questId](RequestEnd end) {
    const QuestRecord* quest = MissionInfo->GetDataByMissionID(questId);
    if (quest && end.refused && quest == mainQuest()) putOff(*quest);
  });
  goOnAfter(sent);
}

void send_msg_9_22(int kind, const Role& npc, int times) {
  auto operation = atNpc<quest::RingOperation>(npc);
  operation.set_kind(kind);
  operation.set_times(times);
  goOnAfter(send(operation));
}
int tripleClaimPrice(int ringId, bool monthCard) {
  const int full = mydb_huanshirenwu_tbl[ringId]["三倍消耗元宝"];
  return monthCard ? (full * monthCardTenths + 9) / 10 : full;  // rounded up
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
  for (const auto& [column, item] : {std::pair("任务奖励元宝数量|nYuanBao", GRT_YB), std::pair("任务奖励经验值|nexpnum", GRT_EXP),
                                     std::pair("任务奖励金钱数量|ngoldnum", GRT_GOLD)})
    if (row[column] > 0) rewards.push_back({item, row[column].integer()});
  for (const char* column : {"任务奖励物品1|szRewardsItem1", "任务奖励物品2|szRewardsItem2", "任务奖励物品3|szRewardsItem3",
                             "任务奖励物品4|szRewardsItem4"})
    // "{702001|5|0}{702002|5|3}": an item, its count, and the class that it is for. The first one that fits counts.
    for (const Cell group : Split(row[column], "}")) {
      const Pieces parts = Split(group.substr(std::min(group.size(), group.find('{') + 1)), "|");
      if (!parts[0] || (parts[2] != anyJob && parts[2] != job)) continue;
      rewards.push_back({parts[0], parts[1].integer()});
      break;
    }
  return rewards;
}
