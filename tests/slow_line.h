// A connection on which requests reach the server late.
#pragma once
#include <deque>
#include <memory>

#include "base/frame.h"
#include "engine/stage.h"
#include "engine/stream.h"
#include "engine/timer.h"
#include "practice/accounts.h"
#include "practice/game_server.h"

class SlowLine : public Stream {
 public:
  static inline double seconds = 0;  // the delay; 0: everything arrives at once, including what is on its way
  // Takes effect from the next connection to the practice world on.
  static void lay() {
    serveLocally(practiceHost,
                 [](std::unique_ptr<Stream> client) { visitPracticeServer(std::make_unique<SlowLine>(std::move(client))); });
  }

  explicit SlowLine(std::unique_ptr<Stream> client) : client(std::move(client)) {}
  void send(std::string_view bytes) override { client->send(bytes); }
  std::string receive() override {
    if (std::string sent = client->receive(); !sent.empty()) onTheirWay.emplace_back(runTime() + seconds, std::move(sent));
    std::string arrived;
    for (; !onTheirWay.empty() && (seconds == 0 || runTime() >= onTheirWay.front().first); onTheirWay.pop_front())
      arrived += onTheirWay.front().second;
    return arrived;
  }
  State state() const override { return client->state(); }

 private:
  const std::unique_ptr<Stream> client;
  std::deque<std::pair<double, std::string>> onTheirWay;
};

// The first base class of a test whose hero enters the world before the test begins.
struct OnSlowLine {
  OnSlowLine() { SlowLine::lay(); }
};
