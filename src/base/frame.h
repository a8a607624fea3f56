// How messages travel: the length of the rest in 4 bytes, main category and sub id in 2 bytes each, the number of the request
// in 4 bytes, the body.
// Numbers are big-endian. Both ends of a connection use this.
#pragma once
#include <map>
#include <optional>

#include "base/connection.h"

// All but the length.
inline constexpr std::size_t largestMessage = 1 << 20;

std::string frame(Command, std::string_view body, std::uint32_t request = 0);

struct Frame {
  Command command;
  std::string body;
  std::uint32_t request = 0;  // which it is, or answers; 0: none
};
inline std::string frame(const Frame& message) { return frame(message.command, message.body, message.request); }

class FrameReader {
 public:
  void add(std::string_view bytes);
  // The next whole message, if there is one.
  std::optional<Frame> next();
  // The peer sent a length that no message has. Nothing more can be read.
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
