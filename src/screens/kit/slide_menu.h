// Menus of picture buttons that slide out of the HUD, up or down, with an arrow at the button that opened them. A tap that
// takes none of them lets them slide back, and beside the panel still reaches what lies beneath.
#pragma once
#include <span>
#include <utility>
#include <vector>

#include "base/page.h"

struct MenuFeature {
  int functionId;  // its gate, and what a tap opens
  const char* picture;
  const char* redDot;  // the question that it asks (base/red_dots.h)
  Sound sound = Sound::none;
  enum { inSiege, inSiegeOutsideCamps, inSiegeAndOnRidge, never } refused = inSiege;
  bool (*isThere)() = nullptr;  // in place of the gate
  void (*open)() = nullptr;     // in place of the function's screen
  int tag = -1;                 // by which guides know it
};

class SlideMenu : public Page {
 public:
  void update() override;

 protected:
  struct Place {
    Vec2 anchor, at;  // of the panel, at rest; one that hangs by its top slides down
    float arrow;      // how high its middle stands
    float aside = 0;  // how much further right it rests while it isn't as wide as it can be
  };
  SlideMenu(std::span<const MenuFeature>, NodeRef opener, Place);

 private:
  void tapped(const MenuFeature&);
  void slideBack();
  const std::span<const MenuFeature> all;
  const Place place;
  std::vector<std::pair<const MenuFeature*, bool>> offered;  // with their red dots
  float way = 0;
  bool isTouched = false;  // the button under the finger stays
  NodeRef panel;
};

bool isOffered(const MenuFeature&);  // the hero can use it by now
// Whether any of them has something for the player to do.
bool hasRedDot(std::span<const MenuFeature>);
