// Events that take place at fixed hours: lists, announcements, and entering.
#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/ref.h"

// The panel that describes an event, a daily dungeon or a gate, and lets the hero enter. A kind is a row of the event table
// (state/timed_events.h), or one of these:
inline constexpr int crossServerContest = -777;
inline constexpr int firstGate = -801, lastGate = -808;
inline bool isGate(int kind) { return kind <= firstGate && kind >= lastGate; }
// Whether the hero can sweep a daily dungeon, and how many times today. Empty values are taken from the server's last answer.
struct SweepOffer {
  std::optional<bool> can = {};
  std::optional<int> left = {};
};
NodeRef UI_EquipEnvoy(int kind, SweepOffer = {});
void CloseUI_EquipEnvoy();

void g_ActivityOpenPanel(int kind);  // opens the event's own screen, or that panel if it has none
// Does what a tap on an announced event does, which is usually opening its panel. Returns false if the hero can't join from here;
// the player is then told why.
bool joinEvent(int kind);

// Returns the path of a picture that the event table names: in this folder of the operator's files, or the client's own picture.
std::string eventPicture(std::string_view folder, std::string_view name);

// Shows for half a minute that an event has begun.
NodeRef UI_ActivityPush(int kind);
// To be called regularly with the event that is on, or -1. Shows the announcement once for each event.
void remindOf(int kind);

NodeRef UI_Mine_Main();  // the spirit-stone mine
