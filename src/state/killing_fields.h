// The killing fields: heroes fight on an island until one is left.
#pragma once
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

struct KillingFieldsRecord {
  bool killbegin = false;      // the fight has begun; before that, the heroes gather
  std::int64_t gamebegin = 0;  // when the fight or the gathering began, by the server's clock; 0: not told
  int playernum = 0;           // players that are left
};
inline PerLogin<KillingFieldsRecord> killingFields;
inline Event<> killingFieldsTold;
inline const Table mydb_shaluzhidi_tbl{"shaluzhidi"};

struct KillingFieldsResult {
  bool win = false;
  int rank = 0;
  std::string prize;  // "702003,2|703004,1"
};
inline Event<KillingFieldsResult> killingFieldsOver;
