// Contests between players of several servers.
#pragma once
#include <optional>
#include <string>

#include "base/per_login.h"
#include "base/tables.h"

struct ThreeVersusRecord {
  int currMatchType =
      -1;  // -1: no opponents are being sought; 1 one against one, 2 and 3 three against three
};
inline PerLogin<ThreeVersusRecord> ThreeVersusInfo;

// The season of three against three.
struct SeasonRecord {
  std::optional<int> nRaceType;  // its stage; matches are played in 3 to 7
  bool bInPlayer = false;        // the hero plays in this stage
  struct Team {
    std::string sLeaderAccount;
  };
  std::optional<Team> CurMyCropsInfo;
  std::optional<int> nIndex;  // row of the season table
};
inline PerLogin<SeasonRecord> Info_3v3;
inline const Table mydb_wushentan_tbl{"wushentan"};
