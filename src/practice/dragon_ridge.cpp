// The dragon ridge of the practice world. Fights there fill the energy that opens the altars, and count for the missions
// ("rings") of the camp's commander.
#include "state/dragon_ridge.h"

#include <algorithm>

#include "base/globals.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/bosses.h"
#include "practice/dragon_ridge.h"
#include "practice/kept.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/today.h"
#include "proto/dragon_ridge.pb.h"
#include "proto/quests.pb.h"
#include "state/known_items.h"
#include "state/known_maps.h"
#include "state/timed_events.h"
#include "world/map.h"

namespace {

// Keeps two linked states for the ridge: the energy of the altars and the commander's missions.
// Kills, handed-in missions and the event addsRidgeEnergy all add energy through fill(), while
// pass(), run by a timer, opens the altars at full energy and closes them again. A mission goes
// from offered to taken to reached, then back to offered, or to over after the fifth. tell() and
// tellRing() save their state as well as send it, so a change that isn't followed by one of them
// can be lost. beginDay() restores both states or starts them afresh.
constexpr int camp = 1401, ridgeMap = 1402, road = 1403, fourthFloor = 1414, fifthFloor = 1415;

int markOf(int map) { return mydb_mapinfo_tbl[map]["特殊地图标示|nSpecialMark"]; }

class Ridge {
 public:
  explicit Ridge(Player& player) : player(player) {}
  void beginDay() {
    energy.Clear();
    // The count carried over is set first, so that energy already kept today replaces it in
    // recall().
    energy.set_ncount(nextCount);
    recall(doneToday(player.character, "ridge"), energy);
    // Has to follow recall(), because leavesAltar() works out the absence from the end time kept
    // in `energy`.
    for (const auto& [beast, count] : slainBeasts())
      if (isBoss(beast)) leavesAltar(beast);
    tell();
    beginRings();
  }
  // Yesterday's rings are over, but one that has been finished waits until the hero hands it in: he can't be here at midnight.
  void beginRings() {
    recall(keptRing, ring);
    // An unfinished ring is first reset and then overlaid with what was kept today. So a ring
    // taken yesterday in loop 3 becomes loop 1 on offer, while one taken today stays as it was.
    if (ring.bstatus() != reached) {
      ring.Clear();
      ring.set_bstatus(offered);
      ring.set_dwcount(0);
      ring.set_dwloops(1);
      recall(ofToday(keptRing), ring);
    }
    tellRing();
  }

  void takeTo(int map) { player.takenTo(map, entranceOf(map)); }
  void leave() {
    if (isThere()) takeTo(maps::mainCity);
  }
  Refusal passGate(int to) {
    // Gate 0 leads back to the ridge and needs no open altar; other values lead to the road and
    // do.
    if (!isThere() || (to && !energy.bopennow())) return Refusal::notPossible;
    takeTo(to == 0 ? ridgeMap : road);
    return Refusal::none;
  }
  void enterRealm(int floor) {
    if (isThere()) takeTo(floor == 2 ? fourthFloor : fifthFloor);
  }

  // Takes the hero to a hall, for a ticket.
  void enterHall(int gate) {
    constexpr struct {
      int gate, map, ticket;
      bool hasLevel;  // the hall is for heroes of its map's level
    } gates[] = {{50104, 1223, items::thirdHallVoucher, false}, {50105, 1224, items::fourthHallVoucher, true}};
    for (const auto& known : gates) {
      if (known.gate != gate) continue;
      const bool isTooHard = known.hasLevel && player.character.level < mydb_mapinfo_tbl[known.map]["等级限制|nLevLimit"];
      // The level is tested before charge(), so a hero who is too weak for the hall keeps his
      // ticket.
      if (!isTooHard && charge(player, {{known.ticket}}) == Refusal::none) return takeTo(known.map);
      logic::FlyResult refused;
      refused.set_errorcode(isTooHard ? 13 : 12);
      player.reply(refused);
    }
  }

  Refusal goToAltar(int beast) {
    // Until the last `hoursForAll` hours the hero is bound to the beast he chose first; after that
    // he may go to the others too. An nmonster of 0 means that he hasn't chosen yet.
    const bool lastHour = energy.dwendtime() - server.time() <= hoursForAll * 60 * 60;
    if (!energy.bopennow() || (!lastHour && energy.nmonster() && energy.nmonster() != beast)) return Refusal::notPossible;
    if (!energy.nmonster()) energy.set_nmonster(beast);
    tell();
    takeTo(mydb_monster_tbl[beast]["MapID"]);
    return Refusal::none;
  }

  void countKill(int monster) {
    if (!isThere()) return;
    const bool boss = isBoss(monster);
    // A boss counts as slain only on an altar map; elsewhere it still brings its 50 energy below.
    if (markOf(player.at.mapId) == MapMark::ridgeAltar && boss) {
      ++slainBeasts()[monster];
      leavesAltar(monster);
    }
    fill(boss ? 50 : 2);
    // Bosses don't count for the mission, and neither do kills before it is taken. The sixth
    // ordinary kill makes it reached, as tellRing() sets the total to 6.
    if (ring.bstatus() != taken || boss) return;
    ring.set_dwcount(ring.dwcount() + 1);
    if (ring.dwcount() >= ring.dwtotalcount()) ring.set_bstatus(reached);
    tellRing();
  }

  void fill(int amount) {
    energy.set_ncount(std::min(energy.ncount() + amount, int(globalValue(Global::ridgeFullEnergy))));
    tell();
  }
  // Full energy opens the altars once a day, but not at night. Then it falls back to what a day usually begins with.
  void pass() {
    // A fallen hero isn't moved while his health is 0; a later call takes him out once he lives
    // again.
    if (!ridgeLetsIn() && player.hero.nnowhp() > 0) leave();  // it closes for the night
    // Only bopennow is cleared. bopen stays set until beginDay(), and that is what prevents a
    // second opening on the same day.
    if (energy.bopennow() && server.time() >= energy.dwendtime()) {
      energy.set_bopennow(false);
      return tell();
    }
    const int minute = static_cast<int>(server.ofDay() / 60);
    // Both limits belong to the opening hours: at exactly the first or the last minute the altars
    // can still open.
    if (energy.bopen() || energy.ncount() < globalValue(Global::ridgeFullEnergy) ||
        minute < globalValue(Global::ridgeFirstMinute) || minute > globalValue(Global::ridgeLastMinute))
      return;
    energy.set_bopen(true);
    energy.set_bopennow(true);
    energy.set_ncount(usualCount);
    energy.set_dwendtime(server.time() + altarHours * 60 * 60);
    tell();
  }

  void tellBosses() const {
    ridge::Bosses told;
    for (const auto& [boss, comesAt] : player.bossesComeAt) {
      // bossesComeAt is on the clock of runTime(), but the client needs server time. With
      // runTime() at 100 and a return at 160, it is told the server's present time plus 60; bosses
      // that are already back are left out.
      if (comesAt <= runTime()) continue;
      ridge::Bosses::Boss& next = *told.add_bosses();
      next.set_nid(boss);
      next.set_ntime(server.time() + static_cast<std::int64_t>(comesAt - runTime()));
    }
    player.reply(told);
  }

  Refusal operate(int times) {
    if (ring.bstatus() == over) return Refusal::doneToday;
    // 0 accepts the offered ring; 1, 2 or 3 hand in a reached one for that multiple of the reward.
    if (ring.bstatus() != (times == 0 ? offered : reached)) return Refusal::notPossible;
    if (times > 0) return payAndHandIn(times, priceOf(times));
    ring.set_bstatus(taken);
    ring.set_dwcount(0);
    tellRing();
    return Refusal::none;
  }
  Refusal finishAtOnce() {
    const Pieces cost = Split(row()["单次秒环花费"], "-");
    if (ring.bstatus() == over) return Refusal::doneToday;
    // Relies on the order of Status: a ring on offer or taken can be bought off, but a reached one
    // has to be handed in through operate().
    return ring.bstatus() < reached ? payAndHandIn(1, {cost[0], cost[1]}) : Refusal::notPossible;
  }

 private:
  // The numbers are stored with the ring and compared by size, so new states can't be put in
  // between without changing what saved rings mean.
  enum Status { offered, taken, reached, over };

  bool isThere() const {
    // The marks of the ridge's maps form one unbroken range, from dragonRidge to ridgeAltar.
    const int mark = markOf(player.at.mapId);
    return mark >= MapMark::dragonRidge && mark <= MapMark::ridgeAltar;
  }
  std::map<int, int>& slainBeasts() { return doneToday(player.character, "ridge beasts"); }
  // The beast stays away at least until the altars close. The hero may still be there then.
  void leavesAltar(int beast) {
    energy.add_killed(beast);
    double& comesAt = player.bossesComeAt[beast];
    // The end of the altars is converted from server time to runTime(). max() keeps a later return
    // that is already known, and also copes with altars that haven't opened today, whose end lies
    // far in the past.
    comesAt = std::max(comesAt, runTime() + static_cast<double>(energy.dwendtime() - server.time()));
  }
  void tell() {
    keep(doneToday(player.character, "ridge"), energy);
    // The latest count is also tomorrow's first one. If the altars open and leave 960, and a boss
    // then adds 50, the next day begins with 1010, unless the cap is lower.
    nextCount = energy.ncount();
    player.reply(energy);
  }

  TableRow row() const { return mydb_kuafu_huanshirenwu_tbl[ring.dwrecordedlevel()]; }
  // From level 70 on, there is a row for every ten levels. A ring that has been accepted keeps its row.
  void tellRing() {
    // Level 70 gives row 1 and level 95 gives row 3; lower levels use row 1, and levels beyond the
    // table use its last row.
    const int row = std::max(1, std::min(player.character.level / 10 - 6, static_cast<int>(mydb_kuafu_huanshirenwu_tbl.size())));
    if (ring.bstatus() == offered || !ring.dwrecordedlevel()) ring.set_dwrecordedlevel(row);
    ring.set_dwtotalcount(6);
    keep(keptRing, ring);
    player.reply(ring);
  }
  Stack priceOf(int times) const { return {ingots, times == 1 ? 0 : int(row()[times == 2 ? "双倍消耗元宝" : "三倍消耗元宝"])}; }
  Refusal payAndHandIn(int times, const Stack& price) {
    // The multiple is checked before charge(), so a number above 3 costs nothing, although
    // priceOf() has already found a price for it.
    const Refusal refusal = times <= 3 ? charge(player, {price}) : Refusal::notPossible;
    if (refusal == Refusal::none) handIn(times);
    return refusal;
  }
  void handIn(int times) {
    constexpr int rings = 5;
    std::vector<Stack> things{{experience, row()["经验奖励"].integer() * times}};
    const Pieces items = Split(row()["道具奖励"], "|");
    if (!items.empty()) {
      // Of the listed items, just the last is given, and its count is multiplied like the
      // experience.
      const Pieces last = Split(items.back(), "-");
      things.push_back({last[0], last[1].integer() * times});
    }
    reward(player, things);
    const int loop = ring.dwloops();
    ring.set_bstatus(loop < rings ? offered : over);
    if (loop < rings) ring.set_dwloops(loop + 1);
    // Has to be kept before beginRings(), which reads the ring back. Otherwise a reached ring
    // would be restored and could be handed in again.
    keep(keptRing, ring);
    beginRings();  // it may have been yesterday's
    fill(20);
  }

  Player& player;
  ridge::Energy energy;
  ridge::Mission ring;
  std::map<int, int>& keptRing = player.character.grown["ridge rings today"];
  static constexpr int usualCount = 960;
  int& nextCount = keptFrom(usualCount, player.character.grown["ridge energy"], 0);  // with which the next day begins
};

// The lambdas share one Ridge, and their copies of the pointer keep it alive for as long as the
// player holds them.
const Feature expedition{[](Player& player) {
  const auto ridge = std::make_shared<Ridge>(player);
  eachDay(player, [=] { ridge->beginDay(); });
  player.listen(player.joinsWar, [=](int war) {
    if (war == BS_AT_DRAGONRIDGE) ridge->takeTo(camp);
  });
  player.listen(player.leavesWar, [=](int war) {
    if (war == BS_AT_DRAGONRIDGE) ridge->leave();
  });
  player.listen(player.slays, [=](int monster) { ridge->countKill(monster); });
  player.listen(addsRidgeEnergy, [=](int energy) { ridge->fill(energy); });
  player.every(1, [=] { ridge->pass(); });
  player.on<ridge::PassGate>([=](const auto& gate) { return ridge->passGate(gate.to()); });
  player.on<ridge::EnterSecretRealm>([=](const auto& realm) { ridge->enterRealm(realm.floor()); });
  player.on<ridge::GoToAltar>([=](const auto& altar) { return ridge->goToAltar(altar.monster()); });
  player.on<ridge::QueryBosses>([=](const auto&) { ridge->tellBosses(); });
  player.on<logic::stQueryFlyMove>([=](const auto& gate) { ridge->enterHall(gate.parmvalue()); });
  player.on<quest::RidgeRingOperation>([=](const auto& operation) { return ridge->operate(operation.times()); });
  player.on<quest::FinishRidgeRing>([=](const auto&) { return ridge->finishAtOnce(); });
}};

}  // namespace
