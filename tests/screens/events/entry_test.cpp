/*
 * Tests how the hero gets into events and dungeons, sweeps them and is told about them, including
 * matches played on another server. Entry starts on a Friday at 08:00 in the practice world; at()
 * moves the clock within that day or beyond it, and open() shows a fresh entrance panel. After a
 * tap the tests look at the text shown, the hero's map, insideEvent or the requests collected in
 * asked. SeasonMatch builds on Entry and replaces the statistics service with a local answer,
 * which a test sets before it calls ask(). The clock, the hero and the state objects keep each
 * change, so the order of steps within a test matters.
 */
#include "base/hud_icons.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "base/text.h"
#include "client.h"
#include "engine/http.h"
#include "engine/pause.h"
#include "player.h"
#include "practice/accounts.h"
#include "practice/belongings.h"
#include "practice/game_server.h"
#include "proto/activities.pb.h"
#include "proto/dragon_ridge.pb.h"
#include "proto/dungeons.pb.h"
#include "proto/events.pb.h"
#include "proto/fight.pb.h"
#include "screens/events.h"
#include "screens/start.h"
#include "state/contests.h"
#include "state/daily_dungeons.h"
#include "state/daily_times.h"
#include "state/dungeons.h"
#include "state/entrances.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/gains.h"
#include "state/guild_bosses.h"
#include "state/mail.h"
#include "state/quests.h"
#include "state/server_list.h"
#include "state/session.h"
#include "state/streak.h"
#include "state/timed_events.h"
#include "state/travel.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag enter = "enter", caption = "enter text", sweep = "sweep", secondEnter = "second enter", note = "note";
constexpr int presentEvent = HudIcon::presentEvent;

// Being global, it keeps its entries when a test ends, so the test of the blood road empties it
// before it counts.
std::vector<std::string> asked;  // requests that the server has received

struct Entry : Client {
  Entry() {
    useTestClock(1'800'000'000 - 8 * 3600);  // Friday 2027-01-15, 08:00
    enterPracticeWorld();
    player->on<logic::EnterCrossServerEvent>([](const auto& request) {
      asked.push_back("2/134 " + std::to_string(request.type()));
      // Requests of other types are only noted. The contest is really joined, because its test
      // goes on to check insideEvent.
      if (request.type() == BS_AT_CONTEST) player->joinsWar(BS_AT_CONTEST);
    });
    player->on<ridge::PassGate>([](const auto& request) { asked.push_back("31/32 " + std::to_string(request.to())); });
  }
  // Needs a hero in the world. Tests that change servers therefore check PlayerPool.getHero() for
  // null before they use this.
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  void open(int kind, SweepOffer offer = {}) {
    // Closing the former panel first makes the new one work out its buttons and notes from the
    // present state.
    CloseUI_EquipEnvoy();
    PushUI(UI_EquipEnvoy(kind, offer));
    pass(0.7f);
  }
  void at(int hour, int minute = 0) {
    // Counts from Friday's midnight, 16 hours before the base time: at(10, 15) gives
    // 1,799,979,300. Hours above 23 reach later days, so at(24, 1) is 00:01 on Saturday. The clock
    // can also be set back. The 1.1 seconds afterwards let the game notice the new time.
    useTestClock(1'800'000'000 - 16 * 3600 + hour * 3600 + minute * 60);
    pass(1.1f);
  }
  static int map() { return Map_GetNowMapData().MapID; }
};

TEST_F(Entry, WhoHasBoughtWineIsDoneWithThePanel) {
  constexpr Tag buy = "take";
  open(OA_DrunkDreamLand4);
  tap(sweep);
  pass(0.1f);
  ASSERT_TRUE(isOpen("QuickPurchase") && isOpen("EquipEnvoy"));
  tap(buy);
  pass(0.1f);
  EXPECT_FALSE(isOpen("QuickPurchase"));
  EXPECT_FALSE(isOpen("EquipEnvoy"));
}

TEST_F(Entry, WhoHasToRestAfterAStreakReadsHowLong) {
  constexpr int readyAt = 0, seconds = 98;
  // 98 seconds are 01:38, but about a second goes by before the text is read. The check therefore
  // stops at 01:3, which fits 01:30 to 01:39.
  player->character.grown["streak"][readyAt] = static_cast<int>(systemTime()) + seconds;
  send_msg_9_9();
  pass(0.2f);
  open(OA_InsKillSerial);
  tap(secondEnter);
  pass(0.2f);
  ASSERT_TRUE(isOpen("FBLianZhan_Enter"));
  EXPECT_TRUE(reads("副本冷却:01:3"));
}

TEST_F(Entry, AnEventTakesTheHeroToItsMap) {
  const int town = map();
  open(tEquipEnvoy);
  tap(enter);
  pass(0.3f);
  EXPECT_TRUE(reads("活动未开启"));
  EXPECT_EQ(map(), town);
  at(10, 15);
  open(tEquipEnvoy);
  EXPECT_TRUE(reads("重装使者"));
  EXPECT_FALSE(shows(sweep));
  tap(enter);
  pass(0.3f);
  EXPECT_FALSE(isOpen("EquipEnvoy"));
  EXPECT_EQ(map(), 2101);
  EXPECT_EQ(insideEvent->kind, tEquipEnvoy);
  EXPECT_TRUE(reads("波        数：1/10"));
  // Only the first digit is compared, since the time left goes on running.
  EXPECT_TRUE(reads("活动入口关闭：2"));
  tap("退出");
  EXPECT_TRUE(reads("确定退出重装使者活动地图？"));
  tap("确定");
  pass(0.3f);
  EXPECT_EQ(map(), 1006);
  EXPECT_EQ(insideEvent->kind, 0);
}

TEST_F(Entry, TheTwinKingsTellWhoHoldsTheirDust) {
  // Puts a message's content straight into insideEvent and announces it, so that any pair of times
  // can be tried without waiting for a real event.
  const auto tell = [&](double next, double endleft) {
    *insideEvent = {.kind = OA_GenuineAndShamBoss, .next = next, .endleft = endleft, .owner = {"沐晚晴"}};
    insideEventChanged();
    pass(0.1f);
  };
  enterMap(1301, {20, 20});
  tell(95, 1260);
  EXPECT_TRUE(reads("尸王刷新时间：01:35"));
  EXPECT_TRUE(reads("星尘拥有者：沐晚晴"));
  // The next king is still given as 95 seconds away, but with only 60 seconds left the panel must
  // say that all have come.
  tell(95, 60);
  EXPECT_TRUE(reads("尸王刷新时间：已刷完"));
  EXPECT_TRUE(reads("剩余时间：01:00"));
  tell(2, 305);  // the hero arrives after the last king has appeared, so no further message follows
  // After 2.5 seconds the countdown has run out with 302.5 of the 305 seconds left, and the panel
  // still waits at 00:00. Four seconds later 298.5 are left and the text must change by itself.
  pass(2.5f);
  EXPECT_TRUE(reads("尸王刷新时间：00:00"));
  pass(4);
  EXPECT_TRUE(reads("尸王刷新时间：已刷完"));
}

TEST_F(Entry, NoTwinKingComesOnceThePanelSaysThatAllHaveCome) {
  at(14, 27);
  send_msg_21_1(OA_GenuineAndShamBoss);
  ASSERT_TRUE(soon(5, [] { return reads("已刷完"); }));
  // The previous test checks the panel's words; this one checks that the server agrees with them,
  // by waiting for a king that must not appear.
  pass(20);
  for (const RoleRef<Role>& monster : PlayerPool.getAllMonsterInScreen()) EXPECT_NE(monster->crettypeid, 32211);
}

TEST_F(Entry, WhereNothingIsToldThePanelShowsTheRules) {
  enterMap(1301, {20, 20});
  *insideEvent = {.kind = OA_BSWOLONGVILLA};
  // Only the kind was set and all else left at its default, so the panel has nothing to report and
  // falls back on the rules in the table.
  insideEventChanged();
  pass(0.1f);
  EXPECT_TRUE(reads(mydb_huodong_tbl[OA_BSWOLONGVILLA]["规则介绍"]));
  EXPECT_FALSE(shows(Tag("info tab")));
  int left = 0;
  // Counts the requests to leave, so that exactly one must follow the confirmation.
  player->on<fight::LeaveInstance>([&left](const auto&) { ++left; });
  tap(Tag("leave"));
  tap("确定");
  pass(0.1f);
  EXPECT_EQ(left, 1) << "he leaves it like any instance";
}

// Derives from Client and not from Entry, because the table must be written before the world is
// entered, and Entry's constructor enters it at once.
struct LongHours : Client {
  LongHours() {
    // The doubled backslashes put a backslash and an n into the table. A real line break there
    // would end the row.
    writeTable("huodong",
               "编号,规则介绍,活动时间说明,战士奖励预览\n"
               "12,一\\n二\\n三\\n四\\n五\\n六,周一\\n周二\\n周三\\n周四\\n周五\\n周六\\n周日,801001|801004\n");
    enterPracticeWorld();
  }
};

TEST_F(LongHours, LeaveTheButtonsFreeAndTheRulesInReach) {
  PushUI(UI_EquipEnvoy(OA_Exp));
  pass(0.7f);
  const NodeRef slot = shown("slot1"), button = shown(note);
  // Heights grow upwards here: the lower edge of the reward slot must not lie below the upper edge
  // of the note, however long the hours are.
  EXPECT_GE(slot->screenPoint({0, 0}).y, button->screenPoint({0, button->size().height}).y);
  EXPECT_GE(shown("rules")->size().height, 48) << "two lines at least";
}

TEST_F(Entry, TheLastSecondOfTheHoursBelongsToThem) {
  constexpr int midnight = 1'800'000'000 - 16 * 3600;
  const auto isOn = [](int second) {
    // The half second tests the inside of a second. With hours of 43200/45000 the event would be
    // off at 43199.5, on at 43200.5 and still on at 45000.5, and off at 45001.5.
    useTestClock(midnight + second + 0.5);
    return EventCalendar::activityIsActive(mydb_huodong_tbl[tEquipEnvoy]);
  };
  const Pieces openings = Split(mydb_huodong_tbl[tEquipEnvoy]["活动时间|times"], "|"), hours = Split(openings[0], "/");
  EXPECT_FALSE(isOn(hours[0] - 1));
  EXPECT_TRUE(isOn(hours[0]));
  EXPECT_TRUE(isOn(hours[1]));
  EXPECT_FALSE(isOn(hours[1] + 1));
}

TEST_F(Entry, ADungeonClearedBeforeCanBeSweptAsOftenAsItCanBeEntered) {
  // The pair holds copies and compares the level first. A rise from level 60 with 900 points to
  // level 61 with 10 thus counts as a gain, though the points fell.
  const auto learned = [] { return std::pair(hero().dwLevel, hero().i64NowExp); };
  auto before = learned();
  for (int time = 0; time < 2; ++time) {  // twice a day
    open(OA_Exp);
    EXPECT_FALSE(shows(enter));
    tap(sweep);
    pass(0.3f);
    EXPECT_GT(learned(), before) << "what a fight there brings";
    before = learned();
  }
  open(OA_Exp);
  tap(sweep);
  pass(0.3f);
  EXPECT_TRUE(reads("今日已通关，请明天再来"));
  EXPECT_EQ(learned(), before);
  at(23, 59);
  // The panel is opened while today's sweeps are used up and tapped two minutes later, after
  // midnight. What it worked out on opening must not decide.
  open(OA_Exp);
  at(24, 1);
  tap(sweep);
  pass(0.3f);
  EXPECT_GT(learned(), before) << "the panel was open at midnight";
  open(OA_GEM);
  EXPECT_TRUE(shows(enter)) << "not cleared yet";
  // An offer passed in by the caller outweighs what the panel would find out itself: this dungeon
  // could be swept a moment ago.
  open(OA_Exp, {.can = false});
  EXPECT_TRUE(shows(enter)) << "whoever opens it knows better";
  streakRun->sweep = {};
  open(OA_InsKillSerial);
  EXPECT_TRUE(shows(enter)) << "it doesn't inherit what the dungeon before allowed";
}

TEST_F(Entry, SweepingNeedsVipAndTheServersSecondDay) {
  struct {
    int vip, openFor;  // openFor: seconds since the server opened
    const char* says;
  } const cases[] = {{3, 86'401, ""}, {2, 86'401, "VIP3开启扫荡"}, {6, 86'390, "VIP3且1天后开启"}, {6, 1, "VIP3且1天后开启"}};
  // A day has 86,400 seconds, so 86,401 is just enough. 86,390 falls ten seconds short, which
  // leaves room for the time that open() takes. An empty text means that sweeping is allowed, and
  // only then does the tap close the panel.
  for (const auto& [vip, openFor, says] : cases) {
    hero().VIPLevel = vip;
    server.opened = server.time() - openFor;
    open(OA_Exp);
    EXPECT_EQ(text(note), says);
    tap(sweep);
    EXPECT_EQ(isOpen("EquipEnvoy"), *says != 0);
  }
}

TEST_F(Entry, ATapElsewhereSlidesThePanelOut) {
  open(OA_Exp);
  tapAt({1200, 300});
  // The panel still counts as open while it slides; it is gone 0.8 seconds after the tap.
  pass(0.3f);
  EXPECT_TRUE(isOpen("EquipEnvoy"));
  pass(0.5f);
  EXPECT_FALSE(isOpen("EquipEnvoy"));
}

TEST_F(Entry, TheContestTakesOnlyThoseWhoSignedUp) {
  // Reduces the panel to one string: the caption, then " -" if the button can't be tapped, then
  // the note. "已报名 -" thus means signed up, button disabled, no note.
  const auto look = [&] {
    open(OA_FightDebate);
    return text(caption) + (shown(enter)->touchable() ? "" : " -") + text(note);
  };
  EXPECT_EQ(look(), "报 名");
  at(17, 10);
  EXPECT_EQ(look(), "进入活动 -本场武斗大会您没有报名");
  at(16);
  look();
  tap(enter);
  pass(0.3f);
  EXPECT_TRUE(reads("报名成功，请于今日17:00前来参赛"));
  EXPECT_EQ(look(), "已报名 -");
  at(17, 10);
  // Read directly and not through look(), which would open a new panel. The one that was open
  // before the round began has to change on its own.
  EXPECT_EQ(text(caption), "进入活动") << "whoever has waited for the round may go";
  EXPECT_EQ(look(), "进入活动");
  tap(enter);
  pass(0.3f);
  EXPECT_EQ(insideEvent->kind, OA_FightDebate);
}

TEST_F(Entry, WhoIsTooYoungCantSignUpForTheContest) {
  alter(*player, [](PracticeCharacter& character) { character.level = 20; });
  open(OA_FightDebate);
  tap(enter);
  pass(0.3f);
  EXPECT_TRUE(reads("达到" + mydb_huodong_tbl[OA_FightDebate]["等级需求|needlv"] + "级"));
  // The message alone wouldn't prove the refusal; the mark of having signed up must be missing as
  // well.
  EXPECT_NE((*ActivityState)[OA_FightDebate]._EnterTime, 1);
}

TEST_F(Entry, WhoLooksForPigsBeforeTheirHourReadsWhenTheyCome) {
  joinEvent(OA_GoldPig);
  tap("前往");
  EXPECT_TRUE(reads("金猪将于今日13:00出现在此地"));
}

TEST_F(Entry, ADailyDungeonGivesWhatItsPageShows) {
  for (const int kind : {OA_NeiGong, OA_DouHun, OA_Exp, OA_GoldFB, OA_WingIns, OA_GEM, OA_COMPANY}) {
    open(kind);
    tap(shows(enter) ? enter : secondEnter);
    pass(0.5f);
    ASSERT_TRUE(dailyRun->dailyKind) << kind;
    // The number of the prize that the server gives must be the whole text of the preview, so a
    // preview that lists several prizes would fail.
    EXPECT_EQ(mydb_huodong_tbl[kind]["战士奖励预览"], std::to_string(dailyRun->prizetype)) << kind;
    send_msg_7_35();
    pass(2);
  }
}

TEST_F(Entry, SomeRefuseTheHero) {
  // The group stays set for the rest of the test. A refusal because of it closes the panel, while
  // one because of the level leaves it open.
  hero().dwGroupId = 7;
  open(OA_KillingFields);
  tap(enter);
  EXPECT_TRUE(reads("组队状态下无法进入活动"));
  EXPECT_FALSE(isOpen("EquipEnvoy"));
  hero().dwLevel = 70;
  open(OA_TombTreasure);
  tap(enter);
  EXPECT_TRUE(reads("古墓夺宝74级开启"));
  EXPECT_TRUE(isOpen("EquipEnvoy"));
  open(OA_ClanBoss);
  tap(enter);
  EXPECT_TRUE(reads("活动尚未开启"));
  open(OA_NightWar);
  tap(enter);
  pass(0.1f);
  // The one request comes from the last event. Those refused before it must not have sent any of
  // this kind.
  EXPECT_THAT(asked, testing::ElementsAre("2/134 1"));
}

TEST_F(Entry, TheGateOfTheRidgeSaysWhyItIsShut) {
  const struct {
    std::function<void()> change;
    const char* says;
  } cases[] = {{[] { hero().dwLevel = 79; }, "1转可进入魔龙岭"},
               {[] { ThreeVersusInfo->searches[soloMatch] = runTime(); }, "当前正在匹配跨服竞技，请取消匹配再进入魔龙岭"},
               {[this] { at(0, 29); }, "活动未开启"},
               {[this] { at(23, 31); }, "活动未开启"}};
  // A copy, so that the level changed by the first case can be put back for the others.
  const HeroRecord before = hero();
  for (const auto& [change, says] : cases) {
    at(12);
    hero().dwLevel = before.dwLevel;
    ThreeVersusInfo->searches.clear();
    // The last two cases expect the same words, so a message left over from one would let the next
    // pass unearned.
    G_MsgLayer().removeChildren();
    change();
    open(firstGate);
    tap(enter);
    EXPECT_TRUE(reads(says)) << says;
    EXPECT_TRUE(isOpen("EquipEnvoy"));
  }
  enterMap(1005, {20, 20});
  EXPECT_FALSE(isOpen("EquipEnvoy")) << "he has gone away from it";
  // The search is set again after the loop, now to show that it bars sweeping just as it bars the
  // gate.
  ThreeVersusInfo->searches[soloMatch] = runTime();
  open(OA_Exp);
  tap(sweep);
  EXPECT_TRUE(reads("当前正在匹配跨服竞技，请取消匹配再进行扫荡"));
}

TEST_F(Entry, TheBloodRoadIsThereWhileTheAltarsAreOpen) {
  constexpr int bloodRoad = -804;
  asked.clear();
  // The panel closes both times, so only the request tells the two apart: none while the altars
  // are shut, one once they are open.
  for (const bool isOpenNow : {false, true}) {
    ridge::Energy energy;
    energy.set_bopennow(isOpenNow);
    player->reply(energy);
    open(bloodRoad);
    tap(enter);
    pass(0.1f);
    EXPECT_EQ(asked.size(), isOpenNow ? 1u : 0u);
    EXPECT_FALSE(isOpen("EquipEnvoy"));
  }
  EXPECT_THAT(asked, testing::ElementsAre("31/32 -1"));
}

TEST_F(Entry, NobodyPaysForABossThatIsGone) {
  const auto opens = [](int guild) {
    GuildBossInfo->openedBy = guild;
    guildBossesChanged();
  };
  opens(77);
  open(OA_ClanBoss);
  tap(enter);
  EXPECT_TRUE(reads("参加活动需要花费50000金币"));
  // The question about the price is still unanswered when the boss goes, and it has to close
  // without a tap.
  opens(0);
  pass(0.1f);
  EXPECT_FALSE(isOpen("CommonTipBox"));
}

TEST_F(Entry, TheTombCanBeSearchedForAnHour) {
  // Hours from Friday's midnight to that of the next Thursday, six days later; at() accepts such
  // large values.
  constexpr int thursday = 6 * 24;
  at(thursday + 9, 5);
  open(OA_TombTreasure);
  tap(enter);
  pass(0.5f);
  EXPECT_EQ(map(), 14001);
  at(thursday + 10);
  pass(5);
  EXPECT_EQ(map(), 1009) << "above it";
}

TEST_F(Entry, TheHudTellsWhatIsOnAndWhatComesNext) {
  pass(1.1f);
  EXPECT_FALSE(shows(presentEvent));
  EXPECT_TRUE(reads("10:00开启"));
  at(10, 10);
  EXPECT_TRUE(shows(presentEvent));
  // At 10:10 there are 30 minutes left, so this event ends at 10:40. The next one is named beside
  // it while it still runs.
  EXPECT_TRUE(reads("剩余30分"));
  EXPECT_TRUE(reads("11:00开启"));
  tap(presentEvent);
  EXPECT_TRUE(isOpen("EquipEnvoy"));
  at(23, 30);
  EXPECT_FALSE(shows(presentEvent));
  EXPECT_TRUE(reads("08:00开启")) << "tomorrow is a Saturday";
}

TEST_F(Entry, AnEventIsAnnouncedOnceForHalfAMinute) {
  constexpr Tag join = "join";
  at(10);
  EXPECT_TRUE(isOpen("ActivityPush"));
  EXPECT_TRUE(reads("立即参加"));
  pass(31);
  EXPECT_FALSE(isOpen("ActivityPush"));
  at(10, 20);
  EXPECT_FALSE(isOpen("ActivityPush"));
  // Stopping at a time between two events lets the game see the first one end before the second
  // begins.
  at(10, 50);  // the event is over
  at(15);
  EXPECT_TRUE(isOpen("ActivityPush"));
  tap(join);
  EXPECT_FALSE(isOpen("ActivityPush"));
  EXPECT_TRUE(isOpen("EquipEnvoy"));
  CloseUI_EquipEnvoy();
  at(15, 50);
  at(21);
  // Only about a second has passed since the announcement, well under its half minute, so it is
  // the end of the event that must remove it.
  at(21, 50);  // the event ends while it is still announced
  EXPECT_FALSE(isOpen("ActivityPush"));
}

TEST_F(Entry, ABrokenLineAnnouncesNothingAgain) {
  at(10);
  ASSERT_TRUE(isOpen("ActivityPush"));
  findScreen("ActivityPush")->close();
  connectionLost();
  pass(6);
  ASSERT_TRUE(isOpen("TopBar"));
  EXPECT_FALSE(isOpen("ActivityPush"));
  // Ten minutes later it is 10:10 and the same event is running. The second skip completes 24
  // hours and reaches the next day's opening.
  skipTime(600);
  pass(1.5f);
  EXPECT_FALSE(isOpen("ActivityPush")) << "his device has slept, and it is still the same event";
  skipTime(24 * 3600 - 600);
  pass(1.5f);
  EXPECT_TRUE(isOpen("ActivityPush")) << "the next day's";
}

TEST_F(Entry, AnAnnouncementLeavesInViewWhatTheHeroGains) {
  at(10);
  ASSERT_TRUE(isOpen("ActivityPush"));
  pass(0.2f);
  itemCountChanged(801022, 1);
  EXPECT_TRUE(reads("获得:温玉×1"));
}

TEST_F(Entry, ToTheDeadAnEventIsAnnouncedOnceTheyLiveAgain) {
  // Set before the clock moves, because at() lets more than a second pass and the announcement
  // would already be up.
  hero().state = "die";
  at(10);
  EXPECT_FALSE(isOpen("ActivityPush"));
  hero().state = "idle";
  pass(1.5f);
  EXPECT_TRUE(isOpen("ActivityPush"));
}

TEST_F(Entry, WhoReadsAPageHearsOfTheEventWhenHeHasClosedIt) {
  tap("背包");
  at(10);
  // Longer than the half minute an announcement lasts, so the time must not run out while the page
  // hides it.
  pass(40);
  findScreen("BagAll")->close();
  pass(1.5f);
  EXPECT_TRUE(isOpen("ActivityPush"));
}

TEST_F(Entry, WhoHasNotSignedUpForTheMartialContestIsNotInvitedToIt) {
  at(17);
  EXPECT_FALSE(isOpen("ActivityPush"));
}

TEST_F(Entry, AnEventThatFollowsAnotherAtOnceIsAnnouncedAsWell) {
  at(16, 50);
  EXPECT_TRUE(reads("雾起时登岛"));
  // Without signing up he would not be invited to the contest, as the test above shows, and the
  // check at 17:00 would fail.
  send_msg_21_16();  // for the next event, the martial contest
  pass(31);
  EXPECT_FALSE(isOpen("ActivityPush"));
  at(17);
  EXPECT_TRUE(isOpen("ActivityPush"));
  EXPECT_TRUE(reads("红蓝两方各守一座水晶"));
}

TEST_F(Entry, AnEventForHigherLevelsHidesNoneThatHeCanJoin) {
  hero().dwLevel = 61;
  // An event beyond level 61 must not take the place of the one that he can join from 16:35 on.
  at(16, 20);
  EXPECT_FALSE(shows(presentEvent));
  at(16, 35);
  EXPECT_TRUE(shows(presentEvent));
  EXPECT_TRUE(reads("雾起时登岛"));
}

TEST_F(Entry, AnAnnouncementGoesWhenTheHeroIsThereOrHasHisStoryToPlay) {
  at(10);
  EXPECT_TRUE(isOpen("ActivityPush"));
  // Pretends that he is already inside the running event, which makes its announcement pointless.
  insideEvent->kind = ActivityState->nowActivity();
  insideEventChanged();
  pass(0.6f);
  EXPECT_FALSE(isOpen("ActivityPush"));
  insideEvent->kind = 0;
  insideEventChanged();
  at(10, 50);
  at(15);
  EXPECT_TRUE(isOpen("ActivityPush"));
  heroStoryTold(true);
  EXPECT_FALSE(isOpen("ActivityPush"));
}

TEST_F(Entry, TheIslandCostsNoFlight) {
  RightTimes& flights = (*VIP_RightTimes)[VIP_RIGHT::VR_FLYING];
  while (!flights.usedUp()) {
    const int before = flights.nInsTimes;
    // Uses up the day's flights. The target alternates between x = 30 and 31, so each flight leads
    // to another spot. The ASSERT_GT below ends the test if a flight isn't counted; otherwise the
    // loop could run for ever.
    send_msg_2_69({1006, {30 + before % 2, 33}});
    pass(0.2f);
    ASSERT_GT(flights.nInsTimes, before);
  }
  at(16, 35);
  open(OA_KillingFields);
  tap(enter);
  pass(0.5f);
  EXPECT_EQ(map(), 63001);
  EXPECT_THAT(PlayerPool.getHero()->stepList, testing::IsEmpty()) << "he lands where the event wants him";
}

TEST_F(Entry, WhoComesToTheTombOutsideItsHoursStaysWhereHeIs) {
  at(12, 20);
  const int home = map(), flights = (*VIP_RightTimes)[VIP_RIGHT::VR_FLYING].nInsTimes;
  open(OA_TombTreasure);
  tap(enter);
  pass(1);
  EXPECT_TRUE(reads("活动未开启"));
  EXPECT_FALSE(roadAhead());
  EXPECT_EQ(map(), home);
  // Compared with the number copied at the start: a refused entry must not cost a flight either.
  EXPECT_EQ((*VIP_RightTimes)[VIP_RIGHT::VR_FLYING].nInsTimes, flights);
}

TEST_F(Entry, TheDungeonOfStreaksCanBeSweptOnceADay) {
  g_ActivityOpenPanel(OA_InsKillSerial);
  pass(0.7f);
  tap(sweep);
  pass(0.3f);
  g_ActivityOpenPanel(OA_InsKillSerial);
  pass(0.7f);
  tap(sweep);
  pass(0.3f);
  EXPECT_TRUE(reads("今日已通关，请明天再来"));
}

struct SeasonMatch : Entry {
  SeasonMatch() {
    UtiltityTool.statisticsServiceForTests = "https://statistics.example/";
    // The answer is read from the member at each request, so a test can change it between two
    // calls of ask(). The body is kept to show what was sent.
    answerLocally("https://statistics.example/", [this](const HttpRequest& request) {
      body = request.body;
      return answer;
    });
    at(20, 5);
    *Info_3v3 = {5, true, SeasonRecord::Team{"a&racetype=9"}, 2};
  }
  std::string body, answer = "0";
  void ask() {
    // Old messages and the old body are removed, so whatever is found afterwards belongs to this
    // attempt.
    G_MsgLayer().removeChildren();
    body.clear();
    open(crossServerContest);
    tap(enter);
    pass(0.1f);
  }
};

TEST_F(SeasonMatch, TheServiceIsAskedWhereItIsPlayed) {
  ask();
  // The team's name contains & and =, which must arrive as %26 and %3D. Unescaped, it would add a
  // second racetype to the request.
  EXPECT_EQ(body, "account=a%26racetype%3D9&racetype=5");
  answer = "1002";
  ask();
  EXPECT_TRUE(reads("您已经晋级"));
  // None of these is a host with a usable port: parts are missing, 7x isn't a number and 70000
  // exceeds 65535. The hero must stay where he is.
  for (const char* nonsense : {"nil", "", "somewhere", ":700", "host:", "host:7x", "host:70000"}) {
    answer = nonsense;
    ask();
    EXPECT_TRUE(PlayerPool.getHero()) << nonsense;
  }
}

TEST_F(SeasonMatch, TheHeroGoesOnAtTheServerOfTheMatch) {
  // The line end after the port belongs to the answer and must not spoil the number.
  answer = "practice:7000\r\n";
  ask();
  EXPECT_FALSE(PlayerPool.getHero()) << "he has left this one";
  pass(8);
  EXPECT_TRUE(PlayerPool.getHero());
}

// The login brings the player's token along.
TEST_F(SeasonMatch, AnAnswerWithoutHttpsCantLeadToAStrangersServer) {
  UtiltityTool.accountWebApi = "https://accounts.example/";
  UtiltityTool.statisticsServiceForTests = "http://statistics.example/";
  LOGIN_DATA.address = "https://home.example";
  answerLocally("http://statistics.example/", [this](const HttpRequest&) { return answer; });
  answerLocally("https://accounts.example/", [](const HttpRequest&) { return "7,practice,7000,青云,1"; });
  GetServerList();
  // Only a host from the fetched server list may be followed here. The stranger comes first,
  // because the second answer takes the hero out of this world.
  for (const char* host : {"stranger", practiceHost}) {
    answer = host + std::string(":7000");
    ask();
    EXPECT_EQ(static_cast<bool>(PlayerPool.getHero()), host == std::string("stranger")) << host;
  }
}

TEST_F(SeasonMatch, ALateAnswerMovesNobodyWhoHasLeft) {
  answer = "practice:7000";
  open(crossServerContest);
  // The steps of ask() are written out, since its wait would let the answer in before he logs out.
  // The check of body proves that a request was really under way.
  tap(enter);
  g_LogOutGame();
  pass(3);
  EXPECT_NE(body, "") << "the service has been asked";
  EXPECT_TRUE(isOpen("LoginPCTest"));
  EXPECT_FALSE(isConnected());
}

TEST_F(SeasonMatch, AServerThatCantBeReachedLeavesTheHeroAtHome) {
  answer = "127.0.0.1:1";  // no server listens on this port
  ask();
  EXPECT_FALSE(PlayerPool.getHero());
  soon(15, [&] { return reads("无法连接服务器"); });
  EXPECT_TRUE(reads("无法连接服务器"));
  // The message and the hero's return are checked together: after the failed attempt he is signed
  // in again at the server he came from.
  EXPECT_TRUE(PlayerPool.getHero());
  EXPECT_FALSE(isOpen("LoginPCTest"));
  EXPECT_EQ(lastGameServer().address, "practice");
}

// The way of a player who goes to the match from the altar of the war god, and returns.
TEST_F(Entry, AMatchOfTheSeasonIsPlayedOnItsOwnServer) {
  at(20, 1);
  const std::string name = hero().strName;
  FunctionOpen.OpenPanelByFunctionId(features::threeVersus);
  pass(0.7f);
  tap(enter);
  pass(10);
  EXPECT_EQ(lastGameServer().address, "practice-match");
  ASSERT_TRUE(PlayerPool.getHero());
  EXPECT_EQ(hero().strName, name);
  // The loops wait second by second up to a limit, so a match that doesn't start or end fails the
  // assertion after them and can't hang the test.
  for (int second = 0; second < 20 && map() != 15002; ++second) pass(1);
  ASSERT_EQ(map(), 15002) << "he faces his opponents";
  const int attempts = OneVOneInfo->nTimes;

  setAutoFight(true);
  for (int second = 0; second < 200 && !isOpen("OneVOne_Reward"); ++second) pass(1);
  ASSERT_TRUE(isOpen("OneVOne_Reward"));
  pass(20);
  EXPECT_EQ(lastGameServer().address, "practice");
  ASSERT_TRUE(PlayerPool.getHero());
  EXPECT_EQ(hero().strName, name);
  EXPECT_EQ(map(), 1006);
  EXPECT_EQ(OneVOneInfo->nTimes, attempts) << "they are for ranked bouts";
  EXPECT_TRUE(std::ranges::count(MailInfo->mailList, "三人会武奖励", &MailRecord::title)) << "as its page promises";
}

// The match, and its server, may have ended while the player's connection was broken.
TEST_F(Entry, WhoWaitsInVainForTheServerOfAMatchGoesOnAtHome) {
  at(20, 1);
  FunctionOpen.OpenPanelByFunctionId(features::threeVersus);
  pass(0.7f);
  tap(enter);
  pass(10);
  ASSERT_EQ(lastGameServer().address, matchHost);
  // The new handler drops each connection at once, so the host looks like a server that has gone.
  // It must be in place before the line breaks, or the client would simply reconnect.
  serveLocally(matchHost, [](std::unique_ptr<Stream>) {});
  stopConnection();
  connectionLost();
  pass(29);
  EXPECT_TRUE(reads("网络已断开"));
  // After 29 seconds he is still told that the line is down; by 37 he must be back at the home
  // server without having seen the login screen.
  pass(8);
  EXPECT_EQ(lastGameServer().address, practiceHost);
  EXPECT_TRUE(PlayerPool.getHero());
  EXPECT_FALSE(isOpen("LoginPCTest"));
}

TEST_F(Entry, WhyHeCameHomeIsNoNewsAfterTheNextSignIn) {
  at(20, 1);
  FunctionOpen.OpenPanelByFunctionId(features::threeVersus);
  pass(0.7f);
  tap(enter);
  pass(10);
  ASSERT_EQ(lastGameServer().address, matchHost);
  // With both servers gone, the way home fails as well and ends at the login screen. Only then is
  // the home server restored.
  for (const char* host : {matchHost, practiceHost}) serveLocally(host, [](std::unique_ptr<Stream>) {});
  stopConnection();
  connectionLost();
  for (int second = 0; second < 90 && !isOpen("LoginPCTest"); ++second) pass(1);
  ASSERT_TRUE(isOpen("LoginPCTest"));
  serveLocally(practiceHost, [](std::unique_ptr<Stream> client) { visitPracticeServer(std::move(client)); });
  visitorComes();
  // Looks every tenth of a second for five seconds, since a message that appears briefly would
  // escape a single check at the end.
  for (int tenths = 0; tenths < 50; ++tenths) {
    pass(0.1f);
    ASSERT_FALSE(reads("无法连接服务器"));
  }
  EXPECT_TRUE(PlayerPool.getHero());
}

TEST_F(Entry, TheAltarOfTheWarGodEndsWithItsPanel) {
  FunctionOpen.OpenPanelByFunctionId(features::threeVersus);
  pass(0.7f);
  ASSERT_TRUE(isOpen("CrossServer_3v3"));
  tap(Tag("close"));
  pass(0.1f);
  EXPECT_FALSE(isOpen("CrossServer_3v3"));
}

TEST_F(SeasonMatch, WhoCantPlayIsToldWhy) {
  const SeasonRecord season = *Info_3v3;
  struct {
    std::function<void()> change;
    const char* says;
  } const cases[] = {{[] { Info_3v3->nRaceType = 8; }, "当前没有可以参加的比赛"},
                     {[] { Info_3v3->bInPlayer = false; }, "您没有参赛资格"},
                     {[] { Info_3v3->CurMyCropsInfo.reset(); }, "您还没有加入战队"},
                     {[] { Info_3v3->nIndex = 3; }, "当前不是比赛时段"},
                     {[this] { at(20, 11); }, "本场比赛的入场时间已过"}};
  // Every case starts from the valid season and spoils one thing. The clock isn't put back, so the
  // case that moves it has to stay last. The empty body shows that the refusal comes before the
  // service is asked.
  for (const auto& [change, says] : cases) {
    *Info_3v3 = season;
    change();
    ask();
    EXPECT_TRUE(reads(says)) << says;
    EXPECT_EQ(body, "");
  }
}

}  // namespace
