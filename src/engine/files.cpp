#include "engine/files.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <random>
#include <set>
#include <thread>
#include <vector>

#include "engine/from_files.h"
#include "engine/large_files.h"
#include "engine/log.h"
#include "engine/system.h"

namespace fs = std::filesystem;

namespace {

enum class Rank { update, pack, client };
struct Folder {
  Rank rank;
  std::string path;
};
std::vector<Folder> searchPaths;  // sorted by rank
int edition = 0, generation = 0;
std::string writable;

// File names are UTF-8 in the client on every system. Other bytes, which may come from data, can't name a file on Windows.
fs::path pathOf(std::string_view name) try {
  return fs::path(std::u8string(name.begin(), name.end()));
} catch (const fs::filesystem_error&) {
  return {};
}
std::string nameOf(const fs::path& path) {
  const std::u8string name = path.generic_u8string();
  return {name.begin(), name.end()};
}

// Whether a path stays inside the folder in which it is looked up. Paths also come from data and from the web.
bool staysInside(const fs::path& path) {
  return !path.empty() && !path.has_root_path() && *path.lexically_normal().begin() != "..";
}

// Windows can't replace or remove a file that another program has open, as virus scanners do with each new file for a moment. So
// this tries for up to a second. If it fails in the end, later calls don't wait, so that the client isn't held up again and
// again.
template <class Try>
bool tryPatiently(Try succeeds) {
  using namespace std::chrono_literals;
  static bool patient = true;
  const auto end = std::chrono::steady_clock::now() + (patient ? 1s : 0s);
  while (!(patient = succeeds()) && std::chrono::steady_clock::now() < end) std::this_thread::sleep_for(10ms);
  return patient;
}

std::optional<std::string> readWhole(const fs::path& path) {
  std::error_code ignored;
  std::ifstream file;
  const auto open = [&] {
    file.open(path, std::ios::binary | std::ios::ate);
    return file.is_open();
  };
  if (!open() && (!fs::is_regular_file(path, ignored) || !tryPatiently(open))) return {};
  if (!fs::is_regular_file(path, ignored)) return {};
  std::string content(static_cast<std::size_t>(file.tellg()), '\0');
  file.seekg(0);
  if (!file.read(content.data(), static_cast<std::streamsize>(content.size()))) return {};
  return content;
}

bool replace(const fs::path& from, const fs::path& to, std::error_code& error) {
  return tryPatiently([&] {
    fs::rename(from, to, error);
    return !error;
  });
}

void removeAll(const fs::path& path) {
  std::error_code error;
  tryPatiently([&] {
    fs::remove_all(path, error);
    return !error;
  });
}

// The files below a folder, relative to it. Ends with an error at a folder that can't be opened, unless the options skip it.
std::vector<fs::path> filesIn(const fs::path& folder, fs::directory_options options, std::error_code& error) {
  std::vector<fs::path> files;
  std::error_code ignored;
  for (fs::recursive_directory_iterator entry(folder, options, error), end; !error && entry != end; entry.increment(error))
    if (entry->is_regular_file(ignored)) files.push_back(entry->path().lexically_relative(folder));
  return files;
}

// The temporary file for new content, which then replaces the old file. Each running client has its own.
fs::path freshFile() {
  static const std::string own = std::to_string(std::random_device()());
  const fs::path folder = pathOf(writableFolder()) / "unfinished";
  std::error_code ignored;
  fs::create_directories(folder, ignored);
  [[maybe_unused]] static const bool tidied = [&] {  // removes the files of clients that have crashed while saving
    for (const fs::directory_entry& left : fs::directory_iterator(folder, ignored))
      if (left.last_write_time(ignored) < fs::file_time_type::clock::now() - std::chrono::hours(1)) fs::remove(left, ignored);
    return true;
  }();
  return folder / own;
}

// Adds a folder before all others of its rank.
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
  // Many paths in tables begin with the resource folder's own name.
  constexpr std::string_view own = "res/";
  const fs::path within = name.starts_with(own) ? pathOf(name.substr(own.size())) : fs::path();
  for (const auto& [rank, folder] : searchPaths)
    for (const fs::path* const wanted : {&path, &within}) {
      const fs::path place = pathOf(folder) / *wanted;
      std::error_code ignored;
      if (wanted->empty() || !fs::is_regular_file(place, ignored)) continue;
      return nameOf(place);
    }
  return {};
}

std::string nameInLog(const std::string& fullPath) {
  for (const auto& [rank, folder] : searchPaths)
    if (const std::string root = nameOf(pathOf(folder)); fullPath.starts_with(root + "/"))
      return fullPath.substr(root.rfind('/') + 1);  // all of it, if the folder is a relative one
  return fullPath;
}

std::optional<std::string> readFile(std::string_view path) {
  const std::string place = findFile(path);
  return place.empty() ? std::nullopt : readWhole(pathOf(place));
}

const std::string& writableFolder() {
  if (writable.empty()) {
    char* folder = SDL_GetPrefPath("", SAVED_IN);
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
  if (!staysInside(path)) {
    reportProblem("refused to save ", name);
    return false;
  }
  const fs::path place = pathOf(writableFolder()) / path;
  const fs::path fresh = freshFile();
  std::error_code error, ignored;
  fs::create_directories(place.parent_path(), ignored);
  const bool written = writeToDisk(fresh, content);
  if (!written) error.assign(errno, std::generic_category());
  if (written && replace(fresh, place, error)) return true;
  fs::remove(fresh, ignored);  // first, since the log may need its room on a full disk
  reportProblem("could not save ", name, ": ", error.message());
  return false;
}

bool changeSaved(std::string_view name, const std::function<std::string(const std::optional<std::string>&)>& change) {
  std::shared_ptr<void> claim;
  if (!tryPatiently([&] { return bool(claim = claimSaved("changes.lock")); })) {
    reportProblem("another client keeps ", name, " from being saved");
    return false;
  }
  const std::optional<std::string> before = readSaved(name);
  if (!before && isSaved(name)) {  // unreadable: its content would be lost
    reportProblem("could not read ", name, " to change it");
    return false;
  }
  return save(name, change(before));
}

std::ofstream writeSaved(std::string_view name, std::ios::openmode mode) {
  const fs::path path = pathOf(name);
  if (!staysInside(path)) {
    reportProblem("refused to save ", name);
    return {};
  }
  const fs::path place = pathOf(writableFolder()) / path;
  std::error_code ignored;
  fs::create_directories(place.parent_path(), ignored);
  return std::ofstream(place, std::ios::binary | mode);
}

bool isSaved(std::string_view name) {
  std::error_code ignored;
  return fs::exists(pathOf(writableFolder()) / pathOf(name), ignored);
}

void removeSaved(std::string_view name) {
  const fs::path path = pathOf(name);
  if (staysInside(path)) removeAll(pathOf(writableFolder()) / path);
}

bool renameSaved(std::string_view from, std::string_view to) {
  const fs::path old = pathOf(writableFolder()) / pathOf(from);
  std::error_code error;
  return !fs::exists(old, error) || replace(old, pathOf(writableFolder()) / pathOf(to), error);
}

bool moveSaved(std::string_view from, std::string_view into) {
  const fs::path old = pathOf(writableFolder()) / pathOf(from), place = pathOf(writableFolder()) / pathOf(into);
  std::error_code error, ignored;
  if (!fs::exists(old, ignored)) return true;
  for (const fs::path& file : filesIn(old, fs::directory_options::none, error)) {
    if (error) break;
    fs::create_directories((place / file).parent_path(), ignored);
    replace(old / file, place / file, error);
  }
  if (error) {
    reportProblem("could not move ", from, ": ", error.message());
    return false;
  }
  removeAll(old);
  return true;
}

std::shared_ptr<void> claimSaved(std::string_view name) {
  const fs::path place = pathOf(writableFolder()) / pathOf(name);
  std::error_code ignored;
  fs::create_directories(place.parent_path(), ignored);
  auto claim = std::make_shared<ClaimedFile>(claimFile(place));
  return claim->taken ? nullptr : claim;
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
  replace(place, other, error);
  reportProblem(name, " can't be read", error ? "" : "; it is kept as " + nameOf(other.filename()));
}

std::vector<std::string> filesBelow(std::string_view folder, std::string_view ending) {
  std::set<std::string> found;
  for (const auto& [rank, root] : searchPaths) {
    std::error_code ignored;
    for (const fs::path& file : filesIn(pathOf(root) / pathOf(folder), fs::directory_options::skip_permission_denied, ignored)) {
      std::string path = nameOf(pathOf(folder) / file);
      if (path.ends_with(ending)) found.insert(std::move(path));
    }
  }
  return {found.begin(), found.end()};
}
