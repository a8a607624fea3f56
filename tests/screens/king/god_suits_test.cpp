// A god suit is bought, worn, raised and forged, and each step makes the hero stronger.
#include "state/god_suits.h"

#include "belongings.h"
#include "player.h"
#include "practice/belongings.h"
#include "screens/forge.h"
#include "screens/items.h"
#include "state/function_gate.h"
#include "state/resources.h"

namespace {

// The forge turns the two suits bought below into the one with base id both, so these ids must
// match the names tapped in the test.
constexpr int fire = 803268, both = 803273;

struct GodSuits : Belongings {
  GodSuits() {
    // Emptying the suits makes the later sizes exact. Of the 2'900 experience, two purchases and
    // one upgrade spend 2'800; the 100 left are too few for a second upgrade.
    alter(*player, [](PracticeCharacter& character) {
      character.godSuits.clear();
      character.resources[GRT_SUITEXP] = 2'900;
    });
    pass(0.1f);
  }
  void buy(const char* suit) {
    tapIn(suit, "兑 换");
    tap(Tag("take"));
    pass(0.2f);
  }
  static std::int64_t power() { return hero().nFighting; }
};

TEST_F(GodSuits, AreBoughtWornRaisedAndForged) {
  const std::int64_t bare = power(), life = hero().dwMaxHP;
  FunctionOpen.OpenPanelByFunctionId(features::godSuits);
  EXPECT_TRUE(reads("您还没有神装"));
  tap("神装兑换");
  buy("烈焰神装");
  EXPECT_TRUE(reads("获得:烈焰神装×1"));
  buy("寒冰神装");
  findScreen("GhostSuitExp_Exchange")->close();
  ASSERT_EQ(godSuits->size(), 2u);
  EXPECT_EQ(held(fire), 0) << "it lies with the god suits alone";
  // Owning a suit adds no power, so bare serves as the baseline again at the end.
  EXPECT_EQ(power(), bare);

  tapIn("烈焰神装", "穿戴");
  const std::int64_t clad = power();
  EXPECT_GT(clad, bare);
  EXPECT_GT(hero().dwMaxHP, life);
  tapIn("烈焰神装", "升级");
  EXPECT_GT(power(), clad);
  EXPECT_EQ(heldOf(GRT_SUITEXP), 100);
  tapIn("烈焰神装", "升级");
  EXPECT_TRUE(reads("神装经验不足"));
  EXPECT_TRUE(isOpen("BagItem_GainAll") && reads("熔炉")) << "he learns where more comes from";
  CloseUI_BagItem_GainAll();

  PushUI(UI_DoubleForge_Main());
  tap(Tag("choose"));
  tapIn(row(Tag("suits"), "冰火"), Tag("suit"));
  tap(Tag("choose"));
  pass(0.1f);
  tap(Tag("forge"));
  tap("确定");
  pass(0.2f);
  ASSERT_EQ(godSuits->size(), 1u);
  EXPECT_EQ(godSuits->front()._baseId, both);
  // The forged suit takes over the worn index, so the hero stays clad without putting it on again.
  EXPECT_EQ(godSuits->front()._index, *wornSuit) << "he wore one of them";
  EXPECT_EQ(suitWorn.total(), classAttributes(suitRow(both)));
  findScreen("DoubleForge_Main")->close();

  PushUI(UI_BagItem_GainAll(godSuits->front()));
  EXPECT_FALSE(reads("摧毁")) << "he wears it";
  CloseUI_BagItem_GainAll();
  tapIn("冰火神装", "卸下");
  // Back at the first value, nothing of the upgrade or the forging outlives the wearing.
  EXPECT_EQ(power(), bare);
}

}  // namespace
