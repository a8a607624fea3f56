#include "state/streak.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/dungeons.pb.h"

namespace {

constexpr int soulsPerKill = 134;  // row of the table quanju

const On<dungeons::Streak> told{[](const dungeons::Streak& told) {
  *streakRun = {told.inside(), told.num(), runTime() + told.cooldown(), {told.cansweep(), told.left()}};
  streakChanged();
  if (told.ended()) streakEnds(told.num(), told.quittype());
}};

}  // namespace

double StreakRun::cooldown() const { return std::max(readyAt - runTime(), 0.); }
int soulsFor(int streak) { return streak * int(globalValue(soulsPerKill)); }
void send_msg_20_8() { send(dungeons::BuyStreakEntry()); }
