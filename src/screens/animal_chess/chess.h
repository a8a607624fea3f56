// The pop-ups of animal chess, and its requests to the operator's statistics service.
#pragma once
#include <functional>
#include <vector>

#include "base/record.h"
#include "engine/ref.h"

NodeRef UI_Activity_DouShou_Rank(std::vector<Record> players);
NodeRef UI_Activity_DouShou_Exchange();
NodeRef UI_Activity_DouShou_ShowReward(int pool);

void askForChessRanking(std::function<void(std::vector<Record> players)>);
// Asks how many pieces all players of the server have turned.
void askForServerPlays(std::function<void(int plays)>);
// Returns the share of the bar that so many turned pieces fill, from 0 to 1. Each pool takes a fifth, whatever number opens it.
float shareOfPlays(int plays);
inline constexpr int poolOpensAt[] = {0, 4888, 9888, 15888, 28888};
