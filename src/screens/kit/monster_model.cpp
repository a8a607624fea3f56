/*
 * Puts a figure on the lower edge of a node, as an animation if one is drawn and otherwise as a
 * picture. showBoss looks up a boss's model and its substitute picture and leaves the rest to
 * showModel. showMonster works on its own: it draws into an image and finds its earlier animation
 * by a tag, where showModel goes by a child's name.
 */
#include "screens/kit/monster_model.h"

#include <algorithm>

#include "base/effects.h"
#include "base/screen.h"
#include "engine/picture.h"
#include "state/bosses.h"
#include "world/figure.h"

void showModel(Node& place, const std::string& clip, std::string picture, float scale, float share, bool breathes) {
  constexpr std::string_view name = "model";
  if (const NodeRef before = place.childNamed(name)) before->remove();
  const std::string sheet = "res/NewEffect/" + clip + ".png";
  Held<Node> model;
  float height = 0;
  if (isDrawn(clip)) {
    model = load_Ani2D(clip, -1);
    // An animation's origin is its middle, so it is raised until its feet touch the edge. Pictures
    // are anchored at their lower edge and stay at height 0.
    height = feetBelowMiddle * scale;
  } else {
    // The clip's own sheet wins over the caller's picture whenever it exists.
    if (picture.empty() || findPicture(sheet)) picture = sheet;
    Size size{288, 336};
    const Held<Image> figure = make<Image>();
    figure->show(picture);
    // Fits the picture into 288 x 336 without distorting it: 576 x 336 gives the factor 0.5 and
    // thus 288 x 168. Pictures from skin/ fill the whole box instead.
    if (const Picture* own = findPicture(picture); own && !picture.starts_with("skin/")) {
      const float fits = std::min(size.width / own->size.width, size.height / own->size.height);
      size = {own->size.width * fits, own->size.height * fits};
    }
    figure->setSize(size);
    figure->setAnchor({0.5f, 0});
    if (breathes)
      figure->run(repeated(
          sequence({scaleTo(1.6f, 1.015f, 0.975f).ease(Ease::sineInOut), scaleTo(1.6f, 1, 1).ease(Ease::sineInOut)}), forEver));
    // Breathing sets the figure's own scale and returns it to 1. The node around it carries the
    // model's scale, which would otherwise be overwritten.
    model = make<Node>();
    model->add(figure);
    scale *= share;
  }
  model->name = name;
  model->setScale(scale);
  model->setPosition(place.size().width / 2, height);
  place.add(model, 1);
}

std::string bossFigure(const TableRow& boss) {
  return figurePicture(mydb_monster_tbl[int(boss["怪物ID|dwMonsterID"])]["形象|Figure"], "map_boss");
}

std::string npcFigure(int npc) { return figurePicture(mydb_npcgen_tbl[npc]["形象|Figure"], "map_npc"); }

void showBoss(Node& place, int boss, float scale, float share, bool fallen) {
  const TableRow row = mydb_boss_tbl[boss];
  const std::string model = row["BOSS模型|BossModel"], still = "res/UIEditor/Ostrel/wanmodian/" + model + ".png";
  // A fallen boss without a still picture is shown by its picture from the map, and doesn't
  // breathe.
  if (fallen) showModel(place, {}, findPicture(still) ? still : bossFigure(row), scale, share, false);
  else showModel(place, "Role_Action/" + model + "/stand/A4", bossFigure(row), scale, share);
}

void showMonster(Ref<Image> place, int model, double size) {
  constexpr int animation = 777;
  if (const NodeRef before = place->child(animation)) before->remove();
  place->clear();
  // Comes after the clearing, so a model of 0 or less leaves the place empty.
  if (model <= 0) return;
  const std::string path = "Role_Action/" + std::to_string(model) + "/stand/A4";
  if (!isDrawn(path)) return place->show("res/img/monster/" + std::to_string(model) + ".png");
  const Held<Node> standing = load_Ani2D(path, -1);
  standing->tag = animation;
  // A size of 5000 gives 1.5, and 0 gives the usual 1.
  const auto scale = static_cast<float>((size + 10000) / 10000);
  standing->setScale(scale);
  place->add(standing).setPosition(place->centre().x, feetBelowMiddle * scale);
}
