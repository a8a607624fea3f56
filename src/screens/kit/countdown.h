// Dialogs that act by themselves when their time is up.
#pragma once
#include <functional>

#include "engine/timer.h"

// Tells the seconds left, now and whenever there is one less, and acts when there are none. A page keeps the
// timer as a member: it ends with it. While he is asked something first, time stands still.
[[nodiscard]] Timer countDown(int seconds, std::function<void(int left)> tell, std::function<void()> act,
                              std::function<bool()> isAsked = [] { return false; });
