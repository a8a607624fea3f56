/*
 * Keeps the states of the bosses and works out which ones the hero can fight now. Remaining
 * seconds from the server become run times on arrival, so countdowns go on without further
 * messages, and a timer raises bossesChanged to refresh them. isOpen() and nIndex() combine these
 * states with the hero and the tables, so their answers can change between messages.
 */
#include "state/bosses.h"

#include <algorithm>
#include <cmath>

#include "base/globals.h"
#include "base/messages.h"
#include "engine/timer.h"
#include "proto/dungeons.pb.h"
#include "proto/logic.pb.h"
#include "state/inscriptions.h"
#include "state/known_rows.h"
#include "world/roles.h"

namespace {

PerLogin<Timer> seconds;

const On<logic::BossStates> told{[](const logic::BossStates& told) {
  // Each message is a full list: bosses that it doesn't name are forgotten.
  BossInfo->states.clear();
  for (const logic::BossStates::Boss& boss : told.bosses()) {
    const int id = static_cast<int>(boss.dwmonid());
    if (!knowsRow(mydb_boss_tbl, "boss", id)) continue;
    if (!isForHero(id)) continue;
    // At run time 1000, 90 seconds become 1090. Zero or less becomes 0, which means no wait.
    const auto at = [](double seconds) { return seconds > 0 ? runTime() + seconds : 0; };
    BossInfo->states[id] = {id, boss.has_dwtype() ? boss.dwtype() : bossKind(id), at(boss.dwtime()), at(boss.ncd())};
  }
  BossInfo->sacrifices = {told.sacrifices().begin(), told.sacrifices().end()};
  BossInfo->shamRooms.reset();
  if (told.has_ncopylog()) BossInfo->shamRooms = told.ncopylog();
  BossInfo->prizesLeft = told.paybossprizelimit();
  *seconds = every(1, [] { bossesChanged(); });
  bossesChanged();
  const logic::BossRequest& asked = told.asked();
  // An answer that names no request sets noPanel, so that it doesn't open the screen.
  bossesTold({asked.kind(), asked.nopanel() || !told.has_asked(), asked.boss(), asked.floorlist()});
}};

const On<dungeons::BossComes> comes{[](const dungeons::BossComes& told) {
  if (const auto known = BossInfo->states.find(told.boss()); known != BossInfo->states.end()) {
    known->second.comesAt = 0;
    bossesChanged();
  }
  bossComes(told.boss());
}};

}  // namespace

bool canFace(int boss) { return PlayerPool.getHero()->dwLevel >= bossLevel(boss); }
bool isForHero(int boss) {
  return bossKind(boss) != personalBoss || mydb_boss_tbl[boss]["职业区分"] == PlayerPool.getHero()->job;
}

double BossState::dwTime() const { return comesAt > 0 ? comesAt - runTime() : 0; }
// Rounds up, so 61 seconds show as 2 minutes and the last second still as 1.
int BossState::minutes() const { return static_cast<int>(std::ceil(std::max(dwTime(), 0.) / 60)); }
double BossState::nCD() const { return std::max(freeAt - runTime(), 0.); }

BossState::Standing BossState::nIndex() const {
  if (!canFace(dwMonID)) return aboveHero;
  const bool waits = dwType == ancientBoss ? BossInfo->sacrifices.contains(dwMonID) && !isSummoned(dwMonID) : dwTime() > 0;
  return waits ? waiting : ready;
}

bool BossState::isOpen() const {
  const TableRow row = mydb_boss_tbl[dwMonID];
  switch (dwType) {
    // A sham room keeps a field boss open even while the real one is away.
    case fieldBoss: return canFace(dwMonID) && (hasShamRoom(dwMonID) || dwTime() <= 0);
    case personalBoss:
    case darkBoss: return canFace(dwMonID) && dwTime() <= 0;
    case illusionBoss: {
      const TableRow room = bosshuanjing_tbl_index(dwMonID);
      const RoleRef<HeroRecord> hero = PlayerPool.getHero();
      return dwTime() <= 0 && hero->nFighting >= room["进入所需战力"] &&
             hero->dwLevel >= mydb_mapinfo_tbl[room["BOSS所在地图"]]["等级限制|nLevLimit"];
    }
    case darkHallBoss: return dwTime() <= 0 && PlayerPool.getHero()->dwLevel >= row["BOSS房间等级限制|nLimitLV"];
    case ancientBoss: return canFace(dwMonID) && isSummoned(dwMonID);
    case timeSpaceBoss: return canFace(dwMonID) && dwTime() <= 0 && g_bInstriptionLock(row["进入地图需要解锁的铭文页"]);
    // Guild and demon hall bosses end here, so openBosses() counts none of them.
    default: return false;
  }
}

Sent send_msg_2_11(const BossQuestion& question) {
  logic::BossRequest request;
  request.set_kind(question.kind);
  request.set_nopanel(question.noPanel);
  request.set_boss(question.boss);
  request.set_floorlist(question.floorList);
  return send(request);
}

// While no states are known, each call asks again, without opening the screen, and returns the
// empty map at once.
const std::map<int, BossState>& g_getBossStateData() {
  if (BossInfo->states.empty()) send_msg_2_11({.noPanel = true});
  return BossInfo->states;
}

std::int64_t voucherPrice(int floor) {
  using enum Global;
  constexpr Global prices[] = {firstFloorVoucherPrice, firstFloorVoucherPrice,  secondFloorVoucherPrice,
                               thirdFloorVoucherPrice, fourthFloorVoucherPrice, fifthFloorVoucherPrice};
  // Floors outside 1 to 5 get the price of the first.
  return globalValue(prices[floor > 0 && floor < 6 ? floor : 0]);
}

// A set bit means that the room is used up: 7003 tests bit 3. The range check keeps the shift
// within the 32 bits, and before the server has told them no room is open.
bool g_goToShamBoss(int shamRoom) {
  constexpr int first = 7000, rooms = 32;
  return shamRoom >= first && shamRoom < first + rooms && BossInfo->shamRooms &&
         !(*BossInfo->shamRooms >> (shamRoom - first) & 1);
}

bool hasShamRoom(int boss) { return g_goToShamBoss(mydb_boss_tbl[boss]["假副本id"]); }

bool isSummoned(int ancientBoss) {
  const auto slain = BossInfo->sacrifices.find(ancientBoss);
  return slain != BossInfo->sacrifices.end() && slain->second >= mydb_boss_tbl[ancientBoss]["献祭怪物数量"];
}

std::array<int, demonHallBoss + 1> openBosses() {
  std::array<int, demonHallBoss + 1> counts{};
  // The kind is a usable index because isOpen() is false for unknown kinds.
  for (const auto& [id, state] : BossInfo->states)
    if (state.isOpen()) ++counts[state.dwType];
  return counts;
}
