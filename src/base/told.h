// What messages (PushMsg) have told of a request, so that a purchase is told once: neither twice nor never.
#pragma once

int servedRequest();        // the one that the message at hand answers, if it costs or brings something; 0: none
inline int lastToldOf = 0;  // the one that was served when a message last floated
