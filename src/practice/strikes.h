// Fights around the hero: how roles walk, how strong they are, and what their blows do. strike() decides every blow.
#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

#include "base/event.h"
#include "state/attributes.h"
#include "world/path.h"
#include "world/world.h"

class Player;

// Raised when poison, the hero's dog or a player beside the hero strikes a monster, but not for blows of the hero's skills. The
// arguments are the attacker, the id of the target, and the strength in percent of the attack.
inline Event<const struct Fighter&, int, double> strikes;

inline Event<std::string_view> heroSlain;          // the name of the player who has slain the hero
inline Event<const struct ItemRecord&> heroDrops;  // a piece that the hero has worn

bool happens(double percent);  // with this chance
// The same for what would decide each fight if it were certain. What the hero wears and learns adds up, so half the time is the
// most.
bool happensAtTimes(double percent);

// Lets a role walk towards a cell, `most` steps at most, and never onto the hero's cell. Returns the number of steps.
int walk(Player&, int role, MapCell& at, MapCell to, int most);

struct Range {
  double least = 0, most = 0;
};
// A role that strikes or is struck, with the attributes that role pages show.
struct Fighter {
  int role = 0, level = 1, job = 0;
  Range attack;
  std::array<Range, 3> defence{};  // against each class
  // In percent. `more` and `less` change the damage that the fighter deals and takes.
  double accuracy = 0, agility = 0, critical = 0, toughness = 0, criticalDamage = 0, criticalWard = 0, more = 0, less = 0;
  double piercing = 0, pierceWard = 0;  // how much of a defence doesn't count
  // The same as `more` and `less`, but only for some opponents. `lessOfClass` is against each class.
  double moreToBosses = 0, moreToMonsters = 0, moreToPlayers = 0, moreToWeaker = 0, lessOfMonsters = 0, lessOfPlayers = 0;
  std::array<double, 3> lessOfClass{};
  // In points: defence that doesn't count, damage that no defence reduces, and what is taken off each blow, also by class.
  double breaksArmour = 0, pure = 0, absorbs = 0;
  std::array<double, 3> absorbsOfClass{};
  double luck = 0, ward = 0;              // in how many of nine blows the attack, or the defence, is the best one
  double cursesLuck = 0, cursesWard = 0;  // how often the opponent has one point less of them, in percent
  bool isMonster = false, isBoss = false;
};
Fighter heroAsFighter(const Player&);
Fighter heroAsFighter(const Player&, int role);  // another role that strikes with the hero's strength, such as the hero's dog

// All roles but the hero are as strong as a hero of their level usually is with the equipment from the main quest. usualPower()
// is the fight power of such a hero.
Attributes usualAttributes(int level, int job);
Fighter usualFighter(int role, int level, int job);
double usualAttack(int level);
int usualLife(int level);
std::int64_t usualPower(int level);
inline constexpr int attackPerLevel = 60;  // the attack, and the defence, that each level gives the hero

// Returns what a blow does. `percent`: its strength, in percent of the attack. Bosses withstand attacks that are stronger than is
// usual at the level: eight times the attack wounds them twice as much. Whatever adds percents counts in full.
Blow strike(const Fighter& by, const Fighter& at, double percent);

inline constexpr int reachOf[] = {1, 6, 6};  // how far each class strikes, in steps

struct Cast {
  int skill = 0, target = 0;
  MapCell cell;
};
// Returns what the hero's skill does to a fighter at this cell; nothing if it doesn't hit the fighter.
std::optional<Blow> blowOf(const Player&, const Cast&, const Fighter&, MapCell at);
void tellBlow(Player&, const Blow&, int lifeLeft);

struct Attacker {
  Fighter fighter;
  std::string_view name;
  std::int64_t onlyId = 0;  // 0: it isn't a player
};
void strikeHero(Player&, const Attacker&, double percent = 100);
