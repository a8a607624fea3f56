/*
 * Sells further attempts for the cross-server bouts, as many as the daily limit leaves. The
 * remainder is offered anew whenever the contests change, and the dialog closes once nothing is
 * left.
 */
#include <algorithm>

#include "base/globals.h"
#include "base/screen.h"
#include "screens/arena/pages.h"
#include "screens/kit/purchase.h"
#include "state/contests.h"

namespace {

class OneVOne_Buy : public PurchasePage {
 public:
  OneVOne_Buy() : PurchasePage(globalValue(Global::contestBoutPrice).number()) {
    Image& ticket = widget("goods icon")->addNew<Image>();
    ticket.show("skin/icon/duel.png");
    ticket.setSize(widget("goods icon")->size());
    ticket.setPosition(widget("goods icon")->centre());
    hide({"count"});  // the question names the number
    listen(contestsChanged, [this] { offerRest(); });
    offerRest();
  }

  void update() override {
    PurchasePage::update();
    write("question", markup(22, COLOR_RICH::White, "购买挑战次数：" + std::to_string(chosen())) + "\n" +
                          markup(20, COLOR_RICH::Red, "未使用的次数会在0点被重置"));
  }

 private:
  void offerRest() {
    const int left = static_cast<int>(globalValue(Global::contestBoutsSoldPerDay)) - OneVOneInfo->nBuyTimes;
    // With 5 sold per day and 3 bought, 2 are offered. The lower bound keeps the offer from going
    // negative if more were bought than the limit now allows.
    offer(std::max(left, 0), buyAttempts, stays);
    if (left < 1) close();
  }
};

Slot<OneVOne_Buy> dialog;

}  // namespace

NodeRef UI_OneVOne_Buy() { return dialog.open(); }
