// How a request ends (base/requests.h). Functions that send a request return a Sent; what a screen opens, closes, locks or
// remembers because of the answer belongs into whenEnded():
//   send_msg_20_106(kind, multiple).whenEnded(whileOpen([this](bool answered) { showIf(!answered, "close"); }));
#pragma once
#include <functional>
#include <string>

class Node;

struct RequestEnd {
  bool answered = false, refused = false;
  bool isSilent() const { return !answered && !refused; }  // no answer so far, or the connection broke
  operator bool() const { return answered; }
};

class Sent {
 public:
  Sent() = default;  // no request was sent: whenEnded() is called at once, unanswered
  explicit Sent(int number) : number(number) {}
  explicit operator bool() const { return number != 0; }  // whether a request was sent

  // Calls the function when the server has dealt with the request and all records are up to date. After five seconds of silence
  // it is called with neither `answered` nor `refused` (the client has told the player already), and again if the answer still
  // comes.
  const Sent& whenEnded(std::function<void(RequestEnd)>) const;
  // Opens the window that the player has asked for. It stays shut if the player has turned to something else before the answer
  // came.
  const Sent& thenOpen(std::function<void()>) const;
  // For a button in a list whose rows change places with the answer: taps that were aimed at the old rows are ignored.
  const Sent& movesRows() const;
  // For what the hero does by himself, such as drinking potions: the player isn't told when no answer comes.
  const Sent& byItself() const;

 private:
  int number = 0;
};

// Calls the function and returns the last request that it has sent, if any. For kits, whose callers decide what is sent.
Sent sentBy(const std::function<void()>&);

// Whether the message at hand answers a request that costs or brings something, so that the player expects what he gains by it.
bool isBeingServed();

// Whether the player has turned to something else since he sent the request that the message at hand answers. Then no window
// opens for it, except one that shows what he has gained.
bool isLate();
void turnElsewhere();  // the player has opened or closed a window, or the world needs his attention

// Whether the server hasn't answered this button's request in time, so that the player may tap it again.
bool hasAskedInVain(const Node& button);
// Asks the player to tap again: his last request is still open, and its answer may change what the button means.
void tellTooFast();

// For taps that ask a web service: wraps the handler of the answer, so that the button waits for it and isLate() works in it.
std::function<void(const std::string&)> keepsButtonWaiting(std::function<void(const std::string& answer)> then);
