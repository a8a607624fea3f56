/*
 * Starts a payment and keeps the tapped button waiting until the purchase shows up or time runs
 * out.
 */
#include "screens/kit/payment.h"

#include "engine/node.h"
#include "engine/stage.h"
#include "engine/timer.h"
#include "state/shop.h"

void payOnce(int payId, int kind, std::function<bool()> hasCome) {
  constexpr double patience = 10;
  static Timer waiting;  // the publisher's window lets nobody pay for two things at once
  static NodeRef button;
  // Only one button is remembered, so the earlier one is released before it is replaced.
  button->setWaiting(false);
  button = handled();
  button->setWaiting(true);
  waiting = every(everyFrame, [hasCome = std::move(hasCome), since = runTime()] {
    if (!hasCome() && runTime() - since < patience) return true;
    button->setWaiting(false);
    return false;
  });
  doPaySDK(payId, kind);
}
