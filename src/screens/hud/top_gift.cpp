/*
 * Shows the next unclaimed level gift and lets a new one fly in after a claim. tapped() sends the
 * claim and sets isClaimed; the next draw() that finds another gift clears it, moves the widget to
 * the middle of the screen and has flyHome() bring it back. While isAway is set, taps on the gift
 * and new positions don't move or claim it.
 */
#include "screens/hud/top_gift.h"

#include "base/colours.h"
#include "base/levels.h"
#include "base/looks.h"
#include "engine/action.h"
#include "engine/change.h"
#include "engine/stage.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/tip_box.h"
#include "screens/sieges.h"
#include "state/function_gate.h"
#include "state/welfare.h"

namespace {

constexpr int flight = 1;

}  // namespace

LevelGift::LevelGift() : Widgets("主界面等级礼包") {
  root().tag = levelGift;
  root().setAnchor({0.5f, 0.5f});
  root().keepTo(Node::Edge::high, Node::Edge::high);
  root().onTap([this] { tapped(); });
}

void LevelGift::draw() {
  const std::vector<TableRow>& gifts = welfareRewards(welfareType::levelGifts);
  const WelfareRecord& record = (*WelfareInfo)[welfareType::levelGifts];
  const int next = record.next(std::ssize(gifts));
  const bool offered = next >= 0 && FunctionOpen.GetbOpenByFunctionId(features::levelGifts);
  root().setVisible(offered);
  if (!offered) return;

  const TableRow gift = gifts[next];
  const std::vector<Reward> rewards = readRewards(rewardsForHero(gift));
  if (rewards.empty()) return;
  const Reward& main = rewards.front();
  CItemIcon& icon = iconIn(widget("gift slot"), 0.7f);
  // -1 in the table shows the item without a count.
  icon.setItemData(main.itemId, gift["等级礼包显示数量"] == -1 ? std::nullopt : main.count);
  claimable = record.can(next);
  icon.setTouchable(!claimable);  // until the gift can be claimed, a tap shows the item
  write("gift state",
        claimable ? markup(16, COLOR_RICH::Green, "点击领取")
                  : markup(16, COLOR_RICH::Gray, ReincarnationInfo.getShowLv(gift["人物等级|needlevel"]).text + "级领取"));
  g_CommonBlink(widget("gift slot"), claimable);

  // The order matters: isClaimed is cleared only once the gift has changed, so a redraw before
  // that doesn't lose the flight. The first gift drawn doesn't fly, as nothing has been claimed
  // yet.
  if (!changeTo(shown, next) || !std::exchange(isClaimed, false)) return;
  isAway = true;
  const Vec2 way = stage().centre() - root().screenPoint(root().centre());
  root().moveBy(way.x, way.y);
  // The gift waits a second in the middle; a tap meanwhile starts the flight at once.
  catcher = onNextTap(screenOf(root()), [this] { flyHome(0); });
  flyHome(1);
}

void LevelGift::setHome(Vec2 place) {
  if (!isAway) root().setPosition(place);
  home = place;
}

void LevelGift::flyHome(double after) {
  // Without this, the waiting flight and the one started by a tap would both move the widget.
  root().stopAction(flight);
  const auto arrive = [this] {
    isAway = false;
    if (catcher) catcher->remove();
  };
  root().run(sequence({wait(static_cast<float>(after)), moveTo(0.6f, home), call(arrive)}).tagged(flight));
}

void LevelGift::tapped() {
  if (isAway || !claimable) return;
  play(Sound::open);
  if (siegeForbids()) return;
  isClaimed = true;
  claimWelfare(welfareRewards(welfareType::levelGifts)[shown]);
}
