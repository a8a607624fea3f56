// Quests of the practice world: those that need no more than walking, talking and fighting.
#include "state/quests.h"

#include <algorithm>

#include "base/tables.h"
#include "practice/belongings.h"
#include "practice/levels.h"
#include "practice/player.h"
#include "practice/quest_targets.h"
#include "proto/quests.pb.h"
#include "state/dungeons.h"

namespace {

QuestTarget targetOf(int quest) {
  const auto found = std::ranges::find(questTargets, quest, &QuestTarget::quest);
  return found == std::end(questTargets) ? QuestTarget() : *found;
}
bool asksFor(int quest, QuestTargetType type) { return questTargetType(quest) == type; }
bool asksForMonsters(int quest) {
  const QuestTargetType type = questTargetType(quest);
  return type >= firstOfMonsters && type <= lastOfMonsters && targetOf(quest).what;
}
int levelOf(int quest) { return mydb_questinfo_tbl[quest]["任务所需等级|dwLvNeed"]; }

constexpr int firstForBeginners = 300;  // what leads them to all features; whoever has come rich knows these

class Quests {
 public:
  explicit Quests(Player& player) : player(player), states(player.character.quests) { tell(); }

  Refusal operate(const quest::QuestOperation& operation) {
    const int id = operation.questid();
    if (!offered(id)) return Refusal::notPossible;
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
      if (asksForMonsters(target.quest) && target.what == monster && stateOf(target.quest) == QUESTDOING) {
        ++player.character.hunted[target.quest];
        tell();
      }
  }

  void comeFromStage() {
    const auto isUnderWay = [this](const auto& quest) { return asksFor(quest.first, clearStage) && quest.second == QUESTDOING; };
    if (std::ranges::any_of(states, isUnderWay)) tell();
  }

  void tell() {
    quest::Quests all;
    for (const TableRow row : mydb_questinfo_tbl) {
      const int id = row.key();
      if (!offered(id)) continue;
      quest::Quest& quest = *all.add_quests();
      quest.set_nid(id);
      quest.set_nactiontype(stateOf(id));
      const QuestTarget wanted = targetOf(id);
      if (!wanted.what) continue;
      quest::Quest::Target& target = *quest.add_data();
      target.set_ntarid(asksFor(id, clearStage) ? nextStage(wanted.what) : wanted.what);
      if (!asksForMonsters(id)) continue;
      target.set_ncurcount(std::min(killsFor(id), wanted.count));
      target.set_ntarcount(wanted.count);
    }
    player.reply(all);
  }

 private:
  int stateOf(int id) const {
    if (player.character.veteran && id >= firstForBeginners) return QUESTFINISH;
    const auto known = states.find(id);
    if (known == states.end()) return QUESTNEW;
    return known->second == QUESTDOING && isReached(id) ? QUESTCOMPLETED : known->second;
  }
  bool isReached(int id) const {
    if (asksFor(id, reachLevel)) return player.character.level >= levelOf(id);
    if (asksFor(id, clearStage)) return player.character.stages.contains(targetOf(id).what);
    return asksForMonsters(id) && killsFor(id) >= targetOf(id).count;
  }

  // The first that he lacks on the way there.
  int nextStage(int wanted) const {
    for (const TableRow stage : mydb_pinsinfo_tbl)
      if (stage.key() < wanted && stage["副本类型"] == storyLine && !player.character.stages.contains(stage.key())) return stage.key();
    return wanted;
  }

  int killsFor(int quest) const {
    const auto kills = player.character.hunted.find(quest);
    return kills == player.character.hunted.end() ? 0 : kills->second;
  }

  // One main quest at a time, in the order of their levels, and all others.
  bool offered(int id) const {
    if (!asksFor(id, talkToNpc) && !asksFor(id, reachLevel) && !targetOf(id).what) return false;
    constexpr int inSight = 10;  // levels ahead, where it is a level that he is asked for
    if (questType(id) != QuestType_MAINLINE)
      return states.contains(id) || levelOf(id) <= player.character.level + (asksFor(id, reachLevel) ? inSight : 0);
    const auto place = [](int quest) { return std::pair(levelOf(quest), quest); };
    for (const TableRow row : mydb_questinfo_tbl)
      if (const int earlier = row.key();
          place(earlier) < place(id) && questType(earlier) == QuestType_MAINLINE && stateOf(earlier) != QUESTFINISH)
        return false;
    return true;
  }

  void reward(int questId) {
    std::vector<Stack> things;
    for (const auto& [item, count] : questRewards(questId, player.character.job))
      things.push_back({item, static_cast<int>(count)});
    ::reward(player, things);
  }

  Player& player;
  std::map<int, int>& states;  // of those that he has taken
};

const Feature quests{[](Player& player) {
  const auto quests = std::make_shared<Quests>(player);
  player.listen(player.slays, [quests](int monster) { quests->countKill(monster); });
  player.listen(player.entersMap, [quests] { quests->comeFromStage(); });
  eachLevel(player, [quests] { quests->tell(); });
  player.on<quest::QuestOperation>(
      [quests](const quest::QuestOperation& operation) { return quests->operate(operation); });
}};

}  // namespace

std::int64_t experienceWanted(const PracticeCharacter& character) {
  return exp_table_index(character.level, character.job)["升级所需经验|i64NeedExp"];
}
