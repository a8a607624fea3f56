// The castle that is fought for after a merge, and what its holders get.
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "state/merge.h"

namespace {

class SiegeRewards : public ActivityPage {
 public:
  SiegeRewards() : ActivityPage("合区活动1") {
    for (std::size_t tier = 0; tier < tiers.size(); ++tier)
      onTap(tiers[tier].button, [this, tier] { claim(cells()[tier]); });
    listen(siegeGuildsChanged, [this] { update(); });
  }

  void draw(const ActivityDetailRecord&) override {
    const std::vector<ActivityCellRecord> offers = cells();
    for (std::size_t i = 0; i < tiers.size(); ++i) {
      const Tier& tier = tiers[i];
      showIf(i < offers.size(), tier.panel);
      if (i >= offers.size()) continue;
      const std::string& guild = (*siegeGuilds)[i];
      write(tier.title, offers[i].row()["文字1|text1"]);
      write(tier.guild, markup(22, COLOR_RICH::BGold, guild.empty() ? "虚位以待" : plainText(guild)));
      g_InitItemCell(*this, {.slots = {tier.slots[0], tier.slots[1]}}, rewardsOf(offers[i]));
      grey(tier.button, offers[i].get || !offers[i].can);
    }
  }

 private:
  struct Tier {
    int panel, title, guild, button, slots[2];
  };
  static constexpr std::array<Tier, 3> tiers{
      {{10, 11, 12, 13, {14, 15}}, {20, 21, 22, 23, {24, 25}}, {30, 31, 32, 33, {34, 35}}}};
};

HostedPage<SiegeRewards> page{{PageType::siegeRewards}};

}  // namespace
