// By what the answer to a request is known: many messages come as news, too, or answer others. proto/ tells it (answered_by).
#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "base/connection.h"

namespace google::protobuf {
class Message;
}

struct Answer {
  Command command;
  std::function<bool(std::string_view request, std::string_view answer)> fits;  // their bodies; none: each does
};
struct Awaited {
  std::vector<Answer> answers;
  bool isQuestion = false;  // it costs and brings nothing
  bool isOwn = false;       // a question of the client's own, that no button waits for
};
const Awaited& awaitedBy(Command request);  // once it has been sent

// A message may leave out of which kind a thing is, once it has been told. Whoever keeps the things adds it here, for the answer
// to be known by it.
inline std::function<void(google::protobuf::Message&)> tellsKinds;

// How many seconds an answer takes at the least, as heartbeats have shown; 0: not known yet.
double quickestAnswer();

void answerCame(Command, std::string_view body);  // for the connection
