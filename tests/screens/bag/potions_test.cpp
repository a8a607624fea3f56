/*
 * Checks which potions serve a purpose, which one the hero drinks by himself, and how several
 * pills are composed into a better one. The tests start from the Belongings fixture and then
 * change the hero, let the practice player lose health, or reply with item records of their own.
 * Drinking needs time to pass, so it shows as a smaller number of held pills after a call of pass.
 * The last two tests put their own handler in place of the synthesis service to see how often the
 * window asks and for which stack.
 */
#include "state/potions.h"

#include "belongings.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/equipment.pb.h"
#include "proto/shop.pb.h"
#include "screens/bag.h"
#include "screens/settings.h"
#include "state/shop.h"

namespace {

constexpr int pill = 702001, betterPill = 702002, dew = 702021;
constexpr Tag rows = "potions", choice = "potion", none = "no";

struct Potions : Belongings {};

TEST_F(Potions, ServeTheirKindFromALevelOn) {
  // Ten is the lowest level for the better pill: at 10 it serves, at 9 it no longer does.
  hero().dwLevel = 10;
  EXPECT_TRUE(servesAs(slowLife, betterPill));
  EXPECT_FALSE(servesAs(slowMana, betterPill));
  EXPECT_FALSE(servesAs(instantLife, betterPill));
  hero().dwLevel = 9;
  EXPECT_FALSE(servesAs(slowLife, betterPill));
  hero().dwLevel = 50;
  for (const PotionKind kind : {instantLife, instantMana}) EXPECT_TRUE(servesAs(kind, dew));
  EXPECT_FALSE(servesAs(slowLife, dew));

  constexpr int steel = 801014;
  // Appends a row for steel to a copy of the medicine table. A row there isn't enough by itself,
  // because the item table has to agree.
  write("tables/medicine.csv", readFile("tables/medicine.csv").value() + std::to_string(steel) + ",1,1,1\n");
  addUpdates(folder);
  EXPECT_FALSE(servesAs(slowLife, steel)) << "the item table doesn't call it a potion";
}

TEST_F(Potions, BeforeThePlayerHasChosenTheHeroDrinksTheBestThatCostsNoIngots) {
  EXPECT_EQ(chosenPotion(slowLife), betterPill);
  EXPECT_EQ(chosenPotion(instantLife), 0);
  const int before = held(betterPill);
  // Takes half of his health, which is low enough for him to drink at once.
  player->restore(-player->hero.dwmaxhp() / 2, 0);
  pass(1);
  EXPECT_EQ(held(betterPill), before - 1);
  // Zero is a choice too, and differs from not having chosen: the hero then no longer falls back
  // on the best pill.
  choosePotion(slowLife, 0);
  pass(5);
  EXPECT_EQ(held(betterPill), before - 1) << "he has chosen none";
}

TEST_F(Potions, WhatIsForSaleCantBeChosen) {
  equipment::Items stall;
  for (const ItemRecord& item : PackageInfo.getBagGoodsList())
    if (item.dwBaseID == betterPill) {
      // Only the id and the mark of the stall are sent. The item keeps its other values and stays
      // in the bag, but the list of choices must leave it out.
      stall.add_items()->set_i64itemid(item.i64ItemID);
      stall.mutable_items()->rbegin()->set_onstall(true);
    }
  player->reply(stall);
  pass(0.2f);
  PushUI(UI_ChoseDrug(slowLife));
  EXPECT_TRUE(row(rows, "小还丹"));
  EXPECT_FALSE(row(rows, "大还丹"));
}

TEST_F(Potions, TheHeroDrinksWhatThePlayerHasChosen) {
  const int before = held(betterPill);
  PushUI(UI_Seting_Main());
  tap("持续恢复生命的药品");
  tapIn(row(rows, "大还丹"), choice);
  EXPECT_FALSE(isOpen("ChoseDrug"));
  EXPECT_TRUE(reads("大还丹", G_UILayer()));
  // Four seconds in good health show that the choice alone makes him drink nothing.
  pass(4);
  EXPECT_EQ(held(betterPill), before) << "he is well";
  player->restore(-player->hero.dwmaxhp() / 2, 0);
  pass(1);
  EXPECT_EQ(held(betterPill), before - 1);

  tap("持续恢复生命的药品");
  EXPECT_TRUE(row(rows, "大还丹"));
  // The list is open while the last pills go, and must drop their row by itself.
  SendMsg_4_13(one(betterPill).i64ItemID);
  pass(0.2f);
  EXPECT_FALSE(row(rows, "大还丹")) << "there is none left";
  tap(none);
  player->restore(-player->hero.dwmaxhp() / 2, 0);
  pass(4);
  EXPECT_EQ(held(betterPill), 0);
}

TEST_F(Potions, SeveralMakeABetterOne) {
  constexpr Tag compose = "compose", plus = "plus", heldText = "held";
  const int pills = held(pill), better = held(betterPill);
  PushUI(UI_ItemCompound(one(pill).i64ItemID));
  EXPECT_EQ(text(heldText), std::to_string(pills) + "/8");
  tap(compose);
  pass(0.2f);
  EXPECT_EQ(held(betterPill), better + 1);
  // Raises the number to two, so this round makes two pills from sixteen. With the eight of the
  // first round that is 24 spent and 3 made.
  tap(plus);
  tap(compose);
  pass(0.2f);
  EXPECT_EQ(held(betterPill), better + 3);
  EXPECT_EQ(held(pill), pills - 24);
  // Changes the pills on the practice server's side. The value under key 1 is the end of their
  // time, and 1 is a second after the start of 1970, so they are still held but no longer count.
  alter(*player, [](PracticeCharacter& character) {
    for (auto& [id, item] : character.items)
      if (item.dwBaseID == pill) item.dwLuaData[1] = 1;
  });
  pass(0.2f);
  EXPECT_EQ(text(heldText), "0/8") << "they have expired";
}

TEST_F(Potions, WhatMayFailIsntMadeTwiceByADoubleTap) {
  writeTable("item_synthesis",
             "编号,合成数量|m_unSrcItemNum,获取道具ID|m_unDestItemID,成功率|m_unSuccessProbability,手续铜钱|m_unCostMoney\n"
             "702001,8,702002,50,200\n");
  int attempts = 0;
  // The answer changes nothing, as after a failed attempt. The pills are all still there, so a
  // second request would be possible and only the window itself can hold it back.
  player->on<shop::Synthesise>([&](const auto&) {
    ++attempts;
    player->reply(equipment::Items());
  });
  PushUI(UI_ItemCompound(one(pill).i64ItemID));
  tap(Tag("compose"));
  pass(0.3f);
  touch(shown("compose")->screenPoint(shown("compose")->centre()));
  pass(0.2f);
  EXPECT_EQ(attempts, 1);
}

TEST_F(Potions, NothingIsMadeOfWhatHasExpired) {
  const std::int64_t old = one(pill).i64ItemID, fresh = old + 90'000;
  // Tells the client of one stack of sixteen pills with the given id and end of validity.
  const auto tell = [](std::int64_t id, std::int64_t lastsUntil) {
    equipment::Items bag;
    equipment::Item& item = *bag.add_items();
    item.set_i64itemid(id);
    item.set_dwbaseid(pill);
    item.set_dwcount(16);
    item.set_btlocation(2);
    item.add_dwluadata(lastsUntil);
    player->reply(bag);
    pass(0.1f);
  };
  PushUI(UI_ItemCompound(old));
  tell(old, 1);
  EXPECT_EQ(text("held"), "0/8");
  // A second stack with an id of its own joins the expired one. Only its sixteen count, not
  // thirty-two.
  tell(fresh, ItemRecord::never);
  EXPECT_EQ(text("held"), "16/8");
  std::int64_t used = 0;
  player->on<shop::Synthesise>([&](const auto& request) {
    used = request.i64itemid();
    EXPECT_EQ(request.target(), betterPill);
  });
  tap(Tag("compose"));
  pass(0.2f);
  // The window was opened for the old stack, yet the request must name the fresh one.
  EXPECT_EQ(used, fresh);
}

}  // namespace
