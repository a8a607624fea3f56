// Inscriptions give the hero attributes while they are in the slots of a page. Slots are unlocked in groups. Some slots take a
// piece of equipment instead, which strengthens the inscriptions of the page.
#pragma once
#include <map>
#include <vector>

#include "state/items.h"

inline const Table mydb_mingwen_tbl{"mingwen"}, mydb_mingwenattr_tbl{"mingwenattr"};
inline const TableIndex mingwen_table_index{mydb_mingwen_tbl, {"铭文页编号", "孔位编号"}},
    mingwenattr_table_index{mydb_mingwenattr_tbl, {"铭文类型", "铭文等级"}};

struct InscriptionSlot {
  bool unlock = false;
  ItemRecord item{.dwBaseID = 0};  // dwBaseID 0: the slot is empty
};
const InscriptionSlot& inscriptionSlot(const TableRow&);  // for a row of the table `mingwen`
enum class InscriptionAct { unlocked = 1, embedded, enhanced };
inline Event<InscriptionAct, int> inscriptionsChanged;  // and 0, or the reason of a refusal: a row of the system-message table

int inscriptionPages();
std::vector<TableRow> slotsOf(int page);
bool g_bInstriptionLock(int page);  // whether every slot of the page is unlocked

struct SlotKind {
  enum Takes { nothing, inscription, equipment } takes = nothing;
  // For equipment, the rows of the two pieces that fit. For inscriptions, `ordinary` is an example of the type that fits.
  int ordinary = 0, advanced = 0;
};
SlotKind kindOf(const TableRow& slot);  // for the hero's class
SlotKind kindOf(const TableRow& slot, int job);
Items getIncriptionEquips(const TableRow& slot);  // the items in the bag that fit into the slot

// --- Inscriptions
int inscriptionType(int baseId);
bool isAdvanced(int baseId);                                  // advanced inscriptions are enhanced with energy of their own
TableRow inscriptionRow(const ItemRecord&, int further = 0);  // for its level, or for one so many levels above
bool isFullyEnhanced(const ItemRecord&);                      // whether it has the highest level
int energyNeeded(const ItemRecord&);                          // for its next level
int energyPool(const ItemRecord&);                            // the resource that enhances it (state/resources.h)
bool canEnhance(const ItemRecord&);

// The bonus on a page's inscriptions, in ten-thousandths: `ordinary` if all its slots for equipment are filled, `advanced` if all
// hold the advanced piece.
struct PageBoost {
  int ordinary = 0, advanced = 0;
  bool hasOrdinary = false, hasAdvanced = false;
  int now() const { return hasAdvanced ? advanced : hasOrdinary ? ordinary : 0; }
};
PageBoost boostOf(int page);
// The attributes of all pages. With arguments: as if `slot` held an inscription with the row `gives` of `mingwenattr`.
Attributes inscriptionTotal(const TableRow& slot = {}, const TableRow& gives = {});
using Inscribed = std::map<int, ItemRecord>;  // the items in a character's slots, by the slots' rows
Attributes inscriptionTotal(const Inscribed&, int job);

void unlockInscriptions(int page, int group, bool withItems);  // pays with items, or else with the hero's experience
Sent embedInscription(int slotRow, std::int64_t item);
void takeOffInscription(int slotRow, std::int64_t item);
void send_msg_3_97(int slotRow, bool asFarAsItGoes);  // enhances the inscription as far as the energy lasts, or by one level
