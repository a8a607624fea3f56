// Short explanations in a frame that fits their text.
#pragma once
#include <functional>
#include <string_view>

#include "engine/node.h"

// Shows an explanation that points at a widget, above it, or below it if the box would cover a page's title. The next tap
// anywhere closes the box. Returns the layer that catches that tap. `title`: a centred first line.
NodeRef showTip(NodeRef about, std::string_view markup, float textWidth = 384, std::string_view title = {});
// The same, but the box stays until the caller removes it, and everything else can be tapped meanwhile. Returns the box.
NodeRef showLastingTip(NodeRef about, std::string_view markup, float textWidth);
// Like showTip, but the box stands on the left of the widget if there is room.
NodeRef showTipBeside(NodeRef about, std::string_view markup, float textWidth);

// Creates a box with an arrow at its bottom that points at (0, 0). The caller adds and removes it.
Held<Node> tipBox(std::string_view markup, float textWidth = 384, std::string_view title = {});

// Catches the next tap anywhere on a screen and calls `tapped`:
//   show({pillTip});
//   onNextTap(root(), [this] { hide({pillTip}); });
// Returns the layer that catches the tap. It is removed afterwards, together with everything that was added to it.
Node& onNextTap(Node& screen, std::function<void()> tapped = {});
// For such a layer that lets taps pass (setPassing): keeps taps on `picture` from reaching the widgets that it covers.
void takeItsTaps(Node& picture, Node& layer);

Node& screenOf(Node& widget);  // the root of the screen that contains the widget
