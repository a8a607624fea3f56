/*
 * Fills the records of the demon hall and of the soul beasts from the server's messages.
 * demonHallChanged follows news of the hall, but the soul beasts' record changes without an event.
 */
#include "state/demon_hall.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/events.pb.h"
#include "state/timed_events.h"

namespace {

const OnRecord<events::DemonHall> told{[](const events::DemonHall& told, const events::DemonHall& news) {
  PandaemoniumInfo->isOpen = told.isopen();
  PandaemoniumInfo->mapgateid = told.mapgateid();
  PandaemoniumInfo->energyToday = told.energy();
  // Killers are entered one by one, so a boss that `news` doesn't mention keeps the killer already
  // recorded.
  for (const events::DemonHall::Killer& killer : news.bossfbinfo())
    PandaemoniumInfo->killers[killer.monsterid()] = asc2utf(killer.playername());
  demonHallChanged();
}};

const OnRecord<events::SoulBeastStay> stayTold{
    [](const events::SoulBeastStay& told) { *soulBeastStay = {told.since(), told.ingots()}; }};

}  // namespace

void send_msg_21_26() { send(events::QueryDemonHall()); }

std::string demonHallRules() { return mydb_huodong_tbl[OA_WANMOPALACE]["规则介绍"]; }
