// Texts with markup (engine/markup.h).
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/markup.h"
#include "engine/node.h"

// Upwards and downwards, left is the top and right the bottom.
enum class Align : std::uint8_t { left, centre, right };
// From "left", "top", "middle", "左对齐", "居中" and so on; unknown words mean left.
Align alignOf(std::string_view word);

using LinkHandler =
    std::function<void(const std::string& action, const std::string& text, const std::string& parameter)>;
// Carries out the links of all labels that have no handler of their own.
void followLinks(LinkHandler);

// The text hangs below the upper left corner of its box, which is where the label's position is. It wraps at
// the box's width; without a width it doesn't wrap.
class Label : public Node {
 public:
  Label();
  ~Label() override;

  void write(std::string_view markup);
  const std::string& markup() const { return content; }
  std::string text() const;  // what the player reads
  Size textSize() const;     // what it takes, whether it is on the screen or not; where its box is lower it is smaller
  Rect textPlace() const;    // where it stands

  void setStyle(const TextLook&);  // of text that stands before the first font tag
  void setAlign(Align);
  void setVertical(Align);
  // A text that is too long for its box gets smaller, down to what can be read with ease. On by default.
  void setShrinkToFit(bool);
  void onLink(LinkHandler);

  void draw(Painter&) const override;
  Held<Node> clone() const override;

 protected:
  void sizeChanged() override;

 private:
  struct Layout;
  Layout& layout() const;  // up to date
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

// A number in the characters of one picture of equal glyphs, which begins with "0" and follows the character
// codes: after the digits come ":" for +, ";" for -, "<" for % and "=" for the point. Its size is that of the
// text.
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
