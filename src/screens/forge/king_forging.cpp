#include "state/king_forging.h"

#include <algorithm>

#include "base/colours.h"
#include "base/function_gate.h"
#include "base/looks.h"
#include "base/row.h"
#include "base/screen_stack.h"
#include "screens/forge.h"
#include "screens/items.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/places.h"
#include "screens/kit/tabs.h"
#include "screens/kit/text_row.h"
#include "state/king_equipment.h"

namespace {

constexpr Tag growthPanel = "growth", art = "art", affixPanel = "affixes";

struct Line {
  int position, line;
};

std::string_view affixText(int affix) {
  const TableRow row = mydb_duanzaoskill_tbl[affix];
  return row ? row["描述"].text() : "未知词缀";  // newer than this client's tables
}

class AffixRow : public Row<Line> {
 public:
  AffixRow() : Row("王者锻造1") {
    onTap("roll", [this] { roll(); });
    onTap("take", [this] { send_msg_stQueryKingDuanzaoOpt(EKDOT_SAVE, entry().position, entry().line); });
  }
  void draw(const Line& shown) override {
    const Affixes affixes = affixesOf(shown.position, shown.line);
    const int level = kingForging.level(shown.position), opens = levelOfLine(shown.position, shown.line);
    write("in force", affixes.ctuse ? affixText(affixes.ctuse)
                                    : "锻造+" + std::to_string(opens) + "激活（" + std::to_string(level) + "/" +
                                          std::to_string(opens) + "）");
    write("rolled", affixes.ctrefresh ? affixText(affixes.ctrefresh) : "");
    showCost(*this, {"icon", "cost"}, refreshCost(shown.position, shown.line));
    grey("roll", rolling.running() || !lineIsOpen(shown.position, shown.line));
    grey("take", rolling.running() || !affixes.ctrefresh);
  }

 private:
  // Rolls a new affix. The buttons rest until the player has seen the result.
  void roll() {
    const Cost cost = refreshCost(entry().position, entry().line);
    if (!covered(cost)) return openGainOf(cost.item);
    write("former", widget<Label>("rolled")->text());
    answer = hasGrown.listen([this, position = entry().position](FunctionId function, int refusal) {
      if (function != kingForging.rules.function) return;
      if (!refusal && entry().position == position) {  // the row may show another position by now
        slideIn();
        rest();
      }
      answer = {};
    });
    send_msg_stQueryKingDuanzaoOpt(EKDOT_REFRESH, entry().position, entry().line);
    rest();
  }
  void rest() {
    rolling = after(1, [this] {
      if (isForging()) return rest();
      rolling.stop();
      draw(entry());
    });
    draw(entry());
  }

  // Slides in the new affix while the former one leaves to the left. This shows that something has happened even if both are the
  // same.
  void slideIn() {
    constexpr float seconds = 0.9f;
    const NodeRef former = widget("former"), rolled = widget("rolled");
    const Vec2 place = rolled->position(), away{rolled->size().width, 0};
    former->setPosition(place);
    rolled->setPosition(place + away);
    former->run(moveTo(seconds, place - away));
    rolled->run(moveTo(seconds, place));
  }

  Timer rolling;
  Listening answer;
};

class KingForge_EffPreview : public Page {
 public:
  KingForge_EffPreview() : Page("王者锻造2") {
    onTap("close", Sound::close, [this] { close(); });
    showClass(0);
  }

 private:
  void showClass(int tab) {
    constexpr int classes[] = {3, 0, 1, 2};
    std::vector<TableRow> rows;
    for (const TableRow row : mydb_duanzaoskill_tbl)
      if (row["职业"] == classes[tab] && row["是否显示"] == 1) rows.push_back(row);
    std::ranges::stable_sort(rows, {}, [](const TableRow& row) { return int(row["排序"]); });
    const ListView affixes = list("affixes");
    affixes->clear();
    affixes->setGap(6);
    for (const TableRow& row : rows) affixes->append(textRow("王者锻造3", row["描述"]));
  }
  Tabs tabs{*this, Tag("classes"), {"通用", "战士", "法师", "道士"}, [this](int tab) { showClass(tab); }};
};
Slot<KingForge_EffPreview> previewPage;

class KingForge_Main : public GrowthPage {
 public:
  KingForge_Main()
      : GrowthPage(kingForging, {"王者锻造", "close", growthPanel, art, 0, {.act = "锻  造", .full = "已锻造至满级"}},
                   [this] { send_msg_stQueryKingDuanzaoOpt(EKDOT_LEVELUP, place); }) {
    onTap("preview", [] { PushUI(previewPage.open()); });
    while (place < kingSlots && !feature.canGrow(place)) ++place;
    place %= kingSlots;
    all.choose(place);
    for (int i = 0; i < kingSlots; ++i) enliven(all.cell(i), kingSlotLooks[i].effect);
    showTab();
    update();
  }

 private:
  void showTab() {
    showIf(tabs.chosen() == 0, growthPanel);
    showIf(tabs.chosen() == 1, affixPanel);
  }

  void drawArt() override {
    for (int i = 0; i < kingSlots; ++i)
      all.draw(i, {.picture = kingSlotLooks[i].picture,
                   .name = kingSlotLooks[i].name,
                   .level = "+" + std::to_string(feature.level(i)),
                   .dot = feature.canGrow(i)});
    picture(art, kingSlotLooks[place].picture);
    if (!enliven(widget(art), kingSlotLooks[place].effect, {.scale = 1.5f})) showGlow(widget(art), 45112);
    std::vector<Line> lines;
    for (int line = 0; line < affixLines(); ++line) lines.push_back({place, line});
    list("lines").renew<AffixRow>(std::move(lines), {.gap = 8});
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    step.now = std::string(kingSlotLooks[place].name) + " +" + std::to_string(feature.level(place));
    step.next = "+" + std::to_string(feature.level(place) + 1);
    if (step.then) step.gain = calculateAttackByAttrs(*step.then) - calculateAttackByAttrs(step.gives);
    step.power = calculateAttackByAttrs(feature.total());
    return step;
  }

  Tabs tabs{*this, Tag("tabs"), {"锻造属性", "特殊词缀"}, [this](int) { showTab(); }};
  Places all{*this, "positions", kingSlots, [this](int position) {
               choose(position);
               return true;
             }};
};

Slot<KingForge_Main> page;
const FunctionOpener opener{features::kingForging, [] { return page.open(); }};

}  // namespace

NodeRef UI_KingForge_Main() { return page.open(); }
