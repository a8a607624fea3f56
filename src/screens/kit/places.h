// A choice between the places of a feature, such as the positions of equipment. Each has a picture and a level.
//   Places places{*this, 10, 8, [this](int place) { choose(place); }};
//   places.draw(3, {.item = worn, .name = "戒指", .level = "+12", .dot = canGrow(3)});
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "state/items.h"

class Widgets;

std::string pictureOfPosition(int position);  // of equipment, 0 to 7

struct PlaceLook {
  std::optional<ItemRecord> item;  // shown in the place; without one, `picture` is
  std::string picture;
  std::string name, level;   // a place without a name is hidden, since an operator's table may have fewer
  std::string_view frame;    // a picture around the item
  std::string_view belongs;  // the picture of what belongs into an empty place
  bool dot = false, grey = false, locked = false;
};

class Places {
 public:
  // Builds the places in a row, column, grid or node of the page. `chosen` is called when the player taps another place; if it
  // returns false, the choice doesn't change. `again` is called by a tap on the place that is chosen already.
  Places(const Widgets& page, Tag host, int count, std::function<bool(int place)> chosen, std::function<void()> again = {});
  void draw(int place, const PlaceLook&) const;
  // Lets the mark of the chosen place blink. It is this picture of the operator's, if it exists.
  void markWith(const std::string& picture) const;
  void choose(int place);  // without calling `chosen`; -1: none
  // Moves a cell to another position, in the host's coordinates.
  void put(int place, Vec2 middle) const;
  Node& cell(int place) const;
  int chosen() const { return current; }

 private:
  std::vector<std::unique_ptr<Widgets>> cells;
  std::function<bool(int)> tapped;
  std::function<void()> again;
  int current = 0;
};
