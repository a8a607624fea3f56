/*
 * Tests the window that lists bosses by kind, together with the state behind it: times of return,
 * sacrifices, the badge on its icon and the announcements. States reach the client either from the
 * practice world or through tell, which sends a handmade answer in its place. The tests then read
 * the open window, or travel to a boss and watch the hero's map and position. What the hero may
 * fight depends on his level and class, so several tests set the level or use bosses of another
 * class.
 */
#include "base/hud_icons.h"
#include "base/local_data.h"
#include "client.h"
#include "engine/list.h"
#include "plain_picture.h"
#include "player.h"
#include "proto/dungeons.pb.h"
#include "screens/bosses.h"
#include "screens/kit/monster_model.h"
#include "state/bosses.h"
#include "state/chat.h"
#include "state/fighting.h"
#include "world/roles.h"

namespace {

constexpr int icon = HudIcon::bosses, badge = 32980;
constexpr int cave = 1201, mountain = 1007, ghost = 30311, butcher = 30303, stoneDemon = 30331;

class BossHub : public Client {
 protected:
  BossHub() { enterPracticeWorld(); }

  // Asks the server for the states and expects its answer to open the window. Zero stands for no
  // boss in particular. A failed assertion here ends only this helper, not the test that calls it.
  void openTab(BossKind kind, int boss = 0) {
    send_msg_2_11({.kind = kind, .boss = boss});
    pass(0.2f);
    ASSERT_TRUE(isOpen("BossMain_Enter"));
  }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  // Sends the states of bosses in place of the practice world.
  void tell(std::initializer_list<std::pair<int, int>> secondsByBoss, int coolDown = 0, std::map<int, int> slain = {}) {
    // The times are the seconds until a boss returns, with zero for one that is there. The
    // cooldown is the same for all bosses told.
    logic::BossStates told;
    for (const auto& [id, seconds] : secondsByBoss) {
      logic::BossStates::Boss& boss = *told.add_bosses();
      boss.set_dwmonid(id);
      boss.set_dwtype(bossKind(id));
      boss.set_dwtime(seconds);
      boss.set_ncd(coolDown);
    }
    for (const auto& [boss, count] : slain) (*told.mutable_sacrifices())[boss] = count;
    told.set_ncopylog(~0U);
    // Marks the answer as one to a question without a panel, so that it changes the states but
    // doesn't open the window.
    told.mutable_asked()->set_nopanel(true);
    player->reply(told);
    pass(0.1f);
  }
};

TEST_F(BossHub, ABossLooksLikeTheMonsterThatItsRowNames) {
  writeTable("boss", "编号,怪物ID|dwMonsterID\n7,41\n8,42\n");
  // Monster 7 bears the number of a boss and has another figure. Whoever looked up the boss's own
  // number instead of its monster's would get the golem.
  writeTable("monster", "编号,形象|Figure\n41,map_wolf\n42,\n7,map_golem\n");
  write("skin/figures/map_wolf.png", plainPicture(8, 8));
  addUpdates(folder);
  EXPECT_EQ(bossFigure(mydb_boss_tbl[7]), "skin/figures/map_wolf.png");
  EXPECT_EQ(bossFigure(mydb_boss_tbl[8]), "skin/figures/map_boss.png") << "nobody has drawn it";
}

// A drawn name replaces the written one, but only if its picture exists.
TEST_F(BossHub, ABossIsCalledWhatItsRowSays) {
  std::string bosses = readFile("tables/boss.csv").value();
  // Changes the written name and the name of the picture. Neither replacement contains what is
  // sought, so searching on from the same place comes to an end.
  for (const auto& [ours, own] : {std::pair<std::string, std::string>{"独眼狼王", "Grey Fang"}, {"name30301", "own"}})
    for (std::size_t at = 0; (at = bosses.find(ours, at)) != bosses.npos;) bosses.replace(at, ours.size(), own);
  write("tables/boss.csv", bosses);
  addUpdates(folder);
  openTab(fieldBoss, 30301);
  EXPECT_EQ(text("name"), "Grey Fang");
  // The window is opened afresh after the picture has been added, and the written name must then
  // be empty.
  findScreen("BossMain_Enter")->close();
  write("UIEditor/Ostrel/boos/own.png", plainPicture(800, 200));
  addUpdates(folder);
  openTab(fieldBoss, 30301);
  EXPECT_EQ(text("name"), "");
}

TEST_F(BossHub, FromTheIconToADeadBossThatComesAgain) {
  EXPECT_GT(Cell(text(badge)), 0);
  tap(icon);
  pass(0.3f);
  EXPECT_TRUE(reads("孤狼谷")) << "where the first boss is";
  CloseUI_BossMain_Enter();

  openTab(darkBoss, ghost);
  EXPECT_TRUE(reads("幽冥洞"));
  setAutoFight(true);
  tap(Tag("go"));
  EXPECT_FALSE(isOpen("BossMain_Enter"));
  ASSERT_TRUE(soon(5, [] { return Map_GetNowMapData().MapID == cave; }));
  EXPECT_LT(PlayerPool.GetLenthByTarPos(10, 12, cave), 5) << "his VIP level takes him to the boss itself";

  setAutoFight(true);
  // A time above zero means that the boss has been slain and will return.
  EXPECT_TRUE(soon(90, [] { return BossInfo->states[ghost].dwTime() > 0; })) << "it can be slain";
  setAutoFight(false);
  openTab(darkBoss);
  EXPECT_TRUE(reads("(10分钟后刷新)")) << "hunting elsewhere is worth more than waiting for it";
  // The ten minutes are 600 seconds, and two more leave room for the answer.
  EXPECT_TRUE(soon(602, [] { return BossInfo->states[ghost].dwTime() <= 0; }));
}

TEST_F(BossHub, WithALowVipLevelHeWalksTheRest) {
  logic::HeroRecord low;
  // Only the VIP level is set in this record, since the rest of the hero is to stay as it is.
  low.set_viplevel(2);
  player->alters(low);
  pass(0.1f);
  openTab(darkBoss, ghost);
  tap(Tag("go"));
  ASSERT_TRUE(soon(5, [] { return Map_GetNowMapData().MapID == cave; }));
  const auto lair = [] { return PlayerPool.GetLenthByTarPos(10, 12, cave); };
  // He arrives on the right map but some way off, and has to cover the rest on foot.
  EXPECT_GT(lair(), 10);
  EXPECT_TRUE(soon(20, [&] { return lair() < 5; }));
}

TEST_F(BossHub, WhileTheServerCantTakeHimHeWalks) {
  // The boss is there, but the way to it by the server is closed for twelve seconds.
  tell({{butcher, 0}}, 12);
  PushUI(UI_BossMain_Enter(fieldBoss, butcher));
  EXPECT_EQ(text("go text"), "12秒后可传送");
  // About 0.7 seconds are left, counting the short pass within tell. Rounded up this is 1, so the
  // text doesn't promise the journey too early.
  pass(11.2f);
  EXPECT_EQ(text("go text"), "1秒后可传送") << "until he can be taken there";
  tap(Tag("go"));
  EXPECT_TRUE(reads("暂时无法传送，已为您执行寻路前往"));
  EXPECT_TRUE(soon(90, [] { return Map_GetNowMapData().MapID == mountain; })) << "through the gates";
}

TEST_F(BossHub, TheDarkHallCallsNobodyWhoIsntLetIn) {
  constexpr int guard = 30371;  // the boss has level 66, but its floor can be entered from level 60 on
  hero().dwLevel = 59;
  tell({{guard, 0}});
  EXPECT_EQ(openBosses()[darkHallBoss], 0);
  EXPECT_FALSE(shows(badge));
  hero().dwLevel = 60;
  // Setting the level directly tells nobody, so the counts and the badge have to be asked to
  // follow.
  bossesChanged();
  EXPECT_EQ(openBosses()[darkHallBoss], 1);
  EXPECT_EQ(text(badge), "1");
}

TEST_F(BossHub, ATabWithoutBossesSaysSo) {
  // The table is left with one boss, which is of another kind than the tab that is opened.
  writeTable("boss", "编号,BOSS类型|btBossType\n" + std::to_string(ghost) + ",3\n");
  addUpdates(folder);
  openTab(ancientBoss);
  EXPECT_TRUE(reads("这里没有BOSS"));
}

TEST_F(BossHub, ListsWhoCanBeFoughtFirst) {
  constexpr int wolf = 30301, chief = 30302, captain = 30201;  // these bosses have the levels 35, 78 and 98, the hero has 85
  // The wolf is still away and the captain is above the hero's level, which leaves the chief and
  // the butcher: two on the tab and two on the badge.
  tell({{wolf, 61}, {chief, 0}, {butcher, 0}, {captain, 0}});
  EXPECT_EQ(openBosses()[fieldBoss], 2);
  EXPECT_EQ(text(badge), "2");
  PushUI(UI_BossMain_Enter());
  // Minutes are rounded up: 61 seconds read as 2 minutes, and after two more seconds the 59 that
  // remain read as 1.
  EXPECT_TRUE(reads("(2分钟后刷新)"));
  EXPECT_TRUE(reads("级可挑战)"));
  pass(2);
  EXPECT_TRUE(reads("(1分钟后刷新)"));

  List& list = dynamic_cast<List&>(*shown("bosses"));
  const std::string first(mydb_boss_tbl[chief]["BOSS名称|BossName"]);
  EXPECT_TRUE(reads(first, *list.at(0)));
  // The wolf has returned and the chief is gone for 900 seconds, so the order has to change in the
  // open window.
  tell({{wolf, 0}, {chief, 900}, {butcher, 900}, {captain, 0}});
  EXPECT_FALSE(reads(first, *list.at(0))) << "he has just been slain";
  tell({{wolf, 900}, {chief, 900}, {butcher, 900}, {captain, 0}});
  // A boss may come before its time. The message alone must bring the chief back to the top,
  // although his last known time was 900 seconds.
  dungeons::BossComes early;
  early.set_boss(chief);
  player->reply(early);
  pass(0.1f);
  EXPECT_TRUE(reads(first, *list.at(0)));
}

TEST_F(BossHub, AnAncientBossWantsSacrifices) {
  tell({{stoneDemon, 0}}, 0, {{stoneDemon, 3}});
  PushUI(UI_BossMain_Enter(ancientBoss, stoneDemon));
  EXPECT_TRUE(reads("3/5"));
  EXPECT_TRUE(reads("(未召唤)"));
  EXPECT_FALSE(shown("go")->touchable());
  // More sacrifices than needed are shown as 5/5, not as 12/5.
  tell({{stoneDemon, 0}}, 0, {{stoneDemon, 12}});
  EXPECT_TRUE(reads("5/5"));
  EXPECT_TRUE(reads("(已召唤)"));
  EXPECT_TRUE(shown("go")->touchable());
}

TEST_F(BossHub, EachAncientBossKeepsItsOwnSacrifices) {
  constexpr int dragon = 30332;
  for (int monster = 0; monster < 12; ++monster) player->slays(30005);
  // Slaying the stone demon uses up its own sacrifices, so it is back at 0/5. The twelve kills
  // counted for the dragon as well, and that one stays summoned.
  player->slays(stoneDemon);
  pass(0.1f);
  PushUI(UI_BossMain_Enter(ancientBoss, stoneDemon));
  EXPECT_TRUE(reads("0/5"));
  EXPECT_TRUE(isSummoned(dragon));
  int told = 0;
  const Listening notices = bossComes.listen([&told](int boss) { told = boss; });
  pass(1);
  EXPECT_EQ(told, dragon);
}

TEST_F(BossHub, APersonalBossWaitsAloneAndNotForEver) {
  constexpr int breaker = 30324, flame = 30325;  // the second boss is for mages, and lives in the same place
  // Makes both bosses ready, so that only the rule of the class can keep the second one away from
  // their common place.
  for (const int boss : {breaker, flame}) player->bossesComeAt[boss] = 0;
  openTab(personalBoss, breaker);
  tap(Tag("challenge"));
  ASSERT_TRUE(soon(5, [] { return isOpen("BossInside"); }));
  pass(1);
  EXPECT_EQ(PlayerPool.getAllMonsterInScreen().size(), 1u);
  const int lair = Map_GetNowMapData().MapID;
  // Nine steps of a minute stay below the ten that the instance lasts, so he is still there. The
  // tenth step, taken below, must put him out.
  for (int minute = 1; minute < 10; ++minute) passFrame(60);
  pass(1);
  EXPECT_EQ(Map_GetNowMapData().MapID, lair);
  passFrame(60);
  pass(1);
  EXPECT_NE(Map_GetNowMapData().MapID, lair);
}

TEST_F(BossHub, APersonalBossIsOfTheHerosClass) {
  constexpr int blade = 30321, frost = 30322;  // a boss for warriors and one for mages
  tell({{blade, 0}, {frost, 0}});
  EXPECT_TRUE(bossState(blade));
  // A boss for another class has no state at all, although the server has told of it.
  EXPECT_FALSE(bossState(frost));
  PushUI(UI_BossMain_Enter(personalBoss));
  EXPECT_TRUE(reads("挑战要求:52级"));
  EXPECT_TRUE(shows("challenge"));
  EXPECT_FALSE(shows("go"));
}

TEST_F(BossHub, ADarkHallMayOpenWhileItsPageIsShown) {
  // Removes only the states of the dark halls, so the page opens without a way in. The answer that
  // follows opens no panel and must fill the page already shown.
  std::erase_if(BossInfo->states, [](const auto& state) { return state.second.dwType == darkHallBoss; });
  PushUI(UI_BossMain_Enter(darkHallBoss));
  EXPECT_FALSE(shows("enter"));
  send_msg_2_11({.kind = darkHallBoss, .noPanel = true});
  pass(0.2f);
  EXPECT_TRUE(shows("enter"));
}

TEST_F(BossHub, NothingOfTheBossesOutlivesTheLogin) {
  EXPECT_FALSE(BossInfo->states.empty());
  endLogin();
  EXPECT_TRUE(BossInfo->states.empty());
}

TEST_F(BossHub, AMutedBossIsNotHeardOf) {
  constexpr int wolf = 30301, chief = 30302;
  EXPECT_TRUE(g_bossType_BOSSNoticeConfig_Main(wolf));
  PushUI(UI_BOSSNoticeConfig_Main());
  tap(Tag("mute"));
  tap(Tag("save"));
  // The first field belongs to the muted boss. It is 1 when muted and 0 when heard again, while
  // the other five stay at -1.
  EXPECT_EQ(Load_Local_Data(0, "BossNotice"), "1_-1_-1_-1_-1_-1");
  EXPECT_FALSE(g_bossType_BOSSNoticeConfig_Main(wolf));
  EXPECT_TRUE(g_bossType_BOSSNoticeConfig_Main(chief));
  // Looks only at the latest system message. That is how a boss that isn't announced shows: the
  // message before it is still the last one.
  const auto heard = [](std::string_view name) {
    const std::vector<ChatMessageRecord>& said = chatData->msgList[chatTypes::glbSys];
    return !said.empty() && said.back().szChatMsg.find(name) != std::string::npos;
  };
  bossComes(chief);
  EXPECT_TRUE(heard("水寨龙头"));
  constexpr int frost = 30322;  // a boss for mages
  bossComes(frost);
  EXPECT_TRUE(heard("水寨龙头"));
  bossComes(wolf);
  EXPECT_FALSE(heard("独眼狼王"));
  PushUI(UI_BOSSNoticeConfig_Main());
  tap(Tag("mute"));
  tap(Tag("save"));
  EXPECT_EQ(Load_Local_Data(0, "BossNotice"), "0_-1_-1_-1_-1_-1");
  EXPECT_TRUE(g_bossType_BOSSNoticeConfig_Main(wolf));
}

}  // namespace
