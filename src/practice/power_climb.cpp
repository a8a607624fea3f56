// The power climb of the practice world. For a veteran each of its days begins half done.
#include "state/power_climb.h"

#include <numeric>

#include "practice/belongings.h"
#include "practice/bosses.h"
#include "practice/changes.h"
#include "practice/editions.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/reward_lists.h"
#include "practice/today.h"
#include "proto/games.pb.h"
#include "state/amounts.h"
#include "state/daily_dungeons.h"

namespace {

const Table quests{"panshengquest"}, chests{"panshengreward"};

// Only the states finished and claimed are saved, by quest id. A running quest has no saved state:
// its count is worked out anew from the day's deeds whenever it is asked for.
class Climb {
 public:
  explicit Climb(Player& player) : player(player) {
    eachDay(player, [this] { beginDay(); });
  }
  void beginDay() {
    const Edition now = edition();
    // A new veteran has already played the days before.
    const bool veteran = player.character.veteran, isNew = veteran && player.character.grown["power climb"].empty();
    // Bit 0 belongs to chest 1, so a new veteran has already opened that one.
    if (isNew) opened() = 1;
    if (isFirstCallToday(player.character, "power climb")) {
      // Keeps the sum of all refining at the start of the day, from which doneFor() takes the
      // difference: 40 now and 43 later make 3.
      deeds()[refinedBefore] = refined();
      for (const TableRow quest : quests) {
        // The remainder picks the quests. For a new veteran those of earlier days are claimed
        // unless it is 3: id 6 is (6 % 4 = 2), id 7 isn't. For every veteran today's quests with
        // remainder 1, such as id 5, are finished, with the reward still to be claimed.
        const int id = quest.key(), day = quest["活动日"], kind = id % 4;
        if (isNew && day < now.present() && kind != 3) states()[id] = PowerClimb::claimed;
        if (veteran && day == now.present() && kind == 1) states()[id] = PowerClimb::finished;
      }
    }
    tell();
  }

  void countKill(int monster) {
    // A boss counts twice, as a monster and as a boss.
    ++deeds()[monsters];
    if (isBoss(monster)) ++deeds()[bosses];
  }

  Refusal claim(int id) {
    if (const int state = stateOf(quests[id]); state != PowerClimb::finished)
      return state == PowerClimb::claimed ? Refusal::alreadyHad : Refusal::notPossible;
    // This also adds the quest's points, since points() sums up the claimed quests.
    states()[id] = PowerClimb::claimed;
    give(quests[id]["任务奖励"]);
    tell();
    return Refusal::none;
  }
  Refusal finish(int id) {
    const TableRow quest = quests[id];
    const int price = quest["快速完成消耗元宝"];
    // A price of 0 marks a quest that can't be bought. These checks come before charge(), so that
    // a refusal here costs no ingots.
    if (!quest || quest["活动日"] != edition().present() || stateOf(quest) != PowerClimb::running || price == 0)
      return Refusal::notPossible;
    if (const Refusal refusal = charge(player, {{ingots, price}}); refusal != Refusal::none) return refusal;
    // The reward isn't given yet: the player still has to claim it.
    states()[id] = PowerClimb::finished;
    tell();
    return Refusal::none;
  }
  Refusal open(int chest) {
    if (chest < 1 || chest > 5 || points() < chests[chest]["点数"]) return Refusal::notPossible;
    // Chest n has bit n - 1: chest 3 tests 1 << 2 = 4, and a value of 5 means that chests 1 and 3
    // are open.
    if (opened() & 1 << (chest - 1)) return Refusal::alreadyHad;
    opened() |= 1 << (chest - 1);
    give(chests[chest]["奖励"]);
    tell();
    return Refusal::none;
  }

  void tell() {
    const games::PowerClimb now = known();
    // Kept so that tellNews() can stay silent while the message would be the same.
    lastTold = now.SerializeAsString();
    player.reply(now);
  }
  void tellNews() {
    if (known().SerializeAsString() != lastTold) tell();
  }

 private:
  enum Deed { monsters = 1, bosses, refinedBefore };

  int refined() const {
    const auto& levels = player.character.refined;
    return std::accumulate(levels.begin(), levels.end(), 0, [](int sum, const auto& one) { return sum + one.second; });
  }
  // How often the hero has done today what the quest asks for.
  int doneFor(const TableRow& quest) const {
    // What a quest asks for is known only by how its description begins, so a new wording in the
    // table needs a new line here. A quest that matches none counts 0.
    const std::string_view about = quest["任务描述"].text();
    if (about.starts_with("击败怪物")) return deeds()[monsters];
    if (about.starts_with("击败BOSS")) return deeds()[bosses];
    if (about.starts_with("通关经验副本")) return doneToday(player.character, "dungeons")[DTT_EXP];
    if (about.starts_with("精炼装备")) return refined() - deeds()[refinedBefore];
    if (about.starts_with("累计充值")) return rechargedToday(player.character);
    return 0;
  }
  int countOf(const TableRow& quest) const {
    const int wanted = quest["所需任务数量"];
    // A saved state counts as all done, also where the player has paid. Otherwise only today's
    // quests count: if 5 are wanted, a veteran's half is 5 / 2 = 2, and 3 more fill it.
    if (const auto state = states().find(quest.key()); state != states().end() && state->second) return wanted;
    return quest["活动日"] == edition().present() ? std::min(fromBefore(player.character, wanted / 2) + doneFor(quest), wanted)
                                                  : 0;
  }
  int stateOf(const TableRow& quest) const {
    // The saved state goes first, or a claimed quest with a full count would turn back to
    // finished.
    if (const auto state = states().find(quest.key()); state != states().end() && state->second) return state->second;
    return quest && countOf(quest) >= quest["所需任务数量"] ? PowerClimb::finished : PowerClimb::running;
  }

  void give(std::string_view list) const { reward(player, stacksOf(list, ":")); }
  int points() const {
    std::int64_t sum = 0;
    for (const auto& [id, state] : states())
      if (id > 0 && state == PowerClimb::claimed) sum += ::countOf(quests[id]["增加参与度"].integer());
    return ::countOf(sum);
  }
  // Saves newly finished quests on the way, so tell() and tellNews() change the character too.
  games::PowerClimb known() const {
    games::PowerClimb climb;
    climb.set_npoint(points());
    climb.set_nday(edition().present());
    climb.set_dwpointreward(static_cast<std::uint32_t>(opened()));
    for (const TableRow quest : quests) {
      auto& entry = *climb.add_quests();
      entry.set_nindex(quest.key());
      entry.set_nstat(stateOf(quest));
      // Saved, so that the reward can also be claimed tomorrow.
      if (entry.nstat() == PowerClimb::finished) states()[quest.key()] = PowerClimb::finished;
      entry.set_ncount(countOf(quest));
    }
    return climb;
  }

  Player& player;
  Edition edition() const { return editionOf(player.character); }
  std::map<int, int>& states() const {  // by quest
    // The states of before come in here. Claimed quests are passed over, since they have had their
    // reward.
    return doneIn(edition(), player.character.grown["power climb"], [this](const std::map<int, int>& before) {
      for (const auto& [id, state] : before)  // the player may have paid to finish a quest
        if (id > 0 && state == PowerClimb::finished) give(quests[id]["任务奖励"]);
    });
  }
  std::map<int, int>& deeds() const { return doneToday(player.character, "power climb deeds"); }
  int& opened() const { return doneIn(edition(), player.character.grown["power climb chests"])[0]; }  // a bit for each chest
  std::string lastTold;
};

const Feature powerClimbing{[](Player& player) {
  // The constructor gives `this` to eachDay(), so the object must stay in one place. The handlers
  // share it and keep it alive.
  const auto climb = std::make_shared<Climb>(player);
  player.listen(player.slays, [climb](int monster) { climb->countKill(monster); });
  watch(player, [climb] { climb->tellNews(); });
  player.on<games::ClaimClimbQuest>([climb](const auto& claim) { return climb->claim(claim.quest()); });
  player.on<games::FinishClimbQuest>([climb](const auto& finish) { return climb->finish(finish.quest()); });
  player.on<games::ClaimClimbChest>([climb](const auto& claim) { return climb->open(claim.chest()); });
}};

}  // namespace
