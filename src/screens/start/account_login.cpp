/*
 * Signs the player in on four roads: a typed account, or the publisher's SDK on Windows, iOS or
 * Android. `road()` picks one from the platform and the build settings, and the page's
 * `startSdk()` and `startSignIn()` branch on it. The SDK's answers lead to `enter()`, which stores
 * the account and opens the login screen. On iOS and Android they arrive through callbacks outside
 * the page, which also work while it is closed. `accountsGiven` is shared by these callbacks, so
 * that a slow answer about an earlier account is dropped.
 */
#include <set>

#include "base/bridge.h"
#include "base/random.h"
#include "base/record.h"
#include "base/screen.h"
#include "base/settings.h"
#include "engine/edit.h"
#include "engine/http.h"
#include "engine/log.h"
#include "screens/dialogs.h"
#include "screens/start.h"
#include "screens/start/backdrop.h"
#include "state/server_list.h"
#include "state/session.h"

namespace {

// A platform that is neither Android nor Windows takes the iOS road. The setting "NOSDK" is only
// looked at on Windows, where it turns the SDK off and shows the fields for typing.
enum class Road { typed, windows, ios, android };
Road road() {
  if (UtiltityTool.targetPlatform == Platform::android) return Road::android;
  if (UtiltityTool.targetPlatform != Platform::windows) return Road::ios;
  return UtiltityTool.sdk == "NOSDK" ? Road::typed : Road::windows;
}

// Steps of the sign-in that are reported to the operator on Android. Each step but the failure is only reported once per start.
enum Step { sdkReady = 5, sdkFailed, accountAsked, accountGiven };
// The insertion comes first in the condition, so a step is remembered even when `sdkFailed` would
// be reported anyway. The set lives as long as the process, not as long as a page.
void mark(Step step) {
  static std::set<Step> marked;
  if (marked.insert(step).second || step == sdkFailed) bridge().MARK_POINT(step);
}

// The result of a sign-in, which the Android activity gives as "<open id>_<channel>_<area>_<token>_<sign>". The open id may
// contain "_" itself.
struct AndroidAccount {
  // These are views into the text given to the constructor. Copy them before that text goes away,
  // for example before a request is sent.
  std::string_view openId, channel, area, token, sign;

  // Cuts fields off the right end, since the open id may contain the separator. "a_b_7_2_tok_sig"
  // gives sign "sig", token "tok", area "2" and channel "7", and leaves "a_b" as the open id.
  explicit AndroidAccount(std::string_view text) : openId(text) {
    for (std::string_view* field : {&sign, &token, &area, &channel}) {
      const std::size_t at = openId.rfind('_');
      *field = at == openId.npos ? "" : openId.substr(at + 1);
      // With fewer than four separators the open id ends up empty. "x_y" gives sign "y", then no
      // "_" is found in "x" and the open id is cleared. The listener below takes an empty open id
      // as a failed sign-in.
      openId = at == openId.npos ? "" : openId.substr(0, at);
    }
  }
};

// Counts the accounts that the SDK has given or taken back. It may give another one at any time, even while the player is in the
// world. The last one counts, so answers about earlier ones are ignored.
int accountsGiven = 0;

void enter(const LoginInfo&);
void takeIos(const Record&);

// On iOS the start button stays hidden until the SDK has started. On the other roads a tap on it
// begins or repeats the sign-in.
class LoginPCTest : public SignInPage {
 public:
  LoginPCTest() : SignInPage("账号登录") {
    if (Load_Local_Data(0, "cheatMode") == "1") UtiltityTool.cheatMode = UtiltityTool.testerTaps;
    preparePainting(*this);
    writeTitle(*this);
    showIf(!UtiltityTool.iosDebug, "logo");
    write("start text", "开始游戏");
    showIf(road() == Road::typed, "typed fields");
    showIf(road() != Road::ios, "start");
    if (road() == Road::typed) fillFields();

    onTap("logo", [] { ++UtiltityTool.cheatMode; });
    onTap("start", [this] { startSignIn(); });
    listen(doInitSDK, [this] { startSignIn(); });
    after(0.1, [this] { startSdk(); });  // after the first frame, so that the player sees the page
  }

 private:
  // Proposes the account and zone of the last sign-in. Without a saved account, a random number
  // from 1 to 999999 serves as the name.
  void fillFields() {
    const std::string last = Load_Local_Data(0, "account");
    widget<Edit>("account")->write(last.empty() ? std::to_string(randomNumber(1, 999999)) : last);
    widget<Edit>("zone")->write(Load_Local_Data(0, "ServerChoice"));
  }

  // Typed accounts and iOS fetch the server list here. On Windows and Android its address can
  // depend on the account's area, so it is set once the account is known.
  void startSdk() {
    switch (road()) {
      case Road::typed: return GetServerList();
      case Road::windows: startWindows(); return;
      case Road::ios: return startIos();
      case Road::android: return startSignIn();
    }
  }

  // Can run several times on one page: after a tap, after `doInitSDK`, or when the SDK has
  // started. The roads therefore check the SDK's state again where they need it.
  void startSignIn() {
    switch (road()) {
      case Road::typed: return takeTyped();
      case Road::windows: return askWindows();
      case Road::ios: return askIos();
      case Road::android: return askAndroid();
    }
  }

  // --- A typed account
  void takeTyped() {
    // A name that is empty or has nothing but spaces is refused. The field is cleared first so
    // that the hint has room to show. Other names are used as typed, with their spaces.
    const Ref<Edit> field = widget<Edit>("account");
    const std::string name = field->text();
    if (name.find_first_not_of(' ') == name.npos) {
      field->write("");
      return field->setHint("输入非法");
    }
    // Only a positive zone is saved, so the substitute 3 never replaces an earlier choice. Zone 12
    // is used and saved; zone 0 uses 3 and saves nothing.
    const int zone = Cell(widget<Edit>("zone")->text());
    LOGIN_DATA.pc_cachezoneid = zone > 0 ? zone : 3;
    if (zone > 0) Save_Local_Data(0, "ServerChoice", std::to_string(zone));
    const LoginInfo account = typedAccount(name);
    if (account.token.empty()) return PushMsg("无法保存账号，请检查存储空间！");
    enter(account);
  }

  // --- Windows with the publisher's SDK
  // Starts the SDK unless it has started. Returns whether it has; if not, the next tap tries again.
  bool startWindows() {
    // Static, so a successful start also counts for pages opened later. A failed start leaves it
    // false, which is what allows the next attempt.
    static bool started = false;
    const BuildSettings& build = UtiltityTool;
    if (!started)
      started = bridge().TolvekSDKinit(writeRecord({{"appId", build.sdkAppId},
                                                    {"appVersion", build.sdkAppVersion},
                                                    {"gameName", build.sdkGameName},
                                                    {"packetId", build.sdkPacketId},
                                                    {"signKey", build.sdkSignKey}}));
    if (!started) {
      debugLog("the publisher's sign-in doesn't start");
      PushMsg("sdk初始化失败！请稍后再试一次");
    }
    return started;
  }

  void askWindows() {
    if (!startWindows()) return;
    // The argument is the time in whole units followed directly by random digits: 1700000000 and
    // 42 give "170000000042".
    const auto now = static_cast<std::int64_t>(systemTime());
    if (!bridge().TV_SDKShowLogin(std::to_string(now) + std::to_string(randomNumber(1, 987654)))) return;
    const Record account = readRecord(bridge().TV_GetShowLoginData());
    if (account["openid"].empty()) return debugLog("the publisher's sign-in has given no account");
    // The area and the address of its server list must be set before `enter()`, because the login
    // screen asks for the list while it is being built.
    LOGIN_DATA.AreaID = account["areaid"];
    UtiltityTool.WINDOWSserverListUrl = serverListOfArea(LOGIN_DATA.AreaID);
    enter({account["openid"], account["token"], account["sign"]});
  }

  // --- iOS
  void startIos() {
    // A reference, not a copy, since the correction below must reach the shared settings. Changing
    // `sdk` also makes the condition false from then on, so the remark is added to the name once.
    // The address is corrected before the list is fetched.
    BuildSettings& build = UtiltityTool;
    // Early packages have the wrong channel in their settings.
    if (build.baseVersion < 95 && build.sdk == "6083" && !bridge().RunCMAPI()) {
      build.sdk = "tolvek";
      build.IOSserverListUrl = serverListOfArea("-1");
      build.appName += "*错打为6083 已纠正";
    }
    GetServerList();
    bridge().gameInit(whileOpen([this] {
      show({"start"});
      startSignIn();
    }));
  }

  void askIos() {
    // Neither callback captures the page. The SDK can therefore give or withdraw an account after
    // the page has closed.
    bridge().gameLogin([](const std::string& record) { takeIos(readRecord(record)); });
    bridge().gameOut([] {
      // Raising the number makes a request for the withdrawn account's roles end without signing
      // it in.
      ++accountsGiven;
      PushMsg("您已成功注销");
      g_LogOutGame();
    });
  }

  // --- Android
  void askAndroid() {
    // While the SDK is still starting, the player just gets a message; `doInitSDK` brings the
    // sign-in back here. Once it is ready, the account arrives through the `android` listener
    // below.
    const int state = bridge().SDKINITMODE();
    if (state == Bridge::starting) return PushMsg("SDK初始化中，请稍候");
    if (state != Bridge::ready) {
      mark(sdkFailed);
      debugLog("the publisher's sign-in doesn't start");
      return PushMsg("网络初始化失败，请尝试重启游戏后再试！");
    }
    mark(sdkReady);
    mark(accountAsked);
    bridge().LOGINGAME();
  }
};

Slot<LoginPCTest> page;

// Signs an account in. If it is another account than before, the old one is logged out first, even in the world. The same account
// goes on as it is.
void enter(const LoginInfo& account) {
  // Compared before `signIn()`, which gets the new account.
  const bool isAnother = account.name != g_GetLoginInfo().name;
  Save_Local_Data(0, "account", account.name);
  signIn(account);
  // Without an open page, another account means that somebody else was signed in, so the old one
  // is logged out. The page is tested again afterwards: if the logout has opened it, the login
  // screen follows here.
  if (isAnother && !page) g_LogOutGame();
  if (!page) return;
  PushUI(UI_Login(), 999);
  page.close();
}

// --- Accounts from the SDK

void refuseWithdrawnBuild() {
  const NodeRef notice = UI_CommonTipBox(
      "1月20日 10:00 开启\n官方QQ群：" + markup(26, COLOR_RICH::Green, 11, UtiltityTool.chatGroup), {.align = Align::centre});
  // Without its buttons the notice offers no way on, and the page behind it is hidden too.
  for (const Tag button : std::initializer_list<Tag>{"close", "no", "yes"}) notice->find(button)->setVisible(false);
  PushUI(notice);
  page.root()->setVisible(false);
}

// Builds from 633 with `roleList` first ask for the player's roles, which may give another server
// list. An empty list keeps the present address, and the sign-in goes on either way.
void takeIos(const Record& record) {
  const BuildSettings& build = UtiltityTool;
  // Not const, because a debug build may put the review account's name in place of the SDK's.
  LoginInfo account{record["account"], record["token"], record["sign"]};
  if (account.name.empty()) return debugLog("the publisher's sign-in has given no account");
  if (build.iosDebug && !build.reviewAccount.empty()) account.name = build.reviewAccount;
  if (build.baseVersion < 9) return refuseWithdrawnBuild();
  if (build.baseVersion < 633 || !build.roleList) return enter(account);
  httpPost(build.statisticsAddress("GetInfo/RoleListRet.php?"), formBody({{"account", account.name}}),
           [account, given = ++accountsGiven](const std::string& areas) {
             if (given != accountsGiven) return;
             if (const std::string list = serverListOfRoles(areas); !list.empty()) UtiltityTool.IOSserverListUrl = list;
             enter(account);
           });
}

// The SDK's answer is checked by the account service before it counts. Exactly "1" accepts it;
// another answer, or none, gives the player a message and changes no setting.
const Listening android = SDK_ANDROID_TOLVEK_LOGIN.listen([](const std::string& text) {
  mark(accountGiven);
  const AndroidAccount given(text);
  if (given.openId.empty()) {
    debugLog("the publisher's sign-in has given no account");
    return PushMsg("账号校验失败！");
  }
  // Copies the fields out of the views, since the service's answer comes after `text` has gone.
  // The captures of the channel and the area do the same.
  const LoginInfo account{std::string(given.openId), std::string(given.token), std::string(given.sign)};
  httpPost(UtiltityTool.accountAddress("VAndroidApi/verifyToken.php"),
           formBody({{"openid", account.name}, {"token", account.token}, {"sign", account.sign}}),
           [account, channel = std::string(given.channel), area = std::string(given.area),
            number = ++accountsGiven](const std::string& answer) {
             // If a second account comes while the first is being checked, the first holds 1 and
             // the counter says 2, so the first answer is ignored.
             if (number != accountsGiven) return;
             if (answer != "1") {
               debugLog("the account service doesn't accept the publisher's sign-in");
               return PushMsg("账号校验失败！");
             }
             UtiltityTool.cid = Cell(channel);
             LOGIN_DATA.AreaID = area;
             // A debug build keeps the address from its settings. The area and address come before
             // `GetServerList()`, which needs them.
             if (!UtiltityTool.androidDebug) UtiltityTool.ANDROIDserverListUrl = serverListOfArea(area);
             GetServerList();
             enter(account);
           });
});

Timer loggingOut;
// The number goes up at once rather than after the 0.2 seconds, so that a check ending in between
// can't sign the old account in again.
const Listening loggedOut = SDK_ANDROID_TOLVEK_LOGINOUT.listen([](const std::string&) {
  ++accountsGiven;
  loggingOut = after(0.2, [] { g_LogOutGame(); });
});

}  // namespace

NodeRef UI_LoginPCTest() { return page.open(); }
