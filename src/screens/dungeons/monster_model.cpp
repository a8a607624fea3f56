/*
 * Puts a monster into a picture: it clears what an earlier call left, then adds the animation or
 * shows the still image.
 */
#include "screens/dungeons/monster_model.h"

#include <string>

#include "base/effects.h"

void showMonster(Ref<Image> place, int model, double size) {
  constexpr int animation = 777;
  if (const NodeRef before = place->child(animation)) before->remove();
  place->clear();
  if (model <= 0) return;
  const std::string path = "Role_Action/" + std::to_string(model) + "/stand/A4";
  if (!Effect_LL_Ani(path)) return place->show("res/img/monster/" + std::to_string(model) + ".png");
  const Held<Node> standing = load_Ani2D(path, -1);
  standing->tag = animation;
  // A size of 2000 gives a scale of 1.2, -2000 gives 0.8, and 0 leaves it at 1.
  standing->setScale(static_cast<float>((size + 10000) / 10000));
  place->add(standing).setPosition(place->centre() - Vec2{0, 85});
}
