// The king's equipment. The hero wears it in eight slots of its own, which are unlocked and then raised by casting. Its pieces
// can be awakened, and they strengthen the fusion of their position.
#pragma once
#include "base/request_end.h"
#include "state/growing.h"
#include "state/items.h"
#include "state/known_items.h"

constexpr int kingSlots = 8;  // in the order of the positions 0 to 7
struct KingSlot {
  const char *name, *picture;
  int effect;  // the clip that plays on its picture
};
extern const KingSlot kingSlotLooks[kingSlots];

int kingGrade(int baseId);  // 1 ordinary, 2 holy, 3 dragon, 4 supreme; 0: other equipment
std::optional<ItemRecord> kingPieceAt(int slot);
// The king's piece that the hero wears at a position: among his ordinary equipment, or else in the king's slot.
std::optional<ItemRecord> wornKingPiece(int position);
// Where the hero can wear an item now. As long as a king's slot is locked, its piece goes among his ordinary equipment.
std::optional<WearPlace> wearPlaceOf(int baseId);
std::optional<WearPlace> wearPlaceOf(int baseId, const LevelsOf&);

// --- Fusion, by position
inline const Table mydb_liansuo_tbl{"liansuo"};
extern const Growing fusion;
constexpr int fusionMaterial = items::kingsFusionStone;
Attributes fusionGives(int position, int level);  // the attributes of a level, with the bonus of the piece that is worn there
// How much more a piece of this grade adds to the position's fusion than one of the grade below, in ten-thousandths. Before the
// first fusion, the value of level 1.
int bondOf(int position, int grade);
bool fusesPieces(int position);  // whether the next level costs pieces of the king's equipment instead of material
std::vector<std::int64_t> fusionItems(int position);  // the items that the next level would use up
int activePositions();                                // the number of positions that have fusion and a king's piece
int piecesOf(const TableRow& tier);                   // the active positions that a tier asks for: four, six or eight
Attributes chainOf(const TableRow& tier);             // the attributes of a tier
Attributes fusionTotal();
Attributes fusionTotal(const Items& worn, const Levels&, int job);  // of any character
void sendFusion(int position, const std::vector<std::int64_t>& items);

// --- Awakening
inline const Table mydb_juexing_tbl{"juexing"};
constexpr int awakeningForce = items::kingsAwakeningPower, awakeningEssence = items::kingsAwakeningEssence;
TableRow awakeningOf(const ItemRecord&, int level);
std::map<int, std::int64_t> awakeningCost(const ItemRecord&);  // all that its awakening has cost so far, by material
Items getWakeBagEquips();                                      // pieces, worn or in the bag, that can be awakened further
Items getCanSplitEquips();                                     // awakened pieces; the material can be had back
Sent sendAwaken(const ItemRecord&);
void sendSplit(const ItemRecord&);

// --- The slots
extern const Growing kingCasting;  // by slot
struct KingCasting {
  int stages, progress;  // completed stages of unlocking; progress in the present step
  TableRow step;         // the present one; empty at the highest level
  std::vector<Cost> costs;
};
constexpr int ECKUPT_DONE = 4;  // stages after which a slot is unlocked
KingCasting castingOf(int slot);
std::vector<Cost> castingCosts(const TableRow& step, int progress);
TableRow castingStep(int slot, int stages, int level);
constexpr int castProgress = kingSlots, castStages = 2 * kingSlots;  // keys in kingCasting's levels; add the slot
bool isUnlocked(int slot);
int castShare(int slot, int level, int job);  // the share of its attributes that a piece gives in this slot, in ten-thousandths
// What a piece gives in its slot at this level of casting, and the fight power of that.
Attributes attributesInSlot(const ItemRecord& piece, int level, int job);
std::int64_t powerInSlot(const ItemRecord& piece, int level, int job);
void send_msg_3_100(int slot);  // does a step of unlocking or casting a slot
// What a luck charm adds to the chance of a casting, in percent. 0 for other items.
int charmBonus(int baseId);
Items getCastingEquips();  // pieces whose slots can be cast further, and luck charms
