/*
 * Receives what the server tells about the draws and sends the hero's requests for them. A handler
 * for a state message rewrites the matching per-login record and then raises its event, so
 * listeners read the new values. A handler for a single result passes the result on through an
 * event and leaves the record as it was. The send functions change no record either: what is shown
 * changes only when the server answers.
 */
#include "state/draws.h"

#include <algorithm>

#include "base/messages.h"
#include "base/text.h"
#include "proto/draws.pb.h"
#include "proto/festivals.pb.h"

namespace {

const On<festivals::EliteState> eliteTold{[](const festivals::EliteState& told) {
  *eliteBounty = {told.curtokennum(), told.daydrawtimes()};
  eliteBountyChanged();
}};
const On<festivals::EliteDrawn> drawn{[](const festivals::EliteDrawn& told) { eliteDrawn(told.prize()); }};

const On<festivals::SpendWheel> wheelTold{[](const festivals::SpendWheel& told) {
  spendWheel->nCostYB = told.ncostyb();
  spendWheel->nTimes = told.ntimes();
  spendWheelChanged();
}};
const On<festivals::SpendWheelLog> logTold{[](const festivals::SpendWheelLog& told) {
  spendWheel->log.clear();
  // The told log replaces the old one, so a repeated message doesn't double the wins.
  for (const auto& win : told.wins()) spendWheel->log.push_back({win.item(), win.time(), asc2utf(win.name())});
  spendWheelChanged();
}};
const On<festivals::SpendWheelTurned> turned{[](const festivals::SpendWheelTurned& told) {
  // Any error code other than 0 turns the item into 0, which listeners take as a refusal.
  spendWheelTurned(told.errorcode() ? 0 : told.item());
}};

// The stage is held between 1 and the table's size: with eight rows, 0 becomes 1 and 11 becomes 8.
// The inner max keeps the upper bound from falling below the lower one when the table is empty,
// which std::clamp doesn't allow.
const On<draws::KingBreak> kingBreakTold{[](const draws::KingBreak& told) {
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
  kingBreakTried({told.event(), told.result() == 1, told.kind() == 2 ? Tries::ten : Tries::one});
}};

const On<draws::LuckyStar> luckyTold{[](const draws::LuckyStar& told) {
  LuckyStarRecord& star = *luckyStar;
  // The cards aren't named here, so they fall back to empty, unturned ones. A card that the
  // message omits doesn't keep its old prize.
  star = {.totaltimes = told.totaltimes(), .lefttimes = told.lefttimes(), .gettimes = told.gettimes(), .bUp = told.bup()};
  // The server counts cards from 1: card 8 goes to info[7], while 0 and 9 are skipped.
  for (const auto& card : told.info())
    if (card.index() >= 1 && card.index() <= std::ssize(star.info))
      star.info[card.index() - 1] = {card.itemid(), card.count(), card.status() == 2};
  luckyStarTold();
}};
const On<draws::LuckyCardFlipped> flipped{[](const draws::LuckyCardFlipped& told) {
  if (told.index() >= 1 && told.index() <= std::ssize(luckyStar->info)) luckyCardTurned(told.index() - 1);
}};

WonItem read(const draws::Prize& prize) { return {prize.itemid(), prize.itemcount()}; }
// Leaves out prizes with item id 0. A single Prize goes to the overload above, since a plain
// function wins over a template that matches equally well.
std::vector<WonItem> read(const auto& prizes) {
  std::vector<WonItem> won;
  for (const draws::Prize& prize : prizes)
    if (prize.itemid()) won.push_back(read(prize));
  return won;
}

const On<draws::WishingTree> treeTold{[](const draws::WishingTree& told) {
  *wishingTree = {told.ntimes(), told.npoint(), std::max(told.nlev(), 1)};
  wishingTreeChanged();
}};
const On<draws::Prayed> heard{[](const draws::Prayed& told) {
  prayed({read(told.baseitem()), read(told.luckyitem()), read(told.levelitem()), told.bten()});
}};

const On<draws::Eggs> eggsTold{[](const draws::Eggs& told) {
  GoldenEggs& eggs = *goldenEggs;
  eggs = {};
  for (const auto& tier : told.tiers()) {
    // The next line reads the tier's row, so a tier without one is skipped.
    if (!mydb_egg_tbl.has(tier.index())) continue;
    // The server counts eggs from 0 and the record from 1: -1 becomes 0, no egg, and 0 becomes 1.
    const int smashed = std::clamp(tier.openindex() + 1, 0, int(mydb_egg_tbl[tier.index()]["总蛋数"]));
    eggs.tiers[tier.index()] = {smashed, {tier.item(), tier.itemnum()}};
    if (smashed) eggs.current = std::max(eggs.current, tier.index());
  }
  // Until here, `current` is the highest tier with a smashed egg, whatever the order of the
  // message. With five tiers, 2 becomes 3, 5 stays 5, and no smashed egg gives 1.
  eggs.current = std::min(eggs.current + 1, static_cast<int>(mydb_egg_tbl.size()));
  goldenEggsTold();
}};
const On<draws::EggSmashed> smashed{[](const draws::EggSmashed& told) { eggSmashed(read(told.prize())); }};

}  // namespace

void send_msg_28_136() { send(festivals::DrawElite()); }
void send_msg_20_116() { send(festivals::QuerySpendWheel()); }
void send_msg_20_118() { send(festivals::TurnSpendWheel()); }

void send_msg_2_199() { send(draws::QueryKingBreak()); }
void send_msg_2_200(Tries tries) {
  draws::TryKingBreak request;
  // Tries::one goes out as 1 and Tries::ten as 2, the same numbers that the answer's kind uses.
  request.set_kind(static_cast<int>(tries));
  send(request);
}
void send_msg_2_201() { send(draws::ClaimKingBreak()); }

void send_msg_2_159() { send(draws::QueryLuckyStar()); }
void send_msg_2_158(int card) {
  draws::FlipLuckyCard request;
  request.set_index(card + 1);
  send(request);
}
void send_msg_2_160() { send(draws::ClaimLuckyFlips()); }

void send_msg_2_181() { send(draws::QueryWishingTree()); }
void send_msg_2_182(bool ten) {
  draws::Pray request;
  request.set_bten(ten);
  send(request);
}

// The place goes out from 0, as it is, unlike a lucky card's; GoldenEggs::Tier::smashed counts
// from 1.
void send_msg_2_124(int tier, int place) {
  draws::SmashEgg request;
  request.set_tier(tier);
  request.set_place(place);
  send(request);
}
void send_msg_2_126(int tier) {
  draws::ClaimEgg request;
  request.set_tier(tier);
  send(request);
}
