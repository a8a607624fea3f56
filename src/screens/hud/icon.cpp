/*
 * Builds the HUD's icons from one shared layout, puts them in their places and fits the strip of a
 * note to its words.
 */
#include "screens/hud/icon.h"

Held<Node> hudIcon(int tag, const char* picture, std::string_view name, int dot) {
  const Widgets icon("主界面UI3图标");
  icon.picture(iconPicture, std::string("skin/icon/") + picture + ".png");
  icon.write(iconName, name);
  constexpr int iconDot = 3;
  // Replaces the layout's tag, so the dot is found by the caller's number from now on.
  icon.widget(iconDot)->tag = dot;
  icon.root().tag = tag;
  icon.root().setAnchor({0.5f, 0.5f});
  return Held<Node>(&icon.root());
}

void addIcon(const Widgets& hud, Tag place, Held<Node> icon) {
  icon->setPosition(0, 0);
  hud.widget(place)->add(std::move(icon));
}

void writeNote(Ref<Label> note, std::string_view words) {
  note->write(words);
  Node& strip = *note->parent();
  const float width = note->textSize().width;
  strip.setVisible(width > 0);
  strip.setSize({width + 16, strip.size().height});
  // Centres the label's box on the strip: for text 40 wide in a box of 100, x is -22.
  note->setPosition(8 + (width - note->size().width) / 2, note->position().y);
}
