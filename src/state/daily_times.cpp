#include "state/daily_times.h"

#include "base/function_gate.h"
#include "base/messages.h"
#include "proto/logic.pb.h"

namespace {

const OnRecord<logic::DailyTimes> told{[](const logic::DailyTimes& told) {
  for (const logic::DailyTimes::Times& right : told.rights())
    (*VIP_RightTimes)[static_cast<VIP_RIGHT>(right.id())] = {right.done(), right.limit()};
  for (const logic::DailyTimes::Times& function : told.functions())
    FunctionOpen.setUses(function.id(), {function.done(), function.limit()});
  dailyTimesChanged();
}};

}  // namespace
