/*
 * Tests the login screen, from the agreement and the server list to the moment the server knows
 * the player. The tests save the agreement and the last server as local data, put the web's
 * replies into answers and then open the screen. What follows a tap is read from the screen, from
 * requests or from a local server's end of the stream. Replies take time, so a check made before
 * pass() sees the state in which the client still waits.
 */
#include "engine/sound.h"
#include "engine/stream.h"
#include "screens/dialogs.h"
#include "screens/kit/link_action.h"
#include "start_client.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr Tag startButton = "start", serverButton = "server", accountButton = "account", agreement = "agreed", closeNotice = "ok";
constexpr Tag qrButton = "scan";

// Set by the action of link, which is made before the tests run and so can't reach a fixture's
// members.
bool followed = false;
const LinkAction link{"登录测试", [](auto&) { followed = true; }};

class Login : public StartClient {
 protected:
  // The & in the name shows whether it is escaped in a request, where it has to become %26.
  Login() { signIn({"a&b", "token", "sign"}); }
  void open() {
    PushUI(UI_Login(), 999);
    pass(0.1f);
  }
  void openAgreed() {
    Save_Local_Data(0, "PriPol", "1");
    open();
  }
};

TEST_F(Login, AsksForTheAgreementAtTheFirstStart) {
  constexpr Tag refuse = "refuse", stay = "yes";
  answers["PrivacyPolicy.txt"] = "</F01,20,255-255-255-255,noneF/></S登录测试-我们尊重您的隐私，点击这里即可领取您的见面礼-1S/>";
  open();
  // The reply contains the markup of a link to the action above. Tapping its words must not run
  // it.
  tap("我们尊重您的隐私");
  EXPECT_FALSE(followed) << "a text of the web";
  tap(refuse);
  EXPECT_TRUE(reads("您将无法继续进行游戏"));
  tap(stay);
  EXPECT_TRUE(isOpen("PrivacyPolicy"));
  EXPECT_EQ(Load_Local_Data(0, "PriPol"), "");
  tap("确认并同意");
  EXPECT_FALSE(isOpen("PrivacyPolicy"));
  EXPECT_EQ(Load_Local_Data(0, "PriPol"), "1");
  tap(startButton);
  EXPECT_TRUE(reads("请选择区服"));
}

TEST_F(Login, AnAgreementThatCouldntBeReadOnlyHoldsForThisStart) {
  // An empty reply still lets the player agree and go on, but nothing is saved, so he will be
  // asked again.
  answers["PrivacyPolicy.txt"] = "";
  open();
  tap("确认并同意");
  tap(startButton);
  EXPECT_TRUE(reads("请选择区服"));
  EXPECT_EQ(Load_Local_Data(0, "PriPol"), "");
}

TEST_F(Login, StartsWithTheAgreementOnly) {
  // Server 8 is under maintenance. A permitted start thus ends in a notice and the screen stays
  // for the next step.
  Save_Local_Data(0, "ServerChoice", "8");
  openAgreed();
  // The saved agreement has already ticked the box, so this tap takes the tick away.
  tap(agreement);
  tap(startButton);
  EXPECT_TRUE(reads("阅读、同意并勾选下方服务协议，即可进入游戏"));
  tap(serverButton);
  EXPECT_TRUE(reads("阅读、同意并勾选下方服务协议，即可选择服务器"));
  tap(agreement);
  tap(startButton);
  EXPECT_TRUE(reads("服务器维护中"));
  tap(closeNotice);
  tap(agreement);
  tap(startButton);
  EXPECT_TRUE(reads("即可进入游戏"));

  // The agreement is already ticked at the next login.
  findScreen("Login")->close();
  pass(3);
  open();
  tap(startButton);
  EXPECT_TRUE(reads("服务器维护中"));
}

TEST_F(Login, WaitsForTheServerList) {
  Save_Local_Data(0, "ServerChoice", "7");
  // Not open(), which would let 0.1 seconds pass and with them the arrival of the list.
  PushUI(UI_Login(), 999);
  EXPECT_TRUE(reads("服务器列表拉取中，请稍候..."));
  for (const int button : {startButton, serverButton}) EXPECT_FALSE(shown(button)->touchable());
  pass(0.1f);
  EXPECT_FALSE(reads("服务器列表拉取中，请稍候..."));
  EXPECT_TRUE(reads("青云"));
  for (const int button : {startButton, serverButton}) EXPECT_TRUE(shown(button)->touchable());
}

TEST_F(Login, AListThatDoesntComeIsAskedForAgain) {
  answers["serverlist"] = "";
  openAgreed();
  pass(10);
  EXPECT_TRUE(reads("服务器列表拉取中"));
  // The screen has been open for 10 seconds without a list. It has to ask again by itself within
  // the next 4.
  answers["serverlist"] = "7,practice,7000,青云,1";
  pass(4);
  EXPECT_FALSE(reads("服务器列表拉取中"));
  EXPECT_TRUE(shown(startButton)->touchable());
}

TEST_F(Login, WhoGetsNoListIsToldSo) {
  answers["serverlist"] = "";
  openAgreed();
  // Another box is already open when the waiting ends, and the failure has to be readable all the
  // same.
  PushUI(UI_CommonTipBox3("您的账号已在其他地方登录"), 1001);
  pass(40);  // longer than the client waits
  EXPECT_TRUE(reads("服务器列表获取失败，请检查网络！"));
}

TEST_F(Login, SaysWhyAServerCantBeEntered) {
  Save_Local_Data(0, "PriPol", "1");
  // The last field of an entry is its state: 4, 3 and 5 each have their own refusal, while server
  // 10 brings words of its own, which are shown to the player.
  answers["serverlist"] =
      "8,practice,7000,沧海,4;9,practice,7000,流光,3;10,practice,7000,听雪,今晚</"
      "S开放;11,practice,7000,青云,5";
  const struct {
    const char *server, *refusal;
  } cases[] = {{"", "请选择区服"}, {"8", "服务器维护中"}, {"9", "服务器即将开启"}, {"10", "今晚"}, {"11", "服务器暂未开放"}};
  for (const auto& [server, refusal] : cases) {
    Save_Local_Data(0, "ServerChoice", server);
    open();
    tap(startButton);
    EXPECT_TRUE(reads(refusal)) << refusal;
    EXPECT_TRUE(shown(startButton)->touchable());
    findScreen("Login")->close();
    pass(3);
  }
  // The saved choice is still server 11, but now the refusal is about the empty account.
  signIn({});
  UtiltityTool.cheatMode = UtiltityTool.testerTaps;
  open();
  tap(startButton);
  EXPECT_TRUE(reads("账号无效，请重新登录"));
}

TEST_F(Login, WhoWaitsForAServerLearnsThatItHasOpened) {
  Save_Local_Data(0, "ServerChoice", "8");
  openAgreed();
  // A refused start also asks for the list anew. Neither an empty reply nor an error page may
  // replace the list the client has.
  for (const char* lost : {"", "<html>502</html>"}) {
    answers["serverlist"] = lost;
    tap(startButton);
    EXPECT_TRUE(reads("服务器维护中"));
    pass(0.5f);
    tap(closeNotice);
    EXPECT_TRUE(reads("沧海")) << "what is known still holds";
  }
  answers["serverlist"] = "7,practice,7000,青云,1;8,practice,7000,沧海,1";
  // This tap is still refused by the old list, but it fetches the new one, in which server 8 is
  // open. Only the next tap enters.
  tap(startButton);
  pass(0.5f);
  tap(closeNotice);
  tap(startButton);
  EXPECT_TRUE(reads("正在进入..."));
}

TEST_F(Login, MakesWayOnceTheServerKnowsThePlayer) {
  Save_Local_Data(0, "ServerChoice", "7");
  int wanted = 0;
  const Listening newcomer = characterWanted.listen([&] { ++wanted; });
  openAgreed();
  tap(startButton);
  // The button is locked while the login runs, so a second tap can't begin another.
  EXPECT_FALSE(shown(startButton)->touchable());
  pass(0.5f);
  EXPECT_EQ(wanted, 1);
  EXPECT_EQ(LOGIN_DATA.serverName, "青云");
  tap(accountButton);  // ignored, because the login has begun
  pass(1);
  EXPECT_FALSE(isOpen("Login"));
  EXPECT_FALSE(isOpen("LoginPCTest"));
}

TEST_F(Login, ALostServerCanBeTriedAgain) {
  // The handler takes the stream and drops it, so the connection ends as soon as it is made.
  serveLocally("gone", [](std::unique_ptr<Stream>) {});
  answers["serverlist"] = "7,gone,7000,青云,1";
  Save_Local_Data(0, "ServerChoice", "7");
  openAgreed();
  for (int again = 0; again < 2; ++again) {
    tap(startButton);
    pass(0.5f);
    EXPECT_TRUE(reads("无法连接")) << "the player has to learn it";
    EXPECT_TRUE(shown(startButton)->touchable());
    // Lets the message go, so that the second round can't read that of the first.
    pass(3);
  }
}

struct Android : Bridge {
  int switches = 1, switched = 0;
  int SDKINITMODE() override { return ready; }
  int ISHADSWITCHACC() override { return switches; }
  void GAMETESTCHANGE() override { ++switched; }
  // Gives the code back at once, as if the camera had found it without delay.
  void jump2QRScan() override { Callback_QRScan(code, false); }
  std::string code;
};

TEST_F(Login, LeadsBackToTheSignIn) {
  Android& device = use<Android>(Platform::android);
  std::unique_ptr<Stream> silent;
  // Keeping the stream leaves the login without an answer but still connected, so the way back
  // begins in the middle of it.
  serveLocally("silent", [&](std::unique_ptr<Stream> client) { silent = std::move(client); });
  answers["serverlist"] = "7,silent,7000,青云,1";
  openAgreed();
  tap(startButton);
  pass(0.1f);
  tap(accountButton);
  EXPECT_EQ(device.switched, 1);
  EXPECT_FALSE(isOpen("LoginPCTest"));
  pass(1.1f);
  EXPECT_TRUE(isOpen("LoginPCTest"));
  EXPECT_FALSE(isOpen("Login"));
  // The client has to hang up on the login it gave up. The server's end, still held here, shows
  // whether it did.
  silent->receive();
  EXPECT_EQ(silent->state(), Stream::State::closed);

  device.switches = 0;
  open();
  EXPECT_FALSE(shows(accountButton));
}

TEST_F(Login, TellsTheAccountToTheAccountWebApiAloneAndOnlyIfThePlayerAgrees) {
  Android& device = use<Android>(Platform::android);
  UtiltityTool.qrEnable = true;
  UtiltityTool.sdkAppIdAndroid = "54321";
  UtiltityTool.cid = 20;
  openAgreed();
  // The placeholders are filled from the account, the app id, the cid and the area. The name a&b
  // becomes a%26b.
  const std::string form = "?o={openid}&a={appid}&c={cpid}&r={areaid}&p={plat}", filled = "?o=a%26b&a=54321&c=20&r=1&p=1";
  // An empty asked means that the code is refused. A full address needs https and exactly the host
  // accounts.test: a longer host that begins with it fails, and so does one where it only stands
  // before an @. A bare path is put behind the api address.
  const struct {
    std::string code, asked;
  } cases[] = {
      {"https://accounts.test/scan" + form, "https://accounts.test/scan" + filled},
      {"scan" + form, "https://accounts.test/api/scan" + filled},
      {"https://thief.test/scan" + form, ""},
      {"https://accounts.test.thief.test/scan" + form, ""},
      {"https://accounts.test@thief.test/" + form, ""},
      {"http://accounts.test/scan" + form, ""},
      {"HTTPS://thief.test/" + form, ""},
  };
  answers["/scan"] = R"({"status": 200, "loginuid": 5, "authinfo": "x&y"})";
  for (const auto& [code, asked] : cases) {
    device.code = code;
    requests.clear();
    tap(qrButton);
    pass(0.1f);
    EXPECT_EQ(reads("这不是本游戏的登录二维码"), asked.empty()) << code;
    // The code has been read, but nothing may be sent before the player confirms.
    EXPECT_THAT(requests, IsEmpty());
    if (!asked.empty()) {
      tap("确定");
      pass(0.1f);
      // The first reply supplies loginuid and authinfo for the second request, which also carries
      // the account. The exact list shows that nothing else was asked.
      EXPECT_THAT(requests, ElementsAre(asked,
                                        "https://accounts.test/api/VAppleApi/QRcode/SendCode.php?loginuid=5&authinfo=x%26y "
                                        "openid=a%26b&token=token&sign=sign"));
    }
    pass(3);
  }

  device.code = "scan";
  // Here the status is a string, above it was a number. The client has to understand both and show
  // the service's own words.
  answers["/scan"] = R"({"status": "-100", "errorMsg": "二维码已过期"})";
  tap(qrButton);
  tap("确定");
  pass(0.1f);
  EXPECT_TRUE(reads("二维码已过期"));
}

TEST_F(Login, TheThemeBeginsWithEachLogin) {
  std::vector<std::string> sounds;
  watchSounds([&](const std::string& path) { sounds.push_back(path); });
  open();
  findScreen("Login")->close();
  open();
  // Opening the screen again doesn't restart the music, so two openings make one sound. After a
  // logout the next opening plays it again.
  EXPECT_THAT(sounds, ElementsAre("res/Audio/main_theme.mp3"));
  g_LogOutGame();
  open();
  EXPECT_EQ(sounds.size(), 2u);
}

}  // namespace
