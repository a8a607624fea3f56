// The icons of the top bar, and what a tap on each of them does.
#pragma once
#include <span>
#include <variant>

#include "base/hud_icons.h"
#include "base/widgets.h"
#include "state/activities.h"
#include "state/features.h"

// What a tap on an icon opens: the screen of a feature if that is open, the activities of a menu, or anything else.
using Tap = std::variant<FunctionId, ActivityMenu, void (*)()>;

// Features and activities have two rows each, and the player switches between them. The running events and the icon beside the
// rows are always in view. Icons of the guild and the team stand below the map box, beside the level gift.
enum class IconRow { features1, features2, activities1, activities2, running, beside, below };

// When an icon is shown: while a feature is open, or as one of these says.
enum Presence {
  unlessHidden,  // always, until SortUI3_FunionIcon() hides it
  onDemand       // while activities of its menu run, or after SortUI3_FunionIcon() has shown it
};

struct TopIcon {
  HudIcon::Icon tag;
  IconRow row;
  int dot;  // tag of its red dot; 0: none
  const char *picture, *name;
  std::variant<Presence, FunctionId> there;
  Tap tap;
  bool (*rule)(bool wanted, bool force) = nullptr;  // has the last word: returns whether the icon is shown
  Sound sound = Sound::none;
};

// Returns all icons. Those of a row are in their order from the right.
std::span<const TopIcon> topIcons();

void tapped(const TopIcon& icon);
