/*
 * Turns the server's messages about peak points and rune seals into PeakInfo, and describes peak
 * levels and the peak awakening as two Growing objects, whose rules are read from the tables. The
 * requests send the player's choice and leave the records alone; points and seals change when the
 * server tells the new state, and the events follow. The awakening's spirit depends on the stars,
 * so its condition looks back at the levels of the object that it belongs to.
 */
#include "state/peak.h"

#include <algorithm>
#include <numeric>

#include "base/classes.h"
#include "base/globals.h"
#include "base/messages.h"
#include "base/text.h"
#include "engine/change.h"
#include "proto/dungeons.pb.h"
#include "state/amounts.h"
#include "state/timed_events.h"

namespace {

const Table mydb_dianfengdian_tbl{"dianfengdian"}, mydb_fuyin_tbl{"fuyin"}, mydb_peakjuexing_tbl{"peakjuexing"};
const TableIndex veinRows(mydb_dianfengdian_tbl, {"属性类型"}), sealRows(mydb_fuyin_tbl, {"职业"}),
    peakjuexing_tbl_index(mydb_peakjuexing_tbl, {"位置", "等级"});

const On<dungeons::PeakPoints> pointsTold{[](const dungeons::PeakPoints& told) {
  // The type becomes an index into an array of two, so messages with any other are dropped.
  if (told.pointtype() != EPPT_NORMAL && told.pointtype() != EPPT_SEASON) return;
  const auto type = static_cast<PeakPointType>(told.pointtype());
  PeakPoints now{.total = countOf(told.total()), .lastReset = told.lastresettick(), .resetsToday = told.resetdaily()};
  for (const int points : told.placed()) now.placed.push_back(countOf(points));
  // Copied ahead of the comparison below, so that a difference in this field alone doesn't count
  // as a change and raises no event.
  PeakInfo->points[type].resetsToday = now.resetsToday;  // midnight leaves the points alone that the player is placing
  if (changeTo(PeakInfo->points[type], now)) peakPointsChanged(type);
}};
const On<dungeons::PeakSeals> sealsTold{[](const dungeons::PeakSeals& told) {
  PeakInfo->fuyinselect = {told.fuyinselect().begin(), told.fuyinselect().end()};
  peakSealsChanged();
}};

}  // namespace

const Growing peakLevel{{
    .function = features::peakLevel,
    .row =
        [](int, int level) {
          // Levels below 1 or above the highest one have an empty row, even if the table goes on.
          return level > 0 && level <= globalValue(Global::highestPeakLevel) ? mydb_peakexp_tbl[level] : TableRow();
        },
    .gives = classAttributes,
    .costs =
        [](const TableRow& row) {
          return std::vector<Cost>{{GRT_EXP, row["消耗经验"].integer()}, {GRT_PEAKEXP, row["消耗巅峰经验"].integer()}};
        },
}};

// The cell joins item and count with "-", as in "50-3". Anything that doesn't split into two parts
// gives zeros, meaning that no stones are offered.
BreakthroughStones stonesForNextPeak(const TableRow& step) {
  const Cell price = step["必成消耗"];
  const Pieces pair = Split(price, "-");
  return pair.size() == 2 ? BreakthroughStones{pair[0], pair[1]} : BreakthroughStones();
}
void send_msg_pbQueryPeakLevelUp(bool useStones) {
  dungeons::PeakLevelUp raise;
  raise.set_usestones(useStones);
  send(raise);
}

// Added up in 64 bits, so that large counts can't overflow. A total of 10 with 4 and 3 placed
// leaves 3; if more is placed than the total, the result is 0.
int PeakPoints::free() const {
  const std::int64_t used = std::accumulate(placed.begin(), placed.end(), std::int64_t{0});
  return static_cast<int>(std::max<std::int64_t>(0, total - used));
}

std::vector<TableRow> veinsOf(PeakPointType type) {
  std::vector<TableRow> rows = veinRows.all(type);
  // Rows with the same rank keep the order of the index. The position in the result is the place
  // by which PeakPoints counts, so another order would assign the points to other veins.
  std::ranges::stable_sort(rows, {}, [](const TableRow& row) { return int(row["排序"]); });
  return rows;
}
Attributes eachPoint(const TableRow& vein, int job) { return getAttrsByStr(vein[columnOfClass("战士单次属性", job)]); }
bool isPeakSeason() { return EventCalendar::isInSeason(mydb_huodong_tbl[OA_WUXUMIJING]); }
// Free season points don't count outside the season, when they can't be placed.
bool hasPeakPoints() {
  return PeakInfo->points[EPPT_NORMAL].free() > 0 || (isPeakSeason() && PeakInfo->points[EPPT_SEASON].free() > 0);
}
void send_msg_pbQueryPeakPointSet(PeakPointType type, const std::map<int, int>& more) {
  dungeons::SetPeakPoints set;
  set.set_pointtype(type);
  for (const auto& [place, count] : more) {
    dungeons::SetPeakPoints::Placed& placed = *set.add_placed();
    placed.set_itemid(place);
    placed.set_itemcount(count);
  }
  send(set);
}
void send_msg_pbQueryPeakPointReset(PeakPointType type) {
  dungeons::ResetPeakPoints reset;
  reset.set_pointtype(type);
  send(reset);
}

const std::vector<TableRow>& sealsOf(int job) { return sealRows.all(job); }
void send_msg_pbQueryPeakFuyinSet(int skill, int seal) {
  dungeons::SetPeakSeal set;
  set.set_skillid(skill);
  set.set_sealid(seal);
  send(set);
}

// Places 0 to 6 are the stars and 7 is the spirit. Stars are always unlocked here; the spirit's
// next row names the level that the lowest star must have. If it asks for 3 and one star is at 2,
// the spirit stays locked.
const Growing peakAwakening{{
    .function = features::peakAwakening,
    .places = 8,
    .row = [](int position, int level) { return peakjuexing_tbl_index(position, level); },
    .gives = classAttributes,
    .costs = [](const TableRow& row) { return costsOf(row["消耗"]); },
    .unlocked =
        [](int position) { return position != peakSpirit || lowestStar() >= peakAwakening.next(peakSpirit)["七星等级限制"]; },
}};

int lowestStar() {
  int lowest = peakAwakening.level(0);
  for (int star = 1; star < peakStars; ++star) lowest = std::min(lowest, peakAwakening.level(star));
  return lowest;
}
// Starts at 1 and leaves the spirit out: seven stars at level 2 give 15, and none awakened gives
// 1.
int warIntent() {
  int sum = 1;
  for (int star = 0; star < peakStars; ++star) sum += peakAwakening.level(star);
  return sum;
}
void send_msg_pbQueryGardePeakjuexing(int position) {
  dungeons::AwakenStation awaken;
  awaken.set_position(position);
  send(awaken);
}
