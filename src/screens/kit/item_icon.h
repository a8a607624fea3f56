// An item as a picture in a slot, on the ground of its quality. A tap tells what there is to know about it.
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
  void setItemData(int baseId, std::optional<double> count = {});  // of the tables
  void setItemDataByCItem(const ItemRecord &);                     // with its count, if there are several
  void setNumber(std::string_view markup = {});                    // in place of the count: "3/5", "+7" or nothing
  void setStars(std::string_view picture);                        // at its upper right corner
  void setFightValueUpOrDownIcon();  // whether it is stronger than what is worn in its place

 private:
  void tell() const;

  ItemRecord item;
  Image *picture, *frame, *arrow;
  Label *letter[2], *number;
};

// The icon in the middle of a slot, which has no other one.
CItemIcon &iconIn(NodeRef slot, float scale = 1);
