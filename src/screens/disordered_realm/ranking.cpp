// The ranking of this season, and the rewards for it.
#include "base/screen.h"
#include "screens/disordered_realm.h"
#include "screens/disordered_realm/realm.h"
#include "screens/kit/word_art.h"
#include "state/disordered_realm.h"

namespace {

using namespace COLOR_RICH;

// Two pop-ups share a base page that draws the title, one line of text and the hero's own floor,
// and writes that floor again whenever realmChanged fires. The ranking adds a list of players,
// filled first from the ranking it is opened with and again on each rankingTold, so an answer that
// comes late still reaches the open page. The reward page adds only a fixed line to the base.
class RankRow : public Row<Record> {
 public:
  RankRow() : Row("无序秘境3") {}
  void draw(const Record& player) override {
    constexpr const char* medals[] = {"jin", "yin", "tong"};
    // index() is used as an array position, so rows 0, 1 and 2 get a medal picture and row 3 is
    // the first to show its number. The test also keeps medals[index()] inside the array.
    const bool hasMedal = index() < static_cast<int>(std::size(medals));
    showIf(hasMedal, "medal");
    showIf(!hasMedal, "rank");
    if (hasMedal) picture("medal", "res/UIEditor/Ostrel/ranking/" + std::string(medals[index()]) + ".png");
    write("rank", player["key"], Align::centre);
    write("player", plainText(player["value"]), Align::centre);
    write("floor", player["insval"], Align::centre);
    write("time", clearTime(Cell(player["usesecs"])), Align::centre);
  }
};

class PeakFB_Popup : public Page {
 public:
  PeakFB_Popup(std::string_view layout, const std::string& title, const std::string& art, const std::string& line)
      : Page(layout) {
    onTap("close", Sound::close, [this] { close(); });
    writeDrawn(*this, "title", title, {"wuxumijing/" + art});
    write("line", line);
    listen(realmChanged, [this] { update(); });
    update();
  }

  void update() override {
    write("own floor", markup(20, PaleGold, "我的层数：") + markup(20, Yellow, std::to_string(realm->fbFloor) + "层"));
  }
};

class PeakFB_Rank : public PeakFB_Popup {
 public:
  explicit PeakFB_Rank(const RealmRanking& ranking)
      : PeakFB_Popup("无序秘境排行", "秘境排行", "mijingpaihang", ownPlace(ranking)) {
    list("players").show<RankRow>(ranking.players, {.gap = 6});
    // The hero's place and the rows belong to the same answer, so they are replaced together and
    // can't contradict each other.
    listen(rankingTold, [this](const RealmRanking& now) {
      write("line", ownPlace(now));
      list("players").renew<RankRow>(now.players, {.gap = 6});
    });
  }
};
struct PeakFB_Reward : PeakFB_Popup {
  PeakFB_Reward()
      : PeakFB_Popup("无序秘境累通", "累通奖励", "leitongjiangli", markup(20, PaleGold, "奖励在赛季结束时通过邮件发放")) {}
};

Slot<PeakFB_Rank> ranks{[] {
  return UI_PeakFB_Rank({true, readRecords(R"([{"key": 1, "value": "醉卧长安", "insval": 28, "usesecs": 5184},
                                         {"key": 4, "value": "云中鹤", "insval": 6, "usesecs": 812}])"),
                         "4"});
}};
Slot<PeakFB_Reward> rewards;

}  // namespace

NodeRef UI_PeakFB_Rank(RealmRanking ranking) { return ranks.open(ranking); }
NodeRef UI_PeakFB_Reward() { return rewards.open(); }
