// The tip about a suit of looks. Two looks of it give a bonus and four give another, both of which grow with the looks' tiers.
#include <algorithm>

#include "base/classes.h"
#include "base/roles.h"
#include "base/screen.h"
#include "screens/wardrobe.h"
#include "state/attributes.h"
#include "state/chat_text.h"
#include "state/items.h"
#include "state/wardrobe.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, yellow{20, COLOR_RICH::Yellow};

constexpr int parts = 4;
constexpr struct {
  int pieces;
  Tag title, attributes;
} bonuses[] = {{4, "four pieces", "four bonuses"}, {2, "two pieces", "two bonuses"}};

Attributes bonusOf(int suit, int pieces, int tier) {
  return getAttrsByStr(yiguitaozhuang_table_index(suit, pieces, tier)[columnOfClass("战士套装属性", PlayerPool.getHero()->job)]);
}

class HeroTitleTips : public Page {
 public:
  explicit HeroTitleTips(int suit) : Page("衣柜套装tips") {
    onTap("beside", [this] { close(); });
    onTap("close", Sound::close, [this] { close(); });
    int most = 0;
    while (yiguitaozhuang_table_index(suit, 2, most + 1)) ++most;
    write("heading", yellow("当前套装部位详情(最高" + std::to_string(most) + "阶)"));

    std::vector<int> looks;  // no look twice, since the table may have a row for each tier
    for (const TableRow row : mydb_yiguishengji_tbl)
      if (const int item = row["对应物品id"]; row["触发套装id"] == suit && !std::ranges::count(looks, item))
        looks.push_back(item);
    std::array<int, parts> tiers{};
    for (int part = 0; part < parts; ++part) {
      if (part >= std::ssize(looks)) {
        write(nth("part", part), markup(20, COLOR_RICH::Gray, "暂未开放"));
        continue;
      }
      tiers[part] = WardrobeInfo->tierOf(looks[part]);
      writePart(nth("part", part), yigui_tbl_index(looks[part]), tiers[part]);
    }
    std::ranges::sort(tiers, std::greater());
    // The lowest tier among the best two or four looks decides on the bonus.
    for (const auto& [pieces, title, attributes] : bonuses)
      writeBonus(suit, pieces, std::min(tiers[pieces - 1], most), most, title, attributes);
  }

 private:
  void writePart(Tag label, const TableRow& look, int tier) {
    const std::string_view full = look["外观名称"];
    const std::string shown(full.substr(0, full.find("（")));
    // The look's place in the wardrobe: its category, its index there, and the tab.
    const int category = look["分类"];
    const bool ownCount = category == YGT_SHENWU || category == wholeLooks;
    const std::string place =
        std::to_string(category) + "|" + look["索引ID"] + "|" + std::to_string(look["标签id"].integer() + (ownCount ? 0 : 1));
    write(label, markup(20, tier ? COLOR_RICH::Green : COLOR_RICH::Gray, 11,
                        look["分类名称"] + "-" + link("打开衣柜页签", shown + "(" + std::to_string(tier) + "阶)", place)));
    widget<Label>(label)->onLink([this](const std::string&, const std::string&, const std::string& place) {
      close();
      const Pieces parts = Split(place, "|");
      showWardrobeLook(parts[0], parts[1]);
    });
  }

  void writeBonus(int suit, int pieces, int tier, int most, Tag title, Tag attributes) const {
    const std::string name = yiguitaozhuang_table_index(suit, pieces, std::max(tier, 1))["套装名称"];
    write(title, yellow(name + "-" + std::to_string(pieces) + "件套属性（") +
                     white(tier ? "已激活" + std::to_string(tier) + "阶" : "未激活") + yellow("）："));
    const Attributes now = bonusOf(suit, pieces, tier), next = bonusOf(suit, pieces, tier + 1),
                     best = bonusOf(suit, pieces, most);
    std::string text;
    for (const auto& [type, highest] : best) {
      const auto has = now.find(type), then = next.find(type);
      const std::int64_t value = has == now.end() ? 0 : has->second;
      text += markup(18, COLOR_RICH::White, std::string(AffixexToAttrTypeStr[type]) + "：" + FormatAttrVal(type, value));
      if (then != next.end()) text += markup(18, COLOR_RICH::Green, "  +" + FormatAttrVal(type, then->second - value));
      text += markup(18, COLOR_RICH::Red, tier < most ? "  满阶（" + FormatAttrVal(type, highest) + "）\n" : "（当前已满阶）\n");
    }
    list(attributes).write(text);
  }
};

Slot<HeroTitleTips> page{[] { return page.open(1); }};

}  // namespace

NodeRef UI_HeroTitleTips(int itemId) {
  for (const TableRow row : mydb_yiguishengji_tbl)
    if (row["对应物品id"] == itemId) return page.open(int(row["触发套装id"]));
  PushMsg("该外观不属于任何套装");
  return {};
}
