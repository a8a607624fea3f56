// Reads items in the protocol's messages. Only for state/.
#pragma once
#include "proto/equipment.pb.h"
#include "state/items.h"

// Values that the message leaves out are taken from the second argument.
ItemRecord readItem(const equipment::Item&, ItemRecord = {});
