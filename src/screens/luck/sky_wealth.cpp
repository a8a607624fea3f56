// A daily draw, open until eleven in the evening. The player gets keys for recharging, and joins once for each key.
#include "base/record.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "engine/http.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/lone_activity.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, brightGold{20, BGold}, gray{20, Gray}, green{20, Green};

// Later days have no widgets on the page, but they still count for the length of the activity.
constexpr int shownDays = 6;

// Negative after 23:00, by which drawTimes() knows that today's draw is closed. At 22:00 it is
// 3600.
double secondsToClosing() { return 23 * 60 * 60 - server.ofDay(); }

// Each cell stands for one day of the activity: day 1 is days[0]. Today's cell tells how many keys
// the player has earned and used. A timer refreshes the times each second, and the whole page when
// a new day begins.
class ActivitySkyMoney : public LoneActivity {
 public:
  ActivitySkyMoney()
      : LoneActivity("天降财富",
                     {.pageType = PageType::skyWealth, .closing = "close", .timeLeft = "time left", .follows = Means::ingots}) {
    onTap("join", [this] { tryToJoin(); });
    every(1, [this] { passTime(); });
  }

  void draw(const ActivityDetailRecord& record) override {
    days = cells();
    if (days.empty()) return;
    // Remembered so that passTime() notices when the page shows a day that is over.
    drawnFor = dayOfIt();
    const TableRow first = days[0].row();
    list("description").write(record.row()["活动内容描述|text1"]);
    write("extra", white("第") + green("1,5次") + white("点击参与活动可额外获得："));
    write("cost", white("参与消耗") + brightGold(first["关键字2|key2"] + "元宝"), Align::centre);
    g_InitItemCell(*this, {.slots = {Tag("extra item")}, .scale = 0.7f}, readRewards(first["文字2|text2"], ":"));
    for (int day = 1; day <= shownDays; ++day) {
      showIf(day <= std::ssize(days), nth("day", day));
      // The loop goes on only to hide the widgets of the missing days; days[day - 1] would lie
      // past the end.
      if (day > std::ssize(days)) continue;
      g_InitItemCell(*this, {.slots = {nth("prize", day)}}, readRewards(days[day - 1].row()["文字1|text1"], ":"));
    }
    // After the last day the button isn't grey, and a tap brings the message that the activity is
    // over.
    grey("join", !over() && keysLeft() <= 0);
    write("keys", over() ? " " : markup(22, White, "剩余财富钥匙：") + markup(22, Green, keysLeft()), Align::centre);
    drawTimes();
    askForWinners();
  }

 private:
  // Counts days of 24 hours from begintime, starting with 1: after 86399 seconds it is still day
  // 1, after 86400 it is day 2. One second before the start gives 0; without floor(), the cast
  // would round towards zero and give 1.
  int dayOfIt() const {
    constexpr double day = 24 * 60 * 60;
    return static_cast<int>(std::floor(static_cast<double>(server.time() - record().begintime) / day)) + 1;
  }
  bool over() const { return dayOfIt() > std::ssize(days); }
  // Null before the first day and after the last one. The pointer leads into `days`, so it must
  // not be kept past the next draw().
  const ActivityCellRecord* cellOfToday() const { return dayOfIt() < 1 || over() ? nullptr : &days[dayOfIt() - 1]; }

  // Needs at least one cell. Callers make sure of it, either by checking `days` or by having
  // today's cell.
  int perDay() const { return days[0].row()["次数限制|limitNum"]; }
  int keysEarned() const {
    const ActivityCellRecord* const cell = cellOfToday();
    if (!cell) return 0;
    // At least 1, since an empty or zero cell would make the division below fail.
    const std::int64_t perKey = std::max<std::int64_t>(1, cell->row()["关键字1|key1"]);
    // With a value of 250, 100 per key and a limit of 5, the player has earned 2 keys; with 1000,
    // the limit holds it at 5. The limit is applied before the cast, so a large value can't
    // overflow the int.
    return cell->nAwardedTime >= perDay() ? perDay() : static_cast<int>(std::min<std::int64_t>(cell->value / perKey, perDay()));
  }
  // Two keys earned and one join made leave one key. It never falls below zero, even if more joins
  // than earned keys are recorded.
  int keysLeft() const { return cellOfToday() ? std::max(0, keysEarned() - cellOfToday()->nAwardedTime) : 0; }

  void drawTimes() const {
    const double left = secondsToClosing();
    const bool open = left >= 0 && !over();
    write("draw time",
          markup(28, Green,
                 over() ? "活动已全部结束"
                 : open ? g_GetActivitFormatTime(left)
                        : "本届已结束"),
          Align::centre);
    write("hint",
          !open ? green(over() ? "活动已全部结束" : "本届已结束")
                : white("今日还可获得") + green(std::to_string(perDay() - keysEarned()) + "枚") + white("财富钥匙"),
          Align::centre);
    for (int day = 1; day <= std::min<int>(shownDays, std::ssize(days)); ++day) {
      // After closing time today is no longer running, nor does it lie ahead, so it falls through
      // to the label for ended days.
      const bool running = day == dayOfIt() && open;
      write(nth("status", day),
            running           ? green("正在进行")
            : day > dayOfIt() ? brightGold("尚未开始")
                              : gray("已结束"),
            Align::centre);
      showIf(running, nth("mark", day));
    }
  }

  // Within a day only the texts about time change. On a new day the keys and the button change
  // too, so the page is updated as a whole.
  void passTime() {
    if (days.empty()) return;
    if (dayOfIt() == drawnFor) drawTimes();
    else update();
  }

  void askForWinners() {
    httpPost(UtiltityTool.statisticsAddress("GetInfo/AllMoneyRet.php?"), "", whileOpen([this](const std::string& answer) {
               // The answer has rows of two kinds: key -1 holds the number of joins, keys 1 and 2
               // hold the winners. A value whose row is missing keeps its default.
               std::string joined = "0", winners[] = {"尚未产生", "尚未产生"};
               for (const Record& row : readRecords(answer)) {
                 if (row["key"] == "-1") joined = row["value"];
                 if (row["key"] == "1") winners[0] = row["value"];
                 if (row["key"] == "2") winners[1] = row["value"];
               }
               write("joins", brightGold("当前全服参与次数" + plainText(joined) + "次"));
               write("winner0", white("玩家1：" + plainText(winners[0])));
               write("winner1", white("玩家2：" + plainText(winners[1])));
             }));
  }

  void tryToJoin() const {
    if (days.empty()) return;
    constexpr int roomNeeded = 2;
    const ActivityCellRecord* const cell = cellOfToday();
    // Must come before the other checks, which read the cell.
    if (!cell) return PushMsg("活动已全部结束");
    if (secondsToClosing() <= 0) return PushMsg("本次活动已结束");
    // nAwardedTime counts the joins already made, so 0 and 4 stand for the first and the fifth
    // join, the ones for which the page promises an extra item. Only these need the room in the
    // bag.
    const bool bringsExtra = cell->nAwardedTime == 0 || cell->nAwardedTime == 4;
    if (bringsExtra && PackageInfo.getOpenGridNum(PackageType::Bag) - PackageInfo.getBagUsedGridNum() < roomNeeded)
      return PushMsg("背包空间不足，请清理背包");
    if (keysLeft() <= 0) return PushMsg("剩余宝箱钥匙不足，请前往充值。");
    if (PlayerPool.getHero()->dwZhuGold < cell->row()["关键字2|key2"]) return PushMsg("元宝不足，请前往充值。");
    claim(*cell);
  }

  std::vector<ActivityCellRecord> days;
  int drawnFor = 0;
};

Slot<ActivitySkyMoney> page;
const ActivityIcon icon{ActivityMenu::SkyMoney, HudIcon::skyWealth, [] { return page.open(); }};

}  // namespace
