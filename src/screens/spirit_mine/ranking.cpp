// The ranking by stones gained, and the daily rewards for the best players.
#include <algorithm>

#include "base/screen.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/spirit_mine/tabs.h"
#include "state/activities.h"
#include "state/spirit_mine.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{18, White}, green{18, Green}, green20{20, Green};
using Player = MineRecord::Player;

constexpr int perPage = 7;

class PlayerRow : public Row<Player> {
 public:
  PlayerRow() : Row("灵石矿脉3") {}
  void draw(const Player& player) override {
    constexpr std::string_view colours[] = {White, Yellow, Purple, Blue};
    // The first three ranks have colours of their own. The test of the range also protects the
    // index from -1 and from ranks beyond the array.
    const std::string_view colour = player.rank >= 1 && player.rank <= 3 ? colours[player.rank] : White;
    write("rank", std::to_string(player.rank));
    write("player", markup(20, colour, plainText(player.rolename)));
    write("stones", markup(20, colour, player.integral));
  }
};

struct Tier {
  int sort;
  TableRow row;
};
class TierRow : public Row<Tier> {
 public:
  TierRow() : Row("灵石矿脉4") {}
  void draw(const Tier& tier) override {
    constexpr const char* titles[] = {"ranking/jin",          "ranking/yin",           "ranking/tong",
                                      "lingshikuangmai/45zi", "lingshikuangmai/610zi", "lingshikuangmai/1120zi"};
    // The sort counts from 1 and picks one of six pictures, so a seventh tier would have no title.
    picture("title", std::string("res/UIEditor/Ostrel/") + titles[tier.sort - 1] + ".png");
    std::vector<Reward> plain = readRewards(tier.row["文字1|text1"], ":");
    // From the fourth tier on, no more than two plain rewards are shown, though three slots exist.
    if (tier.sort > 3 && plain.size() > 2) plain.resize(2);
    g_InitItemCell(*this, {.slots = inRow("plain0", 3), .scale = 0.7f}, plain);
    g_InitItemCell(*this, {.slots = inRow("special0", 3), .scale = 0.7f}, readRewards(tier.row["文字2|text2"], ":"));
  }
};

class Ranking : public MineTab {
 public:
  Ranking() : MineTab("灵石矿脉2") {
    write("about", white("每日累计获得") + green("20000灵石") + white("可获得普通奖励，获得") + green("200000灵石") +
                       white("可获得特殊奖励，奖励于次日") + green("0点10分") + white("通过邮件发放。"));
    onTap("previous", [this] { turnTo(page - 1); });
    onTap("next", [this] { turnTo(page + 1); });
    std::vector<Tier> tiers;
    // Numbers the tiers by their order in the activity and stops at six, to match the titles.
    for (const TableRow row : entriesOf(mineActivity()))
      if (tiers.size() < 6) tiers.push_back({static_cast<int>(tiers.size()) + 1, row});
    list("tiers").show<TierRow>(std::move(tiers), {.gap = 4});
  }

  void update() override {
    // Works on a copy, because the hero's unranked entry is removed from it below while the shared
    // record must stay whole.
    players = MineInfo->sortData;
    const auto unranked = std::ranges::find(players, -1, &Player::rank);
    // Stands in if the data has no entry for the hero: unranked, with 0 stones.
    Player own{-1, PlayerPool.getHero()->fullname, 0};
    std::string missing;
    if (unranked != players.end()) {
      // Copied before the removal, which makes the iterator invalid.
      own = *unranked;
      players.erase(unranked);
      // No gap is shown if the hero already has enough stones and the ranking isn't up to date.
      const auto gap = players.empty() ? 0 : players.back().integral - own.integral;
      // If the last entry has 5000 stones and the hero 3200, the text names 1800.
      if (gap > 0) missing = "缺少矿石数量：" + std::to_string(gap);
    }
    const auto ranked = std::ranges::find(players, PlayerPool.getHero()->fullname, &Player::rolename);
    // A ranked entry replaces the unranked one, so his rank is shown and the missing stones
    // aren't.
    if (ranked != players.end()) own = *ranked;
    write("own rank", own.rank == -1 ? green20("未入榜") : std::to_string(own.rank));
    write("own name", green20(plainText(own.rolename)));
    write("own stones", green20(own.integral));
    write("missing", own.rank == -1 ? missing : "");
    // Keeps the player's page when the data changes, unless the list has become shorter: from page
    // 3 of a list that now has 2, it goes to 2.
    turnTo(std::min(page, pages()));
  }

 private:
  // Rounds up: 14 players fill 2 pages and 15 need 3. An empty list still has one page, so turnTo
  // accepts page 1 and clears the rows.
  int pages() const { return std::max((static_cast<int>(players.size()) + perPage - 1) / perPage, 1); }
  void turnTo(int wanted) {
    // Taps beyond either end are ignored here, so the buttons can ask for page - 1 or page + 1
    // without checking.
    if (wanted < 1 || wanted > pages()) return;
    page = wanted;
    // For page 3 of 15 players, first is 14 and end is 15 rather than 21, so one row is shown.
    const std::size_t first = (page - 1) * perPage, end = std::min(first + perPage, players.size());
    list("players").show<PlayerRow>(std::vector(players.begin() + first, players.begin() + end), {.gap = 4});
    write("page", std::to_string(page) + "/" + std::to_string(pages()));
    grey("previous", page == 1);
    grey("next", page == pages());
  }

  std::vector<Player> players;
  int page = 1;
};

}  // namespace

std::unique_ptr<MineTab> mineRankingTab() { return std::make_unique<Ranking>(); }
