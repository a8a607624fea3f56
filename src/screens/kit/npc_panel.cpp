/*
 * Slides an NPC's panel in and notes until when the player is reading, which closed() takes back
 * at once however the page ends.
 */
#include "screens/kit/npc_panel.h"

#include "engine/timer.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/side_slide.h"
#include "state/quests.h"
#include "world/world.h"

static constexpr Tag panel = "panel";

NpcPanel::NpcPanel(int npc) : Page("醉酒梦境1") {
  *readsUntil = runTime() + secondsToRead;
  picture("face", npcFigure(npc));
  onTap("close", Sound::close, [this] { close(); });
  listen(mapChanged, [this] { close(); });  // the NPC is on the old map
  onTap("mask", [this] {
    // Stops further taps during the slide, since the page only closes at its end.
    root().setEnabled(false);
    slideOutToLeft(*widget(panel), [this] { close(); });
  });
  slideInFromLeft(*widget(panel));
}

void NpcPanel::closed() { *readsUntil = 0; }
