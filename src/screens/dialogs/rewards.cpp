#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/choice.h"
#include "screens/kit/reward_row.h"

namespace {

class Common_GetRewardTips : public Page {
 public:
  Common_GetRewardTips(const std::string& title, std::string_view rewards, bool claimable,
                       std::function<void()> onClaim)
      : Page("教主宝藏1") {
    write("reason", title);
    fitText(*this, "reason");
    g_InitItemCell(
        *this, {.slots = {24139, 64132, 49393, 60453, 53007}, .names = {27424, 65028, 53318, 41609, 22823}},
        readRewards(rewards, ":"));
    onTap("close", [this] { close(); });
    onTap("claim", [this, claim = std::move(onClaim)] {
      if (claim) claim();
      close();
    });
    grey("claim", !claimable);
  }
};

Slot<Common_GetRewardTips> dialog{[] {
  return UI_Common_GetRewardTips("本轮宝藏积分达到500点即可领取以下奖励", "701002:500|702003:3|701015:20000",
                                 true);
}};

struct Row {
  RewardSlots slots;
  std::vector<int> badges;
};
const Row rows[] = {{{.slots = {45750, 19672, 61411, 53532, 8976745, 44508},
                      .names = {7175, 54380, 30706, 9570, 61104, 65654}},
                     {15850, 31286, 29555, 58847, 30388, 303886}},
                    {{.slots = {457502, 196722, 614112, 535322, 89767452, 89767462},
                      .names = {71752, 543802, 307062, 95702, 611042, 611052}},
                     {158502, 312862, 295552, 588472, 303882, 303892}}};

std::string_view badgeOf(int type) {
  if (type == 2) return "res/UIEditor/Ostrel/xunlongjianbao/xingyun.png";
  if (type == 3) return "res/UIEditor/Ostrel/xinchunhuodong/super.png";
  if (type == 4) return "res/UIEditor/Ostrel/qiyuanshu/tupo.png";
  return "res/UIEditor/Ostrel/qiyuanshu/ewai1.png";
}

// Any number of them may lie on each other, each with its own end.
class RewardPopUp : public Widgets {
 public:
  RewardPopUp(const std::vector<RewardItem>& items, RewardClaim given)
      : Widgets("奖励领取2"), claim(std::move(given)) {
    const std::size_t inFirst = items.size() < 6 ? items.size() : std::min<std::size_t>(items.size() / 2, 6);
    fill(0, {items.begin(), items.begin() + inFirst});
    fill(1, {items.begin() + inFirst, items.end()});
    write("heading", claim.title);
    fitText(*this, "heading");

    onTap("close", [this] { close(); });
    onTap(99999, [this] { close(); });
    onTap("take", [this] {
      if (claim.fn && !claim.onlyOnClose) claim.fn();
      close();
    });
    grey("take", !claim.canClaim);
    if (!claim.fn || claim.again) write("take text", "确 定");  // it is his already
    if (!claim.again) return;
    write("again text", claim.againText);
    show({"again"});
    onTap("again", [this] {
      close();
      claim.again();
    });
  }
  ~RewardPopUp() override { root().remove(); }

 private:
  void fill(int row, const std::vector<RewardItem>& items) const {
    showIf(!items.empty(), nth("row", row));
    std::vector<Reward> rewards;
    for (const RewardItem& item : items) {
      const std::size_t place = rewards.size();
      rewards.push_back({item.itemID, item.itemNum});
      if (place >= rows[row].badges.size() || !item.nType) continue;
      show({rows[row].badges[place]});
      picture(rows[row].badges[place], badgeOf(*item.nType));
    }
    g_InitItemCell(*this, rows[row].slots, rewards);
  }
  void close();

  const RewardClaim claim;
};

PerLogin<std::vector<std::shared_ptr<RewardPopUp>>> open;

void RewardPopUp::close() {
  const auto self = std::ranges::find(*open, this, &std::shared_ptr<RewardPopUp>::get);
  if (self == open->end()) return;
  keepForNow(*self);
  open->erase(self);
  root().remove();
  if (claim.fn && claim.onlyOnClose) claim.fn();
}

}  // namespace

NodeRef UI_Common_GetRewardTips(const std::string& title, std::string_view rewards, bool claimable,
                                std::function<void()> onClaim) {
  return dialog.open(title, rewards, claimable, std::move(onClaim));
}
void CloseUI_Common_GetRewardTips() { dialog.close(); }

void PushUI_RewardCommonTips(const std::vector<RewardItem>& items, RewardClaim claim) {
  if (items.empty()) return;
  PushUI(open->emplace_back(std::make_shared<RewardPopUp>(items, std::move(claim)))->root());
}
