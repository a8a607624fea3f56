// The season of the disordered realm: the floor that comes next, and what the best will get.
#include <algorithm>

#include "base/function_gate.h"
#include "base/roles.h"
#include "base/screen.h"
#include "base/settings.h"
#include "engine/http.h"
#include "screens/dialogs.h"
#include "screens/disordered_realm.h"
#include "screens/disordered_realm/realm.h"
#include "screens/kit/reward_row.h"
#include "state/disordered_realm.h"
#include "state/peak.h"
#include "state/timed_events.h"

namespace {

using namespace COLOR_RICH;

// A reward for some places of the ranking, or for taking part.
struct Band {
  TableRow row;      // none: for taking part
  std::string name;  // who holds the place now
};

class BandRow : public Row<Band> {
 public:
  BandRow() : Row("无序秘境1") {
    onTap(4827, claimRealmPrize);
    write(9845, "领取奖励");
  }
  void draw(const Band& band) override {
    const int from = band.row["条件开始"], to = band.row["条件结束"];
    showIf(!band.row, 4827);
    write(58313, !band.row    ? "秘境排行参与奖"
                 : from == to ? "秘境排行第" + std::to_string(from) + "名"
                              : "秘境排行" + std::to_string(from) + "~" + std::to_string(to) + "名");
    write(47613, plainText(band.name), Align::centre);
    g_InitItemCell(*this, {.slots = {20588, 33033, 26999}, .scale = 0.7f},
                   readRewards(band.row ? band.row["奖励展示"] : mydb_wuxumijing_tbl[1]["参与奖励"]));
  }
};

class PeakFB_Main : public Page {
 public:
  PeakFB_Main() : Page("无序秘境") {
    hideHud();
    onTap(23278, Sound::close, [this] { close(); });
    onTap(26746, [this] { PushUI(UI_PeakFB_Rank(ranking)); });
    onTap(40, [] { PushUI(UI_PeakFB_Reward()); });
    onTap(18493, [] {
      constexpr int rules = 15;
      PushUI(UI_ActivityPumpkin_Explain(mydb_shuoming_tbl[rules]["文本内容"]));
    });
    onTap(4241, [this] { enter(false); });
    onTap(43751, [this] { enter(true); });
    onTap(52334, claimRealmPrize);
    const TableRow season = mydb_huodong_tbl[OA_WUXUMIJING];
    write(14260, "本赛季开放时间：" + season["活动开始日期"] + "至" + season["活动结束日期"]);
    write(21136, "赛季结束后会清空副本进度，并发放排名奖励");
    write(54620, "本层奖励预览：");
    g_InitItemCell(*this, {.slots = {38000, 25663, 38534}, .scale = 0.7f}, readRewards(mydb_wuxumijing_tbl[1]["参与奖励"]));
    httpPost(UtiltityTool.statisticsAddress("GetInfo/AllSecretPlaceRet.php?"),
             formBody({{"platform", std::to_string(UtiltityTool.cid)}, {"rolename", PlayerPool.getHero()->fullname}}),
             whileOpen([this](const std::string& answer) { readRanking(answer); }));
    listen(realmChanged, [this] { update(); });
    update();
  }

  void update() override {
    const int floors = static_cast<int>(mydb_wuxumijing_tbl.size()), next = realm->fbFloor + 1;
    const bool done = next > floors;
    const int floor = std::min(next, floors);
    showIf(done, 60509);
    grey(4241, done);
    enable({4241}, !done);
    write(27950, std::to_string(floor));
    constexpr const char* columns[] = {"战士奖励", "法师奖励", "道士奖励"};
    g_InitItemCell(*this, {.slots = {27585, 51148, 7260, 61967, 48903}, .scale = 0.7f},
                   readRewards(mydb_wuxumijing_tbl[floor][columns[PlayerPool.getHero()->job]]));

    std::vector<Band> bands;
    for (const TableRow row : mydb_mijingpaihang_tbl) {
      const std::size_t place = bands.size();
      const bool isOne = row["条件开始"] == double(row["条件结束"]);
      bands.push_back({row, isOne && place < ranking.players.size() ? ranking.players[place]["value"] : ""});
    }
    bands.push_back({});
    list(44104).renew<BandRow>(std::move(bands), {.gap = 6});
    write(30138, markup(20, PaleGold, "我的排名：") + markup(20, Yellow, ranking.own.empty() ? "未入榜" : ranking.own));
  }

 private:
  void enter(bool repeat) {
    send_msg_19_32(repeat);
    close();
  }

  // The entry that names the asker has no place of its own.
  void readRanking(const std::string& answer) {
    std::string asker;
    for (const Record& entry : readRecords(answer))
      if (entry["key"] == "-1") asker = entry["value"];
      else ranking.players.push_back(entry);
    for (const Record& entry : ranking.players)
      if (ranking.own.empty() && !asker.empty() && entry["value"] == asker) ranking.own = entry["key"];
    update();
  }

  RealmRanking ranking;
};

Slot<PeakFB_Main> page;

}  // namespace

NodeRef UI_PeakFB_Main() { return page.open(); }
