// The chat window. It shows one channel at a time, the players who have spoken there, and the message that the player is typing.
#include <algorithm>
#include <deque>
#include <ranges>

#include "base/covered.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/edit.h"
#include "engine/sight.h"
#include "screens/chat.h"
#include "screens/chat/barrage.h"
#include "screens/chat/pickers.h"
#include "screens/hud.h"
#include "screens/kit/occupant.h"
#include "screens/kit/text_row.h"
#include "state/chat.h"
#include "state/chat_text.h"
#include "state/dragon_ridge.h"
#include "state/friends.h"
#include "state/guild.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

struct Tab {
  Tag button, caption;
  const char* name;
  int channel;
};
constexpr Tab tabs[] = {
    {"all", "all text", "全部", chatTypes::all},          {"world", "world text", "世界", chatTypes::world},
    {"guild", "guild text", "行会", chatTypes::guild},    {"whispers", "whispers text", "私聊", chatTypes::whispered},
    {"system", "system text", "系统", chatTypes::glbSys}, {"barrage", "barrage text", "弹幕", chatTypes::screen},
    {"nearby", "nearby text", "附近", chatTypes::nearby}, {"team", "team text", "组队", chatTypes::team},
};
// Returns the channel of a tab. On the dragon ridge the world's tab shows the channel of the ridge.
int channelOf(const Tab& tab) {
  return tab.channel == chatTypes::world && isOnDragonRidge() ? int(chatTypes::molongling) : tab.channel;
}

struct Badge {
  int channel;
  Tag badge, count;
};
constexpr Badge badges[] = {{chatTypes::whispered, "whisper badge", "whispers unread"},
                            {chatTypes::guild, "guild badge", "guild unread"}};

std::string countText(int count) { return count >= 10 ? "N" : std::to_string(count); }

void whisperTo(const ChatMessageRecord& speaker) {
  setChatTarget({speaker.szName, speaker.nLev, speaker.btVipLv, speaker.dwSrcOnlyId});
}

std::string talkingTo(const std::string& name) { return "与" + plainText(name) + "私聊中"; }

class SpeakerRow : public Row<ChatMessageRecord> {
 public:
  SpeakerRow() : Row("聊天2") {
    onTap("speaker", [this] { whisperTo(entry()); });
  }
  void draw(const ChatMessageRecord& speaker) override {
    occupant.is(speaker.szName, root());
    const bool isTarget = speaker.szName == chatData->chatTarget;
    widget<Image>("speaker")->wear(isTarget ? "row.on" : "row.off");
    write("name", plainText(speaker.szName));
  }

 private:
  Occupant occupant;
};

class ChatManager : public Page {
 public:
  ChatManager() : Page("聊天") {
    for (const Tab& tab : tabs)
      onTap(tab.button, [this, &tab] {
        turnElsewhere();
        view(channelOf(tab));
      });
    write("send text", "发 送");
    onTap("send", [this] { sendTyped(); });
    widget<Edit>("input")->onEnter([this] { sendTyped(); });
    onTap("emotes", [] { PushUI(UI_chatEmotionPicker()); });
    onTap("phrases", [] { PushUI(UI_QuickChatPicker()); });
    onTap("more", [] { PushUI(UI_ChatNewQuicker()); });
    onTap("colour", [] { PushUI(UI_chatClsPicker()); });
    onTap("horn", [] { PushUI(UI_hornPanel()); });
    onTap("hold", [this] {
      PushMsg("自动滚屏已停止");
      hold(true);
    });
    onTap("scroll", [this] {
      PushMsg("自动滚屏已开启");
      hold(false);
    });
    for (const Tag way : {Tag("close"), Tag("mask")}) onTap(way, Sound::close, [this] { close(); });
    widget<List>("board")->onScroll([this] { countUnseen(); });

    listen(chatReceived, [this](const ChatMessageRecord& record) { add(record); });
    listen(friendsChanged, [this] { update(); });  // the player may have blocked the one he talks to
    listen(guildParted, [this] {                   // the guild's messages are gone
      hide({"guild badge"});
      if (shown == chatTypes::guild || shown == chatTypes::all) view(std::exchange(shown, nothing));
    });
    listen(chatTooFast, [this] {
      if (widget<Edit>("input")->text().empty()) type(chatData->lastTyped);
    });
    every(0.1, [this] {
      shade();
      turnHornLine();
    });
    if (g_RefreshScreenMsg()) clearBarrage();
    g_setPrivateChatNum(0);
    listen(mapChanged, [this] { arrive(); });
    arrive();
    shade();
  }

  void view(int channel) {
    if (!changeTo(shown, channel)) return;
    chatData->chatType = channel;
    for (const Tab& tab : tabs) widget<Image>(tab.button)->wear(channelOf(tab) == channel ? "tab.side.on" : "tab.side.off");
    for (const Badge& badge : badges) {
      if (channel != chatTypes::all && channel != badge.channel) continue;
      chatData->unReadList[badge.channel] = 0;
      hide({badge.badge});
    }
    showIf(channel == chatTypes::screen, "colour");
    mute();
    hold(false);
    widget<List>("board")->clear();
    heard.clear();
    list("speakers")->toStart();
    for (const ChatMessageRecord& record : chatData->msgList[channel]) append(record);
    update();
    widget<List>("board")->toEnd();
  }

  void update() override {
    list("speakers").renew<SpeakerRow>(heard);
    const bool whispers = shown == chatTypes::whispered && !chatData->chatTarget.empty();
    widget<Edit>("input")->setHint(whispers ? talkingTo(chatData->chatTarget) : "点击输入框输入你想说的话");
  }

  const std::string& typed() const { return widget<Edit>("input")->text(); }
  void type(std::string_view text) { widget<Edit>("input")->write(text); }

  // Appends a word to the typed text, unless the field has no room for the whole word.
  void add(const std::string& word) {
    const std::string before = widget<Edit>("input")->text(), wanted = before + word;
    type(wanted);
    if (widget<Edit>("input")->text() != wanted) type(before);
  }

 private:
  // Called on each map, because the channels depend on it. The hero may change the map while the window is open.
  void arrive() {
    for (const Tab& tab : tabs) {
      const int channel = channelOf(tab);
      write(tab.caption, channel == chatTypes::molongling ? "魔龙岭" : tab.name);
      const bool isShown = shown == chatTypes::world || shown == chatTypes::molongling;
      if (tab.channel == chatTypes::world && (shown == nothing || isShown)) view(channel);
    }
    mute();
  }

  // The world beside the window can still be seen and tapped. If another window is there instead, it is shaded.
  void shade() {
    constexpr Rect beside{976, 0, 358, 750};
    showIf(isCoveredUnder(root(), beside), "mask");
  }

  void mute() {
    const int mark = Map_GetNowMapData().nSpecialMark;
    muted = shown == chatTypes::guild && (mark == MapMark::killingFields || mark == MapMark::martialContest);
    (muted ? FUN_Shader_HD : FUN_Shader_Close)(widget("send"));
  }

  void closed() override {
    chatData->chatType = chatTypes::world;
    closePickers();
    g_setPrivateChatNum(chatData->unReadList[chatTypes::whispered]);
  }

  void add(const ChatMessageRecord& record) {
    if (record.btChatType == chatTypes::horn) hornLines.push_back(formatMsg(record));
    for (const Badge& badge : badges) {
      const int unread = chatData->unReadList[badge.channel];
      if (record.btChatType != badge.channel || unread == 0) continue;
      write(badge.count, countText(unread));
      show({badge.badge});
    }
    if (shown != chatTypes::all && shown != record.btChatType && !isSystemChannel(record.btChatType)) return;
    append(record);
    if (!held) {
      widget<List>("board")->toEnd();
      comesIntoSight(*widget("board"));  // ignores a tap that was meant for the line that stood there before
    }
    countUnseen();
    update();
  }

  // Adds a line and removes the oldest ones above `most`. While the board is held still, nothing is removed until there are
  // mostHeld lines: by then the player isn't reading any more.
  void append(const ChatMessageRecord& record) {
    if (record.btChatType == chatTypes::midSys) return;
    constexpr int most = 100, mostHeld = 500;
    const Ref<List> lines = widget<List>("board");
    lines->append(textRow("聊天1", formatMsg(record)));
    if (lines->count() > mostHeld) hold(false);
    while (!held && lines->count() > most) lines->removeAt(0);
    remember(record);
  }

  // Keeps the players who have spoken in this channel, the latest newcomer first.
  void remember(const ChatMessageRecord& record) {
    constexpr std::size_t most = 30;
    if (record.szName.empty() || record.btChatType == chatTypes::guild || record.szName == PlayerPool.getHero()->fullname) return;
    const auto known = std::ranges::find(heard, record.szName, &ChatMessageRecord::szName);
    if (known != heard.end()) *known = record;
    else heard.insert(heard.begin(), record);
    if (heard.size() > most) heard.pop_back();
  }

  // Holds the board still while the player reads.
  void hold(bool still) {
    held = still;
    seen = widget<List>("board")->count();
    showIf(!held, "hold");
    showIf(held, "scroll");
    if (!held) widget<List>("board")->toEnd();
    countUnseen();
  }

  // Shows the number of lines that have come while the board is held still, and that the player hasn't scrolled to.
  void countUnseen() {
    const Ref<List> lines = widget<List>("board");
    int unseen = 0;
    while (held && seen + unseen < lines->count() && !lines->at(lines->count() - 1 - unseen)->onScreen()) ++unseen;
    seen = lines->count() - unseen;
    write("unseen", std::to_string(unseen));
    showIf(unseen > 0, "unseen badge");
  }

  // Shows the next message that was sent with a horn. Each one stays for ten seconds, or for five if others are waiting.
  void turnHornLine() {
    const double shownFor = runTime() - hornLineSince;
    if (shownFor < (hornLines.empty() ? 10 : 5)) return;
    write("horn line", hornLines.empty() ? "" : hornLines.front());
    if (hornLines.empty()) return;
    hornLines.pop_front();
    hornLineSince = runTime();
  }

  void sendTyped() {
    if (muted) return PushMsg("该活动无法使用行会聊天");
    const std::string words = widget<Edit>("input")->text();
    if (!sendChatMsgReq(words)) return;  // the previous message may still be refused, and then comes back
    chatData->lastTyped = words;
    type("");
  }

  static constexpr int nothing = -1;
  int shown = nothing;
  bool held = false;
  int seen = 0;        // the number of lines up to the last one that has been in view
  bool muted = false;  // the channel is that of the guild, which is closed on the maps of two contests
  std::vector<ChatMessageRecord> heard;
  std::deque<std::string> hornLines;  // waiting to be shown
  double hornLineSince = -10;
};

Slot<ChatManager> window;

// Brings the window above all others. If something covers it, it opens anew, so the channel and the typed text are restored.
void bringUp() {
  const bool talks = static_cast<bool>(window);
  const int channel = chatData->chatType;
  const std::string typed = talks ? window->typed() : "";
  PushUI(UI_ChatManager());
  if (!talks) return;
  window->view(channel);
  window->type(typed);
}

// While the window is closed, the HUD shows the number of unread whispers.
const Listening whispers = chatReceived.listen([](const ChatMessageRecord& record) {
  if (!window && record.btChatType == chatTypes::whispered) g_setPrivateChatNum(chatData->unReadList[chatTypes::whispered]);
});

}  // namespace

NodeRef UI_ChatManager() { return window.open(); }
void CloseUI_ChatManager() { window.close(); }
NodeRef GetChatMainNode() { return window.root(); }

void setChatTarget(const ChatPlayer& player) {
  if (FriendInfo->isIn(blackList, player.name)) return PushMsg("对方在您的黑名单中");
  bringUp();
  if (changeTo(chatData->chatTarget, player.name))
    receiveChatMsg({.btChatType = chatTypes::whispered,
                    .szName = player.name,
                    .szChatMsg = talkingTo(player.name),
                    .dwSrcOnlyId = player.onlyId,
                    .nLev = player.level,
                    .btVipLv = player.vipLevel});
  window->view(chatTypes::whispered);
  window.update();
}

// The player will want to answer a new whisper, so its sender becomes the target, unless the present target has written as well.
// Whom he has blocked since, he doesn't answer.
void openWhispers() {
  const std::string& hero = PlayerPool.getHero()->fullname;
  auto unread = chatData->msgList[chatTypes::whispered] | std::views::reverse |
                std::views::filter([&](const ChatMessageRecord& whisper) { return whisper.szName != hero; }) |
                std::views::take(chatData->unReadList[chatTypes::whispered]) |
                std::views::filter([](const ChatMessageRecord& whisper) { return !FriendInfo->isIn(blackList, whisper.szName); });
  const bool isNews = std::ranges::find(unread, chatData->chatTarget, &ChatMessageRecord::szName) == unread.end();
  if (isNews && !unread.empty()) return whisperTo(unread.front());
  bringUp();
  window->view(chatTypes::whispered);
}

void emtSelected(int emote) {
  if (window) window->add((emote < 10 ? "/:0" : "/:") + std::to_string(emote));
}

void showInChat(const ItemRecord& item) {
  bringUp();
  InitUI_ChatManager_INPUTBOX(setItemInfoChat(item));
}

bool InitUI_ChatManager_INPUTBOX(std::string_view text) {
  if (window) window->add(std::string(text));
  return static_cast<bool>(window);
}
