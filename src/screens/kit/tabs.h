// A row of tabs, of which one is chosen.
//   Tabs tabs{*this, "kinds", {"特戒", "神器"}, [this](int) { update(); }};
#pragma once
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "base/widgets.h"
#include "engine/flow.h"

class Tabs {
 public:
  // Builds the tabs in a row or column of the page, which needs a fixed size. In a narrow column they are upright, with a character
  // on each line. `changed` is called when the player taps another tab.
  Tabs(const Widgets& page, Tag row, const std::vector<std::string_view>& names, std::function<void(int chosen)> changed,
       int first = 0);

  void choose(int tab);  // without calling `changed`
  int chosen() const { return current; }
  void dot(int tab, bool shown) const;
  void enable(int tab, bool enabled) const;
  void show(int tab, bool shown) const;

 private:
  std::vector<std::unique_ptr<Widgets>> tabs;
  std::vector<std::string_view> names;
  Ref<Flow> row;
  std::function<void(int)> changed;
  int current = 0;
  bool upright = false;
};
