/*
 * Keeps the hero's levels by feature and works out from them, with each feature's rules, the
 * attributes, prices and conditions of the next step. Every Growing registers itself when it is
 * constructed. A message first updates the stored levels and then raises hasGrown, so listeners
 * read the new values. Functions that take LevelsOf or Levels do the same work for other
 * characters, while the short forms use the hero's.
 */
#include "state/growing.h"

#include <algorithm>
#include <set>
#include <tuple>

#include "base/messages.h"
#include "base/per_login.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "engine/log.h"
#include "state/function_gate.h"
#include "state/growing_messages.h"
#include "world/roles.h"

namespace {

PerLogin<std::map<FunctionId, Levels>> levels;

// Growing objects are globals in several source files, whose order of construction isn't fixed. A
// static inside the function exists as soon as the first of them registers.
std::vector<const Growing*>& all() {
  static std::vector<const Growing*> every;
  return every;
}

void tellMissing(FunctionId function, int place, int level) {
  const bool isOfAnother = std::ranges::any_of(all(), [=](const Growing* other) {  // several features can share a number
    return other->rules.function == function && place < other->rules.places && other->rules.row(place, level);
  });
  static std::set<std::tuple<int, int, int>> missed;
  // The set keeps the log to one line for each missing level, however often it is asked for.
  if (!isOfAnother && missed.emplace(function, place, level).second)
    debugLog("the table lacks level ", level, ", place ", place, ", of feature ", function, ", ",
             equipment::Feature_Name(int(function)));
}

const On<equipment::Grown> told{[](const equipment::Grown& told) {
  const auto function = static_cast<FunctionId>(told.function());
  readGrown(told, levelsOf(function));
  PushMsg(told.errorcode());
  hasGrown(function, told.errorcode());
}};

}  // namespace

Cost costOf(std::string_view text) {
  const Pieces pair = Split(text, "-");
  return {pair[0], pair[1].integer()};
}

std::vector<Cost> costsOf(std::string_view text) {
  std::vector<Cost> costs;
  for (const Cell cost : Split(text, "|"))
    if (!cost.empty()) costs.push_back(costOf(cost));
  return costs;
}

const std::vector<const Growing*>& everyGrowing() { return all(); }
// Creates an empty entry for a feature that hasn't been told, so callers can read or write it
// without a check.
Levels& levelsOf(FunctionId function) { return (*levels)[function]; }

// The pointer is never removed, so a Growing must stay at its address until the program ends.
Growing::Growing(const GrowthRules& rules) : rules(rules) { all().push_back(this); }

int Growing::level(const LevelsOf& of, int place) const {
  const Levels& levels = of(rules.function);
  const auto found = levels.find(place);
  const int told = found == levels.end() ? 0 : found->second;
  // Keys from rules.places on hold other values, such as the count of pills, and must not be cut
  // to a level of the table.
  return place < rules.places ? known(place, told) : told;
}
int Growing::highest(int place) const {
  // Starts from the last answer instead of from 0. If that was 12 and the rows now end at 10, it
  // steps down to 10; if they end at 14, it climbs to 14.
  int& top = tops[place];
  while (top > 0 && !rules.row(place, top)) --top;  // `top` may have been found for a hero of another class
  while (rules.row(place, top + 1)) ++top;
  return top;
}

int Growing::known(int place, int level) const {
  if (level <= 0 || rules.row(place, level)) return level;
  tellMissing(rules.function, place, level);
  const int top = highest(place);
  // If the table has no level at all, the told one is returned unchanged.
  return top ? std::min(level, top) : level;
}

Attributes Growing::gives(int place, int level) const {
  const TableRow row = rules.row(place, level);
  if (!row) return {};
  Attributes attributes = rules.gives(row, PlayerPool.getHero()->job);
  boost(attributes, levelsOf);
  return attributes;
}
void Growing::boost(Attributes& attributes, const LevelsOf& of) const {
  constexpr int whole = 10'000;
  // Rounds up, so that a small value still gains something: 101 with a bonus of 500 gets (50500 +
  // 9999) / 10000 = 6.
  if (const std::int64_t boost = rules.boost ? rules.boost(of) : 0)
    for (auto& [type, value] : attributes) value += (value * boost + whole - 1) / whole;
}
Attributes Growing::total() const { return total(levelsOf, PlayerPool.getHero()->job); }
Attributes Growing::total(const LevelsOf& of, int job) const {
  // A copy, because the levels of 0 added below must not get into the stored ones.
  Levels levels = of(rules.function);
  if (rules.lasts && !rules.lasts(levels)) return {};
  // Some features give something before their first step. A server needn't tell levels of 0.
  for (int place = 0; place < rules.places && rules.row(place, 0); ++place) levels.try_emplace(place);
  Attributes sum;
  for (const auto& [place, level] : levels) {
    if (place < 0 || place >= rules.places) continue;
    // The best level ever reached replaces a lower present one: 3 now and 5 at best count as 5.
    const auto best = rules.best ? levels.find(rules.best + place) : levels.end();
    const int counts = best == levels.end() ? level : std::max(level, best->second);
    if (const TableRow row = rules.row(place, known(place, counts))) sum += rules.gives(row, job);
  }
  // The bonus has to come before the pills are added, since it doesn't apply to their attributes.
  boost(sum, of);
  return sum += fromPills(levels, job);
}

Attributes Growing::fromPills() const { return fromPills(levels(), PlayerPool.getHero()->job); }
Attributes Growing::fromPills(const Levels& levels, int job) const {
  constexpr const char* columns[] = {"单个资质丹战士属性", "单个资质丹法师属性", "单个资质丹道士属性"};
  const auto level = levels.find(0), used = levels.find(pills);
  // Features with several places take items whose attributes aren't in their rows.
  if (rules.places > 1 || level == levels.end() || used == levels.end()) return {};
  // The row tells what a single pill gives at the present level. The job picks the column, so it
  // must be 0, 1 or 2.
  Attributes each = getAttrsByStr(rules.row(0, known(0, level->second))[columns[job]]);
  for (auto& [type, value] : each) value *= used->second;
  return each;
}
int Growing::pillsAllowed() const {
  const TableRow now = rules.row(0, level());
  // There may be no row for level 0; the first level's row then tells the limit.
  return (now ? now : next())["资质丹使用数量"];
}

const Levels& Growing::levels() const { return levelsOf(rules.function); }
std::vector<Cost> Growing::costs(const Levels& levels, int place) const {
  const auto level = levels.find(place);
  // A price stands in the row of the level to be reached: from level 4, row 5 is read.
  const TableRow row = rules.row(place, level == levels.end() ? 1 : level->second + 1);
  if (!row) return {};
  return breaksThrough(levels) ? rules.breakthrough(row) : rules.costs(row);
}
// At level 10, a price for a breakthrough in row 11 makes this true until brokenThrough is told as
// 10. Then the usual price of level 11 applies.
bool Growing::breaksThrough(const Levels& levels) const {
  if (!rules.breakthrough || !levels.contains(0)) return false;
  const TableRow row = rules.row(0, levels.at(0) + 1);
  const auto last = levels.find(brokenThrough);
  return row && (last == levels.end() || last->second < levels.at(0)) && !rules.breakthrough(row).empty();
}
bool Growing::isOpen(int place) const {
  if (rules.unlocked && !rules.unlocked(place)) return false;
  // A condition that the feature doesn't set counts as met.
  return !rules.heroLevel || rules.heroLevel(next(place)) <= PlayerPool.getHero()->dwLevel;
}
bool Growing::canGrow(int place) const { return !full(place) && isOpen(place) && covered(costs(place)); }
bool Growing::canGrowAny() const {
  if (!FunctionOpen.GetbOpenByFunctionId(rules.function)) return false;
  for (int place = 0; place < rules.places; ++place)
    if (canGrow(place)) return true;
  return false;
}
