// The pages behind the tabs of the spirit-stone mine.
#pragma once
#include <memory>

#include "base/globals.h"
#include "base/tables.h"
#include "base/widgets.h"

inline int mineActivity() { return globalValue(Global::spiritMineActivity); }  // the activity's main id

class MineTab : public Widgets {
 public:
  using Widgets::Widgets;
  virtual void update() = 0;  // called when the mine's state has changed
};

std::unique_ptr<MineTab> mineVeinsTab();
std::unique_ptr<MineTab> mineRankingTab();
std::unique_ptr<MineTab> minePrivilegesTab();
std::unique_ptr<MineTab> mineShopTab();
