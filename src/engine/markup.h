// The markup of texts:
//   </F1,22,255-255-255-255,noneF/>   font, size and colour of what follows
//   </Tpath,0,-12T/>                  an image within the line, moved right and up by so much
//   </Saction-words-parameterS/>      a link
//   \n                                a new line: the character, or the two that data tables write for it
// A broken tag is plain text.
#pragma once
#include <string_view>

#include "engine/geometry.h"
#include "engine/skin.h"

// A piece of text with one look. Its views point into the markup.
struct Run {
  enum class Kind : std::uint8_t { words, image, link };
  Kind kind = Kind::words;
  TextLook look;
  std::string_view text;               // what the player reads; an image's path
  Vec2 offset;                         // of an image
  std::string_view action, parameter;  // of a link
};

class MarkupReader {
 public:
  MarkupReader(std::string_view markup, const TextLook& look) : rest(markup), look(look) {}
  bool next(Run&);

 private:
  std::string_view tagAt(std::size_t) const;
  std::string_view rest;
  TextLook look;  // of the next run
};

// Takes the next character from a run's text. A new line gives '\n' in either spelling.
char32_t takeReadCharacter(std::string_view& text);
