#include "engine/picture.h"

#include <SDL_image.h>
#include <zlib.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <thread>
#include <utility>
#include <vector>

#include "engine/files.h"
#include "engine/from_files.h"
#include "engine/log.h"

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

struct Pixels {
  Surface surface{nullptr, SDL_FreeSurface};
  std::string problem;
};

// Runs on several threads at once.
Pixels load(const std::string& file) {
  Pixels pixels{{IMG_Load(file.c_str()), SDL_FreeSurface}, {}};
  if (!pixels.surface) pixels.problem = file + ": not a picture: " + IMG_GetError();
  return pixels;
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

// Whether one of the parts that a PNG consists of is cut off, or isn't what its sum tells.
bool isDamagedPng(const std::string& file) {
  constexpr std::size_t signature = 8, kind = 4, frame = 12;  // bytes; the frame is a part's length, kind and sum
  std::size_t size = 0;
  const std::unique_ptr<void, decltype(&SDL_free)> content(SDL_LoadFile(file.c_str(), &size), SDL_free);
  const auto* const bytes = static_cast<const Uint8*>(content.get());
  const auto number = [bytes](std::size_t at) {
    return Uint32{bytes[at]} << 24 | bytes[at + 1] << 16 | bytes[at + 2] << 8 | bytes[at + 3];
  };
  for (std::size_t at = signature; bytes && at + frame <= size;) {
    const std::size_t length = number(at);
    if (length > size - at - frame || crc32(0, bytes + at + 4, kind + length) != number(at + 8 + length)) return true;
    if (std::memcmp(bytes + at + 4, "IEND", kind) == 0) return false;
    at += frame + length;
  }
  return true;
}

// Two colours at a time, as this is most of the work after reading a file.
void multiplyByAlpha(std::uint32_t* pixels, std::size_t count) {
  constexpr std::uint32_t both = 0x00FF00FF;
  const auto times = [](std::uint32_t colours, std::uint32_t alpha) {
    colours = colours * alpha + 0x00800080;
    return (colours + (colours >> 8 & both)) >> 8 & both;  // divided by 255
  };
  for (std::uint32_t* pixel = pixels; pixel != pixels + count; ++pixel) {
    const std::uint32_t alpha = *pixel >> 24;
    *pixel = times(*pixel & both, alpha) | times(*pixel >> 8 & 0xFF, alpha) << 8 | alpha << 24;
  }
}

// Pixels as the atlas takes them.
Pixels loadForAtlas(const std::string& file) {
  Pixels pixels = load(file);
  Surface& surface = pixels.surface;
  if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32)
    surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
  if (!surface) return pixels;
  multiplyByAlpha(static_cast<std::uint32_t*>(surface->pixels), std::size_t(surface->w) * surface->h);
  if (const int longer = std::max(surface->w, surface->h); longer > longestInAtlas) {
    const auto shrunk = [&](int side) {
      return std::max(1, static_cast<int>(static_cast<std::int64_t>(side) * longestInAtlas / longer));
    };
    Surface smaller(
        SDL_CreateRGBSurfaceWithFormat(0, shrunk(surface->w), shrunk(surface->h), 32, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    SDL_SoftStretchLinear(surface.get(), nullptr, smaller.get(), nullptr);
    surface = std::move(smaller);
  }
  return pixels;
}

std::set<const Picture*> wanted;

bool isOurs(std::string_view path) { return path.starts_with("skin/") || path.starts_with("res/skin/"); }

// Our own pieces are drawn at twice their size, so that they stay sharp on large screens.
float pixelsOf(std::string_view path) {
  return isOurs(path) && path.find("skin/paintings/") == path.npos ? 2 : 1;
}

}  // namespace

const Picture* findPicture(std::string_view path) {
  using Pictures = std::map<std::string, std::unique_ptr<Picture>, std::less<>>;
  static auto& known = *new Pictures;
  static auto& replaced = *new std::vector<Pictures>;  // widgets may show them still
  static int edition = 0, generation = 0;
  if (std::exchange(generation, filesGeneration()) != filesGeneration())
    replaced.push_back(std::exchange(known, {}));
  if (std::exchange(edition, filesEdition()) != filesEdition())  // what was missing may be there now
    std::erase_if(known, [](const auto& entry) { return !entry.second; });
  const auto found = known.find(path);
  if (found != known.end()) return found->second.get();
  std::unique_ptr<Picture>& picture = known[std::string(path)];
  const std::string file = findFile(path);
  if (file.empty()) return nullptr;
  std::optional<Size> size = pngSize(file);
  if (!size || (!isOurs(path) && isDamagedPng(file))) {  // nothing stands in for ours
    const auto [surface, problem] = load(file);
    if (!surface) {
      reportProblem(problem);
      return nullptr;
    }
    size = {static_cast<float>(surface->w), static_cast<float>(surface->h)};
  }
  const float pixels = pixelsOf(path);
  picture = std::make_unique<Picture>(Picture{file, {size->width / pixels, size->height / pixels}, {}});
  return picture.get();
}

const AtlasPlace& placed(const Picture& picture) {
  if (picture.place.edition != atlasEdition()) wanted.insert(&picture);
  return picture.place;
}

void loadPictures() {
  const std::vector<const Picture*> pictures(wanted.begin(), wanted.end());
  wanted.clear();
  std::vector<Pixels> loaded(pictures.size());
  IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);  // not left to the threads
  std::atomic<std::size_t> next = 0;
  const auto work = [&] {
    for (std::size_t i; (i = next++) < pictures.size();) loaded[i] = loadForAtlas(pictures[i]->file);
  };
  {
    std::vector<std::jthread> helpers;
    const std::size_t most = std::min<std::size_t>(pictures.size(), std::thread::hardware_concurrency());
    while (helpers.size() + 1 < most) helpers.emplace_back(work);
    work();
  }
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    constexpr std::uint32_t transparent = 0;  // stands for a broken picture
    const auto& [surface, problem] = loaded[i];
    if (!surface) reportProblem(problem);
    pictures[i]->place =
        surface ? addToAtlas(surface->w, surface->h, static_cast<std::uint32_t*>(surface->pixels))
                : addToAtlas(1, 1, &transparent);
  }
}
