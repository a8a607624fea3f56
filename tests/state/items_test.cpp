/*
 * Checks how item records from the server are sorted, counted, compared and named. The fixture
 * writes small item tables; each test builds an Items message, sends it with tell and then queries
 * PackageInfo, EquipInfo or FightScoreInfo. Those queries share the records left by earlier
 * messages, so a later message changes what is there unless it is marked as complete.
 */
#include "state/items.h"

#include "base/per_login.h"
#include "proto/equipment.pb.h"
#include "state/gains.h"
#include "test_server.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The values are the row numbers in the tables below, so the two must change together. The last
// one has no row on purpose.
enum Kind { potion = 1, weapon, better, saddle, soulCrown, symbol, medal, shard, unknown = 99 };
constexpr int bag = 2, worn = 1, mount = 4;

class ItemRecords : public TestServer {
 protected:
  ItemRecords() {
    write("tables/item_base.csv",
          "编号,物品名称|szName,类型|dwType,道具阶数|nQuality,合成所需数量\n"
          "1,小还丹_绑定,2,0,0\n2,青锋剑,1,1,0\n3,太极玄元重剑_道,1,5,0\n4,马鞍,20,1,0\n5,魂冠,21,1,0\n"
          "6,青龙印,22,1,0\n7,勋章,1,2,0\n8,重剑碎片,12,5,30\n");
    // A -1 means no place of that sort. The saddle has place 0 in the mount column and the crown
    // in the one after it, which takes them out of the normal list. The symbol's 0 one column
    // further doesn't.
    write("tables/item_equip.csv",
          "编号,装备部位|nEquipPos,坐骑装备部位,斗魂装备部位,是否四项装备,铸造装备位,基础属性\n"
          "2,0,-1,-1,-1,-1,5-100|4-500\n3,0,-1,-1,-1,-1,5-200\n4,20,0,-1,-1,-1,4-10\n5,21,-1,0,-1,-1,4-10\n"
          "6,22,-1,-1,0,-1,4-10\n7,10,-1,-1,-1,-1,4-10\n");
    write("tables/goldweapon.csv", "编号,物品名称,属性\n3,鎏金玄剑_道,5-50\n");
  }

  static void add(equipment::Items& to, int id, int kind, int count = 1, int location = bag) {
    equipment::Item& item = *to.add_items();
    item.set_i64itemid(id);
    item.set_dwbaseid(kind);
    item.set_dwcount(count);
    item.set_btlocation(location);
  }
  static std::vector<int> kinds(const Items& items) {
    std::vector<int> kinds;
    for (const ItemRecord& item : items) kinds.push_back(item.dwBaseID);
    return kinds;
  }
};

TEST_F(ItemRecords, EveryKindHasItsPlace) {
  equipment::Items items;
  // The kind serves as the id too, giving ids 1 to 8. The worn pieces use 20 and 21 to stay clear
  // of them.
  for (const int kind : {potion, weapon, better, saddle, soulCrown, symbol, medal, shard}) add(items, kind, kind, 3);
  add(items, 20, medal, 1, worn);
  add(items, 21, saddle, 1, mount);
  tell(items);
  EXPECT_THAT(kinds(PackageInfo.getBagGoodsList()), ElementsAre(potion));
  EXPECT_THAT(kinds(PackageInfo.getBagNormalEquipList()), ElementsAre(weapon, better, symbol));
  EXPECT_THAT(kinds(PackageInfo.getBagMountEquipList()), ElementsAre(saddle));
  EXPECT_THAT(kinds(PackageInfo.getBagFightSoulEquipList()), ElementsAre(soulCrown));
  EXPECT_THAT(kinds(PackageInfo.getBagTreasureList()), ElementsAre(medal));
  // Asks by position and finds the worn medal as well as the one in the bag, unlike the bag list
  // above.
  EXPECT_THAT(kinds(PackageInfo.getTreasureList(EQUIP_POS_MEDAL)), ElementsAre(medal, medal));
  EXPECT_THAT(kinds(PackageInfo.getTreasureList(EQUIP_POS_JADE)), IsEmpty());
  EXPECT_THAT(EquipInfo.getFragData(), ElementsAre(std::pair(int(shard), 3)));
  // Eight records fill eight cells; the count of 3 in each doesn't matter, and the two worn pieces
  // take none.
  EXPECT_EQ(PackageInfo.getBagUsedGridNum(), 8);
  EXPECT_FALSE(PackageInfo.getBagItemBy64id(20));
  EXPECT_TRUE(PackageInfo.getItemBy64id(20));
}

TEST_F(ItemRecords, ChangesAreToldAndEndWithTheLogin) {
  int told = 0;
  const Listening listening = itemsChanged.listen([&] { ++told; });
  equipment::Items items;
  add(items, 1, potion, 5);
  add(items, 2, potion, 7);
  tell(items);
  items.Clear();
  add(items, 1, potion, 4);
  // A count of 0 removes the record. The potions go from 5 + 7 to 4, and listeners hear once per
  // message, not once per item.
  add(items, 2, potion, 0);
  tell(items);
  EXPECT_EQ(told, 2);
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(potion), 4);
  items.mutable_items(0)->set_onstall(true);
  tell(items);
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(potion), 0);

  items.Clear();
  // Marks the message as the complete list, so item 1 disappears without being mentioned.
  items.set_all(true);
  add(items, 3, weapon);
  tell(items);
  EXPECT_FALSE(PackageInfo.getItemBy64id(1));
  endLogin();
  EXPECT_FALSE(PackageInfo.getItemBy64id(3));
}

TEST_F(ItemRecords, PiecesAreComparedWithWhatIsWornInTheirPlace) {
  equipment::Items items;
  add(items, 1, weapon, 1, worn);
  add(items, 2, better);
  add(items, 3, saddle, 1, mount);
  add(items, 4, soulCrown);
  tell(items);
  EXPECT_EQ(EquipInfo.wornInPlaceOf(better)->i64ItemID, 1);
  EXPECT_EQ(EquipInfo.wornInPlaceOf(saddle)->i64ItemID, 3);
  // The crown is in the bag and nothing is worn in its place; a potion has no place at all. Both
  // give an empty result.
  EXPECT_FALSE(EquipInfo.wornInPlaceOf(soulCrown));
  EXPECT_FALSE(EquipInfo.wornInPlaceOf(potion));
  // The scores fit 2 for each point of attribute 5 and 0.1 for each point of attribute 4: 100 * 2
  // + 500 * 0.1 = 250, and 200 * 2 = 400 for the better sword.
  EXPECT_EQ(FightScoreInfo.getFightScoreByItem64ID(1), 250);
  EXPECT_EQ(FightScoreInfo.getFightScoreByItem64ID(2), 400);
  EXPECT_EQ(FightScoreInfo.getFightScoreByItem64ID(5), 0) << "nobody's";
}

TEST_F(ItemRecords, GoldWeaponsAreStrongerAndCalledOtherwise) {
  equipment::Items items;
  add(items, 1, better);
  add(items, 2, better);
  // Any level here selects the row in goldweapon.csv, which brings another name and colour and
  // adds 50 points of attribute 5: 400 + 50 * 2 = 500.
  items.mutable_items(1)->set_eatlevel(1);
  tell(items);
  // The part from the underscore on is dropped first. Six characters remain, so five are kept and
  // dots added; the golden name has four and fits.
  EXPECT_EQ(EquipInfo.getItemNameBy64id(1, 5), "</F1,22,255-82-66-255,noneF/>太极玄元重...");
  EXPECT_EQ(EquipInfo.getItemNameBy64id(2, 5), "</F1,22,248-238-104-255,noneF/>鎏金玄剑");
  EXPECT_EQ(EquipInfo.getItemNameBy64id(3, 5), "");
  EXPECT_EQ(FightScoreInfo.getFightScoreByItem64ID(2), 500);
}

TEST_F(ItemRecords, TheFirstMeritOfANewHeroIsAGainToo) {
  std::vector<std::int64_t> gains;
  const Listening gained = itemCountChanged.listen([&](int, std::int64_t gain) { gains.push_back(gain); });
  equipment::Resources held;
  // The empty message sets the starting point. The 5 that follow are then a gain from 0, although
  // no earlier count was ever sent.
  tell(held);
  (*held.mutable_held())[701006] = 5;
  tell(held);
  EXPECT_THAT(gains, ElementsAre(5));
}

TEST_F(ItemRecords, WhatTheClientDoesNotKnowHarmsNothing) {
  equipment::Items items;
  add(items, 1, unknown);
  add(items, 2, weapon, 1, 77);
  // A negative count is treated like none, so no record is kept. The unknown kind, in contrast,
  // still shows among the goods.
  add(items, 3, potion, -5);
  for (int value = 0; value < 9; ++value) items.mutable_items(0)->add_dwluadata(value);
  tell(items);
  EXPECT_THAT(kinds(PackageInfo.getBagGoodsList()), ElementsAre(unknown));
  EXPECT_THAT(kinds(PackageInfo.getBagNormalEquipList()), IsEmpty());
  EXPECT_FALSE(EquipInfo.getWearedEquipByPos(0));
  EXPECT_FALSE(PackageInfo.getItemBy64id(3));
  equipment::Refused refused;
  refused.set_message(123456789);
  tell(refused);
}

}  // namespace
