/*
 * Asks for a number of purchases and shows what they cost. The count lives in the CountChooser: a
 * change of it runs compare(), which redraws the price through update() and then tells the
 * caller's onChange. A change of the hero takes the same path, because his ingots decide the
 * colour of the price.
 */
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/asker.h"
#include "screens/kit/choice.h"
#include "screens/kit/count_chooser.h"
#include "state/amounts.h"
#include "world/roles.h"

namespace {

constexpr CountForm slider{.least = 0, .nearest = true, .onTrackOnly = true};

class CommonBuyTipBox : public Page {
 public:
  CommonBuyTipBox(const std::string& text, BuyCount given) : Page("副本提示"), offer(std::move(given)) {
    write("question", text);
    showIf(!offer.onChange, "count");
    showIf(static_cast<bool>(offer.onChange), "comparison");
    fitText(*this, "question");
    count.offer(offer.maxCount, offer.defaultCount);
    listen(heroChanged, [this] { compare(); });
    // Calls update() rather than compare(), so opening the dialog this way doesn't run onChange.
    update();

    onTap("no", Sound::close, [this] {
      const Asker::Answer answered(asker);
      if (offer.onCancel) offer.onCancel();
      close();
    });
    onTap("yes", Sound::close, [this] {
      const Asker::Answer answered(asker);
      if (offer.onOk) offer.onOk(count.count());
      close();
    });
  }

  void update() override {
    const std::int64_t total = inAll(offer.unitCost, count.count());
    // A price equal to what he has is payable: for a total of 150, 149 ingots give red and 150
    // give pale gold. The colour is the sole effect; "yes" calls onOk either way.
    const bool tooMuch = PlayerPool.getHero()->dwZhuGold < total;
    write("count", std::to_string(count.count()));
    write("price", markup(23, tooMuch ? COLOR_RICH::Red : COLOR_RICH::PaleGold, total));
  }

 private:
  void compare() {
    update();
    if (offer.onChange) offer.onChange(count.count());
  }

  Asker asker{*this};
  BuyCount offer;
  CountChooser count{*this, slider, [this](int) { compare(); }};
};

Slot<CommonBuyTipBox> dialog{[] { return UI_CommonBuyTipBox("请选择要购买的挑战次数", {.maxCount = 10, .unitCost = 50}); }};

}  // namespace

NodeRef UI_CommonBuyTipBox(const std::string& text, BuyCount offer) { return dialog.open(text, std::move(offer)); }
void CloseUI_CommonBuyTipBox() { dialog.close(); }
