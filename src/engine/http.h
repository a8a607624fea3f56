// Requests to web services. They overlap, and their answers come in any order, in the frames after.
#pragma once
#include <functional>
#include <string>

struct HttpRequest {
  std::string url;
  std::string body;  // sent as it stands; empty for GET
};

// The whole text of the answer; "" when there is none, or when the service reports an error.
using HttpAnswer = std::function<void(std::string text)>;

void httpGet(const std::string& url, HttpAnswer);
void httpPost(const std::string& url, const std::string& body, HttpAnswer);

// Hands out the answers that have arrived; called once a frame.
void pollHttp();

// Serves the addresses that begin so, in place of the network. Of several that fit, the latest serves.
void answerLocally(const std::string& urlPrefix, std::function<std::string(const HttpRequest&)> serve);
