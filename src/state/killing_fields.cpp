/*
 * Stores what the server tells of the fight before raising its event, while a result is passed on
 * in its event without being stored.
 */
#include "state/killing_fields.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/events.pb.h"
#include "state/amounts.h"

namespace {

const OnRecord<events::KillingFields> told{[](const events::KillingFields& told) {
  *killingFields = {told.killbegin(), momentTold(told.gamebegin()), told.playernum()};
  killingFieldsTold();
}};

const On<events::KillingFieldsEnd> over{
    [](const events::KillingFieldsEnd& told) { killingFieldsOver({told.win(), told.rank(), asc2utf(told.prize())}); }};

}  // namespace
