/*
 * Compares the host's manifest with the running version, fetches the listed packs one after
 * another and installs them together. findUpdate() yields a ClientUpdate, which fetchUpdate() puts
 * into a shared Download; fetchNext() passes this from callback to callback until install() takes
 * all the archives. A lock file keeps two clients on one device from changing the update at once,
 * so begin() is repeated until the claim is gained. useUpdates() then puts the installed files
 * into effect.
 */
#include "state/client_update.h"

#include <algorithm>
#include <memory>
#include <nlohmann/json.hpp>

#include "base/settings.h"
#include "base/text.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/large_files.h"
#include "engine/log.h"
#include "engine/timer.h"
#include "state/amounts.h"
#include "state/archives.h"

namespace {

constexpr char installed[] = "update";
constexpr char atWork[] = "updateDownLoad/update.lock";  // claimed by the client that is changing the update
constexpr char folder[] = "vexh_Phone/Update_Pack/update/";

std::string installedVersion() { return readSaved(std::string(installed) + "/version.pa").value_or(""); }

// The first line holds the version, each further line a pack and its size in kilobytes: "701-ui.zip,2048".
std::optional<ClientUpdate> readManifest(const std::string& answer) {
  // Otherwise a manifest with Windows line ends would leave a carriage return at the end of each
  // field that closes a line.
  const std::string list = StringReplace(answer, "\r", "");
  const Pieces lines = Split(list, "\n");
  ClientUpdate update{.version = lines[0]};
  // An equal version is no update either. As useUpdates() sets currentVersion, an update in use
  // isn't offered again.
  if (lines[0] <= Cell(UtiltityTool.currentVersion).number()) return {};
  // Begins after the version. Lines without a file name are skipped, such as the empty one after a
  // final line break.
  for (std::size_t line = 1; line < lines.size(); ++line)
    if (const Pieces pack = Split(lines[line], ","); !pack[0].empty())  // the size may be missing
      update.packs.push_back({std::string(pack[0]), std::max<int>(pack[1], 0)});
  return update;
}

struct Download {
  ClientUpdate update;
  std::function<void(float)> progress;
  std::function<void(bool)> ended;
  std::vector<std::string> archives = {};  // downloaded so far
  // The listed sizes of the finished packs. The bytes of the running one are added only when
  // progress is told.
  std::int64_t kilobytes = 0;
  // Must be given up before useUpdates(), which claims the same lock itself.
  std::shared_ptr<void> claim = {};
  Timer waiting = {};
};

// Takes one step of the update; each finished pack calls it again. The number of archives tells
// which pack is next: with two packs, 0 fetches the first, 1 the second, and 2 installs both. A
// manifest without packs goes straight to install().
void fetchNext(const std::shared_ptr<Download>& download) {
  const ClientUpdate& update = download->update;
  const std::vector<std::string>& archives = download->archives;
  if (archives.size() == update.packs.size())
    return install({archives, installed, std::to_string(update.version)}, [download](bool whole, std::size_t unpacked) {
      download->claim.reset();
      const auto& packs = download->update.packs;
      if (whole) useUpdates();
      else reportProblem("the update could not be installed", unpacked < packs.size() ? ": " + packs[unpacked].file : "");
      download->ended(whole);
    });
  const ClientUpdate::Pack& pack = update.packs[archives.size()];
  const std::string archive = "updateDownLoad/" + std::to_string(archives.size()) + ".zip";
  // The divisor is at least 1, as all sizes may be missing, and the result at most 1, as a pack
  // may be larger than listed. With 1024 of 4096 kilobytes finished and 1024 of the next pack
  // received, it tells 0.5.
  const auto tell = [download](double here) {
    download->progress(static_cast<float>(std::min(1.0, here / std::max(1, download->update.kilobytes()))));
  };
  httpDownload(
      UtiltityTool.downloadHost + folder + pack.file, archive,
      [=](std::size_t bytes) { tell(static_cast<double>(download->kilobytes) + static_cast<double>(bytes) / 1024); },
      [=, size = pack.kilobytes](bool whole) {
        if (!whole) {
          // One failed pack ends the whole update, and the next try begins with the first pack
          // again.
          for (const std::string& here : download->archives) removeSaved(here);
          return download->ended(false);
        }
        // Has to precede fetchNext(), which counts the archives to choose the next pack.
        download->archives.push_back(archive);
        download->kilobytes += size;
        tell(static_cast<double>(download->kilobytes));
        fetchNext(download);
      });
}

// Returns false while another client on this device is changing the update. What that client has installed isn't downloaded
// again.
bool begin(const std::shared_ptr<Download>& download) {
  download->claim = claimSaved(atWork);
  if (!download->claim) return false;
  // Compared only once the lock is held, because another client may have installed this version
  // during the wait.
  if (Cell(installedVersion()) < download->update.version) {
    fetchNext(download);
    return true;
  }
  download->claim.reset();
  useUpdates();
  download->ended(true);
  return true;
}

// The answer has a list of values for each build that is in review. Joined by dashes, they are the build's name.
bool isInReview(const std::string& answer) {
  using nlohmann::json;
  // Without exceptions, a malformed answer gives a value that is no array, and so counts as not in
  // review.
  const json builds = json::parse(answer, nullptr, /*allow_exceptions=*/false);
  if (!builds.is_array()) return false;
  for (const json& build : builds) {
    std::string name;
    // The list ["12", 3, 4] becomes "12-3-4". Strings are added directly, since dump() would put
    // them in quotes.
    for (const json& value : build) {
      if (!name.empty()) name += '-';
      if (value.is_string()) name += value.get<std::string>();
      else if (value.is_primitive()) name += value.dump();  // others may be nested too deeply for that
    }
    if (name == UtiltityTool.iosAppId + "-" + UtiltityTool.xcodeVersion) return true;
  }
  return false;
}

}  // namespace

int ClientUpdate::kilobytes() const {
  // Summed in 64 bits, as the listed sizes may together exceed an int.
  std::int64_t sum = 0;
  for (const Pack& pack : packs) sum += pack.kilobytes;
  return countOf(sum);
}

void useUpdates() {
  const std::shared_ptr<void> claim = claimSaved(atWork);
  // Without the lock, installed files are still used below, but nothing is finished or removed.
  if (claim) finishInstallation(installed);
  const std::string version = installedVersion();
  if (Cell(version) <= UtiltityTool.baseVersion || Cell(version) < Cell(UtiltityTool.currentVersion).number()) {
    if (claim) removeSaved(installed);  // outdated, and no later update needs its files
    return;
  }
  readUpdatedSettings(readSaved(std::string(installed) + "/settings.json").value_or("{}"));  // resets those of earlier updates
  UtiltityTool.currentVersion = version;
  debugLog("updated to version ", version);
  addUpdates(writableFolder() + installed);
}

void findUpdate(UpdatesFor whom, std::function<void(std::optional<ClientUpdate>)> found, std::function<void()> unreachable) {
  httpGet(
      UtiltityTool.downloadHost + folder + (whom == UpdatesFor::testers ? "version_cheat.ini" : "version.ini"),
      [found = std::move(found)](const std::string& answer) { found(readManifest(answer)); }, std::move(unreachable));
}

void fetchUpdate(const ClientUpdate& update, std::function<void(float)> progress, std::function<void(bool)> ended) {
  const auto download = std::make_shared<Download>(Download{update, std::move(progress), std::move(ended)});
  // Tries at once, then every half second for as long as begin() returns false.
  if (!begin(download)) download->waiting = every(0.5, [download] { return !begin(download); });
}

void askPublishedVersion(std::function<void(const std::string&)> told) {
  const bool android = UtiltityTool.targetPlatform == Platform::android;
  const std::string address = UtiltityTool.accountAddress(android ? "VAndroidApi/clientVer.php" : "VAppleApi/clientVer.php");
  if (UtiltityTool.checkUrlDebug.empty()) return httpGet(address, std::move(told));
  httpGet(UtiltityTool.checkUrlDebug, [=, told = std::move(told)](const std::string& builds) {
    if (!isInReview(builds)) httpGet(address, told);
  });
}
