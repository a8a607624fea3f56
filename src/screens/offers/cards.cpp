// Cards that give ingots every day: one for a month, one for ever.
#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/kit/welfare_tab.h"
#include "screens/offers.h"
#include "state/shop.h"
#include "world/roles.h"

namespace {

// Ties a card to the widgets that show it. The card is held by reference, so it has to exist as
// long as the program runs.
struct Place {
  const RechargeCard& card;
  Tag button, caption, status, lasting, dot;
  const char* lasts;
};
// The order matters: update() writes the status lines by index, with the monthly card at 0 and the
// lifetime card at 1.
constexpr Place places[] = {{monthlyCard, "act0", "act0 words", "status0", "lasting0", "dot0", "持续30天"},
                            {lifetimeCard, "act1", "act1 words", "status1", "lasting1", "dot1", "永久生效"}};

class Activity_WelfareCard : public Page {
 public:
  Activity_WelfareCard() : Page("竞猜活动3") {
    for (const Place& place : places) {
      write(place.lasting, markup(20, COLOR_RICH::Green, place.lasts), Align::centre);
      // Captures the card itself and not `place`, which is only the loop's variable. The card is
      // still there when the tap comes.
      onTap(place.button, [&card = place.card] {
        // One button does two things: with the card it claims the ingots, without it it starts the
        // purchase.
        if (card.isHeld()) return send_msg_20_71(card.kind);
        doPaySDK(card.payId, 1, [&card] { return card.isHeld(); });
      });
    }
    write("privileges",
          markup(19, COLOR_RICH::Green,
                 "个人副本双倍免费领\n一键合成,镇妖塔免费重置\n环式任务3倍领取" + std::to_string(monthCardTenths) + "折优惠"),
          Align::centre);
    listen(heroChanged, [this] { update(); });
    update();
  }

  void update() override {
    using namespace COLOR_RICH;
    for (const Place& place : places) {
      // There are three states: not held shows the price, held shows the free claim with a dot,
      // and paid shows a grey button. `paid` includes `held`, so a card that isn't held can always
      // be bought.
      const bool held = place.card.isHeld(), paid = held && place.card.hasPaid();
      const std::string price = "￥" + std::to_string(place.card.yuan);
      write(place.caption, markup(22, paid ? Gray : White, paid ? "已领取" : held ? "免费领取" : price), Align::centre);
      grey(place.button, paid);
      showIf(held && !paid, place.dot);
    }
    // The line stays visible even if it is empty, so that both cards look alike.
    const int daysLeft = PlayerPool.getHero()->monthcardleftdays;
    write(places[0].status, monthlyCard.isHeld() ? markup(22, Green, std::to_string(daysLeft) + "天") : "", Align::centre);
    write(places[1].status, lifetimeCard.isHeld() ? markup(22, BGold, "永久免费领取") : "", Align::centre);
  }
};

// The page lives as a tab of the welfare centre. Opening it through the slot therefore opens the
// centre on this tab, while the tab below opens the page itself.
Slot<Activity_WelfareCard> page{[] { return UI_welfareManager(welfareType::monthCard); }};
// The dot outside the page counts what WelfareInfo reports as waiting, so it works without the
// page being open.
const RedDot dot{"UI_Activity_WelfareCard", [] { return WelfareInfo->waiting(welfareType::monthCard) > 0; }};
const WelfareTab tab{welfareType::monthCard, "月卡特权", page, [] { return page.open(); }};

}  // namespace
