// God suits, which lie in a bag of their own. Two of them can be forged into one that has the attributes of both.
#pragma once
#include <cstdint>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_duanzaohecheng_tbl{"duanzaohecheng"};

struct GodSuit {
  int _baseId = 0, _level = 1, _exp = 0;
  int _index = 0, _sType = 0;  // its place in their bag, and its kind
};
inline PerLogin<std::vector<GodSuit>> godSuits;  // the best first
inline Event<int> suitsForged;                   // 0, or why not: a row of the system-message table

TableRow suitRow(int baseId, int level = 1);
int GetFinalLevelByExpUp(int baseId, int level, int exp);  // that it reaches when it gains experience

void send_msg_3_84(const GodSuit&);  // destroys it
Sent send_msg_3_106(int product, const GodSuit& one, const GodSuit& other);  // forges one of two
