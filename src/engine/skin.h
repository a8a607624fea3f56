// The client's own looks, for what the operator's art doesn't show. See res/skin/skin.xml.
#pragma once
#include <string>
#include <string_view>

#include "engine/painter.h"
#include "engine/picture.h"

// A picture whose corners keep their size when it is stretched.
struct Piece {
  const Picture* picture = nullptr;
  Painter::Insets insets;
};
const Piece* skinPiece(std::string_view name);

// How a kind of text looks: "title", "caption", "body" and so on.
struct TextLook {
  int font = 1;
  float size = 22;
  Colour colour;
};
const TextLook& textLook(std::string_view name);

// What is drawn where a picture of the operator's is missing.
struct StandIn {
  const Piece* piece = nullptr;
  const Picture* picture = nullptr;
  std::string text;  // on top of it
  std::string name;  // below it, as the operator's icons bear theirs
  Colour colour;
};
const StandIn* standInFor(std::string_view path);
