/*
 * Merges the server's reports into the record of the climb, where a number that a report leaves
 * out keeps its value, and sends the player's claims, which don't touch the record themselves.
 */
#include "state/power_climb.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/games.pb.h"
#include "state/amounts.h"

namespace {

const On<games::PowerClimb> told{[](const games::PowerClimb& told) {
  PowerClimb& climb = *powerClimb;
  if (told.has_npoint()) climb.nPoint = countOf(told.npoint());
  if (told.has_nday()) climb.nDay = countOf(told.nday());
  if (told.has_dwpointreward()) {
    climb.chests.clear();
    const std::array<int, 33> bits = g_GetBin(told.dwpointreward());
    // Slot 0 is skipped, so slots 1 to 32 are the chest numbers. The set was emptied before, hence
    // a chest without its bit is no longer claimed.
    for (int chest = 1; chest < std::ssize(bits); ++chest)
      if (bits[chest]) climb.chests.insert(chest);
  }
  if (told.quests_size() > 1) climb.quests.clear();  // several quests are the complete list; a single one has changed
  // Clamping keeps the cast within Stat: a state of 5 becomes claimed.
  for (const auto& quest : told.quests())
    climb.quests[quest.nindex()] = {quest.ncount(), static_cast<PowerClimb::Stat>(std::clamp(quest.nstat(), 0, 2))};
  powerClimbChanged();
}};

}  // namespace

void send_msg_2_178(int quest) {
  games::ClaimClimbQuest claim;
  claim.set_quest(quest);
  send(claim);
}
void send_msg_2_179(int chest) {
  games::ClaimClimbChest claim;
  claim.set_chest(chest);
  send(claim);
}
void send_msg_2_180(int quest) {
  games::FinishClimbQuest finish;
  finish.set_quest(quest);
  send(finish);
}
