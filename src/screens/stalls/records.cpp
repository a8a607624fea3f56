#include "base/roles.h"
#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/stalls/pages.h"

namespace {

using namespace COLOR_RICH;

class RecordRow : public Row<StallGoods> {
 public:
  RecordRow() : Row("摊位6.5") {}
  void draw(const StallGoods& good) override {
    iconIn(widget(7673)).setItemDataByCItem(good.item);
    iconIn(widget(7673)).setTouchable(false);
    write(10782, markup(22, itemColour(good.item), goodName(good.item)));
    write(26817, markup(22, PaleGold, "成交价：") + markup(22, White, good.costyb));
  }
};

constexpr int lowTaxLevel = 2, highTax = 138, lowTax = 139;  // rows of the constants, in ten-thousandths

class BaiTan_YBGET : public Page {
 public:
  BaiTan_YBGET() : Page("摊位8") {
    for (const int button : {23180, 4296}) onTap(button, [this] { close(); });
    onTap(2997, [this] {
      withdrawStallIncome();
      close();
    });
    const std::optional<StallRecord>& record = GetBaiTanGroupData();
    const bool paysLess = PlayerPool.getHero()->VIPLevel >= lowTaxLevel;
    showIf(record && !paysLess, 35922);
    if (!record) return;
    const std::int64_t rate = globalValue(paysLess ? lowTax : highTax).integer();
    const std::int64_t tax = (record->ybret * rate + 9999) / 10000, net = record->ybret - tax;
    const auto line = [](std::string_view caption, const std::string& value) {
      return markup(22, White, caption) + markup(22, "227-166-66-255", value);
    };
    write(64415, line("储存元宝：", std::to_string(record->ybret)) + "\n" +
                     line("交易税：", std::to_string(tax) + "(" + percent(rate) + ")") + "\n" +
                     line("可获得元宝：", std::to_string(net)) + "\n" + line("可获得交易额度：", std::to_string(net)));
    write(52015, markup(20, "245-236-107-255", "VIP2") +
                     markup(20, "233-170-66-255", "只需缴纳" + percent(globalValue(lowTax).integer()) + "交易税"));
  }

 private:
  static std::string percent(std::int64_t rate) { return numberText(static_cast<double>(rate) / 100) + "%"; }
};

Slot<BaiTan_YBGET> withdrawal;

}  // namespace

TradeRecords::TradeRecords() : TabPart("摊位6") {}

void TradeRecords::update() {
  const std::optional<StallRecord>& record = GetBaiTanGroupData();
  if (!record) return;
  showIf(record->logs.empty(), 36639);
  showIf(record->buylogs.empty(), 55393);
  list(7394).renew<RecordRow>(record->logs, {.gap = 4});
  list(18966).renew<RecordRow>(record->buylogs, {.gap = 4});
}

NodeRef UI_BaiTan_YBGET() { return withdrawal.open(); }
