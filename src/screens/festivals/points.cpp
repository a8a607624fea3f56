// Anniversary points: the exchange of online time for points, and a window with the player's points.
#include "base/screen.h"
#include "screens/festivals.h"
#include "screens/kit/activity_hub.h"
#include "state/anniversary.h"

namespace {

class PointExchange : public ActivityPage {
 public:
  PointExchange() : ActivityPage("Tolvek6周年2") {
    onTap("exchange", [] { exchangeOnlineTime(); });
    // The page is redrawn on each change, but the hint is raised only from none and only if there
    // are points to spend. A hint that was already seen therefore stays quiet.
    listen(anniversaryPointsChanged, [this] {
      update();
      if (*pointsHint != PointsHint::none || anniversaryPoints->totalscore <= 0) return;
      *pointsHint = PointsHint::shines;
      // The hint is set first, so that whoever listens to this event already finds the new value.
      activitiesChanged();
    });
    listen(activityDetailTold, [this](int mainId) {
      // The points come separately from the activity's detail, so news about this activity leads
      // to a new query for them.
      if (mainId == record().subid) queryPoints();
    });
    queryPoints();
  }

  void draw(const ActivityDetailRecord& record) override {
    using namespace COLOR_RICH;
    const std::vector<TableRow>& entries = entriesOf(record.subid);
    const TableRow rate = entries.empty() ? TableRow() : entries[0];
    const int minutes = rate["关键字2|key2"], points = rate["关键字3|key3"];
    // The four names are bound by position, so they depend on the order of the fields in
    // anniversaryPoints.
    const auto& [online, today, total, ever] = *anniversaryPoints;
    write("online", markup(22, Green, "今日已累积在线时间：" + std::to_string(online) + "分钟"));
    write("today", markup(22, Green, "今日已兑换积分：") + markup(22, today ? Green : Red, today));
    write("minutes", markup(34, Yellow, minutes));
    write("points", markup(34, Yellow, points));
    showIf(online >= rate["关键字1|key1"], "dot");
    // This is the number of exchanges earned less those made. At 30 minutes for 5 points, 90
    // minutes online and 5 points today leave 3 - 1 = 2. A rate with a zero in it gives 0 instead
    // of a division by zero.
    const double open = minutes && points ? online / minutes - static_cast<double>(today) / points : 0;
    write("exchange text", open > 0 ? "兑换(" + numberText(open) + ")" : "兑换");
  }
};

class PointTips : public Page {
 public:
  PointTips() : Page("Tolvek6周年1") {
    for (const Tag tag : {Tag("mask"), Tag("close")}) onTap(tag, Sound::close, [this] { close(); });
    listen(anniversaryPointsChanged, [this] { update(); });
    // The window shows the points already known at once, and the listener above draws it again
    // when they change.
    queryPoints();
    update();
  }

  void update() override {
    const auto count = [](const char* words, std::int64_t points) {
      return markup(22, COLOR_RICH::White, words) + markup(22, COLOR_RICH::Green, std::to_string(points));
    };
    write("text", count("已累积积分：", anniversaryPoints->historyscore) + "\n" +
                      count("可使用积分：", anniversaryPoints->totalscore) + "\n\n" +
                      markup(22, COLOR_RICH::White,
                             "1.积分为活动货币，仅在相关活动期间使用和获得。\n"
                             "2.积分会在每期相关活动结束后清空，请注意及时兑换使用。"));
  }
};

HostedPage<PointExchange> exchange{{PageType::pointsExchange}};
Slot<PointTips> tips;

}  // namespace

NodeRef UI_Activity_Tolvek6thAnn_tips() { return tips.open(); }
