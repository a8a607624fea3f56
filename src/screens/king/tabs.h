// The tabs of the pages for fusion and awakening. Each tab opens the other page.
#pragma once
#include <functional>

#include "screens/kit/tabs.h"
#include "state/features.h"

class Page;

class GodSuitTabs {
 public:
  // `function` is the page's own function id. `chosen` returns what the player has chosen on the page; when he comes back to it,
  // that value is in `before`.
  GodSuitTabs(Page& page, int row, FunctionId function, std::function<int()> chosen);
  void draw() const;
  const bool returns;  // whether the player has come from the other page
  const int before;    // 0: nothing has been chosen before

 private:
  Tabs tabs;
};
