// Requests to the server, from a purchase to a page's query. Each has a number, which the server repeats in all messages that it
// sends for it (proto/command.proto). The life of a request:
//   1. The button that has sent it waits for the answer.
//   2. After five seconds of silence the player is told, and the button works again. The request stays open: a late answer
//      counts like any other.
//   3. The server says Done, or the connection ends. Then the request ends, and Sent::whenEnded() is told.
// As long as a request is open, sending the same one again doesn't create a second one, so nothing is paid for twice. After a
// silence the repetition goes to the server under the old number, since only the server knows whether it has heard the first.
#pragma once
#include <cstdint>
#include <string_view>

#include "base/connection.h"
#include "base/event.h"
#include "base/request_end.h"

enum class SentAs { order, step, question, choice, free, news };  // how repetitions count: `sent_as` in proto/command.proto

bool isAwaited(Command);  // whether the player is waiting for the answer to a request of this kind

// --- For the connection and base/messages.h
Sent request(Command, std::string_view body, SentAs);
void answerCame(std::uint32_t request);    // the message that is handled next answers this request
void refuseRequest();                      // the message at hand refuses its request
void endRequests(bool lineBroke = false);  // the connection has ended: no more answers will come
inline Event<> lostWithLine;               // the connection broke while a request that costs something was open
inline std::int64_t (*ingotsHeld)() = [] { return std::int64_t{}; };  // set by state/world.cpp
void tellSilence(std::string_view advice = "请先查看结果，以免重复操作");
