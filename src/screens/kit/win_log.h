// Who has won what in a draw, one line each. With every new one the last are in view; else it stays where it is read.
//   showWins(list(8), dragonTiger->log.all, "通过寻宝获得");
#pragma once
#include "base/widgets.h"
#include "state/wins.h"

void showWins(ListView, const std::vector<Win>&, std::string_view how,
              const char* datePattern = "%Y年%m月%d日");
void showLog(ListView, std::string_view lines);  // the same with lines of another kind
