// Whether a feature has something for the player to do. Menus and HUDs ask while its screen is closed.
//   const RedDot refine{"g_RefineMainStatus", [] { return canRefine(); }};  // with the screen, below its class
//   if (hasRedDot("g_RefineMainStatus")) ...
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"

struct RedDot {
  RedDot(std::string name, std::function<bool()> question);
};
bool hasRedDot(std::string_view name);  // "" has none

// The dot of an icon in the HUD, by the tag that it has there. The HUD asks how much waits when it opens, and again after
// each of the events; so it doesn't matter what was told before it was there.
//   const IconDot dot{18136, rewardsToClaim, dailyMissionsChanged};
class IconDot {
 public:
  template <class... Events>
  explicit IconDot(int tag, std::function<int()> question, Events&... changes) : tag(tag), waiting(std::move(question)) {
    all().push_back(this);
    (listening.push_back(changes.listen([this](const auto&...) { changed(); })), ...);
  }
  IconDot(const IconDot&) = delete;
  void changed() const;  // has the HUD ask again

  const int tag;
  const std::function<int()> waiting;
  static std::vector<const IconDot*>& all();

 private:
  std::vector<Listening> listening;
};
inline Event<const IconDot*> iconDotChanged;
