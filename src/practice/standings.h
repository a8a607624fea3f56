// The rankings that activities pay prizes for, with the hero in his place.
#pragma once
#include "proto/ranking.pb.h"

class Player;

// As ActivityRankRequest counts them. A hero below the least value has no place.
ranking::ActivityRank standingsOf(Player&, int kind, int least = 0);
