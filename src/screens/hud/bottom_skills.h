// The skills at the lower right: the attack button, two pages of four that stand on a wheel, the rage skill,
// and the one learnt from brewing.
#pragma once
#include <deque>

#include "base/widgets.h"

bool skillsRest();  // in the gold dungeon and in the spring race the hero has none

class SkillButton : public Widgets {
 public:
  SkillButton(std::string_view layout, int slot);
  void renew(bool open);  // an empty slot is open, or locked
  void coolDown();
  void pulse(float size);

 private:
  void tapped();
  void touched(const Touch&);

  const int slot;
  bool hasSwiped = false;
  double lastTap = 0;
};

class SkillBar {
 public:
  explicit SkillBar(const Widgets& bar);
  ~SkillBar();
  void renew();       // skills, slots or what else decides on them have changed
  void renewAnger();  // the mark that tells of full rage
  void coolDown(int slot);
  void arrive(int slot);  // a skill that the hero has just learnt, or its next level

 private:
  class Wheel;
  void add(Node& parent, std::string_view layout, Vec2 at);
  void turn(float to);
  void turnTo(int page);
  void showPage();
  void pointToOtherPage();  // where he has one to turn to
  bool dragged(const Touch&);

  const Widgets& bar;
  std::deque<SkillButton> buttons;  // by slot
  const Held<Node> place;
  Wheel& wheel;  // on it
  float angle = 0;
  bool isDragged = false;
  Timer turning;
};
