// The game's features by their function ids, the rows of the table `functionopen`: which of them are open to the hero, and how to
// open their screens without including them.
#pragma once
#include <optional>
#include <string_view>

#include "base/event.h"
#include "base/screen_stack.h"
#include "state/features.h"

struct FunctionGate {
  // Depends on the hero's level, VIP level and the server's day. Before the hero is in the world, all features are closed.
  bool GetbOpenByFunctionId(FunctionId) const;
  static bool isOpenTo(FunctionId, int heroLevel, int vip);
  static int GetFunctionOpenLevel(FunctionId);
  int GetFunctionOpenDay(FunctionId) const;  // the server's day on which the feature opens; 0: open from the first day on
  // Shows a floating message that says what is missing until the feature opens. `name` replaces the table's name.
  void GetMsgByFunctionId(FunctionId, std::string_view name = {}) const;

  // Opens the feature's screen, or says why it can't. The screen decides what page and selection mean.
  bool OpenPanelByFunctionId(FunctionId, std::optional<int> page = {}, std::optional<int> selection = {}) const;
  bool OpenPanelByFunctionIdEx(FunctionId id) const { return OpenPanelByFunctionId(id); }

  // How often the hero has used the feature today, and how often he can.
  struct Uses {
    int done = 0, target = 0;
  };
  Uses GetNumsByFunctionID(FunctionId) const;
  void setUses(FunctionId, Uses);

  void refresh();  // call this when the hero or the server's day has changed
};
inline FunctionGate FunctionOpen;

// Raised when features open or close. The HUD then shows and hides their buttons.
inline Event<> functionsChanged;

// Registers how a feature's screen is opened. Declare it in the screen's file, below its class:
//   const FunctionOpener skills{features::skills, [] { return UI_skillMain(); }};
//   const FunctionOpener compose{features::synthesis, [](auto page, auto item) { return UI_ComposeNewItem(item); }};
class FunctionOpener {
 public:
  using Choice = std::optional<int>;
  using Open = std::function<NodeRef(Choice page, Choice selection)>;

  template <class Function>
  FunctionOpener(FunctionId id, Function open) {
    if constexpr (std::is_invocable_v<Function, Choice, Choice>) add(id, open);
    else if constexpr (std::is_invocable_v<Function, Choice>) add(id, [open](Choice page, Choice) { return open(page); });
    else add(id, [open](Choice, Choice) { return open(); });
  }

 private:
  static void add(FunctionId, Open);
};

// Tells the player that the client has no screen for this feature.
void tellNotAvailable();
