#include "screens/kit/npc_panel.h"

#include "engine/action.h"
#include "engine/stage.h"
#include "engine/timer.h"
#include "screens/kit/monster_model.h"
#include "state/quests.h"
#include "world/world.h"

namespace {
constexpr Tag panel = "panel";
constexpr float slide = 0.6f;
}  // namespace

NpcPanel::NpcPanel(int npc) : Page("醉酒梦境1") {
  *readsUntil = runTime() + secondsToRead;
  picture("face", npcFigure(npc));
  onTap("close", Sound::close, [this] { close(); });
  listen(mapChanged, [this] { close(); });  // the NPC is on the old map
  onTap("mask", [this] {
    root().setEnabled(false);
    widget(panel)->run(sequence({moveBy(slide, {-wayIn(), 0}).ease(Ease::exponentialOut), call([this] { close(); })}));
  });
  widget(panel)->moveBy(-wayIn(), 0);
  widget(panel)->run(moveBy(slide, {wayIn(), 0}).ease(Ease::exponentialOut));
}

void NpcPanel::closed() { *readsUntil = 0; }
float NpcPanel::wayIn() const { return widget(panel)->size().width + coveredEnd; }
