// Passes what the server tells about the world to the world view, and the hero's steps to the server.
#include "world/world.h"

#include <algorithm>
#include <cmath>

#include "base/local_data.h"
#include "base/messages.h"
#include "base/per_login.h"
#include "base/text.h"
#include "engine/change.h"
#include "engine/log.h"
#include "proto/fight.pb.h"
#include "proto/logic.pb.h"
#include "state/amounts.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/known_rows.h"
#include "state/platform.h"
#include "state/role_messages.h"
#include "state/session.h"
#include "world/map.h"

namespace {

constexpr int largestMap = 4096;      // cells along each side
constexpr int highestLevel = 10'000;  // far beyond any real level; limits loops over levels

MapCell cellOf(const logic::Cell& told) {
  return {std::clamp(told.x(), 0, largestMap - 1), std::clamp(told.y(), 0, largestMap - 1)};
}

// For names, which are shown above the roles.
std::string read(const std::string& serverText) {
  constexpr int longestName = 40;
  return g_LimitStrLength(asc2utf(serverText), longestName);
}
template <class Number>
Number read(Number number) {
  return number;
}
// A field that the server leaves out hasn't changed.
#define TAKE(field, accessor) \
  if (told.has_##accessor()) role.field = read(told.accessor())

void setLife(Role& role, int life) {
  role.nNowHp = std::max(life, 0);
  if (role.nNowHp == 0 && role.dwMaxHP > 0) role.state = "die";
  else if (!role.alive()) role.state = "stand";
}

template <class Message>
void takeCommon(const Message& told, Role& role) {
  TAKE(fullname, fullname);
  TAKE(job, job);
  TAKE(sex, sex);
  TAKE(dwLevel, dwlevel);
  TAKE(dwMaxHP, dwmaxhp);
  if (told.has_nnowhp()) setLife(role, told.nnowhp());
  TAKE(ClanID, clanid);
  TAKE(szClanName, szclanname);
  TAKE(dwGroupId, dwgroupid);
  if (constexpr int free = 3; role.dwGroupId == free) role.dwGroupId = 0;  // 3 also means that there is no team
  TAKE(dir, dir);
  for (const auto& [slot, look] : told.yigui()) role.Yigui[slot] = look;
  for (const auto& [position, picture] : told.follower()) role.follower[position] = picture;
  role.dwLevel = std::clamp(role.dwLevel, 0, highestLevel);
  // These values select pictures, so they must be valid.
  role.job = std::clamp(role.job, 0, 2);
  role.sex = std::clamp(role.sex, 0, 1);
  role.dir &= 7;
}

void takeAttributes(const logic::HeroAttributes& told, HeroAttributes& hero) {
  struct Attribute {
    const char* name;
    double HeroAttributes::* field;
  };
#define NAMED(field) {#field, &HeroAttributes::field},
  static constexpr Attribute attributes[] = {EVERY_HERO_ATTRIBUTE(NAMED)};
#undef NAMED
  for (const auto& [name, field] : attributes) {
    const auto* const named = told.GetDescriptor()->FindFieldByName(name);
    const double value = told.GetReflection()->GetDouble(told, named);
    if (told.GetReflection()->HasField(told, named) && std::isfinite(value)) hero.*field = value;
  }
  for (const auto& [type, value] : told.arrattr()) hero.arrAttr[type] = value;
}

// The hero has entered the world once his record and his map have been told, in any order.
PerLogin<bool> isThere;
void checkArrival() {
  if (*isThere || !PlayerPool.getHero() || Map_GetNowMapData().MapID == 0) return;
  *isThere = true;
  worldEntered();
}

// After a change of the map, the server refuses the last steps that the hero took on the old one, by putting him back to the
// entrance of the new map. Over a slow connection he may have set out from there already, so such a refusal is ignored for a
// while.
constexpr double slowest = 4;  // seconds, there and back
struct LastSteps {
  double toldAt = -slowest, refusedUntil = 0;
  MapCell entrance;
};
PerLogin<LastSteps> lastSteps;

const On<logic::EnterMap> entered{[](const logic::EnterMap& told) {
  lastSteps->entrance = cellOf(told.logicpos());
  lastSteps->refusedUntil = lastSteps->toldAt + slowest;
  enterMap(told.mapid(), lastSteps->entrance);
  checkArrival();
}};

// Logs a level of the hero that the table lacks. It is shown like the highest one.
void lookUp(const HeroRecord& hero) {
  static int missed = 0;
  if (hero.dwLevel == 0 || exp_table_index(hero.dwLevel, hero.job)) return;
  if (changeTo(missed, hero.dwLevel)) debugLog("the table exp lacks the level ", hero.dwLevel, " of class ", hero.job);
}

const On<logic::HeroRecord> heroTold{[](const logic::HeroRecord& told) {
  const int id = told.has_id() ? told.id() : PlayerPool.heroId;
  if (id == 0) return debugLog("the hero's first record lacks his id");
  HeroRecord& role = heroAppears(id);
  readHero(told, role);
  lookUp(role);
  if (told.has_platid()) *heroPlatform = told.platid();
  if (told.has_dwonlyid()) setLocalDataOwner(role.dwOnlyID);
  checkArrival();
  heroChanged();
  FunctionOpen.refresh();
}};

Cell nameOfKind(const Role& role) {
  const auto read = [&role](const Table& table, const char* name, const char* column) {
    knowsRow(table, name, role.crettypeid);
    return table[role.crettypeid][column];
  };
  if (role.pType == Role::npc) return read(mydb_npcgen_tbl, "npcgen", "NpcName");
  if (role.pType == Role::monster) return read(mydb_monster_tbl, "monster", "MonsterName");
  return read(mydb_item_base_tbl, "item_base", "物品名称|szName");
}

const On<logic::RoleAppears> appeared{[](const logic::RoleAppears& told) {
  Role& role = roleAppears(told.id());
  takeCommon(told, role);
  TAKE(pType, ptype);
  TAKE(crettypeid, crettypeid);
  if (role.fullname.empty() && role.crettypeid) role.fullname = shownName(nameOfKind(role));
  TAKE(szMasterName, szmastername);
  TAKE(feature_state.hidden, hidden);
  TAKE(wuyinflag, wuyinflag);
  if (told.has_infamy()) role.infamy = Role::Infamy(std::clamp<int>(told.infamy(), Role::honest, Role::redName));
  if (told.has_logicpos()) role.standAt(cellOf(told.logicpos()));
}};

const On<logic::RoleMoves> moved{[](const logic::RoleMoves& told) {
  std::vector<MapCell> path;
  for (const logic::Cell& cell : told.path()) path.push_back(cellOf(cell));
  const bool isRefusal = told.id() == PlayerPool.heroId && !path.empty();
  if (isRefusal && path.back() == lastSteps->entrance && runTime() < lastSteps->refusedUntil) return;
  roleMoves(told.id(), path);
}};

const On<logic::RoleLeaves> left{[](const logic::RoleLeaves& told) {
  if (told.id() != PlayerPool.heroId) roleLeaves(told.id());  // the hero himself only goes to another map
}};

const On<fight::Struck> struck{[](const fight::Struck& told) {
  roleStruck({told.attacker(), told.target(), told.damage(), told.critical() == 1, told.skillid()});
  if (told.target() == PlayerPool.heroId && told.damage() >= 0) isStruckBy(told.attacker());
  const RoleRef<Role> target = PlayerPool.getPlayerById(told.target());
  if (!target || !told.has_nnowhp()) return;
  setLife(*target, told.nnowhp());
  if (target->id == PlayerPool.heroId) heroChanged();
}};

void tellStep(MapCell cell) {
  lastSteps->toldAt = runTime();
  logic::Move move;
  logic::Cell& next = *move.add_path();
  next.set_x(cell.x);
  next.set_y(cell.y);
  send(move);
}
[[maybe_unused]] const bool joined = (onHeroStep = tellStep, ingotsHeld = [] { return PlayerPool.getHero()->dwZhuGold; }, true);

}  // namespace

void readHero(const logic::HeroRecord& told, HeroRecord& role) {
  const std::string before = role.fullname;
  takeCommon(told, role);
  TAKE(strName, strname);
  if (role.strName.empty() || role.strName == before) role.strName = role.fullname;
  TAKE(peaklevel, peaklevel);
  TAKE(VIPLevel, viplevel);
  TAKE(i64NowExp, i64nowexp);
  TAKE(i64MaxExp, i64maxexp);
  TAKE(dwZhuGold, dwzhugold);
  TAKE(dwGold, dwgold);
  TAKE(nFighting, nfighting);
  for (std::int64_t* amount : {&role.i64NowExp, &role.dwZhuGold, &role.dwGold, &role.nFighting}) *amount = amountTold(*amount);
  TAKE(nNowMp, nnowmp);
  TAKE(dwMaxMP, dwmaxmp);
  TAKE(nBodyNum, nbodynum);
  TAKE(monthcardleftdays, monthcardleftdays);
  TAKE(gotevercard, gotevercard);
  TAKE(daycardvalue, daycardvalue);
  TAKE(maxBadge, maxbadge);
  TAKE(nowBadge, nowbadge);
  TAKE(rolecreatetime, rolecreatetime);
  TAKE(Anger, anger);
  TAKE(dragonprogress, dragonprogress);
  TAKE(rideid, rideid);
  TAKE(speState, spestate);
  TAKE(pkMode, pkmode);
  TAKE(pkValue, pkvalue);
  for (int* count : {&role.VIPLevel, &role.dragonprogress}) *count = countOf(*count);
  if (told.has_attributes()) takeAttributes(told.attributes(), role);
  TAKE(dwOnlyID, dwonlyid);
}
