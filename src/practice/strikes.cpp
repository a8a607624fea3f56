#include "practice/strikes.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "base/server_clock.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/player.h"
#include "proto/fight.pb.h"
#include "state/attribute_kinds.h"

namespace {

// Returns a random number. The sequence is the same each time the client runs, so that a fight can be repeated.
int among(int least, int most) {
  static std::minstd_rand random;
  return std::uniform_int_distribution(least, most)(random);
}
bool happens(double percent) { return among(1, 10'000) <= percent * 100; }
double within(const Range& range) { return range.least + (range.most - range.least) * among(0, 100) / 100; }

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

// The attack of the level itself, and that of the equipment. After the level `lastPieces`, quests give no better equipment.
double usualAttack(int level) {
  constexpr double bestPieces = 18'000, lastPieces = 105;
  return attackPerLevel * level + bestPieces * std::pow(std::min(level / lastPieces, 1.), 3);
}
int usualLife(int level) { return static_cast<int>(20 * usualAttack(level)); }

Fighter usualFighter(int role, int level, int job) {
  const Range usual{usualAttack(level) / 2, usualAttack(level)};
  const double chance = level / 10.;
  return {.role = role,
          .level = level,
          .job = job,
          .attack = usual,
          .defence = {usual, usual, usual},
          .agility = chance,
          .critical = chance};
}

// Counted by the same rule as the fight power of a piece.
std::int64_t usualPower(int level) {
  const auto attack = static_cast<std::int64_t>(usualAttack(level)), chance = std::int64_t{10} * level;  // in 0.01 %
  return calculateAttackByAttrs({{ATAT_HP, usualLife(level)},
                                 {ATAT_PHYDC_MAX, attack},
                                 {ATAT_PHYDEF_MAX, attack},
                                 {ATAT_MAGICDEF_MAX, attack},
                                 {ATAT_DAODEF_MAX, attack},
                                 {ATAT_JUCK, chance},
                                 {ATAT_BIGHIT, chance}});
}

Fighter heroAsFighter(const Player& player) {
  const logic::HeroAttributes& shown = player.hero.attributes();
  const Blessings& blessed = player.blessings;
  const Range attacks[] = {{shown.nminphyatt(), shown.nmaxphyatt()},
                           {shown.nminmagicatt(), shown.nmaxmagicatt()},
                           {shown.nmindaoatt(), shown.nmaxdaoatt()}};
  Fighter hero{.role = player.hero.id(), .level = player.character.level, .job = player.character.job};
  hero.attack = attacks[hero.job];
  hero.defence = {{{shown.nminphydef(), shown.nmaxphydef()},
                   {shown.nminmagicdef(), shown.nmaxmagicdef()},
                   {shown.nmindaodef(), shown.nmaxdaodef()}}};
  for (Range& against : hero.defence)
    for (double* figure : {&against.least, &against.most}) *figure *= 1 + blessed.defence / 100.;
  hero.accuracy = shown.nnicetyrate();
  hero.agility = shown.njuckrate();
  hero.critical = shown.bighitrate();
  hero.toughness = shown.renxingrate();
  if (const auto told = shown.arrattr().find(ATAT_BIGHITDAMAGE); told != shown.arrattr().end())
    hero.criticalDamage = static_cast<double>(told->second) / 100;
  hero.criticalDamage += blessed.criticalDamage;
  hero.piercing = blessed.piercing;
  hero.more = shown.damageuppercent() + blessed.attack;
  hero.less = shown.damagereducepercent() + blessed.ward;
  hero.againstBosses = blessed.againstBosses;
  hero.luck = shown.nlucky();
  return hero;
}

Fighter heroAsFighter(const Player& player, int role) {
  Fighter hero = heroAsFighter(player);
  hero.role = role;
  return hero;
}

// The defence that is usual at a role's level halves a blow.
Blow strike(const Fighter& by, const Fighter& at, double percent) {
  constexpr int mostLuck = 9;
  if (happens(at.agility - by.accuracy)) return {by.role, at.role};
  const bool critical = happens(by.critical - at.toughness);
  const double attack = among(1, mostLuck) <= by.luck ? by.attack.most : within(by.attack);
  const double usual = usualAttack(at.level), defence = within(at.defence[by.job]) * std::max(0., 1 - by.piercing / 100);
  const double more = by.more + (at.isBoss ? by.againstBosses : 0);
  const double damage = attack * usual / (usual + defence) * percent / 100 * (1 + more / 100) * std::max(0., 1 - at.less / 100) *
                        (critical ? 2 + by.criticalDamage / 100 : 1);
  return {by.role, at.role, static_cast<int>(std::clamp(damage, 1., 1e9)), critical};
}

// A plain blow hits one role, and every other skill also those around it.
std::optional<Blow> blowOf(const Player& player, const Cast& cast, const Fighter& foe, MapCell at) {
  constexpr int around = 2, plainSkills = 200;  // cells; the first skill id of a class that isn't a plain blow
  const TableRow row = mydb_skill_tbl[cast.skill];
  const bool plain = row["技能编号|nSkillID"].integer() % 10000 < plainSkills;
  if (row["是否增益技能|IsGain"] != 0 || !(foe.role == cast.target || (!plain && steps(at, cast.cell) <= around))) return {};
  // Some steps more than the reach are allowed, since the client shows the foe where it was a moment ago.
  if (steps(at, player.at.cell) > reachOf[player.character.job] + around) return {};
  return strike(heroAsFighter(player), foe, percentOf(cast.skill) * player.nextBlow / 100.);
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

void strikeHero(Player& player, const Attacker& attacker, double percent) {
  if (player.hero.nnowhp() == 0) return;
  const int above = std::clamp(attacker.fighter.level - player.character.level, 0, 20);  // each level makes the blow stronger
  const Blow blow = strike(attacker.fighter, heroAsFighter(player), percent * std::pow(1.12, above));
  player.hero.set_nnowhp(std::max(player.hero.nnowhp() - blow.damage, 0));
  tellBlow(player, blow, player.hero.nnowhp());
  if (player.hero.nnowhp() > 0) return;
  if (player.instance) return player.falls();
  fight::HeroDies dies;
  dies.set_szkillname(utf2asc(std::string(attacker.name)));
  dies.set_only_id(attacker.onlyId);
  dies.set_timedie(static_cast<std::int64_t>(systemTime()));
  player.reply(dies);
  if (attacker.onlyId) heroSlain(attacker.name);
}
