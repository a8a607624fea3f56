// Peak levels, points and seals, the awakening, the god weapon with its talents, and magic circles in the practice world.
#include "state/peak.h"

#include <algorithm>

#include "base/globals.h"
#include "base/random.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/disordered_realm.h"
#include "practice/growing.h"
#include "practice/player.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"
#include "state/magic_circles.h"
#include "state/quests.h"
#include "state/talents.h"

namespace {

// Both ways of counting talent points rest on this number: operate grants one when the weapon
// reaches a multiple of it, and giveBackPoints divides the weapon's level by it. Level 86 makes 86
// / 10 = 8, which is the value that atFirst sets for pointsEarned.
constexpr int levelsForPoint = 10;

// The inner keys are places among the levels of a feature, but not each value is a level:
// pointsEarned holds a count, circleProgress + 1 what circle 1 has gathered, and circleShown the
// type of the circle on show.
const std::map<const Growing*, std::map<int, int>> atFirst{
    {&peakAwakening, {{0, 4}, {1, 3}, {2, 3}, {3, 2}, {4, 3}, {5, 2}, {6, 2}, {7, 1}}},
    {&godWeapon, {{0, 86}, {1, 3}, {2, 1}, {3, 2}, {pointsEarned, 8}}},
    {&magicCircles,
     {{1, 12}, {2, 5}, {3, 2}, {eyeOf(1), 3}, {eyeOf(2), 1}, {eyeOf(3), 1}, {circleProgress + 1, 140}, {circleShown, 1}}},
};

// Tries to gain one peak level. The costs are paid before the roll, so a failed attempt has been
// paid for as well. At a success rate of 2500, a roll of 2500 succeeds and 2501 fails.
void climb(Player& player, bool withStones) {
  const int level = levelIn(player.character, peakLevel) + 1;
  const TableRow step = peakLevel.rules.row(0, level);
  const BreakthroughStones stones = stonesForNextPeak(step);
  // Where the step asks for no stones, the wish to use them changes nothing and the roll still
  // decides.
  const bool sure = withStones && stones.count > 0;
  std::vector<Cost> costs = costsOf(player, peakLevel, 0);
  if (sure) costs.push_back({stones.item, stones.count});
  const Refusal refusal = step ? pay(player, costs) : Refusal::atTheTop;
  if (refusal != Refusal::none) return tellGrown(player, peakLevel, refusal);
  if (!sure && randomNumber(1, 10'000) > step["成功率"]) return tellGrown(player, peakLevel, Refusal::attemptFailed);
  levelsOf(player, peakLevel)[0] = level;
  logic::HeroRecord hero;
  hero.set_peaklevel(level);
  player.alters(hero);
  tellGrown(player, peakLevel);
}

// Keeps no points itself: what is placed lives in the character's grown values, and the totals are
// worked out whenever they are needed. The constructor gives `this` to callbacks, so the object
// must neither move nor die before them.
class Points {
 public:
  explicit Points(Player& player) : player(player) {
    eachDay(player, [this] {
      for (const PeakPointType type : {EPPT_NORMAL, EPPT_SEASON}) tell(type);
    });
    // The season total follows the floors of the realm, which this class doesn't change, so it has
    // to be watched. The normal total follows the peak level, and the handler of PeakLevelUp tells
    // it.
    tellWhenever(player, [this] { return total(EPPT_SEASON); }, [this] { tell(EPPT_SEASON); });
    tellSeals();
  }

  // Adds the requested points to those already placed: 2 more on a vein with 5 make 7. All checks
  // run on a copy, so a refusal halfway through the request leaves the saved points as they were.
  Refusal place(const dungeons::SetPeakPoints& request) {
    const PeakPointType type{request.pointtype() == EPPT_SEASON ? EPPT_SEASON : EPPT_NORMAL};
    const std::vector<TableRow> veins = veinsOf(type);
    std::map<int, int> wanted = placed(type);
    int sum = 0;
    for (const auto& more : request.placed()) {
      if (more.itemid() < 0 || more.itemid() >= std::ssize(veins) || more.itemcount() < 1) return Refusal::notPossible;
      const int most = veins[more.itemid()]["属性上限"];
      int& count = wanted[more.itemid()];
      count += more.itemcount();
      // A limit of 0 in the table means that the vein has none.
      if (most && count > most) return Refusal::atTheTop;
    }
    // The same map holds the moment of the last reset under resetAt, which must not be summed as
    // points. With {0: 5, 3: 2, 100: moment}, the sum is 7.
    for (const auto& [vein, count] : wanted) sum += vein < resetAt ? count : 0;
    if (sum > total(type)) return Refusal::pointsShort;
    placed(type) = wanted;
    tell(type);
    return Refusal::none;
  }
  Refusal reset(PeakPointType type) {
    if (resetsToday(type) >= globalValue(Global::peakResetsPerDay)) return Refusal::doneToday;
    ++resetsToday(type);
    // Replacing the whole map frees all points at once. Nothing has to be paid back, because the
    // total never went down when points were placed.
    placed(type) = {{resetAt, static_cast<std::uint32_t>(systemTime())}};
    tell(type);
    return Refusal::none;
  }
  void seal(const dungeons::SetPeakSeal& request) {
    player.character.grown["seals"][request.skillid()] = request.sealid();
    tellSeals();
  }
  void tell(PeakPointType type) {
    dungeons::PeakPoints told;
    told.set_pointtype(type);
    told.set_total(total(type));
    for (std::size_t vein = 0; vein < veinsOf(type).size(); ++vein) told.add_placed(placed(type)[static_cast<int>(vein)]);
    // This is a reference into the saved map, so the correction below is kept, not just sent.
    // Without an earlier reset, the lookup creates the entry with 0.
    std::uint32_t& reset = asMoment(placed(type)[resetAt]);
    reset = std::min(reset, static_cast<std::uint32_t>(systemTime()));  // the device's clock may have been ahead
    told.set_lastresettick(reset);
    told.set_resetdaily(resetsToday(type));
    player.reply(told);
  }

 private:
  // Shares the map with the vein numbers, so these must stay below it.
  static constexpr int resetAt = 100;
  int& resetsToday(PeakPointType type) { return doneToday(player.character, "peak resets")[type]; }
  std::map<int, int>& placed(PeakPointType type) {
    return player.character.grown[type == EPPT_SEASON ? "season points" : "peak points"];
  }
  int total(PeakPointType type) const {
    constexpr int forEachFloor = 3;
    return type == EPPT_SEASON ? forEachFloor * floorsOfRealm(player.character)
                               : int(mydb_peakexp_tbl[levelIn(player.character, peakLevel)]["可用巅峰点数"]);
  }
  void tellSeals() const {
    dungeons::PeakSeals told;
    told.mutable_fuyinselect()->insert(player.character.grown["seals"].begin(), player.character.grown["seals"].end());
    player.reply(told);
  }

  Player& player;
};

// Only opttype 2 reads parm1, which then picks a talent from 1 to allTalents; other requests raise
// the weapon itself at place 0.
void operate(Player& player, const dungeons::stShenBingOpt& request) {
  const int place = request.opttype() == 2 ? request.parm1() : 0;
  if (place < 0 || place > allTalents) return;
  const Refusal refusal = raise(player, godWeapon, place);
  // The level is read after the raise, so reaching 90 brings a point and reaching 91 doesn't.
  if (refusal == Refusal::none && place == 0 && levelsOf(player, godWeapon)[0] % levelsForPoint == 0)
    reward(player, {{GRT_TALENTPOINT}});
  tellGrown(player, godWeapon, refusal);
}

// One map holds everything about the circles: levels under their type, progress under
// circleProgress + type, and the circle on show under circleShown.
void operate(Player& player, const dungeons::stFaZhenOperate& request) {
  const int type = request.ntype();
  if (type < 1 || type > circleTypes) return;
  std::map<int, int>& levels = levelsOf(player, magicCircles);
  Refusal refusal = Refusal::none;
  switch (CircleOperation{request.noptype()}) {
    case CircleOperation::cultivate: {
      const TableRow next = magicCircles.rules.row(type, levels[type] + 1);
      refusal = next ? pay(player, costsOf(player, magicCircles, type)) : Refusal::atTheTop;
      if (refusal != Refusal::none) break;
      int& gathered = levels[circleProgress + type];
      gathered += static_cast<int>(next["单次经验"]);
      // Progress beyond the threshold is dropped. With 140 gathered, 20 for each payment and a
      // threshold of 150, the sum of 160 becomes 0 and the level rises by one.
      if (gathered >= next["升级经验"]) {
        gathered = 0;
        ++levels[type];
      }
      break;
    }
    case CircleOperation::raiseEye:
      refusal = raise(player, circleEyes, eyeOf(type));
      if (refusal == Refusal::none) levels[type] = std::max(levels[type], 1);  // an active circle has the level that was offered
      break;
    // Showing the circle that is already on show hides it, and 0 stands for none.
    case CircleOperation::show: levels[circleShown] = levels[circleShown] == type ? 0 : type;
  }
  tellGrown(player, magicCircles, refusal);
}

// Saved heroes may have paid points for higher levels of a talent, too, which now only cost books. What quests had brought wasn't
// counted as earned.
void giveBackPoints(Player& player) {
  PracticeCharacter& character = player.character;
  const Levels& levels = levelsIn(character, godWeapon);
  std::int64_t earned = levelAt(levels, 0) / levelsForPoint;
  for (const auto& [quest, state] : character.quests)
    if (state == QUESTFINISH)
      for (const auto& [item, count] : questRewards(quest, character.job)) earned += item == GRT_TALENTPOINT ? count : 0;
  // Passes on the difference, not the sum: 12 points reckoned against 8 recorded give 4, and equal
  // numbers give 0.
  countEarned(player, godWeapon, pointsEarned, earned - levelAt(levels, pointsEarned));

  // Subtracts the price in points of each talent level that the character has. With 12 earned and
  // levels that cost 1, 1 and 2, 8 must be left.
  std::int64_t unspent = levelAt(levels, pointsEarned);
  for (int talent = 1; talent <= allTalents; ++talent)
    for (int level = 1; level <= levelAt(levels, talent); ++level)
      unspent -= int(talentRow(character.job, talent, level)["需要消耗天赋点数"]);
  std::int64_t& held = character.resources[GRT_TALENTPOINT];
  // Only ever raises what the character holds: with 5 unspent, 2 held become 5, while 7 stay 7.
  held = std::max(held, unspent);
}

const Feature peak{[](Player& player) {
  // The starting levels must come before giveBackPoints, which reckons with the levels of the god
  // weapon.
  for (const auto& [feature, levels] : atFirst) startGrowing(player, *feature, levels);
  giveBackPoints(player);
  tellGrown(player, peakLevel);
  // The handlers below share ownership. Without their copies, the object would be gone at the end
  // of this function, while the callbacks from its constructor still point to it.
  const auto points = std::make_shared<Points>(player);
  player.on<dungeons::PeakLevelUp>([&player, points](const dungeons::PeakLevelUp& request) {
    climb(player, request.usestones());
    // A new peak level can change the normal total, so it is told again, even after a refused or
    // failed attempt.
    points->tell(EPPT_NORMAL);
  });
  player.on<dungeons::SetPeakPoints>([points](const auto& request) { return points->place(request); });
  player.on<dungeons::ResetPeakPoints>([points](const dungeons::ResetPeakPoints& request) {
    return points->reset(request.pointtype() == EPPT_SEASON ? EPPT_SEASON : EPPT_NORMAL);
  });
  player.on<dungeons::SetPeakSeal>([points](const dungeons::SetPeakSeal& request) { points->seal(request); });
  player.on<dungeons::AwakenStation>([&player](const dungeons::AwakenStation& request) {
    const int position = request.position();
    if (position < 0 || position > peakSpirit) return;
    tellGrown(player, peakAwakening, raise(player, peakAwakening, position));
  });
  player.on<dungeons::stShenBingOpt>([&player](const dungeons::stShenBingOpt& request) { operate(player, request); });
  player.on<dungeons::stFaZhenOperate>([&player](const dungeons::stFaZhenOperate& request) { operate(player, request); });
}};

}  // namespace
