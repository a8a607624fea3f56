#include "screens/kit/growth.h"

#include "base/colours.h"
#include "base/roles.h"
#include "base/row.h"
#include "engine/action.h"
#include "screens/kit/item_icon.h"

namespace {

struct Grown {
  int type;
  std::int64_t now;
  std::optional<std::int64_t> next;
};

class GrowthRow : public Row<Grown> {
 public:
  GrowthRow() : Row("成长属性") {
    widget(4)->run(repeated(sequence({fadeTo(0.8f, 160), fadeTo(0.8f, 255)}), forEver));
  }
  void draw(const Grown& attribute) override {
    write(1, AffixexToAttrTypeStr[attribute.type]);
    write(2, markup(20, COLOR_RICH::Orange, FormatAttrVal(attribute.type, attribute.now)));
    showIf(attribute.next.has_value(), 3);
    write(4, attribute.next ? markup(20, COLOR_RICH::Green, FormatAttrVal(attribute.type, *attribute.next)) : "");
  }
};

std::int64_t valueOf(const Attributes& attributes, int type) {
  const auto found = attributes.find(type);
  return found == attributes.end() ? 0 : found->second;
}

}  // namespace

void showGrowth(ListView rows, const Attributes& now, const std::optional<Attributes>& next) {
  std::vector<Grown> shown;
  for (const auto& [type, value] : next ? *next : now)
    shown.push_back({type, valueOf(now, type), next ? std::optional(value) : std::nullopt});
  rows.renew<GrowthRow>(shown, {.gap = 4});
}

std::int64_t heldOf(int itemId) {
  constexpr int gold = 701001, ingots = 701002;
  if (itemId == gold) return PlayerPool.getHero()->dwGold;
  if (itemId == ingots) return PlayerPool.getHero()->dwZhuGold;
  return PackageInfo.getBagItemNumNotInBaiTan(itemId);
}

bool showCost(const Widgets& page, CostLine line, int itemId, std::int64_t needed) {
  const std::int64_t held = heldOf(itemId);
  const bool enough = held >= needed;
  iconIn(page.widget(line.icon), 0.7f).setItemData(itemId);
  page.write(line.text, markup(20, enough ? COLOR_RICH::White : COLOR_RICH::Red,
                               returnNumerStr(static_cast<double>(held)) + "/" +
                                   returnNumerStr(static_cast<double>(needed))));
  return enough;
}
