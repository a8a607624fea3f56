// The page of the role panel that tells how strong the hero is.
#pragma once
#include "base/widgets.h"

class AttributePage : public Widgets {
 public:
  AttributePage();
  void update();
  std::string anyTip() const;  // about one of his attributes

 private:
  void sellPk() const;
  const bool sellsPk;
};
