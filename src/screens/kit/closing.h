// For windows that close by themselves.
#pragma once
#include <functional>

#include "engine/node.h"
#include "engine/timer.h"

// Calls `close` after some seconds, which are counted down below the window's close button. The countdown disappears with the
// timer.
[[nodiscard]] Timer closeAfter(int seconds, const NodeRef& window, std::function<void()> close);
