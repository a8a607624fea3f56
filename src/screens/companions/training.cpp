// Raises the hero's wings or his mount with fragments.
#include "base/screen.h"
#include "engine/change.h"
#include "screens/companions.h"
#include "screens/kit/growth.h"
#include "state/companions.h"

namespace {

class AttrTrain : public Page {
 public:
  explicit AttrTrain(int type) : Page("光翼坐骑培养"), type(type) {
    onTap("close", Sound::close, [this] { close(); });
    onTap("raise", [this] { send_msg_2_153(this->type); });
    listen(itemsChanged, [this] { update(); });
    listen(hasGrown, [this](FunctionId function, int) {
      if (function != training.rules.function) return;
      const bool risen = changeTo(level, training.level(this->type));
      update();
      if (risen) celebrateGrowth(widget("risen"), 45105);
    });
    update();
  }

  void update() override {
    using namespace COLOR_RICH;
    const bool wings = type == ofWings, full = training.full(type);
    write("title", markup(24, White, (wings ? "光翼培养Lv" : "坐骑培养Lv") + std::to_string(level)));
    showGrowth(list("attributes"), training.gives(type, level),
               full ? std::nullopt : std::optional(training.gives(type, level + 1)), {.exact = true});
    showIf(!full, "raise");
    if (full) return write("cost", markup(22, Yellow, "当前已满级，敬请期待后续"));
    const Cost cost = training.costs(type)[0];
    write("cost", markup(22, White, "消耗" + itemName(cost.item) + ":") +
                      markup(22, covered(cost) ? Green : Red, std::to_string(cost.needed)));
  }

 private:
  const int type;
  int level = training.level(type);
};

Slot<AttrTrain> popUp{[] { return UI_AttrTrain(ofMount); }};

}  // namespace

NodeRef UI_AttrTrain(int type) { return popUp.open(type); }
void CloseUI_AttrTrain() { popUp.close(); }
