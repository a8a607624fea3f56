// What is remembered of something, to find out when it changes.
//   if (isNews(atWar, ClanDiplomacyInfo->isAtWar())) send_msg_6_97();
#pragma once
#include <type_traits>
#include <utility>

// Whether it is another one now, which is remembered.
template <class T>
bool isNews(T& known, std::type_identity_t<T> now) {
  return std::exchange(known, now) != now;
}
