// What has been said lately, in every channel, and how the player joins in. The window, the head-up display and the
// barrage listen and show it.
#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"

struct ItemRecord;

namespace chatTypes {
enum Channel {
  all = 0,  // a view of the window, no channel
  whispered = 1,
  nearby = 2,
  pmSys = 3,
  team = 4,
  guild = 5,
  pubSys = 6,
  world = 7,
  horn = 8,
  notice = 9,
  horse = 10,
  rightSys = 11,
  midSys = 12,
  glbSys = 13,
  hilight = 14,
  gmCmd = 15,
  screen = 16,  // crosses everybody's screen
  molongling = 18,
};
}
bool isSystemChannel(int channel);
bool isHighChannel(int channel);  // where players talk

struct ChatMessageRecord {
  int btChatType = 0;
  std::string szName;     // "" for the system
  std::string szChatMsg;  // markup
  std::int64_t dwSrcOnlyId = 0;
  int nLev = -1, btVipLv = -1;
};

struct ChatData {
  static constexpr int maxChatLen = 30;
  // By channel, oldest first. What the system says in any of its channels is in that of glbSys.
  std::map<int, std::vector<ChatMessageRecord>> msgList;
  std::map<int, int> unReadList;  // of whispers and the guild's
  int chatType = chatTypes::world;  // what the window shows
  std::string chatTarget;           // to whom the player whispers
  std::string lastTyped;            // comes back to him when the server finds him too fast
};
inline PerLogin<ChatData> chatData;

inline Event<ChatMessageRecord> chatReceived;
inline Event<> chatTooFast;  // the server has refused what the player said last

void receiveChatMsg(const ChatMessageRecord&);
void receiveSysMsg(std::string_view markup);  // said to this player alone
std::string formatMsg(const ChatMessageRecord&);
std::string chatText(int channel, std::string_view words);  // in the channel's colour

// Says what the player has typed, in the channel that the window shows unless another one is given. False: it can't be
// said, or there is nobody to whisper to.
bool sendChatMsgReq(std::string_view typed, std::optional<int> channel = {});
void sendPlayerPos();  // where the hero stands, as a link

// Words that stand for one of the hero's items in what he types: everybody gets a link to it.
std::string setItemInfoChat(const ItemRecord&);

// The colour of what the player sends across the screens, r-g-b-a.
std::string getScreenChatCl();
void setScreenChatCl(std::string_view colour);
