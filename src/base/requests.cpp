#include "base/requests.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>
#include <utility>

#include "base/answers.h"
#include "base/request_end.h"
#include "base/roles.h"
#include "base/screen_stack.h"
#include "engine/list.h"
#include "engine/sight.h"
#include "engine/stage.h"
#include "engine/timer.h"

namespace {

std::int64_t ingots() { return PlayerPool.getHero()->dwZhuGold; }

constexpr double patience = 5, memory = 60;  // seconds: for an answer, and for one that was given up

struct Request {
  Command command;
  std::string body;
  const Awaited* awaited;
  NodeRef button;
  bool wasTapped = static_cast<bool>(button);  // which may be gone by now
  double sent = runTime(), wanted = sent;  // when it was last asked for
  // A server may answer a page's question and a purchase at once, or never the question: once that has taken an answer that
  // fits this request, too, it counts as answered from then on, if no other comes.
  double heard = std::numeric_limits<double>::infinity();
  std::int64_t purse = ingots();
  int number = ++count;
  std::vector<std::function<void(RequestEnd)>> ended = {};

  static inline int count = 0;
};
struct Overdue {  // an answer to what was given up
  const Answer* answer;
  std::string request;
  double until;  // it may come
};
std::vector<Overdue> overdue;
bool late = false;                                // the message at hand is one of them, or nobody waits for it
double turned = -1;                               // when the player last turned to something else
double served = -1;                               // when an answer came last

constexpr int lost = -1;
int latest = 0;  // the number of the one that was sent last in this frame; 0: it names no answer

std::vector<Request>& awaited() {
  static std::vector<Request> requests;
  return requests;
}

bool isAnswered(const std::string& request, const Answer& by, Command answer, std::string_view body) {
  return by.command == answer && (!by.fits || by.fits(request, body));
}

auto find(auto isIt) { return std::ranges::find_if(awaited(), isIt); }

// Answers may be faster than a finger: the second half of a quick double tap asks for nothing more.
constexpr double quickTap = 0.18;
struct Resting {  // a button whose request has been answered
  NodeRef button;
  double until;
  std::int64_t purse;  // before he asked
};
std::vector<Resting> tapped;

void release(const NodeRef& button) {
  if (find([&](const Request& other) { return other.button == button; }) == awaited().end()) button->setWaiting(false);
}

void end(std::vector<Request>::iterator request, RequestEnd how) {
  const Request ending = std::move(*request);
  awaited().erase(request);
  if (how.answered) tapped.push_back({ending.button, ending.sent + quickTap, ending.purse});
  else release(ending.button);
  for (const auto& ended : ending.ended) ended(how);
}

void tellSilence() {
  static double told = -patience;
  if (runTime() - told < patience) return;  // several at a time
  told = runTime();
  PushMsg("服务器没有回应，请先查看结果，以免重复操作");
}

[[maybe_unused]] const bool joined = [] {
  pollEveryFrame([] {
    latest = 0;
    late = false;
    std::erase_if(tapped, [](Resting& one) {
      if (ingots() < std::exchange(one.purse, ingots()) && one.button) restsAfterTap(*one.button);
      const bool rested = runTime() >= one.until;
      if (rested) release(one.button);
      return rested;
    });
    std::erase_if(overdue, [](const auto& given) { return runTime() >= given.until; });
    const auto isOver = [](const Request& request) { return runTime() >= std::min(request.heard, request.sent + patience); };
    for (auto request = find(isOver); request != awaited().end(); request = find(isOver)) {
      if (std::isfinite(request->heard)) {
        end(request, {.answered = true});
        continue;
      }
      if (!request->awaited->isOwn)
        for (const Answer& answer : request->awaited->answers) overdue.push_back({&answer, request->body, runTime() + memory});
      if (request->wasTapped && !request->awaited->isQuestion) tellSilence();
      end(request, {});
    }
  });
  return true;
}();

}  // namespace

bool isAwaited(Command command) {
  return find([&](const Request& request) { return request.command == command; }) != awaited().end();
}

bool isBeingServed() {
  constexpr double moment = 0.5;
  const auto brings = [](const Request& request) { return !request.awaited->isQuestion; };
  return find(brings) != awaited().end() || (served >= 0 && runTime() - served < moment);
}

void whenEnded(std::function<void(RequestEnd)> ended) {
  const auto sent = find([](const Request& request) { return request.number == latest; });
  if (sent == awaited().end()) return ended({.answered = latest != lost});
  sent->ended.push_back(std::move(ended));
}

void restWhenAnswered() {
  Node* list = handled().get();
  while (list && !dynamic_cast<List*>(list)) list = list->parent();
  whenEnded([list = NodeRef(list)](RequestEnd end) {
    if (end.answered && list) comesIntoSight(*list);
  });
}

void seenBeforeAgain() {
  whenEnded([button = handled()](RequestEnd end) {
    if (end.answered && button) restsAfterTap(*button);
  });
}

void turnElsewhere() { turned = runTime(); }

bool isLate() { return late && !handled(); }

void request(Command command, std::string_view body, const std::vector<Command>& answers) {
  latest = answers.empty() ? 0 : lost;
  if (!answers.empty() && isConnected()) {
    const Awaited& wanted = awaitedBy(command);
    const auto same = [&](const Request& request) {
      return !wanted.isOwn && request.command == command && request.body == body;
    };
    if (const auto sent = find(same); sent != awaited().end()) {
      latest = sent->number;
      sent->wanted = runTime();
      return;
    }
    const NodeRef button = wanted.isOwn ? NodeRef() : handled();
    latest = awaited().emplace_back(command, std::string(body), &wanted, button).number;
    button->setWaiting(true);
  }
  send_msg(command, body);
}

void answerCame(Command answer, std::string_view body) {
  const auto fits = [&](const Request& request) {
    return std::ranges::any_of(request.awaited->answers,
                               [&](const Answer& by) { return isAnswered(request.body, by, answer, body); });
  };
  const auto request = find(fits);
  late = request == awaited().end() && std::erase_if(overdue, [&](const Overdue& given) {
           return isAnswered(given.request, *given.answer, answer, body);
         }) > 0;
  if (request == awaited().end()) return;
  constexpr double slack = 0.5, frames = 0.1;
  // It was on its way before the server can have heard of the request. Unless another one follows, it was the answer all the same.
  if (const double soonest = request->sent + quickestAnswer(); !request->awaited->isQuestion && runTime() < soonest - frames) {
    request->heard = std::min(request->heard, soonest + slack);
    return;
  }
  late = !request->awaited->isOwn && turned > request->wanted;
  if (!request->awaited->isQuestion) served = runTime();
  if (request->awaited->isOwn)
    for (Request& other : awaited())
      if (!other.awaited->isOwn && fits(other)) other.heard = std::min(other.heard, runTime() + other.sent - request->sent + slack);
  end(request, {.answered = true});
}

void refuseRequest(Command command) {
  const auto request = find([&](const Request& request) {
    return command == Command{} ? !request.awaited->isOwn : request.command == command;
  });
  if (request != awaited().end()) end(request, {.refused = true});
}

void endRequests() {
  overdue.clear();
  while (!awaited().empty()) end(awaited().begin(), {});
}
