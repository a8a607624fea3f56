// What an operator sets for a channel or a store. Every member can be set in `res/settings.json`, by an update, and on a
// developer's device in `settings.json` in the writable folder; the later ones win, except for addresses on the devices of an
// operator's players. The defaults make a Windows test build that needs no server.
#pragma once
#include <string>
#include <string_view>

enum class Platform { windows, android, iPhone, iPad };

struct BuildSettings {
  // Which build this is. The settings of an update can change only `appName` among these; installing it changes `currentVersion`.
  Platform targetPlatform = Platform::windows;
  std::string sdk = "NOSDK";           // "NOSDK" test build, "6083" channel build, "tolvek" publisher's build
  int cid = 0;                         // channel; the sign-in may set another
  int baseVersion = 700;               // of the installed package
  std::string currentVersion = "700";  // after updates; at least the one above
  int nativeVersion = 120;             // of the program itself, which updates don't change
  std::string appName = "Harrowmark";  // the title that players see
  std::string iosAppId;                // the app's id in the store
  std::string xcodeVersion;            // the version that the store lists

  // Features of the build.
  bool iosDebug = false;      // the store is reviewing the build: payment and download buttons are hidden
  bool androidDebug = false;  // Android uses the server list below even if the account's area has another one
  bool qrEnable = false;      // login by QR code
  bool ablePatch = false;     // optional resource packs
  bool roleList = false;      // iOS: the server list depends on where the account has characters

  // Taps counted on the login screen's logo, and how many of them turn on the tester's functions.
  int cheatMode = 0;
  int testerTaps = 12;
  std::string gmAccessCode;  // a secret that testers type to run an action by its name; empty: nobody can
  bool testerMode() const { return cheatMode == testerTaps; }

  // The operator's web services; each address ends in "/".
  std::string accountWebApi;  // empty: the client plays in its practice world
  std::string statisticsService;
  std::string downloadHost;               // of optional resource packs
  std::string statisticsServiceForTests;  // replaces statisticsService while `sdk` is "NOSDK"
  bool practiceWorld() const { return accountWebApi.empty(); }
  // The full address of a path on the service. A full address is returned unchanged.
  std::string accountAddress(std::string_view path) const;
  std::string statisticsAddress(std::string_view path) const;

  // Server lists: paths on the account web API, or full addresses. Signing in replaces them by the list of the account's area.
  std::string IOSserverListUrl = "VAppleApi/serverlist.php";
  std::string IOSserverListUrlGS = "VAppleApi/serverlist.php";  // while the store is reviewing the build
  std::string ANDROIDserverListUrl = "VAndroidApi/serverlist0.php";
  std::string WINDOWSserverListUrl = "VAndroidApi/serverlist0.php";
  std::string checkUrlDebug;  // full address of the list of builds under review; these aren't asked to update

  // Passed to the publisher's SDK when it starts.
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

  // The operator's time zone. Dates and hours in tables are meant in it, and all clocks on screen show it.
  double hoursEastOfGreenwich = 8;

  // Other differences between editions.
  std::string chatGroup;                       // number of the official chat group, shown to players of a withdrawn build
  std::string superMemberContact;              // contact for super members
  int superMemberBadges = 10'000;              // recharge badges that make a super member
  std::string slowFramesWord, fastFramesWord;  // typed into the stall search, they limit the client to 30 or 60 frames a second
  std::string reviewAccount;                   // the store's reviewers are signed in with this account
  bool torches = true;                         // flames burn beside the login
  bool openingAnimation = true;                // played after loading, before the world appears
  bool lowerLogo = false;                      // puts the login screen's logo at (198, 339)
};

extern BuildSettings UtiltityTool;

// Called once, when the client starts.
void readSettings();
// Applies the settings of an update over those of the package. Those on the device still come last.
void readUpdatedSettings(const std::string& content);

inline int transVersion() { return UtiltityTool.nativeVersion; }
