// A pack for each anniversary. Packs since the hero was created are free; older ones can be bought.

#include "base/calendar.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "world/roles.h"

namespace {

// The number in an Ink is the font size, so both parts of the question below are written at size
// 22.
constexpr Ink white{22, COLOR_RICH::White}, green{22, COLOR_RICH::Green};

class PackLine : public RewardLine {
 public:
  // The line holds a pointer and not a number because AnniversaryGift::draw() can change its own
  // value later; isFree() then reads the current one at each drawing and tap.
  explicit PackLine(const int* own) : own(own) {
    onTap("claim", [this] {
      if (isFree(entry())) return claim(entry());
      // The pack is copied into the callback because the answer comes after this handler has
      // returned.
      PushUI(UI_CommonTipBox(white("是否花费") + green(entry().row()["关键字1|key1"] + "元宝") + white("购买礼包？"),
                             {.onOk = [pack = entry()] { claim(pack); }, .align = Align::centre}));
    });
  }
  void draw(const ActivityCellRecord& pack) override {
    RewardLine::draw(pack);
    grey("claim", false);  // the server decides whether it can be claimed
    caption(isFree(pack) ? "领 取" : "购 买", isFree(pack) ? "已领取" : "已购买");
  }

 private:
  // With *own at 4, the packs 4 and 5 are free, while pack 3 has to be bought.
  bool isFree(const ActivityCellRecord& pack) const { return pack.row()["子条目|subId"] >= *own; }
  const int* own;
};

class AnniversaryGift : public ActivityPage {
 public:
  AnniversaryGift() : ActivityPage("特惠活动6") { hide({"go"}); }

  void draw(const ActivityDetailRecord& record) override {
    const std::int64_t created = PlayerPool.getHero()->rolecreatetime;
    const std::optional<int> anniversary = anniversaryOf(record.subid, created);
    // This has to be set before the list is renewed, since the lines read it through their
    // pointer. Without a matching anniversary the latest one counts and the note stays empty.
    own = anniversary.value_or(latestAnniversary);
    list("rows").renew<PackLine>(cells(), {.gap = 8}, static_cast<const int*>(&own));
    // A tm counts years from 1900 and months from 0, so 118 and 4 are written as 2018年5月.
    const std::tm date = dateAt(created);
    write("note",
          !anniversary ? ""
                       : markup(20, COLOR_RICH::White,
                                std::to_string(date.tm_year + 1900) + "年" + std::to_string(date.tm_mon + 1) + "月创角\n我是第" +
                                    std::to_string(own) + "周年的玩家"),
          Align::right);
  }

 private:
  int own = latestAnniversary;
};

HostedPage<AnniversaryGift> page{{PageType::anniversaryGift}, {}, {.banner = bannerLike("jingcaihuodong2/*.png")}};

}  // namespace
