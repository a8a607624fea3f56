// The battle pass. Points raise its level, and each level has a reward on each of two tracks.
#pragma once
#include <array>
#include <set>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_shenlong_tbl{"shenlong"};  // its levels

enum class PassTrack { elite = 0, king = 1 };  // the king's track has to be bought

struct BattlePass {
  int curlevel = 0, curpoint = 0;
  int kingorderflag = 0;             // above 0: the king's track has been bought
  std::array<std::set<int>, 2> had;  // levels whose rewards were claimed, by track
  int curjifen = 0;                  // points to spend
  bool isOpen = false;               // points can still be earned

  bool has(PassTrack track) const { return track == PassTrack::elite || kingorderflag > 0; }
  bool waits(int level, PassTrack) const;
  int firstWaiting() const;  // the first level with a reward to claim; 0: none
};
inline PerLogin<BattlePass> DragonWarfareInfo;
inline Event<> battlePassChanged;

// Whether the pass of this activity brings no more points, or there is no such activity.
bool battlePassIsOver(int mainId);

Sent send_msg_28_131(int level, PassTrack);  // claims a reward
