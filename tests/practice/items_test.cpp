// What the practice world answers when the player uses his items.
#include "state/items.h"
#include "player.h"

#include "base/per_login.h"
#include "client.h"
#include "practice/belongings.h"
#include "practice/deeds.h"
#include "practice/money.h"
#include "screens/items.h"
#include "screens/pavilion.h"
#include "state/activities.h"
#include "state/anniversary.h"
#include "state/boss_travel.h"
#include "state/bosses.h"
#include "state/compound.h"
#include "state/contests.h"
#include "state/cultivation.h"
#include "state/day_packs.h"
#include "state/diplomacy.h"
#include "state/dragon_tiger.h"
#include "state/equipment_suits.h"
#include "state/escort.h"
#include "state/floor_instances.h"
#include "state/friends.h"
#include "state/goals.h"
#include "state/golden_eggs.h"
#include "state/growth_total.h"
#include "state/king_break.h"
#include "state/known_items.h"
#include "state/lucky_star.h"
#include "state/merit_shop.h"
#include "state/mounts.h"
#include "state/pavilion.h"
#include "state/pk.h"
#include "state/potions.h"
#include "state/prayers.h"
#include "state/pumpkins.h"
#include "state/session.h"
#include "state/shop.h"
#include "state/sieges.h"
#include "state/spend_wheel.h"
#include "state/spring_mine.h"
#include "state/synthesis.h"
#include "state/team.h"
#include "state/treasure_hunt.h"
#include "state/treasure_lottery.h"
#include "state/weapon_souls.h"
#include "state/wishing_tree.h"
#include "state/world_cup.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// These are numbers of items. The mall counts its offers separately, so a rose is 801006 in the
// bag but 1007 when it is bought.
constexpr int pill = 702001, chest = 703001, stone = 801004, betterWeapon = 901006, rose = 801006;

// Enters the practice world before each test. The account outlives a login, so `comeAgain` can
// show what was really saved and what the client merely remembered.
class PracticeItems : public Client {
 protected:
  PracticeItems() { enterPracticeWorld(); }

  // Finds the first stack of this kind among goods and normal equipment; mounts' equipment, fight
  // souls and treasures aren't searched. Without a match the result has a count of 0 and no valid
  // id, so tests have to make sure that the item is there.
  static ItemRecord one(int baseId) {
    for (const Items& items : {PackageInfo.getBagGoodsList(), PackageInfo.getBagNormalEquipList()})
      for (const ItemRecord& item : items)
        if (item.dwBaseID == baseId) return item;
    return {.dwCount = 0};
  }
  static int count(int baseId) { return PackageInfo.getBagItemNumNotInBaiTan(baseId); }
  // Asks the pool on each call, so it also gives the right record after `comeAgain`.
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  // Leaves and ends the login before the map is cleared and the world entered anew. What the tests
  // read afterwards thus comes from the new login.
  void comeAgain() {
    leaveGame();
    endLogin();
    MapCls();
    enterPracticeWorld();
  }
};

// Builds on `Client` and not on `PracticeItems`, because the tables must be written before the
// practice world is entered.
TEST_F(Client, ANewcomerWearsWhatAnOperatorsTablesKnow) {
  writeTable("item_base", "编号,物品名称|szName,类型|dwType,最大叠加数量|dwMaxCount\n7,木剑,1,1\n8,铁剑,1,1\n9,神剑,1,1\n");
  // The three weapons demand levels 1, 60 and 900. Weapon 8 is expected, the strongest that he can
  // already wear: 7 is weaker, and 9 is out of reach.
  writeTable("item_equip",
             "编号,装备部位|nEquipPos,需求职业|nJob,需求等级|nNeedLev,铸造装备位,基础属性\n"
             "7,0,3,1,-1,5-10\n8,0,3,60,-1,5-20\n9,0,3,900,-1,5-90\n");
  enterPracticeWorld();
  const auto weapon = EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON);
  // Stops here if he wears nothing, since the next line dereferences the result.
  ASSERT_TRUE(weapon);
  EXPECT_EQ(weapon->dwBaseID, 8);
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(pill), 0) << "they don't know it";
}

TEST_F(PracticeItems, ANewcomerHasSomethingOfEveryKind) {
  for (const Items& items :
       {PackageInfo.getBagGoodsList(), PackageInfo.getBagNormalEquipList(), PackageInfo.getBagMountEquipList(),
        PackageInfo.getBagFightSoulEquipList(), PackageInfo.getBagTreasureList()}) {
    // Two at least in each of the five lists, so a list that has lost its kind of item is noticed
    // at once.
    EXPECT_GE(items.size(), 2u);
    for (const ItemRecord& item : items) EXPECT_NE(itemName(item), "") << item.dwBaseID;
  }
  EXPECT_FALSE(EquipInfo.getFragData().empty());
  EXPECT_TRUE(CheckISGodWeapon(*EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON)));
}

TEST_F(PracticeItems, PotionsAreUsedUpAndChestsHaveSomethingInThem) {
  const int pills = count(pill);
  PackageInfo.useItem(one(pill).i64ItemID, 3);
  pass(0.1f);
  EXPECT_EQ(count(pill), pills - 3);
  const std::int64_t gold = hero().dwGold;
  PackageInfo.useItem(one(chest).i64ItemID);
  pass(0.1f);
  // Three pills are gone by now, so any number above that has come out of the chest.
  EXPECT_GT(count(pill), pills - 3);
  EXPECT_GT(hero().dwGold, gold);
}

TEST_F(PracticeItems, WhatNeverExpiresIsStillGoodInManyYears) {
  // Still below 2,147,483,647, so the time itself fits into a signed 32-bit number.
  useTestClock(2'100'000'000);  // in 2036
  pass(1.5f);                   // until he has what the new day brings
  const int pills = count(pill);
  PackageInfo.useItem(one(pill).i64ItemID, 3);
  pass(0.1f);
  EXPECT_EQ(count(pill), pills - 3);
}

TEST_F(PracticeItems, OfManyPillsHeTakesAsManyAsHisLevelAllows) {
  const int allowed = innerPower.rules.row(0, innerPower.level())["资质丹使用数量"], taken = innerPower.level(pills);
  // Without room for at least one more pill the test would prove nothing.
  ASSERT_GT(allowed, taken);
  reward(*player, {{items::innerPowerAptitudePill, allowed + 1}});
  pass(0.1f);
  const int held = count(items::innerPowerAptitudePill);
  // The first attempt asks for more than is allowed and uses just the missing ones; the second
  // uses none. With 5 allowed and 2 taken he uses 3 of the 6 he asked for, and both rounds see the
  // same level and the same count.
  for (int attempts = 0; attempts < 2; ++attempts) {
    PackageInfo.useItem(one(items::innerPowerAptitudePill).i64ItemID, allowed + 1);
    pass(0.1f);
    EXPECT_EQ(innerPower.level(pills), allowed);
    EXPECT_EQ(count(items::innerPowerAptitudePill), held - (allowed - taken));
  }
}

TEST_F(PracticeItems, APotionRestoresWhatItPromises) {
  const double life = hero().dwMaxHP, mana = hero().dwMaxMP;
  const struct {
    int item;
    const char* promise;
    // What he should have after the potion, not what it adds; as he starts with next to nothing,
    // the two are nearly equal.
    double life, mana;
  } potions[] = {{702001, "恢复生命3000点", 3000, 0},    {702002, "恢复生命20000点", 20'000, 0},
                 {702003, "恢复全部生命", life, 0},      {702011, "恢复法力1500点", 0, 1500},
                 {702012, "恢复法力10000点", 0, 10'000}, {702021, "恢复生命与法力各一半", life / 2, mana / 2}};
  for (const PotionKind kind : potionKinds) choosePotion(kind, 0);  // he drinks no other potions by himself
  for (const auto& potion : potions) {
    reward(*player, {{potion.item, 1}});
    // `restore` takes differences, so this leaves him with 1 life and no mana. With 0 life he
    // would be dead and couldn't drink.
    player->restore(1 - hero().nNowHp, -hero().nNowMp);
    pass(0.1f);
    // Opens the item's window to compare the promise in its text with the effect measured below.
    PushUI(UI_BagItem_GainAllBysItem(one(potion.item)));
    EXPECT_TRUE(reads(potion.promise));
    CloseUI_BagItem_GainAll();
    PackageInfo.useItem(one(potion.item).i64ItemID);
    pass(0.1f);
    // No potion can lift him above his maximum, hence the `min`. The margin of 2 covers the 1 life
    // he started with.
    EXPECT_NEAR(hero().nNowHp, std::min(potion.life, life), 2) << potion.promise;
    EXPECT_NEAR(hero().nNowMp, std::min(potion.mana, mana), 0.02 * mana) << potion.promise;
  }
  constexpr int best = 702003, itsLevel = 10;
  reward(*player, {{best, 1}});
  // One level below what the potion demands, so the refusal is due to the level alone.
  player->character.level = itsLevel - 1;
  PackageInfo.useItem(one(best).i64ItemID);
  pass(0.1f);
  EXPECT_TRUE(reads("等级不足，无法使用"));
}

TEST_F(PracticeItems, WhatIsWornMakesTheHeroStronger) {
  // Changing one piece can complete or break a suit, so this part doesn't follow from the two
  // weapons. It is subtracted on both sides of the comparisons below.
  const auto enlivened = [] {  // the part that depends on all worn pieces: suits and weapon souls
    const Items worn = EquipInfo.getWearedEquipNoTreasure();
    return calculateAttackByAttrs(suitAttributes(worn)) +
           calculateAttackByAttrs(totalOf(weaponSouls, levelsOf, hero().job, worn));
  };
  const std::int64_t power = hero().nFighting - enlivened();  // without that part
  // Both records are copied before the change, because their ids and strengths are needed after
  // the weapons have changed places.
  const ItemRecord before = *EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON), better = one(betterWeapon);
  SendMsg_3_6(better.i64ItemID, LocationType::EQUIP);
  pass(0.1f);
  EXPECT_EQ(EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON)->i64ItemID, better.i64ItemID);
  EXPECT_TRUE(PackageInfo.getBagItemBy64id(before.i64ItemID));
  // With a power of 1000, an old weapon of 200 and a better one of 350 he should have 1150, and
  // 800 once he wears none.
  EXPECT_EQ(hero().nFighting - enlivened(), power + EquipInfo.getEquipAttack(better) - EquipInfo.getEquipAttack(before));
  takeOff(better.i64ItemID);
  pass(0.1f);
  EXPECT_FALSE(EquipInfo.getWearedEquipByPos(EQUIP_POS_WEAPON));
  EXPECT_EQ(hero().nFighting - enlivened(), power - EquipInfo.getEquipAttack(before));
}

TEST_F(PracticeItems, WhatWasSoldCanBeHadBack) {
  std::vector<SoldItem> sold;
  // Replaces `sold` whenever the list is told again, so the same variable shows the state after
  // the sale and after the purchase back.
  const Listening listening = soldItemsTold.listen([&](const std::vector<SoldItem>& items) { sold = items; });
  const std::int64_t gold = hero().dwGold;
  const ItemRecord stones = one(stone), pills = one(pill);
  for (const ItemRecord& item : {stones, pills}) SendMsg_4_13(item.i64ItemID);
  // Asks for the list of sold items, which the checks below need.
  Send_Msg_4_27();
  pass(0.1f);
  EXPECT_EQ(count(stone), 0);
  // Stops the test if the list is shorter, since two entries are read next.
  ASSERT_EQ(sold.size(), 2u);
  EXPECT_EQ(hero().dwGold, gold + sold[0].salePrice + sold[1].salePrice);
  EXPECT_EQ(sold[0].m_Item, stones);

  // The number is the place in the list, and the stones were sold first.
  Send_Msg_4_25(0);
  pass(0.1f);
  // Compares whole records, so the stack must return with the same id and not as a new one of the
  // same kind.
  EXPECT_EQ(one(stone), stones);
  ASSERT_EQ(sold.size(), 1u);
  // Now only the pills are in the list, so he has his old gold and their price.
  EXPECT_EQ(hero().dwGold, gold + sold[0].salePrice);
}

TEST_F(PracticeItems, TheMallSellsToThoseWhoCanPay) {
  constexpr int roses = 1007, elixirs = 1005;
  const std::int64_t ingots = hero().dwZhuGold, spent = spendWheel->nCostYB;
  const int before = count(rose);
  // The limit grows with the VIP level. The test needs it to be from 24 to 26: 24 roses must be
  // allowed, and 3 more refused.
  EXPECT_EQ(ShopInfo->goodList[roses].nClientAllTimes, 20 + hero().VIPLevel);
  SendMsg_4_19(roses, 24);
  pass(0.1f);
  EXPECT_EQ(count(rose), before + 24);
  // A rose costs 20 ingots, so 480 are gone, and the spending wheel has to count the same sum.
  EXPECT_EQ(hero().dwZhuGold, ingots - 24 * 20);
  EXPECT_EQ(spendWheel->nCostYB, spent + 24 * 20);
  // `nStock` counts what he has bought, not what is left.
  EXPECT_EQ(ShopInfo->goodList[roses].nStock, 24);
  SendMsg_4_19(roses, 3);
  pass(0.1f);
  EXPECT_TRUE(reads("已达到购买上限"));
  SendMsg_4_19(elixirs, 9000);
  pass(0.1f);
  EXPECT_TRUE(reads("元宝不足"));
  // Neither refusal, for the limit or for the missing ingots, has cost him anything.
  EXPECT_EQ(hero().dwZhuGold, ingots - 24 * 20);
}

// Other features also save their data in the character. A refusal must not change it.
TEST_F(PracticeItems, ARefusalChangesNothingButWhatWasAskedFor) {
  constexpr int monsters = 101, wolf = 30001, ofMages = 901106;
  const auto& character = practiceAccounts()["visitor"].characters.begin()->second;
  // A copy, not a reference; otherwise it would change along with the character and the comparison
  // would always hold.
  const auto kept = character.grown;
  const int slain = goals->reached[monsters];
  // The same character as above, this time open to changes. The constant reference is for reading.
  PracticeCharacter& changed = practiceAccounts()["visitor"].characters.begin()->second;
  // Gives him a weapon of another job: 901006 if his job is 1, else 901106.
  give(changed, {changed.job == 1 ? ofMages - 100 : ofMages});
  std::int64_t staff = 0;
  // The message needs the id of this very piece, which is the key in `items`.
  for (const auto& [id, item] : changed.items)
    if (item.dwBaseID == (changed.job == 1 ? ofMages - 100 : ofMages)) staff = id;
  SendMsg_3_6(staff, LocationType::EQUIP);
  pass(0.1f);
  EXPECT_TRUE(reads("职业不符"));
  EXPECT_EQ(character.grown, kept);
  // The counterpart to the refusal: a kill must raise the goal by one in the client and in the
  // saved character alike.
  player->slays(wolf);
  pass(0.1f);
  EXPECT_EQ(goals->reached[monsters], slain + 1);
  EXPECT_EQ(character.grown.at("goals").at(monsters), slain + 1);
}

TEST_F(PracticeItems, WhoIsShortOfSomethingIsToldOfWhat) {
  // Each purse is short of one kind of money and has plenty of the other, so the message must name
  // the one that is missing.
  constexpr struct {
    std::int64_t gold, ingots;
    const char* says;
  } purses[] = {{0, 1'000'000, "金币不足"}, {1'000'000'000, 0, "元宝不足"}};
  PracticeCharacter& character = practiceAccounts()["visitor"].characters.begin()->second;
  for (const auto& [gold, ingots, says] : purses) {
    character.gold = gold;
    character.ingots = ingots;
    EXPECT_FALSE(spend(*player, {{701001, 5}, {701002, 5}}));
    pass(0.1f);
    EXPECT_TRUE(reads(says));
    // Payment is all or nothing. The money he does have must not be taken when the other part
    // can't be paid.
    EXPECT_EQ(character.gold, gold);
    EXPECT_EQ(character.ingots, ingots);
  }
  EXPECT_FALSE(spend(*player, {{rose, 100'000}}));
  pass(0.1f);
  EXPECT_TRUE(reads("所需材料不足"));
}

TEST_F(PracticeItems, AFullBagLosesNothing) {
  constexpr int pills = 1001;
  PracticeCharacter& character = practiceAccounts()["visitor"].characters.begin()->second;
  // Money must not be what stops him, since the test is about room in the bag.
  character.gold = 1'000'000'000;
  // Up to 100,000 pills, far more than the bag is expected to hold, so that one of the purchases
  // is refused.
  for (int times = 0; times < 20; ++times) {
    SendMsg_4_19(pills, 5000);
    pass(0.1f);
  }
  pass(0.1f);
  EXPECT_TRUE(reads("背包已满"));
  EXPECT_LE(PackageInfo.getBagUsedGridNum(), PackageInfo.getOpenGridNum(PackageType::Bag));
  const std::int64_t gold = hero().dwGold;
  SendMsg_4_19(pills, 5000);
  pass(0.1f);
  // Compares the saved gold with what the client showed before the purchase, so a payment without
  // goods would be noticed on either side.
  EXPECT_EQ(character.gold, gold);
}

TEST_F(PracticeItems, NobodyPaysForWhatHeCantGet) {
  constexpr int dew = 702021, largePill = 702002, fragment = 909001, giftBox = 703101, discounts = 404, soldOut = 6;
  for (const PotionKind kind : potionKinds) choosePotion(kind, 0);  // he drinks nothing by himself
  PracticeCharacter& character = player->character;
  // Empties the bag but leaves what he wears, then gives a hundred of each material that the cases
  // below use up.
  const auto onlyHasMaterials = [&character] {
    std::erase_if(character.items, [](const auto& item) { return item.second.btLocation == LocationType::BAG; });
    for (const int material : {fragment, giftBox, pill}) give(character, {material, 100});
  };
  const auto hasAFullBag = [&] {
    onlyHasMaterials();
    // The three materials fill one cell each, and the axes fill the rest. With 100 cells that
    // makes 97 axes.
    give(character, {items::mountainAxe, character.slots[1] - 3});
  };
  const struct {
    const char* what;
    // `prepare` creates the situation in which the request has to fail, and `ask` sends it. For
    // the first three entries with a repeated or late request, the state is the obstacle; in the
    // later ones it is the full bag.
    std::function<void()> prepare, ask;
  } cases[] = {
      {"a potion that comes too late", [] { player->restore(-player->hero.nnowhp(), 0); },
       [] { PackageInfo.useItem(one(dew).i64ItemID); }},
      {"the way to where he is", [] { SendMsg_2_46(1, illusionBoss); }, [] { SendMsg_2_46(1, illusionBoss); }},
      {"the boss that he fights", [] { send_msg_20_3(IST_BOSSFORBID); }, [] { send_msg_20_3(IST_BOSSFORBID); }},
      {"a treasure without further rounds", [] {}, [] { send_msg_2_161(soldOut, 1); }},
      {"a composition", hasAFullBag, [] { composeItem(fragment); }},
      {"several at once", hasAFullBag, [] { SendMsg_4_24(pill, 2); }},
      {"a choice", hasAFullBag, [] { send_msg_3_21(giftBox, 1, 1); }},
      {"an offer", hasAFullBag, [] { send_msg_28_18(discounts, 3); }},
      {"goods for merit", hasAFullBag, [] { SendMsg_3_61(largePill, 1, 1); }},
  };
  for (const auto& [what, prepare, ask] : cases) {
    SCOPED_TRACE(what);
    prepare();
    // Lets the preparation take its full effect, including its own costs, before anything is
    // counted.
    pass(1);
    // Notes money, resources and items under their numbers, so that `held` can look up any of them
    // afterwards.
    std::map<int, std::int64_t> before = {{gold, character.gold}, {ingots, character.ingots}};
    before.insert(character.resources.begin(), character.resources.end());
    for (const auto& [id, item] : character.items) before[item.dwBaseID] = held(character, item.dwBaseID);
    ask();
    pass(0.2f);
    // He may have gained something, but nothing may have become less.
    for (const auto& [item, count] : before) EXPECT_GE(held(character, item), count) << item;
    EXPECT_LE(PackageInfo.getBagUsedGridNum(), PackageInfo.getOpenGridNum(PackageType::Bag));
    // The first case leaves him dead, which would disturb the others.
    player->restore(player->hero.dwmaxhp(), 0);
  }
  onlyHasMaterials();
  composeItem(fragment);
  pass(0.2f);
  // The same composition succeeds with an emptier bag and uses 50 of the 100 fragments. This shows
  // that it was the lack of room that stopped it above.
  EXPECT_EQ(held(character, fragment), 50) << "there is room again";

  constexpr int roses = 1007;
  hasAFullBag();
  // A dead hero with a full bag buys a rose and uses it at once, which is what the third argument
  // asks for. That he lives again proves that it never had to go through the bag.
  player->restore(-player->hero.nnowhp(), 0);
  SendMsg_4_19(roses, 1, true);
  pass(0.2f);
  EXPECT_TRUE(hero().alive()) << "what he uses at once needs no room";
}

TEST_F(PracticeItems, AFullBagKeepsNothingFromHimThatHeHasEarnedOrDrawn) {
  constexpr int ore = 804501, ores = 20, forTheLogin = 1601;
  PracticeCharacter& character = player->character;
  std::erase_if(character.items, [](const auto& item) { return item.second.btLocation == LocationType::BAG; });
  // The twenty ores share one cell and the axes take all the others, so there is no free cell when
  // he claims and opens.
  reward(*player, {{ore, ores}, {items::mountainAxe, character.slots[1] - 1}});
  pass(0.1f);
  const std::int64_t gold = character.gold;
  send_msg_28_18(forTheLogin, 1);
  for (int opened = 0; opened < ores; ++opened) {
    // Looks up the ore anew for each message, as the stack shrinks from one to the next.
    send_msg_stSpringMineIdentify(one(ore).i64ItemID);
    pass(0.1f);
  }
  EXPECT_GT(character.gold, gold) << "he can't claim it tomorrow";
  EXPECT_EQ(held(character, ore), 0) << "he can't refuse what he finds, and try again";
}

TEST_F(PracticeItems, AMistypedRewardDoesntEndTheConnection) {
  constexpr int unknown = 799999;
  // The number is in no table, which leaves the stack without a known size or name. It has to
  // arrive nevertheless.
  reward(*player, {{unknown, 50'000}});
  pass(0.1f);
  EXPECT_GT(count(unknown), 0);
}

TEST_F(PracticeItems, WhatWasDoneTodayIsKeptUntilTomorrow) {
  constexpr int roses = 1007, personal = 30327, sweep = 2;
  SendMsg_4_19(roses, 18);
  send_msg_2_41(personal, sweep);
  pass(0.1f);
  comeAgain();
  EXPECT_EQ(ShopInfo->goodList[roses].nStock, 18);
  EXPECT_GT(BossInfo->states[personal].comesAt, runTime());
  // A day after the time at which the test clock starts.
  useTestClock(1'800'000'000 + 24 * 60 * 60);
  comeAgain();
  // The count of the day is back to 0, although the same character logged in.
  EXPECT_EQ(ShopInfo->goodList[roses].nStock, 0);
}

// One thing that can be drawn or bought, and a number that changes with it. Both are plain
// function pointers, so the lambdas in the lists can't capture anything.
struct Offer {
  const char* name;
  void (*take)();
  int (*state)();
};

// A player who logs in again finds his draws as they were, and gets nothing a second time.
TEST_F(PracticeItems, DrawsGoOnWhereTheyWereLeft) {
  const Offer draws[] = {{"wishing tree", [] { send_msg_2_182(true); }, [] { return wishingTree->nTimes; }},
                         {"king's breakthrough", [] { send_msg_2_200(Tries::ten); }, [] { return kingBreak->nTicktNum; }},
                         {"lucky star", [] { send_msg_2_158(0); }, [] { return luckyStar->lefttimes; }},
                         {"golden eggs", [] { send_msg_2_124(3, 0); }, [] { return goldenEggs->tiers[3].prize.itemid; }},
                         {"football", [] { send_msg_28_109(1, 0xff, 1); }, [] { return worldCup->uWorldCupBetOnChampion; }}};
  // These states are sent on request, so they have to be asked for before the first reading and
  // again after each login.
  const auto ask = [] {
    send_msg_2_159();
    send_msg_28_107();
    pass(0.1f);
  };
  ask();
  std::vector<int> left;
  for (const auto& [name, take, state] : draws) {
    const int before = state();
    take();
    pass(0.1f);
    left.push_back(state());
    // If taking changed nothing, the comparison after the login would pass without proving
    // anything.
    EXPECT_NE(left.back(), before) << name;
  }
  comeAgain();
  ask();
  // `left` has the order of `draws`, so the index joins the two.
  for (std::size_t i = 0; i < left.size(); ++i) EXPECT_EQ(draws[i].state(), left[i]) << draws[i].name;
}

TEST_F(PracticeItems, OffersOfADayComeAgainTomorrow) {
  // Static, because the lambdas below become function pointers and may use only names that need no
  // capture.
  static const auto limited = [] {
    // The first goods with a daily limit; others would have no count to start over.
    for (const TableRow row : mydb_xunbaojifenshop_tbl)
      if (row["每日次数"]) return row;
    return TableRow();
  };
  static const auto pack = [] { return *mydb_xianshizhigou_tbl.begin(); };
  const Offer offers[] = {
      {"goods for points", [] { send_msg_2_128(limited().key(), 1); }, [] { return (*pointsExchanged)[limited().key()]; }},
      {"pack of the day",
       [] {
         // The payment is announced first, so that the message after it is about a pack that he is
         // paying for.
         paymentWanted({pack()["关联编号"], pack()["金额"], pack()["充值类型"]});
         send_msg_28_125(pack()["档位"]);
       },
       [] { return LimitTreasureInfo->infos[pack()["档位"]].buynum; }},
      {"dragon and tiger", [] { send_msg_2_191(); }, [] { return dragonTiger->nDragonTicket; }},
      {"prayer", [] { Send_Msg_2_193(); }, [] { return newYearPrayer->nDiscount; }},
      {"time online", [] { exchangeOnlineTime(); }, [] { return anniversaryPoints->dayscore; }},
      {"pumpkins", [] { send_msg_2_150(1, 1); }, [] { return pumpkins->times; }}};
  const auto ask = [] {
    Send_Msg_2_197();
    send_msg_2_149();
    pass(0.1f);
  };
  // Enough points that the exchange can't fail for want of them.
  reward(*player, {{huntingPoints, 100'000}});
  ask();
  // `fresh` is the state before taking and `taken` the one after. A new login on the same day must
  // show `taken`, the next day `fresh`.
  std::vector<int> fresh, taken;
  for (const auto& [name, take, state] : offers) {
    fresh.push_back(state());
    take();
    pass(0.1f);
    taken.push_back(state());
    EXPECT_NE(taken.back(), fresh.back()) << name;
  }
  comeAgain();
  ask();
  for (std::size_t i = 0; i < taken.size(); ++i) EXPECT_EQ(offers[i].state(), taken[i]) << offers[i].name;
  useTestClock(1'800'000'000 + 24 * 60 * 60);
  comeAgain();
  ask();
  for (std::size_t i = 0; i < fresh.size(); ++i) EXPECT_EQ(offers[i].state(), fresh[i]) << offers[i].name;
}

TEST_F(PracticeItems, SoIsWhatWasDoneAmongOthers) {
  constexpr int foe = 103, friendly = 902;
  // Exactly one entry, so a guild that was saved twice would be noticed too.
  const auto isFoe = [foe] { return std::ranges::count(ClanDiplomacyInfo->info, foe, &ClanDiplomacyEntry::nClanID) == 1; };
  ASSERT_FALSE(isFoe());
  // The two flags have opposite senses: `bPrize` is set while the reward can still be claimed,
  // `paid` once the salary has been.
  ASSERT_TRUE(OneVOneInfo->bPrize);
  g_sendMsgAddFriend(blackList, "青丘月", friendly);
  send_msg_6_94(foe, GuildRelation::AGAINST);
  claimSeasonReward();
  claimSiegeSalary();
  startEscort();
  pass(0.2f);
  comeAgain();
  EXPECT_TRUE(FriendInfo->isIn(blackList, "青丘月"));
  EXPECT_FALSE(FriendInfo->isIn(friendsList, "青丘月"));
  EXPECT_TRUE(isFoe());
  EXPECT_FALSE(OneVOneInfo->bPrize);
  EXPECT_TRUE((*royalCity)->paid);
  // One of the three escorts of the day is used up, and it is still under way after the login.
  EXPECT_EQ(escorts->escortsLeft, 2);
  EXPECT_TRUE(escorts->isOnItsWay());

  useTestClock(1'800'000'000 + 24 * 60 * 60);
  comeAgain();
  // The next day separates two kinds of state: enmity and the season's reward stay as they were,
  // while salary and escorts start over.
  EXPECT_TRUE(isFoe());
  EXPECT_FALSE(OneVOneInfo->bPrize) << "the season's reward is claimed once";
  EXPECT_FALSE((*royalCity)->paid);
  EXPECT_EQ(escorts->escortsLeft, 3);
}

TEST_F(PracticeItems, SoIsWhatHeWasInTheMiddleOf) {
  changePkMode(4);
  g_AtcionUpDownHorse();
  g_sendMsg_CreateTeam_5_1();
  PushUI(UI_DefendSword());
  pass(0.2f);
  tap("创建房间");
  pass(6);  // until another player wants to join
  ASSERT_EQ(TeamInfo->applyList.size(), 1u);
  const int mount = hero().rideid;
  // On foot this would be 0, and the comparison after the login would prove nothing.
  ASSERT_GT(mount, 0);
  comeAgain();
  EXPECT_EQ(hero().pkMode, 4);
  EXPECT_EQ(hero().rideid, mount);
  EXPECT_TRUE(isInTeam());
  EXPECT_EQ(TeamInfo->applyList.size(), 1u);
  EXPECT_TRUE(DefendSwordInfo->isIamMaster());
}

TEST_F(PracticeItems, AreKept) {
  SendMsg_4_13(one(stone).i64ItemID);
  pass(0.1f);
  // Read after the sale, so it includes the price of the stones.
  const std::int64_t gold = hero().dwGold;
  const int pills = count(pill);
  comeAgain();
  EXPECT_EQ(count(stone), 0);
  EXPECT_EQ(count(pill), pills);
  EXPECT_EQ(hero().dwGold, gold);
}

TEST_F(PracticeItems, AChestThatStaysShutCountsAsNothing) {
  constexpr int withAPiece = items::goldenChest;
  PracticeCharacter& character = player->character;
  reward(*player, {{withAPiece, 3}});
  pass(0.1f);
  // Counts today's openings under the item's name, which is how deeds are recorded.
  const auto opened = [&character] { return deedsSince(today(), character, itemName(withAPiece)); };
  // With no cells at all the bag is full, whatever is in it. The old number is kept for the second
  // attempt.
  const int slots = std::exchange(character.slots[1], 0), held = count(withAPiece);
  PackageInfo.useItem(one(withAPiece).i64ItemID);
  pass(0.1f);
  EXPECT_TRUE(reads("背包已满"));
  EXPECT_EQ(count(withAPiece), held);
  EXPECT_EQ(opened(), 0);
  // With his cells back, the same chest opens, and now it is used up and counted once.
  character.slots[1] = slots;
  PackageInfo.useItem(one(withAPiece).i64ItemID);
  pass(0.1f);
  EXPECT_EQ(count(withAPiece), held - 1);
  EXPECT_EQ(opened(), 1);
}

}  // namespace
