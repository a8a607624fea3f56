/*
 * Keeps the battle pass as the server last told it and finds the rewards that still wait. Each
 * message replaces the whole state before the events are raised, so listeners see the new one.
 * Claiming just sends a request; `had` changes with the next message.
 */
#include "state/battle_pass.h"

#include <algorithm>

#include "base/messages.h"
#include "base/server_clock.h"
#include "proto/activities.pb.h"
#include "state/activities.h"

namespace {

// The sets in `had` follow the values of PassTrack, which waits() uses as the index.
const On<activities::BattlePass> told{[](const activities::BattlePass& pass) {
  const auto levels = [](const auto& claimed) { return std::set<int>(claimed.begin(), claimed.end()); };
  constexpr int highestLevel = 10'000;  // far beyond any real level; limits the loops over all levels
  *DragonWarfareInfo = {.curlevel = std::min(pass.curlevel(), highestLevel),
                        .curpoint = pass.curpoint(),
                        .kingorderflag = pass.kingorderflag(),
                        .had = {levels(pass.elite()), levels(pass.king())},
                        .curjifen = pass.curjifen(),
                        .isOpen = pass.isopen()};
  battlePassChanged();
  activitiesChanged();
}};

const ActivityDot dot{ActivityMenu::DragonWarfare, [] { return DragonWarfareInfo->firstWaiting() > 0; }};

}  // namespace

bool BattlePass::waits(int level, PassTrack track) const {
  const Cell reward = mydb_shenlong_tbl[level][track == PassTrack::elite ? "普通奖励" : "高级奖励"];
  return has(track) && level <= curlevel && reward && !had[static_cast<int>(track)].contains(level);
}

// Levels count from 1, which leaves 0 free to mean that nothing waits.
int BattlePass::firstWaiting() const {
  for (int level = 1; level <= curlevel; ++level)
    if (waits(level, PassTrack::elite) || waits(level, PassTrack::king)) return level;
  return 0;
}

// An activity without entries doesn't count as over unless its id is 0.
bool battlePassIsOver(int mainId) {
  const std::vector<TableRow>& entries = entriesOf(mainId);
  return !mainId || (!entries.empty() && entries[0]["关键字3|key3"] < server.time());
}

Sent send_msg_28_131(int level, PassTrack track) {
  activities::BattlePassClaim claim;
  claim.set_level(level);
  claim.set_track(static_cast<int>(track));
  return send(claim);
}
