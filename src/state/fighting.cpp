// The hero goes on with a fight: one that the player has begun with a tap, or all that he finds while
// automatic fighting is on.
#include "base/fighting.h"

#include "base/map.h"
#include "base/roles.h"
#include "base/world.h"
#include "engine/timer.h"
#include "state/session.h"
#include "state/skills.h"

namespace {

struct Fight {
  int foe = 0;  // whom the player has sent him against
  Timer goesOn;
};
PerLogin<Fight> fight;

// What lies near, the nearest first.
RoleRef<Role> lootInReach() {
  constexpr int farthest = 8;
  const MapCell here = PlayerPool.getHero()->logicPos;
  RoleRef<Role> nearest;
  int distance = farthest + 1;
  for (const auto& [id, role] : PlayerPool.playerList)
    if (const int away = steps(here, role->logicPos); role->pType == Role::loot && away < distance) {
      nearest = role;
      distance = away;
    }
  return nearest;
}

// Of the skills that he may use by himself one that is ready, or else a plain blow.
int nextSlot() {
  for (int slot = lastSlot; slot > attackSlot; --slot)
    if (const SkillRecord* skill = skillInSlot(slot); skill && skill->boAuto && skill->coolDown() == 0)
      return slot;
  return attackSlot;
}

void goOn() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!hero->isAbleMove() || getHeroBeControl() || isAboutToCast()) return;
  if (!hero->stepList.empty()) {  // the player leads him elsewhere
    fight->foe = 0;
    return;
  }
  const bool automatic = g_getPlayerFightStatu() && !isAutoFightHeld();
  if (automatic)
    if (const RoleRef<Role> loot = lootInReach(); loot && loot->logicPos != hero->logicPos)
      return hero->runByAStar(loot->logicPos.x, loot->logicPos.y);
  const RoleRef<Role> foe = PlayerPool.getPlayerById(automatic ? GetAutoSeletedTarget() : fight->foe);
  if (!foe || !foe->alive()) return;
  SetTouchPlayer_UI_TargetSelet(foe->id);
  UseSkill_Player(automatic ? nextSlot() : attackSlot);
}

const Listening entered = worldEntered.listen([] { fight->goesOn = every(0.1, goOn); });
// Taken back to where nobody fights, he rests.
const Listening returned = mapEntered.listen([] {
  const MapCell here = PlayerPool.getHero()->logicPos;
  if (Map_GetNowMapBlock(here.x, here.y) == safeZone) setAutoFight(false);
});
const Listening sent = foeTouched.listen([](const RoleRef<Role>& foe) {
  PlayerPool.getHero()->stopRun();
  fight->foe = foe->id;
});

}  // namespace
