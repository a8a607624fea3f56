/*
 * Runs pages on which a feature grows. The panel's button sends a request through ask; the outcome
 * comes back as hasGrown, and the page compares the new levels with those it remembered to tell a
 * success from a failed attempt or an unrelated change. AttemptPage adds a series: a timer repeats
 * the attempt until a level is reached, something is missing or the page is out of sight.
 * GlidingBar and floatProgress show the progress in between.
 */
#include "screens/kit/growth_page.h"

#include <algorithm>
#include <cmath>

#include "base/classes.h"
#include "base/colours.h"
#include "base/covered.h"
#include "base/levels.h"
#include "base/request_end.h"
#include "engine/action.h"
#include "engine/change.h"
#include "engine/label.h"
#include "screens/kit/button_words.h"
#include "screens/kit/side_buttons.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/word_art.h"
#include "state/death.h"
#include "state/items.h"
#include "world/roles.h"

GrowthPage::GrowthPage(const Growing& feature, const GrowthForm& form, std::function<void()> raise)
    : Page(form.layout),
      feature(feature),
      panel(*this, form.panel, form.words, [this, raise = std::move(raise)] { ask(raise); }),
      celebrated(form.art),
      before(reached()),
      progress(feature.level(gathered)) {
  if (form.close) onTap(form.close, form.closing, [this] { close(); });
  if (form.column) {
    hideHud();
    g_fillRoleAttrBtnList_RoleAttr(list(form.column), form.lockColumn);
  }
  listen(itemsChanged, [this] { update(); });
  listen(heroChanged, [this] { update(); });
  listen(heroDied, [this](const DeathRecord&, int) { refused(); });  // the player can't see or stop a series of steps any more
  listen(hasGrown, [this](FunctionId function, int refusal) {
    if (function != this->feature.rules.function) return;
    update();
    if (mayFail) rest(1);
    if (refusal) return refused();
    // The remembered state is replaced at once, so the next event is measured against this one
    // even if the handler returns early below.
    auto last = std::exchange(before, reached());
    const int had = std::exchange(progress, this->feature.level(gathered));
    std::vector<int> risen;
    // From {0: 3} to {0: 4}, place 0 has risen. A place that wasn't known before counts as 0.
    for (const auto& [place, level] : before)
      if (level > last[place]) risen.push_back(place);
    const bool grown = !risen.empty();
    if (!grown && this->feature.rules.places == 1) {  // a failed attempt still adds to the progress
      if (had > 0 && !progress) return refused();     // the progress is reset at midnight
      if (had == progress) return;                    // no step: the hero has learned a skill, for example, or used a pill
    }
    for (const int place : risen)
      if (celebrated && shows(place)) {
        raised = place;
        celebrate();
      }
    if (grown && this->feature.breaksThrough()) rest();
    stepTaken(grown);
  });
}

void GrowthPage::ask(const std::function<void()>& send) {
  sentBy(send).whenEnded(whileOpen([this](RequestEnd end) {
    if (end.refused) refused();  // a series continues after a lost answer
  }));
}

void GrowthPage::celebrate() { celebrateGrowth(widget(celebrated)); }

// Closes with an update, so that the page is drawn from the state at the end of the pause and not
// at its start.
void GrowthPage::rest(double seconds) {
  letRest(true);
  after(seconds, [this] {
    letRest(false);
    update();
  });
}

std::map<int, std::int64_t> GrowthPage::reached() const {
  std::map<int, std::int64_t> levels;
  for (const auto& [place, level] : levelsOf(feature.rules.function)) {
    // With a single place, breakthroughs are added to its level: level 5 and 2 breakthroughs give
    // {0: 7}, so that a breakthrough counts as growth too. Entries at other places outside the
    // range are left out.
    const bool isBreakthrough = place == brokenThrough && feature.rules.places == 1;
    if (isBreakthrough || (place >= 0 && place < feature.rules.places)) levels[isBreakthrough ? 0 : place] += level;
  }
  return levels;
}

void GrowthPage::update() {
  drawArt();
  panel.draw(step());
}

GrowthStep GrowthPage::step() const {
  const int level = feature.level(place);
  GrowthStep step{.now = std::to_string(level) + "级",
                  .next = std::to_string(level + 1) + "级",
                  .gives = feature.gives(place, level),
                  .costs = feature.costs(place),
                  .allowed = feature.full(place) || feature.isOpen(place)};
  // Without `then` the panel takes the level for the highest one and hides the name of the next,
  // which is already filled in.
  if (feature.full(place)) return step;
  step.then = feature.gives(place, level + 1);
  // This only supplies the words; whether the step is refused was decided by isOpen above.
  if (const int wanted = feature.rules.heroLevel ? feature.rules.heroLevel(feature.next(place)) : 0;
      wanted > PlayerPool.getHero()->dwLevel)
    step.refusal = "需要达到" + ReincarnationInfo.getShowLv(wanted).text + "级";
  return step;
}

std::vector<Cost> GrowthPage::usualCosts() const {
  const TableRow next = feature.next(place);
  // At the last level there is no next row, so the costs come from the present one.
  return feature.rules.costs(next ? next : feature.rules.row(place, feature.level(place)));
}

void GrowthPage::addPills(GrowthStep& step) const {
  step.gives += feature.fromPills();
  if (!step.then) return;
  // The preview raises the level by one but keeps the number of pills, so it shows what the pills
  // will give after the step.
  const Levels next{{0, feature.level() + 1}, {pills, feature.level(pills)}};
  *step.then += feature.fromPills(next, PlayerPool.getHero()->job);
}

void GrowthPage::tellPills(Tag line, Tag button, std::string_view name) {
  write(line, markup(20, COLOR_RICH::Green,
                     "当前已使用:" + std::to_string(feature.level(pills)) + "/" + std::to_string(feature.pillsAllowed())));
  onTap(button, [this, button, name] {
    // Tables without a row for level 0 supply the text from level 1.
    const TableRow zero = feature.rules.row(0, 0), first = zero ? zero : feature.rules.row(0, 1);
    showTip(widget(button), markup(22, COLOR_RICH::Yellow, std::string(name) + "\n") +
                                first[columnOfClass("战士资质丹TIPS", PlayerPool.getHero()->job)]);
  });
}

// While `total` is 0 the bar jumps straight to its value; a later change of the limit starts it
// from empty. After 30 of 100, for example, 50 of 200 glides from 0 to 0.25. A limit of 0 counts
// as full.
void GlidingBar::show(int value, int most) {
  wanted = most > 0 ? std::min(1.f, static_cast<float>(value) / static_cast<float>(most)) : 1;
  if (total != most) shown = total ? 0 : wanted;
  total = most;
  draw();
  // Stops a glide that may still be running towards an older value.
  if (shown == wanted) return gliding.stop();
  gliding = every(everyFrame, [this](float seconds) {
    // Each second, the bar moves by `haste` times the remaining way. It jumps to its value when it is this `close` to it.
    constexpr float haste = 12, close = 0.002f;
    // At 60 frames a second each frame covers a fifth of the remaining way. The cap keeps a frame
    // longer than a twelfth of a second from overshooting.
    shown += (wanted - shown) * std::min(1.f, haste * seconds);
    if (std::abs(wanted - shown) < close) shown = wanted;
    draw();
    return shown != wanted;
  });
}
void GlidingBar::draw() const {
  const Ref<Image> image = page.widget<Image>(fill);
  image->showLeft(image->size().width * shown);
}

// The base gets 0 in place of the art, so that it doesn't celebrate as well; this page keeps the
// art and celebrates when its own `level` changes. The base also gets a copy of the attempt for
// the single tap, before the member takes the original for the series.
AttemptPage::AttemptPage(const Growing& feature, const GrowthForm& growth, const AttemptForm& form, std::function<void()> attempt)
    : GrowthPage(feature,
                 {growth.layout, growth.close, growth.panel, 0, growth.column, growth.words, growth.closing, growth.lockColumn},
                 attempt),
      form(form),
      grown(growth.art),
      attempt(std::move(attempt)),
      level(feature.level()) {
  onTap(form.automatic, [this] { goOn(!trying); });
  every(0.2, [this] { tryAgain(); });
  listen(hasGrown, [this](FunctionId function, int) {
    if (function != this->feature.rules.function) return;
    const bool reached = changeTo(level, this->feature.level());
    if (reached) celebrate();
    // A new level ends the series, unless the form lets it run past the level.
    if (!reached || this->form.pastTheLevel) return;
    goOn(false);
    rest();
  });
}

void AttemptPage::celebrate() { celebrateGrowth(widget(grown)); }

void AttemptPage::letRest(bool resting) {
  GrowthPage::letRest(resting);
  grey(form.automatic, resting);
}

// Starting without the means opens the page for the first missing item and leaves the series off,
// with the caption for starting.
void AttemptPage::goOn(bool on) {
  if (on && feature.full()) return;
  trying = on && feature.canGrow();
  if (on && !trying) openGainOfShort(feature.costs());
  writeOnButton(*this, form.automatic, form.caption, trying ? form.stop : form.start);
}

void AttemptPage::tryAgain() {
  if (!trying) return;
  if (!isInSight(root())) return goOn(false);  // the player can't see the costs or stop the series
  if (feature.canGrow()) return ask(attempt);  // not sent again before the answer, since the same request joins the open one
  // The means have run out: the series stops first, and then the missing item is shown, unless the
  // form wants a quiet end.
  goOn(false);
  if (!form.endsQuietly) openGainOfShort(feature.costs());
}

void AttemptPage::floatGain(int times) {
  // At the full level there is no next row, so the gain is read from the present one. A gain of 10
  // with a multiplier of 3 floats up as 30.
  const int each = (feature.full() ? feature.rules.row(0, feature.level()) : feature.next())["每次升级增加进度"];
  floatProgress(*widget(form.bar)->parent(), each * times, times);
}

void AttemptPage::drawArt() {
  const int most = feature.next()["进度条总值"], reached = feature.level(gathered);
  bar.show(reached, most);
  widget(form.bar)->parent()->setVisible(!feature.full());
  write(form.progress, most > 0 ? std::to_string(reached) + "/" + std::to_string(most) : "");
  showIf(!feature.full() && !feature.breaksThrough(), form.automatic);
}

void floatProgress(Node& bar, int gain, int times) {
  constexpr Size room{280, 32};
  // A new gain replaces one that is still rising, so that the two don't overlap.
  if (const NodeRef last = bar.childNamed("gain")) last->remove();
  Label& label = bar.addNew<Label>();
  label.name = "gain";
  label.setSize(room);
  label.setAlign(Align::centre);
  Node& digits = label.addNew<Node>();
  digits.setSize({0, room.height});
  const bool areDrawn = showDigits(digits, "guangyi/guangyizi", {16, 23}, gain);
  // The picture for ten times carries the number 6; other multipliers use their own number.
  const std::string multiplier = "guangyi/" + std::to_string(times == 10 ? 6 : times) + "baoji";
  label.write((times > 1 ? markup(26, COLOR_RICH::Yellow, drawnWord(multiplier, std::to_string(times) + "倍暴击") + "  ") : "") +
              markup(24, COLOR_RICH::Green, drawnWord("guangyi/jindu", "进度") + (areDrawn ? "" : "+" + std::to_string(gain))));
  // Puts the digits at the end of the centred words: a text 100 wide in the room of 280 ends at
  // 190.
  digits.setPosition((room.width + label.textSize().width) / 2, room.height / 2);
  label.setPosition(bar.centre().x - room.width / 2, bar.size().height + room.height);
  label.run(sequence({moveBy(0.5f, {0, 100}), call([gone = NodeRef(label)] { gone->remove(); })}));
}
