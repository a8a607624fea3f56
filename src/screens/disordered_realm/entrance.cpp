// The page of the disordered realm: the next floor, and the prizes of the season.
#include <algorithm>

#include "base/classes.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "base/settings.h"
#include "engine/http.h"
#include "screens/dialogs.h"
#include "screens/disordered_realm.h"
#include "screens/disordered_realm/realm.h"
#include "screens/kit/reward_row.h"
#include "state/disordered_realm.h"
#include "state/help_texts.h"
#include "state/platform.h"
#include "state/timed_events.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

void askForPrize() {  // claims the reward for taking part
  // The message appears only if the request was answered; otherwise nothing is shown.
  claimRealmPrize().whenEnded([](bool answered) {
    constexpr int claimed = 750000;
    if (answered) PushMsg(claimed);
  });
}

// A reward for some places of the ranking, or for taking part.
struct Band {
  TableRow row;      // empty: the reward for taking part
  std::string name;  // the player who has this place now
};

// Draws one Band. The empty row stands for taking part, and that line alone has the claim button.
class BandRow : public Row<Band> {
 public:
  BandRow() : Row("无序秘境1") {
    onTap("claim", askForPrize);
    write("claim text", "领取奖励");
  }
  void draw(const Band& band) override {
    const int from = band.row["条件开始"], to = band.row["条件结束"];
    showIf(!band.row, "claim");
    // A band from 1 to 1 is written as a single place, one from 4 to 10 as "4~10". Both numbers
    // are ignored for the reward for taking part.
    write("band", !band.row    ? "秘境排行参与奖"
                  : from == to ? "秘境排行第" + std::to_string(from) + "名"
                               : "秘境排行" + std::to_string(from) + "~" + std::to_string(to) + "名");
    write("holder", plainText(band.name), Align::centre);
    // The reward for taking part has no row in the ranking table, so it is read from the first row
    // of the floor table.
    g_InitItemCell(*this, {.slots = {Tag("reward0"), Tag("reward1"), Tag("reward2")}, .scale = 0.7f},
                   readRewards(band.row ? band.row["奖励展示"] : mydb_wuxumijing_tbl[1]["参与奖励"]));
  }
};

// The page draws itself from the realm's state at once and asks the statistics server for the
// ranking. When the answer arrives, readRanking() fills `ranking` and calls update() again, which
// adds the players' names to the bands. A change of the realm also leads to update().
class PeakFB_Main : public Page {
 public:
  PeakFB_Main() : Page("无序秘境") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    onTap("ranking", [this] { PushUI(UI_PeakFB_Rank(ranking)); });
    onTap("season rewards", [] { PushUI(UI_PeakFB_Reward()); });
    onTap("rules", [] {
      constexpr int rules = 15;
      PushUI(UI_ActivityPumpkin_Explain(mydb_shuoming_tbl[rules]["文本内容"]));
    });
    onTap("start", [this] { enter(false); });
    onTap("again", [this] { enter(true); });
    onTap("take part", askForPrize);
    const TableRow season = mydb_huodong_tbl[OA_WUXUMIJING];
    write("season", "本赛季开放时间：" + season["活动开始日期"] + "至" + season["活动结束日期"]);
    write("about", "赛季结束后会清空副本进度，并发放排名奖励");
    write("preview", "本层奖励预览：");
    g_InitItemCell(*this, {.slots = {Tag("gift0"), Tag("gift1"), Tag("gift2")}, .scale = 0.7f},
                   readRewards(mydb_wuxumijing_tbl[1]["参与奖励"]));
    // The answer comes later and its handler uses `this`, hence whileOpen.
    httpPost(UtiltityTool.statisticsAddress("GetInfo/AllSecretPlaceRet.php?"),
             formBody({{"platform", std::to_string(*heroPlatform)}, {"rolename", PlayerPool.getHero()->fullname}}),
             whileOpen([this](const std::string& answer) { readRanking(answer); }));
    listen(realmChanged, [this] { update(); });
    update();
  }

  void update() override {
    // fbFloor is the last floor cleared. Of 100 floors, 99 cleared gives floor 100 as the next;
    // 100 cleared gives 101, which means done, and the page goes on showing floor 100.
    const int floors = static_cast<int>(mydb_wuxumijing_tbl.size()), next = realm->fbFloor + 1;
    const bool done = next > floors;
    const int floor = std::min(next, floors);
    showIf(done, "all cleared");
    grey("start", done);
    enable({"start"}, !done);
    write("floor", std::to_string(floor));
    g_InitItemCell(*this, {.slots = {Tag("prize0"), Tag("prize1"), Tag("prize2"), Tag("prize3"), Tag("prize4")}, .scale = 0.7f},
                   readRewards(mydb_wuxumijing_tbl[floor][columnOfClass("战士奖励", PlayerPool.getHero()->job)]));

    std::vector<Band> bands;
    for (const TableRow row : mydb_mijingpaihang_tbl) {
      const int first = row["条件开始"];
      // A name is shown only for a band of a single place. Place n is entry n - 1 of the players,
      // so the place must be at least 1 and no higher than their number: with 3 players, place 4
      // has no name. Before the answer has come the list is empty and no band has one.
      const bool isOne = row["条件结束"] == first, isTaken = first >= 1 && first <= std::ssize(ranking.players);
      bands.push_back({row, isOne && isTaken ? ranking.players[first - 1]["value"] : ""});
    }
    // The band without a row becomes the last line, the reward for taking part.
    bands.push_back({});
    list("bands").renew<BandRow>(std::move(bands), {.gap = 6});
    write("own rank", ownPlace(ranking));
  }

 private:
  void enter(bool repeat) {
    send_msg_19_32(repeat);
    close();
  }

  // The answer contains the hero's name in an entry with the key -1. His place is in the entry with the same name.
  void readRanking(const std::string& answer) {
    // For the entries (-1, A), (1, B), (2, A) the asker is A, the players are B and A, and the own
    // place is "2". Players are kept in the order of the answer, which update() takes as their
    // places.
    std::string asker;
    for (const Record& entry : readRecords(answer))
      if (entry["key"] == "-1") asker = entry["value"];
      else ranking.players.push_back(entry);
    // A second pass, because the entry with the hero's name may come after his place. The first
    // match counts. Without a name or a match `own` stays empty.
    for (const Record& entry : ranking.players)
      if (ranking.own.empty() && !asker.empty() && entry["value"] == asker) ranking.own = entry["key"];
    // Set before rankingTold(), so that whoever receives the ranking there sees it as complete.
    ranking.told = true;
    rankingTold(ranking);
    update();
  }

  // Filled once for each page, since readRanking() appends and the constructor sends the only
  // request.
  RealmRanking ranking;
};

Slot<PeakFB_Main> page;

}  // namespace

NodeRef UI_PeakFB_Main() { return page.open(); }
