// What the hero's equipment positions gain by gold, by chance, and by their levels.
#include "client.h"
#include "engine/list.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/growing.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "screens/cultivation.h"
#include "screens/forge.h"
#include "state/cultivation.h"
#include "state/extreme_refine.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/powers.h"
#include "state/washing.h"
#include "world/roles.h"

namespace {

constexpr int weapon = 0;

struct Positions : Client {
  Positions() { enterPracticeWorld(); }
};

TEST_F(Positions, AreEnhancedOneByOneForGold) {
  FunctionOpen.OpenPanelByFunctionId(features::enhancement);
  // The neck is there for comparison: it must stay as it is when the weapon is enhanced.
  const int level = EquipInfo.getIntensifyResult(weapon), neck = EquipInfo.getIntensifyResult(EQUIP_POS_NECK);
  const std::int64_t gold = PlayerPool.getHero()->dwGold;
  tap("强 化");
  pass(0.2f);
  EXPECT_EQ(EquipInfo.getIntensifyResult(weapon), level + 1);
  EXPECT_EQ(EquipInfo.getIntensifyResult(EQUIP_POS_NECK), neck);
  // The price is that of the level to be reached, not of the one he has.
  EXPECT_EQ(PlayerPool.getHero()->dwGold, gold - intensifyPrice(level + 1));
  EXPECT_FALSE(isOpen("EquipIntensifyAllBody"));
  const NodeRef place = shown(Tag("place"))->parent(), burst = place->childNamed("success");
  ASSERT_TRUE(burst) << "the weapon's place shines, and no other";
  EXPECT_EQ(burst->position(), place->centre());
}

TEST_F(Positions, CanBeEnhancedAgainOnceTheHeroHasRisen) {
  FunctionOpen.OpenPanelByFunctionId(features::enhancement);
  // One below the hero's level, written on the server's side. A single tap reaches the limit and
  // the button goes; at 80, the place rises from 79 to 80. One more hero level brings the button
  // back.
  player->character.enhanced[weapon] = player->character.level - 1;
  tap("强 化");
  pass(0.2f);
  EXPECT_FALSE(shows(Tag("act")));
  alter(*player, [](PracticeCharacter& character) { ++character.level; });
  pass(0.2f);
  EXPECT_TRUE(shows(Tag("act")));
}

TEST_F(Positions, BringTheFightPowerThatTheirNextLevelPromises) {
  const std::pair<std::string_view, NodeRef (*)()> pages[] = {
      {"PositionPage", [] { return findScreen("PositionPage")->openSample(); }}, {"RefineMain", [] { return UI_RefineMain(); }}};
  for (const auto& [page, open] : pages) {
    PushUI(open());
    const std::string power = text(Tag("power"));
    // The text ends with the gain after a plus sign, and std::stoll accepts that sign: "+67" gives
    // 67. Without a plus sign, substr throws.
    const std::int64_t fighting = PlayerPool.getHero()->nFighting, promised = std::stoll(power.substr(power.find('+')));
    ASSERT_GT(promised, 0) << page;
    tap(Tag("act"));
    pass(0.2f);
    // The gain must arrive exactly as promised, so nothing else may change the fight power during
    // this wait.
    EXPECT_EQ(PlayerPool.getHero()->nFighting, fighting + promised) << page;
    findScreen(page)->close();
  }
}

TEST_F(Positions, OfTreasuresShowWhatTheirRefinementHasGiven) {
  PushUI(UI_RefineMain());
  const std::string before = text("power");
  tap("开始精炼");
  pass(0.5f);
  EXPECT_TRUE(reads("精炼 +2"));
  EXPECT_NE(text("power"), before);
}

TEST_F(Positions, KeepTheirAttributesUntilNewOnesAreWanted) {
  FunctionOpen.OpenPanelByFunctionId(features::washing);
  const Attributes before = (*washed)[weapon].now;
  ASSERT_EQ(before.size(), 3u);
  tap(Tag("wash"));
  pass(0.2f);
  // Washing only proposes: the new attributes lie in rolled, and what the hero has in now stays
  // until he keeps them.
  EXPECT_EQ((*washed)[weapon].now, before);
  const Attributes rolled = (*washed)[weapon].rolled;
  ASSERT_EQ(rolled.size(), 3u);
  // A second touch at the same place, shortly after the result has come, must not roll again.
  touch(shown(Tag("wash"))->screenPoint(shown(Tag("wash"))->centre()));
  pass(0.2f);
  EXPECT_EQ((*washed)[weapon].rolled, rolled) << "a slow double tap has replaced what nobody has seen";
  tap(Tag("keep"));
  pass(0.2f);
  // Keeping moves the proposal over and leaves rolled empty.
  EXPECT_EQ((*washed)[weapon].now, rolled);
  EXPECT_TRUE((*washed)[weapon].rolled.empty());
}

TEST_F(Positions, PowersRiseByTheirLevels) {
  // These powers have no panel that the function gate could open, so each one brings its own way.
  // A power that is missing here makes at() throw.
  const std::map<FunctionId, NodeRef (*)()> ofTheirOwn{{features::heartMethod, UI_xinfa_Main},
                                                       {features::wings, UI_WingMain},
                                                       {features::sevenSouls, UI_SevenSoul_Main},
                                                       {features::soulCircle, UI_SoulCircle}};
  for (const Power& power : powers()) {
    const FunctionId function = power.growing.rules.function;
    // Level and fight power are read before the page opens, separately for each power, because the
    // powers before it have raised the total.
    const int level = power.growing.level();
    const std::int64_t fighting = PlayerPool.getHero()->nFighting;
    if (function > 0) ASSERT_TRUE(FunctionOpen.OpenPanelByFunctionId(function)) << power.name;
    else PushUI(ofTheirOwn.at(function)());
    tap("提升");
    pass(0.2f);
    EXPECT_EQ(power.growing.level(), level + 1) << power.name;
    EXPECT_GT(PlayerPool.getHero()->nFighting, fighting) << power.name;
    findScreen("PowerPage")->close();
  }
}

TEST_F(Positions, OnlyAnAttributeAtItsHighestIsCelebrated) {
  // The value that the next refinement gives; 0 stands for the highest possible one.
  std::int64_t value = 0;
  player->on<dungeons::ExtremeRefine>([&](const dungeons::ExtremeRefine& request) {
    alter(*player, [&](PracticeCharacter& character) {
      ItemRecord& item = character.items[request.i64itemid()];
      const auto [type, cap] = *extremeOptions(item.dwBaseID).begin();
      // Type and value share one number: type 5 with the value 30 is 500'030.
      item._suit = 100'000LL * type + (value ? value : cap);
    });
  });
  PushUI(UI_ExtremeRefine_Main());
  dynamic_cast<List&>(*shown("pieces")).at(0)->find("item")->tap();
  const auto refined = [&](std::int64_t to) {
    value = to;
    tap(Tag("refine"));
    pass(0.3f);
    const bool celebrated{shown("chosen")->child(777)->childNamed("success")};
    // Lets the burst end and the button become usable again before the next refinement.
    pass(2);
    return celebrated;
  };
  EXPECT_FALSE(refined(1));
  EXPECT_FALSE(refined(2));
  EXPECT_TRUE(refined(0));
}

// The player sees the result before he can pay again.
TEST_F(Positions, ARollIsWorthASecond) {
  int stars = 0, refines = 0;
  player->on<equipment::StarUp>([&](const auto&) {
    ++stars;
    // The global name is meant here, since the local counter hides it.
    tellGrown(*player, ::stars);
  });
  player->on<dungeons::ExtremeRefine>([&](const auto&) {
    ++refines;
    player->reply(equipment::Items());
  });
  // Takes the counter by reference, so that each comparison sees the rolls made since the call.
  const auto check = [&](const char* page, Tag button, const int& rolls) {
    PushUI(findScreen(page)->openSample());
    if (shows("pieces")) dynamic_cast<List&>(*shown("pieces")).at(0)->find("item")->tap();
    // The taps come at about 0, 0.55 and 1.1 seconds. The second one is too early and adds no
    // roll, the third comes after the second is over.
    for (const int expected : {1, 1, 2}) {
      tap(button);
      pass(0.55f);
      EXPECT_EQ(rolls, expected) << page;
    }
    findScreen(page)->close();
  };
  check("RisingStar_Main", "act", stars);
  check("ExtremeRefine_Main", "refine", refines);
}

}  // namespace
