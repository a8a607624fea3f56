// What stands at the left edge on the map of a field boss or a personal one, and the way out of other bosses' maps.
#include <cmath>
#include <numbers>

#include "base/screen.h"
#include "screens/bosses.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/monster_model.h"
#include "state/bosses.h"
#include "state/dungeons.h"

namespace {

using namespace COLOR_RICH;

constexpr int head = 1, name = 2, level = 3, health = 4, drops = 5, timeLine = 6, refreshed = 7, leaveButton = 8;

std::string instanceTime(double seconds) { return markup(20, Red, "副本倒计时:" + formatTime(seconds)); }

class DropCell : public Row<int> {
 public:
  DropCell() : Row("BOSS功能3.5") {}
  void draw(const int& item) override { iconIn(root(), 0.7f).setItemData(item); }
};

class BossInside : public MapPanel {
 public:
  explicit BossInside(const BossMap& map)
      : MapPanel({.layout = "BOSS功能3", .leave = leaveButton, .question = markup(20, Red, "是否确定离开?")}), boss(map.boss), kind(map.kind) {
    const TableRow row = mydb_boss_tbl[boss];
    write(name, markup(20, PaleGold, "名称:") + markup(20, Purple, row["BOSS名称|BossName"]));
    write(level, markup(20, PaleGold, "等级:") + markup(20, Orange, row["BOSS等级|BossLevel"]));
    write(health, markup(20, PaleGold, "生命:") + markup(20, Orange, row["BOSS生命值|BossLife"]));
    picture(9, headIcon(row["BOSS头像|BossHead"]));
    onTap(head, [this] { PushUI(UI_BossTips(boss)); });
    std::vector<int> items;
    for (const Cell item : Split(row["特殊掉落|SpecialDrop"], "-")) items.push_back(item);
    list(drops).show<DropCell>(items, {.gap = 4, .perLine = 4});
    list(drops)->showBar(false);

    const bool isPersonal = kind == personalBoss;
    showIf(isPersonal, leaveButton);
    if (isPersonal) {
      showTime(timeLine, map.endsAt - runTime(), instanceTime);
    } else {
      listen(bossesChanged, [this] { update(); });
      update();
    }
  }

  void update() override {
    if (kind == personalBoss) return;
    const BossState* state = bossState(boss);
    const bool waits = state && state->dwTime() > 0;
    write(timeLine, waits ? markup(20, Red, std::to_string(state->minutes()) + "分钟后刷新") : "");
    showIf(!waits, refreshed);
  }

 private:
  const int boss, kind;
};

MapPanelForm wayOut(const BossMap& map) {
  MapPanelForm form{.layout = "BOSS功能4", .leave = leaveButton};
  const auto leaveMap = [] { SendMsg_4_35(); };
  const char* question = "是否退出副本？";
  if (map.kind == ancientBoss) question = "是否退出BOSS房间？";
  else if (map.kind != fieldBoss && !map.shamRoom) question = "是否离开当前地图？";
  form.question = markup(20, Red, question);
  if (!map.shamRoom && (map.kind == fieldBoss || map.kind == ancientBoss)) form.onLeave = leaveMap;
  return form;
}

// Things spring up around the hero, who stands in the middle, and fly to him.
void showDropItem(Node& on, const std::vector<int>& items) {
  constexpr Vec2 hero{designSize.width / 2, designSize.height / 2 + 40};
  for (std::size_t i = 0; i < items.size(); ++i) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(items.size());
    const Held<CItemIcon> icon = make<CItemIcon>();
    icon->setItemData(items[i]);
    icon->setTouchable(false);
    icon->setScale(0.7f);
    icon->setPosition(hero);
    on.add(icon);
    icon->run(sequence({moveBy(0.4f, {160 * std::cos(angle), 100 * std::sin(angle)}).ease(Ease::exponentialOut),
                        wait(0.6f + 0.05f * static_cast<float>(i)),
                        together({moveTo(0.4f, hero), scaleTo(0.4f, 0.2f)}),
                        call([thing = NodeRef(*icon)] { thing->remove(); })}));
  }
}

class BossInside2 : public MapPanel {
 public:
  explicit BossInside2(const BossMap& map) : MapPanel(wayOut(map)) {
    if (map.shamRoom) listen(g_FakeBossPlayItemFly, [this](const std::vector<int>& items) { showDropItem(root(), items); });
  }

 private:
  void closed() override {
    MapPanel::closed();
    send_msg_2_11({.noPanel = true});
  }
};

constexpr BossMap sample{fieldBoss, 30303};
Slot<BossInside> panel{[] { return panel.open(sample); }};
Slot<BossInside2> way{[] { return way.open(sample); }};

const Listening moved = bossMapChanged.listen([] {
  panel.close();
  way.close();
  if (!*bossMap) return;
  const BossMap& map = **bossMap;
  if ((map.kind == fieldBoss && !map.shamRoom) || map.kind == personalBoss) showMapPanel(panel.open(map));
  if (map.kind != personalBoss && map.kind != illusionBoss && map.kind != darkHallBoss) showMapPanel(way.open(map));
});

}  // namespace
