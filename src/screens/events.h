// Events at set hours: what is on, and the way in.
#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/ref.h"

// The panel that tells about an event, a daily dungeon or a gate, and lets the hero in. Kinds are rows of the
// event table (state/timed_events.h), or:
inline constexpr int crossServerContest = -777;
inline constexpr int firstGate = -801, lastGate = -808;
inline bool isGate(int kind) { return kind <= firstGate && kind >= lastGate; }
struct SweepOffer {
  std::optional<bool> can = {};  // else as the server has told
  std::optional<int> left = {};
};
NodeRef UI_EquipEnvoy(int kind, SweepOffer = {});
void CloseUI_EquipEnvoy();

void g_ActivityOpenPanel(int kind);  // the event's own screen, or that panel
// What a tap on an announced event does: most open their panel. False: he can't join from here, and is told
// why.
bool joinEvent(int kind);

// A picture that the event table names: from this folder of the operator's, or ours.
std::string eventPicture(std::string_view folder, std::string_view name);

// Says that an event has begun, for half a minute.
NodeRef UI_ActivityPush(int kind);
// Opens it once for as long as one event follows another; -1: none is on.
void remindOf(int kind);

NodeRef UI_Mine_Main();  // the spirit-stone mine
