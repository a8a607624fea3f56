// God suits. They have their own bag, and the hero wears one of them. Two can be forged into a better one.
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
  int _index = 0, _sType = 0;  // its place in the suits' bag; a mark of the server
};
inline PerLogin<std::vector<GodSuit>> godSuits;  // the best first
inline PerLogin<int> wornSuit;                   // the place of the suit that the hero wears; 0: none
inline Event<int> suitsForged;                   // 0, or the reason of a refusal: a row of the system-message table
extern const Growing suitWorn;                   // the suit that a character wears; the level is the suit's row

TableRow suitRow(int baseId, int level = 1);
int GetFinalLevelByExpUp(int baseId, int level, int exp);  // the level that a suit reaches if it gains `exp`

bool isMereExperience(const GodSuit&);  // whether it can't be worn, and only serves as experience for others
int priceOfNextLevel(const GodSuit&);   // in experience of god suits; 0: it has the highest level
void wearSuit(int place);               // 0: takes the present one off
void raiseSuit(int place);
void send_msg_3_84(const GodSuit&);                                          // turns it into experience of god suits
Sent send_msg_3_106(int product, const GodSuit& one, const GodSuit& other);  // forges two suits into one
