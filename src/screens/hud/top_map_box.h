// The map box: the hero's map and coordinates, whether he is in a safe zone, the time, and the charge of the device's battery.
#pragma once
#include <optional>

#include "base/widgets.h"
#include "world/map.h"

class MapBox {
 public:
  explicit MapBox(const Widgets& bar);
  void followHero();
  void tellTime() const;
  void tellCharge(const std::string& device) const;  // `device`: the platform's record about the device

 private:
  const Widgets& bar;
  int map = 0;
  MapCell cell;
  std::optional<bool> stoodSafe;
};
