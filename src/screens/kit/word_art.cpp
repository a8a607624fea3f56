#include "screens/kit/word_art.h"

#include <algorithm>
#include <vector>

#include "engine/image.h"
#include "engine/picture.h"

void writeDrawn(const Widgets& page, Tag label, const std::string& words, std::initializer_list<std::string> pictures) {
  constexpr const char* name = "drawn";
  const NodeRef place = page.widget(label);
  if (const NodeRef before = place->childNamed(name)) before->remove();
  std::vector<std::string> paths;
  for (const std::string& picture : pictures) paths.push_back("res/UIEditor/Ostrel/" + picture + ".png");
  const bool drawn = std::ranges::all_of(paths, [](const std::string& path) { return findPicture(path) != nullptr; });
  page.write(label, drawn ? "" : words);
  if (!drawn) return;

  Node& row = place->addNew<Node>();
  row.name = name;
  float width = 0, height = 1;
  for (const std::string& path : paths) {
    Image& image = row.addNew<Image>();
    image.show(path);
    image.fitPicture();
    image.setAnchor({0, 0.5f});
    image.setPosition(width, 0);
    width += image.size().width;
    height = std::max(height, image.size().height);
  }
  // As large as they were drawn, if there is room.
  const float share = std::min({1.f, place->size().width / width, 1.5f * place->size().height / height});
  row.setScale(share);
  row.setPosition(place->size().width / 2 - width * share / 2, place->size().height / 2);
}
