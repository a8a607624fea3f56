// The skill buttons at the lower right: the attack, two pages of four skills on a wheel, the rage skill, and the skill learnt
// from brewing.
#pragma once
#include <deque>
#include <optional>

#include "base/widgets.h"

bool skillsRest();  // whether the hero has no skills on this map: the gold dungeon and the spring race

class SkillButton : public Widgets {
 public:
  SkillButton(std::string_view layout, int slot);
  void renew(bool open);  // `open`: whether the hero can put a skill into the slot if it is empty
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
  void renew();       // call this when skills, slots or the map have changed
  void renewAnger();  // shows or hides the mark of full rage
  void coolDown(int slot);
  void arrive(int slot);  // shows that the hero has just learnt this slot's skill or a higher level of it

 private:
  class Wheel;
  void add(Node& parent, std::string_view layout, Vec2 at);
  void turn(float to);
  void turnTo(int page);
  void showPage();
  void pointToOtherPage();  // shows the arrow to the other page, unless the hero is still being guided
  bool dragged(const Touch&);

  const Widgets& bar;
  std::deque<SkillButton> buttons;  // by slot
  const Held<Node> place;
  Wheel& wheel;  // lies on `place`
  float angle = 0;
  std::optional<Vec2> draggedFrom;  // where the finger that turns the wheel has come down
  Timer turning;
};
