// Offers for using up what makes a feature grow: the more, the higher the tier.
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"

namespace {

class Tiers : public ActivityPage {
 public:
  Tiers() : ActivityPage("特惠活动3") {
    for (std::size_t tier = 0; tier < places; ++tier) onTap(buttons[tier], [this, tier] { choose(tier); });
    onTap(claimButton, [this] { claim(tiers[*chosen]); });
  }

  void draw(const ActivityDetailRecord&) override {
    tiers = cells();
    std::size_t reached = 0;
    for (std::size_t tier = 0; tier < places; ++tier) {
      const bool there = tier < tiers.size();
      showIf(there, buttons[tier]);
      if (!there) continue;
      const ActivityCellRecord& cell = tiers[tier];
      const Ref<Node> button = widget(buttons[tier]);
      CItemIcon& icon = iconIn(button->find(slot));
      icon.setItemData(cell.row()["关键字2|key2"], cell.row()["关键字1|key1"].number());
      icon.setTouchable(false);
      button->find(dot)->setVisible(cell.can && !cell.get);
      reached += cell.can || cell.get;
    }
    const Ref<Image> fill = widget<Image>(bar);
    fill->showLeft(fill->size().width * static_cast<float>(reached) / places);
    showIf(!tiers.empty(), choice);
    write(hint, tiers.empty() ? "" : std::string(tiers[0].row()["文字1|text1"]));
    showIf(!tiers.empty(), pill);
    if (tiers.empty()) return write(used, "");
    const ActivityCellRecord& top = tiers.back();
    iconIn(widget(pill), 0.5f).setItemData(top.row()["关键字2|key2"]);
    const std::int64_t goal = top.row()["关键字1|key1"];
    write(used, markup(22, COLOR_RICH::White, "已使用：") +
                    markup(22, COLOR_RICH::Green, std::to_string(top.can || top.get ? goal : top.value)));
    choose(*chosen < std::min(tiers.size(), places) ? *chosen : 0);
  }

 private:
  void choose(std::size_t tier) {
    *chosen = tier;
    for (std::size_t i = 0; i < places; ++i) widget<Image>(buttons[i])->wear(i == tier ? "row.on" : "row.off");
    showClaim(*this, {claimButton, stamp, claimDot}, tiers[tier]);
    g_InitItemCell(*this, {.slots = {31, 32, 33}}, rewardsOf(tiers[tier]));
  }

  static constexpr std::size_t places = 5;
  static constexpr int buttons[places] = {11, 12, 13, 14, 15}, slot = 21, dot = 22;
  static constexpr int used = 2, bar = 3, hint = 4, claimButton = 5, stamp = 6, claimDot = 7, choice = 8, pill = 9;
  std::vector<ActivityCellRecord> tiers;
  static inline PerLogin<std::size_t> chosen;
};

HostedPage<Tiers> page{{PageType::mountPills, PageType::innerPowerPills, PageType::fightSoulPills,
                        PageType::mountTiers, PageType::fightSoulTiers, PageType::innerPowerTiers,
                        PageType::wingTiers, PageType::gemTiers, PageType::meridianTiers}};

}  // namespace
