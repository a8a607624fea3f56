// The frames of the game protocol, for both ends of a connection: the length of what follows (4 bytes), main category and sub id
// (2 bytes each), the number of the request (4 bytes), the body. Numbers are big-endian.
#pragma once
#include <map>
#include <optional>

#include "base/connection.h"

// In bytes, without the length field.
inline constexpr std::size_t largestMessage = 1 << 20;

std::string frame(Command, std::string_view body, std::uint32_t request = 0);

struct Frame {
  Command command;
  std::string body;
  std::uint32_t request = 0;  // the number of the request that this frame is, or answers; 0: none
};
inline std::string frame(const Frame& message) { return frame(message.command, message.body, message.request); }

class FrameReader {
 public:
  void add(std::string_view bytes);
  // The next whole message, if there is one.
  std::optional<Frame> next();
  // The peer has sent an impossible length, so the rest of the stream can't be read.
  bool broken() const { return garbage; }

 private:
  std::string bytes;
  std::size_t read = 0;
  bool garbage = false;
};

class MessageHandlers {
 public:
  void set(Command, MessageHandler);
  void handle(const Frame&) const;

 private:
  std::map<Command, MessageHandler> handlers;
};
