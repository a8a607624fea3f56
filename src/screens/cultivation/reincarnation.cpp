/*
 * Shows the hero's reincarnations as a ring of twelve stations, eight beads and four beast skills,
 * through which the level moves in turns of 13. The remainder of the level by 13 tells how many
 * stations are reached, and remainder 0 means that a reincarnation has just been made or nothing
 * has begun. Growth arrives in stepTaken(), which draws the ring and starts an animation. While
 * its timer runs, drawArt() leaves the ring alone; when it ends, moveFor() updates the page and
 * may start the next animation.
 */
#include "base/colours.h"
#include "base/levels.h"
#include "base/random.h"
#include "base/red_dots.h"
#include "base/text.h"
#include "engine/action.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/level_beads.h"
#include "screens/kit/skill_icons.h"
#include "state/cultivation.h"
#include "state/function_gate.h"

namespace {

constexpr int turn = 13, stations = turn - 1, beasts = 4;  // a turn: twelve breakthroughs and the reincarnation

// A row with stage 2 gives "2转 " and its name; a row with stage 0 gives the name alone.
std::string nameOf(const TableRow& row) {
  return row["转生阶数"] ? row["转生阶数"] + "转 " + row["转生名称"] : std::string(row["转生名称"]);
}

class Reincarnation : public GrowthPage {
 public:
  Reincarnation()
      : GrowthPage(reincarnation,
                   {"转生",
                    "close",
                    "growth",
                    "art",
                    "features",
                    {.act = "突破",
                     .full = "已达最高转生",
                     .hint = "激活转生四神兽之力（青龙白虎朱雀玄武）可获得特殊属性",
                     .unchecked = GRT_EXP}},
                   send_msg_2_116) {
    replaceStill(widget("emblem"), 45087);
    for (const Tag eye : {Tag("eye0"), Tag("eye1")}) enliven(widget(eye), 45088);
    widget("eye1")->setScale(-1, 1);
    // The cells are later put on the positions of beads, shaken and scaled, so they are anchored
    // in the middle to stay centred there.
    for (int beast = 0; beast < beasts; ++beast) skills.cell(beast).setAnchor({0.5f, 0.5f});
    update();
    unfold();
  }

 private:
  // At level 18 the remainder is 5, so the station just reached is number 4, counted from 0.
  // Remainder 0 is a reincarnation and lights up the whole ring.
  void celebrate() override {
    const int reached = feature.level() % turn;
    if (reached) celebrateGrowth(station(reached - 1), 45089);
    else celebrateGrowth(widget("art"), 45021);
  }

  // Every third station of the ring is the skill of a beast, the others are beads.
  static bool ofBeast(int station) { return (station + 1) % (stations / beasts) == 0; }
  // With three stations to a beast, places 2, 5, 8 and 11 are the skill cells 0, 1, 2 and 3. The
  // rest are beads of the art widget.
  Node& station(int place) const {
    return ofBeast(place) ? skills.cell(place / (stations / beasts)) : *beadOf(widget("art"), place);
  }

  // Keeps drawArt() from changing the ring during an animation.
  void moveFor(float seconds, std::function<void()> then = {}) {
    moving = ::after(seconds, [this, then = std::move(then)] {
      // The timer must stop before update(), because drawArt() skips the ring while it runs. The
      // follow-up comes last and so starts from a ring drawn at rest.
      moving.stop();
      update();
      if (then) then();
    });
  }

  // Moves the beasts out of the middle, and then shows the beads one after the other.
  void unfold() {
    // The first bead appears after 0.5 seconds and each further one 0.1 later. The eighth starts
    // at 1.2 and is there at 1.4; the ring is released at 1.5.
    constexpr float comes = 1 / 3.f, waits = 0.5f, apart = 0.1f, appears = 0.2f;
    float start = waits;
    for (int i = 0; i < stations; ++i) {
      Node& icon = station(i);
      if (ofBeast(i)) {
        // The resting place must be read before the icon is put into the middle, as the way back
        // leads there. Hence the ring has to be drawn before unfold() is called.
        const Vec2 home = icon.position();
        icon.setPosition(widget("art")->centre());
        icon.run(moveTo(comes, home));
      } else {
        icon.setOpacity(0);
        icon.run(sequence({wait(start), fadeIn(appears)}));
        start += apart;
      }
    }
    moveFor(start + appears);
  }

  void shake() {
    constexpr float frame = 1 / 60.f;
    constexpr int strongest = 20, weaker = 2;
    for (int i = 0; i < stations; ++i) {
      const Vec2 home = station(i).position();
      std::vector<Action> jolts;
      // The reach falls from 20 to 0 by 2, which makes 11 jolts. The last has reach 0 and so ends
      // exactly at home.
      for (int reach = strongest; reach >= 0; reach -= weaker) {
        const auto off = [reach] { return static_cast<float>(randomNumber(-reach, reach)); };
        jolts.push_back(moveTo(frame, home + Vec2{off(), off()}));
      }
      station(i).run(sequence(std::move(jolts)));
    }
    // This is 12 frames, one more than the 11 jolts take.
    moveFor(frame * (strongest / weaker + 2));
  }

  // A breakthrough shakes the ring. After a reincarnation the ring collapses into its middle, and the next one unfolds.
  void stepTaken(bool grown) override {
    if (!grown) return;
    const int count = feature.level();
    if (count % turn) {
      // Drawing first stops the beast skills and puts them back, so that shake() reads their
      // resting places even if an earlier animation was under way.
      drawRing(count % turn);
      return shake();
    }
    rest();
    // After a reincarnation the remainder is 0, which would draw an empty ring. The completed one
    // is drawn instead, so that it can collapse.
    drawRing(stations);
    constexpr float falls = 0.5f, rests = 0.4f;
    for (int i = 0; i < stations; ++i)
      station(i).run(together({moveTo(falls, widget("art")->centre()), scaleTo(falls, 0), fadeOut(falls)}));
    moveFor(falls + rests, [this] { unfold(); });
  }

  // The number reached is also the place of the next station, which gets the mark. With all 12
  // reached no place matches, as the last is 11.
  void drawRing(int reached) const {
    const auto marked = [reached](int place) { return place == reached ? 45051 : 0; };
    showBeads(widget("art"), stations, reached, {}, marked);
    for (int place = 0; place < stations; ++place) {
      if (!ofBeast(place)) continue;
      const Ref<Image> bead = beadOf(widget("art"), place);
      // The bead at a beast's place is hidden but still needed: its position tells where the skill
      // belongs.
      bead->setVisible(false);
      Node& skill = station(place);
      // The animations leave skills shrunk, faded or away from their place, so all three are set
      // back, after stopping whatever still moves them.
      skill.stopActions();
      skill.setScale(1);
      skill.setOpacity(255);
      skill.setPosition(bead->position());
      constexpr float large = 1.7f, toPicture = 16;
      showGlow(skill, place < reached ? 45090 : marked(place), {.offset = {0, toPicture}, .scale = place < reached ? 1 : large});
    }
  }

  void drawArt() override {
    const int count = feature.level();
    if (!moving.running()) drawRing(feature.full() ? stations : count % turn);
    write("turn", (feature.full() ? mydb_zhuansheng_tbl[count] : feature.next())["转生次数"]);
    // In each reincarnation, every third breakthrough raises the skill of one beast.
    for (int beast = 0; beast < beasts; ++beast) {
      // The first turn raises the beasts at levels 3, 6, 9 and 12, and each later turn 13 levels
      // on. For the first beast at level 17, (17 - 3) / 13 is 1, so level 16 raised it last.
      // Before a beast's first rise the division rounds to 0, so its first row still supplies the
      // skill to show, without a level.
      const int first = (beast + 1) * stations / beasts, last = first + (count - first) / turn * turn;
      const std::string brought = mydb_zhuansheng_tbl[last]["转生技能"];
      const Pieces skill = Split(brought, "|");
      const bool has = count >= first;
      skills.draw(beast, {skill[0], has ? int(skill[1]) : 0, has ? "+" + skill[1] : ""});
    }
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    const int count = feature.level();
    step.now = count ? nameOf(mydb_zhuansheng_tbl[count]) : "";
    step.stock = usualCosts();
    if (feature.full()) return step;
    const TableRow next = feature.next();
    // The next step is named in short while the stage stays the same, and with its stage in front
    // when a new one begins.
    const bool sameStage = next["转生阶数"] == mydb_zhuansheng_tbl[count]["转生阶数"].number();
    if (!count) step.next.clear();  // no names yet: the hero's level may read 1转 already
    else step.next = sameStage ? std::string(next["转生名称"]) : nameOf(next);
    if (!feature.isOpen()) {
      step.act = "达到" + ReincarnationInfo.getShowLv(next["人物等级"]).text + "级";
      step.hint = markup(20, COLOR_RICH::Red, step.act);  // the text on the grey button is hard to read
    } else if (count % turn == stations) step.act = "转生";
    return step;
  }

  // Runs while the ring is animated, and thereby tells drawArt() to keep off it.
  Timer moving;
  SkillIcons skills{*this, Tag("skills"), beasts};
};

Slot<Reincarnation> page;
const FunctionOpener opener{features::reincarnation, [] { return page.open(); }};
const RedDot dot{"g_bCanZhuanSheng", [] { return reincarnation.canGrowAny(); }};

}  // namespace
