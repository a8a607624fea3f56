// The page of the villa, where players of several servers meet.
#include "base/screen.h"
#include "screens/arena/pages.h"
#include "screens/world.h"
#include "state/entrances.h"
#include "state/timed_events.h"

namespace {

class WolongVilla_Main : public Page {
 public:
  WolongVilla_Main() : Page("卧龙山庄") {
    const TableRow event = mydb_huodong_tbl[OA_BSWOLONGVILLA];
    list("rules").write(event["规则介绍"]);
    write("hours", event["活动时间说明"]);
    onTap("enter", [] {
      // Checked again at the tap, because the event can end while the page is open. Without this
      // check the request to enter would be sent for a closed event.
      if (!ActivityState->IsOpenwolongVillaActivity()) return PushMsg("活动未开启");
      send_msg_2_134(BS_AT_WOLONGVILLA);
      showNextMap();
    });
    // The dot follows the start and the end of the event while the page is shown.
    listen(eventsChanged, [this] { update(); });
    update();
  }
  void update() override { showIf(ActivityState->IsOpenwolongVillaActivity(), "dot"); }
};

Slot<WolongVilla_Main> page{openVilla};

}  // namespace

NodeRef UI_WolongVilla_Main() { return page.open(); }
void CloseUI_WolongVilla_Main() { page.close(); }
