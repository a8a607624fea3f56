// The one texture that holds all pictures and glyphs, in layers of equal size.
#pragma once
#include <cstdint>
#include <vector>

// Where pixels lie in the texture. When all layers are full, one of them is emptied and the atlas gets a new edition. Places in
// that layer are then invalid: see isInAtlas() (engine/atlas_layers.h).
struct AtlasPlace {
  float left = 0, top = 0, right = 0, bottom = 0;  // 0 to 1
  std::uint8_t layer = 0;
  std::uint32_t edition = 0;
};

inline constexpr int atlasSide = 2048;  // pixels
inline constexpr int atlasMargin = 2;   // around each entry; repeats its edge, so that neighbours never show
inline constexpr int longestInAtlas = atlasSide - 2 * atlasMargin;
std::uint32_t atlasEdition();  // never 0
// Adds pixels: rows from the top, colours multiplied by their alpha, at most longestInAtlas in either direction.
AtlasPlace addToAtlas(int width, int height, const std::uint32_t* rgba);
// The same in two steps, for pixels that are loaded later: reserves a transparent place, and fills it. Any thread may prepare the
// pixels with their margin.
AtlasPlace roomInAtlas(int width, int height);
void fillInAtlas(const AtlasPlace&, int width, int height, std::vector<std::uint32_t> withMargin);
std::vector<std::uint32_t> withAtlasMargin(int width, int height, const std::uint32_t* rgba);
const AtlasPlace& whiteInAtlas();
// Drops everything. Pictures and glyphs are added again when they are next drawn.
void emptyAtlas();

// A part of the atlas that still has to be sent to the graphics card.
struct AtlasUpload {
  int layer, x, y, width, height;
  std::vector<std::uint32_t> rgba;  // none: all transparent
};
std::vector<AtlasUpload> takeAtlasUploads();
// Gives the atlas a new edition, in which all places stay valid, so that everything is collected again.
void renewEdition();
int atlasLayers();
