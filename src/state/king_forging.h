// Forging of the king's equipment. Each position has a level, which opens lines for special affixes. A new affix is rolled first;
// the player can then put it in force.
#pragma once
#include "state/growing.h"

extern const Growing kingForging;  // by position

inline const Table mydb_duanzao_tbl{"duanzao"}, mydb_duanzaomainpack_tbl{"duanzaomainpack"},
    mydb_duanzaoskill_tbl{"duanzaoskill"};
inline const TableIndex duanzaomainpack_tbl_index{mydb_duanzaomainpack_tbl, {"部位", "序列"}};

constexpr int mostAffixLines = 50;  // even if a table has more
int affixLines();                   // the number of lines of each position
struct Affixes {
  int ctuse = 0, ctrefresh = 0;  // the one in force, and the rolled one: rows of duanzaoskill; 0: none
};
Affixes affixesOf(int position, int line);  // lines count from 0
// The key in kingForging's levels of the affix that is in force; the rolled one has the next key. Keys don't depend on the number
// of lines.
constexpr int affixPlace(int position, int line) {
  constexpr int first = 100, positions = 8;  // above the keys that several features use (state/growing.h)
  return first + 2 * (line * positions + position);
}
bool lineIsOpen(int position, int line);
int levelOfLine(int position, int line);  // the level that opens a line, as shown
Cost refreshCost(int position, int line);

enum KingForgeAction { EKDOT_REFRESH = 1, EKDOT_SAVE = 2, EKDOT_LEVELUP = 3 };
void send_msg_stQueryKingDuanzaoOpt(KingForgeAction, int position, int line = 0);
bool isForging();  // whether the last request hasn't been answered yet
