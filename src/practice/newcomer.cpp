// What a new character of the practice world begins with.
#include <set>

#include "base/classes.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "state/known_items.h"
#include "state/skills.h"

namespace {

// Weapons and clothes stand for their counterparts of the character's class.
using namespace items;
// Name at most one piece for each place: equipNewCharacter puts all of them on without asking
// whether a place is taken. Pieces that the tables lack are skipped, and an empty equipment
// position is then filled by bestPieceFor.
constexpr int wornAtFirst[] = {dragonToothSabre,   redFlameArmour,      phoenixNecklace, purpleGoldBracelet, redSunRing,
                               purpleGoldCrown,    rhinoBelt,           windBoots,       heartGuardRing,     kunlunMirror,
                               vanguardMedal,      ruyiPendant,         greenVineShield, blackHorseSaddle,   blackHorseReins,
                               blackHorseStirrups, whiteTigerSoulCrown, holyKingsSword,  dragonKingsRobe};
// An entry without a number has the default count of Stack. These ids go through forClass as well,
// so a weapon listed here reaches the character in the form for his class, and ids without a row
// in the item table are left out.
constexpr Stack heldAtFirst[] = {{smallPotion, 86},
                                 {largePotion, 25},
                                 {nineTurnsPotion, 3},
                                 {clearMindPotion, 60},
                                 {springDew, 5},
                                 {bronzeChest, 4},
                                 {silverChest, 2},
                                 {goldenChest},
                                 {dragonChest},
                                 {roughStone, 240},
                                 {refiningStone, 36},
                                 {rose, 7},
                                 {luckyCharm, 12},
                                 {bossTicket, 2},
                                 {dragonSteel, 8},
                                 {brokenJade, 14},
                                 {warmJade, 3},
                                 {skillPage, 20},
                                 {mithril, 60},
                                 {floorVoucher, 3},
                                 {kingsSoul, 30},
                                 {dragonVeinStone, 18},
                                 {summoningOrder, 2},
                                 {giftBoxOfChoice, 6},
                                 {guildHorn, 3},
                                 {thunderStone},
                                 {thunderJadeForWeapons},
                                 {protectingStoneForWeapons, 6},
                                 {protectingCharmForWeapons, 2},
                                 {wine, 15},
                                 {mountPill, 45},
                                 {fightSoulPill, 18},
                                 {armyBreakerSabre},
                                 {mountainAxe, 3},
                                 {chainMail},
                                 {dragonSoulPendant},
                                 {dragonBoneBracelet},
                                 {purpleLightningRing},
                                 {scorchingSunCrown},
                                 {dragonSinewBelt},
                                 {cloudBoots},
                                 {rootingRing},
                                 {kunlunMirror},
                                 {newcomersMedal},
                                 {generalsMedal},
                                 {woodenMask},
                                 {greyHorseSaddle},
                                 {redHorseReins},
                                 {blackHorseShoes},
                                 {azureDragonSoulArmour},
                                 {whiteTigerSoulBlade},
                                 {azureDragonSeal},
                                 {armyBreakerFragment, 32},
                                 {guardStone, 9},
                                 {patternStone, 30},
                                 {risingStone, 12},
                                 {spiritPact, 12},
                                 {sorghum, 60},
                                 {yeast, 52},
                                 {springWater, 48},
                                 {osmanthus, 40},
                                 {oldGinseng, 30},
                                 {tigerBone, 24},
                                 {spiritJade, 24},
                                 {forgettingHerb, 6},
                                 {wingCharm, 60},
                                 {rareFruit, 160},
                                 {fashionCharm, 90},
                                 {beastTamingToken, 14},
                                 {heavenlyRobeFragment, 9},
                                 {blessedWater, 40},
                                 {holyPearl, 16},
                                 {enchantingCrystal, 20},
                                 {azureDragonBracelet},
                                 {whiteTigerRing},
                                 {necklaceOfGlory},
                                 {bracerOfGlory},
                                 {peakSword},
                                 {peakRobe},
                                 {chaosBellFragment, 80},
                                 {redSunRingFragment, 30},
                                 {sevenStarSwordFragment, 20},
                                 {purpleGoldCrownFragment, 7},
                                 {extractingStone, 46},
                                 {xingtianCard, 2},
                                 {xuannvCard, 3},
                                 {yemeiCard, 2},
                                 {houyiCard, 3},
                                 {heboCard, 2},
                                 {paralysisRing},
                                 {invisibilityRing},
                                 {bindingRope},
                                 {medalOfGlory},
                                 {demonBell},
                                 {castingCharm, 3},
                                 {highCastingCharm},
                                 {dragonSoulAptitudePill, 2},
                                 {innerPowerAptitudePill, 2},
                                 {mountAptitudePill, 2},
                                 {fightSoulAptitudePill, 2},
                                 {partnerAptitudePill, 2},
                                 {gemSealStone, 3},
                                 {levelBreakthroughStone, 6},
                                 {bookOfTalents, 12},
                                 {peakBook, 5},
                                 {starSand, 60},
                                 {primordialPill, 24},
                                 {dragonTigerToken, 15},
                                 {dragonSeekingToken, 8},
                                 {mountArrayStone, 160},
                                 {wingArrayStone, 60},
                                 {fightSoulArrayStone, 30},
                                 {mountArrayCore, 8},
                                 {wingArrayCore, 3},
                                 {kingsFusionStone, 36},
                                 {kingsAwakeningPower, 5},
                                 {kingsAwakeningEssence, 60},
                                 {wolfHairBrush, 24},
                                 {soulCrystal, 90},
                                 {stardust, 24},
                                 {soulFusingJade, 9},
                                 {blackJade, 460},
                                 {kingsSword},
                                 {kingsStaff},
                                 {holyKingsHelmet},
                                 {longLifeInscription},
                                 {thirdHallVoucher, 2},
                                 {fourthHallVoucher, 2},
                                 {starrySkyFirework, 8},
                                 {goldenTreeFirework, 5},
                                 {dragonPhoenixFirework, 2}};

// Returns the counterpart of an item for a class. Weapons and clothes of the next class are a hundred rows further on, and those
// of king equipment are side by side.
int forClass(int item, int job) {
  // The range for king equipment excludes its end: 803220 to 803243 are 24 ids, or 8 groups of
  // three classes.
  constexpr int classes = 3, firstOfKings = 803220, behindThem = 803244;
  if (item >= firstOfKings && item < behindThem) {
    // The place of the item within its group of three, from 0 to 2.
    const int ownClass = (item - firstOfKings) % classes;
    // Goes back to the start of the group and then forward by the job, counted from the item's own
    // class and wrapping round so that it stays in the group. For item 803224 and job 2, ownClass
    // is 1, the group starts at 803223, and (1 + 2) % 3 = 0 gives 803223.
    return item - ownClass + (ownClass + job) % classes;
  }
  // For job 2, 901005 becomes 901205. Job 0 changes nothing, and neither does an item outside both
  // ranges, such as one that is the same for all classes.
  return item >= 901000 && item < 903000 ? item + 100 * job : item;
}

// Returns the best piece for a position, in case the tables lack the ones named above; 0: there is none.
int bestPieceFor(const PracticeCharacter& character, int position) {
  // The candidates are bare records with nothing but their id, made only for the comparison; none
  // of them is given to the character.
  Items pieces;
  for (const int piece : PackageInfo.getItemsFromDBEquip(static_cast<EquipPos>(position))) {
    const TableRow row = mydb_item_equip_tbl[piece];
    // A piece whose required level equals the character's passes. Pieces worn elsewhere than in
    // LocationType::EQUIP are left out, since the caller fills only positions there.
    if (placeOf(piece)->location == LocationType::EQUIP && isFor(row["需求职业|nJob"], character.job) &&
        row["需求等级|nNeedLev"] <= character.level)
      pieces.push_back({.dwBaseID = piece});
  }
  // Without candidates there may be no choice, and the caller gets 0 instead of an id.
  const std::optional<ItemRecord> best = EquipInfo.chooseBestEquip(pieces);
  return best ? best->dwBaseID : 0;
}

}  // namespace

// The start for a character who isn't a veteran: level 1, one skill, a weapon, a robe and some
// potions. It sets the values itself, so nothing the record held in these fields before carries
// over.
static void beginAtTheBottom(PracticeCharacter& character) {
  character.level = 1;
  character.vip = character.pkValue = character.badges = character.dragonVeins = 0;
  character.experience = character.gold = character.ingots = character.stallIncome = character.bead = 0;
  character.abyssFloors = character.towerFloors = character.towerTop = 0;
  character.resources.clear();
  character.slots[1] = 120;  // in his bag
  // If no skills are known for the class, the character's skills and slots stay as they were.
  if (const std::vector<int> own = skillsOf(character.job); !own.empty()) {
    const int first = own.front();
    // Both assignments replace the whole content, so the first skill of the class is the only one
    // left, and it is ready in the attack slot.
    character.skills = {{first, 1}};
    character.skillSlots = {{attackSlot, first}};
  }
  // Both are named in one class's form; forClass turns them into the pieces for this character's
  // job.
  for (const int piece : {ironSpineSabre, coarseRobe}) {
    give(character, {forClass(piece, character.job)});
    // Puts on the piece just given. This relies on give storing it under the highest key in
    // `items`, so nothing else may be given between the two lines.
    character.items.rbegin()->second.btLocation = LocationType::EQUIP;
  }
  // Not marked as worn, so the potions stay where give puts them.
  give(character, {smallPotion, 10});
}

// Gives a character his first belongings, by one of two ways: the short start above, or for a
// veteran a full set of worn pieces, enhanced positions and a stock of items. The job and, for a
// veteran, the level must be set before the call, because they decide which pieces fit.
void equipNewCharacter(PracticeCharacter& character) {
  // A character with a last item already has his things; going on would hand them out a second
  // time.
  if (character.lastItem > 0) return;
  if (!character.veteran) return beginAtTheBottom(character);
  // The places filled so far, by location and position. The loop over the positions reads it to
  // find the gaps.
  std::set<WearPlace> taken;
  // Gives a piece and puts it on at once, or does nothing if it can't be worn or isn't in the item
  // table.
  const auto puts = [&](int piece) {
    const std::optional<WearPlace> place = placeOf(piece);
    // Both tests come before give, or a piece without a place would be left among the character's
    // things.
    if (!place || !mydb_item_base_tbl.has(piece)) return;
    give(character, {piece});
    // A reference to the stored record, not a copy, so the changes below reach the character. As
    // above, it must be taken right after give.
    ItemRecord& worn = character.items.rbegin()->second;
    worn.btLocation = place->location;
    // Becomes 1 for a piece that has a row in this table, and 0 for others.
    worn.EatLevel = mydb_goldweapon_tbl.has(piece);
    // Noted only when the piece is really on, so the place of a skipped one still counts as empty.
    taken.insert(*place);
  };
  // The list comes first and so goes before the choice by table, which only fills what is left.
  for (const int item : wornAtFirst) puts(forClass(item, character.job));
  for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) {
    // Belongs to the position and not to the piece, so it is set even if nothing is worn there.
    // The values run from 30 to 32: position 4 gets 30 + 1 = 31.
    character.enhanced[position] = 30 + position % 3;
    // Only places in LocationType::EQUIP are asked for, so a listed piece worn in another location
    // doesn't keep a position with the same number from being filled. If bestPieceFor finds
    // nothing, puts gets 0 and gives nothing as long as the item table has no such row.
    if (!taken.contains({LocationType::EQUIP, position})) puts(bestPieceFor(character, position));
  }
  // The table is asked for the converted id, since the form for this class may be absent even
  // where the listed one exists.
  for (const Stack& stack : heldAtFirst)
    if (const int item = forClass(stack.item, character.job); mydb_item_base_tbl.has(item)) give(character, {item, stack.count});
}
