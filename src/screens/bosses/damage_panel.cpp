// Who hurts the boss most: beside the world on the maps of dark bosses, with the hero's team, and on the floors of
// the illusion realm.
#include "base/roles.h"
#include "base/screen.h"
#include "screens/bosses.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/ranking.h"
#include "screens/kit/team_list.h"
#include "screens/team.h"
#include "state/bosses.h"
#include "state/team.h"

namespace {

constexpr RankingForm ranking{.rows = 1, .place = 2, .name = 3, .value = 4};
constexpr int title = 5, teamTab = 12, team = 22, leaveButton = 8, bossesButton = 9;

ShortRanking read(const BossDamage& damage) {
  ShortRanking ranking{{}, {damage.myInfo.szName, damage.myInfo.Damage}, true};
  for (const BossDamage::Player& player : damage.Infos) ranking.all.push_back({player.szName, player.Damage});
  return ranking;
}

class BossDamageInfo : public MapPanel {
 public:
  BossDamageInfo()
      : MapPanel({.layout = "暗之BOSS1",
                  .fold = 6,
                  .folds = 7,
                  .foldSeconds = 0.5f,
                  .tabs = {{11, 21}, {teamTab, team, [] { PushUI(UI_TeamMain()); }}}}) {
    showRanking(*this, ranking, {});
    listen(bossHurt, [this](const BossDamage& damage) { showRanking(*this, ranking, read(damage)); });
    listen(teamChanged, [this] { showTeam(list(team)); });
    listen(heroChanged, [this] { showTeam(list(team)); });
    showTeam(list(team));
  }
};

class FantasyBossHurt : public MapPanel {
 public:
  explicit FantasyBossHurt(const BossMap& map)
      : MapPanel({.layout = "BOSS幻境6",
                  .leave = leaveButton,
                  .question = markup(20, COLOR_RICH::Red, map.kind == darkHallBoss ? "是否退出未知暗殿？" : "是否退出BOSS幻境？"),
                  .onLeave = send_msg_2_77,
                  .fold = 6,
                  .folds = 7,
                  .foldSeconds = 0.5f}) {
    const bool isHall = map.kind == darkHallBoss;
    onTap(bossesButton, [isHall, floor = map.floor] {
      if (isHall) return send_msg_2_11({.kind = darkHallBoss, .noPanel = true, .boss = floor, .floorList = true});
      send_msg_2_11({.noPanel = true});
      PushUI(UI_FantasyBossInfo(illusionBoss, floor));
    });
    show({6, 7}, !isHall);
    showRanking(*this, ranking, {});
    if (isHall) return;
    listen(bossHurt, [this](const BossDamage& damage) {
      write(title, markup(20, COLOR_RICH::BGold, "(" + mydb_boss_tbl[damage.bossId]["BOSS名称|BossName"] + ")伤害排行"));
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

const Listening moved = bossMapChanged.listen([] {
  darkPanel.close();
  floorPanel.close();
  if (!*bossMap) return;
  const BossMap& map = **bossMap;
  if (map.kind == darkBoss) showMapPanel(darkPanel.open());
  if (map.kind == illusionBoss || map.kind == darkHallBoss) showMapPanel(floorPanel.open(map));
});

}  // namespace
