// How the hero joins a guild, what he does in it, and how he leaves it.
#include "base/hud_icons.h"
#include "base/text.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/guild.h"
#include "practice/relations.h"
#include "proto/guild.pb.h"
#include "screens/guild_boss.h"
#include "screens/guilds.h"
#include "state/activities.h"
#include "state/diplomacy.h"
#include "state/guild.h"
#include "state/guild_applicants.h"
#include "state/guild_bosses.h"
#include "state/guild_joining.h"
#include "state/items.h"
#include "state/known_maps.h"
#include "state/session.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

constexpr Tag yes = "yes";

// The practice world starts the hero as a member of a guild. Tests that need him free call quit
// first, and those about expulsion, about members who leave and about the horn begin with the
// guild he has.
struct Membership : Client {
  Membership() { enterPracticeWorld(); }

  void quit() {
    dissolveGuild();
    pass(0.3f);
    ASSERT_EQ(PlayerPool.getHero()->ClanID, 0);
  }
  // Without a guild the hall opens on the page where one is founded. The panel stays open
  // afterwards, so a test whose name was refused can write another one into the same field.
  void found(const std::string& name) {
    PushUI(UI_guildHallPanel());
    pass(0.3f);
    type("name", name);
    tap(Tag("found"));
    pass(0.5f);
  }
  // The first tap hits the member's name inside his own row, which opens the menu of what can be
  // done with him. The second one picks an entry by its words, so the hall has to be open already.
  void choose(std::string_view member, std::string_view words) {
    tapIn(member, member);
    tap(words);
    pass(0.2f);
  }
  // Gives -1 for a name that isn't in the list, so that a comparison with a real rank fails
  // instead of reading past the end.
  static int rankOf(std::string_view name) {
    const auto member = std::ranges::find(*guildMembers, name, &GuildMember::name);
    return member == guildMembers->end() ? -1 : member->btClanPower;
  }
  static const std::string& own() { return PlayerPool.getHero()->fullname; }
};

TEST_F(Membership, AGuildIsFoundedRaisedLedAndHandedOver) {
  quit();
  // Kept to show that a refused name costs nothing, while the accepted one costs exactly the price
  // of a guild.
  const std::int64_t gold = PlayerPool.getHero()->dwGold;
  found("九州盟");
  EXPECT_TRUE(reads("该名字已被使用"));
  EXPECT_EQ(PlayerPool.getHero()->dwGold, gold);
  // Six characters, one more than the five that the message allows.
  type("name", "六个汉字太长");
  tap(Tag("found"));
  EXPECT_TRUE(reads("名字长度不能超过5个汉字"));
  shown("name")->find<Edit>("name")->write("新月楼");
  tap(Tag("found"));
  pass(0.5f);
  ASSERT_TRUE(isOpen("guildHallPanel"));
  EXPECT_FALSE(isOpen("guildCreatePanel"));
  EXPECT_EQ(PlayerPool.getHero()->dwGold, gold - priceOfGuild());
  EXPECT_TRUE(reads("1/40")) << "he is alone, but has room for others";
  EXPECT_TRUE(ClanDiplomacyInfo->info.empty()) << "a new guild has no enemies";
  constexpr int siege = 156, ofTheMaster = 1;
  send_msg_28_18(siege, ofTheMaster);
  pass(0.2f);
  EXPECT_TRUE(reads("条件不足，暂时无法进行")) << "his guild hasn't won it";

  // Applicants come by themselves after a while. The loop looks once a second and gives up after
  // 30, and the assertion behind it keeps front() from being called on an empty list.
  for (int seconds = 0; seconds < 30 && guildApplicants->empty(); ++seconds) pass(1);
  ASSERT_FALSE(guildApplicants->empty());
  // A copy, because the answer may change the list that the applicant stands in, and the name is
  // needed until the leadership is handed over.
  const std::string comer = guildApplicants->front().name;
  answerGuildApplicant(guildApplicants->front().onlyid, true);
  pass(0.3f);
  choose(comer, "任命");
  tap("副会长");
  EXPECT_TRUE(reads("是否任命" + comer + "为副会长？"));
  tap(yes);
  pass(0.3f);
  EXPECT_EQ(rankOf(comer), guildPower::viceLeader);

  // War is declared twice. At the first level it is refused; after the donations have raised the
  // guild to level 2, the same call begins it.
  constexpr int foe = firstGuild + 1;
  send_msg_6_94(foe, GuildRelation::AGAINST);
  pass(0.2f);
  send_msg_6_94(foe, GuildRelation::FIGHT);
  pass(0.2f);
  EXPECT_FALSE(ClanDiplomacyInfo->isAtWar()) << "it is too weak";
  tap("捐献");
  ASSERT_TRUE(isOpen("GuildDonation"));
  // The gold pays for exactly two donations, so the third tap on plus has to be without effect:
  // the guild gets 2 * goldPerDonation as experience, one for each coin.
  alter(*player, [](PracticeCharacter& hero) { hero.gold = 2 * goldPerDonation; });
  pass(0.1f);
  for (int taps = 0; taps < 3; ++taps) tap(Tag("plus"));
  tap(yes);
  pass(0.3f);
  EXPECT_EQ(guildDetail->dwNowExp64, 2 * goldPerDonation);
  EXPECT_TRUE(reads(std::to_string(2 * contributionPerDonation), *rowOf(own()))) << "the others see what he has given";
  // Enough for the second level, which also raises the room for members from 40 to 50.
  alter(*player, [](PracticeCharacter& hero) { hero.gold = 1'000'000; });
  donateToGuild(1'000'000);
  pass(0.3f);
  EXPECT_EQ(guildDetail->dwLevel, 2);
  EXPECT_TRUE(reads("2/50"));
  send_msg_6_94(foe, GuildRelation::FIGHT);
  pass(0.2f);
  EXPECT_TRUE(ClanDiplomacyInfo->isAtWar());

  // The leadership goes first, since it makes the hero an ordinary member, and his own row then
  // offers to leave. For a leader that row offers to dissolve the guild, as the next test shows.
  choose(comer, "移交会长");
  tap(yes);
  pass(0.3f);
  EXPECT_EQ(rankOf(comer), guildPower::leader);
  EXPECT_EQ(guildDetail->btClanPower, guildPower::member);
  choose(own(), "退出行会");
  tap(yes);
  pass(0.3f);
  EXPECT_FALSE(isOpen("guildHallPanel"));
  EXPECT_TRUE(reads("您已退出行会【新月楼】"));
  EXPECT_FALSE(ClanDiplomacyInfo->isAtWar());

  PushUI(UI_guildHallPanel());
  pass(0.3f);
  tapIn("问剑山庄", "申请");
  EXPECT_TRUE(reads("申请中", *rowOf("问剑山庄")));
  // Taking the application back must empty the list of guilds asked, or the second application
  // wouldn't start afresh.
  tapIn("问剑山庄", "取消申请");
  EXPECT_TRUE(guildsAsked->empty());
  tapIn("问剑山庄", "申请");
  // Time for the guild to decide. The panel then has to show the new guild's members without being
  // opened again.
  pass(8);
  EXPECT_TRUE(isOpen("guildHallPanel") && reads("顾长风"));
  EXPECT_EQ(PlayerPool.getHero()->szClanName, "问剑山庄");
  const auto himself = std::ranges::find(*guildMembers, own(), &GuildMember::name);
  EXPECT_TRUE(himself != guildMembers->end() && himself->online);
  tapIn("顾长风", "顾长风");
  EXPECT_TRUE(reads("私聊") && !reads("踢出行会")) << "he is a member like others";
}

TEST_F(Membership, AMasterReadsThatHisGuildIsNoMore) {
  quit();
  found("新月楼");
  choose(own(), "解散行会");
  tap(yes);
  pass(0.3f);
  EXPECT_FALSE(isOpen("guildHallPanel"));
  EXPECT_TRUE(reads("行会【新月楼】已经解散"));
}

TEST_F(Membership, TheFirstGuildThatABeginnerSeesTakesHim) {
  quit();
  player->character.level = 25;
  PushUI(UI_guildHallPanel());
  pass(0.3f);
  tap(Tag("act"));
  pass(8);
  EXPECT_TRUE(PlayerPool.getHero()->ClanID && isOpen("guildHallPanel"));
  EXPECT_TRUE(reads("在线", *rowOf(own())));
}

TEST_F(Membership, AMemberWhoIsYoungFightsTheBossThatHisLeadersCall) {
  quit();
  player->character.level = 25;
  applyToGuild(guildIdOf("天水阁"));
  // The call may take up to five minutes of game time; the loop ends as soon as the boss is open.
  for (int seconds = 0; seconds < 300 && !getClanBossIsOpen(); ++seconds) pass(1);
  ASSERT_TRUE(getClanBossIsOpen());
  Send_Msg_29_36();
  pass(1);
  const std::vector<RoleRef<Role>> bosses = PlayerPool.getAllMonsterInScreen();
  ASSERT_EQ(bosses.size(), 1u);
  EXPECT_LE(bosses[0]->dwLevel, 25) << "he doesn't stand alone before it";
}

TEST_F(Membership, AMemberFollowsTheWarThatHisLeaderBegins) {
  quit();
  applyToGuild(guildIdOf("天水阁"));
  ASSERT_TRUE(soon(20, [this] { return shows(HudIcon::guildWar); }));
  tap(HudIcon::guildWar);
  pass(0.3f);
  EXPECT_TRUE(reads("行   会：\t天水阁"));
}

TEST_F(Membership, AStrongGuildTurnsAWeakHeroDown) {
  quit();
  player->character.level = 20;
  // This guild takes heroes from level 72 on, and he has level 20. A refusal must also remove it
  // from the guilds asked.
  applyToGuild(firstGuild);
  pass(8);
  EXPECT_TRUE(reads("拒绝了您的申请"));
  EXPECT_TRUE(reads("只收72级以上")) << "he knows why";
  EXPECT_TRUE(guildsAsked->empty());
  EXPECT_EQ(PlayerPool.getHero()->ClanID, 0);
}

TEST_F(Membership, WhoIsExpelledWhileHeLooksSeesNothingOfTheirsAndIsToldSo) {
  PushUI(UI_guildHallPanel());
  pass(0.3f);
  choose("沐晚晴", "踢出行会");
  // The question whether to expel her is left open on purpose: it has to vanish together with the
  // panel when the hero himself is expelled.
  ASSERT_TRUE(isOpen("CommonTipBox"));
  guild::MembershipDecided told;
  told.set_decision(static_cast<int>(MembershipDecision::expelled));
  told.set_szclanname(utf2asc("听雪楼"));
  // The decision is told before the record without a guild arrives, and both are handled in the
  // same 0.2 seconds.
  player->reply(told);
  logic::HeroRecord hero;
  hero.set_clanid(0);
  hero.set_szclanname("");
  player->alters(hero);
  pass(0.2f);
  EXPECT_TRUE(reads("您已被请出行会【听雪楼】"));
  EXPECT_FALSE(isOpen("guildHallPanel") || isOpen("CommonTipBox"));
}

TEST_F(Membership, WhoIsExpelledWhileHisLineIsBrokenFindsTheirPagesClosed) {
  PushUI(UI_guildHallPanel());
  pass(0.3f);
  // Changes the practice character without sending a message, so the client still believes in the
  // guild until it has connected again.
  player->character.guild = {.id = 0};
  connectionLost();
  // Waits until the question about the connection is gone and the HUD is back, for at most ten
  // seconds.
  soon(10, [&] { return !isOpen("CkeckAgain") && isOpen("LeftPanel"); });
  pass(1);
  EXPECT_EQ(PlayerPool.getHero()->ClanID, 0);
  EXPECT_FALSE(isOpen("guildHallPanel"));
}

TEST_F(Membership, AQuestionAboutAMemberClosesOnceHeHasLeft) {
  PushUI(UI_guildHallPanel());
  pass(0.3f);
  // Takes the member out of the client's own list and announces the change, which is what open
  // menus and questions about him react to.
  const auto leaves = [](std::string_view name) {
    std::erase_if(*guildMembers, [&](const GuildMember& member) { return member.name == name; });
    guildChanged();
  };
  tapIn("白衣渡江", "白衣渡江");
  ASSERT_TRUE(isOpen("WordMenu"));
  leaves("白衣渡江");
  EXPECT_FALSE(isOpen("WordMenu"));
  choose("长亭晚", "踢出行会");
  ASSERT_TRUE(isOpen("CommonTipBox"));
  leaves("长亭晚");
  pass(1.5f);
  EXPECT_FALSE(isOpen("CommonTipBox"));
}

TEST_F(Membership, TheHornCallsAGuildOnly) {
  constexpr int horn = 703201;
  // Returns how many horns are left after one try. A horn that isn't blown isn't used up, so
  // without a guild the number stays at horns - 1.
  const auto blows = [] {
    PackageInfo.useOneOf(horn);
    pass(0.3f);
    return PackageInfo.getBagItemNumNotInBaiTan(horn);
  };
  const int horns = PackageInfo.getBagItemNumNotInBaiTan(horn);
  EXPECT_EQ(blows(), horns - 1);
  EXPECT_TRUE(reads("吹响了行会召集令"));
  quit();
  EXPECT_EQ(blows(), horns - 1) << "nobody would hear it";
  EXPECT_TRUE(reads("您还没有加入行会"));
}

TEST_F(Membership, WhoHasComeForTheHornGoesHomeAfterAWhile) {
  constexpr int horn = 703201, meadow = 1004;  // where nobody else walks
  for (const int place : {meadow, maps::mainCity}) {
    player->takenTo(place, entranceOf(place));
    pass(2);
    // Counts players alone, the hero's guild among them, so that monsters and other roles that
    // come or go don't disturb the comparison.
    const auto people = [] {
      return std::ranges::count(PlayerPool.playerList, Role::player, [](const auto& entry) { return entry.second->pType; });
    };
    const auto before = people();
    PackageInfo.useOneOf(horn);
    pass(10);
    EXPECT_EQ(people() > before, place == meadow) << "the others already live in the city";
    // One single step of three minutes, after which those who came must have left and the count
    // must be the old one.
    passFrame(180);
    pass(2);
    EXPECT_EQ(people(), before) << place;
  }
}

}  // namespace
