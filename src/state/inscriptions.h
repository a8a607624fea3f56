// Inscriptions in the pages that the hero unlocks. A page is a board of slots; groups of them are unlocked together.
// Some take a piece of equipment in place of an inscription, and make more of the others.
#pragma once
#include <map>
#include <vector>

#include "state/items.h"

inline const Table mydb_mingwen_tbl{"mingwen"}, mydb_mingwenattr_tbl{"mingwenattr"};
inline const TableIndex mingwen_table_index{mydb_mingwen_tbl, {"铭文页编号", "孔位编号"}},
    mingwenattr_table_index{mydb_mingwenattr_tbl, {"铭文类型", "铭文等级"}};

struct InscriptionSlot {
  bool unlock = false;
  ItemRecord item{.dwBaseID = 0};  // 0: it is empty
};
const InscriptionSlot& inscriptionSlot(const TableRow&);  // of the table `mingwen`
enum class InscriptionAct { unlocked = 1, embedded, enhanced };
inline Event<InscriptionAct, int> inscriptionsChanged;  // and 0, or why not: a row of the system-message table

int inscriptionPages();
std::vector<TableRow> slotsOf(int page);
bool g_bInstriptionLock(int page);  // every slot of it is unlocked

struct SlotKind {
  enum Takes { nothing, inscription, equipment } takes = nothing;
  int ordinary = 0, advanced = 0;  // pieces that belong into it; or an inscription that would
};
SlotKind kindOf(const TableRow& slot);  // for the hero's class
SlotKind kindOf(const TableRow& slot, int job);
Items getIncriptionEquips(const TableRow& slot);  // what he has that fits

// --- Inscriptions
int inscriptionType(int baseId);
bool isAdvanced(int baseId);  // raised by experience of its own
TableRow inscriptionRow(const ItemRecord&, int further = 0);
bool isFullyEnhanced(const ItemRecord&);  // its table knows no further level
int energyNeeded(const ItemRecord&);  // for its next level
int energyPool(const ItemRecord&);  // the resource that it takes
bool canEnhance(const ItemRecord&);

// How much more a page's inscriptions give, in ten thousandths, for the equipment in it.
struct PageBoost {
  int ordinary = 0, advanced = 0;
  bool hasOrdinary = false, hasAdvanced = false;
  int now() const { return hasAdvanced ? advanced : hasOrdinary ? ordinary : 0; }
};
PageBoost boostOf(int page);
// Of all pages; or what it would be if a slot gave what this row of `mingwenattr` tells.
Attributes inscriptionTotal(const TableRow& slot = {}, const TableRow& gives = {});
using Inscribed = std::map<int, ItemRecord>;  // what is in a character's slots, by their rows
Attributes inscriptionTotal(const Inscribed&, int job);

void unlockInscriptions(int page, int group, bool withItems);  // else with the hero's experience
Sent embedInscription(int slotRow, std::int64_t item);
void takeOffInscription(int slotRow, std::int64_t item);
void send_msg_3_97(int slotRow, bool asFarAsItGoes);  // enhances it, else by a level
