// Notices: what the hero gains and achieves, the name of a place that he enters, what is announced to all players. They appear
// above the world but below the HUD and all screens (G_NoticeLayer), so they never cover anything that the player taps or reads.
// Answers to a player's own tap float above everything (G_MsgLayer): messages (PushMsg), and what he gains by it on a page.
#pragma once
#include <functional>
#include <vector>

#include "engine/node.h"
#include "engine/timer.h"

Node& G_NoticeLayer();

// Screen areas that notices should leave free during a fight.
std::vector<Rect> headsInFight();   // head, name and health bar of each role that the hero may fight
std::vector<Rect> bodiesInFight();  // their bodies, and the hero's
std::vector<Rect> blowsInFight();   // where the damage numbers of all of them rise
constexpr bool meet(const Rect& a, const Rect& b) {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

// Moves a notice as little as possible, so that it covers no heads of fighters, isn't covered by an NPC's words and, where there
// is room, covers no bodies and no other notices. Returns false if there is no room for it.
bool standAside(Node& notice);

// Calls the function, which moves notices, ten times a second until it returns false. It is also called when a window has opened
// or closed, before the player sees a notice across the window's words.
[[nodiscard]] Timer keepAside(std::function<bool()> move);

bool coversAnother(const Node& notice);  // whether it lies over a notice that the player is reading
void noticesAvoid(Node& widget);         // treats the widget as a notice, though it is on another layer

// The same above a page: the notice covers no words and, where there is room, no buttons.
void standBesideWords(Node& notice);

// Shows a screen that appears for a moment as a notice. Its text stands in its first child.
void PushNotice(NodeRef root);
