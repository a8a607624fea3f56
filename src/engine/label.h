// Texts with markup (engine/markup.h).
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/markup.h"
#include "engine/node.h"

// For vertical alignment, left means the top and right the bottom.
enum class Align : std::uint8_t { left, centre, right };
// From "left", "top", "middle", "左对齐", "居中" and so on; unknown words mean left.
Align alignOf(std::string_view word);

using LinkHandler = std::function<void(const std::string& action, const std::string& text, const std::string& parameter)>;
// Sets the handler for links in all labels that have none of their own.
void followLinks(LinkHandler);

// A text in a box. The label's position is the box's upper left corner. The text wraps at the box's width; without a width it
// doesn't wrap.
class Label : public Node {
 public:
  Label();
  ~Label() override;

  void write(std::string_view markup);
  const std::string& markup() const { return content; }
  std::string text() const;  // what the player reads, without markup
  Size textSize() const;     // the room that the text needs at the width of its box; may be higher than the box
  Rect textPlace() const;    // the area that the text takes in the label

  void setStyle(const TextLook&);  // of the text before the first font tag
  void setAlign(Align);
  void setVertical(Align);
  // Whether a text that is too long for its box gets smaller, as long as it stays legible. On by default.
  void setShrinkToFit(bool);
  void onLink(LinkHandler);

  void draw(Painter&) const override;
  Held<Node> clone() const override;

 protected:
  void sizeChanged() override;

 private:
  struct Layout;
  Layout& layout() const;  // lays the text out again if it has changed
  Vec2 startOf(std::size_t line) const;
  void renew();
  void placeLinks();

  std::string content;
  TextLook style;
  std::unique_ptr<Layout> laidOut;
  LinkHandler follow;
  std::vector<NodeRef> links;
  Align align = Align::left, vertical = Align::left;
  bool shrinks = true;
};

// A number drawn with the glyphs of a picture, which are equally wide and in the order of character codes from "0" on. After the
// digits, ":" stands for +, ";" for -, "<" for % and "=" for the decimal point. The node's size is that of the text.
class DigitLabel : public Node {
 public:
  DigitLabel() = default;
  DigitLabel(std::string_view picture, Size glyph) : strip(picture), glyph(glyph) {}
  void write(std::string_view digits);
  const std::string& text() const { return digits; }
  void draw(Painter&) const override;
  Held<Node> clone() const override;

 private:
  std::string strip, digits;
  Size glyph{20, 27};
};
