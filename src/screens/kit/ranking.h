// Rankings beside the world, with the hero's own line below them.
#pragma once
#include <string>
#include <vector>

#include "base/widgets.h"

struct Ranked {
  std::string name;  // as shown
  double value = 0;
  std::string_view colour = {};  // of the name; else as the row has it
  bool isExact = false;          // a large value is shown to its last digit
};
void showRanked(ListView rows, std::vector<Ranked>);  // in this order

struct ShortRanking {
  std::vector<Ranked> all;  // in any order
  Ranked own{"我的排名信息"};
  bool known = false;  // until then the places wait for names
};

struct RankingForm {
  Tag rows, place, name, value;  // the list, and the hero's line
};
void showRanking(const Widgets&, const RankingForm&, ShortRanking);
