// Fusion and awakening are each other's tabs.
#pragma once
#include <functional>

#include "screens/kit/tabs.h"

class Page;

class GodSuitTabs {
 public:
  // The page's own function, and what he has chosen there: it is told again when he turns back to the page.
  GodSuitTabs(Page& page, int row, int function, std::function<int()> chosen);
  void draw() const;
  const bool returns;  // he has turned here from the other page
  const int before;    // 0 at first

 private:
  Tabs tabs;
};
