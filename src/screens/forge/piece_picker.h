// Lets the player choose pieces from the bag.
#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "engine/ref.h"
#include "state/items.h"

struct PieceChoice {
  std::function<Items()> offer;             // called again whenever the bag changes
  std::vector<std::int64_t> chosen, taken;  // `taken` pieces are used elsewhere on the page
  int most = 1;                             // with 1, a new choice replaces the old one
  int slots = 1;                            // with `most` 1: the number of slots on the page
  std::function<void(std::vector<std::int64_t>)> done;

  // With groups, the picker shows one at a time, and only pieces of that group can be chosen.
  struct Group {
    std::string_view name, counted;  // `counted` is the caption of the number of chosen pieces, such as "已选装备:"
    int id;
  };
  std::vector<Group> groups = {};
  int (*groupOf)(const ItemRecord&) = nullptr;
};
NodeRef choosePieces(PieceChoice);  // returns nothing if a picker is open already
void closePiecePicker();
