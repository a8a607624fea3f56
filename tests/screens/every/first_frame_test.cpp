// What a page shows is there when it appears: the player sees neither an empty page nor texts that change at once.
#include "sight.h"
#include "tour.h"

namespace {

TEST_F(Tour, PagesAreCompleteInTheirFirstFrame) {
  const std::set<std::string> unfolding{"FBSweep",     "InhibitDemonTower", "LotteryEgg_Success",
                                        "MissionTips", "OneVOne_Main",      "Partner_SkillPreview"};
  const std::set<std::string> askingFurther{"SpecialGroup",  // for the ranking, once it knows which one
                                            "AcrossServerCharge", "AcrossServerPay", "ActivitySkyMoney"};  // web services
  const std::set<std::string> beforeTheGame{"HotUpdateShow", "HotUpdate_Confirm", "Loading", "Login", "LoginPCTest"};
  enterPracticeWorld();
  for (SlotBase* screen : screens()) {
    const std::string& name = screen->name();
    if (*screen || unfolding.contains(name) || askingFurther.contains(name) || beforeTheGame.contains(name)) continue;
    const std::regex passing("[0-9]+");
    PushUI(screen->openSample());
    passFrame(1 / 60.f);
    const Sight first = sightOf(*screen->root(), passing);
    pass(0.3f);
    if (*screen) EXPECT_EQ(first, sightOf(*screen->root(), passing)) << name;
    backIntoTheGame();
  }
  problems.clear();
}

}  // namespace
