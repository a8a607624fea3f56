// The ranking of players of all servers by the number of pieces that they have turned, with the prizes.
#include <algorithm>

#include "base/request_end.h"
#include "base/screen.h"
#include "base/settings.h"
#include "engine/http.h"
#include "screens/animal_chess/chess.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "state/amounts.h"
#include "state/animal_chess.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink green{20, Green}, paleGold{20, PaleGold};

// One row of the table of prizes, with the name of the player who holds its first rank. The name
// is empty if nobody does.
struct Band {
  TableRow row;
  std::string holder;
};

class BandRow : public Row<Band> {
 public:
  BandRow() : Row("斗兽棋4") {}
  void draw(const Band& band) override {
    const Cell first = band.row["起始排名"], last = band.row["最终排名"], least = band.row["最低次数"];
    const bool single = first == last;
    // Ranks 4 to 10 are written "4-10", while a band from 1 to 1 is just "1".
    const std::string rank = first + (single ? "" : "-" + last);
    const std::vector<Reward> rewards = readRewards(band.row["奖励"], ":");
    g_InitItemCell(*this, {.slots = inRow("reward0", 3), .scale = 0.7f}, rewards);
    // A plus stands between two neighbouring rewards: the first needs at least two rewards, the
    // second three.
    for (int plus = 0; plus < 2; ++plus) showIf(std::ssize(rewards) > plus + 1, nth("plus", plus));
    write("place", paleGold("第" + rank + "名"));
    write("condition", least > 0 ? paleGold("第" + rank + "名奖励发放最低需要达到") + green(least.text()) + paleGold("次") : "");
    // A band of several ranks has no single holder to name, so the player is told to look up his
    // own rank.
    write("holder", !single ? "请自行查看自己的排名" : band.holder.empty() ? "虚位以待" : plainText(band.holder));
  }
};

int number(const Record& record, std::string_view member) {
  // The local copy keeps the text alive until the Cell has been turned into a number.
  const std::string text = record[member];
  return Cell(text);
}

class Activity_DouShou_Rank : public Page {
 public:
  explicit Activity_DouShou_Rank(std::vector<Record> players) : Page("斗兽棋3") {
    onTap("close", Sound::close, [this] { close(); });
    // Ascending keys bring the row with key -1 to the front and the others into the order of their
    // ranks. Both the test of players[0] and the lookup by rank below depend on this.
    std::ranges::stable_sort(players, {}, [](const Record& player) { return number(player, "key"); });
    int plays = 0;
    std::string place = "未上榜";
    if (!players.empty() && number(players[0], "key") == -1) {  // the key of the hero's own row
      const Record own = players[0];
      // Without the hero's own row, rank 1 is at index 0.
      players.erase(players.begin());
      plays = number(own, "count");
      // The own row carries no rank, so the hero is looked up among the ranked players by name. If
      // he isn't there, the text for unranked players stays.
      for (const Record& player : players)
        if (player["value"] == own["value"]) place = std::to_string(number(player, "key")) + "名";
    }
    write("own place", paleGold("我的排名：") + green(place));
    write("own plays", paleGold("我的参与次数：") + green(plays));
    write("hint", paleGold("排名奖励将在活动结束后通过邮件发放"));
    std::vector<Band> bands;
    for (const TableRow row : mydb_anqipaiming_tbl) {
      // Rank 1 is index 0. This holds as long as the keys of the players run on from 1 without
      // gaps.
      const auto place = static_cast<std::size_t>(row["起始排名"].integer() - 1);
      bands.push_back({row, place < players.size() ? players[place]["value"] : ""});
    }
    list("places").show<BandRow>(std::move(bands), {.gap = 5});
  }
};

Slot<Activity_DouShou_Rank> page{[] { return UI_Activity_DouShou_Rank({}); }};

}  // namespace

NodeRef UI_Activity_DouShou_Rank(std::vector<Record> players) { return page.open(std::move(players)); }

void askForChessRanking(std::function<void(std::vector<Record> players)> show) {
  httpPost(UtiltityTool.statisticsAddress("GetInfo/AllWuxingRet.php?"), formBody({{"rolename", PlayerPool.getHero()->fullname}}),
           keepsButtonWaiting([show = std::move(show)](const std::string& answer) {
             // An answer that comes too late is dropped, and show is not called at all.
             if (!isLate()) show(readRecords(answer));
           }));
}

void askForServerPlays(std::function<void(int plays)> tell) {
  httpPost(UtiltityTool.statisticsAddress("GetInfo/AllWuxingProgressBar.php?"), "",
           [tell = std::move(tell)](const std::string& answer) {
             const std::vector<Record> rows = readRecords(answer);
             // Without a row that has "num" tell is not called, so a caller can't count on an
             // answer.
             if (!rows.empty() && rows[0].contains("num")) tell(countOf(number(rows[0], "num")));
           });
}

// Gives each pool an equal part of the bar and fills the part between two thresholds evenly. If
// the pools opened at 0, 100, 300 and 600 plays, 200 plays would give 0.25 * (1 + 100 / 200) =
// 0.375. The thresholds must ascend, and plays must not be below the first one, because next[-1]
// is read.
float shareOfPlays(int plays) {
  constexpr float part = 1.f / std::size(poolOpensAt);
  const auto next = std::ranges::upper_bound(poolOpensAt, plays);
  const auto open = static_cast<float>(next - std::begin(poolOpensAt) - 1);
  // Beyond the last threshold there is no next one to measure against, so the share stays at the
  // start of the last part.
  if (next == std::end(poolOpensAt)) return part * open;
  return part * (open + static_cast<float>(plays - next[-1]) / static_cast<float>(next[0] - next[-1]));
}
