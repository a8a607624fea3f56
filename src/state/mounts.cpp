#include "state/mounts.h"

#include "base/messages.h"
#include "base/roles.h"
#include "proto/logic.pb.h"

namespace {

const On<logic::Mount> told{[](const logic::Mount& told) { MountsInfo->grade = told.grade(); }};

}  // namespace

void g_AtcionUpDownHorse() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const int mount = hero->rideid ? hero->rideid : MountsInfo->getMountsId().value_or(0);
  if (!mount) return;
  logic::Ride ride;
  ride.set_rideid(mount);
  send(ride);
}
