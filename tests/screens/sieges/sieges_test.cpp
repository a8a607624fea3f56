// The royal city, and the wars in which the hero takes part.
#include "screens/sieges.h"

#include <array>
#include <functional>
#include <limits>
#include <set>

#include "base/per_login.h"
#include "base/server_clock.h"
#include "beginner.h"
#include "client.h"
#include "engine/pause.h"
#include "hours.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/fellows.h"
#include "practice/guild.h"
#include "practice/rounds.h"
#include "practice/strikes.h"
#include "proto/sieges.pb.h"
#include "screens/events.h"
#include "screens/items.h"
#include "state/activities.h"
#include "state/at_hand.h"
#include "state/death.h"
#include "state/entrances.h"
#include "state/fighting.h"
#include "state/guild.h"
#include "state/guild_joining.h"
#include "state/items.h"
#include "state/pk.h"
#include "state/potions.h"
#include "state/resources.h"
#include "state/session.h"
#include "state/sieges.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag yes = "yes";

// Puts the hero into the practice world before each test. Battles builds on this fixture too,
// while Besiegers starts from a beginner's client.
class Sieges : public Client {
 protected:
  Sieges() { enterPracticeWorld(); }
  // Opens the page of the city while the siege is running. The hero isn't in the siege yet: a test
  // enters it by tapping the button on that page.
  void openDuringTheSiege() {
    // The round number is Friday, 16:00 at UTC+8. Another 28.5 hours lead to the middle of the
    // siege, which lasts from 20:00 to 21:00.
    useTestClock(1'800'000'000 + 28.5 * 3600);  // Saturday, 20:30
    pass(6);
    joinEvent(kInvalidBeg);
    pass(0.2f);
    EXPECT_TRUE(reads("正在激烈进行中"));
  }
  // Waits up to 3 seconds for the map, then a little longer for the screens that open there. The
  // map is compared again at the end, so a hero who has been moved on meanwhile hasn't reached it.
  // A refusal takes the full wait.
  bool reaches(int map) {
    for (int tenths = 0; tenths < 30 && Map_GetNowMapData().MapID != map; ++tenths) pass(0.1f);
    pass(0.2f);
    return Map_GetNowMapData().MapID == map;
  }
};

TEST_F(Sieges, TheRulersOfTheCityArePaidOnce) {
  constexpr int hudDot = 63488;
  // Changes the guild in the client alone and announces it, so that the dot and the claim button
  // have to follow without news from the server.
  const auto joins = [](const std::string& guild) {
    PlayerPool.getHero()->szClanName = guild;
    heroChanged();
  };
  const std::string guild = PlayerPool.getHero()->szClanName;
  joins("");
  EXPECT_FALSE(shows(hudDot)) << "they are no longer his guild";
  joins(guild);
  EXPECT_TRUE(shows(hudDot));
  joinEvent(kInvalidBeg);
  pass(0.2f);
  ASSERT_TRUE(isOpen("HuangChangMainUI"));
  joins("");
  EXPECT_FALSE(shows(Tag("claim")));
  joins(guild);
  EXPECT_TRUE(reads("皇城行会：听雪楼") && reads("占城天数：13"));
  EXPECT_TRUE(reads("虚位以待")) << "two seats are free";
  const std::int64_t merit = heldOf(GRT_MERIT);
  tap(Tag("claim"));
  pass(0.2f);
  EXPECT_GT(heldOf(GRT_MERIT), merit);
  EXPECT_TRUE(reads("已领取"));
  EXPECT_FALSE(shown(Tag("claim"))->touchable());
  findScreen("HuangChangMainUI")->close();
  EXPECT_FALSE(shows(hudDot));
  askForRoyalCity();
  pass(0.2f);
  EXPECT_FALSE(isOpen("HuangChangMainUI")) << "nobody has asked for the page";

  // The login is ended and the hero enters anew, so that the client can't rely on what it
  // remembered. The dot must stay away because the payment is known on the server's side.
  leaveGame();
  endLogin();
  MapCls();
  enterPracticeWorld();
  EXPECT_FALSE(shows(hudDot)) << "he has had it today";
}

TEST_F(Sieges, ASeatMayBeFreeBetweenTwoOthers) {
  joinEvent(kInvalidBeg);
  pass(0.2f);
  sieges::RoyalCity told;
  for (const char* name : {"Li", "", "Wang"}) told.add_client_infos_1()->set_name(name);
  player->reply(told);
  pass(0.1f);
  // The three names told fill the seats from index 2 on. The empty one keeps its seat, so Wang
  // stays at index 4 and doesn't move up beside Li. The other seats aren't told and count as free.
  const char* const names[] = {"虚位以待", "虚位以待", "Li", "虚位以待", "Wang", "虚位以待"};
  for (int seat = 0; seat < 6; ++seat) EXPECT_EQ(text(nth("name1", seat)), names[seat]) << seat;
}

TEST_F(Sieges, TheNextOneIsAnnounced) {
  joinEvent(kInvalidBeg);
  pass(0.2f);
  constexpr int day = 86'400;
  const std::int64_t now = server.time();
  // The next opening alone decides only when it is today. A merge one day ago announces tomorrow
  // although the opening is three days off, and one three days ago gives the usual weekdays even
  // if first is set. Without a merge, first leads to a date, of which just the beginning is
  // checked.
  struct {
    std::int64_t opens, merged;
    bool first;
    const char* words;
  } cases[] = {{now, 0, false, "开启时间：今晚 20:00 - 21:00"},
               {now + 3 * day, now - day, false, "开启时间：明晚 20:00 - 21:00"},
               {now + 3 * day, now - 3 * day, true, "开启时间：周三、周六"},
               {now + 3 * day, 0, true, "首战时间：20"},
               {now + 3 * day, 0, false, "开启时间：周三、周六"}};
  for (const auto& [opens, merged, first, words] : cases) {
    // The page reads both the server's data and the city's, so both are set before it is told to
    // draw itself again.
    server.merged = merged;
    (*royalCity)->NextOpenTime = opens;
    (*royalCity)->first = first;
    royalCityChanged();
    EXPECT_TRUE(reads(words)) << words;
  }
  tap(Tag("enter"));
  EXPECT_TRUE(reads("攻城战尚未开始"));
  PushUI(UI_BagItem_GainAll(GRT_MERIT));
  joinEvent(kInvalidBeg);
  pass(0.2f);
  EXPECT_FALSE(isOpen("BagItem_GainAll")) << "it would cover the city";
}

TEST_F(Sieges, TimesAndKillsAreShownBesideTheWorld) {
  constexpr int huntingGround = 2080;
  player->takenTo(huntingGround, entranceOf(huntingGround));
  openDuringTheSiege();
  enterMap(1005, {31, 30});
  EXPECT_TRUE(isOpen("HuangChangMainUI")) << "he reads on while his hero walks";
  tap(Tag("enter"));
  ASSERT_TRUE(reaches(1301));
  EXPECT_FALSE(isOpen("HuangChangMainUI")) << "it would cover the fight";
  EXPECT_TRUE(reads("占领行会:听雪楼<9人>"));
  joinEvent(kInvalidBeg);
  EXPECT_TRUE(soon(3, [] { return reads("战场中无法加入攻城战"); }));
  // EndTime counts from the moment when it was told. Three seconds told one second ago leave two.
  siege->EndTime = 3;
  siege->toldAt = runTime() - 1;
  siegeChanged();
  EXPECT_TRUE(reads("活动关闭:00:02"));
  siege->ClanName = "";
  // Two killers leave the third line without a name, and rank 11 lies beyond the list, so the hero
  // is shown as unlisted.
  siegeKillers->infos.resize(2);
  siegeKillers->myrank = 11;
  siegeChanged();
  EXPECT_TRUE(reads("占领行会:--暂无--"));
  tap(Tag("ranking tab"));
  EXPECT_TRUE(reads("未上榜") && reads("--暂无--")) << "there is no third place yet";
  tap(Tag("leave"));
  EXPECT_TRUE(reads("是否退出攻城战活动?"));
  tap(yes);
  EXPECT_TRUE(reaches(1006));
  EXPECT_FALSE(isOpen("GCZ_FightINFO"));
}

TEST_F(Sieges, TheOneBetweenServersHasACastleOfItsOwn) {
  // The argument chooses the siege: 1 is the one between servers on map 1304, 0 the home siege on
  // map 1301.
  send_msg_7_19(1);
  EXPECT_FALSE(reaches(1304)) << "nobody is let in at another hour";
  useHourOf(OA_BSCITYSIEGE);
  send_msg_7_19(1);
  ASSERT_TRUE(reaches(1304));
  pass(6);
  tap(Tag("leave"));
  EXPECT_TRUE(reads("是否退出跨服攻城战活动?"));
  tap(yes);
  EXPECT_TRUE(reaches(1006));
}

TEST_F(Sieges, ThePanelIsThereAgainAsSoonAsTheHeroIsBack) {
  openDuringTheSiege();
  tap(Tag("enter"));
  ASSERT_TRUE(reaches(1301));
  // The clock was set to 20:30, so a little less than 30 minutes remain until 21:00.
  EXPECT_TRUE(reads("活动关闭:29:")) << "when it ends for all";
  // Moves the hero in the client and tells whether the panel is open right afterwards. Nothing is
  // waited for from the server, so the panel has to come from the siege state that the client
  // still holds.
  const auto goes = [](int map) {
    enterMap(map, {31, 30});
    pass(0.05f);
    return isOpen("GCZ_FightINFO");
  };
  EXPECT_FALSE(goes(1302));
  EXPECT_TRUE(goes(1301)) << "the server may have no news for a while";
  // With an end of 0 the siege is over, and coming back to its map must not open the panel. The
  // true end is kept for the steps below.
  const double closes = std::exchange(siege->EndTime, 0);
  EXPECT_FALSE(goes(1302));
  EXPECT_FALSE(goes(1301)) << "the siege is over";
  siege->EndTime = closes;
  // WinTime counts from toldAt as EndTime does, so the siege is won 0.2 seconds from now. Each
  // move takes 0.05 seconds: the first return happens at 0.1 and still finds the panel, the second
  // at about 0.3 and doesn't.
  siege->WinTime = runTime() - siege->toldAt + 0.2;
  EXPECT_FALSE(goes(1302));
  EXPECT_TRUE(goes(1301));
  EXPECT_FALSE(goes(1302));
  pass(0.1f);
  EXPECT_FALSE(goes(1301)) << "it has been won early";
}

TEST_F(Sieges, KillsCountAndTheFallenFightOn) {
  constexpr int everybody = 4;
  openDuringTheSiege();
  tap(Tag("enter"));
  ASSERT_TRUE(reaches(1301));
  changePkMode(everybody);
  pass(12);
  EXPECT_EQ(siegeKillers->mykill, 0) << "he has only watched";
  // Touches whoever bears the name, which makes the hero attack him, and waits up to 40 seconds
  // for the outcome. The result of the wait isn't reported, so the caller has to check the outcome
  // himself.
  const auto fightUntil = [](std::string_view name, auto isOver) {
    for (const RoleRef<Role>& role : PlayerPool.getAllHeroInScreen())
      if (role->fullname == name) role->touchevent();
    soon(40, [&] { return isOver(); });
    pass(1);
  };
  fightUntil("楚狂人", [] { return siegeKillers->mykill > 0; });
  // Reports a defeated member of the hero's own guild. The count must stay at the one foe slain
  // before.
  player->defeats(guildOf(*player).id);
  pass(6);
  EXPECT_EQ(siegeKillers->mykill, 1) << "a member of his own guild is no foe";
  // Counts the pieces that the hero wears, to compare them before and after his death.
  const auto worn = [] {
    return std::ranges::count(player->character.items, LocationType::EQUIP,
                              [](const auto& entry) { return entry.second.btLocation; });
  };
  const auto all = worn();
  heroSlain("苏幕遮");
  EXPECT_EQ(worn(), all) << "he couldn't come back for a lost piece once the siege is over";

  for (const PotionKind kind : potionKinds) choosePotion(kind, 0);                // a potion would save him
  alter(*player, [](PracticeCharacter& character) { character.items.clear(); });  // or else his foe would fall at once
  // With one point of health left, the next blow that hits is enough.
  player->hero.set_nnowhp(1);
  fightUntil("苏幕遮", [] { return !PlayerPool.getHero()->alive(); });
  tap("复活点复活");
  pass(1);
  EXPECT_TRUE(PlayerPool.getHero()->alive());
  EXPECT_EQ(Map_GetNowMapData().MapID, 1301);
}

// A hero who has founded a guild.
struct Besiegers : BeginnersClient {
  // Equips every position from the weapon to the shoes and gives the hero gold before the guild is
  // founded. The wait at the end lets the client learn of the guild, whose name the tests compare
  // with that of the castle's holder.
  Besiegers() {
    begin(0);
    comeBackAt(150);
    for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) wearBest(position);
    alter(*player, [](PracticeCharacter& hero) { hero.gold = 100'000'000; });
    foundGuild(own);
    pass(0.3f);
  }
  // Comes to the siege, where the hero fights automatically until his guild holds the castle. His blows are stronger than usual.
  static void conquer(int event) {
    // The comparison gives 1 for the siege between servers and 0 for the home siege, as the
    // message expects.
    send_msg_7_19(event == OA_BSCITYSIEGE);
    // A failed ASSERT leaves this function but not the test that called it, so the checks after a
    // call still run.
    ASSERT_TRUE(soon(5, [] { return isOpen("GCZ_FightINFO") && siege->GuardNum > 1; }));
    switchAutoFight();
    // Tries for at most 3000 frames of 0.1 seconds, which is five minutes. In each frame the hero
    // strikes his chosen target once more and is then healed, so that wounds don't add up over the
    // long fight.
    for (int tenths = 0; tenths < 3000 && siege->ClanName != own; ++tenths) {
      passFrame(0.1f);
      strikes(heroAsFighter(*player), GetSeletedTarget(), 1000);
      player->restore(player->hero.dwmaxhp(), 0);
    }
    ASSERT_EQ(siege->ClanName, own);
    // Fighting on would blur what the tests check afterwards, such as who holds the castle when
    // the hero leaves or falls.
    setAutoFight(false);
  }
  static constexpr const char* own = "新月楼";
};

TEST_F(Besiegers, HoldTheCastleUntilTheyAreDrivenOut) {
  useHourOf(OA_BSCITYSIEGE);
  conquer(OA_BSCITYSIEGE);
  // Entering again while he is already inside must not count as leaving, or his guild would lose
  // the castle here.
  joinEvent(ActivityState->nowActivity());  // as the HUD's icon does
  pass(0.5f);
  tap(Tag("enter"));
  pass(0.5f);
  EXPECT_EQ(siege->ClanName, own);
  heroSlain("楚狂人");
  pass(0.2f);
  EXPECT_EQ(siege->ClanName, "听雪楼") << "a single member can't hold it after a death";
  conquer(OA_BSCITYSIEGE);
  // The castle was lost and conquered anew just before, so this is one second more than half an
  // hour of holding it without a break.
  skipTime(1801);
  EXPECT_TRUE(soon(7, [] { return reads("新月楼赢得了王城"); }));
  pass(1);
  EXPECT_EQ(Map_GetNowMapData().MapID, 1006) << "they have won early";
  // After the early victory the siege can't be entered again: the hero gets a message and stays in
  // the city.
  send_msg_7_19(1);
  pass(0.3f);
  EXPECT_TRUE(reads("本场已经全胜"));
  pass(2);
  EXPECT_EQ(Map_GetNowMapData().MapID, 1006);
}

TEST_F(Besiegers, LoseTheCastleWhenTheyLeaveIt) {
  useHourOf(OA_BSCITYSIEGE);
  conquer(OA_BSCITYSIEGE);
  pass(6);
  // Noted before he leaves. The castle goes back to the other guild at once, but his own time in
  // the siege must carry on: a few seconds may be missing after his return, not the whole of it.
  const double stayed = siege->StayTime;
  send_msg_7_25(1);
  pass(1);
  send_msg_7_19(1);
  ASSERT_TRUE(soon(5, [] { return isOpen("GCZ_FightINFO"); }));
  pass(1);
  EXPECT_EQ(siege->ClanName, "听雪楼");
  EXPECT_GT(siege->StayTime, stayed - 10) << "he has taken part before";
}

TEST_F(Besiegers, WinEvenIfTheDeviceSleepsUntilTheNextDay) {
  // 2400 seconds after the start, 20 of the 60 minutes are left. Skipping 12 hours jumps over the
  // end of the siege without a frame in between, and the victory has to be settled afterwards.
  useHourOf(kInvalidBeg, 2400);
  conquer(kInvalidBeg);
  skipTime(12 * 3600);
  EXPECT_TRUE(soon(10, [] { return (*royalCity)->ClanName == own; }));
}

TEST_F(Besiegers, FightWithoutAGuildButConquerNothing) {
  dissolveGuild();
  useHourOf(kInvalidBeg);
  send_msg_7_19(0);
  ASSERT_TRUE(soon(5, [] { return isOpen("GCZ_FightINFO"); }));
  setAutoFight(true);
  EXPECT_TRUE(soon(60, [] { return siegeKillers->mykill > 0; }));
  // All nine guards still stand although the hero has slain foes, so without a guild his fighting
  // doesn't weaken the castle's hold.
  EXPECT_EQ(siege->GuardNum, 9);
}

TEST_F(Besiegers, RuleTheCityUntilTheNextSiege) {
  // What the rulers are promised: their salary, and their master's share of the rewards for sieges.
  const auto claim = [] {
    constexpr int items[] = {GRT_MERIT, 803201, 704202};
    const auto wealth = [&items] {
      std::array<std::int64_t, 3> held{};
      // The leading colons reach the function held, which the local array of the same name hides.
      std::ranges::transform(items, held.begin(), [](int item) { return ::held(player->character, item); });
      return held;
    };
    const auto before = wealth();
    claimSiegeSalary();
    for (const auto& [activity, entry] : {std::pair(156, 1), {156, 3}, {711, 1}, {711, 3}}) send_msg_28_18(activity, entry);
    pass(0.5f);
    auto gained = wealth();
    for (std::size_t i = 0; i < gained.size(); ++i) gained[i] -= before[i];
    return gained;
  };
  const std::array<std::int64_t, 3> nothing{}, everything{5000, 3, 1};
  EXPECT_EQ(claim(), nothing);
  useHourOf(kInvalidBeg);
  conquer(kInvalidBeg);
  EXPECT_EQ(claim(), nothing) << "the siege goes on";
  // Goes to the very end of the siege. The seconds after it give the client time to hear who rules
  // now.
  skipTime(secondsLeft(kInvalidBeg));
  pass(7);
  EXPECT_TRUE(ActivityInfo->hasDot(711));
  EXPECT_EQ(claim(), everything);
  joinEvent(kInvalidBeg);
  pass(0.3f);
  EXPECT_TRUE(reads("皇城行会：新月楼") && reads("占城天数：1"));
  EXPECT_EQ(text(nth("name1", 0)), PlayerPool.getHero()->fullname);

  // With the next siege the other guild is named again, and claiming once more must bring nothing.
  useHourOf(kInvalidBeg);
  pass(7);
  EXPECT_TRUE(reads("皇城行会：听雪楼"));
  EXPECT_EQ(claim(), nothing);
}

TEST_F(Sieges, TheRulersKeepTheCityUntilTheyLoseTheCastle) {
  for (const bool lose : {false, true}) {
    useHourOf(kInvalidBeg, 2000);
    send_msg_7_19(0);
    ASSERT_TRUE(reaches(1301));
    EXPECT_EQ(siege->ClanName, "听雪楼");
    // Each death of a defender costs the castle one guard. The number is read once, before the
    // first death, so nine guards mean nine deaths. In the first round nobody dies and the rulers
    // stay.
    for (int deaths = lose ? siege->GuardNum : 0; deaths > 0; --deaths) heroSlain("楚狂人");
    skipTime(secondsLeft(kInvalidBeg));
    ASSERT_TRUE(soon(7, [] { return Map_GetNowMapData().MapID == 1006; }));
    joinEvent(kInvalidBeg);
    pass(0.3f);
    EXPECT_EQ(text(Tag("guild")), lose ? "皇城行会：九州盟" : "皇城行会：听雪楼");
    EXPECT_EQ(text(Tag("days")), lose ? "占城天数：1" : "占城天数：13");
    EXPECT_EQ(text(nth("name1", 0)), lose ? "醉卧长安" : PlayerPool.getHero()->fullname);
    EXPECT_EQ(shows(Tag("claim")), !lose);
  }
}

TEST_F(Sieges, TheNightSiegeGathersFightsAndChangesCamps) {
  // A negative number is a time before the start, here five seconds, so the hero arrives while the
  // others are still gathering.
  useHourOf(OA_NightWar, -5);
  send_msg_2_134(BS_AT_NIGHTWAR);
  ASSERT_TRUE(reaches(1302));
  EXPECT_TRUE(reads("距离活动开启：00:") && reads("当前场景人数："));
  pass(0.5f);
  nightSiege->beginsAt = runTime() + 4;  // told anew, in whole seconds
  nightSiegeChanged();
  constexpr int largeDigit = 777;
  // The large digit and the small countdown show the same seconds. They are compared every 0.1
  // seconds for 1.5 seconds, so that a change of the digit falls into the span and both have to
  // change together.
  for (int tenths = 0; tenths < 15; ++tenths, pass(0.1f)) EXPECT_TRUE(reads("距离活动开启：00:0" + ownWords(*shown(largeDigit))));
  pass(23);
  EXPECT_FALSE(reads("距离活动开启："));
  EXPECT_TRUE(reads("剩余时间：") && reads("距离下次变换阵营还有 "));
  nightSiege->infos = {{"沐晚晴", 123456}};
  // This is the score from which the next gain is reckoned: 55 after 40 is announced as 15 more.
  nightSiege->mypoint = 40;
  nightSiegeChanged();
  EXPECT_TRUE(reads("123456")) << "each point counts";
  EXPECT_TRUE(reads("未上榜") && reads("我的排名信息"));
  nightSiege->mypoint = 55;
  nightSiegeChanged();
  pass(0.6f);
  EXPECT_TRUE(reads("积分+15"));
  // Camps change every five minutes, so with 300 seconds left no further change can follow before
  // the end, and its countdown has to vanish.
  nightSiege->endsAt = runTime() + 300;
  pass(1.1f);
  EXPECT_FALSE(reads("距离下次变换阵营还有 ")) << "that was the last change";
  // The words grow with the number of kills; these are 5, 6 and 11, each with an ending of its
  // own.
  const std::pair<int, const char*> streaks[] = {{5, "，暴走杀戮！"}, {6, "，超神杀戮！"}, {11, "，拜托谁去终结了他吧！"}};
  for (const auto& [kills, ending] : streaks) {
    killStreak("过客", kills);
    EXPECT_TRUE(reads("过客已连续击杀" + std::to_string(kills) + "人" + ending));
  }
  // The praise stays for about 3 seconds and then has to go by itself.
  pass(3.1f);
  EXPECT_FALSE(reads("过客已连续击杀")) << "others go on fighting";
}

// Adds the two camps to the fixture as sets of names. In these wars the foes are found among the
// monsters on the screen and the companions among the heroes.
struct Battles : Sieges {
  // Leaves out the player's own hero. The sets are sorted, which std::ranges::includes needs when
  // it compares the camps.
  static std::set<std::string> namesOf(const std::vector<RoleRef<Role>>& roles) {
    std::set<std::string> names;
    for (const RoleRef<Role>& role : roles)
      if (role->id != PlayerPool.heroId) names.insert(role->fullname);
    return names;
  }
  static auto foes() { return namesOf(PlayerPool.getAllMonsterInScreen()); }
  static auto companions() { return namesOf(PlayerPool.getAllHeroInScreen()); }
  static bool foesCome() {
    return soon(30, [] { return !foes().empty(); });
  }
};

TEST_F(Battles, OfTheNightSiegeBringPointsForFoesWhoStrikeBack) {
  useHourOf(OA_NightWar);
  send_msg_2_134(BS_AT_NIGHTWAR);
  ASSERT_TRUE(reaches(1302));
  ASSERT_TRUE(foesCome());
  pass(12);
  // The condition does the work: whenever it is checked, each companion strikes each foe with
  // overwhelming force, until none is left. The hero has no part in it and must get no points.
  EXPECT_TRUE(soon(5, [] {
    for (const RoleRef<Role>& role : PlayerPool.getAllHeroInScreen())
      if (const Fellow* mate = fellowsOf(*player).find(role->id))
        for (const RoleRef<Role>& foe : PlayerPool.getAllMonsterInScreen()) strikes(mate->fighter(), foe->id, 100'000);
    return foes().empty();
  }));
  pass(6);
  EXPECT_EQ(nightSiege->mypoint, 0) << "he has only watched his companion";
  // New foes have to arrive after the first ones fell, or the hero would find nobody to win points
  // from.
  ASSERT_TRUE(foesCome());
  setAutoFight(true);
  EXPECT_TRUE(soon(60, [] { return nightSiege->mypoint > 0; }));

  setAutoFight(false);
  for (const PotionKind kind : potionKinds) choosePotion(kind, 0);
  player->hero.set_nnowhp(1);
  ASSERT_TRUE(foesCome());
  ASSERT_TRUE(soon(60, [] { return !PlayerPool.getHero()->alive(); }));
  EXPECT_TRUE(reads("秒后复活"));
  EXPECT_TRUE(soon(12, [] { return PlayerPool.getHero()->alive(); }));
  EXPECT_EQ(Map_GetNowMapData().MapID, 1302);
  EXPECT_TRUE(foesCome()) << "the fight goes on";
}

TEST_F(Battles, TurnCompanionsIntoFoesEveryFiveMinutes) {
  // 285 seconds after the start, the change at 300 seconds is 15 seconds away.
  useHourOf(OA_NightWar, 285);
  send_msg_2_134(BS_AT_NIGHTWAR);
  ASSERT_TRUE(reaches(1302));
  ASSERT_TRUE(foesCome());
  const std::set<std::string> friends = companions();
  ASSERT_FALSE(friends.empty());
  // Those who were companions before must all be among the foes now. Other foes may be there as
  // well.
  EXPECT_TRUE(soon(20, [&] { return std::ranges::includes(foes(), friends); }));
  pass(2);
  // Two seconds after the change the next one is a little less than five minutes away, so the
  // countdown begins with 04:5.
  EXPECT_TRUE(reads("距离下次变换阵营还有 04:5")) << "as it was announced";
}

TEST_F(Battles, GoOnWhenThePlayerEntersThemAgain) {
  // Each battle comes with its own message for entering, which is sent twice below: once to get
  // in, and once while the hero is already there.
  const struct {
    int event;
    std::function<void()> enter;
  } battles[] = {{OA_NightWar, [] { send_msg_2_134(BS_AT_NIGHTWAR); }},
                 {OA_MineFight, [] { send_msg_2_134(BS_AT_MINEWAR); }},
                 {OA_JiaLanShenDian, [] { send_msg_2_134(BS_AT_JIALAN); }},
                 {OA_FightDebate, [] { send_msg_21_17(true); }}};
  // The sign-up must not run out while the clock jumps from one battle's hour to the next.
  signedUpUntil(player->character) = std::numeric_limits<int>::max();
  for (const auto& [event, enter] : battles) {
    SCOPED_TRACE(event);
    useHourOf(event);
    enter();
    ASSERT_TRUE(foesCome());
    // One foe is remembered by his id. If the second entry started the battle afresh, other foes
    // with other ids would have taken his place.
    const int foe = PlayerPool.getAllMonsterInScreen().front()->id;
    player->restore(player->hero.dwmaxhp(), 0);
    enter();
    pass(1);
    EXPECT_TRUE(std::ranges::count(PlayerPool.getAllMonsterInScreen(), foe, [](const auto& role) { return role->id; }));
    // The hero has to be out of this battle before the hour of the next one is set.
    player->takenTo(1006, {31, 30});
    ASSERT_TRUE(reaches(1006));
  }
}

// Whoever comes late, or comes back, finds what the others have won until then.
TEST_F(Battles, GoOnWithoutTheHero) {
  // Enters the night siege the given number of seconds after its start, reads the score of the
  // first place and leaves again. The hero doesn't fight, so the points belong to the others.
  const auto best = [this](int seconds) {
    useHourOf(OA_NightWar, seconds);
    send_msg_2_134(BS_AT_NIGHTWAR);
    EXPECT_TRUE(reaches(1302));
    const int points = nightSiege->infos.at(0).point;
    send_msg_2_135(BS_AT_NIGHTWAR);
    EXPECT_TRUE(reaches(1006));
    return points;
  };
  const int atFirst = best(20);
  EXPECT_LE(atFirst, 25) << "nobody can have won more in so short a time";
  // Between 20 seconds and half an hour the leader must have gained at least 100 points, though
  // the hero was absent.
  EXPECT_GE(best(1800), atFirst + 100);
}

TEST_F(Battles, PraiseNobodyForMoreThanHeHasDone) {
  useHourOf(OA_NightWar, 0);
  std::vector<std::string> wrong;
  int praised = 0;
  // Compares each praise with the scores at the moment when it is given. A kill is worth at least
  // 5 points, so a streak of 6 needs 30. Names that fail are collected, so that the report shows
  // them all.
  const Listening streaks = killStreak.listen([&](const std::string& name, int kills) {
    ++praised;
    const auto by = std::ranges::find(nightSiege->infos, name, &Scorer::szName);
    if (by == nightSiege->infos.end() || by->point < 5 * kills) wrong.push_back(name + std::to_string(kills));
  });
  send_msg_2_134(BS_AT_NIGHTWAR);
  ASSERT_TRUE(reaches(1302));
  // 120 frames of 5 seconds are ten minutes of fighting.
  for (int i = 0; i < 120; ++i) passFrame(5);
  // Without any praise the empty list of errors would prove nothing.
  EXPECT_GT(praised, 0);
  EXPECT_EQ(wrong, std::vector<std::string>());
}

TEST_F(Battles, AreFairForHeroesOfEachLevel) {
  useHourOf(OA_NightWar);
  std::vector<double> blows;
  for (const int level : {70, 200}) {
    alter(*player, [level](PracticeCharacter& hero) { hero.level = level; });
    send_msg_2_134(BS_AT_NIGHTWAR);
    ASSERT_TRUE(reaches(1302));
    ASSERT_TRUE(foesCome());
    // The foe's health divided by the usual attack at that level is the number of blows he
    // withstands. It has to be the same at level 70 and at 200.
    blows.push_back(PlayerPool.getAllMonsterInScreen().front()->dwMaxHP / usualAttack(level));
    // The hero leaves between the levels, so that the next foes are made for his new one.
    send_msg_2_135(BS_AT_NIGHTWAR);
    ASSERT_TRUE(reaches(1006));
  }
  EXPECT_NEAR(blows[0], blows[1], 0.1);
}

TEST_F(Battles, InTheMineAreAboutTheVein) {
  useHourOf(OA_MineFight);
  send_msg_2_134(BS_AT_MINEWAR);
  ASSERT_TRUE(reaches(1303));
  ASSERT_TRUE(foesCome());
  int slain = 0;
  const Listening defeats = player->defeats.listen([&slain](int) { ++slain; });
  setAutoFight(true);
  EXPECT_TRUE(soon(60, [&] { return slain > 0; }));
  pass(5);
  // Foes have been slain by now, and still there are no points: in the mine they come from holding
  // the vein, not from kills.
  EXPECT_EQ(mineWar->players.mypoint, 0);
}

TEST_F(Sieges, WhoComesEarlyWaitsForTheNightSiege) {
  constexpr double starts = 1'800'000'000 + 100 * 3600;  // Tuesday, 20:00
  // After the 6 seconds that follow, 300 are left. The way in and 35 more seconds leave about 264,
  // which is 04:24.
  useTestClock(starts - 306);
  pass(6);
  send_msg_2_134(BS_AT_NIGHTWAR);
  ASSERT_TRUE(reaches(1302));
  pass(35);
  EXPECT_TRUE(reads("距离活动开启：04:2"));
  // The hero counts himself, so more than one means that somebody else is waiting. The panel has
  // to show the same number.
  const std::size_t there = PlayerPool.getAllHeroInScreen().size();
  EXPECT_GT(there, 1u) << "others wait as well";
  EXPECT_TRUE(reads("当前场景人数：" + std::to_string(there)));
  useTestClock(starts);
  pass(6);
  // The siege lasts 40 minutes, and 6 seconds after its start 39:54 are left.
  EXPECT_TRUE(reads("剩余时间：39:5"));
  EXPECT_LE(nightSiege->infos.at(0).point, 10) << "nobody could gain points before";
  EXPECT_FALSE(reads("距离活动开启："));
}

TEST_F(Sieges, TheDeadHoldNoVein) {
  useHourOf(OA_MineFight);
  send_msg_2_134(BS_AT_MINEWAR);
  ASSERT_TRUE(reaches(1303));
  const TableRow vein = mydb_npcgen_tbl[52627];
  // Places the hero on the cell of the vein, where he gains points by standing there.
  player->at.cell = {vein["PointX"], vein["PointY"]};
  const int before = mineWar->players.mypoint;
  pass(60);
  const int alive = mineWar->players.mypoint - before;
  player->hero.set_nnowhp(0);
  pass(60);
  // In a minute dead he must gain less than in the minute alive. This also fails if he gained
  // nothing while he lived, so the test can't pass without a working vein.
  EXPECT_LT(mineWar->players.mypoint - before - alive, alive);
}

TEST_F(Sieges, WhoHasFallenStillReadsTheNewsOfTheWar) {
  useHourOf(OA_NightWar);
  send_msg_2_134(BS_AT_NIGHTWAR);
  ASSERT_TRUE(reaches(1302));
  // Both messages are raised directly, without a real death, so that they are on the screen at the
  // same time.
  heroRevivesSoon(10);
  killStreak("过客", 5);
  const Node &news = *shown(Tag("announcement frame")), &countdown = *withWords("秒后复活", stage());
  // Two frames don't overlap if their centres are further apart than half the sum of their
  // heights.
  EXPECT_GT(std::abs(news.screenPoint(news.centre()).y - countdown.screenPoint(countdown.centre()).y),
            (news.size().height + countdown.size().height) / 2);
}

TEST_F(Sieges, WhoStaysToTheEndIsTakenHomeWithThePrizes) {
  useHourOf(OA_NightWar, 900);
  constexpr int prize = 801013;
  const auto before = PackageInfo.getBagItemNumNotInBaiTan(prize);
  send_msg_2_134(BS_AT_NIGHTWAR);
  ASSERT_TRUE(reaches(1302));
  // 1500 of the 2400 seconds are left. 310 frames of 5 seconds are 1550, just enough to pass the
  // end; the loop stops as soon as the hero has left the map.
  for (int i = 0; i < 310 && Map_GetNowMapData().MapID == 1302; ++i) {
    player->restore(player->hero.dwmaxhp(), 0);  // who has fallen would stay until he revives
    passFrame(5);
  }
  EXPECT_TRUE(reaches(1006));
  EXPECT_FALSE(isOpen("NightSiegePanel"));
  EXPECT_GT(PackageInfo.getBagItemNumNotInBaiTan(prize), before) << "as it was announced";
  EXPECT_TRUE(soon(3, [&] { return reads("获得:" + itemName(prize)); })) << "the map has loaded";
}

TEST_F(Sieges, WhoHasFallenWhenItEndsHasThePrizesAsWell) {
  constexpr int prize = 801014;
  openDuringTheSiege();
  tap(Tag("enter"));
  ASSERT_TRUE(reaches(1301));
  const auto before = PackageInfo.getBagItemNumNotInBaiTan(prize);
  player->hero.set_nnowhp(0);
  // 362 frames of 5 seconds are 1810 seconds, a little more than the half hour that is left. The
  // hero isn't healed here, so he is still dead when the siege ends.
  for (int i = 0; i < 362; ++i) passFrame(5);
  EXPECT_EQ(Map_GetNowMapData().MapID, 1301) << "he may still revive there";
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(prize), before + 1);
}

TEST_F(Sieges, TheMineWarLocksOtherScreens) {
  send_msg_2_134(BS_AT_MINEWAR);
  ASSERT_TRUE(reaches(1303));
  // The flag has the name of the night siege, but it is set in the mine as well, and it has to be
  // cleared when the hero leaves.
  EXPECT_TRUE(*IN_NIGHTSIEGE);
  EXPECT_TRUE(reads("听雪楼") && reads("行会"));
  tap(Tag("tab2"));
  EXPECT_TRUE(reads("角色") && reads(PlayerPool.getHero()->fullname));
  mineWar->players.infos = {{"沐晚晴", 90}};
  // Entering the same map again is what a revival looks like to the client. The ranking set just
  // before has to survive it.
  enterMap(1303, {31, 30});
  mineWarChanged();
  EXPECT_TRUE(reads("沐晚晴")) << "who revives has the ranking as it was";
  tap(Tag("leave"));
  tap(yes);
  EXPECT_TRUE(reaches(1006));
  EXPECT_FALSE(*IN_NIGHTSIEGE);
}

TEST_F(Sieges, NothingCoversAWarThatThePlayerJoins) {
  joinEvent(kInvalidBeg);
  pass(0.2f);
  ASSERT_TRUE(isOpen("HuangChangMainUI"));
  // The page of the city is still open here. Choosing another war opens a dialog first, and the
  // button in it leads into the mine.
  joinEvent(OA_MineFight);
  pass(0.7f);
  tap("进入副本");
  ASSERT_TRUE(reaches(1303));
  EXPECT_FALSE(isOpen("HuangChangMainUI"));
  EXPECT_TRUE(isOpen("MineFightInside"));
}

TEST_F(Sieges, WhoLeavesAtOnceHasLeft) {
  enterMap(1303, {20, 20});
  pass(0.7f);
  // The message says that he is inside, and arrives just before he leaves. The flag must follow
  // the map that he enters afterwards, not this last news.
  mineWar->inside = true;  // a late message
  mineWarChanged();
  tap(Tag("leave"));
  tap(yes);
  enterMap(1005, {20, 20});
  EXPECT_FALSE(*IN_NIGHTSIEGE) << "the bag would be locked";
}

TEST_F(Sieges, NobodyIsAskedToJoinTheWarThatHeIsIn) {
  send_msg_2_134(BS_AT_MINEWAR);
  ASSERT_TRUE(reaches(1303));
  // The hero is inside before the war begins, so the start comes while he is already there. Eleven
  // seconds are enough for the client to notice it, as the check of nowActivity shows.
  useTestClock(1'800'000'000 + 11 * 60);  // the war has begun
  pass(11);
  EXPECT_EQ(ActivityState->nowActivity(), OA_MineFight);
  EXPECT_FALSE(isOpen("ActivityPush"));
  tap(Tag("leave"));
  tap(yes);
  ASSERT_TRUE(reaches(1006));
  // The war is still running when he comes out, so the invitation has to be held back for someone
  // who has just left it.
  pass(2);
  EXPECT_FALSE(isOpen("ActivityPush")) << "he has just come from there";
}

TEST_F(Sieges, WhatIsStillToldOfAWarThatTheHeroHasLeftChangesNothing) {
  constexpr int suburb = 1005;
  for (const int map : {1006, suburb}) {
    enterMap(map, {31, 30});
    // The three signals are what a late message would set off. On both maps outside the wars they
    // must neither open a panel nor set the flag.
    mineWarChanged();
    nightSiegeChanged();
    siegeChanged();
    EXPECT_FALSE(*IN_NIGHTSIEGE) << "the bag would be locked";
    for (const char* panel : {"MineFightInside", "NightSiegePanel", "GCZ_FightINFO"}) EXPECT_FALSE(isOpen(panel)) << panel;
  }
}

}  // namespace
