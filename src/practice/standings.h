// The rankings for which activities pay prizes, with the hero's place.
#pragma once
#include "proto/ranking.pb.h"

class Player;

// `kind` is the same as in ActivityRankRequest. A hero whose value is below `least` has no place.
ranking::ActivityRank standingsOf(Player&, int kind, int least = 0);
