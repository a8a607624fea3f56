// Servers send what has changed, in different ways and in any order.
#include "base/text.h"
#include "proto/activities.pb.h"
#include "proto/dragon_ridge.pb.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "proto/festivals.pb.h"
#include "proto/friends.pb.h"
#include "proto/guild.pb.h"
#include "proto/logic.pb.h"
#include "proto/mail.pb.h"
#include "proto/quests.pb.h"
#include "proto/shop.pb.h"
#include "proto/team.pb.h"
#include "screens/guilds.h"
#include "state/activities.h"
#include "state/bosses.h"
#include "state/daily_times.h"
#include "state/friends.h"
#include "state/guild.h"
#include "state/items.h"
#include "state/mail.h"
#include "state/prayers.h"
#include "state/quests.h"
#include "state/red_packets.h"
#include "state/team.h"
#include "state/treasure_hunt.h"
#include "state/welfare.h"
#include "test_server.h"

namespace {

struct News : TestServer {};

// A message about a known letter changes only the fields that it carries. The second one holds
// just the id and the read mark, so the title and the attachment checked below come from the
// first.
TEST_F(News, ALetterKeepsItsWords) {
  mail::Letters all;
  mail::Letter& letter = *all.add_letters();
  letter.set_id(7);
  letter.set_title("补偿");
  letter.set_sent(1'700'000'000);
  letter.add_attachments()->set_itemid(702001);
  all.add_letters()->set_id(8);
  tell(all);
  mail::Letters news;
  news.add_letters()->set_id(7);
  news.mutable_letters(0)->set_read(true);
  tell(news);
  ASSERT_EQ(MailInfo->mailList.size(), 2u);
  EXPECT_EQ(MailInfo->mailList[0].title, "补偿");
  EXPECT_TRUE(MailInfo->mailList[0].read);
  EXPECT_TRUE(MailInfo->mailList[0].holdsSomething());
  // The deleted mark takes letter 7 out of the list, which leaves only letter 8.
  news.mutable_letters(0)->set_deleted(true);
  tell(news);
  EXPECT_EQ(MailInfo->mailList.size(), 1u);
}

TEST_F(News, AFriendStaysWhoHeIs) {
  friends::FriendList list;
  friends::Person& one = *list.add_friendlist();
  one.set_szname("Lei");
  one.set_dwonlyid(7);
  one.set_btstate(1);
  tell(list);
  // The change goes by the name and carries neither his number nor his state. The level becomes
  // 81, while number 7 and state 1 must survive from the list.
  friends::FriendChanged news;
  news.mutable_friendinfo()->set_szname("Lei");
  news.mutable_friendinfo()->set_dwlevel(81);
  tell(news);
  const FriendRecord& known = FriendInfo->lists[friendsList].at(0);
  EXPECT_EQ(known.dwLevel, 81);
  EXPECT_EQ(known.btState, 1);
  EXPECT_EQ(known.dwOnlyId, 7);
  news.set_bttype(7);  // a list of a later version
  // Being told of list 7, the client is expected to ask for that list, with the same number in the
  // request.
  tell(news);
  EXPECT_EQ(asked<friends::GetFriends>().bttype(), 7);
}

TEST_F(News, ALimitAndAQuestsStateStay) {
  logic::DailyTimes times;
  logic::DailyTimes::Times& flights = *times.add_rights();
  flights.set_id(1);
  flights.set_limit(5);
  tell(times);
  // The second message has no limit, so the 5 of the first must stay: 3 of 5 flights are used.
  // Were the missing limit read as 0, none would be left.
  flights.clear_limit();
  flights.set_done(3);
  tell(times);
  EXPECT_FALSE((*VIP_RightTimes)[VIP_RIGHT::VR_FLYING].usedUp());

  quest::Quests quests;
  quest::Quest& hunt = *quests.add_quests();
  hunt.set_nid(3);
  hunt.set_nactiontype(QUESTDOING);
  for (const int monster : {10041, 10042}) {
    quest::Quest::Target& target = *hunt.add_data();
    target.set_ntarid(monster);
    target.set_ntarcount(10);
  }
  tell(quests);
  // After Clear the message holds only the quest's id, one target and its count. The target is
  // matched by its number, not by its place: 10042 comes at index 0 here but updates index 1 of
  // the record, which then reads 4 of 10.
  hunt.Clear();
  hunt.set_nid(3);
  hunt.add_data()->set_ntarid(10042);
  hunt.mutable_data(0)->set_ncurcount(4);
  tell(quests);
  const QuestRecord* known = MissionInfo->GetDataByMissionID(3);
  ASSERT_TRUE(known);
  EXPECT_EQ(known->nActionType, QUESTDOING);
  ASSERT_EQ(known->Data.size(), 2u);
  EXPECT_EQ(known->Data[1].nCurCount, 4);
  EXPECT_EQ(known->Data[1].nTarCount, 10);
}

TEST_F(News, AnItemIsToldAsAWholeOrInPart) {
  equipment::Items items;
  equipment::Item& pills = *items.add_items();
  pills.set_i64itemid(9);
  pills.set_dwbaseid(702001);
  pills.set_dwcount(20);
  tell(items);
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(702001), 20) << "what is told no place lies in the bag";
  // Without a base id the message still finds the item by its 64-bit id 9, so the 20 pills become
  // 19 and no second stack appears.
  pills.clear_dwbaseid();
  pills.set_dwcount(19);
  tell(items);
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(702001), 19);
  // A message that tells only of the stall keeps the count of 19.
  pills.clear_dwcount();
  pills.set_onstall(true);
  tell(items);
  EXPECT_EQ(PackageInfo.getBagItemBy64id(9)->dwCount, 19);
  // Now the message holds nothing but the id, and that means that the item is gone. Other partial
  // messages must therefore never be mistaken for this one.
  pills.clear_onstall();
  tell(items);
  EXPECT_FALSE(PackageInfo.getItemBy64id(9)) << "nothing is left of it";
}

TEST_F(News, TheHeroStaysWhoHeIs) {
  logic::HeroRecord hero;
  hero.set_id(5);
  hero.set_dwlevel(40);
  hero.set_fullname("Lei");
  tell(hero);
  EXPECT_EQ(PlayerPool.getHero()->strName, "Lei");
  logic::RoleLeaves leaves;
  leaves.set_id(5);
  tell(leaves);
  // The hero may get another id, here 6 after 5, in a record without level or name. The level of
  // 40 has to stay, and the list has to hold one player, not an old hero and a new one.
  hero.Clear();
  hero.set_id(6);
  tell(hero);
  EXPECT_EQ(PlayerPool.getHero()->dwLevel, 40);
  EXPECT_EQ(PlayerPool.playerList.size(), 1u);
  hero.set_fullname("Feng");
  tell(hero);
  EXPECT_EQ(PlayerPool.getHero()->strName, "Feng") << "unless he takes another name";
}

TEST_F(News, WhoIsSeenBeforeTheFirstMapStandsOnIt) {
  logic::RoleAppears passer;
  passer.set_id(5);
  tell(passer);
  // The first map must not clear away role 5, who was told before it. The change to a second map
  // does.
  logic::EnterMap map;
  map.set_mapid(1006);
  tell(map);
  EXPECT_TRUE(PlayerPool.getPlayerById(5));
  map.set_mapid(1004);
  tell(map);
  EXPECT_FALSE(PlayerPool.getPlayerById(5));
}

// The server doesn't have to repeat how the hero has died.
TEST_F(News, WhoComesBackDeadMayLiveAgain) {
  logic::HeroRecord hero;
  hero.set_id(5);
  // This record is the only thing that says he is dead: 0 of 100 health, with no message about the
  // death itself.
  hero.set_nnowhp(0);
  hero.set_dwmaxhp(100);
  tell(hero);
  logic::EnterMap map;
  map.set_mapid(1006);
  tell(map);
  // The dialog isn't there as soon as the map is entered, but it has to come within the next 4
  // seconds.
  EXPECT_FALSE(isOpen("DieAndRelive"));
  pass(4);
  EXPECT_TRUE(isOpen("DieAndRelive"));
}

TEST_F(News, WhoHasNoNameOfHisOwnBearsThatOfHisKind) {
  logic::RoleAppears boar;
  boar.set_id(5);
  boar.set_ptype(Role::monster);
  // Any row will do, so the first one is taken. The message carries only its key and no name, and
  // the expected name is made from the row's MonsterName by shownName, as the client shows it.
  const TableRow kind = *mydb_monster_tbl.begin();
  boar.set_crettypeid(kind.key());
  tell(boar);
  EXPECT_EQ(PlayerPool.getPlayerById(5)->fullname, shownName(kind["MonsterName"]));
}

// Both the hero's record and the message about the team contain it, and either may come first.
TEST_F(News, ATeamIsThereWhoeverTellsOfIt) {
  logic::HeroRecord hero;
  hero.set_id(1);
  // Group 0 in the hero's record doesn't keep the team message that follows from putting him in a
  // team.
  hero.set_dwgroupid(0);
  tell(hero);
  team::Team team;
  team.add_members()->set_name(utf2asc("阿月"));
  tell(team);
  EXPECT_TRUE(isInTeam());
  // The group number arrives after the members and must not empty their list.
  hero.set_dwgroupid(7);
  tell(hero);
  EXPECT_TRUE(isInTeam());
  EXPECT_EQ(TeamInfo->data.members.size(), 1u);
  // Going from 7 back to 0 is what ends the team, unlike the 0 at the start, which came before any
  // team.
  hero.set_dwgroupid(0);
  tell(hero);
  EXPECT_FALSE(isInTeam());
}

TEST_F(News, WhoHasNoTeamIsNobodysMate) {
  // Group 3 means no team at all. Both roles carry it, so a bare comparison of the two numbers
  // would make the stranger a mate, whom this fight mode spares.
  constexpr int none = 3, sparesTeam = 2;
  logic::HeroRecord hero;
  hero.set_id(1);
  hero.set_dwgroupid(none);
  hero.set_pkmode(sparesTeam);
  tell(hero);
  EXPECT_FALSE(isInTeam());
  logic::RoleAppears stranger;
  stranger.set_id(5);
  stranger.set_ptype(Role::player);
  stranger.set_dwgroupid(none);
  tell(stranger);
  EXPECT_EQ(GetRelation(5), hostile);
}

TEST_F(News, WhoLeavesHisGuildHasNoRankInIt) {
  logic::HeroRecord hero;
  hero.set_id(1);
  // The rank comes before the hero's guild is known. Getting guild 3 for the first time must not
  // count as a change of guild that resets the rank.
  guild::GuildDetail detail;
  detail.set_btclanpower(guildPower::leader);
  tell(detail);
  hero.set_clanid(3);
  tell(hero);
  EXPECT_EQ(guildDetail->btClanPower, guildPower::leader) << "told before the hero";
  PushUI(UI_guildHallPanel());
  // Guild 0 means that he has left: the rank falls back to member, and the guild's open panel
  // closes with it.
  hero.set_clanid(0);
  tell(hero);
  EXPECT_EQ(guildDetail->btClanPower, guildPower::member);
  EXPECT_FALSE(isOpen("guildHallPanel"));
}

TEST_F(News, WhoIsNoViceMasterAnyMoreLeadsNoGuild) {
  guild::GuildDetail detail;
  detail.set_szmastername("master");
  for (const char* name : {"first", "second"}) detail.add_szsecondmasternames(name);
  tell(detail);
  // The two kinds of field behave differently when they shrink. A missing master name leaves the
  // known one, but the list of vice masters replaces the old list as a whole, so "second" loses
  // his place.
  detail.clear_szmastername();
  detail.mutable_szsecondmasternames()->RemoveLast();
  tell(detail);
  EXPECT_TRUE(guildDetail->isLedBy("master") && guildDetail->isLedBy("first"));
  EXPECT_FALSE(guildDetail->isLedBy("second"));
}

TEST_F(News, AClaimedRewardHoldsNothingWhateverElseIsSaidOfIt) {
  dungeons::DailyReward reward;
  reward.set_instype(3);
  // Copied before the value is set, so this one holds only the kind 3. That is how the server says
  // that the reward has been claimed.
  dungeons::DailyReward claimed = reward;
  reward.set_valuetype(701003);
  reward.set_value(900);
  tell(reward);
  ASSERT_TRUE(isOpen("NeiGongReward"));
  EXPECT_FALSE(shows("close")) << "it has to be claimed";
  // The same reward told a second time means that the claim didn't succeed, so the window now gets
  // a way out.
  tell(reward);
  EXPECT_TRUE(shows("close")) << "he couldn't claim it";
  tell(claimed);
  EXPECT_FALSE(isOpen("NeiGongReward"));
}

TEST_F(News, WhatAHuntHasBroughtIsClaimedOnce) {
  // One bit, 128, stands for the same reward in both values: in dwvalue1 it is waiting, in
  // dwvalue2 it has been claimed.
  constexpr unsigned hunt = 1 << 7;
  activities::Welfare welfare;
  auto& record = *welfare.add_records();
  record.set_kind(static_cast<int>(welfareType::offlineHangUp));
  record.set_dwvalue1(hunt);
  tell(welfare);
  EXPECT_EQ(WelfareInfo->waiting(welfareType::offlineHangUp), 1);
  record.clear_dwvalue1();
  record.set_dwvalue2(hunt);
  tell(welfare);
  EXPECT_EQ(WelfareInfo->waiting(welfareType::offlineHangUp), 0);
}

TEST_F(News, NoDiscountLeavesTheWholePrice) {
  // Both messages are empty, and a missing discount must not be read as 0, which would make
  // everything free. The whole price is 10 on one scale and 10000 on the other.
  tell(shop::HuntDiscount());
  EXPECT_EQ(treasureHuntInfo->discount, 10);
  tell(festivals::Prayer());
  EXPECT_EQ(newYearPrayer->nDiscount, 10000);
}

TEST_F(News, ABossIsOfItsRowsKindUnlessTheServerTellsAnother) {
  constexpr int guard = 30371;
  logic::BossStates states;
  // No kind is told here, so it comes from the boss's row. Once the server names one, that one
  // wins.
  states.add_bosses()->set_dwmonid(guard);
  tell(states);
  EXPECT_EQ(bossState(guard)->dwType, darkHallBoss);
  states.mutable_bosses(0)->set_dwtype(fieldBoss);
  tell(states);
  EXPECT_EQ(bossState(guard)->dwType, fieldBoss);
}

// Servers also send changes that nobody has asked for, while the player may be fighting.
TEST_F(News, OnlyAnAnswerOpensAPage) {
  activities::ActivityList list;
  list.set_menu(static_cast<int>(ActivityMenu::Operate));
  list.add_rows()->set_subid(401);
  list.mutable_rows(0)->set_isopen(true);
  const auto isAnyOpen = [] { return isOpen("Activity_Operate") || isOpen("MoLongLing_BossInfo"); };
  // Nobody has asked for either list yet, so both are only stored.
  tell(list);
  tell(ridge::Bosses());
  EXPECT_FALSE(isAnyOpen());
  send_msg_28_17(ActivityMenu::Operate);
  answer<activities::ActivityListRequest>(list);
  EXPECT_TRUE(isOpen("Activity_Operate"));
  findScreen("Activity_Operate")->close();
  // The ridge's bosses are asked for through the button on its screen, and the answer to that
  // opens their page.
  PushUI(findScreen("MoLongLing_Out")->openSample());
  findScreen("MoLongLing_Out")->root()->find("bosses")->tap();
  answer<ridge::QueryBosses>(ridge::Bosses());
  EXPECT_TRUE(isOpen("MoLongLing_BossInfo"));
  findScreen("MoLongLing_BossInfo")->close();
  // Each request opens a page once. With both pages closed again, the same lists arriving unasked
  // must open nothing.
  tell(list);
  tell(ridge::Bosses());
  EXPECT_FALSE(isAnyOpen());

  send_msg_28_17(ActivityMenu::AllLottery);  // answered later
  // Two requests are open now, and the answer is for the later one. It has to be matched by its
  // menu, not by the order of asking.
  send_msg_28_17(ActivityMenu::Operate);
  answer<activities::ActivityListRequest>(list);
  EXPECT_TRUE(isOpen("Activity_Operate"));
}

TEST_F(News, WhatTheTablesLackStandsInTheLogOnce) {
  std::vector<std::string> lines;
  watchLog([&lines](Severity, const std::string& line) { lines.push_back(line); });
  logic::RoleAppears stranger;
  stranger.set_ptype(Role::monster);
  stranger.set_crettypeid(999'999);
  // Two roles of the same unknown kind appear, yet the log gets a single line, so a crowd of them
  // doesn't flood it.
  for (const int id : {20, 21}) {
    stranger.set_id(id);
    tell(stranger);
  }
  EXPECT_THAT(lines, testing::ElementsAre("the table monster lacks the row 999999"));
}

TEST_F(News, ARedPacketOfAGuildMayComeBeforeTheHero) {
  constexpr int own = 3, another = 4;
  activities::RedPacketNotice packet;
  packet.set_clanid(own);
  packet.set_onlyid(1);
  // The hero's guild isn't known yet, so the packet is kept. Later, with guild 3 known, one for
  // guild 4 is dropped and the count stays 1.
  tell(packet);
  EXPECT_EQ(waitRedPacketList->size(), 1u);
  logic::HeroRecord hero;
  hero.set_id(1);
  hero.set_clanid(own);
  tell(hero);
  packet.set_clanid(another);
  packet.set_onlyid(2);
  tell(packet);
  EXPECT_EQ(waitRedPacketList->size(), 1u) << "that one isn't for him";
}

}  // namespace
