/*
 * Asks the server to mount or dismount, with one request for both.
 */
#include "state/mounts.h"

#include "base/messages.h"
#include "proto/logic.pb.h"
#include "state/companions.h"
#include "world/roles.h"

std::optional<int> MountRecord::getMountsId() const {
  const int grade = mounts.level();
  return grade ? std::optional(grade) : std::nullopt;
}

void g_AtcionUpDownHorse() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  // A rider sends the id he rides; otherwise the mount's grade serves as the id.
  const int mount = hero->rideid ? hero->rideid : MountsInfo->getMountsId().value_or(0);
  if (!mount) return;
  logic::Ride ride;
  ride.set_rideid(mount);
  send(ride);
}
