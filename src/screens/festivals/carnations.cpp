// Two activities in one list: carnations for recharging, and their exchange.
#include <algorithm>

#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/stage.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/slots.h"
#include "screens/shop.h"
#include "state/items.h"
#include "state/per_sign_in.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, red{20, COLOR_RICH::Red};

using PageType::carnationClaims, PageType::carnationExchanges;

// One kind of line serves both activities. The type of the entry's activity decides at each
// drawing which widgets are shown, so both branches have to set everything in which they differ.
class CarnationLine : public ClaimLine {
 public:
  explicit CarnationLine(const std::function<void(const ActivityCellRecord&)>& act) : ClaimLine("精彩活动24.5") {
    // The callback is copied into the handler, so the line does not depend on the object that was
    // passed to its constructor.
    onTap("claim", [this, act] { act(entry()); });
  }

  void draw(const ActivityCellRecord& cell) override {
    ClaimLine::draw(cell);
    const TableRow row = cell.row();
    const bool isClaim = pageTypeOf(cell.mainid) == carnationClaims;
    showIf(isClaim, "gift");
    show({"exchange", "limit"}, !isClaim);
    if (isClaim) {
      const int item = row["关键字2|key2"];
      // A step of at least 1 keeps the division below from dividing by zero.
      const std::int64_t step = std::max<std::int64_t>(1, row["关键字1|key1"]);
      // Whole steps recharged, less the claims already made, give what is open now. With 2500
      // ingots, a step of 1000 and one claim made, that is 2 - 1 = 1, capped by the times left.
      const std::int64_t left = std::clamp<std::int64_t>(cell.dbindexvalue / step - cell.nAwardedTime, 0, cell.timesLeft());
      iconIn(widget("item"), 0.8f).setItemData(item, 1);
      write("name", markup(24, itemColour(item), itemName(item) + "(可领取" + std::to_string(left) + "次)"));
      return caption("领 取", "已领取");
    }
    const std::vector<Reward> needed = readRewards(row["所需物品|needItem"], ":"), result = rewardsOf(cell);
    g_InitItemCell(*this, {.slots = inRow("cost1", 5), .scale = 0.8f}, needed);
    // A plus stands between two neighbours, so three needed items show the first two of the four
    // signs, and a single item shows none.
    for (int plus = 0; plus < 4; ++plus) showIf(plus + 1 < std::ssize(needed), nth("plus1", plus));
    showIf(!result.empty(), "reward");
    // There is one widget for the result, so an exchange shows just the first of its rewards.
    if (!result.empty()) iconIn(widget("reward"), 0.8f).setItemData(result[0].itemId, result[0].count);
    write("limit", "限兑" + std::to_string(cell.timesLeft()) + "次");
    caption("兑 换", "已兑换");
  }
};

PerSignIn<bool> exchangeAtOnce;

class Carnations : public ActivityPage {
 public:
  Carnations() : ActivityPage("特惠活动6") {
    widget<List>("rows")->showBar(false);
    write("go text", "立即充值");
    onTap("go", [this] { leave(UI_payMain()); });
  }

  void draw(const ActivityDetailRecord& record) override {
    // The lambda is wrapped because CarnationLine takes a std::function. It leads each tap back to
    // act(), so all lines share one pause.
    list("rows").renew<CarnationLine>(cells(), {.gap = 8}, std::function([this](const ActivityCellRecord& cell) { act(cell); }));
    write("note", white("已充值：") + markup(20, COLOR_RICH::Green, std::to_string(record.dbindexvalue) + "元宝"), Align::right);
  }

 private:
  // After a tap accepted at 10.0, taps before 10.75 are refused. A refused tap does not lengthen
  // the pause, and the notice about it is repeated only when more than 5 has passed since the
  // last.
  void act(const ActivityCellRecord& cell) {
    constexpr double pause = 0.75, betweenNotices = 5;
    const double now = server.clock();
    if (now < acceptsAt) {
      if (now - noticed > betweenNotices) {
        PushMsg("请勿操作过快");
        noticed = now;
      }
      return;
    }
    acceptsAt = now + pause;
    if (pageTypeOf(cell.mainid) == carnationClaims) {
      take(cell);
      return handled()->setWaiting(false);  // a second tap tells the player to wait
    }
    // The entry is captured by value because the player may answer after this call has returned.
    // take() is static, so the answer does not need the page either.
    askUnless(exchangeAtOnce, white("请注意部分道具有") + red("使用等级限制") + white("\n是否确认兑换!"), [cell] { take(cell); });
  }

  // Claims an entry, and asks for the other activity again, because both use carnations.
  static void take(const ActivityCellRecord& cell) {
    claim(cell);
    // A group of 0 means that the activity is linked to no other, and then nothing more is asked
    // for.
    const int group = groupOf(cell.mainid);
    for (const TableRow activity : mydb_huodongzhu_tbl)
      if (group && activity["关联组"] == group && activity.key() != cell.mainid)
        send_msg_28_59(menuOf(activity.key()), activity.key());
  }

  // Both are readings of server.clock(): the time from which taps are accepted again, and the time
  // of the last notice.
  double acceptsAt = 0, noticed = 0;
};

HostedPage<Carnations> page{{carnationClaims, carnationExchanges}};

}  // namespace
