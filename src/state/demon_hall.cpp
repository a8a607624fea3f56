#include "state/demon_hall.h"

#include <algorithm>
#include <vector>

#include "base/messages.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "proto/events.pb.h"
#include "state/timed_events.h"

namespace {

const OnRecord<events::DemonHall> told{[](const events::DemonHall& told, const events::DemonHall& news) {
  PandaemoniumInfo->isOpen = told.isopen();
  PandaemoniumInfo->mapgateid = told.mapgateid();
  PandaemoniumInfo->energyToday = told.energy();
  for (const events::DemonHall::Killer& killer : news.bossfbinfo())
    PandaemoniumInfo->killers[killer.monsterid()] = asc2utf(killer.playername());
  demonHallChanged();
}};

const OnRecord<events::SoulBeastStay> stayTold{
    [](const events::SoulBeastStay& told) { *soulBeastStay = {told.since(), told.ingots()}; }};

std::vector<OpeningHours> hours() {
  std::vector<OpeningHours> all;
  for (const Cell window : Split(mydb_huodong_tbl[OA_WANMOPALACE]["活动时间|times"], "|"))
    if (const Pieces times = Split(window, "/"); times.size() == 2) all.push_back({times[0], times[1]});
  std::ranges::sort(all, {}, &OpeningHours::from);
  return all;
}

}  // namespace

void send_msg_21_26() { send(events::QueryDemonHall()); }

OpeningHours presentDemonHours() {
  const double now = server.ofDay();
  for (const OpeningHours& window : hours())
    if (window.from <= now && now < window.to) return window;
  return {};
}
OpeningHours nextDemonHours() {
  const std::vector<OpeningHours> all = hours();
  for (const OpeningHours& window : all)
    if (window.from > server.ofDay()) return window;
  return all.empty() ? OpeningHours() : all.front();
}
std::string demonHallRules() { return mydb_huodong_tbl[OA_WANMOPALACE]["规则介绍"]; }
