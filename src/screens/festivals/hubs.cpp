// The hubs of festivals. The pages in them are defined in other files.
#include "base/screen.h"
#include "screens/festivals.h"
#include "screens/jade_hall.h"
#include "screens/kit/activity_hub.h"
#include "state/anniversary.h"
#include "world/roles.h"

namespace {

using enum ActivityMenu;

// The hubs are objects with static lifetime, so they exist without any call from elsewhere. Each
// one names its menu, title and icon, and some add a sound or a picture for the title.
ActivityHub festival{"Activity_Festval", {.menu = Festval, .title = "节日活动", .icon = HudIcon::festival}};
ActivityHub newYear{
    "NewYearActivity",
    {.menu = NewYear, .title = "新春活动", .icon = HudIcon::newYear, .sound = Sound::close, .opened = GetJinYuData_ByPhp}};
ActivityHub summer{"ScorchingSunActivity",
                   {.menu = ScorchingSun, .title = "盛夏活动", .icon = HudIcon::summer, .sound = Sound::close}};
ActivityHub feedback{"Activity_VipFeedback",
                     {.menu = VipFeedback,
                      .title = "贵宾回馈",
                      .icon = HudIcon::vipFeedback,
                      .sound = Sound::close,
                      .titleArt = "xinchunhuodong/viphuikui"}};
// The corner button opens the window with the points. It shines while the hint says so, and a tap
// sets the hint to seen before the window opens, which ends the shining.
ActivityHub anniversary{"Activity_Tolvek6thAnn",
                        {.menu = Tolvek6thAnn,
                         .title = "周年庆典",
                         .icon = HudIcon::anniversary,
                         .corner = {{.caption = "我的积分",
                                     .tapped =
                                         [] {
                                           *pointsHint = PointsHint::seen;
                                           PushUI(UI_Activity_Tolvek6thAnn_tips());
                                         },
                                     .shines = [] { return *pointsHint == PointsHint::shines; },
                                     .fades = true}}}};
// The hint starts anew each time this hub opens. PointExchange raises it only from none, so
// without this reset it would not shine again after a tap.
const Listening opens = activityHubOpens.listen([](ActivityMenu menu) {
  if (menu == Tolvek6thAnn) *pointsHint = PointsHint::none;
});

// The wheel has a dot while the player has recharged enough for the next turn and can pay for it.
bool wheelWaits() {
  // The row is fetched even when the wheel is finished; the test of finished() comes first in the
  // condition, so its values are not used then.
  const TableRow next = pointsWheel->next();
  // Reaching the threshold exactly is enough for both tests. With 500 to recharge and 100 to pay,
  // a charge of 500 and 100 ingots in hand give a dot.
  return !pointsWheel->finished() && pointsWheel->charge >= next["充值元宝"] &&
         PlayerPool.getHero()->dwZhuGold >= next["投入元宝"];
}
const ActivityDot wheelDot{PageType::pointsWheel, wheelWaits};
// The dot depends on the wheel's state and not on the activities, so changes to the wheel or the
// points are passed on as a change of the activities.
const Listening dots[] = {pointsWheelChanged.listen([] { activitiesChanged(); }),
                          anniversaryPointsChanged.listen([] { activitiesChanged(); })};

}  // namespace
