/*
 * Checks that a stream can be destroyed at once while its name lookup still blocks.
 */
#include <gtest/gtest.h>
#include <netdb.h>

#include <chrono>
#include <thread>

#include "engine/stream.h"

// Replaces the name lookup by one that doesn't answer.
extern "C" int getaddrinfo(const char*, const char*, const addrinfo*, addrinfo**) {
  std::this_thread::sleep_for(std::chrono::seconds(30));
  return EAI_AGAIN;
}

namespace {

TEST(TcpStream, CanBeCutWhileTheNameIsLookedUp) {
  auto stream = connectTo("game.example", 80);
  for (int frame = 0; frame < 10; ++frame) stream->receive();
  EXPECT_EQ(stream->state(), Stream::State::connecting);
  const auto start = std::chrono::steady_clock::now();
  stream = nullptr;
  // The lookup sleeps for 30 seconds, so a destructor that waited for it would miss this bound of
  // 20.
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));
}

}  // namespace
