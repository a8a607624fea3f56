/*
 * Shows the forging of king equipment on two tabs, one for growth and one for rolled affixes, with
 * a popup that lists affixes by class. The main page holds the chosen `place` and hands it to its
 * affix pages in drawArt(). Each affix page looks after one line: it sends its own requests to
 * roll or take and waits for the answer through hasGrown. The growth request and the common
 * drawing go through GrowthPage, which this page adapts with step() and drawArt().
 */
#include "state/king_forging.h"

#include <algorithm>

#include "base/colours.h"
#include "base/screen_stack.h"
#include "engine/pages.h"
#include "screens/forge.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/places.h"
#include "screens/kit/tabs.h"
#include "screens/kit/text_row.h"
#include "state/function_gate.h"
#include "state/king_equipment.h"

namespace {

constexpr Tag growthPanel = "growth", art = "art", affixPanel = "affixes";

std::string_view affixText(int affix) {
  const TableRow row = mydb_duanzaoskill_tbl[affix];
  return row ? row["描述"].text() : "未知词缀";  // newer than this client's tables
}

std::string_view rolledText(int affix) { return affix ? affixText(affix) : ""; }

// A page for one line of affixes.
class AffixPage : public Widgets {
 public:
  // `isShown` returns whether the player has turned to this page.
  AffixPage(int line, const std::function<bool()>& isShown) : Widgets("王者锻造1"), line(line) {
    // Wraps a tap so that it acts only while its page is the shown one. The question is asked at
    // the tap, not at construction, and the copies keep both functions alive in the stored
    // handler.
    const auto unlessTurning = [isShown](std::function<void()> act) {
      return [=] {
        if (isShown()) act();
        else PushMsg("滑动中，稍后点击");
      };
    };
    onTap("roll", unlessTurning([this] { roll(); }));
    // A bare `line` would name the constructor's parameter, which this lambda does not capture.
    onTap("take", unlessTurning([this] { send_msg_stQueryKingDuanzaoOpt(EKDOT_SAVE, position, this->line); }));
  }
  // Also keeps the position, because the buttons use it when they are tapped later.
  void draw(int ofPosition) {
    position = ofPosition;
    const Affixes affixes = affixesOf(position, line);
    const int level = kingForging.level(position), opens = levelOfLine(position, line);
    // Without an affix in force, the text tells when the line opens. At level 3 with a line that
    // opens at 5, it reads "锻造+5激活（3/5）".
    write("in force", affixes.ctuse ? affixText(affixes.ctuse)
                                    : "锻造+" + std::to_string(opens) + "激活（" + std::to_string(level) + "/" +
                                          std::to_string(opens) + "）");
    write("rolled", rolledText(affixes.ctrefresh));
    showCost(*this, {"icon", "cost"}, refreshCost(position, line));
    // Both buttons are grey while `rolling` runs. Beyond that, a roll needs an open line, and
    // taking needs a rolled affix.
    grey("roll", rolling.running() || !lineIsOpen(position, line));
    grey("take", rolling.running() || !affixes.ctrefresh);
  }

 private:
  // Rolls a new affix. The buttons rest until the player has seen the result.
  void roll() {
    const Cost cost = refreshCost(position, line);
    const Affixes before = affixesOf(position, line);
    // Materials are checked only once the line has an affix in force. Without one, the request
    // goes out whatever the hero holds.
    if (before.ctuse && !covered(cost)) return openGainOf(cost.item);
    // Listens before sending, so the answer cannot be missed. The former affix is captured now,
    // because by the time of the answer the state may hold the new one.
    answer = hasGrown.listen([this, asked = position, former = before.ctrefresh](FunctionId function, int refusal) {
      if (function != kingForging.rules.function) return;
      if (!refusal && position == asked) {  // the page may show another position by now
        // slideIn() writes the former text, and the draw() inside rest() then writes the new one.
        // Starting the rest anew gives one second, which outlasts the slide of 0.9 seconds.
        slideIn(former);
        rest();
      }
      // Comes last, because it drops the very listener that is running. Answers for other
      // functions return earlier and leave it waiting.
      answer = {};
    });
    send_msg_stQueryKingDuanzaoOpt(EKDOT_REFRESH, position, line);
    rest();
  }
  // Greys the buttons for a second, and for another one as long as forging is still going on. The
  // draw() at the end needs `rolling` to be running already.
  void rest() {
    rolling = after(1, [this] {
      if (isForging()) return rest();
      // Stopped before drawing, as draw() would otherwise still count the timer as running and
      // leave the buttons grey.
      rolling.stop();
      draw(position);
    });
    draw(position);
  }

  // Slides in the new affix while the former one leaves to the left. This shows that something has happened even if both are the
  // same.
  void slideIn(int formerAffix) {
    constexpr float seconds = 0.9f;
    const NodeRef former = widget("former"), rolled = widget("rolled");
    write("former", rolledText(formerAffix));
    // Takes the label's present position as its resting place, so an earlier slide must be over.
    // With a width of 300 and x at 40, the new text starts at 340 and moves to 40, while the
    // former one goes from 40 to -260.
    const Vec2 place = rolled->position(), away{rolled->size().width, 0};
    former->setPosition(place);
    rolled->setPosition(place + away);
    former->run(moveTo(seconds, place - away));
    rolled->run(moveTo(seconds, place));
  }

  const int line;
  int position = 0;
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
    // Maps tabs to the class numbers of the table. The common affixes come first on the page but
    // have number 3.
    constexpr int classes[] = {3, 0, 1, 2};
    std::vector<TableRow> rows;
    for (const TableRow row : mydb_duanzaoskill_tbl)
      if (row["职业"] == classes[tab] && row["是否显示"] == 1) rows.push_back(row);
    // Rows with equal sort numbers keep the order of the table.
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
      : GrowthPage(kingForging,
                   {"王者锻造",
                    "close",
                    growthPanel,
                    art,
                    0,
                    {.act = "锻  造", .full = "已锻造至满级", .enough = COLOR_RICH::Green},
                    Sound::close},
                   [this] { send_msg_stQueryKingDuanzaoOpt(EKDOT_LEVELUP, place); }) {
    onTap("preview", [] { PushUI(previewPage.open()); });
    while (place < kingSlots && !feature.canGrow(place)) ++place;
    // If no position can grow, the loop ends at kingSlots, and the remainder brings it back to 0.
    place %= kingSlots;
    all.choose(place);
    for (int i = 0; i < kingSlots; ++i) enliven(all.cell(i).find("place picture"), kingSlotLooks[i].effect);
    for (int line = 0; line < affixLines(); ++line) {
      // The pages are held by pointer, because their handlers capture `this` and must not be moved
      // when the vector grows. The lambda compares with `page` at the time of the tap.
      pages.push_back(std::make_unique<AffixPage>(line, [this, line] { return line == page; }));
      view->append(Held<Node>(&pages.back()->root()));
    }
    view->onTurn([this](int shown) { turned(shown); });
    onTap("previous", [this] { view->turnTo(page - 1); });
    onTap("next", [this] { view->turnTo(page + 1); });
    // Sets the arrows for the first line, before the player has turned any page.
    turned(0);
    showTab();
    update();
  }

 private:
  // Keeps `page` in step with the view, since both the arrows and the taps on affix pages rely on
  // it. With three lines, "next" is hidden at index 2.
  void turned(int shown) {
    page = shown;
    showIf(page > 0, "previous");
    showIf(page + 1 < std::ssize(pages), "next");
  }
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
    // A picture that enliven() gives no effect gets a plain glow instead.
    if (!enliven(widget(art), kingSlotLooks[place].effect, {.scale = 1.5f})) showGlow(widget(art), 45112);
    for (const auto& affix : pages) affix->draw(place);

    constexpr int secondLine = 1;
    // Only the second line is asked for its material. Item 0 means that it has none, and the count
    // of held material is then hidden.
    const int material = refreshCost(place, secondLine).item;
    showIf(material != 0, "refreshing");
    if (!material) return;  // the table has a single line
    showHeld(*this, material);
    // Written after showHeld(), to replace its text with a red zero.
    if (!heldOf(material)) write("held", markup(20, COLOR_RICH::Red, "0"));
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    step.now = std::string(kingSlotLooks[place].name) + " +" + std::to_string(feature.level(place));
    step.next = "+" + std::to_string(feature.level(place) + 1);
    // The gain is the difference in attack between the next level and this one: 1200 after 1000
    // gives 200. At the full level there is no `then`, and the gain stays as the base class left
    // it.
    if (step.then) step.gain = calculateAttackByAttrs(*step.then) - calculateAttackByAttrs(step.gives);
    step.power = calculateAttackByAttrs(feature.total());
    return step;
  }

  Tabs tabs{*this, Tag("tabs"), {"锻造属性", "特殊词缀"}, [this](int) { showTab(); }};
  // Another position starts again at its first line. This happens before choose(), and turned(0)
  // sets the arrows and `page` directly.
  Places all{*this, "positions", kingSlots, [this](int position) {
               view->turnTo(0, 0);
               turned(0);
               choose(position);
               return true;
             }};
  const Ref<Pages> view = widget<Pages>("lines");
  std::vector<std::unique_ptr<AffixPage>> pages;
  int page = 0;
};

Slot<KingForge_Main> page;
const FunctionOpener opener{features::kingForging, [] { return page.open(); }};

}  // namespace

NodeRef UI_KingForge_Main() { return page.open(); }
