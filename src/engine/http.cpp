/*
 * Runs HTTP requests without holding up a frame. start() either queues a request for a local
 * service or gives it to curl, and pollHttp() does the rest once per frame: it repeats requests
 * that are due, lets local services answer, moves curl's transfers on and calls `ended` for those
 * that are finished. Callbacks therefore run inside pollHttp(), not inside the call that made the
 * request. The lists of requests have no lock, so all of this belongs on the thread that polls.
 */
#include "engine/http.h"

#include <algorithm>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "engine/change.h"
#include "engine/curl.h"
#include "engine/large_files.h"
#include "engine/log.h"
#include "engine/stage.h"
#include "engine/timer.h"

namespace {

// Exists for its initialisation, which registers the polling before any request can be made from
// main().
[[maybe_unused]] const bool joined = (pollEveryFrame(pollHttp), true);

// In bytes: 4 MiB for a text, 256 MiB for a download.
constexpr std::size_t largestAnswer = 4 << 20, largestFile = 256 << 20;
constexpr long silentBelow = 100;  // bytes per second; slower connections count as silent

using LocalService = std::function<std::string(const HttpRequest&)>;
// A function, since services register before main().
auto& localServices() {
  static std::vector<std::pair<std::string, LocalService>> services;
  return services;
}

struct Transfer {
  HttpRequest request;
  std::function<bool(std::string_view bytes)> take;  // returns false if the bytes can't be stored
  std::function<void(CURLcode)> ended;
  std::function<void(std::size_t bytes)> progress = {};
  std::size_t most = largestAnswer;
  long seconds = httpPatience.answer;  // limit for the whole request; 0: none
  bool post = false;
  std::size_t received = 0, told = 0;
  char reason[CURL_ERROR_SIZE] = "";  // why it has failed
};
// A map, since its entries don't move when others come or go: curl holds pointers to the transfer,
// its `reason` and its body until the handle is cleaned up.
std::map<CURL*, Transfer> transfers;

struct LocalRequest {
  LocalService serve;
  Transfer transfer;
};
std::vector<LocalRequest> localRequests;

// Never cleaned up, since that would wait for name look-ups that are still running.
CURLM* network() {
  static CURLM* const network = newNetwork();
  return network;
}

// Curl's write callback, also used for local answers. Returning less than `count` makes curl end
// the transfer with CURLE_WRITE_ERROR.
std::size_t receive(const char* bytes, std::size_t, std::size_t count, void* target) {
  Transfer& transfer = *static_cast<Transfer*>(target);
  // `received` can't exceed `most`, so the subtraction doesn't wrap, whereas a sum with `count`
  // might.
  if (count > transfer.most - transfer.received || !transfer.take({bytes, count})) return 0;
  transfer.received += count;
  return count;
}

// The address for the log, without a password before the host, and without what follows the path, which may contain tokens.
std::string withoutSecrets(const std::string& url) {
  std::string shown = url.substr(0, url.find_first_of("?#"));
  const std::size_t scheme = shown.find("://"), host = scheme == shown.npos ? 0 : scheme + 3;
  // Only an "@" before the first slash after the host ends a password; a later one belongs to the
  // path and stays.
  const std::size_t at = shown.rfind('@', shown.find('/', host));
  if (at != shown.npos && at >= host) shown.erase(host, at + 1 - host);
  return shown;
}

void start(Transfer request) {
  // Searched from the back, so of several matching prefixes the one registered last serves.
  const auto service = std::find_if(localServices().rbegin(), localServices().rend(),
                                    [&](const auto& service) { return request.request.url.starts_with(service.first); });
  if (service != localServices().rend()) {
    localRequests.push_back({service->second, std::move(request)});
    return;
  }
  CURL* const handle = curl_easy_init();
  // Stored before the options are set, since they take pointers into the stored transfer.
  Transfer& transfer = transfers[handle] = std::move(request);
  curl_easy_setopt(handle, CURLOPT_URL, transfer.request.url.c_str());
  curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, transfer.reason);
  curl_easy_setopt(handle, CURLOPT_DEFAULT_PROTOCOL, "http");
  curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
  // A request that began encrypted can't be redirected to plain http.
  curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, isEncrypted(transfer.request.url) ? "https" : "http,https");
  curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
  // Turns statuses from 400 on into CURLE_HTTP_RETURNED_ERROR, which forText() still counts as
  // having reached the server.
  curl_easy_setopt(handle, CURLOPT_FAILONERROR, 1L);
  curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // a cancelled request doesn't wait for its name look-up
  curl_easy_setopt(handle, CURLOPT_SSL_OPTIONS, certificateChecks);
  curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, httpPatience.connecting);
  curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, silentBelow);
  curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, httpPatience.silence);
  // Refuses a file whose announced size is too large; receive() also counts the bytes that come
  // without an announced size.
  curl_easy_setopt(handle, CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(transfer.most));
  curl_easy_setopt(handle, CURLOPT_TIMEOUT, transfer.seconds);
  curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, receive);
  curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
  if (transfer.post) {
    curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(transfer.request.body.size()));
    // Curl doesn't copy the body but reads it from the transfer while sending.
    curl_easy_setopt(handle, CURLOPT_POSTFIELDS, transfer.request.body.c_str());
  }
  curl_multi_add_handle(network(), handle);
}

Transfer forText(HttpRequest request, HttpAnswer answer, std::function<void()> unreachable) {
  // Shared by both callbacks: `take` fills it and `ended` hands it on.
  const auto text = std::make_shared<std::string>();
  return {.request = std::move(request),
          .take =
              [text](std::string_view bytes) {
                text->append(bytes);
                return true;
              },
          .ended =
              [text, answer = std::move(answer), unreachable = std::move(unreachable)](CURLcode result) {
                const bool reached = result == CURLE_OK || result == CURLE_HTTP_RETURNED_ERROR;
                // Without `unreachable`, a failed connection gives an empty answer, just as an
                // HTTP error does.
                if (!reached && unreachable) return unreachable();
                if (text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);  // a byte order mark
                text->erase(text->find_last_not_of(" \t\r\n") + 1);        // some services end their text with a new line
                answer(result == CURLE_OK ? std::move(*text) : "");
              }};
}

bool insecure = false;  // whether the last request that failed had no secure connection

std::vector<std::pair<double, std::function<void()>>> later;  // requests to repeat, with the run time at which they are due

}  // namespace

void httpGet(const std::string& url, HttpAnswer answer, std::function<void()> unreachable) {
  start(forText({url, ""}, std::move(answer), std::move(unreachable)));
}

void httpGetPatiently(const std::string& url, std::function<bool(const std::string&)> willDo, HttpAnswer answer) {
  constexpr double patience = 30, longestPause = 3;
  constexpr int mostTries = 11;
  // The lambda gets itself as an argument, since it can't capture itself while it is being made.
  // `since` is set once, so the patience covers all tries together.
  const auto ask = [=, since = runTime()](const auto& ask, int tries) -> void {
    httpGet(url, [=](const std::string& text) {
      // Pauses last 1, 2 and then 3 seconds. Eleven tries have 1 + 2 + 8 * 3 = 27 seconds of
      // pauses, so the 30 seconds run out first only if answers are slow.
      const double pause = std::min<double>(tries, longestPause);
      if (willDo(text)) return answer(text);
      if (tries == mostTries || runTime() + pause - since >= patience) {
        debugLog("gives up, since no answer from ", withoutSecrets(url), " could be used");
        // The caller gets the last text even though willDo() refused it, and it may be empty.
        return answer(text);
      }
      later.emplace_back(runTime() + pause, [=] { ask(ask, tries + 1); });
    });
  };
  ask(ask, 1);
}

// A wrong clock makes valid certificates look expired or not yet valid, so after a failed secure
// connection the text names the system time too.
std::string_view whatToCheck() { return insecure ? "网络和系统时间" : "网络"; }

void httpPost(const std::string& url, const std::string& body, HttpAnswer answer) {
  Transfer transfer = forText({url, body}, std::move(answer), {});
  transfer.post = true;
  start(std::move(transfer));
}

void httpDownload(const std::string& url, const std::string& file, std::function<void(std::size_t)> progress,
                  std::function<void(bool)> ended) {
  const auto written = std::make_shared<std::ofstream>(writeSaved(file));
  // A download has no limit for its whole duration, but the limits for connecting and for silence
  // still end one that is stuck.
  start({.request = {url, ""},
         .take =
             [written](std::string_view bytes) {
               return static_cast<bool>(written->write(bytes.data(), static_cast<std::streamsize>(bytes.size())));
             },
         .ended =
             [written, file, ended = std::move(ended)](CURLcode result) {
               // Asked before closing, since a closed stream has no position and gives -1.
               const bool any = written->tellp() > 0;
               written->close();
               // Closing writes out what is still buffered, so a full disk may show only now.
               const bool stored = written->good(), whole = any && result == CURLE_OK && stored;
               if (!whole) removeSaved(file);  // first, since the log may need its room on a full disk
               if (!stored) debugLog("this device has no room for a download, or the client may not write there: ", file);
               else if (!any && result == CURLE_OK) debugLog("the download is an empty file: ", file);
               ended(whole);
             },
         .progress = std::move(progress),
         .most = largestFile,
         .seconds = 0});
}

void pollHttp() {
  const auto waits = [](const auto& entry) { return entry.first > runTime(); };
  const auto due = std::stable_partition(later.begin(), later.end(), waits);
  // Copied out before any is called, so that a call may add to `later` without disturbing this
  // loop.
  const std::vector ready(due, later.end());
  later.erase(due, later.end());
  for (const auto& [when, ask] : ready) ask();

  // The list is emptied first: a request that a callback starts here waits for the next poll
  // instead of growing the list under the loop.
  for (LocalRequest& local : std::exchange(localRequests, {})) {
    const std::string answer = local.serve(local.transfer.request);
    const bool taken = receive(answer.data(), 1, answer.size(), &local.transfer) == answer.size();
    local.transfer.ended(taken ? CURLE_OK : CURLE_WRITE_ERROR);
  }

  if (transfers.empty()) return;
  int running = 0, waiting = 0;
  curl_multi_perform(network(), &running);
  // However many pieces have arrived, progress is told at most once per poll, and before `ended`.
  for (auto& [handle, transfer] : transfers)
    if (transfer.progress && changeTo(transfer.told, transfer.received)) transfer.progress(transfer.received);
  while (const CURLMsg* message = curl_multi_info_read(network(), &waiting)) {
    CURL* const handle = message->easy_handle;
    // Read before the handle is removed, since the message doesn't outlive that.
    const CURLcode result = message->data.result;
    curl_multi_remove_handle(network(), handle);
    curl_easy_cleanup(handle);
    // Taken out after the cleanup, until which curl may use its buffers, and before `ended`, which
    // may start a request whose new handle has the same address.
    const Transfer transfer = std::move(transfers.extract(handle).mapped());
    if (result != CURLE_OK) {
      debugLog(result == CURLE_WRITE_ERROR ? "can't take what comes from " : "no answer from ",
               withoutSecrets(transfer.request.url), ": ", *transfer.reason ? transfer.reason : curl_easy_strerror(result));
      insecure = result == CURLE_PEER_FAILED_VERIFICATION || result == CURLE_SSL_CONNECT_ERROR;
    }
    transfer.ended(result);
  }
}

void answerLocally(const std::string& urlPrefix, LocalService serve) {
  localServices().emplace_back(urlPrefix, std::move(serve));
}
