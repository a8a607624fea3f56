#include "practice/strikes.h"

#include <algorithm>
#include <cmath>

#include "base/random.h"
#include "base/server_clock.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/effects.h"
#include "practice/player.h"
#include "proto/fight.pb.h"
#include "state/attribute_kinds.h"

namespace {

bool happens(double percent) { return randomNumber(1, 10'000) <= percent * 100; }
double within(const Range& range) { return range.least + (range.most - range.least) * randomNumber(0, 100) / 100; }
double within(const Range& range, double luck) {
  constexpr int mostLuck = 9;
  return randomNumber(1, mostLuck) <= luck ? range.most : within(range);
}

// What each attribute of the hero changes in his fights. Attack and defence have rules of their own.
constexpr struct {
  int attribute;
  double Fighter::*figure;
} figures[] = {{ATAT_NICE, &Fighter::accuracy},
               {ATAT_JUCK, &Fighter::agility},
               {ATAT_BIGHIT, &Fighter::critical},
               {ATAT_RENXING, &Fighter::toughness},
               {ATAT_BIGHITDAMAGE, &Fighter::criticalDamage},
               {ATAT_CRITICALWARD, &Fighter::criticalWard},
               {ATAT_DAMAGEUP, &Fighter::more},
               {ATAT_EPPAT_DAMAGEUP, &Fighter::more},
               {ATAT_EPPAT_WEISHE, &Fighter::more},  // no foe has a peak level
               {ATAT_DAMAGEDOWN, &Fighter::less},
               {ATAT_EPPAT_REDUCEDAMAGE, &Fighter::less},
               {againstBosses, &Fighter::moreToBosses},
               {ATAT_DAMAGEUPMONSTER, &Fighter::moreToMonsters},
               {ATAT_PVE_DAMAGEDOWN, &Fighter::lessOfMonsters},
               {ATAT_PK_DAMAGEUP, &Fighter::moreToPlayers},
               {ATAT_EPPAT_PVP_DAMAGEUP, &Fighter::moreToPlayers},
               {ATAT_PK_DAMAGEDOWN, &Fighter::lessOfPlayers},
               {ATAT_EPPAT_PVP_REDUCEDAMAGE, &Fighter::lessOfPlayers},
               {againstWeaker, &Fighter::moreToWeaker},
               {piercing, &Fighter::piercing},
               {ATAT_PHYPENETRATEPERCENT, &Fighter::piercing},
               {ATAT_MAGICPENETRATEPERCENT, &Fighter::piercing},
               {ATAT_DAOPENETRATEPERCENT, &Fighter::piercing},
               {ATAT_PENETRATEDEF, &Fighter::pierceWard},
               {ATAT_PHYPENETRATE, &Fighter::breaksArmour},
               {ATAT_MAGICPENETRATE, &Fighter::breaksArmour},
               {ATAT_DAOPENETRATE, &Fighter::breaksArmour},
               {ATAT_REAL, &Fighter::pure},
               {ATAT_DAODAO_QIEGE, &Fighter::pure},
               {ATAT_EPPAT_PHY_ATTACK_MAX, &Fighter::pure},
               {ATAT_EPPAT_MAGIC_ATTACK_MAX, &Fighter::pure},
               {ATAT_EPPAT_DAO_ATTACK_MAX, &Fighter::pure},
               {ATAT_SHURAGUARD, &Fighter::pureWard},
               {ATAT_EPPAT_PHY_DEFENSE_MAX, &Fighter::pureWard},
               {ATAT_EPPAT_MAGIC_DEFENSE_MAX, &Fighter::pureWard},
               {ATAT_EPPAT_DAO_DEFENSE_MAX, &Fighter::pureWard},
               {ATAT_LUCK, &Fighter::luck},
               {ATAT_WARD, &Fighter::ward},
               {ATAT_HOLYWARD, &Fighter::cursesLuck},
               {ATAT_HOLYLUCK, &Fighter::cursesWard}};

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
  constexpr int anyClass = 0;
  return powerFor(anyClass, {{ATAT_HP, usualLife(level)},
                             {ATAT_PHYDC_MAX, attack},
                             {ATAT_PHYDEF_MAX, attack},
                             {ATAT_MAGICDEF_MAX, attack},
                             {ATAT_DAODEF_MAX, attack},
                             {ATAT_JUCK, chance},
                             {ATAT_BIGHIT, chance}});
}

double Player::has(int attribute) const {
  constexpr int lastOfTables = 100;  // what passives raise beyond them are rates
  double sum = 0;
  for (const Attributes* all : {&attributes, &blessings})
    if (const auto found = all->find(attribute); found != all->end()) sum += static_cast<double>(found->second);
  return attribute > lastOfTables || needShowPercent(attribute) ? sum / 100 : sum;
}

Fighter heroAsFighter(const Player& player) {
  const auto range = [&player](int type, double share = 0) {
    const double most = player.has(type) * (1 + share / 100);
    return Range{std::floor(most / 2), most};
  };
  Fighter hero{.role = player.hero.id(), .level = player.character.level, .job = player.character.job};
  hero.attack = range(ATAT_PHYDC_MAX + hero.job);
  for (int job = 0; job < std::ssize(hero.defence); ++job) {
    hero.defence[job] = range(ATAT_PHYDEF_MAX + job, player.has(shareOfDefence));
    hero.lessOfClass[job] = player.has(ATAT_PHY_DAMAGEDOWN + job);
  }
  for (const auto& [attribute, figure] : figures)
    if (const int job = attributeKind(attribute).job; job < 0 || job == hero.job) hero.*figure += player.has(attribute);
  return hero;
}

Fighter heroAsFighter(const Player& player, int role) {
  Fighter hero = heroAsFighter(player);
  hero.role = role;
  return hero;
}

// The defence that is usual at a role's level halves a blow.
Blow strike(const Fighter& by, const Fighter& at, double percent) {
  constexpr double atLeast = 0.2;  // however much less a fighter takes
  if (happens(at.agility - by.accuracy)) return {by.role, at.role};
  const bool critical = happens(by.critical - at.toughness);
  const double attack = within(by.attack, by.luck - happens(at.cursesLuck)),
               armour = std::max(0., within(at.defence[by.job], at.ward - happens(by.cursesWard)) - by.breaksArmour),
               defence = armour * (1 - std::clamp(by.piercing - at.pierceWard, 0., 100.) / 100), usual = usualAttack(at.level);
  const double more = by.more + (at.isBoss ? by.moreToBosses : 0) + (at.isMonster ? by.moreToMonsters : by.moreToPlayers) +
                      (at.level < by.level ? by.moreToWeaker : 0);
  const double less = at.less + at.lessOfClass[by.job] + (by.isMonster ? at.lessOfMonsters : at.lessOfPlayers);
  const double damage = (attack * usual / (usual + defence) + std::max(0., by.pure - at.pureWard)) * percent / 100 *
                        (1 + more / 100) * std::max(atLeast, 1 - less / 100) *
                        (critical ? std::max(1., 2 + (by.criticalDamage - at.criticalWard) / 100) : 1);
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
  return strike(heroAsFighter(player), foe, percentOf(player, cast.skill) * player.nextBlow / 100);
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
  Blow blow = strike(attacker.fighter, heroAsFighter(player), percent * std::pow(1.12, above));
  if (const int most = player.hero.nnowhp() - 1; blow.damage > most && happens(player.has(lastStand))) blow.damage = most;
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
