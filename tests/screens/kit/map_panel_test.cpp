#include "screens/kit/map_panel.h"

#include "base/map.h"
#include "base/world.h"
#include "client.h"
#include "screens/hud.h"

namespace {

constexpr int frame = 58836, button = 37425, clockText = 44103, quests = 32645;

struct Panel : MapPanel {
  explicit Panel(MapPanelForm form) : MapPanel(std::move(form)) {}
  using MapPanel::showTime;
};
Slot<Panel> panel{[] { return NodeRef(); }};

struct MapPanels : Client {
  MapPanels() { enterPracticeWorld(); }
};

TEST_F(MapPanels, TakeThePlaceOfTheQuestsAndAskBeforeTheHeroLeaves) {
  int left = 0;
  ASSERT_TRUE(shows(quests));
  showMapPanel(panel.open(MapPanelForm{
      .layout = "副本退出", .leave = button, .question = "真的要走吗？", .onLeave = [&] { ++left; }}));
  EXPECT_FALSE(shows(quests));
  tap(button);
  EXPECT_TRUE(reads("真的要走吗？"));
  EXPECT_EQ(left, 0);
  tap(37140);
  EXPECT_EQ(left, 1);

  tap(button);
  panel.close();
  EXPECT_FALSE(reads("真的要走吗？")) << "the question goes with the panel";
  EXPECT_TRUE(shows(quests));
}

TEST_F(MapPanels, SlideOffTheEdgeAndBack) {
  showMapPanel(panel.open(MapPanelForm{.layout = "副本退出", .fold = button, .folds = frame}));
  const NodeRef sliding = shown(frame), fold = shown(button);
  const Vec2 place = sliding->position();
  tap(button);
  tap(button);  // it is on its way
  pass(1);
  EXPECT_LT(sliding->screenPoint({sliding->size().width, 0}).x, 1);
  fold->tap();
  pass(1);
  EXPECT_NEAR(sliding->position().x, place.x, 0.01);
}

TEST_F(MapPanels, CountTimeDownToItsEndAndNoFurther) {
  showMapPanel(panel.open(MapPanelForm{.layout = "副本退出"}));
  int ends = 0;
  panel->showTime(clockText, 100);
  panel->showTime(clockText, 3, [](double left) { return std::to_string(int(left)); }, [&] { ++ends; });
  EXPECT_EQ(text(clockText), "3") << "the later one counts";
  pass(1.1f);
  EXPECT_EQ(text(clockText), "2");
  pass(5);
  EXPECT_EQ(text(clockText), "0");
  EXPECT_EQ(ends, 1);
}

TEST_F(MapPanels, BelongToTheMapWhereTheyOpened) {
  constexpr int suburb = 1005;
  showMapPanel(panel.open(MapPanelForm{.layout = "副本退出"}));
  enterMap(Map_GetNowMapData().MapID, {30, 30});
  EXPECT_TRUE(panel) << "he has only been moved";
  enterMap(suburb, {17, 3});
  EXPECT_FALSE(panel);
  EXPECT_TRUE(shows(quests));
}

}  // namespace
