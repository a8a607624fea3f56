/*
 * Shows inner power as a chain of ten beads, one for each level of a stage, joined by lines and
 * fires. drawArt() sets beads and texts when something changes, while flicker() sets the
 * brightness of lines and fires in every frame. After the last level of a stage, celebrate()
 * starts the timer `completed`. As long as it runs, both treat the stage as complete, although the
 * level already belongs to the next one.
 */
#include <cmath>
#include <numbers>

#include "base/colours.h"
#include "base/levels.h"
#include "base/red_dots.h"
#include "base/screen_stack.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/level_beads.h"
#include "screens/kit/word_art.h"
#include "state/cultivation.h"
#include "state/function_gate.h"

namespace {

constexpr int stageLevels = 10;

class NeiGongMain : public GrowthPage {
 public:
  NeiGongMain()
      : GrowthPage(
            innerPower,
            {"内功", "close", "growth", "art", "features", {.act = "升级内功", .full = "已修炼至最高层"}, Sound::none, true},
            SendMsg_2_108) {
    update();
    joinBeads();
    // flicker() uses `lines` and `fires`, so joinBeads() must have made them first.
    every(everyFrame, [this](float seconds) { flicker(seconds); });
  }

 private:
  // Draws a line from each bead to the next one, and a fire beneath all beads but the last.
  void joinBeads() {
    const NodeRef art = widget("art");
    // Lifts the beads above the lines and fires, which are added later.
    beadOf(art, 0)->parent()->setZ(1);
    lines = art->addNew<Node>();
    fires = art->addNew<Node>();
    fires->name = "fires";
    for (int bead = 0; bead < stageLevels - 1; ++bead) {
      const Vec2 from = beadOf(art, bead)->position(), way = beadOf(art, bead + 1)->position() - from;
      constexpr float thick = 28, fireSide = 84, rises = 8;
      Image& line = lines->addNew<Image>();
      line.wear("light");
      // A line is as long as the distance between its beads and is centred halfway. For a way of
      // (30, 40) it is 50 long and turned by about -53 degrees. The sign is reversed because the
      // engine turns clockwise while atan2 measures the other way.
      line.setSize({std::hypot(way.x, way.y), thick});
      line.setPosition(from + Vec2{way.x / 2, way.y / 2});
      line.setRotation(-std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
      Image& fire = fires->addNew<Image>();
      fire.wear("fire");
      fire.setSize({fireSide, fireSide});
      fire.setPosition(from + Vec2{0, rises});
    }
    // Sets the brightness at once without moving time on.
    flicker(0);
  }

  // Lets the fires of the present stage glow slowly. During a breakthrough, the lines and fires flash.
  void flicker(float seconds) {
    burning += seconds;
    // At level 23 this is 3: fires 0 to 2 glow and their lines are steady. At level 20 it is 0,
    // which means a breakthrough while the timer runs and an unlit chain afterwards.
    const int reached = feature.level() % stageLevels;
    const bool breaks = completed.running() && !reached && !feature.full();
    const float breath = std::abs(std::sin(burning)), flash = std::abs(std::cos(5 * burning));
    for (int bead = 0; bead < stageLevels - 1; ++bead) {
      const bool lit = breaks || feature.full() || bead < reached;
      const float line = !lit ? 0 : breaks ? flash : 1;
      lines->childAt(bead)->setOpacity(static_cast<int>(255 * line));
      // Fires beyond the present stage's progress follow their line: dark, flashing, or steady
      // once the highest level is reached.
      fires->childAt(bead)->setOpacity(static_cast<int>(255 * (bead < reached ? breath : line)));
    }
  }

  void drawArt() override {
    const int level = feature.level();
    const bool complete = feature.full() || (completed.running() && level % stageLevels == 0);
    const int lit = complete ? stageLevels : level % stageLevels;
    showBeads(widget("art"), stageLevels, lit, {}, [=](int bead) {
      // The last bead has a clip of its own when lit. The bead to be lit next is marked too, and
      // those after it have none.
      if (bead < lit) return bead == stageLevels - 1 ? 45076 : 45077;
      return bead == lit ? 45051 : 0;
    });
    const TableRow row = mydb_neigong_tbl[level];
    if (level) writeDrawn(*this, "stage", row["内功名称"], {"neigong/" + row["内功美术字"]});
    else write("stage", "未入门");
    tellPills("pills", "pill tip", "内功资质丹");
    // Must follow tellPills(), whose text it replaces before the first level.
    if (level == 0) write("pills", markup(20, COLOR_RICH::Green, "请提升内功阶数后使用"));
  }

  // A complete stage is shown for a moment before the next one begins.
  void celebrate() override {
    // With a remainder of 3, bead 2 is celebrated and nothing else happens. Only a remainder of 0
    // goes on to the breakthrough.
    if (const int lit = feature.level() % stageLevels) return celebrateGrowth(beadOf(widget("art"), lit - 1), 45057);
    completed = ::after(2.5f, [this] {
      // Stopped before update(), so that drawArt() no longer sees the timer running and shows the
      // new stage.
      completed.stop();
      update();
    });
    // The flash starts at full brightness, as the cosine of 0 is 1. The timer must already be
    // running when drawArt() is called, or no bead would be lit.
    burning = 0;
    drawArt();
    celebrateGrowth(beadOf(widget("art"), stageLevels - 1), 45079);
    celebrateGrowth(widget("art"), 45080);
  }

  void stepTaken(bool grown) override {
    if (grown) PushMsg(feature.level() % stageLevels ? "内功升级成功！" : "突破成功！");
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    step.stock = usualCosts();
    addPills(step);
    if (!feature.full() && !feature.isOpen())
      step.hint = "角色等级:" + markup(18, COLOR_RICH::Red, ReincarnationInfo.getShowLv(feature.next()["激活等级"]).text);
    step.refusal = "等级不足";
    if (!covered(step.costs)) step.allowed = true;  // a tap first shows where to get what is missing
    // At level 19 the remainder is 9, so the next step completes the stage.
    if (feature.level() % stageLevels == stageLevels - 1) step.act = "突 破";
    step.ranges = true;
    step.sweeps = true;
    return step;
  }

  Timer completed;
  // Child i of each belongs to bead i, which flicker() relies on.
  NodeRef lines, fires;
  float burning = 0;
};

Slot<NeiGongMain> page;
const FunctionOpener opener{features::innerPower, [] { return page.open(); }};
const RedDot dot{"g_NeiGongMainStatus", [] { return innerPower.canGrowAny(); }};

}  // namespace
