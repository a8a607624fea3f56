/*
 * Takes what the server tells of the endless abyss into abyss and abyssFight, raises the events
 * for it and sends the hero's requests.
 */
#include "state/abyss.h"

#include <algorithm>

#include "base/messages.h"
#include "base/server_clock.h"
#include "proto/abyss.pb.h"
#include "state/amounts.h"
#include "world/roles.h"

namespace {

// Fields left out of the message keep their old values, and a reference time of 0 counts as left
// out.
const On<abyss_floors::Progress> progressTold{[](const abyss_floors::Progress& told) {
  if (told.has_cleared()) abyss->cleared = countOf(told.cleared());
  if (told.has_prizefloor()) abyss->prizeFloor = told.prizefloor();
  if (told.referencetime()) abyss->referenceTime = momentTold(told.referencetime());
  abyssChanged();
}};

// The time left becomes a moment: 60 seconds left at run time 100 end at 160.
const On<abyss_floors::Fight> fightTold{[](const abyss_floors::Fight& told) {
  *abyssFight = {told.floor(), told.damage(), runTime() + told.timeleft()};
  abyssFightChanged();
}};

const On<abyss_floors::Won> wonTold{[](const abyss_floors::Won& told) { abyssFloorWon(told.floor(), told.intime()); }};

template <class Request>
void ask(int floor) {
  Request request;
  request.set_floor(floor);
  send(request);
}

}  // namespace

// Servers that opened before that day only have the first seven floors.
int abyssFloors() {
  constexpr std::int64_t firstWithAll = 1'494'950'400;
  constexpr int atFirst = 7;
  return g_getServerOpenTime() >= firstWithAll ? static_cast<int>(mydb_wujinshengyuan_tbl.size()) : atFirst;
}

Cell abyssCell(int floor, std::string_view column) {
  // Clamping keeps the index in range: job 1 reads the column with "_法", and a job above 2 the one
  // with "_道".
  constexpr const char* classes[] = {"_战", "_法", "_道"};
  return mydb_wujinshengyuan_tbl[floor][std::string(column) + classes[std::clamp(PlayerPool.getHero()->job, 0, 2)]];
}

void SendMsg_2_60(int floor) { ask<abyss_floors::Challenge>(floor); }
void SendMsg_2_63() { send(abyss_floors::ProgressRequest()); }
void SendMsg_2_64(int floor) { ask<abyss_floors::Claim>(floor); }
