// For dialogs that act by themselves after a time.
#pragma once
#include <functional>

#include "engine/timer.h"

// Calls `tell` now and with each second, and `act` at the end. Keep the timer as a member of the page, so that it ends with the page.
[[nodiscard]] Timer countDown(int seconds, std::function<void(int left)> tell, std::function<void()> act);
