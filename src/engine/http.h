// Requests to web services. They overlap, and their answers come in any order, in the frames after.
#pragma once
#include <functional>
#include <string>

struct HttpRequest {
  std::string url;
  std::string body;  // sent as it stands; empty for GET
};

// The text of the answer, without the blanks and line ends behind it; "" when there is none, or when the service reports an error.
using HttpAnswer = std::function<void(std::string text)>;

// With `unreachable`, that is called in place of `answer` when the service can't be reached or falls silent.
void httpGet(const std::string& url, HttpAnswer answer, std::function<void()> unreachable = {});
// Asks again after a pause, for half a minute and ten times at most, until the answer will do. The last one counts.
void httpGetPatiently(const std::string& url, std::function<bool(const std::string& text)> willDo, HttpAnswer);
void httpPost(const std::string& url, const std::string& body, HttpAnswer);

// Writes what comes to a saved file, up to 256 MB. `progress` hears how many bytes are here, `ended` whether the file is
// whole; otherwise there is none.
void httpDownload(const std::string& url, const std::string& file, std::function<void(std::size_t bytes)> progress,
                  std::function<void(bool whole)> ended);

// Seconds until a request is given up. A file may take as long as it needs, while something comes.
struct HttpPatience {
  long connecting = 10, silence = 15, answer = 60;
};
inline HttpPatience httpPatience;

// Hands out the answers that have arrived; called once a frame.
void pollHttp();

// Serves the addresses that begin so, in place of the network. Of several that fit, the latest serves.
void answerLocally(const std::string& urlPrefix, std::function<std::string(const HttpRequest&)> serve);
