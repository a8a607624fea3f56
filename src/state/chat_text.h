// What chat texts are made of. They travel as markup (engine/markup.h): the client writes emotes, colours and links
// into them, and of what another player's text brings only these come through.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "base/path.h"

struct ItemRecord;

inline constexpr int emtCnt = 41;  // emotes, counted from 0
std::string emotePicture(int emote);
std::string formatEmt(int emote);

struct ChatPlayer {
  std::string name;
  int level = 0, vipLevel = 0;  // below 0: not known
  std::int64_t onlyId = 0;
};
// Links. What a tap on one does stands in screens/chat/links.cpp.
std::string format4Player(const ChatPlayer&);
std::string format4Loc(int mapId, MapCell);
std::string format4Item(const ItemRecord&, std::int64_t owner);

inline constexpr std::string_view playerLink = "玩家", placeLink = "前往", itemLink = "道具信息";
// Any other link, whatever stands in a table's name.
std::string link(std::string_view action, std::string_view words, const std::string& parameter);
ChatPlayer playerIn(std::string_view linkParameter);

// Another player's text, for use in markup.
std::string heardText(std::string_view);
