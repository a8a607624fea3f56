/*
 * Plays the furnace window in the practice world: melting items into essence, the heat that this
 * brings, its levels and the functions behind them, and the hints that appear as icons on the HUD.
 * The fixture opens the window for each test, and tests about the HUD or the smelter close it
 * first. Some tests tap and wait for the answer, while others send the server's message themselves
 * through player->reply. The results are read from the furnace's state, the item counts, the texts
 * and the icons.
 */
#include "state/furnace.h"
#include "base/screen_stack.h"
#include "client.h"
#include "engine/list.h"
#include "engine/pause.h"
#include "player.h"
#include "proto/equipment.pb.h"
#include "screens/hud.h"
#include "slow_line.h"
#include "state/extreme_refine.h"
#include "state/function_gate.h"
#include "state/npcs.h"
#include "world/roles.h"

namespace {

constexpr Tag grid = "items", melt = "melt", cooldown = "cooldown", extremeRefine = "extreme refine", itemFusion = "item fusion";

class Furnace : public Client {
 protected:
  // The world has to be entered before the window opens, and the short wait lets the window settle
  // before the first tap.
  Furnace() {
    enterPracticeWorld();
    PushUI(findScreen("Melting_Main")->openSample());
    pass(0.1f);
  }
  // The HUD has room for the icons of five things that wait for the player, and the visitor has letters and applicants.
  static void leaveRoomForItsIcon() {
    // A count of 0 removes these two icons, so that the hint under test finds a free place.
    for (const Shortcut other : {Shortcut::letters, Shortcut::guildApplicants}) g_UpdateShortcutNum(other, 0);
  }
  // The tag must belong to a List itself: the cast to a reference throws std::bad_cast for another
  // node.
  void tapCell(Tag list, int index, Tag button = "item") {
    dynamic_cast<List&>(*shown(list)).at(index)->find(button)->tap();
    pass(0.1f);
  }
};

TEST_F(Furnace, ItemsBecomeEssenceAndHeatItUp) {
  tap(melt);
  EXPECT_TRUE(reads("请添加熔炼材料", G_MsgLayer()));
  Items items = getCanMeltingItems();
  // Smallest stack first, and equal stacks in their old order, so that the front is the item in
  // cell 0 of the grid. An unstable sort could put another one there.
  std::ranges::stable_sort(items, {}, &ItemRecord::dwCount);
  const ItemRecord first = items.front();
  // One melting has a limit for each item. Of a stack of 12 with a limit of 10, 10 are melted for
  // 10 times the essence of one, and 2 stay.
  const int count = std::min(first.dwCount, mostAtOnce(first.dwBaseID)), gain = count * essenceOf(first.dwBaseID);
  const std::int64_t essence = heldOf(701046);
  tapCell(grid, 0);
  tap(melt);
  pass(0.2f);
  EXPECT_EQ(heldOf(701046), essence + gain);
  EXPECT_EQ(heldOf(first.dwBaseID), first.dwCount - count);
  EXPECT_NE(text(cooldown), "熔炉冷却时间：00:00:00");
  tap(melt);
  EXPECT_TRUE(reads("请添加熔炼材料", G_MsgLayer())) << "nothing is melted that he hasn't chosen anew";
}

TEST_F(Furnace, WhatHeWantsToMeltStaysThereWhenHeImprovesIt) {
  tapCell(grid, 0);
  ASSERT_NE(text("material name"), "请选择熔炼材料");
  const int before = furnace.level();
  // The first tap opens the upgrade window, the second one there raises the level.
  tap(Tag("improve"));
  pass(0.3f);
  tap(Tag("improve"));
  pass(0.3f);
  ASSERT_EQ(furnace.level(), before + 1);
  findScreen("Melting_Upgrade")->close();
  EXPECT_NE(text("material name"), "请选择熔炼材料");
}

// Base classes are constructed in the order of this list, so the slow line is in place before
// Furnace enters the world.
class FurnaceFarAway : OnSlowLine, public Furnace {};

TEST_F(FurnaceFarAway, LeavesHimWhatHeChoosesWhileItMelts) {
  // With a second of delay, the answer is still under way when cell 0 is chosen. It has come by
  // the end of the 1.5 s, as the cooldown proves, and must not clear the new choice.
  SlowLine::seconds = 1;
  tapCell(grid, 1);
  tap(melt);
  pass(0.2f);
  tapCell(grid, 0);
  const std::string next = text("material name");
  pass(1.5f);
  ASSERT_NE(text(cooldown), "熔炉冷却时间：00:00:00");
  EXPECT_EQ(text("material name"), next);
}

TEST_F(Furnace, AHintThatIsPutAsideStaysAwayUntilThereIsEnoughAnew) {
  constexpr int hint = 12872;
  findScreen("Melting_Main")->close();
  leaveRoomForItsIcon();
  PlayerPool.getHero()->dwLevel = 400;  // the furnace is open from this level on
  // Sets how much steel the hero holds. The stacks in the bag are told as 0 first, and then item 1
  // gets the count. After an earlier call, item 1 is itself in the bag, so it appears twice in one
  // message and the later entry has to win.
  const auto gather = [](int count) {
    const int steel = furnace.costs().front().item;
    equipment::Items told;
    const auto tell = [&](std::int64_t id, int held) {
      equipment::Item& item = *told.add_items();
      item.set_i64itemid(id);
      item.set_dwbaseid(steel);
      item.set_dwcount(held);
      item.set_btlocation(static_cast<int>(LocationType::BAG));
      item.add_dwluadata(2'000'000'000);  // when the item expires
    };
    for (const ItemRecord& item : PackageInfo.getBagGoodsList())
      if (item.dwBaseID == steel) tell(item.i64ItemID, 0);
    if (count) tell(1, count);
    player->reply(told);
    pass(0.1f);
  };
  gather(0);
  EXPECT_FALSE(shows(hint));
  gather(100);
  // Both ways to put the hint aside count alike. Going from 100 to 101 doesn't bring it back,
  // while falling to 0 and reaching 100 again does. The last step also leaves the hint there for
  // the next round.
  for (const Tag aside : {Tag("no"), Tag("close")}) {
    tap(hint);
    tap(aside);
    gather(101);
    EXPECT_FALSE(shows(hint));
    gather(0);
    gather(100);
    EXPECT_TRUE(shows(hint));
  }
}

TEST_F(Furnace, TheHintThatItHasCooledDownGoesWhenItIsHotAgain) {
  constexpr int hint = 41479;
  findScreen("Melting_Main")->close();
  leaveRoomForItsIcon();
  PlayerPool.getHero()->dwLevel = 1;
  // Sends only the time at which the furnace is cool, counted from now, and no level.
  const auto heat = [](int seconds) {
    equipment::Grown told;
    told.set_function(equipment::FURNACE);
    told.set_cooledat(static_cast<int>(systemTime()) + seconds);
    player->reply(told);
  };
  heat(2);
  PlayerPool.getHero()->dwLevel = 400;  // only now is the furnace open to the hero
  // The level was written straight into the hero, so the gate has to be told to look again.
  FunctionOpen.refresh();
  pass(3);
  EXPECT_TRUE(shows(hint));
  heat(60);
  pass(0.1f);
  EXPECT_FALSE(shows(hint));
  // The clock jumps here without frames in between. The hint must follow the clock and not a
  // countdown of frames, and a little over a second is enough for it to notice.
  skipTime(60);
  pass(1.1f);
  EXPECT_TRUE(shows(hint)) << "it cools down while the device sleeps";
}

TEST_F(Furnace, CelebratesNoLevelForWhatItHasMelted) {
  tap(Tag("improve"));
  // The burst is a child named "success" below the level, which is there only after a celebration.
  const auto celebrates = [] { return bool(findScreen("Melting_Upgrade")->root()->find(Tag("level"))->childNamed("success")); };
  equipment::Grown melted;
  melted.set_function(equipment::FURNACE);
  melted.set_cooledat(static_cast<int>(systemTime()) + 60);
  player->reply(melted);
  pass(0.1f);
  EXPECT_FALSE(celebrates());
  (*melted.mutable_levels())[0] = furnace.level() + 1;
  // The same kind of message now carries a level that is one higher, and this makes the
  // difference.
  player->reply(melted);
  pass(0.1f);
  EXPECT_TRUE(celebrates());
}

TEST_F(Furnace, WhatItsLevelDoesntOpenYetSaysSo) {
  // The practice furnace is below level 4, so fusion only gives a message, while extreme refining
  // opens.
  tap(itemFusion);
  EXPECT_TRUE(reads("熔炉等级达到4级开启", G_MsgLayer()));
  tap(extremeRefine);
  EXPECT_TRUE(isOpen("ExtremeRefine_Main"));
}

TEST_F(Furnace, TheSmelterSaysWhenItOpens) {
  findScreen("Melting_Main")->close();
  const auto talk = [] { PlayerPool.getNPCInScreenByID(smelter)->touchevent(); };
  PlayerPool.getHero()->dwLevel = 12;
  talk();
  EXPECT_TRUE(soon(20, [] { return reads("熔炉将在1转4级开启"); }));
  EXPECT_FALSE(isOpen("Melting_Main"));
  // This time the level is high enough, and the same touch opens the window instead of the
  // message.
  PlayerPool.getHero()->dwLevel = 84;
  talk();
  EXPECT_TRUE(soon(2, [] { return isOpen("Melting_Main"); }));
}

TEST_F(Furnace, ADirectedRefineGivesTheAttributeThatWasAskedFor) {
  constexpr Tag pieces = "pieces", directed = "directed", options = "options", refine = "refine";
  tap(extremeRefine);
  tap(directed);
  // The window asks for a piece first and for an attribute second, and each tap before that is
  // answered with what is still missing.
  EXPECT_TRUE(reads("请先添加装备", G_MsgLayer()));
  tapCell(pieces, 0);
  tap("定向精炼");
  tap(refine);
  EXPECT_TRUE(reads("尚未选择属性", G_MsgLayer()));
  tapCell(options, 1, "option");
  tap(refine);
  pass(0.3f);
  int refined = 0;
  for (const ItemRecord& item : PackageInfo.getBagNormalEquipList()) {
    const auto [type, value] = extremeAttribute(item);
    // Type 0 marks a piece without an extreme attribute.
    if (type == 0) continue;
    ++refined;
    const std::map<int, std::int64_t> possible = extremeOptions(item.dwBaseID);
    // Option 1 is the second one. The map is sorted by type, so the entry after its first is the
    // one that was tapped.
    EXPECT_EQ(type, std::next(possible.begin())->first);
    EXPECT_LE(value, possible.at(type));
    // The piece's own attributes may add to the same type, so the sum can exceed the refined value
    // but never be less.
    EXPECT_GE(EquipInfo.attributesOf(item).at(type), value);
  }
  EXPECT_EQ(refined, 1);
}

}  // namespace
