#pragma once
#include <iterator>
#include <random>
#include <ranges>

// The source of all chance. Tests give it a fixed seed, so that they can be repeated.
inline std::minstd_rand& dice() {
  static std::minstd_rand numbers(std::random_device{}());
  return numbers;
}

// A random whole number from `first` to `last`, both included.
inline int randomNumber(int first, int last) { return first < last ? std::uniform_int_distribution(first, last)(dice()) : first; }

// A random element, or an empty one if the list is empty.
template <class List>
std::ranges::range_value_t<const List> anyOf(const List& list) {
  if (std::size(list) == 0) return {};
  return list[randomNumber(0, static_cast<int>(std::size(list)) - 1)];
}
