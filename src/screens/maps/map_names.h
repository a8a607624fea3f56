// Places names on a map, so that none covers another one or leaves the map.
#pragma once
#include <string>
#include <vector>

#include "engine/node.h"

class MapNames {
 public:
  explicit MapNames(Size map) : map(map) {}
  void keepFree(Rect room) { taken.push_back(room); }
  // Writes a name beside the mark with its middle at `mark`, on the first side with room. Without room, no name is written.
  // Returns the name's area.
  Rect write(Node& layer, Vec2 mark, float markSize, const std::string& markup);

 private:
  bool isFree(const Rect&) const;
  Size map;
  std::vector<Rect> taken;
};
