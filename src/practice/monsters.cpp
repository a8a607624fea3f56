// The monsters of the practice world. They keep to their grounds, fight back when they are struck, leave loot
// and experience, and come again after a while.
#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

#include "base/random.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/bosses.h"
#include "practice/fellows.h"
#include "practice/finds.h"
#include "practice/income.h"
#include "practice/kept.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "practice/spoils.h"
#include "practice/strikes.h"
#include "practice/wars.h"
#include "state/bosses.h"
#include "state/fighting.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

constexpr double turn = 0.5;  // seconds between two actions of a monster
constexpr int cellsPerTurn = 2;
constexpr int timid = 3, packSize = 4;
constexpr double comesAgainAfter = 4;  // seconds; a strong hero slays a whole pack in about this time
constexpr double never = std::numeric_limits<double>::infinity();

struct Monster {
  TableRow row;
  MapCell home;
  int id = 0;  // as a role on the map; 0 while it isn't there
  MapCell at;
  int life = 0;
  bool angry = false;
  double strikesAt = 0, comesAt = 0;
  double strength = 1;
  bool once = false;            // it doesn't come again
  int levelHere = 0;            // 0: the level of its row
  const Person* who = nullptr;  // set for another player, who fights as a monster does, with the strength of the hero's level

  std::string_view name() const { return who ? who->name : shownName(row["MonsterName"]); }
  bool isBoss() const { return ::isBoss(row.key()); }
  int level() const { return levelHere ? levelHere : int(row["Level"]); }
  // Enough for some blows by a hero of the monster's level; a boss lasts about half a minute. The table of bosses tells players how
  // much life each has (BOSS生命值).
  int mostLife() const { return static_cast<int>(usualAttack(level()) * (isBoss() ? 25 : 1.5) * strength); }
  Fighter fighter() const {
    Fighter usual = usualFighter(id, level(), row.key() % 3);  // each strikes as one of the classes does
    usual.isMonster = !who;
    usual.isBoss = isBoss();
    return usual;
  }
};

class Monsters {
 public:
  explicit Monsters(Player& player) : player(player) {
    player.listen(player.entersMap, [this] { populate(); });
    player.listen(player.walks, [this] { pickUp(); });
    player.listen(player.casts, [this](int skill, int target, MapCell cell) { suffer({skill, target, cell}); });
    player.listen(player.burns, [this](int skill, MapCell cell) { suffer({skill, 0, cell}); });
    player.listen(strikes, [this](const Fighter& by, int target, double percent) {
      const auto struck = std::ranges::find(monsters, target, &Monster::id);
      if (target && struck != monsters.end()) hurt(*struck, strike(by, struck->fighter(), percent));
    });
    player.listen(player.monsterAppears, [this](int row, MapCell cell, double strength) {
      const TableRow kind = mydb_monster_tbl[row];
      const int level = this->player.character.level;  // monsters that come for the hero have at most the hero's level
      comes(kind, cell, strength, this->player.instance ? arenaOf(this->player).level() : std::min<int>(kind["Level"], level));
    });
    player.listen(player.rivalAppears, [this](const Person& rival, MapCell cell, double strength) {
      constexpr int firstRival = 803601;  // rows of the monster table, one for each class
      comes(mydb_monster_tbl[firstRival + rival.job], cell, strength, this->player.character.level, &rival);
    });
    player.listen(player.monstersLeave, [this](int row) {
      const auto goes = [row](const Monster& monster) { return !row || monster.row.key() == row; };
      for (Monster& monster : monsters)
        if (monster.id && goes(monster)) leave(monster);
      std::erase_if(monsters, goes);
    });
    player.listen(heroDrops, [this](const ItemRecord& piece) {
      drop({.at = freeCellNear(this->player.at.cell, 2), .stack = {piece.dwBaseID}, .piece = piece});
    });
    if (player.at.mapId) populate();
  }

  void act() {
    for (Monster& monster : monsters) {
      if (!monster.id && comesAt(monster) <= runTime()) appear(monster);
      if (monster.id) act(monster);
    }
    std::vector<Fellows::Foe> foes;
    for (const Monster& monster : monsters)
      if (monster.id && monster.angry) foes.push_back({monster.id, monster.at});
    fellows.fight(foes);
    pickUp();
  }

 private:
  struct Loot {
    int id = 0;
    MapCell at;
    Stack stack;
    std::optional<ItemRecord> piece = {};  // a piece that has been worn, with its upgrades
  };

  void populate() {
    monsters.clear();
    for (auto& [map, things] : loot) std::erase_if(things, [](const Loot& thing) { return !thing.piece; });
    for (const Loot& thing : loot[player.at.mapId]) show(thing);
    if (player.instance) return;
    for (const TableRow row : mydb_monster_tbl) {
      if (row["MapID"] != player.at.mapId || isGathered(row)) continue;
      // Heroes arrive at the point in the boss's row, so the boss waits a few steps away.
      const MapCell ground{row["PointX"], row["PointY"]};
      if (isBoss(row.key())) monsters.push_back({.row = row, .home = {ground.x, ground.y - 4}});
      else
        for (int i = 0; i < packSize; ++i) appear(monsters.emplace_back(Monster{row, roomNear(ground, 3)}));
    }
  }

  // Adds a foe that attacks only the hero, and doesn't come again.
  void comes(const TableRow& row, MapCell cell, double strength, int level, const Person* who = nullptr) {
    Monster monster{row, roomNear(cell, 3)};
    monster.strength = strength;
    monster.once = monster.angry = true;
    monster.levelHere = level;
    monster.who = who;
    appear(monsters.emplace_back(monster));
  }

  // Returns when a monster appears. Some bosses appear only for heroes of one class, or when they are called.
  double comesAt(const Monster& monster) const {
    if (!monster.isBoss() || monster.once) return monster.comesAt;
    const int boss = monster.row.key(), kind = bossKind(boss);
    if (kind == personalBoss && mydb_boss_tbl[boss]["职业区分"] != player.character.job) return never;
    const auto known = player.bossesComeAt.find(boss);
    if (known != player.bossesComeAt.end()) return known->second;
    return kind == ancientBoss || kind == guildBoss ? never : 0;
  }

  void appear(Monster& monster) {
    // The hero has no guildmates here to help against a guild boss, so it has at most the hero's level.
    if (bossKind(monster.row.key()) == guildBoss) monster.levelHere = std::min<int>(monster.row["Level"], player.character.level);
    monster.id = newRoleId();
    monster.at = monster.home;
    monster.life = monster.mostLife();
    monster.angry = monster.once;
    logic::RoleAppears role;
    role.set_id(monster.id);
    role.set_ptype(Role::monster);
    role.set_crettypeid(monster.row.key());
    role.set_fullname(utf2asc(monster.name()));
    role.set_dwlevel(monster.who ? monster.who->level : monster.level());
    role.set_dwmaxhp(monster.mostLife());
    role.set_nnowhp(monster.life);
    role.set_dir(randomNumber(0, 7));
    *role.mutable_logicpos() = told(monster.at);
    player.reply(role);
  }

  void act(Monster& monster) {
    constexpr int leash = 14, sight = 4;
    if (monster.row["Type"] == timid) {
      if (randomNumber(1, 4) == 1) walk(monster, roomNear(monster.at, 3));
      return;
    }
    Fellow* const fellow = monster.angry ? fellows.facing(monster.id) : nullptr;
    const MapCell foe = fellow ? fellow->at : player.at.cell;
    const int distance = steps(monster.at, foe);
    const bool heroLives = player.hero.nnowhp() > 0;
    if (monster.once || (monster.isBoss() && distance <= sight)) monster.angry = true;  // also after the hero has revived
    if (!heroLives || (!monster.once && steps(monster.home, player.at.cell) > leash)) monster.angry = false;
    if (!monster.angry) {
      if (monster.at != monster.home) walk(monster, monster.home);
      else if (randomNumber(1, 30) == 1) walk(monster, roomNear(monster.home, 2));
    } else if (distance == 0) {
      walk(monster, roomNear(monster.at, 1));
    } else if (const MapCell place = beside(foe, monster); distance > 1 || (place != monster.at && place != foe)) {
      walk(monster, place);
    } else if (monster.strikesAt <= runTime()) {
      monster.strikesAt = runTime() + 1.5;
      if (fellow) fellows.hurt(*fellow, strike(monster.fighter(), fellow->fighter(), vigourOf(monster)));
      else strikeHero(player, {monster.fighter(), monster.name()}, vigourOf(monster));
    }
  }

  // The strength of a monster's blows, in percent. Monsters that come for the hero attack together, so each strikes more softly.
  static double vigourOf(const Monster& monster) {
    return (monster.isBoss() ? 160 : 100) * (monster.once ? 0.6 * std::sqrt(monster.strength) : 1);
  }

  // Returns the free cell from which a monster strikes a foe, or the foe's own cell if there is none. A boss stands beside the
  // foe if possible, and never in front, where it would hide the foe.
  MapCell beside(MapCell foe, const Monster& monster) const {
    constexpr MapCell around[] = {{1, 0}, {-1, 0}, {1, -1}, {-1, -1}, {0, -1}, {1, 1}, {-1, 1}, {0, 1}};
    MapCell best = foe;
    int shortest = std::numeric_limits<int>::max();
    for (int i = 0; i < std::ssize(around); ++i) {
      const MapCell cell{foe.x + around[i].x, foe.y + around[i].y};
      const bool hidesHim = monster.isBoss() && around[i] == MapCell{0, 1};
      if (hidesHim || !player.at.grid.free(cell) || cell == player.at.cell || isTaken(cell, &monster)) continue;
      const int way = cell == monster.at ? -1 : monster.isBoss() ? i : steps(monster.at, cell);
      if (way < shortest) {
        shortest = way;
        best = cell;
      }
    }
    return best;
  }

  void walk(Monster& monster, MapCell to) { ::walk(player, monster.id, monster.at, to, cellsPerTurn); }

  void suffer(const Cast& cast) {
    for (Monster& monster : monsters)
      if (const auto blow = monster.id ? blowOf(player, cast, monster.fighter(), monster.at) : std::nullopt) {
        player.hits(cast.skill, monster.id);
        hurt(monster, *blow);
      }
  }

  void hurt(Monster& monster, const Blow& blow) {
    monster.life = std::max(monster.life - blow.damage, 0);
    monster.angry = true;
    tellBlow(player, blow, monster.life);
    player.wounds(monster.row.key(), blow);
    if (monster.life == 0) die(monster, blow);
  }

  void leave(Monster& monster) {
    logic::RoleLeaves leaves;
    leaves.set_id(std::exchange(monster.id, 0));
    player.reply(leaves);
  }

  void die(Monster& monster, const Blow& last) {
    leave(monster);
    if (monster.once) {
      monster.comesAt = never;
      if (player.instance) return player.slays(monster.row.key());  // the feature that runs the instance gives the reward
      if (monster.who) {
        if (!fellows.find(last.attacker)) player.defeats(guildIdOf(player, *monster.who));
        return rivalFalls();
      }
    } else if (monster.isBoss()) {
      player.bossesComeAt[monster.row.key()] = runTime() + restOf(monster.row.key());
    } else {
      monster.comesAt = runTime() + comesAgainAfter;
    }
    reward(player, {{experience, experienceOf(player, monster.row.key(), monster.level())}});
    std::vector<Stack> left;
    if (monster.isBoss()) left = leavingsOf(player, monster.row.key(), monster.level());
    else {
      left = findsOf(Way::hunting, player.character, thingsOf(player, 0.4));
      left.push_back({gold, goldOf(player, levelOfIncome(monster.level()) * randomNumber(20, 60))});
    }
    if (player.isInShamRoom) giveAtOnce(left);
    else
      for (const Stack& stack : left) drop({.at = freeCellNear(monster.at, monster.isBoss() ? 3 : 1), .stack = stack});
    player.slays(monster.row.key());
  }

  void giveAtOnce(const std::vector<Stack>& things) {
    logic::BossDrops his;
    for (const Stack& stack : things) his.add_itemid(stack.item);
    player.reply(his);
    reward(player, things);
  }

  void drop(Loot left) {
    left.id = newRoleId();
    show(left);
    loot[player.at.mapId].push_back(std::move(left));
    pickUp();
  }

  void show(const Loot& left) {
    const Stack stack = left.stack;
    logic::RoleAppears thing;
    thing.set_id(left.id);
    thing.set_ptype(Role::loot);
    thing.set_crettypeid(stack.item);
    thing.set_fullname(utf2asc((left.piece ? itemName(*left.piece) : itemName(stack.item)) +
                               (stack.count > 1 ? "×" + std::to_string(stack.count) : "")));
    *thing.mutable_logicpos() = told(left.at);
    player.reply(thing);
  }

  void pickUp() {
    if (player.hero.nnowhp() == 0) return;
    std::vector<Stack> found;
    std::vector<ItemRecord> pieces;
    std::erase_if(loot[player.at.mapId], [&](const Loot& thing) {
      if (thing.at != player.at.cell) return false;
      logic::RoleLeaves leaves;
      leaves.set_id(thing.id);
      player.reply(leaves);
      if (thing.piece) pieces.push_back(*thing.piece);
      else found.push_back(thing.stack);
      return true;
    });
    if (!found.empty()) reward(player, found);
    for (const ItemRecord& piece : pieces) alter(player, [&piece](PracticeCharacter& character) { givePiece(character, piece); });
  }

  bool isTaken(MapCell cell, const Monster* by = nullptr) const {
    return std::ranges::any_of(monsters, [=](const Monster& other) { return other.id && &other != by && other.at == cell; });
  }
  // Returns a cell for one more monster.
  MapCell roomNear(MapCell cell, int distance) {
    MapCell found = freeCellNear(cell, distance);
    for (int tries = 0; tries < 8 && isTaken(found); ++tries) found = freeCellNear(cell, distance);
    return found;
  }
  MapCell freeCellNear(MapCell cell, int distance) {
    const MapCell wanted{cell.x + randomNumber(-distance, distance), cell.y + randomNumber(-distance, distance)};
    const std::vector<MapCell> path = player.at.grid.path(cell, wanted);  // not behind a wall
    const MapCell found = path.empty() ? cell : path[std::min<std::size_t>(path.size(), distance) - 1];
    return std::ranges::count(player.at.map.gates, found, &Gate::cell) ? cell : found;
  }

  Player& player;
  Fellows& fellows = fellowsOf(player);
  std::vector<Monster> monsters;
  // By map. When the hero leaves a map, only the pieces that he himself has dropped stay there.
  std::map<int, std::vector<Loot>>& loot = remembered<std::map<int, std::vector<Loot>>>(player.character.id);
};

const Feature monsters{[](Player& player) {
  const auto all = std::make_shared<Monsters>(player);
  player.every(turn, [all] { all->act(); });
}};

}  // namespace

void Player::restore(int life, int mana) {
  const auto sum = [](std::int64_t now, int more, int most) {
    return static_cast<int>(std::clamp<std::int64_t>(now + more, 0, most));
  };
  hero.set_nnowhp(sum(hero.nnowhp(), life, hero.dwmaxhp()));
  hero.set_nnowmp(sum(hero.nnowmp(), mana, hero.dwmaxmp()));
  logic::HeroRecord changed;
  changed.set_nnowhp(hero.nnowhp());
  changed.set_nnowmp(hero.nnowmp());
  reply(changed);
}
