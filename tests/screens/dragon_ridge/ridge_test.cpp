// The dragon ridge: the way there, the fights, and the way back.
#include "base/globals.h"
#include "base/hud_icons.h"
#include "base/local_data.h"
#include "base/server_clock.h"
#include "client.h"
#include "on_screen.h"
#include "player.h"
#include "proto/dragon_ridge.pb.h"
#include "proto/events.pb.h"
#include "proto/quests.pb.h"
#include "proto/treasures.pb.h"
#include "screens/arena.h"
#include "screens/dragon_ridge.h"
#include "screens/friends.h"
#include "state/dragon_ridge.h"
#include "state/fighting.h"
#include "state/npcs.h"
#include "state/quests.h"
#include "state/treasures.h"
#include "world/roles.h"

namespace {

constexpr int city = 1006, camp = 1401, ridgeMap = 1402, road = 1403, tigerAltar = 1405, vault = 1408;

// A hero of level 200 at noon, on a server that opened 30 days ago. Hour, level and age of the
// server thus let him in, and a test that wants a refusal changes one of them.
struct Ridge : Client {
  Ridge() {
    at(12);
    enterPracticeWorld();
    hero().dwLevel = 200;
    server.opened = server.time() - 30 * day;
  }
  static constexpr int day = 86'400;

  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  static int map() { return Map_GetNowMapData().MapID; }
  void at(int hour, int minute = 0, int second = 0) {
    // 1'800'000'000 is 16:00 eight hours east of Greenwich, so taking 16 hours off gives midnight
    // there and at(12) is noon. Hours may run past 24: at(24 + 10) is ten o'clock on the next
    // morning.
    useTestClock(1'800'000'000 - 16 * 3600 + hour * 3600 + minute * 60 + second);
  }
  // Puts him on a map directly, without a walk or a gate. The move takes a moment and then needs
  // arrive(), so a test should look at the new map after this returns.
  void go(int mapId, MapCell cell) {
    player->takenTo(mapId, cell);
    pass(0.3f);
    arrive();
  }
  void go(int mapId) {
    const TableRow row = mydb_mapinfo_tbl[mapId];
    // Without a cell he lands at the map's own transfer point, read from its table row.
    go(mapId, {row["传送点坐标X|dwTransmitx"], row["传送点坐标Y|dwTransmity"]});
  }
  // Puts the hero beside an NPC and talks to him.
  void talkTo(int npc) {
    const TableRow row = mydb_npcgen_tbl[npc];
    const MapCell place{row["PointX"], row["PointY"]};
    // One cell away in both directions: near enough that the NPC is on the screen, where the next
    // line looks him up, and that the talk opens without a walk.
    go(row["MapID"], {place.x + 1, place.y + 1});
    PlayerPool.getNPCInScreenByID(npc)->touchevent();
    pass(0.7f);
  }
  // Joins the labels of the floating messages into one string. Comparing it with a single refusal
  // thus also proves that nothing else was said.
  std::string floating() {
    std::string all;
    for (const auto& message : G_MsgLayer().children())
      for (const auto& part : message->children())
        if (const auto* label = dynamic_cast<const Label*>(part.get())) all += label->text();
    return all;
  }
};

TEST_F(Ridge, TheWayThereAndBackTakesTwoSecondsAndOneRequest) {
  talkTo(52008);
  tap("进入魔龙岭");
  EXPECT_TRUE(reads("正在前往魔龙岭..."));
  // A tap during the wait must not cut it short.
  tapAt({600, 300});
  pass(0.6f);
  EXPECT_FALSE(reads("正在前往魔龙岭.."));
  // reads() finds parts of a text, so this would match three dots as well. Together with the line
  // before, it proves that just one dot is left and that the dots move.
  EXPECT_TRUE(reads("正在前往魔龙岭."));
  // 0.6 + 1.1 seconds are short of the two, so he is still in the city. Another 0.7 takes him past
  // them.
  pass(1.1f);
  EXPECT_EQ(map(), city);
  pass(0.7f);
  EXPECT_EQ(map(), camp);
  EXPECT_FALSE(isOpen("MoLongLing_Loading"));
  arrive();

  constexpr int welfare = HudIcon::welfare, shop = HudIcon::shop;
  EXPECT_TRUE(shows(shop));
  EXPECT_FALSE(shows(welfare)) << "few features are of use here";
  // On the ridge this call answers true and also floats the message that the next line reads.
  EXPECT_TRUE(g_ShieldFunc_MoLongLing());
  EXPECT_TRUE(reads("本地图禁止此操作"));
  EXPECT_FALSE(UI_Friend_Main());
  tap("武斗大会");
  EXPECT_TRUE(reads("请先返回主城再参与活动"));
  tap("取消");
  tap("返回主城");  // the button beside the quests
  EXPECT_TRUE(soon(8, [&] { return isOpen("EquipEnvoy"); }));
  pass(0.7f);
  tap(Tag("enter"));
  EXPECT_TRUE(reads("正在离开魔龙岭..."));
  pass(2.4f);
  EXPECT_EQ(map(), city);
  EXPECT_TRUE(shows(welfare));
  EXPECT_FALSE(isOpen("MoLongLing_Out"));
  EXPECT_FALSE(g_ShieldFunc_MoLongLing());
}

TEST_F(Ridge, ThePageTellsWhenItOpens) {
  // Both limits come from the table of globals, so the cases below move with them.
  const int serverDay = globalValue(Global::serverDaysBeforeRidge), mergeDay = globalValue(Global::daysBetweenMergeAndRidge);
  // A merge has its own wait: a server that is 20 days past its limit but merged one day too late
  // for the other still has 1 day left.
  const struct {
    int openFor, mergedFor;  // number of days since the server opened, and since it was merged; 0: never merged
    const char* left;
  } cases[] = {{serverDay, 0, ""},
               {serverDay - 3, 0, "3"},
               {serverDay + 20, mergeDay, ""},
               {serverDay + 20, mergeDay - 1, "1"},
               {serverDay, mergeDay - 2, "2"}};  // the gate would refuse the hero, too
  for (const auto& [openFor, mergedFor, left] : cases) {
    // The 10 seconds keep the time just short of full days: with openFor 3 it is 2 days, 23:59:50,
    // which lies in the third day.
    server.opened = server.time() - openFor * day + 10;
    server.merged = mergedFor ? server.time() - mergedFor * day + 10 : 0;
    CloseUI_AcrossServer_Project();
    PushUI(UI_AcrossServer_Project());
    EXPECT_EQ(reads("前往魔龙岭"), *left == 0) << openFor << ' ' << mergedFor;
    // Once the way is open the label must be gone, which textOn tells as "(not shown)".
    EXPECT_EQ(textOn("AcrossServer_Project", Tag("days")), *left ? left : "(not shown)") << openFor << ' ' << mergedFor;
    EXPECT_FALSE(reads("本服尚未加入远征"));
  }
  EXPECT_EQ(Load_Local_Data(1, "AcrossServer_Project_InOrNot"), "1");
  tap("玩法说明");
  EXPECT_TRUE(reads("1. 魔龙岭在开服第" + std::to_string(serverDay) + "天或者合服第" + std::to_string(mergeDay) + "天开启"));
}

TEST_F(Ridge, ThePageSendsHimToTheGateWhileItIsOpen) {
  // The gate is open from 0:30:00 to 23:30:00 with both ends included; a second before or after is
  // refused. The level is tried at noon, when the hour can't be the reason.
  const struct {
    int hour, minute, second, level;
    const char* refusal;
  } cases[] = {{0, 29, 59, 200, "活动未开启"},
               {23, 30, 1, 200, "活动未开启"},
               {12, 0, 0, 20, "1转可进入魔龙岭"},
               {0, 30, 0, 200, ""},
               {23, 30, 0, 200, ""}};
  for (const auto& [hour, minute, second, level, refusal] : cases) {
    // Day 20'833 less the server's offset is midnight on the server's clock. The half second puts
    // the time inside its second, so 23:30:00.5 must still count as 23:30:00, and rounding can't
    // carry a case over the edge.
    server.set(std::int64_t{20'833} * day - eastOfGreenwich() + hour * 3600 + minute * 60 + second + 0.5);
    hero().dwLevel = level;
    // Old messages would otherwise be joined to this round's in floating().
    G_MsgLayer().removeChildren();
    PushUI(UI_AcrossServer_Slot());
    tap("跨服魔龙岭");
    tap("前往魔龙岭");
    EXPECT_EQ(floating(), refusal);
    // A refusal leaves the page open, while being let through closes it.
    EXPECT_EQ(isOpen("AcrossServer_Project"), *refusal != 0) << hour << ':' << minute;
  }
  EXPECT_TRUE(soon(20, [&] { return isOpen("EquipEnvoy"); })) << "he walks to the gate, and talks to its keeper";
}

TEST_F(Ridge, ItsBossesTellWhenTheyComeAgain) {
  go(ridgeMap);
  // The practice world keeps the moment at which a slain boss returns. 100 and 61 seconds both
  // read as 1 minute, since the rest is dropped, and a boss without an entry is there already.
  player->bossesComeAt[32101] = runTime() + 100;
  player->bossesComeAt[32111] = runTime() + 61;
  player->bossesComeAt.erase(32113);
  tap("BOSS信息");
  pass(0.2f);
  EXPECT_TRUE(reads("BOSS刷新信息"));
  EXPECT_TRUE(reads("(1分钟后刷新)"));
  EXPECT_TRUE(reads("(已刷新)"));
  // Leaves about 58 and 19 seconds. Both are under a minute, so the list changes over to seconds.
  pass(42);
  EXPECT_TRUE(reads("秒后刷新)"));
  tap("秘境2层");
  pass(0.6f);
  EXPECT_TRUE(reads("玄·"));
  EXPECT_FALSE(reads("幽·"));
  EXPECT_TRUE(reads("秒后刷新)"));
  // About 63 seconds have now gone by, past the 61 of boss 32111. The one with 100 is still away
  // but doesn't belong to this list.
  pass(20);
  EXPECT_FALSE(reads("后刷新)"));
}

TEST_F(Ridge, AfterANewLoginItsSlainBossesAreStillAway) {
  player->bossesComeAt[32101] = runTime() + 600;
  player->slays(32101);
  visitorComes();
  pass(3);
  go(ridgeMap);
  tap("BOSS信息");
  pass(0.2f);
  // The few seconds since the kill leave a little less than 600, thus 9 full minutes. The time
  // must have outlived the new login.
  EXPECT_TRUE(reads("(9分钟后刷新)"));
}

TEST_F(Ridge, EveryPlaceHasAWayHome) {
  for (const int from : {ridgeMap, road, tigerAltar, 1412, 1413, 1414, 1415}) {
    go(from);
    EXPECT_TRUE(gateTowards(camp)) << from;
  }
}

TEST_F(Ridge, FullEnergyOpensTheAltars) {
  go(ridgeMap);
  EXPECT_TRUE(reads("96%"));
  // The energy stands at 96%, and this one kill fills the rest.
  player->slays(32011);
  pass(1.5f);
  EXPECT_TRUE(reads("祭坛已开启"));
  talkTo(52003);
  tap(Tag("enter"));
  pass(0.3f);
  ASSERT_EQ(map(), road);
  EXPECT_EQ(textOn("MoLongLing_FuBenCell", Tag("header")), "前2个小时只能进入一个祭坛");
  // The altars have just opened for three hours. The last digit is left out, because a few seconds
  // have passed since then.
  EXPECT_THAT(textOn("MoLongLing_FuBenCell", Tag("status")), testing::StartsWith("剩余时间:02:59:5"));
  EXPECT_FALSE(reads("BOSS信息"));
  tap("[白虎祭坛]");
  pass(0.3f);
  ASSERT_EQ(map(), tigerAltar);
  EXPECT_TRUE(reads("击败白虎"));
  EXPECT_TRUE(reads("BOSS状态：未击杀"));
  player->slays(32022);
  pass(0.2f);
  EXPECT_TRUE(reads("BOSS状态：已击杀"));

  go(city);
  EXPECT_FALSE(isOpen("MoLongLing_FuBenCell"));

  // The hero has chosen an altar, which counts until the last hour.
  go(road);
  tap("[青龙祭坛]");
  pass(0.3f);
  EXPECT_EQ(map(), road);
  EXPECT_TRUE(reads("前2个小时只能进入一个祭坛"));
  // More than two hours after the opening at noon, so the rule of one altar no longer holds and
  // the same tap leads in.
  at(14, 1);
  pass(0.6f);
  tap("[青龙祭坛]");
  pass(0.3f);
  EXPECT_EQ(map(), 1404);
  arrive();
  go(tigerAltar);
  EXPECT_TRUE(reads("击败白虎")) << "straight from one altar to another";
  at(18);
  pass(1.1f);
  EXPECT_TRUE(reads("剩余时间:00:00:00"));
  go(city);
  EXPECT_TRUE(reads("[主]")) << "his quests are back";
}

TEST_F(Ridge, EnergyThatIsFullInTheEveningOpensTheAltarsTheNextMorningAlsoIfTheyHadOpenedThatDay) {
  // day is counted in hours here and hides the fixture's constant of that name. The second round
  // fills the energy at 21:00 on the day whose morning the altars had opened, which must not stop
  // the next opening.
  for (const int day : {0, 24}) {
    at(day + 21);
    go(ridgeMap);
    player->slays(32011);
    pass(1.5f);
    EXPECT_TRUE(reads("100%"));
    EXPECT_FALSE(g_GetMoLongLing_EnergyData().bopennow);
    // One minute before ten they are still shut, so the opening hangs on the hour and not on the
    // change of day.
    at(day + 24 + 9, 59);
    pass(1.5f);
    EXPECT_FALSE(g_GetMoLongLing_EnergyData().bopennow);
    at(day + 24 + 10);
    pass(1.5f);
    EXPECT_TRUE(g_GetMoLongLing_EnergyData().bopennow);
  }
  at(72);
  pass(1.5f);
  // 1000 is full. The opening of the last morning has spent it.
  EXPECT_LT(g_GetMoLongLing_EnergyData().nCount, 1000) << "it has been used up";
}

TEST_F(Ridge, ASlainBeastLeavesItsAltarEmpty) {
  constexpr int tiger = 32022;
  go(ridgeMap);
  player->slays(32011);
  pass(1.5f);
  goToAltar(tiger);
  pass(0.3f);
  arrive();
  player->slays(tiger);
  // Starts a new login, so that the beast's death has to be told by the practice world and can't
  // be left over in the client.
  visitorComes();
  pass(3);
  go(tigerAltar);
  pass(1);
  EXPECT_TRUE(reads("BOSS状态：已击杀"));
  for (const RoleRef<Role>& monster : PlayerPool.getAllMonsterInScreen()) EXPECT_NE(monster->crettypeid, tiger);
}

TEST_F(Ridge, ABeastSlainAfterTheAltarsHaveClosedStaysAwayLikeOtherBosses) {
  constexpr int tiger = 32022;
  go(tigerAltar);
  const double comesAt = player->bossesComeAt[tiger] = runTime() + 600;
  player->slays(tiger);
  // Compared exactly, because the moment already set must stay untouched instead of being reckoned
  // anew from this kill.
  EXPECT_EQ(player->bossesComeAt[tiger], comesAt);
}

TEST_F(Ridge, ARingIsHandedInForNothingOrForIngots) {
  constexpr int commander = 52002;
  constexpr Tag twice = "claim2", thrice = "claim3";
  talkTo(commander);
  EXPECT_TRUE(reads("1/5"));
  tap("接受任务");
  pass(0.3f);
  EXPECT_TRUE(reads("[环]第1环（进行中）"));
  go(ridgeMap);
  for (int i = 0; i < 6; ++i) player->slays(32001);
  pass(0.2f);
  EXPECT_TRUE(reads("（可交付）"));
  // The recorded level picks the row of the ring and with it the price of the threefold reward.
  const TableRow ring = mydb_kuafu_huanshirenwu_tbl[g_GetMoLongLing_MissionData().dwRecordedLevel];
  const int price = ring["三倍消耗元宝"];
  const auto open = [&](std::int64_t ingots) {
    talkTo(commander);
    hero().dwZhuGold = ingots;
    tap("完成任务");
  };
  // One ingot short of the threefold price: that button is shut, while the double one can still be
  // used.
  open(price - 1);
  EXPECT_TRUE(*talksOfQuest) << "his main quest waits";
  EXPECT_FALSE(on("MoLongLing_MissionReward", thrice)->touchable());
  EXPECT_TRUE(on("MoLongLing_MissionReward", twice)->touchable());
  tap(*on("MoLongLing_MissionReward", Tag("close")));
  open(price - 1);
  hero().dwZhuGold = price;
  // Tells the open window of the new sum. The button must wake without the window being opened
  // again.
  heroChanged();
  EXPECT_TRUE(on("MoLongLing_MissionReward", thrice)->touchable());
  const std::int64_t before = player->character.ingots;
  tap(thrice);
  pass(0.3f);
  // The payment is read from the practice world's own account, not from the sum that open() wrote
  // into the client.
  EXPECT_EQ(player->character.ingots, before - price);
  EXPECT_FALSE(isOpen("MoLongLing_MissionReward"));
  EXPECT_FALSE(*talksOfQuest);
  EXPECT_TRUE(reads("[环]第2环（可接取）"));
  PushUI(findScreen("MoLongLing_MissionReward")->openSample());
  ridgeChanged();
  EXPECT_FALSE(isOpen("MoLongLing_MissionReward")) << "this one has no reward yet";
}

TEST_F(Ridge, AFinishedRingWaitsForHimOverNight) {
  go(ridgeMap);
  quest::RidgeRingOperation operation;
  // Sent without times, the operation takes the ring on; with times, as further down, it hands the
  // ring in.
  send(operation);
  pass(0.2f);
  for (int i = 0; i < 6; ++i) player->slays(32001);
  at(24 + 12);
  pass(1.5f);
  // 2 means ready to be handed in. It must outlast the change of day, or the kills of yesterday
  // would be lost.
  EXPECT_EQ(g_GetMoLongLing_MissionData().bStatus, 2);
  operation.set_times(1);
  send(operation);
  pass(0.2f);
  EXPECT_EQ(g_GetMoLongLing_MissionData().dwLoops, 1) << "the new day's first one";
  EXPECT_EQ(g_GetMoLongLing_MissionData().bStatus, 0);
}

TEST_F(Ridge, HisMainQuestWaitsUntilHeIsHome) {
  MissionInfo->goesOnByItself = true;
  go(ridgeMap);
  setAutoFight(true);
  quest::Quests advanced;
  advanced.add_quests()->set_nid(MissionInfo->quests.front().nID);
  // Completing the front quest would normally set him walking, since goesOnByItself is on. From
  // the ridge there is no way to the goal, so the step has to be kept until he is in the city.
  advanced.mutable_quests(0)->set_nactiontype(QUESTCOMPLETED);
  player->reply(advanced);
  pass(2);
  EXPECT_TRUE(autoFight->on) << "he still fights";
  EXPECT_EQ(floating().find("找不到前往目的地的路"), std::string::npos);
  setAutoFight(false);
  go(city);
  // A list of steps that isn't empty means he has set out.
  EXPECT_TRUE(soon(3, [] { return !hero().stepList.empty(); }));
}

TEST_F(Ridge, AfterTheLastRingItsNpcSaysThatTodaysAreDone) {
  ridge::Mission ring;
  ring.set_bstatus(3);
  ring.set_dwrecordedlevel(g_GetMoLongLing_MissionData().dwRecordedLevel);
  ring.set_dwloops(5);
  player->reply(ring);
  pass(0.1f);
  talkTo(52002);
  EXPECT_TRUE(reads("今日的任务已全部完成"));
  tap("关闭");
  pass(0.1f);
  EXPECT_FALSE(isOpen("RingTalk"));
}

TEST_F(Ridge, WhoeverDigsStandsStillAndFallsIntoTheVault) {
  talkTo(52021);
  EXPECT_TRUE(isOpen("MoLongLing_TreasureLoading"));
  pass(0.95f);
  EXPECT_EQ(textOn("MoLongLing_TreasureLoading", Tag("share")), "51%");
  // Two cells are enough to break off the digging, and its window goes at once.
  hero().runByAStar(hero().logicPos.x + 2, hero().logicPos.y);
  pass(0.2f);
  EXPECT_FALSE(isOpen("MoLongLing_TreasureLoading"));
  // Longer than a whole dig, which succeeds below after 0.7 + 2.9 seconds. So a broken one isn't
  // finished in secret.
  pass(4);
  EXPECT_EQ(map(), ridgeMap);
  talkTo(52021);
  pass(2.9f);
  EXPECT_EQ(map(), vault);
  EXPECT_TRUE(isOpen("MoLongLing_TreasureSide"));
  tap("离开");
  tap("取消");
  // The stay lasts about 300 seconds: after 290 he is still in the vault, after 302 he has been
  // put out without a tap.
  pass(290);
  EXPECT_EQ(map(), vault);
  pass(12);
  EXPECT_EQ(map(), ridgeMap);
  EXPECT_FALSE(isOpen("MoLongLing_TreasureSide"));
}

TEST_F(Ridge, TheWayHomeFromTheVaultLeadsOutOfItFirst) {
  go(vault);
  g_BackNormalCity_ClickMoLongFuncIcon();
  tap("返回主城");
  EXPECT_TRUE(soon(60, [] { return isOpen("EquipEnvoy"); })) << "he speaks to the driver";
  EXPECT_EQ(map(), mydb_npcgen_tbl[ridgeDriver]["MapID"]);

  findScreen("EquipEnvoy")->close();
  g_BackNormalCity_ClickMoLongFuncIcon();
  tap("返回主城");
  // One second leaves no time for a walk, so the talk has to open from where he stands.
  EXPECT_TRUE(soon(1, [] { return isOpen("EquipEnvoy"); })) << "the hero stands beside him now";
}

TEST_F(Ridge, ChestsAreFreeTwiceADay) {
  const auto unlock = [&](int chest) {
    talkTo(chest);
    tap("开启宝箱");
    pass(2.8f);  // three rounds of six steps take 1.8 seconds, and the rest of the way 0.6 at most; then the light stops
    EXPECT_TRUE(reads("开启宝箱"));
    pass(1);
    EXPECT_FALSE(reads("开启宝箱"));
    EXPECT_TRUE(reads("双倍领取"));
  };
  go(vault);
  unlock(52031);
  // A copy, so that the number offered can still be compared after the chest itself has changed.
  const TreasureChest first = g_getMoLongLing_TreasureBox().at(52031);
  // Exactly the price of the double reward, so the tap brings the question and not a refusal.
  hero().dwZhuGold = mydb_kuafuxunbao_tbl[first.ntblindex]["双倍领取元宝消耗"];
  tap("双倍领取");
  EXPECT_TRUE(reads("*" + std::to_string(2 * first.nnum) + "？"));
  tap("取消");
  const int energy = g_GetMoLongLing_EnergyData().nCount;
  tap("免费领取");
  // Touches the chest again before the answer is there. The window must stay until the answer
  // closes it.
  PlayerPool.getNPCInScreenByID(52031)->touchevent();
  EXPECT_TRUE(isOpen("MoLongLing_TreasureOpen")) << "the answer is on its way";
  pass(0.2f);
  EXPECT_FALSE(isOpen("MoLongLing_TreasureOpen"));
  PlayerPool.getNPCInScreenByID(52031)->touchevent();
  EXPECT_TRUE(reads("宝箱已开启"));
  EXPECT_FALSE(isOpen("MoLongLing_TreasureOpen"));
  EXPECT_GT(g_GetMoLongLing_EnergyData().nCount, energy);
}

TEST_F(Ridge, TheLightRunsOnlyOverTheChestThatHeHasOpened) {
  talkTo(52031);
  findScreen("MoLongLing_TreasureOpen")->close();
  PushUI(findScreen("MoLongLing_TreasureOpen")->openSample());  // the window of another chest
  // Unlocks 52031 while the window shows another chest, so the answer belongs to none that is in
  // view.
  send_msg_28_96(52031);
  pass(1);
  // Makes sure that the answer has come; without it, dark lights would prove nothing.
  ASSERT_TRUE(g_getMoLongLing_TreasureBox().contains(52031));
  for (int light = 0; light < 6; ++light) EXPECT_FALSE(shows(nth("light", light))) << light;
}

TEST_F(Ridge, AChestThatIsFreeNoLongerSaysSo) {
  talkTo(52031);
  tap("开启宝箱");
  pass(4);
  ASSERT_TRUE(on("MoLongLing_TreasureOpen", Tag("free")));
  treasures::Chests told;
  auto& chest = *told.add_chests();
  chest.set_id(52031);
  // The fields not set here keep their defaults, so the chest comes back as one that isn't free.
  // The open window has to change its free button for the price.
  chest.set_ntblindex(1);
  chest.set_nitemid(701001);
  player->reply(told);
  pass(0.1f);
  EXPECT_FALSE(on("MoLongLing_TreasureOpen", Tag("free")));
  EXPECT_EQ(textOn("MoLongLing_TreasureOpen", Tag("price")), "花费：" + mydb_kuafuxunbao_tbl[1]["两次以后领取元宝"] + "元宝");
}

TEST_F(Ridge, AChestThatTheServerHasClearedIsNotPaidFor) {
  talkTo(52031);
  tap("开启宝箱");
  pass(4);
  // An empty list means that no chest is open any more, and the window must return to its first
  // state.
  player->reply(treasures::Chests());
  pass(0.2f);
  EXPECT_FALSE(reads("双倍领取"));
  EXPECT_TRUE(reads("开启宝箱"));
}

TEST_F(Ridge, TheQuestionAboutAChestEndsWithTheStay) {
  talkTo(52031);
  tap("开启宝箱");
  pass(4);
  tap("双倍领取");
  pass(0.2f);
  ASSERT_TRUE(isOpen("CommonTipBox"));
  // Leaving the ridge must take the question along, or he could agree to pay for a chest he has
  // left.
  go(camp);
  EXPECT_FALSE(isOpen("CommonTipBox"));
}

TEST_F(Ridge, TheThirdChestCostsIngots) {
  talkTo(52036);
  EXPECT_TRUE(reads("开启宝箱")) << "nobody has opened it";
  tapAt({40, 40});
  EXPECT_FALSE(isOpen("MoLongLing_TreasureOpen"));
  for (const int chest : {52031, 52032, 52033}) {
    send_msg_28_96(chest);
    pass(0.1f);
    // The first two chests are unlocked and claimed, which uses up the free ones. The third is
    // unlocked but not claimed, so its price is still to be paid.
    if (chest != 52033) send_msg_28_97(chest, 1);
    pass(0.1f);
  }
  const TreasureChest chest = g_getMoLongLing_TreasureBox().at(52033);
  const int cost = mydb_kuafuxunbao_tbl[chest.ntblindex]["两次以后领取元宝"];
  PlayerPool.getNPCInScreenByID(52033)->touchevent();
  // He stands at chest 52036 and has to walk over before the window opens.
  EXPECT_TRUE(soon(8, [&] { return isOpen("MoLongLing_TreasureOpen"); }));
  EXPECT_FALSE(on("MoLongLing_TreasureOpen", Tag("free")));
  EXPECT_EQ(textOn("MoLongLing_TreasureOpen", Tag("price")), "花费：" + std::to_string(cost) + "元宝");
  const std::int64_t before = player->character.ingots;
  tap("领取");
  EXPECT_TRUE(reads("*" + std::to_string(chest.nnum) + "？"));
  tap("确定");
  pass(0.2f);
  // The prize may itself be ingots, which then flow back: a cost of 50 and a prize of 30 ingots
  // would leave him 20 poorer.
  EXPECT_EQ(player->character.ingots, before - cost + (chest.nitemid == 701002 ? chest.nnum : 0));
}

}  // namespace
