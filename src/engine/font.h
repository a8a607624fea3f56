// Fonts by the numbers that texts call them by.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/atlas.h"
#include "engine/geometry.h"

struct Glyph {
  char32_t character = 0;
  float advance = 0;  // design pixels
  class Font* font = nullptr;
  // Known once its pixels have been made; the offset leads from the pen to the lower left corner.
  mutable Vec2 offset;
  mutable Size size;
  mutable AtlasPlace place;
};

class Font {
 public:
  // Measures at once; pixels are made when a glyph is first drawn.
  static Font& of(int number, float size);
  const Glyph& glyph(char32_t);
  float lineHeight() const;
  float ascent() const;

  // The glyph's pixels for a screen with `zoom` pixels to a design pixel: red is the letter, alpha the letter
  // with its soft dark rim. Sets offset and size.
  struct Pixels {
    int width = 0, height = 0;
    std::vector<std::uint32_t> rgba;
  };
  Pixels draw(const Glyph&, float zoom) const;
};
