/*
 * Shows a pop-up with the hero's collected and usable recharge badges above fixed rules about
 * them. The text is written once when the page is built and again on each `heroChanged`, so the
 * numbers follow the hero while it is open. One slot holds the page.
 */
#include "base/screen.h"
#include "screens/activities.h"
#include "world/roles.h"

namespace {

// Calling such an ink with words gives marked-up text.
constexpr Ink white{18, COLOR_RICH::White}, red{18, COLOR_RICH::Red};

class BadgeTips : public Page {
 public:
  BadgeTips() : Page("特惠活动tips") {
    for (const Tag tag : {Tag("mask"), Tag("close")}) onTap(tag, Sound::close, [this] { close(); });
    listen(heroChanged, [this] { update(); });
    update();
  }

  void update() override {
    using namespace COLOR_RICH;
    const auto count = [](const char* words, int badges) {
      return markup(22, PaleGold, words) + markup(22, Green, std::to_string(badges));
    };
    const auto hero = PlayerPool.getHero();
    write("badges", count("已累计充值徽章：", hero->maxBadge) + "\n" + count("可使用充值徽章：", hero->nowBadge) + "\n\n" +
                        white("1. 充值徽章为活动货币，每充值10元宝可获得10个徽章。\n") +
                        red("2. 充值徽章每周日0:00点清空，可使用的充值徽章需尽快参与活动。\n") +
                        white("3. 已累计的充值徽章可用于参与各类运营活动的特殊条件。"));
  }
};

Slot<BadgeTips> popUp;

}  // namespace

NodeRef UI_Activity_Tips() { return popUp.open(); }
