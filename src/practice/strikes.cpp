/*
 * Turns attributes into fighters and works out what happens when one strikes another. `with`
 * translates an attribute list into a `Fighter`, for the hero as well as for roles of usual
 * strength, and `strike` rolls the dodge, the critical blow, attack and defence. Around it,
 * `blowOf` decides whether the hero's cast reaches a foe, and `strikeHero` takes a foe's blow off
 * the hero's life and handles his fall. Rates are kept in 0.01 % in attributes but in percent in a
 * `Fighter`.
 */
#include "practice/strikes.h"

#include <algorithm>
#include <cmath>

#include "base/random.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/effects.h"
#include "practice/growing.h"
#include "practice/player.h"
#include "practice/skills.h"
#include "practice/wars.h"
#include "proto/fight.pb.h"
#include "state/attribute_kinds.h"
#include "state/cultivation.h"

namespace {

double within(const Range& range) { return range.least + (range.most - range.least) * randomNumber(0, 100) / 100; }
double within(const Range& range, double luck) {
  constexpr int mostLuck = 9;
  // Luck 3 gives the greatest value in 3 of 9 cases and luck 9 every time. At 0 or below, only the
  // ordinary roll is left.
  return randomNumber(1, mostLuck) <= luck ? range.most : within(range);
}

// What each attribute changes in a fight. Attack, defence and what only counts against one class have rules of their own.
constexpr struct {
  // Several attributes may feed the same figure, and their values add up.
  int attribute;
  double Fighter::* figure;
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
               {ATAT_SHURAGUARD, &Fighter::absorbs},
               {ATAT_LUCK, &Fighter::luck},
               {ATAT_WARD, &Fighter::ward},
               {ATAT_HOLYWARD, &Fighter::cursesLuck},
               {ATAT_HOLYLUCK, &Fighter::cursesWard}};

double valueIn(const Attributes& all, int attribute) {
  const auto found = all.find(attribute);
  // Rates become percent here, so 250 turns into 2.5, while plain amounts stay as they are.
  const bool isRate = !isOfTables(attribute) || needShowPercent(attribute);
  return found == all.end() ? 0 : static_cast<double>(found->second) / (isRate ? 100 : 1);
}

// Adds what the attributes give to a fighter, whose class is known.
Fighter with(const Attributes& all, Fighter fighter) {
  const auto range = [&all](int type, double share = 0) {
    // The lower bound is always half the upper one: 1000 with a share of 10 % gives 550 to 1100.
    const double most = valueIn(all, type) * (1 + share / 100);
    return Range{std::floor(most / 2), most};
  };
  fighter.attack = range(ATAT_PHYDC_MAX + fighter.job);
  // Each class has its own attribute for these, found by adding the class to the first type, so
  // the types must follow each other in the order of the classes.
  for (int job = 0; job < std::ssize(fighter.defence); ++job) {
    fighter.defence[job] = range(ATAT_PHYDEF_MAX + job, valueIn(all, shareOfDefence));
    fighter.lessOfClass[job] = valueIn(all, ATAT_PHY_DAMAGEDOWN + job);
    fighter.absorbsOfClass[job] = valueIn(all, ATAT_EPPAT_PHY_DEFENSE_MAX + job);
  }
  // A negative class means that the attribute serves everybody. Those of another class are left
  // out, so a hero gains nothing from their piercing, for example.
  for (const auto& [attribute, figure] : figures)
    if (const int job = attributeKind(attribute).job; job < 0 || job == fighter.job) fighter.*figure += valueIn(all, attribute);
  return fighter;
}

}  // namespace

// 2.5 % succeeds on the rolls 1 to 250. Zero and negative chances never succeed and 100 or more
// always do, so callers can pass plain differences.
bool happens(double percent) { return randomNumber(1, 10'000) <= percent * 100; }
// For chances that mustn't become certain, however far the attribute grows.
bool happensAtTimes(double percent) { return happens(std::min(percent, 50.)); }

int walk(Player& player, int role, MapCell& at, MapCell to, int most) {
  std::vector<MapCell> path = player.at.grid.path(at, to);
  // The last cell is dropped if the hero stands on it, so the role stops beside him.
  if (!path.empty() && path.back() == player.at.cell) path.pop_back();
  if (std::ssize(path) > most) path.resize(most);
  if (path.empty()) return 0;
  // Reached only if there is a step to take. Otherwise `at` stays and the client isn't told.
  at = path.back();
  player.moves(role, path);
  return static_cast<int>(path.size());
}

// The attack of the level itself, and that of the equipment. After the level `lastPieces`, quests give no better equipment.
double usualAttack(int level) {
  constexpr double bestPieces = 18'000, lastPieces = 105;
  // The part of the equipment grows with the cube of the level: at level 21, a fifth of 105, it is
  // only 18000 * 0.008 = 144, and from 105 on the full 18000.
  return attackPerLevel * level + bestPieces * std::pow(std::min(level / lastPieces, 1.), 3);
}
int usualLife(int level) { return static_cast<int>(20 * usualAttack(level)); }

// Everybody has a little of what others can weaken by curses or resist, or else the hero would raise these in vain.
Attributes usualAttributes(int level, int job) {
  // At level 50 the chance is 500, which is 5 %.
  const auto attack = static_cast<std::int64_t>(usualAttack(level)), chance = std::int64_t{10} * level;  // in 0.01 %
  return {{ATAT_HP, usualLife(level)},
          {ATAT_PHYDC_MAX + job, attack},
          {ATAT_PHYDEF_MAX, attack},
          {ATAT_MAGICDEF_MAX, attack},
          {ATAT_DAODEF_MAX, attack},
          {ATAT_JUCK, chance},
          {ATAT_BIGHIT, chance},
          {ATAT_LUCK, 1},
          {ATAT_WARD, 1},
          {ATAT_PHYPENETRATEPERCENT + job, chance / 2}};
}
Fighter usualFighter(int role, int level, int job) {
  return with(usualAttributes(level, job), {.role = role, .level = level, .job = job});
}
std::int64_t usualPower(int level) {
  constexpr int anyClass = 0;
  return powerFor(anyClass, usualAttributes(level, anyClass));
}

double Player::has(int attribute) const { return valueIn(attributes, attribute) + valueIn(blessings, attribute); }

Fighter heroAsFighter(const Player& player, int role) {
  // A copy, so that the blessings count for this fighter without becoming part of the hero's own
  // attributes.
  Attributes all = player.attributes;
  return with(all += player.blessings, {.role = role, .level = player.character.level, .job = player.character.job});
}
Fighter heroAsFighter(const Player& player) { return heroAsFighter(player, player.hero.id()); }

static double withstood(double hit, int level) {
  const double usual = usualAttack(level) / 2;
  // Beyond half the usual attack, a hit grows only with its cube root, without a jump at the
  // border. If that half is 1000, a hit of 8000 becomes 2000.
  return hit > usual ? usual * std::cbrt(hit / usual) : hit;
}

// The defence that is usual at a role's level halves a blow.
Blow strike(const Fighter& by, const Fighter& at, double percent) {
  constexpr double atLeast = 0.2;  // however much less a fighter takes
  // A dodged blow holds nothing but the two roles.
  if (happensAtTimes(at.agility - by.accuracy)) return {by.role, at.role};
  const bool critical = happens(by.critical - at.toughness);
  // A curse that succeeds lowers luck or ward by one point for this blow. Broken armour comes off
  // before the piercing share: 1000 armour, 200 broken and 20 % pierced leave 640. Pure damage is
  // added after the defence, which therefore doesn't lessen it.
  const double attack = within(by.attack, by.luck - happens(at.cursesLuck)),
               armour = std::max(0., within(at.defence[by.job], at.ward - happens(by.cursesWard)) - by.breaksArmour),
               defence = armour * (1 - std::clamp(by.piercing - at.pierceWard, 0., 100.) / 100), usual = usualAttack(at.level),
               whole = attack * usual / (usual + defence) + by.pure,
               hit = at.isBoss ? withstood(whole, std::max(by.level, at.level)) : whole;
  const double more = by.more + (at.isBoss ? by.moreToBosses : 0) + (at.isMonster ? by.moreToMonsters : by.moreToPlayers) +
                      (at.level < by.level ? by.moreToWeaker : 0);
  const double less = at.less + at.lessOfClass[by.job] + (by.isMonster ? at.lessOfMonsters : at.lessOfPlayers);
  // The lower limit holds for absorbed damage and for the percentages separately, so both together
  // can press a hit down to 4 %. A critical blow counts double, changed by critical damage less
  // its ward: 50 against 20 gives 2.3 times, and never less than once.
  const double damage = std::max(atLeast * hit, hit - at.absorbs - at.absorbsOfClass[by.job]) * percent / 100 * (1 + more / 100) *
                        std::max(atLeast, 1 - less / 100) *
                        (critical ? std::max(1., 2 + (by.criticalDamage - at.criticalWard) / 100) : 1);
  // A blow that lands takes at least 1, and the upper bound keeps the figure within an int.
  return {by.role, at.role, static_cast<int>(std::clamp(damage, 1., 1e9)), critical};
}

// The chance of a fury strike, in percent. The fire pattern gives it as a chance of critical blows.
static double furyOf(const Player& player) {
  constexpr int fire = 3;
  const TableRow step = battlePatterns.rules.row(fire, levelAt(levelsIn(player.character, battlePatterns), fire));
  return static_cast<double>(battlePatterns.rules.gives(step, player.character.job)[ATAT_BIGHIT]) / 100;
}

// A plain blow hits one role, and every other skill also those around it.
std::optional<Blow> blowOf(const Player& player, const Cast& cast, const Fighter& foe, MapCell at) {
  constexpr int around = 2, plainSkills = 200;  // cells; the first skill id of a class that isn't a plain blow
  const TableRow row = mydb_skill_tbl[cast.skill];
  // The last four digits decide: 20150 is a plain blow, 20350 isn't.
  const bool plain = row["技能编号|nSkillID"].integer() % 10000 < plainSkills;
  if (row["是否增益技能|IsGain"] != 0 || !(foe.role == cast.target || (!plain && steps(at, cast.cell) <= around))) return {};
  // Some steps more than the reach are allowed, since the client shows the foe where it was a moment ago.
  if (steps(at, player.at.cell) > reachOf[player.character.job] + around) return {};
  Fighter hero = heroAsFighter(player);
  const double fury = furyOf(player);
  const bool rages = happens(fury);
  // The fury chance came in as part of the critical one, so it is taken out again to keep it from
  // counting twice. A fury strike has its own factor of 2.5 in place of a critical chance.
  hero.critical = rages ? 0 : hero.critical - fury;
  Blow blow = strike(hero, foe, percentOf(player, cast.skill) * player.nextBlow / 100 * (rages ? 2.5 : 1));
  blow.skill = row["技能编号|nSkillID"];
  return blow;
}

void tellBlow(Player& player, const Blow& blow, int lifeLeft) {
  fight::Struck struck;
  struck.set_attacker(blow.attacker);
  struck.set_target(blow.target);
  struck.set_damage(blow.damage);
  struck.set_critical(blow.critical);
  struck.set_nnowhp(lifeLeft);
  if (blow.skill) struck.set_skillid(blow.skill);
  player.reply(struck);
}

void strikeHero(Player& player, const Attacker& attacker, double percent) {
  // A hero who already lies dead isn't struck again, so his fall is handled once.
  if (player.hero.nnowhp() == 0) return;
  // A foe 5 levels higher strikes about 1.76 times as hard. From 20 levels on the factor stays at
  // about 9.6, and weaker foes get no reduction.
  const int above = std::clamp(attacker.fighter.level - player.character.level, 0, 20);  // each level makes the blow stronger
  Blow blow = strike(attacker.fighter, heroAsFighter(player), percent * std::pow(1.12, above));
  // The last stand is rolled only for a blow that would kill, and leaves the hero 1 life. If he
  // has just 1 left, the damage becomes 0.
  if (const int most = player.hero.nnowhp() - 1; blow.damage > most && happensAtTimes(player.has(lastStand))) blow.damage = most;
  player.hero.set_nnowhp(std::max(player.hero.nnowhp() - blow.damage, 0));
  tellBlow(player, blow, player.hero.nnowhp());
  if (player.hero.nnowhp() > 0) return;
  const bool isInTemple = mydb_mapinfo_tbl[player.at.mapId]["特殊地图标示|nSpecialMark"] == MapMark::temple;  // he revives there
  // Here `falls` takes over, and neither the message of his death nor `heroSlain` follows.
  if ((player.instance && !isInTemple) || maps::isBattlefield(player.at.mapId)) return player.falls();
  fight::HeroDies dies;
  dies.set_szkillname(utf2asc(std::string(attacker.name)));
  dies.set_only_id(attacker.onlyId);
  dies.set_timedie(static_cast<std::int64_t>(systemTime()));
  player.reply(dies);
  if (attacker.onlyId) heroSlain(attacker.name);
}
