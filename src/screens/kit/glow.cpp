/*
 * Hangs animations on nodes as children. The child's name carries the clip number, so showGlow
 * finds the earlier light on the node itself and no list of lights is kept elsewhere.
 */
#include "screens/kit/glow.h"

#include <algorithm>
#include <string>

#include "base/effects.h"

namespace {
constexpr std::string_view glowing = "glow ";
std::string pathOf(int clip) { return "Effect_Action/" + std::to_string(clip); }
}  // namespace

void showGlow(NodeRef shining, int clip, const GlowLook& look) {
  const std::string name = std::string(glowing) + std::to_string(clip);
  const auto& children = shining->children();
  const auto before = std::ranges::find_if(children, [](const Held<Node>& child) { return child->name.starts_with(glowing); });
  Held<Node> light = before == children.end() ? Held<Node>() : *before;
  // The same clip keeps playing without a restart; only its place and look are set again below.
  if (light && light->name != name) {
    light->remove();
    light = {};
  }
  if (!clip) return;
  if (!light) {
    light = load_Ani2D(pathOf(clip), -1);
    light->name = name;
    shining->add(light, 1);
  }
  light->setPosition(shining->centre() + look.offset);
  light->setScale(look.scale);
  // This replaces look.scale: a cell of 100 by 50 on a node of 200 by 100 is doubled.
  if (look.fits && !isDrawn(pathOf(clip)))
    if (const FrameClip* drawn = Effect_LL_Ani(pathOf(clip)))
      light->setScale(shining->size().width / drawn->cell.width, shining->size().height / drawn->cell.height);
  light->setRotation(look.turned);
  light->child(1)->setAdditive(look.additive);
}

void addChosenLight(Node& mark) {
  constexpr Size drawn{236, 63};
  const Held<Node> light = load_Ani2D("Effect_Action/45013", -1);
  light->setPosition(mark.centre());
  light->setScale(mark.size().width / drawn.width, mark.size().height / drawn.height);
  mark.add(light);
}

bool enliven(NodeRef still, int clip, const GlowLook& look) {
  // Clip 0 passes this test, so that showGlow can remove the old light.
  if (clip && !Effect_LL_Ani(pathOf(clip))) return false;
  showGlow(still, clip, look);
  return clip != 0;
}

bool replaceStill(NodeRef still, int clip, const GlowLook& look) {
  const bool moves = enliven(still, clip, look);
  // Only the picture becomes transparent; hiding the node would hide its light too.
  if (moves) still->setTint({255, 255, 255, 0});
  return moves;
}
