// Buttons and hints of the bar that depend on the map and on the hero's bag: the guild's horn, quick potions, the mark of areas
// that give experience, and the map's tip.
#pragma once
#include "base/event.h"
#include "base/widgets.h"

class PlaceButtons {
 public:
  explicit PlaceButtons(const Widgets& bar);
  void renewMap();    // call this when the hero has come to another map
  void renewItems();  // call this when the bag has changed
  void update();      // call this several times a second, since the hero walks

 private:
  void greet();  // shows the tip of a new map
  void tellBubble();
  void showItem(Tag button, int item, const std::string& otherwise) const;  // otherwise: our sign for a missing picture
  void useHorn();
  void drink() const;
  void showRest() const;  // shows how long the hero can't drink the next potion
  void fightAnybody() const;

  const Widgets& bar;
  std::int64_t potion = 0;  // the id of the item that a tap on the button drinks
  Listening drunk, arrived;
  Timer mapTip;
  NodeRef bubbleTip;
};
