#include "engine/font.h"

#include <ft2build.h>
#include FT_ADVANCES_H
#include FT_FREETYPE_H
#include <SDL_rwops.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "engine/files.h"
#include "engine/log.h"

namespace {

// The operator's own fonts have these numbers plus `own`. Characters that they lack are taken from the others.
constexpr int regularFile = 0, boldFile = 1, titleFile = 2, symbolFile = 3, own = 4, files = own + 3;

// Where systems keep their Chinese fonts and emoji; the first existing file is used, and those that ship with the client come
// last. A font collection has a face for each region; `face` is the one for mainland China.
struct Place {
  int file;
  const char* path;
  int face;
};
constexpr Place places[] = {
    {own + regularFile, "fonts/text.ttf", 0},
    {own + boldFile, "fonts/bold.ttf", 0},
    {own + titleFile, "fonts/title.ttf", 0},
    {regularFile, "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc", 2},
    {regularFile, "/system/fonts/NotoSansCJK-Regular.ttc", 2},
    {regularFile, "C:/Windows/Fonts/msyh.ttc", 0},
    {regularFile, "fonts/NotoSansCJK-Regular.otf", 0},
    {boldFile, "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc", 2},
    {boldFile, "C:/Windows/Fonts/msyhbd.ttc", 0},
    {titleFile, "/usr/share/fonts/opentype/noto/NotoSerifCJK-Bold.ttc", 2},
    {titleFile, "/system/fonts/NotoSerifCJK-Regular.ttc", 2},
    {titleFile, "C:/Windows/Fonts/simkai.ttf", 0},
    {titleFile, "fonts/NotoSerifCJK-Bold.otf", 0},
    {symbolFile, "/usr/share/fonts/truetype/ancient-scripts/Symbola_hint.ttf", 0},
    {symbolFile, "/system/fonts/NotoSansSymbols-Regular-Subsetted.ttf", 0},
    {symbolFile, "C:/Windows/Fonts/seguiemj.ttf", 0},
};

// The operator's fonts are read into memory, since Windows couldn't replace an open file when an update brings another font.
FT_Face openWhole(FT_Library library, const char* path) {
  std::size_t size = 0;
  void* const content = SDL_LoadFile(path, &size);
  FT_Face face = nullptr;
  if (content) FT_New_Memory_Face(library, static_cast<const FT_Byte*>(content), static_cast<FT_Long>(size), 0, &face);
  if (!face) SDL_free(content);  // a face uses it until the client ends
  return face;
}

// FreeType maps the file into memory, which is fast. On Windows it can't open paths with Chinese characters; SDL reads those.
FT_Face open(FT_Library library, const char* path, int number) {
  FT_Face face = nullptr;
  if (FT_New_Face(library, path, number, &face) == 0) return face;
  SDL_RWops* const source = SDL_RWFromFile(path, "rb");
  if (!source) return nullptr;
  auto* const stream = new FT_StreamRec{};
  stream->size = static_cast<unsigned long>(SDL_RWsize(source));
  stream->descriptor.pointer = source;
  stream->read = [](FT_Stream from, unsigned long at, unsigned char* to, unsigned long count) -> unsigned long {
    auto* const file = static_cast<SDL_RWops*>(from->descriptor.pointer);
    if (SDL_RWseek(file, static_cast<Sint64>(at), RW_SEEK_SET) < 0) return count == 0;  // a count of 0 asks whether seeking works
    return SDL_RWread(file, to, 1, count);
  };
  stream->close = [](FT_Stream from) {
    SDL_RWclose(static_cast<SDL_RWops*>(from->descriptor.pointer));
    delete from;
  };
  const FT_Open_Args arguments{.flags = FT_OPEN_STREAM, .stream = stream};
  FT_Open_Face(library, &arguments, number, &face);  // closes the stream together with the face, or at once on failure
  return face;
}

FT_Face open(int file) {
  static const FT_Library library = [] {
    FT_Library started = nullptr;
    FT_Init_FreeType(&started);
    return started;
  }();
  for (const Place& place : places) {
    if (place.file != file) continue;
    const std::string shipped = findFile(place.path);
    const char* const path = shipped.empty() ? place.path : shipped.c_str();
    if (const FT_Face face = file >= own ? openWhole(library, path) : open(library, path, place.face)) return face;
    if (!shipped.empty()) reportProblem(nameInLog(shipped), ": not a font");
  }
  return nullptr;
}

// Faces are opened when they are first needed, and read only the glyphs that are used.
FT_Face faceOf(int file) {
  static std::array<std::optional<FT_Face>, files> faces;
  if (!faces[file]) {
    faces[file] = open(file);
    if (*faces[file] || file >= own) return *faces[file];  // most operators have no font of their own, which is no fault
    if (file == regularFile) {
      reportProblem("there is no Chinese font on this device; texts can't be seen");
    } else if (file != symbolFile) {
      debugLog("there is no ", file == boldFile ? "bold" : "title", " font on this device; the plain one serves");
      faces[file] = faceOf(regularFile);
    }
  }
  return *faces[file];
}

int fileOf(int number) {
  switch (number) {
    case Font::bold:
    case Font::link: return boldFile;
    case Font::title: return titleFile;
    default: return regularFile;
  }
}

bool showsNothing(char32_t c) {
  return c < ' ' || (c >= 0x7F && c < 0xA0) || (c >= 0x200B && c <= 0x200F) || (c >= 0x2028 && c <= 0x202E) ||
         (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFEFF || c >= 0xE0000;
}

std::size_t hash(char32_t character) { return character * 0x9E3779B1u >> 7; }

}  // namespace

Font& Font::of(int number, float size) {
  constexpr int smallest = 8 * 2, largest = 120 * 2;
  static std::array<std::array<Font*, largest - smallest + 1>, 3> fonts;  // never freed, since static texts outlive main()
  if (!(size > 0)) size = 0;                                              // a layout may say "nan"
  const int halves = static_cast<int>(std::clamp(size * 2 + 0.5f, float{smallest}, float{largest}));
  Font*& font = fonts[fileOf(number)][halves - smallest];
  if (!font) font = new Font(fileOf(number), halves / 2.f);
  return *font;
}

Font::Font(int file, float size) : file(file), height(size), slots(64) {}

const Glyph& Font::glyph(char32_t character) {
  const std::size_t mask = slots.size() - 1;
  for (std::size_t slot = hash(character) & mask; slots[slot]; slot = (slot + 1) & mask)
    if (slots[slot]->character == character) return *slots[slot];
  return measure(character);
}

const Glyph& Font::measure(char32_t character) {
  Glyph& glyph = glyphs.emplace_back();
  glyph.character = character;
  glyph.font = this;
  if (!showsNothing(character)) {
    glyph.file = static_cast<std::uint8_t>(file);
    for (const int each : {file + own, file, own + regularFile, regularFile, symbolFile})
      if (const FT_Face face = glyph.index ? nullptr : faceOf(each)) {
        glyph.index = FT_Get_Char_Index(face, character);
        if (glyph.index) glyph.file = static_cast<std::uint8_t>(each);
      }
    const FT_Face face = faceOf(glyph.file);
    FT_Fixed advance = 0;
    if (face && FT_Get_Advance(face, glyph.index, FT_LOAD_NO_SCALE, &advance) == 0)
      glyph.advance = height * static_cast<float>(advance) / face->units_per_EM;
    else glyph.advance = character < 0x1100 ? height / 2 : height;
  }

  const auto enter = [&](const Glyph& entry) {
    const std::size_t mask = slots.size() - 1;
    std::size_t slot = hash(entry.character) & mask;
    while (slots[slot]) slot = (slot + 1) & mask;
    slots[slot] = &entry;
  };
  if (glyphs.size() * 2 <= slots.size()) {
    enter(glyph);
  } else {
    slots.assign(slots.size() * 2, nullptr);
    for (const Glyph& entry : glyphs) enter(entry);
  }
  return glyph;
}

Font::Pixels Font::draw(const Glyph& glyph, float zoom) const {
  Pixels pixels;
  const FT_Face face = faceOf(glyph.file);
  if (!face || showsNothing(glyph.character)) return pixels;
  FT_Set_Char_Size(face, 0, std::lround(height * zoom * 64), 72, 72);
  if (FT_Load_Glyph(face, glyph.index, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0) return pixels;
  const FT_Bitmap& letter = face->glyph->bitmap;
  if (letter.width == 0 || letter.rows == 0 || letter.pixel_mode != FT_PIXEL_MODE_GRAY) return pixels;

  // The outline is the letter blurred, first in one direction, then in the other.
  const float rim = 1.5f * zoom;
  const int margin = static_cast<int>(std::ceil(rim)) + 1;
  const int width = static_cast<int>(letter.width) + 2 * margin, rows = static_cast<int>(letter.rows) + 2 * margin;
  std::vector<float> weights(margin + 1), sharp(width * rows), across(width * rows);
  float sum = 0;
  for (int i = 0; i <= margin; ++i) {
    weights[i] = std::exp(-2 * i * i / (rim * rim));
    sum += i ? 2 * weights[i] : weights[i];
  }
  for (float& weight : weights) weight /= sum;
  for (int y = 0; y < static_cast<int>(letter.rows); ++y)
    for (int x = 0; x < static_cast<int>(letter.width); ++x)
      sharp[(y + margin) * width + x + margin] = letter.buffer[y * letter.pitch + x] / 255.f;
  const auto blurred = [&](const std::vector<float>& from, int at, int step, int place, int length) {
    float value = weights[0] * from[at];
    for (int i = 1; i <= margin; ++i) {
      if (place >= i) value += weights[i] * from[at - i * step];
      if (place + i < length) value += weights[i] * from[at + i * step];
    }
    return value;
  };
  for (int y = 0, at = 0; y < rows; ++y)
    for (int x = 0; x < width; ++x, ++at) across[at] = blurred(sharp, at, 1, x, width);

  pixels.width = width;
  pixels.height = rows;
  pixels.rgba.resize(width * rows);
  constexpr float darkness = 0.85f, strength = 3.2f;
  for (int y = 0, at = 0; y < rows; ++y)
    for (int x = 0; x < width; ++x, ++at) {
      const float shade = darkness * std::min(1.f, strength * blurred(across, at, width, y, rows));
      const auto alpha = static_cast<std::uint32_t>(255 * (sharp[at] + (1 - sharp[at]) * shade) + 0.5f);
      pixels.rgba[at] = static_cast<std::uint32_t>(255 * sharp[at] + 0.5f) | alpha << 24;
    }
  glyph.size = {width / zoom, rows / zoom};
  glyph.offset = {(face->glyph->bitmap_left - margin) / zoom, (face->glyph->bitmap_top + margin - rows) / zoom};
  return pixels;
}
