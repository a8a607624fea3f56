/*
 * Shares sixteen layers of one texture among rectangles of pixels. roomInAtlas() packs a rectangle
 * into the first opened layer with room, or else opens the layer drawn longest ago. Pixels wait in
 * `uploads` until takeAtlasUploads() hands them over. A place is valid while its edition equals
 * that of its layer, so check it with isInAtlas() before using it again. The stamps from
 * atlasIsSeen() decide which layer is given up.
 */
#include "engine/atlas.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <utility>

#include "engine/atlas_layers.h"
#include "engine/painter.h"

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma GCC diagnostic pop

namespace {

// Stays at one address behind a pointer, since `context` points into itself and into `nodes`.
struct Packer {
  Packer() : nodes(atlasSide) { stbrp_init_target(&context, atlasSide, atlasSide, nodes.data(), atlasSide); }
  bool place(stbrp_rect& rect) { return stbrp_pack_rects(&context, &rect, 1); }
  stbrp_context context;
  std::vector<stbrp_node> nodes;
};

struct AtlasLayer {
  std::unique_ptr<Packer> packer;  // null while the layer is empty
  std::uint32_t edition = 1;       // the edition of the atlas in which the layer was last emptied
  std::uint64_t seen = 0;          // when something of the layer was last drawn
};

std::array<AtlasLayer, 16> layers;
std::vector<AtlasUpload> uploads;
std::uint32_t edition = 1;
std::uint64_t now = 1;  // counts drawings

}  // namespace

std::uint32_t atlasEdition() { return edition; }
void renewEdition() { ++edition; }
bool isInAtlas(const AtlasPlace& place) { return place.edition == layers[place.layer].edition; }
int atlasLayers() {
  return static_cast<int>(std::ranges::count_if(layers, [](const AtlasLayer& layer) { return layer.packer != nullptr; }));
}
std::vector<AtlasUpload> takeAtlasUploads() { return std::exchange(uploads, {}); }

void atlasIsSeen(const DrawList& list) {
  ++now;
  // A quad has four vertices, and the first one tells its layer. Empty layers keep 0 and so remain
  // the first choice for opening.
  for (std::size_t quad = 0; quad < list.vertices.size(); quad += 4)
    if (AtlasLayer& layer = layers[list.vertices[quad].layer]; layer.packer) layer.seen = now;
}

void emptyAtlas() {
  ++edition;
  for (AtlasLayer& layer : layers) layer = {.packer = nullptr, .edition = edition};
  // These belong to places that are now invalid. roomInAtlas() makes each layer transparent when
  // it opens it again.
  uploads.clear();
}

AtlasPlace roomInAtlas(int width, int height) {
  // Nothing is packed, yet the place counts as valid as long as layer 0 keeps its edition.
  if (width <= 0 || height <= 0) return {.edition = layers[0].edition};
  stbrp_rect rect{0, width + 2 * atlasMargin, height + 2 * atlasMargin, 0, 0, 0};
  // The search itself reserves the room: place() writes the position into `rect` in the first
  // layer that can take it.
  auto layer = std::ranges::find_if(layers, [&](AtlasLayer& each) { return each.packer && each.packer->place(rect); });
  const auto number = [&] { return static_cast<std::uint8_t>(layer - layers.begin()); };
  if (layer == layers.end()) {
    layer = std::ranges::min_element(layers, {}, &AtlasLayer::seen);  // an empty one, if any
    // Only a layer with contents makes places invalid, so opening an empty one keeps the edition.
    if (layer->packer) ++edition;
    *layer = {std::make_unique<Packer>(), edition, now};
    // Queued before the new pixels, so that it wipes the old contents and not the new ones.
    uploads.push_back({number(), 0, 0, atlasSide, atlasSide, {}});
    layer->packer->place(rect);
  }
  AtlasPlace place{.layer = number(), .edition = layer->edition};
  const auto share = [](int pixels) { return static_cast<float>(pixels) / atlasSide; };
  place.left = share(rect.x + atlasMargin);
  place.top = share(rect.y + atlasMargin);
  place.right = share(rect.x + atlasMargin + width);
  place.bottom = share(rect.y + atlasMargin + height);
  return place;
}

std::vector<std::uint32_t> withAtlasMargin(int width, int height, const std::uint32_t* rgba) {
  std::vector<std::uint32_t> framed;
  framed.reserve(static_cast<std::size_t>(width + 2 * atlasMargin) * (height + 2 * atlasMargin));
  // Rows and columns outside repeat the edge: with a margin of 2, a single pixel becomes 5 by 5.
  // There must be at least one row and column.
  for (int y = -atlasMargin; y < height + atlasMargin; ++y) {
    const std::uint32_t* const row = rgba + static_cast<std::size_t>(std::clamp(y, 0, height - 1)) * width;
    framed.insert(framed.end(), atlasMargin, row[0]);
    framed.insert(framed.end(), row, row + width);
    framed.insert(framed.end(), atlasMargin, row[width - 1]);
  }
  return framed;
}

void fillInAtlas(const AtlasPlace& place, int width, int height, std::vector<std::uint32_t> withMargin) {
  // Turns a share back into the corner including the margin: 2 / 2048 gives pixel 2, and so 0.
  const auto corner = [](float share) { return static_cast<int>(std::lround(share * atlasSide)) - atlasMargin; };
  uploads.push_back({place.layer, corner(place.left), corner(place.top), width + 2 * atlasMargin, height + 2 * atlasMargin,
                     std::move(withMargin)});
}

AtlasPlace addToAtlas(int width, int height, const std::uint32_t* rgba) {
  const AtlasPlace place = roomInAtlas(width, height);
  if (width > 0 && height > 0) fillInAtlas(place, width, height, withAtlasMargin(width, height, rgba));
  return place;
}

const AtlasPlace& whiteInAtlas() {
  static AtlasPlace place;
  if (!isInAtlas(place)) {
    constexpr std::uint32_t white = ~0u;
    place = addToAtlas(1, 1, &white);
    // Only the middle of the pixel is used, so that its neighbours never show.
    place.left = place.right = (place.left + place.right) / 2;
    place.top = place.bottom = (place.top + place.bottom) / 2;
  }
  return place;
}
