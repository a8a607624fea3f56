/*
 * Turns the server's messages into the record and events of the climb, and sends the player's
 * requests.
 */
#include "state/king_break.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/draws.pb.h"

namespace {

// The level is kept within the table's rows and never below 1, as 0 means not told. The inner max
// keeps the upper bound valid when the table is empty.
const OnRecord<draws::KingBreak> kingBreakTold{[](const draws::KingBreak& told) {
  *kingBreak = {.nTicktNum = told.nticktnum(),
                .nAwardTime = told.nawardtime(),
                .nLevel = std::clamp(told.nlevel(), 1, std::max(1, static_cast<int>(mydb_passthroughlist_tbl.size()))),
                .nExp = told.nexp(),
                .nItemIndex = told.nitemindex(),
                .nCanGet = told.ncanget() == 1,
                .nScore = told.nscore()};
  kingBreakChanged();
}};
const On<draws::KingBreakTried> tried{[](const draws::KingBreakTried& told) {
  // A kind other than 2 counts as a single attempt.
  kingBreakTried({told.event(), told.result() == 1, told.kind() == 2 ? Tries::ten : Tries::one});
}};

}  // namespace

void send_msg_2_199() { send(draws::QueryKingBreak()); }
Sent send_msg_2_200(Tries tries) {
  draws::TryKingBreak request;
  request.set_kind(static_cast<int>(tries));
  return send(request);
}
void send_msg_2_201() { send(draws::ClaimKingBreak()); }
