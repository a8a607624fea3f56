/*
 * Shows the ranking of players by fighting strength or by level, for everybody or for a single
 * class. The two rows of tabs together give a rank type, which the page requests at opening and on
 * each change of tab. The answer arrives in the shared RankList, and the page redraws from it only
 * if its type is still the one wanted. If a request ends unanswered, the tabs return to the board
 * that RankList still holds.
 */
#include "state/ranking.h"

#include "base/classes.h"
#include "base/levels.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/kit/tabs.h"
#include "screens/kit/waiting.h"
#include "state/function_gate.h"
#include "state/observed.h"
#include "world/roles.h"

namespace {

// Types 0 to 2 are the single classes and 3 is everybody, all by fighting strength. Adding 4 gives
// the same boards by level, so 7 is everybody by level.
constexpr int ofEverybody = 3, byLevel = 4;  // rank types

struct Ranked {
  int place;
  RankedPlayer player;
  bool isLevel;
};

std::string valueOf(const Ranked& ranked) {
  return ranked.isLevel ? ReincarnationInfo.getShowLv(static_cast<int>(ranked.player.value)).text + "级"
                        : std::to_string(ranked.player.value);
}

class RankRow : public Row<Ranked> {
 public:
  RankRow() : Row("排行榜玩家") {
    onTap("player", [this] { SendMsg_2_75(entry().player.id); });
  }
  void draw(const Ranked& ranked) override {
    constexpr std::string_view colours[] = {COLOR_RICH::Orange, COLOR_RICH::Purple, COLOR_RICH::Blue};
    // Also guards the index into colours, which has an entry for the first three places only.
    const bool best = ranked.place <= 3;
    const std::string_view colour = best ? colours[ranked.place - 1] : COLOR_RICH::White;
    write("place", markup(best ? 30 : 24, colour, ranked.place));
    write("player name", markup(22, colour, plainText(ranked.player.name)));
    write("class", classNames[ranked.player.job]);
    write("guild", ranked.player.clan.empty() ? "无" : plainText(ranked.player.clan));
    write("value", markup(22, COLOR_RICH::BGold, valueOf(ranked)));
  }
};

class RankingPage : public Page {
 public:
  RankingPage() : Page("排行榜") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    listen(rankingChanged, [this] {
      if (RankList->type == wanted()) update();  // otherwise the player has changed to another board before the answer
    });
    ask();
  }

  void update() override {
    waiting.end();
    const bool isLevel = RankList->type >= byLevel;
    std::vector<Ranked> rows;
    std::string ownPlace = "未上榜";
    for (const RankedPlayer& player : RankList->players) {
      // The place is the position in the answer, counted from 1. It is taken before the row is
      // added, while the hero's own place below is read after it.
      rows.push_back({static_cast<int>(rows.size()) + 1, player, isLevel});
      if (player.id == PlayerPool.getHero()->dwOnlyID) ownPlace = "第" + std::to_string(rows.size()) + "名";
    }
    write("value title", isLevel ? "等级" : "战斗力");
    write("own place", "我的排名：" + markup(22, COLOR_RICH::Green, ownPlace));
    write("none", rows.empty() ? "暂无玩家上榜" : "");
    list("ranks").show<RankRow>(std::move(rows), {.gap = 4});
  }

 private:
  int wanted() const {
    constexpr int types[] = {ofEverybody, 0, 1, 2};
    // The tab for everybody comes first but has type 3, hence the table. The third class tab on
    // the level board gives 1 + 4 = 5.
    return types[classes.chosen()] + (boards.chosen() == 1 ? byLevel : 0);
  }
  void ask() {
    waiting.ask([this] {
      sendMsg_22_1(wanted()).whenEnded(whileOpen([this, asked = wanted()](bool answered) {
        // Nothing is undone if the player has already chosen another board, or if there is no
        // earlier board to return to.
        if (answered || asked != wanted() || RankList->players.empty()) return;
        boards.choose(RankList->type >= byLevel);  // without an answer, the tabs go back to the board that is still shown
        // The reverse of wanted(): type 7 gives 8 % 4 = 0, the tab for everybody, and type 5 gives
        // 6 % 4 = 2.
        classes.choose((RankList->type + 1) % 4);
        // Also ends the waiting, which no answer will do now.
        update();
      }));
    });
  }

  Waiting waiting{*this, "ranks"};
  Tabs boards{*this, Tag("boards"), {"战力榜", "等级榜"}, [this](int) { ask(); }};
  Tabs classes{*this, Tag("classes"), {"综合榜", "战士榜", "法师榜", "道士榜"}, [this](int) { ask(); }};
};

Slot<RankingPage> page;
const FunctionOpener opener{features::rankings, [] { return page.open(); }};

}  // namespace
