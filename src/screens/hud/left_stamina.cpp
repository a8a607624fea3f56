/*
 * Asks for a confirmation and then buys stamina with ingots. offerStamina() opens the question
 * only while purchases are left today, and buy() runs when the player agrees.
 */
#include "screens/hud/left_stamina.h"

#include "base/colours.h"
#include "base/screen_stack.h"
#include "screens/dialogs.h"
#include "state/daily_times.h"
#include "state/stamina.h"
#include "world/roles.h"

namespace {

constexpr int noneLeft = 170003, tooPoor = 170004;

const RightTimes& times() { return (*VIP_RightTimes)[VIP_RIGHT::VR_SPTIME]; }
// The price of the next purchase: after two today, that of the third.
std::int64_t price() { return staminaPrice(times().nInsTimes + 1); }

std::string question() {
  using namespace COLOR_RICH;
  const auto say = [](std::string_view colour, const std::string& words) { return markup(20, colour, words); };
  return say(White, "是否花费") + say(Orange, std::to_string(price()) + "元宝") + say(White, ",购买") +
         say(Orange, std::to_string(staminaAtOnce()) + "体力?") +
         say(Green, "\n今日还可以购买: " + std::to_string(times().nMaxTimes - times().nInsTimes) + "次");
}

void buy() {
  // Checked again, since the times or the gold may have changed while the question was open.
  if (times().usedUp()) PushMsg(noneLeft);
  else if (PlayerPool.getHero()->dwZhuGold < price()) PushMsg(tooPoor);
  else send_msg_2_102();
}

}  // namespace

void offerStamina() {
  if (times().usedUp()) return PushMsg(noneLeft);
  PushUI(UI_CommonTipBox(question, {.onOk = buy, .align = Align::centre}));
}
