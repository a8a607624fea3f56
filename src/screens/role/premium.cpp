// Pays into the fund that protects insured equipment when the hero dies.
#include "base/globals.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/role.h"
#include "state/function_gate.h"
#include "state/insurance.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, green{24, COLOR_RICH::Green};

// Returns the positions of worn pieces that aren't insured, though the fund would be enough for each of them alone.
std::vector<int> openPositions() {
  std::vector<int> found;
  // The bound is inclusive, so the king's shoes are examined too. Positions without a piece or
  // already insured are skipped.
  for (int position = 0; position <= Insurance::kingPositions + EQUIP_POS_SHOES; ++position) {
    const std::optional<ItemRecord> worn = Insurance::pieceAt(position);
    if (!worn || InsuredInfo->positions.contains(position)) continue;
    const std::optional<std::int64_t> cost = Insurance::costOf(*worn);
    // The fund isn't reduced between pieces: with 100 in it, two pieces that cost 60 each are both
    // returned. A piece without a cost is left out.
    if (cost && *cost <= InsuredInfo->totalPremium) found.push_back(position);
  }
  return found;
}

void insureRest() {
  // The positions are determined again on confirmation, so a piece insured or taken off while the
  // question was open gets no message.
  for (const int position : openPositions()) send_InsuredPosMsg(position);
}

class InsuredMoney : public Page {
 public:
  InsuredMoney() : Page("投保1") {
    onTap("close", Sound::close, [this] {
      // Decided before the page closes. Afterwards the handler only uses this local value.
      const bool offers = !openPositions().empty();
      close();
      if (offers) PushUI(UI_CommonTipBox("检测到有部分装备未投保，但投保资金足够，是否帮您自动投保？", {.onOk = insureRest}));
    });
    // Buttons count from 0 but the message counts from 1, so the first button sends 1.
    for (int tier = 0; tier < 3; ++tier) onTap(nth("buy", tier), [tier] { send_InsuredMoneyMsg(tier + 1); });
    write("rules", white("1.投保可以同时保护所有已成功投保的装备。\n2.注入投保资金将同时消耗元宝和交易额度。\n"
                         "3.交易额度可通过“") +
                       green("</S充值面板-充值元宝-1S/>") + white("”获得。"));
    listen(heroChanged, [this] { update(); });
    listen(insuranceChanged, [this] { update(); });
    update();
  }

  void update() override {
    const std::int64_t held = PlayerPool.getHero()->dwZhuGold, allowed = InsuredInfo->tradelimit;
    write("ingots", "拥有元宝：" + std::to_string(held));
    write("quota", "拥有交易额度：" + std::to_string(allowed));
    write("fund", "投保资金：" + std::to_string(InsuredInfo->totalPremium));
    for (int tier = 0; tier < 3; ++tier) {
      // One value is the price in both currencies, and both must cover it. With a value of 500,
      // 800 ingots and a quota of 300, the first price is green, the second red and the button
      // grey. Having exactly 500 of each is enough.
      const std::int64_t value = globalValue(premiums[tier]).integer();
      const auto price = [value](std::int64_t has, std::string_view unit) {
        return markup(22, has >= value ? COLOR_RICH::Green : COLOR_RICH::Red, static_cast<double>(value)) +
               markup(22, COLOR_RICH::Orange, unit);
      };
      write(nth("ingot price", tier), price(held, "元宝"));
      write(nth("quota price", tier), price(allowed, "交易额度"));
      grey(nth("buy", tier), held < value || allowed < value);
    }
  }
};

Slot<InsuredMoney> page;

const FunctionOpener opener{features::insurance, [] { return UI_InsuredMoney(); }};

}  // namespace

NodeRef UI_InsuredMoney() { return page.open(); }
