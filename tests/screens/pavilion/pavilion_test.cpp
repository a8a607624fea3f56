// The pavilion defence, from the list of rooms to the last wave.
#include "screens/pavilion.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "client.h"
#include "engine/sound.h"
#include "player.h"
#include "practice/bosses.h"
#include "practice/strikes.h"
#include "proto/pavilion.pb.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/friends.h"
#include "state/function_gate.h"
#include "state/pavilion.h"
#include "state/session.h"
#include "state/spring_mine.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag ok = "yes";
constexpr int closeQuestion = 27444, notice = 27387;
constexpr Tag normal = "difficulty0", hard = "difficulty1", hell = "difficulty2", minus = "minus", plus = "plus",
              power = "required power", confirm = "confirm", recruit = "recruit", recruitText = "recruit text", start = "start";

// The constructor enters the practice world, so a test body starts with a hero in it and can open
// the lobby at once.
class Pavilion : public Client {
 protected:
  Pavilion() { enterPracticeWorld(); }

  // Without an argument the lobby picks the difficulty itself. The short pass gives the practice
  // server time to answer before the caller looks at the rooms.
  void open(std::optional<int> difficulty = {}) {
    PushUI(UI_DefendSword(difficulty));
    pass(0.2f);
  }
  // A failed ASSERT_TRUE returns from this helper alone, so the calling test would carry on
  // without a room.
  void createRoom() {
    open();
    tap("创建房间");
    pass(0.2f);
    ASSERT_TRUE(DefendSwordInfo->isIamMaster());
  }
  // The point is worked out once, before the touch begins, so the finger is lifted where it was
  // put down even if the node has changed meanwhile.
  void hold(Tag tag, float seconds) {
    const Vec2 middle = shown(tag)->screenPoint(shown(tag)->centre());
    touchBegan(middle);
    pass(seconds);
    touchEnded(middle);
  }
};

TEST_F(Pavilion, OffersTheDifficultiesThatTheHeroMayChoose) {
  struct Case {
    const char* what;
    std::array<int, 3> times;
    std::array<bool, 2> won;
    int myDifficulty, chosen;
    std::array<bool, 3> able;
  };
  // A difficulty is touchable when it has times left and the one below it has been won. The lobby
  // picks the lowest touchable one and falls back to NORMAL when there is none. A room goes before
  // both rules: in the last case normal is touchable and hard has 0 times left, yet HARD is chosen
  // because his room is there. A myDifficulty of -1 stands for no room.
  const Case cases[] = {{"a newcomer", {1, 1, 1}, {false, false}, -1, NORMAL, {true, false, false}},
                        {"normal is used up", {0, 1, 1}, {true, false}, -1, HARD, {false, true, false}},
                        {"only hell is left", {0, 0, 1}, {true, true}, -1, HELL, {false, false, true}},
                        {"nothing is left", {0, 0, 0}, {true, true}, -1, NORMAL, {false, false, false}},
                        {"he has a room", {1, 0, 1}, {true, true}, HARD, HARD, {true, false, true}}};
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    // The won array has two entries, so the test d < HELL must come first: it keeps won[2] from
    // being read.
    for (int d = NORMAL; d <= HELL; ++d) DefendSwordInfo->difficulties[d] = {one.times[d], d < HELL && one.won[d], 2, {}};
    DefendSwordInfo->myDifficulty = one.myDifficulty;
    open();
    EXPECT_EQ(DefendSwordInfo->GetDifficulty(), one.chosen);
    EXPECT_EQ((std::array{shown(normal)->touchable(), shown(hard)->touchable(), shown(hell)->touchable()}), one.able);
    findScreen("DefendSword")->close();
  }
  // The state of the last case still holds, in which the lobby left to itself chose HARD; the
  // argument goes before that.
  open(HELL);
  EXPECT_EQ(DefendSwordInfo->GetDifficulty(), HELL) << "whoever opens the lobby may name one that is locked";
}

TEST_F(Pavilion, ListsRoomsAndTakesTheHeroIn) {
  FunctionOpen.OpenPanelByFunctionId(features::pavilion);
  pass(0.2f);
  EXPECT_TRUE(reads("推荐人数：") && reads("(5/5)") && reads("(2/5)"));
  // A full room stays in the list and refuses with a message, until the filter two lines below
  // hides it.
  tapIn("燕归来", "加入");
  EXPECT_TRUE(reads("房间人数已满"));
  tap("只显示可加入的房间");
  EXPECT_FALSE(rowOf("燕归来"));

  tap(hard);
  pass(0.2f);
  EXPECT_FALSE(rowOf("顾长风"));
  // The filter switched on above is still on after the change of difficulty. The second tap on it
  // switches it off, which brings the room back so that its refusal can be read.
  EXPECT_FALSE(rowOf("独孤问天")) << "the hero is too weak for it";
  tap("只显示可加入的房间");
  tapIn("独孤问天", "加入");
  EXPECT_TRUE(reads("战力不足，无法加入该房间"));
  tap("创建房间");
  pass(0.2f);
  EXPECT_EQ(DefendSwordInfo->myDifficulty, HARD);
}

TEST_F(Pavilion, MembersSeeTheirRoomAndMayLeaveIt) {
  open();
  const Node& join = *withWords("加入", *rowOf("顾长风"));
  // Taken before the tap, because the list then gives way to the members and the button can't be
  // asked for its place any more.
  const Vec2 place = join.screenPoint(join.centre());
  tap(join);
  pass(0.2f);
  touch(place);  // a second tap, before the player can have seen the members
  ASSERT_TRUE(DefendSwordInfo->isIamInARoom());
  // These words belong to the menu that a tap on another member's row opens, so their absence
  // shows that the second touch did not reach the fresh rows.
  EXPECT_FALSE(reads("拉黑"));
  EXPECT_FALSE(shown(start)->touchable());
  EXPECT_FALSE(shows(minus));
  EXPECT_FALSE(reads("请离"));
  tapIn("云中鹤", "云中鹤");
  EXPECT_FALSE(reads("拉黑")) << "that is he himself";
  tapIn("顾长风", "顾长风");
  EXPECT_TRUE(reads("拉黑"));
  // Closes the menu, so that the rows can be tapped again. The explicit Tag makes this a search by
  // tag, where a plain string is looked up as words on the screen.
  tap(Tag("mask"));
  tapIn("云中鹤", "退出");
  tap(ok);
  pass(0.2f);
  EXPECT_FALSE(DefendSwordInfo->isIamInARoom());
  EXPECT_TRUE(shows("create")) << "the rooms are back";

  tap("快速加入");
  pass(14);
  EXPECT_TRUE(isOpen("DefendMapUI")) << "the owner has begun";
  EXPECT_FALSE(isOpen("DefendSword"));
}

TEST_F(Pavilion, NobodyIsTakenToADefenceLongAfterHeHasSignedOut) {
  // One absence is short and one is long. The start of the defence still takes him along after 5
  // seconds away, but not after 70; where between the two the limit lies is left open here.
  for (const bool isBackSoon : {true, false}) {
    open();
    tap("快速加入");
    pass(2);
    leaveGame();
    endLogin();
    pass(isBackSoon ? 5 : 70);
    enterPracticeWorld();
    pass(14);
    EXPECT_EQ(isOpen("DefendMapUI"), isBackSoon);
    send_msg_7_35();
    pass(1);
  }
}

TEST_F(Pavilion, WhoHasARoomDoesNotWaitForOthers) {
  createRoom();
  // Closing the screen does not give up the room, so the next lobby can show its members without a
  // loading or failure text.
  findScreen("DefendSword")->close();
  open();
  EXPECT_TRUE(rowOf("云中鹤"));
  EXPECT_FALSE(reads("正在加载") || reads("加载失败"));
}

TEST_F(Pavilion, TheOwnerAsksForFightPower) {
  createRoom();
  EXPECT_EQ(text(power), "10000");
  EXPECT_FALSE(shows(confirm));
  // 10000 is both the first value and the lower limit, so this tap changes nothing. The confirm
  // button shows while the number differs from what the room asks for: it comes with 20000 and
  // goes again with 10000.
  tap(minus);
  EXPECT_EQ(text(power), "10000") << "the least";
  tap(plus);
  EXPECT_TRUE(shows(confirm));
  tap(minus);
  EXPECT_FALSE(shows(confirm)) << "nothing has changed";
  // One step comes at once and five more fit into the 0.55 seconds after the first half second:
  // 10000 + 6 * 10000 = 70000. The odd 0.05 keeps the release away from the moment of a step.
  hold(plus, 1.05f);
  EXPECT_EQ(text(power), "70000") << "one step at once, and after half a second one each tenth";
  // From 70000 to the limit it takes 92 steps, and 20 seconds give about twice as many, so the
  // value has to stop by itself.
  hold(plus, 20);
  EXPECT_EQ(text(power), "990000") << "the most";
  // Until this tap the new number is on the screen alone; the room takes it over with the
  // confirmation.
  tap(confirm);
  pass(0.2f);
  EXPECT_EQ(DefendSwordInfo->room->requirescore, 990'000);
  EXPECT_FALSE(shows(confirm));
}

TEST_F(Pavilion, RecruitsComeAndCanBeSentAway) {
  createRoom();
  tap(recruit);
  EXPECT_EQ(text(recruitText), "招  募（10）");
  findScreen("DefendSword")->close();
  pass(4);
  open();
  // The countdown runs on while the lobby is closed: 4 seconds and the 0.2 of open() leave 5.8 of
  // 10, shown as 6. Another 6.2 seconds then carry it past its end.
  EXPECT_EQ(text(recruitText), "招  募（6）") << "also after the lobby was closed";
  EXPECT_FALSE(shown(recruit)->touchable());
  EXPECT_EQ(DefendSwordInfo->room->players(), 2);
  pass(6.2f);
  EXPECT_EQ(text(recruitText), "招    募");
  EXPECT_TRUE(shown(recruit)->touchable());
  tapIn("松下客", "请离");
  EXPECT_EQ(DefendSwordInfo->room->players(), 1);

  // Waits a little longer than the 10 seconds for which the button is locked, so that calls can
  // follow one another directly.
  const auto call = [&] {
    tap(recruit);
    pass(10.2f);
  };
  call();
  // Gives up the room directly, without the question that the leave button asks first.
  Send_Msg_28_46();
  pass(0.2f);
  tap("创建房间");
  pass(0.2f);
  call();
  EXPECT_TRUE(rowOf("松下客")) << "also to his next room";
  // Raises the demand to the upper limit. The owner and the recruit who is already in stay, and
  // the next call brings nobody, so the count remains 2.
  Send_Msg_28_42(DefendSwordInfo->room->index, 990'000);
  pass(0.2f);
  call();
  EXPECT_EQ(DefendSwordInfo->room->players(), 2) << "nobody else is strong enough";
}

TEST_F(Pavilion, ADefenceBeginsOnce) {
  createRoom();
  int begun = 0;
  std::function<void()> held;
  // This handler counts the request and stores the callback without ever calling it, so the client
  // gets no answer. It refers to locals of this test, which must therefore outlive every request.
  player->on<pavilion::StartDefence>([&](const auto&) { ++begun, held = player->later([] {}); });  // the server answers late
  tap(start);
  tap(ok);
  pass(0.3f);
  // The first request is still open after 0.3 seconds, so the button must neither ask again nor
  // send a second request. After 5 more seconds without an answer the player is told.
  tap(start);
  EXPECT_FALSE(shows(ok)) << "it has been asked for already";
  EXPECT_EQ(begun, 1);
  pass(5);
  EXPECT_TRUE(reads("服务器没有回应"));
}

TEST_F(Pavilion, NobodyIsSentAwayInThePlaceOfOneWhoHasJustLeft) {
  createRoom();
  // Sends the whole member list anew, as the server does, and not a single change. The hero is put
  // in front, so names[0] is the owner. The list is taken by value, which lets the insertion leave
  // the caller's names alone, and the index has to be that of his present room.
  const auto tellMembers = [](std::vector<std::string> names) {
    pavilion::OwnRoom told;
    told.mutable_room()->set_index(DefendSwordInfo->room->index);
    names.insert(names.begin(), PlayerPool.getHero()->fullname);
    for (const std::string& name : names) {
      auto& member = *told.mutable_room()->add_members();
      member.set_name(utf2asc(name));
      member.set_ismaster(name == names[0]);
    }
    player->reply(told);
  };
  tellMembers({"沐晚晴", "青丘月"});
  // Lets the first rows grow old enough to be tapped, so that the check at the end is about the
  // rows of the second list.
  pass(1);
  const Node& button = *withWords("请离", *rowOf("沐晚晴"));
  // The place is kept because the second list replaces the rows. 青丘月 then moves up to where 沐晚晴
  // stood, and a tap meant for the one would send away the other; the place must refuse taps for a
  // moment.
  const Vec2 place = button.screenPoint(button.centre());
  tellMembers({"青丘月"});
  pass(0.1f);
  EXPECT_FALSE(rowOf("沐晚晴"));
  EXPECT_TRUE(isTooNewToTap(place));
}

TEST_F(Pavilion, ARoomThatIsGoneIsListedNoLonger) {
  open();
  // The room is put into the client's list alone. The practice server doesn't know index 7, so
  // joining fails, and that answer has to remove the row.
  DefendSwordInfo->rooms.push_back({.index = 7, .members = {{.name = "过客", .ismaster = true}}});
  defendRoomsChanged();
  tapIn("过客", "加入");
  EXPECT_TRUE(reads("房间已不存在"));
  EXPECT_FALSE(rowOf("过客"));
}

TEST_F(Pavilion, QuestionsAboutARoomEndWithIt) {
  for (const char* button : {"退出", "start"}) {
    createRoom();
    // "start" is a tag and the other entry is words within a row, hence the two ways to tap.
    // Comparing with a std::string compares the letters; two bare pointers would compare
    // addresses.
    button == std::string("start") ? tap(start) : tapIn("云中鹤", button);
    pass(0.2f);
    EXPECT_TRUE(isOpen("CommonTipBox")) << button;
    Send_Msg_28_46();
    pass(0.2f);
    EXPECT_FALSE(isOpen("CommonTipBox")) << button;
  }
}

TEST_F(Pavilion, FriendsAndGuildMembersAreInvited) {
  createRoom();
  // With the lists empty the screen depends on the server's answer, so the test can see that it
  // doesn't claim that nobody is online before this has come.
  FriendInfo->lists.clear();
  tap("等待加入");
  ASSERT_TRUE(isOpen("DefendSwordTeam"));
  EXPECT_FALSE(reads("没有在线的玩家")) << "nobody has told yet";
  pass(0.2f);
  EXPECT_FALSE(rowOf("醉卧长安")) << "he is offline";
  EXPECT_TRUE(withWords("忙碌中", *rowOf("顾长风")));
  tapIn("沐晚晴", "邀  请");
  tapIn("青丘月", "邀  请");
  EXPECT_TRUE(withWords("已发送", *rowOf("沐晚晴")));
  findScreen("DefendSwordTeam")->close();
  // A new screen still knows the invitation, so the mark can't be kept in the closed one.
  PushUI(UI_DefendSwordTeam());
  EXPECT_TRUE(withWords("已发送", *rowOf("沐晚晴"))) << "it is remembered";
  pass(5);
  EXPECT_TRUE(withWords("忙碌中", *rowOf("沐晚晴"))) << "she has come";
  EXPECT_TRUE(withWords("邀  请", *rowOf("青丘月"))) << "she has declined, and can be asked again";

  tap("行会成员");
  EXPECT_FALSE(reads("没有在线的玩家")) << "nobody has told yet";
  pass(0.2f);
  EXPECT_TRUE(withWords("副会长", *rowOf("云中鹤影")));
  EXPECT_FALSE(rowOf("听雨眠")) << "offline";
  tapIn("折柳寄北", "邀  请");
  EXPECT_TRUE(withWords("已发送", *rowOf("折柳寄北")));

  // Nothing announces this change, and the guild's page is the one on show. The screen has to
  // notice by itself within 1.2 seconds, take the page away and return to the friends.
  PlayerPool.getHero()->ClanID = 0;
  pass(1.2f);
  EXPECT_FALSE(reads("行会成员")) << "he has left them";
  EXPECT_TRUE(rowOf("沐晚晴"));
}

TEST_F(Pavilion, AnInvitationWaitsAmongTheNotices) {
  // Replaces the whole list with a leader, a difficulty and a room index each. The notice takes
  // the first entry, so answers below concern 顾长风 before 独孤问天.
  const auto invite = [] {
    DefendSwordInfo->temmTbl = {{"顾长风", NORMAL, 101}, {"独孤问天", HARD, 104}};
    defendInvitationsChanged();
  };
  invite();
  tap(notice);
  EXPECT_TRUE(reads("顾长风") && reads("普通[守卫剑阁]"));
  tap("稍 后");
  EXPECT_EQ(DefendSwordInfo->temmTbl.size(), 2U);
  tap(notice);
  // Closing the question counts as a refusal and removes the invitation, whereas the button for
  // later, tapped above, keeps both.
  tap(closeQuestion);
  ASSERT_EQ(DefendSwordInfo->temmTbl.size(), 1U) << "declined";
  EXPECT_EQ(DefendSwordInfo->temmTbl[0].leadername, "独孤问天");
  invite();
  createRoom();
  findScreen("DefendSword")->close();
  tap(notice);
  tap("同 意");
  EXPECT_TRUE(reads("您已在其他房间，请先退出"));
  EXPECT_EQ(DefendSwordInfo->temmTbl.size(), 2U) << "it goes on waiting";
  Send_Msg_28_46();
  pass(0.2f);
  // No room has the index 999, so consent can succeed only if the index is read when he agrees and
  // not when the question opens. Joining also takes away the notice, although a second invitation
  // was waiting.
  DefendSwordInfo->temmTbl[0].index = 999;
  tap(notice);
  DefendSwordInfo->temmTbl[0].index = 101;  // the other player has another room by now
  tap("同 意");
  pass(0.2f);
  EXPECT_FALSE(shows(notice));
  EXPECT_TRUE(DefendSwordInfo->isIamInARoom());
  EXPECT_TRUE(isOpen("DefendSword")) << "where he meets the others";
}

TEST_F(Pavilion, ARoomThatIsGoneLeavesHimTheOtherInvitations) {
  DefendSwordInfo->temmTbl = {{"顾长风", NORMAL, 999}, {"独孤问天", NORMAL, 104}};
  defendInvitationsChanged();
  tap(notice);
  tap("同 意");
  pass(0.2f);
  EXPECT_TRUE(reads("房间已不存在"));
  // The failed consent uses up its own invitation and leaves the second one in first place.
  ASSERT_EQ(DefendSwordInfo->temmTbl.size(), 1U);
  EXPECT_EQ(DefendSwordInfo->temmTbl[0].leadername, "独孤问天");
}

TEST_F(Pavilion, NobodyIsInvitedBeforeHeMayGo) {
  // The order matters, since the list isn't cleared between the passes: 53 must leave it empty.
  // The comparison yields false or true, which counts as 0 or 1, so level 54 expects exactly one
  // invitation after 91 seconds.
  for (const int level : {53, 54}) {
    player->character.level = level;
    pass(91);
    EXPECT_EQ(DefendSwordInfo->temmTbl.size(), level == 54) << level;
  }
}

TEST_F(Pavilion, OnlyARoomThatTakesHimInvitesHim) {
  player->hero.set_nfighting(40'000);
  pass(91);
  ASSERT_EQ(DefendSwordInfo->temmTbl.size(), 1u);
  // Joins with the index and difficulty of the invitation itself. That he gets in shows that the
  // room's demand is within his 40000.
  Send_Msg_28_38(DefendSwordInfo->temmTbl[0].index, "", DefendSwordInfo->temmTbl[0].hardtype);
  pass(0.2f);
  EXPECT_TRUE(DefendSwordInfo->isIamInARoom());
}

TEST_F(Pavilion, WhoAcceptsAnInvitationHasReadWhereTo) {
  // The difficulty is left unset, and a protobuf number then reads as 0, which is NORMAL. The
  // second message from the same leader arrives while the question is open, and its text must
  // change to the new difficulty.
  pavilion::Invitation invitation;
  invitation.set_leadername(utf2asc("顾长风"));
  player->reply(invitation);
  pass(0.1f);
  tap(notice);
  EXPECT_TRUE(reads("普通[守卫剑阁]"));
  invitation.set_hardtype(HELL);
  player->reply(invitation);
  pass(0.1f);
  EXPECT_TRUE(reads("炼狱[守卫剑阁]"));
}

TEST_F(Pavilion, WavesPayOnceAndTheirRewardsAreSummedUp) {
  constexpr int steel = 801014;
  createRoom();
  tap(start);
  EXPECT_TRUE(reads("您确定独自一人接受挑战"));
  tap(ok);
  pass(1.5f);
  ASSERT_TRUE(isOpen("DefendMapUI"));
  EXPECT_FALSE(isOpen("DefendSword"));
  EXPECT_TRUE(reads("剑阁血量100000/100000") && reads("0/10"));
  EXPECT_TRUE(reads("第1波怪物即将刷新，请做好战斗准备！"));
  pass(4);
  EXPECT_FALSE(reads("第1波怪物即将刷新"));
  EXPECT_TRUE(reads("1/10"));
  EXPECT_TRUE(reads("剩余怪物：")) << "the hero fights already";

  setAutoFight(true);
  // Ends as soon as two waves have paid and gives up after 240 seconds of game time; the ASSERT
  // below tells the two apart.
  for (int second = 0; second < 240 && defendRewards->size() < 2; ++second) pass(1);
  ASSERT_GE(defendRewards->size(), 2U);
  EXPECT_LT(defence->flaghpnow, defence->flaghpmax);
  defendRewards->clear();  // the hero has already had all rewards of today
  defenceEnds();
  ASSERT_TRUE(isOpen("DefendReward"));
  EXPECT_TRUE(reads("本次没有新的奖励"));
  *defendRewards = {{1, {{steel, 5}, {701001, 10}}}, {2, {{steel, 3}}}};
  // The end screen is already open and must be filled again. Steel comes from two waves, 5 + 3 =
  // 8, and the message for wave 10 adds 1 to make 9.
  defendRewardsChanged();
  EXPECT_FALSE(reads("本次没有新的奖励"));
  // The search is confined to the parent of the item's name, so an 8 elsewhere on the screen
  // doesn't count.
  EXPECT_TRUE(reads("8", *withWords("龙纹钢", G_UILayer())->parent())) << "both waves together";
  pavilion::WaveReward last;
  last.set_wave(10);
  last.add_rewards()->set_itemid(steel);
  last.mutable_rewards(0)->set_itemcount(1);
  player->reply(last);
  pass(0.1f);
  EXPECT_TRUE(reads("9", *withWords("龙纹钢", G_UILayer())->parent())) << "and what is paid after the end";
  EXPECT_TRUE(reads("秒后副本自动关闭!"));
  pass(10.5f);
  EXPECT_FALSE(isOpen("DefendReward"));
  EXPECT_FALSE(isOpen("DefendMapUI")) << "the hero is back";
}

TEST_F(Pavilion, EachWavePaysHoweverFastItFalls) {
  createRoom();
  tap(start);
  tap(ok);
  std::size_t firstBoss = 0;  // its wave
  soon(90, [&] {
    for (const auto& monster : PlayerPool.getAllMonsterInScreen()) {
      // The wave on the field is one more than the waves already paid: with two paid it is the
      // third. The test of firstBoss keeps later bosses from overwriting the number.
      if (!firstBoss && isBoss(monster->crettypeid)) firstBoss = defendRewards->size() + 1;
      // Each monster is struck as soon as it is seen, so the waves fall as fast as they come;
      // still ten separate rewards must arrive.
      strikes(heroAsFighter(*player), monster->id, 10'000);
    }
    return isOpen("DefendReward");
  });
  EXPECT_EQ(defendRewards->size(), 10U);
  EXPECT_EQ(firstBoss, 3U) << "as a sign announces";
}

TEST_F(Pavilion, YesterdaysDefenceLeavesTodaysRewards) {
  const auto defend = [this] {
    createRoom();
    tap(start);
    tap(ok);
    pass(1.5f);
  };
  const auto win = [] {
    return soon(90, [] {
      for (const auto& monster : PlayerPool.getAllMonsterInScreen()) strikes(heroAsFighter(*player), monster->id, 10'000);
      return isOpen("DefendReward");
    });
  };
  defend();
  // Moves the clock on by a day in the middle of the defence. Its ten rewards count for the day on
  // which it began, so the second defence, begun on the new day, is paid in full as well.
  useTestClock(server.time() + 24 * 60 * 60);
  ASSERT_TRUE(win());
  EXPECT_EQ(defendRewards->size(), 10U);
  // Outlasts the countdown of the reward screen, which takes the hero back before the next room is
  // created.
  pass(12);
  defend();
  ASSERT_TRUE(win());
  EXPECT_EQ(defendRewards->size(), 10U);
}

TEST_F(Pavilion, WhoDefendsNothingLosesIt) {
  createRoom();
  tap(start);
  tap(ok);
  pass(1.5f);
  setAutoFight(false);
  EXPECT_TRUE(soon(400, [] {
    // His health is refilled at every check, so the defence can't end through his own fall, but
    // only because the pavilion is left undefended.
    player->hero.set_nnowhp(player->hero.dwmaxhp());
    return isOpen("DefendReward");
  }));
}

TEST_F(Pavilion, WhoFallsInTheFirstWaveReadsWhyItBringsNothing) {
  *defence = {.inside = true, .wave = 1, .wavemax = 10};
  // The state is set by hand: the first wave is still the current one, so none has been held. The
  // screen then gives that reason in place of the hint about daily rewards.
  defenceEnds();
  EXPECT_TRUE(reads("未能守住第一波"));
  EXPECT_FALSE(reads("每波奖励每日只能获得一次"));
}

TEST_F(Pavilion, WhoIsTakenElsewhereHasLeftTheFight) {
  createRoom();
  tap(start);
  tap(ok);
  pass(1.5f);
  ASSERT_TRUE(defence->inside);
  // Going into another dungeon has to end the defence on all three counts: the fight's state, its
  // panel and the room.
  send_msg_stQuerySpringMineEnter();
  pass(0.5f);
  EXPECT_FALSE(defence->inside);
  EXPECT_FALSE(isOpen("DefendMapUI"));
  EXPECT_FALSE(DefendSwordInfo->isIamInARoom());
}

TEST_F(Pavilion, ThePanelFollowsTheFight) {
  // No fight runs here. The test writes the state itself and calls defenceChanged(), so the panel
  // is checked against known numbers.
  enterMap(2740, {20, 20});
  *defence = {true, 1000, 1000, 2, 10, false, 4, 0};
  defenceChanged();
  const NodeRef bar = shown("health");
  ASSERT_TRUE(bar);
  std::string sound;
  watchSounds([&sound](const std::string& path) { sound = path; });
  waveCountsDown(2);
  // Takes the watcher away again, because it writes to a local variable of this test.
  watchSounds({});
  EXPECT_EQ(sound, "res/sound/BOSSlaixi.mp3");
  EXPECT_FALSE(reads("波怪物即将刷新")) << "a sound and a sign announce the boss";
  EXPECT_EQ(shown("warning")->opacity(), 255);
  pass(2.1f);
  EXPECT_EQ(shown("warning")->opacity(), 0);

  defence->difficulty = HELL;
  defenceChanged();
  const std::string reward = returnNumerStr(rewardsOfWave(HELL, 2)[0].itemcount);
  EXPECT_TRUE(reads(reward));
  // The lobby's choice is now NORMAL while the fight is on HELL. The reward read afterwards must
  // still be that of HELL, so the panel has to go by defence->difficulty.
  open(NORMAL);  // the player looks at rooms of another difficulty meanwhile
  findScreen("DefendSword")->close();
  defence->prizegot = true;
  defence->monsters = 0;
  defenceChanged();
  EXPECT_TRUE(reads("(今日已获取)") && reads("剩余怪物：0"));
  EXPECT_TRUE(reads(reward));
  tap(Tag("leave"));
  EXPECT_TRUE(reads("是否确定离开？"));
  pass(0.1f);
  // The fight ends while the question about leaving is open. The panel closes at once, and the
  // question must be gone too once he is on the other map, as there is nothing left to leave.
  defence->inside = false;
  defenceChanged();
  EXPECT_FALSE(isOpen("DefendMapUI"));
  enterMap(1005, {20, 20});
  pass(0.1f);
  EXPECT_FALSE(isOpen("CommonTipBox"));
}

}  // namespace
