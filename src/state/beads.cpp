/*
 * Holds the bead as last told by the server and derives its limit, filling and remaining claims,
 * which also depend on the hero's level and a global setting.
 */
#include "state/beads.h"

#include <algorithm>
#include <cstdio>

#include "base/globals.h"
#include "base/messages.h"
#include "proto/dungeons.pb.h"
#include "world/roles.h"

namespace {

const OnRecord<dungeons::Bead> told{[](const dungeons::Bead& bead) {
  *BeadsExpInfo = {std::max<std::int64_t>(bead.nowexp(), 0), bead.daytime()};
  beadChanged();
}};

}  // namespace

// Without a hero it is 0, which percent() shows as 0.0%.
std::int64_t Bead::capacity() const {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  return hero ? mydb_ball_tbl[hero->dwLevel]["经验上限"].integer() : 0;
}
std::string Bead::percent() const {
  const auto full = static_cast<double>(capacity());
  char text[32];
  std::snprintf(text, sizeof text, "%.1f%%", full > 0 ? 100 * static_cast<double>(nowexp) / full : 0);
  return text;
}
// Never negative: 7 claims of 5 allowed leave 0.
int Bead::claimsLeft() const { return std::max(int(globalValue(Global::experienceBeadClaimsPerDay)) - std::max(daytime, 0), 0); }

bool claimsThreefold(int vipLevel) { return mydb_vipconfig_tbl[vipLevel]["经验灵珠是否3倍"] == 1; }

void send_msg_20_111(int mode) {
  dungeons::ClaimBead claim;
  claim.set_mode(mode);
  send(claim);
}
