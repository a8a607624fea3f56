// Fonts, by the numbers that markup uses for them.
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
  std::uint32_t index = 0;  // of the glyph in its font file
  std::uint8_t file = 0;
  // Known once the glyph has been drawn. The offset leads from the pen to the lower left corner.
  mutable Vec2 offset;
  mutable Size size;
  mutable AtlasPlace place;
};

class Font {
 public:
  static constexpr int bold = 0, text = 1, title = 2, link = 11;

  // Sizes go from 8 to 120 in steps of a half. Glyphs are measured at once, but drawn only when they are needed.
  static Font& of(int number, float size);
  const Glyph& glyph(char32_t);  // the reference stays valid
  float size() const { return height; }
  // The same for all fonts, so that a replacement font doesn't move texts.
  float lineHeight() const { return height * 1.4f; }
  float ascent() const { return height * 1.08f; }  // from the line's top to the baseline

  // Draws a glyph for a screen with `zoom` pixels to a design pixel, and sets its offset and size. Red holds the letter, alpha
  // the letter with its soft dark outline.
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
  // A hash table of the glyphs by their character; at most half full.
  std::vector<const Glyph*> slots;
};
