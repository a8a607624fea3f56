// A server on this machine, for what goes over the network.
#pragma once
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <functional>
#include <thread>

class TcpServer {
 public:
  // Serves one connection after the other, beside the test's thread.
  explicit TcpServer(std::function<void(int connection)> serve) : TcpServer(16) {
    accepting = std::thread([this, serve = std::move(serve)] {
      for (int connection; (connection = accept(listener, nullptr, nullptr)) >= 0; close(connection))
        serve(connection);
    });
  }
  // Accepts nobody: connections wait, and once more than `waiting` do, new ones aren't even answered.
  explicit TcpServer(int waiting) : listener(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    listen(listener, waiting);
    port = ntohs(address.sin_port);
  }
  ~TcpServer() {
    shutdown(listener, SHUT_RDWR);
    if (accepting.joinable()) accepting.join();
    close(listener);
  }

  int port = 0;

 private:
  int listener;
  std::thread accepting;
};

// Whether it comes true within some seconds, asked again and again.
inline bool comes(const std::function<bool()>& happened) {
  using namespace std::chrono_literals;
  for (const auto end = std::chrono::steady_clock::now() + 20s; std::chrono::steady_clock::now() < end;) {
    if (happened()) return true;
    std::this_thread::sleep_for(1ms);
  }
  return false;
}
