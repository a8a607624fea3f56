// The quest box of the left HUD: quests three at a time or in a list, and what the dragon ridge asks for
// there.
#pragma once
#include <vector>

#include "base/widgets.h"
#include "screens/hud/left_tracker_rows.h"

class Tracker {
 public:
  enum class Tab { quests, team };

  explicit Tracker(const Widgets& hud);
  void select(Tab);
  bool shows(Tab wanted) const { return tab == wanted; }
  void update();  // after any change
  void updateTeam();  // it alone has changed

  void setVisible(bool);
  void slide();                        // out of the way, or back
  void bringBack();                    // at once
  NodeRef waysTo(int resource) const;  // for PushUI: how the player comes by it

 private:
  // What shows a row.
  struct Place {
    int id = 0;  // 0: none
    Ref<Image> ground;
    Ref<Label> words;
    void show(const TrackerRow&, float leastHeight);
  };

  void showSlots(const std::vector<TrackerRow>&);
  void showList(const std::vector<TrackerRow>&);
  void showRidge();
  bool turnsTo(float travel) const;  // there are quests to be turned to that way
  static void chooseAmong(const std::vector<Place>&);
  static void light(const std::vector<Place>&);
  void offerWays();
  void tapped(int id);

  const Widgets& hud;
  ListView list;
  std::vector<Place> slots, listed;
  Tab tab = Tab::quests;
  bool listsTeam = false;
  std::size_t rowCount = 0;
  int ridge = 0;  // the map on the dragon ridge that is told of; 0: none
  int resource = 0;  // what the button for ways leads to
  bool inPlace = true;
};
