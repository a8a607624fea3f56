/*
 * Checks the bar at the top of the HUD: the map's name, zone and clock, the rows of icons, the
 * level gift, the preview of the next feature and the phone's charge. The fixture writes the map
 * table and small maps, and each test enters the world itself, so that it can write further tables
 * before that. Tests then change the level, the server's time or the map, or switch icons
 * directly, and let time pass until the bar has followed. They compare places on the screen,
 * texts, floating messages and the requests collected in asked.
 */
#include <cstdlib>

#include "base/bridge.h"
#include "base/hud_icons.h"
#include "base/local_data.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "client.h"
#include "plain_picture.h"
#include "player.h"
#include "proto/activities.pb.h"
#include "proto/fight.pb.h"
#include "screens/events.h"
#include "screens/hud.h"
#include "screens/hud/top_icons.h"
#include "screens/start.h"
#include "state/function_gate.h"
#include "state/sieges.h"
#include "state/timed_events.h"
#include "state/welfare.h"
#include "world/world.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int calendar = HudIcon::calendar, daily = HudIcon::dailyTasks, shop = HudIcon::shop, siege = HudIcon::siege,
              demonHall = HudIcon::demonHall, martialContest = HudIcon::martialContest;
constexpr int firstRecharge = HudIcon::firstRecharge, recharge = HudIcon::recharge, guildBoss = HudIcon::guildBoss,
              limitedPack = HudIcon::hotPack, handset = HudIcon::channelWelfare;
constexpr Tag modeButton = "switch";

std::vector<std::string> asked;  // requests that the server has received

class TopBar : public Client {
 protected:
  TopBar() {
    // The clock must not depend on the zone of the machine that runs the tests; the 1 replaces a
    // value that is already set.
    SDL_setenv("TZ", "UTC", 1);
    // Maps 7 and 8 are two floors with marks of their own, 9 and 10 share a type but not a mark,
    // and 1006 is the city to which the tests return.
    writeTable("mapinfo",
               "MapID,MapName,传送点坐标X|dwTransmitx,传送点坐标Y|dwTransmity,特殊地图标示|nSpecialMark,"
               "MapServerIndex,支持怒技|CanAnger,是否显示目标选择,MapType\n"
               "1005,演武场,17,14,46,300,,\n1006,主城_1,32,33,0,301,,,9\n7,万魔殿一层,0,0,47,301,,\n"
               "8,万魔殿二层,0,0,48,301,,\n9,静室,0,0,0,301,,,1\n10,魔龙岭,0,0,41,1,,,1\n");
    // Two rows of two cells are enough for {1, 1}, where the tests put the hero.
    for (const char* map : {"7", "8", "9", "10", "6003"}) write("maps/" + std::string(map) + ".map", "map\n..\n..\n");
  }

  // Notes each request as one string of its numbers and its argument, so that a test can compare
  // it whole. A siege request without a name becomes "7/20 ", with the blank at its end.
  void listenToRequests() {
    player->on<activities::ActivityListRequest>(
        [](const auto& request) { asked.push_back("28/17 " + std::to_string(request.menu())); });
    player->on<logic::BossRequest>([](const auto&) { asked.emplace_back("2/11"); });
    player->on<fight::SiegeRequest>([](const auto& request) { asked.push_back("7/20 " + request.szname()); });
  }

  void show(int icon, bool visible = true) {
    SortUI3_FunionIcon(icon, visible);
    // One frame lets the row arrange itself, so that place reads the new positions.
    passFrame(1 / 60.f);
  }
  HeroRecord& hero() { return *PlayerPool.getHero(); }
  // Gives the centre of an icon on the screen, or {0, 0} if the icon isn't shown.
  Vec2 place(int tag) {
    const NodeRef icon = shown(tag);
    return icon ? icon->screenPoint(icon->centre()) : Vec2{};
  }
  // Taps an icon, and returns the message that floats after it.
  std::string answer(int tag) {
    // Older messages have to go first, or their words would be taken for the answer to this tap.
    G_MsgLayer().removeChildren();
    tap(tag);
    std::string words;
    // Joins the labels that lie directly in each message; without a message the answer is an empty
    // string.
    for (const Held<Node>& message : G_MsgLayer().children())
      for (const Held<Node>& child : message->children())
        if (const auto* label = dynamic_cast<const Label*>(child.get())) words += label->text();
    return words;
  }
};

TEST_F(TopBar, TellsWhereTheHeroIsAndWhatTimeItIs) {
  enterPracticeWorld();
  EXPECT_EQ(text("map name"), "主城");
  EXPECT_EQ(text("zone"), "安全区 ");
  EXPECT_EQ(text("clock"), "16:00") << "where the operator is";
  const MapCell start = hero().logicPos;
  EXPECT_EQ(text("coordinates"), std::to_string(start.x) + "," + std::to_string(start.y));
  hero().runByAStar(start.x + 2, start.y);
  pass(2);
  EXPECT_EQ(text("coordinates"), std::to_string(start.x + 2) + "," + std::to_string(start.y));
  // Together with the run 67 seconds have passed, which turns the minute once.
  pass(65);
  EXPECT_EQ(text("clock"), "16:01");
  // The operator is 8 hours east, so 16:01 there is 08:01 in Greenwich and 13:31 at 5.5 hours
  // east.
  UtiltityTool.hoursEastOfGreenwich = 5.5;
  pass(1.1f);
  EXPECT_EQ(text("clock"), "13:31") << "and where another one is";

  constexpr const char* warning = "您已进入战斗区，请小心其他玩家";
  EXPECT_FALSE(reads(warning));
  hero().runByAStar(32, 39);
  // Waits 10 seconds at most and stops as soon as the zone changes, while the warning still
  // floats.
  for (int tenths = 0; tenths < 100 && text("zone") == "安全区 "; ++tenths) pass(0.1f);
  EXPECT_EQ(text("zone"), "战斗区 ");
  EXPECT_TRUE(reads(warning));
  enterMap(1005, {1, 1});
  pass(0.1f);
  EXPECT_EQ(text("map name"), "演武场");
  EXPECT_EQ(text("zone"), "战斗区 ");

  enterMap(1006, start);
  arrive();
  // Three seconds let the old warning disappear, so that one found later must be new.
  pass(3);
  EXPECT_EQ(text("zone"), "安全区 ");
  EXPECT_FALSE(reads(warning));
  enterMap(1005, {1, 1});
  arrive();
  pass(0.1f);
  EXPECT_TRUE(reads(warning)) << "also after a flight";
  enterMap(1006, start);
  arrive();
  pass(3);
  constexpr int tower = 2006;
  enterMap(tower, {1, 1});
  arrive();
  pass(0.1f);
  EXPECT_EQ(text("zone"), "战斗区 ");
  EXPECT_FALSE(reads(warning)) << "he is alone there";
}

TEST_F(TopBar, TheServerSaysWhenTheNextSiegeIs) {
  // The hours are seconds of the day: 57600 is 16:00 and 64800 is 18:00. By the table alone the
  // siege would be starting right now, on Friday.
  writeTable("huodong",
             "编号,活动名称|name,活动时间|times,周几开启|week,等级需求|needlv\n4,王城争霸,57600/64800,5,1\n"
             "5,守炉之夜,64800/67200,,1\n");
  enterPracticeWorld();  // the clock shows a Friday, 16:00
  constexpr int day = 86'400;
  const struct {
    int opensIn;
    bool isOn;
    const char* note;
  } cases[] = {{5 * day, false, "5天后开启"}, {9 * day, false, "7天后开启"}, {0, true, ""}};
  for (const auto& [opensIn, isOn, note] : cases) {
    (*royalCity)->NextOpenTime = server.time() + opensIn;
    pass(1.1f);
    EXPECT_EQ(shows(HudIcon::presentEvent), isOn) << opensIn;
    EXPECT_EQ(shows(siege), !isOn) << opensIn;
    // During the siege its own icon is hidden and shown finds nothing, so there is no note to
    // read.
    if (const NodeRef icon = shown(siege)) {
      EXPECT_TRUE(reads(note, *icon)) << opensIn;
    }
  }
}

TEST_F(TopBar, TellsWhatIsOnAndWhatComesNext) {
  // The race runs from 16:00 to 16:25, the hunt from 17:00 to 18:00 and the night of the fire from
  // 18:00. The mines have no hours and may appear in neither icon.
  writeTable("huodong",
             "编号,活动名称|name,活动时间|times,等级需求|needlv,活动图标|icon,预览图标|icon,面板内排序\n"
             "5,守炉之夜,64800/67200,1,anvil,fire,\n22,矿洞争霸,,1,,,101\n25,踏春赛马,57600/59100,1,horse,,\n"
             "32,秋猎,61200/64800,1,bow,,\n");
  // The next event takes its picture from the second icon column, fire, and not from the first,
  // anvil. The file is written here so that it can be found.
  const std::string theirs = "res/UIEditor/Ostrel/gongnnegyugao/fire.png";
  write(theirs, plainPicture(64, 64));
  enterPracticeWorld();
  // The server opened one minute less than 6 days ago. That still holds back the hunt, so the
  // later night of the fire is announced as next.
  server.opened = server.time() - 6 * 86400 + 60;
  ActivityState->crossServer = {BS_AT_MINEWAR};  // which is only in its menu
  pass(1.1f);
  EXPECT_TRUE(reads("准备阶段\n剩余15分", *shown(HudIcon::presentEvent)));
  EXPECT_EQ(shown(HudIcon::presentEvent)->find<Image>("picture")->path(), "skin/icon/horse.png");
  EXPECT_TRUE(reads("守炉之夜", *shown(HudIcon::nextEvent)));
  EXPECT_EQ(shown(HudIcon::nextEvent)->find<Image>("picture")->path(), theirs) << "on a Friday";
  // Now it opened 6 days and one minute ago, and the hunt, which begins an hour earlier than the
  // fire, takes the place.
  server.opened -= 120;
  pass(1.1f);
  EXPECT_TRUE(reads("秋猎", *shown(HudIcon::nextEvent))) << "no longer held back";
}

TEST_F(TopBar, WhoTapsAnEventAsItEndsMeetsNoEmptyPage) {
  // The event lasts from 16:00 to 16:10, the 600 seconds by which the clock jumps below.
  writeTable("huodong", "编号,活动名称|name,活动时间|times,等级需求|needlv\n5,守炉之夜,57600/58200,1\n");
  enterPracticeWorld();
  pass(1.1f);
  ASSERT_TRUE(shows(HudIcon::presentEvent));
  const auto open = G_UILayer().children().size();
  const Vec2 icon = place(HudIcon::presentEvent);
  // No frame passes between the jump and the touch, so the finger still meets the icon of an event
  // that is already over.
  server.set(server.clock() + 600);
  touch(icon);
  pass(0.5f);
  EXPECT_EQ(G_UILayer().children().size(), open);
}

TEST_F(TopBar, PromisesNothingToWhoIsTooLowForIt) {
  enterPracticeWorld();
  hero().dwLevel = 5;
  // The bar is built anew so that it chooses its icons for level 5. The old one has to close
  // first, because UI_MainUI_3 gives nothing while a bar exists.
  findScreen("TopBar")->close();
  G_HudLayer().add(Held<Node>(UI_MainUI_3().get()));
  EXPECT_FALSE(shows(demonHall));
}

TEST_F(TopBar, OffersToSignUpBeforeAContestAndPromisesNoEventWithoutHours) {
  // The siege has no hours here, so its icon may not promise a day. The contest begins at 17:00,
  // an hour from now, and its icon is there already.
  writeTable("huodong", "编号,活动名称|name,活动时间|times,等级需求|needlv\n4,王城争霸,,1\n21,武斗大会,61200/63000,1\n");
  enterPracticeWorld();
  pass(1.1f);
  EXPECT_TRUE(reads("武斗大会", *shown(HudIcon::nextEvent)));
  EXPECT_TRUE(shows(martialContest));
  EXPECT_FALSE(reads("7天后开启", *shown(siege)));
}

TEST_F(TopBar, ClosesAtLogoutAndBeginsAnew) {
  enterPracticeWorld();
  // There is a bar already, so a second one isn't made.
  EXPECT_FALSE(UI_MainUI_3());
  SortUI3_FunionIcon(guildBoss, true);
  EXPECT_TRUE(shows(guildBoss));
  // Leaves the bar on its other rows; the calendar seen after the next login shows that this
  // choice was not kept.
  tap(modeButton);
  pass(1);
  g_LogOutGame();
  pass(1);
  EXPECT_THAT(G_HudLayer().children(), IsEmpty());
  // Without a bar these two calls must do no harm, and the next bar must not remember them.
  SortUI3_FunionIcon(guildBoss, true);
  g_UpdateFuncIconTipDot(23354, true);
  enterPracticeWorld();
  EXPECT_TRUE(shows(calendar));
  EXPECT_FALSE(shows(23354));
  EXPECT_FALSE(shows(guildBoss));
}

TEST_F(TopBar, IconsStandSideBySideFromTheRight) {
  enterPracticeWorld();
  const Vec2 first = place(martialContest);
  // Neighbours stand 90 apart, counted from the right, and the calendar's row is 85 above this
  // one.
  EXPECT_EQ(place(siege), first - (Vec2{90, 0}));
  EXPECT_EQ(place(calendar), first + (Vec2{0, 85}));
  const Vec2 second = place(siege), third = place(HudIcon::bosses);
  // A hidden icon leaves no gap, and when it returns it takes its old place instead of the end of
  // the row.
  show(martialContest, false);
  EXPECT_FALSE(shows(martialContest));
  EXPECT_EQ(place(siege), first);
  EXPECT_EQ(place(HudIcon::bosses), second);
  show(martialContest);
  EXPECT_EQ(place(martialContest), first);
  EXPECT_EQ(place(HudIcon::bosses), third);

  show(HudIcon::presentEvent);
  const Vec2 alone = place(HudIcon::presentEvent);
  // The order in a row is fixed and doesn't follow the order of the calls: the next event takes
  // the outer place, and the present one, shown earlier, moves 90 to the left.
  show(HudIcon::nextEvent);
  EXPECT_EQ(place(HudIcon::nextEvent), alone);
  EXPECT_EQ(place(HudIcon::presentEvent), alone - (Vec2{90, 0}));
  show(12345);  // an icon that doesn't exist
}

TEST_F(TopBar, FeaturesAppearAsTheyOpen) {
  enterPracticeWorld();
  hero().dwLevel = 21;
  // The level was written directly, so the features have to be counted again before the bar can
  // change.
  FunctionOpen.refresh();
  pass(0.1f);
  EXPECT_TRUE(shows(shop));
  EXPECT_FALSE(shows(daily));
  // The shop holds this place only as long as the daily tasks, which open at 22, are missing; they
  // then take it over.
  const Vec2 free = place(shop);
  hero().dwLevel = 22;
  FunctionOpen.refresh();
  pass(0.1f);
  EXPECT_TRUE(shows(daily));
  EXPECT_EQ(place(daily), free);
}

TEST_F(TopBar, FeaturesAndActivitiesTakeTurns) {
  enterPracticeWorld();
  const Vec2 first = place(martialContest);
  EXPECT_FALSE(shows(firstRecharge));
  // The first recharge would otherwise stand in its row too and shift the places compared below.
  SortUI3_FunionIcon(firstRecharge, false);
  tap(modeButton);
  SortUI3_FunionIcon(HudIcon::dailyRecharge, true);  // while the icons are moving
  // Halfway through the change neither set is visible: the old icons have gone and the new ones
  // haven't come.
  pass(0.25f);
  EXPECT_FALSE(shows(calendar));
  EXPECT_FALSE(shows(recharge));
  pass(0.35f);
  EXPECT_EQ(place(HudIcon::dailyRecharge), first);
  EXPECT_EQ(place(recharge), first - (Vec2{90, 0}));

  tap(modeButton);  // ignored, because the icons are still moving
  pass(0.6f);
  EXPECT_TRUE(shows(recharge));
  tap(modeButton);
  pass(0.6f);
  EXPECT_FALSE(shows(recharge));
  EXPECT_EQ(place(martialContest), first);

  g_changeBaseIconOrActivity(true);
  pass(0.6f);
  EXPECT_TRUE(shows(calendar));
  // The second call turns the change round at once and ends at the features. Unlike a tap, it
  // isn't lost while the icons move.
  g_changeBaseIconOrActivity(false);
  g_changeBaseIconOrActivity();
  pass(1);
  EXPECT_EQ(place(martialContest), first);
  EXPECT_FALSE(shows(recharge));
}

TEST_F(TopBar, TheDragonRidgeShowsTheFewFeaturesThatAreOfUseThere) {
  enterPracticeWorld();
  // The ridge must show the same icons whichever set was chosen before, and the city must show the
  // features again afterwards.
  for (const bool features : {true, false}) {
    g_changeBaseIconOrActivity(features);
    pass(1);
    enterMap(10, {1, 1});
    arrive();
    pass(1);
    EXPECT_TRUE(shows(shop)) << features;
    EXPECT_FALSE(shows(daily)) << features;
    EXPECT_FALSE(shows(recharge)) << features;
    enterMap(1006, {1, 1});
    pass(1);
    EXPECT_TRUE(shows(daily)) << features;
  }
}

TEST_F(TopBar, IconsBeyondTheEdgeAreDrawnIntoView) {
  enterPracticeWorld();
  listenToRequests();
  g_changeBaseIconOrActivity();
  pass(1);
  constexpr int last = HudIcon::wishingTree;
  // A place of {0, 0} for an icon that isn't shown counts as out of view too.
  const auto isInView = [&] { return place(last).x > 400; };
  for (const bool there : {true, false}) {  // to the end and back
    // Each round has to begin at the opposite end, otherwise its taps would prove nothing.
    EXPECT_NE(isInView(), there);
    for (int taps = 0; taps < 10 && isInView() != there; ++taps) {
      tap(Tag("more activities"));
      pass(0.5f);
    }
  }
  EXPECT_FALSE(isInView());
  const Vec2 finger = place(recharge);
  // The same way is now made by finger. Each pull begins on an icon and goes 250 to the right, so
  // it could be mistaken for a tap on that icon.
  for (int pull = 0; pull < 5 && !isInView(); ++pull) {
    touchBegan(finger);
    touchMoved(finger + Vec2{250, 0});
    touchEnded(finger + Vec2{250, 0});
    pass(1);
  }
  EXPECT_TRUE(isInView());
  EXPECT_THAT(asked, IsEmpty()) << "a finger that draws opens nothing";
  tap(last);
  pass(0.1f);
  EXPECT_EQ(asked.size(), 1u);
}

TEST_F(TopBar, AWiderWindowShowsMoreIcons) {
  enterPracticeWorld();
  pass(3);
  // Gives the window more room at its sides and tells whether the arrow can still be tapped, which
  // it can only while icons lie beyond the edge.
  const auto needsArrow = [this](float beside) {
    showBeside({beside, 0});
    pass(0.5f);
    return shown(Tag("more features"))->touchable();
  };
  EXPECT_TRUE(needsArrow(0));
  EXPECT_FALSE(needsArrow(250));
  tap(HudIcon::soulMap);
  EXPECT_TRUE(isOpen("SoulCircle_Map"));
  // This also takes the additional room away again.
  EXPECT_TRUE(needsArrow(0));
}

TEST_F(TopBar, ATapOpensOrTellsWhyNot) {
  enterPracticeWorld();
  listenToRequests();
  struct Case {
    int map, icon;
    const char *answer, *command;
  };
  // Each case names the map, the icon, the message expected after the tap and the request expected
  // at the server. A refusal has a message and no request.
  const Case cases[] = {
      {1005, calendar, "", ""},
      {7, calendar, "请退出万魔殿后再参与日常活动", ""},
      {8, calendar, "请退出万魔殿后再参与日常活动", ""},
      {1006, HudIcon::bosses, "", "2/11"},
      {7, HudIcon::bosses, "请退出万魔殿后再参与挑战BOSS", ""},
      {1006, siege, "", "7/20 "},
      {1304, siege, "跨服地图与战场中无法加入攻城战", ""},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(std::to_string(one.icon) + " on " + std::to_string(one.map));
    enterMap(one.map, {1, 1});
    arrive();
    pass(0.1f);
    asked.clear();  // the panel of the map may have asked for something
    EXPECT_EQ(answer(one.icon), one.answer);
    pass(0.1f);
    EXPECT_EQ(asked.empty() ? "" : asked.front(), one.command);
    pass(5);  // until the icon can be tapped again
    asked.clear();
    // A page left open would lie above the icons of the next case.
    for (const char* opened : {"ActivityShow", "HuangChangMainUI"}) findScreen(opened)->close();
  }
  tap(martialContest);
  EXPECT_TRUE(isOpen("EquipEnvoy"));
  CloseUI_EquipEnvoy();
  // If the feature opens on day N, the server opened N - 2 full days ago and is in day N - 1, so
  // one day is missing. Another 86400 seconds complete it.
  server.opened = server.time() - 86400 * (FunctionOpen.GetFunctionOpenDay(features::demonHall) - 2);
  EXPECT_EQ(answer(demonHall), "万魔殿功能1天后开启");
  server.opened -= 86400;
  EXPECT_EQ(answer(demonHall), "");
  EXPECT_TRUE(isOpen("Pandaemonium_Main"));
}

TEST_F(TopBar, AStoryOfItsOwnHasNoIcons) {
  enterPracticeWorld();
  // This map takes away the icons and their switch but leaves the map's name; the city brings both
  // back.
  enterMap(6003, {1, 1});
  pass(0.1f);
  EXPECT_FALSE(shows(calendar));
  EXPECT_FALSE(shows(modeButton));
  EXPECT_TRUE(shows(Tag("map name")));
  enterMap(1006, {1, 1});
  pass(0.1f);
  EXPECT_TRUE(shows(calendar));
  EXPECT_TRUE(shows(modeButton));
}

TEST_F(TopBar, SomeIconsFollowRulesOfTheirOwn) {
  enterPracticeWorld();
  // Asks for the icon and then looks whether it really became visible, so that a rule of its own
  // can refuse. The node is fetched by its tag because it may be hidden.
  const auto isThere = [](int tag) {
    SortUI3_FunionIcon(tag, true);
    return g_GetMainUI3_TagNode(tag)->visible();
  };
  // The added second keeps the server just inside the given day. The pack needs both: no more than
  // 7 days and at least level 60.
  for (const auto& [day, level, there] : {std::tuple(7, 60, true), {8, 60, false}, {7, 59, false}}) {
    server.opened = server.time() - 86400 * day + 1;
    hero().dwLevel = level;
    EXPECT_EQ(isThere(limitedPack), there) << day << ", " << level;
  }
  EXPECT_FALSE(isThere(handset));
  // The siege ignores a plain request to hide; only the third argument enforces it.
  SortUI3_FunionIcon(siege, false);
  EXPECT_TRUE(shows(siege));
  SortUI3_FunionIcon(siege, false, true);
  EXPECT_FALSE(shows(siege));

  UtiltityTool.iosDebug = true;
  for (const HudIcon::Icon sold : {HudIcon::welfare, HudIcon::treasureHunt, HudIcon::downloads})
    EXPECT_FALSE(isThere(sold)) << sold;
  EXPECT_EQ(Load_Local_Data(0, "fuliicon"), "tag-17138");
}

TEST_F(TopBar, AnActivityHasItsIconWhileItRuns) {
  enterPracticeWorld();
  const auto isThere = [](int tag) { return g_GetMainUI3_TagNode(tag)->visible(); };
  g_changeBaseIconOrActivity(false);
  pass(1);
  constexpr int operations = HudIcon::festivities, firstDays = HudIcon::firstDays, lottery = HudIcon::treasureLottery,
                tree = HudIcon::wishingTree;
  // Until the server has sent its list, all four are visible.
  for (const int icon : {operations, firstDays, lottery, tree}) EXPECT_TRUE(isThere(icon)) << icon;
  // The list names a single open activity. The festivities stay because of it, while the three
  // that it doesn't name must go.
  activities::RunningActivities running;
  running.add_rows()->set_subid(501);
  running.mutable_rows(0)->set_isopen(true);
  player->reply(running);
  pass(0.1f);
  EXPECT_TRUE(isThere(operations));
  for (const int icon : {firstDays, lottery, tree}) EXPECT_FALSE(isThere(icon)) << icon;
  EXPECT_TRUE(isThere(recharge)) << "offers cards at all times";
}

TEST_F(TopBar, ALevelGiftIsClaimedByItsPlace) {
  constexpr int gift = 16175;
  writeTable("reward",
             "编号,类型,奖励索引|index,人物等级|needlevel,物品奖励|Reward,物品奖励法|Reward,物品奖励道|Reward\n"
             "301,3,7,1,701001-5,701001-5,701001-5\n302,3,8,2,701001-5,701001-5,701001-5\n");
  enterPracticeWorld();
  std::vector<int> claimed;
  player->on<activities::WelfareClaim>([&](const auto& claim) { claimed.push_back(claim.index()); });
  // Both values are sets of bits: 3 says that both gifts are reached, and 1 that the first has
  // been taken. What remains is the second, at place 1 counted from 0; neither its number 302 nor
  // its index 8 may be sent.
  WelfareInfo->records[welfareType::levelGifts] = {.dwValue1 = 3, .dwValue2 = 1};
  welfareChanged();
  pass(3);
  tap(gift);
  pass(0.2f);
  EXPECT_THAT(claimed, ElementsAre(1));
}

TEST_F(TopBar, LevelGiftsAreClaimedOneByOne) {
  constexpr int gift = 16175;
  constexpr Tag words = "gift state", icon = "gift slot";
  enterPracticeWorld();
  ASSERT_TRUE(shows(gift));
  const Vec2 home = place(gift);
  const int claimable = WelfareInfo->waiting(welfareType::levelGifts);
  // At least two are needed, or no next gift would show itself after the first claim.
  ASSERT_GT(claimable, 1);
  EXPECT_EQ(text(words), "点击领取");
  tap(gift);
  pass(0.3f);
  EXPECT_EQ(WelfareInfo->waiting(welfareType::levelGifts), claimable - 1);
  EXPECT_LT(place(gift).x, home.x) << "the next one shows itself first";
  // The touch hits no widget of the gift; it only has to send it back to its usual place.
  touch({300, 300});
  pass(0.7f);
  EXPECT_EQ(place(gift), home) << "a tap beside it is enough";
  // One gift is claimed already, so the loop runs once less than there were: with 3 it claims the
  // remaining 2. Each wait gives the next one time to show itself and return.
  for (int left = claimable; left > 1; --left) {
    tap(gift);
    pass(2.5f);
  }
  EXPECT_EQ(text(words), "1转10级领取");
  const WelfareRecord had = (*WelfareInfo)[welfareType::levelGifts];
  // The record is emptied and then restored, as if the server's news came late. Neither step may
  // count as a new gift and move the icon.
  for (const WelfareRecord& told : {WelfareRecord(), had}) {
    WelfareInfo->records[welfareType::levelGifts] = told;
    welfareChanged();
    pass(0.1f);
    EXPECT_EQ(place(gift), home) << "what is told late brings him no new one";
  }
  // With nothing left to claim, the tap shows what the next gift holds.
  tap(*shown(gift)->find(icon));
  EXPECT_TRUE(isOpen("BagItem_GainAll"));
  for (const int map : {7, 1006, 9}) {
    enterMap(map, {1, 1});
    pass(0.1f);
    EXPECT_EQ(shows(gift), map == 1006) << "only in the open world: " << map;
  }
}

TEST_F(TopBar, AGiftThatCantBeClaimedIsntPromised) {
  constexpr int gift = 16175;
  std::string table = "编号,类型,奖励索引|index,人物等级|needlevel,物品奖励|Reward,物品奖励法|Reward,物品奖励道|Reward\n";
  // One row more than the 32 bits in which the server keeps the claimed gifts.
  for (int row = 0; row < 33; ++row)
    table += std::to_string(row + 1) + ",3," + std::to_string(row) + ",90,701001-1,701001-1,701001-1\n";
  writeTable("reward", table);
  enterPracticeWorld();
  WelfareRecord& record = WelfareInfo->records[welfareType::levelGifts];
  // With 31 bits set, the gift at place 31 is still open. With all 32 set only the 33rd row is
  // left, and since no bit stands for it, it must not be offered.
  for (const std::uint32_t had : {~0u >> 1, ~0u}) {
    record = {had, had};
    welfareChanged();
    pass(0.1f);
    EXPECT_EQ(shows(gift), had != ~0u) << "the server can tell of 32";
  }
}

TEST_F(TopBar, TellsWhichFeatureOpensNext) {
  constexpr Tag preview = "preview";
  enterPracticeWorld();
  // One level below the daily tasks, which makes them the next feature to announce.
  hero().dwLevel = 21;
  heroChanged();
  ASSERT_TRUE(shows(preview));
  EXPECT_TRUE(reads("每日任务", *shown(preview)));
  EXPECT_TRUE(reads("22级开启", *shown(preview)));
  tap(preview);
  pass(0.2f);
  EXPECT_TRUE(hero().stepList.empty()) << "he stays where he is";
  // At this level nothing is left to open, so the preview has to go.
  hero().dwLevel = 500;
  heroChanged();
  EXPECT_FALSE(shows(preview));
}

TEST_F(TopBar, TheSwitchTellsOfTheOtherRows) {
  constexpr Tag dot = "switch dot";
  constexpr int firstRechargeDot = 1619;
  enterPracticeWorld();
  pass(3);
  // All dots are put out first, so that the switch can light up only for what the test does next.
  for (const TopIcon& icon : topIcons())
    if (icon.dot) g_UpdateFuncIconTipDot(icon.dot, false);
  pass(1.1f);
  EXPECT_FALSE(shows(dot));
  // The first recharge stands in the rows that are hidden now, so its dot can be told only by the
  // switch.
  g_UpdateFuncIconTipDot(firstRechargeDot, true);
  pass(1.1f);
  EXPECT_TRUE(shows(dot));
  g_UpdateFuncIconTipDot(firstRechargeDot, false);
  pass(1.1f);
  EXPECT_FALSE(shows(dot));
  // Hiding the icon first makes its return count as new, and this lights the switch without any
  // dot being set.
  SortUI3_FunionIcon(HudIcon::dailyRecharge, false);
  SortUI3_FunionIcon(HudIcon::dailyRecharge, true);  // a new icon
  pass(1.1f);
  EXPECT_TRUE(shows(dot));
}

TEST_F(TopBar, AnArrowTellsOfADotBeyondTheEdge) {
  constexpr Tag arrow = "more features";
  enterPracticeWorld();
  pass(3);
  // The arrow's own dot is its last child. It follows after about a second, hence the wait before
  // looking.
  const auto calls = [&] {
    pass(1.1f);
    return shown(arrow)->children().back()->visible();
  };
  for (const TopIcon& icon : topIcons())
    if (icon.dot) g_UpdateFuncIconTipDot(icon.dot, false);
  ASSERT_FALSE(calls());
  // Keeps the last visible icon of the second row that has a dot; this is the one that lies beyond
  // the edge.
  const TopIcon* last = nullptr;
  for (const TopIcon& icon : topIcons())
    if (icon.row == IconRow::features2 && icon.dot && g_GetMainUI3_TagNode(icon.tag)->visible()) last = &icon;
  ASSERT_TRUE(last);
  g_UpdateFuncIconTipDot(last->dot, true);
  EXPECT_TRUE(calls()) << last->name;
}

TEST_F(TopBar, SomePlacesHaveNoMap) {
  // Replaces the fixture's table, so that the city now has mark 34 instead of 33, and a tap for
  // its map brings only a message.
  writeTable("mapinfo", "MapID,MapName,特殊地图标示|nSpecialMark\n1006,主城,34\n");
  enterPracticeWorld();
  EXPECT_EQ(answer(53798), "该活动无法开启小地图");
}

TEST_F(TopBar, APhoneShowsItsCharge) {
  // Answers at once with the given charge as text, as the bar expects it from the phone.
  struct Phone : Bridge {
    explicit Phone(const std::string& charge) : charge(charge) {}
    void GetTgtInfo(Told tell) override { tell("{\"battery\": \"" + charge + "\"}"); }
    const std::string charge;
  };
  enterPracticeWorld();
  EXPECT_FALSE(shows("charge fill"));
  UtiltityTool.targetPlatform = Platform::android;
  // 37 percent fill 0.37 of the length. Values outside 0 to 100, such as -1 and 250, are drawn as
  // a full battery.
  for (const auto& [charge, length] : {std::pair("37", 0.37f), {"-1", 1}, {"250", 1}}) {
    setBridge(std::make_unique<Phone>(charge));
    // The bar asks for the charge only now and then, so the wait must be long enough for it to ask
    // the new bridge.
    pass(11);
    ASSERT_TRUE(shows("charge fill"));
    EXPECT_FLOAT_EQ(shown(Tag("charge fill"))->scale().x, length) << charge;
  }
}

}  // namespace
