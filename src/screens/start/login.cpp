/*
 * Shows the login screen, where the player agrees to the policy, chooses a server and enters it.
 * `start()` sends the player to the server and the screen waits: `loginRefused` frees the button
 * again, while `characterWanted` and `worldOpen` lead on to the creation of a hero or to the
 * loading screen. Ways out go through `leave()`, which plays the closing movement once and then
 * calls what comes next. Other screens reach the open page through the functions at the end, which
 * also cope with a closed one.
 */
#include "base/bridge.h"
#include "base/random.h"
#include "base/screen.h"
#include "base/settings.h"
#include "engine/sound.h"
#include "screens/start.h"
#include "screens/start/backdrop.h"
#include "screens/start/qr_login.h"
#include "state/notices.h"
#include "state/per_sign_in.h"
#include "state/server_list.h"

namespace {

constexpr Ink green{20, COLOR_RICH::Green}, paleGold{20, COLOR_RICH::PaleGold};

// Whether the theme has been played. It starts with the first login screen, and again after a logout.
PerSignIn<bool> themePlayed;

// A notice may be null when there is nothing to show; the player then gets a message instead.
void openNotice(NodeRef notice, int zOrder) {
  if (notice) PushUI(notice, zOrder);
  else PushMsg("暂无内容");
}

class Login : public Page {
 public:
  Login() : Page("游戏登陆") {
    preparePainting(*this);
    writeTitle(*this);
    if (!std::exchange(*themePlayed, true)) playMusic("res/Audio/main_theme.wav", true);
    write("agreement text", paleGold("我已阅读并同意") + green("用户协议") + paleGold("和") + green("隐私政策"));

    onTap("start", [this] { start(); });
    onTap("server", [this] {
      if (checkAgreement("，即可选择服务器")) PushUI(UI_SelectServer(), 1000);
    });
    onTap("account", [this] { switchAccount(); });
    onTap("notices", [] {
      if (getNotices().empty()) askForNotices();  // asks again, since the first answer may have been lost
      openNotice(UI_ShowNotice(), 1000);
    });
    onTap("privacy", [] { openNotice(UI_PrivacyPolicy(), 1111); });
    onTap("agreement", [] { openNotice(UI_PrivacyPolicy(), 1111); });
    onTap("age", [] { openNotice(UI_AgeAppropTips(), 1112); });
    onTap("agreed", [this] {
      Save_Local_Data(0, "PriPol", "1");
      agree(!agreed);
    });
    onTap("scan", scanQrCode);

    const bool android = UtiltityTool.targetPlatform == Platform::android;
    showIf(UtiltityTool.qrEnable && transVersion() >= 117, "scan");
    if (UtiltityTool.iosDebug || (android && bridge().ISHADSWITCHACC() == 0)) hide({"account"});
    if (UtiltityTool.iosDebug) {
      hide({"notices"});
      // The client itself never reads this value.
      Save_Local_Data(0, "loginStatus", "5494618321" + std::to_string(randomNumber(1, 100)));
    }

    // Whatever is saved counts as agreement. Without it the policy opens over this screen, and
    // notices don't open by themselves on this page.
    agree(!Load_Local_Data(0, "PriPol").empty());
    if (agreed)
      listen(noticesTold, [this] {
        // Once `next` is set the screen is sliding away, and a late answer must not open a window
        // over it.
        if (!next) PushUI(UI_ShowNotice(), 1000);
      });
    else PushUI(UI_PrivacyPolicy(), 1111);
    // Asked after the listener has been added, so that the answer can't come before it.
    askForNotices();

    listen(loginRefused, [this](int) {
      entering = false;
      update();
    });
    listen(serverListChanged, [this] { update(); });
    GetServerList();  // the answer leads to the first update()
  }

  // Draws the whole state anew from the server list and `entering`. It can be called at any time,
  // so handlers change the state first and then call it.
  void update() override {
    const ServerRecord* server = proposedServer();
    show({"chosen server"}, HAS_GET_SERVER_LIST);
    show({"fetching"}, !HAS_GET_SERVER_LIST);
    showIf(server, "server lamp");
    if (server) picture("server lamp", serverLamp(*server));
    write("server name", server ? plainText(server->name) : "请选择区服");
    enable({"server"}, HAS_GET_SERVER_LIST);
    grey("start", !HAS_GET_SERVER_LIST);
    // Comes after the line that greys the button by the server list, so that a list arriving while
    // the server still has to answer doesn't free the button.
    if (entering) enable({"start"}, false);
    write("start text", entering ? "正在进入..." : "开始游戏");
  }

  void agree(bool yes) {
    agreed = yes;
    picture("agreed", yes ? "res/UIEditor/Ostrel/chuangjue/gouxuan2.png" : "res/UIEditor/Ostrel/chuangjue/gouxuan1.png");
  }

  // Lets the buttons slide out, and then closes the screen and calls `afterwards`.
  void leave(std::function<void()> afterwards) {
    // A second call replaces the target but doesn't start the movement again. If the player
    // switches accounts and `worldOpen` comes within the second, the world wins. `afterwards` must
    // hold a function, since an empty one can't be called at the end.
    if (std::exchange(next, std::move(afterwards))) return;
    root().setEnabled(false);
    widget("side buttons")->run(moveBy(1, {150, 0}));
    widget("main buttons")->run(moveBy(1, {0, -300}));
    for (const Tag fading : std::initializer_list<Tag>{"logo", "main buttons", "legal"}) widget(fading)->run(fadeOut(0.5f));
    after(1, [this] {
      // Copied first, because `next` belongs to the page and closing may destroy it. What follows
      // is called last, when this screen has gone.
      const std::function<void()> then = next;
      close();
      then();
    });
  }

 private:
  // `purpose` ends the message's sentence, so it begins with a comma and says what agreeing makes
  // possible.
  bool checkAgreement(std::string_view purpose) {
    if (agreed) return true;
    PushMsg("阅读、同意并勾选下方" + markup(24, COLOR_RICH::BOrange, "服务协议") + markup(24, COLOR_RICH::White, purpose));
    return false;
  }

  void start() {
    if (!checkAgreement("，即可进入游戏")) return;
    const ServerRecord* server = proposedServer();
    if (!server) return tempPushMsg(root(), markup(22, COLOR_RICH::PaleGold, "请选择区服"), Align::centre);
    // If the attempt doesn't begin, `entering` stays false and the button remains usable.
    entering = enterServer(root(), *server);
    update();
  }

  // The connection is left at once, but the sign-in page opens when the movement has ended. On
  // Android the SDK is told without waiting for that.
  void switchAccount() {
    leaveGame();
    leave([] { PushUI(UI_LoginPCTest()); });
    if (UtiltityTool.targetPlatform == Platform::android) bridge().GAMETESTCHANGE();
  }

  bool agreed = false;
  bool entering = false;  // whether the game server still has to answer
  std::function<void()> next;
};

Slot<Login> page;

// The game server has let the player in.
const Listening newcomer = characterWanted.listen([] { CloseUI_Login([] { PushUI(UI_CreateHero()); }); });
// Called by the first loading screen when its bar is full and any opening animation has ended. The
// second one then waits until the hero and the map are there.
void arrive() {
  enterWorld();
  PushUI(UI_Loading({.kind = Journey::arriving}));
}
// Also serves a player who has just created a hero: the login screen is closed by then, so
// `CloseUI_Login()` opens the loading screen directly.
const Listening returned =
    worldOpen.listen([] { CloseUI_Login([] { PushUI(UI_Loading({.arrive = arrive, .kind = Journey::withBurst})); }); });

}  // namespace

NodeRef UI_Login() { return page.open(); }
// `next` is called in both cases: after the movement if the screen is open, otherwise before this
// returns.
void CloseUI_Login(std::function<void()> next) {
  if (page) page->leave(std::move(next));
  else next();
}
// Without an open login screen the tick is dropped; the next one goes by the saved "PriPol".
void g_setCheckState_Login(bool agreed) {
  if (page) page->agree(agreed);
}
