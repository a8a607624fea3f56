// The connection to the game server: commands go out, replies come in, each a pair of a main category and
// a sub id with a body. What the pairs mean stands in proto/.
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

// Lost without a word while there is no connection.
void send_msg(Command, std::string_view body = "", std::uint32_t request = 0);  // its number, if it is awaited

// The body is the handler's for the time of the call.
using MessageHandler = std::function<void(std::string_view body)>;

// Takes the replies of a pair from now on, in place of the handler before.
void CallbackMsg(std::uint16_t main, std::uint16_t sub, MessageHandler);

// Ends the connection before, if any. `opened` comes once the server can be spoken to; `lost` when it can't
// be reached, is gone, silent, or sends what is no message. Neither comes after stopConnection().
void openConnection(const std::string& address, int port, std::function<void()> opened,
                    std::function<void()> lost);

// Cuts the connection. From here on nothing goes out or comes in, replies that have arrived included.
void stopConnection();

// Hands out what has happened; called once a frame.
void pollConnection();
