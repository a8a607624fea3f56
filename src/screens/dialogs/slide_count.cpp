/*
 * Asks for a number of purchases, either of something with a plain price or of battle pass levels
 * paid in points. Whether offer.level is set decides which widgets are shown and whether update()
 * writes the sentence and the points itself. The chooser calls update() on a change of the count,
 * and "buy" passes the count on before the dialog closes.
 */
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/asker.h"
#include "screens/kit/choice.h"
#include "screens/kit/count_chooser.h"
#include "state/amounts.h"
#include "state/battle_pass.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink gray{20, Gray}, green{20, Green}, paleGold{20, PaleGold};

constexpr CountForm slider;

class CommonSlideTipBox : public Page {
 public:
  CommonSlideTipBox(const std::string& text, SlideCount given) : Page("通用购买二级面板"), offer(std::move(given)) {
    write("offer", text);
    showIf(!offer.level, "amount");
    showIf(!offer.level, "price row");
    showIf(offer.level.has_value(), "pass points");
    count.offer(offer.maxCount);
    update();
    // Comes after update(), which replaces the caller's text when levels are sold.
    fitText(*this, "offer");

    onTap("buy", [this] {
      const Asker::Answer answered(asker);
      if (offer.onOk) offer.onOk(count.count());
      close();
    });
    grey("buy", offer.maxCount < 1);
    onTap("close", [this] { close(); });
    onTap("cancel", [this] { close(); });
  }

  void update() override {
    const int chosen = count.count();
    const std::int64_t price = inAll(offer.unitPrice, chosen);
    write("amount", "数量：" + std::to_string(chosen));
    write("cost", std::to_string(price));
    if (!offer.level) return;

    const int points = DragonWarfareInfo->curjifen;
    // The level reached is the present one plus the count: at level 12, a count of 3 announces
    // level 15.
    write("offer", gray("购买") + green(chosen) + gray("级，升至") + green(chosen + *offer.level) + gray("级"));
    // Red if the points don't cover the price: with 100 points at 30 a level, 3 levels (90) are
    // green and 4 (120) red. Exactly enough is green.
    write("points needed", paleGold("消耗战令积分：") + markup(20, points < price ? Red : Green, price));
    write("points left", paleGold("当前剩余积分：") + markup(20, points <= 0 ? Red : Green, points));
  }

 private:
  Asker asker{*this};
  SlideCount offer;
  CountChooser count{*this, slider, [this](int) { update(); }};
};

Slot<CommonSlideTipBox> dialog{[] { return UI_CommonSlideTipBox("今日可购买次数无限制", {.unitPrice = 30, .maxCount = 33}); }};

}  // namespace

NodeRef UI_CommonSlideTipBox(const std::string& text, SlideCount offer) { return dialog.open(text, std::move(offer)); }
void CloseUI_CommonSlideTipBox() { dialog.close(); }
