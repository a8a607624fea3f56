// Two pages over the HUD for testers: an empty one for trials, and one with labels that explain the HUD. They stay open until
// a tester closes them by name.
#include "base/screen.h"

namespace {

struct MainTestAttUI : Page {
  MainTestAttUI() : Page("主界面UI1") {}
};
Slot<MainTestAttUI> ground;

struct GuideUI : Page {
  GuideUI() : Page("主界面引导") {}
};
Slot<GuideUI> guide;

}  // namespace
