// Shows the skills that a feature brings, such as those of the meridians. A tap on one explains it.
//   SkillIcons skills{*this, 40, 4};
//   skills.draw(0, {.skill = 3001, .level = 2, .caption = "2级"});
#pragma once
#include "screens/kit/places.h"

struct BroughtSkill {
  int skill = 0, level = 0;  // level 0: the hero doesn't have the skill yet; its first level is explained
  std::string caption;       // written on the picture; the skill's name stands below it
  std::string_view state;    // written behind the name
};

class SkillIcons {
 public:
  SkillIcons(const Widgets& page, int flow, int count);
  void draw(int place, BroughtSkill);  // skill 0 leaves the place empty
  void fly(int place, const SkillIcons& to, int itsPlace) const;
  Node& cell(int place) const { return places.cell(place); }

 private:
  void tell(int place) const;
  std::vector<BroughtSkill> skills;
  Places places;
};
