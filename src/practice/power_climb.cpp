// The power climb of the practice world: always its third day, which begins anew each morning.
#include "state/power_climb.h"

#include "practice/belongings.h"
#include "practice/player.h"
#include "practice/today.h"
#include "proto/games.pb.h"
#include "screens/kit/reward_row.h"

namespace {

const Table quests{"panshengquest"}, chests{"panshengreward"};
constexpr int thirdDay = 3, ingots = 701002;

class Climb {
 public:
  explicit Climb(Player& player) : player(player) {
    eachDay(player, [this] { beginDay(); });
  }
  void beginDay() {
    if (isFirstToday(player.character, "power climb")) {
      opened() = 1;
      for (const TableRow quest : quests) {
        const int id = quest.key(), day = quest["活动日"], kind = id % 4;
        if (day > thirdDay) continue;
        if (day < thirdDay ? kind != 3 : kind == 1)
          states()[id] = day < thirdDay ? PowerClimb::claimed : PowerClimb::finished;
      }
    }
    tell();
  }

  Refusal claim(int id) {
    if (states()[id] != PowerClimb::finished)
      return states()[id] == PowerClimb::claimed ? Refusal::alreadyHad : Refusal::notPossible;
    states()[id] = PowerClimb::claimed;
    give(quests[id]["任务奖励"]);
    tell();
    return Refusal::none;
  }
  Refusal finish(int id) {
    const TableRow quest = quests[id];
    const int price = quest["快速完成消耗元宝"];
    if (!quest || quest["活动日"] != thirdDay || states()[id] != PowerClimb::running || price == 0)
      return Refusal::notPossible;
    if (const Refusal refusal = charge(player, {{ingots, price}}); refusal != Refusal::none) return refusal;
    states()[id] = PowerClimb::finished;
    tell();
    return Refusal::none;
  }
  Refusal open(int chest) {
    if (chest < 1 || chest > 5 || points() < chests[chest]["点数"]) return Refusal::notPossible;
    if (opened() & 1 << (chest - 1)) return Refusal::alreadyHad;
    opened() |= 1 << (chest - 1);
    give(chests[chest]["奖励"]);
    tell();
    return Refusal::none;
  }

 private:
  void give(std::string_view list) {
    std::vector<Stack> things;
    for (const Reward& item : readRewards(list, ":"))
      things.push_back({item.itemId, static_cast<int>(item.count.value_or(1))});
    reward(player, things);
  }
  int points() const {
    int sum = 0;
    for (const auto& [id, state] : states())
      if (id > 0 && state == PowerClimb::claimed) sum += static_cast<int>(quests[id]["增加参与度"]);
    return sum;
  }
  void tell() {
    games::PowerClimb climb;
    climb.set_npoint(points());
    climb.set_nday(thirdDay);
    climb.set_dwpointreward(static_cast<std::uint32_t>(opened()));
    for (const TableRow quest : quests) {
      const auto state = states().find(quest.key());
      const int stat = state == states().end() ? PowerClimb::running : state->second;
      const int wanted = quest["所需任务数量"];
      auto& entry = *climb.add_quests();
      entry.set_nindex(quest.key());
      entry.set_nstat(stat);
      entry.set_ncount(stat != PowerClimb::running ? wanted : quest["活动日"] == thirdDay ? wanted / 2 : 0);
    }
    player.reply(climb);
  }

  Player& player;
  std::map<int, int>& states() const { return doneToday(player.character, "power climb"); }  // by quest
  int& opened() const { return doneToday(player.character, "power climb chests")[0]; }       // bit by bit
};

const Feature powerClimbing{[](Player& player) {
  const auto climb = std::make_shared<Climb>(player);
  player.on<games::ClaimClimbQuest>([climb](const auto& claim) { return climb->claim(claim.quest()); });
  player.on<games::FinishClimbQuest>([climb](const auto& finish) { return climb->finish(finish.quest()); });
  player.on<games::ClaimClimbChest>([climb](const auto& claim) { return climb->open(claim.chest()); });
}};

}  // namespace
