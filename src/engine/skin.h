// The client's own graphics, used where the operator has none. See res/skin/skin.xml.
#pragma once
#include <string>
#include <string_view>

#include "engine/painter.h"
#include "engine/picture.h"

// A picture whose corners keep their size when it is stretched.
struct Piece {
  const Picture* picture = nullptr;
  Painter::Insets insets;
  std::string name;
  bool isLight = false;  // added to what is below it, so that black is transparent
};
// Whether the piece is made for places of any shape.
inline bool isFrame(const Piece& piece) {
  const auto& [left, top, right, bottom] = piece.insets;
  return left + top + right + bottom > 0;
}
const Piece* skinPiece(std::string_view name);

// The look of a kind of text, such as "title", "caption" or "body".
struct TextLook {
  int font = 1;
  float size = 22;
  Colour colour;
};
const TextLook& textLook(std::string_view name);

// Replaces a missing picture of the operator.
struct StandIn {
  const Piece* piece = nullptr;
  const Picture* picture = nullptr;
  std::string text;  // written on the picture
  std::string name;  // written below it, like the names that are part of the operator's icons
  Colour colour;
};
const StandIn* standInFor(std::string_view path);
