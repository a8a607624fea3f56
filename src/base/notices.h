// What the world tells by itself: what the hero gains and achieves, where he has come, what others call across the screen. It
// stands above the world and beneath the HUD and all screens (G_NoticeLayer), so it covers nothing that is tapped or read.
// What answers the player's own tap is a message (PushMsg) and stands above them.
#pragma once
#include <vector>

#include "engine/node.h"

Node& G_NoticeLayer();

// Where the screen shows the head, name and health of those whom the hero may fight.
std::vector<Rect> headsInFight();
std::vector<Rect> bodiesInFight();  // his own too, as the next
std::vector<Rect> blowsInFight();   // where the numbers of their blows rise
Rect heroHead();
constexpr bool meet(const Rect& a, const Rect& b) {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

// Moves a notice, as little as possible, from the heads of those who fight there, and where there is room from their bodies and
// from other notices. False: there is no room for it.
bool standAside(Node& notice);

bool coversAnother(const Node& notice);  // that is to be read now

// A screen that tells something for a moment, in its first child.
void PushNotice(NodeRef root);
