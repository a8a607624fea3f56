// What the bar offers for the sake of the place where the hero is, and of what he carries.
#pragma once
#include "base/event.h"
#include "base/widgets.h"

class PlaceButtons {
 public:
  explicit PlaceButtons(const Widgets& bar);
  void renewMap();    // he has come to another one
  void renewItems();  // his bag has changed
  void update();      // several times a second: he walks

 private:
  void greet();  // on another map
  void tellBubble();
  void useHorn();
  void drink() const;
  void showRest() const;  // before the next potion
  void fightAnybody() const;

  const Widgets& bar;
  const Vec2 tipPlace = bar.widget("map tip")->position();
  std::int64_t potion = 0;  // that a tap drinks
  Listening drunk, arrived;
  Timer mapTip;
  double arrivedAt = 0;
  bool hasTipPlace = false;
  NodeRef bubbleTip;
};
