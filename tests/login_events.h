// Records the events that screens receive during the login, in their order.
#pragma once
#include <string>
#include <utility>
#include <vector>

#include "state/session.h"

class LoginEvents {
 public:
  // Returns all events since the last call.
  std::vector<std::string> take() { return std::exchange(events, {}); }

 private:
  Listening note(Event<>& event, const char* name) {
    return event.listen([this, name] { events.push_back(name); });
  }
  std::vector<std::string> events;
  const Listening listening[7] = {
      note(characterWanted, "character wanted"),
      note(worldOpen, "world open"),
      note(connectionLost, "lost"),
      note(loggedInElsewhere, "elsewhere"),
      loginRefused.listen([this](int message) { events.push_back("refused " + std::to_string(message)); }),
      characterRefused.listen([this](int message) { events.push_back("no " + std::to_string(message)); }),
      accountBanned.listen(
          [this](int type, int seconds) { events.push_back("banned " + std::to_string(type) + " " + std::to_string(seconds)); })};
};
