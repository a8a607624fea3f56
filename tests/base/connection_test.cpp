/*
 * Drives the client's end of a connection against a server end that the test holds itself. The
 * fixture opens the connection, and its handlers and callbacks write what happens into one list of
 * events, which the tests compare as a whole, so that order, repetition and silence all count.
 * Time stands still between calls of pass(): it moves the timers first and polls the connection
 * after that.
 */
#include "base/connection.h"

#include <gmock/gmock.h>

#include "base/messages.h"
#include "engine/log.h"
#include "proto/logic.pb.h"
#include "proto/login.pb.h"
#include "tcp_server.h"

namespace {

using testing::ElementsAre;

class Connected : public testing::Test {
 protected:
  // The server has to be there before open() asks for it. A message under 9/1 to 9/3 is noted as
  // its second number with the body behind it, so "a" under 9/1 becomes "1a". The closing pass()
  // brings the first "opened".
  Connected() {
    watchLog([this](Severity severity, const std::string&) { problems += severity == Severity::problem; });
    serveLocally("server", [this](std::unique_ptr<Stream> stream) { client = std::move(stream); });
    for (int sub = 1; sub <= 3; ++sub)
      CallbackMsg(9, sub, [this, sub](std::string_view body) { note(std::to_string(sub) + std::string(body)); });
    open();
    CallbackMsg(1, 10,
                parsed<login::CreateRoleResult>([this](const login::CreateRoleResult& result) { seen = result.errorcode(); }));
    pass();
  }
  void open() {
    openConnection("server", 1, [this] { note("opened"); }, [this] { note("lost"); });
  }
  void pass(float seconds = 0.02f) {
    advanceTimers(seconds);
    pollConnection();
  }
  void note(const std::string& event) { events.push_back(event); }

  std::unique_ptr<Stream> client;  // the server's end of the connection
  std::vector<std::string> events;
  int problems = 0;
  int seen = -1;  // the last result of creating a character
};

// The pair 9/99 has no handler; its message is skipped without a logged problem and doesn't hold
// up the next one.
TEST_F(Connected, MessagesOfOneFrameAreHandledInOrderAndCutOnesWhenWhole) {
  client->send(frame({9, 1}, "a") + frame({9, 2}, "") + frame({9, 99}, "nobody's") + frame({9, 3}, "c"));
  pass();
  EXPECT_THAT(events, ElementsAre("opened", "1a", "2", "3c"));

  // A pass after every byte puts a cut at each place in header and body. The length 2 is given
  // because a plain literal would end at its zero byte.
  for (const char byte : frame({9, 1}, std::string("\0b", 2)) + frame({9, 2}, "d")) {
    client->send({&byte, 1});
    pass();
  }
  EXPECT_THAT(events, ElementsAre("opened", "1a", "2", "3c", std::string("1\0b", 3), "2d"));
  EXPECT_EQ(problems, 0);
}

TEST_F(Connected, AWrongLengthEndsTheConnectionOnce) {
  using namespace std::string_literals;
  // With the highest byte first, the lengths read 3, 0, 1,048,577 (one more than 1 << 20),
  // 4,294,967,295 and the letters "HTTP". The message before the garbage is still handled, the one
  // behind it no more.
  for (const std::string& garbage : {"\0\0\0\3\0\1\0\1"s, "\0\0\0\0"s, "\0\x10\0\1"s, "\xff\xff\xff\xff"s, "HTTP/1.1"s}) {
    events.clear();
    problems = 0;
    open();
    pass();
    client->send(frame({9, 1}, "") + garbage + frame({9, 2}, ""));
    pass();
    // A second pass would show a "lost" that is told twice.
    pass();
    EXPECT_THAT(events, ElementsAre("opened", "1", "lost"));
    EXPECT_EQ(problems, 1);
    EXPECT_EQ(client->state(), Stream::State::closed);
  }
}

TEST_F(Connected, TheLargestMessageGoesThrough) {
  const std::string body((1 << 20) - 8, 'x');
  client->send(frame({9, 1}, body));
  pass();
  EXPECT_EQ(events.back(), "1" + body);
}

TEST_F(Connected, TheServersLastWordsComeBeforeItsEnd) {
  // The two bytes begin a message that never becomes whole. They mustn't keep the end from being
  // noticed.
  client->send(frame({9, 1}, "") + "\1\2");
  client = nullptr;
  pass();
  pass();
  EXPECT_THAT(events, ElementsAre("opened", "1", "lost"));
}

// Stopping is silent: no "lost" follows, the rest of the same bunch stays unhandled, and a message
// sent afterwards doesn't reach the server. The handler still uses its captures after removing
// itself, so its function must live until it returns.
TEST_F(Connected, NothingComesOrGoesAfterAHandlerHasStoppedIt) {
  CallbackMsg(9, 1, [&](std::string_view) {
    CallbackMsg(9, 1, nullptr);  // ends the function that is running now
    stopConnection();
    send_msg(make_cmd(9, 9));
    note("stopped");
  });
  client->send(frame({9, 1}, "") + frame({9, 2}, "") + "garbage");
  pass();
  pass();
  EXPECT_THAT(events, ElementsAre("opened", "stopped"));
  EXPECT_EQ(client->receive(), "");
  EXPECT_EQ(client->state(), Stream::State::closed);
}

TEST_F(Connected, AHandlerCanGoOnToAnotherServer) {
  // The second message has already come along with the first, but belongs to a connection that
  // open() has replaced, so it must be thrown away.
  CallbackMsg(9, 1, [&](std::string_view) { open(); });
  client->send(frame({9, 1}, "") + frame({9, 2}, "of the first"));
  pass();
  client->send(frame({9, 2}, "of the second"));
  pass();
  EXPECT_THAT(events, ElementsAre("opened", "opened", "2of the second"));
}

TEST_F(Connected, SilenceIsNoticedAndAnsweredHeartbeatsAreNoSilence) {
  const Answers server(std::move(client));
  for (int second = 0; second < 100; ++second) pass(1);
  // One jump of an hour isn't taken for an hour of silence, since the server had no chance to
  // answer meanwhile.
  pass(3600);  // the device was asleep
  pass();
  pass();
  EXPECT_THAT(events, ElementsAre("opened"));

  open();  // this server sends nothing
  // Thirty steps of a second are borne without a word from the server; the next one ends the
  // connection.
  for (int second = 0; second < 30; ++second) pass(1);
  EXPECT_THAT(events, ElementsAre("opened", "opened"));
  pass(1);
  EXPECT_THAT(events, ElementsAre("opened", "opened", "lost"));
}

TEST_F(Connected, AnAddressThatDoesNotAnswerIsGivenUpAfterTenSeconds) {
  const TcpServer busy(0);
  const auto waiting = connectTo("127.0.0.1", busy.port);
  ASSERT_TRUE(comes([&] { return waiting->receive(), waiting->state() == Stream::State::open; }));
  // Removes the "opened" of the fixture's own connection. The list then shows that "lost" is also
  // told for a connection that never opened.
  events.clear();
  openConnection("127.0.0.1", busy.port, [this] { note("opened"); }, [this] { note("lost"); });
  for (int second = 0; second < 9; ++second) pass(1);
  EXPECT_THAT(events, ElementsAre());
  pass(1);
  EXPECT_THAT(events, ElementsAre("lost"));
}

TEST_F(Connected, TypedMessagesTravelUnderTheirPair) {
  Answers server(std::move(client));
  server.on<login::CreateRole>([&](const login::CreateRole& role) {
    EXPECT_TRUE(role.has_sex());
    EXPECT_FALSE(role.has_job());
    login::CreateRoleResult result;
    // The two bytes are not valid UTF-8, so error 3 comes back only if the name travels as raw
    // bytes. Likewise a sex of 0 counts as set, while the job is absent.
    result.set_errorcode(role.name() == "\xc0\xd7" ? 3 : 4);
    server.reply(result);
  });
  login::CreateRole role;
  role.set_name("\xc0\xd7");
  role.set_sex(0);
  send(role);
  pass();
  pass();
  EXPECT_EQ(seen, 3);
}

TEST_F(Connected, AServerCanEndItselfInAHandler) {
  auto server = std::make_unique<Answers>(std::move(client));
  // Destroys the server while its own handler runs and a second Logout is on its way. The client
  // just sees the connection end.
  server->on<login::Logout>([&](const login::Logout&) { server = nullptr; });
  send(login::Logout());
  send(login::Logout());
  pass();
  pass();
  EXPECT_THAT(events, ElementsAre("opened", "lost"));
}

TEST_F(Connected, ABodyThatDoesNotParseIsDropped) {
  // 0x08 announces field 1 as a number, but the number is missing; with 0x05 behind it the field
  // is 5. The broken body never reaches the handler, and the next message is read as usual.
  client->send(frame({1, 10}, "\x08") + frame({1, 10}, "\x08\x05"));
  pass();
  EXPECT_EQ(seen, 5);
  EXPECT_EQ(problems, 1);
}

}  // namespace
