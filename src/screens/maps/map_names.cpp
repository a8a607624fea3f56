/*
 * Tries twelve positions around a mark, first above and below, then beside it, then shifted and
 * diagonal. Each written name joins `taken`, so earlier names win the room.
 */
#include "screens/maps/map_names.h"

#include <algorithm>

#include "engine/label.h"

Rect MapNames::write(Node& layer, Vec2 mark, float markSize, const std::string& markup) {
  const Held<Label> name = make<Label>();
  name->write(markup);
  const Size text = name->textSize();
  const float away = markSize / 2 + 1, across = away + text.width / 2, up = away + text.height / 2;
  // For a mark of 10 and a text 60 wide, `away` is 6 and `half` 24, so the name begins 6 left of
  // the mark's middle.
  const float half = text.width / 2 - away;  // for names that begin or end above or below the mark
  const Vec2 sides[] = {{0, up},     {0, -up},     {across, 0},  {-across, 0},  {half, up},    {-half, up},
                        {half, -up}, {-half, -up}, {across, up}, {-across, up}, {across, -up}, {-across, -up}};
  for (const Vec2 side : sides) {
    const Vec2 middle = mark + side;
    const Rect room{middle.x - text.width / 2, middle.y - text.height / 2, text.width, text.height};
    if (!isFree(room)) continue;
    taken.push_back(room);
    name->setPosition(room.x, room.top());
    layer.add(name);
    return room;
  }
  return {};
}

bool MapNames::isFree(const Rect& room) const {
  if (room.x < 0 || room.y < 0 || room.right() > map.width || room.top() > map.height) return false;
  // Areas that merely touch at an edge don't count as overlapping.
  return std::ranges::none_of(taken, [&](const Rect& other) {
    return room.x < other.right() && other.x < room.right() && room.y < other.top() && other.y < room.top();
  });
}
