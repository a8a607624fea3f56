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
constexpr int any = equipment::NO_FEATURE;
constexpr int mostLevels = 1'000'000'000;  // whatever is told, the next level can be calculated
struct Note {
  int function, place;
  bool (Grown::*isTold)() const;
  std::int32_t (Grown::*read)() const;
  void (Grown::*write)(std::int32_t);
  int most = std::numeric_limits<int>::max();
};
#define NOTE(field) &Grown::has_##field, &Grown::field, &Grown::set_##field
const Note notes[] = {
    {any, pills, NOTE(pills)},
    {any, brokenThrough, NOTE(brokenthrough), mostLevels},
    {equipment::FASHION, shownFashion, NOTE(shown)},
    {equipment::FASHION, shownLook, NOTE(shownlook)},
    {equipment::FASHION, trialEnd, NOTE(trialend)},
    {equipment::WINGS, shownWings, NOTE(shown)},
    {equipment::MAGIC_CIRCLES, circleShown, NOTE(shown)},
    {equipment::OFFICIAL_RANK, salaryClaimed, NOTE(salarypaid)},
    {equipment::OFFICIAL_RANK, historyPoints, NOTE(merit)},
    {equipment::MERIDIANS, attemptMultiplier, NOTE(multiplier)},
    {equipment::DRAGON_SOUL, exchangesToday, NOTE(exchangestoday)},
    {equipment::DRAGON_SOUL, exchangedInAll, NOTE(exchangedinall)},
    {equipment::GOD_WEAPON, pointsEarned, NOTE(talentpoints)},
    {equipment::FURNACE, cooledAt, NOTE(cooledat)},
    {equipment::BREWING, wineInUse, NOTE(wineinuse)},
    {equipment::BREWING, breweryOpen, NOTE(breweryopen)},
};
#undef NOTE

// Likewise, the values that a feature has for each of its places. The levels themselves come last.
struct Series {
  int function, first, count;
  const ByPlace& (Grown::*read)() const;
  ByPlace* (Grown::*change)();
  int step = 1;

  bool holds(int place) const { return place >= first && place < first + count * step && (place - first) % step == 0; }
};
#define SERIES(field) &Grown::field, &Grown::mutable_##field
const Series series[] = {
    {equipment::FASHION, gathered, 1, SERIES(progress)},
    {equipment::PARTNER, gathered, 1, SERIES(progress)},
    {equipment::MERIDIANS, gathered, 1, SERIES(progress)},
    {equipment::WEAPON_SOULS, soulPlaces, soulPlaces, SERIES(progress)},
    {equipment::KING_SLOTS, castProgress, kingSlots, SERIES(progress)},
    {equipment::MAGIC_CIRCLES, circleProgress, circleTypes + 1, SERIES(progress)},
    {equipment::MAGIC_CIRCLES, eyeOf(0), circleTypes + 1, SERIES(eyes)},
    {equipment::KING_SLOTS, castStages, kingSlots, SERIES(stages)},
    {equipment::BLESSING, highestEver, 2, SERIES(highest)},
    {equipment::PARTNER, skillPlace, partnerSkillSlots, SERIES(skills)},
    {equipment::PARTNER, skillLevelPlace, partnerSkillSlots, SERIES(skilllevels)},
    {equipment::KING_FORGE, affixPlace(0, 0), kingSlots* mostAffixLines, SERIES(affixes), 2},
    {equipment::KING_FORGE, affixPlace(0, 0) + 1, kingSlots* mostAffixLines, SERIES(rolledaffixes), 2},
    {any, 0, std::numeric_limits<int>::max(), SERIES(levels)},
};
#undef SERIES

// Messages name a place by the same number as the request that raises it.
int nameOf(int function, int place) {
  if (function == equipment::WEAPON_SOULS) return place < soulPlaces ? soulPositions[place] : -1;
  return place + (function == equipment::BLESSING || function == equipment::BATTLE_PATTERNS);
}
std::optional<int> placeNamed(int function, int name) {
  const int first = nameOf(function, 0);
  if (function != equipment::WEAPON_SOULS) return name < first ? std::nullopt : std::optional(name - first);
  const auto found = std::ranges::find(soulPositions, name);
  return found == std::end(soulPositions) ? std::nullopt : std::optional(static_cast<int>(found - soulPositions));
}

template <class Entry>
bool belongsTo(const Entry& entry, int function) {
  return entry.function == any || entry.function == function;
}

}  // namespace

void readGrown(const Grown& told, Levels& levels) {
  const int function = told.function();
  for (const Note& note : notes)
    if (belongsTo(note, function) && (told.*note.isTold)()) levels[note.place] = std::clamp((told.*note.read)(), 0, note.most);
  for (const Series& entry : series) {
    if (!belongsTo(entry, function)) continue;
    for (const auto& [name, value] : (told.*entry.read)())
      if (const std::optional<int> place = placeNamed(function, name); place && *place < entry.count)
        levels[entry.first + *place * entry.step] = std::clamp(value, 0, mostLevels);  // -1 can mean that there is none
  }
}

Grown grownMessage(int function, const Levels& levels) {
  Grown told;
  told.set_function(static_cast<equipment::Feature>(function));
  for (const auto& [place, value] : levels) {
    const auto note = std::ranges::find_if(
        notes, [&, at = place](const Note& known) { return known.place == at && belongsTo(known, function); });
    if (note != std::end(notes)) {
      (told.*note->write)(value);
      continue;
    }
    const auto entry = std::ranges::find_if(
        series, [&, at = place](const Series& known) { return belongsTo(known, function) && known.holds(at); });
    if (entry == std::end(series)) continue;  // a damaged file can contain any key
    (*(told.*entry->change)())[nameOf(function, (place - entry->first) / entry->step)] = value;
  }
  return told;
}
