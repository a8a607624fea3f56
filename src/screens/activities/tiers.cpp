// Rewards for using up the items that make a feature grow, such as wings or gems. The more the hero uses, the higher the tier.
#include <algorithm>
#include <iterator>
#include <utility>

#include "base/screen.h"
#include "engine/picture.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/slots.h"
#include "state/per_sign_in.h"

namespace {

using namespace PageType;

// The operator's picture of the item, beside the number that was used.
constexpr std::pair<int, const char*> pills[] = {{fightSoulTiers, "xhdouhun"}, {innerPowerTiers, "neigongdan"},
                                                 {wingTiers, "guangyifu"},     {gemTiers, "baoshizi"},
                                                 {meridianTiers, "xhzqd"},     {mountTiers, "zuoqidan"}};

// One page serves several activity types. draw() copies the cells into `tiers`, and the choice and
// the claim button work on that copy until the next draw.
class Tiers : public ActivityPage {
 public:
  Tiers() : ActivityPage("特惠活动3") {
    for (std::size_t tier = 0; tier < places; ++tier) onTap(nth("tier", tier), [this, tier] { choose(tier); });
    onTap("claim", [this] { claim(tiers[*chosen]); });
  }

  void draw(const ActivityDetailRecord& record) override {
    tiers = cells();
    std::size_t reached = 0;
    for (std::size_t tier = 0; tier < places; ++tier) {
      // With fewer than five cells the spare buttons are hidden, so choose() isn't reached with an
      // index beyond `tiers`.
      const bool there = tier < tiers.size();
      showIf(there, nth("tier", tier));
      if (!there) continue;
      const ActivityCellRecord& cell = tiers[tier];
      const Ref<Node> button = widget(nth("tier", tier));
      CItemIcon& icon = iconIn(button->find("slot"));
      icon.setItemData(cell.row()["关键字2|key2"], cell.row()["关键字1|key1"].number());
      // The icon lies inside the tier's button, and a tap on it should choose the tier.
      icon.setTouchable(false);
      button->find("dot")->setVisible(cell.can && !cell.get);
      // A tier counts as reached whether its reward still waits or was already claimed. The bool
      // adds 0 or 1.
      reached += cell.can || cell.get;
    }
    const Ref<Image> fill = widget<Image>("reached fill");
    // The bar is divided by the number of places, not of cells: 3 reached tiers fill 3/5 of it.
    fill->showLeft(fill->size().width * static_cast<float>(reached) / places);
    showIf(!tiers.empty(), "choice");
    write("hint", tiers.empty() ? "" : std::string(tiers[0].row()["文字1|text1"]));
    // In this hub the server doesn't tell how many the hero has used.
    const bool counted = !tiers.empty() && menuOf(record.subid) != ActivityMenu::Operate;
    show({"pill", "reached"}, counted);
    // The last cell is taken as the highest tier, so its goal is the limit of the number shown.
    write("used", counted ? usedUp(tiers.back()) : "");
    if (counted) showPill(record.pageType());
    if (tiers.empty()) return;
    // The remembered choice may come from an activity with more tiers. With 3 tiers now, a
    // remembered index of 4 falls back to 0.
    choose(*chosen < std::min(tiers.size(), places) ? *chosen : 0);
  }

 private:
  void showPill(int type) const {
    const auto* const known = std::ranges::find(pills, type, &std::pair<int, const char*>::first);
    // A type that isn't in `pills` gets the picture of the mount tiers; the end iterator is tested
    // before it is used.
    const std::string path =
        std::string("res/UIEditor/Ostrel/jingcaihuodong2/") + (known == std::end(pills) ? "zuoqidan" : known->second) + ".png";
    // Without the picture file, the icon of the last tier's item takes its place.
    if (findPicture(path)) return picture("pill", path);
    iconIn(widget("pill"), 0.5f).setItemData(tiers.back().row()["关键字2|key2"]);
  }

  static std::string usedUp(const ActivityCellRecord& top) {
    const std::int64_t goal = top.row()["关键字1|key1"];
    // Once the top tier is reached its goal is shown, whatever `value` says: with a goal of 500 it
    // reads 500. Before that `value` is shown.
    return markup(22, COLOR_RICH::White, "已使用：") +
           markup(22, COLOR_RICH::Green, std::to_string(top.can || top.get ? goal : top.value));
  }

  // `tier` must be below tiers.size(), as it isn't checked here. The choice is stored for the
  // claim button, which reads it when tapped.
  void choose(std::size_t tier) {
    *chosen = tier;
    for (std::size_t i = 0; i < places; ++i) widget<Image>(nth("tier", i))->wear(i == tier ? "row.on" : "row.off");
    showClaim(*this, {"claim", "claimed", "claim dot"}, tiers[tier]);
    g_InitItemCell(*this, {.slots = inRow("item", 3)}, rewardsOf(tiers[tier]));
  }

  static constexpr std::size_t places = 5;
  std::vector<ActivityCellRecord> tiers;
  // Static, so the choice outlives the page and is shared by all the activity types it shows.
  static inline PerSignIn<std::size_t> chosen;
};

HostedPage<Tiers> page{{mountPills, innerPowerPills, fightSoulPills, mountTiers, fightSoulTiers, innerPowerTiers, wingTiers,
                        gemTiers, meridianTiers},
                       {},
                       {.banner = [](const ActivityDetailRecord& record) {
                         // The count serves as a yes or no. The six types in `pills` look for a
                         // png banner, the three others on this page for a jpg.
                         const bool counted = std::ranges::count(pills, record.pageType(), &std::pair<int, const char*>::first);
                         return bannerLike(counted ? "jingcaihuodong2/*.png" : "jingcaihuodong2/*.jpg")(record);
                       }}};

}  // namespace
