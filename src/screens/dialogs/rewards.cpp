/*
 * Two ways to show rewards. The first is a single dialog in a Slot, whose claim button follows a
 * condition that is checked every frame. The second is a pop-up that can exist several times: the
 * list `open` owns these, and close() takes a pop-up out of it, removes its widgets and, if asked
 * to, runs the claim afterwards. Both draw their items with g_InitItemCell.
 */
#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/asker.h"
#include "screens/kit/choice.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"

namespace {

class Common_GetRewardTips : public Page {
 public:
  Common_GetRewardTips(const std::string& title, std::string_view rewards, std::function<bool()> claimable,
                       std::function<void()> onClaim)
      : Page("教主宝藏1") {
    write("reason", title);
    fitText(*this, "reason");
    constexpr int places = 6;
    g_InitItemCell(*this, {.slots = inRow("reward", places), .names = inRow("reward name", places)}, readRewards(rewards, ":"));
    for (const Tag wayOut : {Tag("mask"), Tag("close")}) onTap(wayOut, [this] { close(); });
    // `claimable` is copied here and moved into `follow` below. In the opposite order this handler
    // would hold an empty function.
    onTap("claim", [this, claimable, claim = std::move(onClaim)] {
      // Asked again at the moment of the tap: if the answer is no, nothing is claimed and the
      // dialog stays open.
      if (!claimable()) return;
      const Asker::Answer answered(asker);
      if (claim) claim();
      close();
    });
    const auto follow = [this, claimable = std::move(claimable)] { grey("claim", !claimable()); };
    // Sets the colour at once, without waiting for the first frame.
    follow();
    every(everyFrame, follow);
  }

 private:
  Asker asker{*this};
};

Slot<Common_GetRewardTips> dialog{[] {
  return UI_Common_GetRewardTips("本轮宝藏积分达到500点即可领取以下奖励", "701002:500|702003:3|701015:20000",
                                 [] { return true; });
}};

constexpr int perRow = 6;

std::string_view badgeOf(int type) {
  if (type == 2) return "res/UIEditor/Ostrel/xunlongjianbao/xingyun.png";
  if (type == 3) return "res/UIEditor/Ostrel/xinchunhuodong/super.png";
  if (type == 4) return "res/UIEditor/Ostrel/qiyuanshu/tupo.png";
  return "res/UIEditor/Ostrel/qiyuanshu/ewai1.png";
}

// Several of these can be open at the same time, so they aren't in a Slot.
class RewardPopUp : public Widgets {
 public:
  RewardPopUp(const std::vector<RewardItem>& items, RewardClaim given) : Widgets("奖励领取2"), claim(std::move(given)) {
    // Up to five items stay in the first row. From six on they are halved, the odd one going to
    // the second row, with at most six in the first: 5 gives 5 and 0, 6 gives 3 and 3, 7 gives 3
    // and 4, 12 gives 6 and 6.
    const std::size_t inFirst = items.size() < 6 ? items.size() : std::min<std::size_t>(items.size() / 2, 6);
    fill(0, {items.begin(), items.begin() + inFirst});
    fill(1, {items.begin() + inFirst, items.end()});
    write("heading", claim.title);
    fitText(*this, "heading");

    onTap("close", [this] { close(); });
    onTap("mask", [this] { close(); });
    onTap("take", [this] {
      // With onlyOnClose the call is left to close(), so `fn` doesn't run twice.
      if (claim.fn && !claim.onlyOnClose) claim.fn();
      close();
    });
    grey("take", !claim.canClaim);
    if (!claim.fn || claim.again) write("take text", "确 定");  // the player has received the rewards already
    if (!claim.again) return;
    write("again text", claim.againText);
    show({"again"});
    // Here the pop-up closes first, so that what `again` opens doesn't meet the old one. `claim`
    // is a member and is still read after close(), which relies on keepForNow.
    onTap("again", [this] {
      close();
      claim.again();
    });
  }
  // Also removes the widgets of a pop-up that is destroyed without close(), for example together
  // with the list.
  ~RewardPopUp() override { root().remove(); }

 private:
  void fill(int row, const std::vector<RewardItem>& items) const {
    showIf(!items.empty(), nth("row", row));
    std::vector<Reward> rewards;
    for (const RewardItem& item : items) {
      const std::size_t place = rewards.size();
      rewards.push_back({item.itemID, item.itemNum});
      // Badges are numbered through both rows, 0 to 5 and 6 to 11. A place beyond the sixth would
      // run past its own row.
      if (place >= perRow || !item.nType) continue;
      const Tag badge = nth("badge", row * perRow + static_cast<int>(place));
      show({badge});
      picture(badge, badgeOf(*item.nType));
    }
    const int first = row * perRow;
    g_InitItemCell(*this, {.slots = inRow(nth("reward", first), perRow), .names = inRow(nth("reward name", first), perRow)},
                   rewards);
  }
  void close();

  const RewardClaim claim;
};

PerLogin<std::vector<std::shared_ptr<RewardPopUp>>> open;

void RewardPopUp::close() {
  const auto self = std::ranges::find(*open, this, &std::shared_ptr<RewardPopUp>::get);
  // Already closed: a second call does nothing, so `fn` isn't called again.
  if (self == open->end()) return;
  // The list holds the owning pointer. It is handed to keepForNow before the erase, because root()
  // and `claim` are used after it.
  keepForNow(*self);
  open->erase(self);
  root().remove();
  if (claim.fn && claim.onlyOnClose) claim.fn();
}

}  // namespace

NodeRef UI_Common_GetRewardTips(const std::string& title, std::string_view rewards, std::function<bool()> claimable,
                                std::function<void()> onClaim) {
  return dialog.open(title, rewards, std::move(claimable), std::move(onClaim));
}
void CloseUI_Common_GetRewardTips() { dialog.close(); }

void PushUI_RewardCommonTips(const std::vector<RewardItem>& items, RewardClaim claim) {
  // Without items no pop-up is made, and the functions in `claim` are not called.
  if (items.empty()) return;
  PushUI(open->emplace_back(std::make_shared<RewardPopUp>(items, std::move(claim)))->root());
}
