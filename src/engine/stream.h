// A connection that carries bytes to a server and back. No call blocks.
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

// Destroying a stream closes the connection.
class Stream {
 public:
  enum class State { connecting, open, closed };

  virtual ~Stream() = default;
  virtual void send(std::string_view bytes) = 0;
  // Returns what has arrived since the last call. Has to be called once a frame, since it also drives connecting and sending.
  virtual std::string receive() = 0;
  // Closed: the peer has closed the connection or was never reached, and all that it sent has been received.
  virtual State state() const = 0;
};

std::unique_ptr<Stream> connectTo(const std::string& host, int port);

// Serves a host on any port without the network: `accept` gets the server's end of each stream that is opened to it.
void serveLocally(const std::string& host, std::function<void(std::unique_ptr<Stream> client)> accept);
