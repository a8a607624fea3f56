// How those around the hero come near him, and the blows between them.
#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

#include "base/event.h"
#include "base/path.h"
#include "base/world.h"

class Player;

// Blows that the hero doesn't deal himself, those of his poison and of his dog: who strikes whom, and with how much of
// the hero's strength in percent.
inline Event<int, int, int> strikes;

inline Event<std::string_view> heroSlain;          // by another player
inline Event<const struct ItemRecord&> heroDrops;  // a piece that he wore

// So many steps at most towards that cell, but never onto the hero. Returns how many it were.
int walk(Player&, int role, MapCell& at, MapCell to, int most);

int percentOf(int skill);  // that the words of this row promise

int strengthOf(const Player&);
inline constexpr int reachOf[] = {1, 6, 6};  // each class, in steps

struct Cast {
  int skill = 0, target = 0;
  MapCell cell;
};
// What it does to a role that stands there; nothing where it doesn't reach him.
std::optional<Blow> blowOf(const Player&, const Cast&, int role, MapCell at);
void tellBlow(Player&, const Blow&, int lifeLeft);

struct Attacker {
  int role;
  std::string_view name;
  std::int64_t onlyId = 0;  // of a player
};
void strikeHero(Player&, const Attacker&, double strength);
