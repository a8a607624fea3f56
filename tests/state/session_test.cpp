/*
 * Plays the server's side of a login and checks what the client makes of the answers: the events
 * it raises, the login data it keeps and the clock it follows. Messages go out with tell and are
 * read back with asked, while `events` collects what listeners were told, as texts, until take
 * empties it. To log in again, a test calls DoLoginGame and lets a moment pass before it answers,
 * so that the new connection stands.
 */
#include "state/session.h"

#include "base/tables.h"
#include "login_events.h"
#include "proto/login.pb.h"
#include "test_server.h"

namespace {

using testing::ElementsAre;

class Login : public TestServer {
 protected:
  void tellResult(int code, const std::string& character = "") {
    login::LoginResult result;
    if (code) result.set_errorcode(code);
    if (!character.empty()) result.mutable_character()->set_szname(character);
    tell(result);
  }
  // Request 0 stands for a message nobody asked for. With a number, Done follows the result and
  // ends the request.
  void tellCreated(int code, std::uint32_t request = 0) {
    login::CreateRoleResult result;
    result.set_errorcode(code);
    tell(result, request);
    if (request) tell(login::Done(), request);
  }
  // Asks for a character, and returns the number of the request.
  std::uint32_t create(const char* name) {
    SendMsg_1_9(name, 0, 12, 2);
    return arrivals().back().request;
  }

  LoginEvents events;
};

TEST_F(Login, CarriesWhatTheSignInGave) {
  const auto greeting = asked<login::Login>();
  EXPECT_EQ(greeting.account(), "侠客");
  EXPECT_EQ(greeting.token(), "token of today");
  EXPECT_EQ(greeting.sign(), "its sign");
  EXPECT_EQ(greeting.server(), 12);
  EXPECT_EQ(greeting.version(), "700");
}

TEST_F(Login, OpensTheWorldToAKnownCharacter) {
  // On the wire a name is in GBK, where these two bytes are 雷. LOGIN_DATA holds it as UTF-8, and
  // entering the world must turn it back into the same bytes.
  tellResult(0, "\xc0\xd7");
  EXPECT_THAT(events.take(), ElementsAre("world open"));
  EXPECT_EQ(LOGIN_DATA.szName, "雷");
  enterWorld();
  EXPECT_EQ(asked<login::stUserSelPlayer>().szname(), "\xc0\xd7");
}

TEST_F(Login, OpensTheWorldToANewCharacterWhoseNameIsAccepted) {
  tellCreated(0);  // the client hasn't asked for it
  login::LoginResult nobody;
  nobody.set_errorcode(0);
  nobody.mutable_character()->set_dwlevel(0);  // a character without a name
  tell(nobody);
  SendMsg_1_9("taken", 0, 12, 2);
  const auto wanted = asked<login::CreateRole>();
  EXPECT_EQ(wanted.zoneid(), 12);
  EXPECT_EQ(wanted.job(), 2);
  tellCreated(1, create("taken, too"));
  // No answer comes to this one. The name that is kept must belong to the request that was
  // accepted, so "free" and not "lost".
  create("lost");
  tellCreated(0, create("free"));
  EXPECT_THAT(events.take(), ElementsAre("character wanted", "no 10001", "world open"));
  EXPECT_EQ(LOGIN_DATA.szName, "free");
}

// Features open on certain days of a server. Another server has its own days.
TEST_F(Login, TellsTheServersDays) {
  constexpr int day = 86'400;
  login::LoginResult result;
  result.set_errorcode(0);
  // This is ten seconds short of 30 full days, yet 30 is expected; a count of completed days would
  // give 29.
  result.set_serveropentime(server.time() - 30 * day + 10);
  result.set_servermergetime(server.time() - 3 * day + 10);
  tell(result);
  EXPECT_EQ(g_getOpenServerDays(), 30);
  EXPECT_EQ(g_getMergeServerDays(), 3);
  DoLoginGame();
  pass(0.1f);
  // This result names no merge time, and the 3 days of the login before must not live on.
  tellResult(0);
  EXPECT_EQ(g_getMergeServerDays(), 0);

  DoLoginGame();
  pass(0.1f);
  // Subtracting the least value from the clock would overflow a 64-bit number.
  result.set_serveropentime(std::numeric_limits<std::int64_t>::min());
  result.set_servermergetime(std::numeric_limits<std::int64_t>::max());
  tell(result);
  EXPECT_EQ(g_getOpenServerDays(), 0);
  EXPECT_GT(g_getMergeServerDays(), -100'000) << "far away, but still a number of days";
}

TEST_F(Login, IsRefusedInWords) {
  const struct {
    int code, message;
  } cases[] = {
      {1, 10501}, {2, 10502}, {3, 10503}, {4, 10504}, {5, 10505}, {6, 10500}, {-1, 10500}, {99, 10500}, {2'000'000'000, 10500}};
  for (const auto& [code, message] : cases) {
    DoLoginGame();
    pass(0.1f);
    // Codes 1 to 5 have their own message, 10500 plus the code, and the others share 10500. A code
    // other than 0 refuses the login even if a character comes with it.
    tellResult(code, "a character all the same");
    EXPECT_THAT(events.take(), ElementsAre("refused " + std::to_string(message)));
    EXPECT_FALSE(mydb_systemmessage_tbl[message]["提示内容"].empty()) << message;
    client->receive();
    EXPECT_EQ(client->state(), Stream::State::closed);
  }
}

// The server closes the connection, sends nonsense, breaks off in the middle of a message, or falls silent.
TEST_F(Login, EndsWithAServerThatIsOfNoUse) {
  // The length 7 is given because the text holds zero bytes, at which a plain C string would end.
  const std::function<void()> troubles[] = {[&] { client = nullptr; }, [&] { client->send("HTTP/1.1 400 Bad Request"); },
                                            [&] { client->send(std::string("\0\0\0\x09\0\1\1", 7)); }, [] {}};
  for (const auto& trouble : troubles)
    for (const bool welcome : {false, true}) {
      DoLoginGame();
      pass(0.1f);
      if (welcome) tellResult(0);
      events.take();
      trouble();
      pass(60);
      // The same trouble is told differently by its time: before the welcome the login counts as
      // refused, after it the connection counts as lost.
      EXPECT_THAT(events.take(), ElementsAre(welcome ? "lost" : "refused 10599"));
    }
  EXPECT_EQ(std::exchange(problems, {}).size(), 2u);  // for the nonsense
}

TEST_F(Login, EndsOnceWhenTheServerSaysWhy) {
  tellResult(0, "x");
  events.take();
  tell(login::LoggedInElsewhere());
  // The connection ends after the reason was told, and that must not add a "lost" to it.
  client = nullptr;
  pass(1);
  EXPECT_THAT(events.take(), ElementsAre("elsewhere"));

  DoLoginGame();
  pass(0.1f);
  login::AccountBanned ban;
  ban.set_type(2);
  // A negative rest of a ban is told as 0 seconds.
  ban.set_seconds(-5);
  tell(ban);
  client = nullptr;
  pass(1);
  EXPECT_THAT(events.take(), ElementsAre("banned 2 0"));
}

TEST_F(Login, CanBeginAnewInAnyAnswer) {
  int times = 0;
  const Listening again = loginRefused.listen([&](int) {
    // The new login starts inside the event, while the refusal from the old connection is still
    // being handled. Two new logins and the first one make three refusals.
    if (++times < 3) DoLoginGame();
  });
  for (int time = 0; time < 3; ++time) {
    tellResult(3);
    pass(0.1f);
  }
  EXPECT_THAT(events.take(), ElementsAre("refused 10503", "refused 10503", "refused 10503"));
}

TEST_F(Login, AnotherServerLeavesTheWayBack) {
  serveLocally("match", [this](std::unique_ptr<Stream> stream) { client = std::move(stream); });
  DoLoginGame({"match", 1});
  pass(0.1f);
  EXPECT_EQ(asked<login::Login>().account(), "侠客");
  EXPECT_EQ(LOGIN_DATA.address, "server");
}

TEST_F(Login, TheClockFollowsTheServers) {
  EXPECT_EQ(server.time(), 1'800'000'000);
  login::ServerTime time;
  time.set_milliseconds(1'800'000'500'250);
  tell(time);
  EXPECT_NEAR(server.clock(), 1'800'000'500.25, 0.2);
  const double before = server.clock();
  // This time is 150 ms earlier than the one before. A clock that took it over would run
  // backwards, so the later reading has to stand.
  time.set_milliseconds(1'800'000'500'100);
  tell(time);
  EXPECT_GT(server.clock(), before) << "it was longer on its way";
  // Times that can't be true leave the clock as it is, and each adds one entry to `problems`.
  for (const std::int64_t absurd : std::initializer_list<std::int64_t>{0, -1, INT64_MIN, INT64_MAX}) {
    time.set_milliseconds(absurd);
    tell(time);
  }
  EXPECT_EQ(server.time(), 1'800'000'500);
  EXPECT_EQ(std::exchange(problems, {}).size(), 4u);
}

TEST_F(Login, ATypedAccountKeepsItsSecret) {
  const LoginInfo first = typedAccount("甲");
  EXPECT_EQ(first.token.size(), 32u);
  EXPECT_EQ(typedAccount("甲").token, first.token);
  EXPECT_NE(typedAccount("乙").token, first.token);
}

}  // namespace
