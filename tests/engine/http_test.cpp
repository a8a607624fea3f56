/*
 * Runs the HTTP client against a small server on this machine, which chooses its answer by the
 * path in the request. A request returns at once, and its callbacks come while pollHttp() is
 * called, so the tests poll inside comes() until they have what they wait for. Downloads go to a
 * saved file and report their progress on the way. The last test needs no server, because
 * functions in this program answer its requests.
 */
#include "engine/http.h"

#include <gmock/gmock.h>

#include <optional>

#include "engine/log.h"
#include "own_files.h"
#include "tcp_server.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

bool sendAll(int connection, const std::string& text) {
  // Small enough that limitSending() only ends connections that the client has closed, and not those of a slow machine
  constexpr std::size_t atOnce = 64 << 10;
  for (std::size_t sent = 0; sent < text.size();) {
    // One call may take only a part of the text, so the loop goes on from what was accepted.
    // Without MSG_NOSIGNAL, sending to a client that has hung up would raise SIGPIPE and end the
    // whole program.
    const ssize_t count = send(connection, text.data() + sent, std::min(text.size() - sent, atOnce), MSG_NOSIGNAL);
    if (count <= 0) return false;
    sent += count;
  }
  return true;
}

// Takes only a length, so that a server can promise more than it sends.
std::string headOf(std::size_t length) {
  return "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " + std::to_string(length) + "\r\n\r\n";
}

// Sends pieces, one every 20 ms, until the client stops reading.
void sendSlowly(int connection, const std::string& piece, int pieces) {
  using namespace std::chrono_literals;
  // The head promises the sum of the pieces, so a client that leaves early knows that the answer
  // is incomplete.
  if (!sendAll(connection, headOf(piece.size() * pieces))) return;
  while (pieces-- > 0 && sendAll(connection, piece)) std::this_thread::sleep_for(20ms);
}

constexpr std::size_t largeFile = 40 << 20;

// Answers with the body of the request, or in the way that its path names.
void serve(int connection) {
  std::string request;
  char part[4096];
  std::size_t head = 0, length = 0;
  do {
    const ssize_t count = recv(connection, part, sizeof part, 0);
    if (count <= 0) return;
    request.append(part, count);
    head = request.find("\r\n\r\n");
    // Only a length given in the head counts. Without one it stays 0, and the request is complete
    // at the blank line.
    if (const auto at = request.find("Content-Length: "); at < head) length = std::stoul(request.substr(at + 16));
  } while (head == std::string::npos || request.size() < head + 4 + length);

  // Searches the whole request, so a test's body mustn't contain one of these paths.
  const auto asks = [&](const char* path) { return request.find(path) != std::string::npos; };
  if (asks("/silent")) return static_cast<void>(recv(connection, part, sizeof part, 0));  // until the client hangs up
  if (asks("/trickle")) return sendSlowly(connection, "x", 1'000'000);
  if (asks("/endless")) return sendSlowly(connection, std::string(100, 'x'), 100'000);
  if (asks("/patient")) return sendSlowly(connection, std::string(100, 'x'), 120);
  // Promises 100 bytes and sends 9.
  if (asks("/cut")) return static_cast<void>(sendAll(connection, headOf(100) + "only this"));
  if (asks("/large")) return static_cast<void>(sendAll(connection, headOf(largeFile) + std::string(largeFile, 'x')));
  // Promises 300 MiB and sends none of them.
  if (asks("/monster")) return static_cast<void>(sendAll(connection, headOf(std::size_t{300} << 20)));
  std::string status = "200 OK", body = request.substr(head + 4);
  if (asks("/greeting")) body = "你好";
  if (asks("/marked")) body = "\xEF\xBB\xBF你好";
  if (asks("/printed")) body = "你好 \r\n";
  if (asks("/missing")) {
    status = "404 Not Found";
    body = "<html>no such page</html>";
  }
  // One byte more than 16 MiB, which a request that keeps its answer in memory has to refuse.
  if (asks("/huge")) body.assign((16 << 20) + 1, 'x');
  // The status is followed by a line break in the answer, so a second line in it becomes a header
  // of its own.
  if (asks("/moved")) status = "302 Found\r\nLocation: /greeting";
  if (asks("/trap")) status = "302 Found\r\nLocation: file:///etc/passwd";
  sendAll(connection,
          "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body);
}

class Http : public testing::Test {
 protected:
  // Has to stand before the address, since members are initialised in this order and the address
  // needs the port.
  TcpServer server{serve};
  const std::string address = "127.0.0.1:" + std::to_string(server.port);
};

TEST_F(Http, RequestsOverlapAndBodiesArriveAsGiven) {
  // The space, the percent sign, the plus and the Chinese letters would change if the body were
  // encoded on its way.
  const std::string body = "rolename=王 小&x=%d+1";
  std::vector<std::string> answers;
  httpPost("http://" + address + "/echo?", body, [&](std::string text) { answers.push_back(text); });
  httpGet(address + "/greeting", [&](std::string text) { answers.push_back(text); });
  for (const char* path : {"/moved", "/marked", "/printed"})
    httpGet(address + path, [&](std::string text) { answers.push_back(text); });
  EXPECT_TRUE(answers.empty());
  ASSERT_TRUE(comes([&] { return pollHttp(), answers.size() == 5; }));
  // The order is open because the requests overlap. The greeting comes four times: directly, after
  // a redirection, without its byte order mark and without the blanks at its end.
  EXPECT_THAT(answers, testing::UnorderedElementsAre(body, "你好", "你好", "你好", "你好"));
}

TEST_F(Http, WhatFailsIsEmptyAndItsTokensStayOutOfTheLog) {
  std::string log;
  watchLog([&](Severity, const std::string& line) { log += line; });
  // In turn: an error status, too large a body, a redirection to a local file, a closed port, two
  // schemes that aren't for the web, and no address at all. The secret word is in the query of
  // each and also in the password of the first.
  for (const std::string& url :
       {"http://me:hush@" + address + "/missing", address + "/huge", address + "/trap", std::string("127.0.0.1:1/refused"),
        std::string("file:///etc/passwd"), std::string("gopher://") + address + "/greeting", std::string()}) {
    std::optional<std::string> answer;
    httpGet(url + "?token=hush", [&](std::string text) { answer = text; });
    ASSERT_TRUE(comes([&] { return pollHttp(), answer.has_value(); })) << url;
    EXPECT_EQ(*answer, "") << url;
  }
  EXPECT_THAT(log, HasSubstr(address + "/missing"));
  EXPECT_THAT(log, Not(HasSubstr("hush")));
}

TEST_F(Http, NoRequestLastsForEver) {
  // The limits are shortened for the test, so that it takes seconds.
  httpPatience = {.connecting = 1, .silence = 1, .answer = 2};
  for (const char* path : {"/silent", "/trickle", "/endless", "/cut"}) {
    std::optional<std::string> answer;
    bool unreachable = false;
    httpGet(address + path, [&](std::string text) { answer = text; }, [&] { unreachable = true; });
    // A broken or endless answer is reported by the second callback instead of the first, which
    // must not be called as well.
    EXPECT_TRUE(comes([&] { return pollHttp(), unreachable; })) << path;
    EXPECT_FALSE(answer) << path;
  }
  // A server that answers with an error can still be reached.
  std::optional<std::string> answer;
  httpGet(address + "/missing", [&](std::string text) { answer = text; }, [] { FAIL(); });
  EXPECT_TRUE(comes([&] { return pollHttp(), answer.has_value(); }));
}

TEST_F(Http, AWrongClockMayBeWhyThereIsNoSecureConnection) {
  // Replies to the greeting of a secure connection with plain text, so the machine is reached but
  // the handshake fails. Only then does the advice mention the clock as well as the network.
  const TcpServer unproven([](int connection) {
    char hello[4096];
    if (recv(connection, hello, sizeof hello, 0) > 0) sendAll(connection, "no certificate");
  });
  for (const auto& [url, advice] :
       {std::pair("https://127.0.0.1:" + std::to_string(unproven.port), "网络和系统时间"), {"127.0.0.1:1", "网络"}}) {
    bool unreachable = false;
    httpGet(url, [](std::string) {}, [&] { unreachable = true; });
    ASSERT_TRUE(comes([&] { return pollHttp(), unreachable; })) << url;
    EXPECT_EQ(whatToCheck(), advice);
  }
}

struct Downloads : Http {
  // Returns whether the answer was complete.
  bool fetch(const std::string& path) {
    // Stays empty until the download has ended, which tells "not yet" from "failed".
    std::optional<bool> whole;
    httpDownload(
        address + path, "packs/new.zip", [&](std::size_t bytes) { told.push_back(bytes); }, [&](bool came) { whole = came; });
    EXPECT_TRUE(comes([&] { return pollHttp(), whole.has_value(); })) << path;
    return whole.value_or(false);
  }
  OwnFiles files;
  std::vector<std::size_t> told;
};

TEST_F(Downloads, AreAsLargeAsTheyNeedToBe) {
  ASSERT_TRUE(fetch("/large"));
  // At 40 MiB it is well above what httpGet() accepts, so that limit doesn't hold for downloads.
  EXPECT_EQ(readSaved("packs/new.zip"), std::string(largeFile, 'x'));
  EXPECT_GT(told.size(), 2u);
  // The numbers are totals so far. They may repeat but never fall.
  EXPECT_TRUE(std::ranges::is_sorted(told));
}

TEST_F(Downloads, MayBeSlowButNotSilent) {
  httpPatience = {.connecting = 1, .silence = 2, .answer = 1};  // curl may measure the speed only once a second
  // The 120 pieces take more than two seconds, longer than the limit for a whole answer, which
  // therefore doesn't apply to downloads. "/trickle" keeps the same pace with single bytes and
  // fails, so too little counts as silence.
  EXPECT_TRUE(fetch("/patient"));
  for (const char* path : {"/silent", "/trickle", "/cut", "/missing", "/monster"}) {
    EXPECT_FALSE(fetch(path)) << path;
    EXPECT_FALSE(readSaved("packs/new.zip")) << path;
  }
}

TEST(LocalHttp, AnswersComeAtTheNextPollFromTheLatestService) {
  std::vector<std::string> answers;
  const auto note = [&](std::string text) { answers.push_back(text); };
  answerLocally("http://web/", [](const HttpRequest& request) { return "old " + request.url; });
  // The second address also begins with the first prefix, and the service that was added later
  // gets it.
  answerLocally("http://web/new/", [](const HttpRequest& request) { return "new " + request.body; });
  httpGet("http://web/a", [&](std::string text) {
    note(text);
    // A request made during a poll is answered by the next one, not by the poll that is still
    // running.
    httpPost("http://web/new/b", "body", note);
  });
  EXPECT_THAT(answers, ElementsAre());
  pollHttp();
  EXPECT_THAT(answers, ElementsAre("old http://web/a"));
  pollHttp();
  EXPECT_THAT(answers, ElementsAre("old http://web/a", "new body"));
}

}  // namespace
