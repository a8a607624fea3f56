// The illusion realm and the dark hall, whose bosses are on several floors.
#pragma once
#include <vector>

#include "base/widgets.h"
#include "state/bosses.h"

std::vector<int> bossesOnFloor(int kind, int floor);

// Draws a boss into a row with the widgets "head", "name" and "level". writeStanding() fills "standing", which says when the boss
// can be fought; the head is grey unless it is `ready`.
void drawFloorBoss(const Widgets& row, int boss);
void writeStanding(const Widgets& row, std::string_view markup, bool ready);

// A page of the boss hub: lists the floors and the bosses of the selected one, and lets the hero enter it.
class FloorPage : public Widgets {
 public:
  explicit FloorPage(int kind);
  void update();
  void select(int floor);
  int selected() const { return floor; }

 private:
  void enter();
  void describe(int firstBoss);
  const int kind;
  int floor = 0;
  int described = 0;  // the first boss of the floor whose description is shown
};
