#include "engine/picture.h"

#include <SDL_image.h>
#include <zlib.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <thread>
#include <utility>
#include <vector>

#include "engine/atlas_layers.h"
#include "engine/change.h"
#include "engine/files.h"
#include "engine/from_files.h"
#include "engine/log.h"
#include "engine/stage.h"
#include "engine/whole_frame.h"

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

struct Loaded {
  Surface surface{nullptr, SDL_FreeSurface};
  std::string problem;
};

// Called on several threads at once.
Loaded load(const std::string& file) {
  Loaded loaded{{IMG_Load(file.c_str()), SDL_FreeSurface}, {}};
  if (!loaded.surface) {
    const std::string reason = IMG_GetError();  // contains the full path if the file can't be opened
    loaded.problem = reason.find(file) == reason.npos ? ": not a picture: " + reason : ": can't be opened";
  }
  return loaded;
}

struct Pixels {
  int width = 0, height = 0;
};

// Reads the size from the beginning of a file, without decoding the pixels.
std::optional<Pixels> sizeInHead(const std::string& file) {
  const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> opened(SDL_RWFromFile(file.c_str(), "rb"), SDL_RWclose);
  SDL_RWops* const in = opened.get();
  if (!in) return {};
  Pixels size;
  const Uint64 signature = SDL_ReadBE64(in);
  if (signature == 0x89504E470D0A1A0A) {
    SDL_ReadBE64(in);  // the first chunk's length and kind
    size.width = static_cast<int>(SDL_ReadBE32(in));
    size.height = static_cast<int>(SDL_ReadBE32(in));
  } else if (signature >> 48 == 0xFFD8) {
    SDL_RWseek(in, 2, RW_SEEK_SET);
    // A JPEG consists of segments, each with its kind and length. Segments of these kinds contain the size.
    const auto tellsSize = [](int kind) { return kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC; };
    for (int mark = SDL_ReadBE16(in); mark > 0xFF00 && mark < 0xFFDA; mark = SDL_ReadBE16(in)) {
      const int length = SDL_ReadBE16(in);
      if (tellsSize(mark & 0xFF)) {
        SDL_ReadU8(in);
        size.height = SDL_ReadBE16(in);
        size.width = SDL_ReadBE16(in);
        break;
      }
      SDL_RWseek(in, length - 2, RW_SEEK_CUR);
    }
  }
  if (size.width <= 0 || size.height <= 0) return {};
  return size;
}

bool endsAsPng(const std::string& file) {
  constexpr Uint64 end = 0x49454E44AE426082;
  const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> opened(SDL_RWFromFile(file.c_str(), "rb"), SDL_RWclose);
  return opened && SDL_RWseek(opened.get(), -8, RW_SEEK_END) > 0 && SDL_ReadBE64(opened.get()) == end;
}

// Whether a chunk of a PNG is cut off or has a wrong checksum.
bool isDamagedPng(const std::string& file) {
  constexpr std::size_t signature = 8, kind = 4, frame = 12;  // bytes; the frame is a chunk's length, kind and checksum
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

// Handles two colour channels at a time, since this takes most of the time after decoding.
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

Pixels inAtlas(Pixels size) {
  const int longer = std::max(size.width, size.height);
  if (longer <= longestInAtlas) return size;
  const auto shrunk = [&](int side) {
    return std::max(1, static_cast<int>(static_cast<std::int64_t>(side) * longestInAtlas / longer));
  };
  return {shrunk(size.width), shrunk(size.height)};
}

struct ForAtlas {
  const Picture* picture;
  std::vector<std::uint32_t> pixels = {};  // empty if the file can't be read
  std::string problem = {};
  bool isOpaque = false;
};

ForAtlas loadForAtlas(const Picture& picture) {
  auto [surface, problem] = load(picture.file);
  if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32)
    surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
  if (!surface) return {&picture, {}, problem};
  multiplyByAlpha(static_cast<std::uint32_t*>(surface->pixels), std::size_t(surface->w) * surface->h);
  if (surface->w != picture.width || surface->h != picture.height) {
    Surface smaller(SDL_CreateRGBSurfaceWithFormat(0, picture.width, picture.height, 32, SDL_PIXELFORMAT_RGBA32),
                    SDL_FreeSurface);
    SDL_SoftStretchLinear(surface.get(), nullptr, smaller.get(), nullptr);
    surface = std::move(smaller);
  }
  std::vector<std::uint32_t> pixels = withAtlasMargin(surface->w, surface->h, static_cast<std::uint32_t*>(surface->pixels));
  const bool isOpaque = std::ranges::all_of(pixels, [](std::uint32_t pixel) { return pixel >> 24 == 255; });
  return {&picture, std::move(pixels), {}, isOpaque};
}

// Threads that load pictures in parallel until the client ends. They use SDL's semaphores, since a std::condition_variable can
// miss a notification with MinGW's threads, and the client would never end.
class Readers {
 public:
  ~Readers() {
    ending = true;
    for (std::size_t i = 0; i < helpers.size(); ++i) SDL_SemPost(asked.get());
  }

  void ask(const Picture& picture) {
    const std::lock_guard lock(mutex);
    if (helpers.empty()) {  // what isn't safe on several threads
      IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
      SDL_HasSSE2();  // has SDL examine the processor now; until that is done, sounds find no converter
    }
    waiting.push_back(&picture);
    if (++unread > helpers.size() && helpers.size() < std::max(1U, std::thread::hardware_concurrency()))
      helpers.emplace_back([this] { work(); });
    SDL_SemPost(asked.get());
  }

  // Returns a picture that has been loaded. With `waits`, waits for the next one as long as any is being loaded.
  std::optional<ForAtlas> next(bool waits) {
    for (;; SDL_SemWait(done.get())) {
      const std::lock_guard lock(mutex);
      if (!read.empty()) {
        SDL_SemTryWait(done.get());
        ForAtlas first = std::move(read.front());
        read.pop_front();
        return first;
      }
      if (!waits || unread == 0) return {};
    }
  }

 private:
  using Semaphore = std::unique_ptr<SDL_sem, decltype(&SDL_DestroySemaphore)>;

  void work() {
    while (SDL_SemWait(asked.get()) == 0 && !ending) {
      std::unique_lock lock(mutex);
      const Picture& picture = *waiting.front();
      waiting.pop_front();
      lock.unlock();
      ForAtlas loaded = loadForAtlas(picture);
      lock.lock();
      read.push_back(std::move(loaded));
      --unread;
      SDL_SemPost(done.get());
    }
  }

  std::mutex mutex;
  Semaphore asked{SDL_CreateSemaphore(0), SDL_DestroySemaphore}, done{SDL_CreateSemaphore(0), SDL_DestroySemaphore};
  std::atomic<bool> ending = false;
  std::deque<const Picture*> waiting;
  std::deque<ForAtlas> read;
  std::size_t unread = 0;
  std::vector<std::jthread> helpers;
};
Readers& readers() {
  static Readers readers;
  return readers;
}

std::set<const Picture*> wanted;
bool besideFrames = false;
int wholeFrames = 0;

void take(ForAtlas loaded) {
  const Picture& picture = *loaded.picture;
  if (!isInAtlas(picture.place)) picture.place = roomInAtlas(picture.width, picture.height);
  picture.state = loaded.pixels.empty() ? Picture::isBroken : Picture::hasCome;
  picture.isOpaque = loaded.isOpaque;
  renewEdition();  // what waited for it, or is hidden behind it, is drawn differently now
  if (loaded.pixels.empty()) reportProblem(nameInLog(picture.file), loaded.problem);
  else fillInAtlas(picture.place, picture.width, picture.height, std::move(loaded.pixels));
}

// Adds loaded pictures to the atlas, in each frame only as many as can be sent to the graphics card without a delay.
[[maybe_unused]] const bool joined = (pollEveryFrame([] {
                                        wholeFrames = std::max(0, wholeFrames - 1);
                                        constexpr std::size_t enough = 1 << 20;  // pixels
                                        for (std::size_t taken = 0; taken < enough;) {
                                          std::optional<ForAtlas> loaded = readers().next(false);
                                          if (!loaded) return;
                                          taken += loaded->pixels.size();
                                          take(std::move(*loaded));
                                        }
                                      }),
                                      true);

bool isOurs(std::string_view path) { return path.starts_with("skin/") || path.starts_with("res/skin/"); }

// Pixels per design pixel. Our own graphics have twice the resolution, so that they stay sharp on large screens.
float pixelsOf(std::string_view path) { return isOurs(path) && path.find("skin/paintings/") == path.npos ? 2 : 1; }

using Pictures = std::map<std::string, std::unique_ptr<Picture>, std::less<>>;
auto& known = *new Pictures;  // missing pictures are remembered, too

}  // namespace

const Picture* findPicture(std::string_view path) {
  static auto& replaced = *new std::vector<Pictures>;  // kept, since widgets may still show them
  static int edition = 0, generation = 0;
  if (changeTo(generation, filesGeneration())) replaced.push_back(std::exchange(known, {}));
  if (changeTo(edition, filesEdition()))  // missing pictures may exist by now
    std::erase_if(known, [](const auto& entry) { return !entry.second; });
  const auto found = known.find(path);
  if (found != known.end()) return found->second && found->second->state == Picture::isBroken ? nullptr : found->second.get();
  std::unique_ptr<Picture>& picture = known[std::string(path)];
  const std::string file = findFile(path);
  if (file.empty()) return nullptr;
  std::optional<Pixels> size = sizeInHead(file);
  constexpr std::int64_t most = 64'000'000;  // decoded, this takes 256 MB; a small file can claim to have far more
  if (size && std::int64_t{size->width} * size->height > most) {
    reportProblem(nameInLog(file), ": too large a picture: ", size->width, " by ", size->height);
    return nullptr;
  }
  const bool hasStandIn = !isOurs(path);
  if (!size || (hasStandIn && file.ends_with(".png") && !endsAsPng(file) && isDamagedPng(file))) {
    const auto [surface, problem] = load(file);
    if (!surface) {
      reportProblem(nameInLog(file), problem);
      return nullptr;
    }
    size = {surface->w, surface->h};
  }
  const float pixels = pixelsOf(path);
  const auto [width, height] = inAtlas(*size);
  picture = std::make_unique<Picture>(
      Picture{file, {static_cast<float>(size->width) / pixels, static_cast<float>(size->height) / pixels}, width, height});
  picture->seen = std::ranges::any_of(replaced, [&](const Pictures& before) {
    const auto old = before.find(path);
    return old != before.end() && old->second && old->second->state == Picture::hasCome;
  });
  return picture.get();
}

const AtlasPlace& placed(const Picture& picture) {
  if (!isInAtlas(picture.place)) wanted.insert(&picture);
  return picture.place;
}

void readPicturesBesideFrames() {
  if (std::exchange(besideFrames, true)) return;
  // Loads frames, buttons and the like before a page needs them, so that they lie in the same layer.
  for (const auto& [path, picture] : known)
    if (picture && path.starts_with("skin/") && path.find('/', 5) == path.npos) placed(*picture);
  loadPictures();
}

void nextFrameIsWhole() { wholeFrames = 2; }  // 2, since the present frame may have been counted already

void loadPictures() {
  const std::set<const Picture*> pictures = std::exchange(wanted, {});
  // A picture that the player has seen before must not disappear while its new version loads.
  const bool waits = !besideFrames || wholeFrames > 0 || std::ranges::any_of(pictures, [](const Picture* picture) {
    return picture->seen || picture->state == Picture::hasCome;
  });
  for (const Picture* picture : pictures) {
    if (!waits || picture->state == Picture::isBroken) picture->place = roomInAtlas(picture->width, picture->height);
    if (picture->state == Picture::isRead || picture->state == Picture::isBroken) continue;
    picture->state = Picture::isRead;
    readers().ask(*picture);
  }
  if (!waits) return;
  while (std::optional<ForAtlas> loaded = readers().next(true)) take(std::move(*loaded));
}
