#include "base/colours.h"
#include "base/function_gate.h"
#include "base/levels.h"
#include "base/red_dots.h"
#include "base/roles.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/tip_box.h"
#include "state/cultivation.h"

namespace {

constexpr int art = 1, stage = 64949, pillLine = 28627, pillTip = 13601;
constexpr int stageLevels = 10;

class NeiGongMain : public GrowthPage {
 public:
  NeiGongMain()
      : GrowthPage(innerPower, {"内功", 36503, 2, art, 23348, {.act = "提升内功", .full = "已修炼至最高层"}},
                   SendMsg_2_108) {
    onTap(pillTip, [this] {
      constexpr const char* columns[] = {"战士资质丹TIPS", "法师资质丹TIPS", "道士资质丹TIPS"};
      showTip(widget(pillTip), mydb_neigong_tbl[1][columns[PlayerPool.getHero()->job]]);
    });
    update();
  }

 private:
  void drawArt() override {
    const int level = feature.level();
    showBeads(widget(art), stageLevels, feature.full() ? stageLevels : level % stageLevels);
    write(stage, level ? mydb_neigong_tbl[level]["内功名称"].text() : "未入门");
    write(pillLine, markup(20, COLOR_RICH::White, "资质丹已使用：") +
                        markup(20, COLOR_RICH::Green,
                               std::to_string(innerPower.level(pills)) + "/" +
                                   mydb_neigong_tbl[std::max(level, 1)]["资质丹使用数量"]));
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    const Attributes fromPills = feature.fromPills();
    step.gives += fromPills;
    if (step.then) *step.then += fromPills;
    if (!feature.full() && !feature.isOpen())
      step.hint = "达到" + ReincarnationInfo.getShowLv(feature.next()["激活等级"]).text + "级方可突破";
    else if (feature.level() % stageLevels == stageLevels - 1)
      step.act = "突破";
    return step;
  }
};

Slot<NeiGongMain> page;
const FunctionOpener opener{47, [] { return page.open(); }};
const RedDot dot{"g_NeiGongMainStatus", [] { return innerPower.canGrowAny(); }};

}  // namespace
