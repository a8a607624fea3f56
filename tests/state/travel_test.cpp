/*
 * Sends the hero across the practice world, on foot and by flight, and checks where he ends up,
 * whom he talks to and whether he fights on. A journey is one pending road with a goal, an
 * optional flight and an optional action on arrival; a new one takes the place of the old. The
 * tests play the server through `player`, replacing its answers where a refusal, a delay or
 * silence is needed, and let walking and messages happen with pass.
 */
#include "state/travel.h"

#include "base/per_login.h"
#include "base/requests.h"
#include "client.h"
#include "player.h"
#include "proto/logic.pb.h"
#include "screens/shop.h"
#include "state/boss_travel.h"
#include "state/daily_times.h"
#include "state/death.h"
#include "state/fighting.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

using testing::ElementsAre;

constexpr int city = 1006, field = 1005, smith = 52101, keeper = 52103;

// A client at the entrance of the practice world.
struct Travel : Client {
  Travel() {
    enterPracticeWorld();
    // Auto fight is on from the start, so a test can see whether a journey interrupts it and
    // whether it comes back.
    setAutoFight(true);
  }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  RightTimes& flights() { return (*VIP_RightTimes)[VIP_RIGHT::VR_FLYING]; }

  std::vector<int> talks;
  const Listening listening = npcTouched.listen([this](const RoleRef<Role>& npc) { talks.push_back(npc->crettypeid); });
};

TEST_F(Travel, TheHeroWalksToAnNpcAndTalks) {
  g_FindNPCandOpenPanel(smith);
  EXPECT_FALSE(g_getPlayerFightStatu());
  EXPECT_EQ(roadAhead()->npcId, smith);
  pass(8);
  EXPECT_THAT(talks, ElementsAre(smith));
  EXPECT_FALSE(roadAhead());
  // He already stands beside the smith, so the talk has to come within the call, without time
  // passing.
  g_FindNPCandOpenPanel(smith);
  EXPECT_THAT(talks, ElementsAre(smith, smith)) << "he stands before him";
}

TEST_F(Travel, WithoutFlightsNobodySetsOutForAMapThatIsTooHard) {
  constexpr int valley = 2050;
  // With no flight left he would have to walk, and the level is checked before he sets out. The
  // exact level needed is enough.
  flights().nInsTimes = flights().nMaxTimes;
  const int needed = mydb_mapinfo_tbl[valley]["等级限制|nLevLimit"];
  hero().dwLevel = needed - 1;
  travelToMap(valley);
  EXPECT_TRUE(reads("等级不足，无法进入该地图"));
  EXPECT_FALSE(roadAhead());
  hero().dwLevel = needed;
  travelToMap(valley);
  EXPECT_TRUE(roadAhead());
}

TEST_F(Travel, AClassHuntsWhereItsRowSaysOrElseWhereItsLevelDoes) {
  // The row for class 1 names no monster, so that class hunts 30001 like the row of its level.
  // Class 2 has its own row with 30002.
  writeTable("exp", "编号,等级|nLevel,职业,推荐挂机点\n85,85,0,30001\n385,85,1,\n685,85,2,30002\n");
  addUpdates(folder);
  for (const auto& [job, monster] : {std::pair(0, 30001), {1, 30001}, {2, 30002}}) {
    hero().job = job;
    g_RecommendHangUp();
    ASSERT_TRUE(roadAhead());
    const Place ground = placeOfMonster(monster);
    EXPECT_EQ(std::pair(roadAhead()->to.mapId, roadAhead()->to.cell), std::pair(ground.mapId, ground.cell)) << job;
  }
}

TEST_F(Travel, ThePeakLeadsNobodyToWeakerMonsters) {
  for (const int level : {90, 150, 300}) {
    hero().dwLevel = level;
    hero().peaklevel = 0;
    const std::string grounds = groundsForHisLevel();
    hero().peaklevel = 1;
    EXPECT_EQ(groundsForHisLevel(), grounds);
  }
}

TEST_F(Travel, AStepThatIsRefusedSinceHeHasLeftItsMapStopsNobodyAlsoOverASlowLine) {
  setAutoFight(false);
  const MapCell entrance{17, 5};
  for (const bool hasWalked : {true, false}) {
    if (hasWalked) hero().runByAStar(hero().logicPos.x, hero().logicPos.y + 2);
    // One second after a step on the old map its refusal may still be on the way. After five
    // seconds without a step, it must concern the present map.
    pass(hasWalked ? 1 : 5);
    player->takenTo(field, entrance);
    pass(0.1f);
    hero().runByAStar(17, 20);
    pass(2);
    // Sends him back to the entrance, as a refused step does. In the first round he walks on
    // regardless; in the second he is put there and his steps are dropped.
    player->moves(player->hero.id(), {entrance});
    pass(0.1f);
    EXPECT_EQ(hero().logicPos != entrance, hasWalked);
    EXPECT_EQ(!hero().stepList.empty(), hasWalked) << "it can only be a step on this map";
    hero().stopRun();
  }
}

TEST_F(Travel, HeFindsTheWayToAnNpcOfAnotherMap) {
  {
    // The server tells each arrival on a map a second time. The repeat must not upset a journey
    // that is under way.
    const Listening toldTwice = player->entersMap.listen([] {
      logic::EnterMap again;
      again.set_mapid(player->at.mapId);
      *again.mutable_logicpos() = told(player->at.cell);
      player->reply(again);
    });
    travel({.to = {field, {17, 20}}});
    pass(25);
  }
  EXPECT_EQ(Map_GetNowMapData().MapID, field);
  EXPECT_EQ(hero().logicPos, (MapCell{17, 20}));
  g_FindNPCandOpenPanel(keeper);
  pass(30);
  EXPECT_EQ(Map_GetNowMapData().MapID, city);
  EXPECT_THAT(talks, ElementsAre(keeper));
}

TEST_F(Travel, HeSetsOutWhenHeCanMoveAndOnlyOnTheLastRoad) {
  hero().state = "die";
  g_FindNPCandOpenPanel(smith);
  pass(1);
  EXPECT_TRUE(roadAhead());
  EXPECT_TRUE(hero().stepList.empty());
  // The new road replaces the one to the smith while he can't move, so on getting up he talks to
  // the keeper alone.
  g_FindNPCandOpenPanel(keeper);
  hero().state = "stand";
  pass(8);
  EXPECT_THAT(talks, ElementsAre(keeper));

  hero().state = "die";
  g_FindNPCandOpenPanel(smith);
  // The end of the login drops the waiting road; otherwise he would set out in the next one.
  endLogin();
  hero().state = "stand";
  pass(8);
  EXPECT_THAT(talks, ElementsAre(keeper));
}

TEST_F(Travel, TheDeadFlyWhenTheyLiveAgainElsewhere) {
  const int before = flights().nInsTimes;
  // Taking away all the life he has kills him.
  player->restore(-player->hero.nnowhp(), 0);
  pass(0.5f);
  const Place ground{field, {17, 18}};
  travel({.to = ground, .flight = ground});
  pass(1);
  // A flight now would be wasted, since reviving in town moves him again. It is kept until he
  // lives, and then it costs one.
  EXPECT_EQ(flights().nInsTimes, before) << "he would be taken away from there";
  SendMsg_7_9(ReviveAt::town);
  pass(1.5f);
  EXPECT_EQ(flights().nInsTimes, before + 1);
  EXPECT_EQ(Map_GetNowMapData().MapID, field);
  EXPECT_EQ(hero().logicPos, ground.cell);
}

TEST_F(Travel, AnyOtherWalkEndsTheRoad) {
  int arrivals = 0;
  const MapCell start = hero().logicPos;
  travel({.to = {city, {start.x + 4, start.y}}, .arrive = [&] { ++arrivals; }});
  pass(0.3f);
  EXPECT_TRUE(roadAhead());
  // A walk that isn't part of the journey cancels it at once, and its action must not run later.
  hero().runByAStar(start.x, start.y);
  EXPECT_FALSE(roadAhead());
  pass(3);
  EXPECT_EQ(arrivals, 0);
  // The goal is the cell he stands on, so the action runs before travel returns.
  travel({.to = {city, hero().logicPos}, .arrive = [&] { ++arrivals; }});
  EXPECT_EQ(arrivals, 1) << "he is there";
}

TEST_F(Travel, HeFliesAsOftenAsHeMayAndWalksTheRest) {
  const Place gate{field, {17, 14}};
  MapCell foughtFrom;
  const auto fight = [&] {
    setAutoFight(true);
    foughtFrom = hero().logicPos;
  };
  // The flight leads to the gate, four cells short of the goal. The fight must begin at the goal
  // and not where he lands.
  travel({.to = {field, {17, 18}}, .arrive = fight, .flight = gate});
  pass(0.2f);
  EXPECT_EQ(Map_GetNowMapData().MapID, field);
  EXPECT_FALSE(g_getPlayerFightStatu());
  pass(2);
  EXPECT_EQ(foughtFrom, (MapCell{17, 18}));
  EXPECT_TRUE(g_getPlayerFightStatu());

  // Each flight adds one to the count, until the day's flights are used up.
  while (!flights().usedUp()) {
    const int before = flights().nInsTimes;
    travel({.to = gate, .flight = gate});
    pass(0.2f);
    ASSERT_EQ(flights().nInsTimes, before + 1);
  }
  // The refused flight is explained to the player, but the road stays and he covers it on foot.
  travel({.to = {field, {17, 18}}, .flight = Place{field, {17, 18}}});
  pass(0.2f);
  EXPECT_TRUE(reads("今日小飞鞋的使用次数已用完"));
  EXPECT_NE(hero().logicPos, (MapCell{17, 18}));
  pass(2);
  EXPECT_EQ(hero().logicPos, (MapCell{17, 18})) << "then he walks";
}

TEST_F(Travel, WhoFliesIntoAHouseStandsBesideItAndWhoFliesToAGateGoesThrough) {
  const MapCell start = hero().logicPos, house{16, 32};
  ASSERT_FALSE(nowWalkGrid().free(house));
  // The goal is a cell nobody can stand on, so he has to land on a free one near it, from which he
  // can walk back.
  travel({.to = {city, house}});
  flyAhead();
  pass(1);
  EXPECT_TRUE(nowWalkGrid().free(hero().logicPos));
  travel({.to = {city, start}});
  pass(10);
  EXPECT_EQ(hero().logicPos, start);
  // Landing on a gate has to count like stepping on it, or he would stay in the city.
  travel({.to = {city, gateTowards(field)->cell()}});
  flyAhead();
  pass(2);
  EXPECT_EQ(Map_GetNowMapData().MapID, field);
}

TEST_F(Travel, HeFightsOnUntilHeIsTakenToASafePlace) {
  // An ASSERT in a lambda leaves just the lambda, so after a failure here the test itself goes on.
  const auto isTakenTo = [](const Place& place) {
    send_msg_2_69(place, 0);
    pass(0.2f);
    ASSERT_EQ(Map_GetNowMapData().MapID, place.mapId);
  };
  isTakenTo({field, {17, 14}});
  setAutoFight(true);
  isTakenTo({field, {17, 18}});
  EXPECT_TRUE(g_getPlayerFightStatu());
  isTakenTo({city, {30, 30}});
  EXPECT_FALSE(g_getPlayerFightStatu());
  // Arriving in the city ends the fight once; it doesn't keep the player from switching it on
  // again there.
  setAutoFight(true);
  pass(1);
  EXPECT_TRUE(g_getPlayerFightStatu()) << "it is the player's wish";
}

TEST_F(Travel, WhoFliesFromHisHuntToAnNpcTalksToHimOnceNoPageIsOpen) {
  constexpr int trainer = 52201;  // an NPC among monsters
  // The open page holds back the talk, although he has landed beside the trainer. It must come
  // once the page is closed and not be lost.
  PushUI(UI_payMain());
  g_FindNPCandOpenPanel(trainer);
  flyAhead();
  pass(5);
  EXPECT_THAT(talks, ElementsAre());
  findScreen("payMain")->close();
  pass(1);
  EXPECT_THAT(talks, ElementsAre(trainer));
}

TEST_F(Travel, AMapAboveHisLevelStaysClosed) {
  constexpr int heavens = 2090;
  travelToMap(heavens);
  pass(0.5f);
  EXPECT_TRUE(reads("等级不足，无法进入该地图"));
  pass(3);
  EXPECT_FALSE(roadAhead()) << "nor does he walk there";
  EXPECT_EQ(Map_GetNowMapData().MapID, city);
  // From here on the server refuses flights as it does in a dungeon.
  player->on<logic::Fly>([](const logic::Fly&) {
    logic::FlyResult fromADungeon;
    fromADungeon.set_errorcode(14);
    player->reply(fromADungeon);
  });
  constexpr int withoutGates = 2101;
  travelToMap(withoutGates);
  pass(0.5f);
  EXPECT_TRUE(reads("副本中无法使用小飞鞋，请先离开副本"));
  // Without gates he can't walk there either, but one explanation is enough.
  EXPECT_FALSE(reads("找不到前往目的地的路"));
  EXPECT_FALSE(roadAhead());
  travelToMap(field);
  pass(0.5f);
  EXPECT_TRUE(roadAhead()) << "a dungeon may consist of several maps";
}

TEST_F(Travel, TwoFlightsAtOnceEndWhereTheLastOneLeads) {
  int first = 0, second = 0;
  travel({.to = {field, {17, 14}}, .arrive = [&] { ++first; }, .flight = Place{field, {17, 14}}});
  // The second journey replaces the first while its flight is unanswered. The first action must
  // not run, and the last step from {30,31} to {30,30} is walked.
  travel({.to = {city, {30, 30}}, .arrive = [&] { ++second; }, .flight = Place{city, {30, 31}}});
  pass(3);
  EXPECT_EQ(hero().logicPos, (MapCell{30, 30}));
  EXPECT_EQ(first, 0);
  EXPECT_EQ(second, 1);
}

TEST_F(Travel, WhereNoRoadLeadsHeStays) {
  const MapCell start = hero().logicPos;
  travel({.to = {77, {1, 1}}, .arrive = [] { ADD_FAILURE(); }});
  pass(2);
  EXPECT_TRUE(reads("找不到前往目的地的路"));
  EXPECT_EQ(hero().logicPos, start);
  EXPECT_TRUE(g_getPlayerFightStatu()) << "he doesn't stand idle among his foes";
}

TEST_F(Travel, WhoIsSentElsewhereTwiceAndCannotGoFightsOnAsBefore) {
  constexpr int heavens = 2090;
  player->takenTo(field, MapCell{17, 18});
  pass(0.5f);
  setAutoFight(true);
  travel({.to = {field, {17, 14}}, .flight = Place{field, {17, 14}}});
  // The first journey may have interrupted the fight already when this one is refused. What comes
  // back must be the state from before both.
  travelToMap(heavens);
  pass(1.5f);
  EXPECT_TRUE(reads("等级不足，无法进入该地图"));
  EXPECT_TRUE(g_getPlayerFightStatu());
}

TEST_F(Travel, WhoWaitsToBeTakenToABossFightsOnUnlessHeIsStopped) {
  constexpr int ghost = 30311;
  std::function<void()> answer;
  // The answer is stored and not given, so the request stays open while he waits.
  player->on<logic::GoToBoss>([&](const logic::GoToBoss&) { answer = player->later([] {}); });
  // The plus turns the lambda into a function pointer, so that the list has one type and the
  // entries can be compared below.
  for (const auto does : {+[] {}, forgetTransfer, switchAutoFight}) {
    setAutoFight(true);
    goToBoss(ghost);
    pass(1);
    EXPECT_TRUE(g_getPlayerFightStatu());
    does();
    pass(6);
    EXPECT_EQ(g_getPlayerFightStatu(), does != switchAutoFight);
  }
}

TEST_F(Travel, AFlightThatIsNeverAnsweredHoldsNobody) {
  // The server takes the request for a flight and stays silent.
  player->on<logic::Fly>([](const logic::Fly&) {});
  const MapCell start = hero().logicPos;
  const Place there{city, {start.x + 5, start.y}};
  travel({.to = there, .flight = there});
  hero().runByAStar(start.x, start.y + 3);
  pass(0.3f);
  EXPECT_FALSE(roadAhead()) << "the player has led him elsewhere";
  pass(8);
  EXPECT_EQ(hero().logicPos, (MapCell{start.x, start.y + 3}));
  // With nothing else in the way, the wait for the flight ends by itself, and the eight seconds
  // also cover the walk of five cells.
  travel({.to = there, .flight = there});
  pass(8);
  EXPECT_EQ(hero().logicPos, there.cell) << "he walks";
}

TEST_F(Travel, FromWhereverHeIsSetDownHeGoesOnToTheBoss) {
  constexpr int ghost = 30311, cave = 1201;
  setAutoFight(false);
  // The request gets no transfer. After six seconds the journey has lapsed, so being moved later
  // for another reason must not send him on to the boss.
  player->on<logic::GoToBoss>([](const logic::GoToBoss&) {});
  goToBoss(ghost);
  pass(6);
  EXPECT_FALSE(roadAhead()) << "nobody took him there";
  player->takenTo(field, MapCell{17, 14});
  pass(1);
  EXPECT_EQ(hero().logicPos, (MapCell{17, 14})) << "that was for something else";
  endRequests();  // the request ends much later, without an answer
  // Now he is set down at once, but on map 1007 and not in the cave. From there he has to find the
  // rest of the way himself.
  player->on<logic::GoToBoss>([](const logic::GoToBoss&) { player->takenTo(1007, MapCell{30, 10}); });
  goToBoss(ghost);
  pass(20);
  EXPECT_EQ(Map_GetNowMapData().MapID, cave);
}

TEST_F(Travel, AnNpcWhoComesIntoViewLaterIsTalkedTo) {
  const MapCell place = placeOfNpc(smith).cell;
  hero().standAt({place.x + 1, place.y + 1});
  // He stands next to the place, but the smith is out of sight. The road must stay open and not
  // count as finished.
  roleLeaves(PlayerPool.getNPCInScreenByID(smith)->id);
  g_FindNPCandOpenPanel(smith);
  pass(1);
  EXPECT_TRUE(roadAhead());
  // The role comes back with a different id; he is recognised by crettypeid.
  Role& npc = roleAppears(99999);
  npc.pType = Role::npc;
  npc.crettypeid = smith;
  npc.standAt(place);
  pass(0.3f);
  EXPECT_THAT(talks, ElementsAre(smith));
  EXPECT_FALSE(roadAhead());
}

}  // namespace
