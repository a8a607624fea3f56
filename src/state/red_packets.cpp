/*
 * Keeps the queue of red packets that wait to be opened, and passes the server's answers about
 * them on as events. A notice enters through wait() and leaves when it is fetched or its lifetime
 * ends; putBack() returns it. The queue stays sorted by time, so that dropOld() need look only at
 * its front.
 */
#include "state/red_packets.h"

#include <algorithm>

#include "base/messages.h"
#include "base/text.h"
#include "proto/activities.pb.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

constexpr double lifetime = 20;  // seconds

PacketPlayer read(const activities::PacketPlayer& told) { return {asc2utf(told.username()), told.job(), told.sex()}; }

PerSignIn<Timer> expiry;
// Stops at the first packet that is still young enough. With packets from 100 and 110, at run time
// 121 the first has waited 21 seconds and goes, the second only 11 and stays.
void dropOld() {
  std::deque<RedPacketNotice>& waiting = *waitRedPacketList;
  const std::size_t before = waiting.size();
  while (!waiting.empty() && runTime() - waiting.front().time >= lifetime) waiting.pop_front();
  if (waiting.size() != before) redPacketsChanged();
}

void wait(const RedPacketNotice& notice) {
  // A packet that is put back keeps its old time, so it returns ahead of newer ones; among equal
  // times it goes last.
  const auto later = std::ranges::upper_bound(*waitRedPacketList, notice.time, {}, &RedPacketNotice::time);
  waitRedPacketList->insert(later, notice);
  *expiry = every(0.5, dropOld);
  redPacketsChanged();
}

const On<activities::RedPacketNotice> noticed{[](const activities::RedPacketNotice& told) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();  // at a login, packets may be told before the hero
  // Clan 0 means that the packet isn't limited to a clan. While the hero is unknown, clan packets
  // are let in too.
  if (told.clanid() && hero && told.clanid() != hero->ClanID) return;
  if (std::ranges::count(*waitRedPacketList, told.onlyid(), &RedPacketNotice::onlyid)) return;  // told again
  wait({told.onlyid(), read(told.sender()), runTime()});
}};

const On<activities::RedPacketOpenResult> opened{[](const activities::RedPacketOpenResult& told) {
  redPacketOpened({told.onlyid(), read(told.masterinfo()), told.errorid(), told.value()});
}};

const On<activities::RedPacketOpenLog> logTold{[](const activities::RedPacketOpenLog& told) {
  RedPacketOpenLog log{read(told.masterinfo()), told.value(), told.number(), {}};
  for (const auto& claim : told.log()) log.log.push_back({read(claim.ownerinfo()), claim.value()});
  redPacketLogTold(log);
}};

}  // namespace

std::optional<RedPacketNotice> getTheFirstRedPacket() {
  if (waitRedPacketList->empty()) return {};
  const RedPacketNotice oldest = waitRedPacketList->front();
  waitRedPacketList->pop_front();
  redPacketsChanged();
  return oldest;
}

void putBack(const RedPacketNotice& notice) {
  // A packet ages while it is out of the list, so it may be due already; dropOld() then removes it
  // without waiting for the timer.
  wait(notice);
  dropOld();
}

Sent Send_Msg_28_21(std::int64_t onlyid) {
  activities::OpenRedPacket request;
  request.set_onlyid(onlyid);
  return send(request);
}
void send_msg_28_23(std::int64_t onlyid) {
  activities::stQueryRedenvelopeOpenLog request;
  request.set_onlyid(static_cast<std::uint64_t>(onlyid));
  send(request);
}
