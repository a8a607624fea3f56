// The reward of a daily dungeon. The player claims it once for free, twice for gold, or three times for ingots.
#include <optional>

#include "base/per_login.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/shop.h"
#include "state/daily_dungeons.h"
#include "state/instance_maps.h"
#include "state/known_items.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Returns a short number like 9999, 1万 or 9亿9999万.
std::string shortForm(std::int64_t value) {
  constexpr std::int64_t wan = 10'000, yi = 100'000'000;
  if (value < wan) return std::to_string(value);
  std::string text = value >= yi ? std::to_string(value / yi) + "亿" : "";
  // What is below 1万 is cut off, not rounded: 19999 becomes 1万. A rest of 0 adds nothing, so
  // 100000000 is just 1亿.
  if (const std::int64_t rest = value % yi / wan) text += std::to_string(rest) + "万";
  return text;
}

std::string gradePath(std::string_view grade) {
  constexpr std::pair<std::string_view, const char*> pictures[] = {
      {"B", "zimub"}, {"A", "zimua"}, {"S", "ones"}, {"SS", "twos"}, {"SSS", "threes"}};
  for (const auto& [name, picture] : pictures)
    if (name == grade) return "res/UIEditor/Ostrel/jinbifb/" + std::string(picture) + ".png";
  return "";
}

// Holds the reward from dailyRewardWaits until dailyRewardClaimed. One star reaches the optional
// of this login, two reach the reward in it.
PerLogin<std::optional<DailyReward>> unclaimed;

// Offers three claims of one reward, each with its amount and price. The reward is a fixed copy,
// so the amounts are written once; the prices depend on the hero's gold, ingots, VIP level and
// month card, so update() writes them again at heroChanged. A tap on a claim only sends the
// request: the window closes when dailyRewardClaimed comes.
class NeiGongReward : public Page {
 public:
  explicit NeiGongReward(const DailyReward& earned, bool again = false) : Page("内功1"), reward(earned) {
    showIf(again, "close");  // the player has to claim at first, and can close the window only when it opens again
    onTap("close", [this] { close(); });
    onTap("recharge", [] { PushUI(UI_payMain()); });
    for (const Claim claim : {single, twice, thrice}) {
      onTap(nth("claim", claim), [this, claim] {
        // A request that ends without an answer brings out the close button, so the player isn't
        // held in a window where claiming fails.
        send_msg_20_106(reward.instype, claim).whenEnded(whileOpen([this](bool answered) { showIf(!answered, "close"); }));
      });
      write(nth("amount", claim), markup(20, COLOR_RICH::White, shortForm(reward.amount(claim))), Align::right);
      iconIn(widget(nth("slot", claim))).setItemData(reward.valuetype);
    }
    const bool gold = reward.instype == DTT_GOLD;
    showIf(gold, "grade");
    if (gold) picture("grade picture", gradePath(goldGrade(reward.value)));
    // The event's key is turned into a dungeon kind to find the rules. The gold dungeon is left
    // out and gets none from here.
    for (const TableRow event : mydb_huodong_tbl)
      if (!gold && Act_Day_Type(event.key()) == reward.instype) write("rules", event["规则介绍"]);
    listen(heroChanged, [this] { update(); });
    listen(dailyRewardClaimed, [this] { close(); });
    update();
  }

  void update() override {
    write(nth("price", single), markup(20, COLOR_RICH::BGold, "免费"));
    showGoldPrice();
    showIngotPrice();
  }

 private:
  void offer(Claim claim, bool able, const std::string& text, std::string_view colour) {
    write(nth("price", claim), markup(20, able ? colour : COLOR_RICH::Red, text));
    grey(nth("claim", claim), !able);
  }

  void showGoldPrice() {
    // With a month card the double claim is free, so the hero's gold isn't compared with the price
    // at all.
    if (PlayerPool.getHero()->monthcardleftdays > 0) return offer(twice, true, "月卡特权免费", COLOR_RICH::Green);
    const std::int64_t price = reward.goldPrice();
    offer(twice, PlayerPool.getHero()->dwGold >= price, "花费" + returnNumerStr(static_cast<double>(price)) + "金币",
          COLOR_RICH::BGold);
  }

  void showIngotPrice() {
    int vip = 0;
    // The VIP level stands in the rows of this reward's type. If no row matches, vip stays 0 and
    // the claim is open from VIP level 0 on.
    for (const TableRow row : mydb_dayins_tbl)
      if (row["奖励类型"] == reward.valuetype) vip = row["yb领取vip"];
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    const bool allowed = hero->VIPLevel >= vip, discounted = reward.discount > 0;
    const std::int64_t price = reward.ingotPrice();
    // A discount changes the caption, and a hero below the VIP level gets a different one. Without
    // a discount, a price of 200 and VIP 3 read "花费200元宝(VIP3开启)" for a hero below that level.
    const char* caption = !discounted ? "花费" : allowed ? "限时活动价" : "活动价";
    std::string text = caption + std::to_string(price) + "元宝";
    if (!allowed) text += "(VIP" + std::to_string(vip) + "开启)";
    // Too low a VIP level or too few ingots is enough to turn the price red and the button grey,
    // even with a discount.
    offer(thrice, allowed && hero->dwZhuGold >= price, text, discounted ? COLOR_RICH::Green : COLOR_RICH::BGold);
  }

  const DailyReward reward;
};

Slot<NeiGongReward> page{[] {
  return page.open(DailyReward{.instype = DTT_GOLD,
                               .valuetype = items::trueQiPill,
                               .value = 13,
                               .yb = 200,
                               .gold = 20'000,
                               .percentoff = 1000,
                               .discount = 8});
}};

const Listening waits = dailyRewardWaits.listen([](const DailyReward& reward) {
  const bool again = static_cast<bool>(page);  // the claim has failed, or there is another reward
  // The old window is closed only after again was read from it, since the slot tells by its open
  // window whether this is a repeat.
  page.close();
  PushUI(page.open(reward, again));
  *unclaimed = reward;
});
// Only a claim empties unclaimed. Closing the window doesn't, so the reward can be offered again
// on a later map.
const Listening claimed = dailyRewardClaimed.listen([] { unclaimed->reset(); });

// Opens the window again outside of instances, if the reward wasn't claimed: the next fight may have closed the window, or the
// player has, to make room in the bag.
const Listening comesOut = mapChanged.listen([] {
  // again keeps its default of false here, so the close button is hidden until a claim fails.
  if (*unclaimed && !page && !isInstanceMap(Map_GetNowMapData().MapID)) PushUI(page.open(**unclaimed));
});

}  // namespace
