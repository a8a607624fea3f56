#include "state/bosses.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "base/map.h"
#include "base/messages.h"
#include "base/roles.h"
#include "base/screen_stack.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "base/world.h"
#include "engine/timer.h"
#include "proto/dungeons.pb.h"
#include "proto/logic.pb.h"
#include "proto/shop.pb.h"
#include "state/inscriptions.h"
#include "state/travel.h"

namespace {

constexpr int freeFlightVip = 3;  // from this level on the server takes him nearer

int levelOf(int boss) { return mydb_boss_tbl[boss]["BOSS等级|BossLevel"]; }
bool isStrongEnough(int boss) { return PlayerPool.getHero()->dwLevel >= levelOf(boss); }
bool hasShamRoom(int boss) { return g_goToShamBoss(mydb_boss_tbl[boss]["假副本id"]); }

PerLogin<Timer> seconds;

const On<logic::BossStates> told{[](const logic::BossStates& told) {
  BossInfo->states.clear();
  const int job = PlayerPool.getHero()->job;
  for (const logic::BossStates::Boss& boss : told.bosses()) {
    const int id = static_cast<int>(boss.dwmonid());
    const TableRow row = mydb_boss_tbl[id];
    if (!row || (bossKind(id) == personalBoss && row["职业区分"] != job)) continue;
    const auto at = [](double seconds) { return seconds > 0 ? runTime() + seconds : 0; };
    BossInfo->states[id] = {id, boss.dwtype(), at(boss.dwtime()), at(boss.ncd())};
  }
  BossInfo->sacrifices = {told.sacrifices().begin(), told.sacrifices().end()};
  if (told.has_ncopylog()) BossInfo->shamRooms = told.ncopylog();
  BossInfo->prizesLeft = told.paybossprizelimit();
  *seconds = every(1, [] { bossesChanged(); });
  bossesChanged();
  const logic::BossRequest& asked = told.asked();
  bossesTold({asked.kind(), asked.nopanel(), asked.boss(), asked.floorlist()});
}};

// What he does once the server has set him down. Until then he may be taken elsewhere.
struct Transfer {
  int mapId = 0;
  std::function<void()> goOn;
};
PerLogin<Transfer> transfer;
const Listening landed = mapEntered.listen([] {
  if (std::exchange(*bossMap, std::nullopt)) bossMapChanged();
  const Transfer begun = std::exchange(*transfer, {});
  if (begun.goOn && begun.mapId == Map_GetNowMapData().MapID) begun.goOn();
});

Place landingPlace(const TableRow& boss) {
  if (PlayerPool.getHero()->VIPLevel >= freeFlightVip)
    return {boss["传送地图id"], {boss["传送X坐标"], boss["传送Y坐标"]}};
  return {boss["VIP不足传送地图"], {boss["VIP不足传送X坐标"], boss["VIP不足传送Y"]}};
}

void walkTo(int boss) {
  const TableRow row = mydb_boss_tbl[boss];
  travel({.to = {row["所在地图|boss_map_id"], {row["PointX"], row["PointY"]}}, .shoe = Road::keptForVips});
}

// From where the server would set him down he goes on by himself.
void goThere(int boss, int target, int kind, std::function<void()> goOn) {
  const Place landing = landingPlace(mydb_boss_tbl[boss]);
  if (Map_GetNowMapData().MapID == landing.mapId && PlayerPool.getHero()->logicPos == landing.cell) return goOn();
  *transfer = {landing.mapId, std::move(goOn)};
  SendMsg_2_46(target, kind);
}

const On<logic::OnBossMap> onMap{[](const logic::OnBossMap& told) {
  *bossMap = BossMap{told.kind(), told.boss(), told.floor(), told.shamroom(),
                     told.seconds() > 0 ? runTime() + told.seconds() : 0};
  bossMapChanged();
}};

const On<logic::BossDamage> hurt{[](const logic::BossDamage& told) {
  const auto read = [](const logic::BossDamage::Player& player) {
    return BossDamage::Player{asc2utf(player.szname()), static_cast<double>(player.damage())};
  };
  BossDamage damage{read(told.myinfo()), {}, told.bossid()};
  for (const auto& player : told.infos()) damage.Infos.push_back(read(player));
  bossHurt(damage);
}};

const On<logic::BossDrops> drops{
    [](const logic::BossDrops& told) { g_FakeBossPlayItemFly({told.itemid().begin(), told.itemid().end()}); }};

const On<dungeons::BossComes> comes{[](const dungeons::BossComes& told) { bossComes(told.boss()); }};

const On<logic::BossDrawn> drawn{[](const logic::BossDrawn& told) { bossDrawn(told.boss()); }};

}  // namespace

double BossState::dwTime() const { return comesAt > 0 ? comesAt - runTime() : 0; }
int BossState::minutes() const { return static_cast<int>(std::ceil(std::max(dwTime(), 0.) / 60)); }
double BossState::nCD() const { return std::max(freeAt - runTime(), 0.); }

BossState::Standing BossState::nIndex() const {
  if (!isStrongEnough(dwMonID)) return aboveHero;
  const bool waits = dwType == ancientBoss ? BossInfo->sacrifices.contains(dwMonID) && !isSummoned(dwMonID) : dwTime() > 0;
  return waits ? waiting : ready;
}

bool BossState::isOpen() const {
  const TableRow row = mydb_boss_tbl[dwMonID];
  switch (dwType) {
    case fieldBoss:
      return isStrongEnough(dwMonID) && (hasShamRoom(dwMonID) || dwTime() <= 0);
    case personalBoss:
    case darkBoss:
      return isStrongEnough(dwMonID) && dwTime() <= 0;
    case illusionBoss: {
      const TableRow room = bosshuanjing_tbl_index(dwMonID);
      const RoleRef<HeroRecord> hero = PlayerPool.getHero();
      return dwTime() <= 0 && hero->nFighting >= room["进入所需战力"] &&
             hero->dwLevel >= mydb_mapinfo_tbl[room["BOSS所在地图"]]["等级限制|nLevLimit"];
    }
    case darkHallBoss:
      return dwTime() <= 0;
    case ancientBoss:
      return isStrongEnough(dwMonID) && isSummoned(dwMonID);
    case timeSpaceBoss:
      return isStrongEnough(dwMonID) && dwTime() <= 0 && g_bInstriptionLock(row["进入地图需要解锁的铭文页"]);
    default:
      return false;
  }
}

void send_msg_2_11(const BossQuestion& question) {
  logic::BossRequest request;
  request.set_kind(question.kind);
  request.set_nopanel(question.noPanel);
  request.set_boss(question.boss);
  request.set_floorlist(question.floorList);
  send(request);
}

const std::map<int, BossState>& g_getBossStateData() {
  if (BossInfo->states.empty()) send_msg_2_11({.noPanel = true});
  return BossInfo->states;
}

std::vector<BossState> g_getBossDataList() {
  std::vector<BossState> bosses;
  for (const auto& [id, state] : BossInfo->states)
    if (isStrongEnough(id)) bosses.push_back(state);
  for (BossState& boss : bosses)
    if (boss.dwType == fieldBoss && hasShamRoom(boss.dwMonID)) boss.comesAt = 0;
  std::ranges::sort(bosses, {}, [](const BossState& boss) {
    constexpr int ranks[] = {4, 1, 3, 2};  // field, dark, personal, all others
    const int rank = boss.dwType > 0 && boss.dwType <= darkBoss ? ranks[boss.dwType] : ranks[0];
    return std::tuple(std::max(boss.dwTime(), 0.), levelOf(boss.dwMonID), rank);
  });
  return bosses;
}

bool g_goToShamBoss(int shamRoom) {
  constexpr int first = 7000, rooms = 32;
  return shamRoom >= first && shamRoom < first + rooms && BossInfo->shamRooms &&
         !(*BossInfo->shamRooms >> (shamRoom - first) & 1);
}

bool isSummoned(int ancientBoss) {
  const auto slain = BossInfo->sacrifices.find(ancientBoss);
  return slain != BossInfo->sacrifices.end() && slain->second >= mydb_boss_tbl[ancientBoss]["献祭怪物数量"];
}

std::array<int, demonHallBoss + 1> openBosses() {
  std::array<int, demonHallBoss + 1> counts{};
  for (const auto& [id, state] : BossInfo->states)
    if (state.isOpen()) ++counts[state.dwType];
  return counts;
}

void goToBoss(int boss) {
  const TableRow row = mydb_boss_tbl[boss];
  if (hasShamRoom(boss)) return SendMsg_2_46(row["怪物ID|dwMonsterID"]);
  if (const BossState* state = bossState(boss); state && state->nCD() > 0) {
    PushMsg("暂时无法传送，已为您执行寻路前往");
    return walkTo(boss);
  }
  goThere(boss, row["怪物ID|dwMonsterID"], bossKind(boss), [boss] { walkTo(boss); });
}

void goToDarkHall(int floor, int firstBoss) {
  const TableRow row = mydb_boss_tbl[firstBoss];
  if (hasShamRoom(firstBoss)) return SendMsg_2_46(row["怪物ID|dwMonsterID"]);
  goThere(firstBoss, floor, darkHallBoss, [floor, firstBoss] {
    constexpr int doorkeeper = 52401;  // lets players on to these floors
    if (floor == 3 || floor == 4)
      g_FindNPCandOpenPanel(doorkeeper);
    else
      walkTo(firstBoss);
  });
}

void SendMsg_2_46(int target, int kind) {
  logic::GoToBoss request;
  request.set_target(target);
  if (kind) request.set_kind(kind);
  send(request);
}

bool isSwept(int personalBoss) {
  constexpr int firstDay = 7, never = -1;
  const Cell level = mydb_boss_tbl[personalBoss]["扫荡需要等级"];
  return g_getOpenServerDays() >= firstDay && level != never && PlayerPool.getHero()->dwLevel >= level;
}

void send_msg_2_41(int monster, int mode) {
  logic::ChallengeBoss request;
  request.set_monster(monster);
  request.set_mode(mode);
  send(request);
}

void callBoss(std::int64_t token, bool now) {
  logic::stQueryCallBoss query;
  query.set_i64itemid(token);
  query.set_bentercall(now);
  send(query);
}

void SendMsg_4_35(int mapId, int x, int y) {
  shop::MoveTo move;
  move.set_mapid(mapId);
  move.set_x(x);
  move.set_y(y);
  send(move);
}
void SendMsg_4_35() { send(shop::MoveTo()); }
void send_msg_2_77() { send(logic::GoToMainCity()); }
