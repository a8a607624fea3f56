#include "base/settings.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "base/text.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/log.h"

using nlohmann::json;

BuildSettings UtiltityTool;

NLOHMANN_JSON_SERIALIZE_ENUM(Platform, {{Platform::windows, "Windows"},
                                        {Platform::android, "Android"},
                                        {Platform::iPhone, "iPhone"},
                                        {Platform::iPad, "iPad"}})

namespace {

// Calls visit(name, member) for every setting.
template <class Visit>
void visitSettings(BuildSettings& settings, Visit visit) {
#define SETTING(name) visit(#name, settings.name)
  SETTING(targetPlatform), SETTING(sdk), SETTING(cid), SETTING(baseVersion), SETTING(currentVersion);
  SETTING(nativeVersion), SETTING(appName), SETTING(iosAppId), SETTING(xcodeVersion);
  SETTING(iosDebug), SETTING(androidDebug), SETTING(qrEnable), SETTING(ablePatch), SETTING(downloadHost), SETTING(roleList);
  SETTING(cheatMode), SETTING(testerTaps), SETTING(gmAccessCode);
  SETTING(accountWebApi), SETTING(statisticsService), SETTING(statisticsServiceForTests);
  SETTING(IOSserverListUrl), SETTING(IOSserverListUrlGS), SETTING(ANDROIDserverListUrl);
  SETTING(WINDOWSserverListUrl), SETTING(checkUrlDebug);
  SETTING(sdkAppId), SETTING(sdkAppIdAndroid), SETTING(sdkAppVersion), SETTING(sdkGameName);
  SETTING(sdkPacketId), SETTING(sdkSignKey);
  SETTING(rightsHolder), SETTING(publishingUnit), SETTING(approvalNumber), SETTING(publicationNumber);
  SETTING(softwareRegistration);
  SETTING(chatGroup), SETTING(superMemberContact), SETTING(superMemberBadges), SETTING(reviewAccount);
  SETTING(slowFramesWord), SETTING(fastFramesWord);
  SETTING(hoursEastOfGreenwich);
  SETTING(torches), SETTING(openingAnimation), SETTING(lowerLogo);
#undef SETTING
}

// Sets a member. Returns false if the value has the wrong type, such as a fraction for a whole number.
template <class Member>
bool take(const json& value, Member& member) {
  try {
    const Member read = value.get<Member>();
    if (json(read) != value) return false;
    member = read;
    return true;
  } catch (const json::exception&) {
    return false;
  }
}

// Settings that an update can't change, since they belong to the installed build.
constexpr std::string_view ofTheBuild[] = {"targetPlatform", "sdk",           "cid",      "baseVersion",
                                           "currentVersion", "nativeVersion", "iosAppId", "xcodeVersion"};

// Values are never logged, since some are secrets.
void readSettings(const std::string& file, const std::string& content, bool ofAnUpdate = false) {
  json settings;
  try {
    settings = json::parse(content, nullptr, true, /*ignore_comments=*/true);
  } catch (const json::parse_error& error) {
    const auto end = content.begin() + std::min(error.byte, content.size());
    return reportProblem(file, ", line ", std::count(content.begin(), end, '\n') + 1, ": this is no JSON");
  } catch (const json::out_of_range&) {
    return reportProblem(file, ": a number is too large");
  }
  for (const auto& [name, value] : settings.items()) {
    if (ofAnUpdate && std::ranges::count(ofTheBuild, name)) continue;
    bool known = false, good = false;
    visitSettings(UtiltityTool, [&, &name = name, &value = value](std::string_view member, auto& setting) {
      if (member == name) {
        known = true;
        good = take(value, setting);
      }
    });
    if (!known) reportProblem(file, ": there is no setting called ", name);
    else if (!good) reportProblem(file, ": ", name, " has a value of the wrong kind");
  }
}

std::string below(const std::string& address, std::string_view path) {
  const bool whole = path.starts_with("http://") || path.starts_with("https://");
  return whole ? std::string(path) : address + std::string(path);
}

BuildSettings ofPackage;

void reportOpenServices(BuildSettings& settings) {
  visitSettings(settings, [](std::string_view name, const auto& value) {
    if constexpr (std::is_same_v<decltype(value), const std::string&>)
      if (value.starts_with("http://"))
        debugLog("others can read and change what is sent, since this address has no https: ", name);
  });
}

// Whether nobody but the operator can have written what the package's download host sends. In the practice world, there is nothing
// to steal.
bool isHostTrusted() {
  return ofPackage.downloadHost.empty() || isEncrypted(ofPackage.downloadHost) || ofPackage.practiceWorld();
}

// Applies the settings of the device last, so that they win. But players may be talked into copying somebody's file there. So it
// can't lead those of an operator's package to other services, only into the practice world.
void finish() {
  BuildSettings& settings = UtiltityTool;
  const BuildSettings shipped = settings;
  if (const auto content = readSaved("settings.json")) readSettings("settings.json", *content);
  if (!ofPackage.practiceWorld())
    for (std::string BuildSettings::* const address :
         {&BuildSettings::accountWebApi, &BuildSettings::statisticsService, &BuildSettings::statisticsServiceForTests,
          &BuildSettings::downloadHost, &BuildSettings::IOSserverListUrl, &BuildSettings::IOSserverListUrlGS,
          &BuildSettings::ANDROIDserverListUrl, &BuildSettings::WINDOWSserverListUrl, &BuildSettings::checkUrlDebug})
      if (!(settings.*address).empty()) settings.*address = shipped.*address;
  for (std::string* address :
       {&settings.accountWebApi, &settings.statisticsService, &settings.statisticsServiceForTests, &settings.downloadHost})
    if (!address->empty() && !address->ends_with('/')) *address += '/';
  if (!settings.practiceWorld()) reportOpenServices(settings);
  // A package already contains the updates up to its own version.
  if (Cell(settings.currentVersion) < settings.baseVersion) settings.currentVersion = std::to_string(settings.baseVersion);
}

}  // namespace

std::string BuildSettings::accountAddress(std::string_view path) const { return below(accountWebApi, path); }

std::string BuildSettings::statisticsAddress(std::string_view path) const {
  const bool forTests = sdk == "NOSDK" && !statisticsServiceForTests.empty();
  return below(forTests ? statisticsServiceForTests : statisticsService, path);
}

void readSettings() {
  if (const auto content = readFile("settings.json")) readSettings("res/settings.json", *content);
  ofPackage = UtiltityTool;
  finish();
}

void readUpdatedSettings(const std::string& content) {
  UtiltityTool = ofPackage;  // drops the settings of an earlier update
  // An update can change where players sign in. So its settings only count if nobody but the operator can have written them, and
  // they can't send the client to a download host of which that isn't true.
  if (isHostTrusted()) readSettings("an update's settings.json", content, /*ofAnUpdate=*/true);
  if (isEncrypted(ofPackage.downloadHost) && !isEncrypted(UtiltityTool.downloadHost))
    UtiltityTool.downloadHost = ofPackage.downloadHost;
  finish();
}
