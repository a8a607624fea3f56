// A server on this machine, for tests of network connections.
#pragma once
#ifdef _WIN32
#include <winsock2.h>
#include <ws2tcpip.h>
#else
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>
#endif

#include <atomic>
#include <chrono>
#include <functional>
#include <thread>

#ifdef _WIN32
constexpr int MSG_NOSIGNAL = 0;
inline void closeSocket(int socket) { closesocket(socket); }
// Wine may not report to a sender that the connection was closed.
inline void limitSending(int socket) {
  const DWORD milliseconds = 2000;
  setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, reinterpret_cast<const char*>(&milliseconds), sizeof milliseconds);
}
[[maybe_unused]] inline const bool networkStarted = [] {
  WSADATA about;
  return WSAStartup(MAKEWORD(2, 2), &about) == 0;
}();
#else
inline void closeSocket(int socket) { close(socket); }
inline void limitSending(int) {}
#endif

class TcpServer {
 public:
  // Serves one connection after the other, on a thread of its own.
  explicit TcpServer(std::function<void(int connection)> serve) : TcpServer(16) {
    accepting = std::thread([this, serve = std::move(serve)] {
      for (int connection; (connection = accept(listener, nullptr, nullptr)) >= 0; closeSocket(connection)) {
        if (ending) break;
        limitSending(connection);
        serve(connection);
      }
    });
  }
  // Accepts no connections. Up to `waiting` of them wait; further ones aren't answered at all.
  explicit TcpServer(int waiting) : listener(socket(AF_INET, SOCK_STREAM, 0)) {
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    listen(listener, waiting);
    port = ntohs(address.sin_port);
  }
  ~TcpServer() {
    ending = true;
    if (accepting.joinable()) {  // a last connection wakes the thread
      const int last = socket(AF_INET, SOCK_STREAM, 0);
      connect(last, reinterpret_cast<sockaddr*>(&address), sizeof address);
      accepting.join();
      closeSocket(last);
    }
    closeSocket(listener);
  }

  int port = 0;

 private:
  sockaddr_in address{.sin_family = AF_INET};
  int listener;
  std::atomic<bool> ending = false;
  std::thread accepting;
};

// Returns whether the condition becomes true within 20 seconds, and checks it again and again.
inline bool comes(const std::function<bool()>& happened) {
  using namespace std::chrono_literals;
  for (const auto end = std::chrono::steady_clock::now() + 20s; std::chrono::steady_clock::now() < end;) {
    if (happened()) return true;
    std::this_thread::sleep_for(1ms);
  }
  return false;
}
