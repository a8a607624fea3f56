#include "base/requests.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "base/messages.h"
#include "base/request_end.h"
#include "base/screen_stack.h"
#include "engine/list.h"
#include "engine/log.h"
#include "engine/sight.h"
#include "engine/stage.h"
#include "engine/timer.h"
#include "proto/login.pb.h"

namespace {

constexpr double patience = 5, quickTap = 0.18;  // seconds

struct Request {
  Command command;
  std::string body;
  SentAs kind;
  NodeRef button;  // the button that has sent it, which waits for the answer
  int number;
  double sent = runTime(), wanted = sent;  // wanted: when the player last asked for it
  std::int64_t purse = ingotsHeld();
  bool isMeant = button && isOrder();  // an order whose outcome the player awaits: he has tapped for it, or a page repeats it
  bool opens = false;                  // the answer opens a window
  bool isSilent = false, isHeard = false, isRefused = false;
  std::vector<std::function<void(RequestEnd)>> listeners = {};

  bool isOrder() const { return kind == SentAs::order || kind == SentAs::step; }  // the request costs or brings something
};
std::vector<Request> requests;  // open requests, in the order in which they were sent
Sent latest;                    // the newest request, for sentBy()

struct AtHand {  // the request that the message at hand answers
  int number = 0;
  bool brings = false, isLate = false;  // brings: the player expects what he gains by it, such as the strength of a piece
} atHand;
double turned = -1;  // when the player last turned to something else
NodeRef silence;     // the message that says that the server hasn't answered

Request* find(auto isIt) {
  const auto found = std::ranges::find_if(requests, isIt);
  return found == requests.end() ? nullptr : &*found;
}
Request* numbered(int number) {
  return find([number](const Request& request) { return request.number == number; });
}

void release(const NodeRef& button) {
  if (!find([&](const Request& other) { return other.button == button && !other.isSilent; })) button->setWaiting(false);
}

// An answer may arrive between the two taps of a double tap. The button then ignores the second tap.
struct Resting {
  NodeRef button;
  double until;
};
std::vector<Resting> tapped;

void fallSilent(Request& request) {
  request.isSilent = true;
  if (request.isHeard)  // helps authors of a server who have forgotten Done
    reportProblem("the server answers ", request.command.main, '/', request.command.sub,
                  " but never says Done (proto/command.proto)");
  else if (request.isMeant || request.opens)  // the player reads of it
    debugLog("the game server hasn't answered ", request.command.main, '/', request.command.sub, " for ", patience, " seconds");
  if (request.isMeant) tellSilence();
  else if (request.opens) tellSilence("请重试");
  release(request.button);
  for (const auto& hears : std::vector(request.listeners)) hears({});
}

const On<login::Done> done{[](const login::Done&) {
  const Request* const found = numbered(atHand.number);
  if (!found) return;  // the request has ended already
  const Request ended = *found;
  std::erase_if(requests, [&](const Request& request) { return request.number == ended.number; });
  if (ended.isSilent) silence->remove();
  tapped.push_back({ended.button, ended.sent + quickTap});
  // The player should see what the request has cost and brought before the same button works again. Steps of growth may follow
  // each other at once.
  const bool mayFollow = ended.kind == SentAs::step && ingotsHeld() >= ended.purse;
  if (ended.button && ended.isOrder() && !ended.isRefused && !mayFollow) restsAfterTap(*ended.button);
  for (const auto& hears : ended.listeners) hears({.answered = !ended.isRefused, .refused = ended.isRefused});
}};

[[maybe_unused]] const bool joined = [] {
  pollEveryFrame([] {
    std::erase_if(tapped, [](const Resting& one) {
      const bool rested = runTime() >= one.until;
      if (rested) release(one.button);
      return rested;
    });
    const auto isInVain = [](const Request& request) { return !request.isSilent && runTime() >= request.sent + patience; };
    while (Request* const request = find(isInVain)) fallSilent(*request);
  });
  return true;
}();

// Handles a request that repeats one that is still open.
Sent joinIn(Request& same, const NodeRef& button) {
  // A player who has turned to something else and comes back wants to do it a second time. What that costs isn't known before the
  // first answer has come.
  const bool wantsAnother = button && same.isOrder() && turned > same.wanted;
  if (wantsAnother) tellTooFast();
  same.wanted = runTime();
  if (!same.button) {  // the old button is gone, since its row was drawn anew
    same.button = button;
    button->setWaiting(true);
  }
  return wantsAnother ? Sent() : Sent(same.number);
}

}  // namespace

Sent request(Command command, std::string_view body, SentAs kind) {
  latest = {};
  if (kind == SentAs::news || !isConnected()) {
    send_msg(command, body);
    return latest;
  }
  static int count = 0;
  const bool isWaitedFor = kind != SentAs::free && kind != SentAs::choice;
  const NodeRef button = isWaitedFor ? handled() : NodeRef();
  Request* same = nullptr;
  for (Request& other : requests)
    if (other.command == command && kind != SentAs::free && (other.body == body || kind == SentAs::choice))
      same = other.body == body ? &other : nullptr;  // the last choice counts
  if (same && !same->isSilent) return latest = joinIn(*same, button);

  Request fresh{command, std::string(body), kind, button, same ? same->number : ++count};
  const int number = fresh.number;
  if (same) *same = std::move(fresh);
  else requests.push_back(std::move(fresh));
  button->setWaiting(true);
  send_msg(command, body, static_cast<std::uint32_t>(number));
  return latest = Sent(number);
}

void answerCame(std::uint32_t number) {
  atHand = {};
  Request* const request = numbered(static_cast<int>(number));
  if (!request) return;
  request->isHeard = true;
  atHand = {request->number, request->isOrder() || request->kind == SentAs::choice,
            request->kind != SentAs::free && turned > request->wanted};
}
void refuseRequest() {
  if (Request* const request = numbered(atHand.number)) request->isRefused = true;
}

void endRequests(bool lineBroke) {
  // The request that the message at hand answers isn't lost: the hero may have asked to leave.
  const bool isLeftWithout = find([](const Request& request) { return request.isMeant && request.number != atHand.number; });
  for (const Request& ended : std::exchange(requests, {})) {
    release(ended.button);
    for (const auto& hears : ended.listeners) hears({});
  }
  if (lineBroke && isLeftWithout) lostWithLine();
}

bool isAwaited(Command command) {
  return find([&](const Request& request) {
    const bool isLost = request.isSilent && request.number != atHand.number;  // a late answer counts like any other
    return request.command == command && !isLost;
  });
}
bool hasAskedInVain(const Node& button) {
  return find([&](const Request& request) { return request.isSilent && request.isOrder() && request.button.get() == &button; });
}
bool isBeingServed() { return atHand.brings && !handled(); }

const Sent& Sent::whenEnded(std::function<void(RequestEnd)> ended) const {
  Request* const request = numbered(number);
  if (!request) {
    ended({});
    return *this;
  }
  request->isMeant = request->isOrder();
  request->listeners.push_back(std::move(ended));
  return *this;
}
const Sent& Sent::thenOpen(std::function<void()> open) const {
  if (Request* const request = numbered(number)) request->opens = true;
  return whenEnded([open = std::move(open)](bool answered) {
    if (answered && !isLate()) open();
  });
}
const Sent& Sent::movesRows() const {
  Node* list = handled().get();
  while (list && !dynamic_cast<List*>(list)) list = list->parent();
  return whenEnded([list = NodeRef(list)](bool answered) {
    if (answered && list) comesIntoSight(*list);
  });
}
const Sent& Sent::byItself() const {
  if (Request* const request = numbered(number)) request->isMeant = false;
  return *this;
}
Sent sentBy(const std::function<void()>& act) {
  latest = {};
  act();
  return latest;
}

void turnElsewhere() { turned = runTime(); }
void tellTooFast() { PushMsg("操作太过频繁"); }
bool isLate() { return atHand.isLate && !handled(); }

std::function<void(const std::string&)> keepsButtonWaiting(std::function<void(const std::string&)> then) {
  const NodeRef button = handled();
  button->setWaiting(true);
  return [then = std::move(then), button, asked = runTime()](const std::string& answer) {
    release(button);
    atHand = {.isLate = turned > asked};
    then(answer);
    atHand = {};
  };
}

void tellSilence(std::string_view advice) {
  static double told = -patience;
  if (runTime() - told < patience) return;  // several requests may fall silent at the same time; one message is enough
  told = runTime();
  PushMsg("服务器没有回应，" + std::string(advice));
  if (!G_MsgLayer().children().empty()) silence = NodeRef(*G_MsgLayer().children().back());
}
