#include "screens/hud/top_bead.h"

#include <algorithm>

#include "base/colours.h"
#include "base/looks.h"
#include "base/roles.h"
#include "base/screen_stack.h"
#include "screens/gains.h"
#include "screens/sieges.h"
#include "state/beads.h"

namespace {

constexpr int fill = 3719, percent = 62370, claimMark = 44025;
constexpr int openingLevel = 183;  // row of the global table

bool isOpen() { return PlayerPool.getHero()->dwLevel >= globalValue(openingLevel); }

}  // namespace

void drawBead(const Widgets& hud) {
  const Bead& bead = *BeadsExpInfo;
  const bool works = isOpen() && bead.claimsLeft() > 0, full = works && bead.isFull();
  const auto capacity = static_cast<double>(std::max<std::int64_t>(bead.capacity(), 1));
  const double share = works ? std::min(static_cast<double>(bead.nowexp) / capacity, 1.) : 0;
  FUN_Shader_CutY(hud.widget<Image>(fill), static_cast<float>(100 * (1 - share)));
  g_CommonBlink(hud.widget(fill), full);
  hud.write(percent, works ? bead.percent() : "");
  hud.write(claimMark, full ? markup(16, COLOR_RICH::Green, "点击领取") : "经验灵珠");
}

void openBead() {
  if (!isOpen()) return PushMsg("功能尚未开启");
  if (BeadsExpInfo->claimsLeft() == 0) return PushMsg("今天的经验灵珠已经完成，请明天再试。");
  if (!siegeForbids()) PushUI(UI_BeadsEXP());
}
