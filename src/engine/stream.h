// Bytes to a server and back. Nothing here waits.
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

// Destroying a stream cuts it.
class Stream {
 public:
  enum class State { connecting, open, closed };

  virtual ~Stream() = default;
  virtual void send(std::string_view bytes) = 0;
  // What has arrived since the last call. Called once a frame, for it also carries on what is under way.
  virtual std::string receive() = 0;
  // Closed: the peer is gone, or was never reached, and all that it sent has been received.
  virtual State state() const = 0;
};

std::unique_ptr<Stream> connectTo(const std::string& host, int port);

// Serves a host in place of the network, whatever the port: gets the server's end of each stream to it.
void serveLocally(const std::string& host, std::function<void(std::unique_ptr<Stream> client)> accept);
