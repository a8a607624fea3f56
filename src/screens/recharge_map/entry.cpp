// The recharge maps: which players hold their places, and the entrance for the hero.
#include <algorithm>

#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/activities.h"
#include "screens/kit/means.h"
#include "screens/recharge_map.h"
#include "screens/world.h"
#include "state/help_texts.h"
#include "state/recharge_maps.h"
#include "state/travel.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

constexpr int heldByOne = 3;  // the first places have one holder each; the others are open to everybody who has recharged enough

// Returns the present group of places. The server's age decides which group that is.
std::vector<TableRow> presentGroup() {
  const int today = g_getOpenServerDays();
  std::optional<int> since;
  for (const TableRow row : mydb_chongzhimap_tbl)
    if (row["开启"] <= today) since = row["开启"];
  std::vector<TableRow> group;
  for (const TableRow row : mydb_chongzhimap_tbl)
    if (since && row["开启"] == *since) group.push_back(mydb_chongzhimap_tbl[row["索引"]]);
  return group;
}

struct Place {
  TableRow row;
  std::optional<std::string> holder;  // nullopt: not known yet; empty: nobody
  bool canEnter = false;
};

class PlaceRow : public Row<Place> {
 public:
  PlaceRow() : Row("跨服争锋1") {
    onTap("enter", [this] {
      send_msg_queryFlyMove(entry().row["地图"]);
      showWorld();
    });
  }
  void draw(const Place& place) override {
    write("rank", place.row["排名文字"]);
    write("reward", place.row["奖励文字"]);
    const std::string holder = place.holder == "" ? "虚位以待" : place.holder.value_or("");
    write("holder", index() < heldByOne ? markup(24, PaleGold, plainText(holder)) : "");
    showIf(place.canEnter, "enter");
  }
};

class RechargeMap : public Page {
 public:
  RechargeMap() : Page("跨服争锋") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("ranking", openRanking);
    hide({"caption art", "news"});
    write("time", "充值地图尚未开放");
    write("title", "充值地图");
    picture("title art", "res/UIEditor/Ostrel/kuafuzhengfeng/gbbiaoti.png");
    picture("banner", "res/UIEditor/Ostrel/kuafuzhengfeng/gbdt.png");
    rechargeRanks->clear();
    listen(rechargeRanksTold, [this] {
      told = true;
      update();
    });
    every(1, [this] {
      if (means.changed()) send_msg_chongzhimapRank();
    });
    send_msg_chongzhimapRank();
    update();
  }

  void update() override {
    const std::vector<TableRow> group = presentGroup();  // a new day may bring another group
    showIf(group.empty(), "time");
    grey("ranking", !told);
    constexpr int firstRules = 18, laterRules = 19;
    list("description").write(mydb_shuoming_tbl[!group.empty() && group[0].key() == 1 ? firstRules : laterRules]["文本内容"]);
    const std::vector<RechargeRank>& ranks = *rechargeRanks;
    const int own = ownPlace();
    std::vector<Place> places;
    std::size_t next = 0;  // the first player of the ranking who has no place yet
    for (const TableRow& row : group) {
      Place& place = places.emplace_back(Place{row});
      if (told) place.holder = "";
      const std::int64_t needed = row["元宝"].integer();
      const bool forAll = places.size() > heldByOne;
      if (next < ranks.size() && ranks[next].nVal >= needed) {
        place.holder = ranks[next].szName;
        place.canEnter = static_cast<int>(++next) == own;
      }
      if (forAll && own > 0 && ranks[own - 1].nVal >= needed) place.canEnter = true;
    }
    list("prizes").renew<PlaceRow>(std::move(places), {.gap = 6});
    tellOwnPlace(own);
  }

 private:
  static int ownPlace() {  // the hero's place in the ranking, from 1; -1: not listed
    const auto found = std::ranges::find(*rechargeRanks, PlayerPool.getHero()->fullname, &RechargeRank::szName);
    return found == rechargeRanks->end() ? -1 : static_cast<int>(found - rechargeRanks->begin()) + 1;
  }

  void tellOwnPlace(int own) const {
    const auto tell = [](const char* words, const std::string& value) {
      return markup(20, White, words) + markup(20, PaleGold, value);
    };
    write("rank", tell("我的排名：", own > 0 ? std::to_string(own) : told ? "未上榜" : ""));
    show({"sum", "gap"}, own > 0);
    if (own < 0) return;
    const std::vector<RechargeRank>& ranks = *rechargeRanks;
    const std::int64_t recharged = ranks[own - 1].nVal;
    write("sum", tell("已充值元宝：", std::to_string(recharged)));
    write("gap", own > 1 ? tell("距离上一名还差：", std::to_string(ranks[own - 2].nVal - recharged)) : "");
  }

  static void openRanking() {
    constexpr int byRecharges = 26;
    GivenRanking ranking{.kind = byRecharges, .ownPlace = ownPlace()};
    for (const RechargeRank& player : *rechargeRanks) ranking.names.push_back(player.szName);
    const std::int64_t recharged = ranking.ownPlace > 0 ? (*rechargeRanks)[ranking.ownPlace - 1].nVal : 0;
    ranking.ownValue = std::to_string(recharged) + "元宝";
    PushUI(UI_Activity_SpecialHandle_Rank(std::move(ranking)));
  }

  bool told = false;           // whether the server has told the ranking
  Means means{Means::ingots};  // notices a recharge that is credited while the page is open
};

Slot<RechargeMap> page;

}  // namespace

NodeRef UI_RechargeMap() { return page.open(); }
