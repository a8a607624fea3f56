#include "state/fighting.h"

#include <algorithm>
#include <limits>
#include <map>
#include <set>

#include "base/local_data.h"
#include "base/screen_stack.h"
#include "engine/change.h"
#include "engine/timer.h"
#include "state/bosses.h"
#include "state/casting.h"
#include "state/instance_maps.h"
#include "state/order.h"
#include "state/per_sign_in.h"
#include "state/travel.h"
#include "world/ground_tap.h"
#include "world/map.h"
#include "world/selection.h"
#include "world/world.h"

namespace {

constexpr double pace = 0.1;
constexpr int nearby = 8, anywhere = std::numeric_limits<int>::max();
constexpr int place = 5;        // steps around the post that the hero holds
constexpr int fallen = -1;      // in place of the id of a foe that has fallen
constexpr double patience = 3;  // seconds

struct Mind {
  int skill = 0;        // that the player wants; the hero casts it as soon as he can
  double ledAt = -100;  // run time at which the player last led the hero, by a skill or a way
  double layAt = -100;  // run time at which the hero was last dead
  struct {
    int id = 0;
    bool isFoe = false;
    double seenAt = 0;
  } choice;      // the role that the player has selected, to fight or to help it
  int left = 0;  // the foe from which the player has led the hero away, until the hero is near it again
  struct {
    int id = 0;
    double at = 0;
  } struck;                                        // the last attacker, since the player has last led the hero
  std::weak_ptr<const std::function<void()>> way;  // the end of a way that walk() has begun; other ways are the player's
  std::set<int> leftBehind;                        // loot that the hero has stood on, but can't take
  Timer decides, returns;
};
PerLogin<Mind> mind;

struct Battleground {
  int panels = 0;
  bool againstPlayers = false;
  bool isHere = false;  // whether the hero's map is a battleground, even if its panel has closed
};
PerLogin<Battleground> battleground;

HeroRecord& hero() { return *PlayerPool.getHero(); }
int distanceTo(const Role& role) { return steps(hero().logicPos, role.logicPos); }
bool isSafe(const Role& role) { return Map_GetNowMapBlock(role.logicPos.x, role.logicPos.y) == safeZone; }
bool isFoe(const Role& role) { return role.id && role.alive() && GetRelation(role) == hostile && canBeSeen(role); }
bool isOfPlayers(const Role& role) { return role.pType != Role::monster || !role.szMasterName.empty(); }

// --- Whom the hero attacks automatically: the first rule that fits a role decides.

bool isAboveHim(const Role& boss) {  // all other bosses can be fought by every hero who is let in
  constexpr int free[] = {fieldBoss, darkBoss, ancientBoss, timeSpaceBoss};
  return std::ranges::count(free, bossKind(boss.crettypeid)) && !canFace(boss.crettypeid);
}
// The hero fights such a monster if the player has led him near it. He doesn't cross a map for it while weaker ones live there.
bool isFarAndAboveHim(const Role& monster) {
  const int highest = hero().dwLevel + 5;
  return monster.dwLevel > highest && distanceTo(monster) > nearby && lowestLevelHere().value_or(monster.dwLevel) <= highest;
}
bool holdsPlace() { return autoFight->post.x >= 0; }

// The setting "keepsPeace" leaves attacks of other players unanswered.
bool strikesBack(const Role& foe) {
  const bool hasJustStruck = foe.id == mind->struck.id && runTime() < mind->struck.at + patience;
  return hasJustStruck && (!isOfPlayers(foe) || Load_Local_Data(0, "keepsPeace").empty());
}

constexpr struct {
  bool (*fits)(const Role&);
  bool attacks;
} rules[] = {
    {[](const Role& role) { return !isFoe(role); }, false},
    {strikesBack, true},
    {[](const Role& role) { return isOfPlayers(role) && !battleground->againstPlayers; }, false},  // he never attacks them first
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

// --- Walking

// Whether a cell is a gate that takes the hero to another map.
bool leadsAway(MapCell cell) {
  return gatesLeadAway(Map_GetNowMapData().MapID) && std::ranges::count(nowMap().gates, cell, &Gate::cell) > 0;
}

// Whether the hero can walk there in so many steps, without passing a gate.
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

// The end of the hero's way on this map; an invalid cell if he stands.
MapCell wayEnd() {
  const StepList& way = hero().stepList;
  const auto end = std::ranges::find_if(way, [](const Step& step) { return step.x >= 0; });
  return end == way.end() ? MapCell() : MapCell{end->x, end->y};
}

// Sends the hero to within `reach` steps of a cell, unless the player leads him. Returns whether he is there.
bool approach(int reach, MapCell cell) {
  const bool isNear = steps(hero().logicPos, cell) <= reach;
  if (isLed()) return isNear;
  if (isNear) {
    hero().stopRun();
    return true;
  }
  if (hero().stepList.empty() || steps(wayEnd(), cell) > reach) walk(0, cell, reach);
  return false;
}

// --- The role that the player has selected

RoleRef<Role> chosen() {
  const RoleRef<Role> role = PlayerPool.getPlayerById(chosenRole);
  const bool isSomebody = role->pType == Role::player || role->pType == Role::monster;
  return isSomebody && role->id != mind->left && role->alive() && canBeSeen(*role) ? role : RoleRef<Role>();
}

// Clears the selection when the role is dead, or has been out of view for a while; a revival or a flight across the map only
// takes it away for a moment. Also when a friend or bystander has become a foe, since the player selected that role for
// something else.
void forgetTheGone() {
  auto& [id, wasFoe, seenAt] = mind->choice;
  const RoleRef<Role> role = PlayerPool.getPlayerById(chosenRole);
  const bool isHostile = role && GetRelation(*role) == hostile;
  const bool isNew = changeTo(id, chosenRole);
  const bool hasTurned = isHostile && !wasFoe && !isNew;
  if (role) wasFoe = isHostile;
  if (role || isNew) seenAt = runTime();
  if (id && (hasTurned || !role->alive() || runTime() > seenAt + patience)) CancelNowSelected();
  if (const RoleRef<Role> left = PlayerPool.getPlayerById(mind->left); !left || distanceTo(*left) <= nearby) mind->left = 0;
}

// The player leads the hero to a cell. The hero gives up his post and his foe if they are far from there.
void leaveFor(MapCell cell) {
  if (holdsPlace() && steps(autoFight->post, cell) > place) autoFight->post = {};
  const RoleRef<Role> foe = chosen();
  if (!isFoe(*foe) || steps(cell, foe->logicPos) <= std::max(nearby, distanceTo(*foe))) return;
  if (autoFight->on) CancelNowSelected();
  else mind->left = foe->id;  // nearer foes come first now
}

// Gives up a foe that the hero can't fight. Automatic fighting goes on with others.
void letGo(const Role& foe, bool automatic) {
  order->foe = 0;
  if (automatic && chosenRole == foe.id) CancelNowSelected();
}

// --- The order to cast a skill

// The target of a skill. Some skills are for the hero himself or a friend, all others for his foe. If the foe is far away and the
// player hasn't chosen it, a nearer one becomes the target. This can only be a player where players fight each other, or one who has
// just struck the hero.
RoleRef<Role> targetOf(const SkillRecord& skill) {
  if (isGain(skill)) return chosenFriend();
  const RoleRef<Role> foe = presentFoe();
  const bool isMeant = foe->id == order->foe || autoFight->on || (foe->id == chosen()->id && canReach(foe->logicPos, anywhere));
  if (foe && (isMeant || distanceTo(*foe) <= nearby)) return foe;
  const RoleRef<Role> other = nearest(nearby, [](const Role& role) {
    return isFoe(role) && (!isOfPlayers(role) || battleground->againstPlayers || strikesBack(role));
  });
  if (!other) return foe;
  if (chosenRole == mind->left) CancelNowSelected();
  pickedRole = other->id;
  return other;
}

// Casts the skill that the player wants, or goes to its target. Returns whether this keeps the hero busy.
bool castWanted() {
  const std::optional<int> slot = slotOf(mind->skill);
  const SkillRecord* skill = slot ? skillInSlot(*slot) : nullptr;
  const bool isCalledAway = isLed() && !autoFight->on;
  const bool isTooCalm = slot == angerSlot && (!isAngerFull() || skill->coolDown() > 0);
  if (!skill || isCalledAway || isTooCalm) mind->skill = 0;
  if (!mind->skill || skill->coolDown() > 0) return false;
  if (!checkMana(*skill)) {
    mind->skill = 0;
    return false;
  }
  const RoleRef<Role> target = targetOf(*skill);
  if (isFoe(*target) && !approach(reach(), target->logicPos)) {
    if (isLed()) {  // the player leads the hero away from the target
      mind->skill = 0;
      return false;
    }
    if (hero().stepList.empty()) {  // no way leads there
      mind->skill = 0;
      letGo(*target, true);
    }
    return true;
  }
  mind->skill = 0;
  if (slot == attackSlot) strike(*target, false);
  else cast(*skill, *target);
  return true;
}

// --- The order to fight a foe, and automatic fighting

// What the hero does while there is no foe.
void waitForOthers() {
  constexpr double ownHand = 5;  // seconds in which a player who fights by hand isn't interrupted
  const std::shared_ptr<StageWay> way = stageWay.lock();
  if (autoFight->quarry) {
    approach(nearby, placeOfMonster(autoFight->quarry).cell);
  } else if (holdsPlace()) {
    approach(place, autoFight->post);
  } else if (way && way->ahead() && runTime() > mind->ledAt + ownHand) {
    const bool isThere = approach(0, *way->ahead());
    if (isThere && !way->waitsForWaves) ++way->next;
  }
}

void fight() {
  const bool automatic = autoFight->on;
  if (const RoleRef<Role> other = chosen(); isFoe(*other) && (automatic || order->foe > 0)) order->foe = other->id;
  RoleRef<Role> foe = PlayerPool.getPlayerById(order->foe);
  if (isFoe(*foe)) {
    order->until = runTime() + patience;
    pickedRole = 0;
  } else {
    if (foe) order->foe = fallen;                             // a fallen player may revive, and isn't attacked again
    const bool strikes = runTime() < mind->ledAt + patience;  // the hero fetches no loot while the player is tapping
    const RoleRef<Role> thing = PlayerPool.getPlayerById(strikes ? 0 : G_PickUpItem());
    if (thing && approach(0, thing->logicPos)) mind->leftBehind.insert(thing->id);
    if (thing || strikes) order->until = runTime() + patience;
    if (thing) return;
    if (runTime() > order->until) order->foe = 0;
    foe = PlayerPool.getPlayerById(automatic ? GetAutoSeletedTarget() : 0);
    if (foe) pickedRole = foe->id;
  }
  if (!foe) return automatic ? waitForOthers() : void();
  if (approach(reach(), foe->logicPos)) {
    if (strike(*foe, automatic) && isOfPlayers(*foe) && (isSafe(hero()) || isSafe(*foe)))
      letGo(*foe, automatic);  // the server refuses this and tells why; once is enough
  } else if (hero().stepList.empty()) {
    letGo(*foe, automatic);  // no way leads there
  }
}

// --- What the hero does next

void decide() {
  forgetTheGone();
  if (!hero().alive()) {
    if (!order->isForNextLife) *order = {};
    mind->skill = 0;
    mind->layAt = runTime();
  }
  if (!hero().isAbleMove() || getHeroBeControl()) {
    order->until = runTime() + patience;  // the order waits until he can move
    return;
  }
  if (mind->skill && castWanted()) return;
  if (isLed()) {
    leaveFor(wayEnd());
    *order = {};
    mind->struck = {};
    mind->ledAt = runTime();
    return;
  }
  const bool isStillHere = order->isFetched && !order->isTaken;
  if (order->road && !(isStillHere && autoFight->on)) return followRoad();
  if (hero().stepList.empty() && hero().state == "run") return;  // he is still taking his last step
  const bool fights = order->foe || autoFight->on;
  if (renewsWhatLasts(fights)) return;
  const std::shared_ptr<StageWay> way = stageWay.lock();
  if (fights) fight();
  else if (way && way->leadsOn && !GetAutoSeletedTarget()) waitForOthers();
  else hero().stopRun();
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

// If the server has set the hero down in a safe zone, or away from his post, he stops fighting.
const Listening arrived = mapEntered.listen([] {
  order->isTaken |= isFetched();
  order->from = {};
  if (isSafe(hero())) order->before = {};
  if (isSafe(hero()) || (holdsPlace() && steps(autoFight->post, hero().logicPos) > place)) setAutoFight(false);
  mind->struck = {};
  mind->leftBehind.clear();  // from now on, the ids can mean other roles
  pickedRole = 0;
});
// If the hero comes to another map without walking and without a revival, the player has sent him there in another way, which
// replaces his order. But it may also be a late flight that belongs to the order.
const Listening leaves = mapChanged.listen([] {
  if (hero().stepList.empty()) {
    const Road* road = order->road.get();
    const bool hasFlown = road && road->flight && road->flight->mapId == Map_GetNowMapData().MapID;
    order->isTaken |= hasFlown;
    if (!hasFlown && !isFetched() && runTime() > mind->layAt + patience) *order = {};
  }
  order->foe = 0;
  // On another map, the hero rests, unless a panel that opens there declares it a battleground.
  order->before = {};
  if (!std::exchange(battleground->isHere, false)) autoFight->wantsPeace = false;  // the last map wasn't a battleground
  setAutoFight(false);
});

// --- A lost connection, or a match on another server: once back, the hero continues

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
  if (isHome) interrupted->clear();  // a match on another server is over
  if (!found || found.mapped().character != hero().dwOnlyID || order->road) return;
  const Interrupted& before = found.mapped();
  const bool isThere = before.mapId == Map_GetNowMapData().MapID && !isSafe(hero());
  if (isThere && (before.habit.on || before.habit.wantsPeace)) follow(before.habit);
  *errand = before.errand;
  *order = before.order;
  order->foe = 0;  // its id belongs to another role now
  order->hasAsked = order->isTaken;
  order->isFetched = false;
  order->from = {};
}
const Listening entered = worldEntered.listen([] {
  mind->returns = after(pace, comeBack);  // not at once: the server may take him back to his old place a moment later
  mind->decides = every(pace, decide);
});

// A tap on the ground near the hero's foe casts the fire wall there.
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
  const bool mayCome = lowestLevelHere() || isOnBattleground() || isInstanceMap(Map_GetNowMapData().MapID);
  if (fights && !mayCome && !GetAutoSeletedTarget()) return PushMsg("这里没有怪物，请到野外挂机");
  halt();
  follow({.on = fights, .post = autoFight->post, .wantsPeace = !fights && isOnBattleground()});
}

bool isOnBattleground() { return battleground->panels > 0; }
void enterBattleground(bool againstPlayers) {
  ++battleground->panels;
  battleground->againstPlayers = againstPlayers;
  battleground->isHere = true;
  if (againstPlayers || autoFight->on || autoFight->wantsPeace) return;
  if (order->road) order->before.on = true;
  else setAutoFight(true);
}
void leaveBattleground() {
  if (--battleground->panels == 0) battleground->againstPlayers = false;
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

// The foe that the player has selected, or the one that the hero already fights, or else the nearest one that he can reach.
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
  return nearest(nearby,
                 [](const Role& role) {
                   return role.pType == Role::loot && !mind->leftBehind.contains(role.id) && !leadsAway(role.logicPos);
                 })
      ->id;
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
  // The hero stops for the rage skill, and for any skill unless he fights automatically: then his way leads to a foe anyway.
  if (slot == angerSlot || !autoFight->on) {
    if (order->road) *order = {};
    hero().stopRun();
  }
  const bool isFirst = !std::exchange(mind->skill, skill->nID);
  if (isFirst && hero().isAbleMove()) castWanted();
}
