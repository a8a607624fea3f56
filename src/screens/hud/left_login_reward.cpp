/*
 * Offers the next sign-in reward and animates a claimed one. update() compares the welfare record
 * with what its last call stored, and so notices a claim. fly() then keeps the offer hidden, and
 * its timer calls update() again to bring in the next one.
 */
#include "screens/hud/left_login_reward.h"

#include "base/colours.h"
#include "base/screen_stack.h"
#include "base/server_clock.h"
#include "base/tables.h"
#include "base/text.h"
#include "screens/bag.h"
#include "screens/hud.h"
#include "screens/items.h"
#include "screens/kit/item_icon.h"
#include "state/items.h"
#include "state/welfare.h"

namespace {

constexpr double inView = 60;  // seconds

}  // namespace

LoginReward::LoginReward(const Widgets& hud) : hud(hud), shownUntil(runTime() + inView) {
  hud.onTap("login reward", [this] { tapped(); });
  update();
}

void LoginReward::update() {
  const WelfareRecord& record = (*WelfareInfo)[welfareType::login];
  const std::vector<TableRow>& rewards = welfareRewards(welfareType::login);
  // offered, claimable and item still describe the previous call here, so this must come before
  // they are overwritten.
  if (claimable && record.had(offered)) {
    shownUntil = runTime() + inView;
    if (hud.widget("reward slot")->onScreen()) fly(item);  // not if the player has claimed it on a page that covers the HUD
  }
  offered = record.next(std::ssize(rewards));
  claimable = record.can(offered);
  const bool known = record.dwValue1 || record.dwValue2;
  constexpr double soon = 1800;
  const double left = server.untilMidnight();
  // With 2400 s left until midnight, a reward that can't be claimed yet disappears after its 60 s
  // in view and returns once 1800 s are left.
  const bool shows = known && offered >= 0 && (claimable || left <= soon || runTime() < shownUntil);
  hud.showIf(shows && !flies && !g_getNowNodeMode() && hud.widget("quest box")->visible(), "login reward");
  if (!shows) return;
  item = Split(rewardsForHero(rewards[offered]), "-")[0];
  iconIn(hud.widget("reward slot"), 0.8f).setItemData(item);
  iconIn(hud.widget("reward slot")).setTouchable(false);
  hud.write("reward name", markup(18, itemColour(item), itemName(item)), Align::centre);
  hud.write("reward state",
            claimable ? markup(18, COLOR_RICH::Green, "点击领取") : markup(18, COLOR_RICH::PaleGold, getFormatTime_min(left)),
            Align::centre);
}

void LoginReward::tapped() const {
  if (claimable) return claimWelfare(welfareRewards(welfareType::login)[offered]);
  PushUI(placeOf(item) ? UI_baseEquipMain(item) : UI_BagItem_GainAll(item));
}

// Lets the claimed reward fly into the bag, and then shows the next one.
void LoginReward::fly(int claimed) {
  constexpr float seconds = 0.7f;
  const NodeRef from = hud.widget("reward slot");
  const Vec2 start = from->screenPoint(from->centre());
  g_ItemFlyToBag({{.nID = claimed, .nPosX = start.x, .nPosY = start.y, .fScale = 0.8f}}, seconds);
  flies = true;
  landing = after(seconds, [this] {
    // Must be reset before update(), which would otherwise keep the offer hidden.
    flies = false;
    update();
  });
}
