/*
 * Parses XML files with pugixml, and colours and number lists from plain text. Messages name a
 * line, which place() finds by counting the line breaks before an offset. Bad numbers raise no
 * error: parseColour() falls back as a whole, while parseNumbers() keeps what it read before the
 * bad one.
 */
#include "engine/xml.h"

#include <algorithm>
#include <charconv>

#include "engine/files.h"
#include "engine/log.h"

namespace {
std::string place(std::string_view path, const std::string& text, std::ptrdiff_t offset) {
  offset = std::clamp<std::ptrdiff_t>(offset, 0, static_cast<std::ptrdiff_t>(text.size()));
  return std::string(path) + ":" + std::to_string(1 + std::count(text.begin(), text.begin() + offset, '\n'));
}
}  // namespace

bool readXml(std::string_view path, pugi::xml_document& document) {
  const std::optional<std::string> text = readFile(path);
  if (!text) {
    reportProblem(path, ": there is no such file");
    return false;
  }
  // load_buffer() copies the text, so the document can outlive it.
  const pugi::xml_parse_result result = document.load_buffer(text->data(), text->size());
  if (!result) reportProblem(place(path, *text, result.offset), ": ", result.description());
  return bool(result);
}

std::string xmlPlace(std::string_view path, const pugi::xml_node& node) {
  return place(path, readFile(path).value_or(""), node.offset_debug());
}

Colour parseColour(std::string_view text, Colour otherwise) {
  Colour colour = otherwise;
  const char* at = text.data();
  const char* const end = at + text.size();
  for (std::uint8_t* channel : {&colour.r, &colour.g, &colour.b, &colour.a}) {
    int value = 0;
    const auto [next, error] = std::from_chars(at, end, value);
    if (error != std::errc()) return otherwise;
    *channel = static_cast<std::uint8_t>(std::clamp(value, 0, 255));
    // "300-128" ends here with r 255 and g 128; b and a stay as in `otherwise`. "300-" has no
    // number after its separator and returns `otherwise`.
    if (next == end) break;
    at = next + 1;
  }
  return colour;
}

void parseNumbers(const char* text, std::initializer_list<float*> numbers) {
  constexpr float most = 1e6;  // limits nonsense values; no real size or time is as large
  const char* const end = text + std::char_traits<char>::length(text);
  for (float* number : numbers) {
    while (text != end && (*text == ' ' || *text == ',')) ++text;
    float read = 0;
    const auto [next, error] = std::from_chars(text, end, read);
    // clamp() would let NaN through. "5px 7" sets only the first number, as reading stops at "px".
    if (error != std::errc() || std::isnan(read)) return;
    *number = std::clamp(read, -most, most);
    text = next;
  }
}
