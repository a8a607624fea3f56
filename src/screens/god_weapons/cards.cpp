// The codex: cards of several types, what each gives, and what the cards of a type give together.
#include <algorithm>

#include "base/function_gate.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/god_weapons.h"
#include "screens/god_weapons/pages.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/places.h"
#include "screens/kit/tip_box.h"
#include "state/cards.h"

namespace {

int idOf(const TableRow& card) { return card["卡片ID"]; }
bool canRaiseAny(int type) {
  return std::ranges::any_of(cardsOf(type), [](const TableRow& card) { return cards.canGrow(idOf(card)); });
}

struct Shown {
  TableRow card;
  bool chosen;
};

class CardCell : public Row<Shown> {
 public:
  explicit CardCell(const std::function<void(int)>& choose) : Row("神兵羁绊8.5") {
    onTap("choose", [this, choose] { choose(idOf(entry().card)); });
  }

  void draw(const Shown& shown) override {
    constexpr const char* frames[] = {"lvse", "lanse", "zise", "huangse", "hongse"};
    const TableRow& card = shown.card;
    const int id = idOf(card), level = cards.level(id), quality = std::clamp<int>(card["卡片品质"], 1, 5);
    picture("picture", "res/img/tujian/" + card["卡片资源ICON"] + ".png");
    picture("frame", std::string("res/UIEditor/Ostrel/tujian/") + frames[quality - 1] + ".png");
    write("name", markup(22, COLOR_RICH_QUALITY[quality], card["卡片名称"]));
    write("power", "战力 " + cards.rules.row(id, std::max(level, 1))["卡片属性战斗力"]);
    for (const Tag part : {Tag("picture"), Tag("frame")}) (level ? FUN_Shader_Close : FUN_Shader_HD)(widget(part));
    showIf(!level, "not active");
    showIf(shown.chosen, "chosen");
    mark(cards.full(id)        ? "manji"
         : !cards.canGrow(id) ? ""
         : level              ? "shengji"
                              : "jihuo");
  }

 private:
  void mark(std::string_view wanted) {
    showIf(!wanted.empty(), "status");
    if (wanted == marked) return;
    marked = wanted;
    const NodeRef node = widget("status");
    node->stopAction(Tag("status"));
    node->setOpacity(255);
    if (wanted.empty()) return;
    picture("status", "res/UIEditor/Ostrel/tujian/" + marked + ".png");
    const float seconds = wanted == "jihuo" ? 0.6f : 1.f;
    if (wanted != "manji")
      node->run(repeated(sequence({fadeOut(seconds), fadeIn(seconds)}), forEver).tagged(Tag("status")));
  }

  std::string marked;
};

std::string nameOf(const CardSuit& suit) { return suit.stages.empty() ? "" : std::string(suit.stages[0]["套装名称"]); }

std::string suitText(int type) {
  const CardSuit suit = suitOf(type);
  std::string text = markup(22, COLOR_RICH::Yellow, nameOf(suit));
  for (int i = 0; i < std::ssize(suit.stages); ++i) {
    const int needed = suit.stages[i]["激活数量"];
    const std::string_view colour = i < suit.stage ? COLOR_RICH::Green : COLOR_RICH::Gray;
    text += markup(22, colour, "\n" + std::to_string(i + 1) + "阶  套装件数" +
                                   std::to_string(std::min(suit.active, needed)) + "/" + std::to_string(needed));
    for (const auto& [attribute, value] : classAttributes(suit.stages[i]))
      text += markup(20, colour, "\n" + std::string(AffixexToAttrTypeStr[attribute]) + ":\t\t+" +
                                     FormatAttrVal(attribute, value));
    if (i + 1 < std::ssize(suit.stages)) text += "\n";
  }
  return text;
}

class OstrelCard : public GrowthPage {
 public:
  OstrelCard()
      : GrowthPage(cards, {"神兵羁绊8", 0, "growth", "art", 0, {.act = "升  级", .full = "已满级"}},
                   [this] { send_msg_20_147(place); }) {
    onTap("suit", [this] { showTip(widget("suit"), suitText(types.chosen())); });
    chooseType(0);
  }

 private:
  void chooseType(int type) {
    list("cards").clear();
    types.choose(type);
    const std::vector<TableRow>& first = cardsOf(type);
    choose(first.empty() ? 0 : idOf(first[0]));
  }

  void drawArt() override {
    for (int type = 0; type < cardTypes(); ++type)
      types.draw(type, {.picture = "res/img/tujian/" + cardsOf(type)[0]["图鉴ICON"] + ".png",
                        .name = nameOf(suitOf(type)),
                        .dot = canRaiseAny(type)});
    std::vector<Shown> shown;
    for (const TableRow& card : cardsOf(types.chosen())) shown.push_back({card, idOf(card) == place});
    list("cards").renew<CardCell>(shown, {.gap = 8, .perLine = 3}, std::function([this](int card) { choose(card); }));
    write("stage", markup(20, COLOR_RICH::Yellow, std::to_string(suitOf(types.chosen()).stage) + "阶"));
    write("description", cards.rules.row(place, std::max(cards.level(place), 1))["特殊属性描述"]);
  }

  void celebrate() override { celebrateGrowth(widget("art"), 45098); }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    const int level = cards.level(place);
    const auto powerAt = [this](int level) { return cards.rules.row(place, level)["卡片属性战斗力"].integer(); };
    const std::string name = cards.rules.row(place, 1)["卡片名称"];
    step.power = codexPower();
    step.gain = powerAt(level + 1) - powerAt(level);
    step.now = name + (level ? " " + std::to_string(level) + "级" : markup(22, COLOR_RICH::Red, "未激活"));
    if (!level) step.act = "激  活";
    else if (!cards.full(place) && !covered(step.costs)) {
      step.allowed = false;
      step.hint = "图鉴经验不足";
    }
    return step;
  }

  Places types{*this, "types", cardTypes(), [this](int type) {
                 chooseType(type);
                 return true;
               }};
};

Slot<OstrelCard> page{inGodWeaponHub(GodWeaponTab::cards)};
const RedDot dot{"Refresh_OstrelCardLeftListRedHot", [] {
                   for (int type = 0; type < cardTypes(); ++type)
                     if (canRaiseAny(type)) return true;
                   return false;
                 }};

}  // namespace

NodeRef UI_OstrelCard() { return page.open(); }
void CloseUI_OstrelCard() { page.close(); }
