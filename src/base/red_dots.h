// Whether a feature has something for the player to do. Menus and HUDs ask while its screen is closed; one
// that nobody answers for has nothing.
//   const RedDot refine{"g_RefineMainStatus", [] { return canRefine(); }};   // with the screen, below its
//   class if (hasRedDot("g_RefineMainStatus")) ...
#pragma once
#include <functional>
#include <string>
#include <string_view>

struct RedDot {
  RedDot(std::string name, std::function<bool()> question);
};
bool hasRedDot(std::string_view name);
