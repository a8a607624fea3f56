/*
 * Lists the hero's past sales and purchases and lets him claim the ingots that his stall has
 * earned. Both pages draw from the stall record, and neither invents values while there is none.
 * The claim page works out tax and payout only to show them; the confirmation sends a request
 * without any sum.
 */
#include "base/globals.h"
#include "base/screen.h"
#include "screens/kit/asker.h"
#include "screens/kit/item_icon.h"
#include "screens/stalls/pages.h"
#include "state/amounts.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

class RecordRow : public Row<StallGoods> {
 public:
  RecordRow() : Row("摊位6.5") {}
  void draw(const StallGoods& good) override {
    iconIn(widget("icon")).setItemDataByCItem(good.item);
    iconIn(widget("icon")).setTouchable(false);
    write("name", markup(26, itemColour(good.item), goodName(good.item)));
    write("price", markup(22, PaleGold, "成交价：") + markup(22, White, good.costyb));
  }
};

// The first VIP level that pays the lower tax. The offer text below names this level in words, so
// both must change together.
constexpr int lowTaxLevel = 2;

class BaiTan_YBGET : public Page {
 public:
  BaiTan_YBGET() : Page("摊位8") {
    for (const Tag button : {Tag("close"), Tag("cancel")}) onTap(button, [this] { close(); });
    onTap("ok", [this] {
      const Asker::Answer answered(asker);
      withdrawStallIncome();
      close();
    });
    for (Event<>* change : {&stallsChanged, &heroChanged}) listen(*change, [this] { update(); });
    update();
  }

  void update() override {
    const std::optional<StallRecord>& record = GetBaiTanGroupData();
    const bool paysLess = PlayerPool.getHero()->VIPLevel >= lowTaxLevel;
    showIf(record && !paysLess, "offer");
    // Without a record the page stays open without new sums, until stallsChanged brings one.
    if (!record) return;
    if (record->ybret == 0) return close();  // all earnings have been claimed
    const std::int64_t rate = globalValue(paysLess ? Global::stallTaxForVips : Global::stallTax).integer();
    // The rate counts hundredths of a percent, so 10'000 is the whole. At a rate of 500, 1280
    // ingots leave 1280 * 9500 / 10'000 = 1216, and the tax is 64. Taking the tax as the remainder
    // makes both parts add up to the income, however the share is rounded.
    const std::int64_t net = partOf(record->ybret, static_cast<int>(10'000 - rate)), tax = record->ybret - net;
    const auto line = [](std::string_view caption, const std::string& value) {
      return markup(22, White, caption) + markup(22, "227-166-66-255", value);
    };
    write("sums", line("储存元宝：", std::to_string(record->ybret)) + "\n" +
                      line("交易税：", std::to_string(tax) + "(" + percent(rate) + ")") + "\n" +
                      line("可获得元宝：", std::to_string(net)) + "\n" + line("可获得交易额度：", std::to_string(net)));
    write("offer text",
          markup(20, "245-236-107-255", "VIP2") +
              markup(20, "233-170-66-255", "只需缴纳" + percent(globalValue(Global::stallTaxForVips).integer()) + "交易税"));
  }

 private:
  Asker asker{*this};
  // Divides as a floating-point number to keep fractions: a rate of 250 is 2.5 percent.
  static std::string percent(std::int64_t rate) { return numberText(static_cast<double>(rate) / 100) + "%"; }
};

// Opened without a caller, the page first gets a record with some income, since update() shows no
// sums without a record and closes at an income of 0.
Slot<BaiTan_YBGET> withdrawal{[] {
  stallRecord->emplace().ybret = 1280;
  return UI_BaiTan_YBGET();
}};

}  // namespace

TradeRecords::TradeRecords() : TabPart("摊位6") {
  for (const Tag rows : {Tag("sold"), Tag("bought")}) list(rows)->showBar(false);
}

void TradeRecords::update() {
  const std::optional<StallRecord>& record = GetBaiTanGroupData();
  // Leaves the page as it is, rather than claim that nothing was sold or bought.
  if (!record) return;
  showIf(record->logs.empty(), "nothing sold");
  showIf(record->buylogs.empty(), "nothing bought");
  list("sold").renew<RecordRow>(record->logs, {.gap = 4});
  list("bought").renew<RecordRow>(record->buylogs, {.gap = 4});
}

NodeRef UI_BaiTan_YBGET() { return withdrawal.open(); }
