// Bets on a football tournament: on the winner of each match, and on that of the cup.
#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_worldcup_tbl{"worldcup"}, mydb_worldcupreward_tbl{"worldcupreward"};  // periods; rewards

struct WorldCupBetRecord {
  int nPeriodType = 0;
  // By stage: the round of 16, quarter-finals, semi-finals, final. Bit n-1: team n wins.
  std::array<std::uint32_t, 4> bets{};
  int uWorldCupBetOnChampion = 0;
  std::uint32_t uWorldCupAwardLog = 0;  // bit n: reward n is claimed

  struct Match {
    int nHomeTeam = 0, nAwayTeam = 0;
  };
  std::vector<std::vector<Match>> levels;  // the matches of the stages, and then the champion

  // The reward for how far the hero's champion came, 1 to 5; 0: there is none yet.
  int reward() const;
  bool canClaim() const { return reward() && !(uWorldCupAwardLog >> (reward() + 4) & 1); }
};
inline PerLogin<WorldCupBetRecord> worldCup;
inline Event<> worldCupChanged;

void send_msg_28_107();                                                  // asks for the bets
void send_msg_28_108();                                                  // asks for the matches
void send_msg_28_109(int stage, std::uint32_t teams, int champion = 0);  // bets
void send_msg_28_111(int reward);                                        // claims a row of worldcupreward
