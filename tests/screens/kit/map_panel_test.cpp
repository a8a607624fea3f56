/*
 * Checks the panels that take the place of the quest box on certain maps. The first half opens a
 * local panel: show() stores a form in shared variables, and place.ask() leads the place to read
 * them and open the slot. The second half replays server messages and map changes through
 * player->reply, lets 0.1 seconds pass and looks at which screens are open. How long ago a message
 * came decides whether it belongs to a map, so the waits between the steps matter.
 */
#include "screens/kit/map_panel.h"

#include "client.h"
#include "engine/pause.h"
#include "player.h"
#include "proto/abyss.pb.h"
#include "proto/contests.pb.h"
#include "proto/dragon_ridge.pb.h"
#include "proto/dungeons.pb.h"
#include "proto/events.pb.h"
#include "proto/guild.pb.h"
#include "proto/logic.pb.h"
#include "proto/pavilion.pb.h"
#include "proto/quests.pb.h"
#include "proto/sieges.pb.h"
#include "state/bosses.h"
#include "state/dungeons.h"
#include "state/entrances.h"
#include "state/fighting.h"
#include "state/floor_instances.h"
#include "state/quests.h"
#include "state/timed_events.h"
#include "state/travel.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag frame = "frame", button = "leave", clockText = "time", quests = "quest box";

struct Panel : MapPanel {
  explicit Panel(MapPanelForm form) : MapPanel(std::move(form)) {}
  using MapPanel::showTime;
};
MapPanelForm form;
bool isThere = false;
Slot<Panel> panel{[] { return NodeRef(); }};
// The condition and the opener read isThere and form when they are called, not when the place is
// built, so a test sets both before the place looks at them.
PanelPlace place{panel, [] { return isThere; }, [] { return panel.open(form); }};

struct MapPanels : Client {
  MapPanels() { enterPracticeWorld(); }
  static void show(MapPanelForm shown) {
    form = std::move(shown);
    isThere = true;
    place.ask();
  }
};

// The tap only asks: left stays 0 until yes is tapped, then becomes 1. The second question
// outlives its panel, and the change of map takes it away.
TEST_F(MapPanels, TakeThePlaceOfTheQuestsAndAskBeforeTheHeroLeaves) {
  int left = 0;
  ASSERT_TRUE(shows(quests));
  show({.layout = "副本退出", .leave = button, .question = "真的要走吗？", .onLeave = [&] { ++left; }});
  EXPECT_FALSE(shows(quests));
  tap(button);
  EXPECT_TRUE(reads("真的要走吗？"));
  EXPECT_EQ(left, 0);
  tap(Tag("yes"));
  EXPECT_EQ(left, 1);

  tap(button);
  pass(0.1f);
  panel.close();
  pass(0.1f);
  EXPECT_TRUE(reads("真的要走吗？")) << "the question waits for his answer";
  EXPECT_TRUE(shows(quests));
  enterMap(1005, {20, 20});
  pass(0.1f);
  EXPECT_FALSE(reads("真的要走吗？")) << "he has left";
}

TEST_F(MapPanels, KeepTheHeroFromHisMainQuestUntilTheyClose) {
  MissionInfo->goesOnByItself = true;
  MissionInfo->RefreshAutoMission();
  show({.layout = "副本退出"});
  pass(1);
  EXPECT_FALSE(roadAhead());
  // A second panel opens and closes while the first stays open, so closing one must not free the
  // hero as long as another is left.
  Slot<Panel> other;
  other.open(MapPanelForm{.layout = "副本退出"});
  other.close();
  pass(1);
  EXPECT_FALSE(roadAhead()) << "one is still open";
  // The completed quest is told while the panel is open and the automatic fight is on, and must
  // not start him on his way. The road appears after the panel closes.
  setAutoFight(true);
  quest::Quests told;
  told.add_quests()->set_nid(MissionInfo->quests.front().nID);
  told.mutable_quests(0)->set_nactiontype(QUESTCOMPLETED);
  player->reply(told);
  pass(1);
  EXPECT_FALSE(roadAhead()) << "he leaves no fight for a quest that advances meanwhile";
  panel.close();
  pass(1);
  EXPECT_TRUE(roadAhead());
}

TEST_F(MapPanels, SlideOffTheEdgeAndBack) {
  show({.layout = "副本退出", .fold = button, .folds = frame});
  const NodeRef sliding = shown(frame), fold = shown(button);
  const Vec2 place = sliding->position();
  const MapCell cell = PlayerPool.getHero()->logicPos;
  tap(button);
  // 0.1 seconds catch the panel in the middle of its slide, so the next tap must turn it round
  // from there and bring it back to its starting position.
  pass(0.1f);
  ASSERT_LT(sliding->position().x, place.x - 1);
  fold->tap();  // the player opens the panel again at once
  pass(1);
  EXPECT_NEAR(sliding->position().x, place.x, 0.01);
  tap(button);
  pass(1);
  EXPECT_TRUE(PlayerPool.getHero()->logicPos == cell) << "a tap on the button is no way to go";
  EXPECT_LT(sliding->screenPoint({sliding->size().width, 0}).x, 1);
  fold->tap();
  pass(1);
  EXPECT_NEAR(sliding->position().x, place.x, 0.01);
}

TEST_F(MapPanels, ADoubleTapFoldsThemOnce) {
  show({.layout = "暗之BOSS1", .fold = "fold", .folds = "panel"});
  const NodeRef sliding = shown("panel");
  doubleTap("fold");
  pass(1);
  EXPECT_LT(sliding->screenPoint({sliding->size().width, 0}).x, 1);
}

TEST_F(MapPanels, CountTimeDownToItsEndAndNoFurther) {
  show({.layout = "副本退出"});
  int ends = 0;
  panel->showTime(clockText, 100);
  // The later call on the same label replaces the 100 seconds. After 1.1 seconds 1.9 are left,
  // which int() alone would cut to 1; the expected 2 means that a second that has begun still
  // counts in full.
  panel->showTime(clockText, 3, [](double left) { return std::to_string(int(left)); }, [&] { ++ends; });
  EXPECT_EQ(text(clockText), "3") << "the later one counts";
  pass(1.1f);
  EXPECT_EQ(text(clockText), "2");
  pass(5);
  EXPECT_EQ(text(clockText), "0");
  EXPECT_EQ(ends, 1);

  panel->showTime(clockText, 300, [](double left) { return std::to_string(int(left)); });
  // Unlike the timer of countDown, this clock counts skipped time: 300 - 200 - 1.1 leaves 98.9,
  // shown as 99.
  skipTime(200);  // the client was in the background
  pass(1.1f);
  EXPECT_EQ(text(clockText), "99");
}

// --- On which maps panels appear. The server's messages may come in any order.

constexpr int city = 1006, suburb = 1005, field = 1302, secondField = 1303;

// The message is built anew and player is looked up at each call, so the list below can be made
// before a test has started and be told several times. The caller must name Message, since it
// cannot be deduced from a lambda.
template <class Message>
std::function<void()> news(std::function<void(Message&)> fill) {
  return [fill] {
    Message message;
    fill(message);
    player->reply(message);
  };
}

struct Places : Client {
  Places() { enterPracticeWorld(); }

  void goes(int map, int x = 20) {
    logic::EnterMap told;
    told.set_mapid(map);
    told.mutable_logicpos()->set_x(x);
    told.mutable_logicpos()->set_y(20);
    player->reply(told);
    pass(0.1f);
  }
  void hears(const std::function<void()>& tell) {
    tell();
    pass(0.1f);
  }
  // If the panel was opened again, its node is a different one.
  static const Node* copyOf(const char* name) { return findScreen(name)->root().get(); }
};

struct Told {
  const char* panel;
  std::function<void()> tell;
};
// Built on first use, as the suite below asks for its size before a test runs. Rows with the same
// message type differ in the kind they set, which decides the panel. ToldPlaces keeps references
// into the list, so it must not change afterwards.
const std::vector<Told>& allTold() {
  static const std::vector<Told> all{
      {"FBInside", news<dungeons::InStage>([](auto& told) {
         told.set_onlyid(Instances::getOnlyIndex(1, storyLine, 1, 2));
         told.set_seconds(300);
       })},
      {"FBClass_Inside", news<dungeons::InFloor>([](auto& told) { told.set_kind(IST_SKY); })},
      {"DayFBTips", news<dungeons::DailyRun>([](auto& told) { told.set_dailykind(DTT_SOUL); })},
      {"GoldFBInside", news<dungeons::DailyRun>([](auto& told) { told.set_dailykind(DTT_GOLD); })},
      {"BreakSky_Inside", news<dungeons::BreakSky>([](auto& told) { told.set_stage(2); })},
      {"FBLianZhan_Inside", news<dungeons::Streak>([](auto& told) { told.set_inside(true); })},
      {"JiaLan_Inside", news<ridge::Jialan>([](auto& told) { told.set_inside(true); })},
      {"EndlessAbyss_Inside", news<abyss_floors::Fight>([](auto& told) { told.set_floor(2); })},
      {"PeakFB_Inside", news<events::DisorderedRealm>([](auto& told) {
         told.set_inside(true);
         told.set_wave(1);
       })},
      {"DefendMapUI", news<pavilion::Defence>([](auto& told) { told.set_inside(true); })},
      {"HeroStory", news<quest::HeroStory>([](auto& told) { told.set_inside(true); })},
      {"LoopMissionBossInside", news<quest::RingInstance>([](auto& told) { told.set_state(1); })},
      {"BossWayOut", news<logic::OnBossMap>([](auto& told) { told.set_kind(ancientBoss); })},
      {"BossInside", news<logic::OnBossMap>([](auto& told) {
         told.set_kind(fieldBoss);
         told.set_boss(30303);
       })},
      {"BossDamageInfo", news<logic::OnBossMap>([](auto& told) { told.set_kind(darkBoss); })},
      {"FantasyBossHurt", news<logic::OnBossMap>([](auto& told) {
         told.set_kind(illusionBoss);
         told.set_floor(1);
       })},
      {"GuildBossInside", news<guild::GuildBossMapRecord>([](auto& told) { told.set_bossid(30303); })},
      {"OneVOne_Inside", news<contests::Bout>([](auto&) {})},
      {"EquipEnvoy_Inside", news<events::EventState>([](auto& told) { told.set_kind(tEquipEnvoy); })},
      {"FightDebate_Inside", news<events::EventState>([](auto& told) { told.set_kind(OA_FightDebate); })},
      {"KillingFields", news<events::EventState>([](auto& told) { told.set_kind(OA_KillingFields); })},
      {"NightSiegePanel", news<sieges::NightGathering>([](auto& told) { told.set_time(60); })},
      {"MineFightInside", news<sieges::MineWar>([](auto& told) { told.set_lefttime(60); })}};
  return all;
}

struct ToldPlaces : Places, testing::WithParamInterface<std::size_t> {
  const char* name = allTold()[GetParam()].panel;
  const std::function<void()>& tell = allTold()[GetParam()].tell;
};

// Tries both orders: map then message, and message then map. On the way it checks that leaving
// closes the panel without a message, that the city opens none, and that a revival keeps the same
// node.
TEST_P(ToldPlaces, HaveTheirPanelWhicheverComesFirst) {
  goes(field);
  EXPECT_FALSE(isOpen(name));
  hears(tell);
  ASSERT_TRUE(isOpen(name)) << "told behind the map";
  const Node* const first = copyOf(name);
  pass(1);
  goes(field, 30);
  EXPECT_EQ(copyOf(name), first) << "a revival closes and begins nothing";

  // After four seconds the message is too old to count as news told ahead of the next map, so the
  // suburb must open nothing.
  pass(4);
  goes(suburb);
  EXPECT_FALSE(isOpen(name)) << "he has left, without another word";
  pass(4);
  goes(city);
  pass(4);
  hears(tell);
  EXPECT_FALSE(isOpen(name)) << "in the city he is in none of them";
  goes(field);
  ASSERT_TRUE(isOpen(name)) << "told before the map";
  pass(4);
  goes(field, 30);
  EXPECT_TRUE(isOpen(name));
  goes(city);
  EXPECT_FALSE(isOpen(name));
  pass(4);
  goes(suburb);
  EXPECT_FALSE(isOpen(name));
}
INSTANTIATE_TEST_SUITE_P(All, ToldPlaces, testing::Range(std::size_t{0}, allTold().size()),
                         [](const auto& place) { return std::string(allTold()[place.param].panel); });

// The news repeated in the suburb is about the run just left. The second comes about 0.9 seconds
// before secondField and still opens nothing there, while after 10 more seconds the same message
// counts as a new announcement for the map that follows.
TEST_F(Places, LateNewsOfOneThatHeHasLeftBringNothingBack) {
  const auto tells = news<dungeons::DailyRun>([](auto& told) { told.set_dailykind(DTT_SOUL); });
  goes(field);
  hears(tells);
  ASSERT_TRUE(isOpen("DayFBTips"));
  pass(4);
  goes(suburb);
  for (int times = 0; times < 2; ++times) {
    hears(tells);
    EXPECT_FALSE(isOpen("DayFBTips"));
    pass(0.8f);
  }
  goes(secondField);
  EXPECT_FALSE(isOpen("DayFBTips"));
  pass(10);
  hears(tells);
  goes(field);
  EXPECT_TRUE(isOpen("DayFBTips")) << "he comes back";
}

TEST_F(Places, WhoComesBackAtOnceHasTheirPanelAgain) {
  for (const auto& [name, tell] : allTold()) {
    goes(field);
    hears(tell);
    pass(4);
    goes(city);
    pass(1);
    goes(field);
    hears(tell);
    EXPECT_TRUE(isOpen(name)) << name;
    pass(4);
    goes(city);
    pass(4);
  }
}

TEST_F(Places, AWaveAnnouncedBeforeTheirPanelOpensIsCountedDown) {
  constexpr int bigDigit = 777;
  const auto announces = news<dungeons::WaveCountsDown>([](auto& told) { told.set_seconds(5); });
  for (const char* name : {"FBInside", "DayFBTips", "PeakFB_Inside", "DefendMapUI"}) {
    goes(field);
    hears(announces);
    // The projection compares panel names by text, not by pointer. The result is used unchecked,
    // so each name here must be in allTold().
    hears(std::ranges::find(allTold(), std::string_view(name), &Told::panel)->tell);
    ASSERT_TRUE(isOpen(name));
    EXPECT_TRUE(copyOf(name)->child(bigDigit)) << name;
    goes(city);
    pass(6);
  }
}

TEST_F(Places, EachFloorHasAPanelOfItsOwn) {
  const auto tells = news<dungeons::InFloor>([](auto& told) { told.set_kind(IST_SKY); });
  // Keeps the last root between calls and is true only if an open panel has a different one. The
  // cases are: told again on the same map, after a change of map, and before it.
  auto isNew = [last = NodeRef()]() mutable {
    const NodeRef now = findScreen("FBClass_Inside")->root();
    return now && changeTo(last, now);
  };
  goes(field);
  hears(tells);
  EXPECT_TRUE(isNew());
  pass(10);
  hears(tells);
  EXPECT_TRUE(isNew()) << "on the same map";
  pass(10);
  goes(secondField);
  hears(tells);
  EXPECT_TRUE(isNew()) << "told behind another map";
  pass(10);
  hears(tells);
  goes(field);
  EXPECT_TRUE(isNew()) << "and before it";
}

TEST_F(Places, AMapWithAPanelTellsAlone) {
  // The map number alone opens these panels, with no message told. One map may have two of them
  // (15003), and one panel two maps (16001 and 16101).
  constexpr std::pair<const char*, int> maps[] = {
      {"Racing_Inside", 15003},          {"Racing_Skill", 15003},        {"MoLongLing_Out", 1402},
      {"MoLongLing_TreasureSide", 1408}, {"RechargeMap_Inside", 1361},   {"DrunkDreamLand_Inside", 1232},
      {"MiningInside", 15004},           {"Pandaemonium_Inside", 16001}, {"Pandaemonium_Inside", 16101}};
  for (const auto& [name, map] : maps) {
    goes(city);
    EXPECT_FALSE(isOpen(name));
    goes(map);
    ASSERT_TRUE(isOpen(name)) << name;
    const Node* const first = copyOf(name);
    pass(1);
    goes(map, 30);
    EXPECT_EQ(copyOf(name), first) << name;
  }
}

using Login = Client;
// Nobody calls ask() here: form and isThere are set first, and entering the world must itself make
// the place look at them.
TEST_F(Login, OnAMapWithAPanelHasItInPlaceOfTheQuests) {
  form = {.layout = "副本退出"};
  isThere = true;
  enterPracticeWorld();
  EXPECT_TRUE(panel);
  EXPECT_FALSE(shows(quests));
}

}  // namespace
