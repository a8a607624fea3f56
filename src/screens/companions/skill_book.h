// The partner's skills in a list; beside it slides in what the chosen one does.
#pragma once
#include "base/page.h"
#include "state/companions.h"

std::string partnerSkillPicture(int partnerSkill);

class SkillBook : public Page {
 protected:
  explicit SkillBook(float right = 0);  // the panels stand so much further right

  void list(const std::vector<KnownSkill>&, bool badges);  // nothing is chosen yet
  void showAlone();                                         // what one skill does, without the list
  void pick(const KnownSkill&);
  void pickNone();
  virtual void tell(const KnownSkill&, int level) = 0;  // of the chosen one
  // Its picture, its name, and what it does; below that the caption and what it does at another level, if there is
  // such a one, and whatever else there is to say.
  void describe(int skillId, int level, std::string_view caption, int other, std::string_view more = "");

  static constexpr int none = -1;
  int chosen = none;

 private:
  void back();
  void slide(float way);
  float home = 0, way = 0;  // where the list stands alone, and how far it makes room
  bool alone = false, sliding = false;
};
