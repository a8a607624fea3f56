// What stands in the top bar: icons, and what a tap on each of them does.
#pragma once
#include <span>
#include <variant>

#include "base/widgets.h"
#include "state/activities.h"

// Those that code speaks of.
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
  int id;  // the gate opens it
};
using Tap = std::variant<GatedFeature, ActivityMenu, void (*)()>;

// Features and activities take turns and have two rows each. The running activities and the icon beside the rows stay.
// What concerns his guild and his team stands with the level gift, below the map box.
enum class IconRow { features1, features2, activities1, activities2, running, beside, below };

// When an icon is there: while the feature with this function id is open, or
constexpr int unlessHidden = 0;  // from the beginning
constexpr int onDemand = -1;     // while its activities run, or once somebody shows it
// Whoever knows better shows and hides an icon through SortUI3_FunionIcon() (screens/hud.h); its rule has the last word.

struct TopIcon {
  int tag;
  IconRow row;
  int dot;  // tag of its red dot, 0 none
  const char *picture, *name;
  int there;
  Tap tap;
  bool (*rule)(bool wanted, bool force) = nullptr;  // whether it shows when somebody wants it to or not
  Sound sound = Sound::none;
};

// In the order in which they stand, from the right.
std::span<const TopIcon> topIcons();

void tapped(const TopIcon& icon);
