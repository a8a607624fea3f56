// Detects changes by remembering the last value.
//   if (isNews(atWar, ClanDiplomacyInfo->isAtWar())) send_msg_6_97();
#pragma once
#include <type_traits>
#include <utility>

// Whether `now` differs from `known`. Stores it there.
template <class T>
bool isNews(T& known, std::type_identity_t<T> now) {
  return std::exchange(known, now) != now;
}
