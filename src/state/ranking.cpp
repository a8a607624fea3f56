/*
 * Stores the rankings that the server tells and announces each with rankingChanged. A request only
 * sends; its answer reaches the lists later, through the handler.
 */
#include "state/ranking.h"

#include <algorithm>

#include "base/messages.h"
#include "base/text.h"
#include "proto/ranking.pb.h"

namespace {

const On<ranking::RankRecord> told{[](const ranking::RankRecord& told) {
  if (told.flag() == 1) return;  // an activity's ranking, which ActivityRank tells
  // A recharge ranking leaves RankList untouched, so that its type goes on matching its players.
  if (told._type() != byRecharge) RankList->type = told._type();
  std::vector<RankedPlayer>& players = told._type() == byRecharge ? *rechargeLeaders : RankList->players;
  // An answer replaces the whole list, so one without players empties it.
  players.clear();
  for (const ranking::stHumanRankInfo& player : told.info())
    players.push_back({player.dwonlyid(), asc2utf(player.szname()), asc2utf(player.szclanname()), std::clamp(player.job(), 0, 2),
                       player.value()});
  rankingChanged();
}};

}  // namespace

Sent sendMsg_22_1(int rankType, int flag) {
  ranking::RankRequest request;
  request.set_ranktype(rankType);
  if (flag) request.set_flag(flag);
  return send(request);
}
