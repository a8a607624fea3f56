// Short explanations in a frame as large as their text.
#pragma once
#include <functional>
#include <string_view>

#include "engine/node.h"

// Explains a widget: the box stands above it, or below where it would cover a page's title, and points at it. The next
// tap, wherever it falls, takes the box away; the answer is what catches that tap.
NodeRef showTip(NodeRef about, std::string_view markup, float textWidth = 384);

// A box with an arrow below that points at (0, 0). Whoever adds it also takes it away.
Held<Node> tipBox(std::string_view markup, float textWidth = 384);

// Keeps the next tap on a screen from everything on it, and tells of it:
//   show({pillTip});
//   onNextTap(root(), [this] { hide({pillTip}); });
// What is added to the layer that it returns goes with it.
Node& onNextTap(Node& screen, std::function<void()> tapped = {});
// Such a layer may let the tap pass (setPassing), but not where this picture on it hides what lies beneath.
void takeItsTaps(Node& picture, Node& layer);

Node& screenOf(Node& widget);  // the root that was pushed with the widget on it
