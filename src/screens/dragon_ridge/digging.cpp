// The hero digs in loose soil. Digging ends if he moves or the player taps somewhere.
#include <algorithm>

#include "base/screen.h"
#include "state/npcs.h"
#include "state/treasures.h"
#include "world/roles.h"

namespace {

// Touching an NPC whose crettypeid lies in the range of loose soil opens a progress page for it.
// Each frame adds the time passed and redraws the share and the bar; after 3.2 seconds the place
// is sent to the server and the page closes.
class MoLongLing_TreasureLoading : public Page {
 public:
  explicit MoLongLing_TreasureLoading(std::int64_t place)
      : Page("魔龙岭探宝"), place(place), width(widget("dug fill")->size().width) {
    onTap("mask", [this] { close(); });
    every(everyFrame, [this](float seconds) { dig(seconds); });
    dig(0);
  }

 private:
  void dig(float seconds) {
    constexpr float needed = 3.2f;
    // Tested before the time is added, so a hero who moves in the last frame ends the digging
    // without a message.
    if (PlayerPool.getHero()->state != "stand") return close();
    passed += seconds;
    // After 1.6 seconds this is 0.5, which gives 50% and half the bar. The limit keeps a long
    // frame from exceeding 100%.
    const float done = std::min(passed / needed, 1.f);
    write("share", std::to_string(static_cast<int>(done * 100)) + "%");
    widget<Image>("dug fill")->showLeft(width * done);
    if (done < 1) return;
    send_msg_28_82(place);
    close();
  }

  const std::int64_t place;
  const float width;
  float passed = 0;
};

Slot<MoLongLing_TreasureLoading> page{[] { return page.open(0); }};

const Listening spots = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (npc->crettypeid >= firstLooseSoil && npc->crettypeid <= lastLooseSoil) PushUI(page.open(npc->id));
});

}  // namespace
