#include "engine/stream.h"

#include <gtest/gtest.h>
#include <netdb.h>

#include "tcp_server.h"

// A name server that doesn't answer.
extern "C" int getaddrinfo(const char*, const char*, const addrinfo*, addrinfo**) {
  std::this_thread::sleep_for(std::chrono::seconds(30));
  return EAI_AGAIN;
}

namespace {

TEST(TcpStream, CarriesMuchBothWaysAndAllOfItBeforeTheEnd) {
  const TcpServer echo([](int connection) {
    std::string heard;
    char part[4096];
    while (!heard.ends_with("end")) {
      const ssize_t count = read(connection, part, sizeof part);
      if (count <= 0) return;
      heard.append(part, count);
    }
    for (std::size_t sent = 0; sent < heard.size();)
      sent += write(connection, &heard[sent], heard.size() - sent);
  });
  std::string bytes(5'000'000, '\0');
  for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<char>(i * i >> 7);
  bytes += "end";

  const auto stream = connectTo("127.0.0.1", echo.port);
  EXPECT_EQ(stream->state(), Stream::State::connecting);
  stream->send(bytes);
  std::string back;
  ASSERT_TRUE(comes([&] {
    back += stream->receive();
    return stream->state() == Stream::State::closed;
  }));
  EXPECT_TRUE(back == bytes);
}

TEST(TcpStream, IsClosedWhenNobodyCanBeReached) {
  for (const auto& [host, port] : {std::pair("127.0.0.1", 1), {"127.0.0.1", 99999}, {"", 80}, {"a b", 80}}) {
    const auto stream = connectTo(host, port);
    EXPECT_TRUE(comes([&] { return stream->receive(), stream->state() == Stream::State::closed; })) << host;
  }
}

TEST(TcpStream, CanBeCutWhileTheNameIsLookedUp) {
  auto stream = connectTo("game.example", 80);
  for (int frame = 0; frame < 10; ++frame) stream->receive();
  EXPECT_EQ(stream->state(), Stream::State::connecting);
  const auto start = std::chrono::steady_clock::now();
  stream = nullptr;
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));
}

TEST(TcpStream, CuttingClosesTheServersEnd) {
  std::atomic<bool> closed = false;
  const TcpServer server([&](int connection) {
    char byte;
    closed = read(connection, &byte, 1) == 0;
  });
  auto stream = connectTo("127.0.0.1", server.port);
  ASSERT_TRUE(comes([&] { return stream->receive(), stream->state() == Stream::State::open; }));
  stream = nullptr;
  EXPECT_TRUE(comes([&] { return closed.load(); }));
}

}  // namespace
