#include "state/archives.h"

#include <chrono>
#include <deque>
#include <optional>
#include <utility>

#include "engine/files.h"
#include "engine/large_files.h"
#include "engine/log.h"
#include "engine/stage.h"
#include "engine/timer.h"
#include "engine/zip.h"

namespace {

// Two folders beside the final one: for files while they are unpacked, and for all of them until they have been moved.
std::string freshOf(const std::string& folder) { return folder + ".new"; }
std::string wholeOf(const std::string& folder) { return folder + ".whole"; }

// Moves unpacked files to their final folder. Files with a version are complete and replace all earlier ones, since the operator
// may have withdrawn some. Others are added to the earlier files.
bool takePlace(const std::string& folder) {
  const std::string whole = wholeOf(folder), earlier = freshOf(folder);
  if (!readSaved(whole + "/version.pa")) return moveSaved(whole, folder);
  if (!renameSaved(folder, earlier)) return false;
  const bool taken = renameSaved(whole, folder);
  if (!taken) renameSaved(earlier, folder);
  removeSaved(earlier);
  return taken;
}

class Installer {
 public:
  Installer(Installation given, Installed ended) : wanted(std::move(given)), ended(std::move(ended)) {
    finishInstallation(wanted.folder);
  }

  // Unpacks one file. Returns nothing until the installation has ended, and then whether it succeeded.
  std::optional<bool> step() {
    if (!zip) {
      if (opened == wanted.archives.size()) return addVersion() ? putInPlace() : false;
      constexpr std::size_t largestContent = 256 << 20;
      zip.emplace(readSaved(wanted.archives[opened++]).value_or(""), largestContent);
    }
    const std::optional<ZipReader::File> file = zip->next();
    if (file) return keep(file->path, file->content) ? std::nullopt : std::optional(false);
    if (!zip->whole()) {
      debugLog("an archive is damaged or too large: ", wanted.archives[opened - 1]);
      return false;
    }
    zip.reset();
    return {};
  }

  bool waits() const { return runTime() < nextTry; }  // to put the files in place

  void end(bool whole) const {
    removeSaved(freshOf(wanted.folder));
    for (const std::string& archive : wanted.archives) removeSaved(archive);
    ended(whole, zip ? opened - 1 : opened);
  }

 private:
  bool keep(std::string path, const std::string& content) const {
    constexpr std::string_view own = "res/";  // paths may begin with this folder or leave it out
    if (path.starts_with(own)) path.erase(0, own.size());
    return save(freshOf(wanted.folder) + "/" + path, content);
  }
  bool addVersion() {
    if (std::exchange(hasVersion, true)) return true;
    removeSaved(freshOf(wanted.folder) + "/version.pa");  // an archive may contain one, too
    return wanted.version.empty() || keep("version.pa", wanted.version);
  }
  // On Windows, a virus scanner that looks through the new files keeps them from being moved. So this is tried for half a minute,
  // while the client goes on.
  std::optional<bool> putInPlace() {
    constexpr int mostTries = 30;
    if (renameSaved(freshOf(wanted.folder), wholeOf(wanted.folder)) && takePlace(wanted.folder)) return true;
    nextTry = runTime() + 1;
    if (++tries < mostTries) return {};
    debugLog("the new files can't be moved to ", wanted.folder,
             ", since another program uses them or the client may not write there");
    return false;
  }

  Installation wanted;
  Installed ended;
  std::size_t opened = 0;  // archives opened so far
  std::optional<ZipReader> zip;
  bool hasVersion = false;
  int tries = 0;
  double nextTry = 0;
};

std::deque<Installer>& queue() {
  static std::deque<Installer> waiting;
  return waiting;
}

void work() {
  if (queue().empty()) return;
  using Clock = std::chrono::steady_clock;
  const Clock::time_point enough = Clock::now() + std::chrono::milliseconds(8);
  std::optional<bool> whole;
  while (!whole && !queue().front().waits() && Clock::now() < enough) whole = queue().front().step();
  if (!whole) return;
  const Installer done = std::move(queue().front());
  queue().pop_front();
  done.end(*whole);
}
[[maybe_unused]] const bool joined = (pollEveryFrame(work), true);

}  // namespace

void install(Installation wanted, Installed ended) { queue().emplace_back(std::move(wanted), std::move(ended)); }

void finishInstallation(const std::string& folder) {
  removeSaved(freshOf(folder));
  takePlace(folder);
}
