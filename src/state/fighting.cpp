#include "state/fighting.h"

#include <algorithm>
#include <limits>
#include <map>
#include <set>

#include "base/ground_tap.h"
#include "base/local_data.h"
#include "base/map.h"
#include "base/selection.h"
#include "base/world.h"
#include "engine/timer.h"
#include "state/bosses.h"
#include "state/casting.h"
#include "state/instance_maps.h"
#include "state/order.h"
#include "state/per_sign_in.h"
#include "state/travel.h"

namespace {

constexpr double pace = 0.1;
constexpr int nearby = 8, anywhere = std::numeric_limits<int>::max();
constexpr int place = 5;        // steps around the post that he holds
constexpr int fallen = -1;      // no role's id
constexpr double patience = 3;  // seconds

struct Mind {
  int skill = 0;           // that the player wants: cast as soon as he can
  double ledAt = -100;     // in run time: by the player's own hand, with a skill or a way
  double layAt = -100;     // likewise: dead
  struct {
    int id = 0;
    bool isFoe = false;
    double seenAt = 0;
  } choice;      // whom the player has selected, to fight him or to help him
  int left = 0;  // from whom he has led him away, until he is near him again
  struct {
    int id = 0;
    double at = 0;
  } struck;  // by whom, the last time since the player has led him anywhere
  std::weak_ptr<const std::function<void()>> way;  // the end of the one that he has chosen himself
  std::set<int> leftBehind;                        // things on which he has stood, and which he may not take
  Timer decides, returns;
};
PerLogin<Mind> mind;

struct Battleground {
  int panels = 0;
  bool againstPlayers = false;
  int mapId = 0;        // where he is
  bool isHere = false;  // and whether that is one, even if its panel has closed
};
PerLogin<Battleground> battleground;

HeroRecord& hero() { return *PlayerPool.getHero(); }
int distanceTo(const Role& role) { return steps(hero().logicPos, role.logicPos); }
bool isSafe(const Role& role) { return Map_GetNowMapBlock(role.logicPos.x, role.logicPos.y) == safeZone; }
bool isFoe(const Role& role) { return role.id && role.alive() && GetRelation(role) == hostile && canBeSeen(role); }
bool isOfPlayers(const Role& role) { return role.pType != Role::monster || !role.szMasterName.empty(); }

// --- Whom he attacks by himself: the first rule that fits somebody tells.

bool isAboveHim(const Role& boss) {  // others are met by whoever is let in
  constexpr int free[] = {fieldBoss, darkBoss, ancientBoss, timeSpaceBoss};
  return std::ranges::count(free, bossKind(boss.crettypeid)) && !canFace(boss.crettypeid);
}
// He fights it where the player has led him to it, but doesn't cross a map for it on which weaker ones live.
bool isFarAndAboveHim(const Role& monster) {
  const int highest = hero().dwLevel + 5;
  return monster.dwLevel > highest && distanceTo(monster) > nearby && lowestLevelHere().value_or(monster.dwLevel) <= highest;
}
bool holdsPlace() { return autoFight->post.x >= 0; }

bool strikesBack(const Role& foe) { return !isOfPlayers(foe) || Load_Local_Data(0, "keepsPeace").empty(); }  // a setting

constexpr struct {
  bool (*fits)(const Role&);
  bool attacks;
} rules[] = {
    {[](const Role& role) { return !isFoe(role); }, false},
    {[](const Role& role) { return role.id == mind->struck.id && runTime() < mind->struck.at + patience && strikesBack(role); }, true},
    {[](const Role& role) { return isOfPlayers(role) && !battleground->againstPlayers; }, false},  // he picks no quarrel
    {[](const Role& role) { return autoFight->quarry == role.crettypeid; }, true},
    {[](const Role&) { return autoFight->quarry != 0; }, false},
    {[](const Role& role) { return holdsPlace() && steps(autoFight->post, role.logicPos) <= place; }, true},
    {[](const Role&) { return holdsPlace(); }, false},
    {[](const Role&) { return isOnBattleground(); }, true},
    {isAboveHim, false},
    {isFarAndAboveHim, false},
    {[](const Role&) { return true; }, true},
};
bool attacksByHimself(const Role& role) {
  return std::ranges::find_if(rules, [&](const auto& rule) { return rule.fits(role); })->attacks;
}

// --- Where he goes

// Whoever steps on such a cell is taken to another map.
bool leadsAway(MapCell cell) {
  return gatesLeadAway(Map_GetNowMapData().MapID) && std::ranges::count(nowMap().gates, cell, &Gate::cell) > 0;
}

// Whether he can walk there in so many steps, without being led to another map.
bool canReach(MapCell cell, int farthest) {
  const MapCell here = hero().logicPos;
  if (steps(here, cell) <= 1) return true;
  const std::vector<MapCell> way = nowWalkGrid().path(here, cell);
  return !way.empty() && way.back() == cell && std::ssize(way) <= farthest && std::ranges::none_of(way, leadsAway);
}

template <class Condition>
RoleRef<Role> nearest(int farthest, Condition isWanted) {
  std::vector<std::shared_ptr<Role>> found;
  for (const auto& [id, role] : PlayerPool.playerList)
    if (distanceTo(*role) <= farthest && isWanted(*role)) found.push_back(role);
  std::ranges::stable_sort(found, {}, [](const auto& role) { return distanceTo(*role); });
  const auto first = std::ranges::find_if(found, [&](const auto& role) { return canReach(role->logicPos, farthest); });
  return first == found.end() ? nullptr : *first;
}

// On this map; nowhere if he stands.
MapCell wayEnd() {
  const StepList& way = hero().stepList;
  const auto end = std::ranges::find_if(way, [](const Step& step) { return step.x >= 0; });
  return end == way.end() ? MapCell() : MapCell{end->x, end->y};
}

// Whether he stands no farther from the cell than this. If not, he goes there, unless the player leads him.
bool comesWithin(int reach, MapCell cell) {
  const bool isNear = steps(hero().logicPos, cell) <= reach;
  if (isLed()) return isNear;
  if (isNear) {
    hero().stopRun();
    return true;
  }
  if (hero().stepList.empty() || steps(wayEnd(), cell) > reach) walk(0, cell, reach);
  return false;
}

// --- Whom the player has chosen

RoleRef<Role> chosen() {
  const RoleRef<Role> role = PlayerPool.getPlayerById(chosenRole);
  const bool isSomebody = role->pType == Role::player || role->pType == Role::monster;
  return isSomebody && role->id != mind->left && role->alive() && canBeSeen(*role) ? role : RoleRef<Role>();
}

// He forgets whoever is dead or out of view for a while: a revival, or a flight across the map, only seems to take him away. And
// a friend or bystander who has become a foe: the player has selected him for something else.
void forgetTheGone() {
  auto& [id, wasFoe, seenAt] = mind->choice;
  const RoleRef<Role> role = PlayerPool.getPlayerById(chosenRole);
  const bool isHostile = role && GetRelation(*role) == hostile;
  const bool isNew = std::exchange(id, chosenRole) != chosenRole;
  const bool hasTurned = isHostile && !wasFoe && !isNew;
  if (role) wasFoe = isHostile;
  if (role || isNew) seenAt = runTime();
  if (id && (hasTurned || !role->alive() || runTime() > seenAt + patience)) CancelNowSelected();
  if (const RoleRef<Role> left = PlayerPool.getPlayerById(mind->left); !left || distanceTo(*left) <= nearby) mind->left = 0;
}

// Where the player leads him, he leaves his place behind him, and whoever is far from there.
void leaveFor(MapCell cell) {
  if (holdsPlace() && steps(autoFight->post, cell) > place) autoFight->post = {};
  const RoleRef<Role> foe = chosen();
  if (!isFoe(*foe) || steps(cell, foe->logicPos) <= std::max(nearby, distanceTo(*foe))) return;
  if (autoFight->on) CancelNowSelected();
  else mind->left = foe->id;  // whoever is nearer now comes first
}

// One whom he can't fight. Automatic fighting goes on with others.
void letGo(const Role& foe, bool automatic) {
  order->foe = 0;
  if (automatic && chosenRole == foe.id) CancelNowSelected();
}

// --- Cast that

// Some skills are for the hero himself or his friends, the others for his foe. Where that one is far away, and the player
// hasn't chosen him, they are for somebody nearer.
RoleRef<Role> targetOf(const SkillRecord& skill) {
  if (isGain(skill)) return chosenFriend();
  const RoleRef<Role> foe = presentFoe();
  const bool isMeant =
      foe->id == order->foe || autoFight->on || (foe->id == chosen()->id && canReach(foe->logicPos, anywhere));
  if (foe && (isMeant || distanceTo(*foe) <= nearby)) return foe;
  const RoleRef<Role> other = nearest(nearby, [](const Role& role) { return isFoe(role) && !isOfPlayers(role); });
  if (!other) return foe;
  if (chosenRole == mind->left) CancelNowSelected();
  pickedRole = other->id;
  return other;
}

// Whether he is busy with the skill that the player wants.
bool castsWanted() {
  const std::optional<int> slot = slotOf(mind->skill);
  const SkillRecord* skill = slot ? skillInSlot(*slot) : nullptr;
  const bool isCalledAway = isLed() && !autoFight->on;
  const bool isTooCalm = slot == angerSlot && (!isAngerFull() || skill->coolDown() > 0);
  if (!skill || isCalledAway || isTooCalm) mind->skill = 0;
  if (!mind->skill || skill->coolDown() > 0) return false;
  const RoleRef<Role> target = targetOf(*skill);
  if (isFoe(*target) && !comesWithin(reach(), target->logicPos)) {
    if (isLed()) return mind->skill = 0, false;  // away from him
    if (hero().stepList.empty()) {  // no way leads there
      mind->skill = 0;
      letGo(*target, true);
    }
    return true;
  }
  mind->skill = 0;
  if (slot == attackSlot)
    strike(*target, false);
  else
    cast(*skill, *target);
  return true;
}

// --- Fight this one, or whom he finds himself

// While nobody is there.
void waitForOthers() {
  constexpr double ownHand = 5;  // seconds for a player who fights himself
  const std::shared_ptr<StageWay> way = stageWay.lock();
  if (autoFight->quarry)
    comesWithin(nearby, placeOfMonster(autoFight->quarry).cell);
  else if (holdsPlace())
    comesWithin(place, autoFight->post);
  else if (way && way->ahead() && runTime() > mind->ledAt + ownHand && comesWithin(0, *way->ahead()) && !way->waitsForWaves)
    ++way->next;
}

void fight() {
  const bool automatic = autoFight->on;
  if (const RoleRef<Role> other = chosen(); isFoe(*other) && (automatic || order->foe > 0)) order->foe = other->id;
  RoleRef<Role> foe = PlayerPool.getPlayerById(order->foe);
  if (isFoe(*foe)) {
    order->until = runTime() + patience;
    pickedRole = 0;
  } else {
    if (foe) order->foe = fallen;  // a player may revive, and is left in peace then
    const bool strikes = runTime() < mind->ledAt + patience;  // he fetches nothing between the player's taps
    const RoleRef<Role> thing = PlayerPool.getPlayerById(strikes ? 0 : G_PickUpItem());
    if (thing && comesWithin(0, thing->logicPos)) mind->leftBehind.insert(thing->id);
    if (thing || strikes) order->until = runTime() + patience;
    if (thing) return;
    if (runTime() > order->until) order->foe = 0;
    foe = PlayerPool.getPlayerById(automatic ? GetAutoSeletedTarget() : 0);
    if (foe) pickedRole = foe->id;
  }
  if (!foe) return automatic ? waitForOthers() : void();
  if (comesWithin(reach(), foe->logicPos)) {
    if (strike(*foe, automatic) && isOfPlayers(*foe) && (isSafe(hero()) || isSafe(*foe)))
      letGo(*foe, automatic);  // the server says why: once is enough
  } else if (hero().stepList.empty()) {
    letGo(*foe, automatic);  // no way leads there
  }
}

// --- What he does next

void decide() {
  forgetTheGone();
  if (!hero().alive()) {
    if (!order->isForNextLife) *order = {};
    mind->skill = 0;
    mind->layAt = runTime();
  }
  if (!hero().isAbleMove() || getHeroBeControl()) {
    order->until = runTime() + patience;  // it waits for him
    return;
  }
  if (mind->skill && castsWanted()) return;
  if (isLed()) {
    leaveFor(wayEnd());
    *order = {};
    mind->struck = {};
    mind->ledAt = runTime();
    return;
  }
  const bool isStillHere = order->isFetched && !order->isTaken;
  if (order->road && !(isStillHere && autoFight->on)) return followRoad();
  if (hero().stepList.empty() && hero().state == "run") return;  // his last step
  const bool fights = order->foe || autoFight->on;
  if (renewsWhatLasts(fights)) return;
  const std::shared_ptr<StageWay> way = stageWay.lock();
  if (fights)
    fight();
  else if (way && way->leadsOn && !GetAutoSeletedTarget())
    waitForOthers();
  else
    hero().stopRun();
}

const Listening sent = foeTouched.listen([](const RoleRef<Role>& foe) {
  halt();
  leaveFor(foe->logicPos);
  order->foe = mind->choice.id = foe->id;
  mind->choice.isFoe = true;
  mind->left = 0;
});
const Listening talks = npcTouched.listen([](const RoleRef<Role>&) {
  if (!isOnBattleground()) setAutoFight(false);
});

// Taken back to where nobody fights, or away from the place that he holds, he rests. What he hunts stays behind on its map.
const Listening arrived = mapEntered.listen([] {
  order->isTaken |= isFetched();
  order->from = {};
  if (isSafe(hero())) order->before = {};
  if (isSafe(hero()) || (holdsPlace() && steps(autoFight->post, hero().logicPos) > place)) setAutoFight(false);
  mind->struck = {};
  mind->leftBehind.clear();  // ids in view may mean others here
  pickedRole = 0;
  if (placeOfMonster(autoFight->quarry).mapId != Map_GetNowMapData().MapID) autoFight->quarry = 0;
});
// What changes with the map, whoever hears of it first.
void comeToMap() {
  const int now = Map_GetNowMapData().MapID;
  if (std::exchange(battleground->mapId, now) == now) return;
  const bool hasFought = std::exchange(battleground->isHere, false);
  if (!hasFought) autoFight->wantsPeace = false;  // he has been out
  if (hasFought || holdsPlace()) setAutoFight(false);
}
// Whoever comes to another map neither on his way nor back to life has been sent there: that was an order, too. A flight for which he
// has stopped waiting may still take him.
const Listening leaves = mapChanged.listen([] {
  if (hero().stepList.empty()) {
    const Road* road = order->road.get();
    const bool hasFlown = road && road->flight && road->flight->mapId == Map_GetNowMapData().MapID;
    order->isTaken |= hasFlown;
    if (!hasFlown && !isFetched() && runTime() > mind->layAt + patience) *order = {};
  }
  order->foe = 0;
  comeToMap();
});

// --- What interrupts him: back on that server he goes on

struct Interrupted {
  std::int64_t character;
  int mapId, errand;
  Order order;
  Habit habit;
};
PerSignIn<std::map<std::string, Interrupted>> interrupted;
std::string thisServer() { return lastGameServer().address + ":" + std::to_string(lastGameServer().port); }
void breakOff() {
  if (!hero().dwOnlyID) return;
  interrupted->try_emplace(thisServer(), hero().dwOnlyID, Map_GetNowMapData().MapID, *errand, *order, *autoFight);
  setAutoFight(false);
}
const Listening lost = connectionLost.listen(breakOff), elsewhere = serverChanges.listen(breakOff);

void comeBack() {
  const auto found = interrupted->extract(thisServer());
  const bool isHome = lastGameServer().address == LOGIN_DATA.address && lastGameServer().port == LOGIN_DATA.port;
  if (isHome) interrupted->clear();  // a match that he was at is over
  if (!found || found.mapped().character != hero().dwOnlyID || order->road) return;
  const Interrupted& before = found.mapped();
  const bool isThere = before.mapId == Map_GetNowMapData().MapID && !isSafe(hero());
  if (isThere && (before.habit.on || before.habit.wantsPeace)) follow(before.habit);
  *errand = before.errand;
  *order = before.order;
  order->foe = 0;  // another one bears his number
  order->hasAsked = order->isTaken;
  order->isFetched = false;
  order->from = {};
}
const Listening entered = worldEntered.listen([] {
  mind->returns = after(pace, comeBack);  // he may be taken to where he was a moment later
  mind->decides = every(pace, decide);
});

// A tap on the ground around his foe sets it on fire.
[[maybe_unused]] const bool joined = (
    takesGroundTap =
        [](MapCell cell) {
          constexpr int around = 2;
          const RoleRef<Role> foe = presentFoe();
          const SkillRecord* fire = fireWallReady();
          if (!fire || !foe || steps(foe->logicPos, cell) > around || distanceTo(*foe) > nearby) return false;
          castSkill(fire->nID, 0, cell);
          return true;
        },
    true);

}  // namespace

bool isLed() {
  const StepList& way = hero().stepList;
  return !way.empty() && (!way.front().order || way.front().order != mind->way.lock());
}

bool walk(int mapId, MapCell cell, int butFor) {
  StepList& way = hero().stepList;
  hero().runByAStar(cell.x, cell.y, mapId);
  if (!mapId || mapId == Map_GetNowMapData().MapID) way.removeFirst(butFor);
  if (way.empty()) return false;
  hero().insertCustomOrder([isRoad = mapId != 0] { order->isAtEnd |= isRoad; });
  mind->way = way.front().order;
  return true;
}

void halt() {
  *order = {};
  hero().stopRun();
}

void fightHere() { follow({.on = true, .post = hero().logicPos}); }

void switchAutoFight() {
  const bool fights = !autoFight->on;
  halt();
  follow({.on = fights, .post = autoFight->post, .wantsPeace = !fights && isOnBattleground()});
}

bool isOnBattleground() { return battleground->panels > 0; }
void enterBattleground(bool againstPlayers) {
  comeToMap();
  ++battleground->panels;
  battleground->againstPlayers = againstPlayers;
  battleground->isHere = true;
  if (autoFight->on || autoFight->wantsPeace) return;
  order->road ? void(order->before.on = true) : setAutoFight(true);
}
// On open ground he hunts on.
void leaveBattleground() {
  comeToMap();
  if (--battleground->panels > 0) return;
  battleground->againstPlayers = false;
  if (!autoFight->wantsPeace && gateTowards(Map_GetNowMapData().MapID)) battleground->isHere = false;
}

void isStruckBy(int role) { mind->struck = {role, runTime()}; }

RoleRef<Role> presentFoe() {
  for (const int id : {chosenRole, order->foe, pickedRole})
    if (const RoleRef<Role> role = PlayerPool.getPlayerById(id); isFoe(*role)) return role;
  return {};
}
RoleRef<Role> chosenFriend() {
  const RoleRef<Role> role = chosen();
  return isFoe(*role) ? RoleRef<Role>() : role;
}

// Whom the player has chosen, or the one that he fights already, or else the nearest that can be reached.
int GetAutoSeletedTarget() {
  if (const RoleRef<Role> foe = chosen(); isFoe(*foe)) return foe->id;
  const RoleRef<Role> begun = PlayerPool.getPlayerById(pickedRole);
  if (attacksByHimself(*begun) && canReach(begun->logicPos, nearby)) return begun->id;
  return nearest(anywhere, attacksByHimself)->id;
}

std::optional<int> lowestLevelHere() {
  std::optional<int> lowest;
  for (const TableRow monster : mydb_monster_tbl)
    if (monster["MapID"] == Map_GetNowMapData().MapID && !isGathered(monster))
      lowest = std::min<int>(lowest.value_or(monster["Level"]), monster["Level"]);
  return lowest;
}
bool isGathered(const TableRow& monster) { return monster["Type"] == 9; }
int G_PickUpItem() {
  return nearest(nearby, [](const Role& role) {
           return role.pType == Role::loot && !mind->leftBehind.contains(role.id) && !leadsAway(role.logicPos);
         })->id;
}

void UseSkill_Player(int slot) {
  const SkillRecord* skill = skillInSlot(slot);
  if (!PlayerPool.getHero() || hero().speState || !skill) return;
  if (slot != angerSlot) {
    mind->ledAt = runTime();
    constexpr int neverArmed = 30400, castWhenReady = 10;
    const int group = skill->nID == neverArmed ? 0 : mydb_skill_tbl[skill->nIndexTble]["前端施法互斥组|Forbid"];
    if (group > 0 && (group < castWhenReady || skill->coolDown() > 0)) return arm(skill->nID);
    if (mind->skill && slotOf(mind->skill) == angerSlot) return;
  }
  // While he fights by himself, he goes where the fight is.
  if (slot == angerSlot || !autoFight->on) {
    if (order->road) *order = {};
    hero().stopRun();
  }
  const bool isFirst = !std::exchange(mind->skill, skill->nID);
  if (isFirst && hero().isAbleMove()) castsWanted();
}
