// The hero's ways through the practice world: walking, gates, flights and revivals.
#include "base/globals.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/growing.h"
#include "practice/guild.h"
#include "practice/money.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/rights.h"
#include "practice/rounds.h"
#include "practice/strength.h"
#include "practice/today.h"
#include "proto/fight.pb.h"
#include "state/death.h"
#include "state/instance_maps.h"
#include "state/known_items.h"
#include "state/known_maps.h"
#include "state/peak.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

// Enough for an evening, in which automatic quests take one for most ways to another map.
int flightsPerDay(int vip) { return 60 + 20 * vip; }

// Holds the hero's place in the world and the roles of the NPCs around. Gates, flights, revivals
// and other parts of the program that take the hero elsewhere all change the map through enter().
class Surroundings {
 public:
  explicit Surroundings(Player& player) : player(player) {
    enter(maps::mainCity, entranceOf(maps::mainCity));
    introduceHero();
    eachDay(player, [this] { tellFlights(); });
    tellWhenever(player, [this] { return this->player.character.vip; }, [this] { tellFlights(); });
    player.listen(player.takenTo, [this](int mapId, MapCell cell) {
      // Must be found out before enter(), which overwrites the map the hero is on. Only a dead
      // hero taken to a different map comes back to life there.
      const bool revives = !isAlive() && mapId != this->player.at.mapId;
      enter(mapId, cell);
      if (revives) this->player.restore(this->player.hero.dwmaxhp(), this->player.hero.dwmaxmp());
    });
    player.listen(player.npcAppears, [this](int npc) { addNpc(mydb_npcgen_tbl[npc]); });
    player.listen(player.npcLeaves, [this](int npc) {
      logic::RoleLeaves leaves;
      // The client knows the NPC by the role id that addNpc stored under its row.
      leaves.set_id(npcs[npc]);
      this->player.reply(leaves);
    });
  }

  // Follows the hero's path step by step. If a step isn't possible, the client takes the hero back to the server's position.
  void walkHero(const logic::Move& request) {
    for (const logic::Cell& cell : request.path()) {
      const MapCell next{cell.x(), cell.y()};
      MapCell& here = player.at.cell;
      if (next == here) continue;
      // A step counts only if the way to the next cell is that very cell. Otherwise the client is
      // told the hero's position, and the rest of the path is dropped.
      if (!isAlive() || player.at.grid.path(here, next) != std::vector{next}) return player.moves(player.hero.id(), {here});
      // `here` refers to the player's own cell, so this moves the hero; the old cell is kept in
      // case a gate refuses.
      const MapCell before = std::exchange(here, next);
      player.walks();
      if (!gatesLeadAway(player.at.mapId)) continue;
      for (const Gate& gate : player.at.map.gates)
        if (next == gate.cell()) {
          // The walk ends here, because enter() replaces the map whose gates are being looped
          // over, and the remaining path belonged to that map.
          if (!refuse(player, keptOutOf(gate.DstMapID))) return enter(gate.DstMapID, gate.arrival);
          here = before;  // from there, the hero can try the gate again
          return player.moves(player.hero.id(), {here});
        }
    }
  }

  Refusal keptOutOf(int mapId) const {
    if (isTooHard(mapId)) return Refusal::mapTooHard;
    if (isClosed(mapId)) return Refusal::notOpen;
    // Equipment is checked only on the way in from outside: from one demon hall to another, the
    // hero passes without it.
    return isDemonHall(mapId) && !isDemonHall(player.at.mapId) && !isArmedForDemons(mapId) ? Refusal::notPossible : Refusal::none;
  }
  static bool isDemonHall(int mapId) {
    const int mark = mydb_mapinfo_tbl[mapId]["特殊地图标示|nSpecialMark"];
    return mark == MapMark::demonHall || mark == MapMark::bossRoom;
  }
  // The conditions on the hall's page: the hero wears king equipment and a mark of honour, and has enough fight power.
  bool isArmedForDemons(int mapId) const {
    const auto wears = [this](int kind) {
      return std::ranges::any_of(player.character.items, [kind](const auto& item) {
        return isWorn(item.second) && mydb_item_equip_tbl[item.second.dwBaseID]["万魔装备"] == kind;
      });
    };
    // Both kinds of equipment must be worn, not just carried, and one item can't stand for both,
    // as it has a single kind.
    return wears(1) && wears(2) && player.hero.nfighting() >= mydb_mapinfo_tbl[mapId]["进入战力"];
  }
  bool isTooHard(int mapId) const {
    const TableRow map = mydb_mapinfo_tbl[mapId];
    const int peak = map["巅峰等级限制"];
    // A peak limit replaces the ordinary one: if the map asks for peak level 3, the hero's normal
    // level isn't looked at.
    return peak ? levelsOf(player, peakLevel)[0] < peak : player.character.level < map["等级限制|nLevLimit"];
  }

  // Some maps only open for their event.
  static bool isClosed(int mapId) {
    return (mapId == maps::mistIsland && !letsIn(OA_KillingFields)) || (mapId == maps::oldTomb && !letsIn(OA_TombTreasure));
  }

  // Returns a cell that is near enough to talk to an NPC.
  static MapCell besideNpc(int mapId, MapCell npc) {
    const Map map = readMap(mapId);
    // Tries two cells to each side and takes the first that lies on the map and isn't blocked. The
    // map is stored row by row: on a side of 100, cell (3, 2) is number 203. If all four fail, it
    // is the NPC's own cell.
    for (const MapCell way : {MapCell{2, 0}, MapCell{-2, 0}, MapCell{0, 2}, MapCell{0, -2}}) {
      const MapCell cell{npc.x + way.x, npc.y + way.y};
      if (cell.x >= 0 && cell.y >= 0 && cell.x < map.side && cell.y < map.side && !map.blocked[cell.y * map.side + cell.x])
        return cell;
    }
    return npc;
  }
  // Returns the cell, or the one nearest to it to which the hero could walk from the entrance. He steps onto a gate only by
  // himself.
  static MapCell landingAt(int mapId, MapCell wanted) {
    const Map map = readMap(mapId);
    MapCell landing = entranceOf(mapId);
    // Walks the way from the entrance and remembers the last cell that isn't a gate. If there is
    // no way at all, the hero lands at the entrance.
    for (const MapCell next : WalkGrid(map.side, map.blocked).path(landing, wanted))
      if (!std::ranges::count(map.gates, next, &Gate::cell)) landing = next;
    return landing;
  }
  void flyHero(const logic::Fly& request) {
    logic::FlyResult result;
    const MapCell wanted{request.logicpos().x(), request.logicpos().y()};
    if (isTooHard(request.mapid()) || !mydb_mapinfo_tbl.has(request.mapid())) {
      result.set_errorcode(static_cast<int>(Refusal::mapTooHard) - 20000);
    } else if (isClosed(request.mapid())) {
      result.set_errorcode(static_cast<int>(Refusal::notOpen) - 20000);
    } else if (wanted == MapCell{0, 0} && !player.instance) {
      // A wish for cell (0, 0) means the entrance of the map. It goes through takenTo, and isn't
      // counted as a flight.
      player.takenTo(request.mapid(), entranceOf(request.mapid()));
    } else if (player.instance) {
      result.set_errorcode(14);  // no flights out of instances
    } else if (flights() >= flightsPerDay(player.character.vip)) {
      result.set_errorcode(11);
    } else {
      ++flights();
      // For an NPC, a cell beside it is looked for first; landingAt then makes sure that the hero
      // can get there on foot. Only this branch uses up a flight.
      enter(request.mapid(), landingAt(request.mapid(), request.npcid() ? besideNpc(request.mapid(), wanted) : wanted));
      tellFlights();
    }
    player.reply(result);
  }

  // Revives the hero. On the spot, that costs a rose, except for beginners; in the temple, ingots. In a siege and in the temple,
  // the hero goes on from the entrance.
  Refusal revive(int where) {
    if (isAlive()) {
      player.restore(0, 0);  // tells the client
      return Refusal::none;
    }
    const TableRow row = mydb_mapinfo_tbl[player.at.mapId];
    const bool isInTemple = row["特殊地图标示|nSpecialMark"] == MapMark::temple;
    if (where == static_cast<int>(ReviveAt::place)) {
      const bool free = player.character.level <= globalValue(Global::freeRevivalLevel);
      // In the temple, beginners pay as well. Elsewhere they are charged 0 roses, so the same
      // charge serves for both.
      const Stack price = isInTemple ? Stack{ingots, globalValue(Global::templeRevivalPrice)} : Stack{items::rose, free ? 0 : 1};
      // Any value but 0 forbids reviving on the spot, whatever the column's name suggests. It is
      // tested before the charge, so a refusal costs nothing.
      if (row["原地复活|btCanReliveNow"] != 0) return Refusal::notPossible;
      if (const Refusal refusal = charge(player, {price}); refusal != Refusal::none) return refusal;
    } else if (where == static_cast<int>(ReviveAt::revivePoint) || isInTemple) {
      player.at.cell = entranceOf(player.at.mapId);
      player.moves(player.hero.id(), {player.at.cell});
    } else {
      // Any other wish leads to the revival point that the map's row names, which may be on a
      // different map.
      enter(row["ResurPointMapID"], {row["ResurPointX"], row["ResurPointY"]});
    }
    player.restore(player.hero.dwmaxhp(), player.hero.dwmaxmp());
    return Refusal::none;
  }

 private:
  void enter(int mapId, MapCell cell) {
    arenaOf(player).goesTo(mapId);
    player.at = {mapId, readMap(mapId), {}, cell};
    // Made in a second step, from the map that now lies in `player.at` and not from a temporary
    // one.
    player.at.grid = WalkGrid(player.at.map.side, player.at.map.blocked);
    logic::EnterMap entered;
    entered.set_mapid(mapId);
    *entered.mutable_logicpos() = told(cell);
    player.reply(entered);
    // The NPCs are announced after the map, each with a new role id on every entry.
    for (const TableRow npc : mydb_npcgen_tbl)
      if (npc["MapID"] == mapId) addNpc(npc);
    player.entersMap();
  }

  void introduceHero() {
    const PracticeCharacter& character = player.character;
    logic::HeroRecord& hero = player.hero;
    hero.set_id(newRoleId());
    hero.set_dwonlyid(character.id);
    hero.set_platid(1);
    hero.set_fullname(utf2asc(character.name));
    hero.set_strname(hero.fullname());
    hero.set_job(character.job);
    hero.set_sex(character.sex);
    hero.set_dwlevel(character.level);
    hero.set_peaklevel(levelsOf(player, peakLevel)[0]);
    hero.set_viplevel(character.vip);
    hero.set_i64nowexp(character.experience);
    hero.set_i64maxexp(experienceWanted(character));
    hero.set_dwzhugold(character.ingots);
    hero.set_dwgold(character.gold);
    renewStrength(player, hero);
    hero.set_clanid(guildOf(player).id);
    hero.set_szclanname(utf2asc(guildOf(player).name));
    hero.set_dir(4);
    // Life and mana start full. The maxima must be in the record by now, so this has to stay below
    // renewStrength; isAlive() reads the life set here.
    hero.set_nnowhp(hero.dwmaxhp());
    hero.set_nnowmp(hero.dwmaxmp());
    hero.set_dragonprogress(character.dragonVeins);
    hero.set_anger(fromBefore(character, 40));
    hero.set_nbodynum(character.stamina);
    hero.set_pkvalue(character.pkValue);
    hero.set_pkmode(character.pkMode);
    hero.set_rideid(character.mount);
    hero.set_maxbadge(badgesEver(player.character));
    hero.set_nowbadge(character.badges);
    constexpr std::int64_t years = 1673000000;
    // For a hero who isn't a veteran, the id serves as a time in milliseconds: 1,700,000,000,123
    // becomes 1,700,000,000 seconds.
    hero.set_rolecreatetime(character.veteran ? years : character.id / 1000);
    hero.set_platid(1);
    tellFollower(character, hero);
    player.reply(hero);
  }

  // Sends the flights used and those allowed: with VIP level 3, 60 + 3 x 20 = 120.
  void tellFlights() { tellRight(player, VIP_RIGHT::VR_FLYING, flights(), flightsPerDay(player.character.vip)); }

  void addNpc(const TableRow& row) {
    logic::RoleAppears npc;
    // Remembered by row, so that the NPC can be taken away again under the same role.
    npc.set_id(npcs[row.key()] = newRoleId());
    npc.set_ptype(2);
    npc.set_crettypeid(row.key());
    npc.set_fullname(utf2asc(shownName(row["NpcName"])));
    if (const Person* honoured = honouredBy(row.key())) {
      // The NPC's usual name moves to the place of the guild's, and the honoured person's name
      // takes its own. The copy must come first, or the usual name would be lost.
      npc.set_szclanname(npc.fullname());
      npc.set_fullname(utf2asc(honoured->name));
    }
    *npc.mutable_logicpos() = told({row["PointX"], row["PointY"]});
    npc.set_dir(4);
    player.reply(npc);
  }

  bool isAlive() const { return player.hero.nnowhp() > 0; }

  Player& player;
  std::map<int, int> npcs;  // their roles, by row
  int& flights() { return doneToday(player.character, "flights")[0]; }
};

}  // namespace

void bringIntoWorld(Player& player) {
  // The handlers below share this object and so keep it alive. It is made first, so the client
  // hears of the city and the hero before the first battle begins.
  const auto around = std::make_shared<Surroundings>(player);
  player.on<logic::Move>([around](const logic::Move& request) { around->walkHero(request); });
  player.every(1, [&player] { ++secondsThere(player.character); });
  player.on<logic::Fly>([around](const logic::Fly& request) { around->flyHero(request); });
  player.on<fight::Revive>([around](const fight::Revive& wish) { return around->revive(wish.kind()); });
  player.listen(player.buysToUse, [around](int item) {
    // A rose bought for use at once is taken as a wish to revive on the spot, where revive() then
    // charges it.
    if (item == items::rose) around->revive(static_cast<int>(ReviveAt::place));
  });
  // New heroes fight this battle before they see the city. A player who leaves the game during the battle begins it anew.
  if (player.character.newcomer) beginFirstBattle(player);
}

int newRoleId() {
  // One count for heroes and NPCs of all players, so that no two roles share an id; the first is
  // 1001.
  static int last = 1000;
  return ++last;
}

logic::Cell told(MapCell cell) {
  logic::Cell told;
  told.set_x(cell.x);
  told.set_y(cell.y);
  return told;
}

// Also used with a single cell, to set a role back to where the server has it.
void Player::moves(int role, const std::vector<MapCell>& path) {
  logic::RoleMoves moves;
  moves.set_id(role);
  for (const MapCell cell : path) *moves.add_path() = told(cell);
  reply(moves);
}
