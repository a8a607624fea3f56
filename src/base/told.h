// Floating messages (PushMsg) for special cases.
#pragma once
#include <string_view>

class Node;

// PushMsg for what other players have done. Over a page it waits until the player has read the message before it.
void pushNews(std::string_view);

// Whether the server hasn't answered this button's request in time, so that the player may tap it again.
bool hasAskedInVain(const Node& button);

// Asks the player to tap again: his last request is still open, and its answer may change what the button means.
void tellTooFast();
