// Keeps track of which requests a floating message (PushMsg) has answered already, so that each purchase is confirmed exactly
// once.
#pragma once
#include <set>
#include <string_view>

#include "base/per_login.h"

class Node;

int servedRequest();                    // the request that the message at hand answers, if it costs or brings something; else 0
inline PerLogin<std::set<int>> toldOf;  // requests for which a message has been shown

// PushMsg for what other players have done. Over a page it waits until the player has read the messages that answer him; of
// several that wait, only the last is shown.
void pushNews(std::string_view);

// Whether the server hasn't answered this button's request in time, so that the player may tap it again.
bool hasAskedInVain(const Node& button);

// Asks the player to tap again: his last request is still open, and its answer may change what the button means.
void tellTooFast();
