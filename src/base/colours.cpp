/*
 * Puts font, size and colour, in this order, into a tag before the text; the shorter forms choose
 * font 1 and call the first.
 */
#include "base/colours.h"

#include "base/text.h"

std::string markup(int size, std::string_view colour, int font, std::string_view text) {
  std::string result = "</F" + std::to_string(font) + ',' + std::to_string(size) + ',';
  return result.append(colour).append(",noneF/>").append(text);
}
std::string markup(int size, std::string_view colour, std::string_view text) { return markup(size, colour, 1, text); }
std::string markup(int size, std::string_view colour, double number) { return markup(size, colour, 1, numberText(number)); }
