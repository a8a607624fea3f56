// Skills that come with a feature, such as those of the meridians: a picture each. A tap tells what one does.
//   SkillIcons skills{*this, 40, 4};
//   skills.draw(0, {.skill = 3001, .level = 2, .caption = "2级"});
#pragma once
#include "screens/kit/places.h"

struct BroughtSkill {
  int skill = 0, level = 0;  // 0: he hasn't got it yet, and sees what its first level will do
  std::string caption;       // on the picture; its name stands below
};

class SkillIcons {
 public:
  SkillIcons(const Widgets& page, int flow, int count);
  void draw(int place, BroughtSkill);  // without a skill the place is empty
  void fly(int place, const SkillIcons& to, int itsPlace) const;

 private:
  void tell(int place) const;
  std::vector<BroughtSkill> skills;
  Places places;
};
