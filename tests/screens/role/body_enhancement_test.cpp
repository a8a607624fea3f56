/*
 * Checks the window that tells how far each worn piece has risen when the whole body is enhanced.
 * The client learns this from two messages, the places raised with their cost and the new levels,
 * and the tests send them in either order. The levels shown run up for about a second, so tests
 * wait before reading the final number.
 */
#include "base/text.h"
#include "engine/list.h"
#include "game.h"
#include "proto/equipment.pb.h"

namespace {

constexpr Tag cancel = "no";
constexpr int close = 26813;
constexpr Tag oneLevel = "one level", toTheTop = "to the top", risen = "risen";

TEST_F(InTheGame, EnhancingTheWholeBodyTellsWhatHasRisen) {
  const std::int64_t before = PlayerPool.getHero()->dwGold;
  intensifyBody(Raise::oneLevel);
  pass(0.2f);
  List& rows = dynamic_cast<List&>(*shown(risen));
  EXPECT_EQ(rows.count(), 8);
  const std::int64_t left = PlayerPool.getHero()->dwGold;
  EXPECT_EQ(text("spent"), "本次强化消耗 " + returnNumerStr(static_cast<double>(before - left)) + " 金币");
  const auto level = [&] { return rows.at(0)->find<Label>("level")->text(); };
  EXPECT_NE(level(), "+31") << "it runs up";
  pass(1.2f);
  EXPECT_EQ(level(), "+31");
  rows.toEnd();
  // A second enhancement refreshes the open window, which must keep the list scrolled to where it
  // was.
  tap(oneLevel);
  pass(1.4f);
  EXPECT_TRUE(rows.atEnd()) << "he watches the last ones";
  rows.toStart();
  pass(1.2f);
  EXPECT_EQ(level(), "+32");
  // A level that arrives while the window is open has to correct the row already shown.
  equipment::Positions told;  // sent after the answer
  told.add_positions()->set_position(EQUIP_POS_WEAPON);
  told.mutable_positions(0)->set_intensify(40);
  reply(told);
  pass(1.4f);
  EXPECT_EQ(level(), "+40");
  tap(toTheTop);
  EXPECT_TRUE(reads("该操作可能会消耗您的全部金币"));
  EXPECT_EQ(EquipInfo.getIntensifyResult(EQUIP_POS_WEAPON), 40) << "he is asked first";
  tap(cancel);
  tap(close);
  EXPECT_FALSE(shows(risen));
}

TEST_F(InTheGame, OnceEverythingIsAtTheTopATapSaysSo) {
  // Enough gold for one tap to take everything to the top, so that the next has nothing left to
  // raise.
  alter(*player, [](PracticeCharacter& hero) { hero.gold = 1'000'000'000'000; });
  intensifyBody(Raise::oneLevel);
  pass(0.2f);
  tap(toTheTop);
  tap(Tag("yes"));
  pass(0.2f);
  tap(oneLevel);
  pass(0.2f);
  EXPECT_TRUE(floats("全身装备部位强化等级达到上限，无法强化"));
}

TEST_F(InTheGame, TheNewLevelsMayBeToldAfterWhatHasRisen) {
  equipment::Intensified told;
  told.set_usegold(500);
  told.add_poslist(EQUIP_POS_WEAPON);
  reply(told);
  equipment::Positions levels;
  levels.add_positions()->set_intensify(EquipInfo.getIntensifyResult(EQUIP_POS_WEAPON) + 1);
  reply(levels);
  pass(1.2f);
  EXPECT_EQ(dynamic_cast<List&>(*shown(risen)).at(0)->find<Label>("level")->text(), "+31");
}

TEST_F(InTheGame, WhatHeDoesNotWearKeepsNothingFromTheTop) {
  equipment::Positions levels;
  for (const ItemRecord& item : EquipInfo.getWearedEquipNoTreasure()) {
    equipment::Positions::Position& top = *levels.add_positions();
    top.set_position(placeOf(item.dwBaseID)->position);
    top.set_intensify(EquipInfo.getIntensifyResultMax(top.position()));
  }
  reply(levels);
  // The knee is still at 0, which shows that places without equipment don't count when the top is
  // judged.
  EXPECT_EQ(EquipInfo.getIntensifyResult(EQUIP_POS_KNEE), 0);
  // An answer that names no raised place is what brings up the notice.
  reply(equipment::Intensified());
  EXPECT_TRUE(floats("全身装备部位强化等级达到上限，无法强化"));
}

}  // namespace
