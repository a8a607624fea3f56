// What stands in the top bar: icons, and what a tap on each of them does.
#pragma once
#include <span>
#include <variant>

#include "state/activities.h"

inline constexpr int presentEvent = 32762, presentCount = 47445, nextEvent = 44816;
inline constexpr int guildBossIcon = 15910, guildWarIcon = 57957, teamFightIcon = 4025666;

struct GatedFeature {
  int id;  // the gate opens it
};
using Tap = std::variant<GatedFeature, ActivityMenu, void (*)()>;

// Features and activities take turns and have two rows each. The running activities and the icon beside the rows stay.
// What concerns his guild and his team stands with the level gift, below the map box.
enum class IconRow { features1, features2, activities1, activities2, running, beside, below };

// When an icon is there: while the feature with this function id is open, or
constexpr int always = 0, onDemand = -1;  // while its activities run, or once somebody shows it

struct TopIcon {
  int tag;
  IconRow row;
  int dot;  // tag of its red dot, 0 none
  const char *picture, *name;
  int there;
  Tap tap;
  bool (*rule)(bool wanted, bool force) = nullptr;  // whether it shows when somebody wants it to or not
};

// In the order in which they stand, from the right.
std::span<const TopIcon> topIcons();

void tapped(const TopIcon& icon);
