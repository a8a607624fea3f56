/*
 * Writes small settings files into a folder of the test's own, reads them, and looks at the global
 * settings and at the problems reported. Three sources lie over each other: the package's file,
 * the latest update's text, and the device's file under saved/. In general the device wins over
 * the update and the update over the package. The addresses of services are the exception, and
 * several tests are about who may change them.
 */
#include "base/settings.h"

#include <gmock/gmock.h>

#include "own_files.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(Settings, OfTheDeviceStandAboveThoseOfTheBuild) {
  OwnFiles files;
  files.write("settings.json", R"({
    // comments are welcome
    "targetPlatform": "iPad", "sdk": "tolvek", "cid": 1181, "torches": false,
    "accountWebApi": "https://a.example/", "statisticsService": "https://s.example/"})");
  files.write("saved/settings.json", R"({"cid": 7})");
  // Before anything is read no account service is set, which makes it a practice world. The
  // address in the file ends that.
  EXPECT_TRUE(UtiltityTool.practiceWorld());
  readSettings();
  EXPECT_THAT(files.problems, IsEmpty());
  EXPECT_EQ(UtiltityTool.targetPlatform, Platform::iPad);
  EXPECT_EQ(UtiltityTool.cid, 7);
  EXPECT_FALSE(UtiltityTool.torches);
  EXPECT_FALSE(UtiltityTool.practiceWorld());
  // A relative path is put behind the service's address. An address that is complete, as in the
  // next line, stays as it is.
  EXPECT_EQ(UtiltityTool.accountAddress(UtiltityTool.IOSserverListUrl), "https://a.example/VAppleApi/serverlist.php");
  EXPECT_EQ(UtiltityTool.accountAddress("http://b.example/list"), "http://b.example/list");
  EXPECT_EQ(UtiltityTool.statisticsAddress("GetInfo/x.php?"), "https://s.example/GetInfo/x.php?");
}

TEST(Settings, OfTheStatisticsServiceCountInATestBuildToo) {
  OwnFiles files;
  files.write("settings.json", R"({"accountWebApi": "https://a.example/", "statisticsService": "https://s.example"})");
  readSettings();  // the client adds the "/" that is missing at the end of an address
  EXPECT_EQ(UtiltityTool.statisticsAddress("x"), "https://s.example/x");
  UtiltityTool.statisticsServiceForTests = "https://t.example/";
  // The tests' own service wins over the one from the file as soon as it is set.
  EXPECT_EQ(UtiltityTool.statisticsAddress("x"), "https://t.example/x");
}

TEST(Settings, WrongOnesKeepTheirDefaultsAndTheirSecrets) {
  OwnFiles files;
  files.write("settings.json", R"({"sdkSignKey": 1234567890123456, "cid": 1.5, "targetPlatform": "Amiga",
                                    "torches": 0, "baseVersion": 9, "typo": "x"})");
  // The colon is missing after cid, on the third line. The problem names the file and the line but
  // not the text, because the secret stands right above.
  files.write("saved/settings.json", "{\n\"sdkSignKey\": \"secret\",\n\"cid\" 5}");
  readSettings();
  readUpdatedSettings(R"({"cid": 1e999})");
  // Neither 1.5 nor 1e999 is taken, so the default remains, while the valid baseVersion beside
  // them counts.
  EXPECT_EQ(UtiltityTool.cid, 0);
  EXPECT_EQ(UtiltityTool.targetPlatform, Platform::windows);
  EXPECT_EQ(UtiltityTool.baseVersion, 9);
  // The last problem appears twice because reading an update's settings reads the device's file
  // again, to lay it over them.
  EXPECT_THAT(files.problems,
              ElementsAre("res/settings.json: cid has a value of the wrong kind",
                          "res/settings.json: sdkSignKey has a value of the wrong kind",
                          "res/settings.json: targetPlatform has a value of the wrong kind",
                          "res/settings.json: torches has a value of the wrong kind",
                          "res/settings.json: there is no setting called typo", "settings.json, line 3: this is no JSON",
                          "an update's settings.json: a number is too large", "settings.json, line 3: this is no JSON"));
}

TEST(Settings, OfAnUpdateLieOverThePackagesAndMakeNoOtherBuild) {
  OwnFiles files;
  files.write("settings.json", R"({"accountWebApi": "https://a.example/", "rightsHolder": "甲", "baseVersion": 702})");
  files.write("saved/settings.json", R"({"chatGroup": "7"})");
  readSettings();
  EXPECT_EQ(UtiltityTool.currentVersion, "702") << "the package holds what updates had brought";
  readUpdatedSettings(R"({"accountWebApi": "https://b.example", "chatGroup": "8", "baseVersion": 703, "sdk": "tolvek"})");
  EXPECT_EQ(UtiltityTool.accountAddress("x"), "https://b.example/x");
  EXPECT_EQ(UtiltityTool.rightsHolder, "甲");
  EXPECT_EQ(UtiltityTool.chatGroup, "7") << "the device's own";
  // What describes the build itself, its base version and its SDK, can't come from an update.
  EXPECT_EQ(UtiltityTool.baseVersion, 702);
  EXPECT_EQ(UtiltityTool.sdk, "NOSDK");
  // This update doesn't name the account service, so the package's address returns instead of the
  // one from the update before.
  readUpdatedSettings(R"({"rightsHolder": "乙"})");
  EXPECT_EQ(UtiltityTool.accountAddress("x"), "https://a.example/x") << "the latest update's stand alone";
  EXPECT_THAT(files.problems, IsEmpty());
}

// Without https, whoever controls a network on the way can write an update.
TEST(Settings, WhereToSignInIsForTheOperatorAloneToChange) {
  OwnFiles files;
  // An update may move the account service if its files come over https, as in the second row, or
  // if the package names none, as in the third. In the first row the package has an address and
  // the update came over http, so the address stays.
  const struct {
    const char *account, *host, *afterwards;
  } cases[] = {{"https://a.example/", "http://files.example/", "https://a.example/"},
               {"https://a.example/", "https://files.example/", "https://b.example/"},
               {"", "http://files.example/", "https://b.example/"}};
  for (const auto& [account, host, afterwards] : cases) {
    files.write("settings.json", R"({"accountWebApi": ")" + std::string(account) + R"(", "downloadHost": ")" + host + "\"}");
    // Back to the defaults, so that no row sees what the one before has left.
    UtiltityTool = {};
    readSettings();
    readUpdatedSettings(R"({"accountWebApi": "https://b.example/", "downloadHost": "http://files.example/"})");
    EXPECT_EQ(UtiltityTool.accountWebApi, afterwards) << account << ' ' << host;
    // The second row shows it: the package's https host stays, although the update names one with
    // http.
    EXPECT_EQ(UtiltityTool.downloadHost, host);
  }
}

// Players may be talked into copying a file into the client's folder.
TEST(Settings, OfTheDeviceSendNobodyToOtherServicesThanThePackages) {
  OwnFiles files;
  // The device may fill in an address that the package leaves empty, and may empty one that is
  // there, but can't replace it by another.
  const struct {
    const char *package, *device, *afterwards;
  } cases[] = {{"", "https://b.example/", "https://b.example/"},
               {"https://a.example/", "https://b.example/", "https://a.example/"},
               {"https://a.example/", "", ""}};
  for (const auto& [package, device, afterwards] : cases) {
    files.write("settings.json", R"({"accountWebApi": ")" + std::string(package) + R"(", "WINDOWSserverListUrl": "servers"})");
    files.write("saved/settings.json",
                R"({"accountWebApi": ")" + std::string(device) + R"(", "WINDOWSserverListUrl": "https://b.example/servers"})");
    UtiltityTool = {};
    readSettings();
    // Even an empty update makes the client lay the files over each other again, and the rule has
    // to hold after that, too.
    readUpdatedSettings("{}");
    EXPECT_EQ(UtiltityTool.accountWebApi, afterwards) << package << ' ' << device;
    // If the package names a service, its own relative path counts and the device's complete
    // address is ignored. So the third row, whose service has been emptied, yields just "servers".
    EXPECT_EQ(UtiltityTool.accountAddress(UtiltityTool.WINDOWSserverListUrl),
              *package ? std::string(afterwards) + "servers" : "https://b.example/servers");
  }
}

TEST(Settings, ThatShipAreSound) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  readSettings();
  EXPECT_THAT(files.problems, IsEmpty());
}

}  // namespace
