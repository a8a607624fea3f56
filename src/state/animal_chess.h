// Animal chess: a board of face-down pieces with a prize under each. The more pieces all players turn together, the more pools of
// prizes open.
#pragma once
#include <cstdint>
#include <map>
#include <optional>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_doushou_tbl{"doushou"};          // the prizes
inline const Table mydb_anqipaiming_tbl{"anqipaiming"};  // those for the players who have turned the most pieces
inline constexpr int chessPieces = 50, finalPool = 4;

struct DouShouRecord {
  std::optional<int> nTicket;  // empty until the server has told it
  int nCurPool = 0, nServerCurPool = 0;
  std::int64_t nServerPoolChangeTime = 0;
  std::map<int, int> board;  // the pieces that lie face up: prizes by position, from 1
  bool allgot = false;       // all fifty pieces lie face up
  std::map<int, int> superInfo;
  int nCurSuperAward = 0, nCanGet = 0;
  std::map<int, int> last;  // the finished board, until the player turns a piece of the next one

  bool begun() const { return !board.empty(); }
  void putAway();  // removes a finished board and begins the next one
};
inline PerLogin<DouShouRecord> animalChess;
inline Event<> animalChessChanged;

bool isTurningPiece();               // whether the request to turn a piece is open
void send_msg_28_100(int position);  // turns a piece
Sent send_msg_28_100();              // turns all remaining pieces
void send_msg_28_101(int tickets);   // buys tickets
Sent send_msg_28_102();              // buys a new board for ingots
