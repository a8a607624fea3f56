// What costs the player something, or brings him something, is asked for once. Such a message names its answers in
// proto/. Until one of them has come, or a refusal (state/refusals.cpp), or nothing for a few seconds, the same request
// isn't sent again and the button that asked for it waits, if only for as long as a double tap takes. So a series that goes on
// by itself may simply ask again and again. By what an answer is known, base/answers.h tells.
#pragma once
#include <string_view>
#include <vector>

#include "base/connection.h"

bool isAwaited(Command);  // its answer; how it ends, base/request_end.h tells

// --- For the connection
void request(Command, std::string_view body, const std::vector<Command>& answers);
void refuseRequest(Command);  // {}: the one that waits longest
void endRequests();           // nothing will be answered any more
