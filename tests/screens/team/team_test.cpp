/*
 * Plays through teams in the practice world, whose players answer with a delay, so most steps are
 * followed by pass(). TeamInfo holds the members, the leader's name, applications and invitations,
 * and the screens are checked against it. Where a test changes TeamInfo or the hero by hand, it
 * calls teamChanged or heroChanged afterwards so that the screens follow. Several tests are about
 * touches that come just after the buttons at a place have changed.
 */
#include "state/team.h"

#include "base/per_login.h"
#include "client.h"
#include "screens/friends.h"
#include "screens/kit/word_menu.h"
#include "screens/team.h"
#include "state/chat_text.h"
#include "state/session.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Marks the button that appears while an invitation or an application waits for an answer.
constexpr int notice = 46185;
constexpr Tag create = "create", applications = "applications", leave = "leave", yes = "yes";

// The world is entered before a test begins, since the teams and the hero they refer to exist from
// then on.
struct Teams : Client {
  Teams() { enterPracticeWorld(); }
  // Chooses an entry of the menu that opens for a player's name in the chat.
  void choose(const char* player, const char* choice) {
    PushUI(UI_WordMenu(choicesAbout({.name = player, .level = 80, .onlyId = 1})));
    tap(choice);
    pass(0.2f);
  }
};

TEST_F(Teams, BeginWithAnInvitationAndEndWithAFarewell) {
  choose("小桥流水", "邀请组队");
  EXPECT_TRUE(reads("已向小桥流水发出组队邀请"));
  pass(2);
  EXPECT_TRUE(reads("小桥流水拒绝了您的组队邀请"));
  EXPECT_FALSE(isInTeam());

  choose("青丘月", "邀请组队");
  // The second invitation comes 0.2 seconds after the first, which is still unanswered, so it is
  // turned down and the first one goes on.
  choose("青丘月", "邀请组队");
  EXPECT_TRUE(reads("尚未结束，请稍后再试"));
  pass(2);
  EXPECT_TRUE(reads("青丘月同意了您的组队邀请"));
  EXPECT_EQ(TeamInfo->name, PlayerPool.getHero()->fullname);
  ASSERT_EQ(TeamInfo->data.members.size(), 2u);

  PushUI(UI_TeamMain());
  tap("青丘月 Lv");
  EXPECT_FALSE(reads("邀请组队")) << "he is here";
  tap("踢出队伍");
  pass(0.2f);
  EXPECT_EQ(TeamInfo->data.members.size(), 1u);
  tap(leave);
  pass(0.2f);
  EXPECT_FALSE(isInTeam());
}

// A refusal must not be accompanied by the message that something has been sent, hence the second
// check for each player.
TEST_F(Teams, WhoCannotComeSaysWhy) {
  struct {
    const char *player, *choice, *answer;
  } const cases[] = {{"醉卧长安", "邀请组队", "对方不在线"},
                     {"独孤问天", "邀请组队", "对方已有队伍"},
                     {"青丘月", "申请入队", "对方没有队伍"},
                     {"红袖添香", "申请入队", "队伍已满"}};
  for (const auto& [player, choice, answer] : cases) {
    choose(player, choice);
    EXPECT_TRUE(reads(answer)) << player;
    EXPECT_FALSE(reads(std::string("已向") + player));
  }
}

TEST_F(Teams, TakeInWhoAsks) {
  PushUI(UI_TeamMain());
  tap(create);
  pass(0.2f);
  ASSERT_TRUE(isInTeam());
  // Two practice players are there from the start. The application comes within the next six
  // seconds and brings the number from 3 to 4.
  EXPECT_EQ(TeamInfo->data.members.size(), 3u);
  pass(6);
  ASSERT_EQ(TeamInfo->applyList.size(), 1u);
  tap(applications);
  tap("同意");
  pass(0.2f);
  EXPECT_EQ(TeamInfo->data.members.size(), 4u);
  EXPECT_TRUE(TeamInfo->applyList.empty());
}

// Applications are for the leader. Once he hands over the lead, those he has not answered must go,
// and the button offers leaving instead of disbanding.
TEST_F(Teams, WhoNoLongerLeadsIsAskedByNobody) {
  PushUI(UI_TeamMain());
  tap(create);
  pass(6);
  ASSERT_EQ(TeamInfo->applyList.size(), 1u);
  tap("沐晚晴 Lv");
  tap("提升队长");
  pass(0.2f);
  EXPECT_TRUE(TeamInfo->applyList.empty());
  EXPECT_TRUE(reads("退出队伍"));
}

TEST_F(Teams, WhoLeavesDisbandsNothingThoughHeLeadsAMomentLater) {
  PushUI(UI_TeamMain());
  tap(create);
  pass(0.2f);
  tap("沐晚晴 Lv");
  tap("提升队长");
  pass(0.5f);
  ASSERT_TRUE(reads("退出队伍"));
  // The lead comes back without the server, so that the button changes from leaving to disbanding
  // at a known moment. The touch follows with no time in between and was meant for the old
  // caption, so it must do nothing.
  TeamInfo->name = PlayerPool.getHero()->fullname;
  teamChanged();
  EXPECT_TRUE(reads("解散队伍"));
  touch(shown(leave)->screenPoint(shown(leave)->centre()));
  pass(0.2f);
  EXPECT_TRUE(isInTeam());
}

TEST_F(Teams, WhatIsOfferedAboutAMemberEndsWithTheTeam) {
  PushUI(UI_TeamMain());
  tap(create);
  pass(6);
  ASSERT_EQ(TeamInfo->applyList.size(), 1u);
  tap("沐晚晴 Lv");
  pass(0.2f);
  EXPECT_TRUE(reads("踢出队伍"));
  // A change that leaves the member in the team must not close the menu, or it would vanish under
  // the player's finger.
  teamChanged();  // for example, a member's life has changed
  EXPECT_TRUE(reads("踢出队伍"));
  // The hero's group alone decides here: the members and the application are still in TeamInfo,
  // yet the menu and the notice must go.
  PlayerPool.getHero()->dwGroupId = 0;
  heroChanged();
  pass(0.1f);
  EXPECT_FALSE(reads("踢出队伍"));
  EXPECT_FALSE(shows(notice)) << "nobody can join it any more";
}

TEST_F(Teams, AreJoinedByAskingOrByInvitation) {
  PushUI(UI_TeamMain(nearbyTeams));
  pass(0.2f);
  tapIn("独孤问天", "申请");
  pass(2.5f);
  ASSERT_TRUE(isInTeam());
  EXPECT_NE(TeamInfo->name, PlayerPool.getHero()->fullname);
  tap("我的队伍");
  tap(leave);
  pass(0.2f);
  EXPECT_FALSE(isInTeam());
  // An invitation arrives after some seconds without a team. It is hidden while he has one, and
  // after he leaves, another wait brings the notice that he accepts below.
  pass(6);
  EXPECT_TRUE(shows(notice));
  tap(create);
  pass(0.2f);
  EXPECT_FALSE(shows(notice)) << "he has a team of his own now";
  tap(leave);
  findScreen("TeamMain")->close();
  pass(6);
  tap(notice);
  tap(yes);
  pass(0.2f);
  EXPECT_TRUE(isInTeam());
  EXPECT_FALSE(shows(notice));
}

TEST_F(Teams, AreAsHeLeftThemWhenHeComesAgain) {
  // Leaves the world and the login and enters again, so what is found afterwards can't be a
  // remainder of the old session.
  const auto comesAgain = [this] {
    leaveGame();
    endLogin();
    MapCls();
    enterPracticeWorld();
  };
  // Returns copies of the names, as the member list itself is filled anew at the next login.
  const auto names = [] {
    std::vector<std::string> names;
    for (const TeamMember& member : TeamInfo->data.members) names.push_back(member.name);
    return names;
  };
  PushUI(UI_TeamMain());
  tap(create);
  pass(0.2f);
  // With the lead handed over, the test also notices a team that is merely created again with the
  // hero as its leader.
  tap("青丘月 Lv");
  tap("提升队长");
  pass(0.2f);
  const std::vector<std::string> before = names();
  ASSERT_EQ(before.size(), 3u);
  comesAgain();
  EXPECT_EQ(names(), before);
  EXPECT_EQ(TeamInfo->name, "青丘月");
  send_msg_5_4();
  pass(0.2f);
  comesAgain();
  EXPECT_FALSE(isInTeam());
}

// The number of rows stays at two, but the first changes from 甲 to 乙. A screen that compared only
// the number would let a tap meant for 甲 refuse 乙.
TEST_F(Teams, ATapMeansWhoAskedThereBeforeAnotherDid) {
  TeamInfo->applyList = {{.name = "甲", .lev = 80}, {.name = "乙", .lev = 80}};
  PushUI(openTeamRequests());
  pass(0.5f);
  const NodeRef refuse = shown("refuse");
  const Vec2 place = refuse->screenPoint(refuse->centre());
  EXPECT_FALSE(isTooNewToTap(place));
  TeamInfo->applyList = {{.name = "乙", .lev = 80}, {.name = "丙", .lev = 80}};  // as many players as before, but others
  teamChanged();
  passFrame(1 / 60.f);
  EXPECT_TRUE(isTooNewToTap(place));
}

// The question is already open when the invitation goes, and it has to close by itself, since a
// yes would have nothing to accept.
TEST_F(Teams, NobodyIsAskedAboutAnInvitationThatHasBeenWithdrawn) {
  TeamInfo->inviteData = {{.name = "青丘月", .lev = 80}};
  teamChanged();
  tap(notice);
  EXPECT_TRUE(reads("青丘月") && reads("邀请您加入队伍"));
  TeamInfo->inviteData.clear();
  teamChanged();
  pass(0.1f);
  EXPECT_FALSE(isOpen("CommonTipBox"));
}

TEST_F(Teams, WhoTapsTwiceToMakeOneHasOne) {
  PushUI(UI_TeamMain());
  pass(0.5f);
  const NodeRef button = shown(create);
  // For a button 100 wide these are the places 20 and 80. The second touch comes 0.15 seconds
  // after the first and must neither leave the new team nor open its applications.
  for (const float part : {0.2f, 0.8f}) {  // after the first tap, other buttons appear on both sides
    const Vec2 place = button->screenPoint({button->size().width * part, button->size().height / 2});
    touch(place);
    pass(0.15f);
    touch(place);
    pass(0.3f);
    EXPECT_TRUE(isInTeam()) << part;
    EXPECT_FALSE(isOpen("TeamApplication")) << part;
    send_msg_5_21();
    pass(0.5f);
  }
}

TEST_F(Teams, ATapOnAMemberMakesNoNewOneWhenTheTeamHasJustEnded) {
  g_sendMsg_CreateTeam_5_1();
  pass(0.2f);
  tap(Tag("team tab"));
  pass(0.5f);
  const NodeRef member = shown("member");
  ASSERT_TRUE(member);
  const Vec2 place = member->screenPoint(member->centre());
  // Ends the team without the server, so that a single frame puts the buttons for players without
  // a team where the member was. A finger already on its way there must not press them.
  TeamInfo->data.members.clear();
  PlayerPool.getHero()->dwGroupId = 0;
  heroChanged();
  passFrame(1 / 60.f);
  ASSERT_TRUE(shows("way"));
  EXPECT_TRUE(isTooNewToTap(place));
}

}  // namespace
