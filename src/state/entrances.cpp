/*
 * Sends the requests that take the hero into or out of dungeons and events, and answers which of
 * them can be swept. The server's Sweeps message fills `sweeps`, which is keyed by its own dungeon
 * numbers. sweepOf() starts from the event table's number, converts it with Act_Day_Type() and
 * reads that record. maySweep() checks the general conditions apart from these records, so a
 * caller needs both answers.
 */
#include "state/entrances.h"

#include "base/globals.h"
#include "base/messages.h"
#include "base/server_clock.h"
#include "proto/dragon_ridge.pb.h"
#include "proto/dungeons.pb.h"
#include "proto/events.pb.h"
#include "proto/fight.pb.h"
#include "proto/logic.pb.h"
#include "state/streak.h"
#include "state/timed_events.h"
#include "world/roles.h"

namespace {

// Pairs the event table's number with the server's. A daily dungeon without an entry here has no
// sweep record in sweepOf().
constexpr std::pair<int, DayInsType> dailyDungeons[] = {{OA_NeiGong, DTT_NEIGONG}, {OA_DouHun, DTT_SOUL}, {OA_Exp, DTT_EXP},
                                                        {OA_WingIns, DTT_WING},    {OA_GEM, DTT_GEM},     {OA_GoldFB, DTT_GOLD},
                                                        {OA_COMPANY, DTT_COMPANY}};

const OnRecord<dungeons::Sweeps> told{[](const dungeons::Sweeps& told) {
  // Replaces the records of the kinds that are told; the others stay.
  for (const auto& sweep : told.sweeps()) (*sweeps)[sweep.dailykind()] = {sweep.can(), sweep.left()};
}};

}  // namespace

std::optional<DayInsType> Act_Day_Type(int kind) {
  for (const auto& [event, dungeon] : dailyDungeons)
    if (event == kind) return dungeon;
  return {};
}

std::optional<SweepRecord> getCanSweepData(int dailyKind) {
  // Uses find() because [] would add an empty record, and a kind not told yet would then look like
  // one without sweeps.
  const auto sweep = sweeps->find(dailyKind);
  return sweep == sweeps->end() ? std::nullopt : std::optional(sweep->second);
}
bool maySweep() {
  return PlayerPool.getHero()->VIPLevel >= globalValue(Global::vipToSweep) &&
         g_getOpenServerDays() >= globalValue(Global::serverDayToSweep);
}
std::optional<SweepRecord> sweepOf(int kind) {
  // The streak dungeon isn't among the daily ones, so it must be handled before the conversion,
  // which would give nothing.
  if (kind == OA_InsKillSerial) return streakRun->sweep;
  const std::optional<DayInsType> dungeon = Act_Day_Type(kind);
  return dungeon ? getCanSweepData(*dungeon) : std::nullopt;
}

void send_msg_20_101(int dailyKind, bool sweep) {
  dungeons::DailyDungeon dungeon;
  dungeon.set_dailykind(dailyKind);
  dungeon.set_sweep(sweep);
  send(dungeon);
}
void send_msg_20_32(bool sweep) {
  dungeons::StreakDungeon dungeon;
  dungeon.set_sweep(sweep);
  send(dungeon);
}
void send_msg_2_134(int type) {
  logic::EnterCrossServerEvent enter;
  enter.set_type(type);
  send(enter);
}
void send_msg_2_135(int type) {
  logic::LeaveCrossServerEvent leave;
  leave.set_type(type);
  send(leave);
}
void send_msg_7_19(int from) {
  fight::EnterServerSiege enter;
  enter.set_from(from);
  send(enter);
}
void send_msg_stWMPEnter(int map, int optype) {
  events::stWMPEnter enter;
  enter.set_mapid(map);
  enter.set_optype(optype);
  send(enter);
}
void send_msg_31_32(int to) {
  ridge::PassGate pass;
  pass.set_to(to);
  send(pass);
}
void send_msg_31_33(int floor) {
  ridge::EnterSecretRealm enter;
  enter.set_floor(floor);
  send(enter);
}
void send_msg_stQueryFlyMove(int gate) {
  constexpr int forTicket = 3;
  logic::stQueryFlyMove pass;
  // The gate is the only part that varies; the type is fixed to the one for a ticket.
  pass.set_parmvalue(gate);
  pass.set_flytype(forTicket);
  send(pass);
}
void send_msg_stQueryDDLEnter(int floor, bool leave) {
  logic::QueryDreamLand query;
  query.set_floor(floor);
  // The floor is sent for leaving as well as for entering.
  query.set_leave(leave);
  send(query);
}
