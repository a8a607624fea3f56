// The menu that opens below the icon of the recharge activities.
#include "base/red_dots.h"
#include "base/screen.h"
#include "base/settings.h"
#include "screens/hud.h"
#include "screens/kit/slide_menu.h"
#include "screens/offers.h"
#include "state/activities.h"
#include "state/activity_types.h"
#include "state/welfare.h"
#include "world/roles.h"

namespace {

bool isShared() { return g_getOpenActivityByType(ActivityMenu::Charge, PageType::sharedRecharge); }

// The menu and the red dot on its icon both read this list, so an entry added here counts for
// both. The first entry depends on an open activity, while the condition of the second is met at
// all times.
constexpr MenuFeature entries[] = {
    {features::none, "res/UIEditor/Ostrel/youfutongxiang/youfutongxiang.png", "UI_Activity_Share_2", Sound::open,
     MenuFeature::never, isShared, [] { PushUI(UI_Activity_Share_2()); }},
    {features::none, "res/UIEditor/Ostrel/gongnnegyugao/yueka.png", "UI_Activity_WelfareCard", Sound::open, MenuFeature::never,
     [] { return true; }, [] { PushUI(UI_welfareManager(welfareType::monthCard)); }}};

// A point 60 units below the middle of the icon, in screen coordinates. The menu gets this height
// and also a position 12 units lower, 72 below the icon's middle.
Vec2 below(NodeRef opener) { return opener->screenPoint(opener->centre()) - Vec2{0, 60}; }

struct ChargeInfo_Enter : SlideMenu {
  explicit ChargeInfo_Enter(NodeRef opener)
      : SlideMenu(entries, opener, {{0.5f, 1}, below(opener) - Vec2{0, 12}, below(opener).y}) {}
};

// Declared ahead because the slot needs this function as its opener, and the function needs the
// slot.
NodeRef openMenu();
Slot<ChargeInfo_Enter> menu{openMenu};

NodeRef openMenu() {
  // An empty list of activities stops the menu only when iosDebug is set as well.
  if (ActivityInfo->openIn(ActivityMenu::Charge).empty() && UtiltityTool.iosDebug) {
    PushMsg("暂无活动");
    return NodeRef();
  }
  const NodeRef opener = g_GetMainUI3_TagNode(HudIcon::recharge);
  // Without the icon there is no place to hang the menu, so an empty reference is returned.
  return opener ? menu.open(opener) : NodeRef();
}

const ActivityOpener opener{ActivityMenu::Charge, openMenu};

const IconDot dot{HudIcon::recharge, [] { return hasRedDot(entries); }, activitiesChanged, heroChanged};

}  // namespace
