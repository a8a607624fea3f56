/*
 * Mirrors the board of animal chess as the server tells it, and sends the player's requests. Each
 * answer rebuilds the shared record except for the finished board in `last`, which is compared
 * with the told one to recognise a repetition. A flip clears `last` before it is sent, so that its
 * answer counts as new.
 */
#include "state/animal_chess.h"

#include "base/messages.h"
#include "proto/games.pb.h"
#include "state/amounts.h"

namespace {

const On<games::Chess> told{[](const games::Chess& told) {
  DouShouRecord& chess = *animalChess;
  // Saved first, because the assignment below replaces the whole record. The board isn't named
  // there and so starts empty.
  std::map<int, int> last = std::move(chess.last);
  chess = {.nTicket = told.nticket(),
           .nCurPool = std::clamp(told.ncurpool(), 0, finalPool),
           .nServerCurPool = std::clamp(told.nservercurpool(), 0, finalPool),
           .nServerPoolChangeTime = momentTold(told.nserverpoolchangetime()),
           .allgot = told.allgot(),
           .superInfo = {told.superinfo().begin(), told.superinfo().end()},
           .nCurSuperAward = told.ncursuperaward(),
           .nCanGet = countOf(told.ncanget()),
           .last = std::move(last)};
  // Positions outside 1 to 50 and pieces without a prize are dropped, so an entry in the board
  // means a piece lying face up.
  for (const auto& piece : told.detailinfo())
    if (piece.npos() >= 1 && piece.npos() <= chessPieces && piece.nitemindex()) chess.board[piece.npos()] = piece.nitemindex();
  if (chess.board == chess.last) chess.putAway();  // the server may repeat the finished board until the next flip
  animalChessChanged();
}};

Sent flip(int type, int position) {
  animalChess->last.clear();  // what comes now is a new board, even if it looks the same
  games::ChessFlip flip;
  flip.set_type(type);
  // Position 0 stands for no single piece and leaves the field unset, as when all remaining pieces
  // are turned.
  if (position) flip.set_position(position);
  return send(flip);
}

}  // namespace

void DouShouRecord::putAway() {
  // Clearing `allgot` at the same time makes a second call harmless; otherwise it would overwrite
  // `last` with the board just emptied.
  if (std::exchange(allgot, false)) last = std::exchange(board, {});
}

// Both kinds of flip use the same message, so this is also true while all remaining pieces are
// being turned.
bool isTurningPiece() { return isAwaited(commandOf<games::ChessFlip>(Direction::toServer)); }
void send_msg_28_100(int position) { flip(1, position); }
Sent send_msg_28_100() { return flip(2, 0); }
void send_msg_28_101(int tickets) {
  games::BuyChessTickets purchase;
  purchase.set_count(tickets);
  send(purchase);
}
Sent send_msg_28_102() { return send(games::RedrawChessBoard()); }
