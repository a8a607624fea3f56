// For dialogs that act by themselves after a time.
#pragma once
#include <functional>

#include "engine/timer.h"

// Calls `tell` now and with each second, and `act` at the end. The countdown pauses while `isAsked` is true, for questions that
// the player has to answer first. Keep the timer as a member of the page, so that it ends with the page.
[[nodiscard]] Timer countDown(
    int seconds, std::function<void(int left)> tell, std::function<void()> act,
    std::function<bool()> isAsked = [] { return false; });
