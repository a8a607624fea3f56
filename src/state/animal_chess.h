// Animal chess: a board of face-down pieces with a prize under each. Pools of prizes follow each other as the server
// plays.
#pragma once
#include <cstdint>
#include <map>
#include <optional>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_doushou_tbl{"doushou"};  // the prizes
inline constexpr int chessPieces = 50, finalPool = 4;

struct DouShouRecord {
  std::optional<int> nTicket;  // nothing before the server has told
  int nCurPool = 0, nServerCurPool = 0;
  std::int64_t nServerPoolChangeTime = 0;
  std::map<int, int> board;  // what lies face up: prizes by position, from 1
  bool allgot = false;       // all fifty do
  std::map<int, int> superInfo;
  int nCurSuperAward = 0, nCanGet = 0;
  std::map<int, int> last;  // the finished board, until he turns a piece of the next one

  bool begun() const { return !board.empty(); }
  void putAway();  // a finished board; the next one lies face down
};
inline PerLogin<DouShouRecord> animalChess;
inline Event<> animalChessChanged;

bool isTurningPiece();  // one is on its way
void send_msg_28_100(int position);  // turns one piece
Sent send_msg_28_100();              // all that are left
void send_msg_28_101(int tickets);  // buys them
Sent send_msg_28_102();  // a new board, for ingots
