#include "state/fighting.h"

#include <algorithm>
#include <limits>
#include <set>

#include "base/fighting.h"
#include "base/ground_tap.h"
#include "base/map.h"
#include "base/roles.h"
#include "base/world.h"
#include "state/buffs.h"
#include "state/instance_maps.h"
#include "state/per_sign_in.h"
#include "state/quests.h"
#include "state/session.h"
#include "state/skills.h"
#include "state/talents.h"
#include "state/travel.h"

namespace {

constexpr double pace = 0.1;
constexpr int nearby = 8, anywhere = std::numeric_limits<int>::max();
constexpr int fallen = -1;  // no role's id
constexpr double patience = 3;  // seconds

struct Mind {
  // What the player wants.
  int skill = 0;  // cast as soon as he can
  int armed = 0;  // goes with his next blow
  int foe = 0;    // fought until it is dead; then `fallen`, and he takes what it leaves
  double restsAt = 0;  // of the run time: by then he forgets a foe that is gone
  double strikesUntil = 0;  // of the run time: he fetches nothing between the player's taps

  int prey = 0;    // whom he has picked himself
  int choice = 0;  // whom the player has
  int left = 0;    // whom he has been led away from, until he is near him again
  bool isAgainstChoice = false;  // he was hostile when he was seen last
  double seesAnewUntil = 0;      // of the run time: by then all who are around him have been told again

  MapCell post;              // where he has been sent to fight
  MapCell goal;              // of the way that he has chosen himself
  std::set<int> leftBehind;  // things on which he has stood, and which he may not take
  double settles = 3;        // seconds of standing still before he renews anything
  double gathersUntil = 0;   // of the run time
  Timer decides;
};
PerLogin<Mind> mind;

// A boss above him that he fights all the same, for the player has sent him against it: until he leads him away.
struct Dare {
  int monster = 0, mapId = 0;
  MapCell where;
};
PerSignIn<Dare> dare;
void forgetDareFarFrom(MapCell cell) {
  if (steps(cell, dare->where) > nearby) *dare = {};
}

// --- Who is near

int distanceTo(const Role& role) { return steps(PlayerPool.getHero()->logicPos, role.logicPos); }
bool isFoe(const Role& role) { return role.id && role.alive() && GetRelation(role) == hostile && canBeSeen(role); }
bool isSafe(const Role& role) { return Map_GetNowMapBlock(role.logicPos.x, role.logicPos.y) == safeZone; }
bool keepsPeaceWith(const Role& foe) {
  const bool isOfPlayers = foe.pType == Role::player || !foe.szMasterName.empty();
  return isOfPlayers && (isSafe(*PlayerPool.getHero()) || isSafe(foe));
}
// He picks no quarrel with other players by himself, nor with their summons.
bool isPrey(const Role& role) { return role.pType == Role::monster && role.szMasterName.empty() && isFoe(role); }

// Nor with a boss that he may not challenge yet. Others are met by whoever is let in.
bool mayChallenge(int monster) {
  constexpr int free[] = {fieldBoss, darkBoss, ancientBoss, timeSpaceBoss};
  return !std::ranges::count(free, bossKind(monster)) || canFace(monster);
}

// But he has been sent against this very one: it belongs where he stands, or has come there.
bool isMeant(const Role& boss) {
  if (dare->monster == boss.crettypeid) return true;
  constexpr int beside = 3;
  const TableRow row = mydb_boss_tbl[boss.crettypeid];
  const MapCell home{row["PointX"], row["PointY"]};
  return mind->post.x >= 0 && std::min(steps(mind->post, home), steps(mind->post, boss.logicPos)) <= beside;
}

// Whoever steps on such a cell is taken to another map.
bool leadsAway(MapCell cell) {
  return gatesLeadAway(Map_GetNowMapData().MapID) && std::ranges::count(nowMap().gates, cell, &Gate::cell) > 0;
}

// Whether he can walk there in so many steps, without being led to another map.
bool canReach(MapCell cell, int farthest) {
  const MapCell here = PlayerPool.getHero()->logicPos;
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
  const auto first =
      std::ranges::find_if(found, [&](const auto& role) { return canReach(role->logicPos, farthest); });
  return first == found.end() ? nullptr : *first;
}

// --- Whom he fights

// Whom the player has selected, be it to fight him or to help him.
RoleRef<Role> chosen() {
  const RoleRef<Role> role = PlayerPool.getPlayerById(GetSeletedTarget());
  const bool isSomebody = role->pType == Role::player || role->pType == Role::monster;
  if (!role || role->id == mind->prey || role->id == mind->left || !isSomebody || !role->alive() || !canBeSeen(*role)) return {};
  return role;
}

// By himself he takes no choice back.
void pick(const Role& prey) {
  const bool marks = !chosen();
  mind->prey = prey.id;
  if (marks) SetTouchPlayer_UI_TargetSelet(prey.id);
}

void forgetChoice() {
  mind->choice = 0;
  CancelNowSelected();
}

// Whoever dies or goes out of view is no longer chosen, though he comes back. Nor is a friend or bystander who has become a foe:
// the player has selected him for something else. But a revival, or a flight across the map, only seems to take them away.
void forgetTheGone() {
  const bool seesAnew = runTime() < mind->seesAnewUntil;
  if (const RoleRef<Role> left = PlayerPool.getPlayerById(mind->left); !left || distanceTo(*left) <= nearby) mind->left = 0;
  const RoleRef<Role> before = PlayerPool.getPlayerById(seesAnew && !chosen() ? mind->choice : 0);
  if (before) {
    if (before->id == mind->prey) mind->prey = 0;
    SetTouchPlayer_UI_TargetSelet(before->id);
  }
  const RoleRef<Role> role = chosen();
  const bool isHostile = role && GetRelation(*role) == hostile;
  const bool hasTurned = isHostile && role->id == mind->choice && !mind->isAgainstChoice;
  if (role || (!seesAnew && GetSeletedTarget() != mind->choice)) mind->choice = role->id;
  if (role) mind->isAgainstChoice = isHostile;
  const RoleRef<Role> selected = PlayerPool.getPlayerById(GetSeletedTarget());
  if (!selected) CancelNowSelected();
  else if (!selected->alive() || hasTurned) forgetChoice();
}

// One whom he can't fight. Automatic fighting goes on with others.
void letGo(const Role& foe, bool automatic) {
  mind->foe = 0;
  if (automatic && GetSeletedTarget() == foe.id) forgetChoice();
}

// --- Where he goes

// Where his way ends; nowhere if he stands.
MapCell wayEnd() {
  const StepList& way = PlayerPool.getHero()->stepList;
  return way.empty() ? MapCell() : MapCell{way.front().x, way.front().y};
}

// The player leads him somewhere.
bool isLed() { return !PlayerPool.getHero()->stepList.empty() && (mind->goal.x < 0 || wayEnd() != mind->goal); }

// Whether that way leads far from the role.
bool isLeftBehind(const Role& role) {
  return !PlayerPool.getHero()->stepList.empty() && steps(wayEnd(), role.logicPos) > std::max(nearby, distanceTo(role));
}

void stop() {
  PlayerPool.getHero()->stopRun();
  mind->goal = {};
}

// Whether he stands no farther from the cell than this. If not, he goes there.
bool comesWithin(int reach, MapCell cell) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const auto isThere = [&](MapCell place) { return place.x >= 0 && steps(place, cell) <= reach; };
  if (isThere(hero->logicPos)) {
    if (!isLed()) stop();
    return true;
  }
  if (isLed() || (!hero->stepList.empty() && isThere(mind->goal))) return false;
  hero->runByAStar(cell.x, cell.y);
  hero->stepList.removeFirst(reach);
  if (!hero->stepList.empty()) mind->goal = wayEnd();
  return false;
}

int reach() {
  constexpr int byClass[] = {1, 6, 6};
  return byClass[PlayerPool.getHero()->job];
}

// --- Skills

constexpr int fireWall = 20300, poison = 30300, dog = 30600;
constexpr int shields[] = {20500, 20800, 30500, 30800, 31000};
constexpr int blades[] = {10400, 10500, 11100};  // take the place of a plain blow

bool isGain(const SkillRecord& skill) { return mydb_skill_tbl[skill.nIndexTble]["是否增益技能|IsGain"] != 0; }
bool lasts(const SkillRecord& skill) {
  return skill.nID == poison || skill.nID == dog || std::ranges::count(shields, skill.nID);
}

// A skill that lasts is due when its effect has gone: from him, or from the foe before him.
bool isDue(const SkillRecord& skill) {
  if (skill.nID == dog)
    return std::ranges::none_of(PlayerPool.playerList,
                                [name = PlayerPool.getHero()->fullname](const auto& role) {
                                  return role.second->szMasterName == name;
                                });
  const bool poisons = skill.nID == poison;
  const RoleRef<Role> bearer = poisons ? presentFoe() : PlayerPool.getPlayerById(PlayerPool.heroId);
  if (poisons && (!isFoe(*bearer) || distanceTo(*bearer) > reach())) return false;
  const TableRow row = mydb_skill_tbl[skill.nIndexTble];
  const int status =
      (poisons ? withTalent(row, godWeapon.level(groupPoison)) : row)["技能挂接状态编号1|AttachStatusVec1"];
  return status && std::ranges::none_of(buffsOf(bearer->id), [=](const BuffRecord& buff) {
           constexpr int keepsPoisonAway = 6;  // special attribute of a status
           return buff.statusid == status ||
                  (poisons && buff.row()["特殊属性|nSpecialType"] == keepsPoisonAway);
         });
}

// Of the skills that he may use by himself one that is ready.
template <class Condition>
const SkillRecord* readySkill(Condition isWanted) {
  for (int slot = lastSlot; slot >= attackSlot; --slot)
    if (const SkillRecord* skill = skillInSlot(slot);
        skill && skill->boAuto && skill->coolDown() == 0 && isWanted(*skill))
      return skill;
  return nullptr;
}

// Whom the player wants to help. Without anybody such a skill is for the hero himself.
RoleRef<Role> helped() {
  const RoleRef<Role> role = chosen();
  return isFoe(*role) ? RoleRef<Role>() : role;
}

void cast(const SkillRecord& skill, const Role& target) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  castSkill(skill.nID, target.id, target.id ? target.logicPos : beside(hero->logicPos, hero->dir));
}

// What the player has armed, or what takes the place of a plain blow; in an automatic fight that is any
// skill. False: none is ready.
bool strike(const Role& foe, bool automatic) {
  const SkillRecord* blow = knownSkill(mind->armed);
  if (blow && blow->coolDown() == 0)
    mind->armed = 0;
  else
    blow = readySkill([automatic](const SkillRecord& skill) {
      return automatic ? !lasts(skill) : std::ranges::count(blades, skill.nID) > 0;
    });
  if (!blow) blow = skillInSlot(attackSlot);
  if (!blow || blow->coolDown() > 0) return false;
  cast(*blow, isGain(*blow) ? *helped() : foe);
  return true;
}

// --- What he does

// Some skills are for the hero himself or his friends, the others for his foe. Where that one is far away, and the player
// hasn't chosen him, they are for somebody nearer.
RoleRef<Role> targetOf(const SkillRecord& skill) {
  if (isGain(skill)) return helped();
  const RoleRef<Role> foe = presentFoe();
  const bool isMeant = foe->id == mind->foe || g_getPlayerFightStatu() ||
                       (foe->id == chosen()->id && canReach(foe->logicPos, anywhere));
  if (foe && (isMeant || distanceTo(*foe) <= nearby)) return foe;
  const RoleRef<Role> other = nearest(nearby, isPrey);
  if (other) pick(*other);
  return other ? other : foe;
}

// Whether he is busy with the skill that the player wants.
bool castsWanted() {
  const std::optional<int> slot = slotOf(mind->skill);
  const SkillRecord* skill = slot ? skillInSlot(*slot) : nullptr;
  const bool isCalledAway = isLed() && !g_getPlayerFightStatu();
  const bool isTooCalm = slot == angerSlot && (!isAngerFull() || skill->coolDown() > 0);
  if (!skill || isCalledAway || isTooCalm) mind->skill = 0;
  if (!mind->skill || skill->coolDown() > 0) return false;
  const RoleRef<Role> target = targetOf(*skill);
  if (isFoe(*target) && !comesWithin(reach(), target->logicPos)) {
    if (PlayerPool.getHero()->stepList.empty()) {  // no way leads there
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

bool renewsWhatLasts() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!hero->stepList.empty() || (mind->settles -= pace) > 0) return false;
  if (hero->feature_state.hidden || hero->rideid || runTime() < mind->gathersUntil) return false;
  const SkillRecord* skill =
      readySkill([](const SkillRecord& skill) { return lasts(skill) && isDue(skill); });
  if (skill) cast(*skill, *(skill->nID == poison ? presentFoe() : RoleRef<Role>()));
  return skill;
}

void fight(bool automatic) {
  RoleRef<Role> foe = PlayerPool.getPlayerById(mind->foe);
  if (const RoleRef<Role> other = chosen(); isFoe(*other) && (automatic || isFoe(*foe))) {
    mind->foe = (foe = other)->id;
    mind->prey = 0;
  }
  if (isFoe(*foe)) {
    mind->restsAt = runTime() + patience;
  } else {
    if (foe) mind->foe = fallen;  // a player may revive, and is left in peace then
    const bool strikes = runTime() < mind->strikesUntil;
    const RoleRef<Role> thing = PlayerPool.getPlayerById(strikes ? 0 : G_PickUpItem());
    if (thing && comesWithin(0, thing->logicPos)) mind->leftBehind.insert(thing->id);
    if (thing || strikes) mind->restsAt = runTime() + patience;
    if (thing) return;
    if (runTime() > mind->restsAt) mind->foe = 0;
    foe = PlayerPool.getPlayerById(automatic ? GetAutoSeletedTarget() : 0);
    if (foe) pick(*foe);
  }
  if (foe) {
    if (isPrey(*foe) && !mayChallenge(foe->crettypeid)) *dare = {foe->crettypeid, Map_GetNowMapData().MapID, foe->logicPos};
    if (comesWithin(reach(), foe->logicPos)) {
      if (strike(*foe, automatic) && keepsPeaceWith(*foe)) letGo(*foe, automatic);  // the server says why: once is enough
    } else if (PlayerPool.getHero()->stepList.empty())
      letGo(*foe, automatic);  // no way leads there
  } else if (automatic && autoFight->quarry) {
    comesWithin(nearby, placeOfMonster(autoFight->quarry).cell);  // they come again
  }
}

void decide() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  forgetTheGone();
  if (!hero->alive()) mind->skill = mind->foe = 0;
  if (!hero->isAbleMove() || getHeroBeControl()) return;
  if (hero->stepList.empty()) {
    if (mind->goal.x >= 0 && hero->logicPos != mind->goal) mind->foe = 0;  // he has been stopped on his way
    mind->goal = {};
  }
  if (mind->skill && castsWanted()) return;
  if (isLed() || roadAhead()) {
    mind->foe = 0;
    mind->post = {};
    constexpr int aside = 5;
    if (roadAhead() || steps(hero->logicPos, wayEnd()) > aside) *dare = {};
    forgetDareFarFrom(wayEnd());
    if (const RoleRef<Role> left = chosen(); isFoe(*left) && isLeftBehind(*left)) {
      mind->choice = 0;
      if (g_getPlayerFightStatu()) CancelNowSelected();
      else mind->left = left->id;  // whoever is nearer now comes first
    }
    return;
  }
  if (hero->stepList.empty() && hero->state == "run") return;  // his last step
  if (renewsWhatLasts()) return;
  const bool automatic = g_getPlayerFightStatu() && !isAutoFightHeld();
  if (automatic || mind->foe)
    fight(automatic);
  else
    stop();
}

const Listening entered = worldEntered.listen([] { mind->decides = every(pace, decide); });
const Listening sent = foeTouched.listen([](const RoleRef<Role>& foe) {
  stop();
  forgetRoad();
  mind->foe = mind->choice = foe->id;
  mind->post = {};
  forgetDareFarFrom(foe->logicPos);
  mind->isAgainstChoice = true;
  mind->prey = mind->left = 0;
});
const Listening talks = npcTouched.listen([](const RoleRef<Role>&) { setAutoFight(false); });
const Listening gathers =
    gatheringTold.listen([](double seconds) { mind->gathersUntil = runTime() + seconds; });

// Taken back to where nobody fights, he rests. What he hunts stays behind on its map.
const Listening arrived = mapEntered.listen([] {
  if (isSafe(*PlayerPool.getHero())) setAutoFight(false);
  mind->foe = mind->prey = 0;  // ids in view may mean others here
  mind->leftBehind.clear();
  mind->seesAnewUntil = runTime() + patience;
  if (dare->mapId == Map_GetNowMapData().MapID) forgetDareFarFrom(PlayerPool.getHero()->logicPos);
  if (placeOfMonster(autoFight->quarry).mapId != Map_GetNowMapData().MapID) autoFight->quarry = 0;
});

const Listening left = mapChanged.listen([] {
  mind->choice = 0;
  mind->post = {};
});
const Listening decided = autoFightChanged.listen([] { mind->post = {}; });

// A tap on the ground around his foe sets it on fire.
[[maybe_unused]] const bool joined = (
    takesGroundTap =
        [](MapCell cell) {
          constexpr int around = 2;
          const RoleRef<Role> foe = presentFoe();
          const SkillRecord* fire =
              readySkill([](const SkillRecord& skill) { return skill.nID == fireWall; });
          if (!fire || !foe || steps(foe->logicPos, cell) > around || distanceTo(*foe) > nearby)
            return false;
          castSkill(fireWall, 0, cell);
          return true;
        },
    true);

}  // namespace

void fightHere() {
  setAutoFight(true);
  mind->post = PlayerPool.getHero()->logicPos;
}

RoleRef<Role> presentFoe() {
  for (const int id : {GetSeletedTarget(), mind->foe, mind->prey})
    if (const RoleRef<Role> role = PlayerPool.getPlayerById(id); isFoe(*role)) return role;
  return {};
}

// Whom the player has chosen, or the one that he fights already, or else the nearest that can be reached.
int GetAutoSeletedTarget() {
  if (const RoleRef<Role> foe = chosen(); isFoe(*foe)) return foe->id;
  const auto isWanted = [](const Role& role) {
    return isPrey(role) &&
           (autoFight->quarry ? role.crettypeid == autoFight->quarry : mayChallenge(role.crettypeid) || isMeant(role));
  };
  const RoleRef<Role> begun = PlayerPool.getPlayerById(mind->prey);
  if (isWanted(*begun) && canReach(begun->logicPos, nearby)) return begun->id;
  const bool roams = battlegrounds || mind->post.x < 0;
  const auto isHere = [=](const Role& role) { return roams || steps(mind->post, role.logicPos) <= nearby; };
  return nearest(anywhere, [&](const Role& role) { return isHere(role) && isWanted(role); })->id;
}

int G_PickUpItem() {
  return nearest(nearby, [](const Role& role) {
           return role.pType == Role::loot && !mind->leftBehind.contains(role.id) && !leadsAway(role.logicPos);
         })->id;
}

void UseSkill_Player(int slot) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const SkillRecord* skill = skillInSlot(slot);
  if (!hero || hero->speState || !skill) return;
  if (slot != angerSlot) {
    mind->strikesUntil = runTime() + patience;
    constexpr int neverArmed = 30400, castWhenReady = 10;
    const int group =
        skill->nID == neverArmed ? 0 : mydb_skill_tbl[skill->nIndexTble]["前端施法互斥组|Forbid"];
    if (group > 0 && (group < castWhenReady || skill->coolDown() > 0)) {
      mind->armed = skill->nID;
      return;
    }
    if (mind->skill && slotOf(mind->skill) == angerSlot) return;
  }
  // While he fights by himself, he goes where the fight is.
  if (slot == angerSlot || !g_getPlayerFightStatu()) stop();
  const bool isFirst = !std::exchange(mind->skill, skill->nID);
  if (isFirst && hero->isAbleMove()) castsWanted();
}
