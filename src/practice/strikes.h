// How those around the hero come near him, and the blows between them: whoever strikes does it by strike().
#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

#include "base/event.h"
#include "base/path.h"
#include "base/world.h"

class Player;

// Blows that the hero doesn't deal himself, those of his poison, his dog and his mates: who strikes whom, and with how much of
// the attack in percent.
inline Event<const struct Fighter&, int, double> strikes;

inline Event<std::string_view> heroSlain;          // by another player
inline Event<const struct ItemRecord&> heroDrops;  // a piece that he wore

// So many steps at most towards that cell, but never onto the hero. Returns how many it were.
int walk(Player&, int role, MapCell& at, MapCell to, int most);

int percentOf(int skill);  // that the description in this row of the skill table promises
int numberBefore(std::string_view unit, std::string_view words);  // the first one; 0: there is none

// Who strikes or is struck, with what a role page shows of him.
struct Range {
  double least = 0, most = 0;
};
struct Fighter {
  int role = 0, level = 1, job = 0;
  Range attack;
  std::array<Range, 3> defence{};  // against each class
  // In percent:
  double accuracy = 0, agility = 0, critical = 0, toughness = 0, criticalDamage = 0, piercing = 0, more = 0, less = 0;
  double againstBosses = 0;
  double luck = 0;
  bool isBoss = false;
};
Fighter heroAsFighter(const Player&);
Fighter heroAsFighter(const Player&, int role);  // somebody who strikes with the hero's strength: his dog

// Everybody but the hero is as strong as heroes of that level usually are, with the equipment that the main quest has brought them.
// Whatever asks for a fight power goes by usualPower().
Fighter usualFighter(int role, int level, int job);
double usualAttack(int level);
int usualLife(int level);
std::int64_t usualPower(int level);
inline constexpr int attackPerLevel = 60;  // and as much defence: what every hero has without any piece

// The result of a blow with so many percent of the attack.
Blow strike(const Fighter& by, const Fighter& at, double percent);

inline constexpr int reachOf[] = {1, 6, 6};  // each class, in steps

struct Cast {
  int skill = 0, target = 0;
  MapCell cell;
};
// What it does to somebody who stands there; nothing where it doesn't reach him.
std::optional<Blow> blowOf(const Player&, const Cast&, const Fighter&, MapCell at);
void tellBlow(Player&, const Blow&, int lifeLeft);

struct Attacker {
  Fighter fighter;
  std::string_view name;
  std::int64_t onlyId = 0;  // of a player
};
void strikeHero(Player&, const Attacker&, double percent = 100);
