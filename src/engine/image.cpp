#include "engine/image.h"

#include <algorithm>

#include "engine/art.h"
#include "engine/label.h"
#include "engine/painter.h"
#include "engine/sight.h"
#include "engine/stage.h"

namespace {

// A button that looks different after a tap, such as a check box, would undo its effect with the next one. So the second tap of a
// double tap is ignored.
void changes(const Image& image) {
  if (const NodeRef button = handled(); button && image.isBelow(*button)) restsAfterTap(*button);
}

// The largest rectangle of the picture's proportions, in the middle of the place.
Rect inShape(const Picture& picture, Rect place) {
  const float scale = std::min(place.width / picture.size.width, place.height / picture.size.height);
  const float width = picture.size.width * scale, height = picture.size.height * scale;
  return {place.x + (place.width - width) / 2, place.y + (place.height - height) / 2, width, height};
}

// What stands on a background keeps its place there. Beside the design area, reflections of the picture's edges fill the window.
// They are drawn out as far as it reaches, since a second moon would rise in a reflection of the whole picture.
void reflect(const Picture& picture, const Node& background, Painter& painter) {
  constexpr float atSides = 140, aboveAndBelow = 20;  // how much of the picture is reflected
  const auto [width, height] = background.size();
  const Rect all = background.reach();
  const float across = width * std::max(1.f, -all.x / atSides), upwards = height * std::max(1.f, -all.y / aboveAndBelow);
  if (all.x < 0)
    for (const float edge : {0.f, width + across}) painter.picture(picture, {edge, 0, -across, height});
  if (all.y < 0)
    for (const float edge : {0.f, height + upwards}) painter.picture(picture, {0, edge, width, -upwards});
}

}  // namespace

Image::Image() = default;
Image::~Image() = default;

void Image::show(std::string_view path) {
  if (path == shownPath) return;
  if (piece || picture) changes(*this);
  clear();
  shownPath = path;
  const StandIn* const ours = standInFor(path);
  if (const Picture* found = findPicture(path)) {
    picture = found;
    const bool replacesFrame = ours && ours->piece && isFrame(*ours->piece) && ours->text.empty();
    keepsShape = !replacesFrame && !path.starts_with("skin/");  // our own pictures are made for their places
  } else if (ours) {
    picture = ours->picture;
    piece = ours->piece;
    if (!ours->text.empty() && (piece == skinPiece("button") || piece == skinPiece("button.primary"))) {
      write(ours->text, textLook("caption"));
    } else if (!ours->text.empty()) {
      write(ours->text, {2, std::round(std::min(size().height * 0.56f, size().width * 0.3f)), ours->colour});
    } else if (!ours->name.empty()) {
      write(ours->name, textLook("name"));
      nameHeight = std::ceil(words->textSize().height);
    }
  } else {
    piece = worn;
  }
  changed();
}

void Image::write(const std::string& text, const TextLook& look) {
  words = make<Label>();
  words->setStyle(look);
  words->setAlign(Align::centre);
  words->setVertical(Align::centre);
  words->write(text);
}

void Image::wear(std::string_view name) {
  const Piece* const before = worn;
  clear();
  piece = worn = skinPiece(name);
  if (before && before != worn) changes(*this);
  changed();
}

void Image::clear() {
  shownPath.clear();
  picture = nullptr;
  piece = nullptr;
  words = {};
  nameHeight = 0;
  keepsShape = false;
  changed();
}

void Image::fitPicture() {
  if (const Picture* shown = piece ? piece->picture : picture) setSize(shown->size);
}

void Image::showPart(Rect own) {
  if (part == own) return;
  part = own;
  changed();
}

void Image::draw(Painter& painter) const {
  const Painter::Saved before(painter);
  if (part) painter.clip(*part);
  Rect whole = piece ? reach() : Rect{0, 0, size().width, size().height};
  if (nameHeight > 0) {
    const float side = std::min(whole.width, whole.height - nameHeight);
    whole = {(whole.width - side) / 2, nameHeight, side, side};
  }
  const bool fills = isGround || part;
  if (const Piece* const art = piece ? artInPlaceOf(*piece, *this) : nullptr) {
    const Rect place = fills || isFrame(*piece) ? whole : inShape(*art->picture, whole);
    painter.tint({255, 255, 255, tint().a});  // its colour suits our own piece
    if (art->isLight) painter.addLight();
    painter.nineSlice(*art->picture, place, art->insets);
  } else if (piece) {
    const Rect place = piece->name == "button.round" ? inShape(*piece->picture, whole) : whole;  // not an oval
    painter.nineSlice(*piece->picture, place, piece->insets);
  } else if (picture) {
    const Rect place = keepsShape && !fills ? inShape(*picture, whole) : whole;
    painter.picture(*picture, place);
    reflect(*picture, *this, painter);
  }
  if (!words) return;
  const float height = nameHeight > 0 ? nameHeight : size().height;
  words->setSize({size().width, height});
  words->setPosition(0, height);
  words->drawTree(painter);
}

Held<Node> Image::clone() const {
  Held<Image> copy = make<Image>();
  copyTo(*copy);
  copy->shownPath = shownPath;
  copy->picture = picture;
  copy->piece = piece;
  copy->worn = worn;
  copy->words = words;
  copy->nameHeight = nameHeight;
  copy->isGround = isGround;
  copy->keepsShape = keepsShape;
  copy->part = part;
  return copy;
}

void Fill::draw(Painter& painter) const { painter.rectangle(reach(), {}); }

Held<Node> Fill::clone() const {
  Held<Fill> copy = make<Fill>();
  copyTo(*copy);
  return copy;
}
