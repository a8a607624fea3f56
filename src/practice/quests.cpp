// Quests of the practice world: those that need no more than walking, talking and fighting.
#include "state/quests.h"

#include <algorithm>

#include "base/tables.h"
#include "practice/belongings.h"
#include "practice/levels.h"
#include "practice/player.h"
#include "proto/quests.pb.h"

namespace {

struct Hunt {
  int quest, monster, count;
};
constexpr Hunt hunts[] = {{201, 30005, 4}, {202, 30901, 3}};
const Hunt* huntOf(int quest) {
  const auto hunt = std::ranges::find(hunts, quest, &Hunt::quest);
  return hunt == std::end(hunts) ? nullptr : hunt;
}

// A quest for the first stage that a newcomer hasn't cleared yet.
constexpr int stageQuest = 7, wantedStage = 1033;

class Quests {
 public:
  explicit Quests(Player& player) : player(player), states(player.character.quests) { tell(); }

  Refusal operate(const quest::QuestOperation& operation) {
    const int id = operation.questid();
    if (!offered(id)) return Refusal::notPossible;
    const int state = stateOf(id);
    if (operation.action() == QT_GET && state == QUESTNEW) {
      states[id] = QUESTDOING;
    } else if (operation.action() == QT_FINISH && (state == QUESTCOMPLETED || (state == QUESTDOING && isTalk(id)))) {
      states[id] = QUESTFINISH;
      reward(id);
    }
    tell();
    return Refusal::none;
  }

  void countKill(int monster) {
    for (const Hunt& hunt : hunts)
      if (hunt.monster == monster && stateOf(hunt.quest) == QUESTDOING) {
        ++player.character.hunted[hunt.quest];
        tell();
      }
  }
  void comeFromStage() {
    if (stateOf(stageQuest) == QUESTCOMPLETED) tell();
  }

  void tell() {
    quest::Quests all;
    for (const TableRow row : mydb_questinfo_tbl) {
      const int id = row.key();
      if (!offered(id)) continue;
      quest::Quest& quest = *all.add_quests();
      quest.set_nid(id);
      quest.set_nactiontype(stateOf(id));
      if (id == stageQuest) quest.add_data()->set_ntarid(wantedStage);
      if (const Hunt* hunt = huntOf(id)) {
        quest::Quest::Target& target = *quest.add_data();
        target.set_ntarid(hunt->monster);
        target.set_ncurcount(std::min(killsFor(id), hunt->count));
        target.set_ntarcount(hunt->count);
      }
    }
    player.reply(all);
  }

 private:
  static bool isTalk(int id) { return questTargetType(id) == talkToNpc; }

  int stateOf(int id) const {
    const auto known = states.find(id);
    if (known == states.end()) return QUESTNEW;
    const bool grown = questTargetType(id) == reachLevel &&
                       player.character.level >= mydb_questinfo_tbl[id]["任务所需等级|dwLvNeed"];
    const Hunt* hunt = huntOf(id);
    const bool hunted = hunt && killsFor(id) >= hunt->count;
    const bool cleared = id == stageQuest && player.character.stages.contains(wantedStage);
    return known->second == QUESTDOING && (grown || hunted || cleared) ? QUESTCOMPLETED : known->second;
  }

  int killsFor(int quest) const {
    const auto kills = player.character.hunted.find(quest);
    return kills == player.character.hunted.end() ? 0 : kills->second;
  }

  // One main quest at a time, and all others.
  bool offered(int id) const {
    if (!isTalk(id) && questTargetType(id) != reachLevel && !huntOf(id) && id != stageQuest) return false;
    if (questType(id) != QuestType_MAINLINE) return true;
    for (const TableRow row : mydb_questinfo_tbl)
      if (const int earlier = row.key();
          earlier < id && questType(earlier) == QuestType_MAINLINE && stateOf(earlier) != QUESTFINISH)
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
