// What stands above what, and the short messages that float above it all.
#pragma once
#include <string_view>

#include "engine/node.h"

Node& G_MapLayer();  // the world
Node& G_HudLayer();
Node& G_UILayer();   // pushed screens
Node& G_MsgLayer();  // floating messages and tips

// Shows a screen on top. An opener that finds its screen open returns nothing, and nothing happens here.
void PushUI(NodeRef root, int zOrder = 0);

// Full pages hide the HUD; it comes back when the last of them closes.
void HideMainUI();
void ShowMainUI();

// Leaves nothing but the world, for a screen that follows and has the player to itself.
void HideAllUI();
void ShowAllUI();

void PushMsg(std::string_view text);  // markup
void PushMsg(int systemMessage);      // a row of the system-message table
