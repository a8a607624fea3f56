// Where the hero stands and whether he is safe there, the time, and how long the device will last.
#pragma once
#include <optional>

#include "base/map.h"
#include "base/widgets.h"

class MapBox {
 public:
  explicit MapBox(const Widgets& bar);
  void followHero();
  void tellTime() const;
  void tellCharge(const std::string& device) const;  // as the platform describes it

 private:
  const Widgets& bar;
  int map = 0;
  MapCell cell;
  std::optional<bool> stoodSafe;
};
