// The hierarch's treasure: a board of cells with prizes, and boxes that open for the points of a round.
#pragma once
#include <set>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/wins.h"

inline const Table mydb_jiaozhubaozang_tbl{"jiaozhubaozang"}, mydb_jiaozhubaoxiang_tbl{"jiaozhubaoxiang"};

struct HierarchTreasure {
  int nJF = 0, nTimes = 0;     // points of this round, resets left
  std::set<int> cells, boxes;  // cells won and boxes claimed: rows of jiaozhubaozang and jiaozhubaoxiang
  WinLog log;

  static bool isBox(const TableRow& count) { return static_cast<bool>(count["道具"]); }
  bool canClaim(const TableRow& box) const { return !boxes.contains(box.key()) && nJF >= box["次数"]; }
  bool boxWaits() const;
};
inline PerLogin<HierarchTreasure> hierarchTreasure;
inline Event<> hierarchTreasureChanged;
inline Event<std::vector<int>> treasureExplored;  // the rows that were won
void send_msg_2_183();                            // asks for the state
Sent send_msg_2_184(bool batch);                  // explores one cell, or several at once
void send_msg_2_185(int box);                     // claims a box
void send_msg_2_186();                            // begins a new round
