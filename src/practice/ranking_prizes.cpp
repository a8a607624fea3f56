// The prizes of rankings. When the activities end, the player gets a letter for each place that he holds, also if he comes back
// later.
#include <algorithm>
#include <limits>

#include "base/globals.h"
#include "practice/effects.h"
#include "practice/mail.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/standings.h"
#include "state/activities.h"
#include "state/activity_types.h"

namespace {

using namespace PageType;

struct Standing {
  int place = 0;  // 0: none
  std::int64_t value = 0;
};

// The ingots that a player has to recharge to be listed.
int rechargeFor(int activity) {
  switch (pageTypeOf(activity)) {
    case spendContest:
    case openingSpendRanking: return globalValue(Global::rechargeForSpendingRanking);
    case treasureHuntRanking:
      return globalValue(menuOf(activity) == ActivityMenu::Carnival_Open ? Global::rechargeForTreasureRankingInCarnival
                                                                         : Global::rechargeForTreasureRanking);
    default: return 0;
  }
}

Standing standingIn(Player& player, int activity, int since) {
  if (const auto [place, paid] = placeInContest(player.character, pageTypeOf(activity), since); place) return {place, paid};
  const ranking::ActivityRank all = standingsIn(player, activity, since);
  return {all.myrank(), all.own().dwcombatscore()};
}

// The last of the places for which an entry is: 10 for "第4至10名".
int lastPlaceOf(const TableRow& entry) {
  const Cell last = entry["关键字2|key2"];
  return last ? int(last) : static_cast<int>(numberBefore("名", entry["文字1|text1"]));
}

// What a player has to reach for the prize of an entry. Who holds its place with less gets the next prize.
double leastFor(const TableRow& entry) {
  const int type = pageTypeOf(entry["主条目|mainId"]);
  if (type == rechargeRankingAlone) return numberBefore("元宝", entry["文字2|text2"]);
  if (type == dragonRanking) return entry["文字2|text2"].number();
  const bool isFirst = entry["子条目|subId"] == 1;
  return isFirst && (type == treasureHuntRanking || type == mergedRechargeRanking) ? entry["关键字4|key4"].number() : 0;
}

void payPrizes(Player& player, int since) {
  for (const TableRow activity : mydb_huodongzhu_tbl) {
    const std::vector<TableRow>& entries = entriesOf(activity.key());
    if (activity["排行榜结算类型|RankkprizeType"] <= 0 || entries.empty()) continue;
    if (!isItsTurn(pageTypeOf(activity.key()), player.character, since)) continue;
    const Standing own = standingIn(player, activity.key(), since);
    const auto prize = std::ranges::find_if(entries, [&own](const TableRow& entry) {
      return lastPlaceOf(entry) >= own.place && leastFor(entry) <= static_cast<double>(own.value);
    });
    if (own.place > 0 && prize != entries.end()) sendRankingPrize(player, prize->key());
  }
}

const Feature prizes{[](Player& player) {
  player.listen(player.allHaveJoined, [&player] {
    eachDay(player, [&player] {
      const int present = editionOf(player.character).begins;
      const int before = std::exchange(player.character.grown["ranking prizes"][0], present);
      if (before && before != present) payPrizes(player, before);
    });
  });
}};

}  // namespace

ranking::ActivityRank standingsIn(Player& player, int activity, int since) {
  PracticeCharacter& hero = player.character;
  const std::vector<TableRow>& entries = entriesOf(activity);
  const int least = entries.empty() ? 0 : int(entries.front()["关键字3|key3"]);
  const bool hasPaid = rechargedBefore(hero) + rechargedSince(since, hero) >= rechargeFor(activity);
  return standingsOf(player, mydb_huodongzhu_tbl[activity]["排行榜结算类型|RankkprizeType"], since,
                     hasPaid ? least : std::numeric_limits<int>::max());
}
