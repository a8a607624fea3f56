// Lights on widgets, for something that can be claimed, is lit or ready.
//   showGlow(widget("box"), waits ? 45066 : 0);
#pragma once
#include "engine/node.h"

struct GlowLook {
  Vec2 offset{};  // from the middle of the widget
  float scale = 1, turned = 0;
  bool additive = false;
  bool fits = false;  // our own light is as large as the widget; the operator's keeps its size
};

// Repeats an effect on a node for ever. A node has one such light: another one replaces it, and 0 removes it.
void showGlow(NodeRef shining, int clip, const GlowLook& = {});

// Puts the light of a chosen row into its mark, which the row shows and hides.
void addChosenLight(Node& mark);

// Plays the operator's animation on one of our still pictures, if the clip table has it. Returns whether it does.
bool enliven(NodeRef still, int clip, const GlowLook& = {});
// Plays the operator's animation instead of the node's own picture, if there is one. Returns whether there is.
bool replaceStill(NodeRef still, int clip, const GlowLook& = {});
