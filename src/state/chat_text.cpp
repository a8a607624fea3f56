#include "state/chat_text.h"

#include <algorithm>
#include <regex>

#include "base/colours.h"
#include "base/tables.h"
#include "base/text.h"
#include "state/items.h"

namespace {

// Colours a link, and sets another colour for the words that may follow it.
std::string coloured(std::string_view colour, std::string_view link) {
  constexpr std::string_view afterwards = "246-208-162-255";
  return markup(22, colour, link) + markup(20, afterwards, "");
}

// Whether a tag has one of the forms in which the client itself writes tags into texts.
bool isOurs(const std::string& tag) {
  static const std::regex forms[] = {
      std::regex(R"(</F0?1,(1[6-9]|2[0-4]),(\d{1,3}-){3}255,noneF/>)"),
      std::regex(R"(</Tres/img/emote/([0-9]|[1-3][0-9]|4[01])\.png,0,-6T/>)"),
      std::regex(R"(</S道具信息-\[[^-\\\n]{1,90}\]-\d{1,19}\|\d{1,19}S/>)"),
      std::regex(R"(</S前往-\[[^-\\\n]{1,90}\]-\d{1,9}\|\d{1,4}\|\d{1,4}S/>)"),
      std::regex(R"(</S玩家-([^-\\\n|]{1,90})-\d{1,19}\|-?\d{1,3}\|-?\d{1,2}\|\1S/>)"),
  };
  return std::ranges::any_of(forms, [&](const std::regex& form) { return std::regex_match(tag, form); });
}

std::string words(std::string_view text) { return StringReplace(StringReplace(plainText(text), "\n", " "), "\\n", "＼n"); }

}  // namespace

// A dash would end the link's words, so dashes in them are replaced.
std::string link(std::string_view action, std::string_view words, const std::string& parameter) {
  return "</S" + std::string(action) + "-" + StringReplace(plainText(words), "-", "－") + "-" + parameter + "S/>";
}

std::string emotePicture(int emote) { return "res/img/emote/" + std::to_string(emote) + ".png"; }
std::string formatEmt(int emote) { return "</T" + emotePicture(emote) + ",0,-6T/>"; }

std::string format4Player(const ChatPlayer& player) {
  return link(playerLink, player.name,
              std::to_string(player.onlyId) + "|" + std::to_string(player.level) + "|" + std::to_string(player.vipLevel) + "|" +
                  plainText(player.name));
}
ChatPlayer playerIn(std::string_view linkParameter) {
  const Pieces parts = Split(linkParameter, "|");
  const std::size_t numbers = parts[0].size() + parts[1].size() + parts[2].size() + 3;
  return {std::string(linkParameter.substr(std::min(numbers, linkParameter.size()))), parts[1], parts[2], parts[0].integer()};
}

std::string format4Loc(int mapId, MapCell cell) {
  const std::string x = std::to_string(cell.x), y = std::to_string(cell.y);
  const std::string name(shownName(mydb_mapinfo_tbl[mapId]["MapName"]));
  return coloured(COLOR_RICH::Green,
                  link(placeLink, "[" + name + " " + x + "," + y + "]", std::to_string(mapId) + "|" + x + "|" + y));
}

std::string format4Item(const ItemRecord& item, std::int64_t owner) {
  return coloured(itemColour(item.dwBaseID), link(itemLink, "[" + itemName(item.dwBaseID) + "]",
                                                  std::to_string(item.i64ItemID) + "|" + std::to_string(owner)));
}

std::string heardText(std::string_view text) {
  constexpr int longest = 1000;  // characters; far more than the server allows
  const std::string heard = g_LimitStrLength(text, longest);
  std::string result;
  for (std::string_view rest = heard; !rest.empty();) {
    const std::size_t tag = rest.find("</"), end = rest.find("/>", tag == rest.npos ? tag : tag + 2);
    if (end == rest.npos) return result + words(rest);
    result += words(rest.substr(0, tag));
    const std::string found(rest.substr(tag, end + 2 - tag));
    const bool ours = isOurs(found);
    result += ours ? found : words(found.substr(0, 2));
    rest.remove_prefix(tag + (ours ? found.size() : 2));
  }
  return result;
}
