// A picture, stretched to the node's size. Buttons are images that take touches.
#pragma once
#include <optional>
#include <string>

#include "engine/node.h"
#include "engine/skin.h"

class Label;

class Image : public Node {
 public:
  Image();
  ~Image() override;

  // Another picture by its path. Where the operator's file is missing our own stands in for it; without one,
  // the image has the piece that it was given to wear last.
  void show(std::string_view path);
  void wear(std::string_view piece);  // of the skin
  void clear();                       // an empty place
  const std::string& path() const { return shownPath; }
  void fitPicture();  // takes the picture's own size

  // Shows only a part of itself, never squeezed: how bars fill.
  void showPart(Rect own);
  void showLeft(float width) { showPart({0, 0, width, size().height}); }

  void draw(Painter&) const override;
  Held<Node> clone() const override;

 private:
  void write(const std::string& text, const TextLook&);

  std::string shownPath;
  const Picture* picture = nullptr;
  const Piece *piece = nullptr, *worn = nullptr;
  Held<Label> words;  // on a stand-in, or below it
  float nameHeight = 0;
  std::optional<Rect> part;
};

// A plain area of one colour.
class Fill : public Node {
 public:
  explicit Fill(Colour colour = {0, 0, 0, 255}) { setTint(colour); }
  void draw(Painter&) const override;
  Held<Node> clone() const override;
};
