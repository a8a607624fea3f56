/*
 * Checks the guide, a hand with a few words that points at a widget and waits for the player to
 * tap it. PlayGuide() takes the number of a guide and whether a mask covers everything else; the
 * steps come from the table "yindao", which two tests replace before they enter the world. The
 * tests then tap, close screens or start the automatic fight, and look whether the guide goes on,
 * ends or finds its widget.
 */
#include "screens/guide.h"
#include "base/hud_icons.h"
#include "client.h"
#include "screens/bosses.h"
#include "state/bosses.h"
#include "state/fighting.h"
#include "world/world.h"

namespace {

constexpr Tag fights = "fights", bag = "bag";
constexpr int throughFight = 1, throughMissions = 2, dailyMissions = HudIcon::dailyTasks;

struct GuideTest : Client {
  GuideTest() { enterPracticeWorld(); }
};

TEST_F(GuideTest, AMaskLeavesNothingButTheWidgetItPointsAt) {
  enterMap(1005, {17, 14});  // where monsters live
  arrive();
  PlayGuide(throughFight, true);
  pass(0.5f);
  EXPECT_TRUE(reads("点击挂机，自动战斗"));
  // The mask swallows this tap: the bag stays shut and the guide goes on. Only the tap on the
  // button it points at gets through, and that ends the guide too.
  tap(bag);
  pass(0.5f);
  EXPECT_FALSE(isOpen("BagAll"));
  EXPECT_TRUE(isOpen("Guide"));
  tap(fights);
  pass(0.5f);
  EXPECT_FALSE(isOpen("Guide"));
  EXPECT_TRUE(reads("自动战斗中"));
}

TEST_F(GuideTest, StepsFollowThePlayerFromScreenToScreen) {
  PlayGuide(throughMissions, false);
  pass(0.5f);
  tap(dailyMissions);
  pass(1);
  EXPECT_TRUE(isOpen("DailyMission"));
  EXPECT_TRUE(reads("完成任务，在此领取奖励"));
  // The step now points into a screen that is gone. The guide must give up within four seconds and
  // not wait for a widget that won't be there.
  findScreen("DailyMission")->close();
  pass(4);
  EXPECT_FALSE(isOpen("Guide")) << "the player has gone elsewhere";
}

TEST_F(GuideTest, TheHandFindsAnIconWhoseRowsWaitOrAreFolded) {
  constexpr Tag modeButton = "switch", globe = "globe";
  // These two taps put away the rows in which the icon lies. The guide has to bring them back
  // before it can point, hence the longer wait after it begins.
  tap(modeButton);
  pass(1);
  tap(globe);
  pass(1);
  PlayGuide(throughMissions, false);
  pass(1.5f);
  EXPECT_TRUE(reads("每日任务能带来大量经验"));
  tap(dailyMissions);
  pass(0.5f);
  EXPECT_TRUE(isOpen("DailyMission"));
}

// Covers both orders: the fight begins while the hand is pointing, and the guide is called when
// the fight is already on.
TEST_F(GuideTest, WhoFightsAlreadyIsntToldToBegin) {
  PlayGuide(throughFight, true);
  pass(0.5f);
  setAutoFight(true);  // like a hero whom a quest has sent to fight
  pass(0.1f);
  EXPECT_FALSE(isOpen("Guide"));
  PlayGuide(throughFight, true);
  pass(0.1f);
  EXPECT_FALSE(isOpen("Guide"));
}

TEST_F(Client, WhoFightsAlreadyIsShownWhatComesNext) {
  // Guide 1 gets two steps here. The first asks for the fight, which is on already, so the words
  // of the second must be read at once. The tap on its icon then completes the last step and
  // closes the guide.
  writeTable("yindao", "编号,引导编号,界面,控件,文字\n101,1,BottomBar,33829,先战斗\n102,1,TopBar,35792,再领任务\n");
  enterPracticeWorld();
  setAutoFight(true);
  PlayGuide(throughFight, true);
  pass(0.5f);
  EXPECT_TRUE(reads("再领任务"));
  tap(dailyMissions);
  pass(0.5f);
  EXPECT_TRUE(isOpen("DailyMission"));
  EXPECT_FALSE(isOpen("Guide"));
}

TEST_F(GuideTest, WithoutAMaskTheHandCanBeIgnored) {
  PlayGuide(throughFight, false);
  pass(0.5f);
  tap(bag);
  pass(0.5f);
  EXPECT_FALSE(isOpen("Guide"));
  EXPECT_TRUE(isOpen("BagAll"));
}

// The tables of guides refer to these buttons by their layout and their number in it.
TEST_F(Client, EveryButtonThatGuidesKnowIsFound) {
  struct Known {
    const char *screen, *layout;
    std::vector<int> buttons;
    // It stays null for screens whose sample shows the buttons already.
    std::function<NodeRef()> open = nullptr;  // opens the screen in another state than the usual one
  };
  const Known known[] = {{"TopBar", "主界面UI3", {HudIcon::treasureHunt, HudIcon::siege, HudIcon::firstRecharge}},
                         {"BottomBar", "主界面UI4", {897, 2378, 23080}},
                         {"LeftPanel", "主界面UI2", {23629, 39947}},
                         {"BagAll_Enter", "滑出菜单", {12313}},
                         {"BagAll", "背包", {1687}},
                         {"RoleAttr", "角色面板", {11705, 50919, 55806, 36025}},
                         {"BossMain_Enter", "BOSS功能", {51329, 53100, 21567}},
                         {"BossMain_Enter", "BOSS功能", {55833}, [] { return UI_BossMain_Enter(personalBoss); }},
                         {"BossForbiddenArea", "BOSS禁地", {12765}},
                         {"MainFB", "副本1", {40970, 61823, 23305}},
                         {"FB_LingQiReward", "奖励领取", {9437}},
                         {"Bless", "武神祝福", {13581}},
                         {"Government", "官职", {21264}},
                         {"Mounts", "坐骑", {5518}},
                         {"DecomposeMain", "装备分解", {87878, 44220}},
                         {"JiuLongBi", "九龙壁", {11012, 43057, 10044}},
                         {"HuangChangMainUI", "主城", {14179}}};
  std::string steps = "编号,引导编号,界面,控件,文字\n";
  // Every button gets a guide of one step under its own number. Button 5518, for example, gives
  // the row "5518,5518,坐骑,5518,这里", so that PlayGuide(5518, true) points at that button and at
  // nothing else.
  for (const auto& [screen, layout, buttons, open] : known)
    for (const int button : buttons)
      steps += std::to_string(button) + "," + std::to_string(button) + "," + layout + "," + std::to_string(button) + ",这里\n";
  writeTable("yindao", steps);
  enterPracticeWorld();
  for (const auto& [name, layout, buttons, open] : known) {
    SlotBase* const screen = findScreen(name);
    ASSERT_TRUE(screen) << name;
    // Parts of the HUD are open already. They are neither pushed nor closed here, since later rows
    // of the list rely on the HUD being whole.
    const bool ofTheHud = static_cast<bool>(*screen);
    if (!ofTheHud) PushUI(open ? open() : screen->openSample());
    pass(1.5f);
    for (const int button : buttons) {
      if (const NodeRef known = screen->root()->find(button)) known->setVisible(true);  // some buttons aren't always visible
      PlayGuide(button, true);
      // The hand gets up to 1.5 seconds to arrive, but the loop ends as soon as it is in view.
      for (int tenths = 0; tenths < 15 && !shows("hand"); ++tenths) pass(0.1f);
      EXPECT_TRUE(shows("hand")) << name << " " << button;
      // The mask and the hand of this guide must be gone before the next one is checked, or the
      // old hand would be found instead.
      findScreen("Guide")->close();
    }
    if (!ofTheHud) screen->close();
  }
}

}  // namespace
