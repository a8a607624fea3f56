#include "state/death.h"

#include "base/fighting.h"
#include "base/messages.h"
#include "base/text.h"
#include "proto/fight.pb.h"

namespace {

const On<fight::HeroDies> told{[](const fight::HeroDies& told) {
  setAutoFight(false);
  heroDied({asc2utf(told.szkillname()), told.only_id(), told.timedie()}, told.mapmark());
}};
const On<fight::RevivesSoon> revival{[](const fight::RevivesSoon& told) { heroRevivesSoon(told.seconds()); }};

}  // namespace

void SendMsg_7_9(ReviveAt where) {
  fight::Revive wish;
  wish.set_kind(static_cast<int>(where));
  send(wish);
}
