#include "engine/stream.h"

#include <array>
#include <map>
#include <utility>

#include "engine/curl.h"
#include "engine/http.h"
#include "engine/log.h"

namespace {

// Uses libcurl, which looks names up in the background and tries IPv6 and IPv4 at the same time, so that a device connects even
// if one of them doesn't work in its network. If the host begins with "https://", the connection is encrypted, and the host has
// to have a valid certificate.
class TcpStream : public Stream {
 public:
  TcpStream(const std::string& host, int port) {
    const bool ipv6 = !isEncrypted(host) && host.find(':') != std::string::npos;
    const std::string scheme = isEncrypted(host) ? "" : "http://";  // nothing is sent but the bytes of this stream
    const std::string url = scheme + (ipv6 ? "[" + host + "]" : host) + ":" + std::to_string(port);
    curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, reason);
    curl_easy_setopt(handle, CURLOPT_SSL_ENABLE_ALPN, 0L);  // it would offer to speak HTTP
    curl_easy_setopt(handle, CURLOPT_SSL_OPTIONS, certificateChecks);
    curl_easy_setopt(handle, CURLOPT_CONNECT_ONLY, 1L);
    curl_easy_setopt(handle, CURLOPT_PROXY, "");
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // closing doesn't wait for the name look-up
    curl_multi_add_handle(network, handle);
  }

  ~TcpStream() override {
    curl_multi_remove_handle(network, handle);
    curl_easy_cleanup(handle);
    curl_multi_cleanup(network);
  }

  void send(std::string_view bytes) override {
    unsent += bytes;
    if (now == State::open) flush();
  }

  std::string receive() override {
    if (now == State::connecting) connect();
    if (now != State::open) return "";
    const bool sends = flush();
    std::string arrived;
    std::array<char, 1 << 16> part;
    std::size_t count = 0;
    // The limit keeps a peer that sends without end from blocking the frame.
    while (now == State::open && arrived.size() < 1 << 20) {
      const CURLcode result = curl_easy_recv(handle, part.data(), part.size(), &count);
      if (result == CURLE_AGAIN && sends) break;
      if (result == CURLE_OK && count > 0) {
        arrived.append(part.data(), count);
        continue;
      }
      now = State::closed;
      debugLog(result == CURLE_OK ? "the server has ended the connection" : "the connection broke on its way to the server");
    }
    return arrived;
  }

  State state() const override { return now; }

 private:
  void connect() {
    int running = 0, waiting = 0;
    curl_multi_perform(network, &running);
    const CURLMsg* message = curl_multi_info_read(network, &waiting);
    if (!message) return;
    now = message->data.result == CURLE_OK ? State::open : State::closed;
    if (now == State::closed) debugLog("no connection: ", *reason ? reason : curl_easy_strerror(message->data.result));
  }

  // Returns false if the connection doesn't take bytes any more.
  bool flush() {
    CURLcode result = CURLE_OK;
    std::size_t count = 0;
    while (!unsent.empty() && (result = curl_easy_send(handle, unsent.data(), unsent.size(), &count)) == CURLE_OK)
      unsent.erase(0, count);
    return result == CURLE_OK || result == CURLE_AGAIN;
  }

  CURLM* const network = newNetwork();
  CURL* const handle = curl_easy_init();
  State now = State::connecting;
  std::string unsent;
  char reason[CURL_ERROR_SIZE] = "";  // why it couldn't connect
};

// One direction of a connection within the process.
struct Pipe {
  std::string bytes;
  bool closed = false;
};

class LocalStream : public Stream {
 public:
  LocalStream(std::shared_ptr<Pipe> in, std::shared_ptr<Pipe> out) : in(std::move(in)), out(std::move(out)) {}
  ~LocalStream() override { in->closed = out->closed = true; }
  void send(std::string_view bytes) override { out->bytes += bytes; }
  std::string receive() override { return std::exchange(in->bytes, {}); }
  State state() const override { return in->closed && in->bytes.empty() ? State::closed : State::open; }

 private:
  const std::shared_ptr<Pipe> in, out;
};

// A function, since servers register before main().
auto& localServers() {
  static std::map<std::string, std::function<void(std::unique_ptr<Stream>)>> servers;
  return servers;
}

}  // namespace

std::unique_ptr<Stream> connectTo(const std::string& host, int port) {
  const auto server = localServers().find(host);
  if (server == localServers().end()) return std::make_unique<TcpStream>(host, port);
  const auto up = std::make_shared<Pipe>(), down = std::make_shared<Pipe>();
  server->second(std::make_unique<LocalStream>(up, down));
  return std::make_unique<LocalStream>(down, up);
}

void serveLocally(const std::string& host, std::function<void(std::unique_ptr<Stream>)> accept) {
  localServers()[host] = std::move(accept);
}
