// The result of a bout: points, honour, and perhaps a new tier.
#include <algorithm>

#include "base/screen.h"
#include "screens/arena/tier_badge.h"
#include "screens/kit/part.h"
#include "screens/kit/result_panel.h"
#include "screens/kit/slots.h"
#include "screens/kit/steps.h"
#include "state/contests.h"
#include "state/entrances.h"
#include "state/timed_events.h"

namespace {

using namespace COLOR_RICH;

constexpr Tag gains = "gains", moreGains = "more gains";

std::string line(std::string_view what, std::string_view points) {
  return markup(22, Green, std::string(what) + "  " + std::string(points));
}

// The points come from the row that the hero held before the bout. A loss can read three ways: a
// cell "-5" already has its sign and is shown as it is, 0 becomes "-0" with the note on tier
// protection, and "5" becomes "+5".
std::string pointsOf(const BoutResult& result) {
  const TableRow row = mydb_kuafujingji_tbl[result.oldIndex];
  if (result.won) return line("获得胜利", "+" + row[result.wasRobot ? "战胜机器人积分" : "获胜积分奖励"]);
  const Cell points = row["失败积分奖励"];
  if (points.starts_with("-")) return line("参与奖励", points);
  return points == 0 ? line("参与奖励", "-0  (段位保护)") : line("参与奖励", "+" + points);
}

void goHome() { send_msg_2_135(BS_AT_CONTEST); }

class OneVOne_Reward : public ResultPanel {
 public:
  explicit OneVOne_Reward(const BoutResult& result) : ResultPanel("跨服1V1结算"), before(result.oldIndex) {
    showIf(result.won, "victory");
    picture("outcome", result.won ? "res/UIEditor/Ostrel/jingjichang/shengli.png" : "res/UIEditor/Ostrel/jingjichang/shibai.png");
    addPart(widget("tier"), badge);
    // The badge starts on the old row, so that countPoints() can raise it in front of the player.
    badge.draw(before);
    tellPoints(result);

    showIf(result.doubled, "doubled");
    g_InitItemCell(*this, {.slots = inRow("prize0", 3)},
                   readRewards(mydb_kuafujingji_tbl[before][boutPrizes(result.won, result.doubled)]));
    leadOn("ok", goHome, Sound::none);
    leadOnIn("ending", 10, markup(22, Orange, "秒后自动关闭"), goHome);
    // If the new points came before the result, counting starts here from the earlier total.
    // Otherwise the known points are written, and the listener below starts the counting.
    if (OneVOneInfo->lastRank && *OneVOneInfo->lastRank != now.nRank) countPoints(*OneVOneInfo->lastRank);
    else write("points", pointsProgress(before, now.nRank));
    // The server may send the new points after the result.
    listen(contestsChanged, [this] {
      // The new record must be in `now` before countPoints() runs, which takes its goal from
      // there. A change that leaves the points alone starts no counting.
      const int from = std::exchange(now, *OneVOneInfo).nRank;
      if (from != now.nRank) countPoints(from);
    });
  }

 private:
  // The bonuses alternate between two columns. The right one appears after the left one.
  void tellPoints(const BoutResult& result) {
    constexpr const char* bonuses[] = {"连胜", "电光石火", "绝杀", "险象环生", "遭遇强敌"};
    std::string columns[] = {pointsOf(result), ""};
    int place = 0;
    for (const int bonus : result.bonuses) {
      // An unknown number is skipped before `place` moves on, so it leaves no gap in the columns.
      if (bonus < 1 || bonus > static_cast<int>(std::size(bonuses))) continue;
      // The first bonus goes to the right column, since the left one already holds the points.
      // With bonuses 1, 3 and 5, the right column gets 1 and 5, and 3 goes below the points.
      std::string& column = columns[++place % 2];
      column += (column.empty() ? "" : "\n") + line(bonuses[bonus - 1], "+5");
    }
    write(gains, columns[0]);
    write(moreGains, columns[1]);
    constexpr float way = 220, seconds = 0.6f;
    const auto slide = [](const NodeRef& text) { text->run(moveBy(seconds, {-way, 0}).ease(Ease::backOut)); };
    // Both texts first move 220 to the right, so that the slide ends where the layout has them.
    for (const Tag text : {gains, moreGains}) widget(text)->moveBy(way, 0);
    hide({moreGains});
    slide(widget(gains));
    after(seconds, [this, slide] {
      show({moreGains});
      slide(widget(moreGains));
    });
  }

  // Counts up to the new points, and changes the badge when they reach the hero's new row of the ladder.
  void countPoints(int from) {
    write("points", pointsProgress(before, from));
    counting = inSteps(oneFrame, [this, points = from, row = before]() mutable {
      // From 500 to 508 the steps show 502, 504, 506 and 508, and then the timer stops. If the
      // points fell, std::min gives the new total in the first step.
      points = std::min(points + 2, now.nRank);
      const TableRow next = mydb_kuafujingji_tbl[before + 1];
      // After the last row of the ladder `next` is empty and the badge stays. Once `row` holds the
      // new row the test fails, so the badge doesn't rise again in later steps.
      if (row < now.nIndex && next && points >= next["积分"]) {
        row = now.nIndex;
        badge.rise(before, row);
      }
      write("points", pointsProgress(row, points));
      return points < now.nRank;
    });
  }

  const int before;
  // A copy, so that the listener can compare the old points with the new ones.
  OneVOneRecord now = *OneVOneInfo;
  Timer counting;
  TierBadge badge;
};

Slot<OneVOne_Reward> panel{
    [] { return panel.open(BoutResult{.won = true, .bonuses = {1, 3, 5}, .oldIndex = 9, .doubled = true}); }};
const Listening over = boutOver.listen([](const BoutResult& result) { PushUI(panel.open(result)); });

}  // namespace
