// Several of one item make a better one.
#pragma once
#include <cstdint>

#include "base/tables.h"

inline const Table mydb_item_synthesis_tbl{"item_synthesis"};  // by the item that is used up

void SendMsg_4_22(std::int64_t stack, int target);  // once, from this stack
void SendMsg_4_24(int baseId, int count);           // so many times
