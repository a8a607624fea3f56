/*
 * Keeps the hero's progress in the realm as the server tells it, and sends the requests to enter
 * and to claim the reward. Each message rebuilds the record, and realmChanged follows.
 */
#include "state/disordered_realm.h"

#include <algorithm>
#include <cstdio>

#include "base/messages.h"
#include "proto/events.pb.h"
#include "state/amounts.h"

namespace {

const OnRecord<events::DisorderedRealm> told{[](const auto& told, const auto& news) {
  const int wave = countOf(told.wave());
  // A falling wave number, such as 8 to 1, marks the new floor. The extra event lets listeners see
  // the hero outside before the new record puts him inside again.
  if (wave < realm->wave) {  // another floor begins, perhaps on the same map
    realm->inside = false;
    realmChanged();
  }
  // Limits the cleared floor to the rows that exist. The end is kept as a moment of run time, and
  // a message without seconds leaves it unchanged.
  const int floors = static_cast<int>(mydb_wuxumijing_tbl.size());  // in the client's table
  *realm = {std::clamp(told.fbfloor(), 0, floors),
            told.isrepeat(),
            told.inside(),
            wave,
            countOf(told.waves()),
            countOf(told.deaths()),
            news.has_seconds() ? runTime() + news.seconds() : realm->endsAt};
  realmChanged();
}};

}  // namespace

std::string clearTime(int seconds) {
  const int hours = seconds / 3600;
  char text[32];
  std::snprintf(text, sizeof text, hours ? "%d:%02d:%02d" : "%02d:%02d:%02d", hours, seconds / 60 % 60, seconds % 60);
  return text;
}

void send_msg_19_32(bool repeat) {
  events::EnterDisorderedRealm enter;
  enter.set_repeat(repeat);
  send(enter);
}
Sent claimRealmPrize() { return send(events::ClaimRealmPrize()); }
