/*
 * Keeps the server's record of the insured equipment, and tells which piece a position means and
 * what insuring it costs. Each message replaces the whole record, while the requests only send.
 */
#include "state/insurance.h"

#include "base/messages.h"
#include "base/tables.h"
#include "proto/equipment.pb.h"

namespace {

const On<equipment::Insurance> told{[](const equipment::Insurance& told) {
  InsuredInfo->positions = {told.insured().begin(), told.insured().end()};
  InsuredInfo->totalPremium = told.totalpremium();
  InsuredInfo->tradelimit = told.tradelimit();
  InsuredInfo->dropItemLog = {told.droplog().begin(), told.droplog().end()};
  insuranceChanged();
}};

}  // namespace

// One range of positions covers both sets of equipment: from kingPositions on, they mean the
// king's, counted from 0 again. So kingPositions + 2 is his place 2.
std::optional<ItemRecord> Insurance::pieceAt(int position) {
  return position < kingPositions ? EquipInfo.getWearedEquipByPos(position)
                                  : EquipInfo.getWearedEquipByPos(position - kingPositions, LocationType::KINGCAST);
}
// -1 in either column means that the piece can't be insured, as does a missing row. A cost of 0 is
// a valid price, so callers must test the optional and not its value.
std::optional<std::int64_t> Insurance::costOf(const ItemRecord& item) {
  const TableRow row = mydb_item_equip_tbl[item.dwBaseID];
  constexpr int never = -1;
  const std::int64_t ingots = row["投保消耗元宝"], quota = row["投保消耗交易额度"];
  return !row || ingots == never || quota == never ? std::nullopt : std::optional(ingots);
}

void send_InsuredMoneyMsg(int tier) {
  equipment::PayPremium premium;
  premium.set_tier(tier);
  send(premium);
}
void send_InsuredPosMsg(int position) {
  equipment::Insure insure;
  insure.set_position(position);
  send(insure);
}
