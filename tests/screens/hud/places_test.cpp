/*
 * Plays the quick potion, the horn, the experience bubble, the map tip and the globe as a player
 * would, and checks what each does to the bag, the hero and the screen. A test taps a widget by
 * its tag, lets game time pass, and compares the bag or the visible widgets with what it noted
 * before. Server messages are imitated through player->reply, and handlers given to player->on
 * record what the client asks for. Tests that need tables of their own write them before they
 * enter the world.
 */
#include "base/hud_icons.h"
#include "base/notices.h"
#include "base/server_clock.h"
#include "client.h"
#include "player.h"
#include "proto/equipment.pb.h"
#include "screens/bag.h"
#include "screens/hud.h"
#include "state/items.h"
#include "state/potions.h"
#include "state/skills.h"
#include "state/travel.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag potion = "potion", horn = "horn", bubble = "bubble", mapTip = "map tip";

// The constructor enters the world at once, so a test that must write tables first builds on
// Client instead.
struct Places : Client {
  Places() { enterPracticeWorld(); }
  static int held(int item) { return PackageInfo.getBagItemNumNotInBaiTan(item); }
};

TEST_F(Places, AQuickPotionIsDrunkOnceInAWhile) {
  constexpr int spring = 702021;
  const int count = held(spring);
  // No time passes between the two taps, so the second must find the potion resting: the count
  // falls by one, not by two.
  for (int taps = 0; taps < 2; ++taps) tap(potion);
  pass(0.3f);
  EXPECT_EQ(held(spring), count - 1);
  pass(12);
  tap(potion);
  pass(0.3f);
  EXPECT_EQ(held(spring), count - 2);
  pass(12);
  // The drink from the bag must start the same rest: it takes the third potion, and the tap that
  // follows takes none.
  for (const ItemRecord& item : PackageInfo.getBagList())
    if (item.dwBaseID == spring) PackageInfo.useItem(item.i64ItemID);  // uses it like from the bag
  pass(0.3f);
  tap(potion);
  pass(0.3f);
  EXPECT_EQ(held(spring), count - 3) << "he has just drunk";
}

TEST_F(Places, WhileQuickPotionsRestHeDrinksNoneByHimself) {
  constexpr int spring = 702021;
  // Life and mana share one item and the other kinds get none, so a single drink can serve both
  // needs.
  for (const PotionKind kind : potionKinds) choosePotion(kind, kind == instantLife || kind == instantMana ? spring : 0);
  const int count = held(spring);
  tap(potion);
  // The waits add up to 11 seconds after the tap, and he must drink nothing in them; the 3 seconds
  // after the loop bring the next drink.
  for (const float seconds : {1.f, 5.f, 5.f}) {
    // A negative amount takes away half of what he has left, so he is in need in each round but
    // doesn't reach zero.
    player->restore(-PlayerPool.getHero()->nNowHp / 2, -PlayerPool.getHero()->nNowMp / 2);
    pass(seconds);
    EXPECT_EQ(held(spring), count - 1);
  }
  pass(3);
  EXPECT_EQ(held(spring), count - 2) << "one for life and mana";
}

TEST_F(Places, OnlyADrinkKeepsHimFromTheNextOne) {
  constexpr int spring = 702021, single = 987654;
  // A potion that leaves the bag without being drunk lowers the count too, but it must not start
  // the rest: the tap below still has to work.
  for (const int count : {1, 0}) {  // the item appears and disappears
    equipment::Items items;
    equipment::Item& item = *items.add_items();
    item.set_i64itemid(single);
    item.set_dwbaseid(spring);
    item.set_dwcount(count);
    item.set_btlocation(2);
    player->reply(items);
    pass(0.3f);
  }
  const int count = held(spring);
  tap(potion);
  pass(0.3f);
  EXPECT_EQ(held(spring), count - 1);
  pass(12);
  // Two are used at once, so with the tapped one the count is down by three, and the last tap adds
  // nothing.
  PackageInfo.useItem(PackageInfo.getUsable(spring)[0].i64ItemID, 2);
  pass(0.3f);
  tap(potion);
  pass(0.3f);
  EXPECT_EQ(held(spring), count - 3) << "he has just drunk";
}

TEST_F(Client, AfterTheLastPotionTheNextKindWaitsAsWell) {
  // Both items are quick potions of the same type; 2 has the higher quality and so must go first.
  writeTable(
      "item_base",
      "编号,类型|dwType,最大叠加数量|dwMaxCount,快捷药物,物品CD|dwItemCD,道具阶数|nQuality\n1,2,9,1,9000,1\n2,2,9,1,9000,2\n");
  enterPracticeWorld();
  equipment::Items bag;
  bag.set_all(true);
  for (const int kind : {1, 2}) {
    equipment::Item& item = *bag.add_items();
    item.set_i64itemid(kind);
    item.set_dwbaseid(kind);
    item.set_dwcount(1);
    item.set_btlocation(2);
  }
  player->reply(bag);
  pass(0.1f);
  std::vector<std::int64_t> used;
  // Plays the server: the answer names the used stack without a count, which takes it out of the
  // bag, so the next tap has to choose the other kind.
  player->on<equipment::UseItem>([&](const auto& use) {
    used.push_back(use.i64itemid());
    equipment::Items gone;
    gone.add_items()->set_i64itemid(use.i64itemid());
    player->reply(gone);
  });
  // The taps come 0, 1 and 10 seconds after the first drink. The one at 1 second must do nothing
  // although the other kind is untouched, and the one at 10 seconds drinks item 1.
  for (const float wait : {1.f, 9.f, 1.f}) {
    tap(potion);
    pass(wait);
  }
  EXPECT_THAT(used, testing::ElementsAre(2, 1));
}

TEST_F(Client, TheQuickPotionIsTheBestThatHeMayDrink) {
  writeTable("item_base", "编号,类型|dwType,最大叠加数量|dwMaxCount,快捷药物,道具阶数|nQuality\n1,2,9,1,1\n2,2,9,1,2\n");
  writeTable("medicine", "编号,使用等级|Usegrade\n1,1\n2,90\n");
  enterPracticeWorld();
  equipment::Items bag;
  bag.set_all(true);
  for (const int stack : {1, 2, 3}) {
    equipment::Item& item = *bag.add_items();
    item.set_i64itemid(stack);
    // Stacks 1, 2 and 3 hold items 1, 2 and 2, so the better potion lies there twice, once expired
    // and once good.
    item.set_dwbaseid(std::min(stack, 2));
    item.set_dwcount(5);
    item.set_btlocation(2);
    if (stack == 2) item.add_dwluadata(1);  // the second stack has expired
  }
  player->reply(bag);
  std::int64_t used = 0;
  player->on<equipment::UseItem>([&](const auto& use) { used = use.i64itemid(); });
  // At level 85 item 2 is still locked by its grade of 90, which leaves stack 1. At 90 it is
  // allowed, and stack 3 wins because stack 2 has expired.
  for (const auto& [level, best] : {std::pair(85, 1), {90, 3}}) {
    logic::HeroRecord grown;
    grown.set_dwlevel(level);
    player->reply(grown);
    pass(6);
    tap(potion);
    pass(0.1f);
    EXPECT_EQ(used, best) << level;
  }
}

TEST_F(Places, GiveWhatTheirMapAllows) {
  EXPECT_FALSE(shows(horn));
  EXPECT_FALSE(shows(bubble));
  travelToMap(1005);
  pass(2);
  ASSERT_EQ(Map_GetNowMapData().MapID, 1005);
  EXPECT_TRUE(shows(horn));
  EXPECT_TRUE(shows(mapTip));
  const std::int64_t experience = PlayerPool.getHero()->i64NowExp;
  // The table holds the single rate, and the panel must tell the doubled one, as its multiplier is
  // 2.
  const std::int64_t rate = 2 * exp_table_index(PlayerPool.getHero()->dwLevel, 0)["泡点经验"].integer();
  tap(bubble);
  EXPECT_TRUE(reads("当前倍数:2倍"));
  EXPECT_TRUE(reads("当前速率:" + std::to_string(rate) + "/5s"));
  // Six seconds hold one payment of the 5-second rhythm and not a second one, so exactly one rate
  // is added.
  pass(6);
  EXPECT_EQ(PlayerPool.getHero()->i64NowExp, experience + rate);
  tap(bubble);
  EXPECT_FALSE(reads("当前倍数:2倍"));
  pass(0.5f);
  tap(bubble);
  tap(2002);
  EXPECT_FALSE(reads("当前倍数:2倍"));
  EXPECT_TRUE(soon(5, [] { return skillInSlot(2)->coolDown() > 0; })) << "he can fight while he reads";
  pass(15);
  EXPECT_FALSE(shows(mapTip));
  // Entering the map he is already on must not bring back a tip that has run out.
  enterMap(1005, PlayerPool.getHero()->logicPos);
  EXPECT_FALSE(shows(mapTip)) << "he has been there all the time";
}

TEST_F(Places, TheTipOfAMapDoesNotFlashBeforeAnNpcSpeaks) {
  travelToMap(1005);
  pass(0.1f);
  arrive();
  PushUI(findScreen("MissionNPC")->openSample());
  // Sixty frames make one second; each is checked by itself, because a tip that shows for a single
  // frame would escape a longer wait.
  for (int frame = 0; frame < 60; ++frame) {
    ASSERT_FALSE(shows(mapTip)) << frame;
    passFrame(1 / 60.f);
  }
  findScreen("MissionNPC")->close();
  pass(0.3f);
  EXPECT_TRUE(shows(mapTip));
}

TEST_F(Places, TheHornThatHasntExpiredIsBlown) {
  travelToMap(1005);
  pass(2);
  constexpr int summons = 703201;
  constexpr std::int64_t expired = 1, good = 2;
  // Builds the message for one horn; the first value of its extra data is the moment at which it
  // expires.
  const auto lastsUntil = [](std::int64_t horn, double moment) {
    equipment::Items bag;
    equipment::Item& item = *bag.add_items();
    item.set_i64itemid(horn);
    item.set_dwbaseid(summons);
    item.set_dwcount(1);
    item.set_btlocation(2);
    item.add_dwluadata(static_cast<std::int64_t>(moment));
    return bag;
  };
  // The horns he owns already are made to expire as well, so that only the good one below can be
  // blown.
  for (const ItemRecord& item : PackageInfo.getBagList())
    if (item.dwBaseID == summons) player->reply(lastsUntil(item.i64ItemID, 1));
  player->reply(lastsUntil(expired, 1));
  player->reply(lastsUntil(good, server.clock() + 5));
  pass(0.3f);
  std::vector<std::int64_t> used;
  player->on<equipment::UseItem>([&](const auto& use) { used.push_back(use.i64itemid()); });
  tap(horn);
  // The good horn had 5 seconds left, and 6.3 have passed by the next tap, so that tap must send
  // nothing.
  pass(6);
  EXPECT_THAT(used, testing::ElementsAre(good));
  tap(horn);
  pass(0.3f);
  EXPECT_EQ(used.size(), 1u);
  EXPECT_FALSE(shows(horn)) << "the last one has expired meanwhile";
}

TEST_F(Places, ADoubleTapBlowsOneHorn) {
  constexpr int summons = 703201;
  travelToMap(1005);
  pass(2);
  const int horns = held(summons);
  tap(horn);
  pass(0.3f);
  touch(shown(horn)->screenPoint(shown(horn)->centre()));
  pass(1);
  EXPECT_EQ(held(summons), horns - 1);
}

TEST_F(Places, TheMapsWordsStayWhateverHeGains) {
  travelToMap(1005);
  pass(2);
  const auto placeOf = [](const Node& node) {
    const Vec2 corner = node.screenPoint({0, 0});
    return Rect{corner.x, corner.y, node.size().width, node.size().height};
  };
  // Counts the seconds in which gains were on the screen. Without the check after the loop, the
  // test would also pass if no gain ever appeared.
  int told = 0;
  for (int second = 0; second < 14; ++second) {
    HeroRecord& hero = *PlayerPool.getHero();
    // The record is changed directly, so heroChanged has to announce it before the gain can be
    // shown.
    hero.i64NowExp += 10'000'000;
    heroChanged();
    pass(1);
    ASSERT_TRUE(shows(mapTip)) << second;
    const Node& gains = *G_NoticeLayer().childNamed("gains");
    if (gains.children().empty()) continue;
    ++told;
    EXPECT_FALSE(meet(placeOf(gains), placeOf(*shown(mapTip)))) << second;
  }
  EXPECT_GT(told, 10);
  // A page hides the tip without ending it: it is back some 16.6 seconds after the travel and gone
  // 5 seconds later.
  PushUI(UI_BagAll());
  pass(0.3f);
  EXPECT_FALSE(shows(mapTip));
  findScreen("BagAll")->close();
  pass(0.3f);
  EXPECT_TRUE(shows(mapTip));
  pass(5);
  EXPECT_FALSE(shows(mapTip));
}

TEST_F(Places, TheGlobeClearsTheScreen) {
  constexpr Tag globe = "globe", bag = "bag", topIcons = "icons", switchButton = "switch";
  constexpr int operations = HudIcon::operations;
  // The icon is switched on first, so that its absence later can only come from the globe.
  SortUI3_FunionIcon(operations, true);
  ASSERT_TRUE(shows(operations));
  const NodeRef button = shown(bag);
  const float up = button->screenPoint({0, 0}).y;
  tap(globe);
  pass(1);
  EXPECT_LT(button->screenPoint({0, 0}).y, up - 100);
  EXPECT_FALSE(shows(topIcons));
  EXPECT_FALSE(shows(operations));
  // The switch fades instead of vanishing: shown still finds it, and only its opacity tells.
  EXPECT_EQ(shown(switchButton)->opacity(), 0);
  tap(globe);
  pass(1);
  EXPECT_NEAR(button->screenPoint({0, 0}).y, up, 1);
  EXPECT_TRUE(shows(topIcons));
  EXPECT_EQ(shown(switchButton)->opacity(), 255);
}

}  // namespace
