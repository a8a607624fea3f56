// Identifies a widget by its name in the layout, or by a number. Names are hashed at compile time, so they cost no more than
// numbers. Widgets of a series have numbered names: nth("slot", 2) is "slot2".
#pragma once
#include <cstddef>
#include <cstdint>
#include <string_view>

class Tag {
 public:
  constexpr Tag(int number) : number(number) {}
  template <std::size_t length>
  consteval Tag(const char (&name)[length]) : number(numberOf({name, length - 1})), word(name) {}

  constexpr operator int() const { return number; }
  const char* name() const { return word; }  // null for a number

  // A hash below -1, so that it never equals a number of a layout.
  static constexpr int numberOf(std::string_view name) {
    std::uint32_t sum = 2166136261u;
    std::size_t letters = name.size();
    while (letters > 0 && name[letters - 1] >= '0' && name[letters - 1] <= '9') --letters;
    for (const char letter : name.substr(0, letters)) sum = (sum ^ static_cast<unsigned char>(letter)) * 16777619u;
    std::uint32_t index = 0;
    for (const char digit : name.substr(letters)) index = 10 * index + digit - '0';
    return static_cast<int>(sum >> 2) - (1 << 30) - 1'000'000 + static_cast<int>(index % 1'000'000);
  }

 private:
  friend constexpr Tag nth(Tag first, int index);
  int number;
  const char* word = nullptr;
};

constexpr Tag nth(Tag row, int index) {
  row.number += index;
  return row;
}
