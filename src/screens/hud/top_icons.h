// The icons of the top bar, and what a tap on each of them does.
#pragma once
#include <span>
#include <variant>

#include "base/widgets.h"
#include "state/activities.h"

// Tags of the icons that code refers to.
namespace HudIcon {
enum : int {
  calendar = 21440,
  dailyTasks = 35792,
  shop = 29759,
  treasureHunt = 30520,
  martialContest = 33556,
  siege = 56527,
  bosses = 34707,
  downloads = 50020,
  crossServer = 25243,
  demonHall = 38401,
  welcomeBack = 66352,
  rechargeMap = 5971,
  soulMap = 10638,
  festivities = 6806,
  firstDays = 31078,
  stageWeapon = 13470,
  endlessAbyss = 20070,
  rebate = 6164,
  firstRecharge = 39494,
  dailyRecharge = 44124,
  recharge = 11554,
  merge = 22874,
  rechargeRanking = 7675,
  hotPack = 51638,
  hotPackLoop = 25782,
  operations = 62269,
  presentEvent = 32762,
  nextEvent = 44816,
  guildBoss = 15910,
  guildWar = 57957,
  teamFight = 4025666
};
}
inline constexpr int demonHallFunction = 95;
inline constexpr int presentCount = 47445, calendarDot = 23354, dailyDot = 18136, bossDot = 63147;

struct GatedFeature {
  int id;  // a tap opens the screen of this function id, if the feature is open
};
using Tap = std::variant<GatedFeature, ActivityMenu, void (*)()>;

// Features and activities have two rows each, and the player switches between them. The running events and the icon beside the
// rows are always in view. Icons of the guild and the team stand below the map box, beside the level gift.
enum class IconRow { features1, features2, activities1, activities2, running, beside, below };

// Values of TopIcon::there, which says when an icon is shown: a function id (while that feature is open), or one of these.
constexpr int unlessHidden = 0;  // always, until SortUI3_FunionIcon() hides it
constexpr int onDemand = -1;     // while activities of its menu run, or after SortUI3_FunionIcon() has shown it

struct TopIcon {
  int tag;
  IconRow row;
  int dot;  // tag of its red dot; 0: none
  const char *picture, *name;
  int there;
  Tap tap;
  bool (*rule)(bool wanted, bool force) = nullptr;  // has the last word: returns whether the icon is shown
  Sound sound = Sound::none;
};

// Returns all icons. Those of a row are in their order from the right.
std::span<const TopIcon> topIcons();

void tapped(const TopIcon& icon);
