// Claims the reward of a finished ring quest: once for free, or two or three times for a price.

#include "base/globals.h"
#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/npc_question.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/quests.h"
#include "screens/shop.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/quests.h"
#include "state/resources.h"
#include "state/user_config.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

// What one row of the dialog shows as its price, and whether the hero can claim on these terms
// now.
struct Offer {
  std::string price;  // the price, or the condition for this claim
  bool allowed;
};

// Decides the terms for claiming once, twice or three times; a number other than 1 or 2 is treated
// as three. Both the rows of the dialog and claimRingByItself() use it, so a claim by hand and an
// automatic one follow the same conditions.
Offer offerOf(int times) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const TableRow ring = mydb_huanshirenwu_tbl[MissionInfo->LoopDataList.nID];
  if (times == 1) return {markup(24, BGold, "免费"), true};
  if (times == 2) {
    const std::int64_t gold = ring["双倍消耗金币"];
    const bool enough = gold <= hero->dwGold;
    return {markup(24, enough ? BGold : Red, returnNumerStr(static_cast<double>(gold)) + "金币"), enough};
  }
  // The card is checked before the price and the VIP level, so a hero who has one may claim three
  // times whatever his level or purse.
  if (PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(items::tripleRewardCard) > 0)
    return {markup(24, BGold, itemName(items::tripleRewardCard)), true};
  const bool monthCard = hero->monthcardleftdays > 0;
  const int price = tripleClaimPrice(MissionInfo->LoopDataList.nID, monthCard);
  const std::string number = std::to_string(price);
  const std::string privilege = monthCard ? markup(24, Green, "月卡特权:\n") : "";
  // Below the required VIP level the claim is refused even if the hero could pay. The price is
  // still shown, with the level he needs.
  if (const int vip = globalValue(Global::vipForTripleRingReward); hero->VIPLevel < vip)
    return {privilege + markup(24, monthCard ? Green : Red, number) + markup(24, Red, "元宝(VIP" + std::to_string(vip) + "开启)"),
            false};
  // An exact amount is enough: a price of 50 can be paid with 50.
  const bool enough = price <= hero->dwZhuGold;
  return {privilege + markup(24, !enough ? Red : monthCard ? Green : BGold, number + "元宝"), enough};
}

class ClaimRow : public Row<int> {
 public:
  explicit ClaimRow(std::function<void(int)> claim) : Row("多倍领取1") {
    onTap("claim", [this, claim = std::move(claim)] { claim(entry()); });
  }
  // times must be 1 to 3, as it also picks the caption: 3 reads captions[2]. It multiplies the
  // experience too, so 1000 becomes 3000.
  void draw(const int& times) override {
    constexpr const char* captions[] = {"单倍领取", "两倍领取", "三倍领取"};
    const Offer offer = offerOf(times);
    iconIn(widget("reward")).setItemData(GRT_EXP, mydb_huanshirenwu_tbl[MissionInfo->LoopDataList.nID]["经验奖励"] * times);
    write("price", offer.price);
    widget<Image>("claim")->wear(times == 1 ? "button.primary" : "button");
    write("claim text", markup(24, offer.allowed ? White : Gray, captions[times - 1]));
    grey("claim", !offer.allowed);
  }
};

class LoopMissionMulti : public NpcQuestion {
 public:
  explicit LoopMissionMulti(const Role& npc) : NpcQuestion("多倍领取") {
    onTap("close", [this] { close(); });
    onTap("recharge", [] { PushUI(UI_payMain()); });
    const std::vector<Reward> rewards = ringRewards();
    showIf(!rewards.empty(), "rewards");
    g_InitItemCell(*this, {.slots = inRow("also", 2), .scale = 0.8f}, rewards);
    // The NPC is copied into the function, since the reference given to the constructor may be
    // gone when the player taps.
    const std::function<void(int)> claim = [this, npc](int times) {
      send_msg_9_22(1, npc, times);
      close();
    };
    list("claims").show<ClaimRow>(std::vector{1, 2, 3}, {.gap = 8}, claim);
    listen(missionsChanged, [this, ring = MissionInfo->LoopDataList.stage()] {  // at midnight, the ring quests begin anew
      if (MissionInfo->LoopDataList.stage() != ring) close();
    });
    // The offers depend on the hero's money and VIP level and on the cards in his bag, so a change
    // in either place redraws them.
    for (Event<>* purse : {&heroChanged, &itemsChanged}) listen(*purse, [this] { update(); });
  }
  void update() override { list("claims")->refresh(3); }  // the player may have recharged meanwhile
};

Slot<LoopMissionMulti> dialog{[] { return UI_LoopMissionMulti(Role()); }};

}  // namespace

// Stores the choice for automatic claims in two places: a flag tells whether there is one, and the
// lowest four bits of dwParam1 hold the number. 0 clears the flag. times must stay within 0 to 15,
// or it would spill into the other bits.
void setRingClaim(int times) {
  constexpr std::uint64_t flag = std::uint64_t{1} << claimsRings;
  SettingsRecord settings = *Set_Config;
  settings.dwEffectConfig = times ? settings.dwEffectConfig | flag : settings.dwEffectConfig & ~flag;
  // Keeps the upper bits, which don't belong to this choice: 0x52 with times 3 becomes 0x50 | 3 =
  // 0x53.
  settings.dwParam1 = (settings.dwParam1 & ~15u) | static_cast<std::uint32_t>(times);
  changeSettings(settings);
}
// Returns 0 for no automatic claim: when the flag is off, or when the stored number is above 3,
// such as 7.
int ringClaim() {
  const int times = static_cast<int>(Set_Config->dwParam1 & 15);
  return g_GetdwEffectConfig_Bit(claimsRings) && times <= 3 ? times : 0;
}
// Returns true once the request is sent, without waiting for an answer. If the chosen claim can't
// be paid for, nothing is sent and no cheaper one is tried.
bool claimRingByItself(const Role& npc) {
  const int times = ringClaim();
  if (!times || !offerOf(times).allowed) return false;
  send_msg_9_22(1, npc, times);
  return true;
}

NodeRef UI_LoopMissionMulti(const Role& npc) { return dialog.open(npc); }

// Finds the extra rewards that belong to the present value of dwLoops; the result is empty if
// neither column has an entry for it.
std::vector<Reward> ringRewards() {
  const TableRow ring = mydb_huanshirenwu_tbl[MissionInfo->LoopDataList.nID];
  const int number = MissionInfo->LoopDataList.dwLoops;
  // Entries are separated by "|" and begin with the number they are for. With dwLoops at 10,
  // "5-100|10-200" gives the pieces 10 and 200. The first match wins, and no match gives empty
  // pieces.
  const auto first = [&](const char* column) {
    for (const Cell entry : Split(ring[column], "|"))
      if (const Pieces parts = Split(entry, "-"); parts[0] == number) return parts;
    return Pieces();
  };
  std::vector<Reward> rewards;
  if (const Pieces found = first("功勋奖励"); !found.empty()) rewards.push_back({GRT_MERIT, found[1].number()});
  // An item entry has three pieces, unlike the two for merit: "10-301-2" means two of item 301.
  if (const Pieces found = first("物品奖励"); !found.empty()) rewards.push_back({found[1], found[2].number()});
  return rewards;
}
