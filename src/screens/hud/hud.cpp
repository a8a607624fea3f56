#include "screens/hud.h"

#include "base/screen_stack.h"
#include "state/session.h"

namespace {

const Listening entered = worldEntered.listen([] {
  // The bottom bar comes first, below the others, since it handles the swipes over the world that they let through.
  for (const auto open : {UI_MainUI_4, UI_MainUI_3, UI_MainUI_2})
    if (const NodeRef part = open()) G_HudLayer().add(Held<Node>(part.get()));
});

}  // namespace
