// The tip about a suit of looks and its bonuses.
#include <algorithm>
#include <cmath>

#include "base/classes.h"
#include "base/screen.h"
#include "screens/wardrobe.h"
#include "state/attributes.h"
#include "state/chat_text.h"
#include "state/wardrobe.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, yellow{20, COLOR_RICH::Yellow};

// The number of labels on the page. A suit with fewer looks fills the rest with "not open yet",
// and looks beyond the fourth aren't written.
constexpr int parts = 4;
// A bonus for wearing a number of pieces, with the labels for its title, its present values, the
// gain of the next tier and the values of the highest tier.
constexpr struct Bonus {
  int pieces;
  Tag title, now, gain, most;
} bonuses[] = {{4, "four pieces", "four now", "four gain", "four most"}, {2, "two pieces", "two now", "two gain", "two most"}};

// The hero's class picks the column. writeBonus() also asks for tier 0 and for one above the
// highest, and copes with attributes that are missing there.
Attributes bonusOf(int suit, int pieces, int tier) {
  return getAttrsByStr(yiguitaozhuang_table_index(suit, pieces, tier)[columnOfClass("战士套装属性", PlayerPool.getHero()->job)]);
}

class HeroTitleTips : public Page {
 public:
  explicit HeroTitleTips(int suit) : Page("衣柜套装tips") {
    onTap("beside", [this] { close(); });
    const int most = highestTierOfSuit(suit);
    write("heading", yellow("当前套装部位详情(最高" + std::to_string(most) + "阶)"));
    const std::vector<int> looks = looksOfSuit(suit);
    for (int part = 0; part < parts; ++part) {
      if (part < std::ssize(looks)) writePart(nth("part", part), looks[part]);
      else write(nth("part", part), markup(20, COLOR_RICH::Gray, "暂未开放"));
    }
    for (const Bonus& bonus : bonuses) writeBonus(bonus, suit, tierOfSuit(suit, bonus.pieces, WardrobeInfo->tiers), most);
    // Measures the labels, so it has to come after all texts are written.
    fitTexts();
  }

 private:
  void writePart(Tag label, int item) {
    const TableRow look = yigui_tbl_index(item);
    const int tier = WardrobeInfo->tierOf(item);
    const std::string_view full = look["外观名称"];
    // Cuts the name before a full-width bracket. Without one, find() gives npos and the whole name
    // stays.
    const std::string shown(full.substr(0, full.find("（")));
    // The look's place in the wardrobe: its category, its index there, and the tab.
    const int category = look["分类"];
    // The tab is the table's value for these two categories and one more for the others: 2 stays 2
    // or becomes 3.
    const bool ownCount = category == YGT_SHENWU || category == wholeLooks;
    const std::string place =
        std::to_string(category) + "|" + look["索引ID"] + "|" + std::to_string(look["标签id"].integer() + (ownCount ? 0 : 1));
    write(label, markup(20, tier ? COLOR_RICH::Green : COLOR_RICH::Gray, 11,
                        look["分类名称"] + "-" + link("打开衣柜页签", shown + "(" + std::to_string(tier) + "阶)", place)));
    widget<Label>(label)->onLink([this](const std::string&, const std::string&, const std::string& place) {
      // The tip closes to uncover the wardrobe, which has to be open already, as
      // showWardrobeLook() does nothing without it. It needs the category and the index, and the
      // tab in the link stays unused.
      close();
      const Pieces parts = Split(place, "|");
      showWardrobeLook(parts[0], parts[1]);
    });
  }

  void writeBonus(const Bonus& bonus, int suit, int tier, int most) const {
    const int pieces = bonus.pieces;
    // A bonus that isn't active has tier 0 but still needs a name, so the name is taken from tier
    // 1.
    const std::string name = yiguitaozhuang_table_index(suit, pieces, std::max(tier, 1))["套装名称"];
    write(bonus.title, yellow(name + "-" + std::to_string(pieces) + "件套属性（") +
                           white(tier ? "已激活" + std::to_string(tier) + "阶" : "未激活") + yellow("）："));
    const Attributes has = bonusOf(suit, pieces, tier), next = bonusOf(suit, pieces, tier + 1);
    std::string now, gain, highest;
    // The highest tier decides which attributes are listed, so one that begins at a later tier
    // already appears, with 0. For 10 now, 15 at the next tier and 40 at the highest, the three
    // texts get 10, 5 and 40. Without a value at the next tier, the gain gets no line.
    for (const auto& [type, best] : bonusOf(suit, pieces, most)) {
      const auto present = has.find(type), then = next.find(type);
      const std::int64_t value = present == has.end() ? 0 : present->second;
      now += std::string(AffixexToAttrTypeStr[type]) + ":\t\t" + FormatAttrVal(type, value) + "\n";
      if (then != next.end())
        gain += "\t</Tres/UIEditor/skill/tisheng2.png,0,0T/>" + FormatAttrVal(type, then->second - value) + "\n";
      highest += tier < most ? "满阶（" + FormatAttrVal(type, best) + "）\n" : "（当前已满阶）\n";
    }
    write(bonus.now, markup(18, COLOR_RICH::White, now));
    write(bonus.gain, markup(18, COLOR_RICH::Green, gain));
    write(bonus.most, markup(18, COLOR_RICH::Red, highest));
  }

  // Makes the panel as large as its texts.
  void fitTexts() const {
    for (const Bonus& bonus : bonuses)
      for (const Tag tag : {bonus.now, bonus.gain, bonus.most}) {
        const Ref<Label> text = widget<Label>(tag);
        // Has to be read before the size is cleared, because it is the least width that the label
        // gets back.
        const float usual = text->size().width;
        text->setSize({});  // no line wraps, so that the lines of the three texts stay side by side
        const Size needed = text->textSize();
        // Rounded up, as a width of 120.3 cut to 120 could wrap the longest line.
        text->setSize({std::max(usual, std::ceil(needed.width)), std::ceil(needed.height)});
      }
    // Has to run before the size of "texts" is read below, so that it includes the new sizes of
    // the labels.
    arrangeContainers();
    constexpr float margin = 16;
    const NodeRef panel = widget("panel"), texts = widget("texts");
    panel->setSize({texts->size().width + 2 * margin, texts->size().height + 2 * margin});
    texts->setPosition(panel->centre());
  }
};

Slot<HeroTitleTips> page{[] { return page.open(1); }};

}  // namespace

// The first row with this item decides the suit. An item without a suit gives a message and an
// empty reference.
NodeRef UI_HeroTitleTips(int itemId) {
  for (const TableRow row : mydb_yiguishengji_tbl)
    if (row["对应物品id"] == itemId) return page.open(int(row["触发套装id"]));
  PushMsg("该外观不属于任何套装");
  return {};
}
