// Items in the protocol's messages; for state records only.
#pragma once
#include "proto/equipment.pb.h"
#include "state/items.h"

ItemRecord readItem(const equipment::Item&);
