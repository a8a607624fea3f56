// How a request has ended (base/requests.h). Whatever a screen closes, locks or remembers for it comes back with its end:
//   send_msg_20_106(kind, multiple);
//   whenEnded(whileOpen([this](bool answered) { showIf(!answered, "close"); }));
#pragma once
#include <functional>
#include <string>

struct RequestEnd {
  bool answered = false, refused = false;  // neither: nothing is heard of it
  operator bool() const { return answered; }
};
// Hears how the request ends that has just been sent. All that it has changed is known by then, so a page that has asked first
// opens here, and a series goes on from here. After five seconds of silence, of which the player is told already, it hears that
// nothing is heard, and the end when it comes after all. At once if there is nothing to wait for: what is no request counts as
// answered, what was sent without a connection as lost.
void whenEnded(std::function<void(RequestEnd)>);
// What has just been sent the hero does by himself, such as drinking: if no answer comes, the player needn't know.
void doneByHimself();

// The answer moves rows of the list whose button has asked: a tap on its way means what stood there before.
void restWhenAnswered();

// What this brings is seen before its button asks again. The second half of a double tap buys nothing twice, and no roll takes
// the place of one that nobody has seen. What costs ingots does so by itself; steps of growth may follow each other at once.
void seenBeforeAgain();

// Whether the message at hand answers what costs or brings something: what the player gains by it, he has asked for.
bool isBeingServed();

// Whether the player has turned to something else since he asked for what the message at hand answers: nothing opens for it any
// more.
bool isLate();
void turnElsewhere();  // he has opened or closed a window, or the world wants him

// For what a tap asks of a web service: its button waits until the answer is there, and isLate() tells of that as well.
std::function<void(const std::string&)> keepsButtonWaiting(std::function<void(const std::string& answer)> then);
