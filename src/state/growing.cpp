#include "state/growing.h"

#include <algorithm>

#include "base/function_gate.h"
#include "base/messages.h"
#include "base/per_login.h"
#include "base/roles.h"
#include "base/text.h"
#include "proto/equipment.pb.h"

namespace {

PerLogin<std::map<int, Levels>> levels;

std::vector<const Growing*>& all() {
  static std::vector<const Growing*> every;
  return every;
}

const On<equipment::Grown> told{[](const equipment::Grown& told) {
  for (const auto& [place, level] : told.levels()) (*levels)[told.function()][place] = level;
  hasGrown(told.function(), told.errorcode());
}};

}  // namespace

Cost costOf(std::string_view text) {
  const Pieces pair = Split(text, "-");
  return {pair[0], pair[1].integer()};
}

const std::vector<const Growing*>& everyGrowing() { return all(); }
Levels& levelsOf(int function) { return (*levels)[function]; }

Growing::Growing(const GrowthRules& rules) : rules(rules) { all().push_back(this); }

int Growing::level(int place) const { return levelsOf(rules.function)[place]; }
int Growing::highest(int place) const {
  int& top = tops[place];
  while (rules.row(place, top + 1)) ++top;
  return top;
}

Attributes Growing::gives(int place, int level) const {
  const TableRow row = rules.row(place, level);
  return row ? rules.gives(row, PlayerPool.getHero()->job) : Attributes();
}
Attributes Growing::total() const {
  Attributes sum;
  for (int place = 0; place < rules.places; ++place) sum += gives(place, level(place));
  return sum;
}

std::vector<Cost> Growing::costs(int place) const {
  const TableRow row = next(place);
  return row ? rules.costs(row) : std::vector<Cost>();
}
bool Growing::isOpen(int place) const {
  if (rules.unlocked && !rules.unlocked(place)) return false;
  return !rules.heroLevel || rules.heroLevel(next(place)) <= PlayerPool.getHero()->dwLevel;
}
bool Growing::canGrow(int place) const { return !full(place) && isOpen(place) && covered(costs(place)); }
bool Growing::canGrowAny() const {
  if (!FunctionOpen.GetbOpenByFunctionId(rules.function)) return false;
  for (int place = 0; place < rules.places; ++place)
    if (canGrow(place)) return true;
  return false;
}
