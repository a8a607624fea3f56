// The altar of the war god, where teams of three meet for their season: the scenery behind the contest's
// panel.
#include "base/function_gate.h"
#include "base/screen.h"
#include "screens/events.h"

namespace {

class CrossServer_3v3 : public Page {
 public:
  CrossServer_3v3() : Page("武神坛") {
    onTap("close", Sound::close, [this] { close(); });
  }
};

Slot<CrossServer_3v3> page;

const FunctionOpener opener{82, [] {
                              PushUI(page.open());
                              return UI_EquipEnvoy(crossServerContest);
                            }};

}  // namespace
