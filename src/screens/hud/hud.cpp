#include "screens/hud.h"

#include "base/screen_stack.h"
#include "state/session.h"

namespace {

const Listening entered = worldEntered.listen([] {
  // The lowest one sees the swipes over the world that the others leave.
  for (const auto open : {UI_MainUI_4, UI_MainUI_3, UI_MainUI_2})
    if (const NodeRef part = open()) G_HudLayer().add(Held<Node>(part.get()));
});

}  // namespace
