// What happens on a tap on a link in the chat: to an item, a place or a player.
#include "base/request_end.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "screens/friends.h"
#include "screens/items.h"
#include "screens/kit/link_action.h"
#include "screens/kit/word_menu.h"
#include "screens/world.h"
#include "state/chat_text.h"
#include "state/items.h"
#include "state/observed.h"
#include "state/travel.h"

namespace {

// Splits a parameter such as "5|12" into the two numbers that viewItem gets, 5 and 12. The item
// isn't shown here but by the listener below, once itemViewed brings its record.
const LinkAction item{itemLink, [](const std::string& parameter) {
                        const Pieces parts = Split(parameter, "|");
                        viewItem(parts[0].integer(), parts[1].integer());
                      }};
const Listening itemShown = itemViewed.listen([](const ItemRecord& item) {
  if (isLate()) return;
  // An item listed in the equipment table gets the equipment page, any other the plain item view.
  PushUI(mydb_item_equip_tbl.has(item.dwBaseID) ? UI_equipMain(item) : UI_BagItem_GainAllBysItem(item));
});

const LinkAction place{placeLink, [](const std::string& parameter) {
                         const Pieces parts = Split(parameter, "|");
                         travel({.to = {parts[0], {parts[1], parts[2]}}});
                         showWorld();
                       }};

const LinkAction player{playerLink, [](const std::string& parameter) { PushUI(UI_WordMenu(choicesAbout(playerIn(parameter)))); }};

const LinkAction details{"打开观察面板", [](const std::string& parameter) {
                           // What follows the last '|' counts: "a|b|42" gives 42. Without a '|',
                           // rfind returns npos, and npos + 1 wraps to 0, so the whole parameter
                           // is read.
                           SendMsg_2_75(Cell(std::string_view(parameter).substr(parameter.rfind('|') + 1)).integer());
                         }};

}  // namespace
