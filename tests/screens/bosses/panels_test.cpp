// The panels that are shown on the maps of bosses.
#include "base/resource_ids.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/fight.pb.h"
#include "proto/guild.pb.h"
#include "state/boss_map.h"
#include "state/boss_travel.h"
#include "state/brewing.h"
#include "state/fighting.h"
#include "state/guild_bosses.h"
#include "state/quests.h"
#include "state/team.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag ok = "yes";
constexpr int city = 1006;

// The hero here is the client's own record, while player acts for the server. Tests move him by
// either side, on foot through the hero or at once through takenTo.
class BossPanels : public Client {
 protected:
  BossPanels() { enterPracticeWorld(); }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  static int here() { return Map_GetNowMapData().MapID; }
  // Sends a ranking with the hero's own damage beside it. Without a value that part of the message
  // stays unset, which is not the same as a damage of zero.
  void tellDamage(std::initializer_list<std::pair<const char*, int>> players, std::optional<int> own) {
    logic::BossDamage told;
    if (own) {
      told.mutable_myinfo()->set_szname(utf2asc(hero().fullname));
      told.mutable_myinfo()->set_damage(*own);
    }
    for (const auto& [name, damage] : players) {
      auto& player = *told.add_infos();
      player.set_szname(utf2asc(name));
      player.set_damage(damage);
    }
    told.set_bossid(30351);
    player->reply(told);
    pass(0.1f);
  }
};

TEST_F(BossPanels, EachKindOfBossHasItsOwnAndAWayOut) {
  struct Case {
    int boss;
    const char *panel, *question;
  };
  // One boss of each kind, with the panel its map must open and the question asked on leaving. The
  // last two kinds share a panel but not the question.
  const Case cases[] = {{30301, "BossInside", "是否退出副本？"},
                        {30331, "BossWayOut", "是否退出BOSS房间？"},
                        {30311, "BossDamageInfo", "是否离开当前地图？"},
                        {30351, "FantasyBossHurt", "是否退出BOSS幻境？"},
                        {30371, "FantasyBossHurt", "是否退出未知暗殿？"}};
  for (const Case& one : cases) {
    // Names the boss in any failure below, as the five rounds run through the same lines.
    SCOPED_TRACE(one.boss);
    const TableRow row = mydb_boss_tbl[one.boss];
    const int kind = bossKind(one.boss);
    const bool byFloor = kind == illusionBoss || kind == darkHallBoss;
    // Illusions and dark halls are entered by floor, the others by the boss itself, so the first
    // number of the request depends on the kind.
    SendMsg_2_46(byFloor ? int(row["层数"]) : one.boss, kind);
    ASSERT_TRUE(soon(2, [&] { return here() == row["所在地图|boss_map_id"]; }));
    pass(0.2f);
    EXPECT_TRUE(isOpen(one.panel));
    tap(Tag("leave"));
    EXPECT_TRUE(reads(one.question));
    tap(ok);
    EXPECT_TRUE(soon(2, [] { return here() == city; }));
    EXPECT_FALSE(isOpen(one.panel));
  }
}

TEST_F(BossPanels, OpenForAHeroWhoComesOnFootAsWell) {
  constexpr int cave = 1201, mountain = 1007;
  // This map holds more than the boss's lair. He begins outside of it, where no panel may be open
  // yet.
  player->takenTo(cave, {20, 34});
  pass(0.2f);
  EXPECT_FALSE(isOpen("BossDamageInfo"));
  hero().runByAStar(10, 12);
  ASSERT_TRUE(soon(20, [] { return isOpen("BossDamageInfo"); }));
  EXPECT_TRUE(isOpen("BossWayOut"));
  // These steps lead through the gate to the next map, and the panels must go with the boss they
  // belong to.
  hero().runByAStar(20, 39);
  ASSERT_TRUE(soon(20, [] { return here() == mountain; }));
  EXPECT_FALSE(isOpen("BossDamageInfo"));
}

TEST_F(BossPanels, WhoLeavesABossBehindHasHisQuestsAgain) {
  constexpr int mountain = 1007;  // a map on which the hero also hunts
  player->takenTo(mountain, {5, 43});
  ASSERT_TRUE(soon(2, [] { return isOpen("BossInside"); }));
  EXPECT_TRUE(reads("血手屠夫"));
  EXPECT_FALSE(shows("quest tab"));
  // He stays on the same map and only walks away from the boss. Nothing but the distance can bring
  // his quest tab back.
  hero().runByAStar(10, 20);
  EXPECT_TRUE(soon(20, [this] { return shows("quest tab"); }));
  EXPECT_FALSE(isOpen("BossInside"));
  // Another boss lives on this map, so the same panel has to open again with the other name.
  hero().runByAStar(24, 38);
  ASSERT_TRUE(soon(20, [] { return isOpen("BossInside"); }));
  EXPECT_TRUE(reads("黑风寨主"));
}

TEST_F(BossPanels, TheQuestionWhetherToLeaveWaitsForItsAnswer) {
  constexpr int mountain = 1007;
  const auto isAsked = [] { return reads("是否退出副本？"); };
  // Puts the hero beside the boss and asks the question. The wait is needed because the panel with
  // the button opens only after his arrival.
  const auto comesToABoss = [=, this] {
    player->takenTo(mountain, {5, 43});
    ASSERT_TRUE(soon(2, [] { return isOpen("BossWayOut"); }));
    tap(Tag("leave"));
  };
  comesToABoss();
  hero().runByAStar(10, 20);
  ASSERT_TRUE(soon(20, [] { return !isOpen("BossWayOut"); }));
  EXPECT_TRUE(isAsked()) << "he has gone on by himself";
  hero().runByAStar(24, 38);
  ASSERT_TRUE(soon(20, [] { return isOpen("BossWayOut"); }));
  pass(1);
  EXPECT_TRUE(isAsked()) << "to the next boss";
  // The question was asked at the first boss and is answered at the second. The answer must still
  // take him out.
  tap(ok);
  EXPECT_TRUE(soon(2, [] { return here() == city; }));
  comesToABoss();
  // The server takes him to the city while the question is open, and it has to close without an
  // answer.
  player->takenTo(city, {20, 20});
  EXPECT_TRUE(soon(2, [&] { return !isAsked(); })) << "there is nothing to leave any more";
}

TEST_F(BossPanels, NoBossIsThereBeforeTheServerHasSaidSo) {
  // Forgets all states, so that the panel starts out knowing nothing and must not show the boss as
  // present.
  BossInfo->states.clear();
  PushUI(findScreen("BossInside")->openSample());
  EXPECT_FALSE(shows("there"));
  pass(0.2f);
  EXPECT_TRUE(shows("there")) << "the panel has asked";
}

TEST_F(BossPanels, AFloorsBossesAreListedOnlyForWhoIsThere) {
  // The answer to this question opens a list, but only if the hero is on such a floor when it
  // arrives. The same question is asked once from outside and once from within.
  const BossQuestion question{.kind = darkHallBoss, .noPanel = true, .boss = 1, .floorList = true};
  send_msg_2_11(question);
  pass(0.2f);
  EXPECT_FALSE(isOpen("FantasyBossInfo")) << "he has left before the answer came";
  SendMsg_2_46(1, darkHallBoss);
  ASSERT_TRUE(soon(2, [] { return isOpen("FantasyBossHurt"); }));
  send_msg_2_11(question);
  pass(0.2f);
  EXPECT_TRUE(isOpen("FantasyBossInfo"));
}

TEST_F(BossPanels, APersonalBossWaitsForSoLong) {
  send_msg_2_41(30321, 1);
  ASSERT_TRUE(soon(2, [] { return isOpen("BossInside"); }));
  pass(0.2f);
  EXPECT_TRUE(reads("副本倒计时:" + formatTime(600))) << "as long as its instance lasts";
  // Monsters appear a little after the map, so the test waits for the first before it counts them.
  EXPECT_TRUE(soon(2, [] { return !PlayerPool.getAllMonsterInScreen().empty(); }));
  EXPECT_EQ(PlayerPool.getAllMonsterInScreen().size(), 1u) << "those of other classes stay away";
  hero().runByAStar(17, 35);
  EXPECT_TRUE(soon(20, [] { return here() == city; })) << "its gate leads out";
}

TEST_F(BossPanels, APersonalBossIsNotWonBeforeItHasCome) {
  constexpr int blade = 30321;
  logic::BossStates told;
  told.add_bosses()->set_dwmonid(blade);
  // By this time the boss is still three seconds away when he enters. A time above zero otherwise
  // means a boss that has been slain, and must not be taken for a victory here.
  told.mutable_bosses(0)->set_dwtime(3);
  player->reply(told);
  send_msg_2_41(blade, 1);  // the server counts more exactly, and already lets him in
  ASSERT_TRUE(soon(2, [] { return isOpen("BossInside"); }));
  pass(1.5f);
  EXPECT_FALSE(reads("挑战成功"));
  EXPECT_TRUE(soon(90, [] { return reads("挑战成功"); }));
  // After the victory the boss has a new and longer time than the three seconds told at first,
  // which shows that it was really slain.
  EXPECT_GT(bossState(blade)->dwTime(), 3);
}

TEST_F(BossPanels, InItsShamRoomABossLeavesEverythingToTheHero) {
  constexpr int butcher = 30303;
  ASSERT_TRUE(g_goToShamBoss(mydb_boss_tbl[butcher]["假副本id"]));
  goToBoss(butcher);
  ASSERT_TRUE(soon(2, [] { return isOpen("BossWayOut"); }));
  pass(0.2f);
  // From within the room a second journey to it is refused.
  EXPECT_FALSE(g_goToShamBoss(mydb_boss_tbl[butcher]["假副本id"])) << "there is but one";
  std::vector<int> items;
  const Listening drops = g_FakeBossPlayItemFly.listen([&](const std::vector<int>& flying) { items = flying; });
  hero().runByAStar(8, 41);
  // Without auto fight the twelve seconds pass with nobody fighting for him. Only after it is
  // switched on again must the boss fall and its drops fly.
  setAutoFight(false);
  pass(12);
  setAutoFight(true);
  EXPECT_TRUE(soon(90, [&] { return items.size() > 3; }));
}

TEST_F(BossPanels, TheRankingNamesWhoHurtsTheBossMost) {
  SendMsg_2_46(1, illusionBoss);
  ASSERT_TRUE(soon(2, [] { return isOpen("FantasyBossHurt"); }));
  EXPECT_TRUE(reads("--暂无--"));
  // The list comes with the smallest damage first. By damage the order is 70,000, 20,000 and 500,
  // which puts the hero second.
  tellDamage({{"沐晚晴", 500}, {hero().fullname.c_str(), 20'000}, {"青丘月", 70'000}}, 20'000);
  EXPECT_TRUE(reads("(镜中狼妖)伤害排行"));
  EXPECT_EQ(text("own place"), "2");
  EXPECT_EQ(text("own damage"), "2万");
  // His own part is left out of this message, so place and damage must be taken from the entry
  // that bears his name.
  tellDamage({{hero().fullname.c_str(), 30'000}}, {});
  EXPECT_EQ(text("own place"), "1") << "whoever stands in the ranking needn't be told apart";
  EXPECT_EQ(text("own damage"), "3万");
  // Here it is the other way round: he has a damage of his own but no entry in the ranking, and so
  // no place.
  tellDamage({{"沐晚晴", 500}}, 7);
  EXPECT_EQ(text("own place"), "未上榜");
  // An empty ranking must clear the rows of the one before.
  tellDamage({}, 7);
  EXPECT_FALSE(reads("沐晚晴"));
}

TEST_F(BossPanels, TheTeamTabLeadsOnToTheTeam) {
  logic::OnBossMap map;  // on the map of a dark boss
  map.set_kind(darkBoss);
  player->reply(map);
  pass(0.1f);
  tap(Tag("team tab"));
  EXPECT_FALSE(isOpen("TeamMain"));
  // The first tap only brings the tab to the front. A tap on the tab that is already there leads
  // on to the team's window.
  tap(Tag("team tab"));
  EXPECT_TRUE(isOpen("TeamMain"));
}

TEST_F(BossPanels, TheTeamIsAtHand) {
  constexpr Tag create = "way", member = "member";
  SendMsg_2_46(30311, darkBoss);
  ASSERT_TRUE(soon(2, [] { return isOpen("BossDamageInfo"); }));
  tap(Tag("team tab"));
  g_sendMsg_CreateTeam_5_1();
  pass(0.2f);
  EXPECT_FALSE(shows(create));
  EXPECT_TRUE(reads("沐晚晴 Lv"));
  tap(member);  // the hero himself, who is the leader
  tap("解散队伍");
  pass(0.2f);
  EXPECT_FALSE(isInTeam());
  EXPECT_TRUE(shows(create));
}

TEST_F(BossPanels, NoBossOfTheDreamLandIsAwaitedWithoutATime) {
  constexpr int secondFloor = 1233;
  player->takenTo(secondFloor, {20, 34});
  pass(0.2f);
  logic::DreamLandBosses told;
  // A time this far ahead stands for no known return, so the panel must show zeros instead of
  // counting down from it.
  told.mutable_here()->set_refreshtime(9999999999);
  player->reply(told);
  pass(0.2f);
  EXPECT_TRUE(reads("最近刷新时间：00:00:00"));
}

TEST_F(BossPanels, TheDreamLandsBossesAreListedOnlyForWhoIsThere) {
  // The bosses are asked for in both rounds, and he is moved before the answer comes. In the first
  // round he stays on the same map and the list opens, in the second he is in the city and it must
  // not.
  for (const int map : {1231, city}) {
    player->takenTo(1231, {20, 34});
    pass(0.5f);
    tap(Tag("bosses"));
    player->takenTo(map, {20, 34});
    pass(0.5f);
    EXPECT_EQ(isOpen("DrunkDreamLand_Boss"), map != city);
  }
}

TEST_F(BossPanels, WhoHasDrunkFindsMoreEssenceInTheDreamLandUntilHeIsSober) {
  constexpr int firstFloor = 1232, wolf = 30710, most = 200;
  const auto souls = [] { return held(player->character, GRT_SOUL); };
  // Slays one wolf and returns how much essence it brought. At the daily limit this is zero, which
  // ends the loop below.
  const auto slay = [&] {
    const std::int64_t before = souls();
    player->slays(wolf);
    pass(0.2f);
    return souls() - before;
  };
  player->takenTo(firstFloor, {20, 34});
  pass(0.5f);
  const std::int64_t before = souls(), sober = slay();
  // Read after the first kill, so it already contains that kill's essence and perhaps some from
  // before.
  const int had = SevenSoulInfo->floordailygot[1];
  player->drinks(10);
  EXPECT_EQ(slay(), 2 * sober);
  EXPECT_TRUE(reads(std::to_string(had + 2 * sober) + "/200"));
  while (slay() > 0) continue;
  EXPECT_TRUE(reads("200/200"));
  // The day allows 200. What he had before the first kill is had - sober, and the rest up to 200
  // is all that these kills together can have brought, however small the last gain was.
  EXPECT_EQ(souls() - before, most - (had - sober));
  // A day later both the drunkenness and the day's tally have been reset, so a kill pays the sober
  // amount again.
  useTestClock(server.clock() + 24 * 60 * 60);
  pass(1.2f);
  EXPECT_EQ(SevenSoulInfo->curdrunkval, 0) << "he could otherwise never drink again";
  EXPECT_EQ(slay(), sober);
}

TEST_F(BossPanels, AGuildsBossIsThereForATime) {
  enterMap(1241, {20, 20});
  guild::GuildBossMapRecord told;
  told.set_clanname(utf2asc("问剑山庄"));
  told.set_bossid(30411);
  told.set_lefttime(3);
  player->reply(told);
  pass(0.1f);
  EXPECT_TRUE(reads("镇山石灵"));
  EXPECT_TRUE(reads("问剑山庄"));
  EXPECT_TRUE(reads("活动剩余时间：00:03"));
  // Five seconds exceed the three that were left, and the time must stop at zero instead of going
  // below it.
  pass(5);
  EXPECT_TRUE(reads("活动剩余时间：00:00"));
}

TEST_F(BossPanels, AGuildReadsThatItsBossHasFallen) {
  Send_Msg_29_32(1, false);
  pass(0.3f);
  Send_Msg_29_36();
  pass(2);
  ASSERT_TRUE(isOpen("GuildBossInside"));
  // The text sought here isn't part of the one announced at the kill, so the lasting mark on the
  // panel and the passing message can be told apart.
  EXPECT_FALSE(reads("已击杀"));
  player->slays(GuildBossInfo->here.bossid);
  pass(0.3f);
  EXPECT_TRUE(reads("已被击杀"));
  pass(10);
  EXPECT_TRUE(reads("已击杀")) << "the panel goes on telling it";
  // Acts as if the guild had opened the next boss. The mark of the fallen one must go as soon as
  // the change is announced.
  GuildBossInfo->openedBy = 1;
  guildBossesChanged();
  EXPECT_FALSE(reads("已击杀")) << "the next one lives";
}

TEST_F(BossPanels, WhoFallsBeforeAGuildsBossRevivesInTownWhenItLeaves) {
  Send_Msg_29_32(1, false);
  pass(0.3f);
  Send_Msg_29_36();
  pass(2);
  // Health is set on the server's side before the message of his death, so both sides agree that
  // he has fallen.
  player->hero.set_nnowhp(0);
  player->reply(fight::HeroDies());
  pass(0.1f);
  ASSERT_TRUE(isOpen("DieAndRelive"));
  // Twenty minutes ahead the boss's time is over. He must then be taken to town and revived,
  // although he has chosen nothing in the window.
  useTestClock(static_cast<double>(server.time() + 1200));
  ASSERT_TRUE(soon(5, [] { return here() == city; }));
  pass(0.1f);
  EXPECT_TRUE(hero().alive());
  EXPECT_FALSE(isOpen("DieAndRelive"));
}

TEST_F(BossPanels, WhoLeavesAGuildsBossGoesOnWithHisMainQuest) {
  // Set before he enters, as though he had been following his quest. After leaving he must take it
  // up again by himself and reach the person it leads to.
  MissionInfo->goesOnByItself = true;
  Send_Msg_29_32(1, false);
  pass(0.3f);
  Send_Msg_29_36();
  pass(2);
  tap(Tag("leave"));
  pass(0.5f);
  tap(ok);
  ASSERT_TRUE(soon(5, [] { return here() == city; }));
  EXPECT_TRUE(soon(5, [] { return isOpen("MissionNPC"); }));
}

}  // namespace
