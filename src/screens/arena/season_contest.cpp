// The altar of the war god, where teams of three contend for the season. This page is only the scenery behind the contest's
// panel, and closes with it.
#include "base/screen.h"
#include "screens/events.h"
#include "state/function_gate.h"

namespace {

class CrossServer_3v3 : public Page {
 public:
  CrossServer_3v3() : Page("武神坛") {
    onTap("close", Sound::close, [this] { close(); });
  }

  void endWith(const NodeRef& panel) {
    every(everyFrame, [this, panel] {
      if (!panel) close();
    });
  }
};

Slot<CrossServer_3v3> page;

const FunctionOpener opener{features::threeVersus, [] {
                              PushUI(page.open());
                              const NodeRef panel = UI_EquipEnvoy(crossServerContest);
                              page->endWith(panel);
                              return panel;
                            }};

}  // namespace
