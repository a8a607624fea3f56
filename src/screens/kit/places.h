// Places of a feature to choose from, such as the positions of equipment: a picture each, with its level.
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

struct PlaceLook {
  std::optional<ItemRecord> item;  // shown in the place; else its picture
  std::string picture;
  std::string name, level;  // a table may have fewer places: one without a name isn't shown
  std::string_view mark;     // a small picture in its corner
  std::string_view belongs;  // what an empty place waits for
  bool dot = false, grey = false;
};

class Places {
 public:
  // Fills a row, column, grid or node of the page. Tells of a tap on any but the chosen one; an answer of
  // false leaves the choice as it was. A tap on the chosen one may mean something of its own.
  Places(const Widgets& page, Tag host, int count, std::function<bool(int place)> chosen,
         std::function<void()> again = {});
  void draw(int place, const PlaceLook&) const;
  void markWith(const std::string& picture) const;  // the chosen one; the operator's, where he has drawn it
  void choose(int place);  // tells nobody; -1 none
  // Away from its place in the flow: the middle of the cell, in the flow's coordinates.
  void put(int place, Vec2 middle) const;
  Node& cell(int place) const;
  int chosen() const { return current; }

 private:
  std::vector<std::unique_ptr<Widgets>> cells;
  std::function<bool(int)> tapped;
  std::function<void()> again;
  int current = 0;
};
