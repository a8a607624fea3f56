#include "engine/atlas.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma GCC diagnostic pop

namespace {

constexpr std::size_t mostLayers = 16;

struct Layer {
  Layer() : nodes(atlasSide) { stbrp_init_target(&packer, atlasSide, atlasSide, nodes.data(), atlasSide); }
  stbrp_context packer;
  std::vector<stbrp_node> nodes;
};

std::vector<std::unique_ptr<Layer>> layers;
std::vector<AtlasUpload> uploads;
std::uint32_t edition = 1;

}  // namespace

std::uint32_t atlasEdition() { return edition; }
int atlasLayers() { return static_cast<int>(layers.size()); }
std::vector<AtlasUpload> takeAtlasUploads() { return std::exchange(uploads, {}); }

void emptyAtlas() {
  ++edition;
  layers.clear();
  uploads.clear();
}

AtlasPlace roomInAtlas(int width, int height) {
  AtlasPlace place;
  place.edition = edition;
  if (width <= 0 || height <= 0) return place;
  stbrp_rect rect{0, width + 2 * atlasMargin, height + 2 * atlasMargin, 0, 0, 0};
  std::size_t layer = 0;
  for (; layer < layers.size(); ++layer)
    if (stbrp_pack_rects(&layers[layer]->packer, &rect, 1)) break;
  if (layer == layers.size()) {
    if (layers.size() == mostLayers) {
      emptyAtlas();
      place.edition = edition;
      layer = 0;
    }
    layers.push_back(std::make_unique<Layer>());
    uploads.push_back({static_cast<int>(layer), 0, 0, atlasSide, atlasSide, {}});
    stbrp_pack_rects(&layers[layer]->packer, &rect, 1);
  }
  const auto share = [](int pixels) { return static_cast<float>(pixels) / atlasSide; };
  place.left = share(rect.x + atlasMargin);
  place.top = share(rect.y + atlasMargin);
  place.right = share(rect.x + atlasMargin + width);
  place.bottom = share(rect.y + atlasMargin + height);
  place.layer = static_cast<std::uint8_t>(layer);
  return place;
}

std::vector<std::uint32_t> withAtlasMargin(int width, int height, const std::uint32_t* rgba) {
  std::vector<std::uint32_t> framed;
  framed.reserve(static_cast<std::size_t>(width + 2 * atlasMargin) * (height + 2 * atlasMargin));
  for (int y = -atlasMargin; y < height + atlasMargin; ++y) {
    const std::uint32_t* const row = rgba + static_cast<std::size_t>(std::clamp(y, 0, height - 1)) * width;
    framed.insert(framed.end(), atlasMargin, row[0]);
    framed.insert(framed.end(), row, row + width);
    framed.insert(framed.end(), atlasMargin, row[width - 1]);
  }
  return framed;
}

void fillInAtlas(const AtlasPlace& place, int width, int height, std::vector<std::uint32_t> withMargin) {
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
  if (place.edition != edition) {
    constexpr std::uint32_t white = ~0u;
    place = addToAtlas(1, 1, &white);
    // Its very middle, so that nothing else is ever touched.
    place.left = place.right = (place.left + place.right) / 2;
    place.top = place.bottom = (place.top + place.bottom) / 2;
  }
  return place;
}
