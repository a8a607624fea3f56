// Chat: the latest messages of every channel, and sending. The chat window, the HUD and the barrage listen to chatReceived.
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
  all = 0,  // a tab of the chat window, not a channel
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
  // By channel, the oldest first. Messages of all system channels are kept under glbSys.
  std::map<int, std::vector<ChatMessageRecord>> msgList;
  std::map<int, int> unReadList;    // for whispers and the guild only
  int chatType = chatTypes::world;  // the channel that the window shows
  std::string chatTarget;           // the recipient of whispers
  std::string lastTyped;            // put back into the input field if the server refuses it
};
inline PerLogin<ChatData> chatData;

inline Event<ChatMessageRecord> chatReceived;
inline Event<> chatTooFast;  // the server has refused what the player said last

void receiveChatMsg(const ChatMessageRecord&);
void receiveSysMsg(std::string_view markup);  // shows a system message to this player only
std::string formatMsg(const ChatMessageRecord&);
std::string chatText(int channel, std::string_view words);  // in the channel's colour

// Sends what the player has typed, to the channel that the window shows unless another one is given. False: the text can't be
// sent, or there is no recipient for a whisper.
bool sendChatMsgReq(std::string_view typed, std::optional<int> channel = {});
void sendPlayerPos();  // sends a link to the place where the hero stands

// Returns words that stand for an item in the text that the player types. They are sent as a link to the item.
std::string setItemInfoChat(const ItemRecord&);

// The colour of the player's messages that cross the screens: r-g-b-a.
std::string getScreenChatCl();
void setScreenChatCl(std::string_view colour);
