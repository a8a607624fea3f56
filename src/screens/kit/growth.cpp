/*
 * Draws what a step of growth gives and costs, and handles the tap that takes it.
 * GrowthPanel::draw receives a whole GrowthStep and keeps the costs, the permission and the
 * refusal, from which tapped later decides between a message, the page for a missing item and the
 * action. The same functions for rows, costs and held amounts also serve pages without a panel.
 * Small endless animations and the burst after a success stand at the end.
 */
#include "screens/kit/growth.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "base/effects.h"
#include "base/layout.h"
#include "base/looks.h"
#include "base/row.h"
#include "base/screen_stack.h"
#include "engine/action.h"
#include "screens/items.h"
#include "screens/kit/button_words.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/link_action.h"
#include "screens/kit/part.h"
#include "screens/kit/percent.h"
#include "screens/shop.h"
#include "state/function_gate.h"
#include "state/known_items.h"

namespace {

constexpr std::string_view waysToItem = "道具获取途径";
// The item arrives as text, the last part of the markup that linkToGains writes.
const LinkAction link{waysToItem, [](const std::string& item) { openGainOf(Cell(item)); }};

constexpr CostLine lines[] = {{"icon1", "cost1"}, {"icon2", "cost2"}, {"icon3", "cost3"}};

struct Grown {
  int type;
  bool ranges, exact;
  std::int64_t now;
  std::optional<std::int64_t> next;
};

std::string valueText(const Grown& attribute, std::int64_t value) {
  const std::string full = (attribute.exact ? exactValue : FormatAttrVal)(attribute.type, value);
  // With ranges, a value of 101 gets 50 as its lower end, since the division drops the half. HP
  // and percentages stay single values.
  const bool whole = !attribute.ranges || attribute.type == ATAT_HP || needShowPercent(attribute.type);
  return whole ? full : std::to_string(value / 2) + " - " + full;
}

class GrowthRow : public Row<Grown> {
 public:
  GrowthRow() : Row("成长属性") { fadeInAndOut(widget("next")); }
  void draw(const Grown& attribute) override {
    write("name", AffixexToAttrTypeStr[attribute.type]);
    write("now", markup(20, COLOR_RICH::Orange, valueText(attribute, attribute.now)));
    const bool grows = attribute.next && *attribute.next != attribute.now;
    showIf(grows, "arrow");
    write("next", grows ? markup(20, COLOR_RICH::Green, valueText(attribute, *attribute.next)) : "");
  }
};

// Writes a text and makes its label as wide as it, so that the row is centred. The limit leaves room for two texts and an arrow.
void writeFitting(const Widgets& page, Tag tag, std::string_view markup) {
  constexpr float widest = 264;
  const Ref<Label> label = page.widget<Label>(tag);
  // The old width is taken away before measuring, so that the result doesn't depend on the
  // previous text.
  label->setSize({0, label->size().height});
  label->write(markup);
  // A text 100.3 wide gets a label of 102; beyond 264 the label stops growing.
  label->setSize({std::min(std::ceil(label->textSize().width) + 1, widest), label->size().height});
}

void showAmount(const Widgets& page, CostLine line, int item, std::string_view markup) {
  CItemIcon& icon = iconIn(page.widget(line.icon), 0.7f);
  icon.setItemData(item);
  icon.onTap([item] { openGainOf(item); });
  writeFitting(page, line.text, markup);
}

std::vector<int> typesOf(const Attributes& now, const std::optional<Attributes>& next) {
  Attributes every = now;
  // Inserting keeps the values already there, but only the keys are used. An attribute that first
  // appears at the next level thus gets a row too, with 0 as its present value.
  if (next) every.insert(next->begin(), next->end());
  const auto types = std::views::keys(every);
  return {types.begin(), types.end()};
}
std::int64_t valueOf(const Attributes& attributes, int type) {
  const auto found = attributes.find(type);
  return found == attributes.end() ? 0 : found->second;
}

}  // namespace

void showGrowth(ListView rows, const Attributes& now, const std::optional<Attributes>& next, GrowthTexts texts) {
  if (texts.types.empty()) texts.types = typesOf(now, next);
  std::vector<Grown> shown;
  // Without a next level the value stays empty and the row shows no arrow; an attribute that is
  // merely absent from the next level counts as 0 there.
  for (const int type : texts.types)
    shown.push_back(
        {type, texts.ranges, texts.exact, valueOf(now, type), next ? std::optional(valueOf(*next, type)) : std::nullopt});
  if (rows->count() != std::ssize(shown)) rows.clear();  // so that all next values fade in and out together
  rows.renew<GrowthRow>(shown, {.gap = texts.gap});
}

bool showCost(const Widgets& page, CostLine line, Cost cost, std::string_view colour) {
  const std::int64_t held = heldOf(cost);
  const bool enough = held >= cost.needed;
  page.show({line.icon, line.text}, cost.needed > 0);  // hidden if the step costs nothing
  showAmount(page, line, cost.item,
             markup(20, enough ? colour : COLOR_RICH::Red,
                    returnNumerStr(static_cast<double>(held)) + "/" + returnNumerStr(static_cast<double>(cost.needed))));
  return enough;
}

void showHeld(const Widgets& page, int itemId) {
  CItemIcon& icon = iconIn(page.widget("held icon"), 0.6f);
  icon.setItemData(itemId);
  icon.setTouchable(false);
  page.write("held", FormatPayNum(static_cast<double>(heldOf(itemId))));
  for (const Tag tag : {Tag("held icon"), Tag("more")}) page.onTap(tag, [itemId] { openGainOf(itemId); });
}

// GRT_YB leads to the payment page, and other ids to the page of their sources. For GRT_ZHENQI the
// pill takes the place of the id: the page opens on the first usable pill, or on the pill's
// sources if there is none.
void openGainOf(int itemId) {
  if (itemId == GRT_YB) return PushUI(UI_payMain());
  if (itemId != GRT_ZHENQI) return PushUI(UI_BagItem_GainAll(itemId));
  const Items pills = PackageInfo.getUsable(items::trueQiPill);  // one that the hero has can be taken right there
  PushUI(pills.empty() ? UI_BagItem_GainAll(items::trueQiPill) : UI_BagItem_GainAllBysItem(pills[0]));
}

std::string linkToGains(int itemId, std::string_view words) {
  // Item 12 with the words "获取" gives "</S道具获取途径-获取-12S/>".
  return "</S" + std::string(waysToItem) + "-" + std::string(words) + "-" + std::to_string(itemId) + "S/>";
}

int openGainOfShort(const std::vector<Cost>& costs) {
  // The order of the costs decides which page opens if several are missing.
  const auto lacking = std::ranges::find_if_not(costs, [](const Cost& cost) { return covered(cost); });
  if (lacking == costs.end()) return 0;
  openGainOf(lacking->item);
  return lacking->item;
}

// The usual height of the list is read here, before showGains first resizes it, and stays the
// lower bound for its later heights. One row is loaded just to measure it.
GrowthPanel::GrowthPanel(const Widgets& page, Tag place, Words words, std::function<void()> act)
    : Widgets("成长"),
      usualHeight(widget("attributes")->size().height),
      rowHeight(LoadUI("成长属性")->size().height),
      words(std::move(words)),
      act(std::move(act)) {
  constexpr float margin = 8;
  root().setSize({root().size().width, page.widget(place)->size().height - 2 * margin});
  widget("all")->setPosition(root().centre());
  onTap("act", [this] { tapped(); });
  // The parameter of the same name has been moved from, so the member is read.
  write("cost title", markup(22, COLOR_RICH::BGold, this->words.costTitle));
  addPart(page.widget(place), *this);
}

void GrowthPanel::draw(GrowthStep step) {
  const bool full = !step.then;
  const std::int64_t has = step.power.value_or(calculateAttackByAttrs(step.gives));
  // The argument of value_or is computed even if step.gain is set, so `then` must exist; the test
  // for the full level ensures that.
  const std::int64_t gain =
      full ? 0 : step.gain.value_or(calculateAttackByAttrs(*step.then) - calculateAttackByAttrs(step.gives));
  writeFitting(*this, "power", std::to_string(has) + (gain ? markup(24, COLOR_RICH::Green, "  +" + std::to_string(gain)) : ""));
  writeFitting(*this, "now", markup(22, COLOR_RICH::Orange, step.now));
  writeFitting(*this, "next", markup(22, COLOR_RICH::Green, step.next));
  show({"arrow", "next"}, !full && !step.next.empty());
  // The step's own hint comes before the panel's; the refusal is shown only if both are empty and
  // the step isn't allowed.
  std::string hint = !step.hint.empty() ? step.hint : words.hint;
  if (hint.empty() && !step.allowed && !full) hint = markup(20, COLOR_RICH::Red, step.refusal);
  showIf(!hint.empty(), "hint");
  write("hint", hint);

  showIf(!full && step.offered, "act");
  showIf(full, "full");
  write("full", words.full);
  writeOnButton(*this, "act", "act text", step.act.empty() ? words.act : step.act);
  allowed = step.allowed;
  refusal = std::move(step.refusal);
  // At the full level, or without an offer, the list is empty, so that tapped finds nothing
  // missing.
  costs = full || !step.offered ? std::vector<Cost>() : std::move(step.costs);
  // Free items leave the list so that the remaining costs close up without a gap in the lines.
  std::erase_if(costs, [](const Cost& cost) { return !cost.needed; });
  // With item 5 as a cost and items 5 and 7 in stock, only 7 remains here and takes the line after
  // the price.
  std::erase_if(step.stock,
                [this](const Cost& held) { return !held.item || std::ranges::count(costs, held.item, &Cost::item) > 0; });
  const std::size_t priced = costs.size(), shown = priced + step.stock.size();
  for (std::size_t i = 0; i < std::size(lines); ++i) {
    show({lines[i].icon, lines[i].text}, i < shown);
    if (i < priced) {
      showCost(*this, lines[i], costs[i], words.enough);
    } else if (i < shown) {
      const Cost& held = step.stock[i - priced];
      showAmount(*this, lines[i], held.item, FormatPayNum(static_cast<double>(heldOf(held))));
    }
  }
  showIf(shown > 0, "costs");
  showIf(shown > 0 && *words.costTitle, "cost title");
  // Needs the texts and the visibility of the costs settled, because it measures the room that
  // they leave.
  showGains(step);
  // This item's price has been drawn above, but from here on it neither greys the button nor stops
  // a tap.
  std::erase_if(costs, [this](const Cost& cost) { return cost.item == words.unchecked; });
  const NodeRef button = widget("act");
  if (!allowed || !covered(costs) || !button->touchable()) FUN_Shader_HD(button);
  else if (step.sweeps) FUN_Shader_MIZI(button);
  else FUN_Shader_Close(button);
  showIf(step.dot, "act dot");
}

// Gives the list of attributes all the room that the other widgets leave, so that all are visible at once. If that isn't enough,
// the rows move closer together.
void GrowthPanel::showGains(const GrowthStep& step) {
  ListView gains = list("attributes");
  const NodeRef all = widget("all");
  all->arrange();
  // In a panel 400 high whose content takes 300, 100 of it the list, the other widgets need 200
  // and the list may have 200.
  const float room = root().size().height - (all->size().height - gains->size().height);
  // The room wins over the usual height if both can't be met.
  const auto take = [&](float length) { gains->setSize({gains->size().width, std::min(std::max(length, usualHeight), room)}); };
  if (!step.tells.empty()) {
    gains.write(step.tells);
    return take(gains->at(0)->size().height);
  }
  const float count = static_cast<float>(typesOf(step.gives, step.then).size()), wide = GrowthTexts().gap;
  // Five rows of 30 with gaps of 4 need 166; in a room of 160 the gaps go and the rows need 150.
  const float gap = count * (rowHeight + wide) - wide > room ? 0 : wide;
  take(count * (rowHeight + gap) - gap);
  showGrowth(gains, step.gives, step.then, {.ranges = step.ranges, .exact = step.exact, .gap = gap});
}

// A forbidden step is explained before its costs are looked at. Otherwise the page for the first
// missing item opens, and a message may join it; the action runs only if nothing is missing.
void GrowthPanel::tapped() const {
  if (!allowed) {
    const std::string why = refusal.empty() ? widget<Label>("hint")->text() : refusal;
    return why.empty() ? tellNotAvailable() : PushMsg(why);
  }
  const int lacking = openGainOfShort(costs);
  if (!lacking) return act();
  // If `lacks` is set it alone decides on the message, so 0 means silence and the two fixed texts
  // aren't used.
  if (words.lacks) {
    if (const int message = words.lacks(lacking)) PushMsg(message);
    return;
  }
  const std::string_view message = lacking == GRT_GOLD ? words.goldShort : words.anyShort;
  if (!message.empty()) PushMsg(message);
}

void fadeInAndOut(NodeRef node) {
  constexpr float seconds = 0.83f;
  // Starts invisible, so that the first fade in doesn't begin with a jump.
  node->setOpacity(0);
  node->run(repeated(sequence({fadeIn(seconds), fadeOut(seconds)}), forEver));
}

void riseAndFall(NodeRef node, float height, float seconds) {
  node->run(repeated(
      sequence({moveBy(seconds, {0, height}).ease(Ease::sineInOut), moveBy(seconds, {0, -height}).ease(Ease::sineInOut)}),
      forEver));
}

void celebrateGrowth(NodeRef grown, int clip) {
  // Bursts in quick succession replace each other instead of piling up.
  if (const NodeRef last = grown->childNamed("success")) last->remove();
  const Held<Node> burst = load_Ani2D("Effect_Action/" + std::to_string(clip), 0, true);
  burst->name = "success";
  burst->setPosition(grown->centre());
  grown->add(burst, 1);
}
