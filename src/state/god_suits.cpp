/*
 * Mirrors the hero's suit bag as the server tells it, and sends the requests that change it. A
 * message with suits replaces the bag, sets the worn suit's row in the shared growth levels,
 * sorts, raises suitsForged and then reports the gains. The requests leave this state as it is
 * until a message changes it.
 */
#include "state/god_suits.h"

#include <algorithm>
#include <map>
#include <utility>

#include "base/messages.h"
#include "base/screen_stack.h"
#include "proto/equipment.pb.h"
#include "state/gains.h"
#include "state/known_rows.h"

namespace {

const Table mydb_suit_tbl{"suit"};
const TableIndex suit_tbl_index{mydb_suit_tbl, {"道具ID", "套装等级"}};

template <class Request>
void askAbout(int place) {
  Request request;
  request.set_index(place);
  send(request);
}

PerLogin<bool> known;  // the first message tells what the hero already owns, which is no gain

const On<equipment::GodSuits> told{[](const equipment::GodSuits& told) {
  PushMsg(told.errorcode());
  if (told.errorcode() && !told.suits_size()) return suitsForged(told.errorcode());  // all is as before
  const bool first = !std::exchange(*known, true);
  std::map<int, std::int64_t> changes;
  // Each suit held before counts -1 and each suit told counts +1, so the difference remains: two
  // of a kind before and three now give -2 + 3 = 1. This has to run before the list is cleared.
  for (const GodSuit& suit : *godSuits) --changes[suit._baseId];
  godSuits->clear();
  *wornSuit = told.worn();
  // For suitWorn the level is the key of a table row. The 0 stays if none of the suits told has
  // the worn place.
  int& row = levelsOf(suitWorn.rules.function)[0] = 0;
  for (const equipment::GodSuits::Suit& suit : told.suits()) {
    const int level = knownLevel("suit", suit.level(), [&](int reached) { return suitRow(suit.baseid(), reached); });
    godSuits->push_back({suit.baseid(), level, suit.exp(), suit.index(), suit.stype()});
    ++changes[suit.baseid()];
    if (suit.index() == *wornSuit) row = suitRow(suit.baseid(), level).key();
  }
  std::ranges::stable_sort(*godSuits, std::greater(),
                           [](const GodSuit& suit) { return std::pair(int(suitRow(suit._baseId)["套装品质"]), suit._level); });
  suitsForged(told.errorcode());
  if (!first) tellItemCounts(changes);
}};

}  // namespace

const Growing suitWorn{{.function = features::godSuits,
                        .row = [](int, int row) { return mydb_suit_tbl[row]; },
                        .gives = classAttributes,
                        .costs = [](const TableRow&) { return std::vector<Cost>(); }}};

TableRow suitRow(int baseId, int level) { return suit_tbl_index(baseId, level); }

// The price of a step stands in the row of the level where it starts. With prices of 100 and 200
// at levels 1 and 2, 250 experience leads from level 1 to 2, and the other 150 are dropped. The
// highest level has no next row, which ends the loop.
int GetFinalLevelByExpUp(int baseId, int level, int exp) {
  while (suitRow(baseId, level + 1) && exp >= suitRow(baseId, level)["升级经验"]) {
    exp -= int(suitRow(baseId, level)["升级经验"]);
    ++level;
  }
  return level;
}

Sent send_msg_3_106(int product, const GodSuit& one, const GodSuit& other) {
  equipment::ForgeSuits forge;
  forge.set_product(product);
  for (const GodSuit* suit : {&one, &other}) {
    equipment::ForgeSuits::Material& material = *forge.add_materials();
    material.set_useitemid(suit->_baseId);
    material.set_useitemindex(suit->_index);
    material.set_useitemstype(suit->_sType);
  }
  return send(forge);
}

bool isMereExperience(const GodSuit& suit) { return suitRow(suit._baseId)["是否经验道具"] != 0; }
int priceOfNextLevel(const GodSuit& suit) {
  return suitRow(suit._baseId, suit._level + 1) ? int(suitRow(suit._baseId, suit._level)["升级经验"]) : 0;
}

void wearSuit(int place) { askAbout<equipment::WearSuit>(place); }
void raiseSuit(int place) { askAbout<equipment::RaiseSuit>(place); }

void send_msg_3_84(const GodSuit& suit) {
  equipment::DestroySuit destroy;
  destroy.set_baseid(suit._baseId);
  destroy.set_index(suit._index);
  send(destroy);
}
