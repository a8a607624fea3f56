#include "state/chat_text.h"

#include <map>
#include <optional>
#include <regex>

#include "base/colours.h"
#include "base/tables.h"
#include "base/text.h"
#include "engine/from_files.h"
#include "state/items.h"

namespace {

// Colours a link, and sets another colour for the words that may follow it.
std::string coloured(std::string_view colour, std::string_view link) {
  constexpr std::string_view afterwards = "246-208-162-255";
  return markup(22, colour, link) + markup(20, afterwards, "");
}

// A dash would end the link's words, so dashes in them are replaced.
std::string linkWords(std::string_view words) { return StringReplace(plainText(words), "-", "－"); }

const std::regex& colourTag() {
  static const std::regex form(R"(</F0?1,(1[6-9]|2[0-4]),(\d{1,3}-){3}255,noneF/>)");
  return form;
}

// Returns the row of the item whose links have these words; 0: none.
int itemCalled(const std::string& name) {
  static FromFiles rows(+[] {
    std::map<std::string, int> rows;
    for (const TableRow item : mydb_item_base_tbl) rows.try_emplace(linkWords(itemName(item.key())), item.key());
    return rows;
  });
  const auto found = rows->find(name);
  return found == rows->end() ? 0 : found->second;
}

// Writes a tag of another player's text anew, so that he can choose neither the words of a link nor a colour, and can't speak as
// the system does. Returns nothing if the tag hasn't one of the forms in which the client itself writes tags.
std::optional<std::string> heardTag(const std::string& tag) {
  static const std::regex emote(R"(</Tres/img/emote/([0-9]|[1-3][0-9]|4[01])\.png,0,-6T/>)"),
      item(R"(</S道具信息-\[([^-\\\n]{1,90})\]-(\d{1,19}\|\d{1,19})S/>)"),
      place(R"(</S前往-\[[^-\\\n]{1,90}\]-(\d{1,9})\|(\d{1,4})\|(\d{1,4})S/>)");
  std::smatch parts;
  if (std::regex_match(tag, colourTag())) return "";  // each link brings its own
  if (std::regex_match(tag, emote)) return tag;
  if (std::regex_match(tag, parts, place)) return format4Loc(Cell(parts.str(1)), {Cell(parts.str(2)), Cell(parts.str(3))});
  if (!std::regex_match(tag, parts, item)) return {};
  const int row = itemCalled(parts.str(1));
  return coloured(itemColour(row), link(itemLink, row ? "[" + parts.str(1) + "]" : "[未知物品]", parts.str(2)));
}

std::string words(std::string_view text) { return StringReplace(StringReplace(plainText(text), "\n", " "), "\\n", "＼n"); }

}  // namespace

std::string link(std::string_view action, std::string_view words, const std::string& parameter) {
  return "</S" + std::string(action) + "-" + linkWords(words) + "-" + parameter + "S/>";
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
  const TableRow map = mydb_mapinfo_tbl[mapId];
  const std::string name(map ? shownName(map["MapName"]) : "未知地图");  // newer than this client's tables
  return coloured(COLOR_RICH::Green,
                  link(placeLink, "[" + name + " " + x + "," + y + "]", std::to_string(mapId) + "|" + x + "|" + y));
}

std::string format4Item(const ItemRecord& item, std::int64_t owner) {
  return coloured(itemColour(item.dwBaseID), link(itemLink, "[" + itemName(item.dwBaseID) + "]",
                                                  std::to_string(item.i64ItemID) + "|" + std::to_string(owner)));
}

std::string heardText(std::string_view text, bool hasColour) {
  constexpr int longest = 1000;  // characters; far more than the server allows
  const std::string heard = g_LimitStrLength(text, longest);
  std::smatch colour;
  const bool begins = hasColour && std::regex_search(heard, colour, colourTag(), std::regex_constants::match_continuous);
  std::string result = begins ? colour.str() : "";
  for (std::string_view rest = heard; !rest.empty();) {
    const std::size_t tag = rest.find("</"), end = rest.find("/>", tag == rest.npos ? tag : tag + 2);
    if (end == rest.npos) return result + words(rest);
    result += words(rest.substr(0, tag));
    const std::string found(rest.substr(tag, end + 2 - tag));
    const std::optional<std::string> ours = heardTag(found);
    result += ours ? *ours : words(found.substr(0, 2));
    rest.remove_prefix(tag + (ours ? found.size() : 2));
  }
  return result;
}
