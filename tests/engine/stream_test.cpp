/*
 * Connects streams to small servers in the same program and keeps calling receive until the
 * expected state is reached. The servers' handlers work on plain sockets while the test goes on,
 * and either echo what they hear or leave it in a variable that the test checks afterwards.
 */
#include "engine/stream.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "tcp_server.h"

namespace {

TEST(TcpStream, CarriesMuchBothWaysAndAllOfItBeforeTheEnd) {
  const TcpServer echo([](int connection) {
    std::string heard;
    char part[4096];
    while (!heard.ends_with("end")) {
      const ssize_t count = recv(connection, part, sizeof part, 0);
      if (count <= 0) return;
      heard.append(part, count);
    }
    // A call may send just a part, so the loop goes on from there. MSG_NOSIGNAL keeps a lost
    // connection from ending the test by SIGPIPE.
    for (std::size_t sent = 0; sent < heard.size();) sent += send(connection, &heard[sent], heard.size() - sent, MSG_NOSIGNAL);
  });
  std::string bytes(5'000'000, '\0');
  for (std::size_t i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<char>(i * i >> 7);
  bytes += "end";

  const auto stream = connectTo("127.0.0.1", echo.port);
  EXPECT_EQ(stream->state(), Stream::State::connecting);
  // The connection doesn't stand yet, so the stream has to keep the bytes until it does. The echo
  // waits for "end", so all five million must go out before any come back.
  stream->send(bytes);
  std::string back;
  ASSERT_TRUE(comes([&] {
    back += stream->receive();
    return stream->state() == Stream::State::closed;
  }));
  // EXPECT_EQ would print megabytes on a failure.
  EXPECT_TRUE(back == bytes);
}

TEST(TcpStream, IsClosedWhenNobodyCanBeReached) {
  for (const auto& [host, port] : {std::pair("127.0.0.1", 1), {"127.0.0.1", 99999}, {"", 80}, {"a b", 80}}) {
    const auto stream = connectTo(host, port);
    EXPECT_TRUE(comes([&] { return stream->receive(), stream->state() == Stream::State::closed; })) << host;
  }
}

TEST(TcpStream, IsUnreadableOnTheWayIfTheHostSaysSo) {
  std::string heard;
  const TcpServer listener([&](int connection) {
    char part[4096];
    // A failed recv returns -1, which would be a huge length; it counts as nothing heard.
    heard.assign(part, std::max<ssize_t>(recv(connection, part, sizeof part, 0), 0));
  });
  const auto stream = connectTo("https://127.0.0.1", listener.port);
  stream->send("the player's token");
  ASSERT_TRUE(comes([&] { return stream->receive(), stream->state() == Stream::State::closed; }));
  EXPECT_FALSE(heard.empty());
  EXPECT_EQ(heard.find("token"), heard.npos);
}

TEST(TcpStream, CuttingClosesTheServersEnd) {
  std::atomic<bool> closed = false;
  const TcpServer server([&](int connection) {
    char byte;
    // A result of 0 means that the other side has closed the connection in order; an error would
    // be -1 and leave this false.
    closed = recv(connection, &byte, 1, 0) == 0;
  });
  auto stream = connectTo("127.0.0.1", server.port);
  ASSERT_TRUE(comes([&] { return stream->receive(), stream->state() == Stream::State::open; }));
  stream = nullptr;
  EXPECT_TRUE(comes([&] { return closed.load(); }));
}

}  // namespace
