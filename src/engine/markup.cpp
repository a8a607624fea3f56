/*
 * Cuts markup into runs. MarkupReader::next() consumes the text from its front: font tags only
 * change the look that is kept for later runs, while an image, a link or the words before the next
 * complete tag become a run.
 */
#include "engine/markup.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/utf8.h"
#include "engine/xml.h"

namespace {

// Removes a field and the separator after it from the text. Without a separator, the field is the whole text.
std::string_view takeField(std::string_view& text, char separator) {
  const std::size_t end = text.find(separator);
  const std::string_view field = text.substr(0, end);
  text.remove_prefix(end == text.npos ? text.size() : end + 1);
  return field;
}

// Ignores what follows the number, so "12px" gives 12. Text that doesn't begin with a number gives
// the other value.
float number(std::string_view text, float otherwise) {
  constexpr float far = 2000;  // limits offsets in broken markup
  float value = otherwise;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  return error == std::errc() && std::isfinite(value) ? std::clamp(value, -far, far) : otherwise;
}

}  // namespace

// A tag begins with "</" and a letter and ends with the same letter and "/>". No other tag may begin in between.
std::string_view MarkupReader::tagAt(std::size_t start) const {
  const std::string_view tag = rest.substr(start);
  if (!tag.starts_with("</") || tag.size() < 3 || (tag[2] != 'F' && tag[2] != 'T' && tag[2] != 'S')) return {};
  const char closing[] = {tag[2], '/', '>'};
  const std::string_view inside = tag.substr(0, tag.find("</", 3));
  const std::size_t end = inside.find({closing, 3}, 3);
  return end == inside.npos ? std::string_view() : inside.substr(0, end + 3);
}

bool MarkupReader::next(Run& run) {
  std::size_t words = 0;
  while (words < rest.size()) {
    const std::string_view tag = tagAt(words);
    if (tag.empty()) {
      // Steps over the "<" of a broken tag, which stays part of the words.
      words = std::min(rest.find("</", words + 1), rest.size());
      continue;
    }
    // The words go out first; the tag waits in the rest for the next call.
    if (words > 0) break;
    rest.remove_prefix(tag.size());
    // Drops three characters at either end: "</F1,22F/>" leaves "1,22".
    std::string_view content = tag.substr(3, tag.size() - 6);
    if (tag[2] == 'F') {
      look.font = static_cast<int>(number(takeField(content, ','), 1));
      // A missing size keeps the current one, whereas a missing font becomes 1.
      look.size = std::clamp(number(takeField(content, ','), look.size), 8.f, 120.f);
      look.colour = parseColour(takeField(content, ','), look.colour);
      continue;
    }
    run = {.look = look};
    if (tag[2] == 'T') {
      run.kind = Run::Kind::image;
      run.text = takeField(content, ',');
      run.offset.x = number(takeField(content, ','), 0);
      run.offset.y = number(takeField(content, ','), 0);
    } else {
      run.kind = Run::Kind::link;
      run.action = takeField(content, '-');
      run.text = takeField(content, '-');
      // May contain further separators: "a-b-3-7" gives the parameter "3-7".
      run.parameter = content;
    }
    return true;
  }
  run = {.look = look, .text = rest.substr(0, words)};
  rest.remove_prefix(words);
  return words > 0;
}

char32_t takeReadCharacter(std::string_view& text) {
  const char32_t character = takeCharacter(text);
  // A backslash before anything but "n" stands for itself.
  if (character != '\\' || !text.starts_with('n')) return character;
  text.remove_prefix(1);
  return '\n';
}
