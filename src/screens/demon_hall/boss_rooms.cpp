// The way from the demon hall into the rooms of its bosses.
#include "base/screen.h"
#include "screens/dialogs.h"
#include "state/entrances.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

// Asks whether the player pays a ticket to enter the room of a boss.
void offerBossRoom(int room) {
  // The row is held by value and copied into the OK function, which runs after this function has
  // returned.
  const TableRow map = mydb_mapinfo_tbl[room];
  const auto say = [](std::string_view colour, std::string_view words) { return markup(20, colour, words); };
  const Cell ticket = mydb_item_base_tbl[map["进入门票"]]["物品名称|szName"];
  const std::string question = say(BOrange, "进入") + say(Green, shownName(map["MapName"])) + say(BOrange, "需要消耗：") +
                               say(Green, ticket + "*1") + "\n</Tres/UIEditor/Ostrel/zhuangbei/gantanhao.png,0,-12T/>" +
                               say(BOrange, "野外BOSS概率掉落");
  // The question is a function so that it can lapse: once the hero is on another map than the hall
  // where it was asked, it returns an empty text.
  PushUI(
      UI_CommonTipBox([question, hall = Map_GetNowMapData().MapID] { return Map_GetNowMapData().MapID == hall ? question : ""; },
                      {.onOk =
                           [map] {
                             // Fighting power is compared when the player agrees, with the hero's
                             // value of that moment.
                             if (map["进入战力"] > PlayerPool.getHero()->nFighting)
                               PushMsg("进入" + map["MapName"] + "需要战斗力" + returnNumerStr(map["进入战力"]));
                             else send_msg_stWMPEnter(map.key(), 0);
                           },
                       .align = Align::centre}));
}

const Listening keepers = npcTouched.listen([](const RoleRef<Role>&) {
  if (Map_GetNowMapData().nSpecialMark != MapMark::demonHall) return;
  // The room of a hall has the hall's map number plus 100: hall 16001 leads to room 16101. A room
  // without a ticket item in its row is not offered.
  const int room = Map_GetNowMapData().MapID + 100;
  if (mydb_mapinfo_tbl[room]["进入门票"]) offerBossRoom(room);
});

}  // namespace
