// Requests to web services. They run at the same time; answers arrive in later frames, in any order.
#pragma once
#include <functional>
#include <string>
#include <string_view>

struct HttpRequest {
  std::string url;
  std::string body;  // sent as it stands; empty for GET
};

// Whether nobody on the way can read or change a request to this address and its answer.
inline bool isEncrypted(std::string_view url) { return url.starts_with("https://"); }

// The text of the answer, without trailing white space; "" if there is none or the service reports an error.
using HttpAnswer = std::function<void(std::string text)>;

// If `unreachable` is given, it is called instead of `answer` when the service can't be reached or doesn't answer in time.
void httpGet(const std::string& url, HttpAnswer answer, std::function<void()> unreachable = {});
// Repeats the request until `willDo` accepts the answer, but at most ten times and for half a minute. `answer` gets the last one.
void httpGetPatiently(const std::string& url, std::function<bool(const std::string& text)> willDo, HttpAnswer);
void httpPost(const std::string& url, const std::string& body, HttpAnswer);

// What the player should check after a request has failed. Without a secure connection this includes the clock of his device, since
// no certificate is valid at a wrong date.
std::string_view whatToCheck();

// Downloads up to 256 MB into a saved file. `progress` gets the number of bytes so far, `ended` whether the download is complete;
// an incomplete file is removed.
void httpDownload(const std::string& url, const std::string& file, std::function<void(std::size_t bytes)> progress,
                  std::function<void(bool whole)> ended);

// Seconds until a request is given up. Downloads have no limit for the whole, only for silence.
struct HttpPatience {
  long connecting = 10, silence = 15, answer = 60;
};
inline HttpPatience httpPatience;

// Calls the handlers of the answers that have arrived. Called once a frame.
void pollHttp();

// Answers requests to addresses with this prefix without the network. If several match, the latest counts.
void answerLocally(const std::string& urlPrefix, std::function<std::string(const HttpRequest&)> serve);
