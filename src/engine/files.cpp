#include "engine/files.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <set>
#include <vector>

#ifdef _WIN32
#include <io.h>
#include <share.h>
#else
#include <sys/file.h>
#include <unistd.h>
#endif

#include "engine/from_files.h"
#include "engine/large_files.h"
#include "engine/log.h"

namespace fs = std::filesystem;

namespace {

enum class Rank { update, pack, client };
struct Folder {
  Rank rank;
  std::string path;
};
std::vector<Folder> searchPaths;  // by their ranks
int edition = 0, generation = 0;
std::string writable;

// Our texts are UTF-8 on every system; so are the names of files.
fs::path pathOf(std::string_view name) { return fs::path(std::u8string(name.begin(), name.end())); }

// Paths also come from data and from the web: none may lead out of the folder that it is looked for in.
bool staysInside(const fs::path& path) {
  return !path.empty() && !path.has_root_path() && *path.lexically_normal().begin() != "..";
}

std::optional<std::string> readWhole(const fs::path& path) {
  std::error_code ignored;
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  if (!file || !fs::is_regular_file(path, ignored)) return {};
  std::string content(static_cast<std::size_t>(file.tellg()), '\0');
  file.seekg(0);
  if (!file.read(content.data(), static_cast<std::streamsize>(content.size()))) return {};
  return content;
}

bool writeWhole(const fs::path& path, std::string_view content) {
#ifdef _WIN32
  std::FILE* file = _wfopen(path.c_str(), L"wb");
  const auto reachDisk = [](std::FILE* written) { return _commit(_fileno(written)) == 0; };
#else
  std::FILE* file = std::fopen(path.c_str(), "wb");
  const auto reachDisk = [](std::FILE* written) { return fsync(fileno(written)) == 0; };
#endif
  if (!file) return false;
  const bool written = std::fwrite(content.data(), 1, content.size(), file) == content.size() &&
                       std::fflush(file) == 0 && reachDisk(file);
  return std::fclose(file) == 0 && written;
}

// Before all others of its rank.
void layOver(Rank rank, std::string folder) {
  std::erase_if(searchPaths, [&](const Folder& known) { return known.path == folder; });
  searchPaths.insert(std::ranges::lower_bound(searchPaths, rank, {}, &Folder::rank), {rank, std::move(folder)});
  ++generation;
  filesHaveCome();
}

}  // namespace

void addSearchPath(std::string folder) {
  searchPaths.push_back({Rank::client, std::move(folder)});
  filesHaveCome();
}
void addUpdates(std::string folder) { layOver(Rank::update, std::move(folder)); }
void addPacks(std::string folder) { layOver(Rank::pack, std::move(folder)); }
int filesEdition() { return edition; }
void filesHaveCome() { ++edition; }
int filesGeneration() { return generation; }

std::string findFile(std::string_view name) {
  const fs::path path = pathOf(name);
  if (!staysInside(path)) return {};
  // Many names begin with the folder's own.
  constexpr std::string_view own = "res/";
  const fs::path within = name.starts_with(own) ? pathOf(name.substr(own.size())) : fs::path();
  for (const auto& [rank, folder] : searchPaths)
    for (const fs::path* const wanted : {&path, &within}) {
      const fs::path place = pathOf(folder) / *wanted;
      std::error_code ignored;
      if (wanted->empty() || !fs::is_regular_file(place, ignored)) continue;
      const std::u8string found = place.generic_u8string();
      return {found.begin(), found.end()};
    }
  return {};
}

std::optional<std::string> readFile(std::string_view path) {
  const std::string place = findFile(path);
  return place.empty() ? std::nullopt : readWhole(pathOf(place));
}

const std::string& writableFolder() {
  if (writable.empty()) {
    char* folder = SDL_GetPrefPath("", "harrowmark");
    setWritableFolder(folder ? folder : ".");
    SDL_free(folder);
  }
  return writable;
}

void setWritableFolder(std::string folder) {
  writable = std::move(folder);
  if (!writable.ends_with('/') && !writable.ends_with('\\')) writable += '/';
}

std::optional<std::string> readSaved(std::string_view name) {
  const fs::path path = pathOf(name);
  return staysInside(path) ? readWhole(pathOf(writableFolder()) / path) : std::nullopt;
}

bool save(std::string_view name, std::string_view content) {
  const fs::path path = pathOf(name);
  if (!staysInside(path)) return reportProblem("refused to save ", name), false;
  const fs::path place = pathOf(writableFolder()) / path;
  fs::path fresh = place;
  fresh += ".new";
  std::error_code error;
  fs::create_directories(place.parent_path(), error);
  if (writeWhole(fresh, content)) {
    fs::rename(fresh, place, error);
    if (!error) return true;
  }
  fs::remove(fresh, error);
  reportProblem("could not save ", name);
  return false;
}

std::ofstream writeSaved(std::string_view name) {
  const fs::path path = pathOf(name);
  if (!staysInside(path)) return reportProblem("refused to save ", name), std::ofstream();
  const fs::path place = pathOf(writableFolder()) / path;
  std::error_code ignored;
  fs::create_directories(place.parent_path(), ignored);
  return std::ofstream(place, std::ios::binary);
}

void removeSaved(std::string_view name) {
  const fs::path path = pathOf(name);
  std::error_code ignored;
  if (staysInside(path)) fs::remove_all(pathOf(writableFolder()) / path, ignored);
}

bool renameSaved(std::string_view from, std::string_view to) {
  std::error_code error;
  fs::rename(pathOf(writableFolder()) / pathOf(from), pathOf(writableFolder()) / pathOf(to), error);
  return !error;
}

bool moveSaved(std::string_view from, std::string_view into) {
  const fs::path old = pathOf(writableFolder()) / pathOf(from), place = pathOf(writableFolder()) / pathOf(into);
  std::error_code error, ignored;
  if (!fs::exists(old, ignored)) return true;
  std::vector<fs::path> files;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(old, error))
    if (entry.is_regular_file(ignored)) files.push_back(entry.path().lexically_relative(old));
  for (const fs::path& file : files) {
    if (error) break;
    fs::create_directories((place / file).parent_path(), ignored);
    fs::rename(old / file, place / file, error);
  }
  if (error) return reportProblem("could not move ", from, ": ", error.message()), false;
  fs::remove_all(old, ignored);
  return true;
}

std::shared_ptr<void> claimSaved(std::string_view name) {
  const fs::path place = pathOf(writableFolder()) / pathOf(name);
  std::error_code ignored;
  fs::create_directories(place.parent_path(), ignored);
#ifdef _WIN32
  std::FILE* const file = _wfsopen(place.c_str(), L"wb", _SH_DENYRW);
  constexpr unsigned long sharingViolation = 32;  // of the system: errno doesn't tell it from a folder that can't be written
  const bool taken = !file && _doserrno == sharingViolation;
#else
  std::FILE* const file = std::fopen(place.c_str(), "wbe");  // not for a browser that the client opens: it would hold on to it
  const bool taken = file && flock(fileno(file), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
#endif
  struct Claim {
    ~Claim() {
      if (file) std::fclose(file);
    }
    std::FILE* file;  // none where nothing can be written; then there is nothing to keep others from
  };
  auto claim = std::make_shared<Claim>(file);
  return taken ? nullptr : claim;
}

void setAside(std::string_view name) {
  const fs::path path = pathOf(name);
  if (!staysInside(path)) return;
  const fs::path place = pathOf(writableFolder()) / path;
  fs::path other;
  std::error_code error;
  int number = 0;
  do other = fs::path(place) += ".broken" + std::to_string(++number);
  while (fs::exists(other, error));
  fs::rename(place, other, error);
  reportProblem(name, " can't be read", error ? "" : "; it is kept as " + other.filename().string());
}

std::vector<std::string> filesBelow(std::string_view folder, std::string_view ending) {
  std::set<std::string> found;
  for (const auto& [rank, root] : searchPaths) {
    std::error_code ignored;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(pathOf(root) / pathOf(folder), ignored)) {
      const std::u8string path = entry.path().lexically_relative(pathOf(root)).generic_u8string();
      if (path.ends_with(std::u8string(ending.begin(), ending.end()))) found.emplace(path.begin(), path.end());
    }
  }
  return {found.begin(), found.end()};
}
