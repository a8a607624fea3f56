// A line of text that the player types.
#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/skin.h"
#include "engine/stage.h"
#include "engine/timer.h"

class Edit : public Node, public TextTarget {
 public:
  Edit();
  ~Edit() override;

  const std::string& text() const { return content; }
  void write(std::string_view text);  // plain text; without line breaks, and no longer than it may be
  void setMaxLength(int characters);
  void setHint(std::string_view text);  // shown while the field is empty
  void setStyle(const TextLook&);
  void setCentred(bool);
  // The player is done: the enter key, or a tap elsewhere.
  void onEnd(std::function<void()>);
  // The enter key, in place of that; the player goes on typing.
  void onEnter(std::function<void()>);

  void draw(Painter&) const override;
  Held<Node> clone() const override;

  void typed(const std::string& text) override;
  void composing(const std::string& word, int cursor) override;
  void pressed(Key) override;
  Rect caret() const override;
  void focusLost() override;

 private:
  void putCaret(float x);  // where the player tapped
  void insert(std::string_view text);
  void makeRoom(std::string_view added);  // what is typed takes the place of a marked text
  void edited();
  std::string shown() const;  // with the input method's word in its place
  float left() const;                       // where the text begins
  float caretX() const;

  std::string content, hint;
  std::string unfinished;                        // the input method's word
  std::size_t cursor = 0, unfinishedCursor = 0;  // in bytes
  int maxLength = 40;
  float scrolled = 0;  // how much of the text's beginning is out of view
  bool caretShown = false, centred = false;
  bool marked = false;  // the whole text
  TextLook style;
  Timer blinking;
  std::function<void()> ended, entered;
};
