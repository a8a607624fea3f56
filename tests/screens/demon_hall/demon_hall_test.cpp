/*
 * Plays through the demon hall and the places around it against the practice world: the page with
 * its bosses and conditions, the icon with its countdown, the walk to the gate, the bosses' rooms
 * and the paid stay with the soul beasts. The tests act as a player would, by taps and walking, or
 * let the player object answer as the server, and then read texts, map numbers and what the hero
 * owns. A second fixture replaces the map table to test the limits of a boss room. Texts are
 * matched as they appear on the screen, so a change of wording breaks these tests.
 */
#include "state/demon_hall.h"
#include "base/hud_icons.h"

#include "client.h"
#include "player.h"
#include "proto/events.pb.h"
#include "screens/demon_hall.h"
#include "screens/hud.h"
#include "screens/maps.h"
#include "state/bosses.h"
#include "state/demon_sword.h"
#include "state/entrances.h"
#include "state/fighting.h"
#include "state/items.h"
#include "state/king_equipment.h"
#include "state/known_items.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

constexpr Tag drops = "drops caption", killer = "killer", enter = "enter", backBoss = "boss2";
constexpr int hudIcon = HudIcon::demonHall, rightBoss = 263;

struct DemonHallTest : Client {
  DemonHallTest() { enterPracticeWorld(); }
};

TEST_F(DemonHallTest, ShowsOneBossAfterTheOther) {
  PushUI(UI_Pandaemonium_Main());
  pass(0.3f);
  EXPECT_EQ(text(drops), "击杀炎魔领主概率掉落:");
  EXPECT_EQ(text(killer), "击杀者：醉卧长安");
  tap(rightBoss);
  pass(0.4f);
  EXPECT_EQ(text(drops), "击杀暗夜魔王概率掉落:");
  EXPECT_EQ(text(killer), "击杀者：暂无");
  tap(backBoss);
  pass(0.4f);
  EXPECT_EQ(text(drops), "击杀魔心教主概率掉落:");
}

TEST_F(DemonHallTest, TheKingsGearThatHeWearsMeetsTheCondition) {
  ASSERT_TRUE(wornKingPiece(EQUIP_POS_WEAPON));
  PushUI(UI_Pandaemonium_Main());
  pass(0.3f);
  // The path of the image is what tells a met condition from an unmet one; the walking test below
  // reads the second condition in the same way.
  EXPECT_THAT(dynamic_cast<Image&>(*shown(Tag("met0"))).path(), testing::HasSubstr("duihao"));
}

TEST_F(DemonHallTest, BossesStandStillOnlyWhenTheyFall) {
  const int boss = demonBosses[0];
  PushUI(UI_Pandaemonium_Main());
  pass(0.3f);
  // Looked up anew at each call, because the page puts another model in place when the boss falls.
  // A node kept from before would show the old state.
  const auto model = [this] { return shown(Tag("boss0"))->childNamed("model"); };
  const auto height = [&] { return model()->children()[0]->scale().y; };
  const NodeRef alive = model();
  pass(2.5f);
  EXPECT_NE(height(), 1);
  EXPECT_EQ(model(), alive) << "they breathe on while the seconds pass";
  // A return time that lies ahead marks the boss as fallen. The page learns of it through
  // bossesChanged, not from the changed record alone.
  BossInfo->states[boss].comesAt = runTime() + 60;
  bossesChanged();
  EXPECT_NE(model(), alive);
  pass(0.8f);
  EXPECT_EQ(height(), 1) << "no longer";
  EXPECT_TRUE(reads("已击杀"));
  // Without a record the boss counts as unknown, which must not be shown as having returned.
  BossInfo->states.clear();
  bossesChanged();
  EXPECT_FALSE(reads("已刷新")) << "nobody has told yet";
}

TEST_F(DemonHallTest, ItsIconCountsDownWhileTheServerSaysThatItIsOpen) {
  for (const bool isOpen : {true, false}) {
    events::DemonHall hall;
    hall.set_isopen(isOpen);
    player->reply(hall);
    // A little more than a second, so that a countdown running by seconds has moved on at least
    // once.
    pass(1.1f);
    EXPECT_EQ(reads("剩余", *shown(hudIcon)), isOpen);
  }
}

TEST_F(DemonHallTest, IsEnteredOnFootAndItsBossesByTicket) {
  // Walks to the hall through the icon and the page, and waits up to 90 seconds for either the
  // hall's map or the refusal. The pause at the start matters: a refusal left over from the last
  // walk would end the wait at once.
  const auto walkIn = [this] {
    pass(4);  // until earlier messages are gone
    tap(hudIcon);
    pass(0.3f);
    tap(enter);
    EXPECT_FALSE(isOpen("Pandaemonium_Main"));
    for (int seconds = 0; seconds < 90 && Map_GetNowMapData().MapID != 16001 && !reads("条件不足"); ++seconds) pass(1);
  };
  walkIn();
  EXPECT_TRUE(reads("条件不足")) << "he wears no mark of honour";
  // Puts the item on from the bag, then opens the page afresh and returns whether it shows the
  // second condition as met. The ring doesn't meet it and the necklace does, and the walks that
  // follow must agree with the page.
  const auto wear = [this](int item) {
    for (const ItemRecord& held : PackageInfo.getBagNormalEquipList())
      if (held.dwBaseID == item) SendMsg_3_6(held.i64ItemID, placeOf(item)->location);
    pass(0.2f);
    PushUI(UI_Pandaemonium_Main());
    const std::string mark = dynamic_cast<Image&>(*shown(Tag("met1"))).path();
    findScreen("Pandaemonium_Main")->close();
    return mark.find("duihao") != mark.npos;
  };
  EXPECT_FALSE(wear(items::whiteTigerRing));
  walkIn();
  EXPECT_TRUE(reads("条件不足"));
  EXPECT_TRUE(wear(items::necklaceOfGlory)) << "the page and the gate mean the same";
  walkIn();
  ASSERT_EQ(Map_GetNowMapData().MapID, 16001);
  EXPECT_TRUE(reads("今日已获得神兵能量："));

  // Counted before the requests go out, since two of them in a row may cost one ticket only.
  const int tickets = PackageInfo.getBagItemNumNotInBaiTan(804000);
  // The second request is sent before the first one is answered
  for (int times = 0; times < 2; ++times) send_msg_stWMPEnter(16101, 0);
  pass(0.5f);
  ASSERT_EQ(Map_GetNowMapData().MapID, 16101);
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(804000), tickets - 1);
  EXPECT_TRUE(reads("掌握最顶级火焰魔法的魔物"));
  EXPECT_TRUE(reads("可击杀"));
  const std::vector<Gate>& doors = getAllGateByMapid(16101);
  ASSERT_FALSE(doors.empty()) << "no button leads out of there";
  PlayerPool.getHero()->runByAStar(doors[0].SPointX, doors[0].SPointY);
  pass(3);
  EXPECT_EQ(Map_GetNowMapData().MapID, 16001);
}

// The hero stops fighting when he talks to the keeper. That doesn't mean that the player wants no fight in the boss's room.
TEST_F(DemonHallTest, ComingFromTheKeeperHeFightsInTheBossesRoom) {
  constexpr Tag agree = "yes";
  player->takenTo(16001, {13, 9});
  pass(0.5f);
  const auto keeper =
      std::ranges::find_if(PlayerPool.playerList, [](const auto& role) { return role.second->pType == Role::npc; });
  ASSERT_NE(keeper, PlayerPool.playerList.end());
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  hero->runByAStar(13, 8);  // to the side of the keeper
  // Waits at most five seconds for him to come within one step of the keeper, as the walk takes
  // time.
  for (int tenths = 0; tenths < 50 && steps(hero->logicPos, keeper->second->logicPos) > 1; ++tenths) pass(0.1f);
  pass(0.6f);  // until the map has followed him
  const Node* const name = withWords("守卫", stage());
  ASSERT_TRUE(name);
  // Aims 60 units away from the middle of the name, at the keeper's figure and not at the label.
  tapAt([name] { return name->screenPoint(name->centre()) - Vec2{0, 60}; });
  pass(0.3f);
  tap(agree);
  pass(1);
  ASSERT_EQ(Map_GetNowMapData().MapID, 16101);
  // The talk has stopped his fighting, so it must be on again by the time he stands in the room.
  EXPECT_TRUE(autoFight->on);
  EXPECT_TRUE(reads("上次击杀者：醉卧长安"));
  player->slays(demonBosses[0]);
  pass(0.2f);
  EXPECT_TRUE(reads("上次击杀者：" + hero->strName));
}

TEST_F(DemonHallTest, AStayWithTheSoulBeastsIsPaidByTheMinute) {
  constexpr Tag agree = "yes", bossList = "beasts", exit = "leave";
  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold;
  PushUI(UI_SoulCircle_Map());
  pass(0.5f);
  const Node* ground = withWords("幽林·外围", stage());
  ASSERT_TRUE(ground);
  tap(*ground->parent()->find("enter"));
  tap("确定");
  pass(1.5f);
  ASSERT_EQ(Map_GetNowMapData().nSpecialMark, MapMark::soulBeasts);
  // Just over one minute. With the second after the flight it makes about 63 seconds, which must
  // be charged as one minute for 20 ingots, not as two. The flight within the map must not begin
  // the stay anew.
  pass(62);
  player->takenTo(player->at.mapId, {20, 15});  // he flies within the map
  pass(1);
  EXPECT_TRUE(reads("本次消耗元宝：20个"));
  EXPECT_TRUE(reads("消耗时间 : 1分"));
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots - 20);
  tap(bossList);
  pass(0.3f);
  EXPECT_TRUE(reads("幽魂鹿灵"));
  findScreen("RechargeMap_Boss")->close();
  tap(exit);
  tap(agree);
  pass(1);
  EXPECT_EQ(Map_GetNowMapData().MapID, 1006);
  EXPECT_FALSE(isOpen("Pandaemonium_Inside"));
}

TEST_F(DemonHallTest, TheSwordTrialsRewardIsClaimedForThisHeroAlone) {
  // The practice hero already has the reward, so telling it again must show nothing. Only the step
  // from false to true sends a sword flying, and logging out clears the flag for the next hero.
  EXPECT_TRUE(g_GetIsGetSwordAward());
  const auto onTheBar = [] { return getMainUI_4MainNode()->children().size(); };
  const std::size_t before = onTheBar();
  g_SetIsGetSwordAward(true);
  EXPECT_EQ(onTheBar(), before) << "he has had it long ago";
  g_SetIsGetSwordAward(false);
  g_SetIsGetSwordAward(true);
  EXPECT_EQ(onTheBar(), before + 1) << "a sword flies into his bag";
  pass(1);
  EXPECT_EQ(onTheBar(), before);
  endLogin();
  EXPECT_FALSE(g_GetIsGetSwordAward());
}

struct BossRooms : Client {
  // The table is written before the world is entered, so the rooms come from these rows. Room 1106
  // asks for a power of 5000 and ticket 803700.
  BossRooms() {
    writeTable("mapinfo",
               "MapID,MapName,进入战力,进入门票,传送点坐标X|dwTransmitx,传送点坐标Y|dwTransmity,特殊地图标示|nSpecialMark\n"
               "1006,魔殿,,,32,33,47\n1106,魔将密室_一,5000,803700\n");
    enterPracticeWorld();
  }
};

TEST_F(BossRooms, AskForATicketAndForPower) {
  std::vector<int> entered;
  player->on<events::stWMPEnter>([&](const auto& enter) { entered.push_back(enter.mapid()); });
  // One below the limit and the limit itself: 4999 is refused after the confirmation and sends no
  // request, while 5000 is enough. The count of requests thus goes from 0 to 1.
  for (const int power : {4999, 5000}) {
    PlayerPool.getHero()->nFighting = power;
    npcTouched({});
    EXPECT_TRUE(reads("进入魔将密室需要消耗：暗殿三层凭证*1"));
    tap("确定");
    pass(0.1f);
    EXPECT_EQ(entered.size(), power == 5000);
  }
  EXPECT_TRUE(reads("进入魔将密室_一需要战斗力5000"));
  EXPECT_THAT(entered, testing::ElementsAre(1106));
}

}  // namespace
