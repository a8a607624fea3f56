#include "practice/strikes.h"

#include <algorithm>
#include <random>

#include "base/server_clock.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/player.h"
#include "proto/fight.pb.h"

namespace {

// The same chances each time the client runs, so that a fight can be repeated.
int among(int least, int most) {
  static std::minstd_rand random;
  return std::uniform_int_distribution(least, most)(random);
}

}  // namespace

int walk(Player& player, int role, MapCell& at, MapCell to, int most) {
  std::vector<MapCell> path = player.at.grid.path(at, to);
  if (!path.empty() && path.back() == player.at.cell) path.pop_back();
  if (std::ssize(path) > most) path.resize(most);
  if (path.empty()) return 0;
  at = path.back();
  player.moves(role, path);
  return static_cast<int>(path.size());
}

int strengthOf(const Player& player) {
  return static_cast<int>(std::min<std::int64_t>(fightPower(player.character) / 100, 1'000'000));
}

// A plain blow hits one, every other skill also those around.
std::optional<Blow> blowOf(const Player& player, const Cast& cast, int role, MapCell at) {
  constexpr int around = 2, plainSkills = 200;  // ids within a class
  const TableRow row = mydb_skill_tbl[cast.skill];
  const bool plain = row["技能编号|nSkillID"].integer() % 10000 < plainSkills;
  if (row["是否增益技能|IsGain"] != 0 || !(role == cast.target || (!plain && steps(at, cast.cell) <= around))) return {};
  // He has seen it where it was a moment ago.
  if (steps(at, player.at.cell) > reachOf[player.character.job] + around) return {};
  const bool critical = among(1, 6) == 1;
  const int damage = strengthOf(player) * among(85, 115) / 100 * (plain ? 1 : 2) * (critical ? 2 : 1);
  return Blow{player.hero.id(), role, damage, critical};
}

void tellBlow(Player& player, const Blow& blow, int lifeLeft) {
  fight::Struck struck;
  struck.set_attacker(blow.attacker);
  struck.set_target(blow.target);
  struck.set_damage(blow.damage);
  struck.set_critical(blow.critical);
  struck.set_nnowhp(lifeLeft);
  player.reply(struck);
}

void strikeHero(Player& player, const Attacker& attacker, double strength) {
  if (player.hero.nnowhp() == 0) return;
  const int damage = among(1, 12) == 1 ? 0 : static_cast<int>(strength * among(80, 120) / 100);
  player.hero.set_nnowhp(std::max(player.hero.nnowhp() - damage, 0));
  tellBlow(player, {attacker.role, player.hero.id(), damage}, player.hero.nnowhp());
  if (player.hero.nnowhp() > 0) return;
  if (player.instance) return player.falls();
  fight::HeroDies dies;
  dies.set_szkillname(utf2asc(std::string(attacker.name)));
  dies.set_only_id(attacker.onlyId);
  dies.set_timedie(static_cast<std::int64_t>(systemTime()));
  player.reply(dies);
  if (attacker.onlyId) heroSlain(attacker.name);
}
