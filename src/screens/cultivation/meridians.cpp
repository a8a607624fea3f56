#include "base/colours.h"
#include "base/function_gate.h"
#include "base/red_dots.h"
#include "base/screen_stack.h"
#include "screens/kit/growth_page.h"
#include "state/cultivation.h"

namespace {

constexpr int art = 1, stage = 26004, stageLevels = 8, multiplier = 2;

class JingMaiMain : public AttemptPage {
 public:
  JingMaiMain()
      : AttemptPage(meridians, {"经脉", 45040, 2, art, 39860, {.act = "冲穴", .full = "经脉已全部贯通"}},
                    {.bar = 49535, .progress = 25210, .automatic = 62274, .caption = 61168, .start = "自动冲穴",
                     .stop = "停止", .pastTheLevel = true},
                    SendMsg_19_16) {
    update();
  }

 private:
  void drawArt() override {
    AttemptPage::drawArt();
    const int level = feature.level(), stepsDone = level % stageLevels;
    showBeads(widget(art), stageLevels, level > 0 && stepsDone == 0 ? stageLevels : stepsDone);
    write(stage, level ? mydb_jingmai_tbl[level]["经脉名称"].text() : "经脉未通");
  }

  // An attempt may count several times over.
  void risen() override {
    const int times = feature.level(multiplier);
    if (times > 1) PushMsg(markup(26, COLOR_RICH::Yellow, "暴击！进度×" + std::to_string(times)));
  }
};

Slot<JingMaiMain> page;
const FunctionOpener opener{70, [] { return page.open(); }};
const RedDot dot{"g_JingMai_Status", [] { return meridians.canGrowAny(); }};

}  // namespace
