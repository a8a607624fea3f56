// An item's picture in a slot, on a background in the colour of its quality. A tap opens the item's window.
#pragma once
#include <optional>
#include <string_view>

#include "engine/node.h"
#include "state/items.h"

class Image;
class Label;

class CItemIcon : public Node {
 public:
  static constexpr float side = 80;

  CItemIcon();
  void setItemData(int baseId, std::optional<double> count = {});  // shows an item of the tables
  void setItemDataByCItem(const ItemRecord&);                      // shows an item that exists, with its count if above 1
  void setNumber(std::string_view markup = {});                    // replaces the count: "3/5", "+7" or nothing
  void setStars(std::string_view picture);                         // in the upper right corner
  // Shows whether the item is stronger than the one that the hero wears, or weaker.
  void setFightValueUpOrDownIcon(bool showsWeaker = true);

 private:
  void tell() const;

  ItemRecord item;
  Image *picture, *frame, *arrow;
  Label *letter[2], *number;
};

// The icon in the middle of a slot. It is created by the first call.
CItemIcon& iconIn(NodeRef slot, float scale = 1);
