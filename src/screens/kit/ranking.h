// Rankings in panels beside the world, with the hero's own line below.
#pragma once
#include <string>
#include <vector>

#include "base/widgets.h"

struct Ranked {
  std::string name;  // for display
  double value = 0;
  std::string_view colour = {};  // of the name; empty: that of the layout
  bool isExact = false;          // shows large values with all digits
};
void showRanked(ListView rows, std::vector<Ranked>);  // shows them in the given order

struct ShortRanking {
  std::vector<Ranked> all;  // the order doesn't matter
  Ranked own{"我的排名信息"};
  bool known = false;  // false: no answer yet, so the places are shown without names
};

struct RankingForm {
  Tag rows, place, name, value;  // the list, and the labels of the hero's line
};
void showRanking(const Widgets&, const RankingForm&, ShortRanking);
