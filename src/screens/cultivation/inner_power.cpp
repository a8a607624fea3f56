#include "base/colours.h"
#include "base/function_gate.h"
#include "base/levels.h"
#include "base/red_dots.h"
#include "base/screen_stack.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/word_art.h"
#include "state/cultivation.h"

namespace {

constexpr int stageLevels = 10;

class NeiGongMain : public GrowthPage {
 public:
  NeiGongMain()
      : GrowthPage(innerPower, {"内功", "close", "growth", "art", "features", {.act = "升级内功", .full = "已修炼至最高层"}, true},
                   SendMsg_2_108) {
    update();
  }

 private:
  void drawArt() override {
    const int level = feature.level();
    const bool complete = feature.full() || (completed.running() && level % stageLevels == 0);
    const int lit = complete ? stageLevels : level % stageLevels;
    showBeads(widget("art"), stageLevels, lit, {}, [=](int bead) {
      if (bead < lit) return bead == stageLevels - 1 ? 45076 : 45077;
      return bead == lit ? 45051 : 0;
    });
    const TableRow row = mydb_neigong_tbl[level];
    if (level) writeDrawn(*this, "stage", row["内功名称"], {"neigong/" + row["内功美术字"]});
    else write("stage", "未入门");
    tellPills("pills", "pill tip", "内功资质丹");
    if (level == 0) write("pills", markup(20, COLOR_RICH::Green, "请提升内功阶数后使用"));
  }

  // A stage that is complete shines for a while before the next one begins.
  void celebrate() override {
    if (const int lit = feature.level() % stageLevels)
      return celebrateGrowth(beadOf(widget("art"), lit - 1), 45057);
    completed = ::after(2.5f, [this] {
      completed.stop();
      update();
    });
    drawArt();
    celebrateGrowth(beadOf(widget("art"), stageLevels - 1), 45079);
    celebrateGrowth(widget("art"), 45080);
  }

  void risen() override {
    if (std::exchange(levelBefore, feature.level()) < feature.level())
      PushMsg(feature.level() % stageLevels ? "内功升级成功！" : "突破成功！");
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    const Attributes fromPills = feature.fromPills();
    step.gives += fromPills;
    if (step.then) *step.then += fromPills;
    if (!feature.full() && !feature.isOpen())
      step.hint = "角色等级:" +
                  markup(18, COLOR_RICH::Red, ReincarnationInfo.getShowLv(feature.next()["激活等级"]).text);
    step.refusal = "等级不足";
    if (!covered(step.costs)) step.allowed = true;  // he is led to what is short before he hears of his level
    if (feature.level() % stageLevels == stageLevels - 1) step.act = "突 破";
    step.ranges = true;
    return step;
  }

  int levelBefore = feature.level();
  Timer completed;
};

Slot<NeiGongMain> page;
const FunctionOpener opener{47, [] { return page.open(); }};
const RedDot dot{"g_NeiGongMainStatus", [] { return innerPower.canGrowAny(); }};

}  // namespace
