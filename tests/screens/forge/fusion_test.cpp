// Fusion of god suits and of items, and automatic decomposition of weak pieces.
#include "base/server_clock.h"
#include "belongings.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/equipment.pb.h"
#include "screens/forge.h"
#include "state/god_suits.h"
#include "state/item_fusion.h"
#include "state/stalls.h"

namespace {

constexpr Tag ok = "yes";

struct Fusion : Belongings {
  // Sends the god suits again, without a change.
  static void tellSuitsAnew() {
    // Copies id, level, experience and index of each suit into a message like the server's. No
    // value differs, yet the client handles it as news, and a window that refreshes on it could
    // lose what was chosen.
    equipment::GodSuits same;
    for (const GodSuit& suit : *godSuits) {
      equipment::GodSuits::Suit& one = *same.add_suits();
      one.set_baseid(suit._baseId);
      one.set_level(suit._level);
      one.set_exp(suit._exp);
      one.set_index(suit._index);
    }
    player->reply(same);
    pass(0.1f);
  }
};

TEST_F(Fusion, TwoSuitsBecomeOneThatHasTheirExperience) {
  constexpr int jade = 803276;
  // The button that opens the choice and the one that confirms it have the same tag. The window in
  // front decides which one a tap reaches.
  constexpr Tag chooseProduct = "choose", offers = "suits", confirm = "choose", forge = "forge";
  PushUI(UI_DoubleForge_Main());
  // Without a chosen product there is nothing to forge, and without a chosen recipe nothing to
  // confirm. Both taps must end in a message.
  tap(forge);
  EXPECT_TRUE(reads("合成材料不足！", G_MsgLayer()));
  tap(chooseProduct);
  tap(confirm);
  EXPECT_TRUE(reads("请先选择铸造融合的道具", G_MsgLayer()));
  tapIn(row(offers, "冰火"), Tag("suit"));
  tap(confirm);
  pass(0.1f);
  const std::size_t suits = godSuits->size();
  // The new variable hides the method of the same name even in its own initializer, hence the
  // this->.
  const int held = this->held(jade);
  tap(forge);
  tellSuitsAnew();  // while the question is open
  tap(ok);
  pass(0.2f);
  ASSERT_EQ(godSuits->size(), suits - 1);
  EXPECT_EQ(godSuits->front()._baseId, 803273);
  // The product inherits the sum of both suits, 1250, and its level follows from spending that
  // from level 1 on.
  EXPECT_EQ(godSuits->front()._exp, 900 + 350);
  EXPECT_EQ(godSuits->front()._level, GetFinalLevelByExpUp(803273, 1, 1250));
  EXPECT_EQ(this->held(jade), held - 2);
}

TEST_F(Fusion, WhatIsToldWhileHeWaitsLeavesHimHisChoice) {
  std::function<void()> answer;
  // Takes the place of the server's usual handling. The answer is held back until the test calls
  // it, and it then changes nothing, as if the server had refused.
  player->on<equipment::ForgeSuits>([&](const equipment::ForgeSuits& request) {
    answer = player->later([] {});
    // Each material that is sent has to match a suit the hero owns in id, index and type at once,
    // since the id alone doesn't tell two equal suits apart.
    for (const auto& used : request.materials())
      EXPECT_TRUE(std::ranges::any_of(*godSuits, [&](const GodSuit& suit) {
        return suit._baseId == used.useitemid() && suit._index == used.useitemindex() && suit._sType == used.useitemstype();
      }));
  });
  PushUI(UI_DoubleForge_Main());
  tap(Tag("choose"));
  tapIn(row(Tag("suits"), "冰火"), Tag("suit"));
  tap(Tag("choose"));
  pass(0.1f);
  tap(Tag("forge"));
  tap(ok);
  pass(0.1f);
  tellSuitsAnew();
  // The same suits have come again while the request is open, and the chosen recipe must still be
  // there.
  EXPECT_TRUE(shows(Tag("change")));
  answer();
  pass(0.1f);
  EXPECT_TRUE(shows(Tag("change"))) << "the server hasn't made it";
}

TEST_F(Fusion, ARecipeForTwoOfAKindTakesTwoSuits) {
  // Replaces the table by a single recipe that names 803268 twice and costs two of 803276. It has
  // to be written before the window reads its recipes.
  writeTable("duanzaohecheng", "编号,合成材料1,合成材料2,合成道具,特殊材料\n1,803268,803268,803273,803276-2\n");
  ASSERT_EQ(std::ranges::count(*godSuits, 803268, &GodSuit::_baseId), 2);
  const std::size_t suits = godSuits->size();
  PushUI(UI_DoubleForge_Main());
  tap(Tag("choose"));
  tap(Tag("suit"));
  tap(Tag("choose"));
  pass(0.1f);
  tap(Tag("forge"));
  tap(ok);
  pass(0.2f);
  // Two suits go and one comes, so the number falls by one. Had the same suit been used for both
  // materials, one 803268 would be left.
  EXPECT_EQ(godSuits->size(), suits - 1);
  EXPECT_EQ(std::ranges::count(*godSuits, 803268, &GodSuit::_baseId), 0);
}

TEST_F(Fusion, ASuitRisesWithTheExperienceThatItsLevelsTake) {
  constexpr int product = 803273;
  // The experience counts from the start level and each level uses up its own share. If these were
  // 100 and 200, then 99 would stay at level 1, 100 would reach level 2 and 300 level 3.
  const int first = suitRow(product, 1)["升级经验"], second = suitRow(product, 2)["升级经验"];
  EXPECT_EQ(GetFinalLevelByExpUp(product, 1, first - 1), 1);
  EXPECT_EQ(GetFinalLevelByExpUp(product, 1, first), 2);
  EXPECT_EQ(GetFinalLevelByExpUp(product, 1, first + second), 3);
  EXPECT_EQ(GetFinalLevelByExpUp(product, 1, 1'000'000), 5) << "there is none above";
}

TEST_F(Fusion, BeginsWithTheFirstRecipeForAHeroWhoOwnsNothing) {
  // Resources are set to 0 besides the items, so that no recipe can be paid for and the window has
  // to fall back on the first.
  alter(*player, [](PracticeCharacter& character) {
    character.items.clear();
    for (auto& [resource, amount] : character.resources) amount = 0;
  });
  pass(0.2f);
  PushUI(UI_Melting_ItemFuse());
  EXPECT_TRUE(shows("cost1"));
  EXPECT_FALSE(shows("ready"));
}

TEST_F(Fusion, TenAtOnceTakeTenTimesTheMaterials) {
  constexpr Tag once = "once", tenTimes = "ten times";
  PushUI(UI_Melting_ItemFuse());
  EXPECT_FALSE(shown(tenTimes)->touchable());
  // Eleven times the materials are enough for one tap on "ten times" and one on "once". At 3 a
  // piece, 33 are given, 30 go first and 3 afterwards.
  for (const Cost& cost : fusionMaterials(1)) reward(*player, {{cost.item, static_cast<int>(cost.needed) * 11}});
  pass(0.2f);
  const Cost made = fusionResult(1), paid = fusionMaterials(1).front();
  const int had = held(made.item), materials = held(paid.item);
  tap(tenTimes);
  pass(0.2f);
  EXPECT_EQ(held(made.item), had + 10);
  EXPECT_EQ(held(paid.item), materials - 10 * paid.needed);
  tap(once);
  pass(0.2f);
  EXPECT_EQ(held(made.item), had + 11);
}

TEST_F(Fusion, WhatIsWorthMoreElsewhereIsNotDecomposed) {
  constexpr int low = 903102, kings = 803220, refined = 903103;
  reward(*player, {{low, 2}, {kings}});
  // The type stands in the hundred thousands of _suit and the value below: 100'001 is type 1 with
  // the value 1.
  alter(*player, [](PracticeCharacter& character) { givePiece(character, {.dwBaseID = refined, ._suit = 100'001}); });
  pass(0.1f);
  // Kept in a variable because std::ranges::find on a temporary list would return no usable
  // iterator.
  const Items bag = PackageInfo.getBagNormalEquipList();
  offer(*std::ranges::find(bag, low, &ItemRecord::dwBaseID), 500);
  const int had = held(kings);
  setAutoDecompose(highestDecomposed);
  pass(3);
  // Of the two pieces, the one that is offered for sale stays and the other is decomposed.
  EXPECT_EQ(held(low), 1);
  EXPECT_EQ(held(kings), had);
  EXPECT_EQ(held(refined), 1) << "others would pay for its extreme attribute";
  setAutoDecompose(0);
}

TEST_F(Fusion, APieceThatIsWornForATimeCostsNoneThatLasts) {
  constexpr int own = 903104, better = 903105;
  // The piece lasts for five more seconds, and the six that pass below include its end.
  const auto soon = static_cast<std::int64_t>(server.clock()) + 5;
  alter(*player, [=](PracticeCharacter& character) { givePiece(character, {.dwBaseID = better, .dwLuaData = {0, soon}}); });
  pass(0.1f);
  const Items bag = PackageInfo.getBagNormalEquipList();
  // The time of expiry finds the lent piece, since other pieces in the bag may have the same base
  // id.
  SendMsg_3_6(std::ranges::find(bag, soon, [](const ItemRecord& item) { return item.dwLuaData[1]; })->i64ItemID,
              LocationType::EQUIP);
  setAutoDecompose(highestDecomposed);
  pass(6);
  ASSERT_EQ(EquipInfo.getWearedEquipByPos(EQUIP_POS_NECK)->dwLuaData[1], soon);
  // The better necklace would make this one superfluous if it lasted, so its expiry has to be
  // taken into account.
  EXPECT_EQ(held(own), 1);
  takeOff(EquipInfo.getWearedEquipByPos(EQUIP_POS_NECK)->i64ItemID);
  pass(0.1f);
  for (const ItemRecord& piece : EquipInfo.getCouldWearEquip(EQUIP_POS_NECK))
    EXPECT_NE(piece.dwLuaData[1], soon) << "it has expired";
}

TEST_F(Fusion, WeakPiecesAreDecomposedByThemselvesUpToALevel) {
  constexpr int low = 903102, high = 903103;  // pieces for the levels 30 and 50
  reward(*player, {{low}, {high}});
  pass(0.1f);
  // The bag is open before the setting changes, so no moment passes in which the pieces could go.
  PushUI(findScreen("BagAll")->openSample());
  setAutoDecompose(lowestDecomposed);
  // Closing one window and opening the next happens without time in between. Three seconds in
  // front of each would be enough for a decomposition, as the check after the loop shows.
  for (const char* choosing : {"BagAll", "ComposeNewItem", "BaitanMain", "ChangeEquipBag", "ExtremeRefine_Main", "GoldWeapon"}) {
    findScreen("BagAll")->close();
    PushUI(findScreen(choosing)->openSample());
    pass(3);
    EXPECT_EQ(held(low), 1) << "not while he looks at what he has: " << choosing;
    findScreen(choosing)->close();
  }
  pass(3);
  EXPECT_EQ(held(low), 0);
  // The lowest setting reaches the piece for level 30 but not the one for level 50.
  EXPECT_EQ(held(high), 1);
  PushUI(findScreen("Seting_Main")->openSample());
  while (getAutoDecomposeStatus()) {  // the choice passes the highest level before it comes to "none"
    tap(Tag("decomposition"));
    pass(1.5f);
  }
  findScreen("Seting_Main")->close();
  EXPECT_EQ(held(high), 1);
  reward(*player, {{low}});
  pass(3);
  EXPECT_EQ(held(low), 1);
}

}  // namespace
