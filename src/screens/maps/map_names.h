// Names on a painted map: none lies on another one or beyond the edges.
#pragma once
#include <string>
#include <vector>

#include "engine/node.h"

class MapNames {
 public:
  explicit MapNames(Size map) : map(map) {}
  void keepFree(Rect room) { taken.push_back(room); }
  // Beside a mark with its middle here, on the first side with room for it. Without any the mark has to do.
  Rect write(Node& layer, Vec2 mark, float markSize, const std::string& markup);  // where it stands

 private:
  bool isFree(const Rect&) const;
  Size map;
  std::vector<Rect> taken;
};
