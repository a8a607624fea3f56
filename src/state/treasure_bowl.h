// The treasure bowl: what the hero puts in comes back with interest, day by day.
#pragma once
#include <algorithm>
#include <cstdint>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_jubaopen_tbl{"jubaopen"};
const std::vector<TableRow>& bowlDays(int option);  // from the first day on; none: there is no such option

struct TreasureBowl {
  std::int64_t actbegintime = 0;
  int curgoldjade = 0, totalgoldjade = 0;  // to be spent, and gained in all
  struct Option {
    int acttype;
    std::uint32_t awrardgot;  // days claimed; bit 1 is the first one
  };
  std::vector<Option> awardInfos;  // those that he has activated

  std::int64_t dayOfIt() const;  // from 1; a full day still belongs to it, to the second
  bool activated(int option) const { return std::ranges::count(awardInfos, option, &Option::acttype) > 0; }
  bool had(int option, int day) const;
  bool waits(int option, int day) const;
  bool waits(int option) const;  // some day can be claimed, or the option be activated
  bool canActivate(int option) const;  // he is admitted, and can pay for it
};
inline PerLogin<TreasureBowl> CornucopiaInfo;
inline Event<> treasureBowlChanged;

void send_msg_28_133(int option);  // activates it
void send_msg_28_135(int option, int day);  // claims
