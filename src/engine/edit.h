// A line of text that the player types.
#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/skin.h"
#include "engine/stage.h"

class Edit : public Node, public TextTarget {
 public:
  Edit();
  ~Edit() override;

  const std::string& text() const { return content; }
  void write(std::string_view text);  // plain; cut to the longest that is allowed
  void setMaxLength(int characters);
  void setHint(std::string_view text);  // shown while the field is empty
  void setStyle(const TextLook&);
  // The player is done: the enter key, or a tap elsewhere.
  void onEnd(std::function<void()>);

  void draw(Painter&) const override;
  Held<Node> clone() const override;

  void typed(const std::string& text) override;
  void composing(const std::string& unfinished, int cursor) override;
  void pressed(Key) override;
  Rect caret() const override;
  void focusLost() override;

 private:
  std::string content, unfinished, hint;
  std::size_t cursor = 0;  // in bytes
  int unfinishedCursor = 0, maxLength = 40;
  mutable float scrolled = 0;  // how much of the text's beginning is out of view
  TextLook style;
  std::function<void()> ended;
};
