/*
 * Keeps the board and the quest log as the server reports them, and sends the player's actions.
 * Prizes aren't stored: they go straight to the listeners of pumpkinsSmashed.
 */
#include "state/pumpkins.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/festivals.pb.h"
#include "state/amounts.h"

namespace {

const On<festivals::Pumpkins> boardTold{[](const festivals::Pumpkins& told) {
  constexpr int side = PumpkinBoard::side;
  // Rows and columns count from 0 here, so row 1 and column 2 are index 5. Cells outside the board
  // are ignored, and those not named keep their kind.
  for (const auto& cell : told.cells())
    if (cell.nrow() >= 0 && cell.nrow() < side && cell.ncol() >= 0 && cell.ncol() < side)
      pumpkins->kinds[cell.nrow() * side + cell.ncol()] = std::clamp<int>(cell.ntype(), squash, silverSkull);
  // Emptied first, so that kinds missing from a short log count 0.
  pumpkins->smashed = {};
  for (int kind = 0; kind < std::min(4, told.typelog_size()); ++kind) pumpkins->smashed[kind] = told.typelog(kind);
  pumpkins->free = told.bfree();
  pumpkins->times = countOf(told.times());
  pumpkinsChanged();
}};

const On<festivals::PumpkinRewards> wonTold{[](const festivals::PumpkinRewards& told) {
  std::vector<PumpkinPrize> won;
  for (const auto& item : told.items()) won.push_back({item.itemid(), item.itemcount(), false});
  for (const auto& item : told.killitems()) won.push_back({item.itemid(), item.itemcount(), true});
  pumpkinsSmashed(won);
}};

const OnRecord<festivals::PumpkinQuests> questsTold{[](const festivals::PumpkinQuests& told) {
  for (const auto& quest : told.quests())
    (*pumpkinQuestLog)[quest.nquestid()] = {quest.ntimes(), quest.nstatus(), countOf(quest.nquesttimes())};
  pumpkinQuestsChanged();
}};

}  // namespace

bool canClaimPumpkinQuest(ActivityMenu edition) {
  // The log isn't divided by edition, so a quest counts only if this edition's table has its row.
  return std::ranges::any_of(*pumpkinQuestLog, [edition](const auto& quest) {
    return quest.second.status == 1 && pumpkinQuests(edition).has(quest.first);
  });
}

void send_msg_2_149() { send(festivals::QueryPumpkins()); }
Sent send_msg_2_150(int x, int y) {
  festivals::SmashPumpkins request;
  request.set_x(x);
  request.set_y(y);
  // x is the column and y the row, both from 1: x 3 and y 2 give index 5, the cell that the server
  // calls row 1, column 2.
  request.set_ntype(pumpkins->kinds[(y - 1) * PumpkinBoard::side + x - 1]);
  request.set_bfree(pumpkins->free);
  return send(request);
}
void send_msg_2_151() { send(festivals::QueryPumpkinQuests()); }
void send_msg_2_152(int quest) {
  festivals::ClaimPumpkinQuest request;
  request.set_id(quest);
  send(request);
}
