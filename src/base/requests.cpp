#include "base/requests.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>

#include "base/request_end.h"
#include "base/roles.h"
#include "base/screen_stack.h"
#include "engine/list.h"
#include "engine/log.h"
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
  bool isWaitedFor = static_cast<bool>(button);  // by the player: he has tapped for it, or a page goes on with it
  double sent = runTime(), wanted = sent;        // when it was last asked for
  std::int64_t purse = ingots();
  int number = ++count;
  bool isRepeated = false;
  std::vector<std::function<void(RequestEnd)>> ended = {};
  bool wasTold = false;  // its answer, but not of which request

  static inline int count = 0;
};
struct Past {  // more of its answer may come, or all of it
  int number;
  Command command;
  double wanted;
  bool isGivenUp;
  std::string body;
  bool canBeRepeated;  // nothing has been heard of it
  bool wasMeant;       // the player waits for it, and it costs something
  double until = runTime() + memory;
};
std::vector<Past> past;
int atHand = 0;                                   // the request that the message at hand answers, if any
Command asked{};
bool late = false;                                // he has given it up, or has turned to something else
bool isNumbering = false;                         // a number has come back, or was missed already
double turned = -1;                               // when the player last turned to something else
double served = -1;                               // when an answer came last
double heard = -1;                                // and when anything did

constexpr int lost = -1;
int latest = 0;  // the number of the one that was sent last in this frame; 0: it names no answer

std::map<Command, int> newest;  // the number of the last request of each kind

std::vector<Request>& awaited() {
  static std::vector<Request> requests;
  return requests;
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

bool wasMeant(const Request& request) { return request.isWaitedFor && !request.awaited->isQuestion; }

void end(std::vector<Request>::iterator request, RequestEnd how) {
  const Request ending = std::move(*request);
  awaited().erase(request);
  const bool isGivenUp = !how.answered && !how.refused;
  if (!ending.awaited->isOwn)
    past.push_back({ending.number, ending.command, ending.wanted, isGivenUp, ending.body,
                    // A server that speaks but not of this has dropped it, the second time for certain.
                    isGivenUp && !ending.awaited->isQuestion && (!ending.isRepeated || heard < ending.sent), wasMeant(ending)});
  if (how.answered) tapped.push_back({ending.button, ending.sent + quickTap, ending.purse});
  else release(ending.button);
  for (const auto& ended : ending.ended) ended(how);
}

// Once: else whoever writes a server wonders why every button waits for so long.
void tellNumberMissing(const Request& request) {
  if (!request.wasTold || isNumbering) return;
  isNumbering = true;
  reportProblem("the server answers ", request.command.main, '/', request.command.sub,
                " without the request's number, which proto/command.proto wants");
}

[[maybe_unused]] const bool joined = [] {
  pollEveryFrame([] {
    latest = atHand = 0;
    late = false;
    asked = {};
    std::erase_if(tapped, [](Resting& one) {
      if (ingots() < std::exchange(one.purse, ingots()) && one.button) restsAfterTap(*one.button);
      const bool rested = runTime() >= one.until;
      if (rested) release(one.button);
      return rested;
    });
    std::erase_if(past, [](const Past& one) { return runTime() >= one.until; });
    const auto isOver = [](const Request& request) { return runTime() >= request.sent + patience; };
    for (auto request = find(isOver); request != awaited().end(); request = find(isOver)) {
      tellNumberMissing(*request);
      if (wasMeant(*request)) tellSilence();
      end(request, {});
    }
  });
  return true;
}();

}  // namespace

const Awaited* awaitedNow(Command command) {
  const auto request = find([&](const Request& request) { return request.command == command; });
  return request == awaited().end() ? nullptr : request->awaited;
}
bool isAwaited(Command command) { return awaitedNow(command) != nullptr; }

bool answers(Command command) { return asked == command && !isLate(); }

bool isBeingServed() {
  constexpr double moment = 0.5;
  const auto brings = [](const Request& request) { return !request.awaited->isQuestion; };
  return find(brings) != awaited().end() || (served >= 0 && runTime() - served < moment);
}

void whenEnded(std::function<void(RequestEnd)> ended) {
  const auto sent = find([](const Request& request) { return request.number == latest; });
  if (sent == awaited().end()) return ended({.answered = latest != lost});
  sent->isWaitedFor = true;
  sent->ended.push_back(std::move(ended));
}
void doneByHimself() {
  for (Request& request : awaited())
    if (request.number == latest) request.isWaitedFor = false;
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

std::function<void(const std::string&)> keepsButtonWaiting(std::function<void(const std::string&)> then) {
  const NodeRef button = handled();
  button->setWaiting(true);
  return [then = std::move(then), button, asked = runTime()](const std::string& answer) {
    release(button);
    late = turned > asked;
    then(answer);
    late = false;
  };
}

void tellSilence() {
  static double told = -patience;
  if (runTime() - told < patience) return;  // several at a time
  told = runTime();
  PushMsg("服务器没有回应，请先查看结果，以免重复操作");
}

bool isLate() { return late && !handled(); }

void request(Command command, std::string_view body, const Awaited& wanted) {
  latest = wanted.answers.empty() ? 0 : lost;
  std::uint32_t number = 0;
  if (!wanted.answers.empty() && isConnected()) {
    const NodeRef button = wanted.isOwn ? NodeRef() : handled();
    const auto isSame = [&](const auto& one) {
      return one.command == command && one.body == body && (!wanted.isChoice || one.number == newest[command]);
    };
    if (const auto sent = find(isSame); sent != awaited().end() && !wanted.isOwn) {
      // Who has turned to something else since, and comes back to it, wants it once more; but nobody knows yet what that costs.
      const bool comesBack = button && !wanted.isQuestion && turned > sent->wanted;
      if (comesBack) PushMsg("操作太过频繁");
      latest = comesBack ? lost : sent->number;
      sent->wanted = runTime();
      if (!sent->button) sent->button = button, button->setWaiting(true);  // its row has been drawn anew
      return;
    }
    Request& fresh = awaited().emplace_back(command, std::string(body), &wanted, button);
    // What was given up may yet be dealt with. With its old number it is so once, at the price that he has read.
    const auto lostOne = std::ranges::find_if(past, [&](const Past& one) { return one.canBeRepeated && isSame(one); });
    if (lostOne != past.end()) {
      fresh.number = lostOne->number;
      fresh.isRepeated = true;
      past.erase(lostOne);
    }
    latest = newest[command] = fresh.number;
    number = static_cast<std::uint32_t>(latest);
    button->setWaiting(true);
  }
  send_msg(command, body, number);
}

void answerCame(std::uint32_t number, Command answer) {
  heard = runTime();
  atHand = static_cast<int>(number);
  late = false;
  asked = {};
  if (!number) {
    for (Request& request : awaited()) request.wasTold |= std::ranges::count(request.awaited->answers, answer) > 0;
    return;
  }
  isNumbering = true;
  const auto isMeant = [](const auto& one) { return one.number == atHand; };
  if (const auto ended = std::ranges::find_if(past, isMeant); ended != past.end()) {
    asked = ended->command;
    late = ended->isGivenUp || turned > ended->wanted;
    ended->canBeRepeated = false;
  }
  const auto request = find(isMeant);
  if (request == awaited().end()) return;
  asked = request->command;
  late = !request->awaited->isOwn && turned > request->wanted;
  if (!std::ranges::count(request->awaited->answers, answer)) return;
  if (!request->awaited->isQuestion) served = runTime();
  end(request, {.answered = true});
}

void refuseRequest() {
  const auto request = find([](const Request& request) { return request.number == atHand; });
  if (request != awaited().end()) end(request, {.refused = true});
}

void endRequests(bool lineBroke) {
  const auto isUnheardOf = [](const Past& one) { return one.canBeRepeated && one.wasMeant; };
  const bool isLeftWithout = find(wasMeant) != awaited().end() || std::ranges::any_of(past, isUnheardOf);
  while (!awaited().empty()) end(awaited().begin(), {});
  past.clear();
  if (lineBroke && isLeftWithout) lostWithLine();
}
