// The connection to the game server. Each message is a main category, a sub id and a body; proto/ describes them.
#pragma once
#include <compare>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

struct Command {
  std::uint16_t main, sub;
  auto operator<=>(const Command&) const = default;
};
constexpr Command make_cmd(std::uint16_t main, std::uint16_t sub) { return {main, sub}; }

bool isConnected();

// Does nothing without a connection. `request` is the request's number, 0 if no answer is awaited.
void send_msg(Command, std::string_view body = "", std::uint32_t request = 0);

// The body is valid only during the call.
using MessageHandler = std::function<void(std::string_view body)>;

// Sets the handler for a kind of message, in place of an earlier one.
void CallbackMsg(std::uint16_t main, std::uint16_t sub, MessageHandler);

// Closes an earlier connection first. `opened` is called when the server has accepted the connection; `lost` when it can't be
// reached, closes the connection, falls silent, or sends malformed data. After stopConnection() neither is called.
void openConnection(const std::string& address, int port, std::function<void()> opened, std::function<void()> lost);

// Closes the connection. Messages that have arrived but weren't handled yet are dropped.
void stopConnection();

// Calls the handlers for all that has arrived. Called once a frame.
void pollConnection();
