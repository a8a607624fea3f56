// The bosses of the illusion realm and of the dark hall stand on floors.
#pragma once
#include <vector>

#include "base/widgets.h"
#include "state/bosses.h"

std::vector<int> bossesOnFloor(int kind, int floor);

// Head, name and level, in the row's widgets of these names; and "standing", what it is up to.
void drawFloorBoss(const Widgets& row, int boss);
void writeStanding(const Widgets& row, std::string_view markup, bool ready);

// A page of the hub: the floors, the bosses of one of them, and the way there.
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
  int described = 0;  // by its first boss
};
