// Reads and writes UTF-8 character by character.
#pragma once
#include <string>
#include <string_view>

// Removes the first character from a text, which must not be empty, and returns it. Invalid bytes give U+FFFD.
inline char32_t takeCharacter(std::string_view& text) {
  constexpr char32_t broken = 0xFFFD;
  // The least character that needs two, three or four bytes; anything smaller was encoded too
  // long.
  constexpr char32_t smallest[] = {0x80, 0x800, 0x10000};
  const auto first = static_cast<unsigned char>(text.front());
  text.remove_prefix(1);
  if (first < 0x80) return first;
  if (first < 0xC2 || first > 0xF4) return broken;
  const int more = first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
  // Keeps the lead byte's payload. E4 BD A0 gives 4, then 0x13D, then 0x4F60.
  char32_t character = first & (0x3F >> more);
  for (int i = 0; i < more; ++i) {
    // The offending byte stays in the text: C3 41 gives U+FFFD, and the next call returns "A".
    if (text.empty() || (text.front() & 0xC0) != 0x80) return broken;
    character = character << 6 | (text.front() & 0x3F);
    text.remove_prefix(1);
  }
  const bool surrogate = character >= 0xD800 && character < 0xE000;
  return character < smallest[more - 1] || surrogate || character > 0x10FFFF ? broken : character;
}

// Expects a valid character and doesn't check it. U+4F60 is appended as E4 BD A0.
inline void addCharacter(std::string& text, char32_t character) {
  const auto add = [&](char32_t byte) { text += static_cast<char>(byte); };
  if (character < 0x80) return add(character);
  if (character < 0x800) {
    add(0xC0 | character >> 6);
  } else {
    if (character < 0x10000) {
      add(0xE0 | character >> 12);
    } else {
      add(0xF0 | character >> 18);
      add(0x80 | (character >> 12 & 0x3F));
    }
    add(0x80 | (character >> 6 & 0x3F));
  }
  add(0x80 | (character & 0x3F));
}

// An empty text passes. A correctly encoded U+FFFD doesn't, since takeCharacter returns the same
// value for broken bytes.
inline bool isUtf8(std::string_view text) {
  while (!text.empty())
    if (takeCharacter(text) == 0xFFFD) return false;
  return true;
}
