// Every feature has a door: the player finds it by tapping alone, where he looks for something to do.
#include <algorithm>
#include <set>

#include "base/map.h"
#include "base/roles.h"
#include "client.h"
#include "engine/list.h"
#include "engine/scroll.h"
#include "screens/activities.h"
#include "screens/hud/top_icons.h"
#include "state/activities.h"
#include "screens/spirit_mine/tabs.h"
#include "state/travel.h"

namespace {

class Doors : public Client {
 protected:
  void SetUp() override { enterPracticeWorld(); }

  static void wait(int tenths) {
    while (tenths-- > 0) passFrame(0.1f);
  }
  // He draws it into view first.
  static void touchInView(Node& node) {
    for (Node* above = node.parent(); above; above = above->parent())
      if (auto* scroll = dynamic_cast<Scroll*>(above)) {
        const bool vertical = scroll->direction() == Scroll::Direction::vertical;
        const Vec2 point = scroll->ownPoint(node.screenPoint(node.centre()));
        const float length = vertical ? scroll->size().height : scroll->size().width;
        scroll->setOffset(scroll->offset() + length / 2 - (vertical ? point.y : point.x));
      }
    wait(5);
    touch(node.screenPoint(node.centre()));
    wait(3);
  }
  // The pages that lie above the HUD.
  static std::set<std::string> pages() {
    std::set<std::string> open;
    for (const SlotBase* screen : screens())
      if (*screen && screen->root()->parent() != &G_HudLayer()) open.emplace(screen->name());
    return open;
  }
  static void closePages() {
    for (SlotBase* screen : screens())
      if (*screen && screen->root()->parent() != &G_HudLayer()) screen->close();
    wait(1);
  }
};

TEST_F(Doors, LeadToEveryActivity) {
  constexpr Tag otherIcons = "switch";
  tap(otherIcons);
  wait(10);
  std::set<ActivityMenu> menus;
  for (const auto& [activity, state] : ActivityInfo->running) menus.insert(menuOf(activity));
  menus.erase(ActivityMenu::KELOWelfare);    // for those who come by one sales channel
  menus.erase(ActivityMenu::LimitTreasure);  // sold in the server's first week
  menus.erase(menuOf(mineActivity()));       // the mine's icon opens a page of its own
  EXPECT_FALSE(menus.empty());
  for (const ActivityMenu menu : menus) {
    const auto icon = std::ranges::find_if(topIcons(), [menu](const TopIcon& each) {
      const auto* opened = std::get_if<ActivityMenu>(&each.tap);
      return opened && *opened == menu;
    });
    const NodeRef door = icon == topIcons().end() ? NodeRef() : G_HudLayer().find(icon->tag);
    if (!door || !door->visible()) {
      ADD_FAILURE() << "no icon leads to menu " << static_cast<int>(menu);
      continue;
    }
    touchInView(*door);
    const std::set<std::string> found = pages();
    closePages();
    send_msg_28_17(menu);
    wait(3);
    EXPECT_EQ(found, pages()) << icon->name;
    EXPECT_FALSE(found.empty()) << icon->name;
    closePages();
  }
}

// Whether an event is on or not: else its page tells when it begins.
TEST_F(Doors, StandInTheCalendarOnEachDayOfTheWeek) {
  constexpr int week = 7, day = 24 * 60 * 60;
  PlayerPool.getHero()->dwLevel = 120;  // high enough for each
  std::set<std::string> seen;
  for (int days = 0; days < week; ++days) {
    useTestClock(1'800'000'000 + days * day);
    for (const char* tab : {"限时活动", "日常副本"}) {
      for (int row = 0;; ++row) {
        if (!isOpen("ActivityShow")) {
          PushUI(UI_activityShow());
          wait(3);
          tap(tab);
          wait(2);
        }
        const Ref<List> offers = findScreen("ActivityShow")->root()->find<List>("events");
        if (row >= offers->count()) break;
        offers->toRow(row);
        wait(1);
        const std::string name = offers->at(row)->find<Label>("name")->text();
        if (!seen.insert(name).second) continue;
        touchInView(*offers->at(row)->find("go"));
        std::set<std::string> found = pages();
        found.erase("ActivityShow");
        EXPECT_TRUE(!found.empty() || roadAhead()) << name << " leads nowhere";
        closePages();
      }
      closePages();
    }
  }
  EXPECT_TRUE(seen.contains("王城争霸") && seen.contains("内功副本"));
}

}  // namespace
