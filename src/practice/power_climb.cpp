// The power climb of the practice world: its third day.
#include "state/power_climb.h"

#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/games.pb.h"
#include "screens/kit/reward_row.h"

namespace {

const Table quests{"panshengquest"}, chests{"panshengreward"};
constexpr int today = 3, ingots = 701002;

class Climb {
 public:
  explicit Climb(Player& player) : player(player) {
    for (const TableRow quest : quests) {
      const int id = quest.key(), day = quest["活动日"], kind = id % 4;
      if (day > today) continue;
      if (day < today ? kind != 3 : kind == 1) states[id] = day < today ? PowerClimb::claimed : PowerClimb::finished;
    }
    tell();
  }

  void claim(int id) {
    if (states[id] != PowerClimb::finished) return;
    states[id] = PowerClimb::claimed;
    give(quests[id]["任务奖励"]);
    tell();
  }
  void finish(int id) {
    const TableRow quest = quests[id];
    if (!quest || quest["活动日"] != today || states[id] != PowerClimb::running) return;
    if (quest["快速完成消耗元宝"] > 0 && spend(player, {{ingots, quest["快速完成消耗元宝"]}})) states[id] = PowerClimb::finished;
    tell();
  }
  void open(int chest) {
    if (opened & 1u << (chest - 1) || points() < chests[chest]["点数"]) return;
    opened |= 1u << (chest - 1);
    give(chests[chest]["奖励"]);
    tell();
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
    for (const auto& [id, state] : states)
      if (state == PowerClimb::claimed) sum += static_cast<int>(quests[id]["增加参与度"]);
    return sum;
  }
  void tell() {
    games::PowerClimb climb;
    climb.set_npoint(points());
    climb.set_nday(today);
    climb.set_dwpointreward(opened);
    for (const TableRow quest : quests) {
      const auto state = states.find(quest.key());
      const int stat = state == states.end() ? PowerClimb::running : state->second;
      const int wanted = quest["所需任务数量"];
      auto& entry = *climb.add_quests();
      entry.set_nindex(quest.key());
      entry.set_nstat(stat);
      entry.set_ncount(stat != PowerClimb::running ? wanted : quest["活动日"] == today ? wanted / 2 : 0);
    }
    player.reply(climb);
  }

  Player& player;
  std::map<int, int> states;
  std::uint32_t opened = 1;
};

const Feature powerClimbing{[](Player& player) {
  const auto climb = std::make_shared<Climb>(player);
  player.on<games::ClaimClimbQuest>([climb](const auto& claim) { climb->claim(claim.quest()); });
  player.on<games::FinishClimbQuest>([climb](const auto& finish) { climb->finish(finish.quest()); });
  player.on<games::ClaimClimbChest>([climb](const auto& claim) {
    if (claim.chest() >= 1 && claim.chest() <= 5) climb->open(claim.chest());
  });
}};

}  // namespace
