// Combines several of one item into a better one.
#pragma once
#include <cstdint>

#include "base/tables.h"

inline const Table mydb_item_synthesis_tbl{"item_synthesis"};  // keyed by the item that is used up

void SendMsg_4_22(std::int64_t stack, int target);  // combines items of this stack once
void SendMsg_4_24(int baseId, int count);           // combines them this many times
