/*
 * Builds a round portrait the first time a place is given a head; later calls find its tagged
 * picture and only swap the image.
 */
#include "screens/kit/head.h"

#include "engine/clip.h"
#include "engine/image.h"

std::string headIconPath(int job, int sex) {
  constexpr int female = 10;
  // A job outside 0 to 2 gets 51001 whatever the sex. Job 2 with sex 0 gives 51001 + 2 + 10 =
  // 51013.
  const int picture = 51001 + (job < 0 || job > 2 ? 0 : job + (sex ? 0 : female));
  return "res/img/HeadIcon/" + std::to_string(picture) + ".png";
}

void showHead(NodeRef place, int job, int sex) {
  constexpr int face = 778;
  if (!place->find(face)) {
    Image& frame = place->addNew<Image>();
    frame.wear("button.round");
    frame.setSize(place->size());
    frame.setPosition(place->centre());
    ClipNode& opening = place->addNew<ClipNode>();
    opening.setSize({place->size().width * 0.83f, place->size().height * 0.83f});
    opening.setPosition(place->centre());
    opening.round();
    Image& picture = opening.addNew<Image>();
    picture.tag = face;
    picture.setSize(opening.size());
    picture.setPosition(opening.centre());
  }
  place->find<Image>(face)->show(headIconPath(job, sex));
}
