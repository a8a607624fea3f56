// The killing fields: an island from which only one returns.
#pragma once
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

struct KillingFieldsRecord {
  bool killbegin = false;      // they fight; before that they wait for each other
  std::int64_t gamebegin = 0;  // since when, on the server's clock; 0: not told
  int playernum = 0;           // who are left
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
