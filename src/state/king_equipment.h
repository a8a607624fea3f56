// The king's equipment. The hero wears it in eight slots of their own, which are unlocked and then cast. What he
// wears there can be awakened, and makes more of its position's fusion.
#pragma once
#include "base/request_end.h"
#include "state/growing.h"
#include "state/items.h"

constexpr int kingSlots = 8;  // in the order of the positions 0 to 7
struct KingSlot {
  const char *name, *picture;
  int effect;  // the clip that plays on its picture
};
extern const KingSlot kingSlotLooks[kingSlots];

int kingGrade(int baseId);  // 1 ordinary, 2 holy, 3 of the dragon, 4 supreme; 0: not the king's
std::optional<ItemRecord> kingPieceAt(int slot);
// The piece that he wears at a position: among his other equipment, or else in the slot.
std::optional<ItemRecord> wornKingPiece(int position);
// Where he would wear an item now: a king's piece among his other equipment until its slot is unlocked.
std::optional<WearPlace> wearPlaceOf(int baseId);

// --- Fusion, by position
inline const Table mydb_liansuo_tbl{"liansuo"};
extern const Growing fusion;
constexpr int fusionMaterial = 801033;
Attributes fusionGives(int position, int level);  // as much as the piece that is worn there makes of it
// What a grade adds to the position's common attributes, in ten thousandths, at this level at least 1.
int bondOf(int position, int grade);
bool fusesPieces(int position);              // the next step takes other pieces, not material
std::vector<std::int64_t> fusionItems(int position);  // that it would use up
int activePositions();                       // fused, and with a piece worn there
int piecesOf(const TableRow& tier);          // four, six or eight of them
Attributes chainOf(const TableRow& tier);    // what they give together
Attributes fusionTotal();
Attributes fusionTotal(const Items& worn, const Levels&, int job);  // of any character
void sendFusion(int position, const std::vector<std::int64_t>& items);

// --- Awakening
inline const Table mydb_juexing_tbl{"juexing"};
constexpr int awakeningForce = 801034, awakeningEssence = 801035;
TableRow awakeningOf(const ItemRecord&, int level);
std::map<int, std::int64_t> awakeningCost(const ItemRecord&);  // that has made it what it is, by material
Items getWakeBagEquips();   // worn or in the bag, with a level to go
Items getCanSplitEquips();  // awakened
Sent sendAwaken(const ItemRecord&);
void sendSplit(const ItemRecord&);

// --- The slots
extern const Growing kingCasting;  // by slot
struct KingCasting {
  int stages, progress;  // stages of its unlocking that are done
  TableRow step;         // that is worked on; none at the top
  std::vector<Cost> costs;
};
constexpr int ECKUPT_DONE = 4;  // stages
KingCasting castingOf(int slot);
std::vector<Cost> castingCosts(const TableRow& step, int progress);
TableRow castingStep(int slot, int stages, int level);
constexpr int castProgress = kingSlots, castStages = 2 * kingSlots;  // where Grown tells them, by slot
bool isUnlocked(int slot);
int castShare(int slot, int level);  // of its attributes that a piece gives there, in ten thousandths
void send_msg_3_100(int slot);  // a step of unlocking or casting it
// What luck charms add to the chance of a casting, in percent; 0 for other items.
int charmBonus(int baseId);
Items getCastingEquips();  // pieces of slots that can be cast further, and the charms
