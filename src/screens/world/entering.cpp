// What gives way when the hero comes to another map.
#include "base/map.h"
#include "base/screen.h"
#include "base/world.h"
#include "state/instance_maps.h"

namespace {

// In an instance his time runs: nothing that the player had open lies over the fight. What stands above all screens,
// as a notice of the server does, stays.
const Listening entered = mapEntered.listen([] {
  if (!isInstanceMap(Map_GetNowMapData().MapID)) return;
  for (SlotBase* screen : screens())
    if (const NodeRef root = screen->root(); root && root->parent() == &G_UILayer() && root->z() <= 0) screen->close();
});

}  // namespace
