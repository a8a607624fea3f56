#include "base/requests.h"

#include <algorithm>
#include <string>

#include "engine/stage.h"
#include "engine/timer.h"

namespace {

constexpr double patience = 5;  // seconds

struct Request {
  Command command;
  std::string body;
  std::vector<Command> answers;
  NodeRef button;
  double sent = runTime();
};

std::vector<Request>& awaited() {
  static std::vector<Request> requests;
  return requests;
}

auto find(auto isIt) { return std::ranges::find_if(awaited(), isIt); }

void end(std::vector<Request>::iterator request) {
  const NodeRef button = request->button;
  awaited().erase(request);
  if (find([&](const Request& other) { return other.button == button; }) == awaited().end()) button->setWaiting(false);
}

[[maybe_unused]] const bool joined = [] {
  pollEveryFrame([] {
    const auto late = [](const Request& request) { return runTime() - request.sent >= patience; };
    for (auto request = find(late); request != awaited().end(); request = find(late)) end(request);
  });
  return true;
}();

}  // namespace

bool isAwaited(Command command) {
  return find([&](const Request& request) { return request.command == command; }) != awaited().end();
}

void request(Command command, std::string_view body, const std::vector<Command>& answers) {
  if (!answers.empty() && isConnected()) {
    const auto same = [&](const Request& request) { return request.command == command && request.body == body; };
    if (find(same) != awaited().end()) return;
    awaited().push_back({command, std::string(body), answers, handled()});
    handled()->setWaiting(true);
  }
  send_msg(command, body);
}

void answerCame(Command answer) {
  const auto request = find([&](const Request& request) { return std::ranges::count(request.answers, answer) > 0; });
  if (request != awaited().end()) end(request);
}

void refuseRequest(Command command, int why) {
  const auto request =
      find([&](const Request& request) { return command == Command{} || request.command == command; });
  if (request == awaited().end()) return;
  const Command refused = request->command;
  end(request);
  requestRefused(refused, why);
}

void endRequests() {
  while (!awaited().empty()) end(awaited().begin());
}
