/*
 * Builds icons from a layout and hangs them into widgets of the HUD. The note is a label inside a
 * strip inside the icon, so writeNote() climbs two parents from the label to rearrange strip and
 * picture.
 */
#include "screens/kit/hud_icon.h"

#include <algorithm>

Held<Node> hudIcon(int tag, const char* picture, std::string_view name, int dot) {
  const Widgets icon("主界面UI3图标");
  icon.picture(iconPicture, std::string("skin/icon/") + picture + ".png");
  icon.write(iconName, name);
  icon.widget("dot")->tag = dot;
  icon.root().tag = tag;
  icon.root().setAnchor({0.5f, 0.5f});
  return Held<Node>(&icon.root());
}

void drawIcon(const Widgets& hud, Tag place, const char* picture, std::string_view name) {
  // The negative z keeps the icon under the children that the widget already has, such as its dot.
  constexpr int none = -1, belowItsDot = -1;
  const NodeRef widget = hud.widget(place);
  widget->add(hudIcon(none, picture, name), belowItsDot).setPosition(widget->centre());
}

void writeNote(Ref<Label> note, std::string_view words) {
  note->write(words);
  Node& strip = *note->parent();
  const Size text = note->textSize();
  constexpr float oneLine = 22;
  strip.setVisible(text.width > 0);
  strip.setSize({text.width + 16, std::max(oneLine, text.height + 4)});
  note->setSize({note->size().width, strip.size().height});
  // Centres the label on the strip while keeping its width: a text of 40 in a label of 100 gives 8
  // - 30 = -22, and -22 + 50 = 28 is half of the strip's 56.
  note->setPosition(8 + (text.width - note->size().width) / 2, strip.size().height);

  // A count stands in the corner. Words take the lower part of the disc, and leave the upper one to the picture.
  constexpr float longestCount = 28;
  // An empty text counts as a count too, which brings the picture back to full size.
  const bool isCount = text.width <= longestCount;
  const NodeRef icon(strip.parent());
  const NodeRef picture = icon->find(iconPicture);
  const float middle = icon->size().width / 2;
  strip.setPosition(isCount ? middle + 20 : middle, strip.position().y);
  picture->setScale(isCount ? 1 : 0.8f);
  picture->setPosition(middle, isCount ? 48 : 54);
}
