// God suits, which lie in a bag of their own. The hero wears one of them. Two can be forged into one that has the attributes of both.
#pragma once
#include <cstdint>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/growing.h"

inline const Table mydb_duanzaohecheng_tbl{"duanzaohecheng"};

struct GodSuit {
  int _baseId = 0, _level = 1, _exp = 0;
  int _index = 0, _sType = 0;  // its place in their bag, and its kind
};
inline PerLogin<std::vector<GodSuit>> godSuits;  // the best first
inline PerLogin<int> wornSuit;                   // its place in their bag, 0 none
inline Event<int> suitsForged;                   // 0, or why not: a row of the system-message table
extern const Growing suitWorn;                   // what a character wears; in place of a level the suit's row

TableRow suitRow(int baseId, int level = 1);
int GetFinalLevelByExpUp(int baseId, int level, int exp);  // that it reaches when it gains experience

bool isMereExperience(const GodSuit&);  // nobody can wear it
int priceOfNextLevel(const GodSuit&);   // in experience of god suits; 0 at the top
void wearSuit(int place);               // 0: none any more
void raiseSuit(int place);
void send_msg_3_84(const GodSuit&);  // destroys it
Sent send_msg_3_106(int product, const GodSuit& one, const GodSuit& other);  // forges one of two
