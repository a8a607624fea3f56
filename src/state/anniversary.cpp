/*
 * Takes in what the server tells about anniversary points and the wheel, and sends the player's
 * requests. The wheel's progress and its log come in separate messages that fill different fields
 * of one record, so either may come first. Each stores its data before raising the event. The
 * requests change no record themselves; new values come only with the server's messages.
 */
#include "state/anniversary.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/festivals.pb.h"

namespace {

const OnRecord<festivals::Points> pointsTold{[](const festivals::Points& told) {
  *anniversaryPoints = {told.dayonlinemin(), told.dayscore(), told.totalscore(), told.historyscore()};
  anniversaryPointsChanged();
}};

const OnRecord<festivals::PointsWheel> wheelTold{[](const festivals::PointsWheel& told) {
  // The fields are set one by one, since assigning a new record would erase the log kept in `own`
  // and `all`.
  pointsWheel->charge = told.charge();
  pointsWheel->rolltime = told.rolltime();
  pointsWheelChanged();
}};

// The cell is only passed on and not stored, so a listener has to be registered when the message
// arrives.
const On<festivals::PointsWheelTurned> turned{[](const festivals::PointsWheelTurned& told) { pointsWheelTurned(told.index()); }};

const On<festivals::PointsWheelLog> logTold{[](const festivals::PointsWheelLog& told) {
  const auto read = [](const auto& turns) {
    std::vector<LuckyCoronaStateRecord::Turn> log;
    // Entries without a time are left out. The factor is told in hundredths: 250 becomes 2.5
    // times.
    for (const auto& turn : turns)
      if (turn.time()) log.push_back({turn.time(), asc2utf(turn.name()), turn.multi() / 100.0, turn.ybnum()});
    return log;
  };
  pointsWheel->own = read(told.own());
  pointsWheel->all = read(told.all());
  pointsWheelChanged();
}};

}  // namespace

TableRow LuckyCoronaStateRecord::next() const {
  // The turns' rows must be numbered from 1 without gaps, because the size serves as the last key.
  // With ten rows, 3 turns made give row 4, and 10 or more give row 10.
  return mydb_caiyuangunguncishu_tbl[finished() ? static_cast<int>(mydb_caiyuangunguncishu_tbl.size()) : rolltime + 1];
}

void queryPoints() { send(festivals::QueryPoints()); }
void exchangeOnlineTime() { send(festivals::ExchangeOnlineTime()); }

void send_msg_28_119(std::int64_t ingots) {
  festivals::TurnPointsWheel request;
  request.set_ingots(ingots);
  send(request);
}

Sent send_msg_2_202(const std::string& name, const std::string& phone, const std::string& contact, std::int64_t itemId) {
  festivals::PrizeContact message;
  message.set_name(name);
  message.set_phone(phone);
  message.set_contact(contact);
  message.set_i64itemid(itemId);
  return send(message);
}
