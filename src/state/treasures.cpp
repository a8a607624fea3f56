/*
 * Keeps the opened chests as the server last told them, and sends the requests to dig, open and
 * claim. Each message replaces the whole set, so a chest it leaves out is gone.
 */
#include "state/treasures.h"

#include "base/messages.h"
#include "base/per_login.h"
#include "proto/treasures.pb.h"

namespace {

PerLogin<std::map<int, TreasureChest>> opened;

const On<treasures::Chests> told{[](const treasures::Chests& told) {
  opened->clear();
  for (const auto& chest : told.chests())
    (*opened)[chest.id()] = {chest.bget(), chest.bfree(), chest.ntblindex(), chest.nitemid(), chest.nnum()};
  // Place 0 announces no find. The chests are already stored here, so listeners can look them up.
  if (told.place()) treasureFound(told.place());
  chestsChanged();
}};

}  // namespace

const std::map<int, TreasureChest>& g_getMoLongLing_TreasureBox() { return *opened; }

void send_msg_28_82(std::int64_t place) {
  treasures::Dig dig;
  dig.set_id(place);
  send(dig);
}
void send_msg_28_96(int chest) {
  treasures::OpenChest open;
  open.set_chest(chest);
  send(open);
}
void send_msg_28_97(int chest, int times) {
  treasures::ClaimChest claim;
  claim.set_chest(chest);
  claim.set_times(times);
  send(claim);
}
