// Rings of the practice world: a chain of fourteen tasks a day. Every seventh asks for a boss, the others for a hunt.
#include <algorithm>

#include "base/globals.h"
#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/deeds.h"
#include "practice/kept.h"
#include "practice/levels.h"
#include "practice/money.h"
#include "practice/today.h"
#include "proto/logic.pb.h"
#include "proto/quests.pb.h"
#include "state/known_items.h"
#include "state/quests.h"

namespace {

constexpr int rings = 14;
constexpr int bossOfInstance = 31011;
// The order counts: finishAtOnce() takes everything from `reached` on as too late.
enum Status { offered, taken, reached, over };
enum Type { hunt = 1, againstBoss };

// A ring goes from offered to taken to reached, and handing it in offers the next one or ends the
// day. tell() both saves the ring and sends it, so a change of the ring has to be followed by
// tell(), or by keep() as in handIn().
class Rings {
 public:
  explicit Rings(Player& player) : player(player) {
    eachDay(player, [this] { beginDay(); });
  }
  // Yesterday's rings are over, but one that has been finished waits until the hero hands it in.
  void beginDay() {
    recall(kept, ring);
    if (ring.bstatus() != reached) {
      ring.Clear();
      ring.set_bstatus(offered);
      ring.set_dwloops(1);
      // The values set above are for a day without a record, which starts at the first ring. A
      // record of today replaces them.
      recall(ofToday(kept), ring);
    }
    if (ring.type() == againstBoss && ring.bstatus() == taken) ring.set_bstatus(offered);  // the hero has left the fight
    tell();
  }

  Refusal operate(const quest::RingOperation& operation) {
    if (ring.bstatus() == over) return Refusal::doneToday;
    // Kind 0 accepts an offered ring; any other kind hands in one that is reached.
    if (ring.bstatus() != (operation.kind() == 0 ? offered : reached)) return Refusal::notPossible;
    if (operation.kind() == 0) {
      take();
      return Refusal::none;
    }
    const Refusal refusal = pay(operation.times());
    if (refusal == Refusal::none) handIn(operation.times());
    return refusal;
  }

  // Works for a ring that is offered or taken, and pays the single reward. One that is already
  // reached can be handed in without this cost.
  Refusal finishAtOnce() {
    const Pieces cost = Split(row()["单次秒环花费"], "-");
    if (ring.bstatus() >= reached) return ring.bstatus() == over ? Refusal::doneToday : Refusal::notPossible;
    const Refusal refusal = charge(player, {{cost[0], cost[1]}});
    if (refusal == Refusal::none) handIn(1);
    return refusal;
  }

  void countKill(int monster) {
    // Kills inside an instance don't count here. The boss of a ring is reported by the arena's
    // `wins` instead.
    if (player.instance || ring.bstatus() != taken || monster != ring.dwmonsterid()) return;
    ring.set_dwcurcount(ring.dwcurcount() + 1);
    if (ring.dwcurcount() >= ring.dwtotalcount()) ring.set_bstatus(reached);
    tell();
  }

  // A ring that has been accepted keeps its row.
  void tell() {
    constexpr int levelsPerRow = 5;
    // One row for five levels: level 47 gives 47 / 5 + 1 = 10. Levels beyond the table use its
    // last row.
    const int row = std::min(player.character.level / levelsPerRow + 1, static_cast<int>(mydb_huanshirenwu_tbl.size()));
    if (ring.bstatus() == offered || !ring.nid()) ring.set_nid(row);
    keep(kept, ring);
    player.reply(ring);
  }

 private:
  TableRow row() const { return mydb_huanshirenwu_tbl[ring.nid()]; }

  int monsterOfHisLevel() const {
    constexpr int anyClass = 0;
    return Split(exp_table_index(player.character.level, anyClass)["推荐挂机点"], "|")[0];
  }
  void take() {
    // True for the rings 7 and 14.
    const bool boss = ring.dwloops() % 7 == 0;
    ring.set_bstatus(taken);
    ring.set_type(boss ? againstBoss : hunt);
    ring.set_dwmonsterid(boss ? bossOfInstance : monsterOfHisLevel());
    ring.set_dwcurcount(0);
    ring.set_dwtotalcount(boss ? 1 : 5);
    // The ring is saved as taken before the fight begins, because both ends of the fight look at
    // this status.
    tell();
    if (boss) fightBoss();
  }

  void fightBoss() {
    arenaOf(player).begin({.instance = globalValue(Global::ringBossInstance),
                           .waves = 1,
                           .pack = 1,
                           .withBoss = true,
                           .wins =
                               [this] {
                                 if (ring.bstatus() == taken) {  // not if a new day has begun during the fight
                                   ring.set_bstatus(reached);
                                   ring.set_dwcurcount(1);
                                   tell();
                                 }
                                 tellInstance(RingInstance::finished);
                               },
                           .left =
                               [this] {
                                 // Leaving without a win offers the same ring again. After a win
                                 // the status is `reached`, and it stays so.
                                 if (ring.bstatus() == taken) ring.set_bstatus(offered);
                                 tell();
                                 tellInstance(RingInstance::left);
                               }});
    tellInstance(RingInstance::inside);
  }

  // Single rewards are free, double ones cost gold. Triple ones take a card, or ingots if there is
  // no card and the VIP level is high enough; below that level, the player sees the refusal for
  // the card. Any other number is refused before something is charged.
  Refusal pay(int times) {
    if (times == 2) return charge(player, {}, row()["双倍消耗金币"]);
    if (times != 3) return times == 1 ? Refusal::none : Refusal::notPossible;
    const Refusal withCard = charge(player, {{items::tripleRewardCard, 1}});
    if (withCard == Refusal::none || player.character.vip < globalValue(Global::vipForTripleRingReward)) return withCard;
    return charge(player, {{ingots, tripleClaimPrice(ring.nid(), player.hero.monthcardleftdays() > 0)}});
  }

  // Only the experience is multiplied by `times`. Merit entries are "ring-count" and item entries
  // "ring-item-count", so an entry "7-300" gives 300 merit for the seventh ring and nothing for
  // the others.
  void handIn(int times) {
    const int loop = ring.dwloops();
    std::vector<Stack> things{{experience, row()["经验奖励"].integer() * times}};
    for (const Cell entry : Split(row()["功勋奖励"], "|"))
      if (const Pieces parts = Split(entry, "-"); parts[0] == loop) things.push_back({GRT_MERIT, parts[1]});
    for (const Cell entry : Split(row()["物品奖励"], "|"))
      if (const Pieces parts = Split(entry, "-"); parts[0] == loop) things.push_back({parts[1], parts[2]});
    reward(player, things);
    doesDeed(player.character, "环式任务");
    ring.set_bstatus(loop < rings ? offered : over);
    if (loop < rings) ring.set_dwloops(loop + 1);
    // This has to come before beginDay(), which reads the record again. Otherwise the ring would
    // come back as reached and could be handed in twice.
    keep(kept, ring);
    beginDay();  // it may have been yesterday's
  }

  void tellInstance(RingInstance state) {
    quest::RingInstance instance;
    instance.set_state(static_cast<int>(state));
    player.reply(instance);
  }

  Player& player;
  // Refers to the character's own records, and is initialized through `player`, which therefore
  // has to be declared before it.
  std::map<int, int>& kept = player.character.grown["rings today"];
  quest::LoopMission ring;
};

void keepSettings(Player& player) {
  std::map<int, int>& kept = player.character.grown["settings"];  // the flags in two halves, and the details
  logic::Settings told;
  // The casts to 32 unsigned bits matter: a lower half kept as -1 would otherwise be extended by
  // its sign and set all the upper flags too.
  told.set_dweffectconfig(std::uint64_t(std::uint32_t(kept[1])) << 32 | std::uint32_t(kept[0]));
  told.set_dwparam1(kept[2]);
  player.reply(told);
  player.on<logic::ChangeSettings>([&kept](const logic::ChangeSettings& change) {
    kept = {{0, int(change.dweffectconfig())}, {1, int(change.dweffectconfig() >> 32)}, {2, int(change.dwparam1())}};
  });
}

const Feature loopMissions{[](Player& player) {
  keepSettings(player);
  const auto rings = std::make_shared<Rings>(player);
  // At a new level, a ring that is still only offered moves to the row for this level.
  eachLevel(player, [rings] { rings->tell(); });
  player.listen(player.slays, [rings](int monster) { rings->countKill(monster); });
  player.on<quest::RingOperation>([rings](const auto& operation) { return rings->operate(operation); });
  player.on<quest::FinishRing>([rings](const auto&) { return rings->finishAtOnce(); });
}};

}  // namespace
