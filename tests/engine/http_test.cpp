#include "engine/http.h"

#include <gmock/gmock.h>

#include <optional>

#include "engine/log.h"
#include "tcp_server.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// Answers with the request's own body, or as its path asks.
void serve(int connection) {
  std::string request;
  char part[4096];
  std::size_t head = 0, length = 0;
  do {
    const ssize_t count = read(connection, part, sizeof part);
    if (count <= 0) return;
    request.append(part, count);
    head = request.find("\r\n\r\n");
    if (const auto at = request.find("Content-Length: "); at < head)
      length = std::stoul(request.substr(at + 16));
  } while (head == std::string::npos || request.size() < head + 4 + length);

  const auto asks = [&](const char* path) { return request.find(path) != std::string::npos; };
  std::string status = "200 OK", body = request.substr(head + 4);
  if (asks("/greeting")) body = "你好";
  if (asks("/missing")) status = "404 Not Found", body = "<html>no such page</html>";
  if (asks("/huge")) body.assign((16 << 20) + 1, 'x');
  if (asks("/moved")) status = "302 Found\r\nLocation: /greeting";
  if (asks("/trap")) status = "302 Found\r\nLocation: file:///etc/passwd";
  const std::string answer = "HTTP/1.1 " + status +
                             "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) +
                             "\r\n\r\n" + body;
  for (std::size_t sent = 0; sent < answer.size();) {
    const ssize_t count = send(connection, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
    if (count <= 0) return;
    sent += count;
  }
}

class Http : public testing::Test {
 protected:
  TcpServer server{serve};
  const std::string address = "127.0.0.1:" + std::to_string(server.port);
};

TEST_F(Http, RequestsOverlapAndBodiesArriveAsGiven) {
  const std::string body = "rolename=王 小&x=%d+1";
  std::vector<std::string> answers;
  httpPost("http://" + address + "/echo?", body, [&](std::string text) { answers.push_back(text); });
  httpGet(address + "/greeting", [&](std::string text) { answers.push_back(text); });
  httpGet(address + "/moved", [&](std::string text) { answers.push_back(text); });
  EXPECT_TRUE(answers.empty());
  ASSERT_TRUE(comes([&] { return pollHttp(), answers.size() == 3; }));
  EXPECT_THAT(answers, testing::UnorderedElementsAre(body, "你好", "你好"));
}

TEST_F(Http, WhatFailsIsEmptyAndItsTokensStayOutOfTheLog) {
  std::string log;
  watchLog([&](Severity, const std::string& line) { log += line; });
  for (const std::string& url :
       {address + "/missing", address + "/huge", address + "/trap", std::string("127.0.0.1:1/refused"),
        std::string("file:///etc/passwd"), std::string("gopher://") + address + "/greeting", std::string()}) {
    std::optional<std::string> answer;
    httpGet(url + "?token=hush", [&](std::string text) { answer = text; });
    ASSERT_TRUE(comes([&] { return pollHttp(), answer.has_value(); })) << url;
    EXPECT_EQ(*answer, "") << url;
  }
  EXPECT_THAT(log, HasSubstr(address + "/missing"));
  EXPECT_THAT(log, Not(HasSubstr("hush")));
}

TEST(LocalHttp, AnswersComeAtTheNextPollFromTheLatestService) {
  std::vector<std::string> answers;
  const auto note = [&](std::string text) { answers.push_back(text); };
  answerLocally("http://web/", [](const HttpRequest& request) { return "old " + request.url; });
  answerLocally("http://web/new/", [](const HttpRequest& request) { return "new " + request.body; });
  httpGet("http://web/a", [&](std::string text) {
    note(text);
    httpPost("http://web/new/b", "body", note);
  });
  EXPECT_THAT(answers, ElementsAre());
  pollHttp();
  EXPECT_THAT(answers, ElementsAre("old http://web/a"));
  pollHttp();
  EXPECT_THAT(answers, ElementsAre("old http://web/a", "new body"));
}

}  // namespace
