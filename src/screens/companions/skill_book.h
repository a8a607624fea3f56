// A list of the partner's skills. Choosing one slides in a panel that describes it.
#pragma once
#include "base/page.h"
#include "state/companions.h"

std::string partnerSkillPicture(int partnerSkill);

class SkillBook : public Page {
 protected:
  explicit SkillBook(float right = 0);  // `right` moves the panels to the right

  void list(const std::vector<KnownSkill>&, bool badges);  // no skill is chosen at first
  void showAlone();                                        // shows only the description, without the list
  void pick(const KnownSkill&);
  void pickNone();
  virtual void tell(const KnownSkill&, int level) = 0;  // describes the chosen skill
  // Writes the name, the picture and the effect of a skill. If the level `other` exists, the caption and the effect at that level
  // follow, and then `more`.
  void describe(int skillId, int level, std::string_view caption, int other, std::string_view more = "");

  static constexpr int none = -1;
  int chosen = none;

 private:
  void back();
  void slide(float way);
  float home = 0, way = 0;  // the list's position while it is alone, and the distance that it moves for the description
  bool alone = false, sliding = false;
};
