// The page of the role panel with the hero's attributes.
#pragma once
#include "base/widgets.h"

struct HeroRecord;

class AttributePage : public Widgets {
 public:
  enum Of { ofHero, ofObserved };  // whose attributes it shows
  explicit AttributePage(Of = ofHero);
  void update();
  std::string anyTip() const;  // the tip of a random attribute that it lists

 private:
  const HeroRecord& shownHero() const;
  void sellPk() const;
  const Of who;
};
