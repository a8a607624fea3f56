#include "state/boss_token.h"

#include <algorithm>

#include "base/random.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/log.h"
#include "screens/bosses.h"
#include "screens/kit/monster_model.h"
#include "screens/world.h"
#include "state/fighting.h"
#include "state/known_items.h"
#include "state/known_maps.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

constexpr int slots = 6;

// The cells on which the boss may appear, by map. The last entry is used on all other maps, with cells of the main city.
struct Places {
  int mapId;
  std::vector<MapCell> cells;
};
const Places places[] = {{maps::blackFerry, {{104, 177}, {95, 171}, {95, 158}, {85, 160}, {148, 172}, {150, 178}, {118, 180}}},
                         {maps::oldCity, {{68, 64}, {73, 57}, {86, 45}, {70, 82}, {49, 60}, {49, 82}}},
                         {0, {{158, 107}, {142, 132}, {129, 139}, {121, 160}, {101, 152}, {96, 125}, {85, 115}, {74, 130}}}};

void goSomewhere() {
  if (!PlayerPool.getHero()->alive()) return;  // then the boss appears where the hero lies
  const int here = Map_GetNowMapData().MapID;
  const Places* map = places;
  while (map->mapId != 0 && map->mapId != here) ++map;
  MapCell cell = anyOf(map->cells);
  if (Map_GetNowMapBlock(cell.x, cell.y) == 1) {  // not a free cell: this is another map, or the operator has changed the map
    cell = entranceOf(here);
  }
  SendMsg_4_35(here, cell.x, cell.y);
}

// Makes the hero attack the summoned boss as soon as it appears, whatever he is fighting.
PerLogin<Timer> turns;
void turnTo(int boss) {
  constexpr double patience = 10;
  *turns = every(0.2, [boss, until = runTime() + patience] {
    for (const RoleRef<Role>& monster : PlayerPool.getAllMonsterInScreen())
      if (monster->crettypeid == boss && monster->alive()) {
        monster->touchevent();
        return false;
      }
    return runTime() < until;
  });
}

class CallBoss : public Page {
 public:
  CallBoss(std::int64_t token, int item) : Page("召唤BOSS"), token(token) {
    constexpr const char* columns[] = {"召唤boss_战", "召唤boss_法", "召唤boss_道"};
    for (const Cell boss : Split(mydb_item_base_tbl[item][columns[PlayerPool.getHero()->job]], "|")) bosses.push_back(boss);
    if (bosses.size() != slots) debugLog("a summoning token with ", bosses.size(), " bosses: ", item);
    bosses.resize(slots);
    for (int i = 0; i < slots; ++i)
      if (const Cell head = mydb_monster_tbl[bosses[i]]["HeadID"]) picture(nth("boss", i + 1), headIcon(head));
    widget("pointer")->setAnchorInPlace({0.5f, 0});
    onTap("close", Sound::close, [this] { close(); });
    onTap("start", [this] {
      grey("start");
      callBoss(this->token, false).whenEnded(whileOpen([this](bool answered) {
        if (!answered) grey("start", false);
      }));
    });
    listen(bossDrawn, [this](int boss) {
      if (boss) spin(boss);
      else grey("start", false);
    });
  }

 private:
  void closed() override {
    if (!g_getPlayerFightStatu() && !getHeroBeControl() && PlayerPool.getHero()->alive()) setAutoFight(true);
  }

  // Turns the pointer to the drawn boss. Slot i is at i times 60 degrees.
  void spin(int boss) {
    grey("start");  // the button may be enabled again if the answer comes late
    const auto found = std::find(bosses.rbegin(), bosses.rend(), boss);
    const float turn = found == bosses.rend() ? 0 : 360 + 60 * static_cast<float>(bosses.rend() - found);
    widget("pointer")->stopActions();  // only the last answer of the server counts
    widget("pointer")->setRotation(0);
    widget("pointer")->run(sequence({wait(0.2f), rotateBy(turn / 60 * 0.3f, turn).ease(Ease::squareRoot), call(goSomewhere),
                                     wait(0.5f), call([this, boss] {
                                       show({"success"});
                                       callBoss(token, true);
                                       turnTo(boss);
                                     }),
                                     wait(1.5f), call(showWorld)}));  // also closes the bag, so that the player sees the boss
  }

  const std::int64_t token;
  std::vector<int> bosses;
};

Slot<CallBoss> page{[] { return UI_CallBoss(0, items::summoningOrder); }};

}  // namespace

NodeRef UI_CallBoss(std::int64_t token, int itemBaseId) { return page.open(token, itemBaseId); }
