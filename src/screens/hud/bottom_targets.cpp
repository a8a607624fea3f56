#include "screens/hud/bottom_targets.h"

#include <algorithm>
#include <map>

#include "base/per_login.h"
#include "base/screen_stack.h"
#include "state/pk.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr int nobodyThere = 600000;

using Had = std::map<int, bool>;  // whether each candidate has been selected in this round, by id
PerLogin<Had> foes, monsters;

// Returns the nearest candidate that hasn't been selected in this round, or begins a new round. The present target is returned
// only if there is no other.
int next(std::vector<RoleRef<Role>> candidates, Had& had) {
  const MapCell here = PlayerPool.getHero()->logicPos;
  std::ranges::stable_sort(candidates, {}, [here](const RoleRef<Role>& role) { return steps(here, role->logicPos); });
  const int present = GetSeletedTarget();
  const auto waits = [&](const RoleRef<Role>& role) { return role->id != present && !had[role->id]; };
  if (std::ranges::none_of(candidates, waits))
    for (auto& [id, selected] : had) selected = false;
  const auto other = std::ranges::find_if(candidates, waits);
  const int found = other != candidates.end() ? (*other)->id : present;
  had[found] = true;
  return found;
}

void select(std::vector<RoleRef<Role>> candidates, PerLogin<Had>& had) {
  std::erase_if(candidates,
                [](const RoleRef<Role>& role) { return !role->alive() || GetRelation(*role) != hostile || !canBeSeen(*role); });
  // Forgets those who have left the view: when they come back, they can be selected at once.
  Had inView;
  for (const RoleRef<Role>& role : candidates) inView[role->id] = (*had)[role->id];
  *had = std::move(inView);
  if (candidates.empty()) return PushMsg(nobodyThere);
  SetTouchPlayer_UI_TargetSelet(next(std::move(candidates), *had));
}

// In another mode, the hero can harm other players, who come first then.
const Listening modeChanged = pkModeConfirmed.listen([](int) {
  for (auto& [id, selected] : *foes) selected = true;
});

}  // namespace

void selectNextFoe() {
  if (GetRelation(GetSeletedTarget()) != hostile) CancelNowSelected();
  select(PlayerPool.getAllHeroInScreen(), foes);
}
void selectNextMonster() { select(PlayerPool.getAllMonsterInScreen(), monsters); }
