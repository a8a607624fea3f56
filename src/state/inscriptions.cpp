/*
 * Keeps the hero's inscription slots, reads from the tables what fits into them, and adds up the
 * attributes that they give. The server's messages fill `slots`, and inscriptionSlot() reads it
 * for the pages. The totals work on a plain map of items by slot row, so the same code serves the
 * hero, other characters, and a trial with one slot changed. Requests only send; `slots` changes
 * when the server answers.
 */
#include "state/inscriptions.h"

#include <algorithm>
#include <map>

#include "base/classes.h"
#include "base/messages.h"
#include "base/per_login.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "proto/equipment.pb.h"
#include "state/at_hand.h"
#include "state/item_messages.h"
#include "state/resources.h"
#include "world/roles.h"

namespace {

PerLogin<std::map<int, InscriptionSlot>> slots;  // by their rows

// Only the slots in the message change. The event is raised for refusals too, so listeners have to
// look at its second value.
const On<equipment::Inscriptions> told{[](const equipment::Inscriptions& told) {
  for (const equipment::Inscriptions::Slot& slot : told.slots()) {
    InscriptionSlot& known = (*slots)[slot.row()];
    if (slot.has_unlock()) known.unlock = slot.unlock();
    // A missing lock state means "unchanged", but a missing item means that the slot is empty now.
    known.item = slot.has_item() ? readItem(slot.item()) : ItemRecord{};
  }
  PushMsg(told.errorcode());
  inscriptionsChanged(InscriptionAct{told.act()}, told.errorcode());
}};

// Action 0 puts the item into the slot, 1 takes it off.
Sent sendEmbed(int slotRow, std::int64_t item, int action) {
  equipment::stEmbedInscription embed;
  embed.set_index(slotRow);
  embed.set_itemi64id(item);
  embed.set_actiontype(action);
  return send(embed);
}

}  // namespace

const InscriptionSlot& inscriptionSlot(const TableRow& row) {
  // Slots that the server hasn't told count as locked and empty.
  static const InscriptionSlot locked;
  const auto found = slots->find(row.key());
  return found == slots->end() ? locked : found->second;
}

// Pages are numbered from 1 without gaps: the count ends at the first page that has no slot 1.
int inscriptionPages() {
  int pages = 0;
  while (mingwen_table_index(pages + 1, 1)) ++pages;
  return pages;
}
// Slots are numbered from 1 without gaps too, so the next number is one more than the slots found
// so far.
std::vector<TableRow> slotsOf(int page) {
  std::vector<TableRow> slots;
  while (const TableRow row = mingwen_table_index(page, static_cast<int>(slots.size()) + 1)) slots.push_back(row);
  return slots;
}
bool g_bInstriptionLock(int page) {
  const std::vector<TableRow> slots = slotsOf(page);
  // all_of is true for an empty list, so without the first check a page that doesn't exist would
  // count as unlocked.
  return !slots.empty() && std::ranges::all_of(slots, [](const TableRow& slot) { return inscriptionSlot(slot).unlock; });
}

SlotKind kindOf(const TableRow& slot) { return kindOf(slot, PlayerPool.getHero()->job); }
// The text is 0 for a slot that takes nothing, or a pair. A first number below 100 marks an
// inscription slot, and the second is an example of what fits: "1-2005" gives ordinary 2005. From
// 100 on, both numbers are pieces of equipment: "3001-3002" gives ordinary 3001 and advanced 3002.
SlotKind kindOf(const TableRow& slot, int job) {
  const Pieces pair = Split(slot[columnOfClass("战士可镶嵌类型", job)], "-");
  const int first = pair[0];
  if (first == 0) return {};
  if (first < 100) return {SlotKind::inscription, pair[1]};
  return {SlotKind::equipment, first, pair[1]};
}
Items getIncriptionEquips(const TableRow& slot) {
  const SlotKind kind = kindOf(slot);
  Items found = PackageInfo.getBagList();
  std::erase_if(found, [&kind](const ItemRecord& item) {
    if (!isMaterial(item) || kind.takes == SlotKind::nothing) return true;
    if (kind.takes == SlotKind::equipment) return item.dwBaseID != kind.ordinary && item.dwBaseID != kind.advanced;
    // Inscriptions fit by type, so other items than the example are found as well.
    return inscriptionType(item.dwBaseID) != inscriptionType(kind.ordinary);
  });
  return found;
}

int inscriptionType(int baseId) { return mydb_item_base_tbl[baseId]["铭文类型"]; }
// Types from 6 on are advanced. This decides both the column of the cost and the resource that
// pays it.
bool isAdvanced(int baseId) {
  constexpr int firstAdvanced = 6;
  return inscriptionType(baseId) >= firstAdvanced;
}
// _Parm5 is the inscription's level. The row is empty if the table has no such level, which is how
// isFullyEnhanced() knows the highest one.
TableRow inscriptionRow(const ItemRecord& item, int further) {
  return mingwenattr_table_index(inscriptionType(item.dwBaseID), item._Parm5 + further);
}
bool isFullyEnhanced(const ItemRecord& item) { return !inscriptionRow(item, 1); }
int energyNeeded(const ItemRecord& item) {
  return inscriptionRow(item)[isAdvanced(item.dwBaseID) ? "升级所需高级经验" : "升级所需能量"];
}
int energyPool(const ItemRecord& item) { return isAdvanced(item.dwBaseID) ? GRT_SPEINSCRIPTION : GRT_INSCRIPTION; }
// _Parm4 is the energy that the inscription holds already, and the hero's pool has to cover only
// the rest: with 30 in it and 50 in the pool, a cost of 80 can be paid.
bool canEnhance(const ItemRecord& item) {
  return inscriptionType(item.dwBaseID) > 0 && !isFullyEnhanced(item) &&
         item._Parm4 + heldOf(energyPool(item)) >= energyNeeded(item);
}

static const ItemRecord& heldIn(const Inscribed& slots, const TableRow& row) {
  static const ItemRecord nothing{.dwBaseID = 0};
  const auto found = slots.find(row.key());
  return found == slots.end() ? nothing : found->second;
}
// Looks only at the page's slots for equipment. One empty slot among them cancels both bonuses.
// With one ordinary and one advanced piece, only hasOrdinary is true, so now() gives the ordinary
// bonus. A page without such slots has no bonus.
static PageBoost boostOf(int page, const Inscribed& slots, int job) {
  PageBoost boost;
  bool any = false, all = true, allAdvanced = true;
  for (const TableRow& slot : slotsOf(page)) {
    const SlotKind kind = kindOf(slot, job);
    if (kind.takes != SlotKind::equipment) continue;
    // The ratios are read from the first equipment slot of the page; those of the others are
    // ignored.
    if (!std::exchange(any, true)) {
      const Pieces ratios = Split(slot["铭文增幅比例"], "|");
      boost = {ratios[0], ratios[1]};
    }
    const int held = heldIn(slots, slot).dwBaseID;
    // `held` is 0 for an empty slot.
    all = all && held;
    allAdvanced = allAdvanced && held && held != kind.ordinary;
  }
  boost.hasOrdinary = any && all;
  boost.hasAdvanced = any && allAdvanced;
  return boost;
}
// Each value is multiplied by 10,000 plus the page's bonus, and the sum is divided at the end. Two
// values of 50 with a bonus of 1,500 make 2 * 50 * 11,500 = 1,150,000, hence 115; divided one by
// one, they would give 57 each and 114 together.
static Attributes totalOf(const Inscribed& slots, int job, const TableRow& changed, const TableRow& gives) {
  constexpr int whole = 10'000;
  Attributes sum;             // in ten-thousandths, so that only the sum is rounded
  std::map<int, int> boosts;  // by page
  for (const auto& [key, held] : slots) {
    const TableRow slot = mydb_mingwen_tbl[key];
    // Without `gives` no slot counts as changed, and the key of `changed`, which may be an empty
    // row, isn't looked at.
    const bool isChanged = gives && key == int(changed.key());
    // Equipment and empty slots have no inscription type and add nothing themselves. The changed
    // slot is let through whatever it holds now, so that an inscription can be tried in an empty
    // slot.
    if (!slot || (!isChanged && !inscriptionType(held.dwBaseID))) continue;
    // The bonus is worked out once for each page, at its first slot that counts.
    const auto [boost, isNew] = boosts.try_emplace(slot["铭文页编号"]);
    if (isNew) boost->second = boostOf(boost->first, slots, job).now();
    const TableRow row = isChanged ? gives : inscriptionRow(held);
    // Some inscriptions are exempt from the bonus and count with their plain value.
    const int share = whole + (row["是否可被增幅"] > 0 ? boost->second : 0);
    for (const auto& [type, value] : classAttributes(row, job)) sum[type] += value * share;
  }
  for (auto& [type, value] : sum) value /= whole;
  return sum;
}
Attributes inscriptionTotal(const Inscribed& slots, int job) { return totalOf(slots, job, {}, {}); }

// Empty slots are copied too, with dwBaseID 0, which the totals treat like a missing slot.
static Inscribed ofHero() {
  Inscribed held;
  for (const auto& [row, slot] : *slots) held[row] = slot.item;
  return held;
}
PageBoost boostOf(int page) { return boostOf(page, ofHero(), PlayerPool.getHero()->job); }
Attributes inscriptionTotal(const TableRow& changed, const TableRow& gives) {
  return totalOf(ofHero(), PlayerPool.getHero()->job, changed, gives);
}

void unlockInscriptions(int page, int group, bool withItems) {
  equipment::stUnlockInscription unlock;
  unlock.set_pageindex(page);
  unlock.set_holegroupindex(group);
  // 2 pays with items, 1 with experience.
  unlock.set_type(withItems ? 2 : 1);
  send(unlock);
}
Sent embedInscription(int slotRow, std::int64_t item) { return sendEmbed(slotRow, item, 0); }
void takeOffInscription(int slotRow, std::int64_t item) { sendEmbed(slotRow, item, 1); }
void send_msg_3_97(int slotRow, bool asFarAsItGoes) {
  equipment::EnhanceInscription enhance;
  enhance.set_index(slotRow);
  enhance.set_mode(asFarAsItGoes);
  send(enhance);
}
