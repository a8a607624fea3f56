// What messages (PushMsg) tell of requests. A purchase is told once: neither twice nor never.
#pragma once
#include <set>
#include <string_view>

#include "base/per_login.h"

class Node;

int servedRequest();                    // the one that the message at hand answers, if it costs or brings something; 0: none
inline PerLogin<std::set<int>> toldOf;  // those that were served when a message floated

// PushMsg for what others have done. Over a page it waits until the player has read what is said there; of several, the last.
void pushNews(std::string_view);

// Nothing has been heard yet of what this button has asked for, and he may ask once more.
bool hasAskedInVain(const Node& button);

// What he has asked for isn't over yet, and by now the same tap may mean something else: he has to tap again.
void tellTooFast();
