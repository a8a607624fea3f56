// The game's features by their function ids, the rows of the table `functionopen`: which of them the hero can
// use by now, and how their screens are opened by those who don't know them.
#pragma once
#include <optional>
#include <string_view>

#include "base/event.h"
#include "base/screen_stack.h"

struct FunctionGate {
  // By the hero's level, his VIP level and the server's day. Before he is in the world, all are closed.
  bool GetbOpenByFunctionId(int id) const;
  int GetFunctionOpenLevel(int id) const;
  int GetFunctionOpenDay(int id) const;  // server's day, 0 from the first on
  // Floats what is still missing. The name stands for the table's.
  void GetMsgByFunctionId(int id, std::string_view name = {}) const;

  // Shows the feature's screen, or floats why not. What page and selection mean is up to the screen.
  bool OpenPanelByFunctionId(int id, std::optional<int> page = {}, std::optional<int> selection = {}) const;
  bool OpenPanelByFunctionIdEx(int id) const { return OpenPanelByFunctionId(id); }

  // How often the hero has used it today, and how often he is expected to.
  struct Uses {
    int done = 0, target = 0;
  };
  Uses GetNumsByFunctionID(int id) const;
  void setUses(int id, Uses);

  void refresh();  // the hero or the server's day has changed
};
inline FunctionGate FunctionOpen;

// Features have opened or closed: HUDs show and hide their buttons.
inline Event<> functionsChanged;

// Says how a feature is opened; stands with the screen, below its class:
//   const FunctionOpener skills{2, [] { return UI_skillMain(); }};
//   const FunctionOpener compose{56, [](auto page, auto item) { return UI_ComposeNewItem(item); }};
class FunctionOpener {
 public:
  using Choice = std::optional<int>;
  using Open = std::function<NodeRef(Choice page, Choice selection)>;

  template <class Function>
  FunctionOpener(int id, Function open) {
    if constexpr (std::is_invocable_v<Function, Choice, Choice>)
      add(id, open);
    else if constexpr (std::is_invocable_v<Function, Choice>)
      add(id, [open](Choice page, Choice) { return open(page); });
    else
      add(id, [open](Choice, Choice) { return open(); });
  }

 private:
  static void add(int id, Open);
};

// What a tap says if the client has no screen for it.
void tellNotAvailable();
