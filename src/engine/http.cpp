#include "engine/http.h"

#include <curl/curl.h>

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

#include "engine/log.h"
#include "engine/stage.h"

namespace {

[[maybe_unused]] const bool joined = (pollEveryFrame(pollHttp), true);

constexpr std::size_t largestAnswer = 16 << 20;

using LocalService = std::function<std::string(const HttpRequest&)>;
// Services join before main() begins.
auto& localServices() {
  static std::vector<std::pair<std::string, LocalService>> services;
  return services;
}

struct LocalRequest {
  LocalService serve;
  HttpRequest request;
  HttpAnswer answer;
};
std::vector<LocalRequest> localRequests;

struct Transfer {
  HttpRequest request;
  HttpAnswer answer;
  std::string received;
};
std::map<CURL*, Transfer> transfers;

// Lives as long as the client: taking it down would wait for name look-ups that still run.
CURLM* network() {
  static CURLM* const network = curl_multi_init();
  return network;
}

std::size_t receive(const char* bytes, std::size_t, std::size_t count, void* target) {
  std::string& received = *static_cast<std::string*>(target);
  if (received.size() + count > largestAnswer) return 0;
  received.append(bytes, count);
  return count;
}

void start(HttpRequest request, HttpAnswer answer, bool post) {
  const auto service =
      std::find_if(localServices().rbegin(), localServices().rend(),
                   [&](const auto& service) { return request.url.starts_with(service.first); });
  if (service != localServices().rend()) {
    localRequests.push_back({service->second, std::move(request), std::move(answer)});
    return;
  }
  CURL* const handle = curl_easy_init();
  Transfer& transfer = transfers[handle];
  transfer = {std::move(request), std::move(answer), ""};
  curl_easy_setopt(handle, CURLOPT_URL, transfer.request.url.c_str());
  curl_easy_setopt(handle, CURLOPT_DEFAULT_PROTOCOL, "http");
  curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
  curl_easy_setopt(handle, CURLOPT_FAILONERROR, 1L);
  curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // a request that ends never waits for its name look-up
  curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, receive);
  curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer.received);
  if (post) {
    curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE,
                     static_cast<curl_off_t>(transfer.request.body.size()));
    curl_easy_setopt(handle, CURLOPT_POSTFIELDS, transfer.request.body.c_str());
  }
  curl_multi_add_handle(network(), handle);
}

}  // namespace

void httpGet(const std::string& url, HttpAnswer answer) { start({url, ""}, std::move(answer), false); }

void httpPost(const std::string& url, const std::string& body, HttpAnswer answer) {
  start({url, body}, std::move(answer), true);
}

void pollHttp() {
  for (const LocalRequest& local : std::exchange(localRequests, {})) local.answer(local.serve(local.request));

  int running = 0, waiting = 0;
  curl_multi_perform(network(), &running);
  while (const CURLMsg* message = curl_multi_info_read(network(), &waiting)) {
    CURL* const handle = message->easy_handle;
    const CURLcode result = message->data.result;
    curl_multi_remove_handle(network(), handle);
    curl_easy_cleanup(handle);
    Transfer transfer = std::move(transfers.extract(handle).mapped());
    if (result != CURLE_OK) {
      // What follows the path may hold tokens.
      const std::string& url = transfer.request.url;
      debugLog("no answer from ", url.substr(0, url.find_first_of("?#")), ": ", curl_easy_strerror(result));
      transfer.received.clear();
    }
    transfer.answer(std::move(transfer.received));
  }
}

void answerLocally(const std::string& urlPrefix, LocalService serve) {
  localServices().emplace_back(urlPrefix, std::move(serve));
}
