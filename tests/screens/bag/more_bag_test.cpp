// Chests, boxes with a choice of content, and the choice between pieces for a position.
#include "base/request_end.h"
#include "belongings.h"
#include "proto/equipment.pb.h"
#include "proto/logic.pb.h"
#include "proto/pet.pb.h"
#include "screens/bag.h"
#include "screens/items.h"
#include "screens/kit/item_actions.h"
#include "state/shop.h"
#include "test_server.h"

namespace {

constexpr int chest = 703001, silverChest = 703002, pill = 702001, box = 703101, steel = 801014, betterWeapon = 901006;

// GoogleTest uses the fixture's name as the name of the suite, so an empty subclass is enough to
// group these tests apart while they keep the set-up of Belongings.
struct Contents : Belongings {};

// Opens two kinds of chest in a row and then leaves the result window twice, once with nothing of
// the bag open and once with a bag screen already there.
TEST_F(Contents, WhatLayInAChestIsShown) {
  constexpr Tag toBag = "to bag";
  PackageInfo.useItem(one(chest).i64ItemID, 2);
  pass(0.2f);
  ASSERT_TRUE(isOpen("ItemUseResultShow"));
  // The root is held across the second chest. Because the later texts are sought under this same
  // node, they must have been added to the window that was open, not shown in a second one.
  const NodeRef window = findScreen("ItemUseResultShow")->root();
  EXPECT_TRUE(reads("小还丹", *window) && reads("1万", *window));
  PackageInfo.useItem(one(silverChest).i64ItemID);
  pass(0.2f);
  EXPECT_TRUE(reads("小还丹", *window) && reads("精炼石", *window)) << "the next chest's things come to them";
  tap(toBag);
  EXPECT_TRUE(isOpen("BagAll"));
  EXPECT_FALSE(isOpen("ItemUseResultShow"));

  // With a bag screen already open, the button only has to close the results. The recommendation
  // must still stand there afterwards.
  PushUI(UI_BagItem_RecommendAll());
  PackageInfo.useItem(one(chest).i64ItemID);
  pass(0.2f);
  tap(toBag);
  EXPECT_TRUE(isOpen("BagItem_RecommendAll")) << "the bag is open: he goes on where he was";
}

// Plays the server by hand, so that the answer can come long after the request. The window has to
// open from the answer alone, whether or not the player has left for something else.
TEST_F(TestServer, WhatLayInAChestIsShownHoweverLateAndWhateverHeDoesMeanwhile) {
  equipment::Items items;
  items.add_items()->set_i64itemid(5);
  items.mutable_items(0)->set_dwbaseid(chest);
  equipment::ChestContent content;
  content.add_items()->set_itemid(pill);
  for (const bool turns : {true, false}) {
    PackageInfo.useItem(5);
    // Six seconds lie between the request and its answer, so whatever the client remembers of the
    // request must last at least that long.
    pass(6);
    if (turns) turnElsewhere();
    answer<equipment::UseItem>(items, content);
    EXPECT_TRUE(isOpen("ItemUseResultShow")) << turns;
    // Closed by hand, as otherwise the window of the first round would satisfy the check of the
    // second.
    findScreen("ItemUseResultShow")->close();
  }
}

// Follows six boxes to the last: two are opened for steel, one goes while the question is open,
// and the remaining three are opened together. Five boxes at two pieces each explain the ten
// pieces of steel at the end.
TEST_F(Contents, ThePlayerTakesWhatHeLikesBestOutOfABox) {
  constexpr Tag list = "choices", choice = "choice", take = "take", plus = "plus", ok = "yes";
  const int steels = held(steel), boxes = held(box);
  // The later numbers rest on six boxes: 6 - 2 = 4, one goes and leaves 3, and those 3 are used
  // up.
  ASSERT_EQ(boxes, 6);
  PushUI(UI_BagItem_GainAllBysItem(one(box)));
  tap(Tag("use"));
  // Converts the centre of a node to screen coordinates, since the two nodes compared have
  // different parents and their own positions would mean nothing to each other.
  const auto middle = [](const Node& node) { return node.screenPoint(node.centre()).x; };
  EXPECT_FLOAT_EQ(middle(*withWords("凤翎项链", stage())), middle(*shown(list))) << "the fifth stands alone";
  tapIn(row(list, "龙纹钢"), choice);
  tap(take);
  EXPECT_TRUE(reads("确定获得龙纹钢？"));
  // The number begins at one, so a single tap asks for two boxes, which yield four pieces of
  // steel.
  tap(plus);
  tap(ok);
  pass(0.2f);
  EXPECT_EQ(held(box), boxes - 2);
  EXPECT_EQ(held(steel), steels + 4);
  EXPECT_TRUE(isOpen("OptionBox1"));
  tap(take);
  // More taps than there are boxes: four are held, so the number has to stop there instead of
  // reaching ten.
  for (int i = 0; i < 9; ++i) tap(plus);
  // Takes a box away while the question is open. Both the number held and the number asked for
  // must fall to 3, or the confirmation would ask for more than he has.
  send_msg_3_21(box, 1, 1);
  pass(0.2f);
  EXPECT_TRUE(reads("拥有礼包数：3") && reads("数量：3")) << "one has gone meanwhile";
  tap(ok);
  pass(0.2f);
  EXPECT_EQ(held(box), 0);
  EXPECT_EQ(held(steel), steels + 10);
  EXPECT_FALSE(isOpen("OptionBox1")) << "there is none left";
  EXPECT_FALSE(UI_OptionBox1(pill)) << "that is no box";
}

// A title counts as owned once the wardrobe lists it, even though no such item lies in the bag.
TEST_F(TestServer, ATitleThatHeBearsIsntChosenTwice) {
  // Small tables replace the real ones: item 1 is the box, and items 2 and 3 are titles by their
  // type text. The box offers both of them.
  writeTable("item_base", "编号,物品名称|szName,道具类型说明|Proptypedescription\n1,盒,\n2,称号·青龙,称号\n3,称号·伏虎,称号\n");
  writeTable("optionsbox", "编号,道具奖励_战\n1,2-1|3-1\n");
  logic::HeroRecord hero;
  hero.set_id(5);
  tell(hero);
  equipment::Items items;
  items.add_items()->set_i64itemid(7);
  items.mutable_items(0)->set_dwbaseid(1);
  items.mutable_items(0)->set_dwcount(2);
  tell(items);
  PushUI(UI_OptionBox1(1));
  pass(0.1f);
  EXPECT_FALSE(reads("已拥有"));
  about_pet_pb::Wardrobe wardrobe;
  (*wardrobe.mutable_looks())[3] = 1;
  // Told while the box is open, so the mark must appear without the window being opened again.
  tell(wardrobe);
  EXPECT_TRUE(reads("已拥有")) << "it has left his bag";
}

// A bag piece is offered for the medal position only if it isn't the same treasure as one already
// worn and hasn't expired. The three parts of the test change one of these conditions at a time.
TEST_F(TestServer, NobodyWearsATreasureTwice) {
  constexpr int medal = 905003, sameButOlder = 905002, other = 905013;
  logic::HeroRecord hero;
  hero.set_id(5);
  hero.set_dwlevel(85);
  tell(hero);
  equipment::Items items;
  // Item 1 is worn in a treasure cell and item 2 lies in the bag. Although their kinds differ by
  // number, the older one counts as the same treasure, so nothing can be offered.
  for (const auto& [id, kind] : {std::pair(1, medal), {2, sameButOlder}}) {
    equipment::Item& item = *items.add_items();
    item.set_i64itemid(id);
    item.set_dwbaseid(kind);
    item.set_dwcount(1);
    item.set_btlocation(static_cast<int>(id == 1 ? LocationType::TREASURE_CELL : LocationType::BAG));
  }
  tell(items);
  EXPECT_FALSE(EquipInfo.hasEquipByPos(EQUIP_POS_MEDAL));
  EXPECT_FALSE(UI_ChangeEquipBag({LocationType::EQUIP, EQUIP_POS_MEDAL}));
  // Only the kind of the bag's item changes, which shows that the refusal came from the likeness
  // of the two and not from the position.
  items.mutable_items(1)->set_dwbaseid(other);
  tell(items);
  EXPECT_TRUE(EquipInfo.hasEquipByPos(EQUIP_POS_MEDAL));
  // The first of these values is the time until which the item lasts, in seconds since 1970. This
  // one lies in the past.
  items.mutable_items(1)->add_dwluadata(1'700'000'000);
  tell(items);
  EXPECT_FALSE(UI_ChangeEquipBag({LocationType::EQUIP, EQUIP_POS_MEDAL})) << "it has expired";
}

TEST_F(Contents, AWornPieceIsChangedForAnotherOne) {
  constexpr Tag change = "change", list = "pieces", wear = "wear";
  // A copy, because the worn piece is replaced below and its name is still needed to find it in
  // the list.
  const ItemRecord before = *EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON);
  PushUI(UI_equipMain(before));
  tap(change);
  const NodeRef best = shown(list)->find<List>(list)->at(0);
  EXPECT_TRUE(reads("破军神刀", *best)) << "the strongest comes first";
  // The place is remembered before the first tap. The list changes once the piece is worn, and the
  // second touch must land where the finger still is, whatever lies there by then.
  const Vec2 button = best->find(wear)->screenPoint(best->find(wear)->centre());
  tapIn(best, wear);
  pass(0.1f);
  touch(button);
  pass(0.2f);
  EXPECT_EQ(EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON)->dwBaseID, betterWeapon) << "tapped twice, it is worn once";
  EXPECT_TRUE(row(list, itemName(before))) << "what he wore before is offered now";
  // There is nothing to wear at the knee, so no window is made and the call yields an empty
  // result.
  EXPECT_FALSE(UI_ChangeEquipBag({LocationType::EQUIP, EQUIP_POS_KNEE}));
}

// Compares two rows of the same list: one without enough fragments, whose button is grey but whose
// name still leads to where more can be had, and one that can be composed.
TEST_F(Contents, FragmentsAreComposedWhenThereAreEnough) {
  constexpr Tag rows = "items", compose = "act";
  // The thirty fragments are just what one ring takes, which is why none are left after composing.
  ASSERT_EQ(held(909006), 30);
  PushUI(UI_BagAll(fragments));
  const NodeRef incomplete = row(rows, "破军刀碎片");
  EXPECT_TRUE(reads("未集齐", *incomplete));
  EXPECT_FALSE(incomplete->find(compose)->touchable());
  tap(*incomplete->find(compose));
  EXPECT_FALSE(isOpen("BagItem_GainAll")) << "a grey button does nothing";
  tap(*incomplete->find("name"));
  EXPECT_TRUE(isOpen("BagItem_GainAll"));
  findScreen("BagItem_GainAll")->close();
  tapIn(row(rows, "赤阳戒碎片"), compose);
  EXPECT_EQ(held(909006), 0);
  EXPECT_EQ(held(903304), 1);
}

// The icon appears for things that arrive during play, goes when they have been used, and stays
// away once the player has asked for silence.
TEST_F(Contents, NewThingsOfferThemselves) {
  constexpr int icon = 16690, wine = 802001;
  constexpr Tag list = "items", useAll = "use all", use = "use", silence = "silence";
  EXPECT_FALSE(shows(icon)) << "what he has had before is nothing new";
  SendMsg_3_6(one(wine).i64ItemID, LocationType::WAREHOUSE);  // the bag is limited to fewer of them
  SendMsg_4_19(1012, 2);
  PushUI(UI_OptionBox1(box));
  tap(Tag("take"));
  tap(Tag("yes"));
  pass(0.2f);
  findScreen("OptionBox1")->close();
  ASSERT_TRUE(shows(icon));
  const int wines = held(wine);
  tap(icon);
  EXPECT_TRUE(reads("杜康酒"));
  tap(useAll);
  pass(0.2f);
  EXPECT_EQ(held(wine), 0) << "of " << wines;
  EXPECT_FALSE(shows(icon));
  // With nothing left to offer, the window isn't opened even when it is asked for directly.
  EXPECT_FALSE(UI_ItemUseTips());

  SendMsg_4_19(1012, 1);
  pass(0.2f);
  tap(icon);
  // Silence is chosen before the last wine is used, because using it closes the window. The wine
  // bought afterwards shows that the choice outlasts the window.
  tap(silence);
  tapIn(row(list, "杜康酒"), use);
  EXPECT_EQ(held(wine), 0);
  EXPECT_FALSE(isOpen("ItemUseTips"));
  SendMsg_4_19(1012, 1);
  pass(0.2f);
  EXPECT_FALSE(shows(icon));
}

TEST_F(Contents, ALimitPerUseHoldsForAllStacksTogether) {
  constexpr int elixir = 702003;  // only one can be used at a time
  const int before = held(elixir);
  // Splits one piece off, so that the elixir lies in two stacks. The assertion below makes sure of
  // it, as a single stack would prove nothing about the limit.
  SendMsg_3_11(one(elixir).i64ItemID, 1);
  pass(0.1f);
  Items stacks = PackageInfo.getBagGoodsList();
  std::erase_if(stacks, [](const ItemRecord& item) { return item.dwBaseID != elixir; });
  ASSERT_EQ(stacks.size(), 2u);
  // Both stacks are handed over at once. A limit applied to each stack by itself would use two,
  // but the count may fall by one only.
  useAll(stacks);
  pass(0.1f);
  EXPECT_EQ(held(elixir), before - 1);
}

// A firework is to be seen on the map, so the bag closes for it. A chest shows its contents in a
// window, and the bag stays.
TEST_F(Contents, TheBagMakesWayForWhatAnItemDoes) {
  constexpr int firework = 804541;
  for (const auto& [item, stays] : {std::pair(firework, false), {chest, true}}) {
    PushUI(UI_BagAll());
    PushUI(UI_BagItem_GainAllBysItem(one(item)));
    const int before = held(item);
    tap(Tag("use"));
    pass(0.2f);
    EXPECT_EQ(held(item), before - 1);
    EXPECT_EQ(isOpen("BagAll"), stays) << item;
  }
}

TEST_F(TestServer, TheFirstThingOfANewHeroOffersItselfToo) {
  equipment::Items items;
  // An empty list marked as complete tells the client that the bag holds nothing. The flag is
  // cleared later, so that the chest counts as an addition to it.
  items.set_all(true);
  tell(items);
  logic::EnterMap map;
  map.set_mapid(1006);
  tell(map);
  items.clear_all();
  items.add_items()->set_i64itemid(5);
  items.mutable_items(0)->set_dwbaseid(chest);
  items.mutable_items(0)->set_dwcount(1);
  items.mutable_items(0)->add_dwluadata(1'700'000'000);
  tell(items);
  EXPECT_FALSE(UI_ItemUseTips()) << "it has expired";
  // The same item is told again with a lasting time. It was passed over only for its expiry, and
  // must now be offered.
  items.mutable_items(0)->set_dwluadata(0, ItemRecord::never);
  tell(items);
  const NodeRef offer = UI_ItemUseTips();
  ASSERT_TRUE(offer);
  EXPECT_FALSE(offer->find(Tag("use all"))->touchable()) << "chests are opened one by one";
}

// The counterpart of the test above: here the chest comes in a list marked as complete, after the
// purse and the map. Such a list describes what he already had, so nothing in it is offered.
TEST_F(TestServer, WhatLiesInHisBagIsNothingNewWhenItIsToldLate) {
  equipment::Resources purse;
  (*purse.mutable_held())[701006] = 5;
  tell(purse);
  logic::EnterMap map;
  map.set_mapid(1006);
  tell(map);
  equipment::Items items;
  items.set_all(true);
  items.add_items()->set_i64itemid(5);
  items.mutable_items(0)->set_dwbaseid(chest);
  tell(items);
  EXPECT_FALSE(UI_ItemUseTips());
}

TEST_F(Contents, ItemsFlyToWhereTheyAreWanted) {
  const std::size_t before = G_MsgLayer().children().size();
  // Half of the one second later, the first item should be midway between (100, 100) and (500,
  // 300), at (300, 200), and the second midway between x = 300 and x = 500, at 400. The tolerance
  // allows for the length of a frame.
  g_ItemFlyTarPos({{.nID = pill, .nNum = 3, .nPosX = 100, .nPosY = 100}, {.nID = chest, .nPosX = 300, .nPosY = 500}}, {500, 300},
                  1);
  // Both items share one layer, so the message layer gains a single child however many fly.
  ASSERT_EQ(G_MsgLayer().children().size(), before + 1);
  const Node& layer = *G_MsgLayer().children().back();
  pass(0.5f);
  const Vec2 first = layer.children()[0]->position(), second = layer.children()[1]->position();
  EXPECT_NEAR(first.x, 300, 10);
  EXPECT_NEAR(first.y, 200, 10);
  EXPECT_NEAR(second.x, 400, 10);
  // Now 1.2 seconds have passed since the start, and the layer must have removed itself.
  pass(0.7f);
  EXPECT_EQ(G_MsgLayer().children().size(), before);
  // An empty list must leave nothing behind in the message layer either.
  g_ItemFlyToBag({});
  g_ItemFlyTarPosEx({{.nID = pill}, {.nID = pill}}, {500, 300}, true);
  pass(0.6f);
  EXPECT_EQ(G_MsgLayer().children().size(), before);
}

}  // namespace
