// What makes the hero stronger step by step: inner power, stars on his equipment and so on. A feature has one
// place or several, each of which rises level by level. What a level gives and costs stands in the feature's
// table; how far he is, the server tells.
//   const Growing neigong{{.function = 47, .row = [](int, int level) { return mydb_neigong_tbl[level]; },
//   ...}};
#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/tables.h"
#include "state/attributes.h"
#include "state/resources.h"

using Levels = std::map<int, int>;  // by place
// What else a feature notes stands behind its places.
constexpr int gathered = 1;      // towards the next level, where that takes several attempts
constexpr int brokenThrough = 98;  // the level at which he last did
constexpr int pills = 99;        // aptitude pills, or seal stones, that he has used

using LevelsOf = std::function<const Levels&(int function)>;  // of one character

struct GrowthRules {
  int function = 0;  // the feature's id
  int places = 1;
  TableRow (*row)(int place, int level) = nullptr;  // of a level from 1 on; none above the highest
  Attributes (*gives)(const TableRow&, int job) = nullptr;
  std::vector<Cost> (*costs)(const TableRow&) = nullptr;  // of reaching this level
  // What has to be paid once before this level can be reached; nothing for most levels.
  std::vector<Cost> (*breakthrough)(const TableRow&) = nullptr;
  int (*heroLevel)(const TableRow&) = nullptr;            // that the step asks for
  bool (*unlocked)(int place) = nullptr;                  // by what else he has
  const char* title = nullptr;                            // the column with a level's name
  int best = 0;  // if set: from this place on stands the highest level that each place has ever had, which counts for its attributes
  int (*boost)(const LevelsOf&) = nullptr;  // what another feature adds to its attributes, in ten thousandths
  bool (*lasts)(Levels) = nullptr;  // whether it still gives anything; without this it always does
};

class Growing {
 public:
  explicit Growing(const GrowthRules&);
  const GrowthRules rules;

  int level(int place = 0) const;
  int highest(int place = 0) const;  // that there is
  // A server may be ahead of the tables: a level beyond them counts as the highest that they know of its place.
  int known(int place, int level) const;
  bool full(int place = 0) const { return level(place) >= highest(place); }
  std::string name(int place = 0) const {
    return rules.row(place, level(place))[rules.title ? rules.title : ""];
  }
  TableRow next(int place = 0) const { return rules.row(place, level(place) + 1); }

  Attributes gives(int place, int level) const;  // to the hero, with what another feature makes of it
  // All that it gives: of its places, of pills, and what another feature makes of it.
  Attributes total() const;
  Attributes total(const LevelsOf&, int job) const;
  Attributes fromPills() const;                  // that he has used
  Attributes fromPills(const Levels&, int job) const;
  int pillsAllowed() const;
  std::vector<Cost> costs(int place = 0) const { return costs(levels(), place); }  // of the next step; none at the top
  std::vector<Cost> costs(const Levels&, int place) const;
  bool breaksThrough() const { return breaksThrough(levels()); }  // before anything else
  bool breaksThrough(const Levels&) const;
  bool isOpen(int place = 0) const;              // the hero's level suffices for the next step
  bool canGrow(int place = 0) const;             // nothing is missing
  bool canGrowAny() const;                       // and the feature is open

 private:
  void boost(Attributes&, const LevelsOf&) const;
  const Levels& levels() const;
  mutable Levels tops;
};

Cost costOf(std::string_view text);                // as tables write it: "801041-2"
std::vector<Cost> costsOf(std::string_view text);  // "801041-2|701001-500"

const std::vector<const Growing*>& everyGrowing();
Levels& levelsOf(int function);  // as the server told them last

// Something has grown, or why not: 0, or a row of the system-message table.
inline Event<int, int> hasGrown;  // the feature's id
