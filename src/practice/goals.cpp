// Goals of the practice world: for what the hero does in a week, for the hero's level, and for the days after a long absence.
#include "state/goals.h"

#include "engine/change.h"
#include "practice/bosses.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "practice/today.h"
#include "proto/quests.pb.h"

namespace {

constexpr int longAbsence = 7;
enum Count { monsters = 101, bosses, takenApart, drunk, days };

class Keeper {
 public:
  explicit Keeper(Player& player) : player(player), kept(player.character.grown["goals"]) {
    eachDay(player, [this] { beginDay(); });
  }
  void beginDay() {
    const int since = std::exchange(kept[lastDay], today());
    if (since && today() - since >= longAbsence) {
      kept[returned] = today();
      forget(GoalKind::comeback);
    }
    // Weeks begin on a Monday; the first day of the count was a Thursday.
    if (const int week = (today() + 3) / 7; changeTo(kept[present], week)) forget(GoalKind::ofWeek);
    if (since != today()) count(days);
    else tell();
  }

  void count(int goal, int times = 1) {
    kept[goal] += times;
    tell();
  }

  Refusal claim(int id) {
    const TableRow goal = mydb_mubiao_tbl[id];
    if (!goal || !isOffered(goal) || reached(goal) < goal["目标"]) return Refusal::notPossible;
    if (kept[-id]) return Refusal::alreadyHad;
    kept[-id] = 1;
    reward(player, stacksOf(goalRewards(goal, player.character.job)));
    tell();
    return Refusal::none;
  }

  void tell() {
    quest::Goals told;
    for (const TableRow row : mydb_mubiao_tbl) {
      if (!isOffered(row)) continue;
      quest::Goals::Goal& goal = *told.add_goals();
      goal.set_id(row.key());
      goal.set_reached(reached(row));
      goal.set_claimed(kept[-int(row.key())] > 0);
    }
    player.reply(told);
  }

 private:
  // Keys of `kept`. It also holds, by a goal's id, how often the hero has done it, and by the negative id, whether it is claimed.
  enum Key { lastDay = 1, returned, present };

  static GoalKind kindOf(const TableRow& goal) { return static_cast<GoalKind>(int(goal["类型"])); }
  bool isOffered(const TableRow& goal) { return kindOf(goal) != GoalKind::comeback || kept[returned]; }

  int reached(const TableRow& goal) {
    if (kindOf(goal) == GoalKind::weapon) return player.character.level;
    if (kindOf(goal) == GoalKind::comeback) return today() - kept[returned] + 1;
    return kept[goal.key()];
  }

  void forget(GoalKind kind) {
    for (const TableRow goal : mydb_mubiao_tbl)
      if (kindOf(goal) == kind) kept[goal.key()] = kept[-int(goal.key())] = 0;
  }

  Player& player;
  std::map<int, int>& kept;
};

const Feature feature{[](Player& player) {
  const auto keeper = std::make_shared<Keeper>(player);
  player.listen(player.slays, [=](int monster) { keeper->count(isBoss(monster) ? bosses : monsters); });
  player.listen(player.takesApart, [=](int) { keeper->count(takenApart); });
  player.listen(player.drinks, [=](int jugs) { keeper->count(drunk, jugs); });
  player.on<quest::QueryGoals>([=](const auto&) { keeper->tell(); });
  player.on<quest::ClaimGoal>([=](const auto& request) { return keeper->claim(request.id()); });
}};

}  // namespace
