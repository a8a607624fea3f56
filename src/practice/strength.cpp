/*
 * Works out the hero's attributes and his fight power, and serves the requests that enhance
 * positions, clear the PK value or change the PK mode. Attributes and power are separate sums over
 * much the same sources: `sumsOf` builds the first and `fightPower` the second, so a new source
 * usually has to be added to both. When a request has been served, both are computed anew from the
 * character and told to the client if they differ from the last ones.
 */
#include "practice/strength.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <set>

#include "base/globals.h"
#include "base/served.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/deeds.h"
#include "practice/effects.h"
#include "practice/growing.h"
#include "practice/player.h"
#include "practice/strikes.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "proto/quests.pb.h"
#include "state/attribute_kinds.h"
#include "state/companions.h"
#include "state/equipment_suits.h"
#include "state/god_weapons.h"
#include "state/king_equipment.h"
#include "state/talents.h"

namespace {

void tellPositions(Player& player) {
  equipment::Positions told;
  for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) {
    equipment::Positions::Position& changed = *told.add_positions();
    changed.set_position(position);
    changed.set_intensify(player.character.enhanced[position]);
  }
  player.reply(told);
}

// A position's level rises no further than the character's own.
void enhance(Player& player, const equipment::Intensify& request) {
  // Kind 1 raises a single position by one level. Any other kind goes over all positions, once, or
  // with mode 0 round after round until nothing can rise.
  const bool one = request.kind() == 1, toTheTop = !one && request.mode() == 0;
  const int first = one ? request.position() : EQUIP_POS_WEAPON, last = one ? first : EQUIP_POS_SHOES;
  // Only the single position of a request can fail here. The check comes before
  // `enhanced[position]` is touched.
  if (first < EQUIP_POS_WEAPON || last > EQUIP_POS_SHOES) return;
  PracticeCharacter& character = player.character;
  std::int64_t cost = 0;
  std::set<int> risen;
  // Each round clears `more`, and only a rise sets it again, so the loop ends after a round
  // without one. Going in rounds spreads the gold over the positions instead of lifting the first
  // one to the top.
  for (bool more = true; std::exchange(more, false);)
    for (int position = first; position <= last; ++position) {
      int& level = character.enhanced[position];
      // Nothing has been paid yet, so the cost gathered so far is taken off the gold. With 100
      // gold, 70 gathered and a price of 40, only 30 are left and the position is passed over.
      if (level >= character.level || character.gold - cost < intensifyPrice(level + 1)) continue;
      cost += intensifyPrice(++level);
      risen.insert(position);
      doesDeed(character, "强化装备");
      more = toTheTop;
    }
  tellPositions(player);
  spend(player, {}, cost);
  equipment::Intensified result;
  result.set_usegold(cost);
  result.mutable_poslist()->Add(risen.begin(), risen.end());
  result.set_kind(request.kind());
  player.reply(result);
}

Refusal clearPk(Player& player, int units) {
  PracticeCharacter& character = player.character;
  // At least 1, since the value divides below.
  const int unit = std::max<int>(1, globalValue(Global::pkValuePerCleansing));
  // One unit more than the whole ones is allowed, to clear a remainder. With 10 per unit and a PK
  // value of 25, up to 3 units can be bought, and the third stops at 0.
  if (units < 1 || units > character.pkValue / unit + 1) return Refusal::notPossible;
  const Refusal refusal = charge(player, {{GRT_YB, units * static_cast<int>(globalValue(Global::pkCleansingPrice))}});
  if (refusal != Refusal::none) return refusal;
  alter(player, [=](PracticeCharacter& cleansed) { cleansed.pkValue = std::max(0, cleansed.pkValue - units * unit); });
  return Refusal::none;
}

// Tells the client how strong the hero is, if anything has changed that.
void renew(Player& player) {
  const Attributes before = player.attributes;
  // A record of its own takes the new figures, so that `player.hero` still holds the old fight
  // power for the comparison. The attributes need a copy because `renewStrength` overwrites them.
  logic::HeroRecord hero;
  renewStrength(player, hero);
  if (player.attributes != before || hero.nfighting() != player.hero.nfighting()) tellStrength(player);
}

const Feature strength{[](Player& player) {
  tellPositions(player);
  player.listen(requestServed, [&player] {
    renew(player);
    requestCounted();
  });
  player.on<equipment::Intensify>([&player](const equipment::Intensify& request) { enhance(player, request); });
  player.on<quest::stQueryChangePKMode>([&player](const quest::stQueryChangePKMode& wish) {
    if (wish.pkmode() < 0 || wish.pkmode() > 4) return;
    quest::PkModeChanged changed;
    changed.set_pkmode(player.character.pkMode = wish.pkmode());
    player.hero.set_pkmode(wish.pkmode());
    player.reply(changed);
  });
  player.on<dungeons::ClearPkValue>(
      [&player](const dungeons::ClearPkValue& request) { return clearPk(player, request.count()); });
}};

}  // namespace

// Returns the attributes that the hero's level gives, without any equipment.
static Attributes ofLevel(const PracticeCharacter& character) {
  constexpr int life = 1134, mana = 367;
  // These are the values for one level: at level 10 the hero has 11340 life. Adding the class to
  // the first attack type relies on the attack types following each other in the order of the
  // classes.
  Attributes own{{ATAT_HP, life},
                 {ATAT_MP, mana},
                 {ATAT_PHYDC_MAX + character.job, attackPerLevel},
                 {ATAT_PHYDEF_MAX, attackPerLevel},
                 {ATAT_MAGICDEF_MAX, attackPerLevel},
                 {ATAT_DAODEF_MAX, attackPerLevel}};
  for (auto& [type, value] : own) value *= character.level;
  return own;
}

// The weakest position decides the body bonus: levels 9, 9 and 4 count as 4.
static int lowestEnhancement(const PracticeCharacter& character) {
  int lowest = levelAt(character.enhanced, EQUIP_POS_WEAPON);
  for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position)
    lowest = std::min(lowest, levelAt(character.enhanced, position));
  return lowest;
}
// Returns what suits of the mount's and the fight soul's gear give. Each piece describes its suit in lines like "3件：生命+900".
static Attributes ofGearSuits(const Items& worn) {
  Attributes sum;
  std::map<std::pair<LocationType, int>, int> pieces;
  for (const ItemRecord& item : worn) {
    const int suit = suitOrder(item.dwBaseID);
    if (!suit) continue;
    // A step is given at the very piece that completes it, so each counts once and they add up:
    // the third piece adds its line to what the second has brought. Pieces in different locations
    // don't complete each other's suits.
    const int count = ++pieces[{item.btLocation, suit}];
    for (const Cell line : Split(mydb_item_base_tbl[item.dwBaseID]["物品下方显示文字|Textbelowtheitem"], "\n")) {
      // The line "3件：生命+900" is split into "3" and "生命+900", and the latter into the attribute's
      // name and 900.
      const Pieces step = Split(line, "件："), gain = Split(step[1], "+");
      if (step.size() != 2 || step[0] != count) continue;
      for (const AttributeKind& kind : everyAttribute()) {
        // "全部防御" means all defences, so this one line raises every kind in the range of defence
        // types.
        const bool isDefence = kind.type >= ATAT_PHYDEF_MAX && kind.type <= ATAT_DAODEF_MAX;
        if (gain[0].text() == kind.name || (isDefence && gain[0].text() == "全部防御")) sum[kind.type] += gain[1];
      }
    }
  }
  return sum;
}
// Returns what the hero's equipment gives as a whole.
static Attributes ofWholeEquipment(const PracticeCharacter& character, const Items& worn) {
  Attributes sum = suitAttributes(worn);
  sum += ofGearSuits(worn);
  return sum += bodyBonus(bodySteps(lowestEnhancement(character)).reached, character.job);
}

// Returns how far the king's slot is cast in which the hero wears this piece; nothing if he wears it elsewhere.
static std::optional<int> castLevelOf(const PracticeCharacter& character, const ItemRecord& worn) {
  const std::optional<WearPlace> place = placeOf(worn.dwBaseID);
  if (!place || worn.btLocation != LocationType::KINGCAST) return {};
  // A level of 0 is still an answer. The callers ask whether there is a level at all, and if so
  // use the slot's formula in place of the usual one.
  return levelAt(levelsIn(character, kingCasting), place->position);
}
static Attributes givenBy(const PracticeCharacter& character, const ItemRecord& worn) {
  const std::optional<int> cast = castLevelOf(character, worn);
  return cast ? attributesInSlot(worn, *cast, character.job) : EquipInfo.attributesOf(worn);
}
static std::int64_t powerOf(const PracticeCharacter& character, const ItemRecord& worn) {
  const std::optional<int> cast = castLevelOf(character, worn);
  return cast ? powerInSlot(worn, *cast, character.job) : EquipInfo.getEquipAttack(worn);
}

// This is the base from which bonds take their shares. Their own gain must stay out of it, or it
// would count towards itself.
static Attributes withoutBonds(const PracticeCharacter& character) {
  Attributes sums = ofLevel(character);
  Items worn;
  for (const auto& [id, item] : character.items)
    if (isWorn(item)) {
      worn.push_back(item);
      sums += givenBy(character, item);
    }
  sums += ofWholeEquipment(character, worn);
  return sums += grownOf(character);
}

// Returns the share that bonds between treasures add to each attribute, in 0.01 %.
static Attributes sharesOfBonds(const PracticeCharacter& character) {
  Attributes shares;
  const Levels& kept = levelsIn(character, treasureBonds);
  if (kept.empty()) return shares;
  for (const TableRow bond : mydb_shenbingtianqi_tbl) {
    const auto [level, lit] = bondIn(kept, bond.key());
    shares[bond["属性类型|AttrType"]] += bondGives(bond.key(), level, lit);
  }
  return shares;
}
static Attributes ofBonds(const PracticeCharacter& character, Attributes all) {
  Attributes gain = sharesOfBonds(character);
  // A share of an ordinary attribute becomes an amount: 200, which is 2 %, of 50000 attack gives
  // 1000. Attributes that are percentages themselves take the share as it is.
  for (auto& [type, share] : gain)
    if (!needShowPercent(type)) share = all[type] * share / 10'000;
  return gain;
}
Attributes ofBonds(const PracticeCharacter& character) { return ofBonds(character, withoutBonds(character)); }
static std::int64_t powerOfBonds(const PracticeCharacter& character) {
  constexpr int worth = 5;  // for each 0.01 % of any attribute, so that other pages can show a fixed fight power
  std::int64_t power = 0;
  for (const auto& [type, share] : sharesOfBonds(character)) power += share * worth;
  return power;
}

static Attributes sumsOf(const PracticeCharacter& character) {
  // The order matters. Bonds take their shares before passives are added, and the share of life
  // comes last, so that it also covers life from bonds and passives: 20000 life with a share of
  // 500 becomes 21000.
  Attributes sums = withoutBonds(character);
  sums += ofBonds(character, sums);
  sums += ofPassives(character);
  sums[ATAT_HP] += sums[ATAT_HP] * sums[shareOfLife] / 10'000;
  return sums;
}

static int sumOf(const Attributes& sums, int type) {
  constexpr std::int64_t most = 2'000'000'000;
  const auto sum = sums.find(type);
  // A missing attribute counts as 1, so the greatest life and mana told are never 0. The upper
  // bound keeps the sum within an int.
  return static_cast<int>(std::clamp(sum == sums.end() ? 0 : sum->second, std::int64_t{1}, most));
}

// Returns the fight power of what passives do. Rates that no table names, and that of a single skill, have a worth of their own.
static std::int64_t powerOfPassives(int job, const Attributes& passives) {
  constexpr int firstSkill = 10'000, worthOfRate = 4, worthOfSkill = 1;  // for each 0.01 %
  std::int64_t power = powerFor(job, passives);
  // These attributes get their worth here at a flat rate: 300, which is 3 %, adds 1200, or 300 if
  // it belongs to a single skill.
  for (const auto& [attribute, value] : passives)
    if (!isOfTables(attribute)) power += value * (attribute < firstSkill ? worthOfRate : worthOfSkill);
  return power;
}

// Follows the sources of `sumsOf`, but pieces and bonds have power formulas of their own, and
// skills and talents add power directly. Passives count only as far as `ofLearntPassives` gives
// them.
std::int64_t fightPower(const PracticeCharacter& character) {
  constexpr int ofSkill = 100;  // for each level of a skill
  const auto powerOfAll = [&character](const Attributes& all) { return powerFor(character.job, all); };
  std::int64_t power = powerOfAll(ofLevel(character)) + powerOfPassives(character.job, ofLearntPassives(character));
  for (const auto& [skill, level] : character.skills) power += ofSkill * level;
  Items worn;
  for (const auto& [id, item] : character.items)
    if (isWorn(item)) {
      worn.push_back(item);
      power += powerOf(character, item);
    }
  power += powerOfAll(ofWholeEquipment(character, worn));
  // What talents do beside their attributes counts as well.
  for (const auto& [place, level] : levelsIn(character, godWeapon))
    if (place > 0 && place <= allTalents) power += talentRow(character.job, place, level)["天赋战力"].integer();
  return power + powerOfAll(grownOf(character)) + powerOfBonds(character);
}

logic::HeroAttributes shownOnRolePages(Attributes sums, int level) {
  constexpr int heartPerLevel = 430, lastOfThem = 85, mostLuck = 9;
  // `sums` is a copy, so the extra heart and the limit on luck reach the pages but not the fights.
  // From level 85 on the extra stays at 36550.
  sums[ATAT_HEART] += heartPerLevel * std::min(level, lastOfThem);
  sums[ATAT_LUCK] = std::min<std::int64_t>(mostLuck, sums[ATAT_LUCK]);
  HeroAttributes own;
  logic::HeroAttributes told;
  for (const AttributeKind& kind : everyAttribute()) {
    const std::int64_t sum = sums[kind.type];
    // Percentages are kept in hundredths, so 250 is shown as 2.5. Kinds without a field go into
    // the list by type, except life and mana, which `renewStrength` writes into the record.
    if (kind.value) own.*kind.value = kind.percent ? static_cast<double>(sum) / 100 : static_cast<double>(sum);
    else if (kind.type != ATAT_HP && kind.type != ATAT_MP) (*told.mutable_arrattr())[kind.type] = sum;
    // The lower bound is half the upper one, rounded down: 25 gives 12. It reads the value set
    // just above.
    if (kind.least) own.*kind.least = std::floor(own.*kind.value / 2);
  }
// Fields are found by name at run time. Each name in EVERY_HERO_ATTRIBUTE therefore needs a double
// field of the same name in the message, and the compiler won't notice a missing one.
#define TELL(field) told.GetReflection()->SetDouble(&told, told.GetDescriptor()->FindFieldByName(#field), own.field);
  EVERY_HERO_ATTRIBUTE(TELL)
#undef TELL
  return told;
}

void renewStrength(Player& player, logic::HeroRecord& hero) {
  const PracticeCharacter& character = player.character;
  // The rest of the record is derived from these sums, so they come first.
  player.attributes = sumsOf(character);
  *hero.mutable_attributes() = shownOnRolePages(player.attributes, character.level);
  hero.set_nfighting(fightPower(character));
  hero.set_dwmaxhp(sumOf(player.attributes, ATAT_HP));
  hero.set_dwmaxmp(sumOf(player.attributes, ATAT_MP));
}
