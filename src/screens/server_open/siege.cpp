// The siege after a merge of servers, and the rewards for the guild that takes the castle.
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/slots.h"
#include "state/merge.h"

namespace {

class SiegeRewards : public ActivityPage {
 public:
  SiegeRewards() : ActivityPage("合区活动1") {
    // The offer is looked up at the tap, so the claim uses the current cells. The index is valid
    // as long as draw() hides the tiers that have no offer.
    for (int tier = 0; tier < tiers; ++tier) onTap(nth("claim1", tier), [this, tier] { claim(cells()[tier]); });
    listen(siegeGuildsChanged, [this] { update(); });
  }

  void draw(const ActivityDetailRecord&) override {
    const std::vector<ActivityCellRecord> offers = cells();
    for (int i = 0; i < tiers; ++i) {
      showIf(i < std::ssize(offers), nth("tier1", i));
      if (i >= std::ssize(offers)) continue;
      // Guilds and offers are matched by position, so both must be in the order of the tiers.
      const std::string& guild = (*siegeGuilds)[i];
      write(nth("title1", i), offers[i].row()["文字1|text1"]);
      write(nth("guild1", i), markup(22, COLOR_RICH::BGold, guild.empty() ? "虚位以待" : plainText(guild)));
      // Each tier has two slots of its own, so the offsets are 0, 2 and 4.
      g_InitItemCell(*this, {.slots = inRow(nth("slot1", 2 * i), 2)}, rewardsOf(offers[i]));
      // Greyed both after the claim and while the reward can't be claimed yet.
      grey(nth("claim1", i), offers[i].get || !offers[i].can);
    }
  }

 private:
  static constexpr int tiers = 3;
};

HostedPage<SiegeRewards> page{{PageType::siegeRewards}};

}  // namespace
