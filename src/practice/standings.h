// The rankings that activities pay prizes for, with the hero in his place.
#pragma once
#include "proto/ranking.pb.h"

class Player;

// As ActivityRankRequest counts them. With less than the least value the hero has no place.
ranking::ActivityRank standingsOf(Player&, int kind, int least = 0);
