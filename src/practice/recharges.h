// Ingots that a player recharges, and spends. Features whose records grow with them listen to Player::pays and spends.
#pragma once
#include <numeric>

#include "practice/kept.h"
#include "practice/today.h"
#include "state/shop.h"

inline int ingotsFor(const Payment& payment) { return payment.yuan * 10; }
// The ingots of a payment that count for activities. The advanced pass and the day packs don't count, as their pages say.
inline int countedFor(const Payment& payment) {
  constexpr int pass = 6, dayPack = 21;
  return payment.kind == pass || payment.kind == dayPack ? 0 : ingotsFor(payment);
}
// What a veteran has recharged before coming to the practice world: today, and since an activity began.
inline int earlierToday(const PracticeCharacter& character) { return fromBefore(character, 300); }
inline int rechargedBefore(const PracticeCharacter& character) { return fromBefore(character, 1000); }
inline int& rechargedToday(PracticeCharacter& character) { return character.grown["recharged by day"][today()]; }
inline int& badgesEver(PracticeCharacter& character) {
  return keptFrom(fromBefore(character, 6480), character.grown["badges"], 0);
}
inline int& spentToday(PracticeCharacter& character) { return character.grown["spent by day"][today()]; }
// The gold of a day is counted up to 100 million, so that the days of an activity can be added.
inline int& goldSpentToday(PracticeCharacter& character) { return character.grown["gold spent by day"][today()]; }
inline int sumSince(int day, const std::map<int, int>& byDay) {
  return std::accumulate(byDay.lower_bound(day), byDay.end(), 0, [](int sum, const auto& each) { return sum + each.second; });
}
inline int rechargedSince(int day, PracticeCharacter& character) { return sumSince(day, character.grown["recharged by day"]); }
inline int spentSince(int day, PracticeCharacter& character) { return sumSince(day, character.grown["spent by day"]); }
inline int goldSpentSince(int day, PracticeCharacter& character) { return sumSince(day, character.grown["gold spent by day"]); }
void raiseVip(Player&, std::int64_t rechargedInAll);  // raises the VIP level to the one for this sum

// For things that a player gets once for every `ingotsForOne` ingots recharged. Returns how many this payment has brought.
inline int broughtBy(const Payment& payment, PracticeCharacter& character, int ingotsForOne) {
  const int now = rechargedSince(0, character), before = now - countedFor(payment);
  return ingotsForOne > 0 ? now / ingotsForOne - before / ingotsForOne : 0;
}
