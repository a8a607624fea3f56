// Items in the protocol's messages; for state records only.
#pragma once
#include "proto/equipment.pb.h"
#include "state/items.h"

// What the message leaves out is as in the second record.
ItemRecord readItem(const equipment::Item&, ItemRecord = {});
