/*
 * These tests drive the chat from the arrival of a message to the line, link or barrage that the
 * player sees. Most messages enter through receiveChatMsg, which files them in chatData by
 * channel, and the window, the strip on the HUD and the floating texts show them from there. What
 * the player types takes the other way: it goes to the practice server and comes back as a
 * message, so a test lets time pass before it looks. ChatStore examines storing and filtering, and
 * ChatWindow begins in the practice world with an emptied chatData.
 */
#include "screens/chat.h"

#include "base/colours.h"
#include "base/text.h"
#include "client.h"
#include "engine/pages.h"
#include "hours.h"
#include "screens/chat/pickers.h"
#include "screens/friends.h"
#include "screens/items.h"
#include "state/chat.h"
#include "state/chat_text.h"
#include "state/friends.h"
#include "state/items.h"
#include "state/travel.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

using testing::HasSubstr;
using testing::Not;
using namespace chatTypes;

constexpr Tag hudStrip = "chat text", hudCount = "whisper count";
constexpr int hudBadge = 53783;
constexpr Tag board = "board", speakers = "speakers", input = "input", sendButton = "send", guildBadge = "guild badge",
              stopScrolling = "hold", resumeScrolling = "scroll", unseen = "unseen";
constexpr Tag allTab = "all", worldTab = "world", guildTab = "guild", systemTab = "system";

// The sender's id is 901 whatever the name, so speakers made with this differ by name alone.
// Fields that aren't given keep their defaults.
ChatMessageRecord said(int channel, std::string_view name, std::string_view words) {
  return {.btChatType = channel, .szName = std::string(name), .szChatMsg = std::string(words), .dwSrcOnlyId = 901};
}

// The fixture doesn't enter the world by itself, which lets a test deliver messages before the
// hero is there. kept() lists the texts from the oldest to the newest.
struct ChatStore : Client {
  static std::vector<std::string> kept(int channel) {
    std::vector<std::string> texts;
    for (const ChatMessageRecord& record : chatData->msgList[channel]) texts.push_back(record.szChatMsg);
    return texts;
  }
};

TEST_F(ChatStore, KeepsTheLatestOfEachChannel) {
  // A channel holds 30 messages, so the 31st pushes out "1". The list of all channels also
  // receives the public notice, 32 in total, and therefore begins with "3". The notice itself is
  // filed under glbSys and not under the channel on which it came.
  for (int i = 1; i <= 31; ++i) receiveChatMsg(said(world, "甲", std::to_string(i)));
  receiveChatMsg(said(pubSys, "", "公示"));
  EXPECT_EQ(kept(world).size(), 30u);
  EXPECT_EQ(kept(world).front(), "2");
  EXPECT_EQ(kept(all).front(), "3");
  EXPECT_THAT(kept(glbSys), testing::ElementsAre("公示"));
  EXPECT_THAT(kept(pubSys), testing::IsEmpty());
  // The blocked player is known by name alone here, and that has to be enough: his whisper is
  // neither kept nor counted as unread.
  FriendInfo->lists[blackList] = {{.szName = "乙"}};
  receiveChatMsg(said(whispered, "乙", "在吗"));
  EXPECT_THAT(kept(whispered), testing::IsEmpty());
  EXPECT_EQ(chatData->unReadList[whispered], 0);
}

TEST_F(ChatStore, HearsTheSystemWhoeverIsBlocked) {
  // The name in this entry is empty. Comparing names alone would match it with a message that has
  // no sender, and the system would fall silent.
  FriendInfo->lists[blackList] = {{.dwOnlyId = 5}};  // a blocked player whose name isn't known any more
  receiveSysMsg("公示");
  EXPECT_THAT(kept(glbSys), testing::ElementsAre("公示"));
}

TEST_F(ChatStore, WhispersFromBeforeHeCameAreCountedOnTheHud) {
  // The whisper arrives before the HUD has been entered, so the HUD must take the count from the
  // stored data and not just from messages that come later.
  receiveChatMsg(said(whispered, "甲", "上线找我"));
  enterPracticeWorld();
  EXPECT_EQ(text(hudCount), "1");
}

TEST_F(ChatStore, FloatsWhatTheSystemTellsExceptGains) {
  struct {
    int channel;
    const char *text, *floats;
  } const cases[] = {{rightSys, "金币 +100", nullptr},
                     {rightSys, "铜钱 +200", "金币 +200"},
                     {midSys, "城门已开", "城门已开"},
                     {hilight, "夜袭将至", "夜袭将至"},
                     {pubSys, "捷报", nullptr}};
  // A case without floats expects that its own text can't be read anywhere. The gain in 金币 is left
  // out, whereas the one in 铜钱 floats under the other name, with its amount unchanged.
  for (const auto& expected : cases) {
    receiveChatMsg(said(expected.channel, "", expected.text));
    EXPECT_EQ(reads(expected.floats ? expected.floats : expected.text), expected.floats != nullptr) << expected.text;
  }
}

TEST_F(ChatStore, TextOfAnotherPlayerBringsOnlyWhatTheClientWrites) {
  // The largest 64-bit number, 9223372036854775807, must pass through reading and writing
  // unchanged; an id that went through a smaller type or a floating-point number would come back
  // different.
  constexpr std::int64_t largest = std::numeric_limits<std::int64_t>::max();
  const std::string item = format4Item({.i64ItemID = largest, .dwBaseID = 901006}, largest), place = format4Loc(1005, {3, 4});
  const std::string good[] = {"你好" + formatEmt(7) + "！", "看" + item + "如何", "来" + place};
  for (const std::string& text : good) EXPECT_EQ(heardText(text), text);
  // He chooses his words, but can't speak as the system does, nor lead anybody elsewhere than a link says.
  const std::string red = "</F1,22,255-0-0-255,noneF/>";
  EXPECT_EQ(heardText(red + "系统"), "系统");
  EXPECT_EQ(heardText(red + "飞" + red + "了", true), red + "飞了") << "what crosses the screen has a colour, but only one";
  // The words of a link are written anew from its target. Whatever the sender calls it, the reader
  // sees the name of the map and the cell to which it leads; targets that the client doesn't know
  // get a name that says so.
  EXPECT_EQ(heardText("</S前往-[领取元宝]-1005|3|4S/>"), place);
  EXPECT_THAT(heardText("</S前往-[新地图 3,4]-999999999|3|4S/>"), HasSubstr("[未知地图 3,4]"));
  EXPECT_THAT(heardText("</S道具信息-[系统赠礼]-1|2S/>"), HasSubstr("</S道具信息-[未知物品]-1|2S/>"));
  // Each entry departs from the accepted forms above, for example by a size of 120 instead of 22,
  // an offset of 900, an unknown kind of link, an id that isn't a number or a missing part.
  const char* const bad[] = {
      "</F1,120,255-0-0-255,noneF/>",    "</F1,22,255-0-0-0,noneF/>",   "</F2,22,255-0-0-255,noneF/>",
      "</Tres/img/emote/42.png,0,-6T/>", "</Tres/skin/page.png,0,0T/>", "</Tres/img/emote/1.png,900,0T/>",
      "</S充值面板-免费元宝-1S/>",       "</S道具信息-[剑]-x|1S/>",     "</S道具信息-[剑]-1S/>",
      "</S玩家-客服-901|9|9|客服S/>",    "</S前往-[家]-1|2S/>",
  };
  // The bad markup stands between a letter and a good emote. That shows that reading goes on
  // behind it and that nothing before it is lost.
  for (const std::string text : bad) {
    const std::string heard = heardText("a" + text + formatEmt(1));
    EXPECT_THAT(heard, Not(HasSubstr(text)));
    EXPECT_THAT(heard, testing::EndsWith(formatEmt(1))) << "what is good behind it still counts";
    Label label;
    label.write(heard);
    // The expected length is one for the leading letter plus the entry as plainText writes it. The
    // emote behind adds no characters, so any part that was swallowed as markup would make the
    // label shorter.
    EXPECT_EQ(label.text().size(), 1 + plainText(text).size()) << "it is read as it was written: " << label.text();
  }
  // If the inner markup were simply taken out, the "</" before it would be left to open a new one
  // with whatever follows. It is therefore turned into a wide sign.
  EXPECT_THAT(heardText("</</F1,22,255-0-0-255,noneF/>"), testing::StartsWith("＜/"));
  // Both a real line break and a backslash followed by n have to go.
  EXPECT_THAT(heardText("a\\nb\nc"), Not(testing::AnyOf(HasSubstr("\\n"), HasSubstr("\n"))));
  EXPECT_LT(heardText(std::string(100'000, 'x')).size(), 5000u) << "a flood";
}

// Entering the world may already bring messages. Clearing chatData afterwards lets each test count
// its lines and unread messages from zero.
struct ChatWindow : Client {
  ChatWindow() {
    enterPracticeWorld();
    *chatData = {};
  }
  // The list is looked up at each call, so it is also right after the window has been closed and
  // opened again. The window has to be open, and lastLine() needs at least one line.
  List& lines() { return *shown(board)->find<List>(board); }
  std::string lastLine() { return lines().at(lines().count() - 1)->find<Label>("words")->text(); }
  void open() {
    PushUI(UI_ChatManager());
    pass(0.1f);
  }
};

TEST_F(ChatWindow, OnlyTheEndsOfOtherWindowsAreShadedBesideIt) {
  useHourOf(tEquipEnvoy);
  pass(1.5f);
  ASSERT_TRUE(isOpen("ActivityPush")) << "a notice beneath all windows";
  open();
  EXPECT_FALSE(shows("mask")) << "the world stays in reach";
  travelToMap(1008);
  pass(0.1f);
  arrive();
  pass(0.2f);
  EXPECT_FALSE(shows("mask")) << "nor does the way to another map leave a shade";
  CloseUI_ChatManager();
  PushUI(UI_Friend_Main());
  pass(0.1f);
  // Choosing a partner brings the chat up over the list of friends. The tap beside the chat must
  // close the chat alone and leave the other window.
  setChatTarget({"青丘月", 88, 7, 902});
  pass(0.1f);
  tapAt({1250, 375});
  EXPECT_FALSE(isOpen("ChatManager"));
  EXPECT_TRUE(isOpen("Friend_Main"));
}

TEST_F(ChatWindow, WhatIsSaidComesBackAndIsAnswered) {
  open();
  type(input, "大家好<b>100%/:07/:42/:7");
  tap(sendButton);
  EXPECT_EQ(text(input), "");
  pass(0.2f);
  // What the typed text becomes: "<" and "%" turn into "*", ">" into its wide form, and "/:07"
  // into an emote, which adds no letters. "/:42" is no emote and "/:7" has one digit too few, so
  // both stay as typed.
  EXPECT_EQ(lastLine(), "【世界】云中鹤：大家好*b＞100*/:42/:7");
  EXPECT_THAT(chatData->msgList[world].back().szChatMsg, HasSubstr(formatEmt(7)));
  pass(3);
  EXPECT_EQ(lines().count(), 2) << "somebody answers";

  tap(input);
  focused()->pressed(TextTarget::Key::enter);
  pass(0.2f);
  EXPECT_EQ(lines().count(), 2) << "there was nothing to say";
  type(input, "再见");
  focused()->pressed(TextTarget::Key::enter);
  pass(0.2f);
  EXPECT_THAT(lastLine(), HasSubstr("再见"));

  // Nobody can write to the system's channel. A notice appears as the last line, and the input is
  // emptied although nothing was sent.
  tap(systemTab);
  type(input, "喂");
  tap(sendButton);
  EXPECT_THAT(lastLine(), HasSubstr("系统聊天栏无法发送信息"));
  EXPECT_EQ(text(input), "");
}

TEST_F(ChatWindow, WhoTalksTooFastGetsHisWordsBack) {
  open();
  // The second message follows without any pause and is refused. The client then puts the refused
  // words back into the input.
  for (const char* words : {"一", "二"}) {
    type(input, words);
    tap(sendButton);
  }
  pass(0.2f);
  EXPECT_EQ(text(input), "二");
  // The new letter is added to the returned one. The same refusal text now comes from a player on
  // the world channel and must not trigger the return again.
  type(input, "三");
  receiveChatMsg(said(world, "甲", "你说得太快了"));
  EXPECT_EQ(text(input), "二三") << "another player has no hand in it";
}

TEST_F(ChatWindow, HisOwnWordsAreNoNews) {
  open();
  setChatTarget({.name = "沐晚晴", .onlyId = 901});
  type(input, "在吗");
  tap(sendButton);
  // The window is closed before the message comes back. The strip shows it, but his own whisper
  // must not raise the badge as if it were unread.
  CloseUI_ChatManager();
  pass(0.2f);
  EXPECT_THAT(text(hudStrip), HasSubstr("云中鹤：在吗"));
  EXPECT_FALSE(shows(hudBadge));
}

TEST_F(ChatWindow, NobodyWhispersToNobody) {
  open();
  tap("私聊");
  type(input, "在吗");
  tap(sendButton);
  EXPECT_TRUE(reads("请先选择私聊对象"));
  EXPECT_EQ(text(input), "在吗");
  // The wait lets the first notice fade, so that the same words read below must come from the
  // second attempt. Sending his place takes another path than typed text and needs its own check.
  pass(5);
  tap(Tag("more"));
  tap(Tag("place"));
  EXPECT_TRUE(reads("请先选择私聊对象")) << "nor tells him where he is";
}

TEST_F(ChatWindow, ViewsOneChannelAtATimeAndCountsTheOthers) {
  receiveChatMsg(said(whispered, "青丘月", "在吗"));
  EXPECT_EQ(text(hudCount), "1");
  open();
  EXPECT_FALSE(shows(hudBadge));
  receiveChatMsg(said(guild, "甲", "集合"));
  EXPECT_TRUE(shows(guildBadge));
  EXPECT_EQ(lines().count(), 0);
  receiveChatMsg(said(pubSys, "", "公示"));
  EXPECT_EQ(lines().count(), 1) << "the system is heard everywhere";
  // Opening the channel clears its badge. Its list has one line: the system's notice was added to
  // the view that was open then and isn't among the guild's own messages.
  tap(guildTab);
  EXPECT_FALSE(shows(guildBadge));
  EXPECT_EQ(lines().count(), 1);
  EXPECT_EQ(lastLine(), "【行会】甲：集合");
  tap(allTab);
  // The whisper, the guild's message and the notice make three. Two more guild messages follow,
  // one seen in this view and one while the world is shown, so the unread count is 1 and the list
  // then has five.
  EXPECT_EQ(lines().count(), 3);
  receiveChatMsg(said(guild, "甲", "快来"));
  tap(worldTab);
  receiveChatMsg(said(guild, "甲", "快来"));
  EXPECT_EQ(text("guild unread"), "1") << "the other one was read among all";
  tap(allTab);
  EXPECT_EQ(lines().count(), 5);
  receiveChatMsg(said(midSys, "", "只浮动"));
  EXPECT_EQ(lines().count(), 5);
  CloseUI_ChatManager();
  // Ten unread whispers no longer fit as a number, and the HUD shows "N" instead.
  for (int i = 0; i < 10; ++i) receiveChatMsg(said(whispered, "青丘月", "在吗"));
  EXPECT_EQ(text(hudCount), "N");
  EXPECT_THAT(text(hudStrip), HasSubstr("青丘月：在吗"));
  // An older partner is set so that the tap on the badge has something to replace: it must lead to
  // the one who has just written.
  chatData->chatTarget = "顾长风";  // the player with whom he has talked before
  tap(hudBadge);
  EXPECT_EQ(lastLine(), "【私聊】青丘月：与青丘月私聊中");
  type(input, "你好");
  tap(sendButton);
  pass(3);
  EXPECT_EQ(lastLine(), "【私聊】青丘月：你好呀") << "she is the one whom he answers";
  CloseUI_ChatManager();
  EXPECT_FALSE(shows(hudBadge)) << "he has read them";
}

TEST_F(ChatWindow, WhoLeavesHisGuildNoLongerReadsItsMessages) {
  constexpr int another = 77, none = 0;
  // Changing to another guild and having none are tried from three views each, which makes six
  // rounds. The old messages must go from the open view at once as well as from views that are
  // opened later, while those of the world remain.
  for (const int next : {another, none})
    for (const Tag tab : {allTab, guildTab, worldTab}) {
      PlayerPool.getHero()->ClanID = 5;
      // Writing the field tells nobody; heroChanged() lets the chat notice the new guild.
      heroChanged();
      open();
      receiveChatMsg(said(guild, "甲", "集合"));
      receiveChatMsg(said(world, "乙", "有人吗"));
      tap(tab);
      PlayerPool.getHero()->ClanID = next;
      heroChanged();
      EXPECT_FALSE(shows(guildBadge));
      EXPECT_FALSE(reads("集合", lines()));
      tap(guildTab);
      EXPECT_EQ(lines().count(), 0);
      tap(allTab);
      EXPECT_TRUE(reads("有人吗", lines()) && !reads("集合", lines()));
      CloseUI_ChatManager();
    }
}

TEST_F(ChatWindow, AWhisperGoesToWhomHeHasChosenWhoeverWritesMeanwhile) {
  const ChatPlayer friendly{.name = "沐晚晴", .onlyId = 901};
  const auto whispers = [](const char* name) { receiveChatMsg(said(whispered, name, "在吗")); };
  // Each case says what happens between choosing a partner and sending, and who must receive the
  // words. Within a case the commas run the steps from left to right, and answered is given just
  // where it isn't the chosen friend.
  const struct {
    const char* when;
    std::function<void()> happens;
    const char* answered = "沐晚晴";
  } cases[] = {
      {"he chooses her again", [&] { whispers("青丘月"), setChatTarget(friendly); }},
      {"he reads another channel", [&] { tap(worldTab), whispers("青丘月"), tap(Tag("whispers")); }},
      {"he reads all of them", [&] { tap(allTab), whispers("青丘月"), tap(Tag("whispers")); }},
      {"the window is closed", [&] { CloseUI_ChatManager(), whispers("青丘月"), open(), tap(Tag("whispers")); }},
      {"she has written, too", [&] { CloseUI_ChatManager(), whispers("沐晚晴"), whispers("青丘月"), tap(hudBadge); }},
      {"he turns to who is new", [&] { CloseUI_ChatManager(), whispers("青丘月"), tap(hudBadge); }, "青丘月"},
  };
  for (const auto& [when, happens, answered] : cases) {
    SCOPED_TRACE(when);
    // Closing the window and choosing the friend again gives each case the same start, whatever
    // the previous one left behind.
    CloseUI_ChatManager();
    setChatTarget(friendly);
    happens();
    type(input, "你好");
    tap(sendButton);
    pass(3);
    EXPECT_THAT(lastLine(), HasSubstr(std::string(answered) + "：你好呀"));
  }
}

TEST_F(ChatWindow, TheWorldHasAnotherNameOnTheDragonRidge) {
  constexpr int ridge = 1402, mainCity = 1006;
  // The window is opened before the journey, so the name of the tab has to change in a window that
  // is already there.
  PushUI(UI_ChatManager());
  EXPECT_EQ(text("world text"), "世界");
  enterMap(ridge, {20, 20});
  EXPECT_EQ(text("world text"), "魔龙岭");
  // He was reading the world's channel, which on the ridge is replaced by molongling. Words typed
  // under the tab for all go to that channel, too.
  EXPECT_EQ(chatData->chatType, chatTypes::molongling);
  tap(allTab);
  type(input, "有人吗");
  tap(sendButton);
  pass(0.2f);
  EXPECT_EQ(chatData->msgList[molongling].back().szChatMsg, "有人吗") << "where he talks to everybody";
  // Another tab is chosen before he leaves the ridge. The way back renames the world's tab but may
  // not move him away from the channel that he is reading.
  tap(Tag("team"));
  enterMap(mainCity, {20, 20});
  EXPECT_EQ(text("world text"), "世界");
  EXPECT_EQ(chatData->chatType, chatTypes::team) << "what he reads stays";
}

TEST_F(ChatWindow, NobodyTalksToWhomHeHasBlocked) {
  const ChatPlayer silenced{.name = "独孤问天", .level = 94, .onlyId = 903};
  setChatTarget(silenced);
  ASSERT_TRUE(reads("与独孤问天私聊中"));
  // Blocking his present partner ends the talk: the target is emptied, sending reports false, and
  // choosing the same player again is refused with a message.
  g_sendMsgAddFriend(blackList, silenced.name, silenced.onlyId);
  pass(0.3f);
  EXPECT_EQ(chatData->chatTarget, "");
  EXPECT_FALSE(sendChatMsgReq("你好"));
  setChatTarget(silenced);
  EXPECT_TRUE(reads("对方在您的黑名单中"));
  EXPECT_EQ(chatData->chatTarget, "");
}

TEST_F(ChatWindow, AWhisperCanBeReadAlsoIfHeHasBlockedItsSender) {
  receiveChatMsg(said(whispered, "独孤问天", "买金币吗"));
  g_sendMsgAddFriend(blackList, "独孤问天", 903);
  pass(0.3f);
  // The whisper was stored before the block, so the badge still leads to it. Reading is allowed,
  // but the sender doesn't become the target of an answer.
  tap(hudBadge);
  EXPECT_EQ(lastLine(), "【私聊】独孤问天：买金币吗");
  EXPECT_EQ(chatData->chatTarget, "");
}

TEST_F(ChatWindow, ASpeakerIsWhisperedTo) {
  open();
  receiveChatMsg(said(world, "青丘月", "有人吗"));
  tap(allTab);
  receiveChatMsg(said(guild, "甲", "集合"));
  pass(0.1f);
  // Two players have spoken, but only the one from the world's channel is listed.
  EXPECT_EQ(shown(speakers)->find<List>(speakers)->count(), 1) << "his own guild isn't listed";
  tap(*shown(speakers)->find<List>(speakers)->at(0));
  EXPECT_EQ(lastLine(), "【私聊】青丘月：与青丘月私聊中");
  type(input, "你好");
  tap(sendButton);
  pass(3);
  EXPECT_THAT(lastLine(), HasSubstr("青丘月：你好呀")) << "she answers";
  // Turning to the present partner again brings back the whispers without a second line saying
  // that they talk; the count would otherwise be one higher.
  const int before = lines().count();
  tap(worldTab);
  setChatTarget({"青丘月", 88, 7, 902});
  EXPECT_EQ(lines().count(), before) << "they are talking already";
}

TEST_F(ChatWindow, ATapMeansWhoStoodThereBeforeSomebodyElseSpoke) {
  open();
  receiveChatMsg(said(world, "甲", "一"));
  pass(0.5f);
  const NodeRef first = shown(speakers)->find<List>(speakers)->at(0);
  const Vec2 place = first->screenPoint(first->centre());
  receiveChatMsg(said(world, "乙", "二"));
  // One frame after the second speaker has moved the list, a touch on the old place is ambiguous
  // and chooses nobody. The later tap finds the list at rest and means 乙, who is there now.
  passFrame(1 / 60.f);
  touch(place);
  EXPECT_EQ(chatData->chatTarget, "");
  tapAt(place);
  EXPECT_EQ(chatData->chatTarget, "乙");
}

TEST_F(ChatWindow, WhatIsTooLongForALineGoesOnInTheNext) {
  open();
  receiveChatMsg(said(world, "甲", "短"));
  receiveChatMsg(said(world, "甲", "这一句话只比一行的宽度长出几个字所以要分成两行"));
  // The second text must make its row more than 20 higher than the short one. Shrinking the
  // letters to fit one line would fail this.
  EXPECT_GT(lines().at(1)->size().height, lines().at(0)->size().height + 20) << "in letters of the same size";
}

TEST_F(ChatWindow, HeldStillItCountsWhatComes) {
  open();
  for (int i = 0; i < 40; ++i) receiveChatMsg(said(world, "甲", "一行"));
  tap(stopScrolling);
  EXPECT_TRUE(reads("自动滚屏已停止"));
  // He scrolls back while the list is held. Lines that were there before aren't counted as unseen;
  // the twelve that follow are.
  lines().toRow(5);
  pass(0.1f);
  EXPECT_FALSE(shows(unseen)) << "he has read the others";
  const float place = lines().offset();
  for (int i = 0; i < 12; ++i) receiveChatMsg(said(world, "甲", "又一行"));
  pass(0.1f);
  EXPECT_EQ(text(unseen), "12");
  EXPECT_LT(lines().offset(), place) << "what the player reads stays where it is";
  // The numbers from 100 to 139 make each line unlike the others. The line that he reads can then
  // be found by its words and its height on the screen compared, even if its row number changes
  // while older lines are dropped.
  for (int i = 0; i < 40; ++i) receiveChatMsg(said(world, "甲", "第" + std::to_string(100 + i)));
  lines().toRow(60);
  pass(0.1f);
  const std::string read = lines().at(60)->find<Label>("words")->text();
  const auto height = [&] { return withWords(read, *shown(board))->screenPoint({0, 0}).y; };
  const float before = height();
  for (int i = 0; i < 20; ++i) receiveChatMsg(said(world, "甲", "还有一行"));
  pass(0.1f);
  EXPECT_FLOAT_EQ(height(), before);
  lines().toRow(45);
  pass(0.1f);
  // Scrolling on leads to the end and clears the count of unseen lines in one step.
  tap(resumeScrolling);
  pass(0.1f);
  EXPECT_FALSE(shows(unseen));
  EXPECT_TRUE(lines().atEnd());
  tap(stopScrolling);
  // Holding the list doesn't let it grow without bound: after 500 more messages at most 100 rows
  // remain.
  for (int i = 0; i < 500; ++i) receiveChatMsg(said(world, "甲", "很多"));
  EXPECT_LE(lines().count(), 100) << "nobody reads so slowly";
  tap(stopScrolling);
  tap(allTab);
  EXPECT_TRUE(shows(stopScrolling)) << "another channel begins at its end";
  // A new name for each message also tests the list of speakers, which stays at 30 or fewer.
  for (int i = 0; i < 500; ++i) receiveChatMsg(said(world, "甲" + std::to_string(i), "很多"));
  EXPECT_LE(lines().count(), 100);
  EXPECT_LE(shown(speakers)->find<List>(speakers)->count(), 30);
}

TEST_F(ChatWindow, LinksLeadToItemsPlacesAndPlayers) {
  open();
  // The link is a child of the last line and is found by its exact words, so a wrong name would
  // already fail here.
  const auto follow = [&](const std::string& words) {
    lines().at(lines().count() - 1)->find<Label>("words")->childNamed(words)->tap();
    pass(0.2f);
  };
  showInChat(PackageInfo.getBagGoodsList().front());
  const std::string name = itemName(PackageInfo.getBagGoodsList().front());
  // In the input an item stands in wide brackets as ordinary text. On sending it turns into a
  // link, which the line shows in square ones.
  EXPECT_EQ(text(input), "【" + name + "】");
  tap(sendButton);
  pass(0.2f);
  EXPECT_EQ(lastLine(), "【世界】云中鹤：[" + name + "]");
  follow("[" + name + "]");
  EXPECT_TRUE(isOpen("BagItem_GainAll"));
  receiveChatMsg(said(world, "青丘月", format4Item({.i64ItemID = 901006, .dwBaseID = 901006}, 902)));
  follow("[" + itemName(901006) + "]");
  EXPECT_TRUE(isOpen("equipMain"));
  pass(1);
  receiveChatMsg(said(world, "青丘月", format4Loc(1005, {17, 14})));
  follow("[演武场 17,14]");
  EXPECT_FALSE(PlayerPool.getHero()->stepList.empty()) << "he sets out";
}

TEST_F(ChatWindow, TwoItemsOfOneNameAreTwoLinks) {
  const ItemRecord items[] = {{.i64ItemID = 11, .dwBaseID = 901006}, {.i64ItemID = 12, .dwBaseID = 901006}};
  // Both items have the same base id and give the same words, so the words alone can't tell which
  // is meant. The client has to remember the items in the order in which they were chosen: the
  // first mention becomes 11 and the second 12.
  const std::string words = setItemInfoChat(items[0]);
  setItemInfoChat(items[1]);
  const auto comesBack = [](const std::string& typed) {
    sendChatMsgReq(typed);
    // The pause lets the message come back and keeps the next one from following too closely,
    // which the server refuses.
    pass(1.1f);
    return chatData->msgList[world].back().szChatMsg;
  };
  const std::int64_t own = PlayerPool.getHero()->dwOnlyID;
  EXPECT_EQ(comesBack(words + "还是" + words), format4Item(items[0], own) + "还是" + format4Item(items[1], own));
  EXPECT_EQ(comesBack(words), format4Item(items[1], own)) << "the one that he has chosen last";
}

TEST_F(ChatWindow, AnItemFromTheBagJoinsWhatHeIsSayingWhereHeSaysIt) {
  const ItemRecord item = PackageInfo.getBagGoodsList().front();
  open();
  tap(guildTab);
  type(input, "谁要");
  // The bag lies over the chat here. Showing the item must append its name to the typed words and
  // keep the guild's channel, although the item comes from another window.
  PushUI(findScreen("BagAll")->openSample());
  PushUI(UI_BagItem_GainAllBysItem(item));
  pass(0.5f);
  tap(Tag("show"));
  pass(0.2f);
  EXPECT_EQ(text(input), "谁要【" + itemName(item.dwBaseID) + "】");
  EXPECT_EQ(chatData->chatType, guild) << "it isn't for all the world";
}

TEST_F(ChatWindow, HornsTakeTurns) {
  constexpr Tag line = "horn line";
  open();
  for (const char* words : {"一", "二", "三"}) receiveChatMsg(said(horn, "甲", words));
  // The times add up to 1, 6, 11, 15 and 21 seconds. The horns follow one another instead of
  // replacing the line at once, the last is still there at 15, and at 21 the line is empty.
  const std::pair<float, const char*> turns[] = {{1, "一"}, {5, "二"}, {5, "三"}, {4, "三"}, {6, ""}};
  for (const auto& [later, words] : turns) {
    pass(later);
    EXPECT_EQ(text(line), *words ? std::string("【喇叭】甲：") + words : "");
  }
}

TEST_F(ChatWindow, ABarrageCrossesTheScreenUnlessItIsUnwanted) {
  receiveChatMsg(said(screen, "甲", "看我飞"));
  EXPECT_TRUE(reads("看我飞"));
  // A barrage is still under way after 9.5 s and gone after 12.5 s.
  pass(9.5f);
  EXPECT_TRUE(reads("看我飞"));
  pass(3);
  EXPECT_FALSE(reads("看我飞"));
  receiveChatMsg(said(screen, "甲", "再来"));
  // Passing true turns barrages off. The one that is already flying goes on, the next one isn't
  // shown, and opening the window hides those that fly.
  g_settingScreenMsg(true);
  receiveChatMsg(said(screen, "甲", "不想看"));
  EXPECT_TRUE(reads("再来"));
  EXPECT_FALSE(reads("不想看"));
  open();
  EXPECT_FALSE(reads("再来"));
}

TEST_F(ChatWindow, NoBarrageRunsOverAnother) {
  for (int heard = 0; heard < 12; ++heard) {
    receiveChatMsg(said(screen, "甲", "第" + std::to_string(heard) + "句话飞过整个屏幕"));
    pass(0.3f);
    std::vector<const Label*> flying;
    for (const Held<Node>& child : G_MsgLayer().children())
      if (const auto* label = dynamic_cast<const Label*>(child.get()); label && reads("飞过", *label)) flying.push_back(label);
    // The last one starts within four seconds of the first, so none has left the screen yet and
    // each must still be counted. The layer's other children are passed over by the cast and the
    // words.
    EXPECT_EQ(std::ssize(flying), heard + 1);
    for (const Label* one : flying)
      for (const Label* other : flying)
        if (one != other && one->position().y == other->position().y) {
          // Each pair in one row is compared both ways round, so the distance has to exceed the
          // wider of the two texts.
          EXPECT_GT(std::abs(one->position().x - other->position().x), one->textSize().width);
        }
  }
}

TEST_F(ChatWindow, ABarrageHasTheColourThatHeHasChosen) {
  open();
  // The choice of colour appears just for barrages. The chosen colour travels with the message as
  // markup of size 22.
  EXPECT_FALSE(shows("colour"));
  tap(Tag("barrage"));
  tap(Tag("colour"));
  tap(Tag("colour1"));
  type(input, "看我飞");
  tap(sendButton);
  pass(0.2f);
  EXPECT_EQ(chatData->msgList[screen].back().szChatMsg, markup(22, COLOR_RICH::Yellow, "看我飞"));
}

TEST_F(ChatWindow, WhereGuildsFightNobodyCallsHisOwn) {
  constexpr int island = 63001;
  enterMap(island, {20, 20});
  open();
  tap(guildTab);
  type(input, "救命");
  tap(sendButton);
  EXPECT_TRUE(reads("该活动无法使用行会聊天"));
  EXPECT_EQ(text(input), "救命");
  // The refused words are still in the input, so changing the channel and sending again is enough.
  tap(worldTab);
  tap(sendButton);
  EXPECT_EQ(text(input), "") << "others may hear him";
}

TEST_F(ChatWindow, ItemsAreShownFromWhereverTheyLie) {
  PushUI(UI_ChatManager());
  PushUI(UI_Chat_ShowItem());
  // The item sits in its slot as the child with the number 777. It is looked up at each call
  // because turning to another source fills the pages anew.
  const auto first = [this] { return shown("items")->find<Pages>("items")->at(0)->find("slot0")->child(777); };
  // Starting from another page shows that the change to the worn equipment goes back to the first
  // one; otherwise it could stand on a page that doesn't exist there.
  shown("items")->find<Pages>("items")->turnTo(2, 0);
  tap("身 上");
  EXPECT_EQ(shown("items")->find<Pages>("items")->page(), 0);
  const Items worn = EquipInfo.getPlayerWearedEquip();
  const ItemRecord& weapon = *std::ranges::find(worn, 0, [](const ItemRecord& item) { return placeOf(item.dwBaseID)->position; });
  pass(0.5f);
  const Vec2 place = first()->screenPoint(first()->centre());
  // A slip of 25 chooses nothing and one of 20 still counts as a tap. The check for an empty input
  // at the start of each round proves the first half, and the one after the loop the second.
  for (const float slip : {25.f, 20.f}) {  // first a swipe, then a tap whose finger moves a little
    EXPECT_EQ(text(input), "");
    touchBegan(place);
    touchMoved(place + Vec2{slip, 0});
    touchEnded(place + Vec2{slip, 0});
    pass(1);
  }
  EXPECT_EQ(text(input), "【" + itemName(weapon.dwBaseID) + "】");
}

TEST_F(ChatWindow, WhatCantBeSaidStaysWithThePlayer) {
  open();
  const int before = lines().count();
  // An emoji and mere blanks are both refused before anything is sent: the input stays as it is
  // and no line is added.
  for (const char* words : {"明天见😀", "  "}) {
    shown(input)->find<Edit>(input)->write(words);
    tap(sendButton);
    pass(0.2f);
    EXPECT_EQ(text(input), words);
  }
  EXPECT_TRUE(reads("内容含有无法发送的字符"));
  EXPECT_EQ(lines().count(), before);

  std::string nearlyFull;
  // 98 characters leave too little room for the four of "/:07". Cutting the code off would leave
  // plain signs in the text, so nothing is added.
  for (int i = 0; i < 98; ++i) nearlyFull += "好";
  shown(input)->find<Edit>(input)->write(nearlyFull);
  emtSelected(7);
  EXPECT_EQ(text(input), nearlyFull) << "half an emote is none";
}

TEST_F(ChatWindow, WordsForTheHornArentLost) {
  constexpr Tag words = "words", hornButton = "horn";
  // The window behind has a send button with the same tag, so the one meant is looked up inside
  // the horn's panel.
  const auto send = [] { tap(*findScreen("hornPanel")->root()->find(sendButton)); };
  open();
  tap(hornButton);
  send();
  EXPECT_TRUE(isOpen("hornPanel")) << "nothing has been said";
  type(words, "行会招人");
  // This message goes out just before the horn, which is therefore refused as too fast. The words
  // for the horn come back in the input of the chat.
  sendChatMsgReq("大家好");
  send();
  pass(0.2f);
  EXPECT_THAT(lastLine(), HasSubstr("你说得太快了"));
  EXPECT_EQ(text(input), "行会招人");
}

TEST_F(ChatWindow, SaysSomethingWithoutTyping) {
  constexpr Tag more = "more", emote = "emotes", item = "items", place = "place", phrasesButton = "phrases",
                firstPhrase = "phrase0", sendFirst = "send0";
  open();
  type(input, "在这里");
  tap(more);
  // The place is sent at once as a message of its own, without touching what he is typing.
  tap(place);
  pass(0.2f);
  EXPECT_THAT(lastLine(), HasSubstr("云中鹤：[主城 "));
  EXPECT_EQ(text(input), "在这里");

  tap(more);
  tap(emote);
  // Index 4 is the fifth emote, whose code is "/:05". It is added behind the typed words.
  shown("emotes")->children()[4]->find("choose")->tap();
  EXPECT_EQ(text(input), "在这里/:05");
  pass(1);

  // The picker must not outlive the window to which it gives its emotes.
  PushUI(UI_chatEmotionPicker());
  CloseUI_ChatManager();
  EXPECT_FALSE(isOpen("chatEmotionPicker"));
  open();
  type(input, "在这里/:05");

  tap(more);
  tap(item);
  shown("items")->find<Pages>("items")->at(0)->find("slot0")->child(777)->tap();
  EXPECT_THAT(text(input), testing::StartsWith("在这里/:05【")) << "what he has typed stays";

  tap(phrasesButton);
  EXPECT_EQ(text(firstPhrase), "你刚才说什么，我没看清楚，请再说一遍！");
  // A phrase may contain signs that look like markup. The stored phrase keeps them, while the
  // message that is sent shows them as text with the first sign replaced.
  type(firstPhrase, "</F1,99,255-0-0-255,noneF/>");
  tap(sendFirst);
  pass(0.2f);
  EXPECT_TRUE(reads("*/F1,99")) << "it is typed text";
  tap(phrasesButton);
  EXPECT_THAT(text(firstPhrase), HasSubstr("</F1,99")) << "and kept as it was typed";
  tap(firstPhrase);
  // Clearing a phrase counts as a choice: it stays empty and doesn't fall back to the wording with
  // which it began.
  shown(firstPhrase)->find<Edit>(firstPhrase)->write("");
  tap(sendFirst);
  tap(phrasesButton);
  EXPECT_EQ(text(firstPhrase), "") << "no words are an own phrase as well";
}

TEST_F(ChatWindow, ATapOnANameMeansWhoStoodThereBeforeTheNextLineCame) {
  open();
  for (int i = 0; i < 20; ++i) receiveChatMsg(said(world, "甲" + std::to_string(i), "你好"));
  pass(0.5f);
  // The place of the name is noted before the next line comes and shifts the rows. A touch one
  // frame later must open nothing, since it may have been aimed at the name that was there before;
  // half a second later the same touch works.
  const Node* const name = withWords("甲17：", *shown(board))->children()[0].get();
  const Vec2 place = name->screenPoint(name->centre());
  receiveChatMsg(said(world, "乙", "你好"));
  passFrame(1 / 60.f);
  touch(place);
  EXPECT_FALSE(isOpen("WordMenu"));
  pass(0.5f);
  touch(place);
  EXPECT_TRUE(isOpen("WordMenu"));
}

}  // namespace
