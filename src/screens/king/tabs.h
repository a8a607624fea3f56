// Fusion and awakening are each other's tabs.
#pragma once
#include "screens/kit/tabs.h"

class Page;

class GodSuitTabs {
 public:
  GodSuitTabs(Page& page, int row, int function);  // the page's own
  void draw() const;

 private:
  Tabs tabs;
};
