// The hero's achievements and their rewards. Each achievement is a row of the table chengjiu.
#pragma once
#include <cstdint>
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_chengjiu_tbl{"chengjiu"};
inline constexpr int achievementPoints = 100;  // the kind of the rows that reward a number of achievement points

struct Achievements {
  struct Kind {
    std::uint32_t num = 0;  // a count, or for condition kinds a bit mask
    std::uint32_t finishbit = 0;
  };
  std::map<int, Kind> achievementInfo;  // by the column "类型"
  int accomplishmentlevel = 0;

  bool hasIcon() const { return accomplishmentlevel > 1; }
  bool showsIcon() const { return hasIcon() && accomplishmentlevel % 2 == 1; }
  int points() const { return static_cast<int>(count(achievementPoints)); }
  std::uint32_t count(int kind) const;
  bool isMet(const TableRow&) const;
  bool isClaimed(const TableRow&) const;
  bool canClaim(const TableRow& row) const { return isMet(row) && !isClaimed(row); }
};
inline PerLogin<Achievements> achievements;
inline Event<> achievementsChanged;

// The bit of a row in the masks: its place among those of its kind, from 1. 0: the masks have no room for it.
std::uint32_t achievementBit(const TableRow&);
bool isConditionKind(int kind);  // whether each row of this kind has its own condition instead of a count

void send_msg_3_110();                       // asks for all achievements
Sent send_msg_3_111(int kind, int subType);  // claims a reward
void send_msg_3_112();                       // shows or hides the icon
