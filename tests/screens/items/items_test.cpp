/*
 * Tests the windows and icons that show an item: which actions they offer, how they follow the
 * item when it changes or goes, and where they send the player to get more of it. What a window
 * allows depends on what it is given: a record of the hero's own item brings buttons, while a bare
 * base number or somebody else's record is only described. Tests with the hero's belongings act
 * through taps or messages and let some time pass before they look again. The GainRoutes tests
 * start from Client instead, because their tables must be written before the practice world is
 * entered.
 */
#include "screens/items.h"

#include "base/levels.h"
#include "base/server_clock.h"
#include "belongings.h"
#include "plain_picture.h"
#include "player.h"
#include "practice/belongings.h"
#include "screens/bag.h"
#include "screens/guilds.h"
#include "screens/kit/item_icon.h"
#include "screens/shop.h"
#include "state/god_suits.h"
#include "state/resources.h"
#include "state/shop.h"
#include "state/stalls.h"

namespace {

using testing::HasSubstr;

constexpr int chest = 703003, timedChest = 703004, choiceBox = 703101, pill = 702001, weapon = 901006, worn = 901005;
constexpr Tag useButton = "use", splitButton = "split", sellButton = "sell", sellCaption = "sell text", composeButton = "compose",
              chatButton = "show", timeLeft = "time", route = "way", routeTitle = "way title", routeText = "way text";
constexpr int routes = 42860;

// Closes the window of the item before, so that the buttons and texts found afterwards belong to
// the new one alone.
struct ItemWindow : Belongings {
  void open(const ItemRecord& item) {
    CloseUI_BagItem_GainAll();
    PushUI(UI_BagItem_GainAllBysItem(item));
  }
};

TEST_F(Belongings, AnArrowRecommendsOnlyWhatTheHeroCanWear) {
  const auto compared = [](int piece) {
    const Held<CItemIcon> icon = make<CItemIcon>();
    icon->setItemData(piece);
    icon->setFightValueUpOrDownIcon();
    // The arrow is recognised by its colour: the other parts of the icon are drawn in plain white,
    // so any tinted child means that there is a recommendation.
    const auto isArrow = [](const Held<Node>& part) { return part->tint() != Colour{255, 255, 255, 255}; };
    return std::ranges::any_of(icon->children(), isArrow);
  };
  constexpr int blade = 901004, staff = 901106;
  EXPECT_TRUE(compared(blade));
  EXPECT_FALSE(compared(staff));
  EXPECT_TRUE(compared(weapon));
  // One level below what the weapon needs, the arrow that was there a moment ago must vanish, even
  // though the weapon is still the stronger one.
  hero().dwLevel = mydb_item_equip_tbl[weapon]["需求等级|nNeedLev"] - 1;
  EXPECT_FALSE(compared(weapon));
  PushUI(UI_baseEquipMain(staff));
  EXPECT_TRUE(reads("职业 法师"));
}

TEST_F(Belongings, ALargeCountStaysInOneLineOnASmallIcon) {
  const Held<Node> slot = make<Node>();
  // Divided by ten thousand this is 1234.5678, and the label shows 1234.56: the rest is cut off,
  // not rounded up to 1234.57. The height limit checks that the text hasn't been broken into two
  // lines.
  iconIn(*slot, 0.6f).setItemData(GRT_GOLD, 12'345'678);
  const auto* count = dynamic_cast<const Label*>(withWords("1234.56万", *slot));
  ASSERT_TRUE(count);
  EXPECT_LT(count->textSize().height, 30);
}

TEST_F(Belongings, ClothesLookAsTheHeroWearsThem) {
  constexpr int clothes = 902001;
  const std::string drawing = mydb_item_base_tbl[clothes]["物品图标|IconID"] + ".png";
  const auto shown = [] {
    const Held<CItemIcon> icon = make<CItemIcon>();
    icon->setItemData(clothes);
    std::string path;
    for (const Held<Node>& part : icon->children())
      if (const auto* image = dynamic_cast<const Image*>(part.get())) path += image->path();
    return path;
  };
  // There is no drawing for either sex yet, so the icon has to fall back on the common one.
  EXPECT_EQ(shown(), "res/img/icon/" + drawing);
  for (const char* wearer : {"female", "male"}) {
    const std::string own = std::string("img/icon/") + wearer + "/equipIcon/" + drawing;
    write(own, plainPicture(8, 8));
    // The client has to be told that there are new files before it prefers the drawing that was
    // just written.
    filesHaveCome();
    hero().sex = wearer == std::string_view("male");
    EXPECT_EQ(shown(), "res/" + own);
  }
}

TEST_F(Client, NobodyIsLedToWhatATableHasLost) {
  // The item names three ways, but the table of functions has only row 23. Way 14 is dropped, 23
  // and 102 remain, and so there are two rows. The tables are written before the world is entered
  // and need no addUpdates.
  writeTable("item_base", "编号,物品名称|szName,产出途径|Accessmethod\n1,石,14|23|102\n");
  writeTable("functionopen", "编号,说明|explain\n23,锻造\n");
  enterPracticeWorld();
  PushUI(UI_BagItem_GainAll(1));
  EXPECT_EQ(shown(routes)->find<List>(routes)->count(), 2) << "no empty row";
  EXPECT_TRUE(reads("锻造"));
  // A commodity that the tables don't know gives a message and no window.
  PushUI(UI_QuickPurchase(987654));
  EXPECT_FALSE(isOpen("QuickPurchase"));
  EXPECT_TRUE(reads("该商品已下架"));
}

TEST_F(ItemWindow, OffersWhatCanBeDoneWithTheItem) {
  struct {
    int item;
    bool use, split, sell, compose;
  } const cases[] = {
      {pill, true, true, true, true},
      {chest, true, false, true, false},  // the hero only has one of them
      {choiceBox, true, true, false, false},
      {801006, false, true, true, false},  // the client uses it by itself when the hero dies
      {801021, false, true, true, true},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(itemName(expected.item));
    open(one(expected.item));
    EXPECT_EQ(shows(useButton), expected.use);
    EXPECT_EQ(shows(splitButton), expected.split);
    EXPECT_EQ(text(sellCaption), expected.sell ? "出售" : "不可出售");
    EXPECT_EQ(shows(composeButton), expected.compose);
    EXPECT_TRUE(shows(chatButton));
  }
  ItemRecord onStall = one(pill);
  // Only this copy is marked as lying on the stall; the window goes by the record that it is
  // given. The same pill could be used, split and sold a few lines earlier.
  onStall.onStall = true;
  open(onStall);
  EXPECT_FALSE(shows(useButton) || shows(splitButton));
  EXPECT_EQ(text(sellCaption), "不可出售");

  CloseUI_BagItem_GainAll();
  PushUI(UI_BagItem_GainAll(pill));
  for (const int button : {useButton, splitButton, sellButton, composeButton, chatButton})
    EXPECT_FALSE(shows(button)) << "nobody's item";
}

TEST_F(ItemWindow, AVeinStoneLeadsToTheVeins) {
  constexpr int veinStone = 801054;
  alter(*player, [](PracticeCharacter& character) { give(character, {veinStone}); });
  pass(0.2f);
  open(one(veinStone));
  tap(useButton);
  EXPECT_TRUE(shows("open vein"));
}

TEST_F(ItemWindow, AGodSuitBecomesExperience) {
  const std::vector<GodSuit> before = *godSuits;
  ASSERT_FALSE(before.empty());
  const std::int64_t experience = heldOf(GRT_SUITEXP);
  // For a god suit the window hides the selling, and the button that divides stacks elsewhere
  // destroys the suit for experience, after a question.
  PushUI(UI_BagItem_GainAll(before[0]));
  EXPECT_FALSE(shows(sellButton));
  tap(splitButton);
  EXPECT_TRUE(reads("摧毁烈焰神装将返还"));
  tap("确定");
  pass(0.2f);
  EXPECT_EQ(godSuits->size(), before.size() - 1);
  EXPECT_GT(heldOf(GRT_SUITEXP), experience);
  EXPECT_FALSE(isOpen("BagItem_GainAll"));
}

TEST_F(ItemWindow, SomebodyElsesItemIsOnlyLookedAt) {
  ItemRecord his = one(pill);
  // The changed id belongs to nothing that the hero owns. The kind of item is the same, so the
  // window must go by the id to decide that nothing can be done with it.
  his.i64ItemID += 1'000'000;
  open(his);
  for (const int button : {useButton, splitButton, sellButton, composeButton, chatButton}) EXPECT_FALSE(shows(button));
}

TEST_F(ItemWindow, AStackIsDivided) {
  const int pills = held(pill), slots = PackageInfo.getBagUsedGridNum();
  open(one(pill));
  tap(splitButton);
  EXPECT_FALSE(isOpen("BagItem_GainAll"));
  // The number starts at 1, so four taps make 5. The old stack keeps pills - 5, the new one takes
  // one more place in the bag, and the total stays the same.
  for (int i = 0; i < 4; ++i) tap(Tag("plus"));
  tap(Tag("yes"));
  pass(0.2f);
  EXPECT_EQ(PackageInfo.getBagUsedGridNum(), slots + 1);
  EXPECT_EQ(one(pill).dwCount, pills - 5);
  EXPECT_EQ(held(pill), pills);
}

TEST_F(ItemWindow, WindowsAboutAnItemFollowItToItsEnd) {
  const ItemRecord pills = one(pill);
  open(pills);
  PushUI(UI_BagItem_Sell(pills.i64ItemID));
  PushUI(UI_GuildRepositorySetNum(pills, true));
  PackageInfo.useItem(pills.i64ItemID, 3);
  pass(0.2f);
  // The record is a copy made before the use, so dwCount still is the old number and the three
  // that were used have to be subtracted here.
  const std::string left = std::to_string(pills.dwCount - 3);
  EXPECT_TRUE(reads("总数：" + left) && reads("小还丹*" + left));
  // Uses up the rest. With the last one gone, all three windows about this stack must close by
  // themselves.
  PackageInfo.useItem(pills.i64ItemID, pills.dwCount - 3);
  pass(0.2f);
  for (const char* window : {"BagItem_GainAll", "BagItem_Sell", "GuildRepositorySetNum"}) EXPECT_FALSE(isOpen(window));

  PushUI(UI_equipMain(one(weapon)));
  SendMsg_4_13(one(weapon).i64ItemID);
  pass(0.2f);
  EXPECT_FALSE(isOpen("equipMain"));
}

TEST_F(ItemWindow, TellsHowLongAnItemLasts) {
  ItemRecord lasting = one(timedChest);
  // Entry 1 holds the time at which the item ends, by the server's clock. With three seconds to
  // go, the open window must count down and have changed its words after four.
  lasting.dwLuaData[1] = static_cast<std::int64_t>(server.clock()) + 3;
  open(lasting);
  EXPECT_THAT(text(timeLeft), HasSubstr("剩余时间:00:03"));
  pass(4);
  EXPECT_THAT(text(timeLeft), HasSubstr("该物品已失效"));
  CloseUI_BagItem_GainAll();
  ItemRecord piece = one(weapon);
  // 90 seconds are one minute and a half. Only the minute is compared, as the seconds are already
  // running.
  piece.dwLuaData[1] = server.time() + 90;
  PushUI(UI_equipMain(piece));
  EXPECT_TRUE(reads("剩余时间:01:"));
  findScreen("equipMain")->close();
  // With a base number there is no end to count down to, so the window tells how long such an item
  // lasts from its table. The pill has no such limit and shows no time at all.
  PushUI(UI_BagItem_GainAll(timedChest));
  EXPECT_THAT(text(timeLeft), HasSubstr("有效时间:7天"));
  CloseUI_BagItem_GainAll();
  PushUI(UI_BagItem_GainAll(pill));
  EXPECT_THAT(text(timeLeft), testing::Not(HasSubstr("时间")));
}

TEST_F(ItemWindow, WhatLiesInTheWarehouseIsOnlyLookedAt) {
  ItemRecord stored = one(pill);
  SendMsg_3_6(stored.i64ItemID, LocationType::WAREHOUSE);
  pass(0.2f);
  // The record is fetched again, because the copy made before the move still says that the pill
  // lies in the bag.
  open(*PackageInfo.getItemBy64id(stored.i64ItemID));
  for (const int button : {useButton, splitButton, sellButton, composeButton, chatButton}) EXPECT_FALSE(shows(button));
}

TEST_F(ItemWindow, NobodyWearsOrSellsAPieceThatLiesOnHisStall) {
  PushUI(UI_equipMain(one(weapon)));
  ASSERT_TRUE(shows("wear") && shows("sell"));
  // The window stays open while the weapon is put on the stall, so its buttons must go without its
  // being opened anew.
  offer(one(weapon), 100);
  SendToServerBAITAN();
  pass(0.2f);
  EXPECT_FALSE(shows("wear") || shows("sell"));
}

// The server may have newer tables, which name the place of the piece.
TEST_F(ItemWindow, APieceWithoutAKnownPlaceIsOnlyTakenOff) {
  constexpr int unknown = 799'999;
  for (const LocationType location : {LocationType::BAG, LocationType::EQUIP}) {
    alter(*player, [location](PracticeCharacter& character) {
      // The same id is used in both rounds, so the second record replaces the first and the piece
      // moves from the bag to the hero.
      character.items[unknown] = {.i64ItemID = unknown, .dwBaseID = unknown, .btLocation = location};
    });
    pass(0.2f);
    PushUI(UI_equipMain(PackageInfo.getItemBy64id(unknown).value()));
    // This button also takes a piece off. Without a known place the piece can't be put on, so it
    // is shown only for the one that is worn.
    EXPECT_EQ(shows("wear"), location == LocationType::EQUIP);
    EXPECT_FALSE(shows("change"));
    findScreen("equipMain")->close();
  }
  problems.clear();  // the log reports the missing row
}

// One button serves both ways: it puts on what lies in the bag and takes off what is worn. Putting
// on the weapon sends the old one to the bag, which is why one of them is held afterwards.
TEST_F(ItemWindow, WhatIsWornInItsPlaceIsComparedAndChanged) {
  PushUI(UI_equipMain(one(weapon)));
  EXPECT_EQ(text("wear text"), "穿戴");
  EXPECT_TRUE(reads("+")) << "it is stronger";
  tap(Tag("wear"));
  pass(0.2f);
  EXPECT_EQ(EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON)->dwBaseID, weapon);
  EXPECT_EQ(held(worn), 1);
  PushUI(UI_equipMain(*EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON)));
  EXPECT_TRUE(reads("已穿戴"));
  tap(Tag("wear"));
  pass(0.2f);
  EXPECT_FALSE(EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON));

  // The weapon is back in the bag now. The open window has to change its caption when the weapon
  // is put on by a message that the window hasn't sent.
  PushUI(UI_equipMain(one(weapon)));
  SendMsg_3_6(one(weapon).i64ItemID, LocationType::EQUIP);  // another window puts the weapon on
  pass(0.2f);
  EXPECT_TRUE(reads("已穿戴"));
  EXPECT_EQ(text("wear text"), "卸下");
}

struct GainRoutes : Client {};

TEST_F(GainRoutes, LeadToFeaturesOrTellInWords) {
  // The ways stand in one column, separated by bars, and the rows of the list keep their order.
  // Item 2 has four of them, which the cases check as rows 0 to 3; item 1 has none and gets a
  // single row of advice instead.
  writeTable("item_base",
             "编号,物品名称|szName,产出途径|Accessmethod,商城售价\n"
             "1,无名,0,0\n2,残页,44|102|f94|777,0\n3,石,33,15元宝\n4,木,33,0\n5,玉,f94,0\n");
  enterPracticeWorld();
  struct {
    int item, row;
    const char *title, *text;
    bool opens;
  } const cases[] = {
      {1, 0, "暂无获取详情", "咦，去哪儿找它呢？问问其他人吧。", false},
      {2, 0, "每日任务", "完成每日任务", true},
      {2, 1, "活动奖励", "参加限时活动", false},
      {2, 2, "雷霆套装", "功能暂未开启", true},
      {2, 3, "野外历练", "击败各地的怪物", false},  // a number that the table doesn't have
      {3, 0, "商城", "15元宝", true},
      {4, 0, "商城", "", false},  // the mall doesn't sell this item
      {5, 0, "雷霆套装", "功能暂未开启", true},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(std::to_string(expected.item) + ", row " + std::to_string(expected.row));
    CloseUI_BagItem_GainAll();
    PushUI(UI_BagItem_GainAll(expected.item));
    const NodeRef row = shown(routes)->find<List>(routes)->at(expected.row);
    ASSERT_TRUE(row);
    EXPECT_THAT(row->find<Label>(routeTitle)->text(), HasSubstr(expected.title));
    const std::string told = row->find<Label>(routeText)->text();
    EXPECT_THAT(told, HasSubstr(expected.text));
    // An empty text is contained in any other, so the check above would pass whatever the row
    // says. This one makes sure that it is empty when, and only when, that is expected.
    EXPECT_EQ(told.empty(), !*expected.text);
    EXPECT_EQ(row->find(route)->touchable(), expected.opens);
  }
  CloseUI_BagItem_GainAll();
  PushUI(UI_BagItem_GainAll(2));
  // A way whose feature isn't open yet can still be tapped, and the answer names the level that it
  // needs.
  shown(routes)->find<List>(routes)->at(2)->find(route)->tap();
  EXPECT_TRUE(reads("功能未开启，需要达到" + ReincarnationInfo.getShowLv(105).text + "级开启"));
}

TEST_F(GainRoutes, OnesThatCantBeGoneBearNoPictureOfOthers) {
  writeTable("item_base",
             "编号,物品名称|szName,产出途径|Accessmethod,商城售价\n1,石,33|44|33|44|102|102|102|102|102|102|102|102,9元宝\n");
  enterPracticeWorld();
  PushUI(UI_BagItem_GainAll(1));
  const Ref<List> ways = shown(routes)->find<List>(routes);
  const auto pictureAt = [&](int row) { return ways->at(row)->find<Image>("way picture")->path(); };
  EXPECT_NE(pictureAt(0), "");
  // There are twelve ways, rows 0 to 11: four with pictures, then eight without. Scrolling to the
  // end brings up rows that may be drawn with nodes used before, and these must have lost the
  // earlier pictures.
  ways->toRow(11);
  for (int row = 9; row < 12; ++row) {
    ASSERT_TRUE(ways->at(row));
    EXPECT_EQ(pictureAt(row), "") << row;
  }
}

TEST_F(GainRoutes, ALongDescriptionIsScrolledThrough) {
  std::string story;
  // Twenty repetitions are far more than the window can show at once.
  for (int line = 0; line < 20; ++line) story += "内含珍稀材料若干，打开后可任选其一。";
  writeTable("item_base", "编号,物品名称|szName,文字描述|szDescption\n1,宝箱," + story + "\n");
  enterPracticeWorld();
  PushUI(UI_BagItem_GainAll(1));
  pass(0.1f);
  EXPECT_TRUE(reads("暂无获取详情")) << "its table names no way";
  // Climbs from the text to the list around it. That this list isn't at its end when the window
  // opens shows that there is more to scroll to.
  const Node* view = &*shown(Tag("description"));
  while (view && !dynamic_cast<const List*>(view)) view = view->parent();
  ASSERT_TRUE(view);
  EXPECT_FALSE(static_cast<const List*>(view)->atEnd());
}

TEST_F(GainRoutes, TheStoryDungeonIsATapAway) {
  enterPracticeWorld();
  constexpr int fromStages = 801001;
  PushUI(UI_BagItem_GainAll(fromStages));
  pass(0.5f);
  EXPECT_TRUE(isOpen("BagItem_GainWay"));
  tap("剧情副本");
  // Taking the way closes the window that offered it, so that the dungeons aren't opened beneath
  // it.
  EXPECT_FALSE(isOpen("BagItem_GainWay"));
  EXPECT_TRUE(isOpen("MainFB"));
}

TEST_F(ItemWindow, StaysOpenUnderTheSkillsThatItsItemImproves) {
  constexpr int skillPages = 801031;
  alter(*player, [](PracticeCharacter& hero) { give(hero, {skillPages}); });
  pass(0.1f);
  open(one(skillPages));
  tap(useButton);
  // Using these pages leads to the skills and doesn't spend the item at once, so its window stays
  // and he finds it again when he returns.
  EXPECT_TRUE(isOpen("skillMain"));
  EXPECT_TRUE(isOpen("BagItem_GainAll"));
}

}  // namespace
