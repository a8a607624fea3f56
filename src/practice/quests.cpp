// Quests of the practice world: those that need no more than walking and talking.
#include "state/quests.h"

#include "base/tables.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/quests.pb.h"

namespace {

class Quests {
 public:
  explicit Quests(Player& player) : player(player), states(player.character.quests) { tell(); }

  void operate(const quest::QuestOperation& operation) {
    const int id = operation.questid();
    if (!offered(id)) return;
    const int state = stateOf(id);
    if (operation.action() == QT_GET && state == QUESTNEW) {
      states[id] = QUESTDOING;
    } else if (operation.action() == QT_FINISH && (state == QUESTCOMPLETED || isTalk(id))) {
      states[id] = QUESTFINISH;
      reward(id);
    }
    tell();
  }

 private:
  static bool isTalk(int id) { return questTargetType(id) == talkToNpc; }

  int stateOf(int id) const {
    const auto known = states.find(id);
    if (known == states.end()) return QUESTNEW;
    const bool grown = questTargetType(id) == reachLevel &&
                       player.character.level >= mydb_questinfo_tbl[id]["任务所需等级|dwLvNeed"];
    return known->second == QUESTDOING && grown ? QUESTCOMPLETED : known->second;
  }

  // One main quest at a time, and all others.
  bool offered(int id) const {
    if (!isTalk(id) && questTargetType(id) != reachLevel) return false;
    if (questType(id) != QuestType_MAINLINE) return true;
    for (const TableRow row : mydb_questinfo_tbl)
      if (const int earlier = row.key();
          earlier < id && questType(earlier) == QuestType_MAINLINE && stateOf(earlier) != QUESTFINISH)
        return false;
    return true;
  }

  void tell() {
    quest::Quests all;
    for (const TableRow row : mydb_questinfo_tbl) {
      const int id = row.key();
      if (!offered(id)) continue;
      quest::Quest& quest = *all.add_quests();
      quest.set_nid(id);
      quest.set_nactiontype(stateOf(id));
    }
    player.reply(all);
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
  player.on<quest::QuestOperation>(
      [quests](const quest::QuestOperation& operation) { quests->operate(operation); });
}};

}  // namespace

std::int64_t experienceWanted(const PracticeCharacter& character) {
  return exp_table_index(character.level, character.job)["升级所需经验|i64NeedExp"];
}
