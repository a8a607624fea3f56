// What is remembered of something, to find out when it changes.
//   if (isNews(atWar, ClanDiplomacyInfo->isAtWar())) send_msg_6_97();
#pragma once
#include <type_traits>
#include <utility>

// True if `now` is another value than the known one, and remembers it.
template <class T>
bool isNews(T& known, std::type_identity_t<T> now) {
  return std::exchange(known, now) != now;
}
