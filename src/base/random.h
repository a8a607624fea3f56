#pragma once
#include <random>

// Any whole number from the first to the last, all with the same chance.
inline int randomNumber(int first, int last) {
  static std::minstd_rand numbers(std::random_device{}());
  return std::uniform_int_distribution(first, last)(numbers);
}
