/*
 * Translates between the server's Grown message and the flat Levels map, in both directions. Two
 * tables drive it: one pairs single fields with keys, the other pairs whole maps with ranges of
 * keys. readGrown() and grownMessage() walk the same tables, so a new field needs just one row to
 * work both ways. Values are limited only while reading.
 */
#include "state/growing_messages.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "state/brewing.h"
#include "state/companions.h"
#include "state/cultivation.h"
#include "state/furnace.h"
#include "state/king_equipment.h"
#include "state/king_forging.h"
#include "state/magic_circles.h"
#include "state/powers.h"
#include "state/talents.h"
#include "state/wardrobe.h"
#include "state/weapon_souls.h"

namespace {

using equipment::Grown;
using ByPlace = google::protobuf::Map<std::int32_t, std::int32_t>;

// Values that aren't levels have fields of their own in the message. In Levels they have keys that aren't places.
constexpr FunctionId any = features::none;
constexpr int mostLevels = 1'000'000'000;  // whatever is told, the next level can be calculated
// One field and its key in Levels. A function of `any` makes the row apply to all features;
// otherwise the same key can mean something else in another feature.
struct Note {
  FunctionId function;
  int place;
  bool (Grown::*isTold)() const;
  std::int32_t (Grown::*read)() const;
  void (Grown::*write)(std::int32_t);
  int most = std::numeric_limits<int>::max();
};
// Takes all three accessors from one field name, so they can't be mixed up between fields.
#define NOTE(field) &Grown::has_##field, &Grown::field, &Grown::set_##field
const Note notes[] = {
    {any, pills, NOTE(pills)},
    {any, brokenThrough, NOTE(brokenthrough), mostLevels},
    {features::fashion, shownFashion, NOTE(shown)},
    {features::fashion, shownLook, NOTE(shownlook)},
    {features::fashion, trialEnd, NOTE(trialend)},
    {features::wings, shownWings, NOTE(shown)},
    {features::magicCircles, circleShown, NOTE(shown)},
    {features::officialRanks, salaryClaimed, NOTE(salarypaid)},
    {features::officialRanks, historyPoints, NOTE(merit)},
    {features::meridians, attemptMultiplier, NOTE(multiplier)},
    {features::dragonSoul, exchangesToday, NOTE(exchangestoday)},
    {features::dragonSoul, exchangedInAll, NOTE(exchangedinall)},
    {features::weaponTalents, pointsEarned, NOTE(talentpoints)},
    {features::furnace, cooledAt, NOTE(cooledat)},
    {features::brewing, wineInUse, NOTE(wineinuse)},
    {features::brewing, breweryOpen, NOTE(breweryopen)},
};
#undef NOTE

constexpr int affixLines = kingSlots * mostAffixLines;

// Likewise, the values that a feature has for each of its places. The levels themselves come last.
struct Series {
  FunctionId function;
  int first, count;
  const ByPlace& (Grown::*read)() const;
  ByPlace* (Grown::*change)();
  // The distance between neighbouring keys. With 2, two series can share a range: affixes take the
  // even offsets and rolledaffixes the odd ones.
  int step = 1;

  // With first 10, count 3 and step 2 it holds 10, 12 and 14; 13 fails the remainder and 16 the
  // range. The unlimited series of levels doesn't overflow here because it starts at 0 with a step
  // of 1.
  bool holds(int place) const { return place >= first && place < first + count * step && (place - first) % step == 0; }
};
#define SERIES(field) &Grown::field, &Grown::mutable_##field
// The order matters to grownMessage(), which takes the first match. The last row holds nearly
// every key from 0 on, so placed earlier it would claim progress and affixes as levels.
const Series series[] = {
    {features::fashion, gathered, 1, SERIES(progress)},
    {features::partner, gathered, 1, SERIES(progress)},
    {features::meridians, gathered, 1, SERIES(progress)},
    {features::weaponSouls, soulPlaces, soulPlaces, SERIES(progress)},
    {features::kingCasting, castProgress, kingSlots, SERIES(progress)},
    {features::magicCircles, circleProgress, circleTypes + 1, SERIES(progress)},
    {features::magicCircles, eyeOf(0), circleTypes + 1, SERIES(eyes)},
    {features::kingCasting, castStages, kingSlots, SERIES(stages)},
    {features::blessing, highestEver, 2, SERIES(highest)},
    {features::partner, skillPlace, partnerSkillSlots, SERIES(skills)},
    {features::partner, skillLevelPlace, partnerSkillSlots, SERIES(skilllevels)},
    {features::kingForging, affixPlace(0, 0), affixLines, SERIES(affixes), 2},
    {features::kingForging, affixPlace(0, 0) + 1, affixLines, SERIES(rolledaffixes), 2},
    {any, 0, std::numeric_limits<int>::max(), SERIES(levels)},
};
#undef SERIES

// Messages name a place by the same number as the request that raises it.
int nameOf(FunctionId function, int place) {
  if (function == features::weaponSouls) return place < soulPlaces ? soulPositions[place] : -1;
  // The comparison adds 1 for the two features whose places are numbered from 1 in messages.
  return place + (function == features::blessing || function == features::battlePatterns);
}
// The reverse of nameOf(). For blessing, name 3 is place 2, and name 0 is no place.
std::optional<int> placeNamed(FunctionId function, int name) {
  const int first = nameOf(function, 0);
  if (function != features::weaponSouls) return name < first ? std::nullopt : std::optional(name - first);
  const auto found = std::ranges::find(soulPositions, name);
  return found == std::end(soulPositions) ? std::nullopt : std::optional(static_cast<int>(found - soulPositions));
}

template <class Entry>
bool belongsTo(const Entry& entry, FunctionId function) {
  return entry.function == any || entry.function == function;
}

}  // namespace

// Changes only what the message contains; other keys keep their values. Single fields count only
// if they were set, so a 0 that was told differs from a field left out.
void readGrown(const Grown& told, Levels& levels) {
  const auto function = static_cast<FunctionId>(told.function());
  for (const Note& note : notes)
    if (belongsTo(note, function) && (told.*note.isTold)()) levels[note.place] = std::clamp((told.*note.read)(), 0, note.most);
  for (const Series& entry : series) {
    if (!belongsTo(entry, function)) continue;
    // Names outside the series are dropped, as they would land on keys of another series. Name 3
    // in rolledaffixes is stored 3 * 2 keys after the first.
    for (const auto& [name, value] : (told.*entry.read)())
      if (const std::optional<int> place = placeNamed(function, name); place && *place < entry.count)
        levels[entry.first + *place * entry.step] = std::clamp(value, 0, mostLevels);  // -1 can mean that there is none
  }
}

Grown grownMessage(FunctionId function, const Levels& levels) {
  Grown told;
  told.set_function(static_cast<equipment::Feature>(function));
  for (const auto& [place, value] : levels) {
    // Single values are looked up before the series, because the series of levels would also
    // accept keys such as those of pills and brokenThrough.
    const auto note = std::ranges::find_if(
        notes, [&, at = place](const Note& known) { return known.place == at && belongsTo(known, function); });
    if (note != std::end(notes)) {
      (told.*note->write)(value);
      continue;
    }
    const auto entry = std::ranges::find_if(
        series, [&, at = place](const Series& known) { return belongsTo(known, function) && known.holds(at); });
    // Keys that no row holds, such as negative ones, are left out of the message.
    if (entry == std::end(series)) continue;  // a damaged file can contain any key
    (*(told.*entry->change)())[nameOf(function, (place - entry->first) / entry->step)] = value;
  }
  return told;
}
