// The rankings that activities pay prizes for, with the hero in his place.
#pragma once
#include "proto/ranking.pb.h"

class Player;

ranking::ActivityRank standingsOf(Player&, int kind);  // as ActivityRankRequest counts them
