// Lets the player choose pieces out of his bag.
#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "engine/ref.h"
#include "state/items.h"

struct PieceChoice {
  std::function<Items()> offer;             // asked anew whenever the bag changes
  std::vector<std::int64_t> chosen, taken;  // taken ones serve elsewhere already
  int most = 1;                             // another one takes the place of a single one
  int slots = 1;                            // for single ones: how many there are to fill
  std::function<void(std::vector<std::int64_t>)> done;

  // With groups, the player looks through one at a time, and what he has chosen is of that one.
  struct Group {
    std::string_view name, counted;  // "已选装备:" stands before how many are chosen
    int id;
  };
  std::vector<Group> groups = {};
  int (*groupOf)(const ItemRecord&) = nullptr;
};
NodeRef choosePieces(PieceChoice);  // nothing while one is open
void closePiecePicker();
