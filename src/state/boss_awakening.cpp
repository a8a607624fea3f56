/*
 * Merges the server's messages about boss awakening into one record and then tells listeners.
 */
#include "state/boss_awakening.h"

#include "base/messages.h"
#include "proto/games.pb.h"
#include "state/amounts.h"

namespace {

// Messages may be partial: a missing total, and bosses or conditions that aren't named, leave the
// earlier values in place.
const OnRecord<games::Awakening> told{[](const games::Awakening& told) {
  BossAwakenRecord& record = *bossAwakening;
  record.known = true;
  if (told.has_totalpoint()) record.totalpoint = told.totalpoint();
  for (const auto& boss : told.bossstateinfos())
    if (boss.dead() == 1) record.dead.insert(boss.nindex());
    else record.dead.erase(boss.nindex());
  for (const auto& condition : told.conditioninfos())
    record.conditions[condition.type()] = {countOf(condition.curindex()), condition.val()};
  bossAwakeningChanged();
}};

}  // namespace

void send_msg_28_122() { send(games::QueryAwakening()); }
