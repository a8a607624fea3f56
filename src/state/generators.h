// What earns for the hero while he is away: the wall of nine dragons gold, the spirit tree experience. Both fill
// a store until he empties it.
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
  int progress = 0;  // towards its next level without ingots
  double storeToldAt = runTime();
};
inline PerLogin<std::array<GeneratorRecord, 2>> generators;
inline Event<> generatorsTold;

TableRow generatorRow(Generator, int level);
int itemToWear(const TableRow&, int job);  // where that is the condition of its next level
std::int64_t rateOf(Generator, int level);  // a minute
std::int64_t capacityOf(Generator, int level);
double secondsToFull(Generator);  // from now on

bool vipAllows(Generator, int level);
std::optional<int> vipFor(Generator, int level);  // the lowest VIP level that allows it
bool canRaiseFree(Generator);
bool canRaiseForIngots(Generator);

void askForGenerators();
Sent raiseGenerator(Generator, bool forIngots);
void claimGenerator(Generator);
inline Event<std::string_view> generatorAnswered;  // what to tell the player, if anything
