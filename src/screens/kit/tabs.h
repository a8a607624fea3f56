// A row of tabs, one of them chosen.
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
  // Fills a row or a column of the page, which needs a size of its own. Tells of a tap on any but the chosen
  // one.
  Tabs(const Widgets& page, Tag row, const std::vector<std::string_view>& names,
       std::function<void(int chosen)> changed, int first = 0);

  void choose(int tab);  // tells nobody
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
};
