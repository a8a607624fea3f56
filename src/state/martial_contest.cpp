/*
 * Copies what the server tells about the contest into martialContest. The ranking and the state of
 * the two sides come in separate messages, and each replaces its own part and fires
 * martialContestChanged. The end is only passed on as an event.
 */
#include "state/martial_contest.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/events.pb.h"
#include "state/amounts.h"

namespace {

const On<events::ContestKills> kills{[](const events::ContestKills& told) {
  // Turns the seconds left into a fixed moment: 30 seconds told at run time 100 give 130.
  martialContest->beginsAt = runTime() + countOf(told.playsec());
  martialContest->opentime = momentTold(told.opentime());
  martialContest->mykill = told.mykill();
  martialContest->info.clear();
  for (const auto& fighter : told.info())
    if (fighter.has_name() && fighter.has_zone())
      martialContest->info.push_back({asc2utf(fighter.name()), fighter.kill(), fighter.zone()});
  martialContestChanged();
}};

const OnRecord<events::ContestSides> sides{[](const events::ContestSides& told) {
  martialContest->blue = {told.bluehp(), told.bluemaxhp(), told.bluepoint()};
  martialContest->red = {told.redhp(), told.redmaxhp(), told.redpoint()};
  martialContestChanged();
}};

const On<events::ContestKill> kill{[](const events::ContestKill&) {}};  // nothing to do: the ranking tells the same

const On<events::ContestEnds> over{[](const events::ContestEnds& told) { martialContestOver(told.win(), told.prize()); }};

}  // namespace
