// Lights that shine on something for as long as it is so: to be claimed, lit, ready, or simply there.
//   showGlow(widget("box"), waits ? 45066 : 0);
#pragma once
#include "engine/node.h"

struct GlowLook {
  Vec2 offset{};  // from the middle of what shines
  float scale = 1, turned = 0;
  bool additive = false;
};

// A clip of the effects plays on the node without an end. There is one at a time: another takes its place,
// and 0 ends it.
void showGlow(NodeRef shining, int clip, const GlowLook& = {});

// Where we have a picture that stands still, and an operator may have a clip that moves: plays it if the clip
// table has it. Says whether it does.
bool enliven(NodeRef still, int clip, const GlowLook& = {});
// The clip is there in place of the node's own picture.
bool replaceStill(NodeRef still, int clip);
