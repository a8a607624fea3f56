#include "screens/hud/left_battle_will.h"

#include <algorithm>

#include "base/looks.h"
#include "screens/kit/glow.h"
#include "state/battle_will.h"

void drawBattleWill(const Widgets& hud) {
  const BattleWill& will = *battleWill;
  int stage = 0;  // 0 to 3; the hero's panel shows it as "x1" to "x3"
  int from = 0, to = will.full(), now = will.zhanyiAngerVal;
  if (will.awake) {
    now = will.zhanyiVal;
    while (stage < 3 && now >= will.stageStarts(stage + 1)) ++stage;
    from = stage ? will.stageStarts(std::min(stage, 2)) : 0;
    to = will.stageStarts(std::min(stage + 1, 3));
  }
  const float share = std::clamp(static_cast<float>(now - from) / static_cast<float>(std::max(to - from, 1)), 0.f, 1.f);
  const Ref<Image> bar = hud.widget<Image>("will fill");
  bar->showLeft(bar->size().width * share);
  hud.write("will stage", stage ? "战意 x" + std::to_string(stage) : "战意");
  const NodeRef button = hud.widget("battle will");
  // A wave in the middle of the button, which shows as far as the bar is full.
  constexpr int waves[] = {45201, 45203, 45205, 45205}, onTheWay = 45207;
  const NodeRef well = hud.widget("will waves");
  const float middle = button->centre().x - well->position().x;
  well->setSize({2 * middle * share, well->size().height});
  enliven(well, will.awake ? waves[stage] : onTheWay, {.offset = {middle * (1 - share), 0}});
  enliven(button, share < 1 ? 0 : will.awake ? 45206 : 45208);
  if (share == 1) FUN_Shader_Shine(button);
  else FUN_Shader_Close(button);
}
