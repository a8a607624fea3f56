// Lists who has won what in a draw. The list scrolls to the end when a line is added, and otherwise stays where the player reads.
//   showWins(list(8), dragonTiger->log.all, "通过寻宝获得");
#pragma once
#include "base/widgets.h"
#include "state/wins.h"

void showWins(ListView, const std::vector<Win>&, std::string_view how, const char* datePattern = "%Y年%m月%d日");
void showLog(ListView, std::string_view lines);  // the same for any lines
