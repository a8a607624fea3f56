#include "screens/hud/icon.h"

#include "base/widgets.h"

namespace {

constexpr int pictureTag = 1, nameTag = 2, dotTag = 3;

}  // namespace

Held<Node> hudIcon(int tag, const char* picture, std::string_view name, int dot) {
  const Widgets icon("主界面UI3图标");
  icon.picture(pictureTag, std::string("skin/icon/") + picture + ".png");
  icon.write(nameTag, name);
  icon.widget(dotTag)->tag = dot;
  icon.root().tag = tag;
  icon.root().setAnchor({0.5f, 0.5f});
  return Held<Node>(&icon.root());
}

void nameHudIcon(Node& icon, std::string_view name) { icon.find<Label>(nameTag)->write(name); }
