/*
 * Plays in the game world as a client does, on three small maps that lead from 7 through 8 to 9.
 * The tests tap on cells or give the hero orders, let game time go by with pass(), and then
 * compare where he stands and what was reported. Messages of the server are replaced by direct
 * calls such as enterMap, roleAppears and roleMoves. Walks and orders share the hero's stepList,
 * which most of the walking tests depend on.
 */
#include "world/world.h"

#include <gmock/gmock.h>

#include "client.h"
#include "engine/painter.h"
#include "plain_picture.h"
#include "world/follower.h"
#include "world/map.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct World : Client {
  World() {
    findScreen("LoginPCTest")->close();  // it covers the map
    files();
    enterMap(7, {1, 1});  // a login sends the map before the hero
    heroAppears(1).strName = "云中鹤";
    // Each reported step must lead to a cell next to the last one. A test that puts the hero
    // elsewhere has to set `last` before he walks on, or this check fails.
    onHeroStep = [this](MapCell cell) {
      EXPECT_EQ(steps(last, cell), 1);
      last = cell;
      ++stepsTaken;
    };
    pass(0.5f);  // until taps on the map are accepted
  }
  // The callback holds a pointer to this object, so it must be gone before the object is.
  ~World() override { onHeroStep = {}; }

  void files() {
    // The name of map 7 has an ending, "_1", which the game leaves out when it gives the name.
    write("tables/mapinfo.csv", "MapID,MapName,特殊地图标示|nSpecialMark\n7,村口_1,\n8,山路,\n9,山顶,\n");
    // Rocks close row 3 from column 0 to 7, so the lower half can only be reached through columns
    // 8 and 9. The gate at (9, 9) leads to (0, 0) on map 8.
    write("maps/7.map",
          "gate 9 9 8 0 0\n"
          "map\n"
          "..........\n"
          "..........\n"
          "..........\n"
          "RRRRRRRR..\n"
          "..........\n"
          "..........\n"
          "..........\n"
          "..........\n"
          "..........\n"
          "..........\n");
    write("maps/8.map", "gate 2 2 9 1 1\nmap\n...\n...\n...\n");
    write("maps/9.map", "map\n...\n...\n...\n");
  }

  HeroRecord& hero() { return *PlayerPool.getHero(); }
  // The result is only good for the current position of the map on the screen, so it is worked out
  // anew for each touch.
  Vec2 onScreen(MapCell cell) { return G_MapLayer().child(1)->screenPoint(TransLogicPosToWorldPosVec2(cell)); }
  void tapCell(MapCell cell) {
    touchBegan(onScreen(cell));
    touchEnded(onScreen(cell));
  }

  MapCell last{1, 1};
  int stepsTaken = 0;
};

// The HUD covers the edges of the screen.
TEST_F(World, TheHeroIsSeenAtTheEdgesOfAMap) {
  std::string map = "map\n";
  for (int row = 0; row < 40; ++row) map += std::string(40, '.') + "\n";
  write("maps/8.map", map);
  for (const MapCell corner : {MapCell{0, 0}, {39, 0}, {0, 39}, {39, 39}}) {
    // Going back to map 7 in between makes each arrival on map 8 a real change of map.
    enterMap(7, {1, 1});
    enterMap(8, corner);
    pass(0.1f);
    const Vec2 feet = onScreen(corner);
    EXPECT_TRUE(feet.x > 410 && feet.x < 1040) << feet.x;
    EXPECT_TRUE(feet.y > 240 && feet.y < 510) << feet.y;
  }
}

// Nothing is compared here: the test passes if the stage can be drawn while no map is loaded.
TEST_F(World, ItIsDrawnWithoutAMap) {
  changeMap(0);
  DrawList drawn;
  collect(stage(), drawn);
}

TEST_F(World, ATapSendsTheHeroAroundWhatIsInHisWay) {
  EXPECT_EQ(Map_GetNowMapData().MapName, "村口");
  tapCell({1, 5});
  // The list runs backwards: the goal is at the front, and the next step is taken from the back.
  EXPECT_EQ(hero().stepList.front().y, 5);
  pass(0.1f);
  EXPECT_EQ(hero().state, "run");
  // Around the rocks it takes at least 14 steps: 7 from (1, 1) to (8, 3), and 7 more to (1, 5).
  pass(6);
  EXPECT_EQ(hero().logicPos, (MapCell{1, 5}));
  EXPECT_EQ(hero().sencePos, TransLogicPosToWorldPosVec2({1, 5}));
  EXPECT_EQ(hero().state, "stand");
  EXPECT_EQ(last, (MapCell{1, 5}));
  EXPECT_EQ(PlayerPool.GetLenthByTarPos(1, 5, 7), 0);
  // A cell on another map counts as very far away, even if the hero stands at the same
  // coordinates.
  EXPECT_GT(PlayerPool.GetLenthByTarPos(1, 5, 8), 1000);
}

TEST_F(World, AWalkCanBeCutShortAndStopped) {
  hero().runByAStar(8, 1);
  // The first entries are the last steps, so a walk to column 8 now ends at column 6.
  hero().stepList.removeFirst(2);
  pass(3);
  EXPECT_EQ(hero().logicPos, (MapCell{6, 1}));
  hero().runByAStar(1, 1);
  pass(0.4f);
  hero().stepList.clear();
  pass(1);
  EXPECT_EQ(hero().logicPos, (MapCell{4, 1})) << "he ends the step that he has begun";
  // The list is empty by now, and removing from it must do no harm.
  hero().stepList.removeFirst(2);
}

TEST_F(World, OrdersAreCarriedOutInTurnWhenHeHasArrived) {
  std::vector<std::string> done;
  hero().runByAStar(3, 1);
  // An order is put in the list behind the walk, and runs when the hero already stands. This one
  // takes its own entry off the back.
  hero().insertCustomOrder([&] {
    hero().stepList.pop_back();
    done.push_back(hero().state + std::to_string(hero().logicPos.x));
  });
  hero().insertCustomOrder([&] {  // this order doesn't remove its entry, and sends the hero further
    done.push_back("on");
    hero().runByAStar(5, 1);
    hero().insertCustomOrder([&] { done.push_back(std::to_string(hero().logicPos.x)); });
  });
  pass(3);
  EXPECT_THAT(done, ElementsAre("stand3", "on", "5"));
  EXPECT_TRUE(hero().stepList.empty());
}

TEST_F(World, WhereNoWayLeadsOnHeForgetsWhatHeWasToDoAtItsEnd) {
  constexpr int withoutGates = 9;
  bool done = false;
  // The third argument is the map of the goal. Map 9 has no gate, so after the change no way leads
  // to map 8 and the order is dropped.
  hero().runByAStar(1, 1, 8);
  hero().insertCustomOrder([&] { done = true; });
  enterMap(withoutGates, {1, 1});
  pass(1);
  EXPECT_FALSE(done);
}

// The order destroys the hero and the map while his list is being worked on, so whoever calls it
// must not use them afterwards.
TEST_F(World, AnOrderMayTakeHeroAndWorldAway) {
  hero().runByAStar(2, 1);
  hero().insertCustomOrder([] {
    MapCls();
    PlayerPool.removeAllPlayer(false);
    PlayerPool.heroId = 0;
  });
  pass(1);
  EXPECT_FALSE(PlayerPool.getHero());
  EXPECT_FALSE(G_MapLayer().child(2));
  EXPECT_EQ(Map_GetNowMapData().MapID, 0);
  // With no hero, the result of getHero() is false, yet calls through it must still work and have
  // no effect.
  EXPECT_FALSE(PlayerPool.getHero()->isAbleMove());
  PlayerPool.getHero()->runByAStar(1, 1);
  enterMap(8, {1, 1});
  EXPECT_TRUE(G_MapLayer().child(2));
}

TEST_F(World, AWalkLeadsThroughGatesToOtherMaps) {
  bool arrived = false;
  // The goal is two maps away. He walks to the gate of each map and waits there; after the change
  // of map he goes on by himself, and the order runs only at the very end.
  hero().runByAStar(0, 2, 9);
  hero().insertCustomOrder([&] { arrived = true; });
  pass(8);
  EXPECT_EQ(hero().logicPos, (MapCell{9, 9}));
  EXPECT_FALSE(arrived);
  // Arriving on a map is no step, so the check of steps has to start from the new cell.
  last = {0, 0};
  enterMap(8, {0, 0});
  pass(2);
  EXPECT_EQ(hero().logicPos, (MapCell{2, 2}));
  EXPECT_FALSE(arrived);
  last = {1, 1};
  enterMap(9, {1, 1});
  pass(2);
  EXPECT_EQ(hero().logicPos, (MapCell{0, 2}));
  EXPECT_TRUE(arrived);

  // This goal is on map 9 itself, so leaving that map ends the walk and discards its order.
  hero().runByAStar(2, 2);
  hero().insertCustomOrder([] { ADD_FAILURE() << "he is elsewhere now"; });
  enterMap(7, {5, 5});
  pass(2);
  EXPECT_EQ(hero().logicPos, (MapCell{5, 5}));

  last = {5, 5};
  hero().runByAStar(0, 2, 9);
  // He is still far from the gate at (9, 9) when the map changes. Although map 8 is on his route,
  // the journey isn't continued, unlike above, where he had reached the gate.
  pass(0.3f);
  enterMap(8, {0, 0});
  pass(2);
  EXPECT_EQ(hero().logicPos, (MapCell{0, 0})) << "the player has had himself taken here on his way";
}

TEST_F(World, AWayLeadsAroundTheGatesThatItWouldCross) {
  write("maps/8.map", "gate 2 2 9 1 1\nmap\n.....\n.....\n.....\n.....\n.....\n");
  enterMap(8, {2, 0});
  last = {2, 0};
  for (const MapCell to : {MapCell{2, 4}, {2, 2}}) {
    hero().runByAStar(to.x, to.y);
    const auto crosses = [](const Step& step) { return step.x == 2 && step.y == 2; };
    // The straight way from (2, 0) to (2, 4) would cross the gate at (2, 2). Only when the gate is
    // the goal may it be among the steps.
    EXPECT_EQ(std::ranges::any_of(hero().stepList, crosses), to == (MapCell{2, 2}));
    EXPECT_EQ(hero().stepList.front().y, to.y);
  }
}

TEST_F(World, HeWalksUpToAnNpcBeforeHeTalks) {
  Role& smith = roleAppears(50);
  smith.pType = Role::npc;
  smith.crettypeid = 52101;
  smith.fullname = "铁匠";
  smith.standAt({8, 1});
  pass(0.1f);
  int talks = 0;
  const Listening listening = npcTouched.listen([&](const RoleRef<Role>& npc) {
    EXPECT_EQ(npc->crettypeid, 52101);
    ++talks;
  });
  tapCell({8, 1});
  // The tap selects the target at once, but the talk has to wait until he has come within two
  // cells.
  EXPECT_EQ(GetSeletedTarget(), 50);
  EXPECT_EQ(talks, 0);
  pass(3);
  EXPECT_EQ(hero().logicPos, (MapCell{6, 1}));
  EXPECT_EQ(talks, 1);
  PlayerPool.getNPCInScreenByID(52101)->touchevent();
  EXPECT_EQ(talks, 1) << "he still does";
  // The touch made during the talk isn't lost: the second talk follows once the first is closed.
  findScreen("TownsmanTalk")->close();
  pass(0.3f);
  EXPECT_EQ(talks, 2);

  hero().runByAStar(0, 1);
  pass(2);
  tapCell({8, 1});
  // The smith goes while the hero is on his way, which must cancel both the talk and the
  // selection.
  roleLeaves(50);
  pass(3);
  EXPECT_EQ(talks, 2);
  EXPECT_EQ(GetSeletedTarget(), 0);
  PlayerPool.getNPCInScreenByID(52101)->touchevent();
}

TEST_F(World, WhoIsHostileDependsOnWhomTheHeroSpares) {
  struct Case {
    int pkMode;
    std::string_view stranger, teammate, guildBrother;
  };
  hero().fullname = "云中鹤";
  // The teammate shares only the hero's group and the guild brother only his clan, so each mode
  // shows which of the two it spares: 2 the group, 3 the clan, 4 neither.
  hero().dwGroupId = hero().ClanID = 3;
  Role &stranger = roleAppears(2), &teammate = roleAppears(3), &brother = roleAppears(4);
  teammate.dwGroupId = brother.ClanID = 3;
  for (const auto& [pkMode, toStranger, toTeammate, toBrother] :
       {Case{0, neutral, friendly, friendly}, Case{2, hostile, friendly, hostile}, Case{3, hostile, hostile, friendly},
        Case{4, hostile, hostile, hostile}}) {
    hero().pkMode = pkMode;
    EXPECT_EQ(GetRelation(stranger.id), toStranger) << pkMode;
    EXPECT_EQ(GetRelation(teammate.id), toTeammate) << pkMode;
    EXPECT_EQ(GetRelation(brother.id), toBrother) << pkMode;
    EXPECT_EQ(GetRelation(hero().id), friendly) << pkMode;
  }
  hero().pkMode = 1;
  for (const Role::Infamy infamy : {Role::greyName, Role::redName}) {
    // This also shows that the stranger becomes neutral again after his infamy was reset in the
    // previous round.
    EXPECT_EQ(GetRelation(stranger.id), neutral);
    stranger.infamy = infamy;
    EXPECT_EQ(GetRelation(stranger.id), hostile) << infamy;
    stranger.infamy = Role::honest;
  }
  Role& beast = roleAppears(5);
  beast.pType = Role::monster;
  EXPECT_EQ(GetRelation(5), hostile);
  // A summon is matched to its master by name, so the hero's fullname had to be set above.
  beast.szMasterName = "云中鹤";
  EXPECT_EQ(GetRelation(5), friendly);

  teammate.fullname = beast.szMasterName = "青丘月";
  for (const int pkMode : {0, 2, 3, 4}) {
    hero().pkMode = pkMode;
    EXPECT_EQ(GetRelation(5), GetRelation(teammate.id)) << "a summon is on its master's side: " << pkMode;
  }
}

TEST_F(World, WhoHidesIsSeenByHisFriendsAlone) {
  hero().dwGroupId = 3;
  hero().pkMode = 2;
  Role& rival = roleAppears(2);
  rival.fullname = "雾里客";
  rival.standAt({4, 1});
  pass(0.1f);
  EXPECT_TRUE(reads("雾里客"));
  // Each of the two flags has to hide him alone, so just one is set in each round.
  for (const bool byFog : {false, true}) {
    rival.feature_state.hidden = !byFog;
    rival.wuyinflag = byFog;
    pass(0.1f);
    EXPECT_FALSE(reads("雾里客"));
    tapCell({4, 1});
    EXPECT_EQ(GetSeletedTarget(), 0) << "the tap was for the ground";
    hero().stopRun();
  }
  // He is still hidden by wuyinflag from the last round. Teammates see him even in modes 3 and 4,
  // in which they count as hostile.
  rival.dwGroupId = 3;
  for (const int pkMode : {2, 3, 4}) {
    hero().pkMode = pkMode;
    pass(0.1f);
    EXPECT_TRUE(reads("雾里客")) << "a teammate, whomever the hero attacks: " << pkMode;
  }
}

TEST_F(World, MonstersThatCrowdTogetherLeaveNamesLegible) {
  const std::vector<std::string> names{"灰狼", "黑狼", "白狼"};
  std::vector<Role*> wolves;
  for (const std::string& name : names) {
    Role& wolf = *wolves.emplace_back(&roleAppears(50 + static_cast<int>(wolves.size())));
    wolf.pType = Role::monster;
    wolf.fullname = name;
    wolf.standAt({6, 1});
  }
  const auto shown = [&](float after = 0.15f) {
    pass(after);
    return std::ranges::count_if(names, [](const std::string& name) { return reads(name); });
  };
  EXPECT_EQ(shown(), 1);
  wolves[2]->touchevent();
  EXPECT_EQ(shown(), 1);
  EXPECT_TRUE(reads("白狼")) << "the hero's target";

  // This is the black wolf, so wolves[1] must not be used from here on.
  roleLeaves(51);
  auto before = shown();
  int changes = 0;
  const float start = wolves[0]->sencePos.x;
  for (int i = 0; i < 1500; ++i) {
    // The wolf moves on by 1 every 20 frames and jumps by 4 to and fro every 10: the offset is 0
    // at i = 0, 4 at 10, 1 at 20 and 5 at 30.
    wolves[0]->sencePos.x = start + static_cast<float>(i / 20 + i / 10 % 2 * 4);  // it trembles while it goes
    // The exchange stores the new count and returns the old one. Both names may appear once the
    // wolves are far enough apart, and must then stay.
    if (const auto now = shown(0.02f); now != std::exchange(before, now)) ++changes;
  }
  EXPECT_EQ(before, 2);
  EXPECT_EQ(changes, 1) << "its name flickers";
}

TEST_F(World, HeFollowsAFingerThatIsHeldDown) {
  touchBegan(onScreen({4, 1}));
  // A touch this short doesn't count as held yet, so he stays where he is.
  pass(0.2f);
  EXPECT_EQ(stepsTaken, 0);
  touchMoved(onScreen({9, 2}));
  pass(1);
  EXPECT_GE(stepsTaken, 3);
  touchMoved(onScreen({hero().logicPos.x, 9}));  // behind rocks that block the way
  pass(2);
  // A held finger only leads him towards itself: he doesn't take the long way round through
  // columns 8 and 9.
  EXPECT_LE(hero().logicPos.y, 2);
  touchEnded(onScreen({9, 9}));
  // He may finish the step he has begun; after that the count must not change.
  pass(0.5f);
  const int taken = stepsTaken;
  pass(1);
  EXPECT_EQ(stepsTaken, taken);
  EXPECT_EQ(hero().state, "stand");
}

TEST_F(World, ATapOfAnotherFingerLeadsHimAwayFromTheOneThatIsHeldDown) {
  constexpr int other = 2;
  const Vec2 held = onScreen({1, 1});
  touchBegan(held);
  pass(0.5f);
  const Vec2 goal = onScreen({6, 1});
  touchBegan(goal, other);
  touchEnded(goal, other);
  pass(0.1f);
  // So small a movement must not call him back from the goal that the other finger gave him.
  touchMoved(held + Vec2{1, 0});  // a thumb always moves a little
  touchEnded(held + Vec2{1, 0});
  pass(4);
  EXPECT_EQ(hero().logicPos, (MapCell{6, 1}));
}

TEST_F(World, AThumbThatMovesOnLeadsHimAgainAfterTapsOfTheOther) {
  constexpr int other = 2;
  touchBegan(onScreen({1, 1}));
  pass(0.5f);
  for (const int column : {6, 7}) {
    const Vec2 goal = onScreen({column, 1});
    touchBegan(goal, other);
    touchEnded(goal, other);
    pass(0.5f);
  }
  // This movement is a whole cell or more, so the first finger takes the lead again.
  touchMoved(onScreen({0, 1}));
  pass(3);
  EXPECT_EQ(hero().logicPos, (MapCell{0, 1}));
}

TEST_F(World, TheServerHasTheLastWord) {
  hero().runByAStar(8, 1);
  pass(0.6f);
  // The hero is already several cells further on this client, but is put back and loses the rest
  // of his walk.
  roleMoves(1, {{1, 1}});
  EXPECT_EQ(hero().logicPos, (MapCell{1, 1}));
  EXPECT_TRUE(hero().stepList.empty());

  roleAppears(2).standAt({0, 5});
  roleMoves(2, {{1, 5}, {2, 5}, {3, 6}});
  const int own = stepsTaken;
  pass(0.3f);
  EXPECT_EQ(PlayerPool.getPlayerById(2)->logicPos, (MapCell{2, 5}));
  pass(1);
  EXPECT_EQ(PlayerPool.getPlayerById(2)->logicPos, (MapCell{3, 6}));
  EXPECT_EQ(stepsTaken, own) << "only the hero's steps are his";
  // Role 3 has never appeared; news about it must neither create it nor fail.
  roleMoves(3, {{1, 5}});
  roleLeaves(3);
  EXPECT_FALSE(PlayerPool.getPlayerById(3));

  hero().state = "die";
  EXPECT_FALSE(hero().isAbleMove());
  tapCell({5, 1});
  hero().runByAStar(5, 1);
  pass(1);
  EXPECT_EQ(hero().logicPos, (MapCell{1, 1}));
  EXPECT_THAT(problems, IsEmpty());
}

TEST_F(World, HisTreasuresGlideAfterHim) {
  const auto follower = [] {
    for (const Held<Node>& layer : G_MapLayer().children())
      for (const Held<Node>& node : layer->children())
        if (dynamic_cast<ArtifactFollow*>(node.get())) return NodeRef(node);
    return NodeRef();
  };
  write("res/img/shenqi/77.png", plainPicture(80, 40));
  hero().follower = {{8, 0}, {9, 77}};
  pass(0.1f);
  ASSERT_TRUE(follower());
  const Node &ring = *follower()->children()[0], &artefact = *follower()->children()[1];
  EXPECT_FALSE(ring.visible()) << "he has none";
  EXPECT_FLOAT_EQ(artefact.size().width, 2 * artefact.size().height) << "it keeps its shape";

  const auto gap = [&] { return hero().sencePos.x - follower()->position().x; };
  // This moves the hero at once, while the follower stays behind and the gap opens.
  hero().standAt({9, 1});
  const float far = gap();
  pass(0.5f);
  // Half a second is 30 frames at 60 a second. If 94% of the gap remains after each, about 0.16 of
  // it is left.
  EXPECT_NEAR(gap() / far, std::pow(0.94f, 30), 0.03f) << "he is slow to catch up";
  PlayerPool.removeAllPlayer(false);
  pass(0.1f);
  EXPECT_FALSE(follower());
}

// Still exists when the client ends, like a screen that is open then. The memory checks find out whether that is safe.
struct OpenToTheEnd {
  bool isOpen = false;
  // Runs when the program ends and does nothing unless the test below has set the flag.
  ~OpenToTheEnd() {
    if (isOpen) PlayerPool.getHero()->stopRun();
  }
} openToTheEnd;

// Without the World fixture no hero has been added, so these calls go through an empty reference.
TEST(Roles, AnAbsentHeroCanBeToldToStopWhenTheClientEnds) {
  openToTheEnd.isOpen = true;
  EXPECT_FALSE(PlayerPool.getHero());
  EXPECT_EQ(PlayerPool.getHero()->dwLevel, 0);
}

}  // namespace
