#include "base/colours.h"
#include "base/function_gate.h"
#include "base/red_dots.h"
#include "base/screen_stack.h"
#include "engine/action.h"
#include "screens/kit/growth_page.h"
#include "state/cultivation.h"

namespace {

constexpr int art = 1, stage = 26004, bar = 49535, progressText = 25210, automatic = 62274, caption = 61168;
constexpr int stageLevels = 8, multiplier = 2;

class JingMaiMain : public GrowthPage {
 public:
  JingMaiMain()
      : GrowthPage(meridians, {"经脉", 45040, 2, art, 39860, {.act = "冲穴", .full = "经脉已全部贯通"}},
                   SendMsg_19_16) {
    onTap(automatic, [this] { goOn(!trying); });
    every(0.2, [this] {
      if (!trying) return;
      if (feature.canGrow())
        SendMsg_19_16();
      else
        goOn(false);
    });
    update();
  }

 private:
  void goOn(bool on) {
    trying = on && feature.canGrow();
    if (on && !trying && !feature.full()) openGainOf(GRT_ZHENQI);
    write(caption, trying ? "停止" : "自动冲穴");
  }

  void drawArt() override {
    const int level = feature.level(), stepsDone = level % stageLevels;
    showBeads(widget(art), stageLevels, level > 0 && stepsDone == 0 ? stageLevels : stepsDone);
    write(stage, level ? mydb_jingmai_tbl[level]["经脉名称"].text() : "经脉未通");
    const int most = feature.next()["进度条总值"], reached = feature.level(meridianProgress);
    const Ref<Image> fill = widget<Image>(bar);
    fill->showLeft(most > 0 ? fill->size().width * std::min(1.f, static_cast<float>(reached) / most)
                            : fill->size().width);
    write(progressText, most > 0 ? std::to_string(reached) + "/" + std::to_string(most) : "");
    showIf(!feature.full(), automatic);
  }

  // An attempt may count several times over.
  void risen() override {
    const int times = feature.level(multiplier);
    if (times > 1) PushMsg(markup(26, COLOR_RICH::Yellow, "暴击！进度×" + std::to_string(times)));
  }

  bool trying = false;
};

Slot<JingMaiMain> page;
const FunctionOpener opener{70, [] { return page.open(); }};
const RedDot dot{"g_JingMai_Status", [] { return meridians.canGrowAny(); }};

}  // namespace
