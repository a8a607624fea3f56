/*
 * Plays through the friend screens and the red packets in a simulated client: a test opens a
 * screen or lets time pass, taps nodes and then compares what is shown with the state behind it,
 * such as FriendInfo, chatData and waitRedPacketList. `player` stands in for the server's side:
 * reply() sends the client a message, and on() puts another handler in place of the usual answer.
 * Messages take time to arrive, so a wait() stands between a request and the check of its outcome.
 * The red packet tests reuse the friends fixture and its practice world.
 */
#include "screens/friends.h"

#include "base/text.h"
#include "client.h"
#include "player.h"
#include "practice/people.h"
#include "proto/activities.pb.h"
#include "proto/friends.pb.h"
#include "screens/kit/word_menu.h"
#include "screens/red_packets.h"
#include "screens/start.h"
#include "screens/world.h"
#include "state/chat.h"
#include "state/chat_text.h"
#include "state/friends.h"
#include "state/red_packets.h"
#include "world/roles.h"

namespace {

// The constructor logs into the practice world, so a test starts with its four friends. list()
// looks the tag up among the shown nodes and again inside the result, without a check for null, so
// the list must be on screen.
struct FriendsTest : Client {
  FriendsTest() { enterPracticeWorld(); }
  void wait() { pass(0.2f); }
  List& list(Tag tag) { return *shown(tag)->find<List>(tag); }
};

TEST_F(FriendsTest, AreListedFilteredAndLeft) {
  PushUI(UI_Friend_Main());
  wait();
  EXPECT_EQ(text("count"), "好友:4/50");
  EXPECT_EQ(list("players").count(), 4);
  // The filter hides rows but leaves the total alone, which is why the label still says 4 while
  // the list holds fewer.
  tap("只显示在线的玩家");
  EXPECT_LT(list("players").count(), 4);
  EXPECT_EQ(text("count"), "好友:4/50") << "all of them are counted";
  tap("只显示在线的玩家");

  tap("青丘月");
  EXPECT_FALSE(shown("befriend")->touchable());
  // An empty answer without a type empties the client's friends list. The practice server still
  // keeps its four, so blocking her later leaves 4 - 1 = 3 in the count.
  friends::FriendList none;
  player->reply(none);
  wait();
  EXPECT_TRUE(shown("befriend")->touchable()) << "she has left the list meanwhile";
  tap("拉黑");
  wait();
  EXPECT_EQ(text("count"), "好友:3/50");
  tap(*withWords("黑名单", G_UILayer()));
  wait();
  EXPECT_EQ(text("count"), "黑名单:1/20");
  receiveChatMsg({.btChatType = chatTypes::world, .szName = "青丘月", .szChatMsg = "听得到吗"});
  EXPECT_FALSE(reads("听得到吗"));
  pass(0.3f);
  EXPECT_TRUE(reads("青丘月已加入黑名单"));

  // A Tag picks a node by its name, whereas a plain string given to tap() is looked for among the
  // shown words.
  tap(Tag("player"));
  tap("私聊");
  EXPECT_FALSE(isOpen("ChatManager")) << "not with her";
  EXPECT_FALSE(shown("block")->touchable()) << "she is";
  tap("删除");
  EXPECT_TRUE(reads("您是否删除此黑名单?"));
  tap("确定");
  wait();
  EXPECT_EQ(text("count"), "黑名单:0/20");
  EXPECT_FALSE(isOpen("Friend_Tag"));

  tap("我的好友");
  tap("沐晚晴");
  tap("私聊");
  EXPECT_EQ(chatData->chatTarget, "沐晚晴");
  EXPECT_TRUE(isOpen("Friend_Main")) << "he may want to write to others";
}

TEST_F(FriendsTest, AListIsEmptyOnceItIsKnownToBe) {
  // With a handler that does nothing the question for the list stays unanswered, so the client
  // can't tell an empty list from one that is still on its way and mustn't claim that nobody is
  // there.
  player->on<friends::GetFriends>([](const friends::GetFriends&) {});
  PushUI(UI_Friend_Main());
  tap("最近联系");
  wait();
  EXPECT_FALSE(reads("这里还没有人"));
  friends::FriendList none;
  // The type assigns the empty answer to the recent contacts, whose tab is open.
  none.set_bttype(recentList);
  player->reply(none);
  wait();
  EXPECT_TRUE(reads("这里还没有人") && reads("联系人:0/20"));
}

TEST_F(FriendsTest, AFullListStaysAsLongAsItIs) {
  // Everybody whispers and is added, which is more than either list holds: friends stop at 50 with
  // a message, recent contacts stay at 20.
  for (const Person* person : everybody()) {
    player->whispers(idOf(*person));
    g_sendMsgAddFriend(friendsList, person->name, idOf(*person));
  }
  PushUI(UI_Friend_Main());
  wait();
  EXPECT_EQ(text("count"), "好友:50/50");
  EXPECT_TRUE(reads("名单已满，请先移除部分玩家", G_MsgLayer()));
  tap("最近联系");
  wait();
  EXPECT_EQ(text("count"), "联系人:20/20");
}

TEST_F(FriendsTest, NewOnesAreSuggestedToTheLonelyUntilTheyHaveLooked) {
  constexpr int icon = 60938;
  // Sends a friends list of the given length. The entry is added before its id is worked out, so
  // tell(3) gives the ids 901, 902 and 903.
  const auto tell = [this](int count) {
    friends::FriendList list;
    while (list.friendlist_size() < count) list.add_friendlist()->set_dwonlyid(900 + list.friendlist_size());
    player->reply(list);
    wait();
  };
  // The four friends of the practice world are few enough for the icon. Five hide it and four
  // bring it back, but once the recommendations have been opened even three don't.
  EXPECT_TRUE(shows(icon));
  tell(5);
  EXPECT_FALSE(shows(icon));
  tell(4);
  tap(icon);
  EXPECT_TRUE(isOpen("FriendRecommend"));
  findScreen("FriendRecommend")->close();
  tell(3);
  EXPECT_FALSE(shows(icon));
}

TEST_F(FriendsTest, RequestsWaitAboveTheGlobe) {
  constexpr int icon = 51222;
  // Both practice requests have come by now. The size is asserted because the steps below rely on
  // two rows.
  pass(46);
  ASSERT_EQ(FriendInfo->FriendAddMsg.size(), 2u);
  tap(icon);
  doubleTap("agree");
  wait();
  EXPECT_EQ(list("requests").count(), 1) << "the second tap isn't meant for who has moved up";
  EXPECT_TRUE(FriendInfo->isIn(friendsList, "云中鹤影"));
  list("requests").at(0)->find("refuse")->tap();
  wait();
  EXPECT_FALSE(isOpen("Friend_Add"));
  EXPECT_FALSE(shows(icon));
  EXPECT_FALSE(FriendInfo->isIn(friendsList, "红袖添香"));

  // A single request opens as Friend_Prompt instead of the list. It leaves the queue while it is
  // shown and returns to it if the prompt goes away unanswered.
  FriendInfo->FriendAddMsg = {{.szName = "青丘月", .dwOnlyId = 902}};
  PushUI(openFriendRequests());
  EXPECT_TRUE(FriendInfo->FriendAddMsg.empty());
  shown("look")->childNamed("点击查看资料")->tap();
  wait();
  EXPECT_TRUE(isOpen("ObservePanel"));
  EXPECT_TRUE(isOpen("Friend_Prompt")) << "it still waits for an answer";
  showWorld();
  EXPECT_EQ(FriendInfo->FriendAddMsg.size(), 1u) << "also when the world takes him away";
  PushUI(openFriendRequests());
  // The same player asks again while her prompt is open. One answer has to settle both, or the
  // icon would come back for a request already dealt with.
  friends::FriendRequest again;
  again.mutable_from()->set_dwonlyid(902);
  player->reply(again);
  wait();
  tap(Tag("agree"));
  wait();
  EXPECT_TRUE(FriendInfo->FriendAddMsg.empty()) << "he has answered her";
  EXPECT_FALSE(shows(icon));

  // A new login shows that the server remembers the answers: the friendship is still there, and
  // another 46 seconds bring neither request back.
  g_LogOutGame();
  enterPracticeWorld();
  EXPECT_TRUE(FriendInfo->isIn(friendsList, "云中鹤影"));
  pass(46);
  EXPECT_TRUE(FriendInfo->FriendAddMsg.empty()) << "both have their answer";
}

TEST_F(FriendsTest, RequestsThatHeClosesAreForgottenWithoutAnAnswer) {
  int answers = 0;
  // Replaces the server's handler by a counter, so that an answer sent on closing would be
  // noticed.
  player->on<friends::AnswerRequests>([&answers](const friends::AnswerRequests&) { ++answers; });
  FriendInfo->FriendAddMsg = {{.szName = "青丘月", .dwOnlyId = 902}, {.szName = "顾长风", .dwOnlyId = 905}};
  // Writing to the queue directly informs nobody; this call makes the icon appear.
  friendRequestsChanged();
  tap(51222);
  tap(Tag("close"));
  wait();
  EXPECT_FALSE(shows(51222));
  EXPECT_TRUE(FriendInfo->FriendAddMsg.empty());
  EXPECT_EQ(answers, 0);
}

TEST_F(FriendsTest, WhoHasBecomeAFriendMeanwhileNoLongerAsks) {
  constexpr int icon = 51222;
  pass(46);
  ASSERT_TRUE(shows(icon));
  PushUI(UI_FriendRecommend());
  wait();
  // Adding all recommended players also befriends those whose requests are waiting, so their
  // requests are dropped.
  tap("一键添加");
  wait();
  EXPECT_FALSE(shows(icon));
  friends::FriendRequest again;  // he hasn't answered it
  again.mutable_from()->set_szname(utf2asc("云中鹤影"));
  player->reply(again);
  wait();
  EXPECT_FALSE(shows(icon)) << "also after the next login";

  // Puts a friend's request straight into the queue, past the check that has just ignored the
  // message.
  FriendInfo->FriendAddMsg = {{.szName = "云中鹤影", .dwOnlyId = 904}};
  PushUI(openFriendRequests());
  tap(Tag("refuse"));
  wait();
  EXPECT_FALSE(isOpen("Friend_Prompt"));
  EXPECT_TRUE(FriendInfo->isIn(friendsList, "云中鹤影")) << "he only doesn't want to be asked";
}

TEST_F(FriendsTest, AnAnswerToAllDoesntMeanWhoHasJustAsked) {
  FriendInfo->FriendAddMsg = {{.szName = "青丘月", .dwOnlyId = 902}, {.szName = "顾长风", .dwOnlyId = 905}};
  PushUI(openFriendRequests());
  pass(1);
  FriendInfo->FriendAddMsg.push_back({.szName = "一剑霜寒", .dwOnlyId = 906});
  friendRequestsChanged();
  const NodeRef all = shown("agree to all");
  // The third request has only just joined the list, so a touch on the button at this moment must
  // do nothing. After a wait the same node accepts the tap, and the newcomer is included.
  touch(all->screenPoint(all->centre()));
  wait();
  EXPECT_TRUE(isOpen("Friend_Add"));
  tap(*all);
  wait();
  EXPECT_TRUE(FriendInfo->isIn(friendsList, "一剑霜寒")) << "once he has been seen";
}

TEST_F(FriendsTest, NewOnesAreFoundByNameOrRecommended) {
  PushUI(UI_Friend_search());
  type("wanted", "无名氏");
  // Enter starts the search just as the button does further down.
  focused()->pressed(TextTarget::Key::enter);
  wait();
  EXPECT_TRUE(reads("没有找到这位玩家"));
  findScreen("Friend_search")->close();
  PushUI(UI_Friend_search());
  type("wanted", "剑");
  tap("查找");
  wait();
  EXPECT_FALSE(reads("没有找到这位玩家"));
  ASSERT_GT(list("found").count(), 1);
  tap("剑舞流年");
  tap(Tag("add"));
  wait();
  EXPECT_TRUE(FriendInfo->isIn(friendsList, "剑舞流年"));
  EXPECT_TRUE(reads("已是好友"));
  tap("查找");
  wait();
  EXPECT_FALSE(shown("add")->touchable()) << "nobody is chosen any more";

  PushUI(UI_FriendRecommend());
  wait();
  const int players = list("players").count();
  EXPECT_GT(players, 0);
  tap("一键添加");
  wait();
  // Four friends from the start and the one added above make 5, plus everyone recommended.
  // std::ssize gives a signed count to compare with an int.
  EXPECT_EQ(std::ssize(FriendInfo->lists[friendsList]), 5 + players);
}

TEST_F(FriendsTest, NobodyHasAMenuAboutHimself) {
  const std::string hero = PlayerPool.getHero()->fullname;
  // No menu for the hero's own name, for the placeholder of a vacant place, or for a player whose
  // id, the last value, is 0.
  for (const ChatPlayer& player : {ChatPlayer{hero, 85, 6, 5}, {"虚位以待", 0, 0, 5}, {"青丘月", 88, 7, 0}})
    EXPECT_FALSE(UI_PlayerStatue(player)) << player.name;
  PushUI(UI_PlayerStatue({"青丘月", 88, 7, 902}));
  EXPECT_FALSE(reads("拉黑"));
  tap("私聊");
  EXPECT_EQ(chatData->chatTarget, "青丘月");
  for (const WordChoice& choice : choicesAbout({"松下客", 84, 0, 0}))
    EXPECT_EQ(choice.able, choice.words != "查看" && choice.words != "好友" && choice.words != "拉黑")
        << choice.words << ": of him only the name is known";
}

TEST_F(FriendsTest, AStatueStandsForAPlayer) {
  // Loops over a copy, so the loop stays valid if touchevent() changes the pool.
  for (const auto& [id, role] : std::map(PlayerPool.playerList))
    if (role->crettypeid == statues->begin()->first) {
      EXPECT_EQ(role->fullname, statues->begin()->second.szName);
      role->touchevent();
    }
  // The menu needn't open at once, so time passes second by second, for twenty at most.
  for (int seconds = 0; seconds < 20 && !isOpen("WordMenu"); ++seconds) pass(1);
  tap("私聊");
  EXPECT_EQ(chatData->chatTarget, statues->begin()->second.szName);
}

struct RedPackets : FriendsTest {};

TEST_F(RedPackets, AreOpenedAndTellWhoWasLuckiest) {
  constexpr int icon = 18413;
  pass(76);
  tap(icon);
  EXPECT_FALSE(shows(icon));
  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold;
  tap("開");
  wait();
  const std::int64_t won = PlayerPool.getHero()->dwZhuGold - ingots;
  EXPECT_GT(won, 0);
  EXPECT_EQ(text("amount"), std::to_string(won));
  // Asks for the same packet again: the answer repeats the sum already won, and the ingots must
  // not grow a second time.
  Send_Msg_28_21(1);
  wait();
  EXPECT_TRUE(reads("你领到了" + std::to_string(won) + "元宝"));
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots + won) << "once is enough";
  pass(20);
  tap("领取详情");
  wait();
  EXPECT_EQ(list("claims").count(), 5);
  EXPECT_TRUE(reads("已领完"));
  EXPECT_TRUE(reads("手气最佳"));
}

TEST_F(RedPackets, NothingIsLeftForWhoHesitates) {
  std::vector<int> results;
  const Listening opened = redPacketOpened.listen([&](const RedPacketOpenResult& result) { results.push_back(result.errorid); });
  pass(96);
  Send_Msg_28_21(1);
  wait();
  // Comparing the whole vector also proves that there was exactly one result.
  EXPECT_EQ(results, std::vector<int>{RedPacketOpenResult::allGone});
}

TEST_F(RedPackets, CloseOnceTheyAreGone) {
  activities::RedPacketNotice gone;
  gone.set_onlyid(99);
  player->reply(gone);
  wait();
  PushUI(openRedPacket());
  tap("開");
  wait();
  EXPECT_FALSE(isOpen("RedPacket"));
}

TEST_F(RedPackets, OfEqualClaimsTheQuickerIsTheLuckiest) {
  // 丙 and 丁 both got 9, but 丙 was earlier and moves to the top; the others keep their order. The
  // sum shown is 5 + 9 + 9 = 23, and three claims of three mean that nothing is left.
  redPacketLogTold(RedPacketOpenLog{{"甲"}, 1000, 3, {{{"乙"}, 5}, {{"丙"}, 9}, {{"丁"}, 9}}});
  const auto row = [&](int index) { return list("claims").at(index)->find<Label>("sender")->text(); };
  EXPECT_EQ(row(0) + row(1) + row(2), "丙乙丁");
  EXPECT_TRUE(reads("已领取3个，23元宝"));
  EXPECT_TRUE(reads("已领完"));
}

TEST_F(RedPackets, MuchIsWrittenAsLargeAsLittle) {
  // Announces a result directly, without a server, and measures the label: six digits must be as
  // tall as one.
  const auto height = [this](int value) {
    redPacketOpened({.value = value});
    return shown("amount")->size().height;
  };
  EXPECT_EQ(height(123456), height(5));
}

TEST_F(RedPackets, WaitForTwentySeconds) {
  pass(76);
  // Repeats the id of the waiting packet, then announces one for a different clan id. Neither may
  // lengthen the list.
  activities::RedPacketNotice again;
  again.set_onlyid(waitRedPacketList->front().onlyid);
  player->reply(again);
  activities::RedPacketNotice ofOthers;
  ofOthers.set_onlyid(700);
  ofOthers.set_clanid(PlayerPool.getHero()->ClanID + 1);
  player->reply(ofOthers);
  wait();
  EXPECT_EQ(waitRedPacketList->size(), 1u) << "told twice, it is one, and another guild's isn't for him";
  pass(20);
  EXPECT_FALSE(openRedPacket());
  EXPECT_FALSE(shows(18413));
}

TEST_F(RedPackets, AnAnswerThatWasGivenUpIsntTakenForTheNextOnes) {
  player->on<activities::OpenRedPacket>([](const activities::OpenRedPacket&) {});
  const auto tell = [this](std::int64_t id, int value) {
    activities::RedPacketOpenResult result;
    result.set_onlyid(id);
    result.set_value(value);
    player->reply(result);
    wait();
  };
  *waitRedPacketList = {{.onlyid = 71, .time = runTime()}, {.onlyid = 72, .time = runTime()}};
  // Opening takes packet 71 off the list, and while it is open a second call yields nothing, so 72
  // stays behind.
  PushUI(openRedPacket());
  EXPECT_FALSE(openRedPacket());
  EXPECT_EQ(waitRedPacketList->size(), 1u) << "one after the other";
  tap("開");
  // After six seconds without an answer the window can be closed. The late answer for 71 must then
  // leave the window of 72 open; results are matched by id.
  pass(6);
  tap(Tag("close"));
  PushUI(openRedPacket());
  tap("開");
  tell(71, 111);
  EXPECT_TRUE(isOpen("RedPacket"));
  tell(72, 222);
  EXPECT_FALSE(isOpen("RedPacket"));
  EXPECT_EQ(text("amount"), "222");
}

}  // namespace
