/*
 * Raises the battle patterns, five of which gain stars and levels by paid steps, while the sixth,
 * yin and yang, follows the others. `place` is the chosen pattern, and its step in
 * `battlePatterns` selects the table row from which pictures, stars, levels and attributes are
 * read. A tap in `places` changes the choice, drawArt() shows all buttons and the chosen pattern,
 * and step() describes what the next step costs and brings.
 */
#include "base/colours.h"
#include "base/globals.h"
#include "base/red_dots.h"
#include "base/text.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/level_beads.h"
#include "screens/kit/part.h"
#include "screens/kit/places.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/word_art.h"
#include "state/cultivation.h"
#include "state/function_gate.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, gray{18, COLOR_RICH::Gray}, green{20, COLOR_RICH::Green};

// `yinYang` is the last pattern as well as the number of patterns with stars, so loops up to it
// visit just those that have some.
constexpr int patterns = 6, yinYang = 5, mostStars = 5;
constexpr std::string_view names[patterns] = {"金纹", "木纹", "水纹", "火纹", "土纹", "阴阳纹"};

std::string pictureOf(const Cell& name) { return "res/UIEditor/Ostrel/wuxingzhanwen/" + name + ".png"; }

// Builds the tip from the present row of each pattern. Earth is listed before fire, but `effects`
// is indexed by pattern, not by line, so each explanation stays with its own pattern.
std::string totalText() {
  constexpr std::string_view effects[] = {"影响玩家物理攻击力",
                                          "影响玩家道术攻击力",
                                          "影响玩家魔法攻击力",
                                          "影响玩家在攻击时出现“怒火一击”概率",
                                          "影响玩家物理、魔法、道术防御力",
                                          "大量增加伤害加成，同时降低受到的伤害"};
  std::string text = markup(24, COLOR_RICH::BGold, "战纹总属性：");
  for (const int pattern : {0, 1, 2, 4, 3, 5}) {
    const TableRow row = battlePatterns.rules.row(pattern, battlePatterns.level(pattern));
    text +=
        white("\n" + row["前端属性显示"] + "：") + green(row["前端属性值"]) + gray(std::string("  ").append(effects[pattern]));
    // Pattern 3 gets an extra line about its special hit, which has to follow directly on its own
    // entry.
    if (pattern == 3) text += markup(18, COLOR_RICH::Green, "\n（攻击时造成250%伤害，触发优先级大于暴击）");
  }
  return text;
}

// Returns the level of a pattern and its stars towards the next level. Yin and yang has no stars: its level depends on the
// others.
std::string reachedOf(int pattern, int step) {
  // `step` is the row's number, not the level shown. A row with level 3 and 2 stars reads "3级2星".
  const TableRow row = battlePatterns.rules.row(pattern, step);
  return row["等级"] + "级" + (pattern == yinYang ? "" : row["星级"] + "星");
}

class FiveLines : public GrowthPage {
 public:
  // The request counts patterns from 1, so the first one, place 0, is sent as 1.
  FiveLines()
      : GrowthPage(battlePatterns,
                   {"五行战纹",
                    Tag("close"),
                    Tag("growth"),
                    Tag("stars"),
                    0,
                    {.act = "提升战纹", .full = "战纹已满级", .costTitle = "提升消耗：", .enough = COLOR_RICH::Green}},
                   [this] { sendGlyphUpgrade(place + 1); }) {
    onTap("totals", [this] { showTip(widget("totals"), totalText(), 520); });
    onTap("decompose", [this] {
      FunctionOpen.OpenPanelByFunctionId(features::decomposition);
      close();
    });
    showGlow(widget("pattern"), 45123);
    // Rows of stars are added in the order of the patterns, so stars[i] belongs to pattern i. Each
    // row is shifted by its own height to hang below its button.
    for (int i = 0; i < yinYang; ++i) {
      const Widgets& row = *stars.emplace_back(std::make_unique<Widgets>("五行战纹1"));
      addPart(places.cell(i), row);
      row.root().setCorner(0, -row.root().size().height);
    }
    update();
  }

 private:
  void celebrate() override {
    celebrateGrowth(places.cell(place), 45126);
    // A step that leaves no stars has begun a new level, so the whole row of stars is celebrated
    // as well.
    if (feature.rules.row(place, feature.level(place))["星级"] == 0) celebrateGrowth(widget("stars"), 45105);
  }

  void drawArt() override {
    for (int i = 0; i < patterns; ++i) {
      const TableRow row = feature.rules.row(i, feature.level(i));
      places.draw(i, {.picture = pictureOf(row["战纹按钮ICON"]),
                      .name = row ? std::string(names[i]) : "",
                      .level = row["等级"] + "级",
                      .dot = feature.canGrow(i)});
      // The test of `i` must come first, as there is no stars[5]. With 3 stars, numbers 0 to 2 are
      // shown.
      for (int star = 0; i < yinYang && star < mostStars; ++star) stars[i]->showIf(star < row["星级"], nth("star", star));
    }
    const TableRow chosen = feature.rules.row(place, feature.level(place));
    picture("pattern", pictureOf(chosen["战纹按钮ICON"]));
    writeDrawn(*this, "pattern name", std::string(names[place]), {"wuxingzhanwen/" + chosen["战纹名称ICON"]});
    // Yin and yang gets no beads at all, in keeping with its missing stars.
    showBeads(widget("stars"), place == yinYang ? 0 : globalValue(Global::highestPatternStar), chosen["星级"]);
    showIf(place == yinYang, "follows");
    showIf(place != yinYang && !feature.full(place), "decompose");  // where the price comes from
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    step.offered = place != yinYang;  // its level depends on the other patterns
    step.now = std::string(names[place]) + " " + reachedOf(place, feature.level(place));
    if (step.then) step.next = reachedOf(place, feature.level(place) + 1);
    // Without a next step the gain is set to 0 instead of being left as it was.
    const std::int64_t gain = step.then ? calculateAttackByAttrs(*step.then) - calculateAttackByAttrs(step.gives) : 0;
    step.power = calculateAttackByAttrs(feature.total());
    step.gain = gain;
    // The table contains a text about the attributes, which is the same for all classes.
    const TableRow row = feature.rules.row(place, feature.level(place));
    const Cell value = row["前端属性值"];
    step.tells =
        markup(22, COLOR_RICH::BGold, "战纹属性：") + markup(22, COLOR_RICH::PaleGold, row["前端属性显示"] + "：" + value);
    // The table holds totals, not increases, so the present value is subtracted: 120 now and 150
    // next shows +30. The next row is read only if there is a next step.
    if (step.then) step.tells += markup(22, COLOR_RICH::Green, "　+" + numberText(feature.next(place)["前端属性值"] - value));
    return step;
  }

  std::vector<std::unique_ptr<Widgets>> stars;  // below the button of each pattern that has some
  Places places{*this, "patterns", patterns, [this](int pattern) {
                  choose(pattern);
                  return true;
                }};
};

Slot<FiveLines> page;
const FunctionOpener opener{features::battlePatterns, [] { return page.open(); }};
const RedDot dot{"g_FiveLinesState", [] { return battlePatterns.canGrowAny(); }};

}  // namespace
