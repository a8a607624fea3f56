// The pop-ups of animal chess, and what it asks the statistics service.
#pragma once
#include <functional>
#include <vector>

#include "base/record.h"
#include "engine/ref.h"

NodeRef UI_Activity_DouShou_Rank(std::vector<Record> players);
NodeRef UI_Activity_DouShou_Exchange();
NodeRef UI_Activity_DouShou_ShowReward(int pool);

void askForChessRanking(std::function<void(std::vector<Record> players)>);
// How often the whole server has played.
void askForServerPlays(std::function<void(int plays)>);
// The share of the bar that so many plays fill: a fifth for each pool that they have opened, and the way to the next.
float shareOfPlays(int plays);
inline constexpr int poolOpensAt[] = {0, 4888, 9888, 15888, 28888};
