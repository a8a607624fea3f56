#include "engine/picture.h"

#include <SDL_image.h>

#include <algorithm>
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
  const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> opened(SDL_RWFromFile(file.c_str(), "rb"),
                                                                  SDL_RWclose);
  if (!opened || SDL_ReadBE64(opened.get()) != 0x89504E470D0A1A0A) return {};
  SDL_ReadBE64(opened.get());  // the first chunk's length and kind
  const Uint32 width = SDL_ReadBE32(opened.get()), height = SDL_ReadBE32(opened.get());
  if (width == 0 || height == 0) return {};
  return Size{static_cast<float>(width), static_cast<float>(height)};
}

// Pixels as the atlas takes them; nothing when the file is broken.
Surface loadForAtlas(const std::string& file) {
  Surface surface = load(file);
  // SDL multiplies by alpha in this order of colours only.
  constexpr auto argb = SDL_PIXELFORMAT_ARGB8888;
  if (surface) surface.reset(SDL_ConvertSurfaceFormat(surface.get(), argb, 0));
  if (!surface) return surface;
  SDL_PremultiplyAlpha(surface->w, surface->h, argb, surface->pixels, surface->pitch, argb, surface->pixels,
                       surface->pitch);
  if (const int longer = std::max(surface->w, surface->h); longer > longestInAtlas) {
    const auto shrunk = [&](int side) {
      return std::max(1, static_cast<int>(static_cast<std::int64_t>(side) * longestInAtlas / longer));
    };
    Surface smaller(SDL_CreateRGBSurfaceWithFormat(0, shrunk(surface->w), shrunk(surface->h), 32, argb),
                    SDL_FreeSurface);
    SDL_SoftStretchLinear(surface.get(), nullptr, smaller.get(), nullptr);
    surface = std::move(smaller);
  }
  surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
  return surface;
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
  if (const std::optional<Size> png = pngSize(file))
    size = *png;
  else if (const Surface surface = load(file))
    size = {static_cast<float>(surface->w), static_cast<float>(surface->h)};
  else
    return nullptr;
  const float pixels = pixelsOf(file);
  picture = std::make_unique<Picture>(Picture{file, {size.width / pixels, size.height / pixels}, {}});
  return picture.get();
}

const AtlasPlace& placed(const Picture& picture) {
  if (picture.place.edition == atlasEdition()) return picture.place;
  constexpr std::uint32_t transparent = 0;  // stands for a broken picture
  const Surface surface = loadForAtlas(picture.file);
  picture.place = surface
                      ? addToAtlas(surface->w, surface->h, static_cast<const std::uint32_t*>(surface->pixels))
                      : addToAtlas(1, 1, &transparent);
  return picture.place;
}
