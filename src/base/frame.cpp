/*
 * Packs messages into frames, cuts a byte stream back into them, and looks up the handler for a
 * message's command. A reader is fed with add in pieces of any size; next is called until it
 * returns nothing. Consumed bytes are only skipped by next and removed by the following add, and
 * one impossible length stops the reader for good.
 */
#include "base/frame.h"

#include <utility>

#include "engine/log.h"

namespace {

constexpr std::size_t lengthSize = 4, commandSize = 4, headSize = 8;

std::string bigEndian(std::uint32_t number) {
  std::string bytes;
  for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(number >> shift);
  return bytes;
}

std::uint32_t numberAt(std::string_view bytes, std::size_t place) {
  std::uint32_t number = 0;
  for (const unsigned char byte : bytes.substr(place, 4)) number = number << 8 | byte;
  return number;
}

}  // namespace

std::string frame(Command command, std::string_view body, std::uint32_t request) {
  return bigEndian(static_cast<std::uint32_t>(headSize + body.size())) +
         bigEndian(std::uint32_t{command.main} << 16 | command.sub) + bigEndian(request) + std::string(body);
}

void FrameReader::add(std::string_view more) {
  bytes.erase(0, std::exchange(read, 0));
  bytes += more;
}

std::optional<Frame> FrameReader::next() {
  if (garbage || bytes.size() - read < lengthSize) return {};
  const std::size_t length = numberAt(bytes, read);
  garbage = length < headSize || length > largestMessage;
  // The length counts the head and the body but not itself: a body of 5 bytes gives 13, and 17
  // bytes must have arrived. Until then read stays where it is, so a later call starts over.
  if (garbage || bytes.size() - read - lengthSize < length) return {};
  const std::uint32_t command = numberAt(bytes, read + lengthSize);
  const std::uint32_t request = numberAt(bytes, read + lengthSize + commandSize);
  const std::size_t body = read + lengthSize + headSize;
  read += lengthSize + length;
  return Frame{make_cmd(command >> 16, command & 0xffff), bytes.substr(body, length - headSize), request};
}

void MessageHandlers::set(Command command, MessageHandler handler) { handlers[command] = std::move(handler); }

void MessageHandlers::handle(const Frame& message) const {
  const auto found = handlers.find(message.command);
  if (found == handlers.end() || !found->second) {
    debugLog("no handler for ", message.command.main, "/", message.command.sub);
    return;
  }
  const MessageHandler handler = found->second;  // a copy, since the handler may replace itself
  handler(message.body);
}
