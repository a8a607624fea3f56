// The rankings for which activities pay prizes, with the hero's place.
#pragma once
#include "practice/editions.h"
#include "proto/ranking.pb.h"

// `kind` is the same as in ActivityRankRequest. A hero whose value is below `least` has no place. What players pay or do counts from
// the day `since` on.
ranking::ActivityRank standingsOf(Player&, int kind, int since, int least = 1);
inline ranking::ActivityRank standingsOf(Player& player, int kind) {
  return standingsOf(player, kind, editionOf(player.character).begins);
}
// The ranking of an activity, in which the hero only has a place if he has reached what its page asks for.
ranking::ActivityRank standingsIn(Player&, int activity, int since);

// The hero's place in a contest between the players of all servers, and the ingots that count for it.
struct PlaceInContest {
  int place = 0;  // 0: none
  int ingots = 0;
};
PlaceInContest placeInContest(PracticeCharacter&, int pageType, int since);

// Some types of activities take turns: each edition brings the next one. `begins` is the first day of an edition.
bool isItsTurn(int pageType, PracticeCharacter&, int begins);
