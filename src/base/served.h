// For the practice world: raised when it has carried out a request of the client, just before it sends Done. Messages that it
// sends now still carry the request's number.
#pragma once
#include "base/event.h"

inline Event<> requestServed;
