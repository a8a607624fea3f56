// A tier of the ladder as a medal with its stars. The highest tier counts them.
#pragma once
#include <string>

#include "base/widgets.h"

class TierBadge : public Widgets {
 public:
  TierBadge();
  void draw(int row) const;        // of the ladder
  void lightStars(int row) const;  // the medal stays as it is
  void rise(int from, int to);     // the hero has gained a star, or a tier: the medal changes before his eyes

 private:
  void flashStar(int row) const;
};

std::string tierName(int row);                    // "大侠-3星"
std::string pointsProgress(int row, int points);  // "508/540"
