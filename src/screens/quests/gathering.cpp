// The bar that fills while the hero gathers something. On mining grounds, he also swings his pick.
#include "base/screen.h"
#include "engine/image.h"
#include "screens/quests.h"
#include "state/quests.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag bar = "progress fill";

class MissonCollection : public Page {
 public:
  explicit MissonCollection(double seconds) : Page("主界面进度条"), width(widget(bar)->size().width) {
    *isGathering = true;
    restart(seconds);
    every(everyFrame, [this](float passed) {
      // Stops at 0, so the share drawn below never passes 1. The page doesn't close itself when
      // the time is up.
      left = std::max(left - passed, 0.f);
      // With all at 3.5 and left at 0.7, the share is 1 - 0.2, so 80% of the bar shows.
      widget<Image>(bar)->showLeft(width * (1 - left / all));
    });
    swing();
    every(0.8, swing);
    listen(mapEntered, [this] { close(); });  // the hero has left the place
  }

  // Both fields get the same number, so the bar begins empty. 3 seconds become 3.5: the bar is
  // full half a second after the given time.
  void restart(double seconds) { left = all = static_cast<float>(seconds) + 0.5f; }

 private:
  // Undoes what the constructor set, so the flag holds for as long as the page is open.
  void closed() override { *isGathering = false; }

  static void swing() {
    const int ground = mydb_mapinfo_tbl[Map_GetNowMapData().MapID]["特殊地图标示|nSpecialMark"];
    if (ground == MapMark::mine || ground == MapMark::revivalSite) PlayerPool.getHero()->loadRoleAnimate("fight_qingkan");
  }

  const float width;
  float all = 0, left = 0;
};

Slot<MissonCollection> page{[] { return UI_MissonCollection(3); }};

const Listening told = gatheringTold.listen([](double seconds) {
  if (seconds > 0) PushUI(UI_MissonCollection(seconds));
  else CloseUI_MissonCollection();
});

}  // namespace

NodeRef UI_MissonCollection(double seconds) {
  if (page) page->restart(seconds);
  return page.open(seconds);
}
void CloseUI_MissonCollection() { page.close(); }
