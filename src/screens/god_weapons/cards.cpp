// The codex of cards. Each card has attributes, and the cards of a type have common bonuses.
#include <algorithm>

#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/god_weapons.h"
#include "screens/god_weapons/pages.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/part.h"
#include "state/cards.h"

namespace {

int idOf(const TableRow& card) { return card["卡片ID"]; }
// One card that can grow is enough. The dots of the type rows and the red dot of the page both
// rest on this.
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
    // Clamps the quality because it picks one of five frames: 0 counts as 1 and gives lvse, 7
    // counts as 5 and gives hongse.
    const int id = idOf(card), level = cards.level(id), quality = std::clamp<int>(card["卡片品质"], 1, 5);
    picture("picture", "res/img/tujian/" + card["卡片资源ICON"] + ".png");
    picture("frame", std::string("res/UIEditor/Ostrel/tujian/") + frames[quality - 1] + ".png");
    write("name", markup(22, COLOR_RICH_QUALITY[quality], card["卡片名称"]));
    // A card at level 0 isn't active yet and shows the power of its first level.
    write("power", "战力 " + cards.rules.row(id, std::max(level, 1))["卡片属性战斗力"]);
    for (const Tag part : {Tag("picture"), Tag("frame")}) (level ? FUN_Shader_Close : FUN_Shader_HD)(widget(part));
    showIf(!level, "not active");
    showIf(shown.chosen, "chosen");
    // The order of the tests matters. A full card gets manji before canGrow is asked, a card that
    // can't grow gets no mark, and of the rest those with a level get shengji and those at level 0
    // get jihuo.
    mark(cards.full(id) ? "manji" : !cards.canGrow(id) ? "" : level ? "shengji" : "jihuo");
  }

 private:
  // Changes the status picture and its blinking. A call with the same mark returns early, so a
  // redraw doesn't start the blinking anew.
  void mark(std::string_view wanted) {
    showIf(!wanted.empty(), "status");
    if (wanted == marked) return;
    marked = wanted;
    const NodeRef node = widget("status");
    // The old fade may be halfway through, so it is stopped and the opacity restored before the
    // node is used for another mark.
    node->stopAction(Tag("status"));
    node->setOpacity(255);
    if (wanted.empty()) return;
    picture("status", "res/UIEditor/Ostrel/tujian/" + marked + ".png");
    // A full blink takes 1.2 seconds for jihuo and 2 for shengji, while manji stands still.
    const float seconds = wanted == "jihuo" ? 0.6f : 1.f;
    if (wanted != "manji") node->run(repeated(sequence({fadeOut(seconds), fadeIn(seconds)}), forEver).tagged(Tag("status")));
  }

  std::string marked;
};

std::string nameOf(const CardSuit& suit) { return suit.stages.empty() ? "" : std::string(suit.stages[0]["套装名称"]); }

struct Type {
  int type;
  bool chosen;
};
class TypeRow : public Row<Type> {
 public:
  explicit TypeRow(const std::function<void(int)>& choose) : Row("神兵羁绊8.6") {
    onTap("choose", [this, choose] {
      // Choosing a type clears the card list and jumps to the first card, so a tap on the type
      // already chosen is ignored to keep the player's place.
      if (!entry().chosen) choose(entry().type);
    });
  }
  void draw(const Type& shown) override {
    picture("icon", "res/img/tujian/" + cardsOf(shown.type)[0]["图鉴ICON"] + ".png");
    write("name", nameOf(suitOf(shown.type)));
    showIf(shown.chosen, "chosen");
    showIf(canRaiseAny(shown.type), "dot");
  }
};

// Writes a block per stage, a heading with the count and then the attributes. Stages below
// suit.stage are green, so at stage 1 the first block is green and the others are grey.
std::string textOf(const CardSuit& suit) {
  std::string text;
  for (int i = 0; i < std::ssize(suit.stages); ++i) {
    const int needed = suit.stages[i]["激活数量"];
    const std::string_view colour = i < suit.stage ? COLOR_RICH::Green : COLOR_RICH::Gray;
    // The count stops at what the stage needs: with 7 active cards, a stage that needs 5 reads 5/5
    // and one that needs 9 reads 7/9.
    text += markup(
        22, colour,
        std::to_string(i + 1) + "阶  套装件数" + std::to_string(std::min(suit.active, needed)) + "/" + std::to_string(needed));
    for (const auto& [attribute, value] : classAttributes(suit.stages[i]))
      text +=
          markup(20, colour, "\n" + std::string(AffixexToAttrTypeStr[attribute]) + ":\t\t+" + FormatAttrVal(attribute, value));
    if (i + 1 < std::ssize(suit.stages)) text += "\n\n";
  }
  return text;
}

// Shows the bonuses of a type's cards in a frame that fits the text. The next tap closes it.
class OstrelCardTips : public Page {
 public:
  explicit OstrelCardTips(int type) : Page("神兵羁绊8.7") {
    const CardSuit suit = suitOf(type);
    write("title", markup(22, COLOR_RICH::Yellow, nameOf(suit)));
    ListView stages = list("stages");
    stages.write(textOf(suit));
    const Size most = stages->size();
    // The text has to be in the list before it is measured. A list 400 high with a text of 250 has
    // 150 to spare, and list and frame both shrink by that. A longer text gives 0, so both keep
    // their size.
    const float spare = std::max(0.f, most.height - stages->at(0)->size().height);
    for (const Tag part : {Tag("stages"), Tag("frame")}) {
      const Size size = widget(part)->size();
      widget(part)->setSize({size.width, size.height - spare});
    }
    for (const Tag part : {Tag("mask"), Tag("frame")}) onTap(part, [this] { close(); });
  }
};
Slot<OstrelCardTips> tips{[] { return tips.open(0); }};

// Builds on GrowthPage, whose place holds the ID of the chosen card. This class adds the chosen
// type, the lists of types and cards, and the experience bar.
class OstrelCard : public GrowthPage {
 public:
  OstrelCard()
      : GrowthPage(cards, {"神兵羁绊8", 0, "growth", "art", 0, {.act = "升  级", .full = "已满级"}},
                   [this] { send_msg_20_147(place); }) {
    onTap("suit", [this] { PushUI(tips.open(type)); });
    addPart(panel.widget("costs"), experience);
    chooseType(0);
  }

 private:
  // Goes to the first card of the type, or to 0 if the type has none.
  void chooseType(int chosen) {
    type = chosen;
    list("cards").clear();
    const std::vector<TableRow>& first = cardsOf(type);
    choose(first.empty() ? 0 : idOf(first[0]));
  }

  void update() override {
    // Has to come first, or the base class could draw the price again that is hidden below.
    GrowthPage::update();
    // The bar is for cards that are active and not yet full. For a card at level 0, step puts the
    // price into the hint instead.
    const bool rises = cards.level(place) && !cards.full(place);
    experience.root().setVisible(rises);
    if (!rises) return;
    panel.hide({"cost1"});  // the bar shows this price
    const Cost cost = cards.costs(place)[0];
    const std::int64_t held = heldOf(cost);
    experience.write("amount", std::to_string(held) + "/" + std::to_string(cost.needed));
    const Ref<Image> fill = experience.widget<Image>("bar fill");
    // With 30 of 120 held, a quarter of the bar shows. The cap keeps it at full width when more is
    // held than needed.
    fill->showLeft(fill->size().width * std::min(1.f, static_cast<float>(held) / static_cast<float>(cost.needed)));
  }

  // Draws both lists again as well as the texts, since a level gained can change marks, dots and
  // the stage of the suit.
  void drawArt() override {
    std::vector<Type> types;
    for (int each = 0; each < cardTypes(); ++each) types.push_back({each, each == type});
    list("types").renew<TypeRow>(types, {.gap = 10}, std::function([this](int tapped) { chooseType(tapped); }));
    std::vector<Shown> shown;
    for (const TableRow& card : cardsOf(type)) shown.push_back({card, idOf(card) == place});
    list("cards").renew<CardCell>(shown, {.gap = 8, .perLine = 2}, std::function([this](int card) { choose(card); }));
    write("stage", markup(20, COLOR_RICH::Yellow, std::to_string(suitOf(type).stage) + "阶"));
    write("description", cards.rules.row(place, std::max(cards.level(place), 1))["特殊属性描述"]);
  }

  void celebrate() override { celebrateGrowth(widget("art"), 45098); }

  // Starts from the base class's step and changes what is special to cards. The power comes from
  // codexPower, not from this card alone, while the gain is the difference between two
  // neighbouring levels of the card: 420 and then 500 give 80.
  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    const int level = cards.level(place);
    const auto powerAt = [this](int level) { return cards.rules.row(place, level)["卡片属性战斗力"].integer(); };
    const std::string name = cards.rules.row(place, std::max(level, 1))["卡片名称"];
    step.power = codexPower();
    step.gain = powerAt(level + 1) - powerAt(level);
    step.now = markup(22, COLOR_RICH::Yellow, name + (level ? " " + std::to_string(level) + "级" : "")) +
               (level ? "" : markup(22, COLOR_RICH::Red, "未激活"));
    if (!level && !step.costs.empty()) {
      // Empties step.costs while taking the first price out, so the price appears in the hint and
      // not among the costs. A shortage turns it red but leaves step.allowed as the base class set
      // it.
      const Cost cost = std::exchange(step.costs, {})[0];  // the server decides whether it suffices
      step.act = "激  活";
      step.hint = markup(20, COLOR_RICH::White, "消耗 ") +
                  markup(20, covered(cost) ? COLOR_RICH::Green : COLOR_RICH::Red,
                         itemName(cost.item) + std::to_string(heldOf(cost)) + "/" + std::to_string(cost.needed)) +
                  markup(20, COLOR_RICH::Green, "\t\t" + linkToGains(cost.item, "获取途径"));
    } else if (!cards.full(place) && !covered(step.costs)) {
      step.allowed = false;
      step.hint = "图鉴经验不足";
    }
    return step;
  }

  int type = 0;
  Widgets experience{"图鉴经验"};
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
