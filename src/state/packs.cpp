#include "state/packs.h"

#include <algorithm>
#include <array>
#include <deque>
#include <functional>
#include <map>
#include <memory>

#include "base/messages.h"
#include "base/settings.h"
#include "base/text.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/large_files.h"
#include "engine/log.h"
#include "engine/timer.h"
#include "proto/logic.pb.h"
#include "state/amounts.h"
#include "state/archives.h"

namespace {

constexpr char folder[] = "PathchLoad", host[] = "vexh_Phone/res/";
constexpr char archive[] = "updateDownLoad/pack.zip";   // the archive that is being downloaded
constexpr char atWork[] = "updateDownLoad/packs.lock";  // claimed by the client that downloads and installs
// A phone may be offline for a while, so a failed download is repeated after ever longer pauses.
constexpr int mostAttempts = 11;
constexpr double longestPause = 3;  // seconds

struct Pack {
  int kilobytes = 0;
  std::string version, value;  // only appearance packs have a value
};
struct Kind {
  const char *name, *manifest;                    // `name` is used in the host's list
  std::map<std::string, Pack> needed, installed;  // by their keys
  std::deque<std::string> queue;
  int atStart = 0, arrived = 0;  // kilobytes: needed when the download began, and received of the present archive
  int failures = 0;
  double restsUntil = 0;
  PackState state = PackState::idle;
};
std::array<Kind, packKinds> kinds{Kind{"map", "myPSDM.pa"}, Kind{"ani", "myPSDA.pa"}, Kind{"eff", "myPSDE.pa"}};
enum { unknown, asked, known } list = unknown;
Timer working;
std::shared_ptr<void> fetching;  // during a download: the claim that keeps other clients on this device away

std::string fileOf(PackKind kind, const std::string& key) {
  return host + (kind == effectPacks ? "Effect" : kind == mapPacks ? "M" + key : key) + ".zip";
}
std::string manifestOf(const Kind& kind) { return std::string("updateDownLoad/") + kind.manifest; }

// One archive holds all effects. In the manifest, its version takes the place of a key.
bool isEffects(const Kind& kind) { return &kind == &kinds[effectPacks]; }
const std::string& notedAs(const Kind& kind, const std::string& key, const Pack& pack) {
  return isEffects(kind) ? pack.version : key;
}

// Each line holds a pack's key, its value if it has one, and its version. "5-0" stands for version 5 of the effects.
void readManifest(Kind& kind) {
  const std::string saved = readSaved(manifestOf(kind)).value_or("");
  for (const Cell line : Split(saved, "\n"))
    if (const Pieces parts = Split(line, "-"); parts.size() >= 2)
      kind.installed[std::string(parts[0])] = {.version = std::string(parts[isEffects(kind) ? 0 : parts.size() - 1]),
                                               .value = parts.size() > 2 ? std::string(parts[1]) : ""};
}
bool isInstalled(const Kind& kind, const std::string& key, const Pack& pack) {
  const auto own = kind.installed.find(notedAs(kind, key, pack));
  return own != kind.installed.end() && own->second.version == pack.version;
}
void writeManifest(const Kind& kind) {
  std::string lines;
  for (const auto& [key, pack] : kind.installed)
    lines += key + (pack.value.empty() ? "" : "-" + pack.value) + "-" + (isEffects(kind) ? "0" : pack.version) + "\n";
  save(manifestOf(kind), lines);
}

// "map,1005,2560,3;ani,wing,10240,2,5": kind, key, kilobytes, version, value.
void readList(const std::string& answer) {
  list = answer.empty() ? unknown : known;
  for (Kind& kind : kinds) readManifest(kind);
  for (const Cell entry : Split(answer, ";")) {
    const Pieces fields = Split(entry, ",");
    for (Kind& kind : kinds) {
      if (fields.size() < 4 || fields[0] != std::string_view(kind.name)) continue;
      const std::string key(fields[1]);
      const Pack pack{fields[2], std::string(fields[3]), std::string(fields[4])};
      if (!isInstalled(kind, key, pack)) kind.needed[key] = pack;
    }
  }
  packsChanged();
}

void installPack(bool here, std::function<void(bool)> ended) {
  if (!here) return ended(false);
  install({{archive}, folder}, [ended = std::move(ended)](bool whole, std::size_t) { ended(whole); });
}

void tellProgress(Kind& kind, double bytes) {
  const int before = std::exchange(kind.arrived, static_cast<int>(bytes / 1024));
  if (before / 1024 != kind.arrived / 1024) packsChanged();
}

void useInstalled() { addPacks(writableFolder() + folder); }

void havePacks(Kind& kind, const std::function<bool(const std::string& key)>& areHere) {
  const std::size_t before = kind.needed.size();
  for (auto pack = kind.needed.begin(); pack != kind.needed.end();) {
    const bool here = areHere(pack->first);
    if (here) kind.installed[notedAs(kind, pack->first, pack->second)] = pack->second;
    pack = here ? kind.needed.erase(pack) : std::next(pack);
  }
  writeManifest(kind);
  std::erase_if(kind.queue, [&](const std::string& queued) { return !kind.needed.contains(queued); });
  if (kind.queue.empty()) kind.state = PackState::idle;
  if (kind.needed.size() == before) return;
  // New pictures are available at once. Files that were read earlier are only read again after the last pack.
  if (kind.queue.empty()) useInstalled();
  else filesHaveCome();
}

void ended(PackKind which, const std::string& key, bool installed) {
  const std::shared_ptr<void> done = std::exchange(fetching, nullptr);
  Kind& kind = kinds[which];
  kind.arrived = 0;
  if (!installed) {
    reportProblem("a pack could not be installed: ", key);
    kind.state = PackState::waiting;  // other kinds can go first
    kind.restsUntil = runTime() + std::min<double>(++kind.failures, longestPause);
    if (kind.failures < mostAttempts) return packsChanged();
    kind.queue.clear();
    kind.state = PackState::idle;  // the player may try again
    if (!kind.installed.empty()) useInstalled();
    packsChanged();
    return packsFailed();
  }
  kind.failures = 0;
  havePacks(kind, [&](const std::string& pack) { return pack == key || which == effectPacks; });  // one file holds all effects
  packsChanged();
}

// Another client on this device may have installed packs meanwhile.
void findInstalled(Kind& kind) {
  readManifest(kind);
  const std::size_t before = kind.needed.size();
  havePacks(kind, [&](const std::string& key) { return isInstalled(kind, key, kind.needed.at(key)); });
  if (kind.needed.size() != before) packsChanged();
}

// Downloads the next pack, if none is on its way. A kind that has begun goes first. False: nothing is left to do.
bool work() {
  if (fetching) return true;
  bool anyRests = false;
  for (const PackState state : {PackState::loading, PackState::waiting})
    for (int i = 0; i < packKinds; ++i) {
      Kind& kind = kinds[i];
      if (kind.state != state) continue;
      if (kind.restsUntil > runTime()) {
        anyRests = true;
        continue;
      }
      std::shared_ptr<void> claim = claimSaved(atWork);
      if (!claim) return true;
      kind.state = PackState::loading;
      findInstalled(kind);
      if (kind.queue.empty()) return true;
      fetching = std::move(claim);
      const auto which = static_cast<PackKind>(i);
      httpDownload(
          UtiltityTool.downloadHost + fileOf(which, kind.queue.back()), archive,
          [&kind](std::size_t bytes) { tellProgress(kind, static_cast<double>(bytes)); },
          [which, key = kind.queue.back()](bool here) {
            installPack(here, [which, key](bool installed) { ended(which, key, installed); });
          });
      return true;
    }
  return anyRests;
}

const On<logic::DownloadReward> told{[](const logic::DownloadReward& reward) {
  *DOWNLOAD_REWARD_STATUS = reward.taken();
  packsChanged();
}};

}  // namespace

void usePacks() {
  if (const std::shared_ptr<void> claim = claimSaved(atWork)) finishInstallation(folder);
  useInstalled();
}

int kilobytesNeeded(PackKind kind) {
  std::int64_t sum = 0;
  for (const auto& [key, pack] : kinds[kind].needed) sum += pack.kilobytes;
  return sum == 0 ? 0 : std::max(1, countOf(sum) - kinds[kind].arrived);
}

bool RES_Init() {
  if (list == unknown) {
    list = asked;
    httpGet(UtiltityTool.downloadHost + host + "packs.txt", readList);
  }
  return list == known;
}

void downloadPacks(PackKind which) {
  Kind& kind = kinds[which];
  if (kind.needed.empty() || !kind.queue.empty()) return;
  for (const auto& [key, pack] : kind.needed) kind.queue.push_back(key);
  kind.atStart = kilobytesNeeded(which);
  kind.failures = 0;
  kind.restsUntil = 0;
  kind.state = PackState::waiting;
  if (!working.running()) working = every(0.2, work);
}
void downloadAllPacks() {
  const auto oneByOne = [] {
    for (int kind = 0; kind < packKinds; ++kind) downloadPacks(static_cast<PackKind>(kind));
    packsChanged();
  };
  if (fetching || !(fetching = claimSaved(atWork))) return oneByOne();
  double all = 0;
  for (int i = 0; i < packKinds; ++i) {
    all += kinds[i].atStart = kilobytesNeeded(static_cast<PackKind>(i));
    if (!kinds[i].needed.empty()) kinds[i].state = PackState::loading;
  }
  const auto tell = [all](std::size_t bytes) {
    for (Kind& kind : kinds) tellProgress(kind, static_cast<double>(bytes) * kind.atStart / std::max(1.0, all));
  };
  const auto ended = [oneByOne](bool installed) {
    const std::shared_ptr<void> done = std::exchange(fetching, nullptr);
    for (Kind& kind : kinds) {
      kind.arrived = 0;
      if (installed) {
        havePacks(kind, [](const std::string&) { return true; });
      } else {
        kind.queue.clear();
        kind.state = PackState::idle;
      }
    }
    if (installed) packsChanged();
    else oneByOne();
  };
  httpDownload(UtiltityTool.downloadHost + "vexh_phone/res/P1.zip", archive, tell,
               [ended](bool here) { installPack(here, ended); });
  packsChanged();
}
PackState packState(PackKind kind) { return kinds[kind].state; }
int kilobytesAtStart(PackKind kind) { return kinds[kind].atStart; }

void claimDownloadReward() { send(logic::ClaimDownloadReward()); }
