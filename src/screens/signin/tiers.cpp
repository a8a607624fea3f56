// The tiers of a day in the luxury sign-in: how much the player has to recharge for each, and what it gives.
#include <algorithm>

#include "base/screen.h"
#include "engine/image.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/shop.h"
#include "screens/signin/signin.h"
#include "state/king_sign.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green}, red{20, Red};

class KingSign_RewardShow : public Page {
 public:
  // The table row is fetched once, since the day is fixed for the page. The record is read again
  // in each update, because the recharged sum can grow while the dialog is open.
  explicit KingSign_RewardShow(int day) : Page("豪华签到6"), day(day), row(mydb_wangzheqiandao_tbl[day]) {
    onTap("close", Sound::close, [this] { close(); });
    // Signing is done by recharging, so the button leads to the payment screen and closes both
    // this dialog and the hub.
    onTap("sign", [this] {
      close();
      PushUI(UI_payMain());
      findScreen("Activity_KingSign_Main")->close();
    });
    for (const Tier& tier : tiers) onTap(tier.button, [this, &tier] { show(tier); });
    write("hint", "温馨提示：签到奖励由系统第二天0点通过邮件自动发放");
    listen(kingSignChanged, [this] { update(); });
    // A dialog for day 5 stays open while the current day is 5 and closes within a second of its
    // becoming 6.
    every(1, [this] {  // after midnight, the day can't be signed any more
      if (this->day < kingSignRecord->dayOfIt()) close();
    });
    update();
    // Starts with the tier already reached. The clamp turns an unsigned day into the silver tier
    // and keeps the index inside the array.
    show(tiers[std::clamp<int>(kingSignRecord->day(day).nSignlev, silverSign, kingSign) - 1]);
  }

  void update() override {
    const int charged = kingSignRecord->day(day).nCharge;
    write("recharged", white("今日已充值：") + green(std::to_string(charged) + "元宝"));
    showProgress(charged);
  }

 private:
  struct Tier {
    int number;
    Tag button, status;
  };
  // Must stay in the order of the tier numbers: the constructor picks an entry by number - 1, and
  // showProgress builds each step on the threshold before it.
  static constexpr Tier tiers[] = {
      {silverSign, "tier1", "tier status1"}, {goldSign, "tier2", "tier status2"}, {kingSign, "tier3", "tier status3"}};

  int threshold(int tier) const { return row[signThreshold(tier)]; }

  // Gives each tier a third of the bar, however far apart the thresholds are. With thresholds 100,
  // 300 and 600 and 200 recharged, the shares are 1, 0.5 and 0, so the bar is half full.
  void showProgress(int charged) {
    float share = 0;
    int below = 0;
    for (const Tier& tier : tiers) {
      const int wanted = threshold(tier.number);
      const bool reached = charged >= wanted;
      // The highest tier has no next threshold, so it is excluded before the lookup.
      const bool surpassed = tier.number < kingSign && charged >= threshold(tier.number + 1);
      write(tier.status, surpassed ? red("已超越") : reached ? green("已达标") : red("未达标"));
      // At least 1, so that equal thresholds don't lead to a division by zero.
      const int step = std::max(wanted - below, 1);
      share += std::clamp(static_cast<float>(charged - below) / static_cast<float>(step), 0.f, 1.f) / 3;
      below = wanted;
    }
    const Ref<Image> bar = widget<Image>("progress fill");
    bar->showLeft(bar->size().width * share);
    const bool done = charged >= threshold(kingSign);
    write("sign text", done ? "今日已达标" : "我要签到");
    grey("sign", done);
  }

  // Changes the selection, condition and rewards, but not the progress, which doesn't depend on
  // the tier looked at.
  void show(const Tier& shown) {
    for (const Tier& tier : tiers) widget<Image>(tier.button)->wear(tier.number == shown.number ? "row.on" : "row.off");
    write("condition", white("充值") + green(std::to_string(threshold(shown.number)) + "元宝") + white("可获得："));
    g_InitItemCell(*this, {.slots = inRow("slot1", 5), .scale = 0.7f}, readRewards(row[signReward(shown.number)]));
  }

  const int day;
  const TableRow row;
};

Slot<KingSign_RewardShow> dialog{[] { return UI_KingSign_RewardShow(kingSignRecord->dayOfIt()); }};

}  // namespace

NodeRef UI_KingSign_RewardShow(int day) { return dialog.open(day); }
