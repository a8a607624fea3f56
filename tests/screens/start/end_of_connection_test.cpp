// What a player sees when the connection to the game server ends, or the server refuses him.
#include "base/connection.h"
#include "engine/sound.h"
#include "player.h"
#include "practice/accounts.h"
#include "practice/game_server.h"
#include "proto/logic.pb.h"
#include "proto/login.pb.h"
#include "screens/start.h"
#include "state/chat.h"
#include "state/fighting.h"
#include "state/session.h"
#include "state/travel.h"
#include "test_server.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Each test starts with the hero in the practice world and then takes the line away, either on the
// client's side with breakOff() or by a logout that makes the server end it.
class EndOfConnection : public Client {
 protected:
  EndOfConnection() { enterPracticeWorld(); }

  // The connection breaks without a message from the server.
  void breakOff(const std::string& address) {
    // The line is cut first. The login then only sets where to reconnect and is cut too, before
    // connectionLost() reports the break. The address decides how the test goes on: the client
    // gets back to a practice server, but waits in vain where nobody listens.
    stopConnection();
    LOGIN_DATA.address = address;
    LOGIN_DATA.port = 7000;
    DoLoginGame();  // from now on, the client tries to reconnect to this address
    stopConnection();
    connectionLost();
  }
};

TEST_F(EndOfConnection, TheHeroGoesOnOnceTheServerIsBack) {
  breakOff("practice");
  EXPECT_TRUE(reads("网络已断开"));
  pass(0.2f);
  EXPECT_TRUE(reads("网络已连接"));
  pass(8);
  EXPECT_FALSE(isOpen("CkeckAgain"));
  ASSERT_TRUE(PlayerPool.getHero());
  EXPECT_EQ(Map_GetNowMapData().MapName, "主城");
}

TEST_F(EndOfConnection, TheMusicGoesOnUntilHeLeavesTheGame) {
  std::vector<std::string> sounds;
  watchSounds([&](const std::string& sound) { sounds.push_back(sound); });
  playMusic("theme.wav", true);
  // Switching the sound off and on makes whatever is playing report itself once more, so an empty
  // list means that nothing plays.
  const auto plays = [&] {  // sounds are reported again when they are switched on
    sounds.clear();
    for (const bool silent : {true, false}) silenceAll(silent);
    return !sounds.empty();
  };
  breakOff("practice");
  pass(8);
  ASSERT_TRUE(PlayerPool.getHero());
  EXPECT_TRUE(plays());
  g_LogOutGame();
  EXPECT_FALSE(plays());
  // The watcher writes to a local list and has to go before that list does.
  watchSounds({});
}

TEST_F(EndOfConnection, WhoHuntsByHimselfGoesOnWithItWhereHeWas) {
  constexpr int ground = 1007, other = 1008, wolf = 30001;
  constexpr MapCell camp{25, 12};
  const struct {
    int comesTo;
    bool hunted, isSentElsewhere, huntsOn;
  } cases[] = {
      {ground, true, false, true}, {other, true, false, false}, {ground, false, false, false}, {ground, true, true, false}};
  for (const auto& [comesTo, hunted, isSentElsewhere, huntsOn] : cases) {
    SCOPED_TRACE(std::to_string(comesTo) + (hunted ? " hunted" : "") + (isSentElsewhere ? " sent elsewhere" : ""));
    enterMap(ground, camp);
    setAutoFight(hunted, wolf);
    // The timer lives outside the listener, so the journey is still waiting after the listener has
    // returned.
    Timer sends;
    const Listening back = worldEntered.listen([&] {
      player->takenTo(comesTo, camp);
      if (isSentElsewhere) sends = after(1, [] { travel({.to = {ground, {16, 9}}}); });
    });
    breakOff("practice");
    EXPECT_FALSE(autoFight->on);
    soon(10, [&] { return !isOpen("CkeckAgain") && isOpen("TopBar"); });
    // Leaves time for the journey, which starts a second after he is back, and for the hunt to
    // begin again.
    pass(2.2f);
    ASSERT_TRUE(PlayerPool.getHero());
    EXPECT_EQ(autoFight->on, huntsOn);
    EXPECT_EQ(autoFight->quarry, huntsOn ? wolf : 0);
  }
}

TEST_F(EndOfConnection, AHuntOutlivesASecondBreakButNotThePlayersWord) {
  enterMap(1007, {25, 12});
  setAutoFight(true);
  const auto comeBack = [this] {
    breakOff("practice");
    soon(10, [&] { return !isOpen("CkeckAgain") && isOpen("TopBar"); });
    pass(1);
    EXPECT_TRUE(autoFight->on);
  };
  // Puts him back on his hunting ground after each break, as the hunt wouldn't go on anywhere
  // else.
  const Listening back = worldEntered.listen([] { player->takenTo(1007, {25, 12}); });
  for (int breaks = 0; breaks < 3; ++breaks) comeBack();
  // Off follows on at once. Two seconds later the hunt must still be off, so nothing remembered
  // from the breaks may switch it on again.
  setAutoFight(true);
  setAutoFight(false);
  pass(2);
  EXPECT_FALSE(autoFight->on) << "he has just switched it off";
}

TEST_F(EndOfConnection, WhatHeHasntReadWaitsForHimUnlessHeHasLeft) {
  constexpr const char* words = "明晚一起去黑风山";
  const auto whispers = [] { return chatData->unReadList[chatTypes::whispered]; };
  const auto whisper = [] { receiveChatMsg({.btChatType = chatTypes::whispered, .szName = "顾长风", .szChatMsg = words}); };
  ASSERT_EQ(whispers(), 0);
  whisper();
  for (int breaks = 0; breaks < 2; ++breaks) {
    chatData->chatType = chatTypes::all;  // the chat window is open
    breakOff("practice");
    soon(10, [&] { return !isOpen("CkeckAgain") && isOpen("TopBar"); });
    EXPECT_EQ(whispers(), 1);
    whisper();
    EXPECT_EQ(whispers(), 2);
    EXPECT_TRUE(shows("whispers"));
    tap(Tag("whispers"));
    pass(0.5f);
    EXPECT_TRUE(reads(words));
    findScreen("ChatManager")->close();
    // Reading the whispers has used up the count, so it is set back to one and the second break
    // starts like the first.
    chatData->unReadList[chatTypes::whispered] = 1;
  }
  // Leaving the game is different from losing the line: the next to enter starts without unread
  // whispers.
  g_LogOutGame();
  enterPracticeWorld();
  EXPECT_EQ(whispers(), 0);
}

TEST_F(EndOfConnection, APurchaseThatWasLostWithTheLineIsToldOfOnceHeIsBack) {
  std::function<void()> held;
  const auto comeBack = [&](bool bought) {
    const NodeRef button(stage().addNew<Node>());
    button->onTap([] { send(logic::BuyStamina()); });
    // The server gets the purchase and keeps its reply without sending it, so the client can't
    // know whether it went through.
    player->on<logic::BuyStamina>([&](const auto&) { held = player->later([] {}); });  // the connection breaks before the answer
    if (bought) button->tap();
    send(login::Logout());
    // Waits up to ten seconds for the hero to be back, but at least half a second, because right
    // after the logout the screen still looks as if nothing had happened.
    for (int tenths = 0; tenths < 100 && (tenths < 5 || isOpen("CkeckAgain") || !isOpen("TopBar")); ++tenths) pass(0.1f);
    pass(0.3f);
    return reads("服务器没有回应");
  };
  // Without a purchase there is nothing to tell. With one he is told once, and the third break
  // must not repeat it.
  EXPECT_FALSE(comeBack(false));
  EXPECT_TRUE(comeBack(true));
  pass(5);
  EXPECT_FALSE(comeBack(false));

  const NodeRef button(stage().addNew<Node>());
  button->onTap([] { send(logic::BuyStamina()); });
  button->tap();
  send(login::Logout());
  // The line has to be down before he leaves, or the purchase wouldn't count as lost with it.
  for (int tenths = 0; tenths < 50 && isConnected(); ++tenths) pass(0.1f);
  g_LogOutGame();
  enterPracticeWorld();
  pass(0.3f);
  EXPECT_FALSE(reads("服务器没有回应")) << "it may be somebody else";
}

TEST_F(EndOfConnection, WhoWaitsInVainSignsInAnew) {
  constexpr Tag signIn = "login";
  breakOff("127.0.0.1");  // no server listens there
  // The way to the sign-in appears after about ten seconds, with a countdown from 20. At its end
  // the client goes there by itself, and a tap gets there sooner, as the second part shows.
  pass(9.5f);
  EXPECT_FALSE(shows(signIn));
  pass(1);
  EXPECT_TRUE(reads("重新登录(20)"));
  EXPECT_TRUE(shows(signIn));
  pass(20);
  EXPECT_TRUE(isOpen("LoginPCTest"));

  enterPracticeWorld();
  breakOff("127.0.0.1");
  pass(11);
  tap(signIn);
  EXPECT_TRUE(isOpen("LoginPCTest"));
}

TEST_F(EndOfConnection, ABadLineMayBreakAgainOnTheWayBack) {
  const auto serve = [](bool isThere) {
    serveLocally(practiceHost, [=](std::unique_ptr<Stream> client) {
      // A stream that isn't passed on is dropped when the function returns, so a server that isn't
      // there ends each connection at once.
      if (isThere) visitPracticeServer(std::move(client));
    });
  };
  for (const float onTheWay : {0.5f, 1.3f, 2.5f}) {  // before the login, while loading, and before the world has opened
    SCOPED_TRACE(onTheWay);
    breakOff(practiceHost);
    pass(onTheWay);
    // The server goes away before the line is cut. The other way round, the first try to reconnect
    // could still succeed.
    serve(false);
    send(login::Logout());
    pass(4);
    EXPECT_TRUE(reads("网络已断开"));
    EXPECT_FALSE(PlayerPool.getHero());
    serve(true);
    pass(8);
    EXPECT_FALSE(isOpen("CkeckAgain"));
    EXPECT_TRUE(PlayerPool.getHero());
  }
  breakOff(practiceHost);
  pass(2.5f);
  serve(false);
  send(login::Logout());
  // Ten seconds until the sign-in is offered and twenty of countdown, so 31 cover both.
  pass(31);
  EXPECT_TRUE(isOpen("LoginPCTest"));
}

struct SilentWorld : TestServer {
  // The server accepts the login and goes on answering, but doesn't open the world.
  void letIn() {
    login::LoginResult welcome;
    welcome.set_errorcode(0);
    welcome.mutable_character()->set_szname("x");
    tell(welcome);
  }
  // Sends the time every 0.9 seconds so that the line stays busy and only the missing world can
  // end the wait. A wait of 16 therefore lasts 14.4 seconds, and it stops early once the client
  // has closed the line.
  void wait(int seconds) {
    while (seconds-- > 0 && client->state() == Stream::State::open) {
      login::ServerTime now;
      now.set_milliseconds(1'800'000'000'000);
      tell(now);
      pass(0.9f);
    }
  }
};

TEST_F(SilentWorld, LeadsBackToTheSignInAndHalfAWorldDoesToo) {
  logic::HeroRecord hero;
  hero.set_id(5);
  logic::EnterMap map;
  map.set_mapid(1006);
  // Nothing at all, only the hero, or only the map: none of these is a world, and none may put off
  // the end of the wait.
  const std::function<void()> worlds[] = {[] {}, [&] { tell(hero); }, [&] { tell(map); }};
  for (const auto& told : worlds) {
    DoLoginGame("侠客", 12);
    pass(0.1f);
    letIn();
    wait(8);
    told();
    EXPECT_FALSE(isOpen("LoginPCTest"));
    wait(16);
    EXPECT_TRUE(isOpen("LoginPCTest"));
    EXPECT_TRUE(reads("与服务器的连接已断开"));
    tap("确认");
  }
}

TEST_F(SilentWorld, WhoIsTakenToAnotherServerLearnsWhatHeWaitsFor) {
  g_SkipServer("server", 7000);
  // The message has to last as long as the server is silent, so it is looked for three times over
  // about eight seconds.
  for (int second = 0; second < 3; ++second) {
    wait(3);
    EXPECT_TRUE(reads("正在连接服务器"));
  }
  letIn();
  wait(4);
  EXPECT_FALSE(reads("正在连接服务器"));
}

TEST_F(SilentWorld, ALoginWithoutAnAnswerCanBeTriedAgain) {
  std::vector<int> refusals;
  const Listening refused = loginRefused.listen([&](int message) { refusals.push_back(message); });
  // 12.6 seconds without an answer are still in time, but 14.4 are too many.
  wait(14);
  EXPECT_THAT(refusals, testing::IsEmpty());
  wait(2);
  EXPECT_THAT(refusals, testing::ElementsAre(10599));
  EXPECT_TRUE(reads("无法连接"));
  DoLoginGame("侠客", 12);
  pass(0.1f);
  letIn();
  // The second login was answered, so its wait must not end in another refusal.
  wait(30);
  EXPECT_EQ(refusals.size(), 1u);
}

TEST_F(SilentWorld, AWorldThatComesLateIsInTime) {
  letIn();
  // The world comes after 13.5 seconds, just before the client would give up, and the long wait
  // afterwards shows that the limit no longer applies.
  wait(15);
  tellWorld(1006);
  wait(20);
  EXPECT_FALSE(isOpen("LoginPCTest"));
  EXPECT_TRUE(PlayerPool.getHero());
}

TEST_F(SilentWorld, TheLogTellsTheSupportWhyAPlayerIsOut) {
  std::string log;
  watchLog([&](Severity, const std::string& line) { log += line + "\n"; });
  login::LoginResult full;
  full.set_errorcode(3);
  login::AccountBanned ban;
  ban.set_type(1);
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[&] { tell(full); }, "code 3: 服务器已满"},
      {[&] { tell(ban); }, "banned for good"},
      {[&] { wait(16); }, "doesn't answer the login"},
      {[&] { letIn(), tell(login::LoggedInElsewhere()); }, "elsewhere"}};
  for (const auto& [happens, why] : cases) {
    log.clear();
    DoLoginGame("侠客", 12);
    pass(0.1f);
    happens();
    // Each line has to name the server and the reason, but must not contain the player's token.
    EXPECT_THAT(log, testing::AllOf(testing::HasSubstr("server 12"), testing::HasSubstr(why), Not(testing::HasSubstr("token"))));
  }
}

TEST_F(EndOfConnection, ABanTellsHowLongItLasts) {
  const struct {
    // Minutes are rounded up before they are split into hours and days: 90 seconds are 2 minutes,
    // and 7190 are 120 minutes, so 2 hours and 0 minutes rather than 1 hour and 60. Type 1 is for
    // good, whatever the seconds say.
    int type, seconds;
    const char* length;
  } cases[] = {{1, 90, "导致您被永久封号"},  {2, 90, "封号2分"}, {2, 3600, "封号1时0分"},
               {2, 90'061, "封号1天1时2分"}, {2, 0, "封号0分"},  {2, 7190, "封号2时0分"}};
  for (const auto& [type, seconds, length] : cases) {
    accountBanned(type, seconds);
    EXPECT_TRUE(reads(length)) << length;
    tap("确定");
    EXPECT_TRUE(isOpen("LoginPCTest"));
    EXPECT_FALSE(PlayerPool.getHero());
  }
}

}  // namespace
