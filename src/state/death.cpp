#include "state/death.h"

#include "base/messages.h"
#include "base/per_login.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "engine/timer.h"
#include "proto/fight.pb.h"
#include "state/amounts.h"
#include "state/session.h"
#include "world/roles.h"

namespace {

PerLogin<Timer> untold;

const On<fight::HeroDies> told{[](const fight::HeroDies& told) {
  untold->stop();
  heroDied({asc2utf(told.szkillname()), told.only_id(), told.has_timedie() ? told.timedie() : server.time()}, told.mapmark());
}};
const On<fight::RevivesSoon> revival{[](const fight::RevivesSoon& told) {
  untold->stop();
  heroRevivesSoon(countOf(told.seconds()));
}};

// A hero who was dead when he left the world is dead when he returns. If the server doesn't tell how he died, he must still be
// able to revive.
const Listening entered = worldEntered.listen([] {
  constexpr double patience = 3;  // seconds
  *untold = after(patience, [] {
    if (!PlayerPool.getHero()->alive()) heroDied({}, 0);
  });
});

}  // namespace

Sent SendMsg_7_9(ReviveAt where) {
  fight::Revive wish;
  wish.set_kind(static_cast<int>(where));
  return send(wish);
}
