// What is sold once, or a few times, mustn't be paid twice while the server hasn't told yet of the first payment.
#pragma once
#include <functional>

// The tapped button waits until the purchase has come, or for ten seconds: the payment may have been cancelled.
void payOnce(int payId, int kind, std::function<bool()> hasCome);
