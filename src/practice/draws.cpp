// Wheels and draws of the practice world, and the points of its anniversary.
#include "state/draws.h"

#include <algorithm>

#include "base/random.h"
#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/dungeons.pb.h"
#include "proto/festivals.pb.h"
#include "state/anniversary.h"
#include "state/break_sky.h"

namespace {

// Runs four separate features: draws for elite tokens, a wheel for spending, anniversary points
// with their own wheel, and the stages of break-sky. Each sets up its state when it is created for
// a player, answers requests through lambdas, and reports with a local tell(). Counts and points
// live in the character's `grown` map under a name for each feature, while the logs of winners
// exist in memory only, shared by the lambdas that use them. Payment comes before the prize
// throughout, so a failed payment changes no count.
constexpr int ingots = 701002, token = 710393;
constexpr const char* others[] = {"醉卧长安", "沐晚晴", "青丘月", "独孤问天"};

std::int64_t ago(int hours) { return static_cast<std::int64_t>(systemTime()) - hours * 3600; }

// --- Elite tokens
const Feature eliteBountyOf{[](Player& player) {
  const auto tell = [&player] {
    festivals::EliteState state;
    state.set_curtokennum(static_cast<int>(held(player.character, token)));
    state.set_daydrawtimes(player.character.grown["elite draws"][0]);
    player.reply(state);
  };
  constexpr int atFirst = 60;
  // Entry 1 marks that the first tokens have been given, so they aren't given again the next time
  // this runs for the character. Entry 0 counts the draws.
  if (!player.character.grown["elite draws"].contains(1)) {
    player.character.grown["elite draws"][1] = 1;
    give(player.character, {token, atFirst});
  }
  tell();
  player.on<festivals::DrawElite>([&player, tell](const auto&) {
    int& drawn = player.character.grown["elite draws"][0];
    festivals::EliteDrawn answer;
    // The limit is tested before spend(), so no tokens are lost when the draws are used up. The
    // answer is sent either way, and carries no prize if nothing was drawn.
    if (drawn < globalValue(570) && spend(player, {{token, globalValue(568)}})) {
      ++drawn;
      const int prize = randomNumber(1, static_cast<int>(mydb_jingyinggold_tbl.size()));
      const TableRow row = mydb_jingyinggold_tbl[prize];
      answer.set_prize(prize);
      reward(player, {{row["奖励id"], row["奖励数量"]}});
    }
    player.reply(answer);
    tell();
  });
}};

// --- The wheel for what the player has spent
const Feature spendWheelOf{[](Player& player) {
  const auto log = std::make_shared<festivals::SpendWheelLog>();
  // Fills the log with four invented wins, 30, 23, 16 and 9 hours old. They run from old to new,
  // so a real win added at the end keeps the order.
  for (int i = 0; i < 4; ++i) {
    auto& win = *log->add_wins();
    win.set_item(i % 2 ? 703004 : 801014);
    win.set_time(ago(30 - 7 * i));
    win.set_name(utf2asc(others[i]));
  }
  const auto tell = [&player, log] {
    constexpr int spent = 4200;
    festivals::SpendWheel state;
    state.set_ncostyb(spent);
    state.set_ntimes(player.character.grown["spend wheel"][0]);
    player.reply(state);
    player.reply(*log);
  };
  player.on<festivals::QuerySpendWheel>([tell](const auto&) { tell(); });
  player.on<festivals::TurnSpendWheel>([&player, tell, log](const auto&) {
    // Collects the rows for the hero's own job, so that the wheel can't give things meant for
    // another.
    std::vector<TableRow> prizes;
    for (const TableRow row : mydb_costtreasure_tbl)
      if (row["职业"] == player.character.job) prizes.push_back(row);
    const TableRow prize = anyOf(prizes);
    ++player.character.grown["spend wheel"][0];
    reward(player, {{prize["道具ID"], prize["数量"]}});
    auto& win = *log->add_wins();
    win.set_item(prize["道具ID"]);
    win.set_time(ago(0));
    win.set_name(utf2asc(player.character.name));
    tell();
    festivals::SpendWheelTurned turned;
    turned.set_item(prize["道具ID"]);
    player.reply(turned);
  });
}};

// --- Anniversary points: 0 to be used, 1 had for time online today, 2 turns of the wheel
const Feature points{[](Player& player) {
  std::map<int, int>& kept = player.character.grown["anniversary"];
  // Tests for the entry and not for its value, so a player whose points have gone down to 0
  // doesn't get the 620 again.
  if (!kept.contains(0)) kept[0] = 620;
  constexpr int online = 95, recharged = 1288, perPeriod = 10, period = 30;
  const auto tell = [&player] {
    std::map<int, int>& kept = player.character.grown["anniversary"];
    festivals::Points told;
    told.set_dayonlinemin(online);
    told.set_dayscore(kept[1]);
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
    // The player's own turns go into both lists, those of others into the common one; the null
    // pointer stands for the list to be skipped.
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
  tell();
  player.reply(*log);
  player.on<festivals::QueryPoints>([tell](const auto&) { tell(); });
  player.on<festivals::ExchangeOnlineTime>([&player, tell](const auto&) {
    std::map<int, int>& kept = player.character.grown["anniversary"];
    // Full periods count: 95 minutes hold three of 30, which makes 30 points. What was already had
    // today is taken off, so a second exchange gives 0.
    const int gained = std::max(0, online / period * perPeriod - kept[1]);
    kept[1] += gained;
    kept[0] += gained;
    tell();
  });
  player.on<festivals::TurnPointsWheel>([&player, tell, log, note](const auto&) {
    // Rows are numbered by turn, so the next turn is one more than those made. After the last row
    // the lookup finds nothing, and the wheel stops.
    const TableRow turn = mydb_caiyuangunguncishu_tbl[player.character.grown["anniversary"][2] + 1];
    // spend() stands last, so the ingots are taken only when the turn exists and the recharge is
    // high enough.
    if (!turn || recharged < turn["充值元宝"] || !spend(player, {{ingots, turn["投入元宝"]}})) return tell();
    const int cell = randomNumber(1, 8);
    const double multiple = mydb_caiyuangungun_tbl[cell]["显示倍数"].number();
    // A stake of 100 at a multiple of 1.5 gains 300 points. The log shows the multiple in percent,
    // here 150.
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

// --- Stages of break-sky
const Feature breakSkyStages{[](Player& player) {
  // No stage leaves the field unset, as for a plain query. Entering sends the stage's number, and
  // leaving the arena sends 0.
  const auto tell = [&player](std::optional<int> stage) {
    dungeons::BreakSky told;
    if (stage) told.set_stage(*stage);
    for (const TableRow row : mydb_chuangtianguan_tbl)
      (*told.mutable_times())[row.key()] = player.character.grown["break-sky"][row.key()];
    player.reply(told);
  };
  player.on<festivals::QueryBreakSky>([tell](const auto&) { tell({}); });
  player.on<festivals::EnterBreakSky>([&player, tell](const festivals::EnterBreakSky& request) {
    const int stage = request.stage();
    const TableRow row = mydb_chuangtianguan_tbl[stage];
    // The item is spent on entering and isn't given back after a defeat.
    if (!row || !spend(player, {{row["物品"], row["数量"]}})) return;
    // The callbacks run after this handler has returned, so `row` and `tell` are captured by
    // value.
    arenaOf(player).begin({.instance = row["副本"],
                           .waves = 1,
                           .withBoss = true,
                           .ends =
                               [&player, row](bool won) {
                                 if (!won) return;
                                 ++player.character.grown["break-sky"][row.key()];
                                 reward(player, {{701001, 50'000}});
                               },
                           .left = [tell] { tell(0); }});
    tell(stage);
  });
}};

}  // namespace
