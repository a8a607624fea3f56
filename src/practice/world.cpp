// The main city of the practice world: where the hero walks, and who else is about.
#include <random>

#include "base/map.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/player.h"

namespace {

constexpr int mainCity = 1006;
constexpr double secondsPerStep = 0.5;

struct Passer {
  const char *name, *guild;
  int job, sex, level;
};
constexpr Passer passers[] = {
    {"云中鹤影", "听雪楼", 0, 1, 86}, {"沐晚晴", "听雪楼", 1, 0, 92},   {"一剑霜寒", "", 0, 1, 74},
    {"青丘月", "九州盟", 2, 0, 88},   {"醉卧长安", "九州盟", 1, 1, 95}, {"小桥流水", "", 2, 0, 41},
    {"顾长风", "问剑山庄", 2, 1, 79}, {"红袖添香", "", 1, 0, 63},
};

logic::Cell told(MapCell cell) {
  logic::Cell told;
  told.set_x(cell.x);
  told.set_y(cell.y);
  return told;
}

class City {
 public:
  explicit City(Player& player) : player(player) {
    const MapFile map = readMap(mainCity);
    grid = WalkGrid(map.side, map.blocked);
    const TableRow row = mydb_mapinfo_tbl[mainCity];
    heroAt = {row["传送点坐标X|dwTransmitx"], row["传送点坐标Y|dwTransmity"]};
    welcomeHero();
    for (const TableRow npc : mydb_npcgen_tbl)
      if (npc["MapID"].number() == mainCity) addNpc(npc);
    for (const Passer& passer : passers) addPasser(passer);
  }

  // Step by step, as far as it can be walked. The client takes its hero back to where he stands here.
  void walkHero(const logic::Move& request) {
    for (const logic::Cell& cell : request.path()) {
      const MapCell next{cell.x(), cell.y()};
      if (next == heroAt) continue;
      if (grid.path(heroAt, next) != std::vector{next}) {
        walk(player.hero.id(), {heroAt});
        return;
      }
      heroAt = next;
    }
  }

  void stroll() {
    for (Walker& walker : walkers) {
      if (walker.busyUntil > runTime()) continue;
      const std::vector<MapCell> path = grid.path(walker.at, somewhereNear(walker.at));
      walker.busyUntil = runTime() + static_cast<double>(path.size()) * secondsPerStep + among(2, 12);
      if (path.empty()) continue;
      walker.at = path.back();
      walk(walker.id, path);
    }
  }

 private:
  struct Walker {
    int id;
    MapCell at;
    double busyUntil;
  };

  void welcomeHero() {
    logic::EnterMap map;
    map.set_mapid(mainCity);
    *map.mutable_logicpos() = told(heroAt);
    player.reply(map);

    const PracticeCharacter& character = player.character;
    logic::HeroRecord& hero = player.hero;
    hero.set_id(newId());
    hero.set_dwonlyid(character.id);
    hero.set_fullname(utf2asc(character.name));
    hero.set_strname(hero.fullname());
    hero.set_job(character.job);
    hero.set_sex(character.sex);
    hero.set_dwlevel(85);
    hero.set_peaklevel(0);
    hero.set_viplevel(6);
    hero.set_i64nowexp(3'421'000'000);
    hero.set_i64maxexp(8'600'000'000);
    hero.set_dwzhugold(88'888);
    hero.set_dwgold(12'650'000);
    hero.set_nfighting(1'386'520);
    hero.set_clanid(0);
    hero.set_dir(4);
    hero.set_nnowhp(96'400);
    hero.set_dwmaxhp(96'400);
    hero.set_nnowmp(31'200);
    hero.set_dwmaxmp(31'200);
    player.reply(hero);
  }

  void addNpc(const TableRow& row) {
    logic::RoleAppears npc;
    npc.set_id(newId());
    npc.set_ptype(2);
    npc.set_crettypeid(row.key());
    npc.set_fullname(utf2asc(Split(row["NpcName"], "_")[0]));
    *npc.mutable_logicpos() = told({row["PointX"], row["PointY"]});
    npc.set_dir(4);
    player.reply(npc);
  }

  void addPasser(const Passer& passer) {
    const std::vector<MapCell> path = grid.path(heroAt, somewhereNear(heroAt));
    const Walker walker{newId(), path.empty() ? heroAt : path.back(), runTime() + among(0, 10)};
    walkers.push_back(walker);
    logic::RoleAppears role;
    role.set_id(walker.id);
    role.set_ptype(1);
    role.set_fullname(utf2asc(passer.name));
    role.set_szclanname(utf2asc(passer.guild));
    role.set_job(passer.job);
    role.set_sex(passer.sex);
    role.set_dwlevel(passer.level);
    role.set_nnowhp(passer.level * 1000);
    role.set_dwmaxhp(passer.level * 1000);
    *role.mutable_logicpos() = told(walker.at);
    role.set_dir(among(0, 7));
    player.reply(role);
  }

  void walk(int id, const std::vector<MapCell>& path) {
    logic::RoleMoves moves;
    moves.set_id(id);
    for (const MapCell cell : path) *moves.add_path() = told(cell);
    player.reply(moves);
  }

  int among(int least, int most) { return std::uniform_int_distribution(least, most)(random); }
  MapCell somewhereNear(MapCell cell) { return {cell.x + among(-8, 8), cell.y + among(-6, 6)}; }
  static int newId() {
    static int last = 1000;
    return ++last;
  }

  Player& player;
  WalkGrid grid;
  MapCell heroAt;
  std::vector<Walker> walkers;
  std::minstd_rand random;
};

const Feature world{[](Player& player) {
  const auto city = std::make_shared<City>(player);
  player.on<logic::Move>([city](const logic::Move& request) { city->walkHero(request); });
  player.every(1, [city] { city->stroll(); });
}};

}  // namespace
