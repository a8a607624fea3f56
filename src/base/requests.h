// What costs the player something, or brings him something, is asked for once. Such a message names its answers in
// proto/. Until one of them has come, or a refusal (state/refusals.cpp), or nothing for a few seconds, the same request
// isn't sent again and the button that asked for it waits, if only for as long as a double tap takes. So a series that goes on
// by itself may simply ask again and again. Each request has a number, which the server repeats in all that it sends for it.
#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "base/connection.h"
#include "base/event.h"

bool isAwaited(Command);  // its answer; how it ends, base/request_end.h tells
bool answers(Command);  // the message at hand does, and he still waits for it: news opens nothing

// --- For the connection and what it carries
struct Awaited {
  std::vector<Command> answers;  // one of them ends the wait
  bool isQuestion = false;       // it costs and brings nothing
  bool isOwn = false;            // a question of the client's own, that no button waits for
  bool isChoice = false;         // the last one of its kind holds
};
void request(Command, std::string_view body, const Awaited&);
void answerCame(std::uint32_t request, Command answer);
void refuseRequest();  // the one that the message at hand answers
void endRequests(bool lineBroke = false);  // nothing will be answered any more
inline Event<> lostWithLine;  // the answer to something that costs
void tellSilence();           // "The server hasn't answered"
const Awaited* awaitedNow(Command);  // none: it isn't awaited
