// Red dots mark features in which something waits for the player. Menus and the HUD ask for them while the feature's screen is
// closed.
//   const RedDot refine{"g_RefineMainStatus", [] { return canRefine(); }};  // with the screen, below its class
//   if (hasRedDot("g_RefineMainStatus")) ...
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/hud_icons.h"

struct RedDot {
  RedDot(std::string name, std::function<bool()> question);
};
bool hasRedDot(std::string_view name);  // "" has none

// The dot of an icon in the top bar. `question` says how many things wait. The HUD calls it when it opens and after each of the
// events.
//   const IconDot dot{HudIcon::dailyTasks, rewardsToClaim, dailyMissionsChanged};
class IconDot {
 public:
  template <class... Events>
  explicit IconDot(HudIcon::Icon icon, std::function<int()> question, Events&... changes)
      : icon(icon), waiting(std::move(question)) {
    all().push_back(this);
    (listening.push_back(changes.listen([this](const auto&...) { changed(); })), ...);
  }
  IconDot(const IconDot&) = delete;
  void changed() const;  // makes the HUD call `question` again

  const HudIcon::Icon icon;
  const std::function<int()> waiting;
  static std::vector<const IconDot*>& all();

 private:
  std::vector<Listening> listening;
};
inline Event<const IconDot*> iconDotChanged;
