// The page of the role panel that tells how strong the hero is.
#pragma once
#include "base/widgets.h"

struct HeroRecord;

class AttributePage : public Widgets {
 public:
  enum Of { ofHero, ofObserved };  // whom it tells about
  explicit AttributePage(Of = ofHero);
  void update();
  std::string anyTip() const;  // about one of his attributes

 private:
  const HeroRecord& shownHero() const;
  void sellPk() const;
  const Of who;
};
