/*
 * Lets the player claim the experience stored in the bead, by a tap or automatically. The page is
 * drawn from BeadsExpInfo, the hero and his level's row in mydb_ball_tbl, and again when the bead
 * or the hero changes. Both ways send the same message with a mode from 0 to 2. The automatic
 * claim works without the page and closes it after sending; if the hero can't pay, lacksMeans
 * keeps the claim pending until heroChanged.
 */
#include "state/beads.h"

#include "base/screen.h"
#include "screens/gains.h"
#include "screens/kit/reward_row.h"
#include "screens/shop.h"
#include "screens/world.h"
#include "state/function_gate.h"
#include "state/resources.h"
#include "state/session.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green};

struct Claim {
  Tag button, caption, price, experienceSlot, itemSlot;
  const char* name;
};
// The index is the mode sent to the server, and the amount is index + 1 times the experience. So
// the order matters.
constexpr Claim claims[] = {{"claim1", "claim1 text", "price1", "experience1", "item1", "单倍领取"},
                            {"claim2", "claim2 text", "price2", "experience2", "item2", "双倍领取"},
                            {"claim3", "claim3 text", "price3", "experience3", "item3", "三倍领取"}};

// Returns the first level in the table's order that may claim threefold. If that is 5, the text is
// "(VIP5开启)" on a new line.
std::string whoClaimsThreefold() {
  for (const TableRow row : mydb_vipconfig_tbl)
    if (claimsThreefold(row.key())) return "\n(VIP" + row.key() + "开启)";
  return "";  // no VIP level allows it
}

class BeadsEXP : public Page {
 public:
  BeadsEXP() : Page("经验灵珠") {
    for (int mode = 0; mode < 3; ++mode) {
      write(claims[mode].caption, markup(22, COLOR_RICH::White, claims[mode].name));
      onTap(claims[mode].button, [mode] { send_msg_20_111(mode); });
    }
    onTap("hunt", goHunting);
    onTap("recharge", [] { PushUI(UI_payMain()); });
    onTap("close", Sound::close, [this] { close(); });
    listen(beadChanged, [this] { update(); });
    listen(heroChanged, [this] { update(); });
    update();
  }

  void update() override {
    using namespace COLOR_RICH;
    const HeroRecord& hero = *PlayerPool.getHero();
    const Bead& bead = *BeadsExpInfo;
    write("info", white("当前积累经验：" + std::to_string(bead.nowexp) + "/" + std::to_string(bead.capacity())) +
                      green("(" + bead.percent() + ")") +
                      white("\n野外杀怪获得灵珠经验，Vip可提升获取速度\n经验达到上限可领取，今日还可领取") +
                      green(bead.claimsLeft()) + white("次"));

    const TableRow row = mydb_ball_tbl[hero.dwLevel];
    // Piece i belongs to claims[i], so the column must have three pieces.
    const Pieces items = Split(row["物品奖励"], "|");  // an item for each claim; "0": none
    for (int i = 0; i < 3; ++i) {
      // With 1000 stored, the three claims show 1000, 2000 and 3000.
      std::vector<Reward> rewards{{GRT_EXP, static_cast<double>(bead.nowexp) * (i + 1)}};
      for (const Reward& item : readRewards(items[i]))
        if (item.itemId) rewards.push_back(item);
      g_InitItemCell(*this, {.slots = {claims[i].experienceSlot, claims[i].itemSlot}}, rewards);
    }

    const std::int64_t gold = row["金币消耗"], ingots = row["yb消耗"];
    const bool threefold = claimsThreefold(hero.VIPLevel);
    const auto price = [](std::int64_t amount, const char* money, bool enough) {
      return markup(20, enough ? BGold : Red, "消耗" + returnNumerStr(static_cast<double>(amount)) + money);
    };
    write(claims[0].price, markup(20, BGold, "免费"));
    write(claims[1].price, price(gold, "金币", hero.dwGold >= gold));
    // The price is also red if the VIP level is too low, even with enough ingots; the needed level
    // is then added.
    write(claims[2].price,
          price(ingots, "元宝", threefold && hero.dwZhuGold >= ingots) + (threefold ? "" : whoClaimsThreefold()));
    const bool affordable[] = {true, hero.dwGold >= gold, threefold && hero.dwZhuGold >= ingots};
    // All three buttons stay grey until the bead is full, the free one too.
    for (int i = 0; i < 3; ++i) grey(claims[i].button, !bead.isFull() || !affordable[i]);
  }
};

Slot<BeadsEXP> page;

PerLogin<bool> lacksMeans;  // the hero can't pay for the automatic claim that the player has chosen
// `times` is 0 if no automatic claim is chosen, otherwise 1 to 3. lacksMeans is cleared before the
// early return, so it remains true only when money or the VIP level is the one thing missing.
void claimByItself() {
  const int times = *claimsByItself;
  *lacksMeans = false;
  if (!times || !BeadsExpInfo->isFull() || BeadsExpInfo->claimsLeft() <= 0) return;
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const TableRow row = mydb_ball_tbl[hero->dwLevel];
  *lacksMeans = (times == 2 && hero->dwGold < row["金币消耗"]) ||
                (times == 3 && (!claimsThreefold(hero->VIPLevel) || hero->dwZhuGold < row["yb消耗"]));
  if (*lacksMeans) return;
  // The mode counts from 0: a threefold claim sends 2.
  send_msg_20_111(times - 1);
  page.close();
}
// A full bead sends no further changes. So the claim is tried again when the hero has more money, and after a reconnection.
const Listening automatic[] = {beadChanged.listen(claimByItself), worldEntered.listen(claimByItself), heroChanged.listen([] {
                                 if (*lacksMeans) claimByItself();
                               })};

const FunctionOpener opener{features::experienceBead, [] { return UI_BeadsEXP(); }};

}  // namespace

NodeRef UI_BeadsEXP() { return page.open(); }
