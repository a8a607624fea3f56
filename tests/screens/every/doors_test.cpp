// A player can find every feature by taps alone, in the places where he looks for something to do.
#include <algorithm>
#include <set>

#include "beginner.h"
#include "by_eye.h"
#include "engine/list.h"
#include "engine/scroll.h"
#include "practice/daily_tasks.h"
#include "practice/today.h"
#include "screens/activities.h"
#include "screens/hud/top_icons.h"
#include "screens/kit/hud_icon.h"
#include "screens/kit/item_icon.h"
#include "screens/spirit_mine/tabs.h"
#include "state/activities.h"
#include "state/brewing.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/streak.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

class Doors : public BeginnersClient {
 protected:
  void SetUp() override { enterPracticeWorld(); }
  using Pages = std::set<std::string>;

  static void wait(int tenths) {
    while (tenths-- > 0) passFrame(0.1f);
  }
  // Scrolls the node into view, and taps it.
  static void touchInView(Node& node) {
    const NodeRef button(node);
    for (Node* above = node.parent(); above; above = above->parent())
      if (auto* scroll = dynamic_cast<Scroll*>(above)) {
        const bool vertical = scroll->direction() == Scroll::Direction::vertical;
        const Vec2 point = scroll->ownPoint(node.screenPoint(node.centre()));
        const float length = vertical ? scroll->size().height : scroll->size().width;
        scroll->setOffset(scroll->offset() + length / 2 - (vertical ? point.y : point.x));
      }
    wait(5);
    if (button) touch(button->screenPoint(button->centre()));
    wait(3);
  }
  // Returns the open pages above the HUD.
  static Pages pages() {
    Pages open;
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
  menus.erase(ActivityMenu::KELOWelfare);    // only for players of one sales channel
  menus.erase(ActivityMenu::LimitTreasure);  // only sold in the server's first week
  menus.erase(menuOf(mineActivity()));       // the icon of the mine opens a page of its own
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

// This is also true for events that aren't on: their pages say when they begin.
TEST_F(Doors, StandInTheCalendarOnEachDayOfTheWeek) {
  constexpr int week = 7, day = 24 * 60 * 60;
  PlayerPool.getHero()->dwLevel = 120;  // high enough for all events
  std::set<std::string> seen;
  for (int days = 0; days < week; ++days) {
    useTestClock(1'800'000'000 + days * day);
    for (const char* tab : {"限时活动", "日常副本"}) {
      std::set<std::string> names;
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
        EXPECT_TRUE(names.insert(name).second) << name << " stands there twice";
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

// Taps all buttons of the HUD, and then those of each page that leads to others.
class Features : public Doors {
 protected:
  // Returns the pages that weren't found.
  Pages search(Pages wanted) {
    const Pages leadOn{"RoleInfoAll_EnterNew",
                       "Forge_EnterNew",
                       "SociallyInfo_EnterNew",
                       "OtherInfoAll_EnterNew",  // menus
                       "ActivityShow",
                       "MagicWeaponMain",
                       "welfareManager",
                       "WorldMap",
                       "Melting_Main",
                       "Bless",
                       "EquipFuse",
                       "guildHallPanel",
                       "RoleAttr",
                       "BagAll"};
    wanted.erase("FBLianZhan_Enter");  // a daily task leads there, and the event's panel while the hero has to rest
    Pages seen;
    std::vector<Place> places{{}};
    for (std::size_t next = 0; next < places.size() && !wanted.empty(); ++next) {
      const Place place = places[next];
      if (!go(place)) continue;
      while (const std::optional<Button> button = untried(place.page)) {
        const Pages before = pages();
        const std::set<std::string> offered = looksOn(place.page);
        touchInView(*button->node);
        std::vector<Button> way = place.way;
        way.push_back(*button);
        for (const std::string& page : pages()) {
          wanted.erase(page);
          if (seen.insert(page).second && leadOn.contains(page)) places.push_back({way, page});
        }
        if (place.page.empty() || pages() != before) {
          if (!go(place)) break;
        } else if (!place.isTab && !std::ranges::includes(offered, looksOn(place.page))) {
          places.push_back({way, place.page, true});
          if (!go(place)) break;
        }
      }
    }
    return wanted;
  }

 private:
  struct Button {
    std::string page;  // empty: the HUD
    std::string kind, look;
    NodeRef node;
  };
  struct Place {
    std::vector<Button> way;
    std::string page;
    bool isTab = false;  // the page was already open, and a tap has changed it
  };

  static void gather(Node& node, std::string kind, std::string words, std::vector<Button>& found) {
    static const std::set<std::string_view> folds{"globe", "chat fold", "quest fold", "switch"};
    const bool tellsOfItem = dynamic_cast<const CItemIcon*>(&node);
    if (!node.visible() || !node.enabled() || tellsOfItem || folds.contains(node.name)) return;
    kind += '/' + std::to_string(node.tag) + node.name;
    if (node.isRow) words = wordsOn(node);
    if (node.hasHandler() && node.touchable()) {
      const auto* image = dynamic_cast<const Image*>(&node);
      Button button{"", kind, kind + words + (image ? image->path() : ""), NodeRef(node)};
      while (std::ranges::count(found, button.look, &Button::look)) button.look += '\'';
      found.push_back(std::move(button));
    }
    for (const Held<Node>& child : node.children()) gather(*child, kind, words, found);
  }
  static std::vector<Button> buttonsOn(const std::string& page) {
    std::vector<Button> found;
    if (page.empty())
      for (const Held<Node>& root : G_HudLayer().children())
        for (const Held<Node>& child : root->children()) gather(*child, "", "", found);
    else if (const SlotBase* screen = findScreen(page); *screen) gather(*screen->root(), "", "", found);
    for (Button& button : found) button.page = page;
    return found;
  }
  static std::set<std::string> looksOn(const std::string& page) {
    std::set<std::string> looks;
    for (const Button& button : buttonsOn(page)) looks.insert(button.look);
    return looks;
  }
  // Scrolls down lists to find more buttons.
  template <class Wanted>
  static std::optional<Button> find(const std::string& page, const Wanted& isWanted) {
    do {
      for (const Button& button : buttonsOn(page))
        if (isWanted(button)) return button;
    } while (readsDown(page));
    return {};
  }
  std::optional<Button> untried(const std::string& page) {
    constexpr int enough = 25;  // buttons of the same kind that are tried
    return find(page, [&](const Button& button) {
      return tried.insert(page + button.look).second && ++ofKind[page + button.kind] <= enough;
    });
  }
  static bool readsDown(const std::string& page) {
    const bool hasMore = !page.empty() && *findScreen(page) && readsOn(*findScreen(page)->root());
    if (hasMore) wait(1);
    return hasMore;
  }

  // Repeats the taps that lead to a place, from the city on.
  bool go(const Place& place) {
    closePages();
    if (!PlayerPool.getHero()) enterPracticeWorld();
    constexpr int city = 1006;
    if (Map_GetNowMapData().MapID != city) {
      send_msg_7_35();
      wait(10);
    }
    halt();
    for (const Button& step : place.way) {
      const std::optional<Button> button = find(step.page, [&](const Button& each) { return each.look == step.look; });
      if (!button) return false;
      touchInView(*button->node);
    }
    const auto isThere = [&place] { return place.page.empty() || *findScreen(place.page); };
    for (int tenths = 0; tenths < 60 && !isThere(); ++tenths) wait(1);  // the hero may have to walk there
    return isThere();
  }

  std::set<std::string> tried;
  std::map<std::string, int> ofKind;
};

// On this day, the daily tasks are done, so they don't lead to features, and the streak dungeon has been swept.
TEST_F(Features, AreFoundByTapping) {
  for (int id = 1; id <= 32; ++id)
    for (const char* claimed : {"daily rewards", "daily boxes"}) doneToday(player->character, claimed)[id] = 1;
  doesTask(DailyTask::arena);  // the task sends this state
  doneToday(player->character, "streaks")[1] = 1;
  send_msg_9_9();
  MakeWineInfo->active = 1;  // the hero has learnt brewing
  wait(3);
  Pages wanted;
  for (const TableRow feature : mydb_functionopen_tbl) {
    if (FunctionOpen.GetbOpenByFunctionId(FunctionId{int(feature.key())}))
      FunctionOpen.OpenPanelByFunctionId(FunctionId{int(feature.key())});
    wait(3);
    wanted.merge(pages());
    closePages();
  }
  EXPECT_GT(wanted.size(), 50u);
  EXPECT_TRUE(wanted.erase("DailyMission"));  // its icon is only visible while a task or a reward waits
  EXPECT_THAT(search(wanted), testing::IsEmpty());
  problems.clear();  // an instance may have ended early
}

// A hero of this level with an almost empty bag.
class YoungHero : public Features, public testing::WithParamInterface<int> {
  void SetUp() override {
    begin(2, GetParam());
    pass(8);  // until the messages about the gains are gone
    closePages();
  }
};

TEST_P(YoungHero, FindsByTappingWhatIsOpenAndReadsWhenTheRestOpens) {
  Pages wanted;
  for (const TableRow feature : mydb_functionopen_tbl) {
    const bool isOpen = FunctionOpen.GetbOpenByFunctionId(FunctionId{int(feature.key())});
    FunctionOpen.OpenPanelByFunctionId(FunctionId{int(feature.key())});
    const std::string name = feature["说明|explain"];
    EXPECT_TRUE(isOpen || reads(name + "将在") || reads(name + "需要达到VIP")) << name;
    wait(3);
    EXPECT_TRUE(isOpen || pages().empty()) << name;
    wanted.merge(pages());
    halt();
    closePages();
  }
  EXPECT_GT(wanted.size(), 5u);
  EXPECT_THAT(search(wanted), testing::IsEmpty());
  problems.clear();  // an instance may have ended early
}
INSTANTIATE_TEST_SUITE_P(AtLevel, YoungHero, testing::Values(12, 20, 35, 45, 60, 75), testing::PrintToStringParamName());

// The icon below the map box names the next feature, level by level.
class Announcements : public Features {
  void SetUp() override { begin(2); }
};

TEST_F(Announcements, AreKeptAtTheLevelThatTheyName) {
  int kept = 0;
  for (; shows("preview"); ++kept) {
    const std::string name = shown("preview")->find<Label>(iconName)->text();
    TableRow feature;
    for (const TableRow row : mydb_functionopen_tbl)
      if (row["说明|explain"] == name && row["开启等级|dwOpenLevel"] > PlayerPool.getHero()->dwLevel) feature = row;
    ASSERT_TRUE(feature) << name;
    alter(*player, [&](PracticeCharacter& character) { character.level = feature["开启等级|dwOpenLevel"]; });
    pass(1);
    closePages();
    FunctionOpen.OpenPanelByFunctionId(FunctionId{int(feature.key())});
    wait(3);
    const bool saysWhatItTakes = reads("穿戴宝物后");  // refining says what the hero needs first
    EXPECT_TRUE(!pages().empty() || roadAhead() || saysWhatItTakes) << name;
    halt();
    closePages();
  }
  EXPECT_GT(kept, 15);
}

}  // namespace
