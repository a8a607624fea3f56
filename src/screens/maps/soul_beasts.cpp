// Lists the maps with soul beasts, which drop material for soul rings.
#include <vector>

#include "base/levels.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/monster_model.h"
#include "screens/maps.h"
#include "screens/shop.h"
#include "screens/world.h"
#include "state/function_gate.h"
#include "state/travel.h"
#include "world/figure.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
// Both inks have the same size, so the question about the price below reads as one line in which
// only the price stands out.
constexpr Ink white{22, White}, green{22, Green};

const Table mydb_hunshou_tbl{"hunshou"};  // keys are map ids

// A row's key is a map id. It finds the map in mydb_mapinfo_tbl and is also what the request to
// travel sends.
class SoulCircle_Map : public Page {
 public:
  SoulCircle_Map() : Page("魂兽地图") {
    onTap("close", Sound::close, [this] { close(); });
    std::vector<TableRow> open;
    for (const TableRow ground : mydb_hunshou_tbl) open.push_back(ground);
    list("grounds").show<Ground>(std::move(open), {.gap = 8});
    // The hero's level may be high enough now.
    listen(functionsChanged, [this] { list("grounds")->refresh(list("grounds")->count()); });
  }

 private:
  class Ground : public Row<TableRow> {
   public:
    Ground() : Row("魂兽地图1") {
      onTap("enter", [this] {
        // Price and key are copied into `enter`, because it may run only after the player has
        // answered the question, when the row itself may be gone or redrawn.
        const Cell price = entry()["每分钟元宝"];
        const auto enter = [map = entry().key(), price] {
          // Without ingots, the server would send the hero back at once.
          if (PlayerPool.getHero()->dwZhuGold < price.integer()) return askToRecharge();
          // The world is shown only if the request was taken. Otherwise the list stays in front,
          // and the player can choose another map.
          sentBy([map] { send_msg_queryFlyMove(map); }).whenEnded([](bool taken) {
            if (taken) showWorld();
          });
        };
        // A map without a price needs no question, so the hero sets out at once.
        if (!price) return enter();
        PushUI(UI_CommonTipBox(white("在此停留每分钟消耗") + green(price + "元宝") + white("，是否进入？"),
                               {.onOk = enter, .align = Align::centre}));
      });
    }
    void draw(const TableRow& ground) override {
      const TableRow map = mydb_mapinfo_tbl[ground.key()];
      const int needed = map["等级限制|nLevLimit"];
      // The required level itself is enough: at 80 needed, a hero of level 80 is admitted and one
      // of level 79 isn't. The colour of the level and the grey button both follow from this one
      // value.
      const bool admitted = PlayerPool.getHero()->dwLevel >= needed;
      write("name", markup(24, BGold, shownName(map["MapName"])));
      write("about", markup(20, PaleGold, ground["说明"]));
      write("level", markup(20, admitted ? Green : Red, ReincarnationInfo.getShowLv(needed).text + "级可进入"));
      // The picture takes two steps: the row names a monster, and the monster's own row names its
      // figure.
      showModel(*widget("beast"), {}, figurePicture(mydb_monster_tbl[ground["魂兽"]]["形象|Figure"], "map_monster"), 0.6f);
      grey("enter", !admitted);
    }
  };
};

Slot<SoulCircle_Map> page;

}  // namespace

NodeRef UI_SoulCircle_Map() { return page.open(); }
