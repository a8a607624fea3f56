// The ranking of the season.
#include <optional>

#include "base/screen.h"
#include "screens/arena.h"
#include "screens/arena/pages.h"
#include "screens/arena/tier_badge.h"
#include "screens/kit/waiting.h"
#include "state/contests.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

// Empty until the first ranking arrives. An empty list inside it means that the answer came and
// nobody is ranked, so the two cases must stay distinct.
PerLogin<std::optional<std::vector<RankedFighter>>> told;

class FighterRow : public Row<RankedFighter> {
 public:
  FighterRow() : Row("跨服1V11") {}
  void draw(const RankedFighter& fighter) override {
    constexpr int medals = 3;
    // The first row gets place 1 and the picture di1.png. The fourth row gets no medal but the
    // number 4.
    const int place = index() + 1;
    showIf(place <= medals, "medal");
    if (place <= medals) picture("medal", "res/UIEditor/Ostrel/kuafu1V1/di" + std::to_string(place) + ".png");
    write("place", place > medals ? markup(22, PaleGold, place) : "");
    const bool own = fighter.name == PlayerPool.getHero()->fullname;
    const std::string_view colour = own ? Green : PaleGold;
    write("name", markup(22, colour, plainText(fighter.name)));
    write("class", markup(22, colour, fighter.job == 0 ? "战士" : fighter.job == 1 ? "法师" : "道士"));
    write("tier", markup(22, own ? Green : Yellow, tierName(fighter.index)));
    write("bouts", markup(22, colour, "赛季排位：" + std::to_string(fighter.vertimes) + "场"));
  }
};

class OneVOne_Rank : public Page {
 public:
  OneVOne_Rank() : Page("跨服1V14") {
    onTap("back", [] { changeOneVOnePage(1); });
    // An earlier ranking is shown at once, and only its absence starts a request here.
    if (!*told) waiting.ask(askForSeasonRanking);
    update();
  }
  void update() override {
    if (*told) waiting.end();
    // Without an answer the list is drawn empty, while the "nobody" note needs an answer that is
    // empty.
    list("fighters").renew<FighterRow>(told->value_or(std::vector<RankedFighter>()), {.gap = 8});
    showIf(*told && (*told)->empty(), "nobody");
  }

 private:
  Waiting waiting{*this, "fighters"};
};

Slot<OneVOne_Rank> page{[] {
  askForSeasonRanking();
  return openArenaPage(2);
}};

// The list is replaced as a whole, and before the page is updated, because update() reads it from
// `told`.
const Listening answered = seasonRankingTold.listen([](const std::vector<RankedFighter>& fighters) {
  *told = fighters;
  page.update();
});

}  // namespace

NodeRef UI_OneVOne_Rank() { return page.open(); }
void CloseUI_OneVOne_Rank() { page.close(); }
