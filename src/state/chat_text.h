// The parts of chat texts, which are sent as markup (engine/markup.h). The client writes emotes and links into them. In texts of
// other players, any other markup is shown as plain text.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "world/path.h"

struct ItemRecord;

inline constexpr int emtCnt = 41;  // emotes, counted from 0
std::string emotePicture(int emote);
std::string formatEmt(int emote);

struct ChatPlayer {
  std::string name;
  int level = 0, vipLevel = 0;  // below 0: not known
  std::int64_t onlyId = 0;
};
// Links. screens/chat/links.cpp decides what a tap on one does.
std::string format4Player(const ChatPlayer&);
std::string format4Loc(int mapId, MapCell);
std::string format4Item(const ItemRecord&, std::int64_t owner);

inline constexpr std::string_view playerLink = "玩家", placeLink = "前往", itemLink = "道具信息";
// Any other link. `words` can hold anything, such as a name from a table.
std::string link(std::string_view action, std::string_view words, const std::string& parameter);
ChatPlayer playerIn(std::string_view linkParameter);

// Makes another player's text safe for use in markup. He chooses his words, but neither their colour nor what a link says.
// `hasColour`: the whole text keeps the colour with which it begins.
std::string heardText(std::string_view, bool hasColour = false);
