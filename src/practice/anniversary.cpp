// The anniversary points of the practice world.
#include "practice/anniversary.h"

#include <algorithm>

#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/editions.h"
#include "practice/kept.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/today.h"
#include "proto/festivals.pb.h"
#include "state/anniversary.h"

namespace {

constexpr const char* others[] = {"醉卧长安", "沐晚晴", "青丘月", "独孤问天"};

// The result is in seconds; ago(9) lies 32,400 seconds back, and ago(0) is the present.
std::int64_t ago(int hours) { return static_cast<std::int64_t>(systemTime()) - hours * 3600; }

constexpr int perPeriod = 10, period = 30;  // points, minutes
int minutesThere(PracticeCharacter& character) { return fromBefore(character, 95) + secondsThere(character) / 60; }
// Points that are left; turns of the wheel; ingots recharged since the event began; points that the player has spent.
enum Kept { points, turns, recharged, spent };

// Turns and spent points aren't listed; they start at 0 when they are first looked up.
const std::map<int, int> atFirst{{points, 620}, {recharged, 1288}};
constexpr char ownTurns[] = "turn of the points wheel ";

std::map<int, int>& keptOf(Player& player) { return player.character.grown["anniversary"]; }
int& forToday(Player& player) { return doneToday(player.character, "anniversary")[0]; }

void tell(Player& player) {
  festivals::Points told;
  told.set_dayonlinemin(minutesThere(player.character));
  told.set_dayscore(forToday(player));
  told.set_totalscore(keptOf(player)[points]);
  // Spent points are added again, so buying goods doesn't lower the total that the player has ever
  // had.
  told.set_historyscore(keptOf(player)[points] + keptOf(player)[spent] + fromBefore(player.character, 1200));
  player.reply(told);
  festivals::PointsWheel wheel;
  wheel.set_charge(keptOf(player)[recharged]);
  wheel.set_rolltime(keptOf(player)[turns]);
  player.reply(wheel);
}

const Feature anniversary{[](Player& player) {
  // merge() adds only keys that are still missing, so a returning player keeps the saved values.
  keptOf(player).merge(fromBefore(player.character, atFirst));
  festivals::PointsWheelLog* const log = &remembered<festivals::PointsWheelLog>(player.character.id);
  const auto note = [log](const std::string& name, int hours, int multiple, int gained, bool own) {
    // Each turn goes into the list of all, and the player's own turns also into a second list.
    for (auto* turns : {log->mutable_all(), own ? log->mutable_own() : nullptr}) {
      if (!turns) continue;
      auto& turn = *turns->Add();
      turn.set_time(ago(hours));
      turn.set_name(utf2asc(name));
      turn.set_multi(multiple);
      turn.set_ybnum(gained);
    }
  };
  // Only an empty log is filled, so the invented turns don't appear twice when the player joins
  // again.
  if (log->all_size() == 0) {
    note(others[0], 9, 150, 300, false);
    note(others[2], 4, 500, 2000, false);
    recall(player.character.grown, ownTurns, *log->mutable_own());
  }
  eachDay(player, [&player] {
    // Unlike merge() above, this replaces the whole map, so turns and spent points of the past
    // edition are gone too.
    if (newEditionSinceLastCall(player.character, "anniversary")) keptOf(player) = fromBefore(player.character, atFirst);
    tell(player);
  });
  player.reply(*log);
  player.listen(player.pays, [&player](const Payment& payment) {
    keptOf(player)[recharged] += countedFor(payment);
    tell(player);
  });
  tellWhenever(player, [&player] { return minutesThere(player.character) / period; }, [&player] { tell(player); });
  player.on<festivals::QueryPoints>([&player](const auto&) { tell(player); });
  player.on<festivals::ExchangeOnlineTime>([&player](const auto&) {
    // Only full periods count, so the division comes first: 95 minutes make 3 periods and 30
    // points, and if 20 were taken today, 10 are left to take.
    const int gained = std::max(0, minutesThere(player.character) / period * perPeriod - forToday(player));
    if (!gained) return Refusal::notPossible;
    forToday(player) += gained;
    keptOf(player)[points] += gained;
    tell(player);
    return Refusal::none;
  });
  player.on<festivals::TurnPointsWheel>([&player, log, note](const auto&) {
    // The next turn has its own row with a stake and the recharge it requires. After the last row
    // there are no more turns.
    const TableRow turn = mydb_caiyuangunguncishu_tbl[keptOf(player)[turns] + 1];
    if (!turn || keptOf(player)[recharged] < turn["充值元宝"]) return Refusal::notPossible;
    // The stake is taken before the draw, so a refused payment changes neither points nor turns.
    if (const Refusal refusal = charge(player, {{ingots, turn["投入元宝"]}}); refusal != Refusal::none) return refusal;
    const int cell = randomNumber(1, 8);
    const double multiple = mydb_caiyuangungun_tbl[cell]["显示倍数"].number();
    // A stake of 100 at a multiple of 1.5 brings 2 * 100 * 1.5 = 300 points; the log shows that
    // multiple as 150.
    const int gained = static_cast<int>(2 * turn["投入元宝"] * multiple);
    keptOf(player)[points] += gained;
    ++keptOf(player)[turns];
    note(player.character.name, 0, static_cast<int>(multiple * 100), gained, true);
    // Saved after note() has added the turn, under the same prefix from which recall() fills an
    // empty log.
    keep(player.character.grown, ownTurns, log->own());
    tell(player);
    festivals::PointsWheelTurned turned;
    turned.set_index(cell);
    player.reply(turned);
    player.reply(*log);
    return Refusal::none;
  });
}};

}  // namespace

Refusal takePoints(Player& player, int count) {
  // This reference stays valid although the lookup of spent may add an element to the map. Taking
  // 100 of 620 points leaves 520 and raises spent by 100.
  int& has = keptOf(player)[points];
  if (has < count) return Refusal::pointsShort;
  has -= count;
  keptOf(player)[spent] += count;
  tell(player);
  return Refusal::none;
}
