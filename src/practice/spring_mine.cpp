// The mine cave of the practice world: a few ores, a guard, and ten digs a day.
#include "state/spring_mine.h"

#include <algorithm>
#include <set>

#include "base/random.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "practice/today.h"
#include "proto/events.pb.h"
#include "proto/quests.pb.h"
#include "world/map.h"

namespace {

// Lets the hero dig ores in a cave, slay its guard, and appraise or exchange what he finds. A dig
// is only begun on request; goOn(), called twice a second, finishes it, pays the ore and removes
// its NPC until the next refresh. Walking, dying, changing maps or a refresh breaks it off. Ores
// taken and the guard's return are held in memory for this hero, while digs and exchanges are
// counted by day in his record.
constexpr int cave = 15004, guard = 805501, ore = 804501, rareOre = 804502, firstOre = 52621, oreCount = 6, firstRare = 52625,
              digsPerDay = 10, guardRests = 120;
constexpr float secondsToDig = 2.5f;

class Mine {
 public:
  explicit Mine(Player& player) : player(player) {}

  void enter() const { player.takenTo(cave, entranceOf(cave)); }
  void arrive() {
    digging = 0;
    if (!guardComesAt) player.bossesComeAt.erase(guard);  // the guard waits for everybody who has just logged in
    if (player.at.mapId != cave) return;
    // Ores that he dug earlier stay gone when he comes back, until refresh() empties the set.
    for (const int npc : taken) player.npcLeaves(npc);
    tell();
  }
  void tellHere() const {
    if (player.at.mapId == cave) tell();
  }

  Refusal dig(int npc) {
    // The ores are NPCs 52621 to 52626, of which the last two are rare.
    if (player.at.mapId != cave || npc < firstOre || npc >= firstOre + oreCount || taken.contains(npc)) return Refusal::notThere;
    if (digs() >= digsPerDay) return Refusal::doneToday;
    // Nothing is counted yet, so a dig that is broken off uses up none of the day's ten.
    digging = npc;
    doneAt = runTime() + secondsToDig;
    tellDigging(secondsToDig);
    return Refusal::none;
  }
  void goOn() {
    // A refresh comes first and resets `digging`, so a dig that would end in the same call brings
    // nothing.
    if (server.time() > oresComeAt) refresh();
    if (guardComesAt && server.time() >= guardComesAt) {
      // From here on, 0 means that the guard is there, and it keeps this message from being
      // repeated at each call.
      guardComesAt = 0;
      tellHere();
    }
    if (player.hero.nnowhp() == 0) digging = 0;
    if (!digging || runTime() < doneAt) return;
    reward(player, {{digging >= firstRare ? rareOre : ore}});
    player.npcLeaves(digging);
    // Clears `digging` while marking the ore as taken, so the next call can't pay for it again and
    // dig() refuses it.
    taken.insert(std::exchange(digging, 0));
    ++digs();
    tellDigging(0);
    tell();
  }
  void walks() {
    if (std::exchange(digging, 0)) tellDigging(0);
  }
  void slain(int monster) {
    if (monster != guard) return;
    // The return is kept on two clocks: server time for goOn() and the client, run time for
    // `bossesComeAt`. While this one is set, arrive() leaves the other in place, so changing maps
    // doesn't shorten the wait.
    guardComesAt = server.time() + guardRests;
    player.bossesComeAt[guard] = runTime() + guardRests;
    reward(player, {{rareOre, 2}});
    tell();
  }

  Refusal appraise(std::int64_t id) const {
    const auto item = player.character.items.find(id);
    if (item == player.character.items.end()) return Refusal::notThere;
    // One draw is compared with all results in turn, so their bounds must rise. With bounds of
    // 6000, 9000 and 10000, a draw of 7500 passes the first and takes the second. If no bound
    // reaches the draw, the ore is kept.
    const int base = item->second.dwBaseID, luck = randomNumber(1, 10'000);
    for (const Cell result : Split(mydb_item_base_tbl[base]["矿石鉴定"], "|"))
      if (const Pieces parts = Split(result, "-"); parts.size() == 2 && luck <= parts[1]) {
        const Refusal refusal = charge(player, {{base}});
        if (refusal == Refusal::none) reward(player, {{parts[0]}});
        return refusal;
      }
    return Refusal::notPossible;
  }
  Refusal exchange(int id) {
    const TableRow row = mydb_duihuan_tbl[id];
    if (!row || exchanged()[id] >= row["兑换次数"]) return Refusal::soldOut;
    const std::vector<Stack> things = stacksOf(row["获得物品"]);
    if (const Refusal refusal = charge(player, stacksOf(row["消耗物品"]), 0, things); refusal != Refusal::none) return refusal;
    ++exchanged()[id];
    reward(player, things);
    tellOffice();
    return Refusal::none;
  }
  void tellOffice() const {
    events::MineOffice office;
    office.set_highestlevel(std::max(player.character.level, everybody().front()->level));
    for (const TableRow row : mydb_duihuan_tbl) (*office.mutable_exchanged())[row.key()] = exchanged()[row.key()];
    player.reply(office);
  }

 private:
  void refresh() {
    // The set is emptied even if the hero is elsewhere, so arrive() then finds no ores to hide.
    // NPCs are shown again only to a hero in the cave.
    const std::set<int> back = std::exchange(taken, {});
    digging = 0;
    oresComeAt = server.time() + secondsUntilOres();
    if (player.at.mapId != cave) return;
    for (const int npc : back) player.npcAppears(npc);
    tell(true);
  }
  std::map<int, int>& exchanged() const { return doneToday(player.character, "ore exchanges"); }
  int& digs() const { return doneToday(player.character, "mine")[0]; }
  void tell(bool refreshed = false) const {
    const int rareTaken = static_cast<int>(std::ranges::count_if(taken, [](int npc) { return npc >= firstRare; }));
    events::Mine mine;
    // Of the 4 common and 2 rare ores, with three taken and one of these rare, 4 - 3 + 1 = 2
    // common ones and 2 - 1 = 1 rare one are left.
    mine.set_ores(firstRare - firstOre - static_cast<int>(taken.size()) + rareTaken);
    mine.set_rareores(firstOre + oreCount - firstRare - rareTaken);
    mine.set_digtimes(digsPerDay - digs());
    mine.set_bossalive(server.time() >= guardComesAt);
    mine.set_bossrefreshtime(guardComesAt);
    mine.set_refreshminetime(refreshed);
    player.reply(mine);
  }
  void tellDigging(float seconds) const {
    quest::Gathering gathering;
    gathering.set_seconds(seconds);
    player.reply(gathering);
  }

  Player& player;
  std::set<int> taken;
  int digging = 0;
  // Measured by runTime(), unlike the two times below, which are compared with server.time().
  double doneAt = 0;
  std::int64_t guardComesAt = 0, oresComeAt = server.time() + secondsUntilOres();
};

const Feature feature{[](Player& player) {
  const auto mine = std::make_shared<Mine>(player);
  player.listen(player.entersMap, [mine] { mine->arrive(); });
  player.listen(player.walks, [mine] { mine->walks(); });
  player.listen(player.slays, [mine](int monster) { mine->slain(monster); });
  player.every(0.5, [mine] { mine->goOn(); });
  eachDay(player, [mine] {
    mine->tellOffice();
    mine->tellHere();
  });
  player.on<events::QueryMineOffice>([mine](const auto&) { mine->tellOffice(); });
  player.on<events::stQuerySpringMineEnter>([mine](const auto&) { mine->enter(); });
  player.on<events::DigOre>([mine](const events::DigOre& dig) { return mine->dig(dig.npcid()); });
  player.on<events::stSpringMineIdentify>([mine](const auto& ore) { return mine->appraise(ore.i64itemid()); });
  player.on<events::stCommonItemExchange>([mine](const auto& exchange) { return mine->exchange(exchange.id()); });
}};

}  // namespace
