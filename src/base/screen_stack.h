// The layers of the screen from back to front, and floating messages.
#pragma once
#include <string_view>

#include "engine/node.h"

Node& G_MapLayer();  // the world
Node& G_HudLayer();
Node& G_UILayer();   // pushed screens
Node& G_MsgLayer();  // floating messages and tips

// Shows a screen above all others. An empty root has no effect: functions that open a screen return one if the screen is open
// already.
void PushUI(NodeRef root, int zOrder = 0);

// Full-screen pages hide the HUD. It returns when the last of them has closed.
void HideMainUI();
void ShowMainUI();

// Hides all screens and the HUD, for a scene that plays in the world.
void HideAllUI();
void ShowAllUI();

void PushMsg(std::string_view text);  // markup
void PushMsg(int systemMessage);      // a row of the system-message table
// For what other players have done. Over a page it waits until the player has read the message before it.
void pushNews(std::string_view);
