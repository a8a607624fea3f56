#include "state/activities.h"

#include "base/messages.h"
#include "proto/activities.pb.h"
#include "proto/fight.pb.h"
#include "proto/logic.pb.h"

void send_msg_28_17(ActivityMenu menu) {
  activities::ActivityListRequest request;
  request.set_menu(static_cast<int>(menu));
  send(request);
}

void send_msg_2_11() { send(logic::BossRequest()); }

void send_msg_7_20() {
  fight::SiegeRequest request;
  request.set_szname("");
  send(request);
}
