// What gives way to the world.
#include <array>
#include <utility>

#include "base/map.h"
#include "base/per_login.h"
#include "base/screen.h"
#include "base/world.h"
#include "screens/world.h"
#include "state/boss_map.h"
#include "state/instance_maps.h"
#include "state/travel.h"

namespace {

struct Whereabouts {
  int map = 0;
  std::array<int, 3> boss{};
};
PerLogin<Whereabouts> last;

// In an instance his time runs, and bosses strike at once: nothing that the player had open lies over the fight. Whoever is
// moved about within the same place, as by a token that calls a boss, keeps it open.
const Listening entered = mapChanged.listen([] {
  const int map = Map_GetNowMapData().MapID;
  if (last->map == map) return;
  *last = {map};
  if (isInstanceMap(map)) showWorld();
});
const Listening comesToBoss = bossMapChanged.listen([] {
  if (!*bossMap) return;
  const std::array boss{(*bossMap)->kind, (*bossMap)->boss, (*bossMap)->floor};
  if (std::exchange(last->boss, boss) != boss) showWorld();
});

}  // namespace

// What stands above all screens, as a notice of the server does, stays. So does the choice of a dead hero: without it he
// can't live again.
void showWorld() {
  const SlotBase* const death = findScreen("DieAndRelive");
  for (SlotBase* screen : screens())
    if (const NodeRef root = screen->root(); screen != death && root && root->parent() == &G_UILayer() && root->z() <= 0)
      screen->close();
}

void goHunting() {
  g_RecommendHangUp();
  showWorld();
}
