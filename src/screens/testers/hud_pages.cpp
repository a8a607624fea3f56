// Empty pages over the HUD: a ground to try things on, and what stands where. Both stay until a tester closes them by their
// names.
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
