// The hero's team, as the server keeps it.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"

struct TeamMember {
  std::string name;  // as shown
  int nowhp = 0, maxhp = 0;
  int master = 0;  // 1: the leader
  int job = 0, lev = 0;
  std::int64_t onlyid = 0;
};

struct TeamRecord {
  std::string name;  // the leader's
  struct {
    std::vector<TeamMember> members;  // the hero included, in the server's order
  } data;
  std::vector<TeamMember> applyList;   // who asks to join
  std::vector<TeamMember> inviteData;  // leaders who invite the hero

  const TeamMember* nowMemberData(std::string_view name) const;
};
inline PerLogin<TeamRecord> TeamInfo;
inline Event<> teamChanged;
