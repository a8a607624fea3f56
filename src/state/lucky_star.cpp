/*
 * Keeps the state of the cards as the server tells it and sends the player's requests. The server
 * counts cards from 1, the client from 0, so the places are converted on the way in and out.
 */
#include "state/lucky_star.h"

#include "base/messages.h"
#include "proto/draws.pb.h"
#include "state/amounts.h"

namespace {

const On<draws::LuckyStar> luckyTold{[](const draws::LuckyStar& told) {
  LuckyStarRecord& star = *luckyStar;
  star = {.totaltimes = countOf(told.totaltimes()),
          .lefttimes = countOf(told.lefttimes()),
          .gettimes = countOf(told.gettimes()),
          .bUp = told.bup()};
  // The record was just replaced, so cards that aren't named stay blank.
  for (const auto& card : told.info())
    if (card.index() >= 1 && card.index() <= std::ssize(star.info))
      star.info[card.index() - 1] = {card.itemid(), card.count(), card.status() == 2};
  luckyStarTold();
}};
const On<draws::LuckyCardFlipped> flipped{[](const draws::LuckyCardFlipped& told) {
  // Only announces the card; the record stays as it is.
  if (told.index() >= 1 && told.index() <= std::ssize(luckyStar->info)) luckyCardTurned(told.index() - 1);
}};

}  // namespace

void send_msg_2_159() { send(draws::QueryLuckyStar()); }
void send_msg_2_158(int card) {
  draws::FlipLuckyCard request;
  request.set_index(card + 1);
  send(request);
}
void send_msg_2_160() { send(draws::ClaimLuckyFlips()); }
