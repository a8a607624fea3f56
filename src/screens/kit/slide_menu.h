// Menus of picture buttons that slide out of the HUD, up or down, with an arrow at the button that has opened them. A tap beside
// the buttons closes the menu; outside of the panel, it also reaches the widgets below.
#pragma once
#include <span>
#include <utility>
#include <vector>

#include "base/page.h"
#include "state/features.h"

struct MenuFeature {
  FunctionId function;  // decides whether the button is shown, and which screen it opens
  const char* picture;
  const char* redDot;  // name of its red dot (base/red_dots.h)
  Sound sound = Sound::none;
  enum { inSiege, inSiegeOutsideCamps, inSiegeAndOnRidge, never } refused = inSiege;
  bool (*isThere)() = nullptr;  // decides instead of `function` whether the button is shown
  void (*open)() = nullptr;     // called instead of opening the function's screen
  int tag = -1;                 // the widget's tag, for guides
};

class SlideMenu : public Page {
 public:
  void update() override;

 protected:
  struct Place {
    Vec2 anchor, at;  // anchor and position of the open panel; if the anchor is at the top, the panel slides down
    float arrow;      // y of the arrow's middle
    float aside = 0;  // how much further right the panel stands while it has less than its full width
  };
  SlideMenu(std::span<const MenuFeature>, NodeRef opener, Place);

 private:
  void tapped(const MenuFeature&);
  void slideBack();
  const std::span<const MenuFeature> all;
  const Place place;
  std::vector<std::pair<const MenuFeature*, bool>> offered;  // the buttons shown, and whether they have a red dot
  float way = 0;
  bool isTouched = false;  // while a finger is on the menu, its buttons don't change
  NodeRef panel;
};

bool isOffered(const MenuFeature&);  // whether the feature is open to the hero
// Whether something waits for the player in any of them.
bool hasRedDot(std::span<const MenuFeature>);
