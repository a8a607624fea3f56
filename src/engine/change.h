// Detects changes by remembering the last value.
//   if (changeTo(shown, page)) draw();
#pragma once
#include <type_traits>
#include <utility>

// Stores `now` in `known`. Returns whether something else was there.
template <class T>
bool changeTo(T& known, std::type_identity_t<T> now) {
  return std::exchange(known, now) != now;
}
