// Generators earn something for the hero, also while the player is away: the wall of nine dragons earns gold, and the spirit tree
// experience. Each one fills its store until the player empties it.
#pragma once
#include <array>
#include <cstdint>
#include <optional>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "engine/timer.h"

enum Generator { nineDragonWall = 0, spiritTree = 1 };

struct GeneratorRecord {
  int level = 0;  // 0: not told yet
  std::int64_t store = 0;
  int progress = 0;  // towards the next level; once complete, that level costs no ingots
  double storeToldAt = runTime();
};
inline PerLogin<std::array<GeneratorRecord, 2>> generators;
inline Event<> generatorsTold;

TableRow generatorRow(Generator, int level);
int itemToWear(const TableRow&, int job);  // the item that the hero has to wear for the next level, if that is its condition
TableRow rowOfHero();                      // of his level and class in the table `exp`: the tree's amounts grow with it
std::int64_t rateOf(Generator, int level, const TableRow& ofHero = rowOfHero());  // per minute
std::int64_t capacityOf(Generator, int level, const TableRow& ofHero = rowOfHero());
double secondsToFull(Generator);  // from now on, until the store is full

bool vipAllows(Generator, int level);
std::optional<int> vipFor(Generator, int level);  // the lowest VIP level that allows this level
bool canRaiseFree(Generator);
bool canRaiseForIngots(Generator);

void askForGenerators();
Sent raiseGenerator(Generator, bool forIngots);
void claimGenerator(Generator);
inline Event<std::string_view> generatorAnswered;  // the text to show to the player; empty: nothing
