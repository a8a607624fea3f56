/*
 * Keeps the state of the draw and passes its prizes on. The record is complete before the two
 * events fire. The prizes don't touch it: appraisals left and luck change with the state's own
 * message.
 */
#include "state/dragon_appraisal.h"

#include "base/messages.h"
#include "proto/wheels.pb.h"
#include "state/activities.h"

namespace {

const On<wheels::Appraisal> appraisalTold{[](const wheels::Appraisal& told) {
  *g_HuntDragon_Info = {told.nplaytime(), told.nluck(), told.ntotaltime(), {told.accumaward().begin(), told.accumaward().end()}};
  activitiesChanged();
  huntDragonChanged();
}};
const On<wheels::Appraised> prizesTold{[](const wheels::Appraised& told) {
  std::vector<AppraisedPrize> prizes;
  for (const auto& prize : told.prizes()) prizes.push_back({prize.itemid(), prize.count(), prize.lucky()});
  appraised(prizes);
}};

}  // namespace

void send_msg_2_203() { send(wheels::QueryAppraisal()); }
// The enum's number is sent as it is, 1 for one appraisal and 2 for ten.
void send_msg_2_204(Appraisal kind) {
  wheels::Appraise request;
  request.set_kind(static_cast<int>(kind));
  send(request);
}
