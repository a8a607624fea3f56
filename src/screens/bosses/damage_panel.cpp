// The panels with the ranking of damage to a boss: one for the maps of dark bosses, which also shows the hero's team, and one for
// the floors of the illusion realm and of the dark hall.
#include "base/screen.h"
#include "screens/bosses.h"
#include "screens/bosses/map_panels.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/ranking.h"
#include "screens/kit/team_list.h"
#include "screens/team.h"
#include "state/boss_map.h"
#include "state/team.h"
#include "world/roles.h"

namespace {

// These are names of widgets in the layouts. Both panels pass them to showRanking(), so both
// layouts have to use the same names.
constexpr RankingForm ranking{.rows = "ranking", .place = "own place", .name = "own name", .value = "own damage"};

// Turns the damage event into the form that showRanking() takes: the hero's own name and damage
// first, then the players in the order of the event. Nothing is sorted here.
ShortRanking read(const BossDamage& damage) {
  ShortRanking ranking{{}, {damage.myInfo.szName, damage.myInfo.Damage}, true};
  for (const BossDamage::Player& player : damage.Infos) ranking.all.push_back({player.szName, player.Damage});
  return ranking;
}

class BossDamageInfo : public MapPanel {
 public:
  BossDamageInfo()
      : MapPanel({.layout = "暗之BOSS1",
                  .fold = Tag("fold"),
                  .folds = Tag("panel"),
                  .foldSeconds = 0.5f,
                  .tabs = {{Tag("damage tab"), Tag("damage")}, {Tag("team tab"), Tag("team"), [] { PushUI(UI_TeamMain()); }}}}) {
    // Draws an empty ranking at opening; the real one follows with the first bossHurt event.
    showRanking(*this, ranking, {});
    listen(bossHurt, [this](const BossDamage& damage) { showRanking(*this, ranking, read(damage)); });
    listen(teamChanged, [this] { showTeam(list("team")); });
    listen(heroChanged, [this] { showTeam(list("team")); });
    showTeam(list("team"));
  }
};

class FantasyBossHurt : public MapPanel {
 public:
  explicit FantasyBossHurt(const BossMap& map)
      : MapPanel({.layout = "BOSS幻境6",
                  .leave = Tag("leave"),
                  .question = markup(20, COLOR_RICH::Red, map.kind == darkHallBoss ? "是否退出未知暗殿？" : "是否退出BOSS幻境？"),
                  .onLeave = send_msg_2_77,
                  .fold = Tag("fold"),
                  .folds = Tag("panel"),
                  .foldSeconds = 0.5f,
                  .fights = true}) {
    const bool isHall = map.kind == darkHallBoss;
    // The floor is copied into the handler because `map` is only a reference and the handler runs
    // long after the constructor.
    onTap("bosses", [isHall, floor = map.floor] {
      // The hall's bosses are known only from the server, so the list waits for the answer: the
      // listener on bossesTold in floor_bosses.cpp opens it, and takes `.boss` as the floor. The
      // realm's bosses come from a table, so its list is opened at once below.
      if (isHall) return void(send_msg_2_11({.kind = darkHallBoss, .noPanel = true, .boss = floor, .floorList = true}));
      send_msg_2_11({.noPanel = true});
      PushUI(UI_FantasyBossInfo(illusionBoss, floor));
    });
    show({"fold", "panel"}, !isHall);
    showRanking(*this, ranking, {});
    // In the hall the panel stays hidden, so it needs no damage events.
    if (isHall) return;
    listen(bossHurt, [this](const BossDamage& damage) {
      write("title", markup(20, COLOR_RICH::BGold, "(" + mydb_boss_tbl[damage.bossId]["BOSS名称|BossName"] + ")伤害排行"));
      showRanking(*this, ranking, read(damage));
    });
  }

 private:
  void closed() override {
    MapPanel::closed();
    send_msg_2_11({.noPanel = true});
  }
};

constexpr BossMap sample{.kind = illusionBoss, .floor = 1};
Slot<BossDamageInfo> darkPanel;
Slot<FantasyBossHurt> floorPanel{[] { return floorPanel.open(sample); }};

}  // namespace

const BossPanel bossDamage{darkPanel, [](const BossMap&) { return darkPanel.open(); }};
const BossPanel floorDamage{floorPanel, [](const BossMap& map) { return floorPanel.open(map); }};
