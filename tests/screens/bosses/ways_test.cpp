// The ways to bosses that don't lead through the hub.
#include <map>

#include "base/requests.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "client.h"
#include "engine/painter.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/equipment.pb.h"
#include "proto/guild.pb.h"
#include "proto/shop.pb.h"
#include "screens/bag.h"
#include "screens/bosses.h"
#include "screens/guild_boss.h"
#include "state/boss_map.h"
#include "state/boss_token.h"
#include "state/boss_travel.h"
#include "state/bosses.h"
#include "state/fighting.h"
#include "state/floor_instances.h"
#include "state/function_gate.h"
#include "state/guild.h"
#include "state/guild_bosses.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/resources.h"
#include "state/travel.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag ok = "yes";
constexpr int voucher = 801045;

// Google Test builds a new Ways for each TEST_F, so the constructor puts the hero into the
// practice world before the body runs. hero() returns a reference to the client's own record; a
// test can therefore change power, ingots or level on the spot, without a message from the server.
class Ways : public Client {
 protected:
  Ways() { enterPracticeWorld(); }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  static int here() { return Map_GetNowMapData().MapID; }
  static int held(int item) { return PackageInfo.getBagItemNumNotInBaiTan(item); }
};

// Power is asked about first, then vouchers, then ingots. Each stage changes one condition and
// checks both what the player reads and on which map he stands.
TEST_F(Ways, TheIllusionRealmWantsPowerAndVouchersOrIngots) {
  constexpr int firstFloor = 1211, secondFloor = 1212;
  hero().nFighting = 1000;
  PushUI(UI_FantasyTips(1));
  tap(Tag("yes"));
  EXPECT_TRUE(reads("您的战力不足，无法进入幻境"));
  EXPECT_NE(here(), firstFloor);

  hero().nFighting = 5'000'000;
  PushUI(UI_FantasyTips(1));
  tap(Tag("yes"));
  EXPECT_TRUE(soon(2, [] { return here() == firstFloor; }));

  // One voucher is left by spending the rest, which needs at least one in the bag at the start.
  // The exact number matters because the price in ingots depends on what is missing.
  ASSERT_TRUE(spend(*player, {{voucher, held(voucher) - 1}}));
  // The server tells of a stack of nine more vouchers, marked by the lua data 1. With them the bag
  // would hold ten; that ingots are still asked for shows that such a stack doesn't count.
  equipment::Items told;
  equipment::Item& expired = *told.add_items();
  expired.set_i64itemid(1);
  expired.set_dwbaseid(voucher);
  expired.set_dwcount(9);
  expired.set_btlocation(static_cast<int>(LocationType::BAG));
  expired.add_dwluadata(1);
  player->reply(told);
  pass(0.2f);
  PushUI(UI_FantasyTips(2));  // two vouchers are missing, at 100 ingots each
  tap(Tag("yes"));
  EXPECT_TRUE(reads("100元宝"));
  // 99 and 100 ingots stand on either side of the price: the first is refused with a message, the
  // second takes him to the floor.
  hero().dwZhuGold = 99;
  tap(ok);
  EXPECT_TRUE(reads("您没有足够的元宝或幻境凭证，无法进入幻境"));
  hero().dwZhuGold = 100;
  PushUI(UI_FantasyTips(2));
  tap(Tag("yes"));
  tap(ok);
  EXPECT_TRUE(soon(2, [] { return here() == secondFloor; }));
}

// A prize needs a share in the fight. The boss is slain once without a wound from the hero, which
// leaves prizesLeft at 3, and then four times after a single point of damage.
TEST_F(Ways, ThreeBossesADayOfTheIllusionRealmBringMerit) {
  constexpr int mirrored = 30351, prize = 5000;
  const std::int64_t merit = heldOf(GRT_MERIT);
  player->slays(mirrored);
  pass(0.2f);
  EXPECT_EQ(BossInfo->prizesLeft, 3) << "he has only watched";
  // The numbers are the prizes won after each fight. The repeated 3 is the fourth fight, past the
  // day's limit: prizesLeft stays 0 and the merit stays at 3 * 5000 = 15000 above the start.
  for (const int won : {1, 2, 3, 3}) {
    player->wounds(mirrored, {.damage = 1});
    player->slays(mirrored);
    pass(0.2f);
    EXPECT_EQ(BossInfo->prizesLeft, 3 - won);
    EXPECT_EQ(heldOf(GRT_MERIT), merit + won * prize);
  }
}

TEST_F(Ways, WhateverCoversTheWorldGivesWay) {
  constexpr int firstFloor = 1211;
  // A screen covers the world if it is open and hangs directly in the UI layer. The test of
  // *screen comes first so that a closed one isn't asked for its name or root; "Loading" is left
  // out because a journey may show it by itself.
  const auto covers = [] {
    return std::ranges::any_of(screens(), [](const SlotBase* screen) {
      return *screen && screen->name() != "Loading" && screen->root()->parent() == &G_UILayer();
    });
  };
  hero().nFighting = 5'000'000;
  // Another large window is put beneath the boss page, so that closing just the page on which he
  // taps wouldn't be enough to pass.
  const auto opens = [&](int kind) {
    PushUI(findScreen("MagicWeaponMain")->openSample());
    PushUI(UI_BossMain_Enter(kind));
    pass(0.5f);
  };
  opens(fieldBoss);
  tap(Tag("go"));
  pass(0.1f);
  EXPECT_FALSE(covers());
  opens(illusionBoss);
  tap(Tag("enter"));
  tap(Tag("yes"));
  ASSERT_TRUE(soon(2, [] { return here() == firstFloor; }));
  pass(0.2f);
  EXPECT_FALSE(covers()) << "the floor would be sold again";
}

// The way through one floor: the price is asked, the ticket is spent, the floor is cleared by
// automatic fighting, its rewards arrive and the price of the next floor is asked. Then the two
// ways out are tried, leaving the map and having no floor left.
TEST_F(Ways, TheNextFloorOfTheForbiddenAreaIsPaidForWhateverIsChosen) {
  constexpr int ticket = 801013;
  // Both numbers are taken before anything is paid. The texts and rows below count from cleared:
  // if it is 4, floor 5 is paid for first, and after the victory the question names floor 6.
  const int cleared = (*FBClassData)[IST_BOSSFORBID].nNowFloors, tickets = held(ticket);
  // Like using the ticket from the bag
  FunctionOpen.OpenPanelByFunctionId(FunctionId{int(mydb_item_base_tbl[ticket]["是否弹出对应面板|Whetherthepopuppanel"])});
  tap(Tag("start"));
  EXPECT_TRUE(reads("挑战第" + std::to_string(cleared + 1) + "层需要消耗"));
  tap(ok);
  EXPECT_FALSE(isOpen("BossForbiddenArea"));
  EXPECT_TRUE(soon(2, [] { return here() == 1242; }));
  // A decrease is enough here, so the test holds whatever number of tickets the floor costs.
  EXPECT_LT(held(ticket), tickets);
  setAutoFight(true);
  std::map<int, int> shown;  // the rewards that were announced, with the amounts that the hero owned before
  // The amounts have to be read before the floor is cleared, or the comparison below would already
  // include the reward. A cell such as "11|12" gives two entries, one for each item.
  for (const Cell item : Split(Table("bossjindi")[cleared + 1]["战士物品奖励"], "|")) shown[item] = held(item);
  // Without this check an empty cell would let the loop over the rewards pass without having
  // compared anything.
  ASSERT_FALSE(shown.empty());
  EXPECT_TRUE(soon(60, [&] { return (*FBClassData)[IST_BOSSFORBID].nNowFloors == cleared + 1; }));
  pass(0.2f);
  for (const auto& [item, before] : shown) EXPECT_GT(held(item), before) << "the floor shows it";
  EXPECT_TRUE(soon(60, [&] { return reads("挑战第" + std::to_string(cleared + 2) + "层需要消耗"); }));
  pass(2);
  EXPECT_EQ(here(), 1242) << "he waits at the gate for the answer";
  // The question about the next floor is still open when he is taken to another map. It has to
  // vanish with the floor, since an answer from elsewhere would make no sense.
  player->takenTo(1006, {32, 33});
  pass(0.2f);
  EXPECT_FALSE(reads("层需要消耗"));
  arrive();

  bool entered = false;
  (*FBClassData)[IST_BOSSFORBID].nNowFloors = (*FBClassData)[IST_BOSSFORBID].nTotalFloors;
  // The cleared floors now equal the total, so there is no next floor to enter. The callback marks
  // that entry goes ahead, and it must stay uncalled while the player is told why.
  g_EnterBossForbiddenArea([&] { entered = true; });
  EXPECT_TRUE(reads("已全部通关"));
  EXPECT_FALSE(entered);
}

TEST_F(Ways, TheForbiddenAreaIsClimbedAnewEachDay) {
  // A count above zero is the precondition: if it were zero already, the zero after the change of
  // day would prove nothing.
  EXPECT_GT((*FBClassData)[IST_BOSSFORBID].nNowFloors, 0);
  // Exactly 24 hours further is the next calendar day at whatever hour the test runs, so midnight
  // is crossed once.
  useTestClock(systemTime() + 24 * 60 * 60);
  pass(2);
  EXPECT_EQ((*FBClassData)[IST_BOSSFORBID].nNowFloors, 0);
}

// The third floor isn't reached directly: the hero lands on the second, walks to the doorkeeper
// and pays there. After the door he has to go on to the boss that was named at the start, which
// the opened damage page shows.
TEST_F(Ways, ADoorkeeperAdmitsToTheLowerFloorsOfTheDarkHall) {
  constexpr int secondFloor = 1222, thirdFloor = 1223, lord = 30375, ticket = 803700;
  reward(*player, {{ticket, 1}});
  pass(0.1f);
  const int tickets = held(ticket);
  goToDarkHall(3, lord);
  ASSERT_TRUE(soon(2, [] { return here() == secondFloor; }));
  ASSERT_TRUE(soon(20, [] { return reads("暗殿三层凭证*1"); }));
  tap("进    入");
  ASSERT_TRUE(soon(2, [] { return here() == thirdFloor; }));
  pass(0.2f);
  EXPECT_EQ(held(ticket), tickets - 1);
  EXPECT_TRUE(soon(1, [] { return isOpen("FantasyBossHurt"); }));

  constexpr int master = 30377, nextTicket = items::fourthHallVoucher;  // master: a boss of the fourth floor
  // He is given the voucher for the fourth floor so that his level is the one thing that stands in
  // the way. A refusal must leave the voucher in the bag.
  reward(*player, {{nextTicket, 1}});
  goToDarkHall(4, master);
  ASSERT_TRUE(soon(20, [] { return reads("暗殿四层凭证*1"); }));
  pass(0.7f);
  const int nextTickets = held(nextTicket);
  tap("进    入");
  pass(0.2f);
  EXPECT_TRUE(reads("等级不足，无法进入该地图"));
  EXPECT_EQ(held(nextTicket), nextTickets);
}

TEST_F(Ways, ATokenCallsOneOfItsBosses) {
  constexpr int token = 801056;
  // const auto copies the list, so the iterator found in it stays valid while the bag itself
  // changes below.
  const auto stacks = PackageInfo.getBagGoodsList();
  const auto stack = std::ranges::find(stacks, token, &ItemRecord::dwBaseID);
  ASSERT_NE(stack, stacks.end());
  PushUI(UI_BagAll());
  const int tokens = held(token);
  PushUI(UI_CallBoss(stack->i64ItemID, token));
  const std::size_t monsters = PlayerPool.getAllMonsterInScreen().size();
  tap(Tag("start"));
  pass(0.3f);
  // Closing the window 0.3 s after the start calls the whole thing off. Three seconds later the
  // token is still there, so it isn't spent at the tap.
  findScreen("CallBoss")->close();
  pass(3);
  EXPECT_EQ(held(token), tokens) << "nobody has come";
  PushUI(UI_CallBoss(stack->i64ItemID, token));
  tap(Tag("start"));
  // The button is locked while the wheel turns, or a second tap could ask for another boss.
  EXPECT_FALSE(shown("start")->touchable());
  EXPECT_TRUE(soon(5, [] { return reads("召唤成功"); }));
  // monsters was counted before the first attempt, so exactly one more also shows that the attempt
  // which was broken off brought nobody.
  EXPECT_TRUE(soon(1, [&] { return PlayerPool.getAllMonsterInScreen().size() == monsters + 1; }));
  pass(1.6f);  // the hero may have slain a weak boss by then
  EXPECT_FALSE(isOpen("CallBoss"));
  EXPECT_FALSE(isOpen("BagAll")) << "he sees the boss that is upon him";
  EXPECT_EQ(held(token), tokens - 1);
  EXPECT_TRUE(g_getPlayerFightStatu());
}

// The hero is hunting wolves automatically when the boss appears. The boss has to become his
// present foe, while the quarry of the hunt stays the wolf.
TEST_F(Ways, TheHeroTurnsToTheBossThatHeHasCalledWhateverHeHunts) {
  constexpr int token = 801056, wolf = 30001;
  const auto stacks = PackageInfo.getBagGoodsList();
  const Place forest = placeOfMonster(wolf);
  player->takenTo(forest.mapId, forest.cell);
  pass(1);
  setAutoFight(true, wolf);
  PushUI(UI_CallBoss(std::ranges::find(stacks, token, &ItemRecord::dwBaseID)->i64ItemID, token));
  int called = 0;
  // Which boss the wheel draws isn't fixed, so the listener notes it. As long as called is 0 the
  // condition below stops early and doesn't ask for a foe that may not exist yet.
  const Listening draws = bossDrawn.listen([&](int boss) { called = boss; });
  tap(Tag("start"));
  EXPECT_TRUE(soon(15, [&] { return called && presentFoe()->crettypeid == called; }));
  EXPECT_EQ(autoFight->quarry, wolf) << "then he hunts on";
}

TEST_F(Ways, OnAFloorOfBossesATokenCallsOneToo) {
  constexpr int token = 801056, floor = 1;
  SendMsg_2_46(floor, illusionBoss);
  pass(3);
  // Being on a map of bosses is the point of this test; without it the call would merely repeat
  // the ordinary case.
  ASSERT_TRUE(*bossMap);
  const auto stacks = PackageInfo.getBagGoodsList();
  PushUI(UI_CallBoss(std::ranges::find(stacks, token, &ItemRecord::dwBaseID)->i64ItemID, token));
  tap(Tag("start"));
  EXPECT_TRUE(soon(5, [] { return reads("召唤成功"); }));
}

TEST_F(Ways, ARefusedTokenCanBeTriedAgain) {
  PushUI(UI_CallBoss(1, 801056));
  tap(Tag("start"));
  // Ending the requests without an answer stands for a refusal, which frees the button. If the
  // drawn boss is announced later, the wheel turns after all and the button is locked again.
  endRequests();
  EXPECT_TRUE(shown("start")->touchable());
  bossDrawn(30201);
  EXPECT_FALSE(shown("start")->touchable()) << "the answer has come after all";
}

TEST_F(Ways, AWheelThatIsToldTwiceCallsOnce) {
  PushUI(UI_CallBoss(1, 801056));
  int calls = 0;
  // bentercall is added as a number, so a query that doesn't have it set adds 0 and calls counts
  // just those that really summon.
  player->on<logic::stQueryCallBoss>([&](const auto& query) { calls += query.bentercall(); });
  bossDrawn(30201);
  pass(0.5f);
  bossDrawn(30201);
  pass(6);
  EXPECT_EQ(calls, 1);
}

TEST_F(Ways, TheBossComesToADeadHeroWhoLiesStill) {
  PushUI(UI_CallBoss(1, 801056));
  int calls = 0, moves = 0;
  player->on<logic::stQueryCallBoss>([&](const auto& query) { calls += query.bentercall(); });
  player->on<shop::MoveTo>([&](const auto&) { ++moves; });
  bossDrawn(30201);
  // He dies between the draw and the call. The summons must still go out, since the wheel has
  // already been told its boss, but no step and no fight may follow from it.
  player->hero.set_nnowhp(0);
  player->reply(player->hero);
  pass(6);
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(moves, 0);
  EXPECT_FALSE(g_getPlayerFightStatu());
}

// Here the boss has been drawn before the window closes, and still no monster may appear in the
// six seconds after it.
TEST_F(Ways, AClosedWheelCallsNobody) {
  const std::size_t monsters = PlayerPool.getAllMonsterInScreen().size();
  PushUI(UI_CallBoss(1, 801056));
  bossDrawn(30601);
  pass(1);
  findScreen("CallBoss")->close();
  pass(6);
  EXPECT_EQ(PlayerPool.getAllMonsterInScreen().size(), monsters);
}

TEST_F(Ways, AGuildHasItsBossesOnEveryDayOfTheServer) {
  constexpr int fromDay1 = 1, fromDay8 = 13;  // rows for the server's first week and for later
  for (const auto& [day, row] : {std::pair(1, fromDay1), {2, fromDay1}, {7, fromDay1}, {8, fromDay8}, {400, fromDay8}}) {
    // The server opened day * 86400 - 60 seconds ago, which is the last minute of that day. Day 7
    // is 6 days, 23 hours and 59 minutes, still in the first week; day 8 is one full day more and
    // belongs to the later row.
    server.opened = server.time() - day * 86400 + 60;
    EXPECT_EQ(getClanBossKeyByTemaidAndLev(1, 1).key(), row) << "day " << day;
  }
}

TEST_F(Ways, AGuildFeedsItsBossesAndItsMasterCallsThem) {
  PushUI(UI_GuildBoss());
  pass(0.2f);
  EXPECT_TRUE(reads("0/100"));
  const std::int64_t gold = hero().dwGold;
  const auto feed = [this] {
    tap(Tag("feed gold"));
    pass(0.2f);
  };
  // Each feeding adds 20, so five of them fill the 100 of the first level. The group rises to
  // level 2 and starts again at 0 of 200; the sixth feeding below makes that 20.
  for (int time = 0; time < 5; ++time) feed();
  EXPECT_LT(hero().dwGold, gold);
  EXPECT_EQ(GuildBossInfo->groups[1].lev, 2);
  EXPECT_TRUE(reads("0/200"));
  pass(1);
  DrawList bar;
  collect(*shown("satiety fill"), bar);
  // The fill is measured by what is drawn. A batch without a clip counts as one wide and fails,
  // because it would show the bar unclipped.
  for (const Batch& batch : bar.batches) EXPECT_EQ(batch.clip.value_or(Rect{0, 0, 1, 1}).width, 0) << "it begins anew";
  feed();
  EXPECT_TRUE(reads("20/200"));

  EXPECT_FALSE(getClanBossIsOpen());
  guild::GuildDetail lead;
  // The order matters: with a stranger as master the button is hidden, and the second reply makes
  // the hero the master, which the steps after the loop rely on.
  for (const std::string& master : {std::string("someone"), hero().fullname}) {
    lead.set_szmastername(utf2asc(master));
    player->reply(lead);
    pass(0.1f);
    EXPECT_EQ(shows("call"), master == hero().fullname);
  }
  tap(Tag("call"));
  tap(Tag("use"));
  tap(Tag("yes"));
  EXPECT_TRUE(isOpen("GuildBossTips")) << "he has no such item, and may buy one";
  // Closing the purchase windows leaves the tips in front, so that the second round of taps
  // reaches them.
  for (SlotBase* screen : screens())
    if (screen->name().find("Purchase") != std::string::npos) screen->close();
  tap(Tag("use"));
  tap(Tag("yes"));
  pass(0.2f);
  EXPECT_TRUE(getClanBossIsOpen());
  EXPECT_EQ(getNowClanID(), hero().ClanID);
  EXPECT_TRUE(reads("已召唤"));
  Send_Msg_29_36();
  EXPECT_TRUE(soon(2, [] { return here() == 1241; }));
  EXPECT_TRUE(soon(2, [] { return !PlayerPool.getAllMonsterInScreen().empty(); }));

  const std::map<int, int> kept{{2, 2}, {3, 20}};  // level and satiety of the first group
  EXPECT_EQ(player->character.grown["guild"], kept) << "he finds it so when he comes again";
  EXPECT_EQ(player->character.guild.funds, guildHall_getGuildDetail().dwNowExp64);
}

// The way through the function's id must check the guild first and lead to the panel for creating
// one instead of an empty boss page.
TEST_F(Ways, WhoHasNoGuildIsOfferedToJoinOne) {
  hero().ClanID = 0;
  FunctionOpen.OpenPanelByFunctionId(features::guildBoss);
  EXPECT_TRUE(isOpen("guildCreatePanel"));
  EXPECT_FALSE(isOpen("GuildBossPage"));
}

TEST_F(Ways, ABossIsCalledOnceWhoeverCallsIt) {
  PushUI(UI_GuildBoss());
  pass(0.2f);
  tap(Tag("call"));
  ASSERT_TRUE(isOpen("GuildBossTips"));
  guild::GuildBossDataRecord told;
  // Group and level repeat what the client already knows. What is new is the call time, so the
  // tips must close because of it.
  for (const auto& [group, state] : GuildBossInfo->groups) {
    auto& info = *told.add_infos();
    info.set_teamid(group);
    info.set_lev(state.lev);
    info.set_calltime(1);  // another leader has called it first
  }
  player->reply(told);
  pass(0.1f);
  EXPECT_FALSE(isOpen("GuildBossTips"));
}

TEST_F(Ways, WineOpensTheDreamLand) {
  constexpr Tag enterDream = "second enter", activate = "confirm", firstFloor = "choice0";
  constexpr int inTown = 52301, dreamer = 52302;
  const auto talk = [](int npc) { PlayerPool.getNPCInScreenByID(npc)->touchevent(); };
  // Level 20 is below the 80 that the message names, and 85 is above it. The first talk may take
  // longer because the hero has to reach the man before he speaks.
  PlayerPool.getHero()->dwLevel = 20;
  talk(inTown);
  ASSERT_TRUE(soon(20, [] { return reads("醉酒梦境将在80级开启"); }));
  PlayerPool.getHero()->dwLevel = 85;
  talk(inTown);
  ASSERT_TRUE(soon(2, [&] { return isOpen("EquipEnvoy"); }));
  pass(0.7f);
  tap(enterDream);
  ASSERT_TRUE(soon(2, [] { return here() == 1231; }));
  pass(1);
  tap(Tag("bosses"));
  EXPECT_TRUE(soon(2, [&] { return isOpen("DrunkDreamLand_Boss"); })) << "he chooses his floor by them";
  findScreen("DrunkDreamLand_Boss")->close();
  talk(dreamer);
  ASSERT_TRUE(soon(20, [&] { return isOpen("DrunkDreamLand_Npc"); }));
  // Before the wine is paid for there is no floor to choose. The page is opened again after the
  // activation and then shows the value of 60 and the choices.
  EXPECT_FALSE(shows(firstFloor));
  tap(activate);
  pass(0.2f);
  talk(dreamer);
  ASSERT_TRUE(soon(2, [&] { return isOpen("DrunkDreamLand_Npc"); }));
  pass(0.7f);
  EXPECT_TRUE(reads("当前醉酒值：60"));
  tap(firstFloor);
  EXPECT_TRUE(soon(2, [] { return here() == 1232; }));
  constexpr int boss = 30710;
  // The boss is due five seconds from now. 1.5 s later it is still counted by the page; after five
  // more, 6.5 s in all, its time is past and the count must have changed.
  player->bossesComeAt[boss] = runTime() + 5;
  findScreen("DrunkDreamLand_Inside")->root()->find("bosses")->tap();
  pass(1.5f);
  EXPECT_TRUE(reads("当前BOSS存活数量：1"));
  pass(5);
  EXPECT_FALSE(reads("当前BOSS存活数量：1")) << "it has come again, on the page and beside the map";
  findScreen("DrunkDreamLand_Boss")->close();
  // The same wait is repeated with the page closed. The count beside the map has to follow by
  // itself, and the answer that brings it must not open the page.
  player->bossesComeAt[boss] = runTime() + 5;
  pass(1.5f);
  EXPECT_TRUE(reads("当前BOSS存活数量：1"));
  EXPECT_FALSE(isOpen("DrunkDreamLand_Boss")) << "nobody has asked for it";
}

}  // namespace
