/*
 * Keeps the escort state as the server reports it. A full report replaces that state and then
 * raises escortsChanged, while news only shows a message. The requests below change nothing here
 * themselves.
 */
#include "state/escort.h"

#include <algorithm>

#include "base/messages.h"
#include "base/screen_stack.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "proto/quests.pb.h"
#include "world/roles.h"

namespace {

const On<quest::Escorts> told{[](const quest::Escorts& told) {
  *escorts = {told.escortsleft(), told.interceptionsleft(), told.helpsleft(),
              mydb_yunbiao_tbl.has(told.quality()) ? told.quality() : 1, told.helper()};
  // The assignment above has emptied the list, so carts that the server no longer reports
  // disappear.
  for (const auto& cart : told.carts())
    escorts->carts.push_back({cart.dwonlyid(), asc2utf(cart.szname()), mydb_yunbiao_tbl.has(cart.quality()) ? cart.quality() : 1,
                              cart.leftat(), cart.arrivesat()});
  escortsChanged();
}};

const On<quest::EscortNews> news{[](const quest::EscortNews& told) {
  constexpr const char* texts[] = {
      "镖车已安全送达，奖励已放入背包", "好友答应与您同行护送",   "好友正忙，无法与您同行", "护送好友有功，获得了谢礼",
      "拦截成功，获得了部分货物",       "镖车护卫森严，拦截失败", "镖车品质提升了",         "这次刷新，品质没有变化"};
  // News counts from 1: 4 shows texts[3], while 0 or 9 shows nothing.
  if (told.news() > 0 && told.news() <= std::ssize(texts)) PushMsg(texts[told.news() - 1]);
}};

void send(std::int64_t onlyId, auto request) {
  request.set_dwonlyid(onlyId);
  ::send(request);
}

}  // namespace

// The divisor is at least 1, so equal times can't divide by zero. A cart that leaves at 100 and
// arrives at 300 is at 0.25 when the clock shows 150.
double EscortCart::progress() const { return std::clamp((server.clock() - leftAt) / std::max(arrivesAt - leftAt, 1.), 0., 1.); }
bool Escorts::isOnItsWay() const {
  return std::ranges::find(carts, PlayerPool.getHero()->dwOnlyID, &EscortCart::dwOnlyID) != carts.end();
}

void refreshCart() { ::send(quest::RefreshCart()); }
void startEscort() { ::send(quest::StartEscort()); }
void inviteToEscort(std::int64_t onlyId) { send(onlyId, quest::InviteToEscort()); }
void meetCart(std::int64_t onlyId) { send(onlyId, quest::MeetCart()); }
