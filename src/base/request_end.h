// What becomes of a request (base/requests.h). Whatever sends one returns it, and what a screen opens, closes, locks or remembers
// for it comes back with its end:
//   send_msg_20_106(kind, multiple).whenEnded(whileOpen([this](bool answered) { showIf(!answered, "close"); }));
#pragma once
#include <functional>
#include <string>

struct RequestEnd {
  bool answered = false, refused = false;  // neither: nothing is heard of it
  operator bool() const { return answered; }
};

class Sent {
 public:
  Sent() = default;  // nothing was: it ends at once, unanswered
  explicit Sent(int number) : number(number) {}
  explicit operator bool() const { return number != 0; }  // whether anything was

  // Calls this when the server has dealt with the request; all that it has changed is known by then. After five seconds of
  // silence, of which the player is told already, it is called with neither answered nor refused, and again if the end comes
  // after all.
  const Sent& whenEnded(std::function<void(RequestEnd)>) const;
  // Opens what the player has asked for, however late the answer comes, unless he has turned to something else meanwhile.
  const Sent& thenOpen(std::function<void()>) const;
  // The answer moves the rows of the list whose button has asked: taps that are aimed at the old rows are ignored.
  const Sent& movesRows() const;
  // The hero does it by himself, such as drinking: the player isn't told if no answer comes.
  const Sent& byItself() const;

 private:
  int number = 0;
};

// For kits, which don't know what the function sends: the last request in it, if any.
Sent sentBy(const std::function<void()>&);

// Whether the message at hand answers a request that costs or brings something: the player has asked for what he gains by it.
bool isBeingServed();

// Whether the player has turned to something else since he asked for what the message at hand answers: nothing opens for it any
// more but what tells him what he has gained.
bool isLate();
void turnElsewhere();  // he has opened or closed a window, or the world wants him

// For what a tap asks of a web service: its button waits until the answer is there, and isLate() tells of that as well.
std::function<void(const std::string&)> keepsButtonWaiting(std::function<void(const std::string& answer)> then);
