/*
 * Turns a tree of nodes into a DrawList: quads of four vertices each, grouped in batches that
 * share kind, depth and clip. collect() lets the tree draw itself with a Painter, whose state
 * carries transform, fade, look and clip. The drawing methods settle the colour with use(), look
 * up a place in the atlas, and end in addQuads() and fill(), which write vertices in screen
 * coordinates. The list's edition ties it to the state of the atlas it was made for; 0 marks a
 * list that is incomplete.
 */
#include "engine/painter.h"

#include <algorithm>
#include <utility>

#include "engine/atlas_layers.h"
#include "engine/font.h"
#include "engine/pale.h"
#include "engine/picture.h"
#include "engine/stage.h"

namespace {

float letterZoom = 1;

// The glyph remembers its place. It is drawn again only when that place is no longer in the atlas.
const AtlasPlace& placed(const Glyph& glyph) {
  if (!isInAtlas(glyph.place)) {
    const Font::Pixels pixels = glyph.font->draw(glyph, letterZoom);
    glyph.place = addToAtlas(pixels.width, pixels.height, pixels.rgba.data());
  }
  return glyph.place;
}

std::uint8_t byte(float share) { return static_cast<std::uint8_t>(std::clamp(share, 0.f, 1.f) * 255 + 0.5f); }

// Both are 0 to 255, and 255 leaves the other unchanged. The 127 rounds to the nearest: 128 times
// 128 gives 64.
std::uint8_t multiplied(int a, int b) { return static_cast<std::uint8_t>((a * b + 127) / 255); }

// Rectangles that don't meet give a width or height of 0, never a negative one.
Rect overlap(const Rect& a, const Rect& b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.f, std::min(a.right(), b.right()) - x), std::max(0.f, std::min(a.top(), b.top()) - y)};
}

// Takes all four corners, since after a rotation any of them may be the outermost.
Rect boundsOnScreen(const Transform& t, const Rect& own) {
  const Vec2 corners[] = {t({own.x, own.y}), t({own.right(), own.y}), t({own.right(), own.top()}), t({own.x, own.top()})};
  Vec2 low = corners[0], high = corners[0];
  for (const Vec2 corner : corners) {
    low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
    high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace

void setDrawingZoom(float zoom) {
  if (zoom == letterZoom) return;
  letterZoom = zoom;
  // The letters in the atlas were drawn for the old zoom. Once they are gone, placed() draws them
  // anew.
  emptyAtlas();
}

void DrawList::clear() {
  vertices.clear();
  batches.clear();
  edition = atlasEdition();
}

// Drops what nobody can see, such as the world behind a page.
static void dropHidden(DrawList& list) {
  // Searches from the end, for the last batch that hides the rest. That batch stays, and becomes
  // the first.
  const auto front = std::find_if(list.batches.rbegin(), list.batches.rend(), [](const Batch& batch) { return batch.hidesRest; });
  if (front == list.batches.rend()) return;
  const std::uint32_t hidden = front->first;
  list.batches.erase(list.batches.begin(), front.base() - 1);
  list.vertices.erase(list.vertices.begin(), list.vertices.begin() + hidden * 4);
  // Batches count in quads from the start of the list. If 10 quads have gone, 40 vertices have,
  // and a batch that began at 12 now begins at 2.
  for (Batch& batch : list.batches) batch.first -= hidden;
}

void collect(const Node& root, DrawList& list) {
  // Starts again if pictures had to be loaded first, or if the full atlas has dropped a picture that is needed.
  for (int attempt = 0; attempt < 4; ++attempt) {
    list.clear();
    Painter painter(list);
    root.drawTree(painter);
    atlasIsSeen(list);
    dropHidden(list);
    // Equal editions mean that the atlas has stayed the same during the drawing, and that no
    // picture was missing. After the fourth attempt the list stays as it is.
    if (list.edition == atlasEdition()) return;
    loadPictures();
  }
}

void Painter::enter(const Node& node) {
  state.toScreen = state.toScreen * node.toParent();
  constexpr float pale = 0.55f;
  // Fades multiply on the way down: an opacity of 128 within another of 128 leaves about a
  // quarter.
  state.fade *= static_cast<float>(node.opacity()) / 255 * (node.waiting() && looksPale(node) ? pale : 1);
  // A plain node keeps the look of its ancestor and also the ancestor's bounds, so that the look
  // runs across the whole subtree instead of starting anew in each node.
  if (node.look() == Look::plain) return;
  state.look = node.look();
  state.wearer = boundsOnScreen(state.toScreen, {0, 0, node.size().width, node.size().height});
}

void Painter::dress(const Node& node) {
  tinted = node.tint();
  adds = node.additive();
  // use() compares only the colour it is given, so whatever else goes into the result has to clear
  // this flag.
  fresh = false;
}

void Painter::tint(Colour colour) {
  tinted = colour;
  fresh = false;
}

void Painter::addLight() {
  adds = true;
  fresh = false;
}

// Works out the vertex colour from colour, tint and fade. The channels are already multiplied by
// alpha: white at a tint alpha of 128 becomes 128 in all four. Additive drawing sets the last one
// to 0 and keeps the light in the others.
void Painter::use(Colour colour) {
  if (fresh && colour == shownFor) return;
  fresh = true;
  shownFor = colour;
  const float alpha = state.fade * static_cast<float>(multiplied(colour.a, tinted.a)) / 255;
  const auto channel = [&](int of, int tint) { return byte(static_cast<float>(multiplied(of, tint)) / 255 * alpha); };
  shown = {channel(colour.r, tinted.r), channel(colour.g, tinted.g), channel(colour.b, tinted.b),
           adds ? std::uint8_t(0) : byte(alpha)};
}

void Painter::clip(Rect rect) {
  // A clip within another can only get smaller. A rotated rectangle clips to its upright bounds.
  state.clip = overlap(state.clip.value_or(visibleArea()), boundsOnScreen(state.toScreen, rect));
  newRegion();
}

const AtlasPlace& Painter::placeOf(const Picture& picture) {
  const AtlasPlace& place = placed(picture);
  // Makes collect() load the pictures and start again, and together() reject what it has drawn.
  if (!isInAtlas(place)) list->edition = 0;
  lacksPicture |= picture.state == Picture::isRead;
  return place;
}

// Begins a batch with this picture if it hides everything behind it.
void Painter::hideRest(const Picture& picture, Rect where) {
  // Needs use() before it, because it tests the alpha in `shown`; additive drawing fails that test
  // with its 0. With a mask or a clip, the picture may not reach the whole screen.
  if (!picture.isOpaque || shown.a < 255 || state.kind != Batch::picture || state.depth > 0 || state.clip) return;
  const Transform& t = state.toScreen;
  const Rect place = boundsOnScreen(t, where);
  const Rect all = visibleArea();
  const bool isWhole = place.x <= all.x && place.y <= all.y && place.right() >= all.right() && place.top() >= all.top();
  // The bounds of a turned picture are larger than what it covers, so they prove nothing.
  if (!isWhole || t.b != 0 || t.c != 0) return;
  // Lets the next addQuads() continue this batch, which is still empty, instead of beginning
  // another.
  openRegion = state.region;
  list->batches.push_back({state.kind, 0, true, {}, static_cast<std::uint32_t>(list->vertices.size() / 4), 0});
}

// Starts a mask with one quad over the whole visible area, in a batch of kind unmask; what follows
// is of kind mask. Fade and look are reset so that those of the ancestors don't affect the mask's
// shapes.
void Painter::beginMask() {
  state.fade = 1;
  state.look = Look::plain;
  state.kind = Batch::unmask;
  newRegion();
  const Rect all = visibleArea();
  plain({{all.x, all.y}, {all.right(), all.y}, {all.right(), all.top()}, {all.x, all.top()}});
  state.kind = Batch::mask;
  newRegion();
}

// The result points into the vector, so it is valid only until the next quads are added. A batch
// goes on as long as the region is the same.
Vertex* Painter::addQuads(int count) {
  const auto quads = static_cast<std::uint32_t>(list->vertices.size() / 4);
  if (openRegion != state.region || list->batches.empty()) {
    openRegion = state.region;
    list->batches.push_back({state.kind, state.depth, false, state.clip, quads, 0});
  }
  list->batches.back().count += count;
  list->vertices.resize(list->vertices.size() + count * 4);
  return &list->vertices[quads * 4];
}

// The corners are given anticlockwise from the lower left one. `from` and `to` are the lower left and upper right ones in the
// atlas.
void Painter::fill(Vertex* vertex, const Vec2 (&corners)[4], Vec2 from, Vec2 to, std::uint8_t layer, std::uint8_t flags) const {
  const auto look = static_cast<std::uint8_t>(static_cast<std::uint8_t>(state.look) | flags);
  vertex[0] = {corners[0].x, corners[0].y, from.x, from.y, shown, layer, look, 0, 0};
  vertex[1] = {corners[1].x, corners[1].y, to.x, from.y, shown, layer, look, 0, 0};
  vertex[2] = {corners[2].x, corners[2].y, to.x, to.y, shown, layer, look, 0, 0};
  vertex[3] = {corners[3].x, corners[3].y, from.x, to.y, shown, layer, look, 0, 0};
  if (state.look == Look::plain) return;
  // Where each corner lies on the node that has the look, from 0 to 255. With a node from 100 to
  // 300, a corner at 150 gives 64. The 1 avoids a division by zero.
  for (int i = 0; i < 4; ++i) {
    vertex[i].across = byte((corners[i].x - state.wearer.x) / std::max(1.f, state.wearer.width));
    vertex[i].up = byte((corners[i].y - state.wearer.y) / std::max(1.f, state.wearer.height));
  }
}

// `part` is the part of the picture to draw, in fractions from its lower left.
void Painter::box(Rect where, const AtlasPlace& place, Rect part, std::uint8_t flags) {
  const Transform& t = state.toScreen;
  const float width = place.right - place.left, height = place.bottom - place.top;
  const Vec2 low = t({where.x, where.y}), high = t({where.right(), where.top()});
  // Without rotation, the other two corners follow from these.
  const bool upright = t.b == 0 && t.c == 0;
  const Vec2 right = upright ? Vec2{high.x, low.y} : t({where.right(), where.y});
  const Vec2 left = upright ? Vec2{low.x, high.y} : t({where.x, where.top()});
  // The atlas counts downwards, the screen upwards, hence the subtraction from the bottom.
  fill(addQuads(1), {low, right, high, left}, {place.left + width * part.x, place.bottom - height * part.y},
       {place.left + width * part.right(), place.bottom - height * part.top()}, place.layer, flags);
}

// Takes corners that are already on the screen, and the colour of the last use().
void Painter::plain(const Vec2 (&corners)[4]) {
  const AtlasPlace& white = whiteInAtlas();
  fill(addQuads(1), corners, {white.left, white.bottom}, {white.right, white.top}, white.layer, 0);
}

constexpr Rect allOfIt{0, 0, 1, 1};

void Painter::picture(const Picture& picture, Rect where) {
  use({});
  hideRest(picture, where);
  box(where, placeOf(picture), allOfIt);
}

void Painter::picture(const Picture& picture, Rect where, Rect part) {
  const Size whole = picture.size;
  use({});
  // Here `part` comes in the units of the picture's size; box() wants fractions.
  box(where, placeOf(picture),
      {part.x / whole.width, part.y / whole.height, part.width / whole.width, part.height / whole.height});
}

void Painter::picture(const Picture& picture, Rect where, const Colour (&corners)[4]) {
  this->picture(picture, where);
  // The quad just added. Its vertices have the order of fill(), so the colours go anticlockwise
  // from the lower left too.
  Vertex* vertex = &list->vertices[list->vertices.size() - 4];
  for (const Colour& corner : corners) {
    use(corner);
    (vertex++)->colour = shown;
  }
}

void Painter::nineSlice(const Picture& picture, Rect where, Insets insets) {
  if (insets.left + insets.right + insets.top + insets.bottom == 0) return this->picture(picture, where);
  const AtlasPlace& place = placeOf(picture);
  use({});
  hideRest(picture, where);
  // If the borders are larger than the rectangle, they shrink to fit.
  const float across = std::min(1.f, where.width / std::max(1.f, insets.left + insets.right));
  const float upwards = std::min(1.f, where.height / std::max(1.f, insets.top + insets.bottom));
  // One factor for both directions keeps the corners in proportion. Borders of 20 and 20 in a
  // width of 30 give 0.75, so each becomes 15 wide and the middle vanishes.
  const float shrink = std::min(across, upwards);
  const float xs[] = {where.x, where.x + insets.left * shrink, where.right() - insets.right * shrink, where.right()};
  const float ys[] = {where.y, where.y + insets.bottom * shrink, where.top() - insets.top * shrink, where.top()};
  const float width = place.right - place.left, height = place.bottom - place.top;
  const float us[] = {place.left, place.left + width * insets.left / picture.size.width,
                      place.right - width * insets.right / picture.size.width, place.right};
  const float vs[] = {place.bottom, place.bottom - height * insets.bottom / picture.size.height,
                      place.top + height * insets.top / picture.size.height, place.top};
  // Neighbouring parts share these points exactly, so no gaps open between them when the node is
  // turned.
  Vec2 grid[4][4];
  for (int row = 0; row < 4; ++row)
    for (int column = 0; column < 4; ++column) grid[row][column] = state.toScreen({xs[column], ys[row]});
  Vertex* vertex = addQuads(9);
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column, vertex += 4)
      fill(vertex, {grid[row][column], grid[row][column + 1], grid[row + 1][column + 1], grid[row + 1][column]},
           {us[column], vs[row]}, {us[column + 1], vs[row + 1]}, place.layer, 0);
}

void Painter::rectangle(Rect where, Colour colour) {
  use(colour);
  box(where, whiteInAtlas(), allOfIt);
}

void Painter::dot(Vec2 centre, float radius, Colour colour) {
  constexpr int steps = 24;  // quads; each covers two edges of the polygon that stands for the circle
  const auto at = [&](int edge) {
    // 48 edges in all, 7.5 degrees each.
    const float angle = static_cast<float>(edge) * 3.14159265f / steps;
    return state.toScreen(centre + Vec2{std::cos(angle), std::sin(angle)} * radius);
  };
  use(colour);
  for (int i = 0; i < steps; ++i) plain({state.toScreen(centre), at(2 * i), at(2 * i + 1), at(2 * i + 2)});
}

// Shares of a full turn, clockwise from the top: 0.25 points to the right. Nothing is drawn unless
// `from` is less than `to`.
void Painter::sector(Rect where, float from, float to, Colour colour) {
  const Vec2 centre{where.x + where.width / 2, where.y + where.height / 2};
  const auto edge = [&](float share) {
    const float angle = share * 6.2831853f, x = std::sin(angle), y = std::cos(angle);
    // Pushes the point from the circle out to the square around it: at 0.125, x and y are both
    // 0.707 and become 1, the upper right corner.
    const float reach = 1 / std::max({std::abs(x), std::abs(y), 1e-6f});
    return state.toScreen({centre.x + x * reach * where.width / 2, centre.y + y * reach * where.height / 2});
  };
  use(colour);
  // One triangle for each part of the rectangle's edge between two corners.
  while (from < to) {
    // The corners lie at 0.125, 0.375 and so on. From 0 to 0.3 this makes two parts, which meet at
    // 0.125. The small extra keeps a start on a corner from finding that same corner again.
    const float corner = std::floor(from * 4 + 0.5f + 1e-4f) / 4 + 0.125f;
    const float next = std::min(to, corner > from + 1e-4f ? corner : corner + 0.25f);
    plain({state.toScreen(centre), edge(from), edge((from + next) / 2), edge(next)});
    from = next;
  }
}

void Painter::glyph(const Glyph& glyph, Vec2 baseline, Colour colour) {
  const AtlasPlace& place = placed(glyph);
  if (glyph.size.width <= 0) return;
  use(colour);
  // With a zoom of 2, a corner at 10.3 on the screen moves to 10.5, which is pixel 21. The offset
  // is taken off again because box() adds it.
  Vec2 corner = baseline + glyph.offset;
  // Letters are sharp only at whole pixels of the screen.
  if (const Transform& t = state.toScreen; t.a == 1 && t.d == 1 && t.b == 0 && t.c == 0)
    corner = {std::round((corner.x + t.dx) * letterZoom) / letterZoom - t.dx,
              std::round((corner.y + t.dy) * letterZoom) / letterZoom - t.dy};
  box({corner.x, corner.y, glyph.size.width, glyph.size.height}, place, allOfIt, letterFlag);
}

void Painter::append(const DrawList& other) {
  // The other list's places in the atlas may no longer hold.
  if (other.edition != list->edition) list->edition = 0;
  const auto quads = static_cast<std::uint32_t>(list->vertices.size() / 4);
  for (Batch batch : other.batches) {
    batch.first += quads;
    list->batches.push_back(batch);
  }
  list->vertices.insert(list->vertices.end(), other.vertices.begin(), other.vertices.end());
  // Further quads must not join the last batch added here, which has its own clip and kind.
  openRegion = -1;
}

// Draws into a list of its own, and adds it only if no picture is missing: all or nothing. A
// missing place in the atlas also marks the outer list, so that collect() tries again.
bool Painter::together(const std::function<void()>& draw) {
  DrawList own;
  own.clear();
  DrawList* const outer = std::exchange(list, &own);
  const bool lackedPicture = std::exchange(lacksPicture, false);
  openRegion = -1;
  draw();
  list = outer;
  openRegion = -1;
  const bool isComplete = own.edition != 0 && !lacksPicture;
  if (isComplete) append(own);
  else if (own.edition == 0) list->edition = 0;
  // An enclosing together() has to learn of pictures missing before this call as well as within
  // it.
  lacksPicture |= lackedPicture;
  return isComplete;
}
