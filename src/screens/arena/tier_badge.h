// Shows a tier of the ladder as a medal with stars. For the highest tier it shows the number of stars instead.
#pragma once
#include <string>

#include "base/widgets.h"

class TierBadge : public Widgets {
 public:
  TierBadge();
  void draw(int row) const;        // `row` of the ladder
  void lightStars(int row) const;  // leaves the medal as it is
  void rise(int from, int to);     // animates the change to another star or tier

 private:
  void flashStar(int row) const;
};

std::string tierName(int row);                    // "大侠-3星"
std::string pointsProgress(int row, int points);  // "508/540"
