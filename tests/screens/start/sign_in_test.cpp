/*
 * Tests how an account comes into the client: typed by hand, from the window of the Windows SDK,
 * from the iOS controller or from the Android activity. For each platform a Bridge plays the
 * device. Its methods return prepared values or keep the client's callbacks, which the test calls
 * when it wants. An account that is accepted closes the sign-in and opens the login screen, and a
 * logout leads back. So signedIn() reads the account only while the login screen is open.
 */
#include "engine/log.h"
#include "start_client.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr int signInButton = 36868, accountField = 12365, zoneField = 36671, logo = 48485;

class SignIn : public StartClient {
 protected:
  void open() {
    PushUI(UI_LoginPCTest());
    pass(0.2f);
  }
  // Joins name, token and sign with spaces and gives nothing while the login screen isn't open.
  // Missing parts leave their spaces, so a name 77 alone becomes "77" with two spaces behind it.
  static std::string signedIn() {
    const LoginInfo& account = g_GetLoginInfo();
    return isOpen("Login") ? account.name + ' ' + account.token + ' ' + account.sign : "";
  }
};

TEST_F(SignIn, TakesATypedAccount) {
  open();
  // The field starts with an invented number. stoi throws if it holds none, which fails the test
  // as well.
  const int invented = std::stoi(text(accountField));
  EXPECT_TRUE(invented >= 1 && invented <= 999999);
  // Blanks alone are no account.
  shown(accountField)->find<Edit>(accountField)->write("  ");
  tap(signInButton);
  EXPECT_FALSE(isOpen("Login"));

  type(accountField, "阿龙");
  type(zoneField, "9");
  tap(signInButton);
  pass(0.2f);
  EXPECT_TRUE(isOpen("Login"));
  EXPECT_FALSE(isOpen("LoginPCTest"));
  EXPECT_EQ(g_GetLoginInfo().name, "阿龙");
  // Nobody typed a token, so the client has to make one.
  EXPECT_EQ(g_GetLoginInfo().token.size(), 32u);
  EXPECT_TRUE(reads("流光"));

  g_LogOutGame();
  EXPECT_EQ(text(accountField), "阿龙");
  EXPECT_EQ(text(zoneField), "9");
}

// starts and runs are the results of the two calls, data is what the window hands over, and
// records keeps the text of each initialisation.
struct Windows : Bridge {
  bool starts = true, runs = true;
  std::string data;
  std::vector<std::string> records;
  bool TolvekSDKinit(const std::string& record) override { return records.push_back(record), starts; }
  bool TV_SDKShowLogin(const std::string&) override { return runs; }
  std::string TV_GetShowLoginData() override { return data; }
};

TEST_F(SignIn, OpensTheSdksWindow) {
  Windows& device = use<Windows>(Platform::windows);
  UtiltityTool.sdkAppId = "12345";
  UtiltityTool.sdkAppVersion = "1.0.0";
  UtiltityTool.sdkGameName = "Harrowmark";
  UtiltityTool.sdkPacketId = "123456";
  UtiltityTool.sdkSignKey = "0123456789abcdef";

  device.starts = false;
  open();
  EXPECT_TRUE(reads("sdk初始化失败！请稍后再试一次"));
  EXPECT_FALSE(shows(accountField));
  device.starts = true;
  // The first tap repeats the failed initialisation, the second must not do it again. With the
  // attempt at the opening that makes two records.
  for (int again = 0; again < 2; ++again) {
    tap(signInButton);
    pass(0.2f);
  }
  const std::string record = R"({"appId":"12345","appVersion":"1.0.0","gameName":"Harrowmark","packetId":"123456",)"
                             R"("signKey":"0123456789abcdef"})";
  EXPECT_THAT(device.records, ElementsAre(record, record));

  // Without an openid, or when the window doesn't run, nobody is signed in. The openid may also be
  // a number. The areaid picks the server list: 5 leads to serverlist5.php, -1 to the list without
  // a number.
  const struct {
    bool runs;
    std::string data, signedIn, list;
  } cases[] = {
      {false, R"({"openid": "a", "areaid": "5"})", "", ""},
      {true, "", "", ""},
      {true, "[1]", "", ""},
      {true, R"({"areaid": "5"})", "", ""},
      {true, R"({"openid": "a", "areaid": "5", "token": "t", "sign": "s"})", "a t s", "VAndroidApi/serverlist5.php"},
      {true, R"({"openid": 77, "areaid": "-1"})", "77  ", "VAppleApi/serverlist.php"},
  };
  for (const auto& [runs, data, account, list] : cases) {
    device.runs = runs;
    device.data = data;
    requests.clear();
    tap(signInButton);
    pass(0.2f);
    EXPECT_EQ(signedIn(), account) << data;
    if (!list.empty()) {
      EXPECT_THAT(requests, Contains(UtiltityTool.accountWebApi + list));
    }
    // Leads back to the sign-in, so that an account of this round isn't read in the next.
    g_LogOutGame();
    pass(0.2f);
  }
}

// Nothing happens by itself here. The callbacks are only kept, so a test decides when the
// controller is ready or answers.
struct Ios : Bridge {
  std::function<void()> ready, loggedOut;
  Told signedIn;
  void gameInit(std::function<void()> told) override { ready = told; }
  void gameLogin(Told told) override { signedIn = told; }
  void gameOut(std::function<void()> told) override { loggedOut = told; }
};

TEST_F(SignIn, WaitsForTheIosController) {
  Ios& device = use<Ios>(Platform::iPhone);
  UtiltityTool.roleList = true;
  open();
  EXPECT_FALSE(shows(signInButton));
  device.ready();
  EXPECT_TRUE(shows(signInButton));
  // An object without an account and a text that is no JSON are both ignored, and the sign-in goes
  // on waiting.
  device.signedIn("{}");
  device.signedIn("?");
  EXPECT_EQ(signedIn(), "");

  // With roleList on, the roles are asked for before the server list. Their reply 3|5 goes into
  // that request as info=3%7C5.
  answers["RoleListRet"] = "3|5";
  device.signedIn(R"({"account": "a&b", "token": "t"})");
  pass(0.2f);
  EXPECT_EQ(signedIn(), "a&b t ");
  EXPECT_THAT(requests, Contains("https://statistics.test/GetInfo/RoleListRet.php? account=a%26b"));
  EXPECT_EQ(requests.back(), UtiltityTool.accountWebApi + "VAndroidApi/serverlist3.php?info=3%7C5");

  device.loggedOut();
  EXPECT_TRUE(isOpen("LoginPCTest"));
  EXPECT_FALSE(isOpen("Login"));
}

TEST_F(SignIn, KeepsAWithdrawnBuildOut) {
  Ios& device = use<Ios>(Platform::iPhone);
  UtiltityTool.baseVersion = 8;
  UtiltityTool.chatGroup = "4242";
  open();
  device.ready();
  device.signedIn(R"({"account": "a"})");
  EXPECT_TRUE(reads("4242"));
  // The controller has given a good account, and still no button may offer a way in. The player
  // only reads where to ask.
  for (const int button : {27444, 31795, 37140, signInButton}) EXPECT_FALSE(shows(button));
}

// state is what the activity reports about its SDK, asked counts the calls for its login window,
// and marks keeps the steps in their order.
struct Android : Bridge {
  int state = starting, asked = 0;
  std::vector<int> marks;
  int SDKINITMODE() override { return state; }
  void LOGINGAME() override { ++asked; }
  void MARK_POINT(int step) override { marks.push_back(step); }
};

TEST_F(SignIn, ChecksWhatTheAndroidActivityGives) {
  std::string log;
  // Collects the log of the whole test. At its end the token hush must not be found in it, though
  // it was sent to the service.
  watchLog([&](Severity, const std::string& line) { log += line + '\n'; });
  Android& device = use<Android>(Platform::android);
  open();
  EXPECT_TRUE(reads("SDK初始化中，请稍候"));
  device.state = -1;
  doInitSDK();
  EXPECT_TRUE(reads("网络初始化失败，请尝试重启游戏后再试！"));
  // The login window may only be asked for once the SDK is ready, neither while it starts nor
  // after it has failed.
  EXPECT_EQ(device.asked, 0);
  device.state = Bridge::ready;
  doInitSDK();
  EXPECT_EQ(device.asked, 1);

  // The text is name, cid, area, token and sign, joined by underscores. As the name may contain
  // some itself, the parts have to be counted from the end: a_b_20_3_hush_s is the name a_b. With
  // only four parts there is no name and no account.
  const struct {
    std::string given, checked, signedIn;
  } cases[] = {
      {"", "", ""},
      {"20_3_hush_s", "", ""},
      {"a_20_3_hush_s", "openid=a&token=hush&sign=s", "a hush s"},
      {"a_b_20_3_hush_s", "openid=a_b&token=hush&sign=s", "a_b hush s"},
  };
  for (const auto& [given, checked, account] : cases) {
    // Only the answer 1 lets the account in. An empty answer counts as a refusal, like 0.
    for (const char* answer : {"0", "", "1"}) {
      answers["verifyToken"] = answer;
      requests.clear();
      SDK_ANDROID_TOLVEK_LOGIN(given);
      pass(0.2f);
      const bool good = answer == std::string("1") && !account.empty();
      EXPECT_EQ(signedIn(), good ? account : "") << given << ' ' << answer;
      EXPECT_EQ(reads("账号校验失败！"), !good);
      if (!checked.empty()) {
        EXPECT_THAT(requests, Contains(UtiltityTool.accountWebApi + "VAndroidApi/verifyToken.php " + checked));
      }
      // Lets the failure message go before the next answer is tried.
      pass(3);
    }
    SDK_ANDROID_TOLVEK_LOGINOUT("");
    pass(0.5f);
    EXPECT_TRUE(isOpen("LoginPCTest"));
  }
  EXPECT_EQ(UtiltityTool.cid, 20);
  EXPECT_EQ(LOGIN_DATA.AreaID, "3");
  EXPECT_EQ(UtiltityTool.ANDROIDserverListUrl, "VAndroidApi/serverlist3.php");
  // Two accounts were accepted in the loop, yet each step is marked just once.
  EXPECT_THAT(device.marks, ElementsAre(6, 5, 7, 8));
  EXPECT_THAT(log, testing::Not(HasSubstr("hush")));
}

TEST_F(SignIn, TheLatestAccountCounts) {
  use<Android>(Platform::android);
  open();
  answers["verifyToken"] = "1";
  // No time passes between these two, so both checks are under way together. The answer for the
  // old account must not win.
  SDK_ANDROID_TOLVEK_LOGIN("old_20_3_t_s");
  SDK_ANDROID_TOLVEK_LOGIN("new_20_3_t_s");
  pass(0.2f);
  EXPECT_EQ(signedIn(), "new t s");
  EXPECT_FALSE(isOpen("LoginPCTest"));
  SDK_ANDROID_TOLVEK_LOGIN("other_20_3_t_s");  // the player changes the account in the SDK before he enters the game
  pass(0.2f);
  EXPECT_EQ(signedIn(), "other t s");

  worldOpen();  // the player is entering the world
  pass(3);
  // The same account again doesn't disturb the way into the world. A different one ends it and
  // leads to the login screen.
  for (const auto& [given, goesOn] : {std::pair("other_20_3_t_s", true), {"new_20_3_t_s", false}}) {
    SDK_ANDROID_TOLVEK_LOGIN(given);
    pass(0.2f);
    EXPECT_EQ(isOpen("Loading"), goesOn) << given;
    EXPECT_EQ(isOpen("Login"), !goesOn) << given;
  }
}

TEST_F(SignIn, AnAccountCountsFromItsCheckUntilItLeaves) {
  use<Android>(Platform::android);
  open();
  // The second account is refused, so its cid 21 and area 4 must not replace the 20 and 3 of the
  // good one.
  for (const auto& [given, answer] : {std::pair("good_20_3_t_s", "1"), {"stolen_21_4_t_s", "0"}}) {
    answers["verifyToken"] = answer;
    SDK_ANDROID_TOLVEK_LOGIN(given);
    pass(0.2f);
    EXPECT_EQ(signedIn(), "good t s");
    EXPECT_EQ(LOGIN_DATA.AreaID, "3") << "payments and gift codes go there";
    EXPECT_EQ(UtiltityTool.cid, 20);
  }
  answers["verifyToken"] = "1";
  SDK_ANDROID_TOLVEK_LOGIN("gone_20_3_t_s");
  // The answer still comes and is favourable, but the player has left, so it must neither sign him
  // in nor change the account.
  SDK_ANDROID_TOLVEK_LOGINOUT("");  // before the service has answered
  pass(0.5f);
  EXPECT_TRUE(isOpen("LoginPCTest"));
  EXPECT_EQ(g_GetLoginInfo().name, "good");

  Ios& device = use<Ios>(Platform::iPhone);
  UtiltityTool.roleList = true;
  findScreen("LoginPCTest")->close();
  // The screen is opened anew because the new device only gets its callbacks when a sign-in opens.
  open();
  device.ready();
  device.signedIn(R"({"account": "gone"})");
  // The request for the roles, which roleList causes, is still open at this moment. Its reply must
  // not open the login screen.
  device.loggedOut();
  pass(0.5f);
  EXPECT_TRUE(isOpen("LoginPCTest"));
  EXPECT_FALSE(isOpen("Login"));
}

TEST_F(SignIn, TapsOnTheLogoMakeATester) {
  open();
  // The mode changes with the last of these taps and not before. One tap more switches it off
  // again.
  for (int taps = 0; taps < UtiltityTool.testerTaps; ++taps) {
    EXPECT_FALSE(UtiltityTool.testerMode());
    tap(logo);
  }
  EXPECT_TRUE(UtiltityTool.testerMode());
  tap(logo);
  EXPECT_FALSE(UtiltityTool.testerMode());

  // A saved 1 makes a tester as well, without any taps, once the sign-in has opened again.
  Save_Local_Data(0, "cheatMode", "1");
  g_LogOutGame();
  EXPECT_TRUE(UtiltityTool.testerMode());
}

}  // namespace
