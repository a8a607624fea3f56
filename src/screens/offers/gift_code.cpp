/*
 * Lets the player type in a gift code, checks its length and sends it on; an empty field is
 * ignored.
 */
#include "base/screen.h"
#include "screens/kit/welfare_tab.h"
#include "screens/offers.h"

namespace {

class GiftExchange : public Page {
 public:
  GiftExchange() : Page("竞猜礼包兑换") {
    onTap("redeem", [this] { claim(); });
  }

 private:
  // Sends the code with its kind, which follows from its length.
  void claim() const {
    const std::string& code = widget<Edit>("code")->text();
    if (code.empty()) return;
    // Other lengths get a message and aren't sent, so the next line can take anything but 6 to be
    // 8.
    if (code.size() != 6 && code.size() != 8) return PushMsg(740001);
    redeemCode(code, code.size() == 6 ? 1 : 2);
  }
};

Slot<GiftExchange> page{[] { return UI_welfareManager(welfareType::giftCode); }};
const WelfareTab tab{welfareType::giftCode, "礼包兑换", page, [] { return page.open(); }};

}  // namespace
