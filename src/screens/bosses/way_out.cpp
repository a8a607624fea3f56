// The button to leave the map of a boss. In a sham room, where the boss waits for this hero alone, the drops also fly to him.
#include <cmath>
#include <numbers>

#include "base/screen.h"
#include "screens/bosses/map_panels.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/map_panel.h"
#include "state/boss_map.h"

namespace {

MapPanelForm wayOut(const BossMap& map) {
  MapPanelForm form{.layout = "BOSS功能4", .leave = Tag("leave")};
  const char* const question = map.kind == ancientBoss                 ? "是否退出BOSS房间？"
                               : map.shamRoom || map.kind == fieldBoss ? "是否退出副本？"
                                                                       : "是否离开当前地图？";
  form.question = markup(20, COLOR_RICH::Red, question);
  form.fights = map.shamRoom;
  if (!map.shamRoom && (map.kind == fieldBoss || map.kind == ancientBoss)) form.onLeave = leaveBossMap;
  return form;
}

// Lets the items jump out around the hero, who is in the middle of the screen, and then fly to him.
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
                        wait(0.6f + 0.05f * static_cast<float>(i)), together({moveTo(0.4f, hero), scaleTo(0.4f, 0.2f)}),
                        call([thing = NodeRef(*icon)] { thing->remove(); })}));
  }
}

class BossWayOut : public MapPanel {
 public:
  explicit BossWayOut(const BossMap& map) : MapPanel(wayOut(map)) {
    if (map.shamRoom) listen(g_FakeBossPlayItemFly, [this](const std::vector<int>& items) { showDropItem(root(), items); });
  }

 private:
  void closed() override {
    MapPanel::closed();
    send_msg_2_11({.noPanel = true});
  }
};

Slot<BossWayOut> panel{[] { return panel.open(BossMap{fieldBoss, 30303}); }};

}  // namespace

const BossPanel bossWayOut{panel, [](const BossMap& map) { return panel.open(map); }};
