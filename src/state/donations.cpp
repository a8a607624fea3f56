/*
 * Passes the server's list of donations on to listeners without keeping it. A donation without a
 * type gets the offer -1, because 0 is a valid index.
 */
#include "state/donations.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/games.pb.h"

namespace {

const On<games::Donations> told{[](const games::Donations& told) {
  std::vector<Donation> donations;
  for (const auto& record : told.records()) donations.push_back({asc2utf(record.name()), record.has_type() ? record.type() : -1});
  donationsTold(told.mainid(), donations);
}};

}  // namespace

void send_msg_6_92(int mainId) {
  games::DonationQuery query;
  query.set_mainid(mainId);
  send(query);
}
