/*
 * Sends the hero's wishes about PK, and changes his mode only when the server reports it.
 */
#include "state/pk.h"

#include "base/messages.h"
#include "proto/dungeons.pb.h"
#include "proto/quests.pb.h"
#include "world/roles.h"

namespace {

const On<quest::PkModeChanged> changed{[](const quest::PkModeChanged& told) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  // Without a hero the report is dropped, and pkModeConfirmed isn't raised either.
  if (!hero) return;
  hero->pkMode = told.pkmode();
  heroChanged();
  pkModeConfirmed(told.pkmode());
}};

}  // namespace

void send_msg_20_134(int count) {
  dungeons::ClearPkValue clear;
  clear.set_count(count);
  send(clear);
}

void changePkMode(int mode) {
  quest::stQueryChangePKMode change;
  change.set_pkmode(mode);
  send(change);
}
