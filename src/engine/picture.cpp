#include "engine/picture.h"

#include <SDL_endian.h>
#include <SDL_image.h>

#include <cstdio>
#include <map>
#include <memory>
#include <optional>

#include "engine/files.h"
#include "engine/log.h"

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

Surface load(const std::string& file) {
  Surface surface(IMG_Load(file.c_str()), SDL_FreeSurface);
  if (!surface) reportProblem(file, ": not a picture: ", IMG_GetError());
  return surface;
}

// The width and height of a PNG stand right at its beginning, so its pixels needn't be read to know them.
std::optional<Size> pngSize(const std::string& file) {
  unsigned char head[24] = {};
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> opened(std::fopen(file.c_str(), "rb"), std::fclose);
  if (!opened || std::fread(head, 1, sizeof head, opened.get()) < sizeof head) return {};
  if (std::string_view(reinterpret_cast<char*>(head), 8) != "\x89PNG\r\n\x1a\n") return {};
  const auto number = [&](int at) {
    return static_cast<float>(head[at] << 24 | head[at + 1] << 16 | head[at + 2] << 8 | head[at + 3]);
  };
  return Size{number(16), number(20)};
}

// Our own pieces are drawn at twice their size, so that they stay sharp on large screens.
float pixelsOf(std::string_view file) {
  return file.find("/skin/") != file.npos && file.find("/skin/paintings/") == file.npos ? 2 : 1;
}

}  // namespace

const Picture* findPicture(std::string_view path) {
  static auto& known = *new std::map<std::string, std::unique_ptr<Picture>, std::less<>>;
  const auto found = known.find(path);
  if (found != known.end()) return found->second.get();
  std::unique_ptr<Picture>& picture = known[std::string(path)];
  const std::string file = findFile(path);
  if (file.empty()) return nullptr;
  Size size;
  if (const std::optional<Size> png = pngSize(file)) size = *png;
  else if (const Surface surface = load(file)) size = {static_cast<float>(surface->w), static_cast<float>(surface->h)};
  else return nullptr;
  const float pixels = pixelsOf(file);
  picture = std::make_unique<Picture>(Picture{file, {size.width / pixels, size.height / pixels}, {}});
  return picture.get();
}

const AtlasPlace& placed(const Picture& picture) {
  if (picture.place.edition == atlasEdition()) return picture.place;
  picture.place = {};
  picture.place.edition = atlasEdition();  // a broken picture is read once and drawn as nothing
  Surface surface = load(picture.file);
  if (!surface) return picture.place;
  surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
  constexpr int longest = atlasSide - 2;
  if (surface && (surface->w > longest || surface->h > longest)) {
    const float shrink = static_cast<float>(longest) / static_cast<float>(std::max(surface->w, surface->h));
    Surface smaller(SDL_CreateRGBSurfaceWithFormat(0, static_cast<int>(surface->w * shrink),
                                                   static_cast<int>(surface->h * shrink), 32, SDL_PIXELFORMAT_RGBA32),
                    SDL_FreeSurface);
    SDL_SetSurfaceBlendMode(surface.get(), SDL_BLENDMODE_NONE);
    SDL_BlitScaled(surface.get(), nullptr, smaller.get(), nullptr);
    surface = std::move(smaller);
  }
  if (!surface) return picture.place;
  // SDL knows only this order of colours; red and blue may change places, for all three are treated alike.
  SDL_PremultiplyAlpha(surface->w, surface->h, SDL_PIXELFORMAT_ARGB8888, surface->pixels, surface->pitch,
                       SDL_PIXELFORMAT_ARGB8888, surface->pixels, surface->pitch);
  picture.place = addToAtlas(surface->w, surface->h, static_cast<const std::uint32_t*>(surface->pixels));
  return picture.place;
}
