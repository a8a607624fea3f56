// The king's equipment is forged position by position; its levels open lines for special affixes, which are
// rolled and then put in force.
#pragma once
#include "state/growing.h"

extern const Growing kingForging;  // by position

inline const Table mydb_duanzao_tbl{"duanzao"}, mydb_duanzaomainpack_tbl{"duanzaomainpack"},
    mydb_duanzaoskill_tbl{"duanzaoskill"};
inline const TableIndex duanzaomainpack_tbl_index{mydb_duanzaomainpack_tbl, {"部位", "序列"}};

constexpr int mostAffixLines = 50;  // whatever a table says
int affixLines();                   // of each position
struct Affixes {
  int ctuse = 0, ctrefresh = 0;  // in force, and rolled: rows of the affix table, 0 none
};
Affixes affixesOf(int position, int line);  // lines from 0 on
// Where Grown tells them: in force, and behind it the rolled one. More lines leave the others where they are.
constexpr int affixPlace(int position, int line) {
  constexpr int first = 100, positions = 8;  // behind what every feature may note
  return first + 2 * (line * positions + position);
}
bool lineIsOpen(int position, int line);
int levelOfLine(int position, int line);  // that opens it, as players are told
Cost refreshCost(int position, int line);

enum KingForgeAction { EKDOT_REFRESH = 1, EKDOT_SAVE = 2, EKDOT_LEVELUP = 3 };
void send_msg_stQueryKingDuanzaoOpt(KingForgeAction, int position, int line = 0);
bool isForging();  // his last order is still on its way
