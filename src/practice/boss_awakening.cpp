// Boss awakening in the practice world: always its third day, which begins anew each morning. Two bosses are awake,
// and one more has fallen.
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/today.h"
#include "proto/games.pb.h"
#include "state/activities.h"
#include "state/bosses.h"

namespace {

const Table tiers{"bosshuanxing"};
const TableIndex tierOf{tiers, {"条件类型", "条件档位"}};

// By the type of the condition, what he has done on the days before.
enum Condition { monsters = 1, bosses, recharged = 4, spent };
constexpr int before[] = {0, 812, 6, 2, 300, 0, 41, 36, 5};

class Awakening {
 public:
  explicit Awakening(Player& player) : player(player) {}

  void tell() {
    games::Awakening state;
    for (int type = 1; type < std::ssize(before); ++type) {
      auto& condition = *state.add_conditioninfos();
      condition.set_type(type);
      condition.set_val(valueOf(type));
      condition.set_curindex(tiersReached(type));
    }
    state.set_totalpoint(points());
    for (int boss = 1; boss <= std::ssize(offers()); ++boss) {
      auto& known = *state.add_bossstateinfos();
      known.set_nindex(boss);
      known.set_dead(boss == 1 || fallen().contains(boss));
    }
    player.reply(state);
  }

  void countKill(int monster) {
    ++slain()[monsters];
    if (mydb_boss_tbl.has(monster)) ++slain()[bosses];
    const std::vector<ActivityCellRecord> all = offers();
    for (int i = 0; i < std::ssize(all); ++i)
      if (all[i].row()["关键字2|key2"] == monster && points() >= all[i].row()["关键字1|key1"]) fallen()[i + 1] = 1;
  }

 private:
  static std::vector<ActivityCellRecord> offers() {
    constexpr int mainActivity = 509;
    return g_OprateCellData_Empty(globalValue(mainActivity));
  }
  int tiersReached(int type) {
    int tier = 0;
    while (tierOf(type, tier + 1) && valueOf(type) >= tierOf(type, tier + 1)["条件需要数值"]) ++tier;
    return tier;
  }
  int points() {
    int sum = 0;
    for (int type = 1; type < std::ssize(before); ++type)
      for (int tier = tiersReached(type); tier > 0; --tier) sum += static_cast<int>(tierOf(type, tier)["唤醒点数"]);
    return sum;
  }
  int valueOf(int type) {
    return before[type] + (type == recharged ? rechargedToday(player.character)
                           : type == spent   ? spentToday(player.character)
                                             : slain()[type]);
  }
  std::map<int, int>& slain() { return doneToday(player.character, "awakening"); }  // by condition
  std::map<int, int>& fallen() { return doneToday(player.character, "awakened bosses"); }

  Player& player;
};

const Feature feature{[](Player& player) {
  const auto awakening = std::make_shared<Awakening>(player);
  player.on<games::QueryAwakening>([=](const auto&) { awakening->tell(); });
  eachDay(player, [=] { awakening->tell(); });
  player.listen(player.spends, [=] { awakening->tell(); });
  player.listen(player.pays, [=](const Payment&) { awakening->tell(); });
  player.listen(player.slays, [=](int monster) {
    awakening->countKill(monster);
    awakening->tell();
  });
}};

}  // namespace
