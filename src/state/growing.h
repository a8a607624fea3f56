// Features that make the hero stronger level by level, such as inner power or the stars of his equipment. A feature has one or
// more places, and each place has its own level. The feature's table says what a level gives and costs; the server tells the
// hero's levels.
//   const Growing neigong{{.function = features::innerPower, .row = [](int, int level) { return mydb_neigong_tbl[level]; }, ...}};
#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/tables.h"
#include "state/attributes.h"
#include "state/features.h"
#include "state/resources.h"

using Levels = std::map<int, int>;  // by place
// Levels also holds other values of a feature, under keys that aren't places. These are used by several features:
constexpr int gathered = 1;        // progress towards the next level, if it takes several attempts
constexpr int brokenThrough = 98;  // the level at which the hero last broke through
constexpr int pills = 99;          // the number of aptitude pills, or seal stones, that the hero has used

using LevelsOf = std::function<const Levels&(FunctionId function)>;  // the levels of one character
Levels& levelsOf(FunctionId function);                               // the hero's, as the server told them last

struct GrowthRules {
  FunctionId function = features::none;  // the feature's id
  int places = 1;
  TableRow (*row)(int place, int level) = nullptr;  // the row of a level, from 1 on; empty above the highest
  Attributes (*gives)(const TableRow&, int job) = nullptr;
  std::vector<Cost> (*costs)(const TableRow&) = nullptr;  // the price of reaching this level
  // The price of the breakthrough without which this level can't be reached. Most levels need none.
  std::vector<Cost> (*breakthrough)(const TableRow&) = nullptr;
  int (*heroLevel)(const TableRow&) = nullptr;  // the hero's level that this level asks for
  bool (*unlocked)(int place) = nullptr;        // whether the hero meets the other conditions for the next level
  const char* title = nullptr;                  // the column with a level's name
  int best = 0;  // if set: the first key of the highest levels that the places have ever had, which count for the attributes
  int (*boost)(const LevelsOf&) = nullptr;  // the bonus of another feature on the attributes, in ten-thousandths
  bool (*lasts)(Levels) = nullptr;          // whether the feature still gives anything, for trials; if not set, it always does
};

class Growing {
 public:
  explicit Growing(const GrowthRules&);
  const GrowthRules rules;

  int level(int place = 0) const { return level(levelsOf, place); }
  int level(const LevelsOf&, int place = 0) const;
  int highest(int place = 0) const;  // the highest level in the table
  // A server may know more levels than the client's table. Returns the highest one in the table for a level beyond it.
  int known(int place, int level) const;
  bool full(int place = 0) const { return level(place) >= highest(place); }
  std::string name(int place = 0) const { return rules.row(place, level(place))[rules.title ? rules.title : ""]; }
  TableRow next(int place = 0) const { return rules.row(place, level(place) + 1); }

  Attributes gives(int place, int level) const;  // the attributes of a level for the hero, with the bonus of another feature
  // The attributes of the whole feature: of all places and pills, with the bonus of another feature.
  Attributes total() const;
  Attributes total(const LevelsOf&, int job) const;
  Attributes fromPills() const;  // of the pills that the hero has used
  Attributes fromPills(const Levels&, int job) const;
  int pillsAllowed() const;
  std::vector<Cost> costs(int place = 0) const { return costs(levels(), place); }  // of the next level; empty at the highest
  std::vector<Cost> costs(const Levels&, int place) const;
  bool breaksThrough() const { return breaksThrough(levels()); }  // whether the next step is a breakthrough
  bool breaksThrough(const Levels&) const;
  bool isOpen(int place = 0) const;   // whether the hero meets all conditions for the next level but the price
  bool canGrow(int place = 0) const;  // whether the hero can have the next level now
  bool canGrowAny() const;            // whether this is true for any place, and the feature is open

 private:
  void boost(Attributes&, const LevelsOf&) const;
  const Levels& levels() const;
  mutable Levels tops;
};

Cost costOf(std::string_view text);                // reads an item and its count: "801041-2"
std::vector<Cost> costsOf(std::string_view text);  // "801041-2|701001-500"

const std::vector<const Growing*>& everyGrowing();

// The server has told levels of a feature. Its id, and 0 or the reason of a refusal: a row of the system-message table.
inline Event<FunctionId, int> hasGrown;
