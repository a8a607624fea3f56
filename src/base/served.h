// For the practice world.
#pragma once
#include "base/event.h"

// Raised when it has carried out a request of the client, just before it sends Done. Messages that it sends now still carry the
// request's number.
inline Event<> requestServed;

// Raised before the client reads its connection. The practice world answers now, in the frame in which it is asked.
inline Event<> clientReads;
