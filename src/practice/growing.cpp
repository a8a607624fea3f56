// The features in which characters grow step by step.
#include <algorithm>

#include "base/classes.h"
#include "base/globals.h"
#include "base/random.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/growing.h"
#include "practice/today.h"
#include "proto/activities.pb.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "proto/logic.pb.h"
#include "proto/pet.pb.h"
#include "state/cards.h"
#include "state/cultivation.h"
#include "state/growing_messages.h"
#include "state/growth_total.h"
#include "state/inscriptions.h"
#include "state/peak.h"
#include "state/protection.h"
#include "state/refine.h"
#include "state/wardrobe.h"

namespace {

const Table mydb_qianghuabuwei_tbl{"qianghuabuwei"};  // by position: what each level of enhancing it gives
const TableIndex veins{mydb_dragun_tbl, {"job", "index"}};

// The levels of a veteran.
const std::map<const Growing*, std::map<int, int>> atFirst{
    {&innerPower, {{0, 16}, {pills, 3}}},
    {&meridians, {{0, 11}, {gathered, 60}}},
    {&reincarnation, {{0, 16}}},
    {&officialRank, {{0, 4}, {historyPoints, 104'000}}},
    {&dragonSoul, {{0, 3}, {pills, 1}}},
    {&gems, {{0, 12}, {1, 11}, {2, 8}, {4, 7}, {5, 5}, {16, 9}, {20, 3}}},
    {&stars, {{0, 3}, {1, 2}, {4, 5}}},
    {&holyPrayer, {{0, 3}, {1, 2}}},
    {&battlePatterns, {{0, 2}, {1, 2}, {2, 2}, {3, 1}, {4, 3}, {5, 1}}},
    {&luck, {{0, 2}, {1, 1}, {2, 3}, {3, 1}}},
};

// The chance is in percent: 0 never succeeds, 100 always does.
bool succeeds(int chance) { return randomNumber(1, 100) <= chance; }

void tellGems(Player& player) {
  dungeons::stPlayerGemUpdate told;
  for (const auto& [place, level] : levelsOf(player, gems)) {
    dungeons::PlayerGem& gem = *told.add_infos();
    gem.set_pos(place / gemSockets);
    gem.set_index(place % gemSockets);
    gem.set_lev(level);
  }
  player.reply(told);
}

Refusal raiseGem(Player& player, const dungeons::stQueryGem& query) {
  // Both parts are checked on their own, since a socket that is too high would otherwise name a
  // gem of the next position.
  if (query.pos() < 0 || query.pos() >= gemPositions || query.index() < 0 || query.index() >= gemSockets)
    return Refusal::notPossible;
  const int place = query.pos() * gemSockets + query.index();
  const std::vector<Cost> costs = costsOf(player, gems, place);
  dungeons::stQueryGemRet result;
  result.set_pos(query.pos());
  result.set_index(query.index());
  if (costs.empty()) return Refusal::atTheTop;
  // The reply has its own codes: 6 if gold is short, 7 for any other refusal. So the method
  // returns none after sending it, and the level sent is the one after the attempt.
  if (held(player.character, GRT_GOLD) < costs[0].needed) result.set_thecode(6);
  else if (raise(player, gems, place) != Refusal::none) result.set_thecode(7);
  result.set_lev(levelIn(player.character, gems, place));
  player.reply(result);
  return Refusal::none;
}

void growMeridians(Player& player) {
  std::map<int, int>& levels = levelsOf(player, meridians);
  // Six of the ten entries are 1, two are 2, one is 5 and one is 10. The price is paid once,
  // whatever the multiplier.
  constexpr int times[] = {1, 1, 1, 1, 1, 1, 2, 2, 5, 10};
  const int multiplier = anyOf(times);
  const Refusal refusal = attempt(player, meridians, multiplier);
  if (refusal == Refusal::none) levels[attemptMultiplier] = multiplier;
  tellGrown(player, meridians, refusal);
}

// Tracks count from 1 in the request and from 0 in the levels. The request names the level it
// wants, which must be the next one, so a repeated request can't pay for a further step once the
// first has succeeded.
void bless(Player& player, const dungeons::Bless& request) {
  const int track = request.track() - 1;
  std::map<int, int>& levels = levelsOf(player, luck);
  if (track < 0 || track > 1 || request.level() != levels[track] + 1) return tellGrown(player, luck, Refusal::notPossible);
  const TableRow step = luck.rules.row(track, request.level());
  const Refusal refusal = step ? pay(player, costsOf(player, luck, track)) : Refusal::atTheTop;
  if (refusal != Refusal::none) return tellGrown(player, luck, refusal);
  // The price is gone even if the attempt fails. A failure on track 0 also costs a level in 40 of
  // 100 cases: with a chance of success of 50 percent, that's 20 percent of all attempts. The
  // highest level ever reached stays as it is.
  if (succeeds(step["成功率文字"])) levels[highestEver + track] = std::max(++levels[track], levels[highestEver + track]);
  else if (track == 0 && levels[0] > 0 && succeeds(40)) --levels[0];
  tellGrown(player, luck);
}

void raiseStar(Player& player, int position) {
  if (position < 0 || position > 7) return tellGrown(player, stars, Refusal::notPossible);
  const TableRow step = stars.rules.row(position, levelIn(player.character, stars, position) + 1);
  const Refusal refusal = step ? pay(player, costsOf(player, stars, position)) : Refusal::atTheTop;
  if (refusal != Refusal::none) return tellGrown(player, stars, refusal);
  // The table gives the chance in hundredths of a percent: 5,000 becomes 50. Failing takes the
  // price but no star.
  if (succeeds(static_cast<int>(step["成功概率"]) / 100)) ++levelsOf(player, stars)[position];
  tellGrown(player, stars);
}

void promote(Player& player) {
  std::map<int, int>& levels = levelsOf(player, officialRank);
  const TableRow next = officialRank.rules.row(0, levels[0] + 1);
  // The merits are a threshold and aren't spent here, so they count for later ranks too.
  if (!next || levels[historyPoints] < next["升官所需历史功勋"])
    return tellGrown(player, officialRank, next ? Refusal::notPossible : Refusal::atTheTop);
  ++levels[0];
  tellGrown(player, officialRank);
}

void tellRank(Player& player, Refusal refusal = Refusal::none) {
  // The mark of the day is copied into the levels, since only these go into the message.
  levelsOf(player, officialRank)[salaryClaimed] = doneToday(player.character, "salary")[0];
  tellGrown(player, officialRank, refusal);
}

void paySalary(Player& player) {
  // Marks the day and asks for its former mark in one step, so a second claim on the same day is
  // refused before anything is paid.
  if (std::exchange(doneToday(player.character, "salary")[0], 1)) return tellRank(player, Refusal::doneToday);
  // The salary is written as two amounts: "50|20000" gives 50 of GRT_YB and 20,000 of GRT_GOLD.
  const std::string salary = officialRank.rules.row(0, levelIn(player.character, officialRank))["每日俸禄"];
  reward(player, {{GRT_YB, Split(salary, "|")[0]}, {GRT_GOLD, Split(salary, "|")[1]}});
  tellRank(player);
}

// Yin and yang has the lowest level of the others, once all of these are active.
void raiseYinYang(std::map<int, int>& steps) {
  constexpr int yinYang = 5;
  // Steps and levels differ: a step is a row of the table, and its column says which level it
  // belongs to. So yin and yang may need several steps until its level matches.
  const auto levelOf = [&](int pattern) { return int(battlePatterns.rules.row(pattern, steps[pattern])["等级"]); };
  const int lowest = std::min({levelOf(0), levelOf(1), levelOf(2), levelOf(3), levelOf(4)});
  const bool allAreActive = steps[0] && steps[1] && steps[2] && steps[3] && steps[4];
  while (allAreActive && levelOf(yinYang) < lowest && battlePatterns.rules.row(yinYang, steps[yinYang] + 1)) ++steps[yinYang];
}
void raisePattern(Player& player, int type) {
  // Types 1 to 5 are patterns 0 to 4. Yin and yang, pattern 5, can't be asked for, as it only
  // follows the others.
  if (type < 1 || type > 5) return tellGrown(player, battlePatterns, Refusal::notPossible);
  const Refusal refusal = raise(player, battlePatterns, type - 1);
  raiseYinYang(levelsOf(player, battlePatterns));
  tellGrown(player, battlePatterns, refusal);
}

void pray(Player& player, int position) {
  if (position < 0 || position > 3) return tellGrown(player, holyPrayer, Refusal::notPossible);
  tellGrown(player, holyPrayer, raise(player, holyPrayer, position));
}

int& soulExchanges(Player& player) { return doneToday(player.character, "dragon soul")[0]; }
void tellSoul(Player& player) {
  levelsOf(player, dragonSoul)[exchangesToday] = soulExchanges(player);
  tellGrown(player, dragonSoul);
}

// Below the highest level, the hero gives up one level for dragon soul; at the highest, he pays
// experience by his peak level instead. Every refusal comes before the count of exchanges and the
// total, which therefore grow only by exchanges that took place.
void exchangeForDragonSoul(Player& player) {
  PracticeCharacter& character = player.character;
  std::map<int, int>& levels = levelsOf(player, dragonSoul);
  int gain = exp_table_index(character.level, character.job)["降级兑换龙魂"];
  if (character.level >= globalValue(Global::highestLevel)) {
    const TableRow price = mydb_peakexp_tbl[levelIn(player.character, peakLevel)];
    const Refusal refusal = price ? charge(player, {{GRT_EXP, price["兑换龙魂消耗"]}}) : Refusal::notPossible;
    if (refusal != Refusal::none) return tellGrown(player, dragonSoul, refusal);
    gain = price["获得龙魂"];
  } else if (gain > 0) {
    --character.level;
  } else {
    return tellGrown(player, dragonSoul, Refusal::notPossible);
  }
  ++soulExchanges(player);
  levels[exchangedInAll] += gain;
  reward(player, {{GRT_LONGHUN, gain}});
  tellSoul(player);
}

const Feature growing{[](Player& player) {
  // In earlier versions, the first step of yin and yang was its level 1.
  if (std::map<int, int>& patterns = levelsOf(player, battlePatterns); !patterns.empty()) raiseYinYang(patterns);
  // Levels that are already there stay. Yin and yang is raised above only for patterns that aren't
  // empty: it reads steps with [], which would add entries, and startGrowing() would then take the
  // feature for begun.
  for (const auto& [feature, levels] : atFirst) startGrowing(player, *feature, levels);
  tellGems(player);
  eachDay(player, [&player] {
    tellRank(player);
    tellSoul(player);
  });

  // For features with a single track at place 0. The handler keeps a reference to the feature, so
  // only one that outlives the player's handlers may be passed.
  const auto raises = [&player](const Growing& feature) {
    return [&player, &feature](const auto&) { tellGrown(player, feature, raise(player, feature, 0)); };
  };
  player.on<logic::GrowInnerPower>(raises(innerPower));
  player.on<logic::Reincarnate>(raises(reincarnation));
  player.on<logic::GrowDragonSoul>(raises(dragonSoul));
  player.on<logic::ExchangeDragonSoul>([&player](const auto&) { exchangeForDragonSoul(player); });
  player.on<about_pet_pb::GrowMeridians>([&player](const auto&) { growMeridians(player); });
  player.on<activities::Promotion>([&player](const auto&) { promote(player); });
  player.on<activities::DailySalary>([&player](const auto&) { paySalary(player); });
  player.on<dungeons::stQueryGem>([&player](const dungeons::stQueryGem& query) { return raiseGem(player, query); });
  player.on<dungeons::stSEGlyphUpgrade>(
      [&player](const dungeons::stSEGlyphUpgrade& upgrade) { raisePattern(player, upgrade.ntype()); });
  player.on<activities::stHolyWishUP>([&player](const activities::stHolyWishUP& wish) { pray(player, wish.hwpos()); });
  player.on<dungeons::Bless>([&player](const dungeons::Bless& request) { bless(player, request); });
  player.on<equipment::StarUp>([&player](const equipment::StarUp& up) { raiseStar(player, up.position()); });
  // The handlers below keep this reference, so the entry must stay in the map as long as they do.
  int& afterImage = player.character.grown["after-image"][0];
  const auto tellAfterImage = [&player, &afterImage] {
    equipment::AfterImageSet set;
    set.set_on(afterImage);
    player.reply(set);
  };
  tellAfterImage();
  player.on<equipment::AfterImage>([&player, &afterImage, tellAfterImage](const equipment::AfterImage& request) {
    constexpr int wanted = 21;  // stars on each position
    for (int position = 0; position < stars.rules.places; ++position)
      if (levelIn(player.character, stars, position) < wanted && request.on()) return Refusal::notPossible;
    afterImage = request.on();
    tellAfterImage();
    return Refusal::none;
  });
}};

// The bonus for the sum of all gem levels, and that of seal stones.
Attributes gemBonus(Levels levels, int job) {
  // The stones share the map with the gems. They are taken out of the copy first, so that their
  // number isn't added to the gem levels.
  const int stones = std::exchange(levels[pills], 0);
  int sum = 0;
  for (const auto& [place, level] : levels) sum += level;
  // Whole steps count: a sum of 55 with 10 levels a step gives row 5. The minimum of 1 prevents a
  // division by zero.
  Attributes bonus = classAttributes(mydb_gemextattr_tbl[sum / std::max<int>(1, globalValue(Global::gemStepsPerBonus))], job);
  return bonus += classAttributes(mydb_gemstore_stone_tbl[stones], job);
}

// Stages count from 1, and 0 means that the suit gives nothing yet. Only the entry of the stage
// reached is added, not those below it.
Attributes ofCardSuits(const Levels& levels, int job) {
  Attributes sum;
  for (int type = 0; type < cardTypes(); ++type)
    if (const CardSuit suit = suitOf(type, levels); suit.stage > 0) sum += classAttributes(suit.stages[suit.stage - 1], job);
  return sum;
}

Attributes ofWardrobe(const Levels& tiers, int job) {
  Attributes sum;
  // A row counts only if its tier is exactly the one reached for its suit and number of pieces, so
  // lower tiers add nothing. Rows for other numbers of pieces are judged by themselves.
  for (const TableRow bonus : mydb_yiguitaozhuang_tbl)
    if (bonus["阶"] == tierOfSuit(bonus["套装ID"], bonus["件数"], tiers))
      sum += getAttrsByStr(bonus[columnOfClass("战士套装属性", job)]);
  return sum;
}

// Before a feature opens, it gives nothing, unless the hero has already been higher and grown in it.
bool hasBegun(const Growing& feature, const Levels& levels, int heroLevel) {
  // Keys from rules.places on aren't levels, so what is counted there doesn't show growth.
  return heroLevel >= mydb_functionopen_tbl[feature.rules.function]["开启等级|dwOpenLevel"] ||
         std::ranges::any_of(levels, [&](const auto& entry) { return entry.first < feature.rules.places && entry.second > 0; });
}

Attributes ofPeakPoints(PeakPointType type, const Levels& placed, int job) {
  Attributes sum;
  const std::vector<TableRow> veins = veinsOf(type);
  for (const auto& [place, count] : placed)
    if (place >= 0 && place < std::ssize(veins))
      for (const auto& [attribute, value] : eachPoint(veins[place], job)) sum[attribute] += value * count;
  return sum;
}

}  // namespace

// Creates the entry if there is none, so the result can be written to; the versions for a const
// character only read.
std::map<int, int>& levelsOf(Player& player, const Growing& feature) {
  return player.character.grown[std::to_string(feature.rules.function)];
}

// The function returned refers to the character and must not outlive it.
LevelsOf levelsOf(const PracticeCharacter& character) {
  return [&character](FunctionId function) -> const Levels& { return levelsIn(character, std::to_string(function)); };
}
const Levels& levelsIn(const PracticeCharacter& character, const Growing& feature) {
  return levelsIn(character, std::to_string(feature.rules.function));
}
const Levels& levelsIn(const PracticeCharacter& character, const std::string& key) {
  static const Levels none;
  const auto grown = character.grown.find(key);
  return grown == character.grown.end() ? none : grown->second;
}
int levelAt(const Levels& levels, int place) {
  const auto known = levels.find(place);
  return known == levels.end() ? 0 : known->second;
}

int levelIn(const PracticeCharacter& character, const Growing& feature, int place) {
  return levelAt(levelsIn(character, feature), place);
}

std::vector<Cost> costsOf(Player& player, const Growing& feature, int place) {
  return feature.costs(levelsOf(player, feature), place);
}

// Takes the usual item first and then the others in their order: of 10 needed, a hero with 6 and 5
// pays 6 and 4. All costs go into one charge.
Refusal pay(Player& player, const std::vector<Cost>& costs) {
  std::vector<Stack> stacks;
  for (const Cost& cost : costs) {
    std::int64_t needed = cost.needed;
    const auto take = [&](int item) {
      const std::int64_t taken = std::min(needed, held(player.character, item));
      if (taken > 0) stacks.push_back({item, taken});
      needed -= taken;
    };
    take(cost.item);
    std::ranges::for_each(cost.others, take);
    // What is still missing is added to the usual item, so that charge() refuses the price.
    if (needed > 0) stacks.push_back({cost.item, needed});
  }
  return charge(player, stacks);
}

// Pays only after the checks and changes the level only after paying. It sends nothing, so callers
// tell the player.
Refusal raise(Player& player, const Growing& feature, int place) {
  const TableRow next = feature.rules.row(place, levelIn(player.character, feature, place) + 1);
  if (!next) return Refusal::atTheTop;
  if (feature.rules.heroLevel && feature.rules.heroLevel(next) > player.character.level) return Refusal::notPossible;
  if (const Refusal refusal = pay(player, costsOf(player, feature, place)); refusal != Refusal::none) return refusal;
  std::map<int, int>& levels = levelsOf(player, feature);
  // A breakthrough uses up the payment without a new level: at level 10, it notes 10 under
  // brokenThrough and the level stays.
  if (feature.breaksThrough(levels)) levels[brokenThrough] = levels[place];
  else ++levels[place];
  return Refusal::none;
}

Refusal attempt(Player& player, const Growing& feature, int times) {
  std::map<int, int>& levels = levelsOf(player, feature);
  const TableRow next = feature.rules.row(0, levels[0] + 1);
  if (!next) return Refusal::atTheTop;
  if (const Refusal refusal = pay(player, costsOf(player, feature, 0)); refusal != Refusal::none) return refusal;
  levels[gathered] += times * static_cast<int>(next["每次升级增加进度"]);
  if (levels[gathered] < next["进度条总值"]) return Refusal::none;
  // What exceeds the bar is lost: 60 of 100 and five times 10 make 110, which gives one level and
  // an empty bar.
  levels[gathered] = 0;
  ++levels[0];
  return Refusal::none;
}

void startGrowing(Player& player, const Growing& feature, const std::map<int, int>& ofAVeteran) {
  if (levelsOf(player, feature).empty()) levelsOf(player, feature) = fromBefore(player.character, ofAVeteran);
  tellGrown(player, feature);
}

void tellGrown(Player& player, const Growing& feature, Refusal refusal) {
  equipment::Grown grown = grownMessage(feature.rules.function, levelsOf(player, feature));
  grown.set_errorcode(static_cast<int>(refusal));
  player.reply(grown);
}

// Adds up what the hero has grown, for reading only. Gem bonus, card suits, wardrobe and peak
// points are added without a check of their opening, while the features in everyGrowing() must
// pass hasBegun().
Attributes grownOf(const PracticeCharacter& character) {
  const LevelsOf levels = levelsOf(character);
  Attributes sum = gemBonus(levels(gems.rules.function), character.job);
  sum += ofCardSuits(levels(cards.rules.function), character.job);
  sum += ofWardrobe(levelsIn(character, "wardrobe"), character.job);
  sum += ofPeakPoints(EPPT_NORMAL, levelsIn(character, "peak points"), character.job);
  sum += ofPeakPoints(EPPT_SEASON, levelsIn(character, "season points"), character.job);
  Items worn;
  for (const auto& [id, item] : character.items)
    if (isWorn(item)) worn.push_back(item);
  for (const Growing* feature : everyGrowing())
    if (hasBegun(*feature, levels(feature->rules.function), character.level))
      sum += totalOf(*feature, levels, character.job, worn);
  // The last three digits of the key are the attribute, so the same one under several keys adds
  // up: 1005 and 2005 both count for attribute 5.
  for (const auto& [key, value] : levelsIn(character, washedPositions)) sum[key % 1000] += value;
  // Enhancing grows evenly: 5 for each level makes 60 at level 12.
  for (const auto& [position, level] : character.enhanced)
    for (const auto& [type, value] : classAttributes(mydb_qianghuabuwei_tbl[position], character.job)) sum[type] += value * level;
  for (const auto& [position, level] : character.refined) sum += Refining::getRefineAttrs(position, level);
  for (const auto& [position, level] : character.thundered) sum += getAttrsByStr(ThunderSuit::step(position, level)["属性"]);
  sum += inscriptionTotal(character.inscribed, character.job);
  return sum += getAttrsByStr(veins(character.job, character.dragonVeins)["属性"]);
}

void countEarned(Player& player, const Growing& feature, int key, std::int64_t more) {
  // If nothing is earned, no message is sent, and negative amounts never lower the count.
  if (more <= 0) return;
  levelsOf(player, feature)[key] += static_cast<int>(more);
  tellGrown(player, feature);
}
