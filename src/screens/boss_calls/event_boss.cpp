// Announces bosses that an event summons to a certain place.
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/world.h"
#include "state/travel.h"

namespace {

// Keeps the row of the first cell when it is drawn, so that the "go" button can later take the map
// and the position from it.
class Activity_CallBoss : public ActivityPage {
 public:
  Activity_CallBoss() : ActivityPage("召唤BOSS1") {
    onTap("go", [this] { goToEvent({event["关键字1|key1"], {event["关键字3|key3"], event["关键字4|key4"]}}); });
  }
  void draw(const ActivityDetailRecord&) override {
    const std::vector<ActivityCellRecord> entries = cells();
    // Without cells, the row and the drops from the last drawing stay.
    if (entries.empty()) return;
    event = entries[0].row();
    g_InitItemCell(*this, {.slots = inRow("drop", 5)}, readRewards(event["文字2|text2"], ":"));
  }

 private:
  TableRow event;
};

HostedPage<Activity_CallBoss> page{{PageType::callBoss}, {}, {.words = "", .left = countDownToZero}};

}  // namespace
