// Prizes for the strongest players of the server, and the names of those who are leading now.
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "state/ranking.h"

namespace {

constexpr int byPower = 3;  // the ranking of all classes by fight power

class TierLine : public PrizeLine {
 public:
  void draw(const ActivityCellRecord& cell) override {
    PrizeLine::draw(cell);
    const TableRow row = cell.row();
    const std::string number = markup(24, COLOR_RICH::Yellow, row["子条目|subId"].text()) + "   ";
    write("text", number + row["文字1|text1"] + "\n" + markup(20, COLOR_RICH::White, cell.szName));
  }
};

class StrongestPlayers : public ActivityPage {
 public:
  StrongestPlayers() : ActivityPage("精彩活动10") {
    listen(rankingChanged, [this] {
      if (RankList->GetCurRankType() != byPower) return;  // the player has opened another ranking meanwhile
      players = RankList->players;
      update();
    });
    sendMsg_22_1(byPower);
  }
  void draw(const ActivityDetailRecord&) override {
    std::vector<ActivityCellRecord> tiers = cells();
    for (ActivityCellRecord& tier : tiers) tier.szName = holderOf(tier.row());
    list("rows").renew<TierLine>(std::move(tiers), {.gap = 24});
  }

 private:
  // Returns the name and fight power of the player in this place; "" if the prize is for several places.
  std::string holderOf(const TableRow& tier) const {
    const int first = tier["关键字1|key1"], last = tier["关键字2|key2"];
    if (first != last || first < 1 || first > std::ssize(players)) return "";
    const RankedPlayer& holder = players[first - 1];
    return plainText(holder.name) + "  " + std::to_string(holder.value);
  }

  std::vector<RankedPlayer> players;
};

HostedPage<StrongestPlayers> page{{PageType::powerRanking}, {ActivityMenu::Operate}};

}  // namespace
