// What the client asks of the server, from a purchase to a page's question. Each request has a number, which the server repeats
// in all that it sends for it (proto/command.proto), and goes one way:
//   1. It waits for its answer, and so does the button that has asked for it.
//   2. After five seconds of silence the player reads so, and his button is free. That ends nothing: what comes late counts like
//      any answer.
//   3. The server has told everything and says Done, or the line ends. Then it is over, and Sent::whenEnded() hears of it.
// Until then the same again means this one, so nothing is paid for twice, and a series that goes on by itself may simply ask
// again and again. After a silence it is sent once more, under its old number: only the server knows what has become of it.
#pragma once
#include <cstdint>
#include <string_view>

#include "base/connection.h"
#include "base/event.h"
#include "base/request_end.h"

enum class SentAs { order, step, question, choice, free, news };  // as proto/command.proto tells

bool isAwaited(Command);  // the player waits for the answer to such a request; how it ends, base/request_end.h tells

// --- For the connection and what it carries
Sent request(Command, std::string_view body, SentAs);
void answerCame(std::uint32_t request);  // what is handled next bears its number
void refuseRequest();                    // the one that the message at hand answers
void endRequests(bool lineBroke = false);  // nothing will be answered any more
inline Event<> lostWithLine;  // the answer to something that costs
void tellSilence(std::string_view advice = "请先查看结果，以免重复操作");
