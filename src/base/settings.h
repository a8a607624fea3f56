// What an operator sets when a client is built for a channel or a store. Every member can stand in
// `res/settings.json` and, on a developer's device, in `settings.json` in the writable folder. Left as they
// are, they make a Windows test build that needs no server. An update may bring others than the package has.
#pragma once
#include <string>
#include <string_view>

enum class Platform { windows, android, iPhone, iPad };

struct BuildSettings {
  // Which build this is. Updates change the name alone.
  Platform targetPlatform = Platform::windows;
  std::string sdk = "NOSDK";           // "NOSDK" test build, "6083" channel build, "tolvek" publisher's build
  int cid = 0;                         // channel; the sign-in may set another
  int baseVersion = 700;               // of the installed package
  std::string currentVersion = "700";  // after updates; at least the one above
  int nativeVersion = 120;             // of what updates don't change
  std::string appName = "Harrowmark";  // the title that players see
  std::string iosAppId;      // in the store
  std::string xcodeVersion;  // version that the store knows it by

  // What it offers.
  bool iosDebug = false;      // the store is reviewing it: paid and download entries are hidden
  bool androidDebug = false;  // Android keeps the server list below, whatever the account's area
  bool qrEnable = false;      // login by QR code
  bool ablePatch = false;     // optional resource packs
  bool roleList = false;      // iOS: the server list is chosen by where the account has roles

  // Taps on the login screen's logo, and how many of them turn this into a tester's client.
  int cheatMode = 0;
  int testerTaps = 12;
  std::string gmAccessCode;  // a secret; without one no tester can run an action by its name
  bool testerMode() const { return cheatMode == testerTaps; }

  // The operator's web services; each address ends in "/".
  std::string accountWebApi;  // without one, the client plays in its practice world
  std::string statisticsService;
  std::string downloadHost;  // of optional resource packs
  std::string statisticsServiceForTests;  // if set, in its place while `sdk` is "NOSDK"
  bool practiceWorld() const { return accountWebApi.empty(); }
  // The whole address of something that the service offers. An address that is whole already stays as it is.
  std::string accountAddress(std::string_view path) const;
  std::string statisticsAddress(std::string_view path) const;

  // Server lists: below the account web API, or whole addresses. The sign-in sets that of the account's area.
  std::string IOSserverListUrl = "VAppleApi/serverlist.php";
  std::string IOSserverListUrlGS = "VAppleApi/serverlist.php";  // while the store is reviewing the build
  std::string ANDROIDserverListUrl = "VAndroidApi/serverlist0.php";
  std::string WINDOWSserverListUrl = "VAndroidApi/serverlist0.php";
  std::string checkUrlDebug;  // whole address of the list of builds in review, which needn't be up to date

  // What the publisher's SDK asks for when it starts.
  std::string sdkAppId;         // 5 digits
  std::string sdkAppIdAndroid;  // 5 digits; also goes into a login by QR code
  std::string sdkAppVersion;    // three numbers: 1.0.0
  std::string sdkGameName;
  std::string sdkPacketId;  // 6 digits
  std::string sdkSignKey;   // 16 letters and digits; a secret, never shown or logged

  // The publishing notice of the login screens.
  std::string rightsHolder = "测试版本";
  std::string publishingUnit = "测试版本";
  std::string approvalNumber = "测试版本";
  std::string publicationNumber = "测试版本";
  std::string softwareRegistration = "测试版本";

  // The operator's time zone. His tables' dates and hours hold there, and all clocks show it.
  double hoursEastOfGreenwich = 8;

  // What else is particular to an edition.
  std::string chatGroup;         // number of the official chat group, for players of a withdrawn build
  std::string superMemberContact;  // whom those who have recharged most can turn to
  int superMemberBadges = 10'000;  // recharge badges that make a super member
  std::string slowFramesWord, fastFramesWord;  // typed into the search for stalls: 30 or 60 frames a second
  std::string reviewAccount;     // the store's reviewers are signed in as this one
  bool torches = true;           // flames burn beside the login
  bool openingAnimation = true;  // after loading, before the world is shown
  bool lowerLogo = false;        // the login's logo stands at (198, 339)
};

extern BuildSettings UtiltityTool;

// Called once, at the start of the client.
void readSettings();
// Lays those of an update over the package's. The device's own stay above both.
void readUpdatedSettings(const std::string& content);

inline int transVersion() { return UtiltityTool.nativeVersion; }
