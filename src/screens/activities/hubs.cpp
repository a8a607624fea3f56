// The hubs of activities. The pages in them are defined in other files.
#include "base/screen.h"
#include "screens/activities.h"
#include "screens/kit/activity_hub.h"
#include "screens/shop.h"
#include "world/roles.h"

namespace {

using enum ActivityMenu;

// Constructs the activity hubs as file-local globals, each tied to one ActivityMenu value and
// given its own title and icon, with extra options where a hub differs from the rest. Nothing here
// may read game state directly, because the initialisers run outside any function. What depends on
// the hero or on the state of an activity therefore sits in lambdas, which look it up when they
// are called.
ActivityHub open{
    "Activity_Main",
    {.menu = Open,
     .title = "开服活动",
     .icon = HudIcon::firstDays,
     .sound = Sound::close,
     .withoutTab = {PageType::cumulativeRecharge, PageType::sharedRecharge},  // these have their own icons in the HUD
     .oneTab = {PageType::sevenDayPurchase, PageType::carnivalDay},           // all days of such an activity share a tab
     .corner = {{"充值", [] { PushUI(UI_payMain()); }, true}}}};
ActivityHub operate{"Activity_Operate", {.menu = Operate, .title = "运营活动", .icon = HudIcon::operations}};
// `shines` reads nowBadge afresh at each call, so nothing has to be reset here when the badges are
// spent. A hero has to exist by the time it is called.
ActivityHub operate2{"Activity_Operate2",
                     {.menu = Operate2,
                      .title = "特惠活动",
                      .icon = HudIcon::festivities,
                      .corner = {{.caption = "充值徽章",
                                  .tapped = [] { PushUI(UI_Activity_Tips()); },
                                  .shines = [] { return PlayerPool.getHero()->nowBadge > 0; }}}}};
ActivityHub carnival{"Activity_CarnivalOpen_Main",
                     {.menu = Carnival_Open, .title = "巨惠狂欢", .icon = HudIcon::newServersCarnival}};
ActivityHub merge{"Activity_Merge", {.menu = Merge, .title = "合服活动", .icon = HudIcon::merge}};
ActivityHub open2{"Activity_Open2", {.menu = Open2, .title = "开服狂欢", .icon = HudIcon::openingCarnival}};
ActivityHub perfect{"Activity_Perfect", {.menu = Perfect, .title = "缤纷活动", .icon = HudIcon::colourfulDays}};
// `startsAt` is true for an activity that has a dot at the moment of the call.
ActivityHub channel{"Activity_KELO_Main",
                    {.menu = KELOWelfare,
                     .title = "渠道专属福利",
                     .icon = HudIcon::channelWelfare,
                     .standsAlone = true,
                     .startsAt = [](int mainId) { return ActivityInfo->hasDot(mainId); }}};

}  // namespace
