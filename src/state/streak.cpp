/*
 * Keeps the state of the streak dungeon, computes the souls gained, and sends the requests. A
 * broken streak is announced once, although later messages may repeat that it has ended.
 */
#include "state/streak.h"

#include <algorithm>

#include "base/globals.h"
#include "base/messages.h"
#include "proto/dungeons.pb.h"
#include "state/amounts.h"

namespace {

const On<dungeons::Streak> told{[](const dungeons::Streak& told) {
  // Must be worked out before the next line overwrites the record that it compares with.
  const bool isOld = streakRun->ended || (!streakRun->isTold && !told.inside());  // ended earlier, or before this login
  *streakRun = {told.inside(), told.num(), told.ended(), runTime() + told.cooldown(), {told.cansweep(), told.left()}, true};
  streakChanged();
  if (told.ended() && !isOld) streakEnds({told.num(), told.quittype(), told.percentoff()});
}};

}  // namespace

double StreakRun::cooldown() const { return std::max(readyAt - runTime(), 0.); }
std::int64_t soulsFor(int streak) { return inAll(globalValue(Global::soulsPerStreakKill), streak); }
// A negative percentage counts as no bonus.
std::int64_t StreakEnd::souls() const { return sumOf(soulsFor(num), partOf(soulsFor(num), std::max(percentoff, 0))); }
void send_msg_9_9() { send(dungeons::QueryStreak()); }
void send_msg_20_27() { send(dungeons::QueryStreakEntries()); }
void send_msg_20_8() { send(dungeons::BuyStreakEntry()); }
