// The quest box of the left HUD. It shows quests, three at a time or in a list, or the team; on the dragon ridge, it shows the
// aims there instead of quests.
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
  void update();      // call this after any change
  void updateTeam();  // enough if only the team has changed

  void setVisible(bool);
  void slide();                        // slides the box out of the screen, or back
  void bringBack();                    // without an animation
  NodeRef waysTo(int resource) const;  // returns a page for PushUI() that tells how to get a resource

 private:
  // The widgets of one row.
  struct Place {
    int id = 0;  // the quest or other row that they show; 0: none
    Ref<Image> ground;
    Ref<Label> words;
    void show(const TrackerRow&, float leastHeight);
  };

  void showSlots(const std::vector<TrackerRow>&);
  void showList(const std::vector<TrackerRow>&);
  void showRidge();
  bool turnsTo(float travel) const;  // whether a drag by this distance leads to other quests
  void turnTeam(const Touch&);
  static void chooseAmong(const std::vector<Place>&);
  static void light(const std::vector<Place>&);
  void offerWays();
  float wayOut() const;  // how far the box moves to leave the screen
  void tapped(int id);

  const Widgets& hud;
  ListView list;
  std::vector<Place> slots, listed;
  Tab tab = Tab::quests;
  bool listsTeam = false;
  std::size_t rowCount = 0, firstMember = 0;
  std::size_t firstDrawn = 0;  // firstShown when the slots were drawn last
  int ridge = 0;               // the map of the dragon ridge that the list shows; 0: none
  int resource = 0;            // the kind of resource for which the button shows the ways; 0: the button is hidden
  bool inPlace = true;
};
