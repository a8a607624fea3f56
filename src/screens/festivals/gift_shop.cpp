// Packs for ingots. For each one the player has to have recharged a certain amount.
#include <algorithm>
#include <numeric>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, white18{18, COLOR_RICH::White}, green{20, COLOR_RICH::Green},
    green18{18, COLOR_RICH::Green}, yellow{20, COLOR_RICH::Yellow};

// Ten ingots make one yuan, so 600 ingots are written as 60.
std::string yuan(double ingots) { return numberText(ingots / 10); }

class PackCard : public ClaimLine {
 public:
  PackCard() : ClaimLine("新春活动7") {}
  void draw(const ActivityCellRecord& pack) override {
    using namespace COLOR_RICH;
    // The calls below replace parts of what ClaimLine draws, so they have to follow it.
    ClaimLine::draw(pack);
    hide({"stamp", "dot"});
    show({"claim"});
    grey("claim", pack.get || !pack.can);
    const TableRow row = pack.row();
    const double full = row["文字1|text1"].number(), price = row["关键字2|key2"].number();
    write("name", row["文字2|text2"]);
    // The price is shown as tenths of the full value, rounded down: 250 of 1000 gives 2. The
    // limits keep a tiny share at 1 and a price above the value at 10. A full value of 0 or less
    // also gives 10 and avoids the division.
    const int tenths = full > 0 ? std::clamp(static_cast<int>(price / full * 10), 1, 10) : 10;
    picture("discount", "res/UIEditor/Ostrel/xinchunhuodong/" + std::to_string(tenths) + "zhe.png");
    const std::int64_t wanted = row["关键字1|key1"];
    // Both amounts are compared in ingots; only the text turns the threshold into yuan.
    write("unlock", pack.dbindexvalue >= wanted
                        ? green("已激活")
                        : white("充值") + yellow(yuan(static_cast<double>(wanted)) + "元") + white("可激活"));
    showContents(rewardsOf(pack));
    write("text", white18("共获得价值") + green18(numberText(full) + "元宝") + white18("道具"));
    constexpr int wholeActivity = 2;
    // A 2 in this column limits purchases over the whole activity, and any other value limits them
    // by day.
    write("limit", markup(18, Orange,
                          std::string(row["关键字4|key4"] == wholeActivity ? "活动期间限购" : "今日限购") +
                              std::to_string(pack.timesLeft()) + "次"));
    caption(numberText(price) + "元宝购买", "");
  }

 private:
  // Shows up to three items in one row, and more in two rows.
  void showContents(const std::vector<Reward>& contents) const {
    // Up to three items all go into the first row. More are halved, with the odd one in the
    // second: five become two and three. Six is the most that two rows of three can hold.
    const auto rest = contents.begin() + std::ssize(contents) / (contents.size() > 3 ? 2 : 1);
    g_InitItemCell(*this, {.slots = inRow("slot1", 3), .scale = 0.7f}, {contents.begin(), rest});
    g_InitItemCell(*this, {.slots = inRow("slot4", 3), .scale = 0.7f}, {rest, contents.end()});
    // With three items or fewer, rest is the end, and the empty second row is hidden.
    showIf(rest != contents.end(), "second row");
  }
};

class GiftShop : public ActivityPage {
 public:
  GiftShop() : ActivityPage("新春活动6") {
    widget<List>("packs")->showBar(false);
    onTap("buy all", [this] { askForAll(); });
  }
  void draw(const ActivityDetailRecord& record) override {
    list("packs").renew<PackCard>(cells(), {.gap = 8});
    write("recharged", "活动期已充值金额：" + yuan(static_cast<double>(record.dbindexvalue)) + "元", Align::right);
  }

 private:
  std::vector<ActivityCellRecord> forSale() const {
    // cells() is filtered in a copy and read afresh on each call, so the result is right only for
    // the moment of the call.
    std::vector<ActivityCellRecord> packs = cells();
    std::erase_if(packs, [](const ActivityCellRecord& pack) { return !pack.can || pack.get; });
    return packs;
  }
  // The sum starts as a 64-bit zero, which also sets the type in which accumulate() adds.
  static std::int64_t priceOf(const std::vector<ActivityCellRecord>& packs) {
    return std::accumulate(packs.begin(), packs.end(), std::int64_t{}, [](std::int64_t sum, const ActivityCellRecord& pack) {
      return sum + std::int64_t(pack.row()["关键字2|key2"]);
    });
  }
  void askForAll() {
    // These two checks answer at once and spare the player a question that could not be followed
    // by a purchase.
    if (forSale().empty()) return PushMsg("无购买条目");
    if (priceOf(forSale()) > PlayerPool.getHero()->dwZhuGold) return PushMsg("元宝不足");
    // The question is a function, so its count and price can be worked out again. It can outlive
    // the page, so the reference is tested before forSale() uses this; an empty text means that
    // there is nothing left to ask.
    const auto question = [this, page = NodeRef(root())] {  // a pack may have been bought meanwhile
      const std::vector<ActivityCellRecord> packs = page ? forSale() : std::vector<ActivityCellRecord>();
      if (packs.empty()) return std::string();
      return white("是否花费") + green(std::to_string(priceOf(packs)) + "元宝") +
             white("购买此活动中" + std::to_string(packs.size()) + "个礼包？");
    };
    // The packs are collected once more on confirmation, so one that was bought while the box was
    // open is not claimed again. Each pack is a claim of its own.
    PushUI(UI_CommonTipBox(question, {.onOk = whileOpen([this] {
                                        for (const ActivityCellRecord& pack : forSale()) claim(pack);
                                      }),
                                      .align = Align::centre}));
  }
};

HostedPage<GiftShop> page{{PageType::giftShop}, {}, {.words = "", .left = countDownToZero}};

}  // namespace
