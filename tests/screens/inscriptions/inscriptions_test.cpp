/*
 * Tests how the slots of an inscription page are unlocked, filled, emptied and enhanced, and what
 * the page then adds to the hero. The fixture opens the page, and the tests work through taps on
 * it or call the state's functions with a slot's table key and an item's id. Both ways send a
 * request to the practice server, so a pass has to come before the result is read, from
 * inscriptionSlot or from the texts on the screen. Two tests replace tables with short ones, which
 * count only after addUpdates.
 */
#include "state/inscriptions.h"
#include "belongings.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/equipment.pb.h"
#include "screens/inscriptions/popups.h"
#include "state/decomposition.h"
#include "state/resources.h"

namespace {

constexpr int brush = 803003;
constexpr Tag withItems = "unlock by items", enhance = "enhance", embed = "embed";

class Inscription : public Belongings {
 protected:
  Inscription() {
    PushUI(findScreen("InscriptionMain")->openSample());
    pass(0.1f);
  }
  static TableRow slot(int number) { return mingwen_table_index(1, number); }
  // Finds the node of a slot by its number on the page, from 1 to 23, as the rows hold 5, 4, 5, 4
  // and 5 cells. Slot 21 becomes 20, loses 5, 4, 5 and 4, and ends as child 2 of row 4. A greater
  // number would run past the last row.
  Node& cell(int number) {
    constexpr int rows[] = {5, 4, 5, 4, 5};
    int row = 0;
    for (--number; number >= rows[row]; ++row) number -= rows[row];
    return *shown("rows")->children()[row]->children()[number];
  }
  void tapSlot(int number) {
    cell(number).find("slot")->tap();
    pass(0.1f);
  }
  // Puts a piece into each slot of page 1 that takes equipment and passes over the others. A
  // second call with the other kind replaces the pieces of the first.
  void fillAll(bool advanced) {
    for (const TableRow& row : slotsOf(1)) {
      const SlotKind kind = kindOf(row);
      if (kind.takes != SlotKind::equipment) continue;
      give(player->character, {advanced ? kind.advanced : kind.ordinary});
      // The piece just given is the last one in the map, which is ordered by id; this relies on
      // new items getting the highest id.
      const std::int64_t id = player->character.items.rbegin()->first;
      embedInscription(row.key(), id);
    }
    pass(0.3f);
  }
};

// Slots 21 and 22 belong to one group, so a tap on either cell's slot frames both. The hint about
// locked slots makes way for the choice.
TEST_F(Inscription, TheGroupOfASlotIsFramedUntilItIsUnlocked) {
  const auto isFramed = [this](int number) { return cell(number).find("chosen")->visible(); };
  EXPECT_FALSE(isFramed(21));
  EXPECT_TRUE(reads("点击带锁的铭文格"));
  tapSlot(21);
  EXPECT_TRUE(isFramed(21) && isFramed(22));
  EXPECT_FALSE(isFramed(1) || reads("点击带锁的铭文格"));
  tap(withItems);
  pass(0.2f);
  EXPECT_FALSE(isFramed(21) || isFramed(22));
}

TEST_F(Inscription, AFilledSlotTellsWhatItHoldsWhileHeUsesItsButtons) {
  tapSlot(1);
  const ItemRecord before = inscriptionSlot(slot(1)).item;
  EXPECT_TRUE(reads("（+" + std::to_string(before._Parm5) + "）"));
  tap(enhance);
  tap(enhance);  // in the window that has opened
  pass(0.2f);
  findScreen("Inscription_intensify")->close();
  // The slot isn't tapped again: the text on the page must follow the enhancement made in the
  // window above it.
  EXPECT_TRUE(reads("（+" + std::to_string(before._Parm5 + 1) + "）"));

  fillAll(false);
  tapSlot(12);
  EXPECT_FALSE(reads("铭文：")) << "another slot is told of now";
  tap(Tag("take off"));
  pass(0.2f);
  EXPECT_FALSE(inscriptionSlot(slot(12)).item.dwBaseID);
  EXPECT_FALSE(shows(Tag("take off")) || reads("装备孔位镶嵌满后"));
}

TEST_F(Inscription, EndsWhereItsTableEnds) {
  ItemRecord item = inscriptionSlot(slot(1)).item;
  const std::string type = std::to_string(inscriptionType(item.dwBaseID));
  // The type of the item in slot 1 gets rows for levels 0 and 1 only, and the energy needed is 0,
  // so that the end of the table alone decides: level 0 can be enhanced, level 1 can't.
  writeTable("mingwenattr", "编号,铭文类型,铭文等级,升级所需能量\n1," + type + ",0,0\n2," + type + ",1,0\n");
  addUpdates(folder);  // the tables are read again
  item._Parm5 = 0;
  EXPECT_TRUE(canEnhance(item));
  item._Parm5 = 1;
  EXPECT_FALSE(canEnhance(item));
}

TEST_F(Inscription, AGroupIsUnlockedAsAWholeAndThePageWithIt) {
  // This is false while the group of slot 21 is still locked and turns true when it has been
  // unlocked.
  EXPECT_FALSE(g_bInstriptionLock(1));
  EXPECT_FALSE(inscriptionSlot(slot(21)).unlock);
  const int brushes = held(brush);
  tapSlot(21);
  tap(withItems);
  // He looks at slot 1 when the answer comes. The success must still be shown on slot 21, for
  // which the request was made, so the choice has to be remembered when it is sent.
  tapSlot(1);  // before the answer arrives
  pass(0.2f);
  EXPECT_EQ(held(brush), brushes - 3) << "its three slots take one each";
  const auto celebrated = [this](int number) { return bool(cell(number).childNamed("success")); };
  EXPECT_TRUE(celebrated(21));
  EXPECT_FALSE(celebrated(1) || celebrated(22)) << "only the slot that he had chosen";
  EXPECT_TRUE(g_bInstriptionLock(1));
  EXPECT_FALSE(g_bInstriptionLock(2));
  EXPECT_FALSE(g_bInstriptionLock(99)) << "there is no such page";
}

TEST_F(Inscription, TheNextPageComesWithAFinger) {
  const std::string first = text("map name");
  EXPECT_FALSE(shows("next"));
  tapSlot(21);
  tap(withItems);
  pass(0.3f);
  EXPECT_EQ(text("map name"), first) << "he stays where he is";
  const Node& board = *shown("board");
  const Vec2 from = board.screenPoint(board.centre());
  touchBegan(from);
  // Ten steps of 30 units move the finger 300 to the left, with a little time between them, so
  // that the board sees a drag and not a jump. The finger is lifted where the last step ended.
  for (int step = 1; step <= 10; ++step) {
    touchMoved(from - Vec2{30.f * static_cast<float>(step), 0});
    pass(0.02f);
  }
  touchEnded(from - Vec2{300, 0});
  pass(1);
  EXPECT_NE(text("map name"), first);
  tap(Tag("previous"));
  pass(1);
  EXPECT_EQ(text("map name"), first);
}

TEST_F(Inscription, ATapOnTheNextPageMeansNoSlotOfThisOne) {
  tapSlot(21);
  tap(withItems);
  pass(0.3f);
  tap(Tag("next"));
  // A tap that lands while the pages still move must choose nothing. After a second, when the
  // board rests, the same tap on the second page is accepted.
  dynamic_cast<List&>(*shown("board")).at(1)->find("slot")->tap();  // the page is still moving
  EXPECT_FALSE(shows("unlock"));
  pass(1);
  dynamic_cast<List&>(*shown("board")).at(1)->find("slot")->tap();
  EXPECT_TRUE(shows("unlock"));
}

TEST_F(Inscription, EquipmentBearsTheWordOfItsCorner) {
  const auto bears = [this] { return reads("精", *shown("board")); };
  fillAll(false);
  EXPECT_FALSE(bears());
  fillAll(true);
  EXPECT_TRUE(bears());
}

TEST_F(Inscription, WhatFitsIsOfferedAndPutIn) {
  TableRow free;
  // Looks for a slot that is unlocked and empty and for which the bag holds something. The loop
  // doesn't stop at the first, so the last one that fits is used.
  for (const TableRow& row : slotsOf(1))
    if (inscriptionSlot(row).unlock && !inscriptionSlot(row).item.dwBaseID && !getIncriptionEquips(row).empty()) free = row;
  ASSERT_TRUE(free);
  const std::int64_t item = getIncriptionEquips(free).front().i64ItemID;
  tapSlot(free["孔位编号"]);
  // Slots for equipment offer a list and show the button only after a piece has been chosen; the
  // others can be filled at once.
  if (kindOf(free).takes == SlotKind::equipment) {
    EXPECT_FALSE(shows(embed)) << "he chooses a piece first";
    dynamic_cast<List&>(*shown("pieces")).at(0)->find("item")->tap();
    pass(0.1f);
  }
  tap(embed);
  pass(0.2f);
  EXPECT_EQ(inscriptionSlot(free).item.i64ItemID, item);
  EXPECT_FALSE(PackageInfo.getItemBy64id(item));
  EXPECT_FALSE(isOpen("Inscription_Sel"));
}

TEST_F(Inscription, AnAnswerForAnotherSlotLeavesTheChoiceOpen) {
  // Both searches count up from slot 1 and rely on the practice hero having one filled slot and
  // one free slot with something to put in.
  int filled = 1, free = 1;
  while (!inscriptionSlot(slot(filled)).item.dwBaseID) ++filled;
  while (!inscriptionSlot(slot(free)).unlock || inscriptionSlot(slot(free)).item.dwBaseID ||
         getIncriptionEquips(slot(free)).empty())
    ++free;
  tapSlot(free);
  ASSERT_TRUE(isOpen("Inscription_Sel"));
  // The answer concerns the filled slot, while the window asks about the free one, and may not
  // close it.
  takeOffInscription(slot(filled).key(), inscriptionSlot(slot(filled)).item.i64ItemID);
  pass(0.2f);
  ASSERT_FALSE(inscriptionSlot(slot(filled)).item.dwBaseID);
  EXPECT_TRUE(isOpen("Inscription_Sel"));
}

// Here the answer even concerns the slot that the window was opened for. Emptying it isn't the
// filling that the window waits for, so the slot's number alone is no reason to close.
TEST_F(Inscription, TheAnswerToAnEarlierRequestLeavesTheChoiceOpen) {
  int filled = 1;
  while (!inscriptionSlot(slot(filled)).item.dwBaseID) ++filled;
  PushUI(UI_Inscription_Sel(slot(filled).key()));
  takeOffInscription(slot(filled).key(), inscriptionSlot(slot(filled)).item.i64ItemID);
  pass(0.2f);
  ASSERT_FALSE(inscriptionSlot(slot(filled)).item.dwBaseID);
  EXPECT_TRUE(isOpen("Inscription_Sel"));
}

TEST_F(Inscription, ItsExperienceRaisesItAndComesFromOthers) {
  constexpr Tag raise = "enhance";
  // Stops at the first slot whose item has an inscription type, as empty slots and equipment give
  // 0 here.
  int number = 1;
  while (!inscriptionType(inscriptionSlot(slot(number)).item.dwBaseID)) ++number;
  tapSlot(number);
  tap(enhance);
  const ItemRecord before = inscriptionSlot(slot(number)).item;
  // The pool and the price are taken from the record before the enhancement, since the item's
  // level decides what the next one needs.
  const std::int64_t pool = heldOf(energyPool(before));
  tap(raise);
  pass(0.2f);
  EXPECT_EQ(inscriptionSlot(slot(number)).item._Parm5, before._Parm5 + 1);
  EXPECT_EQ(heldOf(energyPool(before)), pool - energyNeeded(before));

  decompose(autoGetDecomposeEquip(DecomposeKind::inscription));
  pass(0.2f);
  EXPECT_GT(heldOf(energyPool(before)), pool - energyNeeded(before));

  // With so much energy the pool isn't what ends the raising; a single tap must reach the top
  // level.
  reward(*player, {{energyPool(before), 100'000'000}});
  pass(0.1f);
  tap(Tag("as far as it goes"));
  tap(raise);
  pass(0.2f);
  EXPECT_TRUE(isFullyEnhanced(inscriptionSlot(slot(number)).item));
}

// The boost depends on the whole set: ordinary pieces in all its slots give the ordinary one,
// advanced pieces the advanced one, and a single empty slot takes it away altogether.
TEST_F(Inscription, EquipmentInEverySlotForItRaisesThePage) {
  fillAll(false);
  EXPECT_EQ(boostOf(1).now(), boostOf(1).ordinary);
  fillAll(true);
  EXPECT_EQ(boostOf(1).now(), boostOf(1).advanced);
  takeOffInscription(slot(12).key(), inscriptionSlot(slot(12)).item.i64ItemID);
  pass(0.2f);
  EXPECT_EQ(boostOf(1).now(), 0);
}

TEST_F(Inscription, APageThatIsRaisedMakesHimStronger) {
  // The second round starts with the ordinary pieces still in their slots, so its gain is only the
  // difference to the advanced ones. The hero's strength has to grow by what the page's attributes
  // are worth.
  for (const bool advanced : {false, true}) {
    const std::int64_t fighting = hero().nFighting, before = calculateAttackByAttrs(inscriptionTotal());
    fillAll(advanced);
    const std::int64_t gain = calculateAttackByAttrs(inscriptionTotal()) - before;
    EXPECT_GT(gain, 0);
    EXPECT_NEAR(hero().nFighting, fighting + gain, 1) << "both are rounded";
  }
}

TEST_F(Inscription, NothingIsTakenOutIntoAFullBag) {
  fillAll(false);
  const ItemRecord piece = inscriptionSlot(slot(12)).item;
  // Leaves the bag without any room. The refused piece must stay in its slot unchanged and must
  // not turn up in the bag as well.
  alter(*player, [](PracticeCharacter& character) { character.slots[1] = 0; });
  takeOffInscription(slot(12).key(), piece.i64ItemID);
  pass(0.2f);
  EXPECT_EQ(inscriptionSlot(slot(12)).item, piece);
  EXPECT_FALSE(PackageInfo.getBagItemBy64id(piece.i64ItemID));
  EXPECT_TRUE(reads("背包已满"));
}

TEST_F(Inscription, WhatAPageGivesIsRoundedOnce) {
  findScreen("InscriptionMain")->close();
  int type = 0;
  std::string slots = "编号,铭文页编号,孔位编号,战士可镶嵌类型,铭文增幅比例\n";
  equipment::Inscriptions told;
  // Three slots get the ordinary inscription of slot 1 and the fourth an ordinary piece of
  // equipment, as of slot 12, without which there would be no boost. The page was closed before
  // its table shrinks to these four.
  for (int number = 1; number <= 4; ++number) {
    const bool isEquipment = number == 4;
    const TableRow row = slot(isEquipment ? 12 : 1);
    if (!isEquipment) type = inscriptionType(kindOf(row).ordinary);
    slots += std::to_string(number) + ",1," + std::to_string(number) + "," + row["战士可镶嵌类型"] + ",5000|5000\n";
    equipment::Inscriptions::Slot& held = *told.add_slots();
    held.set_row(number);
    held.mutable_item()->set_dwbaseid(kindOf(row).ordinary);
  }
  writeTable("mingwen", slots);
  writeTable("mingwenattr", "编号,铭文类型,铭文等级,战士属性,是否可被增幅\n1," + std::to_string(type) + ",0,5-3,1\n");
  addUpdates(folder);
  player->reply(told);
  pass(0.1f);
  // Each inscription gives 3 of attribute 5, which makes 9, and a boost of 5000 adds half: 13.5,
  // cut to 13. Cutting each one by itself would give 4 three times, so 12.
  EXPECT_EQ(inscriptionTotal()[5], 13) << "half as much again of three times three";
}

}  // namespace
