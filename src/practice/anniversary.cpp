// The anniversary points of the practice world.
#include "state/anniversary.h"

#include <algorithm>

#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "practice/today.h"
#include "proto/festivals.pb.h"

namespace {

constexpr int ingots = 701002;

constexpr const char* others[] = {"醉卧长安", "沐晚晴", "青丘月", "独孤问天"};

std::int64_t ago(int hours) { return static_cast<std::int64_t>(systemTime()) - hours * 3600; }

// 0 to be used, 2 turns of the wheel
const Feature points{[](Player& player) {
  std::map<int, int>& kept = player.character.grown["anniversary"];
  if (!kept.contains(0)) kept[0] = 620;
  constexpr int online = 95, recharged = 1288, perPeriod = 10, period = 30;
  const auto forToday = [&player]() -> int& { return doneToday(player.character, "anniversary")[0]; };
  const auto tell = [&player, forToday] {
    std::map<int, int>& kept = player.character.grown["anniversary"];
    festivals::Points told;
    told.set_dayonlinemin(online);
    told.set_dayscore(forToday());
    told.set_totalscore(kept[0]);
    told.set_historyscore(kept[0] + 1200);
    player.reply(told);
    festivals::PointsWheel wheel;
    wheel.set_charge(recharged);
    wheel.set_rolltime(kept[2]);
    player.reply(wheel);
  };
  const auto log = std::make_shared<festivals::PointsWheelLog>();
  const auto note = [log](const std::string& name, int hours, int multiple, int gained, bool own) {
    for (auto* turns : {log->mutable_all(), own ? log->mutable_own() : nullptr}) {
      if (!turns) continue;
      auto& turn = *turns->Add();
      turn.set_time(ago(hours));
      turn.set_name(utf2asc(name));
      turn.set_multi(multiple);
      turn.set_ybnum(gained);
    }
  };
  note(others[0], 9, 150, 300, false);
  note(others[2], 4, 500, 2000, false);
  eachDay(player, tell);
  player.reply(*log);
  player.on<festivals::QueryPoints>([tell](const auto&) { tell(); });
  player.on<festivals::ExchangeOnlineTime>([&player, forToday, tell](const auto&) {
    const int gained = std::max(0, online / period * perPeriod - forToday());
    if (refuse(player, gained ? Refusal::none : Refusal::doneToday)) return;
    forToday() += gained;
    player.character.grown["anniversary"][0] += gained;
    tell();
  });
  player.on<festivals::TurnPointsWheel>([&player, tell, log, note](const auto&) {
    const TableRow turn = mydb_caiyuangunguncishu_tbl[player.character.grown["anniversary"][2] + 1];
    const bool isOpen = turn && recharged >= turn["充值元宝"];
    if (refuse(player, isOpen ? Refusal::none : Refusal::notPossible)) return;
    if (!spend(player, {{ingots, turn["投入元宝"]}})) return tell();
    const int cell = randomNumber(1, 8);
    const double multiple = mydb_caiyuangungun_tbl[cell]["显示倍数"].number();
    const int gained = static_cast<int>(2 * turn["投入元宝"] * multiple);
    std::map<int, int>& kept = player.character.grown["anniversary"];
    kept[0] += gained;
    ++kept[2];
    note(player.character.name, 0, static_cast<int>(multiple * 100), gained, true);
    tell();
    festivals::PointsWheelTurned turned;
    turned.set_index(cell);
    player.reply(turned);
    player.reply(*log);
  });
}};

}  // namespace
