/*
 * Works the bag, the dialogs of its items and the warehouse by taps, and checks counts, gold and
 * ingots before and after. Tests shape the hero's belongings with alter() or reward() and let time
 * pass so that the client learns of it, then open a screen and find rows by the items' names.
 * Others send replies or requests of their own while a dialog is open, to see whether it follows
 * what has changed. The waits between the steps are part of the tests: some taps are meant to come
 * too early.
 */
#include "screens/bag.h"

#include "base/text.h"
#include "belongings.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/shop.pb.h"
#include "screens/kit/item_actions.h"
#include "screens/sieges.h"
#include "state/brewing.h"
#include "state/protection.h"
#include "state/stalls.h"

namespace {

using testing::HasSubstr;

constexpr int pill = 702001, elixir = 809802, goldenPill = 702003, wine = 802001, stone = 801004, betterWeapon = 901006,
              blessing = 803311;
constexpr Tag rows = "items", act = "act", caption = "act text", icon = "icon", capacity = "room", expand = "expand",
              sellButton = "sell", sellCaption = "sell text", soldTab = "sold", question = "question", yes = "yes", no = "no";
constexpr Tag useButton = "yes", useCount = "count", plus = "plus", minus = "minus";

struct Bag : Belongings {
  std::string captionOf(const NodeRef& row) { return row->find<Label>(caption)->text(); }
  // Splits one item off the stack, so that it fills a slot of its own. The tests of the full
  // warehouse and the almost full bag rely on this.
  static void takeOne(std::int64_t stack) {  // waits after the request, because a repetition of an open request isn't sent
    SendMsg_3_11(stack, 1);
    pass(0.1f);
  }
};

TEST_F(Bag, WhatIsSoldInItComesBackFromTheLastTab) {
  const std::int64_t gold = hero().dwGold;
  const int stones = held(stone);
  PushUI(UI_BagAll(goods));
  EXPECT_FALSE(row(rows, "精炼石")->find(act)) << "many items are shown smaller, without buttons";
  tap(sellButton);
  EXPECT_EQ(text(sellCaption), "取消");
  tapIn(row(rows, "精炼石"), act);
  EXPECT_EQ(text("held"), "总数：" + std::to_string(stones));
  EXPECT_EQ(text("total"), std::to_string(stones * 120));
  tap(yes);
  pass(0.2f);
  EXPECT_EQ(held(stone), 0);
  EXPECT_FALSE(row(rows, "精炼石"));
  EXPECT_EQ(hero().dwGold, gold + stones * 120);

  tap(soldTab);
  pass(0.2f);
  // Going to the last tab has to end the selling that was switched on above, since the same button
  // in a row now buys back.
  EXPECT_FALSE(g_GetBagSellStatus());
  const NodeRef sold = row(rows, "精炼石");
  EXPECT_EQ(captionOf(sold), "回  购");
  tapIn(sold, act);
  EXPECT_EQ(held(stone), stones);
  // Buying back costs exactly what the sale brought, so the gold is where it began.
  EXPECT_EQ(hero().dwGold, gold);
  EXPECT_FALSE(row(rows, "精炼石"));
}

TEST_F(Bag, WhoBuysSeveralThingsBackKeepsHisPlace) {
  PushUI(UI_BagAll(buyBack));
  pass(0.5f);
  shop::Sold sold;
  // Replies with a whole new list of sold things, as the server would after a purchase. The
  // entries are alike, because only their number matters here.
  const auto sell = [&](int count) {
    sold.clear_entries();
    for (int i = 0; i < count; ++i) sold.add_entries()->mutable_m_item()->set_dwbaseid(702001);
    player->reply(sold);
    pass(0.1f);
  };
  sell(28);
  List& items = dynamic_cast<List&>(*shown(rows));
  items.toRow(20);
  const float place = items.content().size().height + items.offset();  // distance from the top of the list
  // Going from 28 entries to 26 may change both the content's height and the offset. Only their
  // sum tells whether the player still looks at the same place.
  sell(26);
  EXPECT_EQ(items.content().size().height + items.offset(), place);
}

TEST_F(Bag, ATapOnItsWayUsesNothingUpAsTheCellsGrow) {
  constexpr int few = 9;  // with ten items or more, the cells are smaller
  const auto hold = [](int kinds) {
    alter(*player, [=](PracticeCharacter& hero) {
      int kept = 0;
      // Things that have a place to be worn are removed without being counted, because the ||
      // stops before ++kept. Of the others the first ones stay: with kinds = 9, the tenth makes
      // kept 10 and goes. What lies outside the bag isn't touched.
      std::erase_if(hero.items, [&](const auto& held) {
        const ItemRecord& item = held.second;
        return item.btLocation == LocationType::BAG && (placeOf(item.dwBaseID) || ++kept > kinds);
      });
    });
    pass(0.1f);
  };
  hold(few + 1);
  PushUI(UI_BagAll(goods));
  pass(1);
  // Also proves that the hero had ten kinds to begin with; with fewer, the cells wouldn't grow
  // below.
  ASSERT_FALSE(shows(act));
  hold(few);
  ASSERT_TRUE(shows(act));
  const int before = PackageInfo.getBagUsedGridNum();
  const Vec2 use = shown(act)->screenPoint(shown(act)->centre());
  // The button has only just appeared at this point, so the touch stands for one that was aimed at
  // the smaller cells. It must neither use an item nor open the dialog for the count.
  touch(use);
  pass(0.3f);
  EXPECT_TRUE(isOpen("BagAll"));
  EXPECT_EQ(PackageInfo.getBagUsedGridNum(), before);
  EXPECT_FALSE(shown(useButton));
}

TEST_F(Bag, StaysOpenForWhoUsesOneThingAfterTheOther) {
  constexpr int firework = 804541;
  alter(*player, [](PracticeCharacter& hero) {
    std::erase_if(hero.items, [](const auto& held) {
      return held.second.btLocation == LocationType::BAG && held.second.dwBaseID != firework;
    });
  });
  PushUI(UI_BagAll(goods));
  pass(1);
  // The loop stops while two are left. With five at the start it expects 4, 3 and 2, so the row it
  // taps is there each time.
  for (int left = held(firework) - 1; left > 1; --left) {
    tapIn(row(rows, "火树银花"), act);
    pass(1);
    EXPECT_EQ(held(firework), left);
  }
  EXPECT_TRUE(isOpen("BagAll"));
}

TEST_F(Bag, FragmentsOnlyInterruptSelling) {
  constexpr Tag fragmentsTab = "fragments", goodsTab = "goods";
  PushUI(UI_BagAll(goods));
  // The second tap of the pair must not switch selling off again. The caption 取消, found after the
  // return to the goods, shows that it is still on.
  doubleTap(sellButton);
  pass(0.2f);
  tap(fragmentsTab);
  EXPECT_FALSE(shows(sellButton));
  EXPECT_EQ(captionOf(row(rows, "赤阳戒碎片")), "合成");
  tap(goodsTab);
  EXPECT_EQ(text(sellCaption), "取消");
  EXPECT_EQ(captionOf(row(rows, "精炼石")), "出售");
}

TEST_F(Bag, AStrongerPieceIsSoldOnlyAfterAQuestion) {
  PushUI(UI_BagAll(gear));
  tap(sellButton);
  tapIn(row(rows, "破军神刀"), act);
  EXPECT_THAT(text(question), HasSubstr("高于已佩戴装备"));
  tap(no);
  EXPECT_EQ(held(betterWeapon), 1);
  // Sold between the two attempts on the stronger piece: the question that was refused must not
  // turn up for this one.
  tapIn(row(rows, "裂山斧"), act);
  EXPECT_TRUE(isOpen("BagItem_Sell")) << "a weaker one";
  tap(yes);
  pass(0.2f);
  EXPECT_FALSE(shows(question));
  tapIn(row(rows, "破军神刀"), act);
  tap(yes);
  pass(0.2f);
  EXPECT_EQ(held(betterWeapon), 0);
}

TEST_F(Bag, ThePlayerChoosesHowManyHeUses) {
  reward(*player, {{elixir, 20}});
  pass(0.2f);
  const int pills = held(elixir);
  PushUI(UI_BagAll());
  PushUI(UI_BagItem_Use(one(elixir).i64ItemID));
  EXPECT_EQ(text(useCount), std::to_string(pills));
  tap(plus);
  EXPECT_EQ(text(useCount), std::to_string(pills));
  // The dialog starts with everything he holds, and plus can't go beyond that. Two taps on minus
  // therefore leave two: of 20 pills, 18 are used.
  tap(minus);
  tap(minus);
  tap(useButton);
  pass(0.2f);
  EXPECT_EQ(held(elixir), 2);
  EXPECT_FALSE(GetVisibleUI_BagAll());

  PushUI(UI_BagItem_Use(one(goldenPill).i64ItemID));
  EXPECT_EQ(text(useCount), "1") << "no more than that at once";
  // Uses up the last of them behind the open dialog, which then has nothing to offer and must
  // close.
  PackageInfo.useItem(one(goldenPill).i64ItemID, held(goldenPill));
  pass(0.2f);
  EXPECT_FALSE(isOpen("CountDialog")) << "there is none left";
}

TEST_F(Bag, WhatOneStackLacksIsTakenFromTheOthers) {
  reward(*player, {{elixir, 20}});
  pass(0.2f);
  const int pills = held(elixir);
  SendMsg_3_11(one(elixir).i64ItemID, 4);
  pass(0.2f);
  PushUI(UI_BagItem_Use(one(elixir).i64ItemID));
  EXPECT_EQ(text(useCount), std::to_string(pills)) << "of both stacks";
  // With 20 pills he now wants 17. One goes elsewhere, 19 remain, and the dialog must stay at 17
  // instead of jumping to the new maximum. Using them takes more than one stack and leaves 2.
  for (int i = 0; i < 3; ++i) tap(minus);
  PackageInfo.useItem(one(elixir).i64ItemID, 1);
  pass(0.2f);
  EXPECT_EQ(text(useCount), std::to_string(pills - 3)) << "one has gone meanwhile, and he wants as many as before";
  tap(useButton);
  pass(0.2f);
  EXPECT_EQ(held(elixir), 2);
}

TEST_F(Bag, WhatHasExpiredIsNeitherOfferedNorUsed) {
  reward(*player, {{elixir, 20}});
  pass(0.2f);
  const int pills = held(elixir), expired = 4;
  SendMsg_3_11(one(elixir).i64ItemID, expired);
  pass(0.2f);
  std::int64_t old = 0;
  alter(*player, [&](PracticeCharacter& character) {
    for (auto& [id, item] : character.items)
      if (item.dwBaseID == elixir && item.dwCount == expired) {
        item.dwLuaData[1] = 1;
        old = id;
      }
  });
  pass(0.2f);
  useItem(old);
  pass(0.2f);
  EXPECT_TRUE(reads("该物品已经失效"));
  useItem(one(elixir).i64ItemID);
  // The expired four still lie in the bag, but they count neither for the number offered nor for
  // what is used.
  EXPECT_EQ(text(useCount), std::to_string(pills - expired));
  tap(useButton);
  pass(0.2f);
  EXPECT_EQ(held(elixir), expired);
}

TEST_F(Bag, NobodyDrinksMoreThanHeCanTake) {
  const int wines = held(wine);
  // There must be more than ten, so that it is his limit that ends the drinking and not the
  // supply.
  ASSERT_GT(wines, 10);
  PushUI(UI_BagItem_Use(one(wine).i64ItemID));
  tap(useButton);
  pass(0.2f);
  EXPECT_EQ(held(wine), wines - 10);
  EXPECT_EQ(SevenSoulInfo->curdrunkval, SevenSoulInfo->curwinemax);
  PushUI(UI_BagAll());
  // He is at his limit now, so the same steps must take nothing from him and give the reason
  // instead.
  PushUI(UI_BagItem_Use(one(wine).i64ItemID));
  tap(useButton);
  pass(0.2f);
  EXPECT_EQ(held(wine), wines - 10);
  EXPECT_TRUE(reads("醉酒值已达上限"));
  EXPECT_FALSE(isOpen("BagAll"));
}

TEST_F(Bag, NorWhenHeUsesEverythingAtOnce) {
  const int wines = held(wine);
  // Makes two stacks of the wine. The limit has to hold for both together: ten in all, not one
  // from here and ten from there.
  SendMsg_3_11(one(wine).i64ItemID, 1);
  pass(0.2f);
  PushUI(UI_BagItem_RecommendAll());
  EXPECT_TRUE(shown(Tag("use all"))->touchable());
  tap(Tag("use all"));
  pass(0.5f);
  EXPECT_EQ(held(wine), wines - 10);
  EXPECT_FALSE(shown(Tag("use all"))->touchable()) << "nothing that is left would do him any good";
}

TEST_F(Bag, WhatIsRecommendedIsUsedAtOnceAndTold) {
  constexpr int chests[] = {703001, 703002, 703003, 703004}, box = 703101;
  PushUI(UI_BagItem_RecommendAll());
  // Without this, the check for zero further down would also pass for a chest he never had.
  for (const int chest : chests) ASSERT_GT(held(chest), 0);
  const int boxes = held(box);
  tap(Tag("use all"));
  pass(0.5f);
  for (const int chest : chests) EXPECT_EQ(held(chest), 0) << chest;
  EXPECT_EQ(held(box), boxes) << "what lies in it he chooses himself";
  EXPECT_TRUE(isOpen("ItemUseResultShow"));
  // The results are shown one after the other, so the wine may take a while to appear.
  EXPECT_TRUE(soon(10, [] { return reads("消耗:杜康酒×10"); })) << "after what the chests have brought";
  findScreen("ItemUseResultShow")->close();
  EXPECT_TRUE(reads("这里空空如也")) << "nothing is listed that he can't use";
}

using FirstLogin = Client;
TEST_F(FirstLogin, EverythingAtOnceIsNoMoreOfAThingThanTheTableAllows) {
  // The table has to be changed before the world is entered, which is why this test starts from
  // the bare Client. The added entry allows three of item 802001, the wine, so three are used here
  // where the test above uses ten.
  write("tables/quanju.csv", ::StringReplace(readFile("tables/quanju.csv").value(), "702003-1", "702003-1|802001-3"));
  enterPracticeWorld();
  const auto wines = [] { return PackageInfo.getBagItemNumNotInBaiTan(wine); };
  const int before = wines();
  PushUI(UI_BagItem_RecommendAll());
  tap(Tag("use all"));
  pass(0.5f);
  EXPECT_EQ(wines(), before - 3);
}

TEST_F(Bag, TheMenuOfTreasuresMarksTheirKindAndLetsTheNextTapThrough) {
  constexpr Tag treasuresTab = "treasures";
  // Joins the names of all kinds that are marked. Comparing the result with one name therefore
  // also proves that no other is marked, and a closed menu gives an empty string.
  const auto marked = [] {
    std::string names;
    for (const char* name : {"特戒", "神器", "面甲", "护盾", "勋章", "玉佩"}) {
      const Node* label = withWords(name, G_UILayer());
      if (label && label->parent()->find("current")->visible()) names += name;
    }
    return names;
  };
  PushUI(UI_BagAll());
  tap(treasuresTab);
  EXPECT_EQ(marked(), "") << "none is shown yet";
  tap("勋章");
  EXPECT_TRUE(reads("宝物：勋章"));
  EXPECT_TRUE(reads("已穿戴", *row(rows, itemName(*EquipInfo.getWearedEquipByPos(EQUIP_POS_MEDAL)))));
  tap(treasuresTab);
  EXPECT_EQ(marked(), "勋章");
  tap(treasuresTab);
  pass(0.7f);
  EXPECT_FALSE(reads("特戒")) << "the second tap closes it";
  tap(treasuresTab);
  // This single tap has two effects to check: the menu closes, and the tab it was meant for opens.
  tap("道具");
  pass(0.7f);
  EXPECT_FALSE(reads("特戒"));
  EXPECT_FALSE(reads("宝物：勋章")) << "the other tab has had the tap";
}

TEST_F(Bag, NothingIsComposedOnTheFirstTabDuringASiege) {
  constexpr int splinter = 801021;
  *IN_NIGHTSIEGE = true;
  useItem(one(splinter).i64ItemID, UsedOn::allItems);
  EXPECT_TRUE(reads("跨服战中无法进行该操作"));
  EXPECT_FALSE(isOpen("Synthesis"));
}

TEST_F(Bag, ATapSellsWhatLayThereWhenTheFingerWentDown) {
  constexpr int found = 803203, tapped = 803205, last = 803206;  // these items are sold without a question
  alter(*player, [](PracticeCharacter& character) {
    std::erase_if(character.items, [](const auto& item) { return item.second.btLocation == LocationType::BAG; });
    for (const int item : {tapped, last}) give(character, {item, 1});
  });
  pass(0.1f);
  PushUI(UI_BagAll(goods));
  tap(sellButton);
  pass(0.5f);
  const NodeRef button = row(rows, "铁壁铭文")->find(act);
  const Vec2 finger = button->screenPoint(button->centre());
  touchBegan(finger);
  // The item arrives between the finger's going down and its coming up, when the rows may move
  // under it. Neither the release nor the touch that follows may sell it.
  alter(*player, [](PracticeCharacter& character) { give(character, {found, 1}); });
  pass(0.1f);
  touchEnded(finger);
  pass(0.1f);
  touch(finger);  // a tap that was already on its way
  pass(0.2f);
  EXPECT_EQ(held(found), 1);
  tapIn(row(rows, "铁壁铭文"), act);
  EXPECT_EQ(held(tapped), 0);
}

TEST_F(Bag, MoreSlotsCostIngots) {
  const std::int64_t ingots = hero().dwZhuGold;
  PushUI(UI_BagAll());
  EXPECT_THAT(text(capacity), HasSubstr("/160"));
  tap(expand);
  EXPECT_EQ(text(question), "购买10个背包容量上限，需要花费250元宝，您确定要扩充吗？");
  tap(yes);
  // Opens the question again before the answer to the purchase has been waited for. It must
  // already name the next price, 300 instead of 250.
  PushUI(UI_BagCell_Buy());
  pass(0.2f);
  EXPECT_EQ(text(question), "购买10个背包容量上限，需要花费300元宝，您确定要扩充吗？") << "asked before the purchase was told of";
  pass(1);
  equipment::Grids told;
  told.set_bagtype(1);
  // Tells the client of 160 slots and, a frame later, of 170 again. The price in the open question
  // thus goes back to 250 and returns to 300 just before the finger lands, and such a tap must not
  // buy.
  for (const int open : {160, 170}) {
    told.set_open(open);
    player->reply(told);
    pass(1 / 60.f);
  }
  touch(shown(yes)->screenPoint(shown(yes)->centre()));
  EXPECT_TRUE(shows(yes)) << "he has read another price";
  tap(no);
  EXPECT_THAT(text(capacity), HasSubstr("/170"));
  // Only the first yes has been paid for.
  EXPECT_EQ(hero().dwZhuGold, ingots - 250);

  hero().dwZhuGold = 99;
  tap(expand);
  tap(yes);
  EXPECT_TRUE(reads("元宝不足，无法扩充格子"));
  EXPECT_TRUE(isOpen("BagCell_Buy"));
  tap(no);
  // Enough for the three purchases that follow, so that it is the limit and not the money that
  // ends them.
  hero().dwZhuGold = 100'000;
  for (int step = 0; step < 3; ++step) {
    tap(expand);
    tap(yes);
    pass(0.1f);
  }
  EXPECT_FALSE(shows(expand)) << "he has them all";
  PushUI(UI_BagCell_Buy());
  EXPECT_EQ(text(question), "容量已达到上限");
}

TEST_F(Bag, TheWarehouseKeepsWhatTheBagHasNoRoomFor) {
  constexpr Tag warehouseButton = "warehouse", kept = "kept", inBag = "in bag", cell = "item", warehouseCapacity = "kept room";
  const int pills = held(pill);
  const std::int64_t power = hero().nFighting;
  PushUI(UI_BagAll());
  tap(warehouseButton);
  EXPECT_FALSE(isOpen("BagAll"));
  tapIn(row(inBag, "小还丹"), cell);
  tapIn(row(inBag, "破军神刀"), cell);
  EXPECT_EQ(held(pill), 0);
  EXPECT_EQ(hero().nFighting, power) << "nobody is stronger for what he doesn't wear";
  // A whole stack takes one slot, as the single weapon does.
  EXPECT_EQ(text(warehouseCapacity), "容量2/40");
  tapIn(row(kept, "小还丹"), cell);
  EXPECT_EQ(held(pill), pills);
  EXPECT_FALSE(row(kept, "小还丹"));

  constexpr std::pair<int, const char*> stacks[] = {{pill, "小还丹"}, {702002, "大还丹"}};
  for (const auto& [item, name] : stacks) {  // one stack after the other, because the bag doesn't have room for all
    // Asked for once, before the splitting: afterwards the item lies in many stacks, and the id
    // might be that of a single one.
    const std::int64_t stack = one(item).i64ItemID;
    for (int i = 0; i < 20; ++i) takeOne(stack);
    // The weapon already fills one slot. Twenty of the first kind make 21, nineteen of the second
    // make 40, and the last tap finds the warehouse full.
    for (int i = 0; i < 20; ++i) tapIn(row(inBag, name), cell);
  }
  EXPECT_EQ(text(warehouseCapacity), "容量40/40");
  EXPECT_TRUE(reads("仓库已满"));
}

TEST_F(Bag, WhatIsForSaleStaysWhereItsBuyersFindIt) {
  constexpr Tag kept = "kept", inBag = "in bag", cell = "item";
  constexpr int steel = 801014;
  offer(one(steel), 200);
  SendToServerBAITAN();
  pass(0.2f);
  PushUI(UI_WareHouse());
  tapIn(row(inBag, "龙纹钢"), cell);
  EXPECT_TRUE(row(inBag, "龙纹钢"));
  // Once the stall is closed, the same tap moves the steel. So it was the offer that held it back,
  // not the item or the lack of room.
  SendToServerSHOUTAN();
  pass(0.2f);
  tapIn(row(inBag, "龙纹钢"), cell);
  EXPECT_TRUE(row(kept, "龙纹钢"));
  EXPECT_EQ(held(steel), 0);
}

TEST_F(Bag, WhatIsTappedAgainBeforeItHasMovedMovesOnce) {
  constexpr Tag kept = "kept", inBag = "in bag", cell = "item";
  PushUI(UI_WareHouse());
  // First into the warehouse, then back. If a tap too many had returned the weapon, the second
  // round wouldn't find it on the other side.
  for (const Tag side : {inBag, kept}) {
    const NodeRef thing = row(side, "破军神刀")->find(cell);
    const Vec2 middle = thing->screenPoint(thing->centre());
    // The counter hides the function tap() inside this loop; the touches go through tapAt() to a
    // fixed point, since the cell itself may be gone after the first.
    for (int tap = 0; tap < 3; ++tap) {
      tapAt(middle);
    }
    pass(0.3f);
    EXPECT_FALSE(reads("条件不足")) << "the second tap asks for what is under way";
  }
  EXPECT_TRUE(row(inBag, "破军神刀"));
}

TEST_F(Bag, AnAlmostFullBagPointsAtItsButtonOnce) {
  PushUI(UI_BagAll());
  EXPECT_FALSE(reads("点击此处，扩充背包"));
  const ItemRecord pills = one(pill);
  // Fills slots until five are free. With 40 of the 160 in use, it runs 115 times and ends at 155.
  for (int free = 160 - PackageInfo.getBagUsedGridNum(); free > 5; --free) takeOne(pills.i64ItemID);
  EXPECT_TRUE(reads("点击此处，扩充背包"));
  tap(expand);
  EXPECT_TRUE(isOpen("BagCell_Buy")) << "the hint lets the tap through";
  tap(no);
  // The bag is still almost full when it opens again, so only the memory of the first hint can
  // keep it away.
  CloseUI_BagAll();
  PushUI(UI_BagAll());
  EXPECT_FALSE(reads("点击此处，扩充背包"));
}

TEST_F(Bag, EachOfAFewGoodsHasAButtonThatOpensItsPageOrTellsWhyNot) {
  constexpr int rose = 801006, card = 803401;
  ASSERT_GT(held(rose), 0);
  // Leaves so few things that the cells stay large and have buttons. What he wears isn't in the
  // bag and is kept.
  alter(*player, [](PracticeCharacter& hero) {
    std::erase_if(hero.items, [](const auto& held) {
      return held.second.btLocation == LocationType::BAG && held.second.dwBaseID != rose && held.second.dwBaseID != blessing;
    });
    give(hero, {card, 1});
  });
  PushUI(UI_BagAll(goods));
  pass(1);
  tapIn(row(rows, "玫瑰花"), act);
  EXPECT_TRUE(reads("暂不支持合成"));
  tapIn(row(rows, "刑天图鉴"), act);
  EXPECT_TRUE(isOpen("OstrelCard"));
  // Has to be closed before the next tap, which goes to a row of the bag.
  findScreen("MagicWeaponMain")->close();
  tapIn(row(rows, "神佑符"), act);
  EXPECT_TRUE(isOpen("GodBlessPage"));
}

TEST_F(Bag, SomeItemsRaiseAPositionAfterAQuestion) {
  // Exactly two, so that one is used and the other is left for the count at the end.
  ASSERT_EQ(held(blessing), 2);
  PushUI(UI_BagAll(goods));
  tapIn(row(rows, "神佑符"), icon);
  tap(Tag("use"));
  EXPECT_EQ(text(question), "将使用神佑符·武器直接提升神佑武器部位等级1级，是否确定？");
  tap(yes);
  pass(0.2f);
  EXPECT_EQ(GodBlessInfo->getLev(EQUIP_POS_WEAPON), 1);
  EXPECT_EQ(held(blessing), 1);

  // For a set that isn't open yet the question comes all the same; only the yes brings the
  // refusal.
  tapIn(row(rows, "雷霆玉"), icon);
  tap(Tag("use"));
  EXPECT_THAT(text(question), HasSubstr("直接提升雷霆套装武器部位"));
  tap(yes);
  EXPECT_TRUE(reads("雷霆套装功能尚未开启"));
}

}  // namespace
