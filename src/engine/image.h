// A picture in the node's size. Buttons are images that take touches.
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

  // Shows a picture by its path. If the operator's file is missing, our own replaces it; if there is none either, the piece of
  // the skin that was last set by wear().
  void show(std::string_view path);
  void wear(std::string_view piece);  // of the skin
  void clear();                       // shows nothing
  const std::string& path() const { return shownPath; }
  void fitPicture();  // resizes the node to the picture

  // An operator's picture keeps its proportions in its place, since it may contain words or a figure. It fills the place if it is
  // the ground for something else, or if our own replacement is a frame without words, such as a tab.
  void setGround() { isGround = true; }

  // Shows only a part of the picture, without scaling it. For bars that fill.
  void showPart(Rect own);
  void showLeft(float width) { showPart({0, 0, width, size().height}); }

  void draw(Painter&) const override;
  Held<Node> clone() const override;

 private:
  void write(const std::string& text, const TextLook&);

  bool isGround = false, keepsShape = false;
  std::string shownPath;
  const Picture* picture = nullptr;
  const Piece *piece = nullptr, *worn = nullptr;
  Held<Label> words;  // the caption of a stand-in
  float nameHeight = 0;
  std::optional<Rect> part;
};

// A rectangle of one colour.
class Fill : public Node {
 public:
  explicit Fill(Colour colour = {0, 0, 0, 255}) { setTint(colour); }
  void draw(Painter&) const override;
  Held<Node> clone() const override;
};
