// The treasure lottery of the whole server. A round of a treasure ends with its last bet; then one of the players who have bet
// wins it.
#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_wontreasure_tbl{"wontreasure"};          // treasures
inline const Table mydb_wontreasureitem_tbl{"wontreasureitem"};  // what the points buy

struct TreasureLottery {
  struct Round {
    int nTimes = 0;           // rounds that have been drawn
    std::int64_t dwTime = 0;  // when the next one opens
    std::string winner;       // of the last round, as shown; empty: not known yet
  };
  struct Bets {
    int count = 0;
    std::int64_t told = 0;  // when the server told it
  };
  std::map<int, Round> rounds;  // by treasure
  std::map<int, Bets> bets;     // of all players, as last told
  int chips = 0;                // left to bet with
  int points = 0;

  struct Record {
    std::int64_t dwTime = 0;
    int nIndex = 0;      // treasure
    int nTimes = 0;      // bets placed
    std::string winner;  // as shown; empty: unknown
  };
  std::vector<Record> ownBets, wins;

  int betsOn(int treasure) const;  // in the present round; while none is open, in the last one
  bool soldOut(int treasure) const;
  double secondsToNextRound(int treasure) const;  // 0: it is open
};
inline PerLogin<TreasureLottery> treasureLottery;
inline Event<> treasureLotteryChanged;
inline Event<> ownBetsTold;

void send_msg_2_163();                        // asks for rounds, chips and points
void send_msg_2_161(int treasure, int bets);  // places bets
void send_msg_2_164(int row);                 // buys an item for points
Sent askForOwnBets();

// Asks the statistics service for the bets of all players. Without an answer, nothing changes.
void askForBets(int type);
void askForBetsOn(int treasure, std::function<void()> told);
std::vector<TreasureLottery::Record> readWins(const std::string& answer);
