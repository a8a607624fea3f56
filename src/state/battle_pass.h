// The battle pass: points raise its level, and each level has a reward on either of two tracks.
#pragma once
#include <array>
#include <set>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_shenlong_tbl{"shenlong"};  // its levels

enum class PassTrack { elite = 0, king = 1 };  // the second one has to be bought

struct BattlePass {
  int curlevel = 0, curpoint = 0;
  int kingorderflag = 0;  // above 0: the king's track is bought
  std::array<std::set<int>, 2> had;  // levels claimed, by track
  int curjifen = 0;     // points to spend
  bool isOpen = false;  // it still earns points

  bool has(PassTrack track) const { return track == PassTrack::elite || kingorderflag > 0; }
  bool waits(int level, PassTrack) const;
  int firstWaiting() const;  // level; 0: none
};
inline PerLogin<BattlePass> DragonWarfareInfo;
inline Event<> battlePassChanged;

Sent send_msg_28_131(int level, PassTrack);  // claims
