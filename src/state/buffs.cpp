/*
 * Keeps the running buffs by role, with the hero under a key of his own. Each message replaces one
 * role's whole list and then fires buffsChanged. A lost connection empties the hero's list.
 */
#include "state/buffs.h"

#include <map>
#include <set>
#include <utility>

#include "base/messages.h"
#include "base/per_login.h"
#include "engine/log.h"
#include "engine/timer.h"
#include "proto/logic.pb.h"
#include "state/session.h"
#include "world/roles.h"

namespace {

constexpr int hero = -1;  // the hero's key in `buffs`, whatever his id in view; 0 is no role
int keyOf(int roleId) { return roleId == PlayerPool.heroId ? hero : roleId; }
PerLogin<std::map<int, std::vector<BuffRecord>>> buffs;  // by role

const On<logic::Buffs> told{[](const logic::Buffs& told) {
  // Roles out of view are dropped here, so the map doesn't keep growing. The hero's entry stays in
  // any case.
  std::erase_if(*buffs, [](const auto& entry) { return entry.first != hero && !PlayerPool.playerList.contains(entry.first); });
  std::vector<BuffRecord>& running = (*buffs)[told.has_id() ? keyOf(told.id()) : hero];
  running.clear();
  for (const logic::Buffs::Buff& buff : told.buffs()) {
    // Milliseconds left become a point in run time: 2500 told at 100 ends at 102.5.
    const BuffRecord read{.statusid = buff.statusid(),
                          .lev = buff.lev(),
                          .ends = runTime() + static_cast<double>(buff.residualtime()) / 1000,
                          .showLevel = buff.showlevel()};
    // Buffs without a table row are left out, and each such pair is logged once.
    if (read.row()) running.push_back(read);
    else if (static std::set<std::pair<int, int>> missed; missed.emplace(read.statusid, read.lev).second)
      debugLog("the table status lacks ", read.statusid, " with level ", read.lev);
  }
  buffsChanged();
}};

// Without a connection, nothing tells when the hero's buffs end.
const Listening lost = connectionLost.listen([] {
  (*buffs)[hero].clear();
  buffsChanged();
});

}  // namespace

// A role without an entry gets an empty one, so the reference is valid.
const std::vector<BuffRecord>& buffsOf(int roleId) { return (*buffs)[keyOf(roleId)]; }
