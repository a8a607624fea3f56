#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/choice.h"
#include "screens/kit/count_chooser.h"
#include "state/amounts.h"
#include "state/battle_pass.h"

namespace {

using namespace COLOR_RICH;

constexpr CountForm slider{.minus = 44564, .plus = 11440, .track = 18639, .knob = 9334, .fill = 15177};
constexpr int priceRow = 31997, passPoints = 8414;

class CommonSlideTipBox : public Page {
 public:
  CommonSlideTipBox(const std::string& text, SlideCount given)
      : Page("通用购买二级面板"), offer(std::move(given)) {
    write(43838, text);
    for (const int tag : {21214, priceRow}) showIf(!offer.level, tag);
    showIf(offer.level.has_value(), passPoints);
    count.offer(offer.maxCount);
    update();
    fitText(*this, 43838);

    onTap(31451, [this] {
      if (offer.onOk) offer.onOk(count.count());
      close();
    });
    grey(31451, offer.maxCount < 1);
    for (const int button : {58116, 8016}) onTap(button, [this] { close(); });
  }

  void update() override {
    const int chosen = count.count();
    const std::int64_t price = inAll(offer.unitPrice, chosen);
    write(21214, "数量：" + std::to_string(chosen));
    write(58316, std::to_string(price));
    if (!offer.level) return;

    const int points = DragonWarfareInfo->curjifen;
    write(43838, markup(20, Gray, "购买") + markup(20, Green, chosen) + markup(20, Gray, "级，升至") +
                     markup(20, Green, chosen + *offer.level) + markup(20, Gray, "级"));
    write(24241, markup(20, PaleGold, "消耗战令积分：") + markup(20, points < price ? Red : Green, price));
    write(13644, markup(20, PaleGold, "当前剩余积分：") + markup(20, points <= 0 ? Red : Green, points));
  }

 private:
  SlideCount offer;
  CountChooser count{*this, slider, [this](int) { update(); }};
};

Slot<CommonSlideTipBox> dialog{
    [] { return UI_CommonSlideTipBox("今日可购买次数无限制", {.unitPrice = 30, .maxCount = 33}); }};

}  // namespace

NodeRef UI_CommonSlideTipBox(const std::string& text, SlideCount offer) {
  return dialog.open(text, std::move(offer));
}
void CloseUI_CommonSlideTipBox() { dialog.close(); }
