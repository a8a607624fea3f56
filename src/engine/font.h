// Fonts by the numbers that texts call them by.
#pragma once
#include <cstdint>
#include <deque>
#include <vector>

#include "engine/atlas.h"
#include "engine/geometry.h"

struct Glyph {
  char32_t character = 0;
  float advance = 0;  // design pixels
  class Font* font = nullptr;
  std::uint32_t index = 0;  // in the file that has it
  std::uint8_t file = 0;
  // Known once its pixels have been made; the offset leads from the pen to the lower left corner.
  mutable Vec2 offset;
  mutable Size size;
  mutable AtlasPlace place;
};

class Font {
 public:
  static constexpr int bold = 0, text = 1, title = 2, link = 11;

  // Sizes go from 8 to 120, in halves. Measures at once; pixels are made when a glyph is first drawn.
  static Font& of(int number, float size);
  const Glyph& glyph(char32_t);  // stays valid
  float size() const { return height; }
  // The same for all fonts, so that a text stands where it stood when another font has to serve.
  float lineHeight() const { return height * 1.4f; }
  float ascent() const { return height * 1.08f; }  // from the line's top to the baseline

  // The glyph's pixels for a screen with `zoom` pixels to a design pixel: red is the letter, alpha the letter
  // with its soft dark rim. Sets offset and size.
  struct Pixels {
    int width = 0, height = 0;
    std::vector<std::uint32_t> rgba;
  };
  Pixels draw(const Glyph&, float zoom) const;

 private:
  Font(int file, float size);
  const Glyph& measure(char32_t);

  int file;
  float height;
  std::deque<Glyph> glyphs;
  // Finds glyphs by character: a table with free places, twice as large as what it holds.
  std::vector<const Glyph*> slots;
};
