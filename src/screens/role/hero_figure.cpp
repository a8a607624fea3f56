#include "screens/role/hero_figure.h"

#include "base/figure.h"

void standUp(const HeroRecord& hero, NodeRef stand) {
  constexpr const char* classes[] = {"warrior", "mage", "taoist"};
  stand->removeChildren();
  const Held<Figure> figure =
      make<Figure>(std::string(classes[hero.job]) + (hero.sex == 1 ? "_male" : "_female"));
  figure->play("stand");
  figure->setScale(stand->size().height / figure->size().height);
  figure->setPosition(stand->centre());
  stand->add(figure);
}
