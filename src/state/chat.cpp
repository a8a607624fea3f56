#include "state/chat.h"

#include <algorithm>
#include <charconv>

#include "base/colours.h"
#include "base/local_data.h"
#include "base/messages.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "proto/logic.pb.h"
#include "state/chat_text.h"
#include "state/dragon_ridge.h"
#include "state/friends.h"
#include "state/guild.h"
#include "state/items.h"
#include "state/per_sign_in.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

using namespace chatTypes;

constexpr std::string_view plainColour = "228-216-200-255", systemColour = "229-58-4-255";
enum Group { other, high, ofSystem };
struct ChannelLook {
  int channel;
  std::string_view name, colour = plainColour;
  Group group = other;
};
constexpr ChannelLook looks[] = {
    {whispered, "【私聊】", "242-29-255-255", high},
    {nearby, "【附近】", plainColour, high},
    {pmSys, "【系统】", systemColour, ofSystem},
    {team, "【队伍】", "21-211-52-255", high},
    {guild, "【行会】", "50-191-249-255", high},
    {pubSys, "【系统】", systemColour, ofSystem},
    {world, "【世界】", "221-169-64-255", high},
    {horn, "【喇叭】", "221-169-64-255"},
    {notice, "【公告】", "241-116-04-255"},
    {horse, "【跑马灯】"},
    {rightSys, "【系统】", systemColour, ofSystem},
    {midSys, "【系统】", systemColour, ofSystem},
    {glbSys, "【系统】", systemColour, ofSystem},
    {hilight, "【系统】"},
    {gmCmd, "【GM】"},
    {screen, "【弹幕】", "12-217-149-255"},
    {molongling, "【魔龙岭】", plainColour, high},
};
const ChannelLook& lookOf(int channel) {
  static constexpr ChannelLook unknown{0, " "};
  const auto found = std::ranges::find(looks, channel, &ChannelLook::channel);
  return found == std::end(looks) ? unknown : *found;
}

void keep(int channel, const ChatMessageRecord& record) {
  std::vector<ChatMessageRecord>& list = chatData->msgList[channel];
  list.push_back(record);
  if (list.size() > ChatData::maxChatLen) list.erase(list.begin());
}

// Gains of money, experience and so on are shown elsewhere, so they don't float as well.
void floatUp(const ChatMessageRecord& record) {
  if (record.btChatType == hilight) pushNews(record.szChatMsg);
  if (record.btChatType != rightSys && record.btChatType != midSys) return;
  constexpr std::string_view gains[] = {"金币", "元宝", "经验", "魂魄", "功勋"};
  const Cell first = Split(record.szChatMsg, " ")[0];
  if (std::ranges::find(gains, first.text()) == std::end(gains)) pushNews(StringReplace(record.szChatMsg, "铜钱", "金币"));
}

// The words that stand for items in typed text, and the links of all items that the player has chosen under these words.
PerLogin<std::map<std::string, std::vector<std::string>>> itemsInfoData;

// If the text contains the same words several times, they stand for the items that were chosen last, in this order.
void linkItems(std::string& text, const std::string& words, const std::vector<std::string>& links) {
  auto link = links.rbegin();
  for (std::size_t found; (found = text.rfind(words)) != text.npos;) {
    text.replace(found, words.size(), *link);
    if (std::next(link) != links.rend()) ++link;
  }
}

// "/:07" is the emote 7.
std::string withEmotes(std::string_view text) {
  std::string result;
  for (std::size_t code; (code = text.find("/:")) != text.npos;) {
    int emote = emtCnt + 1;
    const std::string_view digits = text.substr(code + 2, 2);
    const bool isCode = digits.size() == 2 && std::from_chars(digits.data(), digits.data() + 2, emote).ptr == digits.data() + 2 &&
                        emote >= 0 && emote <= emtCnt;
    result.append(text.substr(0, code)).append(isCode ? formatEmt(emote) : "/:");
    text.remove_prefix(code + (isCode ? 4 : 2));
  }
  return result.append(text);
}

std::string filtStr4Srv(std::string_view typed) {
  std::string text(typed);
  std::ranges::replace_if(text, [](char c) { return c == '%' || c == '^' || c == '<'; }, '*');
  text = withEmotes(text);
  for (const auto& [words, links] : *itemsInfoData) linkItems(text, words, links);
  return text;
}

bool say(std::string text, std::optional<int> wanted) {
  const int view = chatData->chatType;
  const int channel = wanted ? *wanted : view != all ? view : isOnDragonRidge() ? molongling : world;
  if (channel == whispered && chatData->chatTarget.empty()) {
    PushMsg("请先选择私聊对象");
    return false;
  }
  chatData->lastTyped.clear();  // if this text was typed, the window sets it again
  if (channel == glbSys) {
    receiveSysMsg("系统聊天栏无法发送信息");
    return true;
  }
  if (channel == screen) text = markup(22, getScreenChatCl(), text);
  logic::stCretChat request;
  request.set_btchattype(channel);
  request.set_sztargetname(utf2asc(chatData->chatTarget));
  request.set_szchatmsg(utf2asc(text));
  send(request);
  return true;
}

// Only the system's messages can contain any markup.
const On<logic::ChatMessage> told{[](const logic::ChatMessage& told) {
  answerCame(0);  // a chat message isn't the answer to a page's request
  const std::string text = asc2utf(told.szchatmsg());
  const bool fromPlayer = !told.szname().empty();
  receiveChatMsg({.btChatType = told.btchattype(),
                  .szName = asc2utf(told.szname()),
                  .szChatMsg = fromPlayer ? heardText(text, told.btchattype() == screen) : text,
                  .dwSrcOnlyId = told.dwsrconlyid(),
                  .nLev = told.nlev(),
                  .btVipLv = told.btviplv()});
}};

// Messages are kept over a lost connection or a match on another server, so that the player can still read them.
struct Kept {
  std::string character;
  ChatData said;
};
PerSignIn<std::optional<Kept>> kept;
const Listening leaves = serverChanges.listen([] {
  if (chatData->msgList.empty()) return;
  *kept = {LOGIN_DATA.szName, *chatData};
  (*kept)->said.chatType = world;  // the chat window closes, and later opens with this channel
});
const Listening comesBack = worldOpen.listen([] {
  if (*kept && (*kept)->character == LOGIN_DATA.szName) *chatData = (*kept)->said;
});
const Listening isBack = worldEntered.listen([] { kept->reset(); });  // not earlier, since the connection may get lost again

// The player would never see the answers of somebody whom he has blocked.
const Listening blocks = friendsChanged.listen([] {
  if (FriendInfo->isIn(blackList, chatData->chatTarget)) chatData->chatTarget.clear();
});

const Listening leavesGuild = guildParted.listen([] {  // its messages don't belong among those of the next guild
  for (const int tab : {int(guild), int(all)})
    std::erase_if(chatData->msgList[tab], [](const ChatMessageRecord& said) { return said.btChatType == guild; });
  chatData->unReadList[guild] = 0;
});

constexpr const char* barrageColour = "barrageColour";

}  // namespace

bool isSystemChannel(int channel) { return lookOf(channel).group == ofSystem; }
bool isHighChannel(int channel) { return lookOf(channel).group == high; }

void receiveChatMsg(const ChatMessageRecord& record) {
  if (!record.szName.empty() && FriendInfo->isIn(blackList, record.szName)) return;
  const int channel = record.btChatType;
  keep(all, record);
  keep(isSystemChannel(channel) ? int(glbSys) : channel, record);
  const bool isCounted = (channel == whispered || channel == guild) && record.szName != PlayerPool.getHero()->fullname;
  if (isCounted && chatData->chatType != all && chatData->chatType != channel) ++chatData->unReadList[channel];
  chatReceived(record);
  floatUp(record);
  if (record.szName.empty() && record.szChatMsg.find("你说得太快了") != std::string::npos) chatTooFast();
}

void receiveSysMsg(std::string_view markup) { receiveChatMsg({.btChatType = pmSys, .szChatMsg = std::string(markup)}); }

std::string chatText(int channel, std::string_view words) { return markup(22, lookOf(channel).colour, words); }

std::string formatMsg(const ChatMessageRecord& record) {
  const int channel = record.btChatType;
  std::string line = chatText(channel, lookOf(channel).name);
  if (!record.szName.empty()) line += format4Player({record.szName, record.nLev, record.btVipLv, record.dwSrcOnlyId}) + "：";
  const bool isColoured = channel == horn || isSystemChannel(channel);
  return line + markup(22, isColoured ? lookOf(channel).colour : plainColour, record.szChatMsg);
}

bool sendChatMsgReq(std::string_view typed, std::optional<int> channel) {
  if (typed.find_first_not_of(' ') == typed.npos) return false;
  // The server's code page lacks emojis, for example. They would reach the other players as "?".
  if (asc2utf(utf2asc(typed)) != typed) {
    PushMsg("内容含有无法发送的字符，请修改后再发送");
    return false;
  }
  return say(filtStr4Srv(typed), channel);
}

void sendPlayerPos() { say(format4Loc(Map_GetNowMapData().MapID, PlayerPool.getHero()->logicPos), {}); }

std::string setItemInfoChat(const ItemRecord& item) {
  const std::string words = "【" + itemName(item.dwBaseID) + "】";
  (*itemsInfoData)[words].push_back(format4Item(item, PlayerPool.getHero()->dwOnlyID));
  return words;
}

std::string getScreenChatCl() {
  const std::string chosen = Load_Local_Data(0, barrageColour);
  return chosen.empty() ? std::string(COLOR_RICH::White) : chosen;
}
void setScreenChatCl(std::string_view colour) { Save_Local_Data(0, barrageColour, colour); }
