/*
 * Sorts a ranking, finds the hero in it by name and writes his line apart from the list. The rows
 * number themselves by their index, so showRanked() expects players who are sorted already.
 */
#include "screens/kit/ranking.h"

#include <algorithm>

#include "base/screen.h"

namespace {

std::string valueOf(const Ranked& player) {
  // The exact form drops any fraction; the other one leaves the format to returnNumerStr.
  return player.isExact ? std::to_string(static_cast<std::int64_t>(player.value)) : returnNumerStr(player.value);
}

class RankedRow : public Row<Ranked> {
 public:
  RankedRow() : Row("暗之BOSS3") {}
  void draw(const Ranked& player) override {
    constexpr int medals = 3;
    showIf(index() < medals, "medal");
    // The pictures count backwards: the first place gets icon3, the third icon1.
    if (index() < medals) picture("medal", "res/UIEditor/Ostrel/zhucheng/icon" + std::to_string(medals - index()) + ".png");
    write("place", std::to_string(index() + 1));
    write("name", player.colour.empty() ? plainText(player.name) : markup(18, player.colour, plainText(player.name)));
    write("value", player.value < 0 ? "--" : valueOf(player));
  }
};

}  // namespace

void showRanked(ListView rows, std::vector<Ranked> players) { rows.renew<RankedRow>(std::move(players)); }

void showRanking(const Widgets& on, const RankingForm& form, ShortRanking ranking) {
  std::vector<Ranked>& all = ranking.all;
  // Until the ranking is known, three placeholders fill the list. Their value of -1 appears as
  // "--".
  if (!ranking.known) all.assign(3, {"--暂无--", -1});
  // Players with equal values keep the order in which they came.
  std::ranges::stable_sort(all, std::greater(), &Ranked::value);
  // Searched after sorting, so that the distance from the beginning is the place.
  const auto own = std::ranges::find(all, ranking.own.name, &Ranked::name);
  const bool placed = own != all.end();
  const std::string_view colour = !placed                      ? COLOR_RICH::Gray
                                  : ranking.own.colour.empty() ? COLOR_RICH::Yellow
                                                               : ranking.own.colour;
  on.write(form.place, markup(18, colour, placed ? std::to_string(own - all.begin() + 1) : "未上榜"));
  on.write(form.name, markup(18, colour, plainText(ranking.own.name)));
  on.write(form.value, markup(18, colour, valueOf(ranking.own)));
  // Has to come last: `own` points into the list that is moved away here.
  showRanked(on.list(form.rows), std::move(all));
}
