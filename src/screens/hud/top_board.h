// The icons of the top bar: which of them are there, what they say beside their names, and where they stand.
#pragma once
#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "screens/hud/top_icons.h"
#include "screens/hud/top_shelf.h"

class TopBoard {
 public:
  explicit TopBoard(const Widgets& bar);

  // Some icons follow rules of their own, whatever is asked for them; `force` lifts a few of those.
  void show(int icon, bool wanted, bool force = false);
  void showWhatIsOpen();  // features, and menus of activities
  void note(Tag icon, std::string_view words) const;  // in a strip across it
  void glow(int icon, bool on) const;
  void tell(int dot, int waiting) const;  // shows it while something waits, and on some how much
  bool arrange();  // moves up what stands beside a gap; whether there was one

  void takeTurns(std::optional<bool> toFeatures);  // features and activities; without a word the other ones come
  void turnTo(int icon);
  void showSwitch(bool visible) const;             // the button that lets them do so
  void tellWhatIsHidden();                         // on it, and on the arrow: something waits there
  void followRidge();                              // on the dragon ridge few features are of use

 private:
  struct Icon {
    const TopIcon* icon;
    Held<Node> node;
  };
  Node& parentOf(IconRow) const;
  bool isParked(const TopIcon&) const;
  void turn();
  void adorn(int icon, const Held<Node>& effect, Vec2 offset = {}) const;

  const Widgets& bar;
  Shelf features, activities;
  std::vector<Icon> icons;
  std::map<int, bool> putAside;  // features that wait off the ridge, and whether they will show then
  bool outOfPlace = true;        // some icon has come or gone
  bool showsFeatures = true;
  bool somethingNew = false;  // has come up in the rows out of sight
  const double opened = runTime();
  double lastTap = -1;  // on the switch
};

inline constexpr int startingVillage = 1004;  // a map

bool isOutOfGuildsReach();  // where nothing tells him of its boss and its war
bool isBusyPlace();         // there, and wherever else he has other things to do than to look after gifts
