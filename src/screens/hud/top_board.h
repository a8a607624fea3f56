// The icons of the top bar: decides which are shown, with which notes, and where.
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

  // Shows or hides an icon. Some icons have a rule that may decide otherwise; `force` overrides a few of the rules.
  void show(int icon, bool wanted, bool force = false);
  void showWhatIsOpen();                              // shows and hides the icons of features and of activity menus
  void note(Tag icon, std::string_view words) const;  // writes a note on a strip across the icon
  void glow(int icon, bool on) const;
  void tell(HudIcon::Icon, int waiting) const;  // shows the red dot while `waiting` isn't 0; some dots also show the number
  bool arrange();                               // closes gaps between the icons; returns whether anything has changed

  // Shows the rows of features or of activities; without an argument, the other ones.
  void takeTurns(std::optional<bool> toFeatures);
  void turnTo(int icon);
  void showSwitch(bool visible) const;  // the button for takeTurns()
  void tellWhatIsHidden();              // red dots on that button and on the arrow, for icons out of sight
  void followRidge();                   // shows only a few features on the dragon ridge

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
  std::map<int, bool> putAside;  // features hidden on the dragon ridge, and whether they are to be shown after it
  bool outOfPlace = true;        // an icon has come or gone since arrange(), or the window has another shape
  float edge = 0;                // of the window, when the icons were arranged
  bool showsFeatures = true;
  bool somethingNew = false;  // an icon has appeared in the rows out of sight
  const double opened = runTime();
  double lastTap = -1;  // run time of the last tap on the switch
};

bool isOutOfGuildsReach();  // whether the map hides the icons of the guild's boss and war
bool isBusyPlace();         // whether the map also hides the preview of the next feature
