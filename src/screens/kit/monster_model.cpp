#include "screens/kit/monster_model.h"

#include "base/effects.h"
#include "base/screen.h"
#include "engine/picture.h"
#include "state/bosses.h"

void showBoss(Node& place, int boss, float scale) {
  constexpr std::string_view name = "model";
  if (const NodeRef before = place.childNamed(name)) before->remove();
  const std::string path = "Role_Action/" + mydb_boss_tbl[boss]["BOSS模型|BossModel"] + "/stand/A4";
  Held<Node> model;
  if (findPicture("res/NewEffect/" + path + ".png")) {
    model = load_Ani2D(path, -1);
  } else {
    // As it stands on the map, but breathing.
    constexpr Size drawn{288, 336};
    const Held<Image> figure = make<Image>();
    figure->show("skin/figures/" + mydb_monster_tbl[boss]["形象|Figure"] + ".png");
    figure->setSize(drawn);
    figure->setAnchor({0.5f, 0});
    figure->run(repeated(sequence({scaleTo(1.6f, 1.015f, 0.975f).ease(Ease::sineInOut),
                                   scaleTo(1.6f, 1, 1).ease(Ease::sineInOut)}),
                         forEver));
    model = make<Node>();
    model->add(figure);
  }
  model->name = name;
  model->setScale(scale);
  model->setPosition(place.size().width / 2, 0);
  place.add(model, 1);
}
