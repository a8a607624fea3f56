/*
 * Sells ingots for money. The page lists a fixed set of pay ids, each drawn with its price and the
 * ingots it yields, and a tap hands the id to doPaySDK. Two listeners outside the page answer
 * payment events with message boxes, so they work whether or not the page is open.
 */
#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/asker.h"
#include "screens/kit/link_action.h"
#include "screens/shop.h"
#include "state/free_payments.h"
#include "state/shop.h"
#include "world/roles.h"

namespace {

const std::vector<int> offers{1, 2, 3, 4, 5, 6, 9};  // pay ids
constexpr int ingotsForAYuan = 10;

class OfferCell : public Row<int> {
 public:
  OfferCell() : Row("充值档位") {
    onTap("buy", [this] { doPaySDK(entry()); });
  }
  void draw(const int& payId) override {
    const int yuan = priceInYuan(payId);
    // The picture number is the place in `offers`, counted from 1, and not the id itself: pay id 9
    // stands at index 6 and takes ingots_7.png. The ids therefore have to stay in ascending order.
    const auto piles = std::ranges::find(offers, payId) - offers.begin() + 1;  // the more, the higher
    picture("pile", "skin/thing/ingots_" + std::to_string(piles) + ".png");
    write("ingots", std::to_string(yuan * ingotsForAYuan) + "元宝");
    write("price", "￥" + std::to_string(yuan));
  }
};

class payMain : public Page {
 public:
  payMain() : Page("充值") {
    onTap("close", Sound::close, [this] { close(); });
    listen(heroChanged, [this] { update(); });
    list("offers").show<OfferCell>(offers, {.gap = 12, .perLine = 4});
    update();
  }
  void update() override { write("held", std::to_string(PlayerPool.getHero()->dwZhuGold)); }
};

Slot<payMain> page;
const Listening twice = orderedBefore.listen([](const std::function<void()>& again) {
  PushUI(UI_CommonTipBox("您购买的商品尚未到账。如果已经付款，请耐心等待；如果没有付款，可以重新购买。",
                         {.onOk = again, .okText = "重新购买"}));
});
const Listening free = paymentWasFree.listen([](const std::string& text) {
  const OutlivesAsker notice;  // an offer closes when it has been bought
  PushUI(UI_CommonTipBox3(text, {.buttonText = "知道了"}));
});
const LinkAction link{"充值面板", [](auto&) { PushUI(UI_payMain()); }};

}  // namespace

NodeRef UI_payMain() { return page.open(); }
