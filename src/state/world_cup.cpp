/*
 * Keeps the hero's bets and the tournament's matches, which arrive in separate messages, in one
 * shared record. Each handler replaces only its own part and then announces the change, so either
 * message may come first. The reward is worked out from both parts whenever it is asked for.
 */
#include "state/world_cup.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/festivals.pb.h"

namespace {

const OnRecord<festivals::WorldCupBets> betsTold{[](const festivals::WorldCupBets& told) {
  worldCup->nPeriodType = told.nperiodtype();
  worldCup->bets = {told.uworldcupbeton16(), told.uworldcupbeton8(), told.uworldcupbeton4(), told.uworldcupbeton2()};
  worldCup->uWorldCupBetOnChampion = told.uworldcupbetonchampion();
  worldCup->uWorldCupAwardLog = told.uworldcupawardlog();
  worldCupChanged();
}};

const On<festivals::WorldCupMatches> matchesTold{[](const festivals::WorldCupMatches& told) {
  worldCup->levels.clear();
  for (const auto& level : told.levels()) {
    auto& matches = worldCup->levels.emplace_back();
    for (const auto& match : level.matches()) matches.push_back({match.nhometeam(), match.nawayteam()});
  }
  worldCupChanged();
}};

}  // namespace

// Finds the first stage after the round of 16 whose known matches lack the champion; empty stages
// count as undecided. With champion 7 in levels 0 and 1 but not in a filled level 2, the result is
// 2.
int WorldCupBetRecord::reward() const {
  if (!uWorldCupBetOnChampion) return 0;
  const auto isInIt = [this](const Match& match) {
    return match.nHomeTeam == uWorldCupBetOnChampion || match.nAwayTeam == uWorldCupBetOnChampion;
  };
  for (std::size_t level = 1; level < std::min<std::size_t>(levels.size(), 5); ++level)
    if (!levels[level].empty() && std::ranges::none_of(levels[level], isInIt)) return static_cast<int>(level);
  constexpr int over = 9, forTheCup = 5;  // the period after the final; the reward's number
  return nPeriodType >= over ? forTheCup : 0;
}

void send_msg_28_107() { send(festivals::QueryWorldCupBets()); }
void send_msg_28_108() { send(festivals::QueryWorldCupMatches()); }
void send_msg_28_109(int stage, std::uint32_t teams, int champion) {
  festivals::BetOnWorldCup request;
  request.set_stage(stage);
  request.set_teams(teams);
  // Without a champion the field stays unset.
  if (champion) request.set_champion(champion);
  send(request);
}
void send_msg_28_111(int reward) {
  festivals::ClaimWorldCup request;
  request.set_reward(reward);
  send(request);
}
