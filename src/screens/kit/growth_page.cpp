#include "screens/kit/growth_page.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/colours.h"
#include "base/covered.h"
#include "base/levels.h"
#include "base/request_end.h"
#include "base/roles.h"
#include "base/screen_stack.h"
#include "engine/action.h"
#include "engine/label.h"
#include "screens/kit/button_words.h"
#include "screens/kit/glow.h"
#include "screens/kit/side_buttons.h"
#include "screens/kit/tip_box.h"
#include "state/death.h"
#include "state/items.h"

GrowthPage::GrowthPage(const Growing& feature, const GrowthForm& form, std::function<void()> raise)
    : Page(form.layout),
      feature(feature),
      panel(*this, form.panel, form.words, [this, raise = std::move(raise)] { ask(raise); }),
      celebrated(form.art),
      before(reached()),
      progress(feature.level(gathered)) {
  if (form.close) onTap(form.close, Sound::close, [this] { close(); });
  if (form.column) {
    hideHud();
    g_fillRoleAttrBtnList_RoleAttr(list(form.column), form.lockColumn);
  }
  listen(itemsChanged, [this] { update(); });
  listen(heroChanged, [this] { update(); });
  listen(heroDied, [this](const DeathRecord&, int) { refused(); });  // he can't see a series any more, nor end it
  listen(hasGrown, [this](int function, int refusal) {
    if (function != this->feature.rules.function) return;
    update();
    if (refusal) return refused();
    const std::int64_t now = reached();
    const int had = std::exchange(progress, this->feature.level(gathered));
    const bool grown = now > std::exchange(before, now);
    if (!grown && this->feature.rules.places == 1) {  // an attempt that fails gathers something
      if (had > 0 && !progress) return refused();     // at midnight
      if (had == progress) return;                    // he has learned a skill, say, or used a pill
    }
    if (celebrated && grown && shows(raised)) celebrate();
    if (grown && this->feature.breaksThrough()) rest();
    stepTaken(grown);
  });
}

void GrowthPage::ask(const std::function<void()>& send) {
  raised = place;
  send();
  whenEnded(whileOpen([this](RequestEnd end) {
    if (end.refused) refused();  // a series survives a lost answer
  }));
}

void GrowthPage::celebrate() { celebrateGrowth(widget(celebrated)); }

void GrowthPage::rest() {
  letRest(true);
  after(2, [this] {
    letRest(false);
    update();
  });
}

std::int64_t GrowthPage::reached() const {
  std::int64_t sum = 0;
  for (const auto& [place, level] : levelsOf(feature.rules.function))
    if (place < feature.rules.places || place == brokenThrough) sum += level;
  return sum;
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
  if (feature.full(place)) return step;
  step.then = feature.gives(place, level + 1);
  if (const int wanted = feature.rules.heroLevel ? feature.rules.heroLevel(feature.next(place)) : 0;
      wanted > PlayerPool.getHero()->dwLevel)
    step.refusal = "达到" + ReincarnationInfo.getShowLv(wanted).text + "级";
  return step;
}

void GrowthPage::addPills(GrowthStep& step) const {
  step.gives += feature.fromPills();
  if (!step.then) return;
  const Levels next{{0, feature.level() + 1}, {pills, feature.level(pills)}};
  *step.then += feature.fromPills(next, PlayerPool.getHero()->job);
}

void GrowthPage::tellPills(Tag line, Tag button, std::string_view name) {
  write(line, markup(20, COLOR_RICH::Green, "当前已使用:" + std::to_string(feature.level(pills)) + "/" +
                                                std::to_string(feature.pillsAllowed())));
  onTap(button, [this, button, name] {
    constexpr const char* columns[] = {"战士资质丹TIPS", "法师资质丹TIPS", "道士资质丹TIPS"};
    const TableRow zero = feature.rules.row(0, 0), first = zero ? zero : feature.rules.row(0, 1);
    showTip(widget(button), markup(22, COLOR_RICH::Yellow, std::string(name) + "\n") +
                                first[columns[PlayerPool.getHero()->job]]);
  });
}

void GlidingBar::show(int value, int most) {
  wanted = most > 0 ? std::min(1.f, static_cast<float>(value) / static_cast<float>(most)) : 1;
  if (total != most) shown = total ? 0 : wanted;
  total = most;
  draw();
  if (shown == wanted) return gliding.stop();
  gliding = every(everyFrame, [this](float seconds) {
    constexpr float haste = 12, close = 0.002f;  // of what is left, in a second; of the whole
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

AttemptPage::AttemptPage(const Growing& feature, const GrowthForm& growth, const AttemptForm& form,
                         std::function<void()> attempt)
    : GrowthPage(feature, {growth.layout, growth.close, growth.panel, 0, growth.column, growth.words, growth.lockColumn},
                 attempt),
      form(form),
      grown(growth.art),
      attempt(std::move(attempt)),
      level(feature.level()) {
  onTap(form.automatic, [this] { goOn(!trying); });
  every(0.2, [this] { tryAgain(); });
  listen(hasGrown, [this](int function, int) {
    if (function != this->feature.rules.function) return;
    const bool reached = std::exchange(level, this->feature.level()) != this->feature.level();
    if (reached) celebrate();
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

void AttemptPage::goOn(bool on) {
  if (on && feature.full()) return;
  trying = on && feature.canGrow();
  if (on && !trying) openGainOfShort(feature.costs());
  writeOnButton(*this, form.automatic, form.caption, trying ? form.stop : form.start);
}

void AttemptPage::tryAgain() {
  if (!trying) return;
  if (!isInSight(root())) return goOn(false);  // he can't see what it costs, nor end it
  if (feature.canGrow()) return ask(attempt);  // it isn't sent again before the answer
  goOn(false);
  if (!form.endsQuietly) openGainOfShort(feature.costs());
}

void AttemptPage::floatGain(int times) {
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

namespace {

// As many beads as are wanted. They stay from one look to the next, with what plays on them.
NodeRef beadsIn(NodeRef place, int count) {
  NodeRef beads = place->childNamed("beads");
  if (beads && std::cmp_equal(beads->children().size(), count)) return beads;
  if (beads) beads->remove();
  beads = place->addNew<Node>();
  beads->name = "beads";
  for (int i = 0; i < count; ++i) beads->addNew<Image>();
  return beads;
}

// Beads of which some shine; the next one beckons.
void showBeadsAt(NodeRef place, int count, int reached, const std::function<Vec2(int)>& where, float side,
                 Colour shine, const OfBead& clip, const OfBead& number = {}) {
  constexpr int most = 60;  // whatever a table says: more have no room anywhere
  count = std::min(count, most);
  beadsIn(place, count);
  for (int i = 0; i < count; ++i) {
    Image& bead = *beadOf(place, i);
    bead.stopActions();
    bead.setScale(1);
    bead.setOpacity(255);
    bead.wear(i < reached ? "bead.on" : "bead.off");
    bead.setTint(i < reached ? shine : Colour{255, 255, 255, 255});
    bead.setSize({side, side});
    bead.setPosition(where(i));
    if (number) {
      Ref<Label> label(dynamic_cast<Label*>(bead.childNamed("number").get()));
      if (!label) label = bead.addNew<Label>();
      label->name = "number";
      label->setSize(bead.size());
      label->setAlign(Align::centre);
      label->setVertical(Align::centre);
      label->setPosition({0, side});
      label->write(markup(20, COLOR_RICH::White, std::to_string(number(i))));
    }
    constexpr float usual = 48;
    if (clip) showGlow(bead, clip(i), {.scale = side / usual});
    if (i == reached) bead.run(repeated(sequence({scaleTo(0.6f, 1.25f), scaleTo(0.6f, 1)}), forEver));
  }
}

}  // namespace

Ref<Image> beadOf(NodeRef place, int bead) {
  return dynamic_cast<Image*>(place->childNamed("beads")->childAt(bead).get());
}

void showBeadRow(NodeRef row, int count, int reached, Colour shine, const OfBead& clip) {
  const float room = row->size().width / static_cast<float>(count);
  showBeadsAt(
      row, count, reached,
      [=](int i) {
        return Vec2{room * (static_cast<float>(i) + 0.5f), row->centre().y};
      },
      row->size().height, shine, clip);
}

void showBeads(NodeRef around, int count, int reached, const OfBead& number, const OfBead& clip) {
  const Vec2 middle = around->centre();
  showBeadsAt(
      around, count, reached,
      [=](int i) {
        constexpr float room = 28;
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(count);
        return middle + Vec2{std::sin(angle) * (middle.x - room), std::cos(angle) * (middle.y - room)};
      },
      48, {255, 255, 255, 255}, clip, number);
}

void floatProgress(Node& bar, int gain, int times) {
  constexpr Size room{280, 32};
  if (const NodeRef last = bar.childNamed("gain")) last->remove();
  Label& label = bar.addNew<Label>();
  label.name = "gain";
  label.setSize(room);
  label.setAlign(Align::centre);
  label.write((times > 1 ? markup(26, COLOR_RICH::Yellow, std::to_string(times) + "倍暴击  ") : "") +
              markup(24, COLOR_RICH::Green, "进度+" + std::to_string(gain)));
  label.setPosition(bar.centre().x - room.width / 2, bar.size().height + room.height);
  label.run(sequence({moveBy(0.5f, {0, 100}), call([gone = NodeRef(label)] { gone->remove(); })}));
}
