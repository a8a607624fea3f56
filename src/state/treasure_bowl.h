// The treasure bowl: the player pays for an option once, and it then brings a reward every day.
#pragma once
#include <algorithm>
#include <cstdint>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_jubaopen_tbl{"jubaopen"};
const std::vector<TableRow>& bowlDays(int option);  // the option's rows, from the first day on; empty: no such option

struct TreasureBowl {
  std::int64_t actbegintime = 0;
  int curgoldjade = 0, totalgoldjade = 0;  // jade left to spend, and jade gained in all
  struct Option {
    int acttype;
    std::uint32_t awrardgot;  // days claimed; bit 1 is the first one
  };
  std::vector<Option> awardInfos;  // the activated options

  std::int64_t dayOfIt() const;  // today's number, from 1; after exactly 24 hours it is still the first day
  bool activated(int option) const { return std::ranges::count(awardInfos, option, &Option::acttype) > 0; }
  bool had(int option, int day) const;
  bool waits(int option, int day) const;
  bool waits(int option) const;        // whether a day can be claimed, or the option can be activated
  bool canActivate(int option) const;  // whether the hero meets its condition and can pay
};
// Whether an option is for a hero of this VIP level who has these cards. `first` is the option's first day.
bool admits(const TableRow& first, int vip, bool hasMonthCard, bool hasLifetimeCard);
inline PerLogin<TreasureBowl> CornucopiaInfo;
inline Event<> treasureBowlChanged;

void send_msg_28_133(int option);           // activates an option
void send_msg_28_135(int option, int day);  // claims a day's reward
