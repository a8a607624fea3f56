/*
 * Plays the decomposition window in the practice world, where equipment and fragments are turned
 * into materials. A test opens the window, fills its slots with an add button or by hand in the
 * list behind an empty slot, taps start and lets time pass until the answer is there. The outcome
 * is then read from the counts of held items and from two lists: autoGetDecomposeEquip gives what
 * an add button takes, handGetDecomposeEquip what the player may choose himself. Two tests need no
 * window, since they ask for the earnings directly or send the pieces themselves.
 */
#include "state/decomposition.h"

#include "base/red_dots.h"
#include "belongings.h"
#include "player.h"
#include "practice/belongings.h"
#include "screens/forge.h"
#include "state/god_weapons.h"
#include "state/king_equipment.h"

namespace {

constexpr Tag slots = "slots", slot = "slot", start = "start", addEquipment = "add equipment", pieces = "pieces", piece = "piece",
              groups = "groups";
constexpr int saddle = 906104, ore = 801001, axe = 901004, betterWeapon = 901006;

struct Decomposition : Belongings {
  // The same tag is looked up twice, first for the visible node and then for the List from there.
  // Cells count from 0.
  NodeRef slotAt(int index) { return shown(slots)->find<List>(slots)->at(index); }
};

TEST_F(Decomposition, WhatIsWeakerBecomesMaterials) {
  const int ores = held(ore), weaker = static_cast<int>(autoGetDecomposeEquip(DecomposeKind::equipment).size());
  // One piece is taken out again below, so three leave at least two to decompose. The single
  // candidate at the end is the one taken out.
  ASSERT_GE(weaker, 3);
  PushUI(UI_DecomposeMain());
  EXPECT_FALSE(shows(start));
  tap(addEquipment);
  EXPECT_TRUE(reads("裂山斧"));
  EXPECT_FALSE(reads("破军神刀")) << "that is better than what he wears";
  tapIn(slotAt(0), slot);  // the player takes one piece out again
  tap(start);
  // Short enough to catch the flight of the pieces; the two seconds further down let it end.
  pass(0.3f);
  EXPECT_TRUE(shows("yields")) << "the pieces are flying there";
  EXPECT_FALSE(shown(addEquipment)->touchable());
  pass(2);
  EXPECT_FALSE(shows("yields"));
  EXPECT_EQ(autoGetDecomposeEquip(DecomposeKind::equipment).size(), 1u);
  EXPECT_GT(held(ore), ores);
  EXPECT_FALSE(shows(start)) << "nothing is chosen any more";
}

TEST_F(Decomposition, ItsDotGoesOutWithTheLastPieceThatAButtonAdds) {
  constexpr char dot[] = "EquipInfo.isCanToDecompose";
  EXPECT_TRUE(hasRedDot(dot));
  // Treasures are left out of this round on purpose, because the dot must go out although some of
  // them remain.
  for (const DecomposeKind kind : {DecomposeKind::equipment, DecomposeKind::goldWeapon, DecomposeKind::mountGear,
                                   DecomposeKind::soulGear, DecomposeKind::card}) {
    decompose(autoGetDecomposeEquip(kind));
    pass(2);
  }
  // Treasures can still be chosen by hand at this point, which shows that they don't count for the
  // dot.
  ASSERT_FALSE(handGetDecomposeEquip(DecomposeKind::treasure).empty());
  EXPECT_FALSE(hasRedDot(dot));
}

TEST_F(Decomposition, FragmentsAreAddedAtOnce) {
  constexpr int fragment = 909001;
  ASSERT_GT(held(fragment), 0);
  PushUI(UI_DecomposeMain());
  tap(Tag("add items"));
  EXPECT_TRUE(reads("破军刀碎片", *slotAt(0)));
  EXPECT_FALSE(reads("裂山斧"));
  tap(start);
  tap(Tag("yes"));  // some of these items are precious
  pass(2);
  EXPECT_EQ(held(fragment), 0);
}

// While the hero hunts, new items move the others in the list.
TEST_F(Decomposition, ATapMeansThePieceThatThePlayerHasSeen) {
  constexpr int weak = 903102;
  PushUI(UI_DecomposeMain());
  tapIn(slotAt(5), slot);
  pass(0.5f);
  // Looks the row up at each call, because the reward changes which piece stands second.
  const auto secondRow = [this] { return dynamic_cast<List&>(*shown(pieces)).at(1); };
  // The place is kept from before the change. Later touches go to this point of the screen and not
  // to a node, as a finger would.
  const Vec2 place = secondRow()->screenPoint(secondRow()->centre());
  reward(*player, {{weak}});
  // Three frames are 0.05 s: the list has moved, but the player can't have noticed it yet.
  for (int frame = 0; frame < 3; ++frame) passFrame(1 / 60.f);
  ASSERT_TRUE(reads(itemName(weak), *secondRow()));
  touch(place);
  pass(0.1f);
  // The first touch hit a piece that had just slid under the finger, so it chose nothing. The same
  // place works again after a moment.
  EXPECT_TRUE(reads("已选装备:0/"));
  tapAt(place);
  pass(0.1f);
  EXPECT_TRUE(reads("已选装备:1/"));
}

TEST_F(Decomposition, WhatComesMeanwhileCanBeChosenToo) {
  PushUI(UI_DecomposeMain());
  tapIn(slotAt(5), slot);
  const int before = held(axe);
  reward(*player, {{axe}});
  pass(0.1f);
  ASSERT_EQ(held(axe), before + 1);
  // The total is counted anew at each call, so the text must also keep up with the axe that has
  // just come.
  const auto chosen = [](int count) {
    return reads("已选装备:" + std::to_string(count) + "/" +
                 std::to_string(handGetDecomposeEquip(DecomposeKind::equipment).size()));
  };
  EXPECT_TRUE(chosen(0));
  tapIn(row(pieces, itemName(betterWeapon)), piece);
  EXPECT_TRUE(chosen(1));
  // A piece that is put on leaves the choice, and the count falls from 1 to 0 without a tap.
  SendMsg_3_6(one(betterWeapon).i64ItemID, LocationType::EQUIP);
  pass(0.1f);
  EXPECT_TRUE(chosen(0)) << "he wears it now";
}

TEST_F(Decomposition, PreciousPiecesAreChosenByHandAndAskedFor) {
  const std::size_t equipment = handGetDecomposeEquip(DecomposeKind::equipment).size();
  PushUI(UI_DecomposeMain());
  tapIn(slotAt(5), slot);
  tapIn(row(pieces, "破军神刀"), piece);
  // A row that isn't in the list comes back as null.
  EXPECT_FALSE(row(pieces, itemName(saddle))) << "another kind can't go with it";
  const auto group = [this](std::string_view name) { tap(*withWords(name, *shown(groups))); };
  group("坐骑");
  ASSERT_TRUE(row(pieces, itemName(saddle)));
  group("装备");
  // Going to another group and back has emptied the choice, so the weapon must be tapped again
  // below.
  EXPECT_TRUE(reads("已选装备:0/" + std::to_string(equipment)));
  tap("只显示武器衣服");
  EXPECT_FALSE(row(pieces, "锁子甲") && row(pieces, "踏云靴"));
  EXPECT_TRUE(reads("等级:1转")) << "to wear it";
  tapIn(row(pieces, "破军神刀"), piece);
  tapIn(findScreen("PiecePicker")->root(), Tag("close"));  // closing the window keeps the choice
  tap(start);
  EXPECT_TRUE(reads("珍贵物品"));
  tap(Tag("no"));
  EXPECT_EQ(held(betterWeapon), 1);
  // The refusal has kept the weapon in its slot, so start can be tapped again without a new
  // choice.
  tap(start);
  tap(Tag("yes"));
  pass(1);
  EXPECT_EQ(held(betterWeapon), 0);
}

TEST_F(Decomposition, GoldWeaponsGiveBackAllTheirSteel) {
  // Runs through the whole table: one weapon with EatLevel 1 has to yield as much dragon steel as
  // the column 数量 of its row says.
  for (const TableRow row : mydb_goldweapon_tbl)
    EXPECT_EQ(calculateDecomposeEarnings({{.dwBaseID = row.key(), .dwCount = 1, .EatLevel = 1}})[dragonSteel], row["数量"])
        << row["物品名称"].text();
}

TEST_F(Decomposition, OfAnAwakenedPieceHalfOfWhatHasRaisedItComesBack) {
  constexpr int kingsSword = 803220, level = 5;
  alter(*player, [](PracticeCharacter& character) {
    for (auto& [id, item] : character.items)
      if (item.dwBaseID == kingsSword) item._Parm8 = level;
  });
  pass(0.1f);
  const std::int64_t raised = awakeningCost(one(kingsSword))[awakeningEssence];
  // With 1 the half would round down to 0, and the check below would prove nothing.
  ASSERT_GT(raised, 1);
  const int force = held(awakeningForce), essence = held(awakeningEssence);

  PushUI(UI_DecomposeMain());
  tap(addEquipment);
  EXPECT_FALSE(reads("王者神剑")) << "fusion takes it";
  tapIn(slotAt(10), slot);
  // The add button has chosen these already, so a tap on each takes it out and leaves the slots to
  // the sword.
  for (const ItemRecord& other : autoGetDecomposeEquip(DecomposeKind::equipment)) tapIn(row(pieces, itemName(other)), piece);
  tapIn(row(pieces, "王者神剑"), piece);
  tap(Tag("ok"));
  tap(start);
  pass(1);
  EXPECT_EQ(held(kingsSword), 0);
  // The division drops the remainder: of 7 essence, 3 come back. The force that was spent doesn't
  // come back at all.
  EXPECT_EQ(held(awakeningEssence), essence + raised / 2);
  EXPECT_EQ(held(awakeningForce), force);
}

}  // namespace
