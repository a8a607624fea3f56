// Quests of the practice world: those that need no more than walking, talking and fighting.
#include "state/quests.h"

#include <algorithm>
#include <tuple>

#include "base/tables.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/player.h"
#include "practice/quest_targets.h"
#include "proto/quests.pb.h"
#include "state/dungeons.h"

namespace {

bool asksFor(int quest, QuestTargetType type) { return questTargetType(quest) == type; }
bool asksForMonsters(int quest) {
  const QuestTargetType type = questTargetType(quest);
  return type >= firstOfMonsters && type <= lastOfMonsters && targetOf(quest).what;
}
int levelOf(int quest) { return mydb_questinfo_tbl[quest]["任务所需等级|dwLvNeed"]; }

// Quests from this id on lead beginners to all features. A veteran has finished those up to the level at which veterans begin.
constexpr int firstForBeginners = 300;
bool isKnownToVeterans(int quest) {
  static const int theirFirstLevel = PracticeCharacter().level;
  return quest >= firstForBeginners && levelOf(quest) <= theirFirstLevel;
}

class Quests {
 public:
  explicit Quests(Player& player) : player(player), states(player.character.quests) { tell(); }

  Refusal operate(const quest::QuestOperation& operation) {
    const int id = operation.questid();
    if (!isOffered(id)) return Refusal::notPossible;
    const int state = stateOf(id);
    if (operation.action() == QT_GET && state == QUESTNEW) {
      states[id] = QUESTDOING;
    } else if (operation.action() == QT_FINISH && (state == QUESTCOMPLETED || (state == QUESTDOING && asksFor(id, talkToNpc)))) {
      states[id] = QUESTFINISH;
      reward(id);
    }
    tell();
    return Refusal::none;
  }

  void countKill(int monster) {
    for (const QuestTarget& target : questTargets)
      if (target.what == monster && asksForMonsters(target.quest) && stateOf(target.quest) == QUESTDOING) {
        ++player.character.hunted[target.quest];
        tell();
      }
  }

  // Tells the client which quests have changed since the last call.
  void tell() {
    quest::Quests news;
    for (const TableRow row : mydb_questinfo_tbl) {
      const int id = row.key();
      if (!told.contains(id) && !isOffered(id)) continue;
      const quest::Quest quest = recordOf(id);
      std::string record = quest.SerializeAsString();
      if (std::string& last = told[id]; last != record) {
        last = std::move(record);
        *news.add_quests() = quest;
      }
    }
    if (news.quests_size() > 0) player.reply(news);
  }

 private:
  quest::Quest recordOf(int id) const {
    quest::Quest quest;
    quest.set_nid(id);
    quest.set_nactiontype(stateOf(id));
    const QuestTarget wanted = targetOf(id);
    if (!wanted.what) return quest;
    quest::Quest::Target& target = *quest.add_data();
    target.set_ntarid(asksFor(id, clearStage) ? nextStage(wanted.what) : wanted.what);
    if (!asksForMonsters(id)) return quest;
    target.set_ncurcount(std::min(killsFor(id), wanted.count));
    target.set_ntarcount(wanted.count);
    return quest;
  }

  int stateOf(int id) const {
    if (player.character.veteran && isKnownToVeterans(id)) return QUESTFINISH;
    const auto known = states.find(id);
    if (known == states.end()) return QUESTNEW;
    return known->second == QUESTDOING && isReached(id) ? QUESTCOMPLETED : known->second;
  }
  bool isReached(int id) const {
    if (asksFor(id, reachLevel)) return player.character.level >= levelOf(id);
    if (asksFor(id, clearStage)) return isCleared(targetOf(id).what);
    return asksForMonsters(id) && killsFor(id) >= targetOf(id).count;
  }

  bool isCleared(int stage) const { return player.character.stages.contains(stage); }
  // Returns the stage that the hero has to clear next on the way to the wanted one.
  int nextStage(int wanted) const {
    if (isCleared(wanted)) return wanted;
    for (const TableRow stage : mydb_pinsinfo_tbl)
      if (stage.key() < wanted && stage["副本类型"] == storyLine && !isCleared(stage.key())) return stage.key();
    return wanted;
  }

  int killsFor(int quest) const {
    const auto kills = player.character.hunted.find(quest);
    return kills == player.character.hunted.end() ? 0 : kills->second;
  }

  // Whether the hero can work on a quest now. That is always so if it asks for a level.
  bool isPossible(int id) const {
    if (asksFor(id, reachLevel)) return true;
    const int wanted = targetOf(id).what;
    if (!wanted && !asksFor(id, talkToNpc)) return false;
    const int stageLevel = asksFor(id, clearStage) ? mydb_pinsinfo_tbl[wanted]["挑战等级"] : 0;
    return std::max(levelOf(id), stageLevel) <= player.character.level;
  }

  // Whether the client shows a quest: one main quest at a time, and all possible others.
  bool isOffered(int id) {
    if (!mainQuest || stateOf(mainQuest) == QUESTFINISH) mainQuest = nextMainQuest();
    if (questType(id) == QuestType_MAINLINE) return id == mainQuest;
    constexpr int inSight = 10;  // levels ahead, for quests that ask for a level
    const bool isSeen = states.contains(id) || levelOf(id) <= player.character.level + inSight;
    return isSeen && isPossible(id) && stateOf(id) != QUESTFINISH;
  }
  // Returns the main quest that has been accepted, or else the one with the lowest level.
  int nextMainQuest() const {
    int next = 0;
    std::tuple<bool, int, int> best;
    for (const TableRow row : mydb_questinfo_tbl) {
      const int id = row.key(), state = stateOf(id);
      if (questType(id) != QuestType_MAINLINE || state == QUESTFINISH || !isPossible(id)) continue;
      const std::tuple place(state == QUESTNEW, levelOf(id), id);
      if (!next || place < best) {
        next = id;
        best = place;
      }
    }
    return next;
  }

  void reward(int questId) {
    std::vector<Stack> things;
    for (const auto& [item, count] : questRewards(questId, player.character.job)) things.push_back({item, count});
    ::reward(player, things);
  }

  Player& player;
  std::map<int, int>& states;  // of accepted quests
  int mainQuest = 0;           // 0: none is left
  std::map<int, std::string> told;
};

const Feature quests{[](Player& player) {
  const auto quests = std::make_shared<Quests>(player);
  for (Event<int>* event : {&player.slays, &digsOut}) player.listen(*event, [quests](int target) { quests->countKill(target); });
  tellWhenever(
      player, [&player] { return std::pair(player.character.level, player.character.stages.size()); },
      [quests] { quests->tell(); });
  player.on<quest::QuestOperation>([quests](const quest::QuestOperation& operation) { return quests->operate(operation); });
}};

}  // namespace

std::int64_t experienceWanted(const PracticeCharacter& character) {
  return exp_table_index(character.level, character.job)["升级所需经验|i64NeedExp"];
}
