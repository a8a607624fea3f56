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
  void write(std::string_view text);  // plain text; line breaks are removed, and it is cut at the greatest length
  void setMaxLength(int characters);
  void setHint(std::string_view text);  // shown while the field is empty
  void setStyle(const TextLook&);
  void setCentred(bool);
  // Called when the player has finished typing: by the enter key, or a tap elsewhere.
  void onEnd(std::function<void()>);
  // If this is set, the enter key calls it instead, and the field keeps the focus.
  void onEnter(std::function<void()>);

  void draw(Painter&) const override;
  Held<Node> clone() const override;

  void typed(const std::string& text) override;
  void composing(const std::string& word, int cursor) override;
  void pressed(Key) override;
  Rect caret() const override;
  void focusLost() override;

 private:
  void putCaret(float x);  // to where the player has tapped
  void insert(std::string_view text);
  void makeRoom(std::string_view added);  // removes the selected text, which `added` replaces
  void edited();
  std::string shown() const;  // the text with the input method's unfinished word
  float left() const;         // x of the text's beginning
  float caretX() const;

  std::string content, hint;
  std::string unfinished;                        // the word that the input method is composing
  std::size_t cursor = 0, unfinishedCursor = 0;  // in bytes
  int maxLength = 40;
  float scrolled = 0;  // width of the text that is out of view on the left
  bool caretShown = false, centred = false;
  bool marked = false;  // the whole text is selected
  TextLook style;
  Timer blinking;
  std::function<void()> ended, entered;
};
